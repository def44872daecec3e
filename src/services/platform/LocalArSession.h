// Stands in for a device with a camera: somebody holds it over an empty floor, and walks round a point that he looks
// at.
#pragma once

#include <map>

#include "engine/PointerEvents.h"
#include "engine/Ui.h"
#include "platform/ArSession.h"

// The person who holds the device. Scripts lead him, and his hands move him from there.
struct ArViewer {
  static inline engine::Vector3 lookAt;  // on the floor
  static inline float yaw = 0, pitch = 0, distance = 0;

  static void Reset();
  static void Turn(float degrees, float down);
  static void Approach(float factor);  // of the distance
};

class LocalArSession : public engine::Component, public ArSession {
 public:
  // A metre of the room is this much in the game, so that a whole course lies on a table.
  static constexpr float kMetre = 200;
  static inline bool isSupported = true;

  bool IsSupported() const override { return isSupported; }
  bool Supports(const ArTracking&) const override { return isSupported; }
  void Run(const ArTracking& tracking, int options) override;
  void Pause() override { isRunning_ = false; }
  engine::Matrix4 Pose() const override;
  engine::Matrix4 Projection() const override;
  std::vector<engine::Matrix4> HitTest(engine::Vector2 point, int hitTypes) const override;
  void Update() override;

 private:
  ArTracking tracking_;
  ArCamera camera_;
  int frames_ = 0;
  bool isRunning_ = false;
};

// An area of the screen where hands move the viewer: a finger or the mouse walks round, two fingers or the wheel go
// nearer, and so do keys.
class ArHands : public engine::Component, public engine::UiListener {
 public:
  engine::UiEventMask ListensTo() const override;
  void OnUiEvent(engine::UiEventKind kind, engine::PointerEvent& event) override;
  void OnDisable() override { fingers_.clear(); }
  void Update() override;
  engine::UiEvent<engine::Vector2> onTap;  // where, in pixels

 private:
  std::map<int, engine::Vector2> fingers_;
};
