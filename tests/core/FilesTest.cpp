// Logs, preferences and caches: what core keeps in files, and what it remembers of errors.
#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/file.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>

#include "core/JsonHelper.h"
#include "core/Log.h"
#include "core/MyExpception.h"
#include "core/MyPlayerPrefs.h"
#include "core/ParseDataThread.h"
#include "core/StringUtils.h"
#include "engine/Files.h"
#include "engine/SceneObject.h"
#include "engine/Types.h"
#include "resource/PatchFiles.h"

using namespace engine;
namespace fs = std::filesystem;

namespace {

// Numbers are padded to three digits: 7 gives log007.txt.
std::string LogPath(int number) { return files::PersistentFolder() + Format("/logs/log{0:d3}.txt", number); }

// The log takes its file at the first line of the process: the folder and the files of 21 earlier runs stand before.
struct DataFolder : testing::Environment {
  void SetUp() override {
    // mkdtemp writes the final name into this array, so it cannot be a string literal.
    char path[] = "/tmp/core-test-XXXXXX";
    folder = mkdtemp(path);
    files::SetFolders("", folder + "/data", folder + "/cache");
    for (int i = 0; i <= 20; ++i) files::Write(LogPath(i), "run " + std::to_string(i));
  }
  void TearDown() override { fs::remove_all(folder); }
  std::string folder;
};
// Registered while globals are set up, before any test runs. GoogleTest takes ownership of the
// object and deletes it.
const auto* dataFolder = testing::AddGlobalTestEnvironment(new DataFolder);

std::vector<std::string> LogLines() { return StringUtils::Split(files::ReadText(LogPath(0)).value_or(""), '\n'); }
// The file ends with a line break, so splitting leaves an empty last part and the newest line is
// the one before it: "a\nb\n" gives "a", "b" and "", and "b" is returned.
std::string LastLogLine() {
  auto lines = LogLines();
  return lines.size() < 2 ? "" : lines[lines.size() - 2];
}

}  // namespace

// Has to come before any other test that logs, since the files move when the first line is
// written: 0 becomes 1, 19 becomes 20, and the old 20 is dropped.
TEST(Log, EachRunBeginsAFileAndKeepsTwentyOlderOnes) {
  Log::Log2File("first line");
  EXPECT_EQ(files::ReadText(LogPath(1)), "run 0");
  EXPECT_EQ(files::ReadText(LogPath(20)), "run 19");
  EXPECT_FALSE(files::Exists(LogPath(21)));
  EXPECT_NE(files::ReadText(LogPath(0)).value().find("first line\n"), std::string::npos);
}

TEST(Log, InformationReachesTheFileAlsoWhileLoggingIsOff) {
  MyExpception::ClearLogs();
  // Passes console messages on to MyExpception, so its lists show what got past the switch and
  // what stayed in the file.
  auto messages = console::OnMessage().Connect(
      [](const console::Message& m) { MyExpception::OnLogCallback(m.text, m.stack, m.kind); });
  Log::Enable = false;
  // Without arguments the text is taken as it stands. With one, further down, it is a pattern, and
  // the open brace at its end is an error.
  Log::LogInfo("{0} braces {");
  EXPECT_TRUE(LastLogLine().ends_with("): {0} braces {")) << LastLogLine();
  EXPECT_TRUE(LastLogLine().starts_with("INFO "));
  EXPECT_THROW(Log::LogInfo("{0} braces {", 1), FormatError);
  Log::LogGameState("off");
  Log::LogWarning("off");
  Log::AddNetLog("off");
  EXPECT_TRUE(MyExpception::InfoList().empty());
  EXPECT_EQ(Log::NetLogList()->Count(), 0);
  Log::LogError("{0}!", "shown");
  EXPECT_EQ(MyExpception::InfoList(), std::vector<std::string>{"shown!"});
  EXPECT_TRUE(LastLogLine().starts_with("ERROR ") && LastLogLine().ends_with("): shown!")) << LastLogLine();
  // The part of an address after the question mark is cut before writing, so the token does not
  // end up in the log.
  Log::LogError("no answer, url:{0}, error:{1}", "https://ask.example/in?token=7", 404);
  EXPECT_TRUE(LastLogLine().ends_with("no answer, url:https://ask.example/in?..., error:404")) << LastLogLine();

  Log::Enable = true;
  Log::LogWarning("careful");
  Log::Enable = false;
  EXPECT_EQ(LastLogLine(), "careful");
}

