// The screen of race modes, and the room behind it.
#include "Texts.h"
#include "config/RzConfig.h"
#include "engine/Frame.h"
#include "engine/PointerEvents.h"
#include "menu/UIModelSelectControl.h"
#include "menu/UIRzLoading.h"
#include "setup/RzData.h"

using namespace engine;

// Drives the mode screen, the host's list of players and the loading cells without a scene file.
// The tests of views first build the object paths that the view works on, then initialise it, then
// click or call and read the labels or active flags. The host test raises network events by hand
// instead of opening connections. Race data, configuration and the network are shared by the whole
// program, so what a test changes there outlives its own objects.
class ModelSelectTest : public TestWithTexts {
 protected:
  // The race data do not hang below the root, so they need a reset of their own; otherwise the
  // isOffLine set by one test would reach the next.
  void TearDown() override {
    DestroyNow(root);
    Race().Reset();
  }
  // Makes a whole path below the object, and a component at its end.
  template <class T>
  static T* Put(SceneObject* at, std::string path) {
    // Each round cuts one name off the front: "A/B" becomes "B", then nothing. The last name has
    // no slash, and npos must be passed on as it is, since npos + 1 wraps to 0, erases nothing and
    // would loop forever.
    for (size_t slash; !path.empty(); path.erase(0, slash == path.npos ? slash : slash + 1)) {
      slash = path.find('/');
      std::string name = path.substr(0, slash);
      // Steps that exist are used again, so that Lap/Num and Model/ModelT end up under one and the
      // same ParamPanel.
      Transform* known = at->GetTransform().Find(name);
      at = known ? &known->Owner() : SceneObject::Create(name, &at->GetTransform(), true);
    }
    return &at->GetOrAddComponent<T>();
  }
  Ref<SceneObject> root = SceneObject::Create("root", nullptr, true);
};

TEST_F(ModelSelectTest, LapsAndModesAreCountedThrough) {
  auto* view = root->AddComponent<UIModelSelectView>();
  auto* laps = Put<Text>(root, "CreateSetting/ParamPanel/Lap/Num");
  auto* mode = Put<Text>(root, "CreateSetting/ParamPanel/Model/ModelT");
  view->InitView(true);
  view->CreateViewShow(true, UIModelSelectView::kTestRoom);
  EXPECT_EQ(laps->GetText(), "1");
  // The first click goes from 1 to 0, and the second must stay there instead of going negative.
  for (const char* left : {"0", "0"}) {
    view->OnClickLapLeftBtn();
    EXPECT_EQ(laps->GetText(), left);
  }
  // The label itself holds the count: after 9 is written into it, a click to the right gives 10.
  laps->SetText("9");
  view->OnClickLapRightBtn();
  EXPECT_EQ(laps->GetText(), "10");
  for (const char* next : {"竞 速", "道 具"}) {
    view->OnClickModelBtn();
    EXPECT_EQ(mode->GetText(), next);
  }
}

TEST_F(ModelSelectTest, APanelClosesUnderAClickBesideItsButtonsOnly) {
  auto* view = root->AddComponent<UIModelSelectView>();
  SceneObject& panel = Put<Image>(root, "CreateGamePanel")->Owner();
  SceneObject& button = Put<Image>(root, "CreateGamePanel/CreateInit/CreateGame")->Owner();
  SceneObject& mode = Put<Image>(root, "BackImage/Scroll View/Viewport/Content/Cell")->Owner();
  for (int time = 0; time < 2; ++time) view->InitView(true);  // the second time as the first
  Race().isOffLine = false;
  view->InitLocalView();
  panel.SetActive(false);
  // The order matters, as the panel starts closed: the click on the mode opens it, the one on the
  // button leaves it open, and the one on the panel itself closes it.
  for (SceneObject* clicked : {&mode, &button, &panel}) {
    PointerEvent event;
    EventSystem::Send(EventSystem::FindListener(clicked, UiEventKind::Click), UiEventKind::Click, event);
    EXPECT_EQ(panel.ActiveSelf(), clicked != &panel);
  }
}

TEST_F(ModelSelectTest, AChapterListsItsSectionsOnce) {
  auto chapter = std::make_shared<RzChapterUnitCfg>();
  chapter->allSectionIdList = "3:4:x:5";
  RzConfig::Instance().ChapterCfg.chaps = {chapter};
  auto* view = root->AddComponent<UIModelSelectView>();
  view->sectionContent = &Put<Text>(root, "Sections")->GetTransform();
  view->sectionCell = &Put<Text>(root, "Cell")->Owner();
  view->InitView(true);
  // The x in the list is no number and is skipped, which leaves 3, 4 and 5. Showing the chapter a
  // second time must still leave three children, not six.
  for (int i = 0; i < 2; ++i) view->OnShowSectionView(0);
  EXPECT_EQ(view->sectionContent->ChildCount(), 3);
  ASSERT_TRUE(view->FindSectionListWithId(4));
  EXPECT_FALSE(view->FindSectionListWithId(6));
  // The configuration is a singleton that TearDown does not touch, so the chapter is taken out
  // here.
  RzConfig::Instance().ChapterCfg.chaps.clear();
}

// A player who has left must not be taken for one of those who stay, and nobody names others.
TEST_F(ModelSelectTest, AHostKnowsItsClientsByTheirConnections) {
  static auto* control = new UIModelSelectControl;  // modules live as long as the program
  control->IsServer = true;
  control->all_players = {RzPlayerData()};
  control->InitLanEvents();
  LanNetwork& network = LanNetwork::Instance();
  // The host is already player 0, so connections 7, 8 and 9 become players 1, 2 and 3, each named
  // after its place.
  for (int client : {7, 8, 9}) network.OnClientConnect.Raise(client);
  EXPECT_EQ(control->all_players[3].playerName, "3");
  network.OnClientDisconnect.Raise(7);
  ASSERT_EQ(control->all_players.size(), 3u);

  LanPKG named;
  named.pkgId = LanPKG_ID::LPI_CS_Name;
  named.pdBody_Name = {0, "<b>Suki", 0};
  // The name must go to the player of connection 9, now at place 2 since 7 has left, whatever the
  // body says. The opening angle bracket is dropped, so that the name cannot start a rich text
  // tag.
  network.OnRecvClientData.Raise(9, named.pack());
  EXPECT_EQ(control->all_players[0].playerName, "");
  EXPECT_EQ(control->all_players[1].playerName, "2");
  EXPECT_EQ(control->all_players[2].playerName, "b>Suki");

  // All of them fit into a race, and into a packet.
  for (int client = 20; client < 60; ++client) network.OnClientConnect.Raise(client);
  // Three players were left, so only five of the forty newcomers get in.
  EXPECT_EQ(control->all_players.size(), 8u);
  EXPECT_NO_THROW(control->SendNameCS(std::string(9000, 'x')));
}

TEST_F(ModelSelectTest, LoadingIsShownInWholePercent) {
  auto* cell = root->AddComponent<UIRzLoadingView::RzLoadingCell>();
  auto* number = Put<Text>(root, "Bottom/Num");
  RzPlayerData racer;
  racer.playerIdx = 5;
  cell->InitCell(root, racer);
  // Values above 100 are held at 100, and halves go to the even neighbour: 42.5 gives 42, but 43.5
  // gives 44.
  for (auto [percent, text] : {std::pair(120.0f, "100%"), {42.5f, "42%"}, {43.5f, "44%"}}) {
    cell->SetPercent(percent);
    EXPECT_EQ(number->GetText(), text);
  }
}
