// Content is handed out as a list of files: bundles of each kind come from a server, are built, and go again.
#include <gtest/gtest.h>

#include <filesystem>
#include <map>

#include "app/Types.h"
#include "content/AnimatBundle.h"
#include "content/AssetBundles.h"
#include "content/BundleManager.h"
#include "content/CacheManager.h"
#include "content/DownloadHelper.h"
#include "content/DownloadManager.h"
#include "content/PrefabBundle.h"
#include "content/ResPack.h"
#include "content/SceneBundle.h"
#include "content/ShaderManager.h"
#include "content/UIBundle.h"
#include "core/Immortal.h"
#include "engine/Animator.h"
#include "engine/Files.h"
#include "engine/Frame.h"
#include "engine/Renderer.h"
#include "engine/Time.h"
#include "patch/Server.h"

using namespace engine;
using namespace resource;
namespace fs = std::filesystem;

namespace {

// The content is packed once for the whole suite, while each test gets its own server, request
// counts and freshly loaded list. Nothing here moves by itself: coroutines and tasks go on only
// when a test turns frames through Frames or Until.
class ReleaseTest : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    char path[] = "/tmp/rondel-release-XXXXXX";
    folder = mkdtemp(path);
    // PACK and SOURCE_DIR are string literals that the preprocessor joins with their neighbours.
    // If the packer fails, the assertion leaves this function at once, and the folders and types
    // are not set up.
    ASSERT_EQ(std::system((PACK " " SOURCE_DIR "/tests/patch/release " + folder + "/content > /dev/null").c_str()), 0);
    files::SetFolders(folder + "/content", folder + "/data", folder + "/cache");
    app::RegisterAllTypes();
    ShaderManager::Init();
  }
  static void TearDownTestSuite() { fs::remove_all(folder); }

  void SetUp() override {
    server = std::make_unique<Server>([this](const std::string& request) {
      std::string name = request.substr(1);
      // The search starts at the last digit, just before the dot of .VERSION. For the 19
      // characters of the example that is index 10, the dot found is at 8, and "box.mesh" is left.
      if (name.ends_with(".VERSION")) name.resize(name.rfind('.', name.size() - 9));  // "box.mesh.77.VERSION"
      ++requests[name];
      // A damaged file still arrives as a complete reply with one byte in it, so it is the content
      // that has to be refused and not the transfer. A file that does not exist gives an empty
      // text, which Server answers with 404.
      return name == damaged ? "x" : files::ReadText(folder + "/content/" + name).value_or("");
    });
    BundleManager::Init();
    Immortal::StartCoroutine(FileManager::LoadFilelist(server->url));
    // The list is loaded by a coroutine, so no test may ask for a bundle before a known name can
    // be found in it.
    ASSERT_TRUE(Until([] { return FileManager::HasFileInfo("go_1"); }));
  }
  void TearDown() override {
    // The managers are reached through static calls, so what they hold would be seen by the next
    // test. The frames are run while the server still answers, because the fixture's members are
    // destroyed only after TearDown.
    BundleManager::Init();
    FileManager::SetFilelist(nullptr, false);
    CacheManager::ClearCache();
    Frames(3);
    frame::Shutdown();
  }
  static void Frames(int count) {
    for (int i = 0; i < count; ++i) {
      frame::Run(0.01f);
      // The task clock takes whole numbers: a frame of 0.01 seconds is 100 of its units.
      Task::UpdateAll(static_cast<int64_t>(Time::time * 10000));
    }
  }
  // Gives up after 3000 frames with at least a millisecond of sleep after each, so a condition
  // that stays false costs some seconds and does not hang the run. The condition is evaluated many
  // times and once more at the end, because the last frame may have fulfilled it; it must bear
  // being repeated.
  static bool Until(const std::function<bool()>& condition) {
    for (int i = 0; i < 3000 && !condition(); ++i) {
      Frames(1);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));  // frames are faster than a network
    }
    return condition();
  }
  // Asks in the background and turns frames until the bundle is done. Done does not mean that it
  // worked: a bundle that failed comes back as well, and its Build gives null.
  template <class T>
  static std::shared_ptr<T> Load(const std::string& config) {
    auto bundle = BundleManager::GetBundle<T>(config, false);
    EXPECT_TRUE(Until([&] { return bundle->IsDone(); })) << bundle->GetWhyNotDone();
    return bundle;
  }

  // Shared by all tests of the suite, the data and cache folders inside it too. Files kept on the
  // disk therefore last from one test to the next unless the cache is cleared.
  static inline std::string folder;
  std::unique_ptr<Server> server;
  std::map<std::string, int> requests;
  // Compared after the version has been cut off, so the plain name of the file belongs here.
  std::string damaged;
};

}  // namespace

