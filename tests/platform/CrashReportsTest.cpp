// Reports of processes that really crash.
#include <gtest/gtest.h>
#include <sys/wait.h>

#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <functional>
#include <stdexcept>
#include <thread>

#include "app/Types.h"
#include "engine/Console.h"
#include "engine/Device.h"
#include "engine/Files.h"
#include "engine/Frame.h"
#include "engine/SceneObject.h"
#include "engine/Types.h"

using namespace engine;

// The reports name these.
extern "C" {
// No memory lies at address 8, so the write ends in SIGSEGV. The volatile pointer keeps the
// compiler from judging the write beforehand, and noinline gives the function a stack frame of its
// own to be named by.
[[gnu::noinline]] void ReachesNowhere() {
  int* volatile nowhere = reinterpret_cast<int*>(8);
  *nowhere = 1;
}
[[gnu::noinline]] void GivesUp() { std::abort(); }
// Has to run in a thread of its own: there nobody catches the exception, so std::terminate aborts
// the process. In the test's own thread gtest could catch it.
[[gnu::noinline]] void ThrowsUnheard() { throw std::runtime_error("nobody hears this"); }
// Uses its local again after the call returns, so every level keeps its frame and the stack runs
// out.
[[gnu::noinline]] int NeverEnds(volatile int* depth) {
  volatile int here = *depth + 1;
  if (here < 0) return 0;
  return NeverEnds(&here) + here;
}
}

// Five threads fail at nearly the same moment, and a readable report has to come out all the same.
static void AllFailTogether() {
  for (int i = 0; i < 4; ++i) std::thread(&ReachesNowhere).detach();
  ReachesNowhere();
}

static void StartReporter() {
  auto* object = SceneObject::Create("Reporter");
  object->AddComponent(*FindType("CrashReporter"));
  frame::Run(0.01f);
}

TEST(CrashReportsTest, ReportNamesThePlaceAndTheDevice) {
  char path[] = "/tmp/crash-test-XXXXXX";
  std::string folder = mkdtemp(path);
  files::SetFolders(CONTENT_DIR, folder, folder + "/cache");
  app::RegisterAllTypes();
  int depth = 0;
  const struct {
    std::function<void()> crash;
    int signal;
    const char* place;
    const char* reason;
  } cases[] = {{&ReachesNowhere, SIGSEGV, "ReachesNowhere", "signal 11"},
               {&GivesUp, SIGABRT, "GivesUp", "signal 6"},
               {[] { std::thread(&ThrowsUnheard).join(); }, SIGABRT, "ThrowsUnheard", "exception: nobody hears this"},
               {[&] { NeverEnds(&depth); }, SIGSEGV, "NeverEnds", "signal 11"},
               {&AllFailTogether, SIGSEGV, "ReachesNowhere", "signal 11"}};
  for (auto& [crash, signal, place, reason] : cases) {
    SCOPED_TRACE(place);
    // With the old reports gone, the first file found below belongs to this case.
    std::filesystem::remove_all(folder + "/logs");
    pid_t child = fork();
    if (child == 0) {
      StartReporter();
      StartReporter();  // as after a restart from the menu
      console::Info("the last thing that was said by " + Device::Identifier());
      crash();
      // Reached only if nothing crashed. It leaves without the rest of the tests running a second
      // time in the child, and the parent then sees an end without a signal.
      _exit(0);
    }
    int status = 0;
    waitpid(child, &status, 0);
    EXPECT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == signal) << "the system still sees how it ended";

    auto reports = std::filesystem::directory_iterator(folder + "/logs");
    ASSERT_NE(reports, std::filesystem::directory_iterator());
    EXPECT_TRUE(reports->path().filename().string().starts_with("crash_"));
    std::string report = files::ReadText(reports->path()).value_or("");
    for (std::string part : {place, reason, "scene 3450", "the last thing that was said", "systemMemorySize: "})
      EXPECT_NE(report.find(part), report.npos) << part << " is missing in\n" << report;
    // The child said its identifier on the console just before, and the report quotes that line.
    // It must appear there without the identifier.
    EXPECT_EQ(report.find(Device::Identifier()), report.npos) << "nobody can be recognised by it";
  }
  std::filesystem::remove_all(folder);
}
