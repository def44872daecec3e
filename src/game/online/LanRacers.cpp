// The computer's racers who fill a room, and who starts from which place.
#include <algorithm>
#include <numeric>

#include "config/RzConfig.h"
#include "core/Log.h"
#include "core/StringUtils.h"
#include "online/LuaLanControl.h"
#include "simulation/Contract.h"

namespace LuaSystem {

// Both ends of the distribution belong to it, so `count - 1` is the highest result. The count must
// be at least 1: with 0 the subtraction wraps to the largest size_t.
static size_t Below(size_t count, std::mt19937& random) {
  return std::uniform_int_distribution<size_t>(0, count - 1)(random);
}

static int Number(const std::string& entry) {
  if (auto number = StringUtils::ParseInt(entry)) return *number;
  throw std::invalid_argument("no number in the list of the computer's racers: \"" + entry + "\"");
}

// The generator is seeded with the room's id alone and handed on to AddOneAIPlayer, so one more
// draw anywhere changes all the racers that follow.
void LuaLanControl::GenerateTempAIPlayer(int room, int ai_difficult) {
  constexpr size_t kLeast = 10;  // rows to choose from
  tempAIPlayers.clear();
  if (ai_difficult == -1) return;
  const auto& robots = RzConfig::Instance().ActivityRobotDescCfg;
  std::vector<int> candidates;
  for (const auto& robot : robots.activityRobotDesc)
    if (robot->aiDifficultType == ai_difficult) candidates.push_back(robot->index);
  // Checked before the loop, because each turn below takes a row out and draws from what is left.
  // The list stays empty here.
  if (candidates.size() < kLeast) return Log::LogError("没有足够的AI 难度：{0}", ai_difficult);
  std::mt19937 random(static_cast<uint32_t>(room));
  for (int idx = 0; idx < MAX_KART_CNT; ++idx) {
    // The row is erased after its turn, so no racer is drawn twice. A row that AddOneAIPlayer
    // refuses is not replaced, and the list gets shorter by one.
    auto chosen = candidates.begin() + static_cast<std::ptrdiff_t>(Below(candidates.size(), random));
    if (auto robot = robots.GetRzActivityRobotDescUnitCfg(*chosen)) AddOneAIPlayer(idx, *robot, random);
    candidates.erase(chosen);
  }
}

// A row offers several racers, separated by ":". Of each, it may name several karts, drivers and wheels, separated by
// "_".
void LuaLanControl::AddOneAIPlayer(int idx, const RzActivityRobotDescUnitCfg& robot, std::mt19937& random) {
  auto refuse = [&](const char* list) {
    Log::LogError("LanGame.AddOneAIPlayer{0}: robotCfgId = {1}", list, robot.index);
  };
  std::vector<std::string> variants = StringUtils::ParseStringArr(robot.aiKartIdList, ':'),
                           roads = StringUtils::ParseStringArr(robot.pathIdList, ':');
  if (variants.empty()) return refuse("");
  // One draw serves all the lists. With aiKartIdList "7:8" and kartIdList "1_2:3", variant 0 gives
  // 7 and kart 1 or 2, variant 1 gives 8 and kart 3.
  size_t variant = Below(variants.size(), random);
  RzPlayerData racer;
  racer.aiKartId = Number(variants[variant]);
  struct Part {
    const std::string& list;
    int& id;
    const char* name;
  };
  for (const Part& part :
       {Part{robot.kartIdList, racer.kartId, ".kartIdList"}, Part{robot.roleIdList, racer.charId, ".roleIdList"},
        Part{robot.tyreIdlist, racer.wheelId, ".tyreIdlist"}}) {
    std::vector<std::string> entries = StringUtils::ParseStringArr(part.list, ':');
    // The variant was drawn from the length of aiKartIdList, so a shorter list would be read past
    // its end.
    if (entries.size() != variants.size()) return refuse(part.name);
    std::vector<std::string> choice = StringUtils::Split(entries[variant], '_');
    part.id = Number(choice[Below(choice.size(), random)]);
  }
  if (roads.empty() || !RzConfig::Instance().AIActionCfg.GetRzAIActionUnitCfg(robot.aiId)) return;
  racer.playerIdx = idx;
  racer.isAIPlayer = true;
  racer.aiId = robot.aiId;
  racer.playerName = robot.playerName;  // a text's id: each player reads it in his language
  for (const std::string& road : roads) racer.aiTrackData.push_back(Number(road));
  tempAIPlayers.push_back(std::move(racer));
}

void LuaLanControl::CopyAIPlayer() {
  // Racers at the front are skipped, one for each player in the room: with 2 players and 6 racers,
  // the last 4 are added.
  size_t taken = std::min(all_players.size(), tempAIPlayers.size());
  all_players.insert(all_players.end(), tempAIPlayers.begin() + static_cast<std::ptrdiff_t>(taken),
                     tempAIPlayers.end());
}

void LuaLanControl::RemoveAIPlayer() {
  erase_if(all_players, [](const RzPlayerData& player) { return player.isAIPlayer; });
}

std::vector<int> LuaLanControl::GetSpeicalRandom(int count) {
  // A negative count gives an empty list.
  std::vector<int> numbers(static_cast<size_t>(std::max(count, 0)));
  std::iota(numbers.begin(), numbers.end(), 0);
  std::shuffle(numbers.begin(), numbers.end(), std::mt19937(std::random_device()()));
  return numbers;
}

}  // namespace LuaSystem
