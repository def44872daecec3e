// Everything that flies, burns and glows around one kart. It looks at the kart's status each frame and shows smoke,
// sparks and slipstream by itself; the rest is played when the kart says so.
#pragma once

#include <span>
#include <vector>

#include "engine/Particles.h"
#include "engine/SceneObject.h"
#include "simulation/Contract.h"

class BoostEffectPlayer;
class CGhost;
class EffectPlayer;
class KartInGame;
class Rondel;

class CarEffect : public engine::Component {
 public:
  using SceneObject = engine::SceneObject;
  using Transform = engine::Transform;
  using Player = engine::Ref<EffectPlayer>;

  // The kart or the ghost that these effects belong to; the other one is none.
  engine::Ref<Rondel> car;
  engine::Ref<CGhost> ghost;

  // ---- where effects are played; the template sets them ----
#define EFFECT(name) Player name;
#include "kart/CarEffects.def"
#undef EFFECT
  engine::Ref<SceneObject> boostGroup, sxdPrefab;  // templates: the flames of one exhaust, the cold of the ice drone
  engine::Ref<engine::ParticleSystem> tailGasLeft, tailGasRight;

  // The effects of CarEffects.def, by name and in its order.
  struct Slot {
    const char* name;
    Player CarEffect::*player;
  };
  static std::span<const Slot> Slots();

  // ---- nitro; these effects end by themselves when the kart's nitro does ----
  void PlayBoost(bool play);      // large flames
  void PlayBoostFast(bool play);  // small flames; each kind replaces the other
  void PlayKartBoost(bool play);
  void PlaySpeedUpOnKartEffect(bool enable);
  void PlaySwirlEffect();
  void PlaySpeedExplodeEffect();
  // No more air rushes past the kart: from the front it would cover the driver, or the one ahead.
  void EndRush();
  std::string flames;  // their template; none until the kart has its looks
  // Adds the flames of one more exhaust.
  void GenerateBoostGroup(Transform* parent);
  void ClearBoostGroup();
  std::vector<engine::Ref<BoostEffectPlayer>> allBoostEffectPlayers;

  // ---- once ----
  void CrashWall(engine::Vector3 position, engine::Vector3 normal);
  void CrashKart(engine::Vector3 position, engine::Vector3 normal);
  void SetHitByLightningEffectPos(engine::Vector3 position);
  void PlayHitByLightningEffect();
  void PlayReborn();
  void PlayCoin();
  void PlayCoin_Road();
  void PlayPoliceEffect();
  void PlayCheckPointEffect();
  void PlayMarlaJumpStart();
  void PlayMarlaJumpEnd();
  void PlayBrumblyDonut();
  void PlayDormoIgnoreSlow();
  void PlayQuillonThrow();
  void PlayBlink();
  void PlaySXDEffect(int toolId);  // the cold of the ice drone, which took this item from the kart; 0: none

  // ---- on and off ----
  void PlayPiaoyiPointEffect(bool on);
  void PlayOfflineEffect(bool on);
  void SetRaskoGhost(bool on);
  void SetBullCharge(bool on);
  void SetRhino(bool on);
  void SetElephantFire(bool on);
  void SetDormoIgnoreSlow(bool on);
  void SetWendleFury(int level);  // 0 to 3
  void UpdateTailGasBySpeed(float kmh);
  void EnablePelhamEffect();
  void ReplaceDriftEffectByPelham(bool enableD);

  // ---- the status of its kart or ghost ----
  // Now.
  bool DoCheckKartStatus(uint32_t ks) const { return HasOwner() && (OwnerStatus() & ks) == ks; }
  bool DoCheckTurnStatus(uint32_t ts) const { return HasOwner() && DoGetKartTurnStatus() == ts; }
  uint32_t DoGetKartStatus() const { return OwnerStatus() & ~kTurnMask; }
  uint32_t DoGetKartTurnStatus() const { return OwnerStatus() & kTurnMask; }
  // In the last frame, to see what has begun or ended since.
  bool CheckKartStatus(uint32_t ks) const { return (kart_status & ks) == ks; }
  bool CheckTurnStatus(uint32_t ts) const { return (kart_status & kTurnMask) == ts; }

  int GetWheelState() const;  // as of Rondel
  bool IsInPolice() const;
  // While it hovers and leans, the wheel that is up has no fire.
  bool CheckLeftWheelCanPlayDriftEffect() const;
  bool CheckRightWheelCanPlayDriftEffect() const;

  void Awake() override;
  void Start() override;
  void Update() override;

  // Play restarts an effect that plays already, Switch does not. Both ignore players that are missing or disabled.
  static void Play(const Player& player);
  static void Switch(const Player& player, bool on);

 private:
  // Smoke, blue fire and red fire, left and right.
  enum PlayDriftBoost : uint32_t { NONE, LSKID = 1, RSKID = 2, LB = 4, RB = 8, LR = 64, RR = 128 };
  // The smoke or fire of a drift at one back wheel: its plain look, the one in a nightmare, and the burst that begins
  // each.
  struct DriftEffect {
    PlayDriftBoost flag;
    Player CarEffect::*plain, CarEffect::*dream, CarEffect::*burst, CarEffect::*dreamBurst;
  };
  static const std::array<DriftEffect, 6> kDriftEffects;
  bool HasOwner() const { return car || ghost; }
  uint32_t OwnerStatus() const;
  bool IsDrifting() const { return DoCheckTurnStatus(TS_DRIFT_LEFT) || DoCheckTurnStatus(TS_DRIFT_RIGHT); }
  bool WasDrifting() const { return CheckTurnStatus(TS_DRIFT_LEFT) || CheckTurnStatus(TS_DRIFT_RIGHT); }

  // What it shows by itself, in this order.
  void CheckEffect();
  void UpdateBoost();
  void PlaySkid();
  void PlayDriftBegin();
  void PlayDriftDust();
  void PlayDirftBoost1();
  void PlayDirftBoost2();
  void PlayPoFengFollow();
  void PlayPoFengSprint();

  void EndFlameSounds();
  // Whether this side may begin to smoke and burn. What is on stays on until its reason ends.
  bool MayBegin(bool left) const;
  void PlayFires(size_t first, bool ready, const Player& hoverLeft, const Player& hoverRight);
  void SwitchDriftEffect(size_t which, bool on);

  engine::Ref<KartInGame> kig;
  uint32_t playDriftFlag = NONE;  // those that are on
  bool isOneSided_ = false;       // a motorbike smokes only on the side to which it drifts
  uint32_t kart_status = 0;       // of the last frame, with the turn status
  bool bigFlames_ = false, smallFlames_ = false, isInPelhamEffect = false;
  bool isInSlipstream_ = false;
};
