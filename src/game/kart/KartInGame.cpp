/*
 * Builds the model of a racing kart from loaded parts and poses it anew each frame. The overrides
 * of the base class run when parts change and note rest poses, such as arm angles and mesh
 * positions, which later steps measure against. The setters for steering and speed just store
 * values, which Update works into the pose of driver, frame and body. Its order matters: a
 * motorbike's lean needs the lift and the turn worked out earlier in the same frame. Parts and
 * whole karts are hidden by moving them far away, so the functions that give places reckon that
 * move out again.
 */
#include "kart/KartInGame.h"

#include "engine/Camera.h"
#include "engine/Time.h"
#include "kart/KartDisplay.h"
#include "kart/KartParts.h"
#include "kart/KartShadows.h"
#include "kart/Rondel.h"
#include "resource/InGameResManager.h"

using namespace engine;

// Parts are hidden by moving them here.
constexpr Vector3 farPos{-1000, -1000, -1000};

// Hashed once here instead of at each use in a frame. The texts have to match the parameters and
// states of the animator controllers.
static const NameHash kTurn("turn"), kSpeed("speed"), kHoldItem("HoldItem"), kTilt("Idle_AG_Param"),
    kWheelTilt("Idle_AG_Wheel_Param"), kOpen("FanZhongLi_Open"), kClose("FanZhongLi_Close");

// ---- its parts ----

void KartInGame::TryUpdateKart(bool loadRole) {
  useAutoPrefab = loadInGamePrefab = true;
  KartDynamicBase::TryUpdateKart(loadRole);
  if (auto* controllers = Role ? Role->GetComponent<RoleAnimControllerModify>() : nullptr)
    controllers->SwitchController(roleAnimType);
  if (roleAnimType != 1 || !CarSuspension) return;
  // LeanMotorbike turns the frame from its rest pose in every frame, so that pose is kept on an
  // empty object which is not leaned itself. The object is made once and serves later karts too;
  // just the local values are copied afresh.
  if (!CarSuspensionClone) CarSuspensionClone = SceneObject::Create("SusOrg", &GetTransform());
  Transform &rest = CarSuspensionClone->GetTransform(), &frame = CarSuspension->GetTransform();
  rest.SetLocalPosition(frame.LocalPosition());
  rest.SetLocalRotation(frame.LocalRotation());
  rest.SetLocalScale(frame.LocalScale());
}

// Like LoadResources and UpdateDisplay, this ignores its argument and passes true to the base
// class, so the driver is included whatever the caller asks for.
void KartInGame::Clear(bool) {
  RestoreEffectGroup();  // its effects hang on parts that are destroyed below
  // The cached animator belongs to the old driver; RoleAnimator() looks it up again on the new
  // one. The kart's animator sits on this object itself and stays.
  roleAnimator = nullptr;
  KartDynamicBase::Clear(true);
}

bool KartInGame::LoadResources(bool) {
  if (!KartDynamicBase::LoadResources(true)) return false;
  PutOnLayer(kLayerMainPlayer);
  // Rest positions must be noted before ShowAntiWheel moves the meshes away, because
  // ShowNormalWheel puts them back from this list.
  suspensionMeshes_.clear();
  for (auto* mesh : CarSuspension->GetComponentsInChildren<MeshRenderer>())
    suspensionMeshes_.push_back({&mesh->GetTransform(), mesh->GetTransform().LocalPosition()});
  if (auto* mounts = Role->GetComponent<RoleMountPoint>()) itemLeftHoldMount = mounts->itemLeftHoldMount;
  hasAntWheels = false;
  for (size_t wheel = 0; wheel < WP_NUM; ++wheel) {
    AntWheelAnimator[wheel] = CarAntWheels[wheel] ? CarAntWheels[wheel]->GetComponentInChildren<Animator>() : nullptr;
    // One hovering wheel is enough to set the flag. Without any, ShowAntiWheel leaves the kart as
    // it is.
    hasAntWheels |= bool(CarAntWheels[wheel]);
  }
  return true;
}

