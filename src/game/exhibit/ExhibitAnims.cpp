#include "exhibit/ExhibitAnims.h"

#include <algorithm>
#include <cmath>

using namespace engine;

// ---- the kart ----

static void SetHeight(Transform* part, float y) {
  if (!part) return;
  Vector3 place = part->LocalPosition();
  part->SetLocalPosition({place.x, y, place.z});
}

KartExhibitAnim::KartExhibitAnim() {
  clip_.AddState("drop_down", 0.25f, [this](int, float t) {
    if (kartBodyTrans) SetHeight(suspensionTrans, susOriginalY + std::max(0.25f - 4 * t * t, 0.0f));
  });
  clip_.AddState("on_ground", 0.5f, [this](int, float t) {
    if (suspensionTrans) SetHeight(kartBodyTrans, -0.1f * std::sin(6 * kPi * t) * std::max(2 * (0.5f - t), 0.0f));
  });
  clip_.AddState("finish", 0.5f, [this](int, float) { Rest(); });
}

void KartExhibitAnim::Capture(Transform* suspension, Transform* body) {
  suspensionTrans = suspension;
  kartBodyTrans = body;
  if (suspension) susOriginalY = suspension->LocalPosition().y;
  if (body) bodyOriginalY = body->LocalPosition().y;
}

void KartExhibitAnim::Rest() {
  SetHeight(suspensionTrans, susOriginalY);
  SetHeight(kartBodyTrans, bodyOriginalY);
}

void KartExhibitAnim::Stop() {
  clip_.Stop();
  Rest();
}

// ---- its wheels ----

TyreExhibitAnim::TyreExhibitAnim(Vector3 axis) : axis_(axis) {
  for (int slot = 0; slot < WP_NUM; ++slot) {
    RawAnimClip& clip = kartWheelAnim.emplace_back(slot);
    auto order = static_cast<float>(slot);
    if (slot != WP_CF && slot != WP_CB) {
      clip.AddState("wait", order * 0.05f, [this](int key, float) { Place(key, 0.35f, 0); });
      clip.AddState("move", 0.2f,
                    [this](int key, float t) { Place(key, std::max(0.3f - 1.75f * t, 0.0f) + 0.05f, 0); });
      clip.AddState("wait", (3 - order) * 0.05f, [this](int key, float) { Place(key, 0.05f, 0); });
    }
    clip.AddState("rotate", 0.5f, [this](int key, float t) { Place(key, std::max(0.05f - 0.1f * t, 0.0f), 1440 * t); });
    clip.AddState("rotate", 1, [this](int key, float) { Place(key, 0, 0); });
  }
}

void TyreExhibitAnim::Place(int slot, float outward, float degrees) {
  auto i = static_cast<size_t>(slot);
  if (!CarWheels[i]) return;
  float side = slot == WP_CF || slot == WP_CB ? 0.0f : KartDynamicBase::IsMirrored(i) ? 1.0f : -1.0f;
  CarWheels[i]->SetLocalPosition(wheelOriginalPos + Vector3{outward * side, 0, 0});
  if (WheelRotRoot[i]) WheelRotRoot[i]->SetLocalEulerAngles(axis_ * degrees);
  if (WheelNoRotRoot[i]) WheelNoRotRoot[i]->SetLocalEulerAngles(axis_ * -degrees);
}

void TyreExhibitAnim::Play() {
  for (int slot = 0; slot < WP_NUM; ++slot) {
    kartWheelAnim[static_cast<size_t>(slot)].Play();
    Place(slot, 0, 0);
  }
}
void TyreExhibitAnim::Stop() {
  for (int slot = 0; slot < WP_NUM; ++slot) {
    kartWheelAnim[static_cast<size_t>(slot)].Stop();
    Place(slot, 0, 0);
  }
}
void TyreExhibitAnim::Update() {
  for (size_t slot = 0; slot < WP_NUM; ++slot)
    if (CarWheels[slot]) kartWheelAnim[slot].Update();
}
