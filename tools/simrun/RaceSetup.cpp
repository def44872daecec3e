#include "simrun/RaceSetup.h"

#include <stdexcept>

#include "config/RzConfig.h"
#include "engine/Files.h"
#include "engine/KernelTypes.h"
#include "race/RzWorldData.h"

void RaceSetup::Open(const std::string& contentFolder) {
  engine::files::SetFolders(contentFolder, "", "");
  engine::RegisterKernelTypes();
  RzConfig::Instance().LoadAllEx();
}

std::vector<uint8_t> RaceSetup::Describe() const {
  RzWorldData world;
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

  sim::Pcg chance{seed};
  chance.Next();
  int turn = chance.Below(8);
  for (int i = 0; i < karts; ++i) {
    int level = strength >= 0 ? strength : i % 3;
    RzPlayerData racer;
    racer.charId = (i + turn) % 8;
    racer.kartId = chance.Below(6);
    racer.wheelId = chance.Below(4);
    racer.playerLevel = 10;
    if (i >= humans) racer.aiId = level * 3 + i % 3, racer.aiKartId = level;
    int line = 1 + chance.Below(4);
    RzWorldKartData kart = RzWorldKartData::Of(racer, i);
    kart.CopyTrackData({line, line % 4 + 1, 1});
    kart.GenKartPhys();
    world.kartData.AddKartData(std::move(kart));
  }
  std::vector<uint8_t> bytes(1 << 20);
  bytes.resize(world.Export(bytes));
  return bytes;
}

sim::WorldDesc RaceSetup::Read() const {
  std::vector<uint8_t> bytes = Describe();
  std::string problem;
  auto desc = sim::WorldDesc::Read(bytes.data(), bytes.size(), problem);
  if (!desc) throw std::runtime_error(problem);
  return std::move(*desc);
}
