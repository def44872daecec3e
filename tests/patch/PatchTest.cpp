// The real program is brought up to date by a server that cuts one download and damages another, and it is killed
// halfway.
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <filesystem>
#include <map>
#include <mutex>

#include "core/StringUtils.h"
#include "engine/Bundle.h"
#include "engine/Digest.h"
#include "engine/Files.h"
#include "patch/Server.h"
#include "resource/PatchFiles.h"

using namespace engine;
namespace fs = std::filesystem;

namespace {

// Two patches; the second one replaces a file of the first.
class Release {
 public:
  Release() {
    Add(8, "notes/a.txt", "old");
    // Large enough to be cut on the way. Release::Answer does that to the first request for it.
    Add(8, "notes/b.bin", std::string(300000, 'b'));
    Add(9, "notes/a.txt", "new");
    Add(9, "notes/c.bin", std::string(200000, 'c'));
    Add(9, "ui/title.ab", *files::ReadText(CONTENT_DIR "/ui/title.ab"));
  }
  // Locked as a whole, because two programs may ask at the same time. Requests are counted by path
  // without the query, so 1 means the first time, whatever the parameters were.
  std::string Answer(const std::string& path) {
    std::lock_guard lock(mutex_);
    int asked = ++requests[path.substr(0, path.find('?'))];
    if (path.starts_with("/version/android?")) {
      // The very first answer is no JSON at all. The program has to live with it and ask again.
      if (asked == 1) return "<html>busy</html>";
      // Leads the program on by what it says it has: with patch 9 nothing is left, with 8 comes 9,
      // and otherwise 8. The "&" at the end keeps 9 from matching 90.
      bool done = path.find("&patch=9&") != path.npos, half = path.find("&patch=8&") != path.npos;
      EXPECT_TRUE(path.find("client=1.2.0&") != path.npos) << path;
      return R"({"NeedUpdate": false, "ApiLevel": 0, "NewVersion": "", "Url": "https://localhost/new", "FileList": [)" +
             std::string(done   ? ""
                         : half ? "9"
                                : "8") +
             "]}";
    }
    if (path == "/patch/android/1.2.0/8/filelist.txt") return lists[8].ToJson();
    if (path == "/patch/android/1.2.0/9/filelist.txt") return lists[9].ToJson();
    if (path == "/8/notes/b.bin" && asked == 1) return Server::kCut + contents[path];
    // As long as the real file, so its size looks right and only the digest tells the difference.
    if (path == "/9/notes/c.bin" && asked == 1) return std::string(200000, 'x');
    // At this point patch 8 is done and 9 has begun. The check for a positive number matters,
    // because kill with 0 would strike the whole process group, this test included.
    if (path == "/9/notes/a.txt" && asked == 1 && program > 0) kill(program, SIGKILL);
    return contents[path];
  }
  std::map<int, Patch::PatchFileList> lists;
  std::map<std::string, std::string> contents;  // by path
  std::map<std::string, int> requests;
  // Written by the test and read while a request is answered, hence atomic. Zero means that nobody
  // is to be killed.
  std::atomic<pid_t> program = 0;

