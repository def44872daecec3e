// What a kart has to do with the whole race: its lap times and shadow, what lessons do to it, as the simulation is told
// of it, and the drive that it has recorded.
#include "kart/Rondel.h"
#include "race/MainGameManager.h"
#include "race/RzGame.h"
#include "race/RzLWorld.h"
#include "race/SceneControl.h"
#include "setup/RzData.h"

using namespace engine;
using enum RzInGameType;

void Rondel::RecordLapTime(const VisKart& record) const {
  MainGameManager& laps = MainGameManager::Instance();
  // The first record of a new lap carries the time of the lap before.
  if (record.lapTime != 0 || cur_lap < 1)
    laps.RecordSingleLapScore(player_idx, record.lapTime, cur_lap);
  else
    laps.RecordSingleLapScore(player_idx, record.lastLapTime, cur_lap - 1);
}
void Rondel::UpdateRaceTime(const VisKart& record) const {
  MainGameManager::Instance().UpdateAllLapTime(player_idx, cur_lap, record.raceTime);
}

bool Rondel::HasProjectorShadows() {
  const SceneControl* scene = MM::Get().scene;
  return !scene || scene->isEnableProjectorShadow;
}

// Only in races that this device runs alone.
static void TellSimulation(RzInputEvt event, int kart, int data) {
  if (Race().inGameType == IGT_Single || Race().inGameType == IGT_LevelSingle)
    RzGame::Instance()->AddInputEvent(static_cast<int>(event), kart, data);
}
void Rondel::DoTeleport(int metres) {
  if (IsSelf()) TellSimulation(RzInputEvt::IE_TELEPORT, player_idx, metres);
}
void Rondel::DoShutdown(int seconds) {
  if (!IsSelf()) TellSimulation(RzInputEvt::IE_SHUTDOWN, player_idx, seconds);
}
void Rondel::AddTutorialTool(int toolid) { TellSimulation(RzInputEvt::IE_TOOL, player_idx, toolid); }

Bytes Rondel::GetGhost() {
  ByteReader in(RzLWorld::Instance().GetCommBuffer());
  auto drive = in.ReadBytes(in.ReadCount<int32_t>(1));
  return {drive.begin(), drive.end()};
}
