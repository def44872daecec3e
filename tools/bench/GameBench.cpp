// Whole races of eight karts, with HUD, effects and sounds. Frames are measured up to the driver, which gets all calls
// but draws nothing.
#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <ctime>
#include <filesystem>

#include "app/Program.h"
#include "bench/Allocations.h"
#include "config/ConfigHelper.h"
#include "devtools/MemoryProfile.h"
#include "effects/EffectPlayer.h"
#include "engine/Files.h"
#include "engine/Frame.h"
#include "engine/Graphics.h"
#include "engine/Preferences.h"
#include "hud/UIManager.h"
#include "kart/Rondel.h"
#include "race/GhostBattle.h"
#include "race/RzGame.h"
#include "race/RzVWorld.h"
#include "setup/RzData.h"

using namespace engine;

namespace {

constexpr float kFrame = 1.0f / 60;

// Nothing is drawn as long as this exists.
struct IdleDriver {
  IdleDriver() {
    glClear = [](GLbitfield) {};
    glDrawArrays = [](GLenum, GLint, GLsizei) {};
    glDrawElements = [](GLenum, GLsizei, GLenum, const void*) {};
    glDrawElementsInstanced = [](GLenum, GLsizei, GLenum, const void*, GLsizei) {};
  }
  ~IdleDriver() {
    glClear = clear, glDrawArrays = arrays, glDrawElements = elements, glDrawElementsInstanced = instanced;
  }
  decltype(glClear) clear = glClear;
  decltype(glDrawArrays) arrays = glDrawArrays;
  decltype(glDrawElements) elements = glDrawElements;
  decltype(glDrawElementsInstanced) instanced = glDrawElementsInstanced;
};

// Processor time of this thread, which does not depend on what else the machine does.
double MillisecondsSpent() {
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) * 1e-6;
}

bool RunUntil(bool (*condition)()) {
  for (int i = 0; i < 6000; ++i) {
    if (condition()) return true;
    frame::Run(kFrame);
  }
  return false;
}

bool InMenu() { return scenes::FindObject("TitleView") != nullptr; }
bool InRace() { return RzData::Instance().ingameData.inGameState == RzInGameState::IGS_Running; }

void PlayEveryEffect() {
  for (const auto& kart : RzVWorld::Instance().AllKartInGame())
    for (auto* effect : kart->Owner().GetComponentsInChildren<EffectPlayer>(true)) {
      effect->Play();
      frame::Run(0);
      effect->Stop();
    }
}

// Measures a minute of a race in which the computer drives the player's kart.
void Measure(benchmark::State& state, const std::string& name) {
  constexpr int kFrames = 3600;
  std::vector<double> times;
  times.reserve(kFrames);
  uint64_t asked = 0, triangles = 0;
  int asking = 0, mostTriangles = 0, mostCalls = 0;
  for (int i = 0; i < kFrames; ++i) {
    uint64_t before = allocations;
    double start = MillisecondsSpent();
    frame::Run(kFrame);
    times.push_back(MillisecondsSpent() - start);
    asked += allocations - before;
    asking += allocations != before;
    triangles += static_cast<uint64_t>(drawStatistics.triangles);
    mostTriangles = std::max(mostTriangles, drawStatistics.triangles);
    mostCalls = std::max(mostCalls, drawStatistics.drawCalls);
  }
  std::sort(times.begin(), times.end());
  auto tell = [&](const char* what, double value) { state.counters[name + "_" + what] = value; };
  tell("karts", static_cast<double>(RzVWorld::Instance().AllKartInGame().size()));
  tell("ms", times[kFrames / 2]);
  tell("ms_of_slow_frames", times[kFrames * 99 / 100]);
  tell("most_calls", mostCalls);
  tell("triangles", static_cast<double>(triangles) / kFrames);
  tell("most_triangles", mostTriangles);
  tell("allocations", static_cast<double>(asked));
  tell("allocating_frames", asking);
}

// Draws with the driver, as fast as possible.
double PicturesPerSecond() {
  constexpr int kPictures = 300;
  auto start = std::chrono::steady_clock::now();
  for (int i = 0; i < kPictures; ++i) frame::Run(kFrame);
  glFinish();
  return kPictures / std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// The race menu's first race of three laps with items on a course. Before those of the career, drivers may talk, and
// time stands still.
int SectionOn(int course) {
  int id = 0;
  while (auto section = LuaSystem::ConfigHelper::GetSectionById(id)) {
    if (section->sectionInfo.starts_with("Race_") && section->sectionTrackId == course && section->lap == 3) return id;
    ++id;
  }
  throw std::runtime_error("the race menu has no race on course " + std::to_string(course));
}

// One iteration for each course.
void RacesOfEight(benchmark::State& state) {
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  setenv("ALSOFT_DRIVERS", "null", 0);
  std::string folder = std::filesystem::temp_directory_path() / "rondel-bench";
  files::SetFolders("", folder + "/data", folder + "/cache");
  Preferences::SetInt("CoverVideo", 1);  // the intro has been seen
  app::Start("launch");
  int course = 0;
  for (auto _ : state) {
    if (!RunUntil(InMenu)) return state.SkipWithError("there is no menu");
    const std::string name = LuaSystem::ConfigHelper::GetTrackById(course)->trackLevelName;
    double start = MillisecondsSpent();
    MemoryProfile::Dump();
    state.counters["Menu_ms_of_memory_report"] = MillisecondsSpent() - start;
    LuaSystem::GhostBattle::StartInstanceGame(SectionOn(course++));
    if (!RunUntil(InRace)) return state.SkipWithError("no race begins");
    RzGame::Instance()->AddInputEvent(static_cast<int>(RzInputEvt::IE_START_MANAGED), 0, 0);
    RzGame::Instance()->OnInput(100, 0);
    PlayEveryEffect();
    {
      IdleDriver idle;
      for (int i = 0; i < 600; ++i) frame::Run(kFrame);
      Measure(state, name);
    }
    state.counters[name + "_pictures"] = PicturesPerSecond();
    UIManager::Instance()->OnQuit(false);
    RunUntil([] { return !InRace(); });
  }
  app::Stop();
  std::filesystem::remove_all(folder);
}
BENCHMARK(RacesOfEight)->Iterations(6)->Unit(benchmark::kMillisecond)->UseRealTime();

}  // namespace