 private:
  // Files the content under the path by which it will be asked for: patch 8 and "notes/a.txt" give
  // the url "8/notes/a.txt" and the key "/8/notes/a.txt". The same name in two patches therefore
  // keeps two contents.
  void Add(int patch, const std::string& name, const std::string& content) {
    std::string url = std::to_string(patch) + "/" + name;
    lists[patch].Version = std::to_string(patch);
    lists[patch].Files.push_back({name, Md5Hex(content), url, static_cast<int64_t>(content.size())});
    contents["/" + url] = content;
  }
  std::mutex mutex_;
};

// Does not wait for the program, so the caller has to pass the number to Wait. The child takes
// over the environment as it is now, so variables must be set before.
pid_t Start(const char* script, const std::string& content, const std::string& data) {
  pid_t child = fork();
  if (child == 0) {
    execl(DRIVE, DRIVE, script, "--content", content.c_str(), "--data", data.c_str(), nullptr);
    // Reached only if the program could not be started. It leaves at once, without running the
    // rest of the test a second time in the child.
    _exit(127);
  }
  return child;
}
// Returns the raw status, which is 0 only for a program that ended by itself with code 0. A signal
// or another code makes it differ, so comparing with 0 covers both.
int Wait(pid_t program) {
  int status = 0;
  waitpid(program, &status, 0);
  return status;
}
std::string NewFolder() {
  // An array that can be written to, since mkdtemp puts the real name in place of the X's. The
  // caller has to remove the folder.
  char path[] = "/tmp/rondel-patch-XXXXXX";
  return mkdtemp(path);
}

// One server for all, so that the content which asks it is packed once.
class PatchTest : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    folder = NewFolder();
    // Looks up answer anew at each request, so a test changes what the server says by assigning
    // it.
    server = std::make_unique<Server>([](const std::string& request) { return answer(request); });
    fs::copy(SOURCE_DIR "/content", folder + "/source", fs::copy_options::recursive);
    // The version 1.2.0 and the 7 come back as the first two parts of version.txt, as in
    // "1.2.0:7:9".
    files::Write(folder + "/source/resources/BuildData.txt", std::string("Rondel\nsample\n1.2.0\n7"));
    files::Write(folder + "/source/resources/game_cfg.json",
                 R"({"Language": 2, "SdkDebugEnv": false, "VersionServer": ")" + server->url + R"(version"})");
    // Packing has to come after the server has started, because its address is written into
    // game_cfg.json and packed along.
    ASSERT_EQ(std::system((PACK " " + folder + "/source " + folder + "/content > /dev/null").c_str()), 0);
    setenv("RONDEL_CONTENT_URL", server->url.c_str(), 1);
  }
  static void TearDownTestSuite() {
    server.reset();
    fs::remove_all(folder);
  }
  // Each test has a new data folder, while the packed content is shared.
  void SetUp() override { data = NewFolder(); }
  void TearDown() override { fs::remove_all(data); }
  pid_t Play(const char* script = SOURCE_DIR "/tests/patch/patch.lua") {
    return Start(script, folder + "/content", data);
  }

  static inline std::string folder;
  // Mostly holds references to locals of the running test, so each program must have been waited
  // for before that test returns.
  static inline Server::Answer answer;
  static inline std::unique_ptr<Server> server;
  std::string data;
};

}  // namespace

TEST_F(PatchTest, EndsWithWholeFilesWhateverHappensOnTheWay) {
  Release release;
  answer = [&](const std::string& request) { return release.Answer(request); };
  release.program = Play();
  int killed = Wait(release.program);
  EXPECT_TRUE(WIFSIGNALED(killed) && WTERMSIG(killed) == SIGKILL) << killed;
  // From here on the server kills nobody, and the programs started below may finish.
  release.program = 0;
  std::string patched = data + "/data/rondel/";
  // Half-written files of the kind a kill leaves behind, in two different folders. No list names
  // them, so they must be cleared away and not completed; the loop below looks for both endings.
  for (const std::string& left : {patched + "notes/d.bin.part", data + "/data/player_data_cache/records.txt.new7"})
    files::Write(left, std::string("half"));
  // Two at once: one patches, the other waits for it.
  pid_t one = Play(), two = Play();
  EXPECT_EQ(Wait(one), 0);
  EXPECT_EQ(Wait(two), 0);

  for (auto& [name, content] : {std::pair{"notes/a.txt", "/9/notes/a.txt"},
                                {"notes/b.bin", "/8/notes/b.bin"},
                                {"notes/c.bin", "/9/notes/c.bin"},
                                {"ui/title.ab", "/9/ui/title.ab"}})
    EXPECT_TRUE(files::ReadText(patched + name) == release.contents[content]) << name;
  EXPECT_EQ(files::ReadText(patched + "version.txt"), "1.2.0:7:9");
  // The list is kept only while something is still to come from it. Once version.txt names patch 9
  // it must be gone.
  EXPECT_FALSE(files::Exists(patched + "filelist.txt"));
  for (const auto& entry : fs::recursive_directory_iterator(data)) {
    std::string ending = entry.path().extension();
    EXPECT_FALSE(ending == ".part" || ending.starts_with(".new")) << entry.path();
  }
  EXPECT_EQ(release.requests["/9/ui/title.ab"], 1) << "what had arrived before the kill is not fetched again";
}

