#include "platform/CrashReports.h"

#include <execinfo.h>
#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <charconv>
#include <chrono>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <ctime>
#include <exception>
#include <filesystem>
#include <string_view>

#include "core/MyExpception.h"
#include "engine/Console.h"
#include "engine/Digest.h"
#include "engine/Files.h"

using namespace engine;

namespace {

// A signal may interrupt any code, so its handler must not allocate or lock. All that it writes is prepared in these
// buffers; a text counts only when it is complete.
template <size_t N>
class KeptText {
 public:
  void Set(std::string_view text) {
    int other = 1 - current_;
    sizes_[other] = std::min(text.size(), N);
    std::memcpy(texts_[other], text.data(), sizes_[other]);
    current_ = other;
  }
  std::string_view Get() const {
    int now = current_;
    return {texts_[now], sizes_[now]};
  }

 private:
  char texts_[2][N]{};
  size_t sizes_[2]{};
  std::atomic<int> current_ = 0;
};

constexpr unsigned kLines = 30;
KeptText<240> lines[kLines];
std::atomic<unsigned> lineCount = 0;
KeptText<4096> extras;
KeptText<512> exceptionText;
KeptText<1024> folder;
std::atomic<int> scene = 0;
std::atomic<bool> isDebug = false;
std::function<CrashReports::Extras()> provider;

constexpr int kFatal[] = {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGABRT};
struct sigaction before[std::size(kFatal)];
std::terminate_handler terminateBefore;

// ---- before a crash ----

// Replaces long ids of players and devices by a short hash, which is enough to tell them apart.
std::string WithoutIds(std::string_view text) {
  std::string kept;
  while (!text.empty()) {
    size_t digits = std::min(text.find_first_not_of("0123456789abcdefABCDEF"), text.size());
    std::string piece(text.substr(0, std::max<size_t>(digits, 1)));
    kept += digits < 32 ? piece : Md5Hex(piece).substr(0, 8);
    text.remove_prefix(piece.size());
  }
  return kept;
}

void KeepExtras() {
  if (!provider) return;
  std::string text;
  for (auto& [name, value] : provider()) text += name + ": " + value + "\n";
  extras.Set(WithoutIds(text));
}

void Listen(const console::Message& message) {
  lines[lineCount % kLines].Set(WithoutIds(message.text));
  ++lineCount;
  if (message.kind == MessageKind::Exception) KeepExtras();
}

// ---- in a crash ----

class Report {
 public:
  explicit Report(int file) : file_(file) {}
  Report& operator<<(std::string_view text) {
    while (!text.empty()) {
      ssize_t written = write(file_, text.data(), text.size());
      if (written <= 0) break;
      text.remove_prefix(static_cast<size_t>(written));
    }
    return *this;
  }
  Report& operator<<(int number) {
    char digits[12];
    return *this << std::string_view(digits, std::to_chars(digits, std::end(digits), number).ptr);
  }

