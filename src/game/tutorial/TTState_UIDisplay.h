// Hints: shown one after the other, each until one of the conditions on its own object is met.
#pragma once

#include "tutorial/TTStateMachine.h"

class MixAnimation;
class VideoSectionUI;

enum class UIDisplayConditionType { None, WaitTime, WaitTouch };

// What a hint waits for. This kind itself waits until somebody calls Finish.
class TTUIDisplayCondition : public engine::Component {
 public:
  // Who waits for a time or for buttons sets it as he begins, and waits only while it stays so.
  UIDisplayConditionType type = UIDisplayConditionType::None;
  bool isFinish = false;
  virtual void Init();
  virtual void Finish();

 protected:
  engine::Ref<MixAnimation> mixAnim;

 private:
  TTActions actions_;
};

// On a film that goes with a hint.
class TTVideoPlayController : public engine::Component {
 public:
  engine::Ref<VideoSectionUI> videoPlay;
  void StartPlay();
  void Hide();
};

// On the object of a hint's voice.
class TTSoundEvent : public engine::Component {
 public:
  std::string evt;
};

class TTState_UIDisplay : public TTStateBase {
 public:
  using Objects = std::vector<engine::Ref<engine::SceneObject>>;
  Objects UIClips, SoundClips, VideoClips;  // what belongs together has the same place
  bool pauseGame = false, resumeGame = false;
  bool controlCountDown = false;  // the race's countdown begins at the end

  void Init() override;
  void ResetState() override;
  void Finish() override;
  void Update() override;
  static void PlayTutourialSound(const std::string& event) { TTStateMachine::PlayInScene(event); }

 private:
  void ShowNext();
  void ReplaceName(size_t clip);
  void PlaySoundAndVideo(size_t clip);

  size_t index_ = 0;
  std::vector<engine::Ref<TTUIDisplayCondition>> curUICondition;
  engine::Ref<TTVideoPlayController> curVideo;
};
