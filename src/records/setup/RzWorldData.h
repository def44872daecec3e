// What the race simulation is told before a race: the rules, the tables, the course, and who drives what.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "config/Tables.h"
#include "engine/Bytes.h"
#include "engine/Math.h"
#include "engine/Routine.h"
#include "record/RzReplayData.h"
#include "setup/RzPlayerData.h"

struct RzSuspension {
  float length = 0, jumpSpeed = 0, acc = 0, damp = 0;
};

struct RzWheelData {
  uint8_t is_valid = 0, wheel_idx = 0;
  engine::Vector3 wheel_pos;  // from the kart's centre
  float wheel_radius = 0;
  RzSuspension suspension;

  void SetWheelData(int slot, engine::Vector3 position, float radius, const RzSuspension& springs) {
    *this = {1, static_cast<uint8_t>(slot), position, radius, springs};
  }
  void SetInvalid() { *this = {}; }
  void Export(engine::ByteWriter& out) const;
};

struct RzWorldKartData {
  int playerLevel = 0, kartId = 0, wheelId = 0, charId = 0, roleLevel = 0;
  uint8_t start_pos = 0, team_id = RzPlayerData::kNoTeam, ai_player = 0;
  int ai_id = -1, ai_kart_id = -1;
  std::vector<int> propertyIds, strenIds;  // rows of ModelParamCfg that are added to its physics
  std::vector<int> ai_track;
  engine::Vector3 col_size;
  std::array<RzWheelData, WP_NUM> wheel_phys_cfg;

  // His kart with all that belongs to it. Decorations change how a kart drives.
  static RzWorldKartData Whole(const RzPlayerData& racer, bool isDecorated = true);

  // Copies the racer's own values. The steps below add the rest.
  static RzWorldKartData Of(const RzPlayerData& player, int startPos);

  // To be called in this order. An empty path changes nothing.
  void CopyTrackData(const std::vector<int>& path);
  void CopyStrenData(int strenLev);
  void CopyRoleStrengthData(int roleId, int level);
  void CopyAllPropertyId(const RzPlayerData& player);
  // Computes the wheels and the box for collisions. A kart without a model gets none.
  void GenKartPhys();

  // Throws when the kart, its wheels or its driver have no physics.
  void Export(engine::ByteWriter& out) const;

  using Places = RzKartSuspensionUnitExCfg;
  static engine::Vector3 GetWheelPos(const Places& places, int slot);
  static float GetFrontWheelPosY(const Places& places);
  static RzSuspension GetSuspensionParam(const Places& places, int slot);
  void SetWheelCfg(int slot, engine::Vector3 position, float radius, const RzSuspension& suspension);

 private:
  RzKartUnitCfg Physics() const;
};

struct RzAllWorldKartData {
  std::vector<RzWorldKartData> allKarts;

  void AddKartData(RzWorldKartData kart) { allKarts.push_back(std::move(kart)); }
  void Reset() { allKarts.clear(); }
  void Export(engine::ByteWriter& out) const;
};

// The course as the simulation knows it. The game doesn't read these bytes.
struct RzWorldLevelData {
  engine::Bytes levelBytes;

  static std::string FileOf(const std::string& level) { return "Levels/" + level + ".bytes"; }
  // A patched level wins over the packaged one. Throws when there is neither.
  void LoadLevel(const std::string& level);
  // Loads the level from a bundle of its own, over several frames. This object must outlive the routine.
  engine::Routine LoadLevelAB(std::string level);
  void Reset() { levelBytes.clear(); }
  void Export(engine::ByteWriter& out) const { out.WriteBytes(levelBytes); }
};

struct RzWorldData {
  uint8_t self_idx = 0;
  int16_t total_lap = 1000;
  RzInGameMode game_mode = RzInGameMode::IGM_Item;
  RzSingleGameMode single_sub_mode = RzSingleGameMode::SubMode_None;
  RzMultiMode multi_mode = RzMultiMode::MM_SIGNLE;
  RzDebugMode debug_mode = RzDebugMode::DM_NONE;
  int16_t tool_table_id = 0;
  float nitro_angle_multiply = 1;
  float singlegame_time_limit = -1;  // seconds; -1: none
  int16_t enable_checkpoint = 0;     // the group of checkpoints that count; 0: none
  uint8_t tutorial_id = 0, skip_count_down = 0;
  float roadCollapseTime = -1;  // seconds; used when the course has no row
  RzWorldLevelData lvData;
  RzReplayData repData;
  RzAllWorldKartData kartData;

  // Returns the length. Throws when something is missing that a race needs, or when the buffer is too small.
  size_t Export(std::span<uint8_t> buffer) const;
  void SaveToFile(const std::string& fileName) const;
  void Reset();

 private:
  void Export(engine::ByteWriter& out) const;
};
