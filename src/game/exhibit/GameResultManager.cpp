/*
 * Sets up the scene after a race: racers on their exhibits, names at their heads, and after a
 * delay the view that suits the kind of race. Start copies the racers once, in the order of their
 * list, and the same index then links racer, exhibit, name and head position. Update moves the
 * names along and opens the view when the delay is over.
 */
#include "exhibit/GameResultManager.h"

#include <algorithm>

#include "core/MyExpception.h"
#include "effects/RzGFXQuality.h"
#include "engine/Types.h"
#include "exhibit/KartExhibit.h"
#include "hud/HudTools.h"
#include "hud/UIManager.h"
#include "race/RzVWorld.h"
#include "scripting/LuaUtil.h"
#include "scripting/LuaValue.h"
#include "setup/RzData.h"

using namespace engine;
using LuaSystem::LuaUtil;
using LuaSystem::LuaValue;
using enum RzGameResultSceneType;

// Of a match, in seconds; 0 for those who have not finished. Servers tell it to the scripts.
static float TimeInMatch(int playerIdx) {
  Value row = LuaValue::GetTable("RzLuaData.MatchRankResult")[playerIdx];
  // Without a finish the time stays an empty value, which is no number and so gives 0 below.
  const Value time = LuaValue::To<bool>(row["finish"]) ? row["millisecond"] : Value();
  // Milliseconds become seconds, 83500 to 83.5; the conversion comes before the division to keep
  // the fraction.
  return time.IsNumber() ? time.To<float>() / 1000 : 0;
}

// Matches have a list of their own; all other races leave theirs in the ranking.
static engine::Records<ResultRacer> FindRacers() {
  engine::Records<ResultRacer> racers;
  const RzVWorld& race = RzVWorld::Instance();
  // The kind decides which list is read. Rows of the ranking carry no team and get -1, and both
  // ways end in the same type, so the rest of the code need not tell them apart.
  RzGameResultSceneType kind = RzData::Instance().globalData.gRST;
  if (kind == GRS_SingleMatch || kind == GRS_TeamMatch || kind == GRS_SingleRank || kind == GRS_TeamRank)
    for (const auto& row : race.playerDatas)
      racers.push_back({row.playerName, row.player_data, row.teamId, TimeInMatch(row.player_idx), row.is_main_player});
  else
    for (const auto& row : race.rankArray)
      racers.push_back(
          {row.playerName, row.data, -1, row.isFinish ? static_cast<float>(row.time) / 1000 : 0, row.is_main});
  return racers;
}

void GameResultManager::Start() {
  // Comes first, as the script called next can ask for the racers and the steps below build on
  // them.
  racers = FindRacers();
  Guarded([] { LuaUtil::CallMethod("Game", "OnFinishShowResultScene"); });
  RzGFXQuality::Instance().SetLod(true);
  delayTimer_ = delayTime;
  const SceneObject* hud = scenes::FindObject("ResultInGameUI/HUD");
  inGameUI_ = hud ? hud->GetComponent<UIManager>() : nullptr;
  // This must run before HeadPositions is asked, which goes by the exhibits that are shown.
  ShowRacers();
  if (!inGameUI_ || !sceneCam) return;
  // There is one name for each place, empty where no racer stands.
  std::vector<std::string> names(rankKartShow.size());
  // Stays -1 if the player has no place here: with three exhibits and the player fifth in the
  // list, the loop never reaches that row.
  int self = -1;
  for (size_t i = 0; i < std::min(names.size(), racers.size()); ++i) {
    names[i] = racers[i].name;
    if (racers[i].isSelf) self = static_cast<int>(i);
  }
  inGameUI_->OnCreateResultName(sceneCam, HeadPositions(), names, self);
  // Update moves names only after this, so it never touches names that were not made.
  hasNames_ = true;
}

