// What the HUD decides by itself: the control word, times, goals, and how names of others are written.
#include <gtest/gtest.h>

#include "app/Types.h"
#include "camera/CameraManager.h"
#include "config/RzConfig.h"
#include "engine/Camera.h"
#include "engine/Frame.h"
#include "engine/Input.h"
#include "engine/Preferences.h"
#include "engine/Screen.h"
#include "hud/ControlWord.h"
#include "hud/FinishCountDownCtrl.h"
#include "hud/FinishLists.h"
#include "hud/Goals.h"
#include "hud/HudTools.h"
#include "hud/NameTags.h"
#include "hud/PaintPanels.h"
#include "hud/RaceTools.h"
#include "hud/RankPanelCtrl.h"
#include "hud/SkillPanels.h"
#include "hud/TouchLayouts.h"
#include "hud/UIManager.h"
#include "hud/UseItemPanelCtrl.h"
#include "input/BrixTouchPads.h"
#include "kart/Rondel.h"
#include "race/RzVWorld.h"
#include "setup/RzData.h"

using namespace engine;

// The wheel runs from 0 to 200 with 100 as straight ahead, so an axis value x becomes 100 + 100 *
// x.
TEST(ControlWord, TheWheelTakesTheNearestStep) {
  EXPECT_EQ(hud::SteerOf(-1), 0);
  EXPECT_EQ(hud::SteerOf(1), 200);
  EXPECT_EQ(hud::SteerOf(0.125f), 112);  // of 112.5 the even one
}

// While no turn has begun, the wheel picks the side: 99 is left, 101 is right, and 100 clears a
// side left from before. Once a drift turns, its own side wins even with the wheel fully the other
// way. With no turn state at all the side is cleared. CTL_JUMP has to pass through untouched in
// each case.
TEST(ControlWord, ADriftKeepsTheSideOnWhichItBegan) {
  struct Case {
    std::optional<uint32_t> turn;
    uint8_t steer;
    uint32_t before, side;
  };
  const Case cases[] = {
      {TS_NO_TURN, 99, 0, CTL_DRIFT_LEFT},
      {TS_NO_TURN, 100, CTL_DRIFT_LEFT, 0},
      {TS_NO_TURN, 101, CTL_DRIFT_LEFT, CTL_DRIFT_RIGHT},
      {TS_DRIFT_LEFT, 200, CTL_DRIFT_LEFT, CTL_DRIFT_LEFT},
      {TS_DRIFT_RIGHT, 0, CTL_DRIFT_RIGHT, CTL_DRIFT_RIGHT},
      {std::nullopt, 0, CTL_DRIFT_LEFT, 0},
  };
  for (const Case& c : cases)
    EXPECT_EQ(hud::WithDriftSide(CTL_JUMP | c.before, c.turn, c.steer), CTL_JUMP | c.side) << int{c.steer};
}

TEST(HudTexts, TimesAreCutToWholeMilliseconds) {
  // 83.4567 seconds are 83456.7 milliseconds. Rounding would end in 457, so this shows that the
  // rest is dropped.
  EXPECT_EQ(hud::SecondsText(83.4567f), "01:23:456");
  EXPECT_EQ(hud::SecondsText(std::nanf("")), "--:--:---");
  // Minutes do not roll over into hours: 6000000 ms are 100 minutes. The short form below pads
  // nothing, so 61005 ms is 1 minute, 1 second and 5 ms.
  EXPECT_EQ(hud::TimeText(6000000), "100:00:000");
  EXPECT_EQ(hud::ShortTimeText(61005), "1:1:5");
}

TEST(ItemRoll, ItsStepsTakeTheTimeThatIsGiven) {
  // The growth is worked out first and then handed to each step, counted from 1, so that all
  // twenty together last 3. A single step has nothing to grow over and gets 0.
  float growth = UseItemPanelCtrl::GetStepValue(20, 0.045f, 3), sum = 0;
  for (int step = 1; step <= 20; ++step) sum += UseItemPanelCtrl::GetRandomTime(step, 0.045f, growth);
  EXPECT_NEAR(sum, 3, 0.001f);
  EXPECT_EQ(UseItemPanelCtrl::GetStepValue(1, 0.045f, 3), 0);
}

