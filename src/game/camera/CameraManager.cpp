/*
 * Turns what a controller wants into the movement of the kart's camera. Update asks the
 * controllers, which leave their wishes in the `dest` values, and refreshes the effects on the
 * lens. FollowTarget draws the `now` values towards those wishes and writes the root, the roll
 * node, the pivot and the camera. It runs from FixedUpdate or LateUpdate as `followStep` says, and
 * with OnRequest from neither. UpdateFollowTarget_First sets the same nodes at once, without
 * gliding.
 */
#include "camera/CameraManager.h"

#include "camera/CameraControllers.h"
#include "config/ConfigHelper.h"
#include "effects/EffectPlayer.h"
#include "effects/RadiusBlur.h"
#include "effects/RzGFXQuality.h"
#include "engine/Time.h"
#include "kart/RaceShown.h"
#include "kart/Rondel.h"
#include "scripting/LuaValue.h"
#include "setup/RzData.h"

using namespace engine;
using LuaSystem::LuaValue;

Rondel* CameraManager::getOwner() const { return owner; }

void CameraManager::Awake() {
  thisCamera = Owner().GetComponentInChildren<Camera>(true);
  // Both nodes are found by their place above the camera, so nothing may be put between them.
  // Without a camera they stay empty, and PlacePivot and updateRotation move no node.
  pivot_ = thisCamera ? thisCamera->GetTransform().Parent() : nullptr;
  rollNode_ = pivot_ ? pivot_->Parent() : nullptr;
  if (thisCamera) {
    constexpr float kEffectDistance = 60;
    auto& distances = thisCamera->layerCullDistances;
    distances[kLayerMainPlayer] =
        LuaValue::Get<bool>("RzLuaData.isDisableKartCull") ? 0 : LuaValue::Get<float>("RzLuaData.kartCullDistance");
    distances[kLayerEffects] = kEffectDistance;
    distances[kLayerInGameObj] = 0;
    blur_ = thisCamera->GetComponent<RadiusBlur>();
  }
  EffectPlayer::isEffectOn = true;
  if (blur_) blur_->SetEnabled(RzGFXQuality::Instance().IsMotionBlurOn());
  auto found = Owner().GetComponents<BaseCameraController>();
  controllers_.assign(found.size(), {});
  // Priority 1 goes to place 0. Priority 0 becomes -1, which as an unsigned number fails the size
  // check, as does priority 5 among three controllers. Of two with the same priority, the one
  // found later stays.
  for (BaseCameraController* controller : found)
    if (auto place = static_cast<size_t>(controller->priority - 1); place < found.size())
      controllers_[place] = controller;
}

// ---- every frame ----

void CameraManager::Update() {
  if (!weatherShown_) ShowWeather();
  ChooseController();
  startPathTimer_ = std::max(0.0f, startPathTimer_ - Time::deltaTime);
  ShowSpeedLines();
  mirrored_ = OwnerIsCameraMirror();
  if (thisCamera) thisCamera->subject = owner ? &owner->GetTransform() : nullptr;
  FeelHits();
  DropPaint();
  RampBlur();
}

void CameraManager::LateUpdate() {
  // After all updates: one of them may have changed to this camera.
  if (Rondel* kart = ShownRace().main_player; kart && lastOtherCamera_)
    lastOtherCamera_->GetTransform().LookAt(kart->GetTransform().Position());
  if (followStep == FollowStep::Frame) FollowTarget(Time::deltaTime);
}
void CameraManager::FixedUpdate() {
  if (followStep == FollowStep::Physics) FollowTarget(Time::fixedDeltaTime);
}

void CameraManager::ShowWeather() {
  // Set before the track is looked up, so a missing track is not looked up again each frame.
  weatherShown_ = true;
  auto track = LuaSystem::ConfigHelper::GetTrackById(Race().trackId);
  if (!track) return;
  enum { Rain = 1, Snow, RainAndSnow, Sand };
  SetEffect(Effect_Rain, track->weather == Rain || track->weather == RainAndSnow);
  SetEffect(Effect_Snow, track->weather == Snow || track->weather == RainAndSnow);
  SetEffect(Effect_Sand, track->weather == Sand);
}

void CameraManager::ChooseController() {
  // The first that answers true ends the round, so no later one writes over its values. When none
  // does, the `dest` values keep what they last held.
  for (const auto& controller : controllers_)
    if (controller && controller->checkState()) return;
}