// The same things are loaded, shown, copied and dropped twice. The request counts are not reset in
// between, so the check for one request also shows in the second round that the server was not
// needed again.
TEST_F(ReleaseTest, EachKindIsFetchedBuiltAndDropped) {
  size_t left = 0;
  // What the first round leaves is made once: the pool, and the font of the card.
  for (int round = 0; round < 2; ++round) {
    auto* crate = dynamic_cast<SceneObject*>(Load<PrefabBundle>("go_1")->Build());
    ASSERT_TRUE(crate);
    auto* box = crate->GetComponentInChildren<MeshRenderer>(true);
    EXPECT_EQ(crate->name, "go_1");
    EXPECT_EQ(box->mesh->name, "box");
    EXPECT_EQ(box->SharedMaterial()->texture->name, "stripes");
    EXPECT_EQ(box->SharedMaterial()->shader->name, std::string("Mobile/Diffuse"));
    for (Animator* animator : crate->GetComponentsInChildren<Animator>(true))
      EXPECT_EQ(animator->controller->states[0].name, "wave") << animator->Name();

    auto* hero = dynamic_cast<SceneObject*>(Load<AnimatBundle>("hero/body/red")->Build());
    ASSERT_TRUE(hero);
    AnimatBundle::SetMaterial(*hero, MaterialQuality::High);
    EXPECT_EQ(hero->GetComponentInChildren<MeshRenderer>(true)->SharedMaterial()->texture->name, "red");

    auto* card = dynamic_cast<SceneObject*>(Load<UIBundle>("ui_card")->Build());
    ASSERT_TRUE(card);
    EXPECT_TRUE(Load<AudioBundle>("ac_7")->Clip());
    EXPECT_TRUE(dynamic_cast<Clip*>(Load<AnimClipBundle>("wave")->Build()));
    EXPECT_TRUE(dynamic_cast<Texture*>(Load<SingleBundle>("stripes.tex")->Build()));
    // Nobody asks for this file by name above; it has to come along with what was loaded. The loop
    // below sees only names that are in the map, so it could not notice that this one was missing.
    EXPECT_EQ(requests["atlas/dots.ab"], 1);
    for (auto& [name, count] : requests) EXPECT_EQ(count, 1) << name << " was fetched more than once";

    // What the caches forget stays for as long as it is shown, also where only copies are.
    for (SceneObject** shown : {&crate, &hero}) Destroy(std::exchange(*shown, Instantiate(**shown)));
    // From here on crate and hero are the copies: Instantiate makes the copy before exchange hands
    // the old object to Destroy. The variable box still points into the old crate, which is why
    // the renderer is looked up again below.
    BundleManager::ClearCache(true);
    Frames(3);
    EXPECT_TRUE(crate->GetComponentInChildren<MeshRenderer>(true)->mesh);
    AnimatBundle::SetMaterial(*hero, MaterialQuality::Low);
    EXPECT_EQ(hero->GetComponentInChildren<MeshRenderer>(true)->SharedMaterial()->texture->name, "red");
    UIBundle::AddToCache("ui_card", "main", card);
    EXPECT_EQ(Load<UIBundle>("ui_card")->Build(), card) << "parked, and used again";

    // The objects have to be gone before unused assets are looked for, since an asset that is
    // still referred to is kept. Hence the frames between the two steps.
    for (SceneObject* object : {crate, hero, card}) Destroy(object);
    BundleManager::ClearCache(true);
    Frames(3);
    UnloadUnusedAssets();
    Frames(5);
    size_t now = AllObjects().size();
    // The first round only records its number. If it leaves 40 objects, the second must leave 40
    // as well; 41 would mean that something is made anew each time and kept.
    EXPECT_TRUE(round == 0 || now == left) << now << " objects, and " << left << " before";
    left = now;
  }
}

