/*
 * Shows the player's kart and driver in the showroom and swaps parts as he tries them on. Changes
 * arrive through the events of UI3DControl or through script calls; the handlers store the new ids
 * in the fields and then call TryUpdateKart, which rebuilds from them. LoadModelType switches
 * between two views: the kart with its seated driver, and a lone driver who stands while the kart
 * is hidden. rootSingleModel follows the view in use, and the cached roleAnimator must be dropped
 * whenever the driver may change.
 */
#include "showroom/KartShow.h"

#include "config/ConfigHelper.h"
#include "core/GameObjectUtils.h"
#include "core/Log.h"
#include "core/Modules.h"
#include "core/Random.h"
#include "engine/Console.h"
#include "engine/Sound.h"
#include "engine/Types.h"
#include "kart/KartParts.h"
#include "resource/InGameResManager.h"
#include "scripting/LuaValue.h"
#include "showroom/UI3DControl.h"

using namespace engine;
using LuaSystem::ConfigHelper;

// The object name by which LoneRole finds the standing driver among the children, so ShowLoneRole
// must give it to him.
constexpr char kLoneRole[] = "UIShow";

// ---- what the player wears ----

bool KartShowInitData::ReadEquipment(ShownParts& parts) {
  Value equipment = LuaSystem::LuaValue::GetTable("RzLuaData.currentEquip");
  struct Entry {
    ItemType kind;
    int ShownParts::*part;
  };
  using P = ShownParts;
  static constexpr Entry kEntries[] = {{ItemType::Role, &P::role},      {ItemType::Kart, &P::kart},
                                       {ItemType::Tyre, &P::wheel},     {ItemType::Aerial, &P::aerial},
                                       {ItemType::RSkin, &P::roleSkin}, {ItemType::KSkin, &P::kartSkin},
                                       {ItemType::Hat, &P::hat}};
  // Stops at the first entry without a numeric id. The parts read before it have been written by
  // then, so the caller must look at the result before using them as a whole set.
  for (const Entry& entry : kEntries) {
    Value worn = equipment[static_cast<int>(entry.kind) - 1];  // scripts count from 1
    if (!worn["id"].IsNumber()) return false;
    parts.*entry.part = worn["id"].To<int>();
  }
  return true;
}

void KartShowInitData::Awake() { initDone = ReadEquipment(kartInitData); }

// ---- life ----

void KartShow::SetParts(const ShownParts& parts) {
  roleId = parts.role;
  kartId = parts.kart;
  wheelId = parts.wheel;
  aerialId = parts.aerial;
  roleSkinId = parts.roleSkin;
  hatId = parts.hat;
  kartSkinId = parts.kartSkin;
}

// Without a KartShowInitData beside it or without a showroom, the kart connects to nothing and
// shows nothing from here.
void KartShow::Start() {
  KartDynamicBase::Start();
  auto* worn = GetComponent<KartShowInitData>();
  UI3DControl* showroom = MM::Get().MagicShow;
  if (!worn || !showroom) return;
  changes_[0] = showroom->EventChangeRole.Connect(
      this, [this](int role, int skin, int hat) { HandleChangeRole(role, skin, hat); });
  changes_[1] = showroom->EventChangeKart.Connect(
      this, [this](int kart, int skin, bool hideRole) { HandleChangeKart(kart, skin, hideRole); });
  changes_[2] = showroom->EventChangeWheel.Connect(
      this, [this](int wheel, bool hideRole) { HandleChangeWheel(wheel, hideRole); });
  changes_[3] = showroom->EventChangeAll.Connect(this, [this](const std::vector<int>& all) { HandleChangeAll(all); });
  // Before hasLogIn is set, the kart waits for EventChangeAll, whose handler sets it. A kart made
  // later, as by ReCover, shows the worn parts at once.
  if (worn->initDone && hasLogIn) HandleChangeAll_Impl(worn->kartInitData);
}

// A hidden driver is skipped, so he has to be made active before he can be given a state.
static void Trigger(SceneObject* driver, const char* name) {
  if (!driver || !driver->ActiveSelf()) return;
  if (auto* animator = driver->GetComponent<Animator>()) animator->SetTrigger(name);
}

// A hidden driver's animator has restarted, so it must get its state again.
void KartShow::OnEnable() {
  KartDynamicBase::OnEnable();
  Trigger(singleRole, "Stand");
  Trigger(Role, "Sit");
}

