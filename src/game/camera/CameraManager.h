// The camera behind the local kart. Its controllers say where it should be; it goes there softly, rolls and lags with
// the kart, and shows what the driver feels: shakes, speed lines, weather, paint on the lens.
//
//   rig (this component, the controllers, an animator) > roll node > pivot > camera
#pragma once

#include <vector>

#include "engine/Animator.h"
#include "engine/Camera.h"
#include "kart/RaceDisplay.h"

class BaseCameraController;
class PenqiCtrl;
class RadiusBlur;
class Rondel;

class CameraManager : public RaceCamera {
 public:
  // Which of the screen effects: the same numbers here and in the HUD.
  enum ScreenEffect : int {
    Effect_Vline,
    Effect_Vline_Nitro,
    Effect_Frozen,
    Effect_Rain,
    Effect_Snow,
    Effect_Sand,
    Effect_Vline_SecNitro,
    Effect_Skill_Pig,
    Effect_Skill_Pelham,
    Effect_Skill_Rhino,
  };
  enum class FollowStep { Physics, Frame, OnRequest };

  engine::Ref<Rondel> owner;  // the local kart
  engine::Ref<engine::Transform> followTarget;
  engine::Ref<engine::Camera> thisCamera;
  FollowStep followStep = FollowStep::Physics;

  void SetTarget(engine::Transform* target) { followTarget = target; }
  void FollowTarget(float deltaTime);
  // These go one step towards what the controller wants, or there at once.
  void updateFov(bool firstUpdate);
  void updateHeightAndDistance(bool firstUpdate);
  void updateRotation(bool firstUpdate);
  // Puts the camera at once where it would otherwise glide to.
  void UpdateFollowTarget_First() override;
  // Swings from the kart's front to its back.
  void DoStartPath();
  void StopStartPath();

  // ---- what others ask of it ----
  void LookBack(bool ret) { isLookBack = ret; }
  engine::Camera* GetCurrentCamera() const override { return thisCamera; }
  void SetEffect(int which, bool enable);
  static engine::Routine PlayFrozenEffect(engine::Ref<CameraManager> rig, float seconds);
  void SetFrozenEffect(bool enable, float delay) override;
  void SetPigScreenEffect(bool enable) { SetEffect(Effect_Skill_Pig, enable); }
  void SetPelhamScreenEffect(bool enable) override { SetEffect(Effect_Skill_Pelham, enable); }
  void SetRhinoScreenEffect(bool enable) override { SetEffect(Effect_Skill_Rhino, enable); }
  void PlayCameraShake() override;
  void PlayCameraShakeStrong12();
  void PlayCameraShakeStrong3();
  void PlayCameraUp() override;
  void RestoreCameraUp() override;
  // Gives the picture to another camera, which looks at the local kart, and takes it back.
  void ChangeToCamera(engine::Camera* otherCam);
  void RestoreCamera();
  void StartCountDown();
  // The race has begun, and its picture says so, however far it had come.
  void EndCountDown();
  void CoverCountDown(bool covered);
  void WakeUpMotionBlur(bool ret);
  void SetCameraReverseState(bool enable) { mirrored_ = enable; }
  // After `delayTime` seconds, rolls the rig one step towards `targetUp`.
  static engine::Routine DelayRollUp(engine::Ref<CameraManager> rig, float delayTime, engine::Vector3 targetUp,
                                     float deltaTime);
  void StartPlayScreenCover(int caster_id) override;
  static engine::Routine PlayPenqiSound(engine::Ref<CameraManager> rig, float seconds);

  // ---- what controllers ask and say ----
  Rondel* getOwner() const;
  bool OwnerIsNitro() const;
  bool OwnerHovers() const;  // on a road that may turn over, and takes the view with it
  bool OwnerIsDift() const;
  bool OwnerIsPolice() const;
  bool OwnerIsNormal() const;
  bool OwnerIsCameraMirror() const;
  bool OwnerIsInSpecialArea() const { return inSpecialCameraArea; }
  // The camera's roll, in degrees, for a kart whose right side points to `worldX`.
  float GetCameraAng(engine::Vector3 worldX) const;
  float GetDriftAng() const { return m_CameraDriftAng; }
  // Takes the angles, the distance and the field of view that the controller asks for at once, without gliding there.
  void init();

