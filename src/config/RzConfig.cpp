/*
 * Fills the configuration tables from one stream of bytes. The bytes come from a patched file or a
 * built-in resource, are unscrambled as a whole and then go through a single reader, table after
 * table in the order of Schema.def. Nothing in the stream marks where a table begins, so the
 * packer has to write in that same order.
 */
#include "config/RzConfig.h"

#include "config/ConfigHelper.h"
#include "engine/Files.h"
#include "engine/SceneLoading.h"
#include "scripting/LuaUtil.h"

using engine::Bytes;
using engine::ByteReader;

// Keeps the tables out of casual sight; it protects nothing.
static constexpr uint8_t kScrambleKey = 0x5c;

RzConfig& RzConfig::Instance() {
  // Not destroyed at exit, so it outlives the other statics.
  static auto* instance = new RzConfig;
  return *instance;
}

std::string RzConfig::PatchedPath() { return LuaSystem::LuaUtil::DataPath() + "config/rz_config.bytes"; }

void RzConfig::Scramble(std::span<uint8_t> bytes) {
  // XOR undoes itself: 0x41 becomes 0x1d, and 0x1d becomes 0x41 again.
  for (uint8_t& byte : bytes) byte ^= kScrambleKey;
}

static Bytes ReadTables() {
  std::string path = RzConfig::PatchedPath();
  // The built-in tables are used only when there is no patched file; one that exists but cannot be
  // read stops the load.
  if (engine::files::Exists(path)) {
    if (auto bytes = engine::files::Read(path)) return std::move(*bytes);
    throw std::runtime_error("cannot read " + path);
  }
  auto* builtin = engine::resources::Load<engine::TextAsset>("Config/rz_config");
  if (!builtin) throw std::runtime_error("missing resource Config/rz_config");
  return Bytes(builtin->text.begin(), builtin->text.end());
}

void RzConfig::LoadAll() {
  Bytes bytes = ReadTables();
  Scramble(bytes);
  ByteReader reader(bytes);
  Import(reader);
}

void RzConfig::LoadAllEx() {
  LoadAll();
  LuaSystem::ConfigHelper::ForgetCaches();
  LuaSystem::ConfigHelper::InitHatHideShowInfo();
}

template <class Table>
static void ImportTable(const char* name, Table& table, ByteReader& reader) {
  std::string problem;
  try {
    table.Import(reader);
    // Asked after each table, so that the message names the one where the bytes ran out.
    if (!reader.Ok()) problem = "the file ends inside of it";
  } catch (const std::exception& error) {
    problem = error.what();
  }
  if (!problem.empty()) throw std::runtime_error("damaged configuration, table " + std::string(name) + ": " + problem);
}

void RzConfig::Import(ByteReader& reader) {
#define TABLE(field, table, list, row) ImportTable(#table, field, reader);
#define RECORD(field, table) ImportTable(#table, field, reader);
#include "config/Schema.def"
}