TEST(Markers, ARayEndsAtTheNearestEdgeOfTheScreen) {
  const Vector2 screen = Screen::Size(), middle = screen * 0.5f;
  // The ends lie on a frame that is 50 inside the screen. The diagonal has length one and meets
  // the lower edge first on a wide screen, so it moves as far sideways as down. On 800 by 600,
  // reach is 300 - 50 = 250 and the ray ends at (650, 50). A ray without direction gives (0, 0).
  const float edge = 50, right = screen.x - edge, top = screen.y - edge, half = std::sqrt(0.5f),
              reach = middle.y - edge;
  struct Case {
    Vector2 dir, at;
  };
  for (const Case& c : {Case{{0, 1}, {middle.x, top}},
                        {{0, -1}, {middle.x, edge}},
                        {{1, 0}, {right, middle.y}},
                        {{-1, 0}, {edge, middle.y}},
                        {{half, -half}, {middle.x + reach, edge}},
                        {{0, 0}, {0, 0}}}) {
    const Vector2 found = UIManager::GetScreenEdgePos(middle, c.dir, edge);
    EXPECT_NEAR(found.x, c.at.x, 0.01f) << c.dir.x << ", " << c.dir.y;
    EXPECT_NEAR(found.y, c.at.y, 0.01f) << c.dir.x << ", " << c.dir.y;
  }
}

// Parts made here hang below root, so destroying root clears the scene. The world and the race
// data outlive a test, which is why the main player, who may have died with root, is cleared and
// the race data is reset. Track list, kart list and fingers are not touched here, so a test that
// changes them has to put them back.
class HudTest : public testing::Test {
 protected:
  static void SetUpTestSuite() { app::RegisterAllTypes(); }
  void TearDown() override {
    DestroyNow(root);
    RzVWorld::Instance().main_player = nullptr;
    RzData::Instance().ingameData.Reset();
  }
  // One finger on the pad over the buttons, and a frame.
  static void Slide(UIManager& hud, Vector2 to) {
    // The panel reads the last touch position, not an event, so it is set before the update that
    // looks at it.
    hud.specialCtrlPad->lastTouchWorldPosition = {to.x, to.y, 0};
    hud.UpdateSpecialCtrlPanel();
  }
  // Call this after the buttons have their places and before the first slide, because touches are
  // compared with the measured bounds.
  static void MeasureButtons(UIManager& hud) { hud.InitBound(); }
  // The button reaches 50 to each side of its place: at x = 200 it covers 150 to 250.
  BrixTouchButton* MakeButton(Vector2 place) {
    auto* button = Make<BrixTouchButton>("button");
    button->GetTransform().AsRect()->SetSizeDelta({100, 100});
    button->GetTransform().SetPosition({place.x, place.y, 0});
    return button;
  }
  template <class T>
  T* Make(const char* name = "part") {
    return SceneObject::Create(name, &root->GetTransform(), true)->AddComponent<T>();
  }
  Ref<SceneObject> root = SceneObject::Create("root", nullptr, true);
};

