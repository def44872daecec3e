// How a race has gone, as the simulation counts it.
#pragma once

#include <cstdint>

#include "engine/Bytes.h"
#include "engine/Records.h"
#include "simulation/Contract.h"

struct RzSkillResult {
  int32_t skill_id = 0, use_times = 0, done_times = 0;
  void ParseResultDataEx(engine::ByteReader& in);
};

struct RzHitByItemResult {
  int32_t item_id = 0, hit_num = 0;
  void ParseResultDataEx(engine::ByteReader& in);
};

struct RzKartResult {
  bool is_finish_race = false;
  uint8_t kart_rank = 0;
  float kart_race_time = 0;  // seconds
  int32_t mat_nitro_times = 0, wind_break_times = 0, red_fire_times = 0, blue_fire_times = 0, drift_nitro_times = 0,
          drift_jump_times = 0;
  float race_distance = 0;
  int32_t fault_times = 0;
  RzSvrPlayerState player_state = RzSvrPlayerState::SPS_Normal;
  float kart_drift_score = 0, kart_drift_total_score = 0;
  int32_t race_nitro_times = 0, race_gold_num = 0, item_gold_num = 0;
  int32_t ahead_distance = 0, checkpoint_num = 0;  // counted by the kart on the screen, not by the simulation
  int32_t max_combo = 0, all_attack_count = 0, all_defence_count = 0, skill_in_drift = 0, nitro_pass_slow = 0,
          skill_sec_in_drift = 0;
  engine::Records<RzSkillResult> all_skill_results;
  engine::Records<RzHitByItemResult> hit_by_item_results;

  // Reads all fields but ahead_distance and checkpoint_num. Afterwards `in.Ok()` tells whether the record was complete.
  void ParseResultData(engine::ByteReader& in);
  void ParseResultDataEx(engine::ByteReader& in) { ParseResultData(in); }  // from a stream
};

struct RzResultData {
  engine::Records<RzKartResult> result;  // by the kart's place in the race
  bool is_battle_finish = false;

  void Reset() { *this = {}; }
  // Returns false for a damaged record, and changes nothing then.
  bool ParseResultData(engine::ByteReader& in);
  // The first kart of rank 1; 0 when there is none.
  uint8_t GetWinnerIdx() const;
};