// Replaces this component by a fresh one on the same object and returns it; callers must go on
// with the returned one. The equipment is read again first, because the new component's Start
// takes its parts from there.
KartShow* KartShow::ReCover() {
  SceneObject& owner = Owner();
  for (Connection& change : changes_) change.End();  // a kart that it builds now would stay beside the new one
  if (auto* worn = GetComponent<KartShowInitData>()) worn->Awake();  // with what was chosen since the scene opened
  GameObjectUtils::DestroyChildren(owner);
  // The old component is still handed to OnReCover below, so it must not be destroyed at once with
  // DestroyNow.
  Destroy(this);
  auto* made = owner.AddComponent<KartShow>();
  if (UI3DControl* showroom = MM::Get().MagicShow) showroom->OnReCover(*this, *made);
  return made;
}

// The lone driver goes before the seated one. The result is kept until Clear, LoadModelType or
// ShowLoneRole resets it.
Animator* KartShow::RoleAnimator() {
  if (!roleAnimator) {
    SceneObject* driver = singleRole ? singleRole.Get() : Role.Get();
    roleAnimator = driver ? driver->GetComponent<Animator>() : nullptr;
  }
  return roleAnimator;
}

void KartShow::SetAniTrigger(const std::string& strTrigger, const std::string& soundName) {
  // If rootSingleModel is set but has no Animator, nothing plays; there is no falling back to the
  // driver.
  Animator* animator = rootSingleModel ? rootSingleModel->GetComponent<Animator>() : RoleAnimator();
  if (!animator) return;
  Animator::StateInfo state = animator->CurrentState();
  // The sound starts only from a resting state, so repeated clicks during an animation don't stack
  // it. The trigger is set either way.
  if (!soundName.empty() && (state.IsName("Idle") || state.IsName("Blend Tree")))
    Sound::PostEvent(soundName, &animator->Owner());
  animator->SetTrigger(strTrigger);
}

// ---- changes ----

void KartShow::ShowSeatedRole(bool show) {
  if (Role && Role->ActiveSelf() != show) Role->SetActive(show);
}

// A driver who stood alone would stand inside the new kart. Where there is none with these ids, he stays.
void KartShow::Clear(bool loadRole) {
  RemoveLoneRole();
  roleAnimator = nullptr;
  rootSingleModel = nullptr;
  KartDynamicBase::Clear(loadRole);
}

void KartShow::HandleChangeRole(int newRoleId, int newRoleSkinId, int newHatId) {
  roleId = newRoleId;
  roleSkinId = newRoleSkinId;
  hatId = newHatId;
  TryUpdateKart(true);
}

void KartShow::HandleChangeKart(int newKartId, int newKartSkinId, bool hideRole) {
  kartId = newKartId;
  kartSkinId = newKartSkinId;
  TryUpdateKart(true);
  StartKartBodyAnim();
  // Hiding comes after the rebuild, which may bring a new driver. False does not show him, it
  // leaves him as he is.
  if (hideRole) ShowSeatedRole(false);
}

void KartShow::HandleChangeWheel(int value, bool hideRole) {
  Log::LogInfo("change Wheel = " + std::to_string(value));
  // For the wheel already shown there is no rebuild and no animation, and hideRole isn't applied
  // either.
  if (value == wheelId) return;
  wheelId = value;
  TryUpdateKart(true);
  StartWheelAnim();
  if (hideRole) ShowSeatedRole(false);
}

void KartShow::HandleChangeAll(const std::vector<int>& para) {
  // The order is role, kart, wheel, aerial, role skin, hat, kart skin, which differs from the
  // order in kEntries. A list of any other length is ignored.
  if (para.size() == 7) HandleChangeAll_Impl({para[0], para[1], para[2], para[3], para[4], para[5], para[6]});
}

void KartShow::HandleChangeAll_Impl(const ShownParts& parts) {
  SetParts(parts);
  TryUpdateKart(true);
  // Lets a later KartShow show its parts right in Start.
  hasLogIn = true;
  nextSpecAnimTimer = Random::Range(6.0f, 8.0f);
  FindSpecialIdles();
}