void KartInGame::UpdateDisplay(bool) {
  putColZero = true;
  KartDynamicBase::UpdateDisplay(true);
  if (!CarSuspension) return;
  // The model turns and rolls about the middle of its body, but the simulation gives the place of the road below it:
  // move the model until its wheels stand there.
  middleHeight = wheelRadius * wheelScale - suspensionPos.y - GetFrontWheelY();
  // Has to follow the line that sets middleHeight, which it turns into the model's local height.
  Resize();
  InitDir();
  // The new wheels have not been painted yet. If the old ones were red and this stayed 1,
  // SetAntiWheelState(1) would return early and leave the new ones as they came.
  antiWheelColorState = 0;
  ShowNormalWheel();
  for (size_t wheel = 0; wheel < WP_NUM; ++wheel)
    origin_wheel_y[wheel] = WheelRoot[wheel] ? WheelRoot[wheel]->LocalPosition().y : 0;
  FitWearer();
}

// Notes how each arm points at its wheel while the kart is at rest. The angle is stored negated,
// so that AimArms gets the change by adding it: an arm at 10 degrees stores -10, and a later 13
// gives 3. Slots without a wheel mount or an arm keep zeros and are skipped there too.
void KartInGame::InitDir() {
  arms_ = {};
  for (size_t wheel = 0; wheel < WP_NUM; ++wheel) {
    if (!WheelRoot[wheel] || !Dirs[wheel]) continue;
    Vector3 way = Dirs[wheel]->InverseTransformPoint(WheelRoot[wheel]->Position());
    Vector3 angles = Dirs[wheel]->LocalEulerAngles();
    arms_[wheel] = {angles, -std::atan2(-way.y, -way.x) * kRadToDeg, way.Length(), angles.z};
  }
}

// Adds to the set without clearing it, so several racers can share one and templates in common are
// listed once. If a table lacks the driver, body or wheel, or no suspension fits, nothing is added
// for this racer.
void KartInGame::GetAllResNames(const RzPlayerData& player, std::set<std::string>& names) {
  const RzConfig& tables = RzConfig::Instance();
  auto role = tables.KartRoleCfg.GetRzKartRoleUnitCfg(player.charId);
  auto body = tables.KartBodyCfg.GetRzKartBodyUnitCfg(player.kartId);
  auto wheel = tables.KartWheelCfg.GetRzKartWheelUnitCfg(player.wheelId);
  auto suspension = role && body && wheel ? SuspensionFor(*body, *wheel) : nullptr;
  if (!suspension) return;
  auto numbered = [](const char* path, int id, int skin) {
    return path + std::to_string(id) + "_" + std::to_string(skin);
  };
  // Kart 12 with skin 3 gives "AutoPrefab/KartDisplay/Kart_12_3".
  names.insert(numbered("AutoPrefab/KartDisplay/Kart_", player.kartId, player.kartSkinId));
  names.insert(InGameFolder + suspension->_prefabDisplay + "_G");
  names.insert(InGameFolder + wheel->_prefabDisplay + "_G");
  names.insert(numbered("AutoPrefab/RoleDisplay/Role_", player.charId, player.charSkinId));
  // A negative id means no hat, while 0 is a hat like the others.
  if (player.charHatId >= 0) names.insert("AutoPrefab/HatDisplay/Hat_" + std::to_string(player.charHatId));
}

void KartInGame::Start() {
  KartDynamicBase::Start();
  jumpAnims.clear();
  // Gathers the driver's animator parameters with "Play" anywhere in their name, so a controller
  // can offer more jump animations without a change here.
  if (Animator* driver = RoleAnimator())
    for (const AnimatorParameter& parameter : driver->Parameters())
      if (parameter.name.find("Play") != std::string::npos) jumpAnims.emplace_back(parameter.name);
  if (Animator* body = KartAnimator()) body->SetFloat(kTilt, 0);
  idle_ag_factor = 0;
  // Stays null when no Rondel is above this model, so the steps of the frame test it before they
  // use it.
  kart = Owner().GetComponentInParent<Rondel>();
  // The body's table entry decides whether this is a motorbike, so kartId has to be set before
  // Start runs.
  auto body = RzConfig::Instance().KartBodyCfg.GetRzKartBodyUnitCfg(kartId);
  isMotor = body && body->_roleAnimType == 1;
}

