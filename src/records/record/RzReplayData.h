// What the race simulation is told about recordings, and what it answers: the settings, and the recorded race itself,
// which only the simulation reads.
#pragma once

#include "engine/Bytes.h"
#include "simulation/Contract.h"

struct RzReplayData {
  int16_t record_version = CUR_REPLAY_VERSION;
  float record_max_time = 300, record_dt = 0.5f;  // seconds
  RzRecordMode record_mode = RzRecordMode::None;
  int16_t play_version = CUR_REPLAY_VERSION;
  RzReplayMode play_mode = RzReplayMode::RM_None;
  uint8_t play_champion_idx = 0;  // the kart that won the recorded race
  engine::Bytes replayData;

  void Reset() { *this = {}; }
  void Export(engine::ByteWriter& out) const;
  // Returns false for a damaged record, and changes nothing then.
  bool ParseReplayData(engine::ByteReader& in);
};