TEST_F(PatchTest, NoServerKeepsThePlayerForEver) {
  const char* const wrongs[] = {"names the same patch again and again", "sends a list without files",
                                "sends more than the list says", "has withdrawn a file that was still to come"};
  // The cases are told apart by comparing the pointers, not the texts, so wrong has to come out of
  // this very array.
  for (const char* wrong : wrongs) {
    Patch::PatchFileList list{"9", {{"a.txt", Md5Hex("new"), "a.txt", 3}}};
    std::map<std::string, int> requests;
    answer = [&](const std::string& request) -> std::string {
      std::string path = request.substr(0, request.find('?'));
      bool first = ++requests[path] == 1;
      if (path == "/version/android")
        return wrong != wrongs[0] && request.find("patch=9&") != request.npos ? "{}" : R"({"FileList": [9]})";
      if (path == "/b.txt") return "";
      // One mebibyte where the list promises 3 bytes, but only the first time.
      if (path == "/a.txt") return wrong == wrongs[2] && first ? std::string(1 << 20, 'n') : "new";
      return wrong == wrongs[1] && first ? R"({"Version": "9"})" : list.ToJson();
    };
    // Looks like a run that was broken off: still at 7, with a list for 9 whose b.txt is to come.
    // The server answers that with nothing instead of 3 bytes, so the program has to give up the
    // old list and get the present one.
    if (wrong == wrongs[3]) {
      files::Write(data + "/data/rondel/version.txt", std::string("1.2.0:7:7"));
      files::Write(data + "/data/rondel/filelist.txt", Patch::PatchFileList{"9", {{"b.txt", "", "b.txt", 3}}}.ToJson());
    }
    EXPECT_EQ(Wait(Play()), 0) << wrong;
    EXPECT_EQ(files::ReadText(data + "/data/rondel/a.txt"), "new") << wrong;
    // Three questions at most. The program must neither ask without end nor lock the player out,
    // which the exit code 0 above shows.
    EXPECT_LT(requests["/version/android"], 4) << wrong;
    fs::remove_all(data);
  }
}

// A wrong list is not kept for longer than the server tells it.
TEST_F(PatchTest, AListThatCannotBeFollowedIsAskedForAnew) {
  const Patch::PatchFileList right{"9", {{"notes/a.txt", Md5Hex("new"), "a.txt", 3}}};
  // Each list fails in its own way: a path that climbs out of the folder, 1 byte promised where 3
  // come, and a name of 400 letters where file systems usually stop at 255. In the last, a.txt
  // becomes a folder where the right list wants a file, and b.txt comes back empty, so that list
  // is never completed.
  const std::pair<const char*, Patch::PatchFileList> wrongs[] = {
      {"a file outside of the folder", {"9", {{"../a.txt", Md5Hex("new"), "a.txt", 3}}}},
      {"a wrong size", {"9", {{"notes/a.txt", Md5Hex("new"), "a.txt", 1}}}},
      {"a name that no disk takes", {"9", {{std::string(400, 'a'), Md5Hex("new"), "a.txt", 3}}}},
      {"a folder where a file belongs",
       {"9", {{"b.txt", "", "b.txt", 3}, {"notes/a.txt/b", Md5Hex("new"), "a.txt", 3}}}}};
  for (auto& [what, wrong] : wrongs) {
    // The digit 9 is 0x39, and without the bit 0x20 it is 0x19, a control character.
    files::Write(data + "/data/rondel/version.txt",
                 std::string("1.2.0:7:\x19"));  // one wrong bit, no part of an address
    int lists = 0;
    // The binding is captured by name of its own, as not every compiler lets a plain & capture a
    // structured binding.
    answer = [&, &wrong = wrong](const std::string& request) -> std::string {
      if (request.starts_with("/version"))
        return request.find("patch=9&") != request.npos ? "{}" : R"({"FileList": [9]})";
      if (request == "/a.txt") return "new";
      // Only requests for a list get as far as the counter, so the first one gets the wrong list
      // and each later one the right list.
      return request == "/b.txt" ? "" : (++lists == 1 ? wrong : right).ToJson();
    };
    EXPECT_EQ(Wait(Play()), 0) << what;
    EXPECT_EQ(files::ReadText(data + "/data/rondel/notes/a.txt"), "new") << what;
    fs::remove_all(data);
  }
}