static int SpeedLinesOf(const Rondel* kart) {
  using enum RzNitroType;
  constexpr int kNone = -1;
  // On a road that turns over, lines that do not turn with it make dizzy.
  if (!kart || kart->CheckKartStatus(KS_ANTI_GRAVITY)) return kNone;
  bool burns = kart->CheckKartStatus(KS_NITRO);
  auto nitro = static_cast<RzNitroType>(kart->curNitroType);
  bool bySkill = burns && (nitro == NT_Skill || nitro == NT_SkillSpeedMode || nitro == NT_SkillSpeedModeSec);
  // The order decides: `isInBrumblyNitro` wins even when KS_NITRO is not set, while `nitroSecFlag`
  // counts only together with one of the three skill nitros.
  if (kart->isInBrumblyNitro >= 1 || (kart->nitroSecFlag && bySkill)) return CameraManager::Effect_Vline_SecNitro;
  if (bySkill) return CameraManager::Effect_Vline_Nitro;
  if (burns || kart->CheckKartStatus(KS_WIND_BREAK_NITRO))
    return kart->isInRaskoGhost ? CameraManager::Effect_Vline_SecNitro : CameraManager::Effect_Vline;
  return kart->CheckKartStatus(KS_DRIFT_NITRO) ? CameraManager::Effect_Vline : kNone;
}
// They are what the driver sees. After the finish one looks at him, and at the result.
void CameraManager::ShowSpeedLines() {
  int shown = SpeedLinesOf(isFinishLookBack ? nullptr : owner.Get());
  for (int lines : {Effect_Vline, Effect_Vline_Nitro, Effect_Vline_SecNitro}) SetEffect(lines, lines == shown);
}

// The camera shakes when an item or a wall stops the kart, and when the kart lands after a long flight.
void CameraManager::FeelHits() {
  // No brake takes kBlow in a frame. A kart that suddenly stands was put back on the road.
  constexpr float kBlow = 9, kStands = 5;  // km/h
  bool isHit = owner && owner->CheckKartStatus(KS_TOOL_STOP), flies = owner && owner->CheckKartStatus(KS_LONGJUMP);
  float speed = owner ? owner->cur_speed_kmh : 0;
  // From 60 to 48 km/h in one frame is a loss of 12 and shakes. From 60 to 3 does not, since 3 is
  // not above kStands. A blow in the very frame of a landing plays the strong shake alone.
  if ((isHit && !wasHit_) || (speed > kStands && lastSpeed_ - speed > kBlow))
    PlayCameraShakeStrong12();
  else if (wasFlying_ && !flies)
    PlayCameraShake();
  wasHit_ = isHit;
  // Has to come after PlayCameraShake, which reads `leaps_`: the landing that ends a leap stays
  // without a shake, and the next one has it again.
  if (wasFlying_ && !flies) leaps_ = false;
  wasFlying_ = flies;
  lastSpeed_ = speed;
}

void CameraManager::RampBlur() {
  if (!blur_ || !blur_->Enabled()) return;
  constexpr float kRate = 40;  // a second
  // It comes and goes with the speed lines: not over the driver and his result.
  float target = OwnerIsNitro() && !isFinishLookBack ? RadiusBlurAmount : 0, step = kRate * Time::deltaTime;
  if (blurAmount_ < target) blurAmount_ += step;
  if (blurAmount_ > target) blurAmount_ -= step;
  // Not std::clamp: a template may set an amount below 0.
  blur_->blurAmount = blurAmount_ = std::max(0.0f, std::min(blurAmount_, RadiusBlurAmount));
}

// ---- following ----

void CameraManager::SmoothTo(float& now, float destination, float& velocity) const {
  constexpr float kClose = 0.01f, kNoLimit = 1e30f;
  // `velocity` carries the speed of one value from step to step, so two values must not share one.
  // Time comes from `step_`, since a physics step and a frame differ in length. Within 0.01 of the
  // goal the value rests where it is.
  if (std::abs(now - destination) > kClose) now = SmoothDamp(now, destination, velocity, smoothTime, kNoLimit, step_);
}

