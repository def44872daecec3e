// The fields of each row class as a list to walk, for the few files that treat all tables alike:
//   Fields<Row>::ForEach([&](const char* name, auto member, Share share) { Show(name, row.*member); });
#pragma once

#include "config/Tables.h"

namespace config {

enum Share { OWN, SIM };

template <class Row>
struct Fields;

#define ROW(row_)                          \
  template <>                              \
  struct Fields<row_> {                    \
    using Row = row_;                      \
    static constexpr char kName[] = #row_; \
    template <class F>                     \
    static void ForEach(F&& f) {
#define FIELD(type, name, share) f(#name, &Row::name, share);
#define LIST(row, name, share) f(#name, &Row::name, share);
#define END \
  }         \
  }         \
  ;
#include "config/Schema.def"

template <class T>
struct IsRowList : std::false_type {};
template <class Row>
struct IsRowList<Rows<Row>> : std::true_type {
  using Element = Row;
};

}  // namespace config
