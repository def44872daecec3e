// All configuration tables of the game. They are read from one scrambled file, patched or built in.
#pragma once

#include <span>

#include "config/Tables.h"

class RzConfig {
 public:
  // Empty until the first load.
  static RzConfig& Instance();

#define TABLE(field, table, list, row) table field;
#define RECORD(field, table) table field;
#include "config/Schema.def"

  // A patched copy in the writable data folder wins over the built-in one, unless it is damaged. Throws when neither
  // can be read.
  void LoadAll();
  // And what is derived from the tables.
  void LoadAllEx();

  // The tables one after the other, as they stand in the unscrambled file.
  void Import(engine::ByteReader& reader);
  // What the race simulation knows of them, as it stands in its world description.
  void ExportCore(engine::ByteWriter& writer) const;

  // There and back.
  static void Scramble(std::span<uint8_t> bytes);
};