// ---- its frame ----

void KartInGame::SetCurKartSteer(int steer) {
  // Steering has three steps for the driver: up to 84 is left, 85 to 115 is straight on, 116 and
  // more is right. TurnDriver eases towards the chosen one.
  if (RoleAnimator()) destTurn = steer < 85 ? -1.0f : steer < 116 ? 0.0f : 1.0f;
}

// Runs from 0.1 to 1.1. With rotWhenTurnSpeed at 20, 20 km/h and less give 0.1, 50 give 0.6, and
// 80 and more give 1.1. As it never reaches zero, a slow motorbike can still straighten up in
// LeanMotorbike.
void KartInGame::SetSpeed(float kmh) { speedParam = Clamp01((kmh - rotWhenTurnSpeed) / 60) + 0.1f; }

void KartInGame::Update() {
  if (!canDoUpdate) return;
  KartDynamicBase::Update();
  // Repeated in each frame, because the parent moves along with whatever carries it and would
  // drift away from the hiding place.
  if (enterHide) GetTransform().Parent()->SetPosition(farPos);
  // Comes before LeanMotorbike, which needs this frame's lift angle and the pivot at the back
  // wheel.
  if (isMotor) LiftMotorbike();
  AimArms();
  MoveBody();
  TurnDriver();
  ScaleItem();
  if (kart && KartAnimator()) LeanKart();
  if (isMotor) LeanMotorbike();
  if (shadowLevel >= 2) LeanShadow();
  celebrateAnimCD = std::max(celebrateAnimCD - Time::deltaTime, 0.0f);
  // Animation clips may have moved the driver out of his seat.
  if (Role && Role->GetTransform().LocalPosition() != Vector3()) {
    Role->GetTransform().SetLocalPosition({});
    Role->GetTransform().SetLocalRotation({});
  }
  if (RoleMountObj) RoleMountObj->SetLocalEulerAngles({roleRotX, 0, 0});
  // Animation clips write kartScaleAnimValue directly, without a call, so a change has to be
  // noticed by comparison.
  if (kartScaleAnimValue != lastKartScaleAnimValue) Resize();
  if (rotSteerWheel) rotSteerWheel->SetLocalEulerAngles({0, 0, motorSteerRot * nowTurn});
}

// It grows from the road up.
void KartInGame::Resize() {
  lastKartScaleAnimValue = kartScaleAnimValue;
  const float size = KartGlobalScale * kartScaleAnimValue;
  GetTransform().SetLocalScale(kOne * size);
  // The model's origin is in its middle, so scaling alone would lift the wheels off the road or
  // sink them. With middleHeight 0.4 and size 0.5 the origin goes down to 0.2, and the wheels
  // still touch the ground.
  GetTransform().SetLocalPosition({0, middleHeight * size, 0});
}

// Turns and stretches each arm so that its end stays at the wheel, which moves on its own.
void KartInGame::AimArms() {
  for (size_t wheel = 0; wheel < WP_NUM; ++wheel) {
    if (!WheelRoot[wheel] || !Dirs[wheel]) continue;
    Arm& arm = arms_[wheel];
    Transform& node = *Dirs[wheel];
    Vector3 way = node.InverseTransformPoint(WheelRoot[wheel]->Position());
    // The inverse transform divides by the stretch given in the last frame. Multiplying it back
    // yields the true distance; otherwise the stretch would feed on itself.
    way.x *= node.LocalScale().x;
    // The direction is measured in the arm's own, already turned axes, so the sum is just what is
    // still missing since the last frame. That is why it is added to the angle and does not
    // replace it.
    arm.angle += std::atan2(-way.y, -way.x) * kRadToDeg + arm.restAngle;
    node.SetLocalEulerAngles({arm.restAngles.x, arm.restAngles.y, arm.angle});
    // An arm shorter than 0.05 at rest is not stretched, since dividing by such a length would
    // give huge or infinite scales.
    node.SetLocalScale({arm.restLength < 0.05f ? 1 : way.Length() / arm.restLength, 1, 1});
  }
}