TEST_F(ReleaseTest, AFileThatIsNotTheOneOfTheListIsRefusedAndAskedForAgain) {
  damaged = "stripes.tex";
  auto bundle = Load<SingleBundle>("stripes.tex");
  EXPECT_FALSE(bundle->Build());
  EXPECT_TRUE(bundle->ErrorItem()->Error().starts_with("stripes.tex,")) << bundle->ErrorItem()->Error();
  // A name that the list does not know also ends as a finished bundle without an object, and not
  // as an endless wait.
  EXPECT_FALSE(Load<SingleBundle>("nothing")->Build());

  damaged.clear();
  bundle = Load<SingleBundle>("stripes.tex");
  EXPECT_TRUE(bundle->Build());
  EXPECT_EQ(Load<SingleBundle>("stripes.tex"), bundle) << "kept in place of the one that failed";
  // The test's own pointer would keep the bundle alive after the manager has let go of it.
  bundle = nullptr;
  // The next start has it on the disk.
  BundleManager::ClearCache(false);
  Frames(3);
  EXPECT_TRUE(Load<SingleBundle>("stripes.tex")->Build());
  // One request brought the damaged file and one the good file. A third would mean that the load
  // after clearing had gone to the server and not to the disk.
  EXPECT_EQ(requests["stripes.tex"], 2);
}

// Being held by a pointer does not keep a scene; being visible does. The scene b loses its content
// when c is asked for, and c loses its own when the caches are cleared, although the test still
// holds both. The visible scene a outlasts the two.
TEST_F(ReleaseTest, AHiddenSceneMakesRoomForTheNext) {
  auto load = [](const char* name) {
    auto scene = BundleManager::GetSceneBundle(name);
    EXPECT_TRUE(Until([&] { return scene->IsDone(); })) << scene->GetWhyNotDone();
    return scene;
  };
  auto shown = load("a"), hidden = load("b");
  shown->SetVisible(true);
  EXPECT_EQ(BundleManager::GetSceneBundle("b"), hidden) << "the last that was asked for";
  auto next = load("c");
  EXPECT_TRUE(shown->Visible());
  EXPECT_FALSE(hidden->Build());
  EXPECT_TRUE(next->Build());
  BundleManager::ClearCache(true);
  EXPECT_TRUE(shown->Visible());
  EXPECT_FALSE(next->Build());
}

TEST_F(ReleaseTest, ASceneThatFailedIsFetchedAnew) {
  // The scene can fail by its own file or by a bundle that it needs.
  for (const char* file : {"scenes/full.xml", "go_1.ab"}) {
    damaged = file;
    auto failed = BundleManager::GetSceneBundle("full");
    ASSERT_TRUE(Until([&] { return failed->IsDone(); }));
    damaged = "";
    // Asked for with a capital letter here and without one below: both spellings must lead to the
    // same scene.
    auto scene = BundleManager::GetSceneBundle("Full");
    EXPECT_NE(scene, failed) << file;
    ASSERT_TRUE(Until([&] { return scene->IsDone(); }));
    EXPECT_TRUE(scene->Build());
    EXPECT_EQ(BundleManager::GetSceneBundle("full"), scene);
    BundleManager::ClearCache(true);
    // Otherwise the good go_1.ab of the first round could be taken from the disk in the second,
    // and damaging it on the server would change nothing.
    CacheManager::ClearCache();
    Frames(3);
  }
}

