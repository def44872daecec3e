/*
 * Builds a kart out of suspension, body and wheels whose templates arrive at different times. A
 * change of ids becomes a request in a queue; DoLoad starts the front one, Start asks for its
 * templates, and the last to arrive leads to OnAllLoadFinish, which puts the parts together and
 * starts the next request. The suspension follows from body and wheels together, and its model
 * carries both. The height of the whole depends on the size of the wheels and on where the
 * suspension mounts them.
 */
#include "exhibit/Kart.h"

#include <cmath>

#include "engine/Time.h"
#include "engine/Types.h"
#include "exhibit/Aerial.h"
#include "exhibit/KartExhibit.h"
#include "exhibit/Role.h"

using namespace engine;

static const RzConfig& Tables() { return RzConfig::Instance(); }
static std::shared_ptr<RzKartBodyUnitCfg> BodyRow(int id) {
  return config::FindRow(Tables().KartBodyCfg.kart_bodies, &RzKartBodyUnitCfg::id, id);
}

// ---- the body ----

KartBody::KartBody(KartExhibit* exhibit)
    : ModelNode(exhibit),
      AerialNode(std::make_shared<Aerial>(exhibit)),
      BoostNode(std::make_shared<Boost>([this] { return ModelObj.Get(); }, [this] { TellExhibit(); })) {
  // The antenna gets the body as its parent. The flames got functions instead of a model, because
  // the body has none yet and may change it later; both functions hold `this`, so they must not be
  // called once the body is gone.
  AerialNode->SetParent(this);
}

// The new driver is stored before the old one is detached, so RoleNode already names the new one
// while the old one's SetParent runs. Null empties the seat.
void KartBody::SetRole(std::shared_ptr<Role> role) {
  if (role == RoleNode) return;
  if (auto old = std::exchange(RoleNode, role)) old->SetParent(nullptr);
  if (role) role->SetParent(this);
}

Transform* KartBody::GetMountTransform() const { return ParentModel() ? &ParentModel()->GetTransform() : Home(); }

// Sets the position afresh from the table's offsets instead of adding to the present one, so the
// shaking cannot add up. Without a model or a row nothing moves.
void KartBody::Place(float up) {
  if (ModelObj && Cfg) ModelObj->GetTransform().SetLocalPosition({0, Cfg->_offset + up, Cfg->_offsetZ});
}
void KartBody::ResetTransform() {
  if (!ModelObj) return;
  ModelObj->GetTransform().SetLocalScale(kOne);
  ModelObj->GetTransform().SetLocalRotation({});
  Place(0);
}
// The sine runs through ten full turns a second and moves the body by at most 0.0025 up or down:
// at 0.025 seconds the angle is half of pi and the body is at its highest.
void KartBody::Update() { Place(0.0025f * std::sin(20 * kPi * Time::time)); }

void KartBody::FinishAttachWhenCreate() {
  AerialNode->AttachToParent();
  BoostNode->AttachToParent();
  if (RoleNode) RoleNode->AttachToParent();
}

// The driver is left out here; KartExhibit asks him separately, since either of the two may be
// invisible.
bool KartBody::IsLoadOK() const { return ModelNode::IsLoadOK() && AerialNode->IsLoadOK() && BoostNode->IsLoadOK; }

void KartBody::Drop() {
  BoostNode->Drop();
  ModelNode::Drop();
}

// ---- requests ----

Kart::Kart(bool isHighQuality, Transform* root, KartExhibit* exhibit)
    : ModelNode(exhibit), IsHighQuality(isHighQuality), Body(std::make_shared<KartBody>(exhibit)), rootTrans_(root) {
  Body->SetParent(this);
}

int Kart::GetSuspensionId(int kartId, int tyreId) const {
  auto body = BodyRow(kartId);
  auto wheel = Tables().KartWheelCfg.GetRzKartWheelUnitCfg(tyreId);
  return body && wheel ? KartDynamicBase::SuspensionIdFor(*body, *wheel) : -1;
}

// Compares with the ids last asked for, not with what has been loaded, so repeating a request that
// still waits adds nothing. Parts that stay keep -1 in the request: going from kart 3 with tyre 2
// to kart 3 with tyre 5 sets just TyreId, and AddLoader may add a suspension.
void Kart::SetKartAndTyre(int kartId, int skinId, int tyreId) {
  bool isNewBody = kartId != KartId || skinId != SkinId, isNewTyre = tyreId != TyreId;
  if (!isNewBody && !isNewTyre) return;
  auto info = std::make_shared<KartLoadInfo>();
  if (isNewBody) info->KartId = KartId = kartId, info->KartSkinId = SkinId = skinId;
  if (isNewTyre) info->TyreId = TyreId = tyreId;
  AddLoader(info);
}

