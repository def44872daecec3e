// Animations of the showroom: drivers, a new kart that drops in, new wheels that fly out, spin and settle.
#include <algorithm>
#include <cmath>

#include "core/Random.h"
#include "engine/Time.h"
#include "showroom/KartShow.h"

using namespace engine;

// ---- drivers ----

void KartShow::FindSpecialIdles() {
  Animator* animator = RoleAnimator();
  if (!animator) return;
  dospecAnimTriggers.clear();
  for (const AnimatorParameter& parameter : animator->Parameters())
    if (parameter.name.find("dospec") != std::string::npos) dospecAnimTriggers.emplace_back(parameter.name);
}

void KartShow::PlaySpecialIdles() {
  if (!specEnable || nextSpecAnimTimer <= 0) return;
  nextSpecAnimTimer -= Time::deltaTime;
  if (nextSpecAnimTimer >= 0) return;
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
  if (doSelectAnim > 0 && (doSelectAnim -= Time::deltaTime) <= 0) {
    doSelectAnim = 0;
    if (Animator* animator = RoleAnimator()) animator->Play(animator->Name() == "UIShow" ? "Interact" : "Select");
  }
  if (kartBodyAnim) kartBodyAnim->Update();
  for (auto& clip : kartWheelAnim)
    if (clip) clip->Update();
}

// ---- the kart ----

static void SetHeight(SceneObject* object, float y) {
  if (!object) return;
  Vector3 place = object->GetTransform().LocalPosition();
  object->GetTransform().SetLocalPosition({place.x, y, place.z});
}
void KartShow::SetHeights(float suspensionY, float bodyY) {
  SetHeight(CarSuspension, suspensionY);
  SetHeight(CarBody, bodyY);
}

void KartShow::CaptureRest() {
  if (CarSuspension) susOriginalY = CarSuspension->GetTransform().LocalPosition().y;
  if (CarBody) bodyOriginalY = CarBody->GetTransform().LocalPosition().y;
  if (SceneObject* wheel = GetFrontCarWheel()) wheelOriginalPos = wheel->GetTransform().LocalPosition();
}

void KartShow::InitKartBodyAnim() {
  if (kartBodyAnim) return;
  kartBodyAnim = std::make_unique<RawAnimClip>(0);
  kartBodyAnim->AddState("drop_down", 0.25f, [this](int, float t) {
    SetHeight(CarSuspension, susOriginalY + std::max(0.25f - 4 * t * t, 0.0f));
  });
  kartBodyAnim->AddState("on_ground", 0.5f, [this](int, float t) {
    SetHeight(CarBody, -0.1f * std::sin(6 * kPi * t) * std::max(2 * (0.5f - t), 0.0f));
  });
  kartBodyAnim->AddState("finish", 0.5f, [this](int, float) { SetHeights(susOriginalY, bodyOriginalY); });
}

void KartShow::StartKartBodyAnim() {
  CaptureRest();
  if (kartBodyAnim) kartBodyAnim->Play();
  for (int slot = 0; slot < WP_NUM; ++slot)
    if (auto& clip = kartWheelAnim[static_cast<size_t>(slot)]) {
      clip->Stop();
      PlaceWheel(slot, 0, 0);
    }
}

// ---- its wheels ----

// `outward` is the distance from the kart in metres.
void KartShow::PlaceWheel(int slot, float outward, float degrees) {
  auto i = static_cast<size_t>(slot);
  if (!CarWheels[i]) return;
  float side = IsMirrored(i) ? 1.0f : -1.0f;
  CarWheels[i]->GetTransform().SetLocalPosition(wheelOriginalPos + Vector3{outward * side, 0, 0});
  if (WheelRotRoot[i]) WheelRotRoot[i]->SetLocalEulerAngles({0, degrees, 0});
  if (WheelNoRotRoot[i]) WheelNoRotRoot[i]->SetLocalEulerAngles({0, -degrees, 0});
}

void KartShow::InitWheelAnim() {
  for (int slot = 0; slot < WP_NUM; ++slot) {
    auto& clip = kartWheelAnim[static_cast<size_t>(slot)];
    clip.reset();
    if (!CarWheelMask[static_cast<size_t>(slot)]) continue;
    clip = std::make_unique<RawAnimClip>(slot);
    auto order = static_cast<float>(slot);
    clip->AddState("wait", order * 0.05f, [this](int key, float) { PlaceWheel(key, 0.35f, 0); });
    clip->AddState("move", 0.2f,
                   [this](int key, float t) { PlaceWheel(key, std::max(0.3f - 1.75f * t, 0.0f) + 0.05f, 0); });
    clip->AddState("wait", (3 - order) * 0.05f, [this](int key, float) { PlaceWheel(key, 0.05f, 0); });
    clip->AddState("rotate", 0.5f,
                   [this](int key, float t) { PlaceWheel(key, std::max(0.05f - 0.1f * t, 0.0f), 1440 * t); });
    clip->AddState("rotate", 1, [this](int key, float) { PlaceWheel(key, 0, 0); });
  }
}

void KartShow::StartWheelAnim() {
  CaptureRest();
  if (kartBodyAnim) {
    kartBodyAnim->Stop();
    SetHeights(susOriginalY, bodyOriginalY);
  }
  for (auto& clip : kartWheelAnim)
    if (clip) clip->Play();
}
