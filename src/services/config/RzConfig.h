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
  // Loads the tables, and makes anew what is derived from them.
  void LoadAllEx();

  // Reads all tables in the order of the unscrambled file.
  void Import(engine::ByteReader& reader);
  // Writes the part of the tables that the race simulation needs into its world description.
  void ExportCore(engine::ByteWriter& writer) const;

  // Scrambles or unscrambles: applied twice it gives the bytes back.
  static void Scramble(std::span<uint8_t> bytes);
};
