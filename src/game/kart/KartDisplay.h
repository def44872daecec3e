// Karts that only stand there: one that is built from ids in its template, and the still copy of a racing kart whose
// outline becomes its shadow.
#pragma once

#include "kart/KartDynamicBase.h"

class KartDisplay : public KartDynamicBase {
 public:
  bool LoadFromData = false;  // takes the numbers of these ids out of the tables, in the next frame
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
  // 0: on its wheels, 1: on those that hover.
  void SetKartType(int type);

  void TryUpdateKart(bool loadRole) override;
  std::string ResourcesFolder() const override { return "KartInGamePrefab/"; }
  bool LoadResources(bool loadRole) override;
  void Start() override {}
  void Update() override {}
};
