/*
 * Hands the engine bytes that are cut short, hugely packed or at odds with themselves, and checks
 * that it refuses them or goes on with what it had. Bundles, templates and pictures are built in
 * memory, then shortened or blown up; preferences and cached copies are written into a folder that
 * each test starts without. Console messages are gathered, so that a test can count them. Two
 * system calls are replaced for the whole program to note the order of disk steps.
 */
#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/syscall.h>
#include <unistd.h>
#include <zip.h>

#include <filesystem>

#include "engine/BundleFetch.h"
#include "engine/Clip.h"
#include "engine/Console.h"
#include "engine/Files.h"
#include "engine/Frame.h"
#include "engine/Preferences.h"
#include "engine/Rooms.h"
#include "engine/SceneObject.h"
#include "engine/TemplateData.h"
#include "engine/Texture.h"

using namespace engine;

// What reaches the disk, in its order: these stand in for the system's own.
static std::string diskSteps;
// Defined in the program itself, it is found before the library's function. It goes straight to
// the kernel, since calling fsync from here would call itself.
extern "C" int fsync(int file) {
  diskSteps += "sync ";
  return static_cast<int>(syscall(SYS_fsync, file));
}
extern "C" int rename(const char* from, const char* to) noexcept {
  diskSteps += "rename ";
  // renameat does the same work under another name, so this function does not call itself.
  return renameat(AT_FDCWD, from, AT_FDCWD, to);
}

