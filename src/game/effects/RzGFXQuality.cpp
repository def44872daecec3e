/*
 * Chooses a tier for the picture and turns the tier's row in the config tables into resolution,
 * effect switches, shader detail, engine quality and frame rate. ReInit takes the tier from the
 * stored settings or from a probe of the machine, Apply takes it from its caller, and both pass it
 * to DoApply. DoApply records the tier first, because EnterMode and SetLod look the row up again
 * by it. Menus and races read different columns of the same row, and isRacing_ remembers which of
 * them apply.
 */
#include "effects/RzGFXQuality.h"

#include <cmath>

#include "config/RzConfig.h"
#include "core/App.h"
#include "core/QualityUtils.h"
#include "effects/DeviceTier.h"
#include "engine/Camera.h"
#include "engine/Device.h"
#include "engine/Preferences.h"
#include "engine/Screen.h"
#include "engine/Time.h"
#include "setup/RzData.h"

using engine::Preferences;
using engine::Screen;

constexpr int kUsualFps = 30;

RzGFXQuality& RzGFXQuality::Instance() {
  static RzGFXQuality instance;
  return instance;
}

int RzGFXQuality::GetTotalMemory() { return QualityUtils::TotalMemory(); }

// ---- the machine ----

// For the rest of the game, too.
static void NoteMachine(int memory) {
  DeviceProfile::deviceModel = engine::Device::Model();
  DeviceProfile::systemMem = memory;
  DeviceProfile::coreNum = engine::Device::ProcessorCount();
  DeviceProfile::cpuFreq = engine::Device::ProcessorMegahertz();
}

// Runs while the static object in Instance() is still being built, so nothing it calls may ask for
// the instance.
void RzGFXQuality::Init() { NoteMachine(GetTotalMemory()); }

// With 8 cores on a machine whose processor also draws, 4 are counted. The screen counts by its
// number of pixels.
int RzGFXQuality::ProbeMachine() {
  using Profile = DeviceProfile;
  NoteMachine(GetTotalMemory());
  const RzData& data = RzData::Instance();
  // Where the processor draws, half of it is busy with that.
  const int cores = Profile::coreNum / (engine::Device::drawsByProcessor ? 2 : 1);
  return TierOf({Profile::deviceModel, Profile::systemMem, cores, Profile::cpuFreq,
                 data.InitScreenWidth * data.InitScreenHeight});
}

int RzGFXQuality::GetDefaultGFXQualityLevelIOS() {
  NoteMachine(engine::Device::SystemMemoryMegabytes());
  return TierOfListedPhone(DeviceProfile::deviceModel);
}

int RzGFXQuality::GetDefaultGFXQualityLevelEditor() {
  NoteMachine(engine::Device::SystemMemoryMegabytes());
  return QL_High;
}

int RzGFXQuality::DefaultGFXQualityLevel() {
  if (_defaultGFXQualityLevel == Invalid) _defaultGFXQualityLevel = ProbeMachine();
  return _defaultGFXQualityLevel;
}

// ---- settings ----

void RzGFXQuality::ReInit() {
  // Cleared before DoApply below, so that a start out of a race gets the settings for menus.
  isRacing_ = false;
  bool isResolutionChosen = Preferences::HasKey(GFX_HIGHRES_KEY);
  if (isResolutionChosen) isHighResOn = Preferences::GetInt(GFX_HIGHRES_KEY) != 0;
  // Every start begins with the usual frame rate. Scripts turn the high one on again for players who want it.
  SetHighFpsOn(false);
  int level = Preferences::HasKey(GFX_SAVE_KEY) ? std::clamp<int>(Preferences::GetInt(GFX_SAVE_KEY), QL_Low, QL_Cnt)
                                                : DefaultGFXQualityLevel();
  // Where neither tier nor resolution is stored, a strong machine begins in high resolution. That
  // is stored at once, so later starts read it as chosen, while the tier itself stays unstored.
  if (!Preferences::HasKey(GFX_SAVE_KEY) && level == QL_High && !isResolutionChosen) {
    isHighResOn = true;
    Preferences::SetInt(GFX_HIGHRES_KEY, 1);
    Preferences::Save();
  }
  DoApply(level);
}

const RzEffectSettingUnitCfg* RzGFXQuality::GetSettingUnitCfg(int level) {
  for (const auto& row : RzConfig::Instance().EffectSettingCfg.effect_settings)
    if (row->setting_id == level) return row.get();
  return nullptr;
}

void RzGFXQuality::Apply(int level) {
  if (level == cur_gfx_level_) return;
  DoApply(level);
  Preferences::SetInt(GFX_SAVE_KEY, level);
  Preferences::Save();
}

// Without a row for this level the tier is still recorded, but resolution, effects and frame rate
// stay as they were.
void RzGFXQuality::DoApply(int level) {
  cur_gfx_level_ = level;
  const auto* row = GetSettingUnitCfg(level);
  if (!row) return;
  setResolution(row->screen_scale);
  isUIBloomOn = row->bloomSwitch == 1;
  isMotionBlurOn = row->motionSwitch == 1;
  EnterMode(isRacing_);
  if (!isRacing_) SetUIBloom();
}

void RzGFXQuality::EnterMode(bool isInGame) {
  isRacing_ = isInGame;
  setFrameRate();
  SetLod(!isInGame);
  if (const auto* row = GetSettingUnitCfg(cur_gfx_level_))
    Screen::qualityLevel = GetEngineQualityLevel(isInGame ? row->ingame_engine_quality : row->ui_engine_quality);
}

void RzGFXQuality::SetUIBloom() {
  if (isRacing_) return;
  for (auto* effect : engine::scenes::FindComponents<engine::ImageEffect>(true)) effect->SetEnabled(isUIBloomOn);
}

void RzGFXQuality::SetLod(bool uiLod) {
  if (const auto* row = GetSettingUnitCfg(cur_gfx_level_))
    Screen::shaderDetail = uiLod ? row->ui_shader_lod : row->ingame_shader_lod;
}

// Counts from the window's size, not the picture's, so repeated calls do not shrink it further. At
// a scale of 0.75, a window of 1280 x 720 gives 960 x 540.
void RzGFXQuality::setResolution(float scale) {
  auto scaled = [&](int pixels) {
    return isHighResOn ? pixels : static_cast<int>(std::nearbyint(static_cast<float>(pixels) * scale));
  };
  Screen::SetResolution(scaled(Screen::windowWidth), scaled(Screen::windowHeight));
}

void RzGFXQuality::setIOSResolution(bool is_high_resolution) {
  const PictureSize whole{Screen::windowWidth, Screen::windowHeight};
  const PictureSize shown = is_high_resolution ? whole : UsualSizeOfListedPhone(whole);
  Screen::SetResolution(shown.width, shown.height);
}

// A high_fps of 0 or less in the tables keeps 30 frames even with the switch on.
void RzGFXQuality::setFrameRate() {
  int high = RzConfig::Instance().WorldGlobalCfg.high_fps;
  engine::Time::targetFrameRate = isHighFpsOn && high > 0 ? high : kUsualFps;
}

void RzGFXQuality::SetHighResOn(bool on) {
  isHighResOn = on;
  if (const auto* row = GetSettingUnitCfg(cur_gfx_level_)) setResolution(row->screen_scale);
  Preferences::SetInt(GFX_HIGHRES_KEY, on);
  Preferences::Save();
}

void RzGFXQuality::SetHighFpsOn(bool on) {
  isHighFpsOn = on;
  setFrameRate();
  Preferences::SetInt(GFX_HIGHFPS_KEY, on);
  Preferences::Save();
}
