/*
 * Drives the animator found on the same object and passes clip events on to callbacks. Every
 * method reaches the animator through GetAnimator, which looks it up on first use and notes the
 * state it is in then, the one ResetAnimator returns to. Without an animator the driving methods
 * do nothing.
 */
#include "ui/AnimationEventHelper.h"

#include "engine/Types.h"

using namespace engine;

Animator* AnimationEventHelper::GetAnimator() {
  // The early return also protects defaultNameHash, which must not be overwritten by a later
  // state. While no animator is found, each call searches again.
  if (animator) return animator;
  animator = GetComponent<Animator>();
  // Scripts may play another state before this component starts.
  if (animator) defaultNameHash = animator->CurrentState().name;
  return animator;
}

void AnimationEventHelper::ResetAnimator() {
  if (Animator* it = GetAnimator()) it->Play(defaultNameHash);
}
void AnimationEventHelper::PlayStateName(const std::string& name) {
  // Switched on first, since a disabled animator would not advance the state.
  ActiveAnimator(true);
  if (Animator* it = GetAnimator()) it->Play(name);
}
void AnimationEventHelper::Play(const std::string& name) {
  if (Animator* it = GetAnimator()) it->SetTrigger(name);
}
void AnimationEventHelper::Play(const std::string& name, const Function& func) {
  // An empty function leaves the earlier callback in place; SetCallBack can clear it.
  if (func) luaFunc = func;
  ActiveAnimator(true);
  Play(name);
}
void AnimationEventHelper::ActiveAnimator(bool active) {
  if (Animator* it = GetAnimator()) it->SetEnabled(active);
}
void AnimationEventHelper::CallbackFunc() {
  // Calls a copy, because the callback may itself set another function and so replace the one that
  // is running.
  if (Function call = luaFunc) call();
}
void AnimationEventHelper::OnAniEvent(const std::string& eventName) {
  if (auto call = AniEvent) call(eventName);
}

static void DescribeAnimationEventHelper() {
  using A = AnimationEventHelper;
  Describe<A>("AnimationEventHelper", "Component")
      .Field("AniEvent", &A::AniEvent)
      .Operation("ResetAnimator", &A::ResetAnimator)
      .Operation("PlayStateName", &A::PlayStateName)
      .Operation("Play", static_cast<void (A::*)(const std::string&)>(&A::Play))
      .Operation("Play", static_cast<void (A::*)(const std::string&, const Function&)>(&A::Play))
      .Operation("SetCallBack", &A::SetCallBack)
      .Operation("ActiveAnimator", &A::ActiveAnimator)
      .Operation("CallbackFunc", &A::CallbackFunc)
      .Operation("OnAniEvent", &A::OnAniEvent)
      .Operation(
          "LogOut", +[](A&) {});
}
static const Description kAnimationEventHelperTypes(&DescribeAnimationEventHelper);
