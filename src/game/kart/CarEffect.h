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
  // Adds the flames of one more exhaust.
  void GenerateBoostGroup(Transform* parent);
  void SetFlames(const std::string& name);  // of a template; for all exhausts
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

  void Awake() override;
  void Start() override;
  void Update() override;

  // Play restarts an effect that plays already, Switch does not. Both ignore players that are missing or disabled.
  static void Play(const Player& player);
  static void Switch(const Player& player, bool on);

 private:
  // The smoke or fire of a drift at one back wheel: its plain look, the one in a nightmare, and the burst that begins
  // each.
  struct DriftEffect {
    Player CarEffect::*plain, CarEffect::*dream, CarEffect::*burst, CarEffect::*dreamBurst;
    bool left;
  };
  static const std::array<DriftEffect, 6> kDriftEffects;
  uint32_t OwnerStatus() const;
  int WheelState() const;
  void UpdateBoost(uint32_t status);
  void EndFlames();
  void SwitchDriftEffect(size_t which, bool on);

  engine::Ref<KartInGame> kig;
  std::array<bool, 6> driftShown_{};
  bool onlyOutside_ = false;  // a motorbike smokes only on the side of the drift
  bool isDrifting_ = false, bigFlames_ = false, smallFlames_ = false, isInPelhamEffect = false;
  bool isInSlipstream_ = false;
};
