/*
 * Makes things beside the road answer karts. The zones of a sign count the player in and out on
 * the sign's mark, and the manager above the signs reads that count in its updates, together with
 * the state of the shown kart, to choose the faces' materials. The barrier works by itself: a
 * touch sets a target angle and restarts a timer, and Update turns the arm towards the target. A
 * ghost group is settled once, in Awake.
 */
#include "course/DriftMarks.h"

#include "engine/Time.h"
#include "kart/CGhost.h"
#include "kart/RaceShown.h"
#include "kart/Rondel.h"
#include "setup/RzData.h"

using namespace engine;

// ---- signs ----

static MeshRenderer* FaceOf(const Transform& sign, const char* name) {
  Transform* side = sign.Find(name);
  // Null also when the side has two or more children, since it would be unclear which of them is
  // the face.
  return side && side->ChildCount() == 1 ? side->Child(0)->GetComponent<MeshRenderer>() : nullptr;
}

void DriftMarkManager::Start() {
  signs_.clear();
  for (Transform* child : GetTransform().Children()) {
    if (!child->Name().starts_with("Sign")) continue;
    Sign sign{child->GetComponent<DriftMarkObject>(), FaceOf(*child, "A1"), FaceOf(*child, "A2")};
    // One sign without a face spoils the group: its maker sees none. Without a mark it just never shines.
    if (!sign.a1 || !sign.a2) return Owner().SetActive(false);
    signs_.push_back(sign);
  }
}

void DriftMarkManager::Update() {
  isValid = Race().singleGameMode == RzSingleGameMode::SubMode_Drift;
  if (!isValid) return Owner().SetActive(false);
  const Rondel* kart = ShownRace().main_player;
  if (!kart) return;
  // Either kind of drift will do, but the status bit alone is not enough: IsDrifting must agree.
  bool drifts = (kart->kart_status & (KS_ON_PERFECT_DRIFT | KS_ON_NORMAL_DRIFT)) && kart->IsDrifting();
  for (Sign& sign : signs_) Light(sign, drifts && sign.mark && sign.mark->enterCount > 0);
}

// The exchange stores the new state and returns the old one, so materials are touched just when
// the state changes. `shines` begins as false, so a sign keeps the materials it was built with
// until it first lights up.
void DriftMarkManager::Light(Sign& sign, bool on) const {
  if (std::exchange(sign.shines, on) == on) return;
  if (sign.a1) sign.a1->sharedMaterials = {on ? A1SpecialMat : A1NormalMat};
  if (sign.a2) sign.a2->sharedMaterials = {on ? A2SpecialMat : A2NormalMat};
}

static bool IsPlayer(const Collider& body) {
  const auto* kart = body.Owner().GetComponentInParent<Rondel>();
  return kart && kart->player_idx == 0;
}
// Zones are counted because they may overlap: entering two gives 2, leaving one gives 1, and the
// sign can still shine.
void DriftMarkTrigger::OnTriggerEnter(Collider& other) {
  if (parentObj && IsPlayer(other)) parentObj->Enter();
}
void DriftMarkTrigger::OnTriggerExit(Collider& other) {
  if (parentObj && IsPlayer(other)) parentObj->Leave();
}

// ---- the barrier ----

void GanUpTrigger::OnTriggerEnter(Collider&) {
  local_timer = 0;
  cur_target_angle = TargetAngle;
}

void GanUpTrigger::Update() {
  // With the default values the arm needs 70 / 140 = 0.5 seconds to rise. The timer runs from the
  // touch and not from the top, so the arm rests there for about 1.5 seconds before it comes down
  // in another 0.5. A new touch on the way down sends it up again from where it is.
  cur_angle = MoveTowards(cur_angle, cur_target_angle, MoveSpeed * Time::deltaTime);
  local_timer += Time::deltaTime;
  if (local_timer >= StayUpTime && cur_angle != 0) cur_target_angle = 0;
  if (gan) gan->SetLocalEulerAngles({cur_angle, 0, 0});
}

// ---- ghosts ----

void GhostSelect::Awake() {
  auto ghosts = Owner().GetComponentsInChildren<CGhost>();
  if (ghosts.size() >= 2) ghosts.front()->Owner().SetActive(true);
}

static void DescribeDriftMarks() {
  using M = DriftMarkManager;
  Describe<M>("DriftMarkManager", "Component")
      .Field("A1NormalMat", &M::A1NormalMat)
      .Field("A1SpecialMat", &M::A1SpecialMat)
      .Field("A2NormalMat", &M::A2NormalMat)
      .Field("A2SpecialMat", &M::A2SpecialMat);
  Describe<DriftMarkObject>("DriftMarkObject", "Component").Field("enterCount", &DriftMarkObject::enterCount);
  Describe<DriftMarkTrigger>("DriftMarkTrigger", "Component");
  Describe<GanUpTrigger>("GanUpTrigger", "Component")
      .Field("gan", &GanUpTrigger::gan)
      .Field("TargetAngle", &GanUpTrigger::TargetAngle)
      .Field("MoveSpeed", &GanUpTrigger::MoveSpeed)
      .Field("StayUpTime", &GanUpTrigger::StayUpTime);
  Describe<GhostSelect>("GhostSelect", "Component");
}
static const Description kDriftMarkTypes(&DescribeDriftMarks);
