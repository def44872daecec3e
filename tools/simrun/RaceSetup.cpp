#include "simrun/RaceSetup.h"

#include <stdexcept>

#include "config/RzConfig.h"
#include "engine/Files.h"
#include "engine/KernelTypes.h"

using engine::ByteWriter;

void RaceSetup::Open(const std::string& contentFolder) {
  engine::files::SetFolders(contentFolder, "", "");
  engine::RegisterKernelTypes();
  RzConfig::Instance().LoadAllEx();
}

static void Shape(ByteWriter& out, sim::V3 v) { out.Write(v.x), out.Write(v.y), out.Write(v.z); }

std::vector<uint8_t> RaceSetup::Describe() const {
  const RzConfig& tables = RzConfig::Instance();
  ByteWriter out;
  auto h = [&](int value) { out.Write(static_cast<int16_t>(value)); };
  auto b = [&](int value) { out.Write(static_cast<uint8_t>(value)); };
  b(self), h(laps), h(static_cast<int>(mode)), h(static_cast<int>(subMode)), b(static_cast<int>(kind)), b(0), h(0),
      out.Write(1.0f), out.Write(timeLimit);
  h(checkpointGroup), b(0), b(skipCountDown), out.Write(-1.0f);

  tables.ExportCore(out);

  auto level = engine::files::Read(engine::files::PackagedFolder() + "/Levels/" + track + ".bytes");
  if (!level) throw std::runtime_error("no level " + track);
  out.WriteBytes(*level);

  h(2), out.Write(300.0f), out.Write(0.5f), b(static_cast<int>(recordMode)), h(2), b(static_cast<int>(playMode)), b(0);
  if (playMode != RzReplayMode::RM_None) out.Write(static_cast<int32_t>(replay.size())), out.WriteBytes(replay);

  h(karts);
  sim::Pcg chance{seed};
  chance.Next();
  int turn = chance.Below(8);
  for (int i = 0; i < karts; ++i) {
    bool ai = i >= humans;
    int level = strength >= 0 ? strength : i % 3, who = (i + turn) % 8, body = chance.Below(6),
        wheels = chance.Below(4), line = 1 + chance.Below(4);
    b(i), Shape(out, {1.3f, 1, 2}), b(255), b(ai);
    out.Write(static_cast<int32_t>(ai ? level * 3 + i % 3 : -1)), out.Write(static_cast<int32_t>(ai ? level : -1));
    h(3), h(line), h(line % 4 + 1), h(1);
    h(body), h(wheels), h(who), h(10), h(0);
    RzKartUnitCfg row;
    tables.KartCfg.GetRzKartUnitCfg(body)->CopyTo(row);
    tables.WheelParamCfg.GetRzKartUnitCfg(wheels)->AddTo(row);
    tables.CharParamCfg.GetRzKartUnitCfg(who)->AddTo(row);
    if (ai) {
      float mass = row.mass;
      tables.AIKartCfg.GetRzKartUnitCfg(level)->CopyTo(row);
      row.mass = mass;
    }
    row.ExportCore(out);
    for (int wheel = 0; wheel < 8; ++wheel) {
      bool there = wheel == 0 || wheel == 2 || wheel == 5 || wheel == 7;
      b(there), b(wheel), Shape(out, {wheel == 0 || wheel == 5 ? -0.55f : 0.55f, 0.3f, wheel < 3 ? 0.7f : -0.65f});
      for (float value : {0.3f, 0.16f, 1.2f, 40.0f, 6.0f}) out.Write(value);
    }
  }
  return out.Take();
}

sim::WorldDesc RaceSetup::Read() const {
  std::vector<uint8_t> bytes = Describe();
  std::string problem;
  auto desc = sim::WorldDesc::Read(bytes.data(), bytes.size(), problem);
  if (!desc) throw std::runtime_error(problem);
  return std::move(*desc);
}
