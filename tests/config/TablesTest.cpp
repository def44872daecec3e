#include <gtest/gtest.h>

#include <filesystem>

#include "app/Types.h"
#include "config/RzConfig.h"
#include "config/TablePacker.h"
#include "core/Folders.h"
#include "engine/Console.h"
#include "engine/Files.h"

using namespace engine;

namespace {

Value MapOf(std::initializer_list<std::pair<const char*, Value>> entries) {
  auto map = std::make_shared<Map>();
  for (auto& [key, value] : entries) map->Set(key, value);
  return map;
}

std::vector<std::string> faults;
Bytes Pack(const Value& tables) {
  faults.clear();
  return config::PackTables(tables, [](const std::string& fault) { faults.push_back(fault); });
}

// A whole file whose tables are all empty but the second one, ActivityCfg.
Bytes FileWithActivities(std::initializer_list<int> bytes) {
  Bytes file(4);
  for (int byte : bytes) file.push_back(static_cast<uint8_t>(byte));
  file.resize(file.size() + 598);
  return file;
}

std::string ProblemOf(const Bytes& file) {
  RzConfig tables;
  ByteReader reader(file);
  try {
    tables.Import(reader);
  } catch (const std::exception& problem) {
    return problem.what();
  }
  return "";
}

bool Has(const std::string& text, const std::string& part) { return text.find(part) != text.npos; }

template <class Row>
size_t CoreSize(const Row& row) {
  ByteWriter writer;
  row.ExportCore(writer);
  return writer.Position();
}

}  // namespace

// Two rows: id 7 "Ab" type 1 map 2 laps 3 "x", then id 1 "" type 0 map 0 laps 0 "".
static const std::initializer_list<int> kTwoActivities = {2, 0, 0,   0, 7, 0, 2, 'A', 'b', 1, 0, 2, 0, 3,
                                                          0, 1, 'x', 1, 0, 0, 0, 0,   0,   0, 0, 0, 0};

TEST(Tables, ReadsRowsFieldByFieldAndFindsThemByPlace) {
  Bytes file = FileWithActivities(kTwoActivities);
  RzConfig tables;
  ByteReader reader(file);
  tables.Import(reader);
  EXPECT_TRUE(reader.AtEnd());

  // The row's own id 7 plays no part.
  auto first = tables.ActivityCfg.GetRzActivityUnitCfg(0);
  ASSERT_TRUE(first);
  EXPECT_EQ(first->id, 7);
  EXPECT_EQ(first->name, "Ab");
  EXPECT_EQ(first->lapCount, 3);
  EXPECT_EQ(first->rewards, "x");
  EXPECT_EQ(tables.ActivityCfg.GetRzActivityUnitCfg(1)->id, 1);
  for (int outside : {-1, 2, 7}) EXPECT_EQ(tables.ActivityCfg.GetRzActivityUnitCfg(outside), nullptr);

  // A table is written as it was read. The simulation needs nothing of this one but how long it is.
  ByteWriter all, core;
  tables.ActivityCfg.Export(all);
  EXPECT_EQ(all.Take(), Bytes(file.begin() + 4, file.begin() + 4 + kTwoActivities.size()));
  tables.ActivityCfg.ExportCore(core);
  EXPECT_EQ(core.Take(), (Bytes{2, 0, 0, 0}));

  // A second load gives new rows; whoever holds an old one keeps it.
  ByteReader again(file);
  tables.Import(again);
  EXPECT_NE(tables.ActivityCfg.GetRzActivityUnitCfg(0), first);
  EXPECT_EQ(first->name, "Ab");
}

TEST(Tables, DamagedFilesAreRefusedWithTableAndRow) {
  const Bytes whole = FileWithActivities(kTwoActivities);
  EXPECT_EQ(ProblemOf(whole), "");
  // Cut inside the second row.
  EXPECT_PRED2(Has, ProblemOf(Bytes(whole.begin(), whole.begin() + 24)), "RzActivityCfg, row 1");
  // Two thousand million rows in a file of 600 bytes.
  EXPECT_PRED2(Has, ProblemOf(FileWithActivities({0xff, 0xff, 0xff, 0x7f})), "RzActivityCfg, row 0");
  // A text of 2^31 - 1 bytes.
  EXPECT_PRED2(Has, ProblemOf(FileWithActivities({1, 0, 0, 0, 7, 0, 0xff, 0xff, 0xff, 0xff, 7})),
               "RzActivityCfg, row 0");
  // A negative count is an empty table.
  EXPECT_EQ(ProblemOf(FileWithActivities({0xff, 0xff, 0xff, 0xff})), "");
  // Without its last byte: the last record.
  EXPECT_PRED2(Has, ProblemOf(Bytes(whole.begin(), whole.end() - 1)), "RzWorldGlobalCfg");
}

