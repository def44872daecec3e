// Pulses and patterns of the device's vibrator, and the player's switch for it.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/Value.h"

class Vibration {
 public:
  enum class Time { Short = 1, Medium = 3, Long = 5 };           // in units of 100 ms
  enum class Amplitude { Soft = 10, Medium = 60, Heavy = 120 };  // of 255
  enum class NotificationFeedback { Success, Warning, Error };

  static Vibration& Instance();

  void SetVibrationOn(bool enable);
  bool GetVibrationState() const { return isVibrationOn; }
  void StartSingleVibrate(Time time, Amplitude amplitude);
  // `repeat` is the index in the pattern (pause, pulse, pause) at which it starts over; -1 plays it once. The pulse is
  // as strong as `defaultAmplitude` says.
  void StartWaveVibrate(Time time, Amplitude amplitude, Time interval, int repeat);
  // A pattern in milliseconds, and how strong each part of it is. Without amplitudes, pauses and pulses alternate.
  void StartWaveVibrate(const std::vector<int64_t>& timings, const std::vector<int>& amplitudes, int repeat);
  void StopVibrate();
  // Does nothing: only the other phone system has these kinds of feedback.
  void StartTapticVibrate(NotificationFeedback) {}
  void SetAnd_iOSvibration(const engine::Function& android, const engine::Function& iOS);

  int defaultAmplitude = 128;
  // The phone system's own objects, for the scripts. Other systems have none.
  static inline engine::Value playerClass, currentActivity, vibrator, vibrationEffectClass;

 private:
  Vibration();
  bool isVibrationOn = true;
};
