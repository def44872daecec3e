/*
 * Settings are written to the preferences at every change and read back when the one instance is
 * made. Lap times gather per racer in lastGameScore; best lap, finish time and recorded score are
 * derived from it, so it has to be cleared between races.
 */
#include "race/MainGameManager.h"

#include <algorithm>
#include <numeric>

#include "engine/Preferences.h"
#include "engine/SceneLoading.h"
#include "engine/Types.h"
#include "setup/RzData.h"

using engine::Preferences;

MainGameManager& MainGameManager::Instance() {
  static auto* instance = new MainGameManager;
  return *instance;
}

// ---- settings ----

static void Store(const char* key, int value) {
  Preferences::SetInt(key, value);
  Preferences::Save();
}

// Going through the setters also writes the values back, normalised: a stored DriverAssist of 2
// becomes 0.
MainGameManager::MainGameManager() : gameCtrlSelect(Preferences::GetInt("CtrlSelect", 1)) {
  SetDriverAssist(Preferences::GetInt("DriverAssist"));
  SetToolPos(Preferences::GetInt("ToolPos"));
}
void MainGameManager::SetGameCtrlSelect(int layout) { Store("CtrlSelect", gameCtrlSelect = layout); }
void MainGameManager::SetDriverAssist(int on) { Store("DriverAssist", driverAssist = on == 1); }
void MainGameManager::SetToolPos(int position) { Store("ToolPos", toolPos = position); }

// ---- lap times ----

void MainGameManager::RecordSingleLapScore(int idx, float useTime, int lap) {
  // Laps count from 0, so with three laps 0, 1 and 2 are kept and 3 is ignored.
  if (lap == Race().totalLap) return;
  std::vector<float>& laps = lastGameScore[idx];
  if (laps.empty()) laps.reserve(static_cast<size_t>(std::max(Race().totalLap, 1)));
  // A known lap is overwritten, which lets the lap being driven be updated again and again; a new
  // one goes to the end.
  if (lap >= 0 && lap < static_cast<int>(laps.size()))
    laps[static_cast<size_t>(lap)] = useTime;
  else
    laps.push_back(useTime);
}

void MainGameManager::UpdateAllLapTime(int idx, int cur_lap, float race_time) {
  allLapTime = race_time;
  bestLapTime = 0;
  auto racer = lastGameScore.find(idx);
  if (racer == lastGameScore.end() || racer->second.empty() || cur_lap < 1) return;
  const std::vector<float>& laps = racer->second;
  // Leaves out the lap being driven: with 31, 29.5 and 4.2 seconds and cur_lap 2, the best is
  // 29.5. A negative cur_lap would turn huge in this cast, hence the check above.
  const size_t finished = std::min(laps.size(), static_cast<size_t>(cur_lap));
  bestLapTime = *std::min_element(laps.begin(), laps.begin() + static_cast<std::ptrdiff_t>(finished));
}

float MainGameManager::GetPlayerFinishTime(int idx) const {
  auto racer = lastGameScore.find(idx);
  return racer == lastGameScore.end() ? 0 : std::accumulate(racer->second.begin(), racer->second.end(), 0.0f);
}

void MainGameManager::ResetLastGameScore() {
  lastGameScore.clear();
  lapCount = 0;
}

void MainGameManager::RecordScore(int idx) {
  allTime = GetPlayerFinishTime(idx) * 1000;
  ++allIndex;
}

// ---- for the menus ----

// A resource may be a folder that has the sprite, or the sprite itself.
static engine::Sprite* PackedSprite(const std::string& resourceName, const std::string& name) {
  auto* inFolder = engine::resources::Load<engine::Sprite>(resourceName + "/" + name);
  // The added slashes make whole path parts match: "ui/kart" may itself be "kart", but "ui/gokart"
  // may not.
  const bool mayBeItself = ("/" + resourceName).ends_with("/" + name);
  return inFolder || !mayBeItself ? inFolder : engine::resources::Load<engine::Sprite>(resourceName);
}

engine::Sprite* MainGameManager::GetSpriteByName(const std::string& resourceName, const std::string& name) {
  auto [found, isNew] = alreadyLoadSprite.try_emplace(name);
  if (isNew) found->second = PackedSprite(resourceName, name);
  return found->second;
}

// `z` is a step, not a position; from the initial 0, a step of 1 lands on 2.5.
void MainGameManager::updateKart3DZPos(float z) { kart3DZPos = std::clamp(kart3DZPos + z, 2.5f, 15.0f); }

void MainGameManager::HideHighLight() {
  if (highLightElement) engine::Call(engine::Value(highLightElement.Get()), "HideHighLight", {});
}
