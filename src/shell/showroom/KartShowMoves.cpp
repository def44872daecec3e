// Animations of the showroom: drivers, a new kart that drops in, new wheels that fly out, spin and settle.

#include "core/Random.h"
#include "engine/Time.h"
#include "showroom/KartShow.h"

using namespace engine;

// ---- drivers ----

void KartShow::FindSpecialIdles() {
  // Without an animator the previous trigger list stays. With one, the list is rebuilt for
  // PlaySpecialIdles to choose from.
  Animator* animator = RoleAnimator();
  if (!animator) return;
  dospecAnimTriggers.clear();
  for (const AnimatorParameter& parameter : animator->Parameters())
    if (parameter.name.find("dospec") != std::string::npos) dospecAnimTriggers.emplace_back(parameter.name);
}

// Disabling special idles freezes the timer, so the remaining wait goes on later. With 0.01 s left
// and a frame of 0.02 s it falls to -0.01, one trigger fires and the next wait is 6 to 8 s.
void KartShow::PlaySpecialIdles() {
  if (!specEnable || nextSpecAnimTimer <= 0) return;
  nextSpecAnimTimer -= Time::deltaTime;
  if (nextSpecAnimTimer >= 0) return;
  // 0 is the stopped state. It stays that way if there is no animator or no trigger to fire.
  nextSpecAnimTimer = 0;
  Animator* animator = RoleAnimator();
  if (!animator || dospecAnimTriggers.empty()) return;
  animator->SetTrigger(
      dospecAnimTriggers[static_cast<size_t>(Random::Range(0, static_cast<int>(dospecAnimTriggers.size())))]);
  nextSpecAnimTimer = Random::Range(6.0f, 8.0f);
}

void KartShow::Update() {
  KartDynamicBase::Update();
  PlaySpecialIdles();
  // From PlaySelectAnim's 0.1 s, frames of 0.04 s leave 0.06, 0.02 and -0.02, so the animation
  // starts in the third frame.
  if (doSelectAnim > 0 && (doSelectAnim -= Time::deltaTime) <= 0) {
    doSelectAnim = 0;
    if (Animator* animator = RoleAnimator()) animator->Play(animator->Name() == "UIShow" ? "Interact" : "Select");
  }
  kartBodyAnim.Update();
  kartWheelAnim.Update();
}

// ---- the kart and its wheels ----

void KartShow::CaptureRest() {
  // Both are stopped before the wheel's rest position is read below. Starting either animation
  // therefore ends the other.
  kartBodyAnim.Stop();
  kartWheelAnim.Stop();
  kartBodyAnim.OnSuspensionLoadFinish(CarSuspension ? &CarSuspension->GetTransform() : nullptr);
  kartBodyAnim.OnKartLoadFinish(CarBody ? &CarBody->GetTransform() : nullptr);
  for (size_t slot = 0; slot < WP_NUM; ++slot)
    kartWheelAnim.CarWheels[slot] = CarWheels[slot] ? &CarWheels[slot]->GetTransform() : nullptr;
  kartWheelAnim.WheelRotRoot = WheelRotRoot;
  kartWheelAnim.WheelNoRotRoot = WheelNoRotRoot;
  if (SceneObject* wheel = GetFrontCarWheel()) kartWheelAnim.wheelOriginalPos = wheel->GetTransform().LocalPosition();
}

void KartShow::StartKartBodyAnim() {
  CaptureRest();
  kartBodyAnim.Play();
}

void KartShow::StartWheelAnim() {
  CaptureRest();
  kartWheelAnim.Play();
}

// ---- its flames ----

void KartShow::OnSetBoostEffect(int id, bool isShow) {
  if (!flames_) flames_ = std::make_shared<Boost>([this] { return CarBody.Get(); }, [] {});
  flames_->SetId(id);
  flames_->Active(isShow);
}

// The flames go with the old body: the new one gets its own.
void KartShow::UpdateDisplay(bool loadRole) {
  KartDynamicBase::UpdateDisplay(loadRole);
  // Emptying flames_ makes OnSetBoostEffect create a new Boost; `old` lives long enough to pass on
  // its id and visibility.
  if (auto old = std::exchange(flames_, nullptr)) OnSetBoostEffect(old->Id, old->IsVisible());
}