void CameraManager::FollowTarget(float deltaTime) {
  step_ = deltaTime;
  FollowTurns(deltaTime);
  updateFov(false);
  updateHeightAndDistance(false);
  // TurnAmount divides by `deltaTime`, so a step of no length has to end here. The field of view,
  // height and distance need no target; the angles wait for one.
  if (deltaTime <= 0 || !followTarget) return;

  Vector3 up = m_FollowVelocity ? kUp : followTarget->Up();
  turnAmount_ = TurnAmount(followTarget->Forward(), deltaTime);
  PlaceRoot();
  const bool hovers = OwnerHovers();
  // For vectors of length 1 the product is the cosine of the angle between them, so the default
  // 0.707 means about 45 degrees. At 60 degrees it is 0.5, and the fast rate applies. The inverse
  // of the rate is the smoothing time: 0.2 seconds for a rate of 5.
  float rate = hovers || Dot(rollUp_, up) < m_RollThreshold ? m_RollSpeedFast : m_RollSpeed;
  rollUp_ = SmoothDamp(rollUp_, up, rollUpVelocity_, 1 / rate, 1e30f, deltaTime);
  // Built from the kart's right side and the smoothed up, so that it stands at a right angle to
  // `rollUp_` even while that lags behind the kart. Right (1, 0, 0) and up (0, 1, 0) give (0, 0,
  // 1).
  Vector3 forward = Cross(followTarget->Right(), rollUp_).Normalized();
  Transform& root = GetTransform();
  const float turnSpeed = hovers ? 2 * m_TurnSpeed : m_TurnSpeed;
  // Each step goes a share of the remaining way: speed 1, a full turn amount and 0.02 seconds make
  // 2 percent. At a turn amount of 0 the root keeps its rotation, while PlaceRoot still moves it
  // along.
  root.SetRotation(
      Lerp(root.Rotation(), Quaternion::LookRotation(forward, rollUp_), Clamp01(turnSpeed * turnAmount_ * deltaTime)));
  updateRotation(false);
}

// The view leans into turns, and more slowly out of them.
void CameraManager::FollowTurns(float deltaTime) {
  if (!owner) return;
  float goal = 0, rate = m_CameraTurnAngSpeed;
  switch (owner->GetKartTurnStatus()) {
    case TS_DRIFT_LEFT: goal = -m_CameraDriftAngMax, rate = m_CameraDriftAngSpeed; break;
    case TS_DRIFT_RIGHT: goal = m_CameraDriftAngMax, rate = m_CameraDriftAngSpeed; break;
    case TS_TURN_LEFT: goal = -m_CameraTurnAngMax; break;
    case TS_TURN_RIGHT: goal = m_CameraTurnAngMax; break;
    default: break;
  }
  m_CameraDriftAng = MoveTowards(m_CameraDriftAng, goal, rate * deltaTime);
}

// How far the camera turns with the kart, 0 to 1. When the kart spins, the camera stays behind and watches it turn.
float CameraManager::TurnAmount(Vector3 forward, float deltaTime) {
  constexpr float kNoLimit = 1e30f, kFreeShare = 0.75f, kLettingGo = 0.1f, kCatchingUp = 1;
  if (m_FollowVelocity) return SmoothDamp(turnAmount_, 1, turnVelocity_, m_SmoothTurnTime, kNoLimit, deltaTime);
  float heading = std::atan2(forward.x, forward.z) * kRadToDeg;
  // DeltaAngle takes the short way round, so a step from 179 to -179 degrees counts as 2 and not
  // as 358.
  float spin = std::abs(DeltaAngle(lastHeading_, heading)) / deltaTime;
  lastHeading_ = heading;
  // A limit of 0 or less turns the lag off, and keeps the division below from meeting a 0.
  if (m_SpinTurnLimit <= 0) return 1;
  // This is 1 up to three quarters of the limit, 0 from the limit on, and falls evenly between:
  // with a limit of 90 it is 1 at 67.5, 0.5 at 78.75 and 0 at 90.
  float wanted = Clamp01((spin - m_SpinTurnLimit) / (kFreeShare * m_SpinTurnLimit - m_SpinTurnLimit));
  return SmoothDamp(turnAmount_, wanted, turnVelocity_, turnAmount_ > wanted ? kLettingGo : kCatchingUp, kNoLimit,
                    deltaTime);
}

void CameraManager::PlaceRoot() {
  Vector3 place = followTarget->TransformPoint(PosAnimValue);
  if (isFinishLookBack) place += followTarget->Rotation() * CameraFinishLookBackOffset;
  GetTransform().SetPosition(place);
}

