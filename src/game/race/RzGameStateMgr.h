// Which state the game is in, and the way from one to the next.
#pragma once

#include <string>

#include "race/NetworkRaces.h"
#include "race/RzGhostGame.h"
#include "race/RzLoading.h"
#include "race/RzReplayGame.h"
#include "race/RzSingleGame.h"

class RzGameStateMgr {
 public:
  void Reset() { SetCurState(RzGameStateEnum::GS_None); }
  // Does nothing if `state` is the present one, even if a race of another kind has been set up. If a race cannot begin,
  // the menu is loaded.
  void SetCurState(RzGameStateEnum state);
  // The object for a state. For GS_InGame it is that of the kind of race that is set up now.
  RzGameState& GetState(RzGameStateEnum state);
  RzGameStateEnum GetCurState() const { return curState->GetState(); }
  // Loads what RzLoadingData names. A loading that is under way is given up.
  void BeginLoading();
  // Loads the menu, which tells the player the reason.
  void OnRaceFailed(const std::string& reason);
  // The reason that the menu has still to tell; the next call returns an empty text.
  std::string TakeFailure() { return std::exchange(failure_, {}); }

  void Update(float dt) { curState->OnUpdate(dt); }
  void OnInput(uint32_t ctrl) { curState->OnInput(ctrl); }
  void OnSkipTrackIntro() { curState->OnSkipTrackIntro(); }
  // Pause and resume races that this device runs alone; races over a network go on.
  void PauseGame();
  void ResumeGame();
  void AddInputEvent(int ievtId, int ievtTarget, int ievtData);

 private:
  RzGameState gsNone;
  RzMenu gsMenu;
  RzLoading gsLoading;
  RzSingleGame gsSingleGame;
  RzGhostGame gsGhostGame;
  RzReplayGame gsReplayGame;
  std::unique_ptr<RzGameState> gsLanGame = MakeLanGame(), gsWanGame = MakeWanGame();
  RzGameState* curState = &gsNone;
  std::string failure_;
};