void KartShow::PerformanceChange(bool loadLowPoly) {
  // Both the folder and the flag must be set before the rebuild; LoadPart also uses the flag to
  // choose the name of the model.
  loadInGamePrefab = loadLowPoly;
  curLoadFolder = loadLowPoly ? LowPolyDisplayFolder : DisplayFolder;
  TryUpdateKart(true);
}

void KartShow::ResetDefKartShow() {
  // Starts from the current parts, so ids that ReadEquipment doesn't reach keep their values.
  ShownParts parts = Parts();
  bool isWhole = KartShowInitData::ReadEquipment(parts);
  SetParts(parts);
  if (!isWhole) return;
  TryUpdateKart(true);
  ShowSeatedRole(true);
  if (GetTransform().ChildCount() > 1) GetTransform().Child(1)->Owner().SetActive(true);
}

// ---- by the kind of an item ----

void KartShow::LoadModelType(int type) {
  auto kind = static_cast<ItemType>(type);
  roleAnimator = nullptr;
  // A lone driver already on show can often just be recoloured. When that returns false, the code
  // goes on and builds him anew.
  if (kind == ItemType::RSkin && LoneRole() && ChangeSkinOfLoneRole()) return;
  if (kind == ItemType::Hat && LoneRole() && ChangeHatOfLoneRole()) return;
  // A kind that the switch doesn't know still removes the lone driver, and nothing takes his
  // place.
  RemoveLoneRole();
  switch (kind) {
    case ItemType::Role:
    case ItemType::Hat:
    case ItemType::RSkin: ShowLoneRole(); break;
    case ItemType::KSkin: {
      auto skin = kartSkinId >= 1 ? ConfigHelper::GetKartSkinCfgBySkinId(kartSkinId) : nullptr;
      // A skin without a model of its own only colours the one that stands there.
      const bool isPaint = skin && CarBody && skin->_prefabDisplay.empty();
      // Recolouring is tried only for paint; if it fails, or the skin brings its own model, the
      // whole kart is rebuilt.
      if (!isPaint || !ReplaceMatOfModel(ItemType::Kart, *CarBody)) TryUpdateKart(true);
      SeatRole(false);
      break;
    }
    case ItemType::Kart:
    case ItemType::Tyre:
    case ItemType::Aerial:
    case ItemType::Tread:
    case ItemType::Packed:
      TryUpdateKart(true);
      // Only an aerial is shown with the driver in his seat; for the other kinds he is hidden to
      // leave the kart in view.
      SeatRole(kind == ItemType::Aerial);
      break;
    default: break;
  }
  // The models may be newly made, so the layer is set again on the whole tree.
  if (rootSingleModel) rootSingleModel->SetLayerRecursively(LayerByName("MainPlayer"));
}

// The driver is shown first even if he ends up hidden, because Trigger skips inactive drivers. The
// kart body is switched on as ShowLoneRole may have hidden it.
void KartShow::SeatRole(bool visible) {
  if (CarSuspension) CarSuspension->SetActive(true);
  ShowSeatedRole(true);
  Trigger(Role, "Sit");
  ShowSeatedRole(visible);
  rootSingleModel = CarSuspension;
}

// ---- the driver alone ----

// The simpler models have names of their own.
SceneObject* KartShow::LoadPart(const std::string& name) const {
  // A part called "abc" is loaded as "abc_G" from the current folder while loadInGamePrefab is
  // set. An empty name gives null.
  return name.empty() ? nullptr
                      : InGameResManager::LoadPrefab(ResourcesFolder() + name + (loadInGamePrefab ? "_G" : ""));
}

SceneObject* KartShow::LoneRole() const {
  Transform* found = GetTransform().Find(kLoneRole);
  return found ? &found->Owner() : nullptr;
}

void KartShow::RemoveLoneRole() {
  // He must be gone at once: a driver still waiting to be destroyed would be found by name in
  // place of the next one.
  if (SceneObject* driver = LoneRole()) DestroyNow(driver);
  // With no name kept, a later skin can't be mistaken for a recolouring of a driver who is gone.
  curRolePrefabName.clear();
}

