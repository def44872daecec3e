// Items and skills that lie, roll or fly on the course.
#pragma once

#include <map>
#include <span>

#include "engine/Recycling.h"
#include "engine/SceneObject.h"
#include "record/SkillObjectData.h"

// Shows one object in the scene for each one that the simulation lists.
class SkillObjectRoot : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> explodeObj;  // template of a bomb's explosion

  void Start() override;
  void OnDestroy() override;
  void UpdateSkillObject(std::span<const VisSkillObject> record);

 private:
  struct SkillObject {
    int m_instKey = 0;
    engine::Ref<engine::SceneObject> obj;
  };
  SkillObject Make(int key, SkillObjectData& data);
  void Place(int key, engine::SceneObject& object, const SkillObjectData& data);
  void ShowState(engine::SceneObject& object, SkillObjectData& data);
  void Update_TimeBomb(engine::SceneObject& object, SkillObjectData& data);
  void Update_ColorDonut(engine::SceneObject& object, const SkillObjectData& data);
  void Update_IceCream(engine::SceneObject& object, SkillObjectData& data);
  void Update_DonutShield(engine::SceneObject& object, const SkillObjectData& data);
  void Explode(engine::SceneObject& place);

  // By their keys, which are never used twice. What the last record did not list has `valid` false, and is removed.
  std::map<int32_t, SkillObjectData, std::less<>, engine::Recycler<std::pair<const int32_t, SkillObjectData>>> listed_;
  std::map<int, SkillObject, std::less<>, engine::Recycler<std::pair<const int, SkillObject>>> m_syncObjects;
};
