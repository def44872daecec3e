// What a kart does each frame.
#include "core/Random.h"
#include "core/Vibration.h"
#include "effects/ItemPool.h"
#include "engine/Camera.h"
#include "engine/RoutineValues.h"
#include "engine/Sound.h"
#include "engine/Time.h"
#include "kart/CarEffect.h"
#include "kart/KartInGame.h"
#include "kart/RaceDisplay.h"
#include "kart/RaceShown.h"
#include "kart/Rondel.h"
#include "setup/RzData.h"

using namespace engine;

// Brings a kart's model, effects, sounds and display in line with its state once a frame. Update
// is the gate: while canDoUpdate is false, none of OnUpdate runs. Many steps swap a remembered
// value for the current one with std::exchange and compare the two, so a sound or effect starts on
// the frame of a change and is not started again on the next. IsSelf divides the local kart, which
// gets driving loops, warnings and vibration, from the others. LateUpdate relies on isWeakNet,
// which FollowConnection sets during the update, to blink the model.
void Rondel::Update() {
  if (canDoUpdate) OnUpdate();
}

void Rondel::OnUpdate() {
  Update_CamHook();
  UpdateHeadInfo();
  FeedModel();
  UpdateLightingEffect();
  UpdateDriftModeEffect();
  if (carEffect) carEffect->UpdateTailGasBySpeed(cur_speed_kmh);
  if (wendleBBFlag) UpdateWendleBB();
  if (IsSelf())
    UpdateSelf();
  else
    Sound::SetParameterOf(Owner(), "Car_Speed_1P", std::abs(cur_speed_kmh));
  ShowSlipstream();
  ShowItem();
  if (Race().inGameMode == RzInGameMode::IGM_Speed) EventSpeedAccumDisplay.Raise(kartSpeedAccumDisplay, player_idx);
  EventBeginEngineChange.Raise(beginEngineValue, player_idx);
  FollowLaps();
  if (IsSelf()) WarnOfWrongWay();
  FollowConnection();
  if (!IsSelf()) return;
  constexpr uint32_t kAnyNitro = KS_NITRO | KS_DRIFT_NITRO | KS_WIND_BREAK_NITRO;
  // Nitro wins over braking: with isBrakeSound set and no nitro flag, 30 km/h gives -1 and 4 km/h
  // gives 0, while a nitro flag gives 1 at either speed.
  if (kartArt) kartArt->SetRoleMountRotTarget(kart_status & kAnyNitro ? 1 : cur_speed_kmh > 5 && isBrakeSound ? -1 : 0);
  SetSlowVB(CheckKartStatus(KS_SLOW_STATE) && !IsInPolice());
}

void Rondel::Update_CamHook() {
  if (!cam_hook) return;
  // The hook is lowered by the height of the jump: an offset of 2 and a jump of 0.5 put it at 1.5.
  float jump = CheckKartStatus(KS_JUMP) ? jump_height : 0;
  cam_hook->SetLocalPosition({0, camOffsetY - jump, camMgr && camMgr->IsFinishLookBack() ? 0 : camOffsetZ});
}

void Rondel::UpdateHeadInfo() {
  if (Race().inGameState == RzInGameState::IGS_TrackIntro || Race().inGameState == RzInGameState::IGS_Invalid) return;
  const Rondel* self = ShownRace().main_player;
  const Camera* eye = self && self->camMgr ? self->camMgr->GetCurrentCamera() : nullptr;
  RaceDisplay* hud = CachedUIManager();
  if (!eye || !hud || !HeadInfoTrans) return;
  Vector3 place = HeadInfoTrans->TransformPoint({0, kartArt ? kartArt->nameLift : 0, 0});
  // The lap distance is signed: a kart at 1200 with the local one at 1150 passes 50, and one that
  // is behind passes a negative number.
  hud->OnUpdateHeadInfoPos(player_idx, place, Distance(place, eye->GetTransform().Position()),
                           kartFloatLapDistance - self->kartFloatLapDistance, true, &GetTransform());
}

