// What lessons do to a kart, as the simulation is told of it, and the drive that it has recorded.
#include "kart/Rondel.h"
#include "race/RzGame.h"
#include "race/RzLWorld.h"
#include "setup/RzData.h"

using namespace engine;
using enum RzInGameType;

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