// Needs KartId and TyreId to be up to date, because the suspension is worked out from the pair. If
// the tables have none, SuspensionId becomes -1 and the request leaves the present suspension in
// place.
void Kart::AddLoader(std::shared_ptr<KartLoadInfo> info) {
  int suspension = GetSuspensionId(KartId, TyreId);
  if (suspension != SuspensionId) info->SuspensionId = SuspensionId = suspension;
  loadQueue_.push_back(info);
  DoLoad();
}

// The request in progress stays at the front with IsStart set, so calling this again while it
// loads does nothing.
void Kart::DoLoad() {
  if (!loadQueue_.empty() && !loadQueue_.front()->IsStart) Start(loadQueue_.front());
}

// Asks for the templates of the parts. Unknown ids ask for nothing.
void Kart::Start(std::shared_ptr<KartLoadInfo> info) {
  // `into` names the field of the request that receives the template, so one callback serves the
  // three kinds of part.
  struct Part {
    std::string folder, name;
    Ref<SceneObject> KartLoadInfo::*into;
  };
  std::vector<Part> parts;
  // Bodies are named by their ids, such as "Kart_3_0" for kart 3 with skin 0, and their quality is
  // told by the folder alone. Wheels and suspensions take their names from the tables, with "_G"
  // added for the simpler models.
  const std::string automatic = IsHighQuality ? "AutoPrefab/KartDisplay" : "AutoPrefab/KartInGame";
  const std::string folder = IsHighQuality ? "KartDisplayPrefab" : "KartInGamePrefab", end = IsHighQuality ? "" : "_G";
  info->IsStart = true;
  if (info->KartId >= 0 && info->KartSkinId >= 0 && (info->KartCfg = BodyRow(info->KartId)))
    parts.push_back({automatic, "Kart_" + std::to_string(info->KartId) + "_" + std::to_string(info->KartSkinId),
                     &KartLoadInfo::KartBodyInstance});
  if ((info->TyreCfg = Tables().KartWheelCfg.GetRzKartWheelUnitCfg(info->TyreId)))
    parts.push_back({folder, info->TyreCfg->_prefabDisplay + end, &KartLoadInfo::TyreInstance});
  if ((info->SuspensionCfg = Tables().KartSuspensionCfg.GetRzKartSuspensionUnitCfg(info->SuspensionId)))
    parts.push_back({folder, info->SuspensionCfg->_prefabDisplay + end, &KartLoadInfo::SuspensionInstance});
  // The full count is set before the first Load. If it grew with each call, a template that
  // arrived within the call would bring it back to 0 and finish the request while others were
  // still to be asked for.
  info->waiteLoadCount = static_cast<int>(parts.size());
  if (parts.empty()) return OnAllLoadFinish(info);
  for (const Part& part : parts)
    Load(part.folder, part.name, [this, info, into = part.into](SceneObject* source) {
      info.get()->*into = source;
      if (--info->waiteLoadCount <= 0) OnAllLoadFinish(info);
    });
}

// The finished request is the one at the front, since DoLoad starts no other. The table rows are
// taken over before the models, because StandOnWheels and Body->ResetTransform calculate with
// them.
void Kart::OnAllLoadFinish(std::shared_ptr<KartLoadInfo> info) {
  if (!info) return;
  if (!loadQueue_.empty()) loadQueue_.pop_front();
  if (info->SuspensionCfg) Cfg = info->SuspensionCfg;
  if (info->KartCfg) Body->Cfg = info->KartCfg;
  if (info->TyreCfg) tyres_.Cfg = info->TyreCfg;
  SceneObject *frame = info->SuspensionInstance, *wheel = info->TyreInstance, *body = info->KartBodyInstance;
  if (frame || wheel || body) {
    if (frame) SetObjInstance(frame);
    StandOnWheels();  // first: the size of the wheels follows from the height of their axles
    // If just the suspension is new, the present wheels have to get onto its mounts; new wheels
    // are put there as they are set.
    if (wheel)
      tyres_.SetObjInstance(*wheel);
    else if (frame)
      tyres_.ReAttach();
    if (body) Body->SetObjInstance(body);
    Body->ResetTransform();
    kartAnim_.OnSuspensionLoadFinish(ModelObj ? &ModelObj->GetTransform() : nullptr);
    kartAnim_.OnKartLoadFinish(Body->ModelObj ? &Body->ModelObj->GetTransform() : nullptr);
  }
  DoLoad();
  // SetVisible may have been called while there was no model and then merely stored the wish; here
  // the model hears of it.
  SetVisible(Visible);
  if (body && AutoKartAnim) kartAnim_.Play();
  // New wheels take precedence: when they arrive together with a body, the body's animation has
  // just been started and is stopped again.
  if (wheel && AutoTyreAnim) {
    kartAnim_.Stop();
    tyres_.TyreAnim.Play();
  }
  TellExhibit();
}

