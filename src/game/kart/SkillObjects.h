// Items and skills that lie, roll or fly on the course.
#pragma once

#include <map>

#include "engine/Event.h"
#include "engine/Recycling.h"
#include "engine/SceneObject.h"
#include "record/SkillObjectData.h"

// Shows one object in the scene for each one that the simulation lists.
class SkillObjectRoot : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> explodeObj;  // template of a bomb's explosion
  // An object aimed at the local kart has appeared: its key, the index of its target, and its place.
  engine::Event<int, int, engine::Transform*> EventSkillHitTipForUI;
  engine::Event<int> EventSkillItemShowOrNot;  // the key of an object that is in the picture

  void Start() override;
  void OnDestroy() override;
  void UpdateSkillObject();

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
  void Explode(const engine::SceneObject& bomb, const engine::Transform& place);

  std::map<int, SkillObject, std::less<>, engine::Recycler<std::pair<const int, SkillObject>>> m_syncObjects;
  engine::Connection updates_;
};
