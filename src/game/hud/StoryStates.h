// The parts of a story, which StoryManager leads through.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/Event.h"
#include "engine/Text.h"
#include "engine/Ui.h"

class MixAnimation;

// Somebody's line: a portrait, a name and what is said. It stays until it was clicked or its time is over.
class StoryUIUnit : public engine::Component {
 public:
  float timeToStay = 0;   // seconds until it closes by itself
  float timeToClick = 0;  // seconds in which a click only skips the entrance
  engine::Ref<engine::Image> imgRole;
  engine::Ref<engine::Text> textRole, textDialog;
  engine::Ref<MixAnimation> mixAnim;

  // Its first child takes the clicks.
  void EnterUnit();
  bool IsFinish() const { return isFinish_; }
  void OnClick();

  void Start() override;
  void Update() override;

 private:
  bool isFinish_ = false;
  float lastTime_ = 0;  // seconds that it has been shown
  engine::Connection click_;
};

class StoryStateBase : public engine::Component {
 public:
  engine::Ref<StoryStateBase> nextState;
  bool isFinish = true;
  virtual void EnterState() { isFinish = false; }
  virtual void ExitState() {}
};

// Shows units one after the other, each with its sound.
class StoryState_UI : public StoryStateBase {
 public:
  std::vector<engine::Ref<StoryUIUnit>> uiToShow;
  // May be shorter. An empty one only silences the voice before it, and without any that voice goes on.
  std::vector<std::optional<std::string>> soundToPlay;

  void EnterState() override;
  void Update() override;

 private:
  void EnterUnit(size_t index);
  size_t curUIidx_ = 0;
};