// Moves the body to its new height when the kart begins or ends hovering.
void KartInGame::MoveBody() {
  if (!CarBody) return;
  // NaN marks that no height has been set yet. The first frame starts at the resting height at
  // once, because easing from NaN would stay NaN forever.
  if (std::isnan(curKartBodyY)) curKartBodyY = KartBodyYTarget = bodyOffset;
  curKartBodyY = Lerp(curKartBodyY, KartBodyYTarget, 0.1f);
  Vector3 at = CarBody->GetTransform().LocalPosition();
  // The lift from revving is added on top and not stored in curKartBodyY, so it does not pile up
  // from frame to frame.
  CarBody->GetTransform().SetLocalPosition({at.x, curKartBodyY + revving_.bodyLift, at.z});
}

void KartInGame::TurnDriver() {
  // Easing alone would only creep up on the target, so the last hundredth is jumped.
  nowTurn = std::abs(nowTurn - destTurn) > 0.01f ? Lerp(nowTurn, destTurn, turnSpeed * Time::deltaTime) : destTurn;
  nowTurnWithDrift = nowTurn;
  // A drift keeps the lean on its own side, whatever the steering: to the left -1 to -0.5, to the
  // right 0.5 to 1. Only the motorbike's lean uses this value; the driver's animator gets the
  // plain turn.
  if (kart && kart->CheckTurnStatus(TS_DRIFT_LEFT)) nowTurnWithDrift = nowTurn * 0.25f - 0.75f;
  if (kart && kart->CheckTurnStatus(TS_DRIFT_RIGHT)) nowTurnWithDrift = nowTurn * 0.25f + 0.75f;
  Animator* driver = RoleAnimator();
  if (!driver) return;
  driver->SetFloat(kTurn, nowTurn);
  driver->SetFloat(kSpeed, speedParam);
}

// An item grows in the driver's hand when he takes it, and shrinks when he lets it go.
void KartInGame::ScaleItem() {
  Animator* driver = RoleAnimator();
  if (!driver) return;
  // Growing from 0.01 to full size takes about a fifth of a second. The lower bound is above zero,
  // so the mount's scale can still be inverted.
  float step = 5 * Time::deltaTime;
  itemNodeScale = driver->CurrentState().IsName(kHoldItem) ? std::min(itemNodeScale + step, 1.0f)
                                                           : std::max(itemNodeScale - step, 0.01f);
  if (itemLeftHoldMount) itemLeftHoldMount->GetTransform().SetLocalScale(kOne * itemNodeScale);
}

// A kart that hovers leans into its drifts.
void KartInGame::LeanKart() {
  float target = 0;
  if (kart->CheckKartStatus(KS_ANTI_GRAVITY)) {
    idle_ag_min_adjust = Clamp01(idle_ag_min_adjust);
    // With the default minimum of 0.5, steer 0 gives 0.5 and steer 200 gives 1. A drift to the
    // right uses that as it is; one to the left subtracts 1.5 and gets -1 to -0.5. Without a
    // drift, or on the road, the target stays 0.
    float lean = idle_ag_min_adjust + static_cast<float>(kart->GetSteer()) / 200 * (1 - idle_ag_min_adjust);
    if (kart->CheckTurnStatus(TS_DRIFT_LEFT)) target = lean - 1.5f;
    if (kart->CheckTurnStatus(TS_DRIFT_RIGHT)) target = lean;
  }
  constexpr float kNoLimit = 1e30f;
  float speed = 0;  // none is kept from one frame to the next
  idle_ag_factor = SmoothDamp(idle_ag_factor, target, speed, idle_ag_adjust_time, kNoLimit, Time::deltaTime);
  KartAnimator()->SetFloat(kTilt, idle_ag_factor);
  if (idle_ag_factor == 0) return;
  // The sign picks the side: a positive factor drives the mirrored wheels and a negative one the
  // others, while the opposite side gets 0.
  for (size_t wheel : {WP_LF, WP_LC, WP_LB, WP_RF, WP_RC, WP_RB})
    if (AntWheelAnimator[wheel])
      AntWheelAnimator[wheel]->SetFloat(kWheelTilt,
                                        std::max(IsMirrored(wheel) ? idle_ag_factor : -idle_ag_factor, 0.0f));
}

