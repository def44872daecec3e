/*
 * Builds the opponents of a race from rows of configuration, from a lesson's set-up or from random
 * draws. AddStage empties the list, hands each filled slot to AddOneAIPlayer, lays the localized
 * names over the result and lastly replaces an opponent who is the player's own driver. The
 * player's charId and AIOnly must therefore be set before a stage is added. An opponent whose text
 * or behaviour row is unusable is left out, and the others are still added.
 */
#include "setup/RzSingleGameData.h"

#include <algorithm>

#include "config/ConfigHelper.h"
#include "config/LocalizationMgr.h"
#include "core/Random.h"
#include "core/StringUtils.h"
#include "engine/Console.h"

using LuaSystem::ConfigHelper;

namespace {

// The numbers of "1:2:3". None, with a line in the log, when a piece is no number.
std::optional<std::vector<int>> Numbers(const std::string& text) {
  std::vector<int> numbers;
  for (const std::string& piece : StringUtils::Split(text, ':')) {
    auto number = StringUtils::ParseInt(piece);
    // One bad piece voids the whole text, because the place of a number gives its meaning: "1:x:3"
    // must not become {1, 3}.
    if (!number) {
      engine::console::Error("an opponent is left out: \"" + text + "\" is no list of numbers");
      return {};
    }
    numbers.push_back(*number);
  }
  return numbers;
}

// The driver's name in the player's language, or else as his row has it, if there is such a row.
std::string NameOf(int charId, const std::string& otherwise) {
  auto driver = RzConfig::Instance().KartRoleCfg.GetRzKartRoleUnitCfg(charId);
  if (!driver) return otherwise;
  const std::string id = "RoleName_" + std::to_string(charId);
  const std::string name = LocalizationMgr::GetTextById(id).value_or(id);
  // Without a translation the name equals its own id, for example "RoleName_3", and the name from
  // the row is used instead.
  return name == id ? driver->_name : name;
}

}  // namespace

void RzSingleGameData::Reset() {
  // Starting from a fresh value also resets members that are added to the struct later, unless
  // they are carried over here.
  RzSingleGameData fresh;
  fresh.TestBatch = TestBatch;
  fresh.AIOnly = AIOnly;
  *this = std::move(fresh);
}

RzPlayerData* RzSingleGameData::GetPlayerData(int idx) {
  // With a player, index 0 is he, and the decrement turns 1 into the first opponent's place 0.
  // With AIOnly nothing is subtracted, and 0 is the first opponent. Negative or too large indices
  // give null.
  if (!AIOnly && idx-- == 0) return &player;
  return idx >= 0 && idx < static_cast<int>(ai_players.size()) ? &ai_players[static_cast<size_t>(idx)] : nullptr;
}

void RzSingleGameData::AddAIBySectionId(int sectionId) {
  // The returned pointer lives until the end of this statement, so the row stays valid throughout
  // AddStage.
  AddStage(ConfigHelper::GetSectionById(sectionId).get(), "SectionAI_");
}
void RzSingleGameData::AddAIByLicenceExamId(int sectionId) {
  AddStage(ConfigHelper::GetLicenceExamById(sectionId).get(), "LicenceExamAI_");
}

void RzSingleGameData::AddStage(const RzSectionUnitCfg* stage, const std::string& namesText) {
  // Cleared before the test, so an unknown stage leaves no opponents from an earlier one.
  ClearAIPlayer();
  if (!stage) return;
  using Row = RzSectionUnitCfg;
  constexpr std::pair<std::string Row::*, std::string Row::*> kSlots[] = {
      {&Row::AIPosition1, &Row::AITrack1}, {&Row::AIPosition2, &Row::AITrack2}, {&Row::AIPosition3, &Row::AITrack3},
      {&Row::AIPosition4, &Row::AITrack4}, {&Row::AIPosition5, &Row::AITrack5}, {&Row::AIPosition6, &Row::AITrack6},
      {&Row::AIPosition7, &Row::AITrack7}};
  int slot = 0;
  for (auto [position, roads] : kSlots) {
    // Empty slots are counted too: an opponent from slot 3 gets playerIdx 3 even if slot 2 is
    // empty.
    ++slot;
    if (!(stage->*position).empty() && !(stage->*roads).empty()) AddOneAIPlayer(slot, stage->*position, stage->*roads);
  }
  // The first name is that of the first opponent, whichever slot he is from.
  auto text = LocalizationMgr::GetTextById(namesText + std::to_string(stage->sectionId));
  std::vector<std::string> names = StringUtils::ParseStringArr(text.value_or(""), ':');
  // Surplus names are ignored, and opponents beyond the last name keep the one from
  // AddOneAIPlayer.
  for (size_t i = 0; i < names.size() && i < ai_players.size(); ++i) ai_players[i].playerName = names[i];
  // Must follow the naming, or the stage's text would overwrite the name of the driver who stands
  // in.
  if (ai_players.size() > 1 && !AIOnly) ReplaceDouble();
}

