// The rows and tables of the configuration, one class each, made from Schema.def. Rows are shared: a row that a script
// or a kart holds stays valid when the tables are loaded again.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/Bytes.h"

namespace config {

template <class Row>
using Rows = std::vector<std::shared_ptr<Row>>;

// Functions that every row has, made from its list of fields.
template <class Row>
struct RowBase {
  void Import(engine::ByteReader& reader);
  void Export(engine::ByteWriter& writer) const;
  // Writes only the fields that the race simulation needs.
  void ExportCore(engine::ByteWriter& writer) const;
  // Makes a deep copy, nested records included.
  void CopyTo(Row& other) const;
  // Adds this row's float fields to those of `other`.
  void AddTo(Row& other) const;
  // The sum of all float fields.
  float Sum() const;
};

template <class Row>
std::shared_ptr<Row> RowAt(const Rows<Row>& rows, int id) {
  return id >= 0 && id < static_cast<int>(rows.size()) ? rows[static_cast<size_t>(id)] : nullptr;
}

// The first row whose `field` has this value.
template <class Row, class Field>
std::shared_ptr<Row> FindRow(const Rows<Row>& rows, Field Row::*field, int value) {
  for (auto& row : rows)
    if (row.get()->*field == value) return row;
  return nullptr;
}

// A row that is cut off by the end of the data is dropped, and reading stops there; the reader is then not Ok().
template <class Row>
void ImportRows(Rows<Row>& rows, engine::ByteReader& reader);
template <class Row>
void ExportRows(const Rows<Row>& rows, engine::ByteWriter& writer);
template <class Row>
void ExportRowsCore(const Rows<Row>& rows, engine::ByteWriter& writer);
// Appends deep copies.
template <class Row>
void CopyRows(const Rows<Row>& rows, Rows<Row>& to);

}  // namespace config

#define ROW(name) struct name : config::RowBase<name> {
#define FIELD(type, name, share) type name{};
#define LIST(row, name, share) config::Rows<row> name;
#define END \
  }         \
  ;
// Getters by id take the place in the list, not the row's own id.
#define TABLE(field, table, list, row)                                                          \
  struct table {                                                                                \
    config::Rows<row> list;                                                                     \
    void Import(engine::ByteReader& reader) { config::ImportRows(list, reader); }               \
    void Export(engine::ByteWriter& writer) const { config::ExportRows(list, writer); }         \
    void ExportCore(engine::ByteWriter& writer) const { config::ExportRowsCore(list, writer); } \
    void CopyTo(table& other) const { config::CopyRows(list, other.list); }                     \
    std::shared_ptr<row> Get##row(int id) const { return config::RowAt(list, id); }             \
  };
#define LOOSE_TABLE(table, list, row) TABLE(, table, list, row)
#define RECORD(field, table)
#include "config/Schema.def"
