// Bundles are found, loaded once with what they need, replaced by patched copies and given back.
#include <gtest/gtest.h>

#include <filesystem>
#include <thread>

#include "app/Types.h"
#include "core/Folders.h"
#include "core/TextFormat.h"
#include "engine/Console.h"
#include "engine/Files.h"
#include "engine/Frame.h"
#include "engine/Texture.h"
#include "resource/FileDownload.h"
#include "resource/InGameResManager.h"
#include "resource/ResourceManager.h"

using namespace engine;
using LuaSystem::ResourceManager;
namespace fs = std::filesystem;

namespace {

Bytes BytesOf(std::string_view text) { return Bytes(text.begin(), text.end()); }

// The text names the texture asset that lies in the same bundle as the sprite, and ten numbers
// follow it. Both sprites of the icon bundle are made from these bytes and so share one atlas.
Bytes SpriteBytes() {
  ByteWriter writer;
  writer.WriteText("atlas");
  for (float number : {0.0f, 0.0f, 1.0f, 1.0f, 0.5f, 0.5f, 0.0f, 0.0f, 0.0f, 0.0f}) writer.Write(number);
  return writer.Take();
}

// Each test gets a fresh folder with a few tiny bundles and their manifest. SetUp only writes
// files; the manager is started by the test itself.
class ResourceTest : public testing::Test {
 protected:
  void SetUp() override {
    char path[] = "/tmp/resource-test-XXXXXX";
    folder = mkdtemp(path);
    files::SetFolders(folder + "/content", folder + "/data", folder + "/cache");
    app::RegisterAllTypes();
    fs::create_directories(folder + "/content");
    fs::copy_file(CONTENT_DIR "/builtin.ab", folder + "/content/builtin.ab");
    Put(folder + "/content/", "common.ab", {{"shared", "text", BytesOf("packaged")}});
    Put(folder + "/content/", "ui/icon.ab",
        {{"text", "text", BytesOf("icon")},
         {"atlas", "texture", EncodePng(1, 1, {~0u})},
         {"star", "sprite", SpriteBytes()},
         {"coin", "sprite", SpriteBytes()}});
    Put(folder + "/content/", "ui/page.ab", {{"text", "text", BytesOf("page")}});
    Put(folder + "/content/", "res/prefab/kart_body.ab", {{"B01", "text", BytesOf("body")}});
    // The icon and the page both need common.ab, which lets tests watch when a shared bundle goes.
    // gone.ab is listed but never written, so it stands for a bundle whose file is missing.
    BundleManifest manifest;
    manifest.bundles["common.ab"] = {"01", {}};
    manifest.bundles["ui/icon.ab"] = {"02", {"common.ab"}};
    manifest.bundles["ui/page.ab"] = {"05", {"common.ab"}};
    manifest.bundles["res/prefab/kart_body.ab"] = {"03", {}};
    manifest.bundles["gone.ab"] = {"04", {}};
    // The manifest is itself an asset in a bundle, and it is written last because its text has to
    // name the others.
    Put(folder + "/content/", "StreamingAssets", {{"AssetBundleManifest", "manifest", BytesOf(manifest.ToText())}});
  }
  void TearDown() override {
    // The manager lets go of its bundles before the engine shuts down and the files are removed.
    ResourceManager::Clear(true);
    frame::Shutdown();
    fs::remove_all(folder);
  }
  // Returns nothing because ASSERT_TRUE leaves the function with a plain return.
  static void Put(const std::string& below, const std::string& name, std::vector<BundleWriter::Item> items) {
    BundleWriter writer;
    writer.items = std::move(items);
    ASSERT_TRUE(files::Write(below + name, writer.Write()));
  }
  static void Frames(int count = 20) {
    for (int i = 0; i < count; ++i) frame::Run(0.01f);
  }
  // Kept apart from SetUp so that a test can first lay patched or damaged files into the data
  // folder, which must be there when Initialize runs.
  static void Start() {
    ResourceManager::Initialize({});
    Frames();
    ASSERT_TRUE(ResourceManager::IsInitialized);
  }
  // What a text asset of a bundle says; "-" when the bundle lacks it, empty when nobody answers.
  static std::string Read(const std::string& bundle, const std::string& asset) {
    // The text is shared with the callback, so an answer that comes after this function has
    // returned still writes into living memory.
    auto said = std::make_shared<std::string>();
    ResourceManager::LoadPrefab(bundle, asset, [said](Object* found) {
      auto* text = dynamic_cast<TextAsset*>(found);
      *said = text ? text->text : "-";
    });
    Frames();
    return *said;
  }
  std::string folder;
};

}  // namespace

