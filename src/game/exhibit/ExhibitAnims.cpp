/*
 * Moves the parts of a kart by formulas of time, which clips call state after state. The kart's
 * suspension falls from a height, and then its body swings until it is still. Each wheel has a
 * clip of its own, whose waits let the wheels slide in one by one. The last state of each clip and
 * Stop write the rest position outright, so nothing depends on the time of the last frame.
 */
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

void KartExhibitAnim::Init() {
  clip_.Stop();
  // Without this, a second Init would add the three states again behind the old ones.
  clip_.ClearState();
  clip_.AddState("drop_down", 0.25f, [this](int key, float time) { KartDropDown(key, time); });
  clip_.AddState("on_ground", 0.5f, [this](int key, float time) { KartSpring(key, time); });
  clip_.AddState("finish", 0.5f, [this](int key, float time) { KartStop(key, time); });
}

void KartExhibitAnim::OnSuspensionLoadFinish(Transform* suspension) {
  suspensionTrans = suspension;
  // The height of rest is read here, so the part must not be in the middle of a move when this is
  // called.
  if (suspension) susOriginalY = suspension->LocalPosition().y;
}
void KartExhibitAnim::OnKartLoadFinish(Transform* body) {
  kartBodyTrans = body;
  if (body) bodyOriginalY = body->LocalPosition().y;
}

void KartExhibitAnim::KartDropDown(int key, float time) {
  // Falls like a thrown stone: 0.25 above rest at first, 0.1875 after 0.125 seconds, and 0 at 0.25
  // seconds, when the state ends.
  if (key == 0 && kartBodyTrans) SetHeight(suspensionTrans, susOriginalY + std::max(0.25f - 4 * time * time, 0.0f));
}
void KartExhibitAnim::KartSpring(int key, float time) {
  // One swing takes a third of a second, so the half second holds one and a half, the first going
  // down. The last factor falls from 1 to 0 and lets them die away.
  if (key == 0 && suspensionTrans)
    SetHeight(kartBodyTrans, -0.1f * std::sin(6 * kPi * time) * std::max(2 * (0.5f - time), 0.0f));
}
void KartExhibitAnim::KartStop(int key, float time) {
  if (key != 0) return;
  SetHeight(suspensionTrans, susOriginalY);
  SetHeight(kartBodyTrans, bodyOriginalY);
}

void KartExhibitAnim::Stop() {
  clip_.Stop();
  KartStop(0, 0);
}

// ---- its wheels ----

void TyreExhibitAnim::Init() {
  kartWheelAnim.clear();
  for (int slot = 0; slot < WP_NUM; ++slot) {
    // This reference is good only until the next emplace_back, which may move the clips. The
    // states therefore capture `this` and the move, but not the clip.
    RawAnimClip& clip = kartWheelAnim.emplace_back(slot);
    auto order = static_cast<float>(slot);
    auto add = [&](const char* name, float seconds, void (TyreExhibitAnim::*move)(int, float)) {
      clip.AddState(name, seconds, [this, move](int key, float time) { (this->*move)(key, time); });
    };
    if (!Stays(slot)) {
      // For slots 0 to 3 the two waits and the move add up to 0.35 seconds, as in 0.05 + 0.2 + 0.1
      // for slot 1, so these wheels begin to spin together. Wheels that stay spin from the start.
      add("wait", order * 0.05f, &TyreExhibitAnim::Idle);
      add("move", 0.2f, &TyreExhibitAnim::MoveWheel);
      add("wait", (3 - order) * 0.05f, &TyreExhibitAnim::Idle2);
    }
    add("rotate", 0.5f, &TyreExhibitAnim::RotateWheel);
    add("rotate", 1, &TyreExhibitAnim::StopWheel);
  }
}

void TyreExhibitAnim::Idle(int slot, float time) { Place(slot, 0.35f, 0); }
// Goes from 0.35 to 0.05 in about 0.17 seconds, and stays there until the state ends at 0.2.
void TyreExhibitAnim::MoveWheel(int slot, float time) { Place(slot, std::max(0.3f - 1.75f * time, 0.0f) + 0.05f, 0); }
void TyreExhibitAnim::Idle2(int slot, float time) { Place(slot, 0.05f, 0); }
void TyreExhibitAnim::RotateWheel(int slot, float time) {
  // The last 0.05 closes during the spin. Half a second makes 720 degrees, two full turns, so the
  // step to 0 degrees afterwards is not seen.
  Place(slot, std::max(0.05f - 0.1f * time, 0.0f), 1440 * time);
}
void TyreExhibitAnim::StopWheel(int slot, float time) { Place(slot, 0, 0); }

void TyreExhibitAnim::Place(int slot, float outward, float degrees) {
  auto i = static_cast<size_t>(slot);
  // A negative slot becomes a huge number in the cast, so one test covers both ends.
  if (i >= WP_NUM || !CarWheels[i]) return;
  float side = Stays(slot) ? 0.0f : KartDynamicBase::IsMirrored(i) ? 1.0f : -1.0f;
  CarWheels[i]->SetLocalPosition(wheelOriginalPos + Vector3{outward * side, 0, 0});
  if (WheelRotRoot[i]) WheelRotRoot[i]->SetLocalEulerAngles(axis_ * degrees);
  // Turned back by the same angle, which cancels the spin for a part that hangs below the spinning
  // node.
  if (WheelNoRotRoot[i]) WheelNoRotRoot[i]->SetLocalEulerAngles(axis_ * -degrees);
}

void TyreExhibitAnim::Play() {
  for (int slot = 0; slot < WP_NUM; ++slot) {
    kartWheelAnim[static_cast<size_t>(slot)].Play();
    StopWheel(slot, 0);
  }
}
void TyreExhibitAnim::Stop() {
  for (int slot = 0; slot < WP_NUM; ++slot) {
    kartWheelAnim[static_cast<size_t>(slot)].Stop();
    StopWheel(slot, 0);
  }
}
void TyreExhibitAnim::Update() {
  for (size_t slot = 0; slot < WP_NUM; ++slot)
    if (CarWheels[slot]) kartWheelAnim[slot].Update();
}