TEST_F(HudTest, GoalsAreReadFromTheirTexts) {
  auto* kart = Make<Rondel>();
  RzVWorld::Instance().main_player = kart;
  // A text that cannot be read gives no goal at all, so callers have to test the result before
  // they use it.
  for (const char* none : {"", "2_10", "18_1", "-1_5", "1_2_3_4", ":5_1", "1_x"})
    EXPECT_FALSE(InGameConditionManager::GenCondition(none)) << none;

  struct Case {
    const char* text;
    int rank, faults;
    bool met;
    const char* progress;
  };
  // Rank 3 still meets "1_3", while -1, smaller than any place, does not. For "9_3" two faults are
  // fine and the third one fails it. The last goal is already met at 0 of 2.
  for (const Case& c : {Case{"1_3", 3, 0, true, ""},
                        {"1_3", 4, 0, false, ""},
                        {"1_3", -1, 0, false, ""},
                        {"9_3", 1, 2, true, "2/3"},
                        {"9_3", 1, 3, false, "3/3"},
                        {"11_1003_2", 1, 0, true, "0/2"}}) {
    kart->kartRank = c.rank;
    kart->ingame_result.fault_times = c.faults;
    auto goal = InGameConditionManager::GenCondition(c.text);
    ASSERT_TRUE(goal) << c.text;
    // The goal takes its numbers from the main player here, so rank and faults must be set before.
    goal->Update();
    EXPECT_EQ(goal->IsMet(), c.met) << c.text;
    EXPECT_EQ(goal->progressStr, c.progress);
  }
  // What could still go wrong has its star when the race ends, also by its time.
  kart->ingame_result.fault_times = 2;
  auto faults = InGameConditionManager::GenCondition("9_3");
  faults->Update();
  // Two faults of three meet the goal, but a third can still happen while the race runs, so it is
  // met and not yet safe.
  EXPECT_FALSE(faults->IsSafe());
  RzInGameData& race = RzData::Instance().ingameData;
  race.inGameState = RzInGameState::IGS_Finished;
  EXPECT_TRUE(faults->IsSafe());
  // Some count only for who has crossed the line.
  kart->kartRank = 1;
  // First place would meet "1_3" by itself. The part after the colon holds the goal back although
  // the race state is already finished. The flag below works without another Update, so it is read
  // at the moment of the question.
  auto goal = InGameConditionManager::GenCondition("1_3:5_1");
  goal->Update();
  EXPECT_FALSE(goal->IsMet() || goal->IsSafe());
  race.isMainRoleFinished = true;
  EXPECT_TRUE(goal->IsMet());
}

// Names come from other players.
TEST_F(HudTest, NamesArePlainAndShortWhereverTheyStand) {
  // Each round adds 13 bytes: seven of markup and two characters of three bytes each. This tries
  // tags, length and cuts inside a character together.
  std::string name;
  while (name.size() < 10000) name += "<b>汉字</b>";
  RzInGameData& race = RzData::Instance().ingameData;
  race.inGameType = RzInGameType::IGT_Lan;
  race.lanGameData.allPlayers.resize(1);
  // The attack row and the finish row below are not handed the name. They have to find it here,
  // under player 0.
  race.lanGameData.allPlayers[0].playerName = name;
  std::vector<Text*> texts;
  // The pointer is returned by value, so it stays good when the vector grows and moves its
  // elements.
  auto text = [&] { return texts.emplace_back(Make<Text>("text")); };

  auto* tag = Make<InGameHud>();
  tag->nameRight = text(), tag->nameLeft = text();
  tag->SetName(name);
  auto* row = Make<RankPanelItemCtrl>();
  row->PlayerName = text();
  row->SetName(name);
  auto* tip = Make<SkillTipHudCtrl>();
  tip->attackName = text(), tip->hitedName = text();
  tip->SetData(name, name, 1, true);
  auto* hit = Make<SkillAttackPanelItemCtrl>();
  hit->AttckerName = text(), hit->TargetName = text();
  RzConfig::Instance().ToolCfg.tools = {std::make_shared<RzToolUnitCfg>()};
  hit->SetData(0, 0, std::array<int16_t, 1>{0}, {});
  auto* line = Make<FinishRankPanelItemCtrl>();
  line->Name = text();
  line->SetData({}, false);
  auto* ghost = Make<FormatLeaderElement>();
  ghost->playerNameText = text();
  ghost->Format(1, name, 1000, 2, 0);
  // In the scene of the result, over the places.
  auto* hud = Make<UIManager>();
  auto* eye = Make<Camera>("UICamera");
  eye->GetTransform().SetParent(&hud->GetTransform());
  hud->PlayerNameParent = SceneObject::Create("names", &hud->GetTransform(), true);
  hud->ResultNameItem = SceneObject::Create("label", &root->GetTransform(), true);
  // The label template needs this shape, a child "First" with a child "Name" that carries the
  // text. The written copy is expected below PlayerNameParent, where the loop collects it.
  auto* own = SceneObject::Create("First", &hud->ResultNameItem->GetTransform(), true);
  SceneObject::Create("Name", &own->GetTransform(), true)->AddComponent<Text>();
  hud->OnCreateResultName(eye, {{}}, {name}, 0);
  for (Text* label : hud->PlayerNameParent->GetComponentsInChildren<Text>(true)) texts.push_back(label);
  // Nine texts come from the lambda: two each for tag, tip and attack row, one each for rank row,
  // finish row and ghost. The tenth is the label over the place. A missing one would leave a
  // writer of names unchecked.
  ASSERT_EQ(texts.size(), 10u);
  for (Text* written : texts) {
    EXPECT_FALSE(written->richText);
    // The limit is 24 characters of at most four bytes in UTF-8, thus 96 bytes. With rich text off
    // a tag can't style anything, and the check for empty texts keeps a writer from passing by
    // showing nothing.
    EXPECT_LE(written->GetText().size(), 24u * 4);
    EXPECT_FALSE(written->GetText().empty());
  }
}

