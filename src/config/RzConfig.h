// All configuration tables of the game. They are read from one scrambled file, patched or built in.
#pragma once

#include <span>

#include "config/Tables.h"

class RzConfig {
 public:
  // Empty until LoadAllEx.
  static RzConfig& Instance();

#define TABLE(field, table, list, row) table field;
#define RECORD(field, table) table field;
#include "config/Schema.def"

  // A patched copy in the writable data folder wins over the built-in one. Throws with the table and row that cannot be
  // read; the tables before it then hold their new rows.
  void LoadAll();
  // And what is derived from the tables.
  void LoadAllEx();
  void Import(engine::ByteReader& reader);

  static std::string PatchedPath();
  // There and back.
  static void Scramble(std::span<uint8_t> bytes);
};
