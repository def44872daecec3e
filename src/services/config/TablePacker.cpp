/*
 * Turns the designers' values into the scrambled configuration file, and their language sources
 * into the language table. PackTables walks the same schema as RzConfig::Import, fills real row
 * objects and lets them export themselves, so writer and reader agree on the layout. A fault is
 * told and the work goes on, so one run can report many of them; the empty result comes only at
 * the end.
 */
#include "config/TablePacker.h"

#include <set>

#include "config/RzConfig.h"
#include "config/TableFields.h"
#include "core/StringUtils.h"
#include "engine/Types.h"

using namespace engine;

namespace config {

namespace {

// Names of first fields that number the rows. Rows are looked up by their place, so this number is filled in with the
// place unless the row sets it.
const std::set<std::string_view> kNumbers = {"id",     "index",   "idx",    "mat_id",    "itemId",
                                             "idType", "trackId", "chapId", "sectionId", "rewardId"};

// Keeps references to the tables and the callback, which must both outlive it. Finish has to come
// last, because it treats each name not yet packed as unknown.
class TablePacker {
 public:
  TablePacker(const Value& tables, const TellFault& tell) : tables_(tables), tell_(tell) {}

  template <class Row>
  void Table(const char* name) {
    Rows<Row> rows;
    Fill(rows, tables_[name], name);
    // An empty table is still written, as the count 0, so the tables after it keep their place in
    // the stream.
    ExportRows(rows, writer_);
    names_.insert(name);
  }

  template <class T>
  void Record(const char* name) {
    T record;
    FillRow(record, tables_[name], name);
    record.Export(writer_);
    names_.insert(name);
  }

  Bytes Finish() {
    // Comes before the test of failed_, since an unknown table is a fault too.
    CheckNames(tables_, names_, "there is no table ");
    if (failed_) return {};
    Bytes bytes = writer_.Take();
    // Scrambling is its own inverse, so the same call in RzConfig::LoadAll gives the plain bytes
    // back.
    RzConfig::Scramble(bytes);
    return bytes;
  }

 private:
  template <class Row>
  void FillRow(Row& row, const Value& values, const std::string& where, const Value& place = {}) {
    std::set<std::string> known;
    Fields<Row>::ForEach([&](const char* name, auto member, Share) {
      Value value = values[name];
      // `known` is empty only at the first field. If that field is `id` and row 4 of a list does
      // not set it, it becomes 4. A single record has no place, so there the field keeps its zero.
      if (value.IsNone() && known.empty() && kNumbers.contains(name)) value = place;
      known.insert(name);
      if (value.IsNone()) return;
      // Caught for each field, so that one bad value does not hide the faults in the fields after
      // it.
      try {
        Fill(row.*member, value, where + "." + name);
      } catch (const std::exception& problem) {
        Fault(where + "." + name + ": " + problem.what());
      }
    });
    CheckNames(values, known, where + " has no field ");
  }

  template <class T>
  void Fill(T& field, const Value& value, const std::string& where) {
    if constexpr (IsRowList<T>::value) {
      for (int i = 0; i < value.Count(); ++i) {
        auto& row = field.emplace_back(std::make_shared<typename IsRowList<T>::Element>());
        // The path grows on the way down, as in Table[3].list[0], and tells the designer where the
        // fault is. Lists inside rows come back here through FillRow.
        FillRow(*row, value[i], where + "[" + std::to_string(i) + "]", i);
      }
    } else if constexpr (std::is_integral_v<T>) {
      // Goes through double so that fractions and range can be tested before the cast, which is
      // undefined for a number that does not fit. For an 8-bit unsigned field 255 passes, while
      // 300 and 1.5 are refused. NaN fails too, as it never equals itself.
      double number = value.Is(Value::Kind::Bool) ? value.To<bool>() : value.To<double>();
      using Limits = std::numeric_limits<T>;
      if (std::floor(number) != number || number < Limits::min() || number > Limits::max())
        throw ConversionError(value.ToText() + " is no whole number of " + std::to_string(sizeof(T) * 8) + " bits");
      field = static_cast<T>(number);
    } else {
      field = value.To<T>();
    }
  }

  // Without this a misspelt name would go unnoticed and its field would be packed as zero or
  // empty.
  void CheckNames(const Value& values, const std::set<std::string>& known, const std::string& complaint) {
    if (auto map = values.ToMap())
      for (auto& [key, value] : map->entries)
        if (!known.contains(key.ToText())) Fault(complaint + key.ToText());
  }

  void Fault(const std::string& text) {
    failed_ = true;
    tell_(text);
  }

  const Value& tables_;
  const TellFault& tell_;
  ByteWriter writer_;
  std::set<std::string> names_;
  bool failed_ = false;
};

}  // namespace

Bytes PackTables(const Value& tables, const TellFault& tell) {
  TablePacker packer(tables, tell);
#define TABLE(field, table, list, row) packer.Table<row>(#field);
#define RECORD(field, table) packer.Record<table>(#field);
#include "config/Schema.def"
  return packer.Finish();
}

// "Name_3..5" gives the ids Name_3, Name_4 and Name_5, which share one text.
static std::vector<std::string> IdsOf(const std::string& key) {
  // In "Name_3..5" the dots are at 6 and the last character before the number is at 4, so the
  // number starts at 5 and is one character long. A key without dots, or with nothing but digits
  // before them, is returned unchanged.
  size_t dots = key.find(".."),
         digits = key.find_last_not_of("0123456789", dots == std::string::npos ? dots : dots - 1);
  if (dots == std::string::npos || digits == std::string::npos) return {key};
  std::vector<std::string> ids;
  // An end that cannot be read becomes -1, and a range that ends before it starts gives no ids.
  int last = StringUtils::ParseInt(key.substr(dots + 2)).value_or(-1);
  for (int i = StringUtils::ParseInt(key.substr(digits + 1, dots - digits - 1)).value_or(0); i <= last; ++i)
    ids.push_back(key.substr(0, digits + 1) + std::to_string(i));
  return ids;
}

Bytes PackLanguages(const std::vector<std::pair<std::string, std::string>>& languages,
                    const std::set<std::string>& shown, const TellFault& tell) {
  std::vector<StringDict> texts;
  // Starts with the shown ids, so one that no source defines is reported for each language. The
  // set also sorts the rows, whatever the order in the sources.
  std::set<std::string> ids = shown;
  bool failed = false;
  for (auto& [name, language] : languages) {
    StringDict& dict = texts.emplace_back();
    TextParser::ParseIni(language, [&](const std::string& id, const std::string& text) {
      for (const std::string& one : IdsOf(StringUtils::Trim(id))) {
        if (!dict.emplace(one, StringUtils::Trim(text)).second) tell(name + " has two texts " + one), failed = true;
        ids.insert(one);
      }
    });
  }
  ByteWriter writer;
  writer.Write(static_cast<int32_t>(ids.size()));
  for (const std::string& id : ids) {
    // The id takes a column of its own: with three languages each row has 4. This is the layout
    // that ParseTable in LocalizationMgr reads.
    writer.Write(static_cast<int32_t>(texts.size() + 1));
    writer.WriteText(id);
    for (size_t i = 0; i < texts.size(); ++i) {
      if (!texts[i].contains(id)) tell(languages[i].first + " has no text " + id), failed = true;
      // For a missing id this adds an empty text, which keeps the number of columns right while
      // the remaining faults are collected.
      writer.WriteText(texts[i][id]);
    }
  }
  return failed ? Bytes() : writer.Take();
}

}  // namespace config
