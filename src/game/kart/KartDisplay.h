// Karts that only stand there. KartDisplay is built from the ids in its template; KartShadow is a still copy of a
// racing kart, whose outline becomes that kart's shadow.
#pragma once

#include "kart/KartDynamicBase.h"

class KartDisplay : public KartDynamicBase {
 public:
  bool LoadFromData = false;  // looks up the ids below in the tables, in the next frame
  int DemoRoleId = -1, DemoKartId = -1, DemoWheelId = -1;

  std::string ResourcesFolder() const override { return "KartInGamePrefab/"; }
  void Clear(bool loadRole) override;
  bool LoadResources(bool loadRole) override;
  void Update() override;

 private:
  void TakeNumbers();
};

class KartShadow : public KartDynamicBase {
 public:
  // Which wheels the copy shows: 0: those that roll, 1: those that hover.
  void SetKartType(int type);

  void TryUpdateKart(bool loadRole) override;
  std::string ResourcesFolder() const override { return "KartInGamePrefab/"; }
  bool LoadResources(bool loadRole) override;
  void Start() override {}
  void Update() override {}
};
