// What the game's scripts and the game say to each other, with the sample content's scripts as the host.
#include <gtest/gtest.h>

#include <cmath>
#include <filesystem>

#include "app/Types.h"
#include "config/ConfigHelper.h"
#include "core/App.h"
#include "core/Immortal.h"
#include "core/Modules.h"
#include "engine/Console.h"
#include "engine/Files.h"
#include "engine/Frame.h"
#include "engine/RoutineValues.h"
#include "engine/Widgets.h"
#include "resource/ResourceManager.h"
#include "resource/SceneAsyncLoader.h"
#include "scripting/DTMgr.h"
#include "scripting/LuaBehaviour.h"
#include "scripting/LuaManager.h"
#include "scripting/LuaUtil.h"
#include "scripting/LuaValue.h"
#include "ui/NameMapToLua.h"
#include "ui/PanelManager.h"
#include "ui/UguiManager.h"

using namespace engine;
using namespace LuaSystem;

namespace {

// The folders, types and tween step are set up once for the whole suite, while each test gets a
// script state and a root object of its own. Whatever a test hangs below root goes with it.
class FacadesTest : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    char path[] = "/tmp/scripts-XXXXXX";
    // mkdtemp writes the chosen name over the X's, so it needs an array that can be changed, not a
    // literal.
    folder = mkdtemp(path);
    files::SetFolders(CONTENT_DIR, folder + "/data", folder + "/cache");
    app::RegisterAllTypes();
    // Frames only move tweens while this step is registered. It is taken out again with the suite,
    // so that later suites run without it.
    frame::AddStep(frame::Step::Tweens, &StepTweens);
  }
  static void TearDownTestSuite() {
    frame::ClearSteps();
    std::filesystem::remove_all(folder);
  }

  void SetUp() override {
    // This has to come before the manager is set. It also shows that the test before left none
    // behind.
    EXPECT_TRUE(LuaUtil::CallMethod("Game", "OnInitOK").IsNone()) << "without a host nothing happens";
    App::luaManager = &LuaManager::Instance();
    root = SceneObject::Create("root", nullptr, true);
  }
  void TearDown() override {
    // The objects go first, while there is still a state for whatever their scripts do at the end.
    // Then the pointer is cleared before the manager it points to is destroyed.
    DestroyNow(root);
    App::luaManager = nullptr;
    LuaManager::DoDestroy();
  }
  // The equals sign makes Lua show the name as it stands in its messages, instead of quoting it as
  // source text.
  Value Run(std::string_view source) { return App::luaManager->Lua()->Run(source, "=test"); }
  template <class T>
  T* Add(const char* name) {
    return SceneObject::Create(name, &root->GetTransform(), true)->AddComponent<T>();
  }
  static void Frames(float seconds) {
    // Time is cut into frames of a hundredth of a second, so 0.05 gives five. Rounding keeps a
    // tiny error in the product from costing a frame.
    for (int i = 0; i < std::lround(seconds * 100); ++i) frame::Run(0.01f);
  }

  static inline std::string folder;
  Ref<SceneObject> root;
};

}  // namespace

TEST_F(FacadesTest, ASceneThatWasReplacedIsNotReady) {
  bool ready = false;
  SceneAsyncLoader::LoadScene("gallery", [&] { ready = true; });
  // The scene must already be there when this runs, since the result of Find is used without a
  // check. It is taken away after it arrived and before the callback was told.
  frame::AfterDestruction([] { scenes::Remove(*scenes::Find("gallery")); });
  Frames(0.05f);
  EXPECT_FALSE(ready);
}

