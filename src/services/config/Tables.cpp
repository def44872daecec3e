/*
 * Gives the row classes their reading, writing, copying and adding, all built on the walk over the
 * fields in Fields<Row>::ForEach. Since import and export take the same walk, they meet the fields
 * in the same order. The type of a field picks its encoding at compile time, and nested lists lead
 * back into the same functions for their own rows. The templates are defined here and not in the
 * header, so the instantiations near the end are what other files link against.
 */
#include "config/Tables.h"

#include "config/TableFields.h"
#include "engine/Types.h"

using engine::ByteReader;
using engine::ByteWriter;

namespace config {

namespace {

// The cases mirror those of WriteField. A new kind of field must be added to both, or the reader
// loses its place.
template <class T>
void ReadField(ByteReader& reader, T& field) {
  if constexpr (std::is_same_v<T, std::string>)
    field = reader.ReadText();
  else if constexpr (IsRowList<T>::value)
    ImportRows(field, reader);
  else
    field = reader.Read<T>();
}

// Handed down through nested lists, so that Core also leaves out the fields of inner rows that the
// simulation does not need.
enum class Part { All, Core };

template <Part part, class T>
void WriteField(ByteWriter& writer, const T& field) {
  if constexpr (std::is_same_v<T, std::string>) {
    writer.WriteText(field);
  } else if constexpr (IsRowList<T>::value) {
    // The count goes first, in the same width in which ImportRows reads it.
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
  // The cast holds because each row class derives from RowBase of itself, as the ROW macro in the
  // header declares it.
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
    // A field that is left out leaves no gap. Import therefore cannot read these bytes back unless
    // all fields of the row are SIM.
    if (share == SIM) WriteField<Part::Core>(writer, row.*member);
  });
}

template <class Row>
void RowBase<Row>::CopyTo(Row& other) const {
  // The assignment copies nested lists as shared pointers. The walk below then gives `other` its
  // own inner rows; without it a change through one row would show in the other.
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
    // Other types keep the value of `other`: adding 0.5 to 1.25 gives 1.75, while numbers of
    // integer type, texts and lists stay as they were.
    if constexpr (std::is_same_v<std::remove_reference_t<decltype(other.*member)>, float>) other.*member += row.*member;
  });
}

template <class Row>
float RowBase<Row>::Sum() const {
  auto& row = static_cast<const Row&>(*this);
  float sum = 0;
  Fields<Row>::ForEach([&](const char*, auto member, Share) {
    // The row is const here, so the type is a const float reference. Taking off only the reference
    // would leave const float, and no field would ever count.
    if constexpr (std::is_same_v<std::remove_cvref_t<decltype(row.*member)>, float>) sum += row.*member;
  });
  return sum;
}

template <class Row>
void ImportRows(Rows<Row>& rows, ByteReader& reader) {
  rows.clear();
  for (size_t left = reader.ReadCount<int32_t>(1); left > 0; --left) {
    auto row = std::make_shared<Row>();
    row->Import(reader);
    // Tested before the row is added, so a half-read row never gets into the list. The rows before
    // it stay. If a nested list breaks off, the outer row is dropped by the same test.
    if (!reader.Ok()) return;
    rows.push_back(std::move(row));
  }
}

template <class Row>
void ExportRows(const Rows<Row>& rows, ByteWriter& writer) {
  WriteField<Part::All>(writer, rows);
}

template <class Row>
void ExportRowsCore(const Rows<Row>& rows, ByteWriter& writer) {
  WriteField<Part::Core>(writer, rows);
}

template <class Row>
void CopyRows(const Rows<Row>& rows, Rows<Row>& to) {
  const Rows<Row> from = rows;  // the target may be the same list
  // Copying a list of 3 rows to itself gives 6. A walk over the list itself would break as soon as
  // it grows and moves its elements.
  for (auto& row : from) row->CopyTo(*to.emplace_back(std::make_shared<Row>()));
}

// A row class missing from the schema would compile in other files but fail to link.
#define ROW(row)                                                           \
  template struct RowBase<row>;                                            \
  template void ImportRows(Rows<row>& rows, ByteReader& reader);           \
  template void ExportRows(const Rows<row>& rows, ByteWriter& writer);     \
  template void ExportRowsCore(const Rows<row>& rows, ByteWriter& writer); \
  template void CopyRows(const Rows<row>& rows, Rows<row>& to);
#include "config/Schema.def"

// Scripts hand over and receive the bytes of a row as a text.
template <class Row>
static void ImportRow(Row& row, const engine::Bytes& bytes) {
  ByteReader reader(bytes);
  row.Import(reader);
  // The fields have already been overwritten by then, so after this error the row is a mix of new
  // and default values. Surplus bytes are not reported.
  if (!reader.Ok()) throw std::runtime_error(std::string("too few bytes for ") + Fields<Row>::kName);
}
// The method is a template argument, so each one yields a plain function that can be registered
// for scripts.
template <class Row, void (RowBase<Row>::*write)(ByteWriter&) const>
static engine::Bytes ExportRow(const Row& row) {
  ByteWriter writer;
  (row.*write)(writer);
  return writer.Take();
}

template <class Row>
static void DescribeRow() {
  auto description = engine::Describe<Row>(Fields<Row>::kName);
  Fields<Row>::ForEach([&](const char* name, auto member, Share) { description.Field(name, member); });
  description.template Constructor<>()
      .Static("Import", &ImportRow<Row>)
      .Static("Export", &ExportRow<Row, &RowBase<Row>::Export>)
      .Static("ExportCore", &ExportRow<Row, &RowBase<Row>::ExportCore>);
  if constexpr (std::is_same_v<Row, RzKartUnitCfg>)
    description.Operation("CopyTo", &RowBase<Row>::CopyTo).Operation("AddTo", &RowBase<Row>::AddTo);
}

static void DescribeRows() {
// Expands to nothing, so scripts get to know only those rows that the schema lists as OPEN_ROW.
#define ROW(row)
#define OPEN_ROW(row) DescribeRow<row>();
#include "config/Schema.def"
}
static const engine::Description kRowsTypes(&DescribeRows);

}  // namespace config
