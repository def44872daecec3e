// The quality of the picture: a tier, chosen by the player or guessed from the machine, and two switches for high
// resolution and a high frame rate.
#pragma once

#include <algorithm>

struct RzEffectSettingUnitCfg;

// Tiers, and the engine's quality levels, of which those with UI in their name are for menus.
enum RzGFXQualityLevel : int {
  Invalid = -1,
  QL_Low,
  QL_Middle,
  QL_High,
  QL_Cnt,
  UQL_Iphone6 = 0,
  UQL_Fastest,
  UQL_Good,
  UQL_Fantastic,
  UQL_UI_Fastest,
  UQL_UI_Good,
  UQL_UI_Fantastic,
  UQL_Cnt
};

class RzGFXQuality {
 public:
  // Names of the stored settings.
  static constexpr char GFX_SAVE_KEY[] = "RzGFXQualityKey", GFX_HIGHRES_KEY[] = "RzGFXHighResKey",
                        GFX_HIGHFPS_KEY[] = "RzGFXHighFpsKey";

  static RzGFXQuality& Instance();
  // In megabytes.
  static int GetTotalMemory();

  // Notes what the machine is, also for players who have chosen their tier. The first call of Instance does it.
  void Init();
  // Applies the stored settings, or those that suit the machine. To be called at every start of the game, once its
  // tables are loaded.
  void ReInit();
  // Applies a tier, and stores it as the player's choice.
  void Apply(int level);
  void DoApply(int level);  // without storing it
  void SetHighResOn(bool on);
  void SetHighFpsOn(bool on);

  void OnEnterGameMode() { EnterMode(true); }
  void OnExitGameMode() { EnterMode(false); }
  void SetLod(bool uiLod);
  // Outside of races, switches effects on whole pictures on or off, as the tier says.
  void SetUIBloom();
  // Applies the frame rate that the switch for it asks for.
  void setFrameRate();
  // `scale` is the picture's share of the window while high resolution is off.
  void setResolution(float scale);
  // For phones of which DeviceTier.h says the usual size.
  void setIOSResolution(bool is_high_resolution);

  // The picture's tier. A machine draws what it is set to, so both say the same.
  int cur_gfx_level() const { return cur_gfx_level_; }
  int real_gfx_level() const { return cur_gfx_level_; }
  // The tier that suits this machine, found once.
  int DefaultGFXQualityLevel();
  static int GetEngineQualityLevel(int level) { return std::clamp<int>(level, UQL_Iphone6, UQL_Cnt); }
  static bool isiPhone6() { return false; }
  bool HighRes() const { return isHighResOn; }
  bool HighFps() const { return isHighFpsOn; }
  bool IsMotionBlurOn() const { return isMotionBlurOn; }
  static const RzEffectSettingUnitCfg* GetSettingUnitCfg(int level);

  // For whoever asks by the kind of machine: these look anew at each call. The game itself needs none of them.
  int GetDefaultGFXQualityLevel() { return ProbeMachine(); }
  int GetDefaultGFXQualityLevelAndroid() { return ProbeMachine(); }
  int GetDefaultGFXQualityLevelIOS();     // by the list of phones
  int GetDefaultGFXQualityLevelEditor();  // always QL_High

  bool gfx_debug = false;  // effects that are made from now on stay empty

 private:
  RzGFXQuality() { Init(); }
  static int ProbeMachine();
  void EnterMode(bool isInGame);

  int cur_gfx_level_ = Invalid, _defaultGFXQualityLevel = Invalid;
  bool isRacing_ = false;
  bool isHighResOn = false, isHighFpsOn = false, isUIBloomOn = false, isMotionBlurOn = false;
};
