/*
 * Turns the status bits of a kart or a ghost into effects that start and stop. Each frame Update
 * runs CheckEffect, which compares the status with what is on, and only then stores the status as
 * that of the last frame. Nearly everything goes through Play or Switch, and Switch does nothing
 * when the state is right already, so the checks can repeat every frame. Nitro flames are started
 * from outside, but UpdateBoost puts them out. Drift smoke and fire are also tracked in
 * playDriftFlag, which lets a nightmare swap the ones that are on.
 */
#include "kart/CarEffect.h"

#include "effects/EffectPlayer.h"
#include "effects/ItemPool.h"
#include "effects/SkillObjectCtrl.h"
#include "kart/CGhost.h"
#include "kart/KartInGame.h"
#include "kart/KartParts.h"
#include "kart/Rondel.h"

using namespace engine;

// The same list declares the members in the class and fills this table, so a new entry there gets
// its member, its slot and its template field together.
std::span<const CarEffect::Slot> CarEffect::Slots() {
  static constexpr Slot slots[] = {
#define EFFECT(name) {#name, &CarEffect::name},
#include "kart/CarEffects.def"
#undef EFFECT
  };
  return slots;
}

void CarEffect::Play(const Player& player) {
  if (player && player->Enabled()) player->Play();
}

void CarEffect::Switch(const Player& player, bool on) {
  if (!player || !player->Enabled() || player->IsPlaying() == on) return;
  if (on) return player->Play();
  player->Stop();
  if (player->IsPlaying()) player->Reset();  // it was to begin in this frame, which Stop alone does not prevent
}

// ---- nitro ----

void CarEffect::PlayBoost(bool play) {
  // The flag is cleared before the other kind is stopped, and that call passes false, so the two
  // methods cannot call each other in a circle. With small flames on, PlayBoost(true) first stops
  // those and then lights the large ones.
  if (play && std::exchange(smallFlames_, false)) PlayBoostFast(false);
  bigFlames_ = play;
  for (auto& exhaust : allBoostEffectPlayers)
    if (exhaust) Switch(exhaust->boostBigBase, play);
}

void CarEffect::PlayBoostFast(bool play) {
  if (play && std::exchange(bigFlames_, false)) PlayBoost(false);
  smallFlames_ = play;
  for (auto& exhaust : allBoostEffectPlayers)
    if (exhaust) Switch(exhaust->boostSmallBase, play);
}

void CarEffect::PlayKartBoost(bool play) { Switch(boostOnKart, play); }
void CarEffect::PlaySpeedUpOnKartEffect(bool enable) { Switch(speedUpEffect, enable); }
void CarEffect::PlaySpeedExplodeEffect() { Play(speedExplodeEffect); }
void CarEffect::PlaySwirlEffect() {
  if (!boostSwirlEffect) return;
  Play(boostSwirlEffect);
  // An end still pending from an earlier nitro would cut the new swirl short, so it is dropped
  // before the new end is set.
  boostSwirlEffect->StopAllRoutines();  // the end of the nitro before
  boostSwirlEffect->Stop(1.5f);
}
void CarEffect::EndRush() {
  for (const Player& air : {speedUpEffect, boostSwirlEffect, windBreakFollow, windBreakSprint}) {
    if (!air) continue;
    // Stopped before being disabled, because Switch ignores disabled players and could not stop
    // them later. For the same reason the checks of the next frames cannot start them again.
    air->Stop();
    air->SetEnabled(false);
  }
}

// The flames' template name is copied here, once. Setting `flames` later does not change exhausts
// that exist already; they have to be cleared and made again.
void CarEffect::GenerateBoostGroup(Transform* parent) {
  if (!parent || !boostGroup) return;
  SceneObject* made = Instantiate(*boostGroup, parent);
  made->SetActive(true);
  made->GetTransform().SetLocalPosition({});
  made->GetTransform().SetLocalRotation({});
  made->GetTransform().SetLocalScale(kOne);
  auto* exhaust = made->GetComponent<BoostEffectPlayer>();
  if (!exhaust) return;
  allBoostEffectPlayers.push_back(exhaust);
  for (EffectPlayer* flame : {exhaust->boostBigBase.Get(), exhaust->boostSmallBase.Get()})
    if (flame) flame->prefabName = flames;
}

void CarEffect::ClearBoostGroup() {
  for (auto& exhaust : allBoostEffectPlayers)
    if (exhaust) Destroy(&exhaust->Owner());
  allBoostEffectPlayers.clear();
}

// ---- once ----

