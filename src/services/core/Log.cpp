#include "core/Log.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <mutex>

#include "core/Containers.h"
#include "core/DateTime.h"
#include "core/StringUtils.h"
#include "engine/Console.h"
#include "engine/Files.h"
#include "engine/Types.h"

using namespace engine;
namespace fs = std::filesystem;

namespace {

constexpr int MAX_LOG_FILE = 20;
constexpr int MAX_TEMP_LOGS = 5;
// In bytes: servers decide how much there is to log. Reports have many lines.
constexpr size_t kLongestLine = 4096, kLongestFile = 20'000'000;

template <class T>
struct Locked {
  std::mutex lock;
  T value;
  explicit Locked(int size) : value(size) {}
};
Locked<MaxSizeList<std::string>>& NetLogs() {
  static auto* logs = new Locked<MaxSizeList<std::string>>(4096);
  return *logs;
}
Locked<MaxSizeList<std::string>>& TempLogs() {
  static auto* logs = new Locked<MaxSizeList<std::string>>(MAX_TEMP_LOGS);
  return *logs;
}

// Cuts the lines that are too long.
std::string Shortened(std::string_view text) {
  std::vector<std::string> lines = StringUtils::Split(text, '\n');
  for (std::string& line : lines)
    if (line.size() > kLongestLine)
      line = line.substr(0, kLongestLine) + "... (" + std::to_string(line.size()) + " bytes)";
  return StringUtils::Join(lines, "\n");
}

std::string LogFilePath(const fs::path& folder, int number) {
  return (folder / Format("log{0:d3}.txt", number)).string();
}

// The log file of this run, made at the first line. Older files move up by one number, and the oldest is deleted.
class LogFile {
 public:
  static LogFile& Get() {
    static auto* file = new LogFile;
    return *file;
  }
  // `line` begins with a time of `stamp` bytes, by which equal lines may differ. What repeats the line before is
  // counted, and the count written with its last time, before the next other line or at the end of the program.
  void Append(std::string_view line, size_t stamp = 0) {
    std::lock_guard guard(lock_);
    if (size_ >= kLongestFile) return;
    line = line.substr(0, stamp + kLongestFile - size_);
    std::string_view text = line.substr(stamp);
    if (text == last_) {
      repeatedAt_ = line.substr(0, stamp);
      return void(++repeated_);
    }
    last_ = text;
    WriteRepeats();
    if (text.size() <= kLongestLine)
      Write(line);
    else
      Write(std::string(line.substr(0, stamp)) + Shortened(text));
    if (size_ >= kLongestFile) Write("The log of this run ends here, because it has become too long.");
  }

 private:
  LogFile() {
    std::atexit([] {
      std::lock_guard guard(Get().lock_);
      Get().WriteRepeats();
    });
  }
  void WriteRepeats() {
    if (repeated_ > 0) Write(repeatedAt_ + "(" + std::to_string(std::exchange(repeated_, 0)) + " more times)");
  }
  void Write(std::string_view line) {
    if (!file_.is_open()) Open();
    file_ << line << '\n' << std::flush;  // flushed, so that a crash does not lose the last lines
    if (!file_) file_.close();            // this line is lost; the next one tries again
    size_ += line.size() + 1;
  }
  void Open() {
    if (path_.empty()) Prepare();
    if (!path_.empty()) file_.open(path_, std::ios::app | std::ios::binary);
  }
  void Prepare() {
    std::error_code error;
    fs::path folder = fs::path(files::PersistentFolder()) / "logs";
    fs::create_directories(folder, error);
    if (!fs::is_directory(folder, error)) return;
    fs::remove(LogFilePath(folder, MAX_LOG_FILE), error);
    for (int i = MAX_LOG_FILE; i > 0; --i) {
      // If the next number is still taken, the file keeps its own.
      std::string from = LogFilePath(folder, i - 1), to = LogFilePath(folder, i);
      if (fs::exists(from, error) && !fs::exists(to, error)) fs::rename(from, to, error);
    }
    path_ = LogFilePath(folder, 0);
  }

  std::mutex lock_;
  std::string path_, last_, repeatedAt_;
  std::ofstream file_;
  size_t size_ = 0;
  int64_t repeated_ = 0;
};

std::string TextOf(std::string_view fmt, Arguments args) {
  return args.empty() ? std::string(fmt) : FormatText(fmt, args);
}

// A view of the list that locks it for each operation, so that scripts may walk it while other threads log.
struct NetLogView : List {
  template <class F>
  static auto With(F call) {
    auto& logs = NetLogs();
    std::lock_guard guard(logs.lock);
    return call(logs.value.List());
  }
  int Count() const override {
    return With([](auto& list) { return static_cast<int>(list.size()); });
  }
  Value Get(int index) const override {
    return With([=](auto& list) {
      return index >= 0 && index < static_cast<int>(list.size()) ? Value(list[static_cast<size_t>(index)]) : Value();
    });
  }
  void Set(int index, const Value& value) override {
    With([&](auto& list) { return list.at(static_cast<size_t>(index)) = value.ToText(), 0; });
  }
  void Insert(int index, const Value& value) override {
    With([&](auto& list) {
      return list.insert(list.begin() + std::clamp<long>(index, 0, static_cast<long>(list.size())), value.ToText()), 0;
    });
  }
  void Remove(int index) override {
    With([=](auto& list) {
      return index >= 0 && index < static_cast<int>(list.size()) ? (list.erase(list.begin() + index), 0) : 0;
    });
  }
};

}  // namespace

