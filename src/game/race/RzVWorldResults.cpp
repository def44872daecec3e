// The finished race as the result scene shows it. Ranks and players come from other devices and from scripts: a row
// that names none of this race is left out with a line.
#include <algorithm>
#include <map>

#include "core/Log.h"
#include "kart/Rondel.h"
#include "race/MainGameManager.h"
#include "race/RzVWorld.h"
#include "scripting/LuaUtil.h"
#include "scripting/LuaValue.h"
#include "setup/RzData.h"

using engine::Value;
using LuaSystem::LuaUtil;
using LuaSystem::LuaValue;

namespace {

using Rows = std::vector<OwnerResultData>;
using MatchRow = NewMatchRankPlayerData;

int Int(const Value& entry, const char* key) { return LuaValue::To<int>(entry[key]); }
std::string Text(const Value& entry, const char* key) { return LuaValue::To<std::string>(entry[key]); }

// Robots have no account, but a number of their own.
std::string RacerKey(const std::string& uid, const Value& entry) {
  // Player 0 with robotId 7 becomes "7". The list of players and the rows of the match must both
  // go through here, or the lookup in MatchRowOf finds nobody.
  return uid == "0" ? std::to_string(LuaValue::To<uint32_t>(entry["robotId"])) : uid;
}

// Reads the script's list into a map by RacerKey. If two entries share a key, the later one
// replaces the earlier.
std::map<std::string, RzPlayerData> PlayersOfMatch() {
  std::map<std::string, RzPlayerData> players;
  Value list = LuaValue::GetTable("RzLuaData.WanPlayerData");
  for (int i = 0, count = list.Count(); i < count; ++i) {
    Value entry = list[i];
    RzPlayerData player;
    player.playerName = Text(entry, "playerName");
    player.charId = Int(entry, "roleId");
    player.charSkinId = Int(entry, "roleSkinId");
    player.charHatId = Int(entry, "roleHatId");
    player.kartId = Int(entry, "kartBody");
    player.kartSkinId = Int(entry, "kartSkinId");
    player.wheelId = Int(entry, "tyreId");
    player.teamId = static_cast<uint8_t>(Int(entry, "teamSide"));
    players[RacerKey(Text(entry, "uid"), entry)] = std::move(player);
  }
  return players;
}

// One racer of a match; what the list of players does not know stays as it is.
MatchRow MatchRowOf(const Value& entry, int playerIdx, const std::map<std::string, RzPlayerData>& players) {
  MatchRow row;
  row.player_idx = playerIdx;
  row.playerUid = Text(entry, "playerUid");
  row.robotId = LuaValue::To<uint32_t>(entry["robotId"]);
  auto found = players.find(RacerKey(row.playerUid, entry));
  // An unknown racer still gets a row with index, uid and robotId, so the result keeps his place.
  if (found == players.end()) return row;
  found->second.SimpleCopyTo(row.player_data);
  row.playerName = row.player_data.playerName;
  row.teamId = found->second.teamId;
  const Rondel* self = RzVWorld::Instance().main_player;
  row.is_main_player = self && self->player_idx == playerIdx;
  return row;
}

// Calls for each member of a team with his place in the list of scores.
void ForEachTeamMember(const Value& teamResult, const std::function<void(const Value& member, int idx)>& visit) {
  // Compares each member with each score. A score with a uid is matched by uid, one with uid 0 by
  // robotId: for scores {uid 0, robot 4} and {uid 9}, the member with uid 9 is visited with idx 1.
  // A score that matches no member is skipped.
  Value teams = teamResult["teams"], scores = teamResult["playerScoreList"];
  for (int i = 0; i < teams.Count(); ++i) {
    uint64_t uid = LuaValue::TempConvertUid(teams[i]["playerUid"]);
    for (int j = 0; j < scores.Count(); ++j) {
      uint64_t other = LuaValue::TempConvertUid(scores[j]["playerUid"]);
      if (other != 0 ? other == uid : Int(scores[j], "robotId") == Int(teams[i], "robotId")) visit(teams[i], j);
    }
  }
}

// Scripts count ranks from 1 and the rows from 0, so an index of 1 becomes rank 0. An index of 0
// becomes -1, which Ranked leaves out.
OwnerResultData RowOf(const Value& entry, int idx) {
  OwnerResultData row;
  row.idx = idx;
  row.rank = Int(entry, "index") - 1;
  row.time = LuaValue::To<uint32_t>(entry["millisecond"]);
  row.isFinish = LuaValue::To<bool>(entry["finish"]);
  return row;
}

}  // namespace

// ---- the ranking ----

Rows RzVWorld::Ranked(Rows rows, size_t places) const {
  // Rank is the position in the result, so the list must be long enough for the highest rank. With
  // 6 karts of which one cannot be shown there are 5 rows; places = 6 keeps room for rank 5, and
  // the missing kart's place stays a default row.
  Rows ranked(std::max(places, rows.size()));
  for (OwnerResultData& row : rows) {
    const Rondel* kart = GetKart(row.idx);
    // Both tests come before the row is used: the index must name a kart of this race, and the
    // rank must lie inside the list.
    if (!kart || row.rank < 0 || row.rank >= static_cast<int>(ranked.size())) {
      Log::LogWarning("no racer {0} of rank {1} in this race", row.idx, row.rank);
      continue;
    }
    kart->player_data.SimpleCopyTo(row.data);
    row.team_id = kart->team_id;
    row.is_main = kart->IsSelf();
    row.playerName = kart->kart_name;
    // If two rows claim the same rank, the later one stays.
    ranked[static_cast<size_t>(row.rank)] = std::move(row);
  }
  return ranked;
}

