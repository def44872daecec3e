// Items and skills that lie, roll or fly on the course.
#pragma once

#include <functional>
#include <map>

#include "engine/Animator.h"
#include "engine/Event.h"
#include "engine/Recycling.h"
#include "engine/SceneObject.h"
#include "race/SkillObjectData.h"

class EffectPlayer;

// On such an object, and on what drivers hold: how it is used, and how it ends.
class SkillObjectCtrl : public engine::Component {
 public:
  bool hideWhenDestroy = false;
  float destroyDelayTime = 0;  // seconds that its end takes
  engine::Ref<EffectPlayer> useEffect, finishEffect;
  engine::Ref<engine::SceneObject> useObject, finishObject;
  std::string finishAnimName;
  engine::Ref<engine::Animator> animRoot;
  std::function<void()> onDestory;

  void OnUse();
  void DestroySkillObject();
  void DoDestroyAfterStart() { laterDestroy = true; }
  // As if it had just begun.
  void Reset();

  void Update() override;

 private:
  enum SkillObjectState : int { None, InUpdate = 1, WaitDestroy, DoDestroy, Destroyed };
  SkillObjectState state = None;
  float destroyTimer = 0;
  bool laterDestroy = false;
};

// Keeps an object on the screen for each one that the simulation lists.
class SkillObjectRoot : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> explodeObj;  // a bomb's end
  // Something aimed at the local kart has appeared: its key, whom it is aimed at, and where it is.
  engine::Event<int, int, engine::Transform*> EventSkillHitTipForUI;
  engine::Event<int> EventSkillItemShowOrNot;  // the player sees it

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
  void Explode(engine::SceneObject& place);

  std::map<int, SkillObject, std::less<>, engine::Recycler<std::pair<const int, SkillObject>>> m_syncObjects;
  engine::Connection updates_;
};