void KartShow::ShowLoneRole() {
  if (CarSuspension) CarSuspension->SetActive(false);
  auto skin = roleSkinId >= 1 ? ConfigHelper::GetRoleSkinCfgBySkinId(roleSkinId) : nullptr;
  auto row = RzConfig::Instance().KartRoleCfg.GetRzKartRoleUnitCfg(roleId);
  // The skin's model goes before the role's own, and without either row the name is empty and
  // nothing is loaded.
  std::string name = skin ? skin->_prefabDisplay : row ? row->_prefabDisplay : "";
  SceneObject* source = LoadPart(name);
  curRolePrefabName = name;
  if (!source) return;
  console::Info("load suce");
  singleRole = Instantiate(*source, &GetTransform());
  // He carries the prefab's name while RecordPrefab runs, and ChangeSkinOfLoneRole later passes
  // the same name to ResetPrefabActiveState. Only afterwards does he get the name that LoneRole
  // looks for.
  singleRole->name = name;
  RecordPrefab(singleRole);
  singleRole->GetTransform().SetAsLastSibling();
  singleRole->name = kLoneRole;
  roleAnimator = singleRole->GetComponent<Animator>();
  Trigger(singleRole, "Stand");
  console::Info("load over");
  ReplaceMatOfModel(ItemType::Role, *singleRole);
  MountHat(*singleRole);
  rootSingleModel = singleRole;
}

static SceneObject* HatMountOf(SceneObject& driver) {
  auto* mounts = driver.GetComponent<RoleMountPoint>();
  return mounts ? mounts->hat_mount_point.Get() : nullptr;
}

// Replaces the hat that the driver wears.
void KartShow::MountHat(SceneObject& driver) {
  auto row = hatId >= 0 ? ConfigHelper::GetOneHat(hatId) : nullptr;
  SceneObject* mount = HatMountOf(driver);
  // An unknown hat, or a driver without a mount, leaves the old hat on.
  if (!row || !mount) return;
  Transform& head = mount->GetTransform();
  // Taken before the new hat is put on the same mount, while the first child can only be the old
  // one.
  Ref<SceneObject> old = head.ChildCount() > 0 ? &head.Child(0)->Owner() : nullptr;
  if (SceneObject* source = LoadPart(row->prefab_name)) {
    // Hats are placed to fit a driver who has not moved yet, so later ones take the first one's place.
    SceneObject* hat = Instantiate(*source, driver.GetTransform().Parent());
    Transform& place = hat->GetTransform();
    hat->name = row->prefab_name;
    // The hat was made beside the driver, and joins the head only now. Without an old hat, this is
    // where its place is settled.
    place.SetParent(&head);
    if (old) {
      place.SetPosition(old->GetTransform().Position());
      place.SetRotation(old->GetTransform().Rotation());
      place.SetLocalScale(old->GetTransform().LocalScale());
    }
    HideOrShowByHatCfg(driver, hatId);
    ReplaceMatOfModel(ItemType::Hat, *hat);
  }
  // The old hat goes even if the new model failed to load. It goes at once, so that the new hat
  // becomes the first child, where ChangeHatOfLoneRole looks.
  if (old) DestroyNow(old);
}

// If the model is the same, only its colours are changed.
bool KartShow::ChangeSkinOfLoneRole() {
  auto skin = roleSkinId >= 1 ? ConfigHelper::GetRoleSkinCfgBySkinId(roleSkinId) : nullptr;
  SceneObject* driver = LoneRole();
  // The names are compared before the colours are touched, so a driver with another model is left
  // alone for the rebuild.
  if (!skin || skin->_prefabDisplay != curRolePrefabName || !ReplaceMatOfModel(ItemType::Role, *driver)) return false;
  // Parts that the old hat's settings had hidden come back first; MountHat then applies the
  // settings of the hat again.
  ResetPrefabActiveState(*driver, curRolePrefabName);
  MountHat(*driver);
  return true;
}

// Needs a lone driver, which LoadModelType checks before the call. MountHat names each hat after
// its prefab, so an equal name means the same model, and new colours are enough.
bool KartShow::ChangeHatOfLoneRole() {
  auto row = hatId >= 0 ? ConfigHelper::GetOneHat(hatId) : nullptr;
  SceneObject* mount = HatMountOf(*LoneRole());
  if (!row || !mount || mount->GetTransform().ChildCount() == 0) return false;
  SceneObject& hat = mount->GetTransform().Child(0)->Owner();
  return hat.name == row->prefab_name && ReplaceMatOfModel(ItemType::Hat, hat);
}

// ---- description ----