// Nobody meets the driver that he has chosen himself: one who is free stands in. Duels are with whom they name.
void RzSingleGameData::ReplaceDouble() {
  auto drives = [this](int driver) {
    return driver == player.charId ||
           std::ranges::any_of(ai_players, [&](const RzPlayerData& racer) { return racer.charId == driver; });
  };
  auto racer = std::ranges::find(ai_players, player.charId, &RzPlayerData::charId);
  // Finds the lowest id that nobody drives. If the player is driver 0 and the opponents are 0 and
  // 1, driver 2 stands in.
  int free = 0;
  while (drives(free)) ++free;
  // If the id found has no row, the double stays. Only the first opponent with the player's driver
  // is replaced.
  if (racer == ai_players.end() || !RzConfig::Instance().KartRoleCfg.GetRzKartRoleUnitCfg(free)) return;
  // The old skin belongs to the old driver, so it cannot be kept.
  racer->charId = free, racer->charSkinId = 0;
  racer->playerName = NameOf(free, "");
}

void RzSingleGameData::AddOneAIPlayer(int idx, const std::string& posStr, const std::string& trackStr) {
  auto parts = Numbers(posStr);
  auto roads = Numbers(trackStr);
  // The length is settled before any part is indexed.
  if (!parts || !roads || (parts->size() != 5 && parts->size() != 12)) return;
  const std::vector<int>& part = *parts;
  auto behaviour = RzConfig::Instance().AIActionCfg.GetRzAIActionUnitCfg(part[0]);
  if (!behaviour) return;
  RzPlayerData racer;
  // For example, "3:1:7:2:4" is behaviour 3, kart physics 1, kart 7, driver 2 and wheels 4. The
  // decorations stay 0.
  racer.kartId = part[2], racer.charId = part[3], racer.wheelId = part[4];
  if (part.size() == 12)
    racer.charSkinId = part[5], racer.kartSkinId = part[6], racer.charHatId = part[7], racer.aerialId = part[8],
    racer.paintFacadeId = part[9], racer.gasFacadeId = part[10], racer.treadFacadeId = part[11];
  racer.playerIdx = idx;
  racer.isAIPlayer = true;
  racer.aiId = part[0], racer.aiKartId = part[1];
  racer.playerName = NameOf(racer.charId, behaviour->_name);
  racer.playerLevel = behaviour->_aiPlayerLevel;
  racer.aiTrackData = *roads;
  ai_players.push_back(std::move(racer));
}

// Takes over the ids but not the path, which callers have to parse themselves.
static RzPlayerData RacerOf(const RzTutorialOpponent& opponent) {
  RzPlayerData racer;
  racer.kartId = opponent.kartId, racer.wheelId = opponent.wheelId, racer.charId = opponent.charId;
  racer.isAIPlayer = true;
  racer.aiId = opponent.aiId, racer.aiKartId = opponent.aiKartId;
  return racer;
}

void RzSingleGameData::AddTutourialAIPlayer(int idx, const RzTutorialOpponent& opponent) {
  auto behaviour = RzConfig::Instance().AIActionCfg.GetRzAIActionUnitCfg(opponent.aiId);
  // This method adds to the list without clearing it. A lesson without a path or with an unknown
  // behaviour adds nobody.
  if (opponent.path.empty() || !behaviour) return;
  auto roads = Numbers(opponent.path);
  if (!roads) return;
  RzPlayerData racer = RacerOf(opponent);
  racer.playerIdx = idx;
  racer.roleLevel = -1;
  racer.playerName = NameOf(racer.charId, behaviour->_name);
  racer.aiTrackData = *roads;
  ai_players.push_back(std::move(racer));
}

// ---- for tests ----

static std::string AnyName(int charId) { return NameOf(charId, std::to_string(Random::Range(100, 999))); }

void RzSingleGameData::AddRandomAIPlayer(int num) {
  ClearAIPlayer();
  const RzConfig& tables = RzConfig::Instance();
  // Draws a position in a table, which then serves as the id.
  auto any = [](const auto& rows) { return Random::Range(0, static_cast<int>(rows.size())); };
  // At most seven opponents, as many as a stage has slots: 10 gives 7, and 0 or less gives none.
  for (int i = 0; i < std::min(num, 7); ++i) {
    RzPlayerData racer = RacerOf({0, 0, any(tables.KartBodyCfg.kart_bodies), any(tables.KartWheelCfg.kart_wheels),
                                  any(tables.KartRoleCfg.kart_roles), ""});
    racer.playerName = AnyName(racer.charId);
    ai_players.push_back(std::move(racer));
  }
}

void RzSingleGameData::AddTestAIPlayer(const RzTutorialOpponent& opponent) {
  // The list is emptied first, so a faulty path leaves the race without opponents. Unlike for a
  // lesson, the behaviour is not looked up.
  ClearAIPlayer();
  auto roads = Numbers(opponent.path);
  if (!roads) return;
  RzPlayerData racer = RacerOf(opponent);
  racer.playerName = AnyName(racer.charId);
  racer.aiTrackData = *roads;
  ai_players.push_back(std::move(racer));
}