void Log::Log2File(std::string_view msg) { LogFile::Get().Append(msg); }

// Writes a line with the time to the file. The line lives until the thread's next one: its memory is reused, because
// races write to the log too.
static const std::string& WriteLine(std::string_view kind, std::string_view text) {
  static thread_local std::string line;
  DateTime now = DateTime::Now();
  line.assign(kind).append(now.LongTime()).append("(").append(std::to_string(now.Millisecond())).append("): ");
  const size_t stamp = line.size();
  line += text;
  LogFile::Get().Append(line, stamp);
  return line;
}

// What follows the question mark of an address can sign a player in, and players send their logs to others.
static std::string WithoutQueries(std::string text) {
  for (size_t at = 0; (at = text.find("://", at)) != text.npos; ++at) {
    size_t end = std::min(text.find_first_of(" \t\n\"',;)", at), text.size()), query = text.find('?', at);
    if (query < end) text.replace(query + 1, end - query - 1, "...");
  }
  return text;
}

void Log::WriteInfo(std::string_view fmt, Arguments args) {
  const std::string& line = args.empty() ? WriteLine("INFO ", fmt) : WriteLine("INFO ", FormatText(fmt, args));
  if (Enable) console::Info(line);  // last, because a listener may log as well
}

void Log::WriteUI(std::string_view fmt, Arguments args) {
  if (Enable && EnableUI) console::Info("UI " + FormatText(fmt, args) + ", stack:\n" + console::CallStack());
}

void Log::WriteWarning(std::string_view fmt, Arguments args) {
  if (Enable) console::Warning(TextOf(fmt, args));
}

void Log::WriteError(std::string_view fmt, Arguments args) {
  std::string text = TextOf(fmt, args);
  WriteLine("ERROR ", WithoutQueries(text));
  console::Handled(text);
}

void Log::WriteNetLog(std::string_view fmt, Arguments args) {
  if (!Enable) return;
  std::string entry = DateTime::Now().LongTime() + " " + TextOf(fmt, args);
  if (EnableNetLog) console::Info(entry);
  auto& logs = NetLogs();
  std::lock_guard guard(logs.lock);
  logs.value.Add(std::move(entry));
}

void Log::WriteTempLog(std::string_view fmt, Arguments args) {
  std::string entry = TextOf(fmt, args);
  auto& logs = TempLogs();
  std::lock_guard guard(logs.lock);
  logs.value.Add(std::move(entry));
}

std::string Log::GetTempLog() {
  auto& logs = TempLogs();
  std::lock_guard guard(logs.lock);
  return StringUtils::ToLines(logs.value.List());
}

std::shared_ptr<List> Log::NetLogList() { return std::make_shared<NetLogView>(); }
void Log::ClearLogs() {
  auto& logs = NetLogs();
  std::lock_guard guard(logs.lock);
  logs.value.Clear();
}

void ReportMissingKey(const std::string& key, const char* type) {
  Log::LogError("[REPORT]Key not exist, key:{0}, type:{1}", key, type);
}
void ReportKnownKey(const std::string& key, const char* type, const std::string& value) {
  Log::LogError("[REPORT]Key aleardy exist, key:{0}, type:{1}, value:{2}", key, type, value);
}

void DescribeLog() {
  Describe<Log>("Log")
      .StaticField("Enable", &Log::Enable)
      .StaticField("EnableGameState", &Log::EnableGameState)
      .StaticField("EnableNetLog", &Log::EnableNetLog)
      .StaticField("EnableUI", &Log::EnableUI)
      .Static("LogInfo", &Log::WriteInfo)
      .Static(
          "LogGameState",
          +[](std::string_view fmt, Arguments args) {
            if (Log::Enable && Log::EnableGameState) Log::WriteInfo(fmt, args);
          })
      .Static("LogUI", &Log::WriteUI)
      .Static("LogWarning", &Log::WriteWarning)
      .Static("LogError", &Log::WriteError)
      .Static(
          "LogException",
          +[](std::string_view fmt, Arguments args) { throw std::runtime_error(FormatText(fmt, args)); })
      .Static(
          "LogCrash", +[](std::string_view, Arguments) {})
      .Static("AddNetLog", &Log::WriteNetLog)
      .Static("AddTempLog", &Log::WriteTempLog)
      .Static("GetTempLog", &Log::GetTempLog)
      .Static("Log2File", &Log::Log2File)
      .Static("ClearLogs", &Log::ClearLogs)
      .StaticProperty("NetLogList", &Log::NetLogList);
}
static const engine::Description kLogTypes(&DescribeLog);