TEST_F(FacadesTest, GlobalDataIsReadAsTheTypeThatIsWanted) {
  Run("d = {n = 7.9, m = -7.9, id = '9007199254740995', minus = -1, flag = true, text = '123', uid = ' 1F ', deep = "
      "{}}");
  // Fractions are cut towards zero, so 7.9 gives 7 and -7.9 gives -7, not -8.
  EXPECT_EQ(LuaValue::Get<int>("d.n"), 7);
  EXPECT_EQ(LuaValue::Get<int>("d.m"), -7);
  EXPECT_EQ(LuaValue::Get<int>("d.none"), 0);
  // Text passes for a number only where 64 bits are wanted. The same field read as an int is an
  // error, and so are a flag read as a number and a number read as a flag.
  EXPECT_EQ(LuaValue::Get<int64_t>("d.text"), 123);
  EXPECT_ANY_THROW(LuaValue::Get<int>("d.text"));
  EXPECT_ANY_THROW(LuaValue::Get<int>("d.flag"));
  EXPECT_ANY_THROW(LuaValue::Get<bool>("d.n"));
  // This id is 2^53 + 3, which a Lua number, being a double, can't hold. That is why such ids
  // travel as text.
  EXPECT_EQ(LuaValue::GetLongData("d.id"), 9007199254740995);
  // A negative number wraps round, so -1 becomes the value with all 64 bits set.
  EXPECT_EQ(LuaValue::GetULongData("d.minus"), ~uint64_t{0});
  // A uid is read as hexadecimal with the blanks around it ignored: 1F is 16 + 15 = 31. A 0x in
  // front is refused.
  EXPECT_EQ(LuaValue::TempConvertUid(LuaValue::Get<Value>("d.uid")), 31u);
  EXPECT_ANY_THROW(LuaValue::TempConvertUid("0x1F"));
  EXPECT_EQ(LuaValue::GetPb<int>("d.missing.id"), 0);
  EXPECT_TRUE(LuaValue::SetPb("d.deep.id", 5));
  // Writing adds a field to a table that exists, as with d.deep, but makes no missing table on the
  // way. It answers false then, while reading through the same gap gives 0.
  EXPECT_FALSE(LuaValue::SetPb("d.missing.id", 5));
  EXPECT_EQ(LuaValue::GetPb<int>("d.deep.id"), 5);
}

TEST_F(FacadesTest, SmallHelpersKeepTheirRounding) {
  // Int takes a half to the even neighbour, so 2.5 goes down and 3.5 goes up. Float drops the half
  // hundredth of 1.005 but keeps the tenth of 1.1. Random leaves out its upper bound, and Uid
  // takes what follows the last underscore, even if that is nothing.
  const std::pair<const char*, const char*> cases[] = {
      {"Int(2.5)", "2"},         {"Int(3.5)", "4"},         {"Int('12')", "12"},
      {"Float(1.005)", "1"},     {"Float(' 1.1 ')", "1.1"}, {"Random(0, 1)", "0"},
      {"Uid('12_34_56')", "56"}, {"Uid('abc_')", ""},       {"md5('kart')", "601dbc13db8119d7f1f4b6117a013f53"}};
  // 3e9 is beyond an int, which ends at 2147483647, and 1e39 is beyond a float, which ends near
  // 3.4e38. Neither may come back clipped. A comma is no decimal point, whatever the locale.
  for (const char* call : {"Int(3e9)", "Float(1e39)", "Float('1,5')"})
    EXPECT_ANY_THROW(Run("LuaSystem.LuaUtil." + std::string(call))) << call;
  for (auto& [call, expected] : cases)
    EXPECT_EQ(Run("return tostring(LuaSystem.LuaUtil." + std::string(call) + ")").ToText(), expected) << call;
}