static void PlayAt(const CarEffect::Player& player, Vector3 position, Vector3 normal) {
  if (!player) return;
  player->GetTransform().SetPosition(position);
  // A zero normal has no direction, so the effect then keeps the way it faces.
  if (normal != Vector3()) player->GetTransform().SetForward(normal);
  player->Play();
}
void CarEffect::CrashWall(Vector3 position, Vector3 normal) { PlayAt(collisionWallEffect, position, normal); }
void CarEffect::CrashKart(Vector3 position, Vector3 normal) { PlayAt(collisionKartEffect, position, normal); }

void CarEffect::SetHitByLightningEffectPos(Vector3 position) {
  if (hitByLightningEffect) hitByLightningEffect->GetTransform().SetPosition(position);
}
void CarEffect::PlayHitByLightningEffect() { Play(hitByLightningEffect); }
void CarEffect::PlayReborn() { Play(rebornEffect); }
void CarEffect::PlayCoin() { Play(coinEffect), Play(coinFlyEffect); }
void CarEffect::PlayCoin_Road() { Play(coinRoadEffect); }
void CarEffect::PlayPoliceEffect() { Play(policeEffect); }
void CarEffect::PlayCheckPointEffect() { Play(checkpointEffect); }
void CarEffect::PlayMarlaJumpStart() { Play(marlaJump1); }
void CarEffect::PlayMarlaJumpEnd() { Play(marlaJump2); }
void CarEffect::PlayBrumblyDonut() { Play(brumblyDonut); }
void CarEffect::PlayDormoIgnoreSlow() { Play(dormoIgnoreSlow); }
void CarEffect::PlayQuillonThrow() { Play(quillonThrow); }
void CarEffect::PlayBlink() { Play(littleMarlaBlink); }

void CarEffect::PlaySXDEffect(int toolId) {
  if (!sxdPrefab) return;
  SceneObject* cold = items::Take(*sxdPrefab, GetTransform());
  cold->GetTransform().SetLocalPosition({});
  cold->GetTransform().SetLocalRotation({});
  if (auto* end = cold->GetComponent<SkillObjectCtrl>()) end->DoDestroyAfterStart();
  if (auto* robot = cold->GetComponent<ItemRobotCtrl>()) robot->SetLostItem(toolId);
}

// ---- on and off ----

void CarEffect::PlayPiaoyiPointEffect(bool on) { Switch(piaoyiPointEffect, on); }
void CarEffect::PlayOfflineEffect(bool on) { Switch(offlineEffect, on); }
void CarEffect::SetRaskoGhost(bool on) { Switch(raskoGhost, on); }
void CarEffect::SetBullCharge(bool on) { Switch(bullCharge, on); }
void CarEffect::SetRhino(bool on) { Switch(rhinoInvincible, on); }
void CarEffect::SetElephantFire(bool on) {
  if (elephantFireL && elephantFireR) Switch(elephantFireL, on), Switch(elephantFireR, on);
}
void CarEffect::SetDormoIgnoreSlow(bool on) { Switch(dormoIgnoreSlowDeng, on), Switch(dormoIgnoreSlow, on); }
void CarEffect::SetWendleFury(int level) {
  // At most one of the three is on. Level 0 turns all of them off, while a level outside 0 to 3,
  // or a missing player, leaves everything as it was.
  if (!wendleFury1 || !wendleFury2 || !wendleFury3 || level < 0 || level > 3) return;
  Switch(wendleFury1, level == 1);
  Switch(wendleFury2, level == 2);
  Switch(wendleFury3, level == 3);
}

// Exhaust gas is thickest behind a standing kart, and gone at 60 km/h.
void CarEffect::UpdateTailGasBySpeed(float kmh) {
  // At 15 km/h this is 45 / 60 = 0.75. At 80 km/h it is negative and clamped to 0, which also
  // disables the gas below.
  const float alpha = Clamp01((60 - kmh) / 60);
  for (auto& gas : {tailGasLeft, tailGasRight}) {
    if (!gas) continue;
    gas->startColor = {1, 1, 1, alpha};
    gas->SetEnabled(alpha > 0);
  }
}

// ---- drifts ----

// A nightmare changes the looks of these in this order.
constexpr size_t kBlueFire = 0, kRedFire = 2, kSkid = 4;
// Left and right of a kind stand side by side, so the index constant gives the left one and the
// constant plus 1 the right one. Reordering the rows breaks the callers of SwitchDriftEffect.
// Smoke has no bursts, so those pointers are null and must be tested before use.
const std::array<CarEffect::DriftEffect, 6> CarEffect::kDriftEffects{{
    {LB, &CarEffect::boostBlueFireL, &CarEffect::boostBlueFireL_D, &CarEffect::boostBlueFireOnceL,
     &CarEffect::boostBlueFireOnceL_D},
    {RB, &CarEffect::boostBlueFireR, &CarEffect::boostBlueFireR_D, &CarEffect::boostBlueFireOnceR,
     &CarEffect::boostBlueFireOnceR_D},
    {LR, &CarEffect::boostRedFireL, &CarEffect::boostRedFireL_D, &CarEffect::boostRedFireOnceL,
     &CarEffect::boostRedFireOnceL_D},
    {RR, &CarEffect::boostRedFireR, &CarEffect::boostRedFireR_D, &CarEffect::boostRedFireOnceR,
     &CarEffect::boostRedFireOnceR_D},
    {LSKID, &CarEffect::boostSkidL, &CarEffect::boostSkidL_D},
    {RSKID, &CarEffect::boostSkidR, &CarEffect::boostSkidR_D},
}};