void CameraManager::PlacePivot() {
  if (!pivot_) return;
  Vector3 place{0, nowHeight, -nowDistance};
  if (isFinishLookBack) place += {0, 0.1f, -(CameraFinishLookBackDis + 0.4f)};
  pivot_->SetLocalPosition(place);
}

void CameraManager::updateFov(bool firstUpdate) {
  if (!thisCamera) return;
  if (firstUpdate)
    thisCamera->fieldOfView = destfov;
  else
    SmoothTo(thisCamera->fieldOfView, destfov, velocityFov_);
}

void CameraManager::updateHeightAndDistance(bool firstUpdate) {
  if (firstUpdate) {
    nowHeight = destHeight, nowDistance = destDistance;
  } else {
    SmoothTo(nowHeight, destHeight, velocityHeight_);
    SmoothTo(nowDistance, destDistance, velocityDistance_);
  }
  PlacePivot();
}

void CameraManager::updateRotation(bool firstUpdate) {
  if (firstUpdate) {
    nowX = destX, nowY = destY, nowZ = destZ;
  } else {
    SmoothTo(nowX, destX, velocityX_);
    SmoothTo(nowY, destY, velocityY_);
    SmoothTo(nowZ, destZ, velocityZ_);
  }
  if (!pivot_ || !rollNode_) return;
  constexpr float kFinishYaw = 5;
  // Pitch and yaw go to the pivot, roll and the swing to the node above it. Half a turn of the
  // upper node carries the whole arm to the other side of the kart; the same turn of the pivot
  // would only turn the camera on the spot.
  pivot_->SetLocalEulerAngles({nowX + PivotXRotAnimValue, isFinishLookBack ? nowY - kFinishYaw : nowY, 0});
  // The view at the finish goes before looking back, and that before the swing at the start, which
  // runs from 180 degrees through 90 at half time to 0.
  float yaw = 0;
  if (isFinishLookBack)
    yaw = 180 - CameraFinishLookBackRot;
  else if (isLookBack)
    yaw = 180;
  else if (startPathTimer_ > 0)
    yaw = startPathTimer_ / startPathTime * 180;
  // What levels the picture on a leaning road has to turn the other way where the camera looks back.
  const float roll = nowZ * std::cos(yaw * kDegToRad);
  // With `nowZ` at 10 the roll is 10 at yaw 0, nothing at 90 and -10 at 180. The clip's share is
  // added afterwards and keeps its sign.
  rollNode_->SetLocalEulerAngles({0, yaw, roll + PivotZRotAnimValue});
}

void CameraManager::init() {
  updateFov(true);
  updateHeightAndDistance(true);
  updateRotation(true);
}

void CameraManager::UpdateFollowTarget_First() {
  init();
  if (!followTarget) return;
  // What the old place left behind has to go: a low turn amount would hold the new view back, and
  // an old roll velocity would tip it.
  turnAmount_ = 1;
  GetTransform().SetPosition(followTarget->TransformPoint(PosAnimValue));
  rollUp_ = followTarget->Up();
  rollUpVelocity_ = {};
  GetTransform().SetRotation(Quaternion::LookRotation(Cross(followTarget->Right(), rollUp_).Normalized(), rollUp_));
  if (blur_ && blur_->Enabled()) blur_->blurAmount = blurAmount_ = 0;
}

// A right side of (0.866, 0.5, 0) rises by 30 degrees, which at a scale of 0.6 makes a roll of
// -18, or 18 in a mirrored view. The clamp keeps this part within 27 degrees either way at that
// scale. The lean into turns comes on top, is not mirrored, and stays when the kart hovers.
float CameraManager::GetCameraAng(Vector3 worldX) const {
  auto orNone = [](float value) { return std::abs(value) < 0.0001f ? 0 : value; };
  float level = orNone(std::sqrt(worldX.x * worldX.x + worldX.z * worldX.z));
  float tilt = std::atan2(orNone(worldX.y), level) * kRadToDeg;  // -90 to 90, since `level` is never negative
  if (OwnerHovers()) tilt = 0;
  float roll = -std::clamp(tilt, -45.0f, 45.0f) * m_CameraRotZScale;
  return (mirrored_ ? -roll : roll) + m_CameraDriftAng;
}

