// The local kart's sounds, and how a race begins and ends for a kart.
#include "effects/EffectPlayer.h"
#include "engine/Sound.h"
#include "kart/CarEffect.h"
#include "kart/KartInGame.h"
#include "kart/RaceDisplay.h"
#include "kart/RaceShown.h"
#include "kart/Rondel.h"
#include "setup/RzData.h"

using namespace engine;
using enum RzInGameType;

// Others are heard from where they are, by the sounds that there are for it.
void Rondel::PlaySound(std::string_view eventName) {
  // The flag of the main player decides for all karts, not the flag of the kart that makes the
  // sound. Without a main player nothing is held back here.
  const Rondel* self = ShownRace().main_player;
  if (self && !self->EnableSound) return;
  // For another kart "Play_hum" turns into "Far_Play_hum", which is posted if the sound system
  // knows it. Ghosts stay silent.
  if (IsSelf()) {
    Sound::PostEvent(eventName, &Owner());
  } else if (std::string far = "Far_" + std::string(eventName); !isGhostPlayer && Sound::Knows(far)) {
    Sound::PostEvent(far, &Owner());
  }
}

// ---- loops ----

void Rondel::InitSoundComp() {
  EnableSound = IsSelf();
  // SetLoop uses the Loop value as an index into this table, so the entries must stay in the order
  // of that enum.
  loops_ = {{{"Play_car1_go", "Stop_car1"},
             {"Play_hum", "Stop_hum"},
             {"Play_Slide", "Stop_Slide"},
             {"Play_Spark_1", "Stop_Spark_1"},
             {"Play_Spark_2", "Stop_Spark_2"},
             {"Play_Wind", "Stop_Wind"},
             {"Play_Ice", "Stop_Ice"},
             {"Play_Ice_Slide", "Stop_Ice_Slide"},
             {"Play_Hover", "Stop_Hover"},
             {"Play_car_brake", "Stop_car_brake"}}};
  if (!kartArt || kartArt->EngineSoundRes.empty()) return;
  const std::string& name = kartArt->EngineSoundRes;
  // A kart with its own engine sound replaces the first two entries: the name "v8" gives
  // "Play_car_v8" and "Play_car_Hum_v8".
  loops_[0] = {"Play_car_" + name, "Stop_car_" + name};
  loops_[1] = {"Play_car_Hum_" + name, "Stop_car_Hum_" + name};
}

void Rondel::SetLoop(Loop which, bool on) {
  SoundLoop& loop = loops_[static_cast<size_t>(which)];
  // Asking for the state that a loop already has posts nothing, so callers may repeat themselves
  // in each frame. An entry without a name is left alone.
  if (loop.play.empty() || std::exchange(loop.on, on) == on) return;
  PlaySound(on ? loop.play : loop.stop);
}

void Rondel::StartEngineSound() { SetLoop(Loop::Engine, true); }

void Rondel::SetKartEngineHumState(bool on) {
  // Once the local kart's race has started, the hum is no longer switched from here; the effects
  // at the exhausts still are.
  if (!mainplayer_race_start) SetLoop(Loop::Hum, on);
  if (kartArt && carEffect) kartArt->OnBeginEngine(on, carEffect->speedUpL, carEffect->speedUpR);
}

void Rondel::PlayBrakeSound(bool on) { isBrakeSound = on; }

void Rondel::OnGameExit() {
  StopKartSound();
  CleanAllSound();
}

void Rondel::StopKartSound() {
  for (size_t i = 0; i < loops_.size(); ++i) SetLoop(static_cast<Loop>(i), false);
  // With the names gone, SetLoop does nothing until InitSoundComp fills the table again, so a late
  // call cannot start a loop anew.
  loops_ = {};
}

// These stops go past the table and its on flags, so they also reach sounds that SetLoop does not
// keep track of.
void Rondel::CleanAllSound() {
  for (const char* name : {"Stop_car1", "Stop_hum", "Stop_Slide", "Stop_Spark_1", "Stop_Spark_2",
                           "Stop_ui_Wrong_Direction_Siren_Loop", "Stop_Rolling", "Stop_BGM_Star", "Stop_PoliceSiren",
                           "Stop_Item_ElectricBang_inUse", "Stop_item_bomb_hold_loop"})
    PlaySound(name);
}

// ---- start ----

