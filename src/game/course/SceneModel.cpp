// Who is to be seen in the race that was asked for.
#include "config/ConfigHelper.h"
#include "course/SceneControl.h"
#include "kart/KartInGame.h"
#include "race/RzData.h"
#include "race/RzSingleGame.h"

using enum RzInGameType;
using LuaSystem::ConfigHelper;
using Racers = std::vector<RzPlayerData>;

// `field` refers to the race's own data, so the computer drivers are added there, and before the
// list below copies them.
static Racers RacersOfSingle(RzInGameData& race) {
  RzSingleGameData& field = race.singleGameData;
  // A copy: LockEquipment works on the racer who goes to the grid, while `field.player` stays as
  // it was.
  RzPlayerData player = field.player;
  // With a tutorial id of 1 or more no drivers are added and no equipment is locked; the field is
  // the player and whoever `ai_players` already holds.
  if (field.TutourialId < 1) {
    bool isExam = race.iGameSubType == RzInGameSubType::IGST_Exam;
    isExam ? field.AddAIByLicenceExamId(race.sectionId) : field.AddAIBySectionId(race.sectionId);
    auto stage =
        isExam ? ConfigHelper::GetLicenceExamById(race.sectionId) : ConfigHelper::GetSectionById(race.sectionId);
    if (stage) RzSingleGame::LockEquipment(*stage, player);
  }
  // The player goes first and thereby gets place 0 in GenResNames; three computer drivers would
  // get 1 to 3.
  Racers racers{player};
  racers.insert(racers.end(), field.ai_players.begin(), field.ai_players.end());
  return racers;
}

static Racers RacersOfMatch(const RzInGameData& race) {
  // A match in ghost mode has two racers, taken from the ghost data instead of the match's list.
  if (race.replayData.play_mode == RzReplayMode::RM_Ghost) return {race.ghostGameData.player, race.ghostGameData.ghost};
  return race.wangameData.allPlayers;
}

static Racers RacersOf(RzInGameData& race) {
  switch (race.inGameType) {
    case IGT_Single: return RacersOfSingle(race);
    case IGT_Ghost: return {race.ghostGameData.player, race.ghostGameData.ghost};
    case IGT_Wan: return RacersOfMatch(race);
    case IGT_Replay: break;
    default: return {};  // their karts are made when the race begins
  }
  // Reached by replays alone, which go by the kind of race they replay. Single and ghost races
  // give just the player here, without the opponents a live race would add; a match gives the same
  // racers as a live one.
  switch (race.replayGameData.inGameType) {
    case IGT_Single:
    case IGT_LevelSingle: return {race.singleGameData.player};
    case IGT_Ghost:
    case IGT_LevelGhost: return {race.ghostGameData.player};
    case IGT_Wan: return RacersOfMatch(race);
    default: return {};
  }
}

void SceneModel::GenResNames() {
  RzInGameData& race = Race();
  allLoadPlayers = RacersOf(race);
  // The race asks for its karts by their place in the field. Only matches number their racers themselves.
  bool isMatch =
      race.inGameType == IGT_Wan || (race.inGameType == IGT_Replay && race.replayGameData.inGameType == IGT_Wan);
  for (size_t i = 0; i < allLoadPlayers.size() && !isMatch; ++i) allLoadPlayers[i].playerIdx = static_cast<int>(i);
  // The list above is replaced as a whole, but the names are gathered into a set that would
  // otherwise keep those of the race before. Being a set, it holds a template shared by two racers
  // once.
  prefabNames.clear();
  for (const RzPlayerData& racer : allLoadPlayers) KartInGame::GetAllResNames(racer, prefabNames);
}
