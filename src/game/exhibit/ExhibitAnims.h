// How new parts of a kart on show come in: the kart drops and springs; wheels slide in one after the other, and spin.
#pragma once

#include "effects/RawAnimClip.h"
#include "kart/KartDynamicBase.h"

class KartExhibitAnim {
 public:
  KartExhibitAnim() { Init(); }
  KartExhibitAnim(const KartExhibitAnim&) = delete;

  // These parts are new, and rest as they are now; either may be none.
  void OnSuspensionLoadFinish(engine::Transform* suspension);
  void OnKartLoadFinish(engine::Transform* body);
  void Play() { clip_.Play(); }
  void Stop();  // puts the parts back to rest
  void Update() { clip_.Update(); }

  // Makes the animation anew.
  void Init();
  // Its three moves, `time` seconds after each has begun. There is one kart, so the key is always 0.
  void KartDropDown(int key, float time);
  void KartSpring(int key, float time);
  void KartStop(int key, float time);

 private:
  RawAnimClip clip_{0};
  engine::Ref<engine::Transform> suspensionTrans, kartBodyTrans;
  float susOriginalY = 0, bodyOriginalY = 0;
};

class TyreExhibitAnim {
 public:
  // `axis` is the one about which wheels spin. Wheels in the middle only spin, or come in from the right.
  explicit TyreExhibitAnim(engine::Vector3 axis, bool middleStays = true) : axis_(axis), middleStays_(middleStays) {
    Init();
  }
  TyreExhibitAnim(const TyreExhibitAnim&) = delete;

  // The wheels, the nodes that spin them, and what of them does not spin.
  PerWheel<engine::Ref<engine::Transform>> CarWheels, WheelRotRoot, WheelNoRotRoot;
  engine::Vector3 wheelOriginalPos;

  void Play();
  void Stop();  // puts the wheels back to rest
  void Update();

  // Makes the animations of all wheels anew.
  void Init();
  // The moves of one wheel, `time` seconds after each has begun.
  void Idle(int slot, float time);
  void MoveWheel(int slot, float time);
  void Idle2(int slot, float time);
  void RotateWheel(int slot, float time);
  void StopWheel(int slot, float time);

 private:
  // `outward` is the distance from the kart in metres.
  void Place(int slot, float outward, float degrees);

  bool Stays(int slot) const { return middleStays_ && (slot == WP_CF || slot == WP_CB); }

  engine::Vector3 axis_;
  bool middleStays_;
  std::vector<RawAnimClip> kartWheelAnim;
};
