/*
 * Gives the small components on karts and drivers their behaviour and makes them known to the
 * engine by name. Lookups by node name find a body's exhausts and a hat's height, and the clips of
 * a hovering wheel report their progress to the KartInGame above them. Absent nodes and references
 * are skipped, so a template may leave them out.
 */
#include "kart/KartParts.h"

#include "effects/EffectPlayer.h"
#include "kart/KartInGame.h"

using namespace engine;

void RoleAnimControllerModify::SwitchController(int type) {
  // Another type, or a controller that isn't set, leaves the animator as it is.
  AnimatorController* wanted = type == 0 ? originalCtrl : type == 1 ? motoCtrl : nullptr;
  if (auto* animator = wanted ? GetComponent<Animator>() : nullptr) animator->controller = wanted;
}

std::vector<Transform*> ExhaustsOf(const SceneObject& body) {
  std::vector<Transform*> found;
  // The order of the names is the order of the result. KartInGame::ConfigBoostEffect gives the
  // first two to the left and right tail gas, so Boost_L and Boost_R must stay in front.
  for (const char* name : {"Boost_L", "Boost_R", "Boost1", "Boost2", "Boost3", "Boost4", "Boost5", "Boost6"})
    if (Transform* exhaust = body.GetTransform().Find(name)) found.push_back(exhaust);
  return found;
}

float NameLift(const SceneObject* hat) {
  const Transform* tall = hat ? hat->GetTransform().Find("Tall") : nullptr;
  // Without a hat or a "Tall" node the name isn't raised.
  return tall ? tall->LocalPosition().y : 0;
}

// State 0 means that a change has begun; 1 and -1 tell which clip has ended. A wheel that isn't
// below a KartInGame is ignored.
static void Changed(const Component& wheel, int state) {
  auto* model = wheel.Owner().GetComponentInParent<KartInGame>();
  if (!model) return;
  if (state == 1) model->ShowNormalWheel();
  model->kartWheelState = state;
}
void KartAntWheelController::OnAnimBegin() { Changed(*this, 0); }
void KartAntWheelController::OnAntWheelCallbackEnd() { Changed(*this, 1); }
void KartAntWheelController::OnNormalWheelCallbackEnd() { Changed(*this, -1); }

void BoostEffectPlayer::LoadEffect() {
  // Only the two base flames are loaded here.
  for (auto& flame : {boostBigBase, boostSmallBase})
    if (flame) flame->LoadEffect();
}

static void DescribeKartParts() {
  Describe<RoleMountPoint>("RoleMountPoint", "Component")
      .Field("itemLeftHoldMount", &RoleMountPoint::itemLeftHoldMount)
      .Field("hat_mount_point", &RoleMountPoint::hat_mount_point);
  Describe<RoleAnimControllerModify>("RoleAnimControllerModify", "Component")
      .Field("originalCtrl", &RoleAnimControllerModify::originalCtrl)
      .Field("motoCtrl", &RoleAnimControllerModify::motoCtrl);
  Describe<WheelParams>("WheelParams", "Component")
      .Field("suspension_len", &WheelParams::suspension_len)
      .Field("jump_suspension_speed", &WheelParams::jump_suspension_speed)
      .Field("suspension_acc", &WheelParams::suspension_acc)
      .Field("suspension_speed_damp", &WheelParams::suspension_speed_damp);
  // These are registered as operations, so that clips can call them; the strings have to match the
  // names used in the clips.
  Describe<KartAntWheelController>("KartAntWheelController", "Component")
      .Operation("OnAnimBegin", &KartAntWheelController::OnAnimBegin)
      .Operation("OnAntWheelCallbackEnd", &KartAntWheelController::OnAntWheelCallbackEnd)
      .Operation("OnNormalWheelCallbackEnd", &KartAntWheelController::OnNormalWheelCallbackEnd);
  Describe<BoostEffectPlayer>("BoostEffectPlayer", "Component")
      .Field("boostBig", &BoostEffectPlayer::boostBig)
      .Field("boostBigBase", &BoostEffectPlayer::boostBigBase)
      .Field("boostSmall", &BoostEffectPlayer::boostSmall)
      .Field("boostSmallBase", &BoostEffectPlayer::boostSmallBase);
}
static const Description kartPartsTypes(&DescribeKartParts);