void GameResultManager::ShowRacers() {
  for (size_t i = 0; i < rankKartShow.size(); ++i) {
    KartExhibit* exhibit = rankKartShow[i];
    // A place past the end of the list, or with a racer who is not known, is hidden, and its
    // exhibit is asked for no parts.
    bool isTaken = i < racers.size() && racers[i].IsKnown();
    hud::Show(exhibit, isTaken);
    if (!exhibit || !isTaken) continue;
    const RzPlayerData& racer = racers[i].data;
    exhibit->ChangeQuality(RzGFXQuality::Instance().DefaultGFXQualityLevel() == QL_High);
    exhibit->EnableExhibitAnim(false, false);
    exhibit->UpdateAll(racer.charId, racer.kartId, racer.wheelId, racer.aerialId, racer.charSkinId, racer.charHatId,
                       racer.kartSkinId, -1);
  }
}

std::vector<Vector3> GameResultManager::HeadPositions() const {
  constexpr Vector3 kOutOfSight{0, -10000, 0};  // the names of places that nobody has taken
  std::vector<Vector3> heads;
  // Hidden exhibits get an entry too, since leaving them out would shift the later heads to the
  // wrong names.
  for (const auto& exhibit : rankKartShow) heads.push_back(hud::IsShown(exhibit) ? exhibit->GetHeadPos() : kOutOfSight);
  return heads;
}

void GameResultManager::Update() {
  if (hud::CountDown(delayTimer_) && inGameUI_) OpenView();
  // Heads are read anew in each call, so the names follow them when they move.
  if (hasNames_ && inGameUI_ && sceneCam) inGameUI_->UpdateResultName(sceneCam, HeadPositions());
}

void GameResultManager::OpenView() {
  // Needs inGameUI_, which the LAN and net cases use without a test; Update checks it before the
  // call.
  RzGameResultSceneType kind = RzData::Instance().globalData.gRST;
  bool isItemMode = Race().inGameMode == RzInGameMode::IGM_Item;
  // Matches and ranked races open a view of the scripts, which is told whether items were in play
  // and whether teams raced. LAN and net races go through the interface of the scene, and other
  // kinds open nothing.
  switch (kind) {
    case GRS_SingleMatch:
    case GRS_TeamMatch: LuaUtil::CallMethod("GotAwardView", "Show", isItemMode, kind == GRS_TeamMatch); break;
    case GRS_SingleRank:
    case GRS_TeamRank: LuaUtil::CallMethod("RankResView", "Show", isItemMode, kind == GRS_TeamRank); break;
    case GRS_LanGameServer: inGameUI_->OnHandleRaceOverLanServerGameAfterResult(); break;
    case GRS_LanGameClient: inGameUI_->OnShowLanClientGameRankingAfterResult(); break;
    case GRS_NetGame: inGameUI_->OnLuaHandleRaceOverNoAwardAfterResult(); break;
    default: break;
  }
}

static void DescribeGameResultManager() {
  Describe<ResultRacer>("ResultRacer")
      .ReadOnly("name", &ResultRacer::name)
      .ReadOnly("team", &ResultRacer::team)
      .ReadOnly("time", &ResultRacer::time)
      .ReadOnly("isSelf", &ResultRacer::isSelf)
      .Property("driver", &ResultRacer::Driver)
      .Property("isKnown", &ResultRacer::IsKnown);
  // The racers can be read but not replaced from outside, while the delay, the camera and the
  // exhibits are plain fields that can be set.
  Describe<GameResultManager>("GameResultManager", "Component")
      .Field("delayTime", &GameResultManager::delayTime)
      .Field("sceneCam", &GameResultManager::sceneCam)
      .Field("rankKartShow", &GameResultManager::rankKartShow)
      .ReadOnly("racers", &GameResultManager::racers)
      .Static("WriteName", &hud::WriteName);
}
// Being static, this hands the function over as the program loads, so no other code has to call
// it.
static const Description gameResultManagerType(&DescribeGameResultManager);
