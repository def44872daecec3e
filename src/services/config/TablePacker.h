// Writes the files that RzConfig and LocalizationMgr read, from what designers write.
#pragma once

#include <functional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "engine/Bytes.h"
#include "engine/Value.h"

namespace config {

// Called for each fault, with its place in the sources. If there is any fault, the result is empty.
using TellFault = std::function<void(const std::string& fault)>;

// "Config/rz_config". `tables` is a map from the field names of RzConfig to lists of rows (for the two single records:
// to one row); a row is a map from field name to value. Missing tables are empty, missing fields zero or empty; a
// missing id is the row's place.
engine::Bytes PackTables(const engine::Value& tables, const TellFault& tell);

// "Config/language". For each language, in the order of LanguageType, its source's name and lines of `id = text`, where
// \n stands for a line break. All must have the same ids, and those that are `shown`.
engine::Bytes PackLanguages(const std::vector<std::pair<std::string, std::string>>& languages,
                            const std::set<std::string>& shown, const TellFault& tell);

}  // namespace config
