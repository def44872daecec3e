// The model of a kart that races: its driver steers, leans, holds and throws things, its body answers hits and jumps.
// Rondel tells it what to do. KartInGame.cpp builds it and moves it each frame; its reactions are in
// KartInGameActions.cpp.
#pragma once

#include <set>

#include "engine/Animator.h"
#include "engine/Surfaces.h"
#include "kart/KartDynamicBase.h"

class CarEffect;
class EffectPlayer;
class Rondel;
class ShadowGenerate;
class TyreTrail;

enum RoleSoundType : int {
  ROLE_CHEER = 1,
  ROLE_NITRO,
  ROLE_HURT,
  ROLE_JUMP,
  ROLE_VICTORY,
  ROLE_LOSE,
  ROLE_CELEBRATE,
  ROLE_ATTACK,
  ROLE_BYPASS,
  ROLE_RESIST
};

class KartInGame : public KartDynamicBase {
 public:
  static constexpr char InGameFolder[] = "KartInGamePrefab/";

  // ---- its template sets these ----
  float roleRotX = 0, kartScaleAnimValue = 1;  // animation clips change them, too
  float turnSpeed = 3, motorSteerRot = 15;
  float idle_ag_adjust_time = 0.1f, idle_ag_anim_crossfade_time = 0.2f, idle_ag_min_adjust = 0.5f,
        boost_fire_ag_min_factor = 0.1f;
  float rotAroundUpSpeed = 30, rotAroundRecoverSpeed = 20, rotAroundAngleLimit = 60, rotWhenTurnSpeed = 20,
        rotTurnAngleLimit = 30;
  engine::Ref<engine::Material> antWheelMatBlue, antWheelMatRed;
  engine::Ref<SceneObject> ShadowGroup, kartFakeShadow;
  engine::Ref<engine::Projector> kartProjectorShadow, kartProjectorShadowHigh;
  engine::Ref<engine::Animator> arrowAnimator;

  int player_idx = 0;
  bool canDoUpdate = false;
  PerWheel<float> origin_wheel_y{};  // heights of the wheels' mounts in the new model
  int kartWheelState = 1;            // 1: it rolls, -1: it hovers, 0: it is changing
  bool BullCharge = false;           // hits do not shake the kart

  // ---- each frame ----
  void SetCurKartSteer(int steer);
  void SetSpeed(float kmh);
  float KartTurn() const { return nowTurn; }  // -1 to 1
  void ShowAntiWheel(bool show);
  void ShowNormalWheel();
  void SetAntiWheelState(int red);
  void SetWheelPosForShadow(const PerWheel<engine::Vector3>& ground);
  void SetMotorRotAroundBackWheelOn() { isRotAroundBackWheel = isMotor; }
  bool IsLeftWheelAntBoostFireDisplay() const { return idle_ag_factor < boost_fire_ag_min_factor; }
  bool IsRightWheelAntBoostFireDisplay() const { return idle_ag_factor > -boost_fire_ag_min_factor; }
  // 0: none, 1: a dark spot under the kart, 2: one that lies on slopes and edges, too, 3: the same with its own
  // outline.
  int ShadowLevel() const { return shadowLevel; }
  void SetShadowLevel(int level);
  // Makes the outline's pictures; none below level 2.
  ShadowGenerate* ShadowComp() const;
  void SetToTransparent();  // looks like a ghost, without effects
  void SetARKartScale(float factor);
  // Hides the kart by moving it far away, and brings it back.
  void EnterHideScale();
  void RestoreScale();

  // ---- places in the world, also while the kart is hidden ----
  std::optional<engine::Vector3> GetBackWheelPos(RzWheelPos wheel) const;
  engine::Vector3 RolePos() const;
  engine::Vector3 RoleMountPos() const;
  engine::Vector3 ItemPos() const;
  engine::Vector3 DJBPos() const;  // the muzzle of the driver's shock gun
  SceneObject* ItemObject() const;
  engine::Animator* RoleAnimator();
  engine::Animator* KartAnimator();
  engine::Animator* ArrowAnimator() const { return arrowAnimator; }

