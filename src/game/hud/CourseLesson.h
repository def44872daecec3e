// The lesson that a course may bring: the HUD begins it once the course has been introduced. tutorial/TTStateMachine.h
// has what it teaches.
#pragma once

#include "engine/SceneObject.h"

class CourseLesson : public engine::Component {
 public:
  bool enableTutourial = false;
  int tutourialId = 0;
  // Whether there is something to teach.
  virtual bool IsReady() const = 0;
  virtual void StartTutourial() = 0;
};