// Switch ignores disabled players, so the nightmare looks have to be enabled here before any of
// them can be shown.
void CarEffect::EnablePelhamEffect() {
  for (const DriftEffect& effect : kDriftEffects)
    for (auto player : {effect.dream, effect.dreamBurst})
      if (player && this->*player) (this->*player)->SetEnabled(true);
}

void CarEffect::ReplaceDriftEffectByPelham(bool enableD) {
  isInPelhamEffect = enableD;
  for (const DriftEffect& effect : kDriftEffects) {
    // Only effects that are on are swapped. Those that begin later choose their look from
    // isInPelhamEffect, and bursts that are playing are left alone.
    if (!(playDriftFlag & effect.flag)) continue;
    Switch(this->*effect.plain, !enableD);
    Switch(this->*effect.dream, enableD);
  }
}

// Changes one effect and its flag together, and returns early when the flag already agrees, so a
// burst plays once for each start. The early return also makes the toggle below correct: with
// flags 4, turning on 64 gives 68, and turning it off gives 4 again.
void CarEffect::SwitchDriftEffect(size_t which, bool on) {
  const DriftEffect& effect = kDriftEffects[which];
  if (!(this->*effect.plain) || ((playDriftFlag & effect.flag) != 0) == on) return;
  playDriftFlag ^= effect.flag;
  if (on) {
    Switch(this->*(isInPelhamEffect ? effect.dream : effect.plain), true);
    if (effect.burst) Switch(this->*(isInPelhamEffect ? effect.dreamBurst : effect.burst), true);
  } else {
    // Both looks are stopped, whichever one was started, so a nightmare that came or went
    // meanwhile leaves nothing burning.
    Switch(this->*effect.plain, false);
    Switch(this->*effect.dream, false);
  }
}

uint32_t CarEffect::OwnerStatus() const { return car ? car->kart_status : ghost ? ghost->kart_status : 0; }
int CarEffect::GetWheelState() const { return car ? car->GetWheelState() : ghost ? ghost->GetWheelState() : 1; }
bool CarEffect::IsInPolice() const { return car && car->IsInPolice(); }
// On the ground both sides may burn. While the kart hovers the model decides, and without a model
// there is no fire.
bool CarEffect::CheckLeftWheelCanPlayDriftEffect() const {
  return !DoCheckKartStatus(KS_ANTI_GRAVITY) || (kig && kig->IsLeftWheelAntBoostFireDisplay());
}
bool CarEffect::CheckRightWheelCanPlayDriftEffect() const {
  return !DoCheckKartStatus(KS_ANTI_GRAVITY) || (kig && kig->IsRightWheelAntBoostFireDisplay());
}

void CarEffect::EndFlameSounds() {
  if (!car) return;
  car->PlaySound("Stop_car_accerate_nitrogen_tail");
  car->PlaySound("Stop_car_accerate_3s");
}

void CarEffect::UpdateBoost() {
  // Any one of the three nitros keeps the flames alive. Once none is left, the flame flags make
  // sure that the sounds are ended once and not in every frame.
  if (OwnerStatus() & (KS_NITRO | KS_DRIFT_NITRO | KS_WIND_BREAK_NITRO)) return;
  if (bigFlames_) PlayBoost(false), EndFlameSounds();
  if (smallFlames_) PlayBoostFast(false), EndFlameSounds();
  // A second stage may begin when the exhausts burn no more.
  PlayKartBoost(false);
  PlaySpeedUpOnKartEffect(false);
}

void CarEffect::Awake() { kig = Owner().GetComponentInChildren<KartInGame>(true); }

// Read only once, so the kart and its player data must be set before Start. A ghost has no kart
// here and counts as two-sided.
void CarEffect::Start() {
  auto body = car ? RzConfig::Instance().KartBodyCfg.GetRzKartBodyUnitCfg(car->player_data.kartId) : nullptr;
  isOneSided_ = body && body->_roleAnimType == 1;
}

void CarEffect::Update() {
  if (car ? !car->canDoUpdate : !ghost) return;
  // Must come before the status is stored: PlayDriftBegin finds a new drift by comparing the
  // present status with the last one, and would otherwise never see a difference.
  CheckEffect();
  kart_status = OwnerStatus();
}