// Nitro lifts a motorbike's front wheel.
void KartInGame::LiftMotorbike() {
  // The pivot for the lift is the single back wheel or, if there is none, the point midway between
  // the two back wheels.
  if (WheelRoot[WP_CB])
    motorBackPos = WheelRoot[WP_CB]->Position();
  else if (WheelRoot[WP_RB] && WheelRoot[WP_LB])
    motorBackPos = (WheelRoot[WP_RB]->Position() + WheelRoot[WP_LB]->Position()) * 0.5f;
  // SetMotorRotAroundBackWheelOn starts the lift; the end of the nitro or a drift cancels it, and
  // the wheel then comes down by itself.
  if (!kart || !kart->CheckKartStatus(KS_NITRO) || kart->IsDrifting()) isRotAroundBackWheel = false;
  float target = isRotAroundBackWheel ? rotAroundAngleLimit : 0;
  // Faster the farther there is to go. With the defaults, rising from 0 to 60 degrees starts at 45
  // degrees a second and ends at 30; coming down starts at 30 and ends at 20.
  float rate = (std::abs(target - motorXRot) / rotAroundAngleLimit + 2) * 0.5f * Time::deltaTime;
  motorXRot = MoveTowards(motorXRot, target, rate * (motorXRot < target ? rotAroundUpSpeed : rotAroundRecoverSpeed));
}

void KartInGame::LeanMotorbike() {
  if (!CarSuspension || !CarSuspensionClone) return;
  // The higher the front wheel, the less the lean; at the full lift angle it is zero. At top speed
  // in a full turn the target is 33 degrees with the defaults, which the clamp below holds to 30.
  float target = rotTurnAngleLimit * speedParam * std::abs(1 - motorXRot / rotAroundAngleLimit) * nowTurnWithDrift;
  float rate = std::abs(target - motorZRot) * 5 / rotTurnAngleLimit + 1;
  motorZRot = MoveTowards(motorZRot, target, Time::deltaTime * rate * speedParam * rotWhenTurnSpeed);
  motorZRot = std::clamp(motorZRot, -rotTurnAngleLimit, rotTurnAngleLimit);
  Transform &frame = CarSuspension->GetTransform(), &rest = CarSuspensionClone->GetTransform();
  // Start from rest each time, or the turns of earlier frames would add up.
  frame.SetLocalPosition(rest.LocalPosition());
  frame.SetLocalRotation(rest.LocalRotation());
  // Gives the frame its place, swung about the back wheel. The rotation it leaves is replaced by
  // the next line, which sets lift and lean together.
  frame.RotateAround(motorBackPos, frame.Right(), -motorXRot);
  frame.SetLocalEulerAngles({-motorXRot, 0, -motorZRot});
}

Animator* KartInGame::RoleAnimator() {
  if (!roleAnimator && Role) roleAnimator = Role->GetComponent<Animator>();
  return roleAnimator;
}

Animator* KartInGame::KartAnimator() {
  if (!kartAnimator) kartAnimator = GetComponent<Animator>();
  return kartAnimator;
}

// ---- wheels that hover ----

static void PutAt(SceneObject* wheel, size_t slot, Vector3 position) {
  if (!wheel) return;
  Transform& node = wheel->GetTransform();
  node.SetLocalPosition(position);
  node.SetLocalRotation({});
  // Mirrored slots are flipped along x, so that one wheel template can serve both sides.
  node.SetLocalScale({KartDynamicBase::IsMirrored(slot) ? -1.0f : 1.0f, 1, 1});
}

