// Sits on items and skills on the course, and on items in drivers' hands: plays their use and their end.
#pragma once

#include <functional>
#include <string>

#include "engine/Animator.h"

class EffectPlayer;

class SkillObjectCtrl : public engine::Component {
 public:
  bool hideWhenDestroy = false;
  float destroyDelayTime = 0;  // how many seconds the end takes
  engine::Ref<EffectPlayer> useEffect, finishEffect;
  engine::Ref<engine::SceneObject> useObject, finishObject;
  std::string finishAnimName;
  engine::Ref<engine::Animator> animRoot;
  std::function<void()> onDestory;

  void OnUse();
  void DestroySkillObject();
  void DoDestroyAfterStart() { laterDestroy = true; }
  // Back to the state of a new object.
  void Reset();

  void Update() override;

 private:
  enum SkillObjectState : int { None, InUpdate = 1, WaitDestroy, DoDestroy, Destroyed };
  SkillObjectState state = None;
  float destroyTimer = 0;
  bool laterDestroy = false;
};

// On an effect of a kart: the model of an item that it has lost.
class ItemRobotCtrl : public engine::Component {
 public:
  engine::Ref<engine::Transform> itemRoot;
  void SetLostItem(int skillId);
};