void Rondel::FeedModel() {
  if (!kartArt) return;
  kartArt->SetCurKartSteer(kart_steer);
  kartArt->SetSpeed(cur_speed_kmh);
  if (IsSelf()) kartArt->UpdateBeginEngine();
  bool hovers = CheckKartStatus(KS_ANTI_GRAVITY);
  // Both the start and the end of hovering pass this test, so the effect and the sound play at
  // either change.
  if (std::exchange(antiWheelShow, hovers) != hovers) {
    kartArt->ShowAntiWheel(hovers);
    if (carEffect) CarEffect::Play(carEffect->antiGravityEffect);
    PlaySound("Play_car_morph_transform");
  }
  kartArt->SetAntiWheelState(CheckKartStatus(KS_DRIFT_BOOST_READY_2));
}

// Keeps the shock gun's beams between this driver and those he has hit.
void Rondel::UpdateLightingEffect() {
  for (RondelLightingData& link : lightningList) {
    link.timer -= Time::deltaTime;
    if (link.targetKart && link.targetKart->kartArt && link.lightningObj && kartArt) {
      KartInGame& target = *link.targetKart->kartArt;
      Transform& beam = link.lightningObj->GetTransform();
      Vector3 from = kartArt->DJBPos(), way = target.ItemPos() - from;
      // The beam is placed without a parent, so that the kart's own scale does not enter into its
      // length.
      beam.SetParent(nullptr);
      beam.SetPosition(from);
      beam.SetRotation(Quaternion::LookRotation(way, GetTransform().Up()));
      // The z scale is the distance to the target, which makes a beam one unit long end exactly
      // there.
      beam.SetLocalScale({1, 1, way.Length()});
      beam.SetParent(&GetTransform());
      if (link.targetKart->carEffect) link.targetKart->carEffect->SetHitByLightningEffectPos(target.RoleMountPos());
    }
    // The object goes back before the entry is erased below, because the list holds the pointer to
    // it. Both steps test the same timer, so an entry is not dropped with its beam still out.
    if (link.timer <= 0) items::Give(link.lightningObj);
  }
  std::erase_if(lightningList, [](const RondelLightingData& link) { return link.timer <= 0; });
}

// In drift races it shows while a drift earns points.
void Rondel::UpdateDriftModeEffect() {
  if (!IsSelf() || !carEffect || Race().singleGameMode != RzSingleGameMode::SubMode_Drift) return;
  bool scores = (kart_status & (KS_ON_PERFECT_DRIFT | KS_ON_NORMAL_DRIFT)) && IsDrifting();
  carEffect->PlayPiaoyiPointEffect(scores);
  // The exchange must stay on the left of the &&. It then stores the state on frames without
  // points too; otherwise the flag would stay true after the first drift and later ones would be
  // silent.
  if (!std::exchange(piaoyiEffectState, scores) && scores) PlaySound("Play_ui_drift_start");
}

// ---- Wendle's skill: the horn, and a fury that grows with the distance to the first kart ----

void Rondel::UpdateWendleBB() {
  fury_.untilHorn -= Time::deltaTime;
  // StopWendleBB leaves this timer at 0, so the next use of the skill tries the horn on its first
  // frame. The wait of 5 to 10 seconds starts anew even if no kart was in reach.
  if (fury_.untilHorn <= 0) {
    fury_.untilHorn = Random::Range(5.0f, 10.0f);
    TryPlayBB();
  }
  float behind = ShownRace().firstPlayerLapPos - kartFloatLapDistance;
  // With near at 50 and far at 150, a kart 30 behind gets level 1, one 80 behind gets 2 and one
  // 150 behind gets 3. The leader gets 0.
  int level = behind <= 0 ? 0 : behind < fury_.near ? 1 : behind < fury_.far ? 2 : 3;
  if (std::exchange(fury_.level, level) != level && carEffect) carEffect->SetWendleFury(level);
}

