/*
 * Puts a hat on a driver and switches those of his parts that the hat covers or replaces. SetId
 * gives the driver his parts back and asks for the new model; ResetTransform applies the rules of
 * the present hat and moves it to the place marked on the head. Two sets of part names link these
 * steps, so a change has to be undone before the next one is made.
 */
#include "exhibit/Hat.h"

#include <algorithm>

#include "config/ConfigHelper.h"
#include "engine/Renderer.h"
#include "engine/Types.h"
#include "kart/KartParts.h"

using namespace engine;
using LuaSystem::ConfigHelper;

void Hat::SetId(int id) {
  if (id == Id) return;
  Id = id;
  // Must come before the new model, while the sets still tell what the old hat changed. An unknown
  // id gets this far too, so a bare head has its parts again.
  RecoverHideByHat();
  auto row = ConfigHelper::GetOneHat(id);
  if (!row || row->prefab_name.empty()) return Remove();
  ModelName = "Hat_" + std::to_string(id);
  Load(IsHighQuality ? "AutoPrefab/HatDisplay" : "AutoPrefab/HatInGame", *ModelName);
}

// ---- parts of the driver ----

// Switches those parts that are not `active` yet and that `wanted` names; gives the names of all that it has switched.
template <class Wanted>
static std::set<std::string> Switch(const ModelNode::SceneObject& driver, bool active, Wanted wanted) {
  std::set<std::string> switched;
  for (auto* part : driver.GetComponentsInChildren<MeshRenderer>(true)) {
    if (part->Owner().ActiveSelf() == active || !wanted(part->Name())) continue;
    part->Owner().SetActive(active);
    switched.insert(part->Name());
  }
  return switched;
}

// Undoes HideByHat in reverse order. A visible part that matches both rules was hidden, then
// shown, and is in both sets; here it goes off, then on, and ends visible as it began. The other
// order would leave it hidden.
void Hat::RecoverHideByHat() {
  if (SceneObject* driver = ParentModel()) {
    Switch(*driver, false, [&](const std::string& name) { return shown_.contains(name); });
    Switch(*driver, true, [&](const std::string& name) { return hidden_.contains(name); });
  }
  ResetHideInfo();
}

// Rules match the end of a name: "hair" takes in "role_hair" and "long_hair". Both sets are
// overwritten, so RecoverHideByHat has to run before, or the earlier names are lost.
void Hat::HideByHat() {
  SceneObject* driver = ParentModel();
  const HatHideShowInfo* rules = ConfigHelper::GetHatHideShowInfo(Id);
  if (!driver || !rules) return;
  auto among = [](const std::set<std::string>& ends) {
    return [&ends](const std::string& name) {
      return std::any_of(ends.begin(), ends.end(), [&](const std::string& end) { return name.ends_with(end); });
    };
  };
  hidden_ = Switch(*driver, false, among(rules->HideNode));
  shown_ = Switch(*driver, true, among(rules->ShowNode));
}

// ---- placing ----

Transform* Hat::GetMountTransform() const {
  auto* mounts = ParentModel() ? ParentModel()->GetComponent<RoleMountPoint>() : nullptr;
  return mounts && mounts->hat_mount_point ? &mounts->hat_mount_point->GetTransform() : nullptr;
}

// Without a head it waits unseen.
void Hat::AttachToParent() {
  if (ModelObj) ModelObj->SetActive(GetMountTransform());
  ModelNode::AttachToParent();
}

// Undoing first makes repeated calls harmless to the sets. The marker is looked up beside the hat,
// below the same parent; without one the hat keeps its transform, but the rules for parts have
// been applied.
void Hat::ResetTransform() {
  if (!ParentModel() || !ModelObj) return;
  RecoverHideByHat();
  HideByHat();
  Transform& hat = ModelObj->GetTransform();
  const Transform* place = hat.Parent() ? hat.Parent()->Find(kPlace) : nullptr;
  if (!place) return;
  hat.SetLocalPosition(place->LocalPosition());
  hat.SetLocalRotation(place->LocalRotation());
  hat.SetLocalScale(place->LocalScale());
}

void HatSkinTest::Start() { Persist(Owner()); }

static const Description hatTypes([] {
  Describe<Hat>("Hat", "ModelNode")
      .ReadOnly("Id", &Hat::Id)
      .ReadOnly("IsHighQuality", &Hat::IsHighQuality)
      .Operation("SetId", &Hat::SetId)
      .Operation("ResetHideInfo", &Hat::ResetHideInfo);
  Describe<HatSkinTest>("HatSkinTest", "Component")
      .Field("role_id", &HatSkinTest::role_id)
      .Field("skin_id", &HatSkinTest::skin_id)
      .Field("hat_id", &HatSkinTest::hat_id);
});
