/*
 * Turns requests for a vibration into a list of parts, each with a length and a strength from 0 to
 * 1, and hands it to the device. Both simpler starts build such lists and end in the
 * StartWaveVibrate that takes timings, which alone checks the player's switch. The switch is read
 * from the preferences when the single instance is made, and written back at each change.
 */
#include "core/Vibration.h"

#include <algorithm>
#include <stdexcept>

#include "engine/Device.h"
#include "engine/Preferences.h"
#include "engine/Types.h"

using engine::Device;
using engine::Preferences;

static constexpr char VIBRATION_KEY[] = "VibrationKey";

Vibration& Vibration::Instance() {
  static Vibration instance;
  return instance;
}

// Without a stored choice, vibration is on.
Vibration::Vibration() : isVibrationOn(Preferences::GetInt(VIBRATION_KEY, 1) != 0) {}

// Saves at once, without waiting for another save. A vibration already running is not cancelled
// here.
void Vibration::SetVibrationOn(bool enable) {
  isVibrationOn = enable;
  Preferences::SetInt(VIBRATION_KEY, enable);
  Preferences::Save();
}

static int64_t MillisecondsOf(Vibration::Time time) { return static_cast<int64_t>(time) * 100; }

// Gives the strength explicitly, since without amplitudes the part at index 0 would count as a
// pause.
void Vibration::StartSingleVibrate(Time time, Amplitude amplitude) {
  StartWaveVibrate({MillisecondsOf(time)}, {static_cast<int>(amplitude)}, -1);
}

void Vibration::StartWaveVibrate(Time time, Amplitude, Time interval, int repeat) {
  // The empty pause in front puts the pulse at an odd index, where it gets defaultAmplitude.
  // Medium and Short give pauses of 0 and 100 ms around a pulse of 300.
  StartWaveVibrate({0, MillisecondsOf(time), MillisecondsOf(interval)}, {}, repeat);
}

void Vibration::StartWaveVibrate(const std::vector<int64_t>& timings, const std::vector<int>& amplitudes, int repeat) {
  // With the switch off, lists of unequal length return here too, before the check that throws.
  if (!isVibrationOn) return;
  if (!amplitudes.empty() && amplitudes.size() != timings.size())
    throw std::invalid_argument("a vibration needs as many amplitudes as timings");
  std::vector<Device::Pulse> pattern;
  for (size_t i = 0; i < timings.size(); ++i) {
    // Strengths outside 0 to 255 are cut: 300 becomes 1.0, while 128 gives about 0.5.
    const int amplitude = !amplitudes.empty() ? amplitudes[i] : i % 2 == 0 ? 0 : defaultAmplitude;
    pattern.push_back({timings[i], static_cast<float>(std::clamp(amplitude, 0, 255)) / 255});
  }
  Device::Vibrate(pattern, repeat);
}

void Vibration::StopVibrate() { Device::CancelVibration(); }

void Vibration::SetAnd_iOSvibration(const engine::Function& android, const engine::Function&) {
  if (android) android();
}

static void DescribeVibration() {
  using V = Vibration;
  engine::Describe<V>("Vibration")
      .Field("defaultAmplitude", &V::defaultAmplitude)
      .StaticField("playerClass", &V::playerClass)
      .StaticField("currentActivity", &V::currentActivity)
      .StaticField("vibrator", &V::vibrator)
      .StaticField("vibrationEffectClass", &V::vibrationEffectClass)
      .StaticProperty("Instance", &V::Instance)
      .Operation("SetVibrationOn", &V::SetVibrationOn)
      .Operation("GetVibrationState", &V::GetVibrationState)
      .Operation("StartSingleVibrate", &V::StartSingleVibrate)
      .Operation("StartWaveVibrate",
                 static_cast<void (V::*)(V::Time, V::Amplitude, V::Time, int)>(&V::StartWaveVibrate))
      .Operation(
          "StartWaveVibrate",
          static_cast<void (V::*)(const std::vector<int64_t>&, const std::vector<int>&, int)>(&V::StartWaveVibrate))
      .Operation("StopVibrate", &V::StopVibrate)
      .Operation("StartTapticVibrate", &V::StartTapticVibrate)
      .Operation("SetAnd_iOSvibration", &V::SetAnd_iOSvibration);
  engine::DescribeEnum("Vibration.Time")
      .Constant("Short", V::Time::Short)
      .Constant("Medium", V::Time::Medium)
      .Constant("Long", V::Time::Long);
  engine::DescribeEnum("Vibration.Amplitude")
      .Constant("Soft", V::Amplitude::Soft)
      .Constant("Medium", V::Amplitude::Medium)
      .Constant("Heavy", V::Amplitude::Heavy);
  engine::DescribeEnum("Vibration.NotificationFeedback")
      .Constant("Success", V::NotificationFeedback::Success)
      .Constant("Warning", V::NotificationFeedback::Warning)
      .Constant("Error", V::NotificationFeedback::Error);
}
static const engine::Description kVibrationTypes(&DescribeVibration);
