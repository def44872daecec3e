// How much the machine can draw.
#pragma once

class RzGFXQuality {
 public:
  static RzGFXQuality& Instance();
  static int GetTotalMemory();
  // The frame rate that the present switch asks for.
  void setFrameRate();

  // There are no tiers yet: one picture quality serves all, and switching changes nothing.
  void ReInit() {}
  void OnEnterGameMode() {}
  void OnExitGameMode() {}
  int Level() const { return 0; }
  int DefaultLevel() const { return 0; }
  void Apply(int level) {}
  void SetHighResOn(bool on) {}
  bool HighRes() const { return true; }
  void SetHighFpsOn(bool on) {}
  bool HighFps() const { return true; }
  bool gfx_debug = false;
};
