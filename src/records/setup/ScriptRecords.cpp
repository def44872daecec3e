/*
 * Makes the game's records known to scripts. A static object hands over DescribeRecords, which
 * expands a list of records and their fields through macros and then adds constructors and
 * operations to the types that scripts may create. Results are parsed through an adapter, because
 * scripts pass bytes and not a reader.
 */
#include "engine/Types.h"
#include "setup/RankRows.h"
#include "setup/RzData.h"

// Scripts give the bytes of a record where the program gives a reader.
template <class Record>
static void ParseResultDataEx(Record& record, const engine::Bytes& bytes) {
  engine::ByteReader in(bytes);
  Record read = record;  // some fields are not in the bytes
  read.ParseResultDataEx(in);
  // The check comes before the assignment, so bytes that end too early leave the caller's record
  // unchanged.
  if (!in.Ok()) throw std::runtime_error("the record of a result ends too early");
  record = std::move(read);
}

static void DescribeRecords() {
// Opens a block that END closes, so each record in the list can use the same two local names.
#define RECORD(class)     \
  {                       \
    using Record = class; \
    engine::Describe<Record> record(#class);
// The member's own name becomes its name in scripts, so renaming a field in C++ also renames it
// there.
#define FIELD(name) record.Field(#name, &Record::name);
#define END }
#include "setup/ScriptRecords.def"

  // Records that scripts may create.
  engine::Describe<RzPlayerData>()
      .Constructor<>()
      .Operation("Reset", &RzPlayerData::Reset)
      .Operation("SimpleCopyTo", &RzPlayerData::SimpleCopyTo)
      .Operation("CopyTo", &RzPlayerData::CopyTo)
      .Operation("LoadSelfFromLua", &RzPlayerData::LoadSelfFromLua);
  engine::Describe<RzKartResult>().Constructor<>().Operation("ParseResultDataEx", &ParseResultDataEx<RzKartResult>);
  engine::Describe<RzSkillResult>().Constructor<>().Operation("ParseResultDataEx", &ParseResultDataEx<RzSkillResult>);
  engine::Describe<RzHitByItemResult>().Constructor<>();
  engine::Describe<OwnerResultData>().Constructor<>();
  engine::Describe<OwnerTeamData>().Constructor<>();
  engine::Describe<NewMatchRankPlayerData>().Constructor<>();
  engine::Describe<NewMatchRankResultData>().Constructor<>();
}
static const engine::Description scriptRecords(&DescribeRecords);