TEST_F(PatchTest, UpdatesWithoutFilesCountToo) {
  answer = [](const std::string& request) -> std::string {
    if (request.starts_with("/version")) return R"({"FileList": [8, 9]})";
    // Cuts the patch number out of the path: from "/patch/android/1.2.0/8/filelist.txt" it takes
    // the "8". One character is enough for 8 and 9.
    return R"({"Version": ")" + request.substr(std::string("/patch/android/1.2.0/").size(), 1) + R"(", "Files": []})";
  };
  EXPECT_EQ(Wait(Play()), 0);
  // With no file to fetch, the number must move on all the same, or the same updates would be
  // offered at each start.
  EXPECT_EQ(files::ReadText(data + "/data/rondel/version.txt"), "1.2.0:7:9");
  EXPECT_FALSE(files::Exists(data + "/data/rondel/filelist.txt"));
}

TEST_F(PatchTest, ThePlayerIsToldWhoseFaultItIs) {
  const Patch::PatchFileList list{"9", {{"notes/a.txt", Md5Hex("new"), "a.txt", 3}}};
  int asked = 0;
  answer = [&](const std::string& request) -> std::string {
    ++asked;
    if (request.starts_with("/version")) return R"({"FileList": [9]})";
    return request == "/a.txt" ? "new" : list.ToJson();
  };
  std::string patched = data + "/data/rondel", own = "1.2.0:7:7", elsewhere = server->url;
  elsewhere.replace(elsewhere.find("127.0.0.1"), 9, "0.0.0.0");  // also this machine, under a name that is not trusted
  struct Case {
    const char *what, *told;
    // The names are put right behind the folder's path. An empty one therefore makes a file where
    // the folder itself should be, and "/notes" one where the folder for notes/a.txt should be.
    std::map<std::string, std::string> files;
  } cases[] = {
      {"the data folder cannot be made", "Tip_CannotSave", {{"", "a file"}}},
      {"a file has no room", "Tip_CannotSave", {{"/version.txt", own}, {"/notes", "a file"}}},
      {"the version server could be anybody",
       "Tip_ConnectVerServerFaile",
       {{"/version.txt", own}, {"/game_cfg.json", R"({"Language": 2, "VersionServer": ")" + elsewhere + "\"}"}}}};
  for (const Case& c : cases) {
    for (auto& [name, text] : c.files) files::Write(patched + name, text);
    setenv("RONDEL_TEST_TOLD", c.told, 1);
    // Set back for each case, so the check after the loop speaks of the last one alone, in which
    // not even the version may be asked for.
    asked = 0;
    EXPECT_EQ(Wait(Play(SOURCE_DIR "/tests/patch/told.lua")), 0) << c.what;
    fs::remove_all(data);
  }
  EXPECT_EQ(asked, 0) << "who is not trusted is not asked";
}

