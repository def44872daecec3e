/*
 * Holds two separate helpers of a race. The first counts down, while the race runs, to a moment
 * before the track's road collapses, enables a component, and after a second countdown switches
 * its own object off. The second adds up the configuration rows behind a player's kart and writes
 * the sums, and in another call a kart's counters, into child texts found by name.
 */
#include "hud/RaceTools.h"

#include "config/ConfigHelper.h"
#include "engine/Time.h"
#include "engine/Types.h"
#include "hud/HudTools.h"
#include "hud/UIManager.h"
#include "kart/Rondel.h"
#include "setup/RzData.h"

using namespace engine;

// ---- before the road breaks ----

void DelayEnableSomething::Start() {
  // The wait ends timeDelay seconds before the collapse: a time of 30 with a delay of 3 gives 27.
  // An unknown track or a negative time leaves the timer empty, and Update then enables nothing.
  auto track = LuaSystem::ConfigHelper::GetTrackById(Race().trackId);
  if (track && track->roadCollapseTime >= 0) timer = track->roadCollapseTime - timeDelay;
}

void DelayEnableSomething::Update() {
  // From here on just the hiding is timed, whether or not the race is still running.
  if (isEnable) {
    if (hud::CountDown(timerToHide)) Owner().SetActive(false);
    return;
  }
  const UIManager* hud = UIManager::Instance();
  // Without a HUD there is no countdown to wait for, so the state of the race decides alone.
  bool runs = Race().inGameState == RzInGameState::IGS_Running && !(hud && hud->IsInCountDown);
  if (!timer || !runs) return;
  *timer -= Time::deltaTime;
  if (*timer > 0 || !obj) return;
  obj->SetEnabled(true);
  isEnable = true;
  // Hides about half a second after the collapse, as timeDelay seconds are still left at this
  // point.
  timerToHide = timeDelay + 0.5f;
}

// ---- values of a kart ----

void DebugPanel::Show(const char* name, const std::string& value) {
  // A name without a child is passed over, so a panel may hold texts for just some of the values.
  if (Transform* found = GetTransform().Find(name)) hud::Write(found->GetComponent<Text>(), value);
}

void DebugPanel::RefreshKartData(const RzPlayerData& player) {
  const RzConfig& tables = RzConfig::Instance();
  RzKartUnitCfg sum;
  auto add = [&sum](const auto& row) {
    if (row) row->AddTo(sum);
  };
  if (player.isAIPlayer) {
    add(tables.AIKartCfg.GetRzKartUnitCfg(player.aiKartId));
  } else {
    add(tables.KartCfg.GetRzKartUnitCfg(player.kartId));
    add(tables.WheelParamCfg.GetRzKartUnitCfg(player.wheelId));
    add(tables.CharParamCfg.GetRzKartUnitCfg(player.charId));
    // The lists are read in pairs up to the end of the shorter one, and a row is added as often as
    // its count says: 3 adds it three times, 0 not at all.
    for (size_t i = 0; i < std::min(player.strenDataId.size(), player.strenDataCount.size()); ++i)
      for (int n = 0; n < player.strenDataCount[i]; ++n)
        add(tables.StrengthDataCfg.GetRzKartUnitCfg(player.strenDataId[i]));
  }
  auto text = [](float value) { return Value(value).ToText(); };
  using Row = RzKartUnitCfg;
  // Pairs the name of a child text with the member it shows, so another single value needs just
  // one more line here.
  static constexpr std::pair<const char*, float Row::*> kValues[] = {{"min_speed_angle", &Row::min_speed_angle},
                                                                     {"max_speed_angle", &Row::max_speed_angle},
                                                                     {"slide_angle", &Row::slide_angle},
                                                                     {"drift_angle", &Row::drift_angle},
                                                                     {"drift_inner_angle", &Row::drift_inner_angle},
                                                                     {"drift_outer_angle", &Row::drift_outer_angle},
                                                                     {"drift_start_angle", &Row::drift_start_angle},
                                                                     {"drift_nitro_speed", &Row::drift_nitro_speed},
                                                                     {"suv", &Row::suv},
                                                                     {"traction", &Row::traction},
                                                                     {"wind_break", &Row::wind_break},
                                                                     {"wind_broken_angle", &Row::wind_broken_angle},
                                                                     {"wind_broken_dist", &Row::wind_broken_dist}};
  for (auto [name, value] : kValues) Show(name, text(sum.*value));
  Show("drift_boost_angle", text(sum.first_drift_boost_angle) + "/" + text(sum.second_drift_boost_angle));
  Show("boost_time", text(sum.first_boost_time) + "/" + text(sum.second_boost_time));
}

void DebugPanel::UpdateInGameData(const Rondel* kart) {
  if (!kart) return;
  // The first pair fixes the type for the whole list, so the score is cast to int to fit.
  for (auto [name, value] : {std::pair{"collisionNum", kart->i_collisionNum},
                             {"blueNum", kart->i_blueNum},
                             {"redNum", kart->i_redNum},
                             {"pofengNum", kart->i_pofengNum},
                             {"respawnNum", kart->i_respawnNum},
                             {"driftScore", static_cast<int>(kart->kartDriftScore)}})
    Show(name, std::to_string(value));
}

static void DescribeRaceTools() {
  Describe<DelayEnableSomething>("DelayEnableSomething", "Component")
      .Field("timeDelay", &DelayEnableSomething::timeDelay)
      .Field("obj", &DelayEnableSomething::obj);
  Describe<DebugPanel>("DebugPanel", "Component")
      .Operation("RefreshKartData", &DebugPanel::RefreshKartData)
      .Operation("UpdateInGameData", &DebugPanel::UpdateInGameData);
}
static const engine::Description raceTools(&DescribeRaceTools);
