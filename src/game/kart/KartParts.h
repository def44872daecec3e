// Small components in the templates that karts are assembled from.
#pragma once

#include "engine/SceneObject.h"

class EffectPlayer;

// On a driver: where things hang on him.
class RoleMountPoint : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> itemLeftHoldMount, hat_mount_point;
};

// Marks the mount of a wheel on a suspension; the end of its object's name says which one.
class WheelParams : public engine::Component {
 public:
  float suspension_len = 0.1f, jump_suspension_speed = 5, suspension_acc = 300, suspension_speed_damp = 8;
};

// Beside the animation of a wheel that hovers: its clips tell the kart how far the change has come.
class KartAntWheelController : public engine::Component {
 public:
  void OnAnimBegin();
  void OnAntWheelCallbackEnd();
  void OnNormalWheelCallbackEnd();
};

// The flames of one exhaust.
class BoostEffectPlayer : public engine::Component {
 public:
  engine::Ref<EffectPlayer> boostBig, boostBigBase, boostSmall, boostSmallBase;
  void LoadEffect();
};
