/*
 * Carries the replay settings and the recorded race to and from the simulation's byte format.
 * Export and ParseReplayData go through the same fields in the same order and widths, so a change
 * to one needs the same change in the other.
 */
#include "record/RzReplayData.h"

void RzReplayData::Export(engine::ByteWriter& out) const {
  out.Write(record_version);
  out.Write(record_max_time);
  out.Write(record_dt);
  out.Write(static_cast<uint8_t>(record_mode));
  out.Write(play_version);
  out.Write(static_cast<uint8_t>(play_mode));
  out.Write(play_champion_idx);
  // Without a play mode not even a length follows; the parser skips both on the same condition.
  if (play_mode == RzReplayMode::RM_None) return;
  out.Write(static_cast<int32_t>(replayData.size()));
  out.WriteBytes(replayData);
}

bool RzReplayData::ParseReplayData(engine::ByteReader& in) {
  RzReplayData read;
  read.record_version = in.Read<int16_t>();
  read.record_max_time = in.Read<float>();
  read.record_dt = in.Read<float>();
  read.record_mode = static_cast<RzRecordMode>(in.Read<uint8_t>());
  read.play_version = in.Read<int16_t>();
  read.play_mode = static_cast<RzReplayMode>(in.Read<uint8_t>());
  read.play_champion_idx = in.Read<uint8_t>();
  if (read.play_mode != RzReplayMode::RM_None) {
    auto bytes = in.ReadBytes(in.ReadCount<int32_t>(1));
    read.replayData.assign(bytes.begin(), bytes.end());
  }
  // Everything was read into a local object, so a record that breaks off halfway leaves the
  // present settings alone.
  if (in.Ok()) *this = std::move(read);
  return in.Ok();
}
