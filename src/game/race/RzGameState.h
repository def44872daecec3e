// One thing that the game can be doing.
#pragma once

#include <cstdint>

#include "setup/RzLoadingData.h"

class RzGameState {
 public:
  virtual ~RzGameState() = default;
  RzGameStateEnum GetState() const { return gs_; }

  virtual void OnEnter(RzGameStateEnum prev);
  virtual void OnExit(RzGameStateEnum next);
  virtual void OnUpdate(float dt) {}
  virtual void OnInput(uint32_t input) {}  // a control word, see RzCtrl
  virtual void OnSkipTrackIntro() {}

 protected:
  RzGameStateEnum gs_ = RzGameStateEnum::GS_None;
};

class RzMenu : public RzGameState {
 public:
  RzMenu() { gs_ = RzGameStateEnum::GS_Menu; }
  void OnEnter(RzGameStateEnum prev) override;
  void OnExit(RzGameStateEnum next) override;
};