// Also runs when hovering ends: the hovering wheels then stay in view to play their closing
// animation, and the ordinary wheels and suspension remain away until ShowNormalWheel swaps them.
// The body starts to sink back at once.
void KartInGame::ShowAntiWheel(bool show) {
  if (!hasAntWheels) return;  // such a kart hovers on its ordinary wheels
  for (size_t wheel = 0; wheel < WP_NUM; ++wheel) {
    PutAt(CarAntWheels[wheel], wheel, {});
    if (CarWheels[wheel]) CarWheels[wheel]->GetTransform().SetLocalPosition(farPos);
    if (AntWheelAnimator[wheel]) AntWheelAnimator[wheel]->Play(show ? kOpen : kClose, 0.0f);
  }
  if (show)
    for (RestingNode& mesh : suspensionMeshes_)
      if (mesh.node) mesh.node->SetLocalPosition(farPos);
  KartBodyYTarget = show ? antWheelTargetPos : bodyOffset;
  if (show) SetAntiWheelShadow(1);
}

void KartInGame::ShowNormalWheel() {
  for (size_t wheel = 0; wheel < WP_NUM; ++wheel) {
    PutAt(CarAntWheels[wheel], wheel, farPos);
    if (CarWheels[wheel]) CarWheels[wheel]->GetTransform().SetLocalPosition({});
  }
  for (RestingNode& mesh : suspensionMeshes_)
    if (mesh.node) mesh.node->SetLocalPosition(mesh.position);
  SetAntiWheelShadow(0);
}

void KartInGame::SetAntiWheelState(int red) {
  // Saves searching the wheels for meshes when the colour has not changed.
  if (red == antiWheelColorState) return;
  antiWheelColorState = red;
  if (!antWheelMatBlue || !antWheelMatRed) return;
  for (auto& wheel : CarAntWheels)
    if (wheel)
      for (auto* mesh : wheel->GetComponentsInChildren<MeshRenderer>())
        if (!mesh->Name().starts_with("Effect")) mesh->sharedMaterials = {red != 0 ? antWheelMatRed : antWheelMatBlue};
}

// ---- shadows, hiding, places ----

void KartInGame::SetShadowLevel(int level) {
  // Levels 1, 2 and 3 each switch on one kind of shadow and the other two off; 0 leaves none.
  shadowLevel = level;
  if (level >= 2) PrepareShadow();
  if (kartProjectorShadowHigh) kartProjectorShadowHigh->Owner().SetActive(level == 3);
  if (kartProjectorShadow) kartProjectorShadow->Owner().SetActive(level == 2);
  // Only the spot: the light of the headlights hangs on the same object.
  if (auto* spot = kartFakeShadow ? kartFakeShadow->GetComponent<Renderer>() : nullptr) spot->SetEnabled(level == 1);
}

// Stands a copy of the kart far away, below a camera of its own.
void KartInGame::PrepareShadow() {
  // The rig is built once, when level 2 or 3 is first asked for.
  SceneObject* source = shadowComp ? nullptr : InGameResManager::LoadPrefab("kartShadowRenderCamera");
  if (!source) return;
  // It hangs on the root and not on this model, so Resize does not scale the copy as well.
  SceneObject* rig = Instantiate(*source, &GetTransform().Root());
  // Eight metres from one kart to the next, and from `farPos`, where parts of karts are hidden.
  const float away = -1008 - 8 * static_cast<float>(player_idx);
  rig->GetTransform().SetPosition(GetTransform().Position() + kOne * away);
  shadowComp = rig->GetComponentInChildren<ShadowGenerate>();
  auto* copy = rig->GetComponentInChildren<KartShadow>();
  if (!shadowComp || !copy) return;
  // The ids and putColZero come before TryUpdateKart, which builds the copy from them.
  copy->SetData(roleId, kartId, wheelId);
  copy->putColZero = true;  // as this model, so that the outline lies below it
  copy->TryUpdateKart(true);
  shadowComp->shadowKartComp = copy;
  rig->SetActive(true);  // its template may sleep
  // Calls to SetAntiWheelShadow made before the rig existed had no effect, so the picture is
  // chosen again when the shadow is ready. A kart in the middle of changing gets the hovering
  // outline.
  shadowReady_ = shadowComp->OnShadowOk.Connect(this, [this] { SetAntiWheelShadow(kartWheelState == 1 ? 0 : 1); });
}

