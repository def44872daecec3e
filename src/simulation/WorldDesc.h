// What the program tells about a race before it begins: rules, tables, the course, and who drives what.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "simulation/Contract.h"
#include "simulation/Track.h"

namespace sim {

constexpr int kItemKinds = TET_TOOL_COUNT;

using enum RzInGameMode;
using enum RzSingleGameMode;
using enum RzMultiMode;

#define F(name) float name = 0;
#define H(name) int16_t name = 0;
#define UNREAD(kind, name)
struct GlobalRules {
#define GLOBAL_FIELDS
#include "simulation/Rules.def"
#undef GLOBAL_FIELDS
};
struct KartRow {
#define KART_FIELDS
#include "simulation/Rules.def"
#undef KART_FIELDS
};
struct Effect {
  int16_t comp = 0;
  float param1 = 0, param2 = 0, param3 = 0;
};
struct ItemRow {
#define ITEM_FIELDS
#include "simulation/Rules.def"
#undef ITEM_FIELDS
  std::vector<Effect> effects;
};
struct SurfaceRow {
#define SURFACE_FIELDS
#include "simulation/Rules.def"
#undef SURFACE_FIELDS
  RzRoadMatType Type() const { return static_cast<RzRoadMatType>(mat_type); }
};
struct AiRow {
#define AI_FIELDS
#include "simulation/Rules.def"
#undef AI_FIELDS
  // Metres along a lap, and the single action that begins there; the second pair serves the last lap.
  std::vector<std::pair<float, int>> normal, final;
};
struct AiActionRow {
#define AI_ACTION_FIELDS
#include "simulation/Rules.def"
#undef AI_ACTION_FIELDS
};
struct SkillRow {
#define SKILL_FIELDS
#include "simulation/Rules.def"
#undef SKILL_FIELDS
  std::vector<Effect> effects;
};
#undef F
#undef H
#undef UNREAD
struct OddsRow {
  int16_t table = 0, weight[kItemKinds] = {};
  int32_t distance = 0;
};

struct Wheel {
  V3 pos;
  float length = 0, jumpSpeed = 0, acc = 0, damp = 0;
};

struct Racer {
  uint8_t startPos = 255, team = 255;
  bool ai = false;
  V3 size;
  int32_t aiId = -1;
  std::vector<int16_t> paths;
  int16_t role = 0, playerLevel = 0, roleLevel = 0;
  KartRow row;
  Wheel wheels[WP_NUM];
  int skill = -1;  // row of the skill table
};

constexpr uint8_t kNobody = 0xff;  // in place of a kart

struct WorldDesc {
  uint8_t self = 0;  // the local player's kart; kNobody on a server that only referees
  int16_t laps = 1;
  RzInGameMode mode = IGM_Item;
  RzSingleGameMode subMode = SubMode_None;
  RzMultiMode kind = MM_SIGNLE;
  bool skipCountDown = false;
  int16_t oddsTable = 0, checkpointGroup = 0;
  float nitroAngle = 1, timeLimit = -1, collapseTime = -1;

  GlobalRules global;
  std::vector<ItemRow> items;
  std::vector<SurfaceRow> surfaces;
  std::vector<OddsRow> odds;
  std::vector<AiRow> ais;
  std::vector<AiActionRow> aiActions;
  std::vector<SkillRow> skills;
  Track track;

  float recordMaxTime = 0, recordDt = 0;
  uint8_t champion = 0;
  RzRecordMode recordMode{};
  RzReplayMode playMode{};
  std::vector<uint8_t> replay;
  std::vector<Racer> racers;

  // For the race's chances: from all that shapes it, and not from who looks on.
  uint64_t seed = 0;

  // Nothing, and the reason in `problem`, when the description does not add up.
  static std::optional<WorldDesc> Read(const uint8_t* data, size_t size, std::string& problem);
};

}  // namespace sim