TEST_F(ReleaseTest, AThousandFilesAreNotAskedForAtOnce) {
  // A server that lets everybody in and says nothing.
  int listener = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0);
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  socklen_t size = sizeof(address);
  ASSERT_EQ(bind(listener, reinterpret_cast<sockaddr*>(&address), size) + listen(listener, 128), 0);
  // The port was left at 0, which lets the system choose a free one; this call reads back which it
  // was.
  getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
  std::string lines;
  for (int i = 0; i < 100; ++i) lines += "f" + std::to_string(i) + ".bin,1,1\n";
  auto list = std::make_shared<FileList>();
  std::string url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port)) + "/";
  // The routine is stepped to its end right here, without any frames.
  for (Routine step = list->Parse(url, lines, ""); step.Step();) {
  }
  FileManager::SetFilelist(list, false);
  std::vector<std::shared_ptr<DownloadItem>> items;
  for (int i = 0; i < 100; ++i) items.push_back(DownloadManager::GetDownload("f" + std::to_string(i) + ".bin", false));
  std::vector<int> peers;
  // The listener does not block, so accept fails as soon as nobody is waiting and the loop ends.
  // The accepted sockets stay open, because a closed one would end its download and make room for
  // another.
  auto count = [&] {
    for (int peer; (peer = accept(listener, nullptr, nullptr)) >= 0;) peers.push_back(peer);
    return peers.size();
  };
  // Waiting for at least 32 lets a number that is too high end the wait at once and fail the exact
  // check below. The 50 frames between them give a 33rd connection the time to show up.
  EXPECT_TRUE(Until([&] { return count() >= 32; }));
  Frames(50);
  EXPECT_EQ(count(), 32u);
  // The last item, f99.bin, is still in the queue. Speeding it up opens a connection beyond the
  // 32, without waiting for one of them to end.
  items.back()->Speedup();
  EXPECT_TRUE(Until([&] { return count() == 33; })) << "somebody waits for it";
  items.clear();
  for (int peer : peers) close(peer);
  close(listener);
}

TEST_F(ReleaseTest, FilesOfThisMachineCanBeHadAtOnce) {
  Immortal::StartCoroutine(FileManager::LoadFilelist("file:///" + folder + "/content/"));
  // The list from SetUp knows go_1 already, so only the changed base path tells that the new list
  // has taken its place.
  ASSERT_TRUE(Until([] { return FileManager::FindFileInfo("go_1")->basepath.starts_with("file:"); }));
  int asked = requests["stripes.tex"];
  auto bundle = BundleManager::GetBundle<SingleBundle>("stripes.tex", true);
  // No frame has run since the bundle was asked for: with true as the second argument a local file
  // is ready when the call returns.
  EXPECT_TRUE(bundle->IsDone());
  EXPECT_TRUE(bundle->Build());
  EXPECT_TRUE(Load<SingleBundle>("box.mesh")->Build()) << "or in the background";
  EXPECT_EQ(requests["stripes.tex"], asked);
}

TEST_F(ReleaseTest, WithoutAListThereIsNothingToBuild) {
  FileManager::SetFilelist(nullptr, false);
  auto bundle = Load<PrefabBundle>("go_1");
  // Load has already checked that the bundle is done. Without a list there is nothing to count,
  // and it finishes empty and does not wait for a list to come.
  EXPECT_EQ(bundle->GetTotal(), 0);
  EXPECT_FALSE(bundle->Build());
  EXPECT_EQ(requests["go_1.ab"], 0);
}

TEST_F(ReleaseTest, WhoWaitsIsCalledOnceWhenAllIsThere) {
  struct Pack : ResPack {
    using ResPack::ResPack;
    int loaded = 0;
    void OnLoaded() override { ++loaded; }
  };
  auto pack = std::make_shared<Pack>(false);
  pack->AddItems({"go_1", "stripes.tex", "go_1"});
  pack->AddAudio(7);
  // The repeated go_1 is taken once, the order of adding is kept, and the audio number 7 has
  // become a name.
  EXPECT_EQ(pack->GetNames(), (std::vector<std::string>{"go_1", "stripes.tex", "ac_7"}));
  int called = 0;
  DownloadHelper::WaitPack(pack, [&] { ++called; });
  Ref<SceneObject> stage = SceneObject::Create("stage");
  DownloadHelper::DelayAddGameObject(stage, "1");
  EXPECT_EQ(called, 0);
  // The pack and the delayed object are waited for separately, and either may be ready first.
  ASSERT_TRUE(Until([&] { return called > 0 && stage->GetTransform().ChildCount() == 1; }));
  EXPECT_TRUE(stage->GetTransform().Child(0)->Owner().ActiveInHierarchy());
  Frames(3);
  // One call of OnLoaded and one of the callback make 2. A repetition of either during the three
  // extra frames would make 3.
  EXPECT_EQ(pack->loaded + called, 2);
  // Added as stripes.tex, but found without the ending.
  EXPECT_TRUE(pack->GetItem("stripes")->MainObj());
}
