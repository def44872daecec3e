// The host of races. Its object outlives scenes and restarts.
#pragma once

#include "engine/SceneObject.h"
#include "race/RzGameStateMgr.h"

class RzGame : public engine::Component {
 public:
  // Found or made, and then initialised, while none is held. What goes wrong in Init leaves through here.
  static RzGame* Instance();
  // Reads all configuration tables and goes back to no state.
  void Init();
  static void DoDestory() { instance_ = nullptr; }
  void Update() override;

  RzGameStateMgr gsMgr;
  RzGameStateEnum GetCurGameState() const { return gsMgr.GetCurState(); }
  void SetCurGameState(RzGameStateEnum state) { gsMgr.SetCurState(state); }

  // Every frame, from the HUD: the steering wheel, 0 to 200, and the bits of RzCtrl.
  void OnInput(uint8_t steer, uint32_t ctrl) { gsMgr.OnInput(steer | ctrl); }
  void OnSkipTrackIntro() { gsMgr.OnSkipTrackIntro(); }
  void PauseGame() { gsMgr.PauseGame(); }
  void ResumeGame() { gsMgr.ResumeGame(); }
  // Goes with the next control word; see RzInputEvt.
  void AddInputEvent(int ievtId, int ievtTarget, int ievtData) { gsMgr.AddInputEvent(ievtId, ievtTarget, ievtData); }

 private:
  static inline engine::Ref<RzGame> instance_;
};