  float smoothTime = 1, destfov = 60;
  float destX = 0, destY = 0, destZ = 0, destDistance = 0, destHeight = 0;
  float nowX = 0, nowY = 0, nowZ = 0, nowDistance = 0, nowHeight = 0;
  bool inSpecialCameraArea = false, isLookBack = false;

  // ---- how it follows ----
  float m_TurnSpeed = 1, m_RollSpeed = 1, m_RollSpeedFast = 5, m_RollThreshold = 0.707f;
  bool m_FollowVelocity = false;
  float m_SpinTurnLimit = 90;  // degrees a second; the camera does not turn with a kart that spins faster
  float m_SmoothTurnTime = 0.2f;
  float m_CameraRotZScale = 0.6f;
  float m_CameraDriftAngMax = 15, m_CameraTurnAngMax = 15;      // degrees
  float m_CameraDriftAngSpeed = 30, m_CameraTurnAngSpeed = 30;  // degrees a second
  float RadiusBlurAmount = 0;
  float startPathTime = 2;
  // How long the fades into the clips take, in parts of the clip's length.
  float CameraUpAnimTime = 0.75f, CameraUpFinishAnimTime = 0.5f;
  engine::Vector3 CameraFinishLookBackOffset;
  float CameraFinishLookBackDis = 0, CameraFinishLookBackRot = 0;

  // Degrees that the rig's animation clips add to the pivot's rotation.
  float PivotXRotAnimValue = 0, PivotZRotAnimValue = 0;
  engine::Vector3 PosAnimValue;

  std::vector<engine::Ref<engine::SceneObject>> screenEffects;  // by ScreenEffect; may have gaps
  engine::Ref<engine::SceneObject> CountDownObject, screenCoverObj;
  engine::Ref<engine::Component> _motion;  // blurs what moves

  void Awake() override;
  void Update() override;
  void LateUpdate() override;
  void FixedUpdate() override;

 private:
  void ShowWeather();
  void ChooseController();
  void ShowSpeedLines();
  void FeelHits();
  void DropPaint();
  void RampBlur();
  void FollowTurns(float deltaTime);
  float TurnAmount(engine::Vector3 forward, float deltaTime);
  void SmoothTo(float& now, float destination, float& velocity) const;
  void PlaceRoot();
  void PlacePivot();
  void PlayState(engine::NameHash state);
  engine::Animator* Anim();
  static engine::Routine HideCountDown(engine::Ref<engine::SceneObject> shown);

  engine::Ref<engine::Transform> pivot_, rollNode_;
  engine::Ref<engine::Animator> animator_;
  engine::Ref<engine::Camera> lastOtherCamera_;
  engine::Ref<RadiusBlur> blur_;
  std::vector<engine::Ref<BaseCameraController>> controllers_;  // by priority, from 1 on
  std::vector<engine::Ref<PenqiCtrl>> paint_;
  engine::RoutineHandle freezing_;
  float step_ = 0;  // seconds that the current step of following takes
  float velocityX_ = 0, velocityY_ = 0, velocityZ_ = 0, velocityFov_ = 0, velocityHeight_ = 0, velocityDistance_ = 0;
  float m_CameraDriftAng = 0;
  float lastHeading_ = 0, turnAmount_ = 0, turnVelocity_ = 0;
  engine::Vector3 rollUp_ = engine::kUp, rollUpVelocity_;
  float startPathTimer_ = 0;  // more than 0 while it swings in
  float blurAmount_ = 0;
  float lastSpeed_ = 0;  // km/h
  bool leaps_ = false;   // by a driver's skill: this flight has a view of its own, and no jump's shake ends it
  bool mirrored_ = false, weatherShown_ = false, wasHit_ = false, wasFlying_ = false;
};