// A template may name only one of the two sizes.
TEST_F(HudTest, ARowThatWasThePlayersOwnLooksLikeTheOthersAgain) {
  auto* row = Make<RankPanelItemCtrl>();
  row->RankText = Make<Text>("rank"), row->PlayerName = Make<Text>("name");
  row->RankText->fontSize = 29, row->PlayerName->fontSize = 33;
  row->selfSize = 40;
  // The third round is the one that matters: 29 and 33 must come back, so the row has to remember
  // both sizes before it writes 40 over them.
  for (bool isSelf : {false, true, false}) {
    row->SetRank(3, isSelf, RzPlayerData::kNoTeam);
    EXPECT_EQ(row->RankText->fontSize, isSelf ? 40 : 29);
    EXPECT_EQ(row->PlayerName->fontSize, isSelf ? 40 : 33);
  }
}

TEST_F(HudTest, WhoIsOutOfAnEliminationRaceLeavesTheRanking) {
  auto* list = Make<RankPanelCtrl>();
  list->content = SceneObject::Create("content", &root->GetTransform(), true);
  list->RankItem = &Make<RankPanelItemCtrl>()->Owner();
  // This is the world's own list and not a copy. It has to be emptied at the end, since the karts
  // die with root and the pointers would stay behind.
  auto& karts = RzVWorld::Instance().allVisKarts;
  for (int i = 0; i < 4; ++i) {
    Rondel* kart = karts.emplace_back(Make<Rondel>());
    kart->player_idx = i, kart->kartRank = i + 1;
  }
  list->InitData(karts);
  RzInGameData& race = RzData::Instance().ingameData;
  race.singleGameMode = RzSingleGameMode::SubMode_Eliminate;
  race.totalLap = 3;
  // The last lap sends nobody home.
  for (int lap = 0; lap <= 3; ++lap) {
    // Only the leader's lap moves, and that alone decides how many are out.
    karts[0]->cur_lap = lap;
    list->LateUpdate();
    // Laps 0, 1, 2 and 3 leave 4, 3, 2 and 2 rows. With three laps in total only two karts are
    // sent out, and the rows disappear from the bottom.
    for (int row = 0; row < 4; ++row)
      EXPECT_EQ(list->content->GetTransform().Child(row)->Owner().ActiveSelf(), row < 4 - std::min(lap, 2)) << lap;
  }
  karts.clear();
}