TEST(PatchedFilesTest, DamagedPatchedFilesKeepNobodyOut) {
  struct Case {
    const char* what;
    // The damage must also work on the shortest file: half of the one-letter "?" is 0 letters, so
    // it becomes empty.
    std::function<void(std::string& file)> damage;
  } cases[] = {{"emptied by a power cut", [](std::string& file) { file.clear(); }},
               {"cut off by a full disk", [](std::string& file) { file.resize(file.size() / 2); }},
               {"one wrong bit", [](std::string& file) { file[file.size() / 2] ^= 1; }}};
  std::map<std::string, std::string> packaged = {
      {"game_cfg.json", "{\"Language\": 2}"}, {"config/language.bytes", "?"}, {"config/rz_config.bytes", "?"}};
  // Adds each file of the real content, and replaces those above that exist there.
  for (const auto& entry : fs::recursive_directory_iterator(CONTENT_DIR))
    if (entry.is_regular_file()) packaged[fs::relative(entry.path(), CONTENT_DIR)] = *files::ReadText(entry.path());
  for (const Case& c : cases) {
    std::string folder = NewFolder(), patched = folder + "/data/rondel/";
    // Takes a copy on purpose, so that the next case starts from whole files again.
    for (auto [name, file] : packaged) {
      c.damage(file);
      files::Write(patched + name, file);
    }
    // Version 0.1.0 and build 1 match the program, so the damaged files count as its own.
    // Afterwards the last part must have gone back from 9 to 1.
    files::Write(patched + "version.txt", std::string("0.1.0:1:9"));
    EXPECT_EQ(Wait(Start(SOURCE_DIR "/tests/patch/damaged.lua", CONTENT_DIR, folder)), 0) << c.what;
    EXPECT_EQ(files::ReadText(patched + "version.txt"), "0.1.0:1:1") << c.what << ": the server is asked anew";
    fs::remove_all(folder);
  }
}

TEST(PatchedFilesTest, ANewProgramHasItsOwnTextsAtOnce) {
  std::string folder = NewFolder(), patched = folder + "/data/rondel/";
  // Here the version is 0.0.9, so the patched files belong to an older program and must not hide
  // the texts of this one, not even at the first start.
  files::Write(patched + "version.txt", std::string("0.0.9:1:9"));
  files::Write(patched + "config/language.bytes", std::string(4, '\0'));  // an update of the old one, without any
  EXPECT_EQ(Wait(Start(SOURCE_DIR "/tests/patch/damaged.lua", CONTENT_DIR, folder)), 0);
  fs::remove_all(folder);
}

// Packs the text as the one item of a bundle, in the form in which the game's scripts are
// delivered.
static Bytes GameScript(const std::string& text) {
  BundleWriter scripts;
  scripts.items = {{"Game.lua.bytes", "text", Bytes(text.begin(), text.end())}};
  return scripts.Write();
}
// Loads without trouble and fails only when OnInitOK is called, later than a script which is an
// error from its first line.
constexpr char kFailsOnInit[] = "Game = {OnInitOK = function() error('on purpose') end}";

TEST(PatchedFilesTest, APatchedScriptThatFailsKeepsNobodyOut) {
  for (const char* text : {"error('on purpose')", kFailsOnInit}) {
    std::string folder = NewFolder();
    files::Write(folder + "/data/rondel/version.txt", std::string("0.1.0:1:9"));
    files::Write(folder + "/data/rondel/lua/lua_logics.ab", GameScript(text));
    EXPECT_EQ(Wait(Start(SOURCE_DIR "/tests/patch/damaged.lua", CONTENT_DIR, folder)), 0) << text;
    fs::remove_all(folder);
  }
}

TEST(PatchedFilesTest, BrokenContentIsSaidAndCanBeTriedAgain) {
  for (const std::string broken : {"gameroot.ab", "lua/lua_logics.ab", "launch.ab"}) {
    std::string folder = NewFolder(), script = broken == "launch.ab" ? "unable.lua" : "missing.lua";
    fs::copy(CONTENT_DIR, folder + "/content", fs::copy_options::recursive);
    fs::remove(folder + "/content/" + broken);
    // This one is not absent but replaced: the bundle can be read, and its script fails on
    // purpose.
    if (broken == "lua/lua_logics.ab") files::Write(folder + "/content/" + broken, GameScript(kFailsOnInit));
    EXPECT_EQ(Wait(Start((SOURCE_DIR "/tests/patch/" + script).c_str(), folder + "/content", folder)), 0) << broken;
    fs::remove_all(folder);
  }
}