// Standard error is captured once with logging off and once with it on. The lap line must follow
// the switch, while the error and the failed task must show both times.
TEST(Log, TheTerminalShowsErrorsAlwaysAndInformationWhenLoggingIsOn) {
  auto terminal = [](bool enable) {
    Log::Enable = enable;
    testing::internal::CaptureStderr();
    Log::LogInfo("lap {0}", 1);
    Log::LogError("no table {0}", 2);
    MyExpception::HandleException(std::make_exception_ptr(std::runtime_error("task failed")));
    Log::Enable = false;
    return testing::internal::GetCapturedStderr();
  };
  for (bool enable : {false, true}) {
    std::string text = terminal(enable);
    EXPECT_NE(text.find("no table 2"), text.npos) << text;
    EXPECT_NE(text.find("task failed"), text.npos) << text;
    EXPECT_EQ(text.find("lap 1") != text.npos, enable) << text;
  }
}

TEST(Log, GoesOnAfterAFailedWrite) {
  // A disk that is full for one line.
  rlimit all;
  getrlimit(RLIMIT_FSIZE, &all);
  // Writing beyond the size limit raises this signal, which ends the process by default. Ignored,
  // it lets the write fail with an ordinary error.
  signal(SIGXFSZ, SIG_IGN);
  // The soft limit is the file's present size, so one more byte is too much. The hard limit stays
  // as it was, so that the soft one can be raised again.
  rlimit full{fs::file_size(LogPath(0)), all.rlim_max};
  setrlimit(RLIMIT_FSIZE, &full);
  Log::Log2File("lost");
  setrlimit(RLIMIT_FSIZE, &all);
  Log::Log2File("written");
  EXPECT_EQ(LastLogLine(), "written");
}