void CarEffect::CheckEffect() {
  UpdateBoost();
  PlaySkid();
  PlayDriftBegin();
  PlayDriftDust();
  PlayDirftBoost1();
  PlayDirftBoost2();
  PlayPoFengFollow();
  PlayPoFengSprint();
}

constexpr uint32_t kAnyFire = KS_DRIFT_BOOST_READY_1 | KS_DRIFT_BOOST_READY_2;

bool CarEffect::MayBegin(bool left) const {
  return !isOneSided_ || DoCheckTurnStatus(left ? TS_DRIFT_LEFT : TS_DRIFT_RIGHT);
}

// Going on depends on the side, going off does not. A one-sided kart that drifts left smokes on
// the left; if it swings right within the same drift, the right side joins in, and both stop when
// the drift ends.
void CarEffect::PlaySkid() {
  const bool on = IsDrifting() && !(OwnerStatus() & kAnyFire) && GetWheelState() == 1;
  if (!on || MayBegin(true)) SwitchDriftEffect(kSkid, on);
  if (!on || MayBegin(false)) SwitchDriftEffect(kSkid + 1, on);
}

void CarEffect::PlayDriftBegin() {
  // Either direction counts as drifting, so a change from left to right without a pause throws up
  // no new dirt.
  if (IsDrifting() && !WasDrifting()) Play(landDirtEffect);
}

void CarEffect::PlayDriftDust() {
  // The tail smoke gives way to fire as soon as either stage is ready, while the second pair lasts
  // for the whole drift.
  const bool drifts = IsDrifting() && !IsInPolice(), on = drifts && !(OwnerStatus() & kAnyFire);
  Switch(boostTailL, on), Switch(boostTailR, on);
  Switch(boostTutPrisonLuntaiL, drifts), Switch(boostTutPrisonLuntaiR, drifts);
}

void CarEffect::PlayDirftBoost1() {
  // Once the second stage is ready the blue fire goes out, even if the first bit is still set, and
  // PlayDirftBoost2 lights the red one.
  const bool ready = DoCheckKartStatus(KS_DRIFT_BOOST_READY_1) && !DoCheckKartStatus(KS_DRIFT_BOOST_READY_2);
  PlayFires(kBlueFire, ready, boostAntBlueFireL, boostAntBlueFireR);
}
void CarEffect::PlayDirftBoost2() {
  PlayFires(kRedFire, DoCheckKartStatus(KS_DRIFT_BOOST_READY_2), boostAntRedFireL, boostAntRedFireR);
}

void CarEffect::PlayFires(size_t first, bool ready, const Player& hoverLeft, const Player& hoverRight) {
  // Wheel state 1 means fire at the wheels, -1 the hover fires, and 0 neither; no charge or a
  // police kart is treated as 0. If the state goes from 1 to -1 during a drift, the wheel fires
  // stop without any condition, and the hover fires start only on sides that may begin.
  const int wheels = ready && !IsInPolice() ? GetWheelState() : 0;
  const bool rolls = wheels == 1, hovers = wheels == -1;
  for (bool left : {true, false}) {
    const bool canBegin =
        MayBegin(left) && (left ? CheckLeftWheelCanPlayDriftEffect() : CheckRightWheelCanPlayDriftEffect());
    if (!rolls || canBegin) SwitchDriftEffect(left ? first : first + 1, rolls);
    if (!hovers || canBegin) Switch(left ? hoverLeft : hoverRight, hovers);
  }
}

void CarEffect::PlayPoFengFollow() {
  const bool follows = DoCheckKartStatus(KS_WIND_BREAK_CAST);
  // The sound has to be sent only on a change, so the last state is kept here; Switch below needs
  // no such memory. Ghosts show the slipstream without a sound.
  if (std::exchange(isInSlipstream_, follows) != follows && car)
    car->PlaySound(follows ? "Play_Pofeng" : "Stop_Pofeng");
  Switch(windBreakFollow, follows);
}
void CarEffect::PlayPoFengSprint() { Switch(windBreakSprint, DoCheckKartStatus(KS_WIND_BREAK_NITRO)); }

static void DescribeCarEffect() {
  Describe<CarEffect> type("CarEffect", "Component");
  // Effects from the list are registered by this loop. Members declared by hand have to be added
  // below, or a template cannot set them.
  for (const CarEffect::Slot& slot : CarEffect::Slots()) type.Field(slot.name, slot.player);
  type.Field("boostGroup", &CarEffect::boostGroup)
      .Field("sxdPrefab", &CarEffect::sxdPrefab)
      .Field("tailGasLeft", &CarEffect::tailGasLeft)
      .Field("tailGasRight", &CarEffect::tailGasRight);
}
static const Description carEffectType(&DescribeCarEffect);
