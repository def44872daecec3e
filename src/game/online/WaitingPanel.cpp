/*
 * Shows, frame by frame, whom a multiplayer race is waiting for, and the player's own result once
 * he is home. Update picks one of two lists of names, those who load or those who still drive, and
 * hides the line when the list is empty.
 */
#include "online/WaitingPanel.h"

#include "config/LocalizationMgr.h"
#include "engine/Types.h"
#include "hud/HudTools.h"
#include "kart/Rondel.h"
#include "race/MainGameManager.h"
#include "race/RzVWorld.h"
#include "setup/RzData.h"

using namespace engine;
using namespace hud;
using enum RzInGameType;
using enum RzInGameState;

namespace {

// "Ann" and then "Bob" give "Ann, Bob".
void Add(std::string& names, const std::string& name) { names += (names.empty() ? "" : ", ") + name; }

// The host marks them, and tells the others.
std::string WhoLoads() {
  std::string names;
  for (const RzPlayerData& racer : Race().lanGameData.allPlayers)
    if (!racer.isAIPlayer && !racer.isLoaded && racer.loadPercent < 100) Add(names, racer.playerName);
  return names;
}

// The race waits for no computers.
std::string WhoDrives() {
  std::string names;
  // Whoever has driven all laps or lost the connection is left out, too.
  for (const Ref<Rondel>& kart : RzVWorld::Instance().AllKartInGame())
    if (kart && kart->player_data.aiId < 0 && kart->CurLap() < Race().totalLap && !kart->CheckKartStatus(KS_DISCONNECT))
      Add(names, kart->kart_name);
  return names;
}

}  // namespace

void WaitingPanel::Update() {
  const RzInGameData& race = Race();
  const Rondel* kart = RzVWorld::Instance().main_player;
  const bool isLoading = race.inGameType == IGT_Lan && race.inGameState == IGS_TrackIntro;
  // Includes the test for a kart, so the lines after the early return may use it freely.
  const bool isHome = kart && (race.inGameType == IGT_Lan || race.inGameType == IGT_Wan) && race.isMainRoleFinished &&
                      race.inGameState != IGS_GameResult;
  std::string waitsFor = isLoading ? WhoLoads() : isHome ? WhoDrives() : "";
  Show(others, !waitsFor.empty());
  if (!waitsFor.empty())
    Write(names, LocalizationMgr::Format(isLoading ? "Together_Loads" : "Together_Drives", {waitsFor}));
  Show(home, isHome);
  if (!isHome) return;
  // Ranks begin at 1 and the list at 0: rank 2 takes places[1].
  SetSprite(place, At(places, kart->kartRank - 1));
  // From the fourth place on, the ending is a separate object.
  Show(th, kart->kartRank > 3);
  // Seconds become whole milliseconds: 83.5 gives 83500.
  Write(time, TimeText(static_cast<int64_t>(MainGameManager::Instance().GetPlayerFinishTime(kart->player_idx) * 1000)));
}

static const Description waitingPanel([] {
  using W = WaitingPanel;
  Describe<W>("WaitingPanel", "Component")
      .Field("home", &W::home)
      .Field("others", &W::others)
      .Field("th", &W::th)
      .Field("place", &W::place)
      .Field("time", &W::time)
      .Field("names", &W::names)
      .Field("places", &W::places);
});