// Straight below the kart nobody would see it: it falls a little aside, away from the sun. Farther off, where it no
// longer touches the wheels, the kart would seem to hover.
void KartInGame::LeanShadow() {
  constexpr float kHeight = 0.4f, kFarthest = 0.2f;  // metres: of what throws the shadow, and how far that goes
  const SceneLight* sun = SceneLight::Active();
  if (!sun) return;
  for (Projector* shadow : {kartProjectorShadow.Get(), kartProjectorShadowHigh.Get()}) {
    if (!shadow) continue;
    Transform& node = shadow->GetTransform();
    Vector3 way = node.Rotation().Inverse() * sun->GetTransform().Forward();
    // The floor of 0.1 keeps a sun near or below the horizon from throwing the shadow endlessly
    // far. For light along (0.6, -0.8, 0) the shift is 0.6 * 0.4 / 0.8 = 0.3, which the next line
    // shortens to 0.2.
    Vector3 aside = Vector3{way.x, 0, way.z} * (kHeight / std::max(-way.y, 0.1f));
    aside = aside * std::min(1.0f, kFarthest / std::max(aside.Length(), kFarthest));
    node.SetLocalPosition({aside.x, node.LocalPosition().y, aside.z});
  }
}

ShadowGenerate* KartInGame::ShadowComp() const { return shadowComp; }

void KartInGame::SetAntiWheelShadow(int type) {
  if (!kartProjectorShadowHigh || !shadowComp) return;
  Texture* picture = type == 1 ? shadowComp->antiWheelShadow : shadowComp->normalShadow;
  // Without a finished picture the projector keeps the texture it has.
  if (Material* own = picture ? kartProjectorShadowHigh->OwnMaterial() : nullptr) own->texture = picture;
}

void KartInGame::SetWheelPosForShadow(const PerWheel<Vector3>& ground) {
  // Sums for the straight line through the wheels' ground points that fits best, seen from behind.
  // It takes the wheels to lie evenly on both sides of x = 0, so their common height cancels out.
  float sum = 0, rise = 0, width = 0;
  int count = 0;
  for (size_t wheel = 0; wheel < WP_NUM; ++wheel) {
    if (!CarWheels[wheel]) continue;
    const Vector3& at = ground[wheel];
    sum += at.y, rise += at.x * at.y, width += at.x * at.x, ++count;
  }
  if (count == 0 || !kartFakeShadow) return;
  // Flat on the road while the kart leans, and so high that no bump cuts it off.
  kartFakeShadow->GetTransform().SetLocalPosition({0, sum / static_cast<float>(count) + 0.1f, 0});
  // Ground points (-0.5, -0.1) and (0.5, 0.1) give rise 0.1 and width 0.5, a roll of about 11
  // degrees. When all wheels stand at x = 0 both sums are zero, and atan2 gives no roll where a
  // division would fail.
  kartFakeShadow->GetTransform().SetLocalRotation(Quaternion::AngleAxis(std::atan2(rise, width) * kRadToDeg, kForward));
}

void KartInGame::SetToTransparent() {
  for (Renderer* part : Owner().GetComponentsInChildren<Renderer>()) {
    part->tint.a = 0.25f;
    if (part->Name().starts_with("Effect_")) part->Owner().SetActive(false);
  }
}

void KartInGame::SetARKartScale(float factor) {
  // Factors multiply: 2 and then 0.5 bring back the old size.
  KartGlobalScale *= factor;
  Resize();
}

void KartInGame::EnterHideScale() {
  enterHide = true;
  // Moves the parent, because Resize sets this object's own local position and would undo the
  // hiding.
  GetTransform().Parent()->SetPosition(farPos);
}

void KartInGame::RestoreScale() {
  enterHide = false;
  GetTransform().Parent()->SetLocalPosition({});
}

// While hidden, takes the part's offset from the moved parent and adds it to the place of the
// object above, where the parent sits when shown. With the parent at -1000, a part at -999.5 and
// the object above at 20, the result is 20.5.
Vector3 KartInGame::PlaceOf(const Transform& part) const {
  const Transform* holder = enterHide ? GetTransform().Parent() : nullptr;
  if (!holder || !holder->Parent()) return part.Position();
  return part.Position() - holder->Position() + holder->Parent()->Position();
}