void Rondel::OnStartRace() {
  // Any other kart gets its table and its engine loop at this point and is done; the start boost
  // below concerns the local kart.
  if (!IsSelf()) return InitSoundComp(), StartEngineSound();
  if (EnableSound) {
    SetLoop(Loop::Hum, false);
    if (kartArt)
      kartArt->StopBeginEngine(carEffect ? carEffect->speedUpL.Get() : nullptr,
                               carEffect ? carEffect->speedUpR.Get() : nullptr);
    mainplayer_race_start = true;
  }
  const RzWorldGlobalCfg& limits = RzConfig::Instance().WorldGlobalCfg;
  int grade = 0;
  // The first limit that the value does not exceed gives the grade. With limits of 0.2, 0.5, 0.8
  // and 1, a value of 0.6 raises grade 2; a value above the last limit raises nothing.
  for (float limit : {limits.begin_param_1, limits.begin_param_2, limits.begin_param_3, limits.begin_param_4}) {
    if (beginEngineValue <= limit) return EventOnBeginEffectUse.Raise(grade);
    ++grade;
  }
}

// ---- finish ----

bool Rondel::HasPassed() const {
  // Without a HUD the goals count as reached. In drift mode they decide alone; otherwise a lesson
  // passes at once, and a race also needs the finish.
  const RaceDisplay* hud = CachedUIManager();
  bool ok = !hud || hud->HasReachedGoals();
  if (Race().singleGameMode == RzSingleGameMode::SubMode_Drift) return ok;
  return (hud && hud->IsInTutourial) || (Race().isMainRoleFinished && ok);
}

// After the finish a driver is glad, unless he came last or behind the first three. A lesson is not about places.
bool Rondel::IsGlad() const {
  constexpr int kMedals = 3;
  if (const RaceDisplay* hud = CachedUIManager(); hud && hud->IsInTutourial) return true;
  auto racers = static_cast<int>(ShownRace().AllKartInGame().size());
  // Six racers give a limit of 3, three give 2, and a single one gives 1, so who drives alone is
  // not counted as last.
  return HasPassed() && kartRank <= std::clamp(racers - 1, 1, kMedals);
}

void Rondel::OnSelfFinishRace() {
  const bool hasFinished = cur_lap >= Race().totalLap;
  if (IsSelf() && camMgr) {
    camMgr->FinishLookBack(true);
    for (const auto& kart : ShownRace().AllKartInGame())
      if (kart && kart->carEffect) kart->carEffect->EndRush();
    if (RaceDisplay* hud = CachedUIManager()) hud->OnSelfFinishRace();
    SetSlowVB(false);
  }
  if (!IsSelf() && Race().inGameType == IGT_Wan && Race().iGameSubType == RzInGameSubType::IGST_Normal && kartArt)
    kartArt->PlayWinAnim(true);
  kart_status = 0;
  if (IsSelf()) {
    PlayBrakeSound(false);  // its button is hidden now, and cannot tell when it is let go
    // This must be set before IsGlad is asked below, since HasPassed reads it.
    Race().isMainRoleFinished = true;
    if (hasFinished) ShowResult(Race().inGameType == IGT_Wan || IsGlad());
  }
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
  // In this type of race the laps alone decide the result; rank and goals are not asked.
  if (Race().inGameType == IGT_Wan) return ShowResult(hasFinished);
  OnSelfFinishRace();
  // OnSelfFinishRace has just marked the race as finished. For a driver who still had laps to go
  // this is taken back before IsGlad and HasPassed read it.
  if (!hasFinished) Race().isMainRoleFinished = false;
  PlaySound("LastRound_clear");
  ShowResult(IsGlad());
  EventOnFinishGame.Raise(HasPassed());
}

// The driver cheers or sulks each time; music and voice come once, at the line or when the race ends without him.
void Rondel::ShowResult(bool isGlad) {
  // The flag is set by the first call, so a second one, as when OnHandleGameFinish follows the
  // finish line, repeats the animation without music.
  const bool isNews = !std::exchange(resultHeard_, true);
  if (isNews) {
    PlaySound(isGlad ? "Play_BGM_WinRace" : "Play_BGM_LoseRace");
    PlaySound(isGlad ? "Play_Crowd_Roar" : "Play_Crowd");
    if (isGlad) PlaySound("Play_Firework_Loop");
  }
  if (!kartArt) return;
  if (isGlad)
    kartArt->PlayWinAnim(isNews);
  else
    kartArt->PlayLoseAnim(isNews);
}

bool Rondel::ShowMood() {
  const bool isGlad = IsGlad();
  // The result's sounds must be posted before EnableSound is cleared, or PlaySound would drop them
  // for the local kart.
  ShowResult(isGlad);
  EnableSound = false;  // the result is read in peace, while all drive on behind it
  return isGlad;
}

void Rondel::PlayCelebrateAnim() {
  if (kartArt) kartArt->PlayCelebrateAnim();
  SayIfSelf(ROLE_CELEBRATE);
}
