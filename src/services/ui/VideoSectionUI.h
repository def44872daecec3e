// A film in sections: it stops where something is to be explained.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "ui/VideoUI.h"

// A moment of the film that is told of.
struct VideoSectionEvent {
  std::string EventName;
  float Time = 0;  // seconds from the film's beginning
  bool NeedPause = true;
};

class VideoSectionUI : public engine::Component {
 public:
  static inline int oldFrameRate = 0;
  bool PlayOnShow = false;
  std::vector<std::shared_ptr<VideoSectionEvent>> PlaySection;  // in the order of their times
  std::function<void(const std::string&, float)> OnPlayEvent;

  void Awake() override;
  void OnEnable() override;
  void OnDisable() override { frameRate_.Restore(oldFrameRate); }
  void Update() override;
  void OnPanel() override;

  // Also goes on after a stop.
  void Play();
  void Pause();
  void Stop();
  void ReWind(bool bPause);
  // For content that listens to the player itself.
  void OnMediaEvent(engine::FilmEvent event, engine::FilmError error);

 private:
  void Tell(const std::string& name, float time);

  engine::Ref<engine::FilmPlayer> mediaPlayer;
  engine::Connection heard_;
  int playIndex = -1;  // of the next moment
  VideoFrameRate frameRate_;
};
