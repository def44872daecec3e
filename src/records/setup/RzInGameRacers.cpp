// The racers. They are settled once, when the race is set up; loading, the race itself and the HUD all go by that.
#include <algorithm>

#include "config/ConfigHelper.h"
#include "core/Log.h"
#include "core/StringUtils.h"
#include "setup/RzInGameData.h"

using LuaSystem::ConfigHelper;
using enum RzInGameType;

// ---- the kind of race ----

RzInGameType RzInGameData::GetDrivenType() const {
  // A replay of a recorded IGT_Ghost race gives IGT_Ghost; a race that is driven now gives its own
  // type.
  return inGameType == IGT_Replay || inGameType == IGT_LevelReplay ? replayGameData.inGameType : inGameType;
}

bool RzInGameData::HasLoadedKarts() const {
  // Goes by inGameType and not by the driven type: an IGT_Replay of a LAN race has loaded karts,
  // while the LAN race itself has none.
  return inGameType == IGT_Single || inGameType == IGT_Replay || inGameType == IGT_Ghost || inGameType == IGT_Wan;
}

std::shared_ptr<RzSectionUnitCfg> RzInGameData::GetStage() const {
  // A sectionId may be set in these cases too, but it doesn't count as a stage: a TutourialId from
  // 1 on marks a lesson.
  if (inGameType != IGT_Single || singleGameData.TutourialId >= 1 || iGameSubType == RzInGameSubType::IGST_AR)
    return {};
  return GetStageRow();
}

std::shared_ptr<RzSectionUnitCfg> RzInGameData::GetStageRow() const {
  // Sections and driving tests are numbered in separate tables, so the same sectionId means
  // different rows. The type of race isn't looked at, which lets this work for replays.
  bool isExam = iGameSubType == RzInGameSubType::IGST_Exam;
  return isExam ? ConfigHelper::GetLicenceExamById(sectionId) : ConfigHelper::GetSectionById(sectionId);
}

int16_t RzWanGameData::GetToolTable() const {
  // One racer with a teamId below 2 is enough to make it a team race. Team ids 2 and 2 give table
  // 3, while 2 and 1 give table 4, as does 0 and 1. An empty list gives table 3.
  bool hasTeams =
      std::any_of(allPlayers.begin(), allPlayers.end(), [](const auto& player) { return player.teamId < 2; });
  return hasTeams ? RzInGameData::WAN_GAME_TEAM_TABLE : RzInGameData::WAN_GAME_SINGLE_TABLE;
}

// ---- the racers ----

std::vector<RzPlayerData*> RzInGameData::Racers() {
  // The order of this list is the order of kart indices, since SetUpRacers numbers by it. The
  // pointers lead into this object's own data, so ask again after changing the racers.
  std::vector<RzPlayerData*> racers;
  racers.reserve(MAX_KART_CNT);
  auto add = [&](engine::Records<RzPlayerData>& list) {
    for (RzPlayerData& racer : list) racers.push_back(&racer);
  };
  bool hasGhost = replayData.play_mode == RzReplayMode::RM_Ghost;
  switch (GetDrivenType()) {
    case IGT_Lan: add(lanGameData.allPlayers); break;
    case IGT_Wan:
      // With a ghost an internet race isn't run against the others: the racers then come from
      // ghostGameData, as in the ghost races below.
      if (!hasGhost) {
        add(wangameData.allPlayers);
        break;
      }
      [[fallthrough]];
    case IGT_Ghost:
    case IGT_LevelGhost:
      racers.push_back(&ghostGameData.player);
      if (hasGhost) racers.push_back(&ghostGameData.ghost);
      break;
    default:
      // With AIOnly the player is left out, and the first opponent becomes kart 0.
      if (!singleGameData.AIOnly) racers.push_back(&singleGameData.player);
      add(singleGameData.ai_players);
  }
  return racers;
}

int RzInGameData::GetMainIdx() const {
  RzInGameType type = GetDrivenType();
  // In the other kinds Racers lists the player first, hence 0. With AIOnly that is the first
  // opponent.
  return type == IGT_Lan ? lanGameData.localPlayerIdx : type == IGT_Wan ? wangameData.localPlayerIdx : 0;
}

