// Results that are filled from outside: who is listed, and what is hidden.
#include <gtest/gtest.h>

#include "engine/Frame.h"
#include "hud/AwardPanels.h"
#include "hud/ChallengePanels.h"
#include "hud/MatchRankPanels.h"
#include "hud/ScorePanels.h"

using namespace engine;

// Every object made through Part hangs below root, and TearDown destroys root at once, so no panel
// lives on into the next test. GoogleTest builds the fixture anew for each test, which gives each
// its own root.
class ResultPanelsTest : public testing::Test {
 protected:
  void TearDown() override { DestroyNow(root); }
  SceneObject* Part(const char* name = "part") { return SceneObject::Create(name, &root->GetTransform(), true); }
  Text* Label() { return Part()->AddComponent<Text>(); }
  Ref<SceneObject> root = SceneObject::Create("root", nullptr, true);
};

TEST_F(ResultPanelsTest, BeatenRivalsAreListedTheSlowestFirst) {
  // Names and times are parallel and sorted from fastest to slowest, so the panel has to walk them
  // backwards. A time of 60000 equals Fern's and still counts as beaten, which gives Otis and Fern
  // with one line between them. 40000 beats all three and needs two lines, and 80000 beats nobody,
  // so the fail panel shows.
  const std::vector<std::string> names{"Bram", "Fern", "Otis"};
  const std::vector<uint64_t> times{50000, 60000, 70000};
  struct Case {
    uint64_t time;
    std::vector<std::string> listed;
    int lines;  // between the rows
  };
  for (const Case& c :
       {Case{60000, {"Otis", "Fern"}, 1}, Case{40000, {"Otis", "Fern", "Bram"}, 2}, Case{80000, {}, 0}}) {
    auto* panel = Part()->AddComponent<DevChallengePanelCtrl>();
    panel->failPanel = Part(), panel->winPanel = Part();
    panel->listSepLine = {Part(), Part()};
    panel->robotList = Part()->GetRect();
    // The template row lies beside the list and not in it, so its own text is not among those
    // collected below.
    panel->robotItem = Part();
    SceneObject::Create("Text", &panel->robotItem->GetTransform(), true)->AddComponent<Text>();
    auto* mask = SceneObject::Create("Mask", &panel->robotItem->GetTransform(), true);
    SceneObject::Create("Image", &mask->GetTransform(), true);
    panel->SetRank("Pipa", c.time, 1, names, times, {1, 2, 3});
    std::vector<std::string> listed;
    for (Text* text : panel->robotList->Owner().GetComponentsInChildren<Text>(true)) listed.push_back(text->GetText());
    EXPECT_EQ(listed, c.listed);
    EXPECT_EQ(panel->failPanel->ActiveSelf(), c.listed.empty());
    EXPECT_EQ(panel->winPanel->ActiveSelf(), !c.listed.empty());
    // Each flag adds 0 or 1, which makes the sum the number of visible lines. For an empty list it
    // is not compared, since the whole win panel is hidden then.
    int lines = panel->listSepLine[0]->ActiveSelf() + panel->listSepLine[1]->ActiveSelf();
    EXPECT_TRUE(c.listed.empty() || lines == c.lines) << c.time;
  }
}

TEST_F(ResultPanelsTest, APlaceOnTheWorldsListIsBetterTheFirstOrTheSame) {
  auto* panel = Part()->AddComponent<WorldChallengePanelCtrl>();
  panel->panelNewRecord = Part(), panel->panelSame = Part(), panel->nrUpRankObj = Part(), panel->newRecordObj = Part();
  panel->nrUpRank = Label(), panel->nrMyTime = Label(), panel->nrUpTime = Label();
  UIManager::WorldChallengeResultData data;
  // The time is 100 ms better but the place is still 5, and it is the place that decides: the
  // panel for an unchanged result is expected.
  data.oldRank = 5, data.curRank = 5, data.oldTimeMS = 3723104, data.curTimeMS = 3723004;
  panel->SetData(data);
  EXPECT_TRUE(panel->panelSame->ActiveSelf() && !panel->panelNewRecord->ActiveSelf());
  data.curRank = 2;
  panel->SetData(data);
  EXPECT_TRUE(panel->panelNewRecord->ActiveSelf() && panel->nrUpRankObj->ActiveSelf());
  // From place 5 to place 2 are 3 places up. The time of 3723004 ms is 62 minutes, 3 seconds and 4
  // ms, and the minutes run on past 59 because the format has no hours.
  EXPECT_EQ(panel->nrUpRank->GetText(), "3");
  EXPECT_EQ(panel->nrMyTime->GetText(), "62:03:004");
  EXPECT_EQ(panel->nrUpTime->GetText(), "00:00:100");
  // An old rank of 0 stands for no earlier place. The result is new, but there is nothing to
  // compare it with, so the climb in rank and the record mark stay hidden.
  data.oldRank = 0, data.oldTimeMS = 0;
  panel->SetData(data);
  EXPECT_TRUE(panel->panelNewRecord->ActiveSelf());
  EXPECT_FALSE(panel->nrUpRankObj->ActiveSelf() || panel->newRecordObj->ActiveSelf());
}