void Kart::SetVisible(bool show) {
  Visible = show;
  if (ModelObj) ModelObj->SetActive(show);
}

// The body sets its position outright, so it comes first; after the animations it would overwrite
// what they do to that position.
void Kart::Update() {
  Body->Update();
  kartAnim_.Update();
  tyres_.TyreAnim.Update();
}

// ---- the suspension ----

Transform* Kart::GetTyreRoot(int index) const {
  // Null for an index out of range, and also for a wheel whose mount the suspension lacks.
  return index >= 0 && index < WP_NUM ? tyreRoot_[static_cast<size_t>(index)].Get() : nullptr;
}

void Kart::AttachToParent() {
  ModelNode::AttachToParent();
  if (!ModelObj) return;
  // The wheels come off before the roots they hang on are replaced.
  tyres_.UnAttach();
  frontWheelRootPosY_ = 0;
  // Counts down so that the lowest front slot with a mount has the last word on the front height.
  // The slot is unsigned, so it is tested before it is lowered; testing for >= 0 would never end
  // the loop.
  for (size_t slot = WP_NUM; slot-- > 0;) {
    Transform* mount = ModelObj->GetTransform().Find(std::string("Wheel") + KartDynamicBase::kWheelEnds[slot]);
    tyreRoot_[slot] = mount ? &SceneObject::Create("WheelRotRoot", mount)->GetTransform() : nullptr;
    if (mount && slot <= WP_RF) frontWheelRootPosY_ = mount->LocalPosition().y;
  }
}

void Kart::FinishAttachWhenCreate() {
  Body->AttachToParent();
  StandOnWheels();
}

// Lifts the suspension until the front axle is one scaled wheel radius above the root. With radius
// 0.3, scale 1.2 and front mounts at 0.1 it goes to 0.26, and the axle of an unscaled model is at
// 0.36. Nothing happens until the rows of both wheels and suspension are known.
void Kart::StandOnWheels() {
  if (ModelObj && tyres_.Cfg && Cfg)
    ModelObj->GetTransform().SetLocalPosition({0, tyres_.Cfg->_radius * Cfg->_wheelScale - frontWheelRootPosY_, 0});
}

// The ids stay as they are, so asking for the same ones afterwards would load nothing. KartExhibit
// therefore makes a new Kart after dropping one.
void Kart::Drop() {
  loadQueue_.clear();
  tyres_.Drop();
  ModelNode::Drop();
}

static void DescribeKart() {
  Describe<KartLoadInfo>("KartLoadInfo");
  Describe<Tyre>("Tyre");
  Describe<KartBody>("KartBody", "ModelNode");
  Describe<Kart>("Kart", "ModelNode")
      .Constructor<bool, Transform*, KartExhibit*>()
      .ReadOnly("KartId", &Kart::KartId)
      .ReadOnly("SkinId", &Kart::SkinId)
      .ReadOnly("TyreId", &Kart::TyreId)
      .ReadOnly("SuspensionId", &Kart::SuspensionId)
      .ReadOnly("Visible", &Kart::Visible)
      .ReadOnly("Cfg", &Kart::Cfg)
      .Field("AutoKartAnim", &Kart::AutoKartAnim)
      .Field("AutoTyreAnim", &Kart::AutoTyreAnim)
      .ReadOnly("IsHighQuality", &Kart::IsHighQuality)
      .ReadOnly("Body", &Kart::Body)
      .Property("TyreNode", &Kart::TyreNode)
      .Operation("GetSuspensionId", &Kart::GetSuspensionId)
      .Operation("SetVisible", &Kart::SetVisible)
      .Operation("SetKart", &Kart::SetKart)
      .Operation("SetTyre", &Kart::SetTyre)
      .Operation("SetKartAndTyre", &Kart::SetKartAndTyre)
      .Operation("Update", &Kart::Update)
      .Operation("GetTyreRoot", &Kart::GetTyreRoot)
      .Operation("OnAllLoadFinish", &Kart::OnAllLoadFinish);
}
static const Description kartType(&DescribeKart);
