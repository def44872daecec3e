#pragma once

#include <string>

#include "engine/SceneObject.h"

// The dialogue before a section. There is none yet.
class StoryManager : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> SkipButton;
  void EnterStory(int sectionId) {}
  // The preference that is 1 once this player has seen a section's story to its end.
  static std::string FinishedKey(int sectionId);
};
