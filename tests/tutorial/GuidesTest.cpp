// Missions through the menus: what moves them on, what they do, and what is kept of them. And the lines of stories.
#include <gtest/gtest.h>

#include "app/Types.h"
#include "config/RzConfig.h"
#include "core/App.h"
#include "engine/Frame.h"
#include "engine/Preferences.h"
#include "hud/StoryManager.h"
#include "scripting/LuaManager.h"
#include "tutorial/TutorialManager.h"

using engine::Value;
using LuaSystem::LuaManager;

namespace {

// tell makes functions that write each call into told as text, such as say(mika,Tutorial_1). They
// look told up anew at each call, so Told can put an empty table in its place. table.concat takes
// only text and numbers, so other arguments raise an error.
constexpr char kScripts[] = R"lua(
function tell(what) return function(...) told[#told + 1] = what .. "(" .. table.concat({...}, ",") .. ")" end end
RzLuaData = {uintUserLev = 5}
ViewManager = {OpenTutorialDialog = tell "say", HideTutorialDialog = tell "hide"}
LoginControl = {SendSaveGuideReq = tell "save"}
Map = {HighLight = tell "light", Call = tell "call"}
)lua";

class GuidesTest : public testing::Test {
 protected:
  void SetUp() override {
    app::RegisterAllTypes();
    App::luaManager = &LuaManager::Instance();
    Run("told = {}");
    Run(kScripts);
    // The test gets an empty table, and the fixture keeps the rows of the others until TearDown
    // swaps them back. Rows are added after this, so each test calls OnTutorialInit once its rows
    // are there.
    std::swap(rows, RzConfig::Instance().TutorialCfg.tutorialDatas);
    TutorialManager::Init();
  }
  void TearDown() override {
    std::swap(rows, RzConfig::Instance().TutorialCfg.tutorialDatas);
    engine::Preferences::DeleteKey("OutTutorialFlag");
    // Cleared before the manager is destroyed, so that this pointer never leads to a dead one.
    App::luaManager = nullptr;
    LuaManager::DoDestroy();
    engine::frame::Shutdown();
  }

  // A row of the table; `condition` and `action` have their parameters behind them: "OnEnable Title".
  void Row(int mission, int step, const std::string& condition, const std::string& action) {
    auto row = std::make_shared<RzTutorialUnitCfg>();
    auto& table = RzConfig::Instance().TutorialCfg.tutorialDatas;
    row->id = static_cast<int16_t>(table.size());
    row->mainId = static_cast<int16_t>(mission);
    row->subId = static_cast<int16_t>(step);
    // Words are split at blanks and missing ones stay empty, so no parameter can hold a blank, and
    // an empty condition leaves both fields empty.
    std::istringstream(condition) >> row->condition >> row->conditionPara;
    std::istringstream(action) >> row->action >> row->actionPara1 >> row->actionPara2 >> row->actionPara3;
    table.push_back(row);
  }
  static Value Run(const std::string& source) { return App::luaManager->Lua()->Run(source, "=test"); }
  // What the scripts have been told since the last question, a frame later.
  static std::string Told() {
    // The update comes first because an action put off to a later frame has to be in the answer.
    // Some tests call Told for this alone.
    TutorialManager::Update();
    return Run("local all = table.concat(told, ' ') told = {} return all").ToText();
  }

  config::Rows<RzTutorialUnitCfg> rows;  // those of other tests meanwhile
};

}  // namespace

TEST_F(GuidesTest, TheRecordSaysWhatIsFinishedAndWhetherThereAreGuides) {
  for (int id : {1, 2, 101}) Row(id, 1, "OnEnable Title", "Empty");
  struct Case {
    std::optional<std::string> record;
    bool isInMain, isFirstDone;
  };
  // A record without the leading 0 means no guides, even if it names missions: "1,2" doesn't make
  // mission 1 finished. No record at all counts like "0". With 1 and 2 done the main part is over,
  // though 101 is still open.
  for (const Case& it : {Case{"0", true, false},
                         {"0,1", true, true},
                         {"0,1,2", false, true},
                         {"1,2", false, false},
                         {"", false, false},
                         {std::nullopt, true, false}}) {
    TutorialManager::Init();
    TutorialManager::OnTutorialInit(it.record, "Normal");
    EXPECT_EQ(TutorialManager::IsInMainTutorial(), it.isInMain) << it.record.value_or("none");
    EXPECT_EQ(TutorialManager::IsTutorialFinish(1), it.isFirstDone) << it.record.value_or("none");
  }
  engine::Preferences::SetInt("OutTutorialFlag", 0);
  TutorialManager::OnTutorialInit("0", "Normal");
  EXPECT_FALSE(TutorialManager::IsInTutorial()) << "the player has switched them off";
}