TEST_F(FacadesTest, AnimationsMoveWhatTheyName) {
  auto* image = Add<Image>("image");
  App::luaManager->Lua()->Set("group", Value(&Add<CanvasGroup>("group")->GetTransform()));
  image->Owner().GetRect()->SetSizeDelta({400, 80});
  App::luaManager->Lua()->Set("t", Value(&image->GetTransform()));
  App::luaManager->Lua()->Set("image", Value(image));
  // The call is started, the given seconds pass, and then value reads the property afresh and is
  // compared with expected.
  struct Case {
    const char* call;
    std::function<float()> value;
    float after, expected;
  };
  auto alpha = [=] { return image->color.a; };
  auto scale = [=] { return image->GetTransform().LocalScale().x; };
  auto x = [=] { return image->Owner().GetRect()->AnchoredPosition().x; };
  // The cases share one image and run in this order, each starting from what the one before left.
  // The first is checked during its delay, when the start value must already show. DoScale passes
  // 1 on its way from 0 to 2 and later settles on 1.
  const Case cases[] = {
      {"DoFade(image, 0.5, 1, 0.2, 0.1)", alpha, 0.05f, 0.5f},
      {"DoFade(t, 0.2)", alpha, 0.1f, 0},
      {"DoSingleFade(t, 0.2)", alpha, 0.3f, 1},
      {"DoScale(t, Vector3(0, 0, 0), Vector3(2, 2, 2), Vector3(1, 1, 1), 0.2, 0.1, 0.2)", scale, 0.1f, 1},
      {"DoScale(t, Vector3(0, 0, 0), Vector3(2, 2, 2), Vector3(1, 1, 1), 0.2, 0.1, 0.2)", scale, 0.4f, 1},
      {"DoImageFill(image, 0.25, 0.1)", [=] { return image->fillAmount; }, 0.2f, 0.25f},
      {"DoRTMove(t, 30.4, 99.6, 0.1)", x, 0.2f, 30},
      {"DoTabAnimPos(t, 5, 0.1)", x, 0.4f, 50},  // half of the width that the one before left
      {"InitSequence() LuaSystem.DTMgr.DoFadeSeqSingle(t, 0.1, 0.2, 0)", alpha, 0.5f, 1},
      {"DoFadeFlash(t, 0.3, 0.1, 0.6, 0.1, function() first = true end, function() second = true end)", alpha, 0.5f,
       0.3f},
  };
  for (const Case& c : cases) {
    Run("LuaSystem.DTMgr." + std::string(c.call));
    Frames(c.after);
    // The margin allows for about one frame of a tween that covers 1 in a tenth of a second. It
    // still tells 30 from 30.4, and 50 from 49.8, so it proves that DoRTMove rounds its numbers to
    // whole ones.
    EXPECT_NEAR(c.value(), c.expected, 0.11f) << c.call;
    // One more second lets delays, later parts and callbacks run out, so that no old tween pulls
    // at the image during the next case.
    Frames(1);
  }
  EXPECT_EQ(Run("return first and second"), Value(true));
  Run("LuaSystem.DTMgr.DoFadeValue(group, 0.1, 0.1, 0, 1, function() third = true end)");
  Frames(0.1f);
  EXPECT_EQ(Run("return third"), Value(true)) << "there is nothing to fade";
  EXPECT_ANY_THROW(Run("LuaSystem.DTMgr.DoSinglePScale(nil, Vector3(0, 0, 0), Vector3(1, 1, 1), 1, 0)"));
  // Find gives nil for an unknown child, so the call gets the parent, which has nothing to fade.
  // That yields nil, whereas a nil transform in the line above is an error.
  EXPECT_TRUE(Run("return LuaSystem.DTMgr.DoSingleFadeValue(t:Find('none') or t.parent, 0, 1, 1, 0)").IsNone());
}

TEST_F(FacadesTest, ViewsAreMadeShownHiddenAndClosed) {
  // The manager gets ready in a routine that moves with the frames, so nothing may be loaded
  // before the check below has passed.
  Immortal::StartCoroutine(ResourceManager::Init());
  Frames(0.1f);
  ASSERT_TRUE(ResourceManager::IsInitialized);
  // The panels look for their layers under the object with this tag. Main becomes MainPanel and
  // Title becomes TitleView, as the path at the end of the test shows.
  root->tag = "UIRoot";
  for (const char* layer : {"First", "MainPanel", "TopPanel"}) SceneObject::Create(layer, &root->GetTransform(), true);
  Run(R"lua(
    said = {}
    TitleView = {Awake = function(object) TitleView.luaBehaviour:AddClick(object, function(o) said.click = o.name end, -1) end,
                 OnDisable = function() said.hidden = true end, Destroy = function() error("on purpose") end})lua");
  PanelManager panels;
  std::vector<SceneObject*> views;
  auto add = [&](SceneObject* view) { views.push_back(view); };
  panels.CreatePanel("Title", "Main", add);
  Frames(0.1f);
  panels.CreatePanel("Title", "Main", add);
  // An unknown layer still calls back, with null, so whoever waits for the view gets an answer.
  // The second request for an open view gets the same object again.
  panels.CreatePanel("Title", "Nowhere", add);
  ASSERT_EQ(views.size(), 3u);
  EXPECT_EQ(views[0], views[1]);
  EXPECT_EQ(views[2], nullptr);
  ASSERT_TRUE(views[0]);
  views[0]->GetComponent<Button>()->onClick.Raise();
  EXPECT_EQ(Run("return said.click"), Value("TitleView"));
  Run("said.click = nil TitleView.luaBehaviour:ClearClick()");
  views[0]->GetComponent<Button>()->onClick.Raise();
  EXPECT_TRUE(Run("return said.click").IsNone()) << "a released function is not called any more";
  panels.HidePanel("Title", "Main");
  EXPECT_EQ(Run("return said.hidden"), Value(true));
  Ref<SceneObject> view = views[0];
  // The view is moved one level deeper, so closing it can't rely on finding it directly below its
  // layer.
  view->GetTransform().SetParent(&SceneObject::Create("Group", view->GetTransform().Parent(), true)->GetTransform());
  panels.ClosePanel("Title");
  Frames(0.02f);
  EXPECT_FALSE(view) << "an error in its script does not keep it alive";
  panels.CreatePanel("Title", "Main", add);
  Frames(0.1f);
  // No frame runs between closing and opening, so the old view may still be on its way out. Its
  // end must not clear the table entry that now belongs to the new view.
  panels.ClosePanel("Title");
  panels.CreatePanel("Title", "Main", add);
  Frames(0.1f);
  EXPECT_EQ(Run("return TitleView.transform"), Value(root->GetTransform().Find("MainPanel/TitleView")))
      << "closed and opened in one frame";
}

