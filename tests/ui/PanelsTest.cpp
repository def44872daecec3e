// Downloaded atlases, the pool of what panels have loaded, and a panel from its bundle to its last event.
#include <filesystem>

#include "../CanvasTest.h"
#include "app/Types.h"
#include "content/BundleManager.h"
#include "core/Log.h"
#include "engine/Files.h"
#include "engine/TemplateData.h"
#include "engine/Time.h"
#include "ui/MyPanel.h"
#include "ui/UguiManager.h"

using namespace engine;
using namespace mygui;
namespace fs = std::filesystem;

namespace {

struct SpriteRecord {
  std::string name;
  uint8_t texture;
  std::array<float, 4> edges;  // left, right, bottom, top
};
// Writes an index in the order that AtlasInfo::Read takes it: version, number of textures, number
// of sprites, then the records. The count is passed apart from the list so that a test can lie
// about it.
Bytes IndexOf(const std::vector<SpriteRecord>& sprites, int32_t count, int32_t version = 0x01337A2D) {
  ByteWriter writer;
  writer.Write(version);
  writer.Write(uint8_t{2});
  writer.Write(count);
  for (const SpriteRecord& sprite : sprites) {
    writer.WriteText(sprite.name);
    writer.Write(sprite.texture);
    for (float edge : sprite.edges) writer.Write(edge);
    for (float border : {1, 2, 3, 4}) writer.Write(border);
  }
  return writer.Take();
}

TEST(AtlasInfoTest, TellsWhereSpritesLie) {
  const std::string longName(130, 'x');
  Bytes bytes = IndexOf({{"星", 1, {10, 50, 20, 30}}, {longName, 0, {}}, {"星", 0, {}}}, 3);
  AtlasInfo info;
  ByteReader reader(bytes);
  info.Read(reader);
  EXPECT_EQ(info.NumTex(), 2);
  EXPECT_EQ(info.GetAllNames(), (std::vector<std::string>{"星", longName}));
  ASSERT_TRUE(info.Get("星"));
  // Edges become a corner and a size: left 10, right 50, bottom 20 and top 30 give x 10, y 20,
  // width 50 - 10 = 40 and height 30 - 20 = 10.
  EXPECT_EQ(info.Get("星")->rect, (Rect{10, 20, 40, 10})) << "the first one of two";
  EXPECT_EQ(info.Get("星")->border, (Vector4{1, 2, 3, 4}));
  EXPECT_TRUE(info.Dump().starts_with(
      "Dump AtlasInfo, num_tex:2\n  name:星, tex_idx:1, rect:(x:10.00, y:20.00, width:40.00, height:10.00)\n"));

  Bytes cut(bytes.begin(), bytes.end() - 1), lyingName = IndexOf({{"a", 0, {}}}, 1);
  // Nine bytes come before the first record: four of version, one of texture count, four of sprite
  // count. So this changes the first byte that WriteText put there for the name.
  lyingName[9] = 0x7f;
  // The others are a negative count, a count far beyond the data, and a stream too short even for
  // the version. All are read into the same info, so a failed read must leave the two names from
  // before.
  for (const Bytes& damaged : {cut, lyingName, IndexOf({}, -1), IndexOf({}, 0x7fffffff), Bytes{1, 2}}) {
    ByteReader wrong(damaged);
    EXPECT_THROW(info.Read(wrong), std::exception);
    EXPECT_EQ(info.GetAllNames().size(), 2u) << "it stays as it was";
  }
  // Another version is no error. Read returns without throwing, but unlike a failed read it drops
  // what the info held.
  Bytes other = IndexOf({{"a", 0, {}}}, 1, 20150830);
  ByteReader older(other);
  info.Read(older);
  EXPECT_EQ(info.NumTex() + info.GetAllNames().size(), 0u);
}

// Files that were published in a folder, with a list of them.
class PanelsTest : public CanvasTest {
 protected:
  void SetUp() override {
    app::RegisterAllTypes();
    CanvasTest::SetUp();
    resource::BundleManager::Init();
    // Messages pile up in log_ until Logged takes them, so a test that wants the latest ones alone
    // has to empty it first.
    logged_ = console::OnMessage().Connect([this](const console::Message& message) { log_ += message.text + "\n"; });
  }
  void TearDown() override {
    // The list is shared by the whole process, so it is taken away before the folder it points to
    // is deleted.
    resource::FileManager::SetFilelist(nullptr, false);
    CanvasTest::TearDown();
    fs::remove_all(folder_);
  }
  // Puts the bundle on disk, then builds a new list from all lines gathered so far, so that files
  // published earlier in the test stay known. Size and checksum are those of the very bytes
  // written.
  void Publish(const std::string& path, const BundleWriter& bundle) {
    Bytes bytes = bundle.Write();
    files::Write(folder_ + path, bytes);
    list_ += resource::FileListUtils::FormatLine(path, 1, static_cast<int>(bytes.size()), Crc32(bytes));
    auto list = std::make_shared<resource::FileList>();
    // Parsing is a routine that goes on step by step. It is driven to its end here, so that the
    // manager gets a complete list without a frame having to run.
    for (Routine parse = list->Parse("file:///" + folder_, list_, ""); parse.Step();) {
    }
    resource::FileManager::SetFilelist(list, false);
  }
  // The pack has to be done as soon as the name is added, so callers can ask the pool without
  // running frames. The caller owns the pack, and dropping it gives up its hold on the file.
  static std::unique_ptr<UIResPack> Load(const std::string& name) {
    auto pack = std::make_unique<UIResPack>(true);
    pack->AddSingle(name);
    EXPECT_TRUE(pack->IsDone());
    return pack;
  }
  // What has been logged since the last time.
  std::string Logged() { return std::exchange(log_, ""); }
  // Moves both clocks: engine time by 0.01 seconds a frame, and the one that tasks are given by
  // 100.
  void Frames(int count) {
    for (int i = 0; i < count; ++i) {
      frame::Run(0.01f);
      Task::UpdateAll(clock_ += 100);
    }
  }