  // ---- what happens ----
  void OnCrashWall(engine::Vector3 localPosition);
  void OnCrashWall();
  void OnCrashDynamicObject();
  void OnSlowRot();
  void OnStopRot();
  void BeHitted();
  void OnUseItem(int direction);
  void OnNitroJump(int trackFlags);
  void OnLongJump();
  void OnLongJumpEnd();
  void OnMarlaJump() { OnLongJump(); }
  void EnterBullCharge();
  void LeaveBullCharge();
  void PlaySkill01();
  void PlayCelebrateAnim();
  void PlayWinAnim(bool withSound);
  void PlayLoseAnim(bool withSound);
  void PlayRoleSound(RoleSoundType kind);
  void SetRoleMountRotTarget(int mode);  // the driver bends forwards (1) or backwards (-1), or sits up again (0)

  // ---- items ----
  void OnHoldItem(int itemId, int reason);
  void OnHoldItemDestory();
  void PlayUseEffect();
  void PutBomb(SceneObject* bomb);
  void SetItemNum(int count) {}  // a driver holds one, however many he has

  // ---- the engine before the start ----
  void OnBeginEngine(bool revving, EffectPlayer* left, EffectPlayer* right);
  void UpdateBeginEngine();
  void StopBeginEngine(EffectPlayer* left, EffectPlayer* right);

  // ---- effects ----
  void SetEffectParent(Transform* wheelLeft, Transform* wheelRight, Transform* antWheelLeft, Transform* antWheelRight);
  void ConfigBoostEffect(CarEffect& effects);
  void AddTyreEffect(const std::string& path);
  void AddTyreEffect(SceneObject& source);
  void SetTyreEffect(Rondel& kart, bool enable, bool left);

  // Adds the names of the templates that a racer's kart is made of.
  static void GetAllResNames(const RzPlayerData& player, std::set<std::string>& names);

  void TryUpdateKart(bool loadRole) override;
  std::string ResourcesFolder() const override { return InGameFolder; }
  void Clear(bool loadRole) override;
  bool LoadResources(bool loadRole) override;
  void UpdateDisplay(bool loadRole) override;
  void Start() override;
  void Update() override;

 private:
  // An arm of the suspension, which keeps pointing at its wheel.
  struct Arm {
    engine::Vector3 restAngles;
    float restAngle = 0, restLength = 0, angle = 0;
  };
  struct RestingNode {
    engine::Ref<Transform> node;
    engine::Vector3 position;
  };
  // The driver revs the engine before the start.
  struct Revving {
    bool allowed = true, on = false, prepared = false;
    float wheelAngle = 0, bodyLift = 0;
  };
  // The kart or ghost that has this model. Its collider and effects fit the model as long as that stands.
  Transform* Wearer() const;
  void FitWearer();
  void RestoreEffectGroup();
  engine::Vector3 PlaceOf(const Transform& part) const;
  void InitDir();
  void Resize();
  void AimArms();
  void MoveBody();
  void TurnDriver();
  void ScaleItem();
  void LeanKart();
  void LeanMotorbike();
  void LiftMotorbike();
  void React(engine::NameHash state);
  void SetRemain();
  void PrepareShadow();
  void LeanShadow();
  void SetAntiWheelShadow(int type);

  engine::Ref<Rondel> kart;
  engine::Ref<ShadowGenerate> shadowComp;
  engine::Connection shadowReady_;
  bool isMotor = false, enterHide = false, hasAntWheels = false;
  int shadowLevel = 0, antiWheelColorState = 0;
  float idle_ag_factor = 0, lastKartScaleAnimValue = 1;
  float middleHeight = 0;  // above the road, while it has its plain size
  float curKartBodyY = std::nanf(""), KartBodyYTarget = std::nanf("");
  float destTurn = 0, nowTurn = 0, nowTurnWithDrift = 0, speedParam = 0;
  float itemNodeScale = 1;
  float celebrateAnimCD = 0;
  int curRotMode = 0;
  bool isRotAroundBackWheel = false;
  float motorZRot = 0, motorXRot = 0;
  engine::Vector3 motorBackPos;
  engine::Ref<SceneObject> CarSuspensionClone;
  PerWheel<Arm> arms_{};
  PerWheel<engine::Ref<engine::Animator>> AntWheelAnimator;
  std::vector<RestingNode> suspensionMeshes_;
  engine::Ref<engine::Animator> roleAnimator, kartAnimator;
  engine::Ref<SceneObject> itemLeftHoldMount, bombBack;
  std::vector<engine::NameHash> jumpAnims;
  size_t curJumpAnimIndex = 0;
  // On them hang the effects of the wheels: left and right, for wheels that roll and that hover.
  std::array<engine::Ref<Transform>, 4> effectAnchors_;
  std::array<engine::Ref<TyreTrail>, 2> tyreTrails_;  // left, right
  Revving revving_;
};