TEST_F(HudTest, AFingerSlidesFromButtonToButton) {
  auto* hud = Make<UIManager>();
  hud->specialCtrlPad = Make<BrixTouchTouchPad>();
  hud->BreakBtn = MakeButton({200, 0});
  hud->DriftButton = MakeButton({400, 0});
  auto* items = Make<UseItemPanelCtrl>();
  hud->useItemPanelCtrl = items;
  items->itemBtn = MakeButton({600, 0});
  items->itemUpBtn = MakeButton({600, 100});
  items->itemDownBtn = MakeButton({500, 100});
  hud->driftTrailPanel = &MakeButton({400, 0})->Owner();
  hud->driftTrailEffect = SceneObject::Create("ring", &root->GetTransform(), true);
  MeasureButtons(*hud);
  // All the given bits must be set, not just one of them.
  auto has = [hud](uint32_t bits) { return (hud->ctrl & bits) == bits; };

  hud->OnSpecialCtrl_TouchDown();
  Slide(*hud, {250.9f, 0});  // an edge counts, and fractions don't
  EXPECT_TRUE(has(CTL_BRAKE));
  // 300 lies in the gap between the brake, which ends at 250, and the drift button, which begins
  // at 350. The brake follows the finger and is let go at once.
  Slide(*hud, {300, 0});
  EXPECT_FALSE(has(CTL_BRAKE));
  // A drift lasts until the finger is lifted, and an item is used when the finger leaves it.
  Slide(*hud, {400, 0});
  EXPECT_TRUE(hud->driftTrailEffect->ActiveSelf());
  // The finger is now on the item button. The drift goes on although its button was left, and the
  // item waits.
  Slide(*hud, {600, 0});
  EXPECT_TRUE(has(CTL_JUMP));
  EXPECT_FALSE(has(CTL_FORWARD_USE_ITEM));
  Slide(*hud, {700, 0});
  EXPECT_TRUE(has(CTL_FORWARD_USE_ITEM));
  // The used item would otherwise keep its bit and hide what the next slides do.
  hud->ResetItemCtrl();
  // The finger crosses the lower item button at x = 500 and ends on the upper one at 600. Leaving
  // the first for the second must not use the item backward.
  Slide(*hud, {500, 120});
  Slide(*hud, {600, 120});
  EXPECT_FALSE(has(CTL_BACKWARD_USE_ITEM)) << "it only passes there on its way";
  // Lifting counts as leaving, so the upper button uses its item now. The same lift ends the drift
  // that has lasted since x = 400.
  hud->OnSpecialCtrl_TouchUp();
  Slide(*hud, {});
  EXPECT_TRUE(has(CTL_FORWARD_USE_ITEM));
  EXPECT_FALSE(has(CTL_JUMP));
  // Nothing of a drift stays on the screen.
  hud->OnSpecialCtrl_TouchDown();
  Slide(*hud, {400, 0});
  hud->OnSpecialCtrl_TouchUp();
  // The last position is still over the drift button, but no finger is down, so the ring must not
  // come back.
  Slide(*hud, {400, 0});
  EXPECT_FALSE(hud->driftTrailEffect->ActiveSelf());
  // One that a script has switched off is not pressed.
  hud->BreakBtn->SetIsActivated(false);
  hud->OnSpecialCtrl_TouchDown();
  Slide(*hud, {200, 0});
  EXPECT_FALSE(has(CTL_BRAKE));
}

TEST_F(HudTest, ASkillThatCannotBeUsedYetKeepsItsTip) {
  // Preferences are stored and may hold a value from an earlier run. Without the key the first
  // round reads 0.
  Preferences::DeleteKey("UseRoleSkillTip");
  auto* skill = Make<RoleSkillPanelCtrl>();
  skill->panelClick = SceneObject::Create("wait", &root->GetTransform(), true);
  skill->SetIsActvie(true);
  skill->SetSkillNum(1);
  for (bool isEarly : {true, false}) {
    // An active wait picture means the skill is not ready. Using it then must not mark the tip as
    // seen. Only the second round, with the picture off, writes 1.
    skill->panelClick->SetActive(isEarly);
    skill->OnUseSkill();
    EXPECT_EQ(Preferences::GetInt("UseRoleSkillTip"), !isEarly);
  }
}