  // The process id keeps test runs side by side out of each other's files. The slash at the end is
  // needed, as paths are appended directly.
  const std::string folder_ = (fs::temp_directory_path() / ("panels-" + std::to_string(getpid()))).string() + "/";
  std::string list_, log_;
  Connection logged_;
  // Static, so that the time given to tasks goes on rising from one test to the next instead of
  // jumping back with each new fixture.
  static inline int64_t clock_ = 1'000'000;
};

TEST_F(PanelsTest, ThePoolAnswersForAsLongAsAFileIsHeld) {
  auto face = [](const char* name, float width) { return SpriteRecord{name, 0, {0, width, 0, 32}}; };
  BundleWriter atlas;
  // Two entries are wrong on purpose: "outside" ends at 200 in a texture 128 wide, and "lost"
  // names texture 7, while the bundle holds just tex_0.
  atlas.items = {{"info", "text",
                  IndexOf({face("chatface-001_00", 96),
                           face("chatface-001_03", 32),
                           face("chatface-002_00", 32),
                           {"outside", 0, {100, 200, 0, 32}},
                           {"lost", 7, {0, 8, 0, 8}}},
                          5)},
                 {"tex_0", "texture", EncodePng(128, 32, std::vector<uint32_t>(128 * 32))}};
  Publish("atlas/ChatFace.ab", atlas);
  BundleWriter icon;
  icon.items = {{"main", "texture", EncodePng(2, 2, std::vector<uint32_t>(4))}};
  Publish("icons/Cup.ab", icon);

  UIResPool& pool = UIResPool::instance();
  auto faces = Load("ChatFace"), cup = Load("Cup");
  Sprite* sprite = pool.SpriteFromId(nullptr, "chatface/chatface-001_00");
  ASSERT_TRUE(sprite);
  EXPECT_EQ(sprite->rect, (Rect{0, 0, 96, 32}));
  EXPECT_EQ(pool.SpriteFromId(nullptr, "chatface/chatface-001_00"), sprite);
  EXPECT_TRUE(pool.TextureFromId(nullptr, "cup"));
  EXPECT_EQ(pool.GetCharNum(1), 3);
  // The length follows the highest frame number, not the number of frames: face 1 has frames 00
  // and 03 and gives 4, face 2 has 00 alone and gives 1, face 3 has none and gives 0.
  EXPECT_EQ(Format("{0} {1} {2}", pool.GetAnimLen(1), pool.GetAnimLen(2), pool.GetAnimLen(3)), "4 1 0");
  EXPECT_EQ(pool.GetSprite(1, Time::time - 0.7f)->name, "chatface-001_03");
  EXPECT_EQ(pool.GetSpriteId(501, 3), "common/icon-501");

  // Ids have the form atlas/sprite, with the atlas in lower case although it was loaded as
  // ChatFace. The order of the rows matters, as the second request for the same missing sprite
  // must be silent.
  struct Case {
    const char *id, *told;
  } cases[] = {{"", ""},
               {"chatface/a/b", "格式错误"},
               {"ChatFace/chatface-001_00", "图集不存在"},
               {"chatface/none", "cant find sprite:none"},
               {"chatface/none", ""},  // once is enough
               {"chatface/outside", "lies outside of its texture"},
               {"chatface/lost", "tex_idx:7"}};
  for (const Case& c : cases) {
    Logged();
    EXPECT_FALSE(pool.SpriteFromId(nullptr, c.id)) << c.id;
    std::string told = Logged();
    // Searching for an empty text always succeeds, so the next check alone would let an unexpected
    // message pass. This one demands silence where none is listed.
    EXPECT_EQ(told.empty(), !*c.told) << c.id;
    EXPECT_NE(told.find(c.told), told.npos) << told;
  }
  UIResPool::AddLang({{"hello", "你好"}});
  EXPECT_EQ(pool.LangFromId(nullptr, "hello"), "你好");
  EXPECT_EQ(pool.LangFromId(nullptr, "bye"), "{bye}");
  EXPECT_FALSE(pool.LangFromId(nullptr, "__clear"));

  // This reference does not keep the sprite alive. It turns null once the sprite is destroyed,
  // which may be some frames after the pool has stopped answering.
  Ref<Sprite> kept = sprite;
  faces.reset();
  cup.reset();
  Frames(2);
  EXPECT_FALSE(pool.SpriteFromId(nullptr, "chatface/chatface-001_00"));
  EXPECT_FALSE(pool.TextureFromId(nullptr, "cup"));
  Frames(2);
  EXPECT_FALSE(kept);
}

// Opens protected members to the tests and gives the class a name, which shows up in log messages
// and as the name of content made without a bundle.
struct TestPanel : MyPanel {
  explicit TestPanel(const std::string& content) : MyPanel(content, false, PanelDepth::Normal) {}
  std::string ClassName() const override { return "TestPanel"; }
  SceneObject* Content() const { return _go; }
  using MyPanel::_background_mode;
  using MyPanel::_show_effect;
  using MyPanel::_ShowEffect_Alpha;
  using MyPanel::_ShowEffect_Slide;
};

// A canvas for each panel, for as long as this lives.
struct Roots {
  // Initialised before the constructor body replaces the hook, so it holds the former one for the
  // destructor to put back.
  decltype(UguiManager::CreatePanelInfo) before = UguiManager::CreatePanelInfo;
  Ref<SceneObject> last;
  Roots() {
    UguiManager::CreatePanelInfo = [this](const std::string& name, MyPanel& mp) {
      last = SceneObject::Create(name, nullptr, true);
      auto* canvas = last->AddComponent<Canvas>();
      // Runs when the last holder lets go of the info. Destroy takes effect later, so tests run
      // frames before they expect the root to be gone.
      auto end = [](PanelInfo* info) {
        Destroy(info->go);
        delete info;
      };
      return std::shared_ptr<PanelInfo>(new PanelInfo{last, last->GetRect(), canvas, nullptr, &mp}, end);
    };
  }
  ~Roots() { UguiManager::CreatePanelInfo = before; }
};

TEST_F(PanelsTest, APanelLivesFromItsBundleToItsLastEvent) {
  BundleWriter bundle;
  TemplateData content;
  content.name = "main", content.rect = true;
  bundle.items = {{"main", "template", content.Write()}};
  Publish("ui/ui_shop.ab", bundle);
  std::string told;
  // These events are static and fire for any panel, so told would also record a second one shown
  // meanwhile.
  Connection events[] = {MyPanel::OnStartShowEvent.Connect([&](MyPanel&) { told += "show "; }),
                         MyPanel::OnStartHideEvent.Connect([&](MyPanel&) { told += "hide "; })};

  auto panel = std::make_shared<TestPanel>("ui/Shop");
  // Roots is not in place yet. The panel counts as shown even though it gets no content, and the
  // log says why.
  panel->Show();
  Frames(3);
  EXPECT_TRUE(panel->IsShow());
  EXPECT_FALSE(panel->Content()) << "the game gives it no root";
  EXPECT_NE(Logged().find("no root for the panel TestPanel"), std::string::npos);
  panel->Hide();

  Roots roots;
  auto updateOrder = UguiManager::UpdateOrder;
  // The replacement writes into the local told, which is why the former hook is put back at the
  // end.
  UguiManager::UpdateOrder = [&](PanelInfo& info) { told += std::to_string(info.panel->depth()) + " "; };

  told.clear();
  panel->OnHideEvent().Add([&] { told += "gone "; });
  panel->Show();
  EXPECT_FALSE(panel->Content()) << "never in the frame in which it is asked for";
  Frames(1);
  ASSERT_TRUE(panel->Content());
  EXPECT_EQ(panel->Content()->Parent(), roots.last);
  EXPECT_EQ(panel->Content()->name, "shop");
  EXPECT_TRUE(panel->Content()->ActiveInHierarchy());
  panel->SetMouseEnabled(false);
  EXPECT_FALSE(panel->info()->canvas->takesTouches);
  panel->ChangeDepth(PanelDepth::Alert);

  // Another time, later: the first one ends.
  Ref<SceneObject> firstContent = panel->Content(), firstRoot = roots.last;
  panel->DelayShow(0.05f);
  // No frame has run since DelayShow: it ends the first showing at once (hide, gone) and announces
  // the second (show), whose content comes later. The 5000 is the depth seen by UpdateOrder.
  EXPECT_EQ(told, "show 5000 hide gone show ");
  // Three frames are 0.03 seconds, short of the delay of 0.05. Four more make 0.07, enough for the
  // new content.
  Frames(3);
  EXPECT_FALSE(firstContent || firstRoot);
  EXPECT_FALSE(panel->Content());
  Frames(4);
  EXPECT_TRUE(panel->Content());

  panel->_show_effect = ShowEffect::Alpha;
  EXPECT_TRUE(panel->OnPressBack());
  EXPECT_TRUE(panel->IsShow()) << "one with an effect stays";
  auto other = std::make_shared<TestPanel>("");
  // Takes this panel out of what HideByLeaveScene closes, so of the two just the first goes.
  other->SetHideWhenLeaveScene(false);
  other->Show();
  ASSERT_TRUE(other->Content()) << "without a bundle there is nothing to wait for";
  EXPECT_EQ(other->Content()->name, "TestPanel");
  MyPanel::HideByLeaveScene();
  EXPECT_FALSE(panel->IsShow());
  EXPECT_TRUE(other->IsShow());
  other->Hide();
  UguiManager::UpdateOrder = updateOrder;
}

TEST_F(PanelsTest, APanelWhoseFileWasMissingShowsOnceItIsThere) {
  BundleWriter bundle;
  TemplateData content;
  content.name = "main", content.rect = true;
  bundle.items = {{"main", "template", content.Write()}};
  Roots roots;
  auto panel = std::make_shared<TestPanel>("ui/Late");
  // Shows again without hiding in between: an attempt that found no file must not block the next.
  auto shows = [&] {
    panel->Show();
    Frames(2);
    return panel->Content() != nullptr;
  };
  EXPECT_FALSE(shows()) << "there is no list of files yet";
  // Now there is a list, but it lacks the file of this panel.
  Publish("ui/ui_other.ab", bundle);
  EXPECT_FALSE(shows());
  Publish("ui/ui_late.ab", bundle);
  EXPECT_TRUE(shows());
  panel->Hide();
}

TEST_F(PanelsTest, APictureBehindAPanelHidesAllElse) {
  auto panel = std::make_shared<TestPanel>("");
  panel->SetHideAlpha(0.5f);
  EXPECT_EQ(panel->hideAlpha(), 0) << "there is nothing to hide";
  panel->_background_mode = BackgroundMode::Texture;
  panel->Show();
  EXPECT_EQ(panel->hideFlag(), HideFlag::HideAll);
  EXPECT_EQ(panel->hideAlpha(), 1);
  // The picture stays opaque while the panel fades. Half the panel's alpha gives a grey of 0.75,
  // midway between 0.5 and 1.
  panel->SetSelfAlpha(0.5f);
  EXPECT_EQ(panel->GetBackScreenColor(), (Color{0.75f, 0.75f, 0.75f, 1}));
  panel->Hide();
}

TEST_F(PanelsTest, EffectsMoveAPanelIntoItsPlace) {
  Roots roots;
  auto panel = std::make_shared<TestPanel>("");
  panel->Show();
  RectTransform* rect = panel->Content()->GetRect();
  // Running a task carries out its first step at once, so the panel is already a sixth of the
  // screen height below its place before any frame.
  auto slide = Task::Run(panel->_ShowEffect_Slide(true)), fade = Task::Run(panel->_ShowEffect_Alpha(false));
  EXPECT_EQ(rect->AnchoredPosition(), (Vector2{0, static_cast<float>(-(Screen::height / 6))}));
  Frames(10);
  // The fade is half done after 0.1 seconds and finished after 0.22. The tolerance leaves room for
  // about one frame.
  EXPECT_NEAR(panel->selfAlpha(), 0.5f, 0.06f);
  Frames(12);
  EXPECT_EQ(rect->AnchoredPosition(), Vector2());
  EXPECT_EQ(panel->selfAlpha(), 0);
  EXPECT_TRUE(slide->IsDone() && fade->IsDone());
  panel->Hide();
}

}  // namespace