TEST_F(GuidesTest, EachStepWaitsAndThenActs) {
  // These four rows are one step. CallLater stands first but is told last, its 1:2 arriving as two
  // arguments, and GoNext keeps the row behind it from acting.
  Row(1, 1, "OnEnable Title", "CallLater Map Call 1:2");
  Row(1, 1, "", "ShowDialog mika");
  Row(1, 1, "", "GoNext");
  Row(1, 1, "", "HighLight Map never");
  // The step has to be passed over without its action, or the mission would hang here.
  Row(1, 2, "OnEnabel Career", "HighLight Map never");  // nothing is called so
  Row(1, 3, "BackToMain_L5 CareerView", "HighLight Map First now");
  Row(1, 4, "InstanceFinish 7", "FinishState 1");
  TutorialManager::OnTutorialInit("0", "Normal");

  TutorialManager::OnViewEnable("Career", nullptr);
  EXPECT_EQ(Told(), "") << "it waits for another view";
  TutorialManager::OnViewEnable("Title", nullptr);
  EXPECT_EQ(Told(), "say(mika,Tutorial_1) call(1,2)");
  Run("RzLuaData.uintUserLev = 4");
  TutorialManager::OnReturnToView("Career");
  EXPECT_EQ(Told(), "") << "the level is too low";
  Run("RzLuaData.uintUserLev = 5");
  TutorialManager::OnReturnToView("Career");
  EXPECT_EQ(Told(), "light(First,now)");
  TutorialManager::OnInstanceGameFinish(7, true);
  EXPECT_EQ(Told(), "save(0,1)");
  EXPECT_FALSE(TutorialManager::IsInTutorial());
}

TEST_F(GuidesTest, WhoLosesTheRaceIsLedToItAgain) {
  Row(1, 1, "OnEnable Title", "Call Map Call begin");
  Row(1, 2, "OnEnable InstanceView.SelectPanel", "Call Map Call choose");
  Row(1, 3, "InstanceFinish 0", "FinishState 1");
  TutorialManager::OnTutorialInit("0", "Normal");
  auto open = [](const char* view) {
    TutorialManager::OnViewEnable(view, nullptr);
    return Told();
  };
  EXPECT_EQ(open("Title"), "call(begin)");
  EXPECT_EQ(open("InstanceView.SelectPanel"), "call(choose)");
  // The loss leads back to step 2, not to step 1, so Title stays silent and only the panel calls
  // again.
  TutorialManager::OnInstanceGameFinish(0, false);
  EXPECT_EQ(open("Title") + open("InstanceView.SelectPanel"), "call(choose)");
}

TEST_F(GuidesTest, OneSubMissionRunsAtATimeAndNoneBesideTheMainOnes) {
  Row(1, 1, "OnEnable Title", "Empty");
  Row(1, 2, "ClickDialog", "Empty");
  for (int id : {101, 201}) {
    Row(id, 1, "OnEnable Title", "Call Map Call " + std::to_string(id));
    Row(id, 2, "ClickHollow", "Empty");
  }
  TutorialManager::OnTutorialInit("0", "Normal");
  auto openTitle = [] {
    TutorialManager::OnViewEnable("Title", nullptr);
    return Told();
  };
  EXPECT_EQ(openTitle(), "") << "the main mission has begun";
  TutorialManager::OnDialogClick();
  Told();
  // Both sub missions wait for Title, but only the first begins; 201 gets its turn once the click
  // has ended 101.
  EXPECT_EQ(openTitle(), "call(101)");
  EXPECT_EQ(openTitle(), "");
  TutorialManager::OnHollowBtnClick();
  Told();
  EXPECT_EQ(openTitle(), "call(201)");

  TutorialManager::OnDisconnect();
  EXPECT_EQ(Told(), "hide()");
}

TEST_F(GuidesTest, ADamagedLineOfAStoryIsLeftOut) {
  // The rows have the keys 0 to 4 and StoryLine::row is that key, so id 13 is found at 4. The bare
  // text and the row whose id is no number are left out, and id 11 belongs to section 2.
  Run(R"lua(SectionStoryCfg = {[0] = {SectionID = 3, id = 10, PicName = "gus", Time = 0.5}, {SectionID = 2, id = 11},
    "no row", {SectionID = 3, id = "twelve"}, {SectionID = 3, id = 13, Dir = 2}})lua");
  std::vector<StoryLine> lines = StoryManager::LinesOf(3);
  ASSERT_EQ(lines.size(), 2u);
  EXPECT_EQ(lines[0].id, 10);
  EXPECT_FALSE(lines[0].isRight || lines[0].Sound);
  EXPECT_EQ(lines[1].row, 4);
  EXPECT_TRUE(lines[1].isRight);
}
