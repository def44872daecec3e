/*
 * Gathers the settings of a race and turns them into the bytes that the simulation reads. A level
 * has to be loaded first, by either of the two loaders, because the export refuses to run without
 * one. The rules, the tables, the course, the replay and the karts then go out in one fixed order.
 * Writing to a caller's buffer and writing to a file share that one private export.
 */
#include "setup/RzWorldData.h"

#include "config/ConfigHelper.h"
#include "engine/BundleFetch.h"
#include "engine/Files.h"
#include "resource/ResourceManager.h"
#include "setup/RzData.h"
#include "setup/RzUtility.h"

using namespace engine;

// ---- the course ----

void RzWorldLevelData::LoadLevel(const std::string& level) {
  // An empty file is refused before anything is assigned, so levelBytes keeps what it held.
  bool found = LuaSystem::ResourceManager::ReadString(FileOf(level), [this](const std::string& bytes) {
    if (bytes.empty()) throw std::runtime_error("it is empty");
    levelBytes.assign(bytes.begin(), bytes.end());
  });
  if (!found) throw std::runtime_error("no level data for the course \"" + level + "\"");
}

// The name is taken by value because the routine goes on running after the caller's string may be
// gone.
Routine RzWorldLevelData::LoadLevelAB(std::string level) {
  co_yield nullptr;
  auto fetch = FetchBundle("file://" + files::PackagedFolder() + "/Levels/" + level + ".bytes", level);
  co_yield fetch;
  if (!fetch->bundle) throw std::runtime_error(fetch->error);
  if (auto* asset = fetch->bundle->Load<TextAsset>(level)) levelBytes.assign(asset->text.begin(), asset->text.end());
  // levelBytes has its own copy by now, so the bundle isn't needed any longer.
  fetch->bundle->Unload(false);
}

// ---- the whole description ----

void RzAllWorldKartData::Export(ByteWriter& out) const {
  // The count goes first, since the karts follow without any mark at their end.
  RzUtility::ExportInt16(static_cast<int>(allKarts.size()), out);
  for (const RzWorldKartData& kart : allKarts) kart.Export(out);
}

void RzWorldData::Export(ByteWriter& out) const {
  if (lvData.levelBytes.empty()) throw std::runtime_error("a race cannot be described without a course");
  auto track = LuaSystem::ConfigHelper::GetTrackById(Race().trackId);
  // The order and the width of these values are the format. The casts fix the width of each enum,
  // whatever its own type is.
  out.Write(self_idx);
  out.Write(total_lap);
  out.Write(static_cast<int16_t>(game_mode));
  out.Write(static_cast<int16_t>(single_sub_mode));
  out.Write(static_cast<uint8_t>(multi_mode));
  out.Write(static_cast<uint8_t>(debug_mode));
  out.Write(tool_table_id);
  out.Write(nitro_angle_multiply);
  out.Write(singlegame_time_limit);
  out.Write(enable_checkpoint);
  out.Write(tutorial_id);
  out.Write(skip_count_down);
  // The row of the course wins over the field of the same name.
  out.Write(track ? track->roadCollapseTime : roadCollapseTime);
  RzConfig::Instance().ExportCore(out);
  lvData.Export(out);
  repData.Export(out);
  kartData.Export(out);
}

size_t RzWorldData::Export(std::span<uint8_t> buffer) const {
  ByteWriter out(buffer);
  Export(out);
  // The writer is asked once at the end, not after each value, whether everything fitted.
  if (!out.Ok())
    throw std::runtime_error("the description of the race needs more than " + std::to_string(buffer.size()) + " bytes");
  return out.Position();
}

void RzWorldData::SaveToFile(const std::string& fileName) const {
  ByteWriter out;
  // The bytes are gathered in memory first, so a description that can't be exported leaves the
  // file untouched.
  Export(out);
  files::Write(fileName, out.Written());
}

void RzWorldData::Reset() {
  // Only the two modes survive. The course goes too, so a level must be loaded again before the
  // next export.
  RzWorldData fresh;
  fresh.multi_mode = multi_mode;
  fresh.debug_mode = debug_mode;
  *this = std::move(fresh);
}