TEST_F(FacadesTest, RoutinesAndTimersWaitAndEndWithTheirState) {
  Run(R"lua(
    steps = 0
    StartRoutine(function(by) while true do steps = steps + by Yield() end end, 2)
    StartRoutine(function() Yield(LuaSystem and 1) error("on purpose") end))lua");
  Frames(0.05f);
  // One step at once and one in each of five frames make six, and each adds 2.
  EXPECT_EQ(Run("return steps"), Value(12)) << "the first step runs at once, then one in each frame";
  // The function is held by the program beyond the end of its state. Calling it later must do
  // nothing, neither crash nor reach into the new state.
  Function kept = Run("return function() steps = -1 end").To<Function>();
  App::luaManager = nullptr;
  LuaManager::DoDestroy();
  kept();
  Frames(0.02f);
  App::luaManager = &LuaManager::Instance();
  EXPECT_TRUE(Run("return steps").IsNone()) << "a new state knows nothing of the old one";
}

TEST_F(FacadesTest, ScriptsThatEndTheirOwnStateReturnFromItFirst) {
  for (const char* end : {"LuaSystem.LuaManager.Instance:Close()", "LuaSystem.LuaManager.DoDestroy()"}) {
    // The assignment stands after the call that ends the state, so it only runs if the state lives
    // on until the script has returned.
    Run(std::string(end) + " after = true");
    EXPECT_EQ(Run("return after"), Value(true)) << end;
    Frames(0.02f);
    EXPECT_TRUE(LuaUtil::CallMethod("Game", "OnInitOK").IsNone());
    // Close leaves the manager in place but unusable, so a new one has to be made for the next
    // round. DoDestroy clears the pointer as well, and this block is skipped.
    if (App::luaManager) {
      EXPECT_ANY_THROW(App::luaManager->DoFile("logics/Game")) << "closed, and says so";
      LuaManager::DoDestroy();
      App::luaManager = &LuaManager::Instance();
    }
  }
  EXPECT_EQ(App::luaManager, nullptr);
}

TEST_F(FacadesTest, AJsonObjectKeepsItsMembersAndWhatScriptsWrite) {
  // An empty object and an empty list stay different, {} and []. The list of members counts the
  // null one too, so Count is 4, and index 3, counted from 0, is first with the lap written
  // before. Joined, that reads {}[]42.
  EXPECT_EQ(Run(R"(
    local json = JsonHelper.StringToJson '{"last": {}, "none": null, "list": [], "first": {"lap": 1}}'
    json.first.lap = 2
    local all = JsonHelper.ToList(json)
    return JsonHelper.GetString(json, "last") .. JsonHelper.GetString(json, "list") .. all.Count .. all[3].lap)"),
            Value("{}[]42"));
  // AddInt hands back the object it was given, and a member read twice is the same table both
  // times, but two documents never share their empty lists.
  EXPECT_EQ(Run(R"(
    local json, other = JsonHelper.StringToJson '{"list": []}', JsonHelper.StringToJson '{"list": []}'
    return JsonHelper.AddInt(json, "lap", 1) == json and json.list == json.list and json.list ~= other.list)"),
            Value(true));
  EXPECT_EQ(Run("return tostring(JsonHelper.AddInt(JsonHelper.StringToJson '{\"name\": \"Kai\"}', 'lap', 1))"),
            Value(R"({"name":"Kai","lap":1})"));
}

