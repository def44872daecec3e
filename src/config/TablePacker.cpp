/*
 * Turns plain values into the byte streams that the game loads. PackTables goes through the same
 * Schema.def as RzConfig::Import, which keeps the order of tables equal on both sides: values are
 * set in real row objects, and those export themselves. Fill and SetField call each other to get
 * down into rows within rows, and carry a path such as table[3].field for the messages. A fault
 * does not stop the walk, so one run can tell many.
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

struct Packer {
  // Only a reference: the function must outlive the packer.
  const std::function<void(const std::string&)>& tell;
  bool failed = false;

  void Fault(const std::string& text) {
    failed = true;
    tell(text);
  }

  template <class Row>
  void Fill(Row& row, const Value& values, const std::string& where) {
    std::set<std::string> known;
    Fields<Row>::ForEach([&](const char* name, auto member, Share) {
      // Noted even if no value is given, for the check of unknown names below.
      known.insert(name);
      Value value = values[name];
      // The field keeps what the row's constructor gave it.
      if (value.IsNone()) return;
      try {
        SetField(row.*member, value, where + "." + name);
      } catch (const std::exception& error) {
        Fault(where + "." + name + ": " + error.what());
      }
    });
    if (auto map = values.ToMap())
      for (auto& [key, value] : map->entries)
        if (!known.contains(key.ToText())) Fault(where + ": no field " + key.ToText());
  }

  template <class T>
  void SetField(T& field, const Value& value, const std::string& where) {
    if constexpr (IsRowList<T>::value) {
      for (int i = 0; i < value.Count(); ++i) {
        field.push_back(std::make_shared<typename IsRowList<T>::Element>());
        // A row's id is its place, unless it says otherwise.
        if constexpr (requires { field.back()->id; }) field.back()->id = static_cast<std::remove_cvref_t<decltype(field.back()->id)>>(i);
        Fill(*field.back(), value[i], where + "[" + std::to_string(i) + "]");
      }
    } else if constexpr (std::is_integral_v<T>) {
      // Converting back shows what was lost: 2.5 in an integer field becomes 2, which differs and
      // is told. A bool field takes 0 and 1 in the same way.
      double number = value.Is(Value::Kind::Bool) ? value.To<bool>() : value.To<double>();
      field = static_cast<T>(number);
      if (static_cast<double>(field) != number) throw ConversionError(value.ToText() + " does not fit into " + std::to_string(sizeof(T) * 8) + " bits");
    } else {
      field = value.To<T>();
    }
  }
};

}  // namespace

Bytes PackTables(const Value& tables, const std::function<void(const std::string& fault)>& tell) {
  Packer packer{tell};
  RzConfig all;
  ByteWriter writer;
  std::set<std::string> known;
// The count comes first, as int32, then the rows without anything between them. ImportRows expects
// this layout.
#define TABLE(field, table, list, row)                                     \
  known.insert(#field);                                                    \
  packer.SetField(all.field.list, tables[#field], #field);                 \
  writer.Write(static_cast<int32_t>(all.field.list.size()));               \
  for (auto& item : all.field.list) item->Export(writer);
#define RECORD(field, table)                    \
  known.insert(#field);                         \
  packer.Fill(all.field, tables[#field], #field); \
  all.field.Export(writer);
#include "config/Schema.def"
  if (auto map = tables.ToMap())
    for (auto& [key, value] : map->entries)
      if (!known.contains(key.ToText())) packer.Fault("no table " + key.ToText());
  // Asked only now, after unknown tables have been told as well.
  if (packer.failed) return {};
  Bytes bytes = writer.Take();
  RzConfig::Scramble(bytes);
  return bytes;
}

Bytes PackLanguages(const std::vector<std::string>& languages, const std::function<void(const std::string& fault)>& tell) {
  std::vector<StringDict> texts;
  for (const std::string& language : languages) {
    StringDict& dict = texts.emplace_back();
    // Ids that differ only in outer spaces meet in one entry, and the later text wins.
    for (auto& [id, text] : TextParser::ParseIni(language)) dict[StringUtils::Trim(id)] = StringUtils::Trim(text);
  }
  ByteWriter writer;
  writer.Write(static_cast<int32_t>(texts[0].size()));
  for (auto& [id, text] : texts[0]) {
    // Counts the strings that follow, the id included: 4 for three languages.
    writer.Write(static_cast<int32_t>(texts.size() + 1));
    writer.WriteText(id);
    for (size_t i = 0; i < texts.size(); ++i) {
      if (!texts[i].contains(id)) tell("language " + std::to_string(i + 1) + " has no text " + id);
      // A missing text still takes its place, so the entry keeps the announced number of strings.
      writer.WriteText(texts[i][id]);
    }
  }
  // Ids that the loop above may have added here come from the first language, so they are not
  // told.
  for (size_t i = 1; i < texts.size(); ++i)
    for (auto& [id, text] : texts[i])
      if (!texts[0].contains(id)) tell("language " + std::to_string(i + 1) + " has a text that the first one lacks: " + id);
  return writer.Take();
}

}  // namespace config
