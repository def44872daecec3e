// The host of races. Its object outlives scenes and restarts.
#pragma once

#include "engine/SceneObject.h"
#include "race/RzGameStateMgr.h"

class RzGame : public engine::Component {
 public:
  // Finds or creates the host at the first call, and initialises it. Throws what Init throws.
  static RzGame* Instance();
  // Reads all configuration tables, and leaves the present state for GS_None.
  void Init();
  static void DoDestory() { instance_ = nullptr; }
  void Update() override;

  RzGameStateMgr gsMgr;
  RzGameStateEnum GetCurGameState() const { return gsMgr.GetCurState(); }
  void SetCurGameState(RzGameStateEnum state) { gsMgr.SetCurState(state); }

  // The HUD calls it in every frame, with the steering wheel (0 to 200) and the bits of RzCtrl.
  void OnInput(uint8_t steer, uint32_t ctrl) { gsMgr.OnInput(steer | ctrl); }
  void OnSkipTrackIntro() { gsMgr.OnSkipTrackIntro(); }
  void PauseGame() { gsMgr.PauseGame(); }
  void ResumeGame() { gsMgr.ResumeGame(); }
  // Sends an event of RzInputEvt with the next control word.
  void AddInputEvent(int ievtId, int ievtTarget, int ievtData) { gsMgr.AddInputEvent(ievtId, ievtTarget, ievtData); }

 private:
  static inline engine::Ref<RzGame> instance_;
};
