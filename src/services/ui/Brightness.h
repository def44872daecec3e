// Darkens parts of the interface, and gives them their colours back.
#pragma once

#include "ui/GraphicColors.h"

// An object and all below it. The colours are those before the first time.
class Brightness : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> EffectObj;  // none: its own
  float Value = -1;                            // from the beginning; less than 0: as it is
  GraphicColors colorCache;
  void SetEffectObj(engine::SceneObject* obj) { EffectObj = obj; }
  void SetBrightness(float val);
  void Recover();
  void Awake() override;
};

// On a lock that lies on something: while it is shown, all but the lock is dark, or translucent.
class LockBrightness : public engine::Component {
 public:
  float Value = 0.5f;
  bool Transparency = false;
  GraphicColors colorCache;
  void SetBrightness(float val);
  void Recover();
  void OnEnable() override { SetBrightness(Value); }
  void OnDisable() override { Recover(); }
};
