// The local kart's sounds, and how a race begins and ends for a kart.
#include "camera/CameraManager.h"
#include "effects/EffectPlayer.h"
#include "engine/Sound.h"
#include "hud/Goals.h"
#include "hud/UIManager.h"
#include "kart/CarEffect.h"
#include "kart/KartInGame.h"
#include "kart/Rondel.h"
#include "race/MainGameManager.h"
#include "race/RzData.h"
#include "race/RzGame.h"
#include "race/RzLWorld.h"

using namespace engine;
using enum RzInGameType;

void Rondel::PlaySound(std::string_view eventName) {
  if (EnableSound && IsSelf()) Sound::PostEvent(eventName, &Owner());
}

// ---- loops ----

void Rondel::InitSoundComp() {
  EnableSound = IsSelf();
  if (!EnableSound) return;
  loops_ = {{{"Play_car1_go", "Stop_car1"},
             {"Play_hum", "Stop_hum"},
             {"Play_Slide", "Stop_Slide"},
             {"Play_Spark_1", "Stop_Spark_1"},
             {"Play_Spark_2", "Stop_Spark_2"}}};
  if (!kartArt || kartArt->EngineSoundRes.empty()) return;
  const std::string& name = kartArt->EngineSoundRes;
  loops_[0] = {"Play_car_" + name, "Stop_car_" + name};
  loops_[1] = {"Play_car_Hum_" + name, "Stop_car_Hum_" + name};
}

void Rondel::SetLoop(Loop which, bool on) {
  SoundLoop& loop = loops_[static_cast<size_t>(which)];
  if (loop.play.empty() || std::exchange(loop.on, on) == on) return;
  PlaySound(on ? loop.play : loop.stop);
}

void Rondel::StartEngineSound() { SetLoop(Loop::Engine, true); }

void Rondel::SetKartEngineHumState(bool on) {
  if (!mainplayer_race_start) SetLoop(Loop::Hum, on);
  if (kartArt && carEffect) kartArt->OnBeginEngine(on, carEffect->speedUpL, carEffect->speedUpR);
}

void Rondel::PlayBrakeSound(bool on) {
  if (std::exchange(isBrakeSound, on) != on) PlaySound(on ? "Play_car_brake" : "Stop_car_brake");
}

void Rondel::OnGameExit() {
  for (size_t i = 0; i < loops_.size(); ++i) SetLoop(static_cast<Loop>(i), false);
  loops_ = {};
  for (const char* name : {"Stop_car1", "Stop_hum", "Stop_Slide", "Stop_Spark_1", "Stop_Spark_2",
                           "Stop_ui_Wrong_Direction_Siren_Loop", "Stop_Rolling", "Stop_BGM_Star", "Stop_PoliceSiren",
                           "Stop_Item_ElectricBang_inUse", "Stop_item_bomb_hold_loop"})
    PlaySound(name);
}

// ---- start ----

void Rondel::OnStartRace() {
  if (!IsSelf()) return;
  if (EnableSound) {
    SetLoop(Loop::Hum, false);
    if (kartArt)
      kartArt->StopBeginEngine(carEffect ? carEffect->speedUpL.Get() : nullptr,
                               carEffect ? carEffect->speedUpR.Get() : nullptr);
    mainplayer_race_start = true;
  }
  const RzWorldGlobalCfg& limits = RzConfig::Instance().WorldGlobalCfg;
  int grade = 0;
  for (float limit : {limits.begin_param_1, limits.begin_param_2, limits.begin_param_3, limits.begin_param_4}) {
    if (beginEngineValue <= limit) return EventOnBeginEffectUse.Raise(grade);
    ++grade;
  }
}

// ---- finish ----

void Rondel::OnSelfFinishRace() {
  UIManager* hud = CachedUIManager();
  if (IsSelf() && camMgr) {
    camMgr->FinishLookBack(true);
    PlaySound("Play_BGM_WinRace");
    PlaySound("Play_Firework_Loop");
    if (hud) hud->OnSelfFinishRace();
    float best = Race().lastBestScore, time = MainGameManager::Instance().AllLapTime();
    bool isRecord = best == 0 || (best > 0 && best > time);
    // OnHandleGameFinish calls this, too: for a player who has not finished, and a second time for one who has.
    if (hud && isRecord && cur_lap >= Race().totalLap && !std::exchange(recordShown_, true)) hud->ShowBestRecord(time);
    SetSlowVB(false);
  }
  if (Race().inGameType == IGT_Wan && Race().iGameSubType == RzInGameSubType::IGST_Normal && kartArt)
    kartArt->PlayWinAnim(true);
  kart_status = 0;
  if (IsSelf()) Race().isMainRoleFinished = true;
  SceneObject* art = scenes::FindObject("/ArtRoot");
  if (Transform* gate = art ? art->GetTransform().Find("Effect_start") : nullptr) gate->Owner().SetActive(true);
}

void Rondel::OnHandleGameFinish() {
  const bool hasFinished = cur_lap >= Race().totalLap;
  if (!IsSelf()) {
    if (!hasFinished && kartArt) kartArt->PlayLoseAnim(false);
    return;
  }
  PlaySound("Stop_All_exept_bgm");
  if (Race().inGameType == IGT_Wan) return ShowResult(hasFinished);
  OnSelfFinishRace();
  if (!hasFinished) Race().isMainRoleFinished = false;
  PlaySound("LastRound_clear");
  const UIManager* hud = CachedUIManager();
  // A race without star conditions is won by finishing it.
  const StarConditionPanelCtrl* stars = hud ? hud->starConditionPanelCtrl : nullptr;
  bool isExam = Race().iGameSubType == RzInGameSubType::IGST_Exam;
  bool ok = !stars || (isExam ? stars->IsAllConditionOK() : stars->IsConditionOK());
  bool won = Race().singleGameMode == RzSingleGameMode::SubMode_Drift
                 ? ok
                 : (hud && hud->IsInTutourial) || (Race().isMainRoleFinished && ok);
  ShowResult(won);
  EventOnFinishGame.Raise(won);
}

void Rondel::ShowResult(bool won) {
  if (!won) PlaySound("Play_BGM_LoseRace");
  if (!kartArt) return;
  if (won)
    kartArt->PlayWinAnim(true);
  else
    kartArt->PlayLoseAnim(true);
}

void Rondel::PlayCelebrateAnim() {
  if (kartArt) kartArt->PlayCelebrateAnim();
  SayIfSelf(ROLE_CELEBRATE);
}

Bytes Rondel::GetGhost() {
  ByteReader in(RzLWorld::Instance().GetCommBuffer());
  auto drive = in.ReadBytes(in.ReadCount<int32_t>(1));
  return {drive.begin(), drive.end()};
}

// ---- what lessons do to it ----

static void TellSimulation(RzInputEvt event, int kart, int data) {
  if (Race().inGameType == IGT_Single || Race().inGameType == IGT_LevelSingle)
    RzGame::Instance()->AddInputEvent(static_cast<int>(event), kart, data);
}
void Rondel::DoTeleport() {
  if (IsSelf()) TellSimulation(RzInputEvt::IE_TELEPORT, player_idx, 0);
}
void Rondel::DoShutdown() {
  if (!IsSelf()) TellSimulation(RzInputEvt::IE_SHUTDOWN, player_idx, 0);
}
void Rondel::AddTutorialTool(int toolid) { TellSimulation(RzInputEvt::IE_TOOL, player_idx, toolid); }
