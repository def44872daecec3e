// Lets scripts drive the object's animator, and tells them of what its clips call.
#pragma once

#include <functional>
#include <string>

#include "engine/Animator.h"

class AnimationEventHelper : public engine::Component {
 public:
  std::function<void(const std::string&)> AniEvent;

  void ResetAnimator();  // to the state it began in
  void PlayStateName(const std::string& name);
  // Sets a trigger. With a function the animator is also switched on.
  void Play(const std::string& name);
  void Play(const std::string& name, const engine::Function& func);
  void SetCallBack(const engine::Function& func) { luaFunc = func; }
  void ActiveAnimator(bool active);
  // Called by clips.
  void CallbackFunc();
  void OnAniEvent(const std::string& eventName);

  void Start() override { GetAnimator(); }

 private:
  engine::Animator* GetAnimator();
  engine::Function luaFunc;
  engine::Ref<engine::Animator> animator;
  engine::NameHash defaultNameHash{};
};
