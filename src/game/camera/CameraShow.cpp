// What the race's camera shows besides the way it looks: effects on the lens, shakes, the countdown, other cameras.
#include "camera/CameraManager.h"
#include "camera/PaintCover.h"
#include "engine/Animator.h"
#include "engine/Routine.h"
#include "engine/Ui.h"
#include "kart/RaceShown.h"
#include "kart/Rondel.h"

using namespace engine;

void CameraManager::SetEffect(int which, bool enable) {
  auto index = static_cast<size_t>(which);
  // A negative number becomes a huge index and fails the size check. The HUD is still told, as it
  // is for an effect that has no object here.
  if (index < screenEffects.size() && screenEffects[index]) screenEffects[index]->SetActive(enable);
  if (RaceDisplay* hud = ShownRace().InGameUIManager) hud->SetScreenEffect(which, enable);
}

Routine CameraManager::PlayFrozenEffect(Ref<CameraManager> rig, float seconds) {
  co_yield Seconds(seconds);
  rig->SetEffect(Effect_Frozen, true);
}
void CameraManager::SetFrozenEffect(bool enable, float delay) {
  // An enable with a delay of 2 seconds, taken back after 1, would otherwise show the effect a
  // second later with nothing to end it.
  StopRoutine(freezing_);  // it may end before it shows
  if (enable)
    freezing_ = StartRoutine(PlayFrozenEffect(this, delay));
  else
    SetEffect(Effect_Frozen, false);
}

void CameraManager::WakeUpMotionBlur(bool ret) {
  if (_motion) _motion->SetEnabled(ret);
}

Routine CameraManager::DelayRollUp(Ref<CameraManager> rig, float delayTime, Vector3 targetUp, float deltaTime) {
  co_yield Seconds(delayTime);
  // Goes only a share of the way: a roll speed of 1 and 0.02 seconds turn a gap of 90 degrees by
  // 1.8. FollowTarget smooths on from there.
  Quaternion wholeWay = Quaternion::FromTo(rig->rollUp_, targetUp);
  rig->rollUp_ = Slerp({}, wholeWay, rig->m_RollSpeed * deltaTime) * rig->rollUp_;
}

// ---- shakes ----

Animator* CameraManager::Anim() {
  if (!animator_) animator_ = GetComponent<Animator>();
  return animator_;
}
void CameraManager::PlayState(NameHash state) {
  if (Animator* animator = Anim()) animator->Play(state, 0);
}
void CameraManager::PlayCameraShake() {
  static const NameHash state = "CameraShake";
  if (!leaps_) PlayState(state);
}
// Does not ask `leaps_`, unlike PlayCameraShake: a hit shakes the camera even in a leap.
void CameraManager::PlayCameraShakeStrong12() {
  static const NameHash state = "Strong12";
  PlayState(state);
}
void CameraManager::PlayCameraShakeStrong3() {
  static const NameHash state = "Strong3";
  PlayState(state);
}
void CameraManager::PlayCameraUp() {
  leaps_ = true;
  static const NameHash state = "CameraUp";
  if (Animator* animator = Anim()) animator->CrossFadeByFraction(state, CameraUpAnimTime);
}
void CameraManager::RestoreCameraUp() {
  // On the ground this ends the leap at once. In the air it holds until FeelHits sees the landing,
  // which passes without a shake and clears it.
  leaps_ = wasFlying_;  // until the landing of a long flight
  static const NameHash state = "Idle";
  if (Animator* animator = Anim()) animator->CrossFadeByFraction(state, CameraUpFinishAnimTime);
}

// ---- other cameras ----

void CameraManager::ChangeToCamera(Camera* otherCam) {
  if (!otherCam) return;
  // The new camera goes on before another goes off, so there is no gap between them. The
  // comparison below keeps a second call with the same camera from switching it off.
  otherCam->SetEnabled(true);
  if (lastOtherCamera_ && lastOtherCamera_ != otherCam) lastOtherCamera_->SetEnabled(false);
  lastOtherCamera_ = otherCam;
  if (thisCamera) thisCamera->SetEnabled(false);
}
void CameraManager::RestoreCamera() {
  if (lastOtherCamera_) lastOtherCamera_->SetEnabled(false);
  // This also ends the turning towards the kart in LateUpdate.
  lastOtherCamera_ = nullptr;
  if (thisCamera) thisCamera->SetEnabled(true);
}

// ---- the countdown ----

Routine CameraManager::HideCountDown(Ref<SceneObject> shown) {
  constexpr float kShownSeconds = 5;
  co_yield Seconds(kShownSeconds);
  if (shown) shown->SetActive(false);
}
void CameraManager::StartCountDown() {
  if (!CountDownObject) return;
  // The first call swaps the template for a copy under the rig, which later calls use again. Until
  // then EndCountDown and CoverCountDown return early and leave the template as it is.
  if (CountDownObject->IsTemplate()) CountDownObject = Instantiate(*CountDownObject, &GetTransform());
  CountDownObject->SetActive(true);
  StartRoutine(HideCountDown(CountDownObject));
}
void CameraManager::EndCountDown() {
  if (!CountDownObject || CountDownObject->IsTemplate()) return;
  if (auto* picture = CountDownObject->GetComponent<Animator>()) picture->Play("Go");
}
void CameraManager::CoverCountDown(bool covered) {
  if (!CountDownObject || CountDownObject->IsTemplate()) return;
  if (auto* canvas = CountDownObject->GetComponent<Canvas>()) canvas->SetEnabled(!covered);
}

// ---- paint on the lens ----

void CameraManager::DropPaint() {
  constexpr int kOver = 3;
  // The test destroys as it goes, which works because erase_if asks it once for each element.
  // Covers that are already gone are only dropped from the list.
  std::erase_if(paint_, [](const Ref<PenqiCtrl>& cover) {
    if (cover && cover->State() != kOver) return false;
    if (cover) Destroy(&cover->Owner());
    return true;
  });
}

void CameraManager::StartPlayScreenCover(int caster_id) {
  constexpr float kShownSeconds = 8, kSoundAfter = 1;
  if (!screenCoverObj || !thisCamera) return;
  SceneObject* made = Instantiate(*screenCoverObj, &thisCamera->GetTransform());
  made->SetActive(true);
  made->GetTransform().SetLocalPosition({});
  made->GetTransform().SetLocalRotation({});
  made->GetTransform().SetLocalScale(kOne);
  // A new cover replaces the earlier ones, so `paint_` holds one at most.
  for (const auto& earlier : paint_) {
    if (!earlier) continue;
    earlier->Owner().SetActive(false);
    Destroy(&earlier->Owner());
  }
  paint_.clear();
  if (auto* cover = made->GetComponent<PenqiCtrl>()) {
    const RzRaceShown& race = ShownRace();
    const Rondel* caster = race.GetKart(caster_id);
    if (caster && race.InGameUIManager) race.InGameUIManager->ShowPaint(caster->penqiObjResId);
    // With the default 1.25 seconds to come and 1 to fade, 8 in all leave 5.75 to stay.
    cover->SetEffectTotalTime(kShownSeconds);
    paint_.emplace_back(cover);
  }
  StartRoutine(PlayPenqiSound(this, kSoundAfter));
}

Routine CameraManager::PlayPenqiSound(Ref<CameraManager> rig, float seconds) {
  co_yield Seconds(seconds);
  // The owner may have gone during the wait.
  if (rig->owner) rig->owner->PlayPenqiSound();
}