void CameraManager::DoStartPath() { startPathTimer_ = startPathTime; }
void CameraManager::StopStartPath() { startPathTimer_ = 0; }

// ---- the owner ----

bool CameraManager::OwnerIsNitro() const {
  // KS_WIND_BREAK_NITRO does not count here, so by itself it brings speed lines without blur.
  return owner && (owner->CheckKartStatus(KS_NITRO) || owner->CheckKartStatus(KS_DRIFT_NITRO));
}
bool CameraManager::OwnerHovers() const { return owner && owner->CheckKartStatus(KS_ANTI_GRAVITY); }
bool CameraManager::OwnerIsDift() const { return owner && owner->IsDrifting(); }
bool CameraManager::OwnerIsPolice() const { return owner && owner->IsInPolice(); }
bool CameraManager::OwnerIsNormal() const { return owner && !OwnerIsNitro() && !OwnerIsDift(); }
bool CameraManager::OwnerIsCameraMirror() const { return owner && owner->CheckKartStatus(KS_MIRROR_CAMERA); }

static void DescribeCameraRig() {
  using C = CameraManager;
  DescribeEnum("CameraFollowStep")
      .Constant("Physics", C::FollowStep::Physics)
      .Constant("Frame", C::FollowStep::Frame)
      .Constant("OnRequest", C::FollowStep::OnRequest);
  // The strings are kept by hand: renaming a member does not rename its field. `smoothTime` and
  // `SmoothTime` lead to the same member.
  Describe<C>("CameraManager", "Component")
      .Field("followStep", &C::followStep)
      .Field("smoothTime", &C::smoothTime)
      .Field("m_TurnSpeed", &C::m_TurnSpeed)
      .Field("m_RollSpeed", &C::m_RollSpeed)
      .Field("m_RollSpeedFast", &C::m_RollSpeedFast)
      .Field("m_RollThreshold", &C::m_RollThreshold)
      .Field("m_FollowVelocity", &C::m_FollowVelocity)
      .Field("m_SpinTurnLimit", &C::m_SpinTurnLimit)
      .Field("m_SmoothTurnTime", &C::m_SmoothTurnTime)
      .Field("m_CameraRotZScale", &C::m_CameraRotZScale)
      .Field("m_CameraDriftAngMax", &C::m_CameraDriftAngMax)
      .Field("m_CameraTurnAngMax", &C::m_CameraTurnAngMax)
      .Field("m_CameraDriftAngSpeed", &C::m_CameraDriftAngSpeed)
      .Field("m_CameraTurnAngSpeed", &C::m_CameraTurnAngSpeed)
      .Field("RadiusBlurAmount", &C::RadiusBlurAmount)
      .Field("startPathTime", &C::startPathTime)
      .Field("CameraUpAnimTime", &C::CameraUpAnimTime)
      .Field("CameraUpFinishAnimTime", &C::CameraUpFinishAnimTime)
      .Field("CameraFinishLookBackOffset", &C::CameraFinishLookBackOffset)
      .Field("CameraFinishLookBackDis", &C::CameraFinishLookBackDis)
      .Field("CameraFinishLookBackRot", &C::CameraFinishLookBackRot)
      .Field("PivotXRotAnimValue", &C::PivotXRotAnimValue)
      .Field("PivotZRotAnimValue", &C::PivotZRotAnimValue)
      .Field("PosAnimValue", &C::PosAnimValue)
      .Field("screenEffects", &C::screenEffects)
      .Field("CountDownObject", &C::CountDownObject)
      .Field("screenCoverObj", &C::screenCoverObj)
      .Field("_motion", &C::_motion)
      // What controllers read and write.
      .Field("SmoothTime", &C::smoothTime)
      .Field("Destfov", &C::destfov)
      .Field("DestX", &C::destX)
      .Field("DestY", &C::destY)
      .Field("DestZ", &C::destZ)
      .Field("DestHeight", &C::destHeight)
      .Field("DestDistance", &C::destDistance)
      .Field("NowX", &C::nowX)
      .Field("NowY", &C::nowY)
      .Field("NowZ", &C::nowZ)
      .Field("NowHeight", &C::nowHeight)
      .Field("NowDistance", &C::nowDistance)
      .Field("InSpecialCamera", &C::inSpecialCameraArea);
}
static const Description kCameraRigTypes(&DescribeCameraRig);