RzPlayerData* RzInGameData::GetPlayerData(int idx) {
  // The same order as in Racers: the player is 0, the ghost 1.
  auto ofGhostRace = [&] { return idx == 0 ? &ghostGameData.player : idx == 1 ? &ghostGameData.ghost : nullptr; };
  RzInGameType driven = GetDrivenType();
  switch (driven) {
    case IGT_Single:
    case IGT_LevelSingle: return singleGameData.GetPlayerData(idx);
    case IGT_Ghost:
    case IGT_LevelGhost: return driven == inGameType ? ofGhostRace() : nullptr;  // played back, it shows no names
    case IGT_Lan: return lanGameData.GetPlayerData(idx);
    case IGT_Wan:
      // Has to choose by the same condition as Racers, or an index would lead to a different racer
      // here than there.
      return replayData.play_mode == RzReplayMode::RM_Ghost ? ofGhostRace() : wangameData.GetPlayerData(idx);
    default: return nullptr;
  }
}

// ---- the set-up ----

// In some duels the player drives what the stage says: "1" and nine ids with "_" between them.
static void LockEquipment(const RzSectionUnitCfg& stage, RzEquipment& own) {
  std::vector<std::string> parts = StringUtils::Split(stage.lockScheme, '_');
  // Nine ids and the leading "1" make ten parts. Any other text, or a stage that is no duel,
  // leaves the player his own equipment.
  if (parts.size() != 10 || parts[0] != "1" || stage.gameSubMode != static_cast<int>(RzSingleGameMode::SubMode_Duel))
    return;
  // Filled as a copy, so that an id that can't be read, even the ninth, leaves the equipment as it
  // was and not half replaced.
  RzEquipment locked = own;
  // The order here is that of the ids in the text: parts[1] goes to charId, parts[2] to kartId,
  // and so on to parts[9] for charHatId.
  int* const fields[] = {&locked.charId,      &locked.kartId,        &locked.wheelId,
                         &locked.charSkinId,  &locked.kartSkinId,    &locked.aerialId,
                         &locked.gasFacadeId, &locked.treadFacadeId, &locked.charHatId};
  for (size_t i = 0; i < std::size(fields); ++i) {
    auto id = StringUtils::ParseInt(parts[i + 1]);
    if (!id) return Log::LogError("section {0}: lockScheme \"{1}\" is ignored", stage.sectionId, stage.lockScheme);
    *fields[i] = *id;
  }
  own = locked;
}

// Type, sub-type, sectionId and replay mode have to be set before this is called, since they
// decide who races.
void RzInGameData::SetUpRacers() {
  // Lessons and track tests bring their own opponents.
  if (inGameType == IGT_Single && singleGameData.TutourialId < 1) {
    bool isExam = iGameSubType == RzInGameSubType::IGST_Exam;
    // The opponents have to be there before hasOpponents is asked and Racers collects the list, or
    // they would get neither index nor grid place.
    isExam ? singleGameData.AddAIByLicenceExamId(sectionId) : singleGameData.AddAIBySectionId(sectionId);
    // GetStage gives nothing for IGST_AR, so such a race gets opponents but no locked equipment.
    if (auto stage = GetStage()) LockEquipment(*stage, singleGameData.player);
  }
  // Matches come with their grid. In other races the opponents stand behind the player; without any he starts from the
  // last slot.
  bool isMatch = GetDrivenType() == IGT_Lan || GetDrivenType() == IGT_Wan;
  bool hasOpponents = !singleGameData.ai_players.empty();
  int idx = 0;
  for (RzPlayerData* racer : Racers()) {
    // A player with three opponents gets place 0 and they get 1 to 3; alone he gets -1, which
    // stands for the last slot.
    if (!isMatch) racer->inGamePos = hasOpponents ? idx : -1;
    // Matches are numbered as well, in the order of their player list, though their inGamePos
    // stays as it came.
    racer->playerIdx = idx++;
  }
}