// PlayBB is called on main_player in both cases: when another driver's kart has him ahead of it,
// or when he has the skill and some kart is ahead of him.
void Rondel::TryPlayBB() {
  constexpr float kReach = 20;
  auto isAhead = [&](const Rondel& other) {
    Vector3 way = other.GetTransform().Position() - GetTransform().Position();
    float distance = way.Length();
    // The test for a distance above 0 must come before the division. A cosine above 0.1 accepts
    // karts up to about 84 degrees to either side of straight ahead.
    return distance <= kReach && distance > 0 && Dot(GetTransform().Forward(), way) / distance > 0.1f;
  };
  Rondel* self = ShownRace().main_player;
  if (self != this) {
    if (self && isAhead(*self)) self->PlayBB();
    return;
  }
  for (const auto& other : ShownRace().AllKartInGame())
    if (other && other != this && isAhead(*other)) return PlayBB();
}

// ---- the local kart ----

void Rondel::UpdateSelf() {
  Sound::SetParameter("Car_Speed_1P", std::abs(cur_speed_kmh));
  bool red = CheckKartStatus(KS_DRIFT_BOOST_READY_2);
  const bool onIce = IsWheelOnIce(WP_LB) || IsWheelOnIce(WP_RB), hovers = CheckKartStatus(KS_ANTI_GRAVITY);
  constexpr float kRollsKmh = 10;
  SetLoop(Loop::Ice, onIce && std::abs(cur_speed_kmh) > kRollsKmh);
  SetLoop(Loop::Hover, hovers);
  // The brake's button also drives backwards.
  const bool goesForwards = cur_speed_kmh > kRollsKmh && Dot(real_speed_vec, GetTransform().Forward()) > 0;
  SetLoop(Loop::Brake, isBrakeSound && goesForwards);
  SetLoop(Loop::Slide, IsDrifting() && !onIce && !hovers);
  SetLoop(Loop::IceSlide, IsDrifting() && onIce);
  // Both boost flags may be set at once; red then silences blue.
  SetLoop(Loop::BlueSparks, CheckKartStatus(KS_DRIFT_BOOST_READY_1) && !red);
  SetLoop(Loop::RedSparks, red);
  // A hop over a kerb is no flight.
  inAir_ = CheckKartStatus(KS_JUMP) ? inAir_ + Time::deltaTime : 0;
  // At 0.03 seconds a frame the wind starts on the fourth frame in the air, when the sum reaches
  // 0.12.
  SetLoop(Loop::Wind, inAir_ > 0.1f);
  bool flies = CheckKartStatus(KS_LONGJUMP);
  if (std::exchange(isInLongJump_, flies) != flies) {
    if (kartArt) flies ? kartArt->OnLongJump() : kartArt->OnLongJumpEnd();
    if (flies && camMgr) camMgr->PlayCameraShake();
  }
  if (RaceDisplay* hud = CachedUIManager()) ingame_result.ahead_distance = static_cast<int>(hud->DuelDistance);
  ingame_result.checkpoint_num = kartCheckPointScore;
  ingame_result.skill_in_drift = kartSkillInDrift;
  ingame_result.nitro_pass_slow = kartNitroPassSlow;
  ingame_result.skill_sec_in_drift = kartSkillSecInDrift;
  EventSteerChange.Raise(KartTurnForUI());
  // KS_WIND_BREAK_NITRO does not keep this flag alive, although it counts as nitro for the
  // driver's pose in OnUpdate.
  if (!(kart_status & (KS_NITRO | KS_DRIFT_NITRO))) nitroSecFlag = false;
}

void Rondel::WarnOfWrongWay() {
  bool isOver = Race().inGameState == RzInGameState::IGS_Finished || Race().isMainRoleFinished;
  // The time must build up without a break: one frame in the right direction sets it back to 0.
  // The end of the race does the same, which also takes down a warning still on show.
  reverseTimer = reverseRunFlag && !isOver ? reverseTimer + Time::deltaTime : 0;
  bool warn = reverseTimer > 1;
  if (std::exchange(reverseFlag, warn) == warn) return;
  if (RaceDisplay* hud = CachedUIManager()) hud->SetReversePanel(warn);
  PlaySound(warn ? "Play_ui_Wrong_Direction_Siren_Loop" : "Stop_ui_Wrong_Direction_Siren_Loop");
}

