// A ghost that drives a recorded run again: it gets one sample with each record of the simulation, and has no sounds,
// no items and no HUD. Races against ghosts show a Rondel instead.
#pragma once

#include "kart/KartInGame.h"
#include "record/VisualRecord.h"

class CGhost : public engine::Component {
 public:
  engine::Ref<KartInGame> kartArt;  // its template sets it
  engine::Ref<CarEffect> carEffect;
  uint32_t kart_status = 0;
  int kart_id = 0, role_id = 0, wheel_id = 0;
  bool canDoUpdate = false;

  void UpdateKartArt(const RzPlayerData& data);
  void StartUpdate();
  void ConfigCarEffect(const RzPlayerData& data);
  void GenerateShadow();
  // Places the ghost's parent, and turns the ghost on it.
  void RefreshData(const VisGhost& sample);

  int GetWheelState() const { return kartArt ? kartArt->kartWheelState : 1; }
  uint32_t GetKartStatus() const { return kart_status & ~kTurnMask; }
  uint32_t GetKartTurnStatus() const { return kart_status & kTurnMask; }
  bool CheckKartStatus(uint32_t bits) const { return (kart_status & bits) == bits; }
  bool CheckTurnStatus(KartTurnStatus turn) const { return GetKartTurnStatus() == turn; }
  static int GetWheelPosByName(const std::string& name);
  static constexpr uint8_t GetSteer() { return 100; }
  static constexpr float GetCurSpeedKmh() { return 0; }

  void Awake() override;
  void Update() override;

 private:
  float wheelPitch_ = 0;  // degrees; kept here, since angles that are read back from a rotation stick near 90
  bool antiWheelShow = false;
};
