#include "core/Vibration.h"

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

Vibration::Vibration() : isVibrationOn(Preferences::GetInt(VIBRATION_KEY, 1) != 0) {}

void Vibration::SetVibrationOn(bool enable) {
  isVibrationOn = enable;
  Preferences::SetInt(VIBRATION_KEY, enable);
  Preferences::Save();
}

void Vibration::StartSingleVibrate(Time time, Amplitude amplitude) {
  if (!isVibrationOn) return;
  const int64_t pulse[] = {0, static_cast<int64_t>(time) * 100};
  Device::Vibrate(pulse, static_cast<float>(amplitude) / 255, -1);
}

void Vibration::StartWaveVibrate(Time time, Amplitude, Time interval, int repeat) {
  if (!isVibrationOn) return;
  const int64_t wave[] = {0, static_cast<int64_t>(time) * 100, static_cast<int64_t>(interval) * 100};
  Device::Vibrate(wave, static_cast<float>(std::clamp(defaultAmplitude, 0, 255)) / 255, repeat);
}

void Vibration::StartWaveVibrate(const std::vector<int64_t>& timings, const std::vector<int>& amplitudes, int repeat) {
  if (!isVibrationOn || timings.empty()) return;
  int strongest = 0;
  for (int amplitude : amplitudes) strongest = std::max(strongest, amplitude);
  Device::Vibrate(timings, static_cast<float>(std::min(strongest, 255)) / 255, repeat);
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
