/*
 * Counts what happens in a lesson and writes the result as JSON to the log and, for some lessons,
 * to the preferences. Add raises a counter up to a limit, and ToJsonString gathers the counters
 * into one record. The component beside it holds the line-up for a lesson under described names,
 * and reads from the preferences whether the lessons were finished.
 */
#include "tutorial/TutourialStatistic.h"

#include <algorithm>

#include "core/JsonHelper.h"
#include "core/Log.h"
#include "engine/Preferences.h"
#include "engine/SceneObject.h"
#include "race/MainGameManager.h"

using engine::Preferences;

void TutourialStatistic::Add(int& counter, int maxValue) {
  // With a limit of 3, a counter goes from 2 to 3 and stays there. One that already stands at
  // kNoLimit is left alone, because adding 1 to the largest int would overflow.
  if (counter != kNoLimit) counter = std::min(counter + 1, maxValue);
}

void TutourialStatistic::ToJsonString() const {
  auto record = std::make_shared<engine::Map>();
  record->Set("timeStamp", timeStamp);
  // The names are the keys of the stored record, so whoever reads it depends on them. The two
  // game-time stamps are not written.
  const std::pair<const char*, int> counts[] = {{"tutourialId", tutourialId},
                                                {"startGame", startGame},
                                                {"winGame", winGame},
                                                {"beginEffect1", beginEffect1},
                                                {"beginEffect2", beginEffect2},
                                                {"beginEffect3", beginEffect3},
                                                {"beginEffect4", beginEffect4},
                                                {"getCoin", getCoin},
                                                {"driftPause", driftPause},
                                                {"finishBlueDriftTeach", finishBlueDriftTeach},
                                                {"finishRedDriftTeach", finishRedDriftTeach},
                                                {"jumpNitro", jumpNitro},
                                                {"bluefireNitro", bluefireNitro},
                                                {"redfireNitro", redfireNitro},
                                                {"speedNitro", speedNitro},
                                                {"realTime", realTime}};
  for (auto& [name, count] : counts) record->Set(name, count);
  std::string text = JsonHelper::Write(engine::Value(std::move(record)), 2);
  Log::LogInfo(text);
  // The log gets every record, but only a first run of lesson 1 or 2 goes further. Its key is
  // "Tutourial1_Log" or "Tutourial2_Log", and a new record replaces the one before.
  if (MainGameManager::Instance().isRepeatTutourial || (tutourialId != 1 && tutourialId != 2)) return;
  Preferences::SetString("Tutourial" + std::to_string(tutourialId) + "_Log", text);
  Preferences::Save();
}

namespace {

// What menu scripts read before they start a lesson: who drives what, and whether the first one is done.
class TutourialLuaData : public engine::Component {
 public:
  // Nothing in this class fills the line-up: it stays at 0 or empty until it is set from outside
  // through the described fields.
  int MyKartId = 0, MyWheelId = 0, MyRoleId = 0;
  int NpcAIActionId = 0, NpcAIKartId = 0, NpcKartId = 0, NpcWheelId = 0, NpcRoleId = 0;
  std::string NpcPath;
  bool secNpcFlag = false;  // there is a second opponent
  int SecNpcAIActionId = 0, SecNpcAIKartId = 0, SecNpcKartId = 0, SecNpcWheelId = 0, SecNpcRoleId = 0;
  std::string SecNpcPath;
  int IsFinishedTutourial = 0;

  // Read once at the start, so a preference that changes later is not noticed by this object.
  void Start() override { IsFinishedTutourial = Preferences::GetInt("TutourialFinish"); }
};

void DescribeLuaData() {
  using D = TutourialLuaData;
  engine::Describe<D>("TutourialLuaData", "Component")
      .Field("MyKartId", &D::MyKartId)
      .Field("MyWheelId", &D::MyWheelId)
      .Field("MyRoleId", &D::MyRoleId)
      .Field("NpcAIActionId", &D::NpcAIActionId)
      .Field("NpcAIKartId", &D::NpcAIKartId)
      .Field("NpcKartId", &D::NpcKartId)
      .Field("NpcWheelId", &D::NpcWheelId)
      .Field("NpcRoleId", &D::NpcRoleId)
      .Field("NpcPath", &D::NpcPath)
      .Field("secNpcFlag", &D::secNpcFlag)
      .Field("SecNpcAIActionId", &D::SecNpcAIActionId)
      .Field("SecNpcAIKartId", &D::SecNpcAIKartId)
      .Field("SecNpcKartId", &D::SecNpcKartId)
      .Field("SecNpcWheelId", &D::SecNpcWheelId)
      .Field("SecNpcRoleId", &D::SecNpcRoleId)
      .Field("SecNpcPath", &D::SecNpcPath)
      .Field("IsFinishedTutourial", &D::IsFinishedTutourial);
}
const engine::Description luaDataType(&DescribeLuaData);

}  // namespace