TEST_F(ResourceTest, NamesAreResolvedAndAnswersComeForWhatExists) {
  Start();
  // A bare name is lowered and looked up among the listed bundles, which adds its folder. A name
  // with a slash is only lowered and given its ending, so "x/Y" gets a path although no such
  // bundle is listed.
  EXPECT_EQ(ResourceManager::GetRealAssetPath("Icon"), "ui/icon.ab");
  EXPECT_EQ(ResourceManager::GetRealAssetPath("x/Y"), "x/y.ab");
  EXPECT_EQ(ResourceManager::GetRealAssetPath("nothing"), std::nullopt);
  EXPECT_EQ(Read("Icon", "text"), "icon");
  EXPECT_TRUE(ResourceManager::GetAssetBundle("common.ab")) << "what it depends on came with it";
  // The callback runs with null when the bundle is there but the asset is not. For an unknown
  // bundle or a missing file it does not run at all, and the text stays empty.
  EXPECT_EQ(Read("Icon", "missing"), "-");
  EXPECT_EQ(Read("nothing", "text"), "");
  EXPECT_EQ(Read("gone", "text"), "");
}

TEST_F(ResourceTest, AnUnloadedBundleLeavesOthersWhatTheyNeed) {
  Start();
  EXPECT_EQ(Read("icon", "text") + Read("page", "text"), "iconpage");
  // The icon still needs common.ab, so unloading the page may not take it away. Only when the icon
  // goes as well does the shared bundle follow.
  ResourceManager::UnloadAssetBundle("page", true);
  EXPECT_FALSE(ResourceManager::GetAssetBundle("ui/page.ab"));
  EXPECT_TRUE(ResourceManager::GetLoadedAssetBundle("ui/icon.ab"));
  ResourceManager::UnloadAssetBundle("icon", true);
  EXPECT_FALSE(ResourceManager::GetAssetBundle("common.ab")) << "nobody needs it any more";
  EXPECT_EQ(Read("icon", "text"), "icon");
  EXPECT_TRUE(ResourceManager::GetAssetBundle("common.ab")) << "it comes back with the next who does";
}

TEST_F(ResourceTest, PatchedCopiesWinAndDamagedOnesAreNoEnd) {
  std::string data = Folders::DataPath();
  // All three files must be written before Start: a good patched bundle, a manifest that is no
  // bundle, and checksums that do not match.
  Put(data, "common.ab", {{"shared", "text", BytesOf("patched")}});
  files::Write(data + "StreamingAssets", std::string("cut of"));
  files::Write(data + "assetbundle_crc.txt", R"({"common.ab": 1, "ui/icon.ab": 2})");
  Start();
  EXPECT_FALSE(files::Exists(data + "StreamingAssets")) << "put aside, the packaged one serves";
  EXPECT_EQ(Read("common", "shared"), "patched") << "a wrong checksum is a warning";
  files::Write(data + "ui/patched.ab", std::string("whole"));
  // The file written above makes "ui" a folder in the data path. Reading it as a bundle has to
  // fail without clearing the folder away as if it were a broken patch.
  EXPECT_FALSE(ResourceManager::ReadString("ui"));
  EXPECT_TRUE(files::Exists(data + "ui/patched.ab")) << "a folder is no damaged copy";
}

