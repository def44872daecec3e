// Which state the game is in, and the way from one to the next.
#pragma once

#include <string>

#include "race/RzGhostGame.h"
#include "race/RzLoading.h"
#include "race/RzReplayGame.h"
#include "race/RzSingleGame.h"

class RzGameStateMgr {
 public:
  void Reset() { SetCurState(RzGameStateEnum::GS_None); }
  // Nothing happens when that is the state already, not even for a race of another kind. A race that cannot begin leads
  // back to the menu.
  void SetCurState(RzGameStateEnum state);
  // The object that stands for it; of races, the one for the kind that is set up now.
  RzGameState& GetState(RzGameStateEnum state);
  RzGameStateEnum GetCurState() const { return curState->GetState(); }
  // What the loading data asks for. Whatever was being loaded before goes, with what has been built of it.
  void BeginLoading();
  // To the menu, which tells the player why.
  void OnRaceFailed(const std::string& reason);
  // Once: what the menu still has to tell.
  std::string TakeFailure() { return std::exchange(failure_, {}); }

  void Update(float dt) { curState->OnUpdate(dt); }
  void OnInput(uint32_t ctrl) { curState->OnInput(ctrl); }
  void OnSkipTrackIntro() { curState->OnSkipTrackIntro(); }
  // Races over a network go on.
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
  RzNetGame gsLanGame, gsWanGame;
  RzGameState* curState = &gsNone;
  std::string failure_;
};
