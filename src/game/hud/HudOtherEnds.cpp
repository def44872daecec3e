// Ends of races that the menus know but do not ask for yet: training runs, watched races, and shorter ways out.
#include "core/App.h"
#include "engine/SceneLoading.h"
#include "engine/Time.h"
#include "engine/Types.h"
#include "hud/HudTools.h"
#include "hud/ScorePanels.h"
#include "hud/UIManager.h"
#include "race/GhostBattle.h"
#include "race/MainGameManager.h"
#include "race/RzVWorld.h"
#include "scripting/LuaUtil.h"
#include "scripting/LuaValue.h"
#include "scripting/SoundManager.h"
#include "setup/RzData.h"
#include "ui/EventTriggerListener.h"
#include "ui/UIHelper.h"

using namespace engine;
using namespace hud;
using LuaSystem::LuaUtil;
using LuaSystem::LuaValue;

// Training and watched races each have a method that shows a panel and wires its button, and
// another that leaves when the button is clicked. OnQuitDirect and OnClickFinishBtn leave without
// such a panel. GetSelfRaceTime asks the script table through GetResult_LuaData first and falls
// back on the race's own results.
void UIManager::OnHandleTrainingGameRaceOver(float time, float record) {
  OnEndOperate();
  if (!trainingResPaneCtrl) return;
  // The click keeps a Ref and tests it, so it does nothing once the HUD is gone.
  auto leave = [self = Ref<UIManager>(this)](SceneObject* clicked) {
    if (self) self->OnTrainingResPanelClick(clicked);
  };
  UIHelper::SetClick(trainingResPaneCtrl->btnContinue, leave, {}, true);
  trainingResPaneCtrl->SetScore(time, record);
  Show(trainingResPaneCtrl, true);
}
void UIManager::OnTrainingResPanelClick(SceneObject* clicked) {
  Show(trainingResPaneCtrl, false);
  OnRankConfirmClick(clicked);
}

void UIManager::OnHandleWatchOver() {
  Show(watchPanel, true);
  if (!watchPanel || !watchPanelBtnContinue) return;
  mygui::EventTriggerListener::Get(watchPanelBtnContinue.Get(), true)->onClick = [this](SceneObject* clicked) {
    OnWatchContinueClick(clicked);
  };
}
void UIManager::OnWatchContinueClick(SceneObject*) {
  if (App::uiManager) MainGameManager::Instance().FinishInGameToMenu();
}

// The panel is taken by value because the routine outlives the call: its own copy lasts through
// the wait.
Routine UIManager::DelayShowPanel(Ref<SceneObject> panel, float time) {
  co_yield Seconds(time);
  HideFinishCountDownPanel();
  Show(panel, true);
  App::soundManager->PlayMenuMainMusic("Stop_BGM");
  App::soundManager->PlayMenuMainMusic("Play_BGM_ScoreBoard");
}

void UIManager::OnQuitDirect() {
  Post("LastRound_clear");
  // The time scale is global. A pause leaves it at 0, and the next scene would stand still.
  Time::timeScale = 1;
  RzLuaMenuType menu = Race().GetCSharpMenuType();
  if (menu == RzLuaMenuType::ModelMatch) LuaUtil::CallMethod("MatchControl", "OnQuitMatchGame");
  if (menu == RzLuaMenuType::ModelLanGm) LuaUtil::CallMethod("CreateroomControl", "OnLanRaceOver");
  LuaSystem::GhostBattle::OnQuit();
  MainGameManager::Instance().ChangeToStartScene();
}

void UIManager::OnClickFinishBtn(SceneObject*) {
  if (Race().GetCSharpMenuType() == RzLuaMenuType::ModelLanGm) LuaUtil::CallMethod("MatchControl", "OnQuitMatchGame");
  FinishInGameToMenu();
}

void UIManager::GotoGameResultScene(const std::string& toScene) { loadGameResult = scenes::Load(toScene); }

// Differs from 0, which GetSelfRaceTime returns when there is no result at all.
static constexpr float kNotFinished = -1;

// True means that the table has a row for idx, not that the racer has finished; is_finish tells
// that.
bool UIManager::GetResult_LuaData(int idx, float& race_time, bool& is_finish) {
  race_time = 0;
  is_finish = false;
  const Value row = LuaValue::GetTable("RzLuaData.MatchRankResult")[idx];
  if (row.IsNone()) return false;
  is_finish = LuaValue::To<bool>(row["finish"]);
  // The scripts count in milliseconds: 83250 becomes 83.25 seconds.
  race_time = is_finish ? static_cast<float>(LuaValue::To<uint32_t>(row["millisecond"])) * 0.001f : kNotFinished;
  return true;
}

// In matches the scripts have the result; in all other races the race itself has it.
float UIManager::GetSelfRaceTime() const {
  int self = RzVWorld::Instance().GetLocalIdx();
  float time = 0;
  if (bool isFinish = false; GetResult_LuaData(self, time, isFinish)) return time;
  const engine::Records<RzKartResult>& results = Race().resultData.result;
  // The test for a negative index must come before the cast, which would turn it into a huge one.
  if (self < 0 || self >= static_cast<int>(results.size())) return 0;
  const RzKartResult& own = results[static_cast<size_t>(self)];
  return own.is_finish_race ? own.kart_race_time : kNotFinished;
}

// Each method is registered under a fixed string, so renaming the method alone does not change the
// name it is called by.
static const Description otherEndOperations(
    [] {
      using U = UIManager;
      Describe<U>()
          .Operation("OnTrainingResPanelClick", &U::OnTrainingResPanelClick)
          .Operation("OnWatchContinueClick", &U::OnWatchContinueClick)
          .Operation("OnClickFinishBtn", &U::OnClickFinishBtn)
          .Operation("OnQuitDirect", &U::OnQuitDirect);
    },
    true);