Rows RzVWorld::ResultsOf(const std::vector<engine::Ref<Rondel>>& kartData) {
  Rows rows;
  for (const auto& kart : kartData) {
    if (!kart) continue;
    OwnerResultData row;
    row.idx = kart->player_idx;
    row.rank = kart->kartRank - 1;
    // Seconds become milliseconds, 12.5 giving 12500. A negative time is raised to 0 first, since
    // converting a negative float to an unsigned number is undefined.
    row.time = static_cast<uint32_t>(std::max(0.0f, MainGameManager::Instance().GetPlayerFinishTime(row.idx)) * 1000);
    row.isFinish = kart->CurLap() >= Race().totalLap;
    rows.push_back(std::move(row));
  }
  return rows;
}

void RzVWorld::MakeRankArray(const std::vector<engine::Ref<Rondel>>& kartData) {
  // Karts that are null give no row. If none is left, the earlier rankArray is kept.
  Rows rows = ResultsOf(kartData);
  // Karts that cannot be shown have a rank, too, so the list is as long as the field.
  if (!rows.empty()) rankArray = Ranked(std::move(rows), kartData.size());
}

void RzVWorld::MakeRankArray(const Rows& lanResult) {
  // Here the list is as long as the rows, so a rank beyond their number is left out.
  if (!lanResult.empty()) rankArray = Ranked(lanResult);
}

void RzVWorld::MakeRankArray(const Value& matchResult) {
  Rows rows;
  // The position in the list serves as the racer's index, so the order of the entries matters.
  for (int i = 0, count = matchResult.Count(); i < count; ++i) rows.push_back(RowOf(matchResult[i], i));
  if (!rows.empty()) rankArray = Ranked(std::move(rows));
}

// ---- teams ----

void RzVWorld::MakeTeamRankArray(const Value& teamResult) {
  // Without a result, both the winner and the ranking stay as they were. MakeTeamScoreArray
  // differs: it empties both teams first.
  if (teamResult.IsNone()) return;
  isTeam0Win = LuaValue::To<bool>(teamResult["teamAWin"]);
  Rows rows;
  ForEachTeamMember(teamResult,
                    [&](const Value&, int idx) { rows.push_back(RowOf(teamResult["playerScoreList"][idx], idx)); });
  // The order in which members were visited does not matter, because Ranked places them by rank.
  // Unlike in the overloads of MakeRankArray, an empty result does replace the old list.
  rankArray = Ranked(std::move(rows));
}

void RzVWorld::MakeTeamScoreArray(const Value& teamResult) {
  team0Data.clear();
  team1Data.clear();
  if (teamResult.IsNone()) return;
  isTeam0Win = LuaValue::To<bool>(teamResult["teamAWin"]);
  ForEachTeamMember(teamResult, [&](const Value& member, int idx) {
    int side = Int(member, "teamSide");
    // The place in the score list is also the kart's index. Members with no kart here, or on a
    // side other than 0 and 1, are left out.
    const Rondel* kart = GetKart(idx);
    if (kart && (side == 0 || side == 1))
      (side == 0 ? team0Data : team1Data)
          .push_back({idx, kart->kart_name, static_cast<uint8_t>(side), Int(member, "rankMark")});
  });
}

// ---- matches over the internet ----

void RzVWorld::MakeNewMatchResult(const Value& matchResult) {
  isTeamMatch = false;
  playerDatas.clear();
  auto players = PlayersOfMatch();
  Value list = matchResult["infoList"];
  // Sized before it is filled, because rows are put in by rank and not in list order. A rank that
  // nobody holds leaves a default row, so the list is always as long as infoList.
  playerDatas.resize(static_cast<size_t>(list.Count()));
  for (int i = 0, count = list.Count(); i < count; ++i) {
    int rank = Int(list[i], "index") - 1;
    if (rank < 0 || rank >= count) {
      Log::LogWarning("racer {0} of the match has no rank", i);
      continue;
    }
    MatchRow row = MatchRowOf(list[i], i, players);
    // MatchRowOf may have taken a team from the list of players; in a match without teams it must
    // not show.
    row.teamId = -1;
    playerDatas[static_cast<size_t>(rank)] = std::move(row);
  }
}

void RzVWorld::MakeNewTeamMatchResult(const Value& teamMatchResult) {
  isTeamMatch = true;
  playerDatas.clear();
  auto players = PlayersOfMatch();
  Value result = teamMatchResult["resultInfo"], list = result["playerScoreList"];
  for (int i = 0, count = list.Count(); i < count; ++i) {
    playerDatas.push_back(MatchRowOf(list[i], i, players));
    // Kept as sent, counted from 1, since it is used here for comparing and not as a position.
    playerDatas.back().rank = Int(list[i], "index");
  }
  // The winners, the others, and those who belong to no team; by rank among themselves.
  int winner = LuaValue::To<bool>(result["teamAWin"]) ? 0 : 1;
  // Team first, then rank. If team 1 has won, its member of rank 3 gives (0, 3) and comes before a
  // member of team 0 with rank 1, who gives (1, 1). Team -1 gives 2 and comes last.
  auto place = [&](const MatchRow& row) {
    return std::pair(row.teamId == winner ? 0 : row.teamId == -1 ? 2 : 1, row.rank);
  };
  // Stable, so racers with equal team and rank keep the order of the score list.
  std::stable_sort(playerDatas.begin(), playerDatas.end(),
                   [&](const MatchRow& a, const MatchRow& b) { return place(a) < place(b); });
}

bool RzVWorld::CheckIsFriend(const std::string& uid) {
  Value answer = LuaUtil::CallMethod("IMManager", "CheckIfFriend", uid);
  // An answer that is not a bool, such as none, counts as no friend.
  return answer.Is(Value::Kind::Bool) && answer.To<bool>();
}
