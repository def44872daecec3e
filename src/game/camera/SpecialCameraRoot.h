// A stretch of a course that is seen in its own way: whoever drives through one of its gates gets its camera, until he
// drives out through another.
#pragma once

#include <vector>

#include "engine/Collider.h"

class SpecialCameraController;

class SpecialCameraRoot : public engine::Component {
 public:
  std::vector<engine::Ref<engine::BoxCollider>> enterTriggers, leaveTriggers;

  void OnTriggered(bool isEnter);
  // Tells the race's camera that the player is in such an area, and how `data` wants it there.
  static void SetSpecialCamera(bool isEnter, const SpecialCameraController* data);
  void Start() override;

 private:
  // Switches the gates that lead out on while the kart is inside, else those that lead in; the others are off.
  void Arm(bool isInside);
  engine::Ref<SpecialCameraController> data_;  // on the same object; holds the camera's values for this stretch
};

// On each gate.
class SpecialCameraNode : public engine::Component {
 public:
  engine::Ref<SpecialCameraRoot> root;
  bool isEnter = false;

  void OnTriggerEnter(engine::Collider& other) override;
};