TEST_F(HudTest, PaintThatAClickHasBegunStaysUntilTheNextTouch) {
  auto* paint = Make<PaintUIControl>();
  paint->targetBkAlpha = 1;
  paint->state = PaintUIControl::show;
  auto touch = [&](bool down) {
    // A finger that is set counts from the next frame on, so each change is followed by one.
    Input::SetFinger(0, down, {});
    Input::NextFrame();
  };
  // The whole tap is over before the first Update, so the control finds no new touch and the paint
  // stays. The touch after it starts the fade.
  touch(true), touch(false);
  paint->Update();
  EXPECT_EQ(paint->state, PaintUIControl::show);
  touch(true);
  paint->Update();
  EXPECT_EQ(paint->state, PaintUIControl::fade);
  // The finger state is shared by all tests, so it is lifted again here.
  touch(false);
}

TEST_F(HudTest, ABadDreamChangesThePictureOfANitroAndOfNoItem) {
  auto* hud = Make<UIManager>();
  auto* panel = Make<UseItemPanelCtrl>();
  hud->useItemPanelCtrl = panel;
  panel->SkillIconImg = Make<Image>();
  // Both sprites are empty but separate objects. The comparison below is about which one is shown,
  // not how it looks.
  panel->NoNitroPelham = Sprite::Create(nullptr, {});
  Ref<Sprite> item = Sprite::Create(nullptr, {});
  panel->SkillIconImg->SetSprite(item);
  // The item race comes first on purpose: the speed race replaces the picture, and after that the
  // item's own would be gone.
  for (RzInGameMode mode : {RzInGameMode::IGM_Item, RzInGameMode::IGM_Speed}) {
    RzData::Instance().ingameData.inGameMode = mode;
    hud->SetInPelhamNightmare(true);
    EXPECT_EQ(panel->SkillIconImg->sprite, mode == RzInGameMode::IGM_Item ? item : panel->NoNitroPelham);
  }
}

TEST_F(HudTest, ANitroIsStillShownAfterTheControlsWereChosen) {
  auto* hud = Make<UIManager>();
  auto* panel = Make<UseItemPanelCtrl>();
  hud->useItemPanelCtrl = panel;
  panel->SkillIconImg = Make<Image>();
  panel->SpeedNitroIcon = Sprite::Create(nullptr, {});
  panel->NpSpeedNitroIcon = Sprite::Create(nullptr, {});
  RzData::Instance().ingameData.inGameMode = RzInGameMode::IGM_Speed;
  auto* kart = Make<Rondel>();
  RzVWorld::Instance().main_player = kart;
  // The refresh must choose the picture from what the kart carries: one nitro shows the full icon,
  // none shows the other. A refresh that forgot the count would fail one of the rounds.
  for (int nitros : {1, 0}) {
    kart->kartToolNum = nitros;
    hud->RefreshHudType();
    EXPECT_EQ(panel->SkillIconImg->sprite, nitros > 0 ? panel->SpeedNitroIcon : panel->NpSpeedNitroIcon);
  }
}

// Who falls off the road just after an item box has an empty hand, also when the roll would have ended.
TEST_F(HudTest, ItemsThatAreLostWhileTheyRollLeaveNoNumber) {
  auto* hud = Make<UIManager>();
  // With its object switched off the HUD runs no frames of its own. What reaches the panel comes
  // from the kart, through the world's InGameUIManager.
  hud->Owner().SetActive(false);
  auto* panel = Make<UseItemPanelCtrl>();
  hud->useItemPanelCtrl = panel;
  panel->ItemBKCount = SceneObject::Create("number", &root->GetTransform(), true);
  RzData::Instance().ingameData.inGameMode = RzInGameMode::IGM_Item;
  auto* kart = Make<Rondel>();
  kart->StartUpdate();
  RzVWorld::Instance().main_player = kart;
  RzVWorld::Instance().InGameUIManager = hud;
  // First the kart gets three of an item and starts to roll, and one frame later it has nothing
  // while the roll timer is still running.
  for (int count : {3, 0}) {
    kart->kartToolId = count == 0 ? 0 : TET_TOOL17_ICECREAM_X_3 * kItemIdStep + 1;
    kart->kartToolNum = count;
    kart->kartToolRollTimer = 0.1f;
    frame::Run(0.01f);
  }
  // Twenty frames of 0.01 are 0.2, well past the 0.1 of the roll, so a number that is put back
  // when the roll ends would be seen.
  for (int i = 0; i < 20; ++i) frame::Run(0.01f);
  EXPECT_FALSE(panel->ItemBKCount->ActiveSelf());
}

