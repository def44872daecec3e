/*
 * Gives the row types their reading, writing, copying and adding, all from one list of fields per
 * type. Fields<Row>::ForEach hands each member to a visitor; ReadField and WriteField choose the
 * format by the member's type and go back into the rows for nested lists. Neither names nor sizes
 * of fields are written, so the order and the types in that list are the file format. At the end
 * the open rows are described to scripts.
 */
#include "config/Tables.h"

#include "config/TableFields.h"
#include "engine/Types.h"

using engine::ByteReader;
using engine::ByteWriter;

namespace config {

namespace {

// The branch is chosen at compile time from the member's type, so giving a member another type
// changes the layout of the file.
template <class T>
void ReadField(ByteReader& reader, T& field) {
  if constexpr (std::is_same_v<T, std::string>)
    field = reader.ReadText();
  else if constexpr (IsRowList<T>::value)
    ImportRows(field, reader);
  else
    field = reader.Read<T>();
}

// Which fields of nested rows are written: all, or those marked SIM.
enum class Part { All, Core };

template <Part part, class T>
void WriteField(ByteWriter& writer, const T& field) {
  if constexpr (std::is_same_v<T, std::string>) {
    writer.WriteText(field);
  } else if constexpr (IsRowList<T>::value) {
    writer.Write(static_cast<int32_t>(field.size()));
    for (auto& row : field) {
      if constexpr (part == Part::Core)
        row->ExportCore(writer);
      else
        row->Export(writer);
    }
  } else {
    writer.Write(field);
  }
}

}  // namespace

template <class Row>
void RowBase<Row>::Import(ByteReader& reader) {
  auto& row = static_cast<Row&>(*this);
  Fields<Row>::ForEach([&](const char*, auto member, Share) { ReadField(reader, row.*member); });
}

template <class Row>
void RowBase<Row>::Export(ByteWriter& writer) const {
  auto& row = static_cast<const Row&>(*this);
  Fields<Row>::ForEach([&](const char*, auto member, Share) { WriteField<Part::All>(writer, row.*member); });
}

template <class Row>
void RowBase<Row>::ExportCore(ByteWriter& writer) const {
  auto& row = static_cast<const Row&>(*this);
  Fields<Row>::ForEach([&](const char*, auto member, Share share) {
    // Nested rows are cut down to their SIM fields too. Import expects every field, so it cannot
    // read this back for a row that has others.
    if (share == SIM) WriteField<Part::Core>(writer, row.*member);
  });
}

template <class Row>
void RowBase<Row>::CopyTo(Row& other) const {
  // Copies the pointers in lists of rows, so both rows share their items until the loop below
  // gives `other` its own. That goes one level deep: lists inside of those items stay shared.
  other = static_cast<const Row&>(*this);
  Fields<Row>::ForEach([&](const char*, auto member, Share) {
    using T = std::remove_reference_t<decltype(other.*member)>;
    if constexpr (IsRowList<T>::value)
      for (auto& item : other.*member) item = std::make_shared<typename IsRowList<T>::Element>(*item);
  });
}

template <class Row>
void RowBase<Row>::AddTo(Row& other) const {
  auto& row = static_cast<const Row&>(*this);
  Fields<Row>::ForEach([&](const char*, auto member, Share) {
    // Only float fields add up; integers, texts and lists of `other` stay as they are.
    if constexpr (std::is_same_v<std::remove_reference_t<decltype(other.*member)>, float>) other.*member += row.*member;
  });
}

template <class Row>
void ImportRows(Rows<Row>& rows, ByteReader& reader) {
  rows.clear();
  for (size_t i = 0, count = reader.ReadCount<int32_t>(1); i < count; ++i) {
    auto row = std::make_shared<Row>();
    row->Import(reader);
    // Asked before the row is appended, so a row that was cut off does not get into the list.
    if (!reader.Ok()) throw std::runtime_error(std::string(Fields<Row>::kName) + " row " + std::to_string(i) + " runs past the end");
    rows.push_back(std::move(row));
  }
  // A failure within a row has thrown above, so what is left is a failure of the count itself.
  if (!reader.Ok()) throw std::runtime_error(std::string("the count of ") + Fields<Row>::kName + " rows is larger than the file");
}

template <class Row>
void ExportRowsCore(const Rows<Row>& rows, ByteWriter& writer) {
  WriteField<Part::Core>(writer, rows);
}

// The templates are defined in this file only, so each row type has to be instantiated here for
// other files to link.
#define ROW(row)                                                \
  template struct RowBase<row>;                                 \
  template void ImportRows(Rows<row>& rows, ByteReader& reader); \
  template void ExportRowsCore(const Rows<row>& rows, ByteWriter& writer);
#include "config/Schema.def"

// Scripts hand over and receive the bytes of a row as a text.
template <class Row>
static void DescribeRow() {
  auto description = engine::Describe<Row>(Fields<Row>::kName);
  Fields<Row>::ForEach([&](const char* name, auto member, Share) { description.Field(name, member); });
  description.template Constructor<>()
      .Static("Import", +[](Row& row, const engine::Bytes& bytes) {
        ByteReader reader(bytes);
        row.Import(reader);
      })
      .Static("Export", +[](Row& row) {
        ByteWriter writer;
        row.Export(writer);
        return writer.Take();
      })
      .Static("ExportCore", +[](Row& row) {
        ByteWriter writer;
        row.ExportCore(writer);
        return writer.Take();
      });
  // Only this row type offers copying and adding to scripts.
  if constexpr (std::is_same_v<Row, RzKartUnitCfg>)
    description.Static("CopyTo", +[](Row& row, Row& other) { row.CopyTo(other); }).Static("AddTo", +[](Row& row, Row& other) {
      row.AddTo(other);
    });
}

void DescribeRows() {
// Rows listed as plain ROW expand to nothing here; scripts get those listed as OPEN_ROW.
#define ROW(row)
#define OPEN_ROW(row) DescribeRow<row>();
#include "config/Schema.def"
}

}  // namespace config
