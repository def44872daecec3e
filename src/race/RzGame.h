// The host of races. Its object outlives scenes and restarts.
#pragma once

#include "engine/SceneObject.h"

enum class RzGameStateEnum { GS_None, GS_Menu, GS_Loading, GS_InGame };

class RzGame : public engine::Component {
 public:
  // Found or made, and then initialised, while none is held. What goes wrong in Init leaves through here.
  static RzGame* Instance();
  // Reads all configuration tables and goes back to no state.
  void Init();
  static void DoDestory() { instance_ = nullptr; }

  void SetCurGameState(RzGameStateEnum state) { state_ = state; }
  RzGameStateEnum CurGameState() const { return state_; }

 private:
  static inline engine::Ref<RzGame> instance_;
  RzGameStateEnum state_ = RzGameStateEnum::GS_None;
};
