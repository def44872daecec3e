// How new parts of a kart on show come in: the kart drops and springs; wheels slide in one after the other, and spin.
#pragma once

#include "effects/RawAnimClip.h"
#include "kart/KartDynamicBase.h"

class KartExhibitAnim {
 public:
  KartExhibitAnim();
  KartExhibitAnim(const KartExhibitAnim&) = delete;

  // Takes the parts as they rest now; either may be none.
  void Capture(engine::Transform* suspension, engine::Transform* body);
  void Play() { clip_.Play(); }
  void Stop();  // puts the parts back to rest
  void Update() { clip_.Update(); }

 private:
  void Rest();

  RawAnimClip clip_{0};
  engine::Ref<engine::Transform> suspensionTrans, kartBodyTrans;
  float susOriginalY = 0, bodyOriginalY = 0;
};

class TyreExhibitAnim {
 public:
  // `axis` is the one about which wheels spin.
  explicit TyreExhibitAnim(engine::Vector3 axis);
  TyreExhibitAnim(const TyreExhibitAnim&) = delete;

  // The wheels, the nodes that spin them, and what of them does not spin.
  PerWheel<engine::Ref<engine::Transform>> CarWheels, WheelRotRoot, WheelNoRotRoot;
  engine::Vector3 wheelOriginalPos;

  void Play();
  void Stop();  // puts the wheels back to rest
  void Update();

 private:
  // `outward` is the distance from the kart in metres.
  void Place(int slot, float outward, float degrees);

  engine::Vector3 axis_;
  std::vector<RawAnimClip> kartWheelAnim;
};
