// A film on an object of the interface, beside its player and the surface that shows it.
#pragma once

#include <functional>
#include <string>

#include "engine/FilmPlayer.h"

// Sixty pictures a second while a film is shown. Each class of widgets remembers the rate that it has replaced.
class VideoFrameRate {
 public:
  void Raise(int& oldFrameRate);
  void Restore(int oldFrameRate);

 private:
  bool isRaised_ = false;
};

// Lets the widget hear what its player does, unless content has bound the player's events itself.
template <class Widget>
engine::Connection ListenToMedia(Widget* widget, engine::FilmPlayer& player) {
  if (!player.events.callbacks.empty()) return {};
  return player.events.event.Connect(
      widget, [widget](engine::FilmEvent event, engine::FilmError error) { widget->OnMediaEvent(event, error); });
}

class VideoUI : public engine::Component {
 public:
  using Callback = std::function<void(VideoUI*)>;
  static inline int oldFrameRate = 0;
  static inline bool ShowFrameRate = true;
  bool ShowWhenReady = false;

  void Awake() override;
  void OnEnable() override { frameRate_.Raise(oldFrameRate); }
  void OnDisable() override { frameRate_.Restore(oldFrameRate); }

  void DoInit();
  // Below the packaged content; a plain name is one in the folder "video".
  void SetVideo(const std::string& videoName);
  void Play();
  void Pause();
  void Stop();
  void ReWind(bool bPause);
  // Also tells the callbacks at once what has already happened.
  void RegistEvent(Callback onPrePare, Callback onPlayEnd, Callback onFirstFrameReady);
  engine::FilmPlayer* MediaInfo() const { return mediaPlayer; }
  engine::FilmPlayer* MediaControl() const { return mediaPlayer; }
  // For content that listens to the player itself.
  void OnMediaEvent(engine::FilmEvent event, engine::FilmError error);

  // Below the packaged content, or as a newer copy in the writable data folder.
  static bool Exists(const std::string& film);
  // Has the player open its film, from the writable data folder where a newer copy of it lies.
  static void CheckMediaHotPatch(engine::FilmPlayer* media);
  // After a failure: puts a damaged newer copy aside and opens the packaged film. False when it was no newer copy.
  static bool OpenPackaged(engine::FilmPlayer& media);

 private:
  void Bind();
  void HideUntilPlayed();
  void Tell(Callback callback);  // a copy, since it may register others

  engine::Ref<engine::FilmSurface> displayUI;
  engine::Ref<engine::FilmPlayer> mediaPlayer;
  engine::Connection heard_;
  Callback onPrePare, onPlayEnd, onFirstFrameReady;
  bool isFirstFrameReady = false;
  VideoFrameRate frameRate_;
};
