// The rows and tables of the configuration, one class each, made from Schema.def. Rows are shared: one that a script or
// a kart holds outlives the next load.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/Bytes.h"

namespace config {

template <class Row>
using Rows = std::vector<std::shared_ptr<Row>>;

// What every row can do; made from its list of fields.
template <class Row>
struct RowBase {
  void Import(engine::ByteReader& reader);
  void Export(engine::ByteWriter& writer) const;
  // The share that the race simulation knows.
  void ExportCore(engine::ByteWriter& writer) const;
  // A deep copy: nested records, too.
  void CopyTo(Row& other) const;
  // Adds each single-precision number to that of the other row.
  void AddTo(Row& other) const;
  // Of the single-precision numbers, from the first to the last.
  float Sum() const;
};

template <class Row>
std::shared_ptr<Row> RowAt(const Rows<Row>& rows, int id) {
  return id >= 0 && id < static_cast<int>(rows.size()) ? rows[static_cast<size_t>(id)] : nullptr;
}

// The first row with this value in a field of its own.
template <class Row, class Field>
std::shared_ptr<Row> FindRow(const Rows<Row>& rows, Field Row::*field, int value) {
  for (auto& row : rows)
    if (row.get()->*field == value) return row;
  return nullptr;
}

// A row that runs past the end is not kept, nor is anything after it; the reader then says so.
template <class Row>
void ImportRows(Rows<Row>& rows, engine::ByteReader& reader);
template <class Row>
void ExportRowsCore(const Rows<Row>& rows, engine::ByteWriter& writer);

}  // namespace config

#define ROW(name) struct name : config::RowBase<name> {
#define FIELD(type, name, share) type name{};
#define LIST(row, name, share) config::Rows<row> name;
#define END \
  }         \
  ;
// Ids of the getters are places in the list; the rows' own ids play no part.
#define TABLE(field, table, list, row)                                                          \
  struct table {                                                                                \
    config::Rows<row> list;                                                                     \
    void Import(engine::ByteReader& reader) { config::ImportRows(list, reader); }               \
    void ExportCore(engine::ByteWriter& writer) const { config::ExportRowsCore(list, writer); } \
    std::shared_ptr<row> Get##row(int id) const { return config::RowAt(list, id); }             \
  };
#define LOOSE_TABLE(table, list, row) TABLE(, table, list, row)
#define RECORD(field, table)
#include "config/Schema.def"