// The device vibrates while the road slows the kart.
void Rondel::SetSlowVB(bool enable) {
  // OnUpdate calls this every frame for the local kart, so without the comparison the wave would
  // be started over and over.
  if (enterSlowVB == enable || Race().isMainRoleFinished) return;
  enterSlowVB = enable;
  using enum Vibration::Time;
  if (enable)
    Vibration::Instance().StartWaveVibrate(Short, Vibration::Amplitude::Soft, Short, -1);
  else
    Vibration::Instance().StopVibrate();
}

void Rondel::ShowSlipstream() {
  bool show = RzData::Instance().showDebugInfo;
  if (!windBrokeRangeRenderer || windBrokeRangeRenderer->Enabled() == show) return;
  windBrokeRangeRenderer->SetEnabled(show);
  if (show) RefreshWindBrokeRender();
}

// Draws, for debugging, the outline of the fan behind the kart in which others get its slipstream.
void Rondel::RefreshWindBrokeRender() {
  // The caller has checked that windBrokeRangeRenderer exists. Points 0 and 31 stay at the origin,
  // so the line leaves the kart, follows the arc and comes back.
  RzKartUnitCfg sum = SumOfParts();
  auto& points = windBrokeRangeRenderer->positions;
  points.assign(32, {});
  for (int i = 0; i < 30; ++i) {
    // With a wind_broken_angle of 30 the step is 2 degrees and the first point lies at -30. The
    // minus before the cosine below turns the fan to the rear.
    float angle = (2 * sum.wind_broken_angle / 30 * static_cast<float>(i) - sum.wind_broken_angle) * kDegToRad;
    points[static_cast<size_t>(i) + 1] = Vector3{std::sin(angle), 0, -std::cos(angle)} * sum.wind_broken_dist;
  }
}

// ---- what it holds ----

void Rondel::ShowItem() {
  RaceDisplay* hud = CachedUIManager();
  bool rolls = false;
  if (kartToolId != kartToolId_Prev) {
    rolls = kartToolId_Prev == 0 && kartToolId >= 1;
    // This is decided when an item arrives in an empty slot and kept until the next such arrival,
    // since HoldItem and the count below still read it.
    if (rolls) needShowRandTool = kartToolRollTimer > 0 && Race().inGameMode != RzInGameMode::IGM_Speed;
    if (hud) hud->OnHandleSkillChange(kartToolId_Prev, kartToolId, needShowRandTool, player_idx, kartToolNum);
    kartToolId_Prev = kartToolId;
    if (Race().inGameMode == RzInGameMode::IGM_Item) HoldItem();
  }
  if (kartToolNum == kartToolNum_Prev) return;
  kartToolNum_Prev = kartToolNum;
  if (!hud) return;
  // The count waits for the end of the roll, or it would give the item away early.
  if (kartToolNum != 0 && needShowRandTool && rolls)
    StartRoutine(DoOnSkillNumChange(this, kartToolRollTimer));
  else
    hud->OnHandleSkillNum(kartToolNum, player_idx);
}

void Rondel::HoldItem() {
  if (itemRoll_ && !itemRoll_->done) PlaySound("Stop_Rolling");  // it was lost while it rolled
  // A roll left running would put an item in the driver's hand after this call has already settled
  // what he holds.
  StopRoutine(itemRoll_);
  // Integer division drops the variant: if the step were 100, ids 1700 to 1799 would all be kind
  // 17.
  int kind = kartToolId / kItemIdStep;
  if (kartToolId > 0 && kind >= TET_TOOL17_ICECREAM_X_3 && kind <= TET_TOOL19_SEARCH_DONUT_X_3) {
    // Items that come in threes circle the kart instead of lying in the driver's hand.
    if (kartArt) kartArt->OnHoldItem(0, kartToolResetReason);
  } else if (kartToolId > 0 && needShowRandTool) {
    PlaySound("Play_Rolling");
    itemRoll_ = StartRoutine(DoOnHoldItem(this, kartToolRollTimer, kartToolResetReason));
  } else if (kartArt) {
    // An id of 0 arrives here too, and so empties the hand.
    kartArt->OnHoldItem(kartToolId, kartToolResetReason);
  }
}

