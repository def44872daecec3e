// Functions for menu scripts about races. Scripts call them on the UguiManager.
#include "config/RzConfig.h"
#include "core/Log.h"
#include "engine/Preferences.h"
#include "engine/Types.h"
#include "engine/Widgets.h"
#include "hud/Goals.h"
#include "hud/UIManager.h"
#include "kart/Rondel.h"
#include "race/GhostBattle.h"
#include "race/MainGameManager.h"
#include "race/RzGame.h"
#include "race/RzVWorld.h"
#include "resource/InGameResManager.h"
#include "scripting/LuaUtil.h"
#include "setup/RzData.h"
#include "ui/UguiManager.h"

using engine::Arguments;
using engine::Value;
using U = mygui::UguiManager;

namespace {

MainGameManager& Manager() { return MainGameManager::Instance(); }

// ---- lessons ----

// The player's kart, wheels and driver; behaviour, physics, kart, wheels and driver of the opponent, and his roads.
using Lesson = void (*)(int kartId, int wheelId, int charId, const RzTutorialOpponent& opponent);
// Makes one script function for each lesson. The lesson is a template argument, not a captured
// value, so that StartLesson<&NewPlayer> is a plain function that the table below can take. The
// five numbers and the path must stay in the order of the fields of RzTutorialOpponent, because
// they fill it by position.
template <Lesson lesson>
void StartLesson(U&, int kartId, int wheelId, int charId, int aiId, int aiKartId, int itsKart, int itsWheels,
                 int itsDriver, const std::string& path, bool isRepeat) {
  // Set before the lesson starts, so that the lesson can read the flag or, as Register does,
  // replace it.
  Manager().isRepeatTutourial = isRepeat;
  lesson(kartId, wheelId, charId, {aiId, aiKartId, itsKart, itsWheels, itsDriver, path});
}

// The ids of the player's kart, wheels and driver go unused here and in ToolMode. They are in the
// signature because every lesson must fit the type Lesson.
void NewPlayer(int, int, int, const RzTutorialOpponent& opponent) {
  Log::LogInfo("<color=yellow>开始初阶新手</color>");
  Manager().StartNewPlayerScene(opponent);
}
void ToolMode(int, int, int, const RzTutorialOpponent& opponent) {
  Log::LogInfo("<color=yellow>开始道具新手</color>");
  Manager().StartNewPlayerScene_ToolMode(opponent);
}
void Register(int kartId, int wheelId, int charId, const RzTutorialOpponent& opponent) {
  Log::LogInfo("<color=yellow>开始注册新手</color>");
  // Replaces what StartLesson has just stored, so a registration never counts as a repeat,
  // whatever the script passed.
  Manager().isRepeatTutourial = false;
  Manager().StartRegisterTutorial(kartId, wheelId, charId, opponent);
}

// ---- the HUD of the present race; without one nothing happens ----

template <auto operation, class... A>
void OnHud(U&, A... arguments) {
  // The operation is a member function given as a template argument, and its result is dropped.
  // The types in A are either deduced, as in the lambdas below, or named in the table, as in
  // OnHud<..., bool>, where no call is there to deduce them from.
  if (UIManager* hud = UIManager::Instance()) (hud->*operation)(arguments...);
}

// Scripts call these in races only, so a missing HUD is worth a warning.
template <auto operation>
void OnNeededHud(U& facade) {
  // Only adds the warning. OnHud looks for the HUD again and does nothing without one.
  if (!UIManager::Instance()) Log::LogWarning("there is no race HUD to change");
  OnHud<operation>(facade);
}

// Works only in a race or while one is loading.
void QuitInGame(U&) {
  RzGameStateEnum state = RzGame::Instance()->GetCurGameState();
  bool isRace = state == RzGameStateEnum::GS_Loading || state == RzGameStateEnum::GS_InGame;
  // Both conditions are needed: a HUD may exist in another state, and while a race is loading
  // there may be no HUD yet.
  if (UIManager* hud = UIManager::Instance(); hud && isRace) hud->OnQuit(false);
}

// ---- results ----

Value GetGameResult(U&) { return LuaSystem::GhostBattle::FirstResult(); }

// Tells the scripts' "Game" that the race is over. Without a result the method is called with no
// argument at all, rather than with an empty one.
void OnSendGameOverData(U& facade) {
  Value result = GetGameResult(facade);
  if (result.IsNone())
    LuaSystem::LuaUtil::CallMethod("Game", "OnGameOver");
  else
    LuaSystem::LuaUtil::CallMethod("Game", "OnGameOver", result);
}

// Goal 1, 2 or 3 of the race that runs: the id of its words, and whether its star is earned. None where there is none.
Value GetGoal(U&, int which) {
  const UIManager* hud = UIManager::Instance();
  // The HUD may exist without a panel of goals, so both are checked before use.
  const StarConditionPanelCtrl* goals = hud ? hud->starConditionPanelCtrl.Get() : nullptr;
  // Goals count from 1, places from 0. The conversion to an unsigned type lets one comparison
  // refuse both ends: 3 becomes place 2 and passes, 4 becomes 3 and fails, and 0 becomes -1, which
  // wraps to a huge number and fails too.
  size_t place = static_cast<size_t>(which - 1);
  // The place must be checked before WordsOf is called with it, so the order of these conditions
  // matters.
  if (!goals || place >= 3 || goals->WordsOf(place).empty()) return {};
  return Value::ListOf({goals->WordsOf(place), goals->IsEarned(place)});
}

// ---- icons ----

engine::Function setItemSpritFunc;  // a function of the scripts, kept when the UguiManager is destroyed

// Leaves the choice of the picture to a script function, which "ItemSpritSetFunc" sets. Until
// then, or once that function is no longer alive, the image stays as it is. The shorter form in
// the table passes -1 as the type.
void SetItemSpirt(U&, int type, int id, engine::Image* img) {
  if (setItemSpritFunc.Alive()) setItemSpritFunc(type, id, img);
}

// Shows a small flame on the icon of a nitro decoration.
void OnSetItemParticle(U&, int id, engine::Image* img) {
  auto nitro = RzConfig::Instance().DecoNitroCfg.GetRzDecoNitroUnitCfg(id);
  if (!nitro || !img) return;
  // Loads the variant whose name ends in "_s": for a _bluefirePrefab of "fire" the path is
  // Effects/Prefab/fire_s.
  engine::SceneObject* source = InGameResManager::LoadPrefab("Effects/Prefab/" + nitro->_bluefirePrefab + "_s");
  if (!source) return;
  // Each call makes a new copy of the prefab.
  engine::Transform& flame = engine::Instantiate(*source)->GetTransform();
  // The parent comes first, because the position and scale set next are relative to it: 54 units
  // left of the icon's origin and 49 above it, at normal size.
  flame.SetParent(&img->GetTransform());
  flame.SetLocalPosition({-54, 49, 0});
  flame.SetLocalScale(engine::kOne);
}

void DescribeRaces() {
  using H = UIManager;
  // Lambdas that call OnHud fix an argument that scripts do not pass, such as the false for
  // OpenPodium. IsFinishedTutourial returns the stored number, not a bool. In Lua 0 counts as
  // true, so scripts must compare the value. SetItemSpirt is entered twice, with and without a
  // type, and the number of arguments tells the two apart.
  engine::Describe<U>()
      .Operation(
          "GetGameCtrlType", +[](U&) { return Manager().GameCtrlSelect(); })
      .Operation(
          "SetGameCtrlType", +[](U&, int layout) { Manager().SetGameCtrlSelect(layout); })
      .Operation(
          "IsDriverAssistEnable", +[](U&) { return Manager().DriverAssist() == 1; })
      .Operation(
          "DriverAssistEnable", +[](U&, bool on) { Manager().SetDriverAssist(on); })
      .Operation(
          "OnLuaConnectBattleServer", +[](U&, const std::string& ip, int port,
                                          uint32_t world) { LuaSystem::GhostBattle::StartClientGame(ip, port, world); })
      .Operation(
          "OnTempStartGame", +[](U&, int16_t trackId, int lapCount, int type, int aiType) {})
      .Operation("StartNewPlayerScene", &StartLesson<&NewPlayer>)
      .Operation("StartNewPlayerScene_ToolMode", &StartLesson<&ToolMode>)
      .Operation("StartRegisterTutorial", &StartLesson<&Register>)
      // These two lessons do not exist. The calls only note whether a lesson is repeated.
      .Operation(
          "StartSecondNewPlayerScene",
          +[](U&, int, int, int, bool isRepeat) {
            Log::LogInfo("StartSecondNewPlayerScene");
            Manager().isRepeatTutourial = isRepeat;
          })
      .Operation(
          "StartNewPlayerScene_V2",
          +[](U&, Arguments all) {
            Log::LogInfo("StartNewPlayerScene_V2");
            // Takes any number of arguments, of which only the last matters: a call with 5, 2 and
            // true stores true. A call without arguments stores false, and the test for that must
            // come first, since back() needs at least one.
            Manager().isRepeatTutourial = !all.empty() && all.back().Or(false);
          })
      .Operation(
          "IsFinishedTutourial", +[](U&) { return engine::Preferences::GetInt("TutourialFinish"); })
      .Operation(
          "GetInGameHUD", +[](U&) { return H::Instance() ? &H::Instance()->Owner() : nullptr; })
      .Operation(
          "IsIngameUIShow", +[](U&) { return H::Instance() != nullptr; })
      .Operation("InGameEndOperate", &OnHud<&H::OnEndOperate>)
      .Operation(
          "FinishInGame", +[](U& facade) { OnHud<&H::OnRankConfirmClick>(facade, nullptr); })
      .Operation(
          "OnHandleRaceErrorMsg",
          +[](U& facade, const std::string& msg) { OnHud<&H::OnHandleRaceErrorMsg>(facade, msg); })
      .Operation("OnHandleMatchGameRaceOver", &OnHud<&H::OnHandleMatchGameRaceOver, bool>)
      .Operation(
          "OpenPodium", +[](U& facade) { OnHud<&H::OpenPodium>(facade, false); })
      .Operation("OnHandleTeamMatchGameRaceOver", &OnHud<&H::OnHandleTeamMatchGameRaceOver, bool>)
      .Operation("OnHandleInGameRaceOverNoAward", &OnHud<&H::OnLuaHandleRaceOverNoAward>)
      .Operation("HideFinishCountDownPanel", &OnNeededHud<&H::HideFinishCountDownPanel>)
      .Operation("HideUIForGameFinish", &OnNeededHud<&H::HideUIForGameFinish>)
      .Operation("ShowIngameAfterFinish", &OnNeededHud<&H::ShowIngameAfterFinish2>)
      .Operation("ActiveInGameUI_AR", &OnNeededHud<&H::activeHudUI_AR>)
      .Operation("QuitInGame", &QuitInGame)
      .Operation("GetGameResult", &GetGameResult)
      .Operation("GetGoal", &GetGoal)
      .Operation(
          "GetBestLap", +[](U&) { return Manager().BestLapTime(); })
      .Operation(
          "ShowMood",
          +[](U&) {
            // There is no main player outside a race, and the answer is false then.
            Rondel* kart = RzVWorld::Instance().main_player;
            return kart && kart->ShowMood();
          })
      .Operation("OnSendGameOverData", &OnSendGameOverData)
      .Operation(
          "FinishInGameToMenu", +[](U&) { Manager().FinishInGameToMenu(); })
      .Operation(
          "ItemSpritSetFunc", +[](U&, engine::Function func) { setItemSpritFunc = std::move(func); })
      .Operation("SetItemSpirt", &SetItemSpirt)
      .Operation(
          "SetItemSpirt", +[](U& facade, int id, engine::Image* img) { SetItemSpirt(facade, -1, id, img); })
      .Operation("OnSetItemParticle", &OnSetItemParticle)
      .Operation(
          "CheckIsFriend", +[](U&, const std::string& uid) { return RzVWorld::CheckIsFriend(uid); });
}
// Nothing else refers to DescribeRaces, so without this object scripts would have none of the
// functions above.
const engine::Description racesForScripts(&DescribeRaces, true);

}  // namespace
