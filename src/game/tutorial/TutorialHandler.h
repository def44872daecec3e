#pragma once

#include "engine/SceneObject.h"

// Stands on an object that belongs to a mission of the guides, and knows from its first frame on how that one stands.
// Missions are numbers of the enumeration "TutorialType".
class TutorialHandler : public engine::Component {
 public:
  int type = 0;
  int checkFinish = 0;  // must be unfinished for this one to start
  int subId = 1;
  bool canStart = false, isFinish = false;

  void CheckTutorial();
  void Start() override { CheckTutorial(); }
};
