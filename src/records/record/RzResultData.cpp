/*
 * Reads the simulation's count of a race: the number of karts, each kart with its two lists, then
 * whether the battle is over. The order of the arguments to RecordFields is the order of the
 * bytes, and the type of each field sets how many are taken, so neither can change without the
 * simulation.
 */
#include "record/RzResultData.h"

#include <algorithm>

#include "record/RecordFields.h"

void RzSkillResult::ParseResultDataEx(engine::ByteReader& in) { RecordFields{in}(skill_id, use_times, done_times); }
void RzHitByItemResult::ParseResultDataEx(engine::ByteReader& in) { RecordFields{in}(item_id, hit_num); }

void RzKartResult::ParseResultData(engine::ByteReader& in) {
  RecordFields take(in);
  take(is_finish_race, kart_rank, kart_race_time);
  take(mat_nitro_times, wind_break_times, red_fire_times, blue_fire_times, drift_nitro_times, drift_jump_times);
  take(race_distance, fault_times, player_state, kart_drift_score, kart_drift_total_score);
  take(race_nitro_times, race_gold_num, item_gold_num);
  take(max_combo, all_attack_count, all_defence_count, skill_in_drift, nitro_pass_slow, skill_sec_in_drift);
  constexpr size_t kUsual = 24;  // reserved, so that the lists don't grow during a race
  all_skill_results.reserve(kUsual);
  // The number given to ReadCount is the size of one entry in bytes: three 32-bit fields make 12,
  // and the two of a hit below make 8.
  all_skill_results.resize(in.ReadCount<int32_t>(12));
  for (RzSkillResult& skill : all_skill_results) skill.ParseResultDataEx(in);
  hit_by_item_results.reserve(kUsual);
  hit_by_item_results.resize(in.ReadCount<int32_t>(8));
  for (RzHitByItemResult& hit : hit_by_item_results) hit.ParseResultDataEx(in);
}

bool RzResultData::ParseResultData(engine::ByteReader& in) {
  RzResultData read;
  // 94 bytes is a kart with both lists empty: 82 for the plain fields without player_state, 4 for
  // player_state and 8 for the two list counts. It has to follow when a field is added.
  read.result.resize(in.ReadCount<uint8_t>(94));
  for (RzKartResult& kart : read.result) kart.ParseResultData(in);
  read.is_battle_finish = in.Read<uint8_t>() != 0;
  if (in.Ok()) *this = std::move(read);
  return in.Ok();
}

uint8_t RzResultData::GetWinnerIdx() const {
  // Ranks 3, 1, 2 give index 1. An answer of 0 may mean that kart 0 won or that no kart has rank 1
  // yet.
  auto winner =
      std::find_if(result.begin(), result.end(), [](const RzKartResult& kart) { return kart.kart_rank == 1; });
  return winner == result.end() ? 0 : static_cast<uint8_t>(winner - result.begin());
}