Routine Rondel::DoOnHoldItem(Ref<Rondel> kart, float seconds, int reason) {
  co_yield Seconds(seconds);
  // The id is read after the wait, so the model gets what the kart holds by then, while the reason
  // is the one from the start of the roll.
  if (kart->kartArt) kart->kartArt->OnHoldItem(kart->kartToolId, reason);
  kart->PlaySound("Stop_Rolling");
  kart->PlaySound("Play_RollingEnd");
}

// The kart may lose its items while they roll.
Routine Rondel::DoOnSkillNumChange(Ref<Rondel> kart, float seconds) {
  co_yield Seconds(seconds);
  if (RaceDisplay* hud = CachedUIManager()) hud->OnHandleSkillNum(kart->kartToolNum, kart->player_idx);
}

// ---- laps and connections ----

void Rondel::FollowLaps() {
  if (std::exchange(prev_lap, cur_lap) == cur_lap) return;
  int total = Race().totalLap;
  if (IsSelf() && cur_lap < total) {
    PlaySound("Play_UI_round_fin");
    PlaySound("Play_Crowd");
    // With three laps in total, a change to 1 plays the first two sounds, and a change to 2 adds
    // the last lap's music.
    if (cur_lap == total - 1) PlaySound("LastRound"), PlaySound("Play_BGM_LastLap");
  }
  if (!IsSelf() && cur_lap == total && kartArt) kartArt->PlayWinAnim(false);
}

// A kart that has lost the connection blinks at the place where it lost it.
void Rondel::FollowConnection() {
  isWeakNet = CheckKartStatus(KS_DISCONNECT_UDP);
  bool isLost = CheckKartStatus(KS_DISCONNECT);
  if (isLost) {
    // The place is taken once, before the first move away; taken later, it could be the far point
    // itself.
    if (!disconnect_.place) disconnect_.place = GetTransform().Position();
    Blink();
    GetTransform().SetPosition(disconnect_.isAway ? kOne * 10000 : *disconnect_.place);
  } else if (disconnect_.place) {
    disconnect_ = {};
    // The kart was moved in world space while lost, so its offset from its parent has to be
    // cleared.
    GetTransform().SetLocalPosition({});
  }
  if (carEffect) carEffect->PlayOfflineEffect(isLost || isWeakNet);
}

void Rondel::Blink() {
  const RaceDisplay* hud = CachedUIManager();
  // With a blink time of 0.2 and frames of 0.06, four calls bring the timer to 0.24 and the fifth
  // flips isAway.
  if (disconnect_.timer <= (hud ? hud->disconnectBlinkTime : 0.2f)) {
    disconnect_.timer += Time::deltaTime;
    return;
  }
  disconnect_.timer = 0;
  disconnect_.isAway = !disconnect_.isAway;
}

void Rondel::LateUpdate() {
  if (!kartArt) return;
  bool isWeak = isWeakNet || (IsSelf() && ShownRace().isNetWeak);
  if (isWeak) Blink();
  // The weak connection is tested as well, because Blink may have stopped with isAway still true;
  // the kart must then reappear.
  bool hide = isWeak && disconnect_.isAway;
  if (std::exchange(isHidden_, hide) == hide) return;
  if (hide)
    kartArt->EnterHideScale();
  else if (!IsInPolice())
    kartArt->RestoreScale();
  if (kartArt->ShadowGroup) kartArt->ShadowGroup->SetActive(!hide);
}