TEST_F(ResultPanelsTest, NewScoresOfTeamsReplaceTheOldOnes) {
  auto* panel = Part()->AddComponent<TeamScorePanelCtrl>();
  auto* row = Part();
  auto* line = row->AddComponent<TeamScoreItemCtrl>();
  line->txtScore = SceneObject::Create("score", &row->GetTransform(), true)->AddComponent<Text>();
  panel->TotalScore = {Label(), Label()};
  panel->ListItem = {row, row};
  panel->ListParent = {&Part()->GetTransform(), &Part()->GetTransform()};
  // The panel is filled twice with the same drivers. The frame after each call lets rows go whose
  // end is put off until the frame is over; otherwise the old ones would still be counted.
  for (int times : {1, 2}) {
    panel->SetData(true, {{0, "Suki", 0, 30 * times}, {1, "Gus", 0, 12}}, {{2, "Rook", 1, 5}});
    frame::Run(0.01f);
  }
  // The second call gives 60 + 12 = 72. Had the totals added up over both calls, this would be
  // 114. With true as first argument, the first list lands at index 1 and the second at index 0.
  EXPECT_EQ(panel->TotalScore[1]->GetText(), "72");
  EXPECT_EQ(panel->TotalScore[0]->GetText(), "5");
  EXPECT_EQ(panel->ListParent[1]->ChildCount(), 2);
  EXPECT_EQ(panel->ListParent[0]->ChildCount(), 1);
}

TEST_F(ResultPanelsTest, ASecondMatchIsShownLikeTheFirst) {
  auto* panel = Part()->AddComponent<NewTeamMatchRankPanelCtrl>();
  panel->listParent = &Part()->GetTransform();
  auto* row = Part();
  row->AddComponent<NewMatchRankItemCtrl>()->mvpRed = SceneObject::Create("red", &row->GetTransform(), true);
  // The mark is off in the template, so a row shows it only if the panel has switched it on.
  row->GetComponent<NewMatchRankItemCtrl>()->mvpRed->SetActive(false);
  panel->newMatchRankItem = row;
  panel->isItem = panel->isTeamStatus = true;
  panel->progressTime = 1;
  // The second score is lower on purpose. A panel that still remembered the 50 of the first match
  // would give nobody the mark for a 5.
  for (int score : {50, 5}) {
    bool hasLeft = false;
    // The callback is set anew in each round because it refers to that round's own flag.
    panel->SetReturnFunc([&](SceneObject*) { hasLeft = true; });
    UIManager::NewMatchRankPlayerData red, blue;
    red.teamId = 0, red.indexMvpScore = score, blue.teamId = 1;
    engine::Records<UIManager::NewMatchRankPlayerData> players;
    players.push_back(red), players.push_back(blue);
    panel->PlayItemOneByOne({}, players, 0);
    // Ten frames of 0.1 s make one second, enough for both rows to appear but too early for the
    // panel to leave. The ten frames further down bring the return call.
    for (int i = 0; i < 10; ++i) frame::Run(0.1f);
    EXPECT_FALSE(hasLeft) << "its lines have only just been shown";
    ASSERT_EQ(panel->listParent->ChildCount(), 2);
    EXPECT_TRUE(panel->listParent->Child(0)->Owner().GetComponent<NewMatchRankItemCtrl>()->mvpRed->ActiveSelf());
    for (int i = 0; i < 10; ++i) frame::Run(0.1f);
    EXPECT_TRUE(hasLeft);
  }
}

TEST_F(ResultPanelsTest, AwardsOfAnEarlierRaceAreGone) {
  auto* panel = Part()->AddComponent<CommonAwardPanelCtrl>();
  auto* list = Part();
  panel->awardList = list->GetRect();
  // The template cell is a child of the list itself, so clearing the list must spare it, and it
  // counts as one of the two children below.
  panel->awardItem = SceneObject::Create("award", &list->GetTransform(), true);
  panel->textReward = Part(), panel->textFinish = Part();
  panel->SetData(80, 5, 3, 0, 100, {1, 2}, {1, 1});
  // Another overload fills the same panel, now with one award instead of two. If the first two
  // stayed, the list would hold four children instead of the template and one award.
  panel->SetData(90, 0, 100, {3}, {1});
  frame::Run(0.01f);
  EXPECT_EQ(list->GetTransform().ChildCount(), 2);  // with the cell itself
  EXPECT_TRUE(panel->textReward->ActiveSelf() && !panel->textFinish->ActiveSelf());
}

TEST_F(ResultPanelsTest, OnlyAFasterTrainingRunIsARecord) {
  auto* panel = Part()->AddComponent<TrainingResPanelCtrl>();
  panel->newRecObj = Part(), panel->oldScoreRoot = Part(), panel->myScore = Label();
  struct Case {
    float time, record;
    bool isRecord;
  };
  // A record of 0 means that there is none yet: no old score is shown and the run is not called a
  // record. An equal time is no record either.
  for (const Case& c : {Case{61.5f, 0, false}, Case{59, 61.5f, true}, Case{61.5f, 61.5f, false}}) {
    panel->SetScore(c.time, c.record);
    EXPECT_EQ(panel->newRecObj->ActiveSelf(), c.isRecord) << c.time;
    EXPECT_EQ(panel->oldScoreRoot->ActiveSelf(), c.record != 0);
  }
  // The last case leaves 61.5 s in the label, which is 1 minute, 1 second and 500 ms.
  EXPECT_EQ(panel->myScore->GetText(), "01:01:500");
  // A negative result sorts the shorter time, 85000, ahead of 90000.
  EXPECT_LT(LocalRunScore("Suki", 85000, 1, 0).CompareTo(LocalRunScore("Gus", 90000, 1, 1)), 0);
}
