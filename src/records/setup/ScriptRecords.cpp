#include "engine/Types.h"
#include "setup/RankRows.h"
#include "setup/RzData.h"

static void DescribeRecords() {
#define RECORD(class)     \
  {                       \
    using Record = class; \
    engine::Describe<Record> record(#class);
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
  engine::Describe<RzKartResult>().Constructor<>();
  engine::Describe<RzSkillResult>().Constructor<>();
  engine::Describe<RzHitByItemResult>().Constructor<>();
  engine::Describe<OwnerResultData>().Constructor<>();
  engine::Describe<OwnerTeamData>().Constructor<>();
  engine::Describe<NewMatchRankPlayerData>().Constructor<>();
  engine::Describe<NewMatchRankResultData>().Constructor<>();
}
static const engine::Description scriptRecords(&DescribeRecords);
