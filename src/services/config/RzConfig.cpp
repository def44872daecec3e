/*
 * Loads the configuration tables from one scrambled stream and writes out the part for the race
 * simulation. Import expands Schema.def into one call for each table, so the order in the schema
 * is the order of the bytes, and PackTables relies on the same list.
 */
#include "config/RzConfig.h"

#include "config/ConfigHelper.h"
#include "resource/PatchedCopies.h"

using engine::ByteReader;
using engine::ByteWriter;

static constexpr char kFile[] = "config/rz_config.bytes";
// Hides the tables from a casual look. This is no protection.
static constexpr uint8_t kScrambleKey = 0x5c;

RzConfig& RzConfig::Instance() {
  // Never deleted, so references to it stay valid even while static objects are destroyed at exit.
  static auto* instance = new RzConfig;
  return *instance;
}

void RzConfig::Scramble(std::span<uint8_t> bytes) {
  for (uint8_t& byte : bytes) byte ^= kScrambleKey;
}

void RzConfig::LoadAll() {
  bool found = PatchedCopies::Read(kFile, "Config/rz_config", [this](const std::string& text) {
    if (text.empty()) throw std::runtime_error("the configuration is empty");
    // A copy, because unscrambling works in place and the text is const.
    engine::Bytes bytes(text.begin(), text.end());
    Scramble(bytes);
    ByteReader reader(bytes);
    Import(reader);
  });
  if (!found) throw std::runtime_error("missing resource Config/rz_config");
}

void RzConfig::LoadAllEx() {
  LoadAll();
  // What is derived must wait for the new tables. If LoadAll throws, neither step runs.
  LuaSystem::ConfigHelper::ForgetCaches();
  LuaSystem::ConfigHelper::InitHatHideShowInfo();
}

static void CheckTable(const ByteReader& reader, const char* table, size_t rows) {
  if (!reader.Ok())
    throw std::runtime_error(std::string("damaged configuration: ") + table + ", row " + std::to_string(rows));
}

void RzConfig::Import(ByteReader& reader) {
// The check follows each import at once, so the message names the table where the data ran out.
// ImportRows drops the broken row: cut off in the fifth row, the list holds 4, and the message
// says row 4, counted from 0.
#define TABLE(field, table, list, row) field.Import(reader), CheckTable(reader, #table, field.list.size());
#define RECORD(field, table) field.Import(reader), CheckTable(reader, #table, 0);
#include "config/Schema.def"
}

// The order of these calls is the layout of the data, so the reader must take the tables in the
// same order.
void RzConfig::ExportCore(ByteWriter& writer) const {
  WorldGlobalCfg.ExportCore(writer);
  ToolCfg.ExportCore(writer);
  RoadMatCfg.ExportCore(writer);
  ToolProbabilityVersusCfg.ExportCore(writer);
  AIActionCfg.ExportCore(writer);
  AIKartCfg.ExportCore(writer);
  AISingleActionCfg.ExportCore(writer);
  RoleSkillCfg.ExportCore(writer);
}