// Empty for wheels other than the left and right back ones, and for a kart without that mark on
// its model.
std::optional<Vector3> KartInGame::GetBackWheelPos(RzWheelPos wheel) const {
  const Transform* node = wheel == WP_LB ? tyrePrintLeftTrans : wheel == WP_RB ? tyrePrintRightTrans : nullptr;
  if (!node) return {};
  return PlaceOf(*node);
}

Vector3 KartInGame::RolePos() const { return PlaceOf(Role ? Role->GetTransform() : GetTransform()); }

// Gives the world's origin when there is no mount, unlike ItemPos, which falls back to the driver.
Vector3 KartInGame::RoleMountPos() const { return RoleMountObj ? PlaceOf(*RoleMountObj) : Vector3(); }

Vector3 KartInGame::ItemPos() const {
  return itemLeftHoldMount ? PlaceOf(itemLeftHoldMount->GetTransform()) : RolePos();
}

Vector3 KartInGame::DJBPos() const {
  if (!itemLeftHoldMount) return RolePos();
  const Transform& hand = itemLeftHoldMount->GetTransform();
  return PlaceOf(hand) + hand.TransformDirection(Vector3{-0.5f, 0.125f, -0.15f} * KartGlobalScale);
}

SceneObject* KartInGame::ItemObject() const {
  // Exactly one child counts as a held item; an empty hand or several children give null.
  if (!itemLeftHoldMount || itemLeftHoldMount->GetTransform().ChildCount() != 1) return nullptr;
  return &itemLeftHoldMount->GetTransform().Child(0)->Owner();
}

static void DescribeKartInGame() {
  using K = KartInGame;
  // Templates refer to the fields and operations by these strings, so renaming a member must not
  // change its string. The operations at the end keep kartWheelState in step with the change
  // between rolling and hovering.
  Describe<K>("KartInGame", "KartDynamicBase")
      .Field("roleRotX", &K::roleRotX)
      .Field("kartScaleAnimValue", &K::kartScaleAnimValue)
      .Field("turnSpeed", &K::turnSpeed)
      .Field("motorSteerRot", &K::motorSteerRot)
      .Field("idle_ag_adjust_time", &K::idle_ag_adjust_time)
      .Field("idle_ag_anim_crossfade_time", &K::idle_ag_anim_crossfade_time)
      .Field("idle_ag_min_adjust", &K::idle_ag_min_adjust)
      .Field("boost_fire_ag_min_factor", &K::boost_fire_ag_min_factor)
      .Field("rotAroundUpSpeed", &K::rotAroundUpSpeed)
      .Field("rotAroundRecoverSpeed", &K::rotAroundRecoverSpeed)
      .Field("rotAroundAngleLimit", &K::rotAroundAngleLimit)
      .Field("rotWhenTurnSpeed", &K::rotWhenTurnSpeed)
      .Field("rotTurnAngleLimit", &K::rotTurnAngleLimit)
      .Field("antWheelMatBlue", &K::antWheelMatBlue)
      .Field("antWheelMatRed", &K::antWheelMatRed)
      .Field("ShadowGroup", &K::ShadowGroup)
      .Field("kartFakeShadow", &K::kartFakeShadow)
      .Field("kartProjectorShadow", &K::kartProjectorShadow)
      .Field("kartProjectorShadowHigh", &K::kartProjectorShadowHigh)
      .Field("arrowAnimator", &K::arrowAnimator)
      .Operation(
          "OnEnterTransform", +[](K& model) { model.kartWheelState = 0; })
      .Operation(
          "OnAntWheelReady", +[](K& model) { model.kartWheelState = -1; })
      .Operation(
          "OnNormalWheelReady", +[](K& model) { model.kartWheelState = 1; });
}
// Constructing this object at program start hands the description over; no other code here calls
// it.
static const Description kartInGameType(&DescribeKartInGame);