TEST_F(HudTest, OnlyRoadsThatBreakAreWarnedOf) {
  RzInGameData& race = RzData::Instance().ingameData;
  race.inGameState = RzInGameState::IGS_Running;
  auto& courses = RzConfig::Instance().TrackCfg.tracks;
  // A road with a negative time does not break, so its sign has to stay off for the whole run.
  for (float breaksAt : {3.0f, -1.0f}) {
    auto course = std::make_shared<RzTrackUnitCfg>();
    course->trackId = race.trackId;
    course->roadCollapseTime = breaksAt;
    courses.push_back(course);
    auto* warning = Make<DelayEnableSomething>();
    // The sign is on by 1.5, before a plain delay of 2 would be over. That fits a count back from
    // the collapse: 3 - 2 = 1, between the two looks at 0.75 and 1.5.
    warning->timeDelay = 2;
    auto* sign = Make<Image>();
    sign->SetEnabled(false);
    warning->obj = sign;
    frame::Run(0.75f);
    EXPECT_FALSE(sign->Enabled());
    frame::Run(0.75f);
    EXPECT_EQ(sign->Enabled(), breaksAt > 0);
    // The course list outlives the round. Left in place, this entry would answer for the same
    // track id in the next one.
    courses.pop_back();
  }
}

TEST_F(HudTest, ASecondPadBeginsADriftTowardsTheFirst) {
  auto* hud = Make<UIManager>();
  struct Step {
    void (UIManager::*touch)();
    int steer;
    bool drifts;
  };
  using U = UIManager;
  // The first pad sets the wheel, 0 for left and 200 for right, and the second adds the drift
  // without turning it. Lifting either ends the drift and leaves the wheel to the pad that is
  // still held. Only when both are up does it return to 100.
  for (const Step& step : {Step{&U::OnLeftCtrl_TouchDown, 0, false},
                           {&U::OnRightCtrl_TouchDown, 0, true},
                           {&U::OnLeftCtrl_TouchUp, 200, false},
                           {&U::OnLeftCtrl_TouchDown, 200, true},
                           {&U::OnLeftCtrl_TouchUp, 200, false},
                           {&U::OnRightCtrl_TouchUp, 100, false}}) {
    (hud->*step.touch)();
    EXPECT_EQ(hud->steer, step.steer);
    EXPECT_EQ((hud->ctrl & CTL_JUMP) != 0, step.drifts);
  }
}

TEST_F(HudTest, ALessonThatHidesAHeldButtonReleasesIt) {
  auto* hud = Make<UIManager>();
  auto* camera = Make<CameraManager>();
  RzVWorld::Instance().CarCamera = camera;
  auto part = [&] { return SceneObject::Create("part", &root->GetTransform(), true); };
  hud->DriftRoot = part(), hud->BreakRoot = part(), hud->SpecialSkillRoot = part();
  hud->lookbackBtn = SceneObject::Create("button", &part()->GetTransform(), true)->AddComponent<BrixTouchButton>();
  hud->EnterTutourialMode();
  const std::function<void()> lessons[] = {[&] { hud->activeHudUI_FromSetting({}); },
                                           [&] { hud->activeHudUI_TutourialState1(); },
                                           [&] { hud->activeHudUI_TutourialState3(); }};
  // The handlers are called directly, so they work although the round before has hidden the
  // buttons. Each way of hiding must clear every held bit and the look back of the camera, because
  // a hidden button gets no release. The number in a failure is the index of the lesson.
  for (const auto& hide : lessons) {
    hud->onDriftDown();
    hud->onBrakeDown();
    hud->onSpecialSkillDown();
    hud->OnClickLookBack();
    hide();
    EXPECT_EQ(hud->ctrl, 0u) << &hide - lessons;
    EXPECT_FALSE(camera->isLookBack) << &hide - lessons;
  }
}

