// What the race's camera shows besides the way it looks: effects on the lens, shakes, the countdown, other cameras.
#include "engine/Routine.h"
#include "engine/Time.h"
#include "hud/UIManager.h"
#include "kart/Rondel.h"
#include "race/RzVWorld.h"
#include "scene/CameraManager.h"

using namespace engine;

void CameraManager::SetEffect(int which, bool enable) {
  // A negative number becomes a huge one here, so the single comparison below refuses it as well.
  auto index = static_cast<size_t>(which);
  if (index < screenEffects.size() && screenEffects[index]) screenEffects[index]->SetActive(enable);
}

Routine CameraManager::PlayFrozenEffect(Ref<CameraManager> rig, float seconds) {
  co_yield Seconds(seconds);
  rig->SetEffect(Effect_Frozen, true);
}
void CameraManager::SetFrozenEffect(bool enable, float delay) {
  // Switching on waits for the delay. Switching off happens at once and ignores it.
  if (enable)
    StartRoutine(PlayFrozenEffect(this, delay));
  else
    SetEffect(Effect_Frozen, false);
}

// ---- shakes ----

Animator* CameraManager::Anim() {
  // The search is repeated at each call until an animator is found, and then its result is kept.
  if (!animator_) animator_ = GetComponent<Animator>();
  return animator_;
}
void CameraManager::PlayState(NameHash state) {
  // Without an animator the shakes do nothing.
  if (Animator* animator = Anim()) animator->Play(state, 0);
}
void CameraManager::PlayCameraShake() {
  // The static keeps the hash, so the name is converted at the first call alone.
  static const NameHash state = "CameraShake";
  PlayState(state);
}
void CameraManager::PlayCameraShakeStrong12() {
  static const NameHash state = "Strong12";
  PlayState(state);
}
void CameraManager::PlayCameraShakeStrong3() {
  static const NameHash state = "Strong3";
  PlayState(state);
}
void CameraManager::PlayCameraUp() {
  static const NameHash state = "CameraUp";
  // Blends into the state, where PlayState switches to it at once. RestoreCameraUp blends back to
  // Idle with a time of its own.
  if (Animator* animator = Anim()) animator->CrossFadeByFraction(state, CameraUpAnimTime);
}
void CameraManager::RestoreCameraUp() {
  static const NameHash state = "Idle";
  if (Animator* animator = Anim()) animator->CrossFadeByFraction(state, CameraUpFinishAnimTime);
}

// ---- other cameras ----

void CameraManager::ChangeToCamera(Camera* otherCam) {
  // Without a camera to change to, the present one stays on.
  if (!otherCam) return;
  // The new camera goes on before the others go off, so there is no moment without an enabled one.
  otherCam->SetEnabled(true);
  // The comparison matters when the same camera is asked for twice: without it, the camera enabled
  // just above would be switched off again.
  if (lastOtherCamera_ && lastOtherCamera_ != otherCam) lastOtherCamera_->SetEnabled(false);
  lastOtherCamera_ = otherCam;
  if (thisCamera) thisCamera->SetEnabled(false);
}
void CameraManager::RestoreCamera() {
  // Also works when no other camera was chosen. Then it just makes sure that this one is on.
  if (lastOtherCamera_) lastOtherCamera_->SetEnabled(false);
  lastOtherCamera_ = nullptr;
  if (thisCamera) thisCamera->SetEnabled(true);
}

// ---- the countdown ----

Routine CameraManager::HideCountDown(Ref<SceneObject> shown) {
  constexpr float kShownSeconds = 5;
  co_yield Seconds(kShownSeconds);
  // The object may have been destroyed during the wait.
  if (shown) shown->SetActive(false);
}
void CameraManager::StartCountDown() {
  // A camera without this object skips the countdown, and no routine is started.
  if (!CountDownObject) return;
  CountDownObject->SetActive(true);
  StartRoutine(HideCountDown(CountDownObject));
}

// ---- paint on the lens ----

void CameraManager::DropPaint() {}
void CameraManager::StartPlayScreenCover(int caster_id) {}

Routine CameraManager::PlayPenqiSound(Ref<CameraManager> rig, float seconds) {
  co_yield Seconds(seconds);
  // The owner is looked up after the wait, so the sound belongs to whoever owns the camera by
  // then, if anyone does.
  if (rig->owner) rig->owner->PlayPenqiSound();
}
