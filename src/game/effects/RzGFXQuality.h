// How much of the picture the machine can draw: a tier that the player chooses, or that is guessed from the machine,
// and two switches.
#pragma once

struct RzEffectSettingUnitCfg;

enum RzGFXQualityLevel : int { Invalid = -1, QL_Low, QL_Middle, QL_High, QL_Cnt };

class RzGFXQuality {
 public:
  static RzGFXQuality& Instance();
  // Megabytes.
  static int GetTotalMemory();

  // What the last time left behind, or what suits the machine. With every start of the game, once its tables are there.
  void ReInit();
  // Keeps it as the player's choice.
  void Apply(int level);
  void SetHighResOn(bool on);
  void SetHighFpsOn(bool on);

  void OnEnterGameMode() { EnterMode(true); }
  void OnExitGameMode() { EnterMode(false); }
  void SetLod(bool uiLod);
  // Switches the glow of menus. There is none yet.
  void SetUIBloom() {}
  // The frame rate that the present switch asks for.
  void setFrameRate();

  int Level() const { return cur_gfx_level_; }
  int DefaultLevel();
  bool HighRes() const { return isHighResOn; }
  bool HighFps() const { return isHighFpsOn; }
  bool IsMotionBlurOn() const { return isMotionBlurOn; }
  static const RzEffectSettingUnitCfg* GetSettingUnitCfg(int level);

  bool gfx_debug = false;  // effects that appear from now on are empty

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
