/*
 * Turns the settings of a race into the description that the simulation runs on. The settings fill
 * an RzWorldData, which is exported to bytes and read back as a WorldDesc, so a race set up here
 * and one handed in take the same way. The racers come either from a career section or from a
 * field drawn by the seed. Open has to run first, because sections, tracks and levels are looked
 * up in what it loads.
 */
#include "simrun/RaceSetup.h"

#include <stdexcept>

#include "config/ConfigHelper.h"
#include "config/RzConfig.h"
#include "engine/Files.h"
#include "engine/KernelTypes.h"
#include "setup/RzSingleGameData.h"
#include "setup/RzWorldData.h"

void RaceSetup::Open(const std::string& contentFolder) {
  // The folders are set first because the tables are loaded from them.
  engine::files::SetFolders(contentFolder, "", "");
  engine::RegisterKernelTypes();
  RzConfig::Instance().LoadAllEx();
}

// Sets up a section like RzSingleGame, with a beginner's kart for the player.
void RaceSetup::TakeSection(RzWorldData& world) const {
  auto stage = LuaSystem::ConfigHelper::GetSectionById(section);
  if (!stage) throw std::runtime_error("the story has no race " + std::to_string(section));
  // From here on the section's values replace the laps, mode, time limit, checkpoints and level
  // that TakeAll has already set.
  world.total_lap = stage->lap;
  world.game_mode = static_cast<RzInGameMode>(stage->mode);
  world.single_sub_mode = static_cast<RzSingleGameMode>(stage->gameSubMode);
  world.singlegame_time_limit = stage->timeLimit;
  world.enable_checkpoint = stage->enableCheckpoint;
  world.tool_table_id = stage->toolTableId;
  world.nitro_angle_multiply = stage->nitroMultiply;
  world.lvData.LoadLevel(LuaSystem::ConfigHelper::GetTrackById(stage->sectionTrackId)->trackLevelName);
  RzSingleGameData racers;
  racers.AddAIBySectionId(section);
  for (int i = 0; RzPlayerData* racer = racers.GetPlayerData(i); ++i) {
    RzWorldKartData kart = RzWorldKartData::Of(*racer, i);
    kart.CopyTrackData(racer->aiTrackData);
    kart.GenKartPhys();
    world.kartData.AddKartData(std::move(kart));
  }
}

void RaceSetup::AddField(RzWorldData& world) const {
  // The same seed draws the same field. Neither strength nor the number of humans changes how many
  // draws are made, so karts stay comparable between such setups; one more draw would change all
  // that follow.
  sim::Pcg chance{seed};
  chance.Next();
  int turn = chance.Below(8);
  for (int i = 0; i < karts; ++i) {
    int level = strength >= 0 ? strength : i % 3;
    RzPlayerData racer;
    // Eight in a row from a random start, so up to eight karts have different characters: a start
    // of 6 gives 6, 7, 0, 1.
    racer.charId = (i + turn) % 8;
    racer.kartId = chance.Below(6);
    racer.wheelId = chance.Below(4);
    racer.playerLevel = 10;
    // Three drivers belong to each level: level 2 and kart 4 give driver 2 * 3 + 1 = 7. People
    // keep the default ids.
    if (i >= humans) racer.aiId = level * 3 + i % 3, racer.aiKartId = level;
    int line = 1 + chance.Below(4);
    RzWorldKartData kart = RzWorldKartData::Of(racer, i);
    // The second value is the one after the first, with 4 followed by 1, so the two differ.
    kart.CopyTrackData({line, line % 4 + 1, 1});
    kart.GenKartPhys();
    world.kartData.AddKartData(std::move(kart));
  }
}

void RaceSetup::TakeAll(RzWorldData& world) const {
  world.self_idx = self;
  world.total_lap = static_cast<int16_t>(laps);
  world.game_mode = mode;
  world.single_sub_mode = subMode;
  world.multi_mode = kind;
  world.singlegame_time_limit = timeLimit;
  world.enable_checkpoint = checkpointGroup;
  world.skip_count_down = skipCountDown;
  world.lvData.LoadLevel(track);
  world.repData.record_mode = recordMode;
  world.repData.play_mode = playMode;
  world.repData.replayData = replay;
  // Comes last, because a section has to overwrite the settings above.
  section >= 0 ? TakeSection(world) : AddField(world);
}

std::vector<uint8_t> RaceSetup::Describe(const RzWorldData& world) {
  // Export gets a buffer of one mebibyte, which is then cut to the length it reports.
  std::vector<uint8_t> bytes(1 << 20);
  bytes.resize(world.Export(bytes));
  return bytes;
}

sim::WorldDesc RaceSetup::Read(const RzWorldData& world) {
  std::vector<uint8_t> bytes = Describe(world);
  std::string problem;
  auto desc = sim::WorldDesc::Read(bytes.data(), bytes.size(), problem);
  // A description that the simulation does not accept ends here, with the reader's own message.
  if (!desc) throw std::runtime_error(problem);
  return std::move(*desc);
}

std::vector<uint8_t> RaceSetup::Describe() const {
  RzWorldData world;
  TakeAll(world);
  return Describe(world);
}

sim::WorldDesc RaceSetup::Read() const {
  RzWorldData world;
  TakeAll(world);
  return Read(world);
}