namespace {

struct Spawner : Component {
  Ref<SceneObject> kart;
};

// What was damaged on its way here gives one line, and the program goes on with what it had.
class DamageTest : public testing::Test {
 protected:
  void SetUp() override {
    RegisterEngineTypes();
    Describe<Spawner>("Spawner", "Component").Field("kart", &Spawner::kart);
    folder = testing::TempDir() + "damage_test";
    // A run that broke off may have left files, which would pass for preferences or cached
    // bundles.
    std::filesystem::remove_all(folder);
    files::SetFolders("", folder + "/data", folder + "/cache");
    listening =
        console::OnMessage().Connect([this](const console::Message& message) { lines.push_back(message.text); });
  }
  void TearDown() override {
    for (Bundle* bundle : Bundle::All()) bundle->Unload(true);
    frame::Shutdown();
    std::filesystem::remove_all(folder);
  }
  // A template that spawns copies of itself.
  static Bytes Pack() {
    TemplateData kart;
    kart.name = "kart";
    kart.components.push_back({"Spawner", true, {{"kart", ValueTraits<AssetReference>::To({"karts.ab", "kart"})}}, ""});
    BundleWriter writer;
    // The template is stored under the very name its component refers to, kart in karts.ab, so
    // loading it asks for itself.
    writer.items = {{"kart", "template", kart.Write()}, {"note", "text", {'h', 'i'}}};
    return writer.Write();
  }
  std::string folder;
  std::vector<std::string> lines;
  Connection listening;
};

TEST_F(DamageTest, ACutBundleIsRefusedWithItsName) {
  Bytes whole = Pack();
  for (size_t length = 0; length < whole.size(); length += 7) {
    std::string error;
    EXPECT_EQ(Bundle::Open(Bytes(whole.begin(), whole.begin() + static_cast<long>(length)), "karts.ab", error),
              nullptr);
    EXPECT_NE(error.find("karts.ab"), error.npos) << length;
  }
  EXPECT_TRUE(Bundle::All().empty());
}

TEST_F(DamageTest, AFileIsOnTheDiskBeforeItTakesItsName) {
  std::string path = folder + "/data/version.txt";
  // The steps are shared by the whole program, and earlier writes would stand before these.
  diskSteps.clear();
  EXPECT_TRUE(files::Write(path + ".part", std::string_view("1")));
  EXPECT_TRUE(files::Replace(path + ".part", path));
  // The contents must be synced before the renames, or after a power cut the name could stand for
  // an empty file.
  EXPECT_EQ(diskSteps, "sync rename rename sync ") << "the file, its two names, the folder";
  EXPECT_EQ(files::ReadText(path), "1");
}

TEST_F(DamageTest, AFewBytesDoNotFillTheMemory) {
  // Three hundred assets that are all the same packed megabyte of nothing.
  std::string index = R"({"dependencies": [], "assets": [)", path = folder + "/bomb.ab";
  for (int i = 0; i < 300; ++i) index += (i ? "," : "") + std::string(R"({"name": "a", "kind": "text", "file": "0"})");
  index += "]}";
  std::string nothing(1 << 20, ' ');
  files::Write(path, std::string_view());
  zip_t* archive = zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
  // libzip keeps no copy of these texts and reads them at zip_close, so both must live until then.
  for (auto& [name, text] : {std::pair{"0", &nothing}, {"index.json", &index}})
    zip_file_add(archive, name, zip_source_buffer(archive, text->data(), text->size(), 0), 0);
  ASSERT_EQ(zip_close(archive), 0);
  std::string error;
  // Unpacked once for each asset, the megabyte would take 300 MB, however small the archive is.
  EXPECT_EQ(Bundle::Open(*files::Read(path), "bomb.ab", error), nullptr);
  EXPECT_NE(error.find("too large"), error.npos) << error;
}

// One pixel, and behind it so many megabytes of nothing.
static Bytes PictureOf(int megabytes) {
  Bytes packed = {0x78, 0x9c};
  int count = 0;
  // Deflate fills each byte from its lowest bit, so 11000110 becomes 1 + 2 + 32 + 64 = 99.
  auto put = [&](std::string_view bits) {
    for (char bit : bits) {
      if (count % 8 == 0) packed.push_back(0);
      packed.back() = static_cast<uint8_t>(packed.back() | (bit == '1') << count++ % 8);
    }
  };
  put("11000110000");                                               // the only block: a byte 0,
  // Thirteen bits stand for 258 bytes, so 4000 rounds turn 6,500 packed bytes into 1,032,000. For
  // 300 megabytes, about 2 MB unpack to 310 MB.
  for (int i = 0; i < megabytes * 4000; ++i) put("1100010100000");  // so many times 258 more of it,
  put("0000000");                                                   // and its end
  packed.resize(packed.size() + 4);                                 // a checksum that nobody reads
  ByteWriter file(ByteOrder::Big);
  file.WriteBytes(AsBytes("\x89PNG\r\n\x1a\n"));
  file.Write(uint32_t{13});
  // The length is given because the text holds zeros and would end at the first: 4 for the name,
  // 13 for the data, 4 for the checksum.
  file.WriteBytes(AsBytes({"IHDR\0\0\0\1\0\0\0\1\10\6\0\0\0crc!", 21}));
  file.Write(static_cast<uint32_t>(packed.size()));
  file.WriteBytes(AsBytes("IDAT"));
  file.WriteBytes(packed);
  file.WriteBytes(AsBytes({"crc!\0\0\0\0IENDcrc!", 16}));
  return file.Take();
}
TEST_F(DamageTest, ASmallPictureDoesNotFillTheMemory) {
  // The small one must load, or the refusal below could be due to the odd way the picture is made.
  DestroyNow(Texture::FromFile(PictureOf(1)));
  EXPECT_ANY_THROW(Texture::FromFile(PictureOf(300)));
}

TEST_F(DamageTest, ACutTemplateIsRefused) {
  TemplateData tree;
  tree.children.resize(3);
  tree.children[1].placement = {{"localPosition", Vector3{1, 2, 3}}, {"name", "text"}};
  Bytes whole = tree.Write();
  // The whole is read first, so that a throw below comes from the cut.
  EXPECT_EQ(TemplateData::Read(whole).children.size(), 3u);
  for (size_t length = 0; length < whole.size(); ++length)
    EXPECT_THROW(TemplateData::Read({whole.data(), length}), std::runtime_error) << length;
}

TEST_F(DamageTest, AKindThatDoesNotExistIsRefused) {
  auto apply = [](int kind) {
    AnimatorController controller;
    auto parameter = std::make_shared<Map>();
    parameter->Set("kind", kind);
    ApplyFields(controller, {{"parameters", Value::ListOf({Value(parameter)})}}, "kart.ab");
    return controller.parameters.at(0).kind;
  };
  // 3 is the last kind there is, so -1 and 4 are the nearest values outside.
  EXPECT_EQ(apply(3), AnimatorParameter::Trigger);
  for (int kind : {-1, 4, 1 << 30}) EXPECT_THROW(apply(kind), std::runtime_error) << kind;
}

TEST_F(DamageTest, CountsWithinCountsDoNotFillTheMemory) {
  // A field that holds a list in a list in a list, each of as many items as there are bytes left.
  Bytes bytes = {'R', 'Z', 'T', '1', 0, 0, 0, 0, 1, 0, 1, 'a'};
  for (int i = 0; i < 60; ++i) bytes.insert(bytes.end(), {11, 0, 0, 15, 0});
  bytes.resize(1 << 20);
  auto peak = [] {
    rusage usage;
    getrusage(RUSAGE_SELF, &usage);
    return usage.ru_maxrss;  // in kB
  };
  // The system reports the highest mark the process has reached, which never falls, so it is read
  // before and after and the growth is compared.
  long before = peak();
  EXPECT_THROW(TemplateData::Read(bytes), std::runtime_error);
  EXPECT_LT(peak(), before + 400000);
}

TEST_F(DamageTest, AnAssetThatNeedsItselfIsMadeWithout) {
  std::string error;
  Bundle* bundle = Bundle::Open(Pack(), "karts.ab", error);
  ASSERT_TRUE(bundle) << error;
  // One line, and the rest of the template stands.
  EXPECT_TRUE(bundle->Load<SceneObject>("kart"));
  EXPECT_EQ(lines.size(), 1u);
}

TEST_F(DamageTest, DamagedPreferencesAreKeptAside) {
  files::Write(folder + "/data/preferences.json", std::string_view("{\"coins\": 12"));
  Preferences::Reload();
  // Though 12 can be made out, the text lacks its closing brace, so the caller's default 5 comes
  // back.
  EXPECT_EQ(Preferences::GetInt("coins", 5), 5);
  EXPECT_EQ(lines.size(), 1u);
  Preferences::SetInt("coins", 6);
  EXPECT_TRUE(Preferences::Save());
  EXPECT_EQ(files::ReadText(folder + "/data/preferences.json.damaged"), "{\"coins\": 12");
  Preferences::Reload();
  EXPECT_EQ(Preferences::GetInt("coins"), 6);
  // Nested so deeply that writing it again would end the program.
  std::string deep(100000, '['), end(100000, ']');
  // Unlike the first text this one is whole, with as many brackets closed as opened, so coins is
  // kept.
  files::Write(folder + "/data/preferences.json", R"({"coins": 7, "deep": )" + deep + end + "}");
  Preferences::Reload();
  Preferences::SetInt("karts", 1);
  EXPECT_TRUE(Preferences::Save());
  EXPECT_EQ(Preferences::GetInt("coins"), 7);
}

TEST_F(DamageTest, PreferencesThatAnotherGameHasSavedStay) {
  const std::string file = folder + "/data/preferences.json";
  files::Write(file, std::string_view(R"({"music": 1, "karts": 1, "old": 1})"));
  Preferences::Reload();
  EXPECT_EQ(Preferences::GetInt("music"), 1);
  // The other game saves between this one's reading and saving. Music was read as 1 and set to 1,
  // which is no change, so the 2 on the disk stays; karts went from 1 to 3, so 3 wins over 2.
  files::Write(file, std::string_view(R"({"music": 2, "karts": 2, "old": 1})"));
  Preferences::SetInt("music", 1);  // a page that shows it sets it again
  Preferences::SetInt("karts", 3);
  Preferences::DeleteKey("old");
  EXPECT_TRUE(Preferences::Save());
  Preferences::Reload();
  EXPECT_EQ(Preferences::GetInt("music"), 2);
  EXPECT_EQ(Preferences::GetInt("karts"), 3);
  EXPECT_FALSE(Preferences::HasKey("old"));
}

TEST_F(DamageTest, ADamagedCopyInTheCacheIsFetchedAnew) {
  Bytes whole = Pack();
  files::Write(folder + "/cache/bundles/abc", std::string_view("half a bun"));
  auto fetch = [&](const std::string& url, const std::string& hash) {
    auto operation = FetchBundle(url, "karts.ab", hash, Crc32(whole));
    // Three frames at most, so that a fetch that does not end cannot hang the test.
    for (int i = 0; i < 3 && !operation->isDone; ++i) frame::Run(0.01f);
    return operation;
  };
  // The copy does not match the checksum of the whole bundle, so the address is tried, and its
  // failure is reported rather than the copy handed over.
  EXPECT_TRUE(fetch("http://127.0.0.1:9/karts.ab", "abc")->Failed());
  EXPECT_FALSE(files::Exists(folder + "/cache/bundles/abc"));
}

}  // namespace