// Servers decide what there is to log, and must not fill the disk with it.
TEST(Log, StaysSmallWhateverIsLogged) {
  // The first line is written and the 999 repeats are held back as a count, which comes out when a
  // different line follows.
  for (int i = 0; i < 1000; ++i) Log::LogInfo("again");
  Log::Log2File(std::string(1'000'000, 'x'));
  auto lines = LogLines();
  // Counted from the end: the empty part after the last break, the shortened line of x, the count
  // of repeats, and the repeated line itself. The check guards the indexes below.
  ASSERT_GE(lines.size(), 4u);
  EXPECT_TRUE(lines[lines.size() - 4].ends_with("again"));
  EXPECT_TRUE(lines[lines.size() - 3].ends_with("): (999 more times)")) << "with the last one's time";
  EXPECT_LT(LastLogLine().size(), 5000u);
  EXPECT_TRUE(LastLogLine().ends_with("x... (1000000 bytes)"));
  // A report is long, but each of its lines is short.
  std::string report = "report\n";
  while (report.size() < 100'000) report += "one more object\n";
  Log::LogInfo(report);
  EXPECT_NE(files::ReadText(LogPath(0)).value().find(report), std::string::npos);

  // Runs in a child process that exits normally. Its repeats are still pending at that point, so
  // the count must be written during exit or it is lost.
  auto repeat = [] {
    for (int i = 0; i < 3; ++i) Log::LogInfo("the last words");
    std::exit(0);
  };
  EXPECT_EXIT(repeat(), testing::ExitedWithCode(0), "");
  EXPECT_TRUE(LastLogLine().ends_with("): (2 more times)")) << LastLogLine();

  auto flood = [] {  // in a program of its own, whose log is over then
    // Tries to write about 40 million bytes, nearly twice what the file may hold. The number in
    // front makes each line different, so they are not folded into a count of repeats.
    for (int i = 0; i < 10'000; ++i) Log::Log2File(std::to_string(i) + std::string(4000, 'x'));
    std::exit(0);
  };
  EXPECT_EXIT(flood(), testing::ExitedWithCode(0), "");
  EXPECT_LT(fs::file_size(LogPath(0)), 21'000'000u);
  EXPECT_EQ(LastLogLine(), "The log of this run ends here, because it has become too long.");
  // The helpers read the whole file on each call, so the flood is removed before the tests that
  // follow.
  fs::resize_file(LogPath(0), 0);
}

TEST(Log, KeepsItsNewestNetworkLines) {
  Log::Enable = true;
  Log::EnableNetLog = false;
  // Adds 4097 lines, one more than the list holds, so packet 0 is the one that goes. They are
  // collected although EnableNetLog is off.
  for (int i = 0; i <= 4096; ++i) Log::AddNetLog("packet {0}", i);
  auto list = Log::NetLogList();
  EXPECT_EQ(list->Count(), 4096);
  EXPECT_TRUE(list->Get(0).ToText().ends_with(" packet 1"));
  Log::ClearLogs();
  EXPECT_EQ(list->Count(), 0) << "the list is live";
  Log::Enable = false;
  Log::EnableNetLog = true;
}

TEST(MyExpception, AnErrorCarriesItsStackAndTheTemporaryLog) {
  // Five steps are kept, so the first of six is gone.
  for (int i = 1; i <= 6; ++i) Log::AddTempLog("step {0}", i);
  EXPECT_EQ(Log::GetTempLog(), "step 2\r\nstep 3\r\nstep 4\r\nstep 5\r\nstep 6");
  MyExpception::ClearLogs();
  // ClearLogs empties the lists but not this counter, so the test compares with its value
  // beforehand: 1 exception and 250 errors make 251.
  int before = MyExpception::ErrorCount();
  // The text and the stack are trimmed, the stack is cut from 1000 characters to 600, and the
  // temporary log is attached. Its line breaks stay, which is why the last line in the file is
  // "step 6" alone.
  MyExpception::OnLogCallback(" broken ", "\n" + std::string(1000, 's'), MessageKind::Exception);
  EXPECT_EQ(MyExpception::ErrorList().back(),
            "broken, stackTrance:" + std::string(600, 's') + ", tmplog:" + Log::GetTempLog());
  EXPECT_EQ(LastLogLine(), "step 6");
  for (int i = 0; i < 250; ++i) MyExpception::OnLogCallback("again", "", MessageKind::Error);
  EXPECT_EQ(MyExpception::ErrorList().size(), 200u);
  MyExpception::ClearLogs();
  EXPECT_TRUE(MyExpception::ErrorList().empty());
  EXPECT_EQ(MyExpception::ErrorCount(), before + 251);
}

TEST(LeakManager, ListsWhatIsStillAlive) {
  EXPECT_EQ(LeakManager::Dump(), "LeakManager.Dump");
  auto held = std::make_shared<std::string>("kart");
  LeakManager::AddWatch<std::string>(held, [](const std::string& text) { return text; });
  // The only owner is a temporary that ends with this statement. Watching must not keep it alive,
  // so the dump lists the kart and nothing else.
  LeakManager::AddWatch(std::make_shared<int>(1));
  auto lines = StringUtils::Split(LeakManager::Dump(), '\n');
  ASSERT_EQ(lines.size(), 2u);
  EXPECT_TRUE(lines[1].ends_with(", value:kart")) << lines[1];
}

TEST(ParseDataThread, ParsesEverythingInOrderBeforeItEnds) {
  std::vector<std::string> parsed;
  {
    // The inner block matters: the worker's destructor waits until the queue is done, so the list
    // can be read afterwards without a lock.
    ParseDataThread worker;
    auto parse = [&](const std::string& name, const Bytes& data) {
      parsed.push_back(name + std::to_string(data.size()));
      // An int is no std::exception, so the worker has to catch whatever is thrown for "c" to be
      // parsed still.
      if (name == "bad") throw 1;
    };
    worker.Add("a", {1}, parse);
    worker.Add("bad", {}, parse);
    worker.Add("c", {1, 2}, parse);
  }
  EXPECT_EQ(parsed, (std::vector<std::string>{"a1", "bad0", "c2"}));
}

namespace {

struct Settings : Component {
  int trace_level = 1, speed = 2, _hidden = 3;
  bool trace_on = false;
  float ratio = 0.5f;
};

}  // namespace

TEST(MyPlayerPrefs, WritesOnlyWhatChanged) {
  std::string path = files::PersistentFolder() + "/prefs.txt";
  MyPlayerPrefs::Load(path);
  // Nothing has been set, so saving must not even create the file.
  MyPlayerPrefs::Save();
  EXPECT_FALSE(files::Exists(path));
  MyPlayerPrefs::SetInt("laps", 5);
  MyPlayerPrefs::SetString("two", "2");
  MyPlayerPrefs::SetString("word", "x");
  MyPlayerPrefs::Save();
  EXPECT_EQ(files::ReadText(path), "laps=5\ntwo=2\nword=x");
  // With the file gone, a needless second write would show itself by bringing it back.
  fs::remove(path);
  MyPlayerPrefs::Save();
  EXPECT_FALSE(files::Exists(path)) << "nothing has changed since";
  EXPECT_TRUE(MyPlayerPrefs::GetBoolean("two"));
  // "x" is no number, so the given default is the answer, whereas "2" above counts as true.
  EXPECT_TRUE(MyPlayerPrefs::GetBoolean("word", true));
  MyPlayerPrefs::Remove("two");
  MyPlayerPrefs::Save();
  EXPECT_EQ(files::ReadText(path), "laps=5\nword=x");
}

// A full disk or a folder in the way must not cost the player's settings.
TEST(MyPlayerPrefs, AFailedSaveIsMadeUpForByTheNext) {
  std::string path = files::PersistentFolder() + "/taken/prefs.txt";
  files::Write(files::PersistentFolder() + "/taken", "a file where the folder should be");
  MyPlayerPrefs::Load(path);
  MyPlayerPrefs::SetInt("laps", 5);
  // The folder cannot be made while a file has its name. The change must stay marked as unsaved,
  // because the next Save comes without a new SetInt.
  EXPECT_FALSE(MyPlayerPrefs::Save());
  fs::remove(files::PersistentFolder() + "/taken");
  EXPECT_TRUE(MyPlayerPrefs::Save());
  EXPECT_EQ(files::ReadText(path), "laps=5");
}

// Each game that starts takes away what others have left, while they may be saving.
TEST(LeftOvers, AreNoFilesThatAnotherGameIsWriting) {
  const std::string folder = files::PersistentFolder() + "/shared";
  // Has the form of a temporary file whose writer is gone, so the cleaning must remove it.
  files::Write(folder + "/records.txt.new7", "left by a game that was killed");
  pid_t other = fork();
  if (other == 0) {
    int failed = 0;
    for (int i = 0; i < 300; ++i) failed += !files::Write(folder + "/records.txt", std::to_string(i));
    // Leaves without running exit handlers, which belong to the parent and would touch its log.
    // The failures become 0 or 1 because an exit code keeps just 8 bits, and 256 failures would
    // look like none.
    _exit(failed > 0);
  }
  // While the child runs, waitpid returns 0 and the parent keeps cleaning, so the two overlap as
  // often as possible. A status of 0 then means a normal exit with code 0.
  int status = 0;
  while (waitpid(other, &status, WNOHANG) == 0) Patch::RemoveLeftOvers(folder);
  EXPECT_EQ(status, 0) << "a file was taken away before it was whole";
  // Once more after the child has ended, so that the check below does not depend on how the two
  // processes overlapped.
  Patch::RemoveLeftOvers(folder);
  std::vector<std::string> left;
  for (const auto& entry : fs::directory_iterator(folder)) left.push_back(entry.path().filename());
  EXPECT_EQ(left, std::vector<std::string>{"records.txt"});
}

TEST(LeftOvers, AGameThatHangsWhileItTakesThemAwayHoldsUpNoSaving) {
  const std::string folder = files::PersistentFolder();
  // A flock belongs to the opened descriptor, so this lock blocks others even within the same
  // process and can play the part of the hung game. A Write that waited for it would never return.
  int hung = open(folder.c_str(), O_RDONLY | O_DIRECTORY);
  ASSERT_EQ(flock(hung, LOCK_EX), 0);
  EXPECT_TRUE(files::Write(folder + "/records.txt", "{}"));
  close(hung);
}

TEST(MyPlayerPrefs, KeepsTheNumbersAndSwitchesOfAnObject) {
  Describe<Settings>("Settings", "Component")
      .Field("trace_level", &Settings::trace_level)
      .Field("speed", &Settings::speed)
      .Field("_hidden", &Settings::_hidden)
      .Field("trace_on", &Settings::trace_on)
      .Field("ratio", &Settings::ratio);
  auto* settings = SceneObject::CreateTemplate("settings")->AddComponent<Settings>();
  std::string path = files::PersistentFolder() + "/object.txt";
  MyPlayerPrefs::Load(path);
  // The last argument limits saving to fields whose names begin with it, so speed and ratio stay
  // out of the file. The switch is stored as 0 or 1.
  MyPlayerPrefs::SaveObject("config", settings, "trace");
  MyPlayerPrefs::Save();
  EXPECT_EQ(files::ReadText(path), "config.trace_level=1\nconfig.trace_on=0");

  // "fast" is no number, so speed keeps its 2, and the field with a leading underscore is passed
  // over although the file has a value for it.
  files::Write(path, "config.trace_on=1\nconfig.speed=fast\nconfig._hidden=9\nconfig.trace_level=7");
  MyPlayerPrefs::Load(path);
  MyPlayerPrefs::LoadObject("config", settings);
  EXPECT_EQ(settings->trace_level, 7);
  EXPECT_TRUE(settings->trace_on);
  EXPECT_EQ(settings->speed, 2);
  EXPECT_EQ(settings->_hidden, 3);
  DestroyNow(&settings->Owner());
}

TEST(CacheDataHelper, KeepsTextsPerUserInsideItsFolder) {
  CacheDataHelper::SaveCacheData("42", "friends", "赛车");
  // Without a user the file lies directly in the cache folder.
  CacheDataHelper::SaveCacheData("", "common", "all");
  EXPECT_EQ(CacheDataHelper::ReadCacheData("42", "friends"), "赛车");
  EXPECT_EQ(files::ReadText(files::PersistentFolder() + "/player_data_cache/common.txt"), "all");
  EXPECT_EQ(CacheDataHelper::ReadCacheData("43", "friends"), std::nullopt);
  // Each of these names would lead out of the cache folder, so saving must throw.
  for (const char* user : {"..", "/etc", "a/../.."})
    EXPECT_ANY_THROW(CacheDataHelper::SaveCacheData(user, "x", "")) << user;
}

TEST(JsonHelper, AnswersScripts) {
  // The id is 2^53 + 1, which a double cannot hold, so it shows that whole numbers stay whole. The
  // huge one is 2^64 - 1, beyond a signed 64-bit number, and is read as a double.
  Value json = JsonHelper::StringToJson(
      R"({"id": 9007199254740993, "name": "Kai", "on": true, "list": [1, {"a": 2}], "huge": 18446744073709551615})");
  EXPECT_EQ(JsonHelper::GetLong(json, "id"), 9007199254740993);
  EXPECT_EQ(JsonHelper::GetString(json, "name"), "Kai");
  EXPECT_EQ(JsonHelper::GetString(json, "on"), "True");
  EXPECT_EQ(JsonHelper::GetInt(json, "on"), 1);
  EXPECT_EQ(JsonHelper::GetString(json, "missing"), "");
  EXPECT_EQ(JsonHelper::GetInt(json, "missing"), 0);
  EXPECT_GT(JsonHelper::GetData(json, "huge").To<double>(), 1e19);
  // A list asked for as a string comes back as JSON text, which can be parsed again.
  EXPECT_EQ(JsonHelper::Parse(JsonHelper::GetString(json, "list"))[1]["a"], Value(2));
  // Nesting this deep must be refused with an exception before recursion uses up the stack.
  std::string deep(100000, '[');
  EXPECT_THROW(JsonHelper::Parse(deep + std::string(deep.size(), ']')), std::invalid_argument);
  EXPECT_EQ(JsonHelper::ToList(json).Count(), 5);
  EXPECT_EQ(JsonHelper::ToList({}), JsonHelper::ToList({})) << "one shared empty list";
  // AddInt changes the object it is given, so adding the same key again on the next line throws.
  EXPECT_EQ(JsonHelper::GetInt(JsonHelper::AddInt(json, "laps", 3), "laps"), 3);
  EXPECT_ANY_THROW(JsonHelper::AddInt(json, "laps", 4));
  // StringToJson accepts nothing but a whole object: a list, a bare number, an empty text and a
  // cut one all throw.
  for (const char* text : {"[1]", "{", "", "5"}) EXPECT_ANY_THROW(JsonHelper::StringToJson(text)) << text;
  // Errors are logged, but not what a cut answer to a login holds.
  try {
    // The text breaks off inside the object, so parsing fails with the value already read. The
    // error may say what is wrong but must not quote that value, since errors are logged.
    JsonHelper::Parse(R"({"token": "secret)");
    ADD_FAILURE();
  } catch (const std::exception& error) {
    EXPECT_EQ(std::string(error.what()).find("secret"), std::string::npos) << error.what();
  }
}
