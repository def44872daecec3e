// Small components in the templates that karts are assembled from.
#pragma once

#include "engine/SceneObject.h"

class EffectPlayer;

// Sits on a driver, and names the nodes that carry his items and his hat.
class RoleMountPoint : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> itemLeftHoldMount, hat_mount_point;
};

// Marks the mount of a wheel on a suspension; the end of its object's name says which one.
class WheelParams : public engine::Component {
 public:
  float suspension_len = 0.1f, jump_suspension_speed = 5, suspension_acc = 300, suspension_speed_damp = 8;
};

// Sits beside the animator of a hovering wheel, whose clips call it when the kart begins and ends changing between
// rolling and hovering.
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
