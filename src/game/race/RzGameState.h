// What the game is doing: nothing yet, the menu, loading, or a race of some kind.
#pragma once

#include <cstdint>

enum class RzGameStateEnum { GS_None, GS_Menu, GS_Loading, GS_InGame };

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