 private:
  int file_;
};

// "<folder>crash_20261223-180500.txt", in UTC.
int OpenFile() {
  using namespace std::chrono;
  sys_seconds now{seconds(time(nullptr))};
  year_month_day date{floor<days>(now)};
  hh_mm_ss clock{now - floor<days>(now)};
  char path[1200] = {};
  char* at = path + folder.Get().copy(path, 1024);
  auto add = [&](std::string_view text) { at += text.copy(at, text.size()); };
  auto addNumber = [&](int64_t number, int digits) {
    for (int i = digits - 1; i >= 0; --i, number /= 10) at[i] = static_cast<char>('0' + number % 10);
    at += digits;
  };
  add("crash_");
  addNumber(int{date.year()} * 10'000 + unsigned{date.month()} * 100 + unsigned{date.day()}, 8);
  add("-");
  addNumber(clock.hours().count() * 10'000 + clock.minutes().count() * 100 + clock.seconds().count(), 6);
  add(".txt");
  return open(path, O_WRONLY | O_CREAT | O_TRUNC, 0600);
}

void WriteReport(int file, int signal, void* const* frames, int count) {
  Report report(file);
  report << "signal " << signal << " (" << sigdescr_np(signal) << ")\n";
  if (!exceptionText.Get().empty()) report << "exception: " << exceptionText.Get() << "\n";
  report << "scene " << scene << "\n\n" << extras.Get() << "\nlast lines of the log:\n";
  unsigned end = lineCount;
  for (unsigned i = end - std::min(end, kLines); i < end; ++i) report << lines[i % kLines].Get() << "\n";
  report << "\ncalls, the innermost first:\n";
  backtrace_symbols_fd(frames, count, file);
}

[[gnu::noinline]] void ReportCrash(int signal) {
  // Ends the program if names cannot be looked up: the loader's lock may be held by a thread that waits for this one.
  alarm(10);
  void* frames[64];
  int count = backtrace(frames, 64);
  // The first frames are this function and the signal's own, then the place of the fault. Further frames are return
  // addresses, which lie just behind the call, so one is subtracted.
  for (int i = 4; i < count; ++i) frames[i] = static_cast<char*>(frames[i]) - 1;
  int file = OpenFile();
  if (file >= 0) {
    WriteReport(file, signal, frames + 3, count - 3);
    close(file);
  }
  if (isDebug) WriteReport(STDERR_FILENO, signal, frames + 3, count - 3);
  alarm(0);
}

void OnSignal(int signal, siginfo_t* info, void*) {
  static std::atomic<pid_t> reporting = 0;
  pid_t first = 0;
  if (reporting.compare_exchange_strong(first, gettid()))
    ReportCrash(signal);
  else
    while (first != gettid()) pause();  // threads often fail together; only the first one reports
  // Restores the earlier handlers, so that a crash in the middle of the report ends the program too.
  for (size_t i = 0; i < std::size(kFatal); ++i) sigaction(kFatal[i], &before[i], nullptr);
  // A fault happens again when this returns. A signal that was sent must be raised again.
  if (info->si_code <= 0) raise(signal);
}

[[noreturn]] void OnTerminate() {
  if (auto exception = std::current_exception()) exceptionText.Set(TextOfException(exception));
  terminateBefore();
  std::abort();
}

}  // namespace

void CrashReports::Log(Level level, const std::string& line) {
  static const char* const names[] = {"", "info: ", "warning: "};
  console::Info("crash reports: " + (names[static_cast<int>(level)] + line));
}
void CrashReports::SetDebugMode(bool on) { isDebug = on; }
void CrashReports::SetScene(int tag) { scene = tag; }

void CrashReports::Initialise(const std::string&) {
  std::string path = files::PersistentFolder() + "/logs/";
  std::error_code failed;  // ignored: without a file, the terminal still shows the report
  std::filesystem::create_directories(path, failed);
  folder.Set(path);
}

void CrashReports::EnableExceptionHandler() {
  if (terminateBefore) return;  // the handlers are installed already: the game has restarted
  console::OnMessage().Add(&Listen);
  terminateBefore = std::set_terminate(&OnTerminate);
  // The first call loads a library, which is not allowed in a signal handler.
  void* frame;
  backtrace(&frame, 1);
  // The handler gets a stack of its own, because an overflowed one has no room.
  static char room[64 << 10];
  stack_t stack{room, 0, sizeof room};
  sigaltstack(&stack, nullptr);
  struct sigaction action {};
  action.sa_sigaction = &OnSignal;
  action.sa_flags = SA_ONSTACK | SA_SIGINFO;
  for (size_t i = 0; i < std::size(kFatal); ++i) sigaction(kFatal[i], &action, &before[i]);
}

void CrashReports::SetExtrasProvider(std::function<Extras()> provide) {
  provider = std::move(provide);
  KeepExtras();
}
