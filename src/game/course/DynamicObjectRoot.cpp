/*
 * Puts the course's moving things where the shown race has them. Update passes the records of path
 * and rotation objects to SetData, which makes the pieces when an id first turns up and from then
 * on just moves them. Both kinds share one map, so their ids must not overlap.
 */
#include "course/DynamicObjectRoot.h"

#include "core/Log.h"
#include "kart/RaceShown.h"
#include "resource/InGameResManager.h"

using namespace engine;

void DynamicObjectRoot::Update() {
  const RzRaceShown& race = ShownRace();
  for (const DynamicObjectData& object : race.dynamicPathObjects()) SetData(object);
  for (const DynamicObjectData& object : race.dynamicRotationObjects()) SetData(object);
}

void DynamicObjectRoot::SetData(const DynamicObjectData& data) {
  // The type is an index into PrefabNames. An unknown one is dropped before its id is remembered.
  if (data.type < 0 || data.type >= static_cast<int>(PrefabNames.size())) return;
  auto [found, isNew] = dynamicObjects_.try_emplace(data.id);
  auto& pieces = found->second;
  if (isNew) {
    const std::string& name = PrefabNames[static_cast<size_t>(data.type)];
    SceneObject* source = InGameResManager::LoadPrefab("DynamicObject/" + name);
    // The object is remembered without pieces, so that this is logged once and not in every frame.
    if (!source) Log::LogError("the moving object {0} has no template {1}", data.id, name);
    for (int i = 0; source && i < data.num_obj; ++i)
      pieces.emplace_back(&Instantiate(*source, &GetTransform())->GetTransform());
  }
  // Keeps the index within `pos`. With three pieces and two positions none is moved; a thing whose
  // template failed has no pieces and ends here too.
  if (pieces.size() != data.pos.size()) return;
  for (size_t i = 0; i < pieces.size(); ++i) {
    if (!pieces[i]) continue;
    pieces[i]->SetPosition(data.pos[i]);
    pieces[i]->SetRotation(data.rot[i]);
  }
}

static void DescribeDynamicObjects() {
  Describe<DynamicObjectRoot>("DynamicObjectRoot", "Component").Field("PrefabNames", &DynamicObjectRoot::PrefabNames);
}
static const Description kDynamicObjectTypes(&DescribeDynamicObjects);
