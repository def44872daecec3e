// Made-up results for the pages of the scene "screens".
#include <algorithm>
#include <climits>
#include <limits>

#include "config/RzConfig.h"
#include "core/App.h"
#include "core/Modules.h"
#include "devtools/Screens.h"
#include "devtools/Velkin.h"
#include "engine/Widgets.h"
#include "hud/ChallengePanels.h"
#include "hud/HudTools.h"
#include "hud/ScorePanels.h"
#include "menu/SectionAwardPanelCtrl.h"
#include "menu/UIFactoryControl.h"
#include "menu/UIFactoryView.h"
#include "menu/UILogin.h"
#include "menu/UIModelSelectControl.h"
#include "menu/UIRzLoading.h"
#include "race/RzGame.h"
#include "scripting/SoundManager.h"
#include "setup/RzData.h"
#include "showroom/KartShow.h"
#include "showroom/UI3DControl.h"

using namespace engine;
using enum Sample;

namespace {

// The value for this sample out of one for each.
template <class T>
const T& Of(Sample sample, const T (&values)[5]) {
  // The enumerators of Sample serve as indexes, so the values stand in the order Usual, Other,
  // Empty, Huge, Unknown. A list written in braces lives only until the end of the full
  // expression, so callers must copy the result and not keep the reference.
  return values[static_cast<size_t>(sample)];
}
// Count(sample, 40, 0) gives 40, 0, 0, INT_MAX and INT_MIN for the five samples. Id differs only
// in the last one, where -7 is the id that no table has.
int Count(Sample sample, int usual, int other) { return Of(sample, {usual, other, 0, INT_MAX, INT_MIN}); }
int Id(Sample sample, int usual, int other) { return Of(sample, {usual, other, 0, INT_MAX, -7}); }
float Seconds(Sample sample, float usual, float other) {
  // NaN fails every ordering comparison, so Unknown shows what a panel does when neither "faster"
  // nor "slower" holds.
  return Of(sample, {usual, other, 0.0f, std::numeric_limits<float>::max(), std::numeric_limits<float>::quiet_NaN()});
}
std::string Name(Sample sample, const char* usual) {
  // Huge tests the width with 500 wide letters, and Unknown carries markup whose tags are never
  // closed.
  return Of<std::string>(sample, {usual, "赛车手", "", std::string(500, 'W'), "<size=900><color=red>Nobody"});
}
const char* Driver(int place) {
  // Names repeat after eight places, so place 9 is "Bram" again. The place must not be negative,
  // as the remainder would then be negative too.
  static constexpr const char* kNames[] = {"Mika", "Bram", "Suki", "Otis", "Fern", "Rook", "Pipa", "Gus"};
  return kNames[place % 8];
}
// With a usual count of 3 the samples give 3, 4, 0, 200 and 3 entries.
int HowMany(Sample sample, int usual) { return Of(sample, {usual, usual + 1, 0, 200, 3}); }

// Modules live as long as the program.
template <class T>
T& Module() {
  // Each type gets one object, made on the first call and never deleted. References to it, such as
  // those held by the handlers in Assembly, therefore stay good until the program ends.
  static T& made = *new T;
  return made;
}

void Hide(const ChallengePanel& panel) { panel.Owner().SetActive(false); }

// ---- results ----

void ShowWorldChallenge(const OpenPage& page, Sample sample) {
  auto* panel = page.Find<WorldChallengePanelCtrl>();
  WorldChallengeResultData data;
  data.myName = Name(sample, "Rookie"), data.otherName = Name(sample, "Rook");
  // Usual climbs from rank 12 to 7 and Other stays at 5. The times below do the same kind of
  // thing: Usual improves from 95420 ms to 92345 ms, and Other is slower than before by the same
  // amount.
  data.oldRank = Of(sample, {12, 5, 0, INT_MAX, INT_MIN}), data.curRank = Of(sample, {7, 5, 0, 1, 3});
  data.oldTimeMS = Of<uint64_t>(sample, {95420, 92345, 0, UINT64_MAX, 0});
  data.curTimeMS = Of<uint64_t>(sample, {92345, 95420, 0, 1, UINT64_MAX});
  // The rival is 755 ms behind, so 92345 becomes 93100 in Usual. In Unknown the unsigned sum wraps
  // round to 754, which puts the rival far ahead.
  data.otherTimeMS = sample == Empty ? 0 : data.curTimeMS + 755;
  data.roleId = Id(sample, 0, 2), data.otherRoleId = Id(sample, 5, 6);
  panel->SetData(data);
  panel->SetContinue([panel](SceneObject*) { Hide(*panel); });
}

void ShowDevChallenge(const OpenPage& page, Sample sample) {
  auto* panel = page.Find<DevChallengePanelCtrl>();
  std::vector<int> items, counts, drivers;
  std::vector<std::string> names;
  std::vector<uint64_t> times;
  // One pass fills two sets of parallel lists, items with counts and names with drivers and times,
  // so entries with the same index belong together. Usual gives the items 0, 5 and 10 with the
  // counts 50, 30 and 10.
  for (int i = 0; i < HowMany(sample, 3); ++i) {
    items.push_back(Id(sample, i * 5, i)), counts.push_back(Count(sample, 50 - i * 20, 1));
    names.push_back(Name(sample, Driver(i + 1))), drivers.push_back(Id(sample, i + 1, i + 1));
    times.push_back(Of<uint64_t>(sample, {84000u + 1500u * static_cast<unsigned>(i), 60000, 0, UINT64_MAX, 0}));
  }
  panel->SetData(sample == Other ? -1 : Seconds(sample, 83.4567f, 0), Count(sample, 40, 0), Count(sample, 500, 0),
                 Count(sample, 120, 20), Count(sample, 1000, 1000), items, counts);
  // The player's time is 83456 ms in every sample, so the rivals decide the order. In Usual they
  // start at 84000 and are slower, while in Other they all share 60000 and are faster.
  panel->SetRank(Name(sample, "Rookie"), 83456, Id(sample, 0, 0), names, times, drivers);
  panel->SetContinue([panel](SceneObject*) { Hide(*panel); });
}

void ShowTeams(const OpenPage& page, Sample sample) {
  TeamScorePanelCtrl::Team teams[2];
  // Players go to the two teams in turn, which keeps the teams equal in size. In Usual the first
  // gets 10, 8, 6 and 4 points and the second 9, 7, 5 and 3; in Other the second team has more,
  // with 25 against 20.
  for (int i = 0; i < HowMany(sample, 4) * 2; ++i)
    teams[i % 2].push_back({i, Name(sample, Driver(i)), static_cast<uint8_t>(i % 2), Count(sample, 10 - i, i)});
  page.Find<TeamScorePanelCtrl>()->SetData(sample != Other, teams[0], teams[1]);
}

void ShowTraining(const OpenPage& page, Sample sample) {
  auto* panel = page.Find<TrainingResPanelCtrl>();
  panel->SetScore(Seconds(sample, 59, 61.5f), Seconds(sample, 61.5f, 59));
  std::vector<LocalRunScore> runs;
  // Each run is written to a child of "Runs" with the same index, so the 200 of Huge are cut to
  // five. The remainder shuffles the times: Usual gives 61500, 65071, 64642 and 64213, which
  // leaves the sort something to do. The sum is made in 64 bits, so INT_MAX doesn't overflow.
  for (int i = 0; i < std::min(HowMany(sample, 4), 5); ++i)
    runs.emplace_back(Name(sample, Driver(i)), int64_t{Count(sample, 61500, 59000)} + i * 3571 % 4000, i, i);
  std::sort(runs.begin(), runs.end(), [](const auto& a, const auto& b) { return a.CompareTo(b) < 0; });
  Transform* rows = panel->GetTransform().Find("Runs");
  for (size_t i = 0; i < runs.size(); ++i) {
    // The row itself carries the name and its first child the time. Rows beyond the last run are
    // not touched here.
    hud::WriteName(rows->Child(static_cast<int>(i))->GetComponent<Text>(), runs[i].PlayerName());
    hud::Write(rows->Child(static_cast<int>(i))->Child(0)->GetComponent<Text>(), hud::TimeText(runs[i].Millisecond()));
  }
}

void ShowAward(const OpenPage& page, Sample sample) {
  auto* panel = page.Find<SectionAwardPanelCtrl>();
  panel->SetKartData(true, Seconds(sample, 83.4567f, 59));
  // Other shows the exam alone and stops here, while Unknown sets the exam and then goes on to the
  // ordinary awards as well.
  if (sample == Other) return panel->SetExamData({true, false}, 2);
  if (sample == Unknown) panel->SetExamData({true, true, true}, INT_MAX);
  std::vector<int> items, counts;
  for (int i = 0; i < HowMany(sample, 3); ++i)
    items.push_back(Id(sample, i * 5, i)), counts.push_back(Count(sample, 50 - i * 20, 1));
  std::vector<bool> stars(static_cast<size_t>(HowMany(sample, 3)), true);
  // Usual has exactly three stars, so index 2 exists, and two of the three are won.
  if (sample == Usual) stars[2] = false;
  panel->SetData(Count(sample, 40, 0), Count(sample, 500, 0), Count(sample, 120, 0), Count(sample, 1000, 0), items,
                 counts, stars, Id(sample, 1, 2));
}

// ---- the assembly of karts ----

// Wears the choice on the menu's turntable.
UIFactoryControl& Assembly() {
  static bool isHeard = false;
  auto& control = Module<UIFactoryControl>();
  // The exchange returns false only on the first call, so the handlers are connected once.
  // Connecting on each call would make every change of role, kart or wheels run several times.
  if (std::exchange(isHeard, true)) return control;
  static Connection changes[] = {
      control.EventChangeRole.Connect([&](int id, int skin, int hat) {
        // The show is looked up when the event comes, not when the handler is connected, because
        // there may be none at that moment.
        if (auto* show = control.GetKartShow()) show->HandleChangeRole(id, skin, hat);
      }),
      control.EventChangeKart.Connect([&](int id, int skin) {
        if (auto* show = control.GetKartShow()) show->HandleChangeKart(id, skin, false);
      }),
      control.EventChangeWheel.Connect([&](int id) {
        if (auto* show = control.GetKartShow()) show->HandleChangeWheel(id, false);
      }),
  };
  return control;
}

void ShowFigures(Sample sample, int kart) {
  UIFactoryControl& control = Assembly();
  // Cleared first, so that a kart without a row in the table shows default figures and not those
  // of the kart before it. The extreme values follow the copy, which would otherwise overwrite
  // them.
  control.fc = {};
  if (auto row = RzConfig::Instance().KartCfg.GetRzKartUnitCfg(kart)) row->CopyTo(control.fc);
  if (sample == Huge) control.fc.max_speed = control.fc.mass = std::numeric_limits<float>::max();
  if (sample == Unknown) control.fc.acc = std::numeric_limits<float>::quiet_NaN();
  control.OnSetRadarData();
}

void ShowAssembly(const OpenPage&, Sample sample) {
  UIFactoryControl& control = Assembly();
  RzUIData& menu = RzData::Instance().menuData;
  menu = {};
  control.OnAppInit();
  // Done after OnAppInit and before the view is set up, so the view starts without any equipment
  // that the call may have put there.
  if (sample == Empty) menu.EquipsData.clear();
  for (int i = 0; i < HowMany(sample, 2); ++i) menu.UpdateRoleData(Id(sample, i, i)), menu.UpdateOwnItemData(22 + i, i);
  control.View->InitView();
  control.View->OnInitDetailView();
  control.OnGameSceneInit(false);
  int driver = Id(sample, 0, 4), kart = Id(sample, 3, 6), wheels = Id(sample, 0, 2);
  control.SetSolution(driver, kart, wheels);
  ShowFigures(sample, kart);
}
void EndAssembly() {
  // Also ends the studio page, which works on the same control.
  RzData::Instance().menuData = {};
  MM::Get().MagicShow->ResetDefKartShow(false);
}

// ---- rooms and their races ----

engine::Records<RzPlayerData> Players(Sample sample) {
  engine::Records<RzPlayerData> players;
  players.resize(static_cast<size_t>(HowMany(sample, 5)));
  for (int i = 0; i < static_cast<int>(players.size()); ++i) {
    RzPlayerData& player = players[static_cast<size_t>(i)];
    player.playerIdx = sample == Unknown ? -7 : i;
    player.playerName = Name(sample, Driver(i));
    // Usual counts down through 100, 83, 66, 49 and 32, and Other climbs from 0 to 100 in steps of
    // 20 over its six players.
    player.loadPercent = Of(sample, {100 - i * 17, i * 20, 0, INT_MAX, INT_MIN});
  }
  return players;
}

void ShowModes(const OpenPage& page, Sample sample) {
  auto& control = Module<UIModelSelectControl>();
  UIModelSelectView& view = *page.Find<UIModelSelectView>();
  // The control outlives the page but the view doesn't, so the view must be set again each time
  // the page is filled.
  control.View = &view;
  Race().isOffLine = sample != Other;
  view.InitView(Race().isOffLine);
  control.SetDefaultView();
  // Usual and Other differ only in being offline or online, and both stop at the default view.
  if (sample == Usual || sample == Other) return;
  if (sample == Huge) {
    view.InitWanJoinView(true);
    view.OnRefreshRoomId(INT_MAX);
    return view.RefreshWaitingList(Players(sample));
  }
  if (sample == Unknown) {
    view.OnShowSectionView(INT_MAX);
    view.OnClickDetailTrack(UINT_MAX);
    view.OnSelectGhostPlayer(INT_MAX);
  }
  // Only Empty and Unknown get this far. Empty answers with no cups at all, and Unknown adds
  // UINT_MAX to two ordinary numbers.
  const std::vector<uint32_t> cups = {0, 1, UINT_MAX};
  view.OnViewHandleGhostInfoAck(sample == Unknown ? cups : std::vector<uint32_t>(), {}, 0);
}
void EndModes() {
  // Other has set this to false, and the menu must not inherit it.
  Race().isOffLine = true;
  Race().Reset();
  if (App::soundManager) App::soundManager->ChangeMusic("Play_BGM_Hall");
}

void ShowLoading(const OpenPage&, Sample sample) {
  // The players must be in place before the control is initialised, since the page itself is
  // handed nothing.
  Race().lanGameData.allPlayers = Players(sample);
  Module<UIRzLoadingControl>().OnRzLoadingInit();
}
void EndLoading() { Race().Reset(); }

void ShowLogin(const OpenPage& page, Sample sample) {
  auto* view = page.Find<UILoginView>();
  view->InitView();
  if (sample == Usual) return;
  // The other samples go one step further, and then every input field found on the page gets the
  // same name.
  view->OnClickStartBtn();
  for (const auto& part : page.parts)
    for (auto* field : part->GetComponentsInChildren<InputField>()) field->SetText(Name(sample, "Rookie"));
}
void EndLogin() { RzData::Instance().menuData = {}; }

// ---- the studio ----

// Once it has put on what it begins with.
Routine Dress(Ref<Velkin> studio, int driver, int kart, int wheels) {
  // Waits a frame, because Velkin::Start puts on role 0, kart 2 and wheels 0 and would undo any
  // change made before it.
  co_yield nullptr;
  studio->HandleChangeRole(driver, 0, 0);
  studio->HandleChangeKart(kart, 0);
  studio->HandleChangeWheel(wheels);
}
void ShowStudio(const OpenPage& page, Sample sample) {
  auto* studio = page.Find<Velkin>();
  const int kart = Id(sample, 2, 6);
  Assembly().OnAppInit();
  ShowFigures(sample, kart);
  // Usual asks for just what Velkin::Start puts on, so it needs no change of clothes.
  if (sample != Usual) studio->StartRoutine(Dress(studio, Id(sample, 0, 4), kart, Id(sample, 0, 2)));
}

// Its test was a race to the game.
void EndRaceKart() {
  // Screens doesn't take a running race for a real one while TestBatch is set, so the state and
  // the flag are put back together.
  RzGame::Instance()->SetCurGameState(RzGameStateEnum::GS_Menu);
  Race().singleGameData.TestBatch = false;
}

// The names must equal those given to Screens::Open, which also uses them to load the template. A
// page without a fill function gets no choice of samples, but its end function still runs when it
// closes.
constexpr PageContents kContents[] = {
    {"World challenge", &ShowWorldChallenge},
    {"Rivals", &ShowDevChallenge},
    {"Teams", &ShowTeams},
    {"Training", &ShowTraining},
    {"Awards", &ShowAward},
    {"Assembly", &ShowAssembly, &EndAssembly},
    {"Modes", &ShowModes, &EndModes},
    {"Loading", &ShowLoading, &EndLoading},
    {"Login", &ShowLogin, &EndLogin},
    {"Studio", &ShowStudio, &EndAssembly},
    {"Race kart", nullptr, &EndRaceKart},
};

}  // namespace

const PageContents* ContentsOf(std::string_view page) {
  // The match is exact. The result points into a constant table, so callers may keep it.
  auto found = std::find_if(std::begin(kContents), std::end(kContents), [&](auto& each) { return each.page == page; });
  return found == std::end(kContents) ? nullptr : found;
}
