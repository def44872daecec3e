// The quality of the picture: a tier, chosen by the player or guessed from the machine, and two switches for high
// resolution and a high frame rate.
#pragma once

struct RzEffectSettingUnitCfg;

enum RzGFXQualityLevel : int { Invalid = -1, QL_Low, QL_Middle, QL_High, QL_Cnt };

class RzGFXQuality {
 public:
  static RzGFXQuality& Instance();
  // In megabytes.
  static int GetTotalMemory();

  // Applies the stored settings, or those that suit the machine. To be called at every start of the game, once its
  // tables are loaded.
  void ReInit();
  // Applies a tier, and stores it as the player's choice.
  void Apply(int level);
  void SetHighResOn(bool on);
  void SetHighFpsOn(bool on);

  void OnEnterGameMode() { EnterMode(true); }
  void OnExitGameMode() { EnterMode(false); }
  void SetLod(bool uiLod);
  // Switches the glow of menus. There is none yet.
  void SetUIBloom() {}
  // Applies the frame rate that the switch for it asks for.
  void setFrameRate();

  int Level() const { return cur_gfx_level_; }
  int DefaultLevel();
  bool HighRes() const { return isHighResOn; }
  bool HighFps() const { return isHighFpsOn; }
  bool IsMotionBlurOn() const { return isMotionBlurOn; }
  static const RzEffectSettingUnitCfg* GetSettingUnitCfg(int level);

  bool gfx_debug = false;  // effects that are made from now on stay empty

 private:
  RzGFXQuality() = default;
  void DoApply(int level);
  void EnterMode(bool isInGame);
  void setResolution(float scale);
  int ProbeMachine();

  int cur_gfx_level_ = Invalid, _defaultGFXQualityLevel = Invalid;
  bool isRacing_ = false;
  bool isHighResOn = false, isHighFpsOn = false, isUIBloomOn = false, isMotionBlurOn = false;
};