TEST_F(FacadesTest, DeepAndEndlessTablesAreNoJson) {
  EXPECT_ANY_THROW(Run("local t = {} t.t = t JsonHelper.GetString({a = t}, 'a')"));
  // Nesting this deep must end in an error that can be caught, not in an exhausted stack. The
  // table above that contains itself would never end at all.
  EXPECT_ANY_THROW(Run("JsonHelper.StringToJson(('{\"a\":'):rep(20000) .. '1' .. ('}'):rep(20000))"));
  EXPECT_EQ(Run("return JsonHelper.StringToJson('{\"a\":{\"b\":[1,2]}}').a.b[1]"), Value(2));
}

TEST_F(FacadesTest, ScriptsReachWhatAnEngineOffers) {
  auto* image = Add<Image>("image");
  App::luaManager->Lua()->Set("image", Value(image));
  App::luaManager->Lua()->Set("object", Value(&image->Owner()));
  // A tween can be held, chained, completed and killed.
  Run("done = 0 tween = LuaSystem.DTMgr.DoFade(image, 0, 0.5, 10, 0):SetEase(Ease.Linear)"
      ":OnComplete(function() done = done + 1 end)");
  EXPECT_EQ(Run("return tween:IsPlaying()"), Value(true));
  // Completing jumps to the end without a frame: alpha is at its target at once and the callback
  // has run exactly once.
  Run("tween:Complete()");
  EXPECT_FLOAT_EQ(image->color.a, 0.5f);
  EXPECT_EQ(Run("return done"), Value(1));
  Run("tween = LuaSystem.DTMgr.DoFade(image, 0, 1, 10, 0) tween:Kill()");
  EXPECT_EQ(Run("return tween:IsPlaying()"), Value(false));

  EXPECT_EQ(Run("return object:AddComponent('CanvasGroup') == object:GetComponent('CanvasGroup')"), Value(true));
  EXPECT_EQ(Run("return Screen.width > 0 and Input.touchCount == 0 and not Input.GetKey('a')"), Value(true));

  // A click function that is taken away is called no more.
  auto& view = image->Owner().GetOrAddComponent<LuaBehaviour>();
  App::luaManager->Lua()->Set("view", Value(&view));
  Run("clicks = 0 view:AddClick(object, function() clicks = clicks + 1 end, -1)");
  image->GetComponent<Button>()->onClick.Raise();
  Run("view:RemoveClick(object)");
  image->GetComponent<Button>()->onClick.Raise();
  EXPECT_EQ(Run("return clicks"), Value(1));

  // The modules are controls, and controls hide panels.
  MM::Get();
  // The list counts from 0 and is filled by the line above. HidePanels accepts a component and
  // switches off the object that it sits on.
  Run("ModuleBase.ModuleList[0]:HidePanels(image)");
  EXPECT_FALSE(image->Owner().ActiveSelf());
  Run("ModuleBase.ModuleList[0]:ShowPanels(image)");
  EXPECT_TRUE(image->Owner().ActiveSelf());
}

TEST_F(FacadesTest, OneObjectAnswersForAllFolders) {
  mygui::UguiManager ui;
  ui.words.Read("bad、плох\n");
  App::luaManager->Lua()->Set("ui", ValueTraits<mygui::UguiManager*>::To(&ui));
  // A listed word counts inside longer ones and in either case, also in Cyrillic, and each letter
  // gets one star, not each byte. With nothing loaded, a unit is a row with id 0 and not nil.
  // Static functions work with a colon and with a dot.
  const std::pair<const char*, Value> cases[] = {
      {"ui:IsWordValid('Good')", true},    {"ui:IsWordValid('So good')", false},
      {"ui:IsWordValid('BaDly')", false},  {"ui:GetValidString('BaDly ПЛОХО')", "***ly ****О"},
      {"ui:GetUnitCfgByType(0, 0).id", 0}, {"ui:GetDetailUnitCfg(2, 0, 0) == ui:GetPlanUnitCfg(0, 0, 0)", true},
      {"ui:IsGyroSupport()", false},       {"ui:GetVersionString() == ui.GetVersionString()", true},
  };
  for (auto& [call, expected] : cases) EXPECT_EQ(Run("return " + std::string(call)), expected) << call;
  EXPECT_FALSE(Run("return ui:GetFontByName('WenQuanYi Micro Hei')").IsNone());
  // A node may be given by its transform.
  auto* grid = Add<GridLayoutGroup>("grid");
  App::luaManager->Lua()->Set("node", Value(&grid->GetTransform()));
  Run("ui:OnChangePadding(node, 4)");
  EXPECT_EQ(grid->padding.top, 4);
}

