// Small things beside the road that answer karts: signs that light up for a drift, and a barrier that lifts.
#pragma once

#include <vector>

#include "engine/Collider.h"
#include "engine/Renderer.h"

class DriftMarkObject;

// Above a group of signs, which are only there in drift races. A sign is a child whose name begins with "Sign". Below
// its children A1 and A2 lies one face each; both shine while the player drifts in one of the sign's zones.
class DriftMarkManager : public engine::Component {
 public:
  engine::Ref<engine::Material> A1NormalMat, A1SpecialMat, A2NormalMat, A2SpecialMat;
  bool isValid = false;  // this is a drift race

  void Start() override;
  void Update() override;

 private:
  struct Sign {
    engine::Ref<DriftMarkObject> mark;
    engine::Ref<engine::MeshRenderer> a1, a2;
    bool shines = false;
  };
  void Light(Sign& sign, bool on) const;
  std::vector<Sign> signs_;
};

// On each sign: in how many of its zones the player is.
class DriftMarkObject : public engine::Component {
 public:
  int enterCount = 0;

  void Enter() { ++enterCount; }
  void Leave() { enterCount = std::max(enterCount - 1, 0); }
  void Start() override { enterCount = 0; }
};

// On each zone, which lies anywhere below its sign.
class DriftMarkTrigger : public engine::Component {
 public:
  engine::Ref<DriftMarkObject> parentObj;

  void Start() override { parentObj = Owner().GetComponentInParent<DriftMarkObject>(); }
  void OnTriggerEnter(engine::Collider& other) override;
  void OnTriggerExit(engine::Collider& other) override;
};

// Lifts an arm for whatever comes, and lowers it some time after the last arrival.
class GanUpTrigger : public engine::Component {
 public:
  engine::Ref<engine::Transform> gan;                       // the arm; it turns about its x axis
  float TargetAngle = 70, MoveSpeed = 140, StayUpTime = 2;  // degrees, degrees a second, seconds

  void OnTriggerEnter(engine::Collider& other) override;
  void Update() override;

 private:
  float local_timer = 0, cur_target_angle = 0, cur_angle = 0;
};

// Above a group of ghost karts: switches on the first of several. Those that are off do not count.
class GhostSelect : public engine::Component {
 public:
  void Awake() override;
};
