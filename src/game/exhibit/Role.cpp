/*
 * Loads the driver's model for a role and a skin, hangs it in the kart or on the exhibit's stand,
 * and starts the animation that suits the place. Set and Reload turn the numbers into a template
 * name; ModelNode does the loading and calls back into OnInstance, then ResetTransform if there is
 * a mount, then FinishAttachWhenCreate. Having a parent node or not decides between sitting and
 * standing. A move from SetAniTrigger is stored until DoAnim can play or discard it.
 */
#include "exhibit/Role.h"

#include "config/RzConfig.h"
#include "engine/Animator.h"
#include "engine/Sound.h"
#include "engine/Types.h"
#include "exhibit/Hat.h"
#include "exhibit/KartExhibit.h"
#include "kart/KartParts.h"

using namespace engine;

static const NameHash kSitting("Idle"), kStanding("Blend Tree");

Role::Role(bool isHighQuality, KartExhibit* exhibit)
    : ModelNode(exhibit), IsHighQuality(isHighQuality), HatNode(std::make_shared<Hat>(isHighQuality, exhibit)) {
  HatNode->SetParent(this);
}

void Role::Set(int roleId, int skinId) {
  if (roleId == Id && skinId == SkinId) return;
  Cfg = RzConfig::Instance().KartRoleCfg.GetRzKartRoleUnitCfg(roleId);
  Id = roleId;
  SkinId = skinId;
  Reload();
}

void Role::Reload() {
  if (Id == -1) return;
  // Role 12 with skin 3 becomes "Role_12_3". ModelName has to be set before Load, which compares
  // the answer with it.
  ModelName = "Role_" + std::to_string(Id) + "_" + std::to_string(SkinId);
  Load(IsHighQuality ? "AutoPrefab/RoleDisplay" : "AutoPrefab/RoleInGame", *ModelName);
}

void Role::SetVisible(bool show) {
  Visible = show;
  if (ModelObj) ModelObj->SetActive(show);
}

bool Role::IsLoadOK() const { return ModelNode::IsLoadOK() && HatNode->IsLoadOK(); }

// ---- placing ----

Transform* Role::Stand() const { return ExhibitRoot ? ExhibitRoot->StandOfDriver() : nullptr; }

Transform* Role::GetMountTransform() const {
  // A parent whose model has not arrived counts as none here, so the driver hangs on the stand
  // meanwhile.
  return ParentModel() ? ParentModel()->GetTransform().Find("RoleMount") : Stand();
}

void Role::ResetTransform() {
  ModelNode::ResetTransform();
  // The scale goes to the stand, not to the driver's model. Without a parent or a Cfg it is set
  // back to 1, which undoes that of an earlier kart.
  if (Transform* stand = Stand()) stand->SetLocalScale(kOne * (parent() && Cfg ? Cfg->_kartScale : 1));
  UpdateIdleAnimation();
}

void Role::OnInstance() {
  HatNode->ResetHideInfo();
  ModelNode::OnInstance();
  auto* mounts = ModelObj->GetComponent<RoleMountPoint>();
  if (!mounts || !mounts->hat_mount_point) return;
  // Where the driver's feet are, seen from his head while he rests: hats are modelled from there.
  SceneObject* feet = SceneObject::Create(Hat::kPlace, &ModelObj->GetTransform());
  feet->GetTransform().SetParent(&mounts->hat_mount_point->GetTransform());
}

void Role::FinishAttachWhenCreate() {
  // The hat is attached again while the old model still exists; ModelNode destroys that one
  // afterwards.
  HatNode->AttachToParent();
  ModelObj->SetActive(Visible);
  if (auto* mounts = ModelObj->GetComponent<RoleMountPoint>())
    mounts->SetRole(std::static_pointer_cast<Role>(shared_from_this()));
  DoAnim();
}

// ---- moving ----

static bool Rests(Animator& driver) {
  const Animator::StateInfo state = driver.CurrentState();
  return state.IsName(kSitting) || state.IsName(kStanding);
}

// At once, so that who stands is not seen sitting for a moment. He may already have been told to move.
void RoleMountPoint::OnEnable() {
  auto* animator = GetComponent<Animator>();
  if (auto role = role_.lock(); role && animator && Rests(*animator)) role->UpdateIdleAnimation();
}

void Role::UpdateIdleAnimation() {
  // An inactive model is skipped. RoleMountPoint::OnEnable makes up for it when the model is
  // switched on.
  auto* animator = ModelObj && ModelObj->ActiveInHierarchy() ? ModelObj->GetComponent<Animator>() : nullptr;
  if (!animator) return;
  const bool sits = parent() != nullptr;
  animator->Play(sits ? kSitting : kStanding);
  animator->SetBool("Stand", !sits);  // also ends what was set while he stood
  animator->SetTrigger(sits ? "Sit" : ExhibitRoot ? ExhibitRoot->DriverMove : "Stand");
}

void Role::SetAniTrigger(const std::string& trigger, const std::string& soundName) {
  animTrigger_ = trigger;
  soundName_ = soundName;
  // While a new model loads, the old one does not act: the request waits for
  // FinishAttachWhenCreate. A later call replaces a waiting one.
  if (ModelObj && !IsLoading) DoAnim();
}

void Role::DoAnim() {
  // A model without an Animator returns before the strings are cleared, so the request stays for
  // the next model.
  auto* animator = animTrigger_.empty() ? nullptr : ModelObj->GetComponent<Animator>();
  if (!animator) return;
  if (!soundName_.empty() && Rests(*animator)) {
    Sound::PostEvent(soundName_, &animator->Owner());
    animator->SetTrigger(animTrigger_);
  }
  animTrigger_.clear();
  soundName_.clear();
}

static void DescribeRole() {
  Describe<Role>("Role", "ModelNode")
      .ReadOnly("Id", &Role::Id)
      .ReadOnly("SkinId", &Role::SkinId)
      .ReadOnly("IsHighQuality", &Role::IsHighQuality)
      .ReadOnly("Cfg", &Role::Cfg)
      .ReadOnly("Visible", &Role::Visible)
      .ReadOnly("HatNode", &Role::HatNode)
      .Field("InitW2L", &Role::InitW2L)
      .Operation("Set", &Role::Set)
      .Operation("Reload", &Role::Reload)
      .Operation("SetVisible", &Role::SetVisible)
      .Operation("UpdateIdleAnimation", &Role::UpdateIdleAnimation)
      .Operation("SetAniTrigger", &Role::SetAniTrigger);
}
static const Description roleType(&DescribeRole);