TEST_F(FacadesTest, AListThatGetsShorterShowsItsEntriesWhereverItWas) {
  auto* list = Add<LoopScrollRect>("list");
  list->Owner().GetRect()->SetSizeDelta({100, 100});
  list->content = SceneObject::Create("content", &list->GetTransform(), true)->GetRect();
  SceneObject::Create("row", list->content.Get(), true)->GetRect()->SetSizeDelta({100, 50});
  mygui::UguiManager ui;
  std::vector<int> shown;
  auto fill = [&](SceneObject*, int index) { shown.push_back(index); };
  ui.SetLoopListLength(&list->Owner(), 20, fill);
  // The list is scrolled away from its start, to entries that will no longer exist once it has a
  // single one.
  list->SetNormalizedPosition({0, 0});
  shown.clear();
  ui.SetLoopListLength(&list->Owner(), 1, fill);
  Frames(0.01f);  // the old entries end
  // Only calls after the clear count: the one entry is filled once, and no old index is filled
  // again while the old rows end.
  EXPECT_EQ(shown, std::vector{0});
}

TEST_F(FacadesTest, AViewsPartsStandInItsTable) {
  Run("ShopView = {taken = 1}");
  auto* view = SceneObject::Create("ShopView(clone)", &root->GetTransform(), true);
  // The object sleeps while its names are filled in, and waking it is what writes them into the
  // table. The ending (clone) does not belong to the table's name.
  view->SetActive(false);
  auto* names = view->AddComponent<NameMapToLua>();
  // A field that the script set itself is kept, an entry without an object is passed over, and a
  // name with a dot is one plain key, not a path.
  names->NameObj = {{"whole", view}, {"taken", view}, {"missing", nullptr}, {"buy.button", view}};
  names->NameTrans = {{"whole", &view->GetTransform()}};
  view->SetActive(true);
  EXPECT_EQ(Run("return ShopView.whole").To<SceneObject*>(), view) << "the first to claim a name keeps it";
  EXPECT_EQ(Run("return ShopView.taken").To<int>(), 1);
  EXPECT_EQ(Run("return ShopView['buy.button']").To<SceneObject*>(), view);
  DestroyNow(view);
  EXPECT_TRUE(Run("return ShopView.whole").IsNone());
}

TEST_F(FacadesTest, ADateThatWasReadStaysAsItWas) {
  SevenDayCheckInUnit row;
  row.StartDate = DateTime(2026, 1, 2);
  App::luaManager->Lua()->Set("row", ValueTraits<SevenDayCheckInUnit*>::To(&row));
  Run("read = row.StartDate");
  row.StartDate = DateTime(2027, 1, 1);
  // The script holds a copy of the date and no view into the row, so the later change does not
  // reach it.
  EXPECT_EQ(Run("return read").To<DateTime>(), DateTime(2026, 1, 2));
  EXPECT_EQ(Run("return tostring(read)"), Value("2026-01-02 00:00:00"));
}

TEST_F(FacadesTest, ErrorsOfBeatHandlersHaveATrace) {
  std::string errors;
  auto heard = console::OnMessage().Connect([&](const console::Message& message) { errors += message.text; });
  Run("local function slip() error('on purpose') end UpdateBeat:Add(function() slip() return 1 end) "
      "UpdateBeat:Raise()");
  // The error does not leave Raise, or Run would have thrown. It arrives as a console message,
  // with the trace in the same text.
  EXPECT_NE(errors.find("on purpose"), std::string::npos);
  EXPECT_NE(errors.find("in function 'slip'"), std::string::npos) << errors;
}
