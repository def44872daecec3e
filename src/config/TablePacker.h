// The other side of RzConfig: packs tables that are written as plain values into the file that the game reads.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/Bytes.h"
#include "engine/Value.h"

namespace config {

// `tables` is a map from the field names of RzConfig to lists of rows (maps from field name to value); a missing table is
// empty, a missing field zero or empty. Every fault is told with its table, row and field; then the result is empty.
engine::Bytes PackTables(const engine::Value& tables, const std::function<void(const std::string& fault)>& tell);

// One text per language, lines of `id = text`. All ids of the first language go into the file; the others are told when
// they lack one or have one too many.
engine::Bytes PackLanguages(const std::vector<std::string>& languages, const std::function<void(const std::string& fault)>& tell);

}  // namespace config
