// Small components in the templates that karts are assembled from.
#pragma once

#include <memory>
#include <vector>

#include "engine/Animator.h"

class EffectPlayer;
class Role;

// Sits on a driver, and names the nodes that carry his items and his hat.
class RoleMountPoint : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> itemLeftHoldMount, hat_mount_point;
  // The exhibit's part that shows this driver: it has him sit or stand again whenever he comes into sight.
  void SetRole(const std::shared_ptr<Role>& role) { role_ = role; }
  void OnEnable() override;  // in exhibit/Role.cpp

 private:
  std::weak_ptr<Role> role_;
};

// Sits on a driver who can also ride a motorbike.
class RoleAnimControllerModify : public engine::Component {
 public:
  engine::Ref<engine::AnimatorController> originalCtrl, motoCtrl;
  void SwitchController(int type);  // 0: a kart, 1: a motorbike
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

// The exhausts of a kart's body, in the order of their names.
std::vector<engine::Transform*> ExhaustsOf(const engine::SceneObject& body);

// By how many metres a driver's name hangs higher above this hat; its template has a node "Tall" there.
float NameLift(const engine::SceneObject* hat);

// The flames of one exhaust.
class BoostEffectPlayer : public engine::Component {
 public:
  engine::Ref<EffectPlayer> boostBig, boostBigBase, boostSmall, boostSmallBase;
  void LoadEffect();
};