static const Description kKartShowTypes([] {
  using K = KartShow;
  Describe<KartShowInitData>("KartShowInitData", "Component").Field("initDone", &KartShowInitData::initDone);
  // Scripts know the ids by names with "Show" in front, so renaming a member here is harmless as
  // long as the string stays.
  Describe<K>("KartShow", "KartDynamicBase")
      .Field("ShowRoleId", &K::roleId)
      .Field("ShowKartId", &K::kartId)
      .Field("ShowWheelId", &K::wheelId)
      .Field("ShowAerialId", &K::aerialId)
      .Field("ShowRoleSkinId", &K::roleSkinId)
      .Field("ShowKartSkinId", &K::kartSkinId)
      .Field("ShowHatId", &K::hatId)
      .Field("ShowBoostId", &K::ShowBoostId)
      .Property("SingleRole", &K::SingleRole)
      .Property("RoleAnimator", &K::RoleAnimator)
      .Property("CarRoleRoot", &K::CarRoleRoot)
      .Property("CarRoot", &K::CarRoot)
      .Property("RootSingleModel", &K::RootSingleModel)
      .Operation("HandleChangeRole", &K::HandleChangeRole)
      .Operation("HandleChangeKart", &K::HandleChangeKart)
      .Operation("HandleChangeWheel", &K::HandleChangeWheel)
      .Operation("HandleChangeAll", &K::HandleChangeAll)
      .Operation(
          "HandleChangeAll_Impl",
          +[](K& show, int role, int kart, int wheel, int aerial, int roleSkin, int hat, int kartSkin) {
            // Scripts pass seven separate numbers, which are packed here in the same order as in
            // HandleChangeAll.
            show.HandleChangeAll_Impl({role, kart, wheel, aerial, roleSkin, hat, kartSkin});
          })
      .Operation("LoadModelType", &K::LoadModelType)
      .Operation("ResetDefKartShow", &K::ResetDefKartShow)
      .Operation("PerformanceChange", &K::PerformanceChange)
      .Operation("SetSpecAnimEnable", &K::SetSpecAnimEnable)
      .Operation("PlaySelectAnim", &K::PlaySelectAnim)
      .Operation("SetAniTrigger", &K::SetAniTrigger)
      .Operation("OnSetBoostEffect", &K::OnSetBoostEffect)
      .Operation("PlayRoleSoundSelect", &K::PlayRoleSoundSelect)
      .Operation("StartKartBodyAnim", &K::StartKartBodyAnim)
      .Operation("StartWheelAnim", &K::StartWheelAnim)
      .Operation("OnChangeKart", &K::OnChangeKart)
      .Operation("OnChangeWheel", &K::OnChangeWheel)
      .Operation("InitKartBodyAnim", &K::InitKartBodyAnim)
      .Operation("AnimUpdate_KartDropDown", &K::AnimUpdate_KartDropDown)
      .Operation("AnimUpdate_KartSpring", &K::AnimUpdate_KartSpring)
      .Operation("AnimUpdate_KartStop", &K::AnimUpdate_KartStop)
      .Operation("InitWheelAnim", &K::InitWheelAnim)
      .Operation("AnimUpdate_Idle", &K::AnimUpdate_Idle)
      .Operation("AnimUpdate_MoveWheel", &K::AnimUpdate_MoveWheel)
      .Operation("AnimUpdate_Idle2", &K::AnimUpdate_Idle2)
      .Operation("AnimUpdate_RotateWheel", &K::AnimUpdate_RotateWheel)
      .Operation("AnimUpdate_StopWheel", &K::AnimUpdate_StopWheel)
      .Operation("ResourcesFolder", &K::ResourcesFolder)
      .Static("OnLogOut", &K::OnLogOut)
      .Operation("ReCover", &K::ReCover);
  using P = ShownParts;
  // The struct has other names for scripts: "EquipList", with the wheel as "tyreId".
  Describe<P>("EquipList")
      .Field("roleId", &P::role)
      .Field("kartId", &P::kart)
      .Field("tyreId", &P::wheel)
      .Field("aerialId", &P::aerial)
      .Field("roleSkinId", &P::roleSkin)
      .Field("kartSkinId", &P::kartSkin)
      .Field("hatId", &P::hat);
  // Added to the type described above only after EquipList, the type of this field, has been
  // described.
  Describe<KartShowInitData>().Field("kartInitData", &KartShowInitData::kartInitData);
});