TEST_F(HudTest, ASecondHalfOfTheScreenBeginsADriftTowardsTheFirst) {
  auto* hud = Make<UIManager>();
  auto* halves = Make<HUD_Type_3>();
  halves->mgr = hud;
  halves->RightTouchDown();
  EXPECT_EQ(hud->steer, 200);
  halves->LeftTouchDown();
  // The wheel goes to 101, just right of straight, not to 200. That is enough for the drift to
  // take the right side, where the first finger is.
  EXPECT_EQ(hud->steer, 101);
  EXPECT_TRUE(hud->ctrl & CTL_JUMP);
  halves->LeftTouchUp();
  EXPECT_EQ(hud->steer, 200);
  halves->RightTouchUp();
  EXPECT_EQ(hud->steer, 100);
  EXPECT_FALSE(hud->ctrl & CTL_JUMP);
  // Another layout takes over while both halves are held.
  halves->RightTouchDown();
  halves->LeftTouchDown();
  // Switching the layout off must act like lifting both fingers, since it will not hear of their
  // release.
  halves->Owner().SetActive(false);
  EXPECT_EQ(hud->steer, 100);
  EXPECT_FALSE(hud->ctrl & CTL_JUMP);
}

TEST_F(HudTest, AGamepadSteersInEveryLayout) {
  auto* hud = Make<UIManager>();
  for (bool pads : {true, false}) {
    // The number picks the layout, and the axis has to work the same way in both.
    pads ? hud->OnCtrlChange<2>(true) : hud->OnCtrlChange<1>(true);
    // -0.5 gives 50 and 1 gives 200. The zero comes last, so the axis is also left at rest for
    // later tests.
    for (float x : {-0.5f, 1.0f, 0.0f}) {
      Input::SetPadAxis("Horizontal", x);
      hud->UpdateEditorControl();
      EXPECT_EQ(hud->steer, 100 + x * 100) << pads;
    }
  }
}

TEST_F(HudTest, FingersOnThePauseMenuSteerNothing) {
  auto* hud = Make<UIManager>();
  auto* halves = Make<HUD_Type_3>();
  halves->mgr = hud;
  for (bool paused : {true, false}) {
    paused ? hud->ForbidControl() : hud->AllowControl();
    for (bool down : {true, false}) {
      Input::SetFinger(0, down, {10, 10});
      Input::NextFrame();
      halves->Update();
      // Only a finger that is down outside the pause moves the wheel from 100, and lifting it
      // brings the wheel back.
      EXPECT_EQ(hud->steer != 100, down && !paused);
    }
  }
  // A thumb that stays where it is steers again after the pause.
  Input::SetFinger(0, true, {10, 10});
  // The finger is set once and not lifted in these rounds. Steering after the pause must therefore
  // come from a held finger, not from a new touch.
  for (bool paused : {false, true, false}) {
    paused ? hud->ForbidControl() : hud->AllowControl();
    Input::NextFrame();
    halves->Update();
    EXPECT_EQ(hud->steer != 100, !paused);
  }
  // The first frame brings the release and the second one puts it in the past, so that no later
  // test starts with it.
  Input::SetFinger(0, false, {10, 10});
  Input::NextFrame();
  Input::NextFrame();
}

// Whoever reads his result does not hear it tick.
TEST_F(HudTest, TheCountdownForThoseWhoStillDriveEndsWithTheRace) {
  auto* hud = Make<UIManager>();
  hud->finishCountDownCtrl = Make<FinishCountDownCtrl>();
  // The text is held here as well, so it can be read directly after each run.
  Ref seconds = hud->finishCountDownCtrl->countDownText = Make<Text>();
  hud->OnHandleFinishCountDown(5, 1);
  frame::Run(1.1f);
  EXPECT_EQ(seconds->GetText(), "3");
  // From here on the race is over. Another run of 1.1 would move a live countdown past 3, so the
  // unchanged text shows that it has stopped.
  RzData::Instance().ingameData.inGameState = RzInGameState::IGS_Finished;
  frame::Run(1.1f);
  EXPECT_EQ(seconds->GetText(), "3");
}