TEST(Tables, TheSimulationGetsRecordsOfFixedSize) {
  EXPECT_EQ(CoreSize(RzWorldGlobalCfg()), 340u);
  EXPECT_EQ(CoreSize(RzKartUnitCfg()), 170u);
  EXPECT_EQ(CoreSize(RzRoadMatUnitCfg()), 68u);
  EXPECT_EQ(CoreSize(RzToolProbabilityVersusUnitCfg()), 54u);
  EXPECT_EQ(CoreSize(RzAISingleActionUnitCfg()), 36u);
  EXPECT_EQ(CoreSize(RzAIActionUnitCfg()), 66u + 4);  // four empty texts
  RzToolUnitCfg item;
  EXPECT_EQ(CoreSize(item), 84u + 4);
  item.effects.push_back(std::make_shared<RzToolEffectCfg>());
  EXPECT_EQ(CoreSize(item), 84u + 4 + 14);
  EXPECT_EQ(CoreSize(RzRoleSkillUnitCfg()), 102u + 4);

  // All sections of an empty configuration: the one record, and seven counts.
  ByteWriter writer;
  RzConfig().ExportCore(writer);
  EXPECT_EQ(writer.Position(), 368u);
}

TEST(Tables, WhatIsPackedIsReadBack) {
  Bytes file = Pack(MapOf({
      {"KartCfg", Value::ListOf({MapOf({{"name", "快"}, {"drift_tilt", 1.5}}), MapOf({{"id", 1}, {"mass", -2}})})},
      {"ToolCfg", Value::ListOf({MapOf({{"effects", Value::ListOf({MapOf({{"effectComp", 3}}),
                                                                   MapOf({{"effectCompParam3", 9}})})}}),
                                 MapOf({{"name", std::string(200, 'n')}})})},
      {"WorldGlobalCfg", MapOf({{"kart_brack_acc", 4}, {"ai_use_tripletool_max_time", 5}})},
  }));
  EXPECT_EQ(faults, std::vector<std::string>());
  RzConfig::Scramble(file);
  RzConfig tables;
  ByteReader reader(file);
  tables.Import(reader);
  EXPECT_TRUE(reader.AtEnd());
  EXPECT_EQ(tables.KartCfg.karts.at(0)->name, "快");
  EXPECT_EQ(tables.KartCfg.karts.at(0)->drift_tilt, 1.5f);
  EXPECT_EQ(tables.KartCfg.karts.at(1)->mass, -2);
  EXPECT_EQ(tables.ToolCfg.tools.at(0)->effects.at(1)->effectCompParam3, 9);
  EXPECT_EQ(tables.ToolCfg.tools.at(1)->name.size(), 200u);
  EXPECT_EQ(tables.WorldGlobalCfg.ai_use_tripletool_max_time, 5);
}

TEST(Tables, PackingNamesEveryFaultAndThenGivesNothing) {
  Bytes file = Pack(MapOf({
      {"Karts", Value::ListOf({})},
      {"KartCfg", Value::ListOf({MapOf({{"id", 0}}), MapOf({{"max_sped", 1}, {"id", 40000}, {"mass", "heavy"}})})},
  }));
  EXPECT_TRUE(file.empty());
  ASSERT_EQ(faults.size(), 4u);
  std::string all = faults[0] + faults[1] + faults[2] + faults[3];
  for (const char* part :
       {"there is no table Karts", "KartCfg[1] has no field max_sped", "KartCfg[1].id: 40000", "KartCfg[1].mass"})
    EXPECT_PRED2(Has, all, part);
}

// The folders of a player whose patched tables were cut off by a full disk, or emptied by a power cut.
TEST(Tables, ADamagedPatchedCopyIsPutAside) {
  app::RegisterAllTypes();
  std::string folder = testing::TempDir() + "damaged_tables";
  std::filesystem::remove_all(folder);
  files::SetFolders("", folder, "");
  std::string patched = Folders::DataPath() + "config/rz_config.bytes";
  for (std::string_view damaged : {"cut off", ""}) {
    ASSERT_TRUE(files::Write(patched, damaged));
    std::string said;
    Connection errors = console::OnMessage().Connect([&](const console::Message& message) { said += message.text; });
    RzConfig::Instance().KartCfg.karts.clear();
    RzConfig::Instance().LoadAllEx();
    EXPECT_FALSE(RzConfig::Instance().KartCfg.karts.empty());
    EXPECT_PRED2(Has, said, "put aside as " + patched);
    EXPECT_FALSE(files::Exists(patched));
  }
  std::filesystem::remove_all(folder);
}