TEST_F(ResourceTest, SpritesOfOneAtlasAreAnsweredInOrder) {
  Start();
  std::string heard;
  auto hear = [&](Sprite* sprite) { heard += sprite ? "s" : "-"; };
  // The first listener throws and leaves no mark in the text. The four after it must still be
  // answered.
  ResourceManager::LoadCommonSprite("icon", "star", [](Sprite*) { throw std::runtime_error("the others still hear"); });
  // The empty name is answered within the call and gives the first "-". Then star, none and coin
  // follow in the order they were asked for: "s", "-", "s", which makes "-s-s".
  for (const char* name : {"star", "none", "coin", ""}) ResourceManager::LoadCommonSprite("icon", name, hear);
  EXPECT_EQ(heard, "-") << "an empty name is answered at once";
  Frames();
  EXPECT_EQ(heard, "-s-s");
  EXPECT_TRUE(ResourceManager::LoadSingleSpriteSync("icon", "star"));
  // Here the shared bundle is unloaded directly while the icon stays loaded, so the sprite's own
  // bundle is present and still no sprite may be given.
  ResourceManager::UnloadAssetBundle("common", true);
  EXPECT_FALSE(ResourceManager::LoadSingleSpriteSync("icon", "star")) << "what it needs is missing";
}

TEST_F(ResourceTest, AFaultyListenerKeepsNobodyElseWaiting) {
  Start();
  auto fail = [](float, bool) { throw std::runtime_error("on purpose"); };
  bool loaded = false;
  ResourceManager::LoadAssetBundles({"icon"}, fail);
  // Both calls ask for the same bundle, and the first listener throws at its report. The second
  // must hear the end all the same.
  ResourceManager::LoadAssetBundles({"icon"}, [&](float, bool done) { loaded = done; });
  Frames();
  EXPECT_TRUE(loaded);

  // Files of a batch, one of which does not exist.
  auto batch = std::make_shared<BatchCacheDownload>();
  std::string url = "file://" CONTENT_DIR "/", heard;
  // The repeated address counts once, so the batch has two files and reports 0.5 and then 1. The
  // file that does not exist counts as finished too, otherwise the batch would never complete.
  for (const char* name : {"packed.txt", "nothing", "packed.txt"}) batch->Add(url + name);
  // An empty listener and a throwing one stand before the one that records, so neither may stop
  // the round.
  batch->AddListion({});
  batch->AddListion(fail);
  batch->AddListion([&](float fraction, bool done) { heard += Format("{0} {1},", fraction, done); });
  batch->Start();
  for (int i = 0; i < 3000 && !batch->IsComplete(); ++i) {
    Frames(1);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));  // frames are faster than the thread that reads
  }
  EXPECT_EQ(heard, "0.5 False,1 True,");
  EXPECT_TRUE(files::Exists(batch->GetReadyFileByUrl(url + "packed.txt").value_or("")));
  EXPECT_FALSE(batch->GetReadyFileByUrl(url + "nothing"));
}

TEST_F(ResourceTest, PathsNameBundlesAndPreloadsAreKept) {
  // The last part of a path is the asset and keeps its case. The parts before it are lowered and
  // joined by underscores, so A/B/C under res/mat is asset C in a_b.ab. Without such parts the
  // root itself names the bundle, and a leading slash is dropped.
  struct Case {
    const char *root, *path, *bundle, *asset;
  } cases[] = {{"res/mat", "A/B/C", "res/mat/a_b.ab", "C"},
               {"res/prefab", "B01", "res/prefab.ab", "B01"},
               {"res/prefab", "/B01", "res/prefab.ab", "B01"}};
  for (const Case& c : cases)
    EXPECT_EQ(InGameResManager::GetAssetBundleInfo(c.root, c.path), (ResAssetBundleInfo{c.bundle, c.asset})) << c.path;
  Start();
  // With nothing to load the progress is done at once, without a frame.
  EXPECT_TRUE(InGameResManager::PreLoading({}, {})->IsDone());
  // By the rule above this path leads to asset B01 in res/prefab/kart_body.ab, which SetUp has
  // written.
  auto progress = InGameResManager::PreLoading({"kart/body/B01"}, {});
  EXPECT_FALSE(progress->IsDone());
  Frames();
  EXPECT_TRUE(progress->IsDone());
  // Answers within the call, because the bundle was loaded before.
  EXPECT_TRUE(InGameResManager::LoadAsset("res/prefab", "kart/body/B01", TypeOf<TextAsset>()));
  EXPECT_FALSE(InGameResManager::LoadPrefab("kart/body/B01")) << "it is no template";
}