// The other way to patch files: they follow the server's "files.txt".
TEST(UpdatedFolderTest, IsCompleteAfterAKillAndKeepsWhatCannotBeReplaced) {
  // Kept in order of the names, and the list is written in the same order: a.txt comes before
  // c.txt, where the kill happens, and d.txt after it.
  std::map<std::string, std::string> contents = {{"/a.txt", "a"},   {"/deep/b.bin", std::string(300000, 'b')},
                                                 {"/c.txt", "c"},   {"/d.txt", "d"},
                                                 {"/gone.txt", ""}, {"/launch.ab", "new"}};
  std::map<std::string, int> requests;
  std::atomic<pid_t> program = 0;
  Server server([&](const std::string& request) -> std::string {
    std::string path = request.substr(0, request.find('?'));
    ++requests[path];
    // Strikes at each request for c.txt as long as program is set, not just at the first.
    if (path == "/c.txt" && program > 0) kill(program, SIGKILL);
    // Does not match the digest of "new" in the list, however often it is fetched, so the packaged
    // launch.ab has to stay.
    if (path == "/launch.ab") return "damaged";
    if (path != "/files.txt") return contents[path];
    // Lines hold a path and a digest with a bar between them. This one leads out of the folder and
    // ends with a bare line feed, the others with a carriage return as well, so both endings must
    // be understood.
    std::string list = "../outside.txt|" + Md5Hex("x") + "\n";
    for (auto& [name, content] : contents) list += name.substr(1) + "|" + Md5Hex(content) + "\r\n";
    return list;
  });
  setenv("RONDEL_UPDATE_URL", server.url.c_str(), 1);
  std::string folder = NewFolder(), updated = folder + "/data/rondel/";
  auto play = [&] { return Start(SOURCE_DIR "/tests/patch/update.lua", CONTENT_DIR, folder); };
  // These two were left by the other way of patching, and the update must not touch them.
  files::Write(updated + "version.txt", "the hot patch's");
  files::Write(updated + "config/language.bytes", "patched");
  program = play();
  EXPECT_TRUE(WIFSIGNALED(Wait(program)));
  // Without this the second run would be killed as well, since it has to ask for c.txt again.
  program = 0;
  // Complete and matching its digest, so it needs only its final name. The other is in no list and
  // must be deleted.
  files::Write(updated + "d.txt.part", "d");
  files::Write(updated + "withdrawn.txt.part", "w");
  EXPECT_EQ(Wait(play()), 0);
  EXPECT_EQ(requests["/d.txt"], 0) << "it had arrived, only its name was missing";
  EXPECT_FALSE(files::Exists(updated + "withdrawn.txt.part"));
  for (const char* name : {"a.txt", "deep/b.bin", "c.txt", "d.txt"})
    EXPECT_TRUE(files::ReadText(updated + name) == contents[std::string("/") + name]) << name;
  EXPECT_EQ(requests["/a.txt"], 1) << "what had arrived before the kill is not fetched again";
  // Asked for under neither form of the path, whether the dots were kept or resolved.
  EXPECT_EQ(requests["/outside.txt"] + requests["/../outside.txt"], 0);
  EXPECT_TRUE(files::ReadText(updated + "launch.ab") == files::ReadText(CONTENT_DIR "/launch.ab"))
      << "the packaged one";
  EXPECT_EQ(files::ReadText(updated + "version.txt"), "the hot patch's");
  EXPECT_EQ(files::ReadText(updated + "config/language.bytes"), "patched") << "the package does not replace it";
  // Programs started later would inherit it.
  unsetenv("RONDEL_UPDATE_URL");
  fs::remove_all(folder);
}
