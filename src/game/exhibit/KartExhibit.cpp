/*
 * Joins a kart and a driver into one exhibit and passes requests for their parts on to them. Both
 * are made together at the first need, and again by DestroyModel. The driver sits in the kart's
 * body unless he has a place of his own or is shown without the kart. Parts report through
 * OnLoadOK; a routine waits for the end of the frame, checks the visible ones and calls the
 * handlers if they are complete.
 */
#include "exhibit/KartExhibit.h"

#include "config/ConfigHelper.h"
#include "core/Immortal.h"
#include "engine/Renderer.h"
#include "engine/Types.h"
#include "exhibit/Aerial.h"
#include "exhibit/Hat.h"
#include "exhibit/Kart.h"
#include "exhibit/Role.h"
#include "kart/KartParts.h"
#include "scripting/LuaUtil.h"

using namespace engine;
using LuaSystem::ConfigHelper;
using LuaSystem::LuaUtil;

KartExhibit::~KartExhibit() = default;

// ---- the parts ----

std::shared_ptr<Kart> KartExhibit::KartEntity() {
  if (!kart_) Init();
  return kart_;
}
std::shared_ptr<Role> KartExhibit::RoleEntity() {
  if (!role_) Init();
  return role_;
}

// Making both at once lets either getter start it and lets SeatDriver and UpdateLayer rely on
// both. IsHighQuality is handed over here, and a layer chosen before the parts existed is applied
// now.
void KartExhibit::Init() {
  kart_ = std::make_shared<Kart>(IsHighQuality, &GetTransform(), this);
  role_ = std::make_shared<Role>(IsHighQuality, this);
  SeatDriver();
  UpdateLayer();
}

// A driver with a place of his own is kept out of the seat, so that the body does not carry him
// along.
void KartExhibit::SeatDriver() { kart_->Body->SetRole(DriverPlace ? nullptr : role_); }

// The driver goes first, while the kart he may sit in is still there. The pointers are cleared
// together, because the getters take a null one as the sign to make both anew.
void KartExhibit::OnDestroy() {
  if (role_) role_->Drop();
  if (kart_) kart_->Drop();
  role_ = nullptr;
  kart_ = nullptr;
}

// The new parts start without ids, so the exhibit stays empty until the caller sets kart and
// driver again. The same goes for a change of quality.
void KartExhibit::DestroyModel() {
  OnDestroy();
  Init();
  LuaUtil::ClearMemory();
}

void KartExhibit::ChangeQuality(bool isDisPlay) {
  if (isDisPlay == IsHighQuality) return;
  IsHighQuality = isDisPlay;
  DestroyModel();
}

// Without parts the layer is just remembered, for Init to apply; asking for a layer does not
// create them.
void KartExhibit::SetLayer(int layer) {
  layer_ = layer;
  if (kart_) UpdateLayer();
}
void KartExhibit::UpdateLayer() {
  kart_->SetLayer(layer_);
  kart_->Body->SetLayer(layer_);
  kart_->Wheels().SetLayer(layer_);
  kart_->Body->AerialNode->SetLayer(layer_);
  kart_->Body->BoostNode->SetLayer(layer_);
  role_->SetLayer(layer_);
  role_->HatNode->SetLayer(layer_);
}

// The flags are read when models arrive, so they have to be set before the request whose animation
// they concern. They belong to the Kart and return to their defaults after DestroyModel.
void KartExhibit::EnableExhibitAnim(bool enableKart, bool enbaleTyre) {
  KartEntity()->AutoKartAnim = enableKart;
  KartEntity()->AutoTyreAnim = enbaleTyre;
}

void KartExhibit::ShowType(bool showKart, bool showRole) {
  KartEntity()->SetVisible(showKart);
  // A hidden kart has its model switched off together with whatever hangs below it. To be seen
  // alone, the driver has to leave the seat; in the other cases he goes back to his usual place.
  if (showRole && !showKart)
    kart_->Body->SetRole(nullptr);
  else
    SeatDriver();
  if (showKart && HideAerial) SetAerial(0);
  role_->SetVisible(showRole);
}

// NoUpdate stops the shaking and the animations that Kart::Update drives; requests for models go
// on.
void KartExhibit::Update() {
  if (!NoUpdate && kart_) kart_->Update();
}

// ---- what it shows ----

void KartExhibit::UpdateAll(int roleId, int kartId, int tyreId, int aerialId, int roleSkinId, int hatId, int kartSkinId,
                            int boostId) {
  // Body and wheels go into one request, so the suspension is looked up once, for the final pair.
  // Set one after the other, they could load a suspension for new body and old wheels that is
  // replaced at once.
  KartEntity()->SetKartAndTyre(kartId, kartSkinId, tyreId);
  UpdateRole(roleId, roleSkinId, hatId);
  SetAerial(HideAerial ? 0 : aerialId);
  SetBoost(boostId);
}
void KartExhibit::UpdateKart(int kartId, int wheelId, int aerialId, int kartSkinId, int boostId) {
  KartEntity()->SetKartAndTyre(kartId, kartSkinId, wheelId);
  SetAerial(HideAerial ? 0 : aerialId);
  SetBoost(boostId);
}
void KartExhibit::UpdateRole(int roleId, int roleSkinId, int hatId) {
  RoleEntity()->Set(roleId, roleSkinId);
  SetHat(hatId);
}

void KartExhibit::SetKart(int kartId) { KartEntity()->SetKart(kartId, 0); }
// The skin's row says which kart it belongs to, so this may change the kart as well. Skin 0 or an
// unknown one puts the present kart back to its plain skin.
void KartExhibit::SetKartSkin(int kartSkinId) {
  auto skin = kartSkinId != 0 ? ConfigHelper::GetKartSkinCfgBySkinId(kartSkinId) : nullptr;
  skin ? KartEntity()->SetKart(skin->_kart_id, kartSkinId) : SetKart(KartEntity()->KartId);
}
void KartExhibit::SetTyre(int id) { KartEntity()->SetTyre(id); }
void KartExhibit::SetAerial(int id) { KartEntity()->Body->AerialNode->SetId(id); }
void KartExhibit::SetBoost(int id) { KartEntity()->Body->BoostNode->SetId(id); }
void KartExhibit::ActiveBoost(bool enable) { KartEntity()->Body->BoostNode->Active(enable); }

void KartExhibit::SetRole(int id) { RoleEntity()->Set(id, 0); }
// Works like SetKartSkin: a skin brings its own driver along, and 0 or an unknown id leaves the
// present driver with skin 0.
void KartExhibit::SetRoleSkin(int id) {
  auto skin = id != 0 ? ConfigHelper::GetRoleSkinCfgBySkinId(id) : nullptr;
  skin ? RoleEntity()->Set(skin->_role_id, id) : SetRole(RoleEntity()->Id);
}
void KartExhibit::ReloadRole() { RoleEntity()->Reload(); }
void KartExhibit::SetHat(int id) { RoleEntity()->HatNode->SetId(id); }
void KartExhibit::SetAniTrigger(const std::string& strTrigger, const std::string& soundName) {
  RoleEntity()->SetAniTrigger(strTrigger, soundName);
}

// Reaches the parts that are below this object now, inactive ones included, and leaves each with a
// single material. Models that arrive later keep their own until this is called again.
void KartExhibit::ChangeAllMat() {
  if (!replaceMat) return;
  for (auto* part : Owner().GetComponentsInChildren<MeshRenderer>(true)) part->sharedMaterials = {replaceMat};
}

// ---- whether all of it is there ----

void KartExhibit::OnLoadOK() {
  LuaUtil::ClearMemory();
  // One check is enough for several parts that arrive in the same frame. Without handlers none is
  // started, so they have to be added before the last part arrives.
  if (isChecking_ || OnLoadAllOK.Empty()) return;
  // The flag is set first: the routine's first step runs inside the call.
  isChecking_ = true;
  Immortal::StartCoroutine(CheckLoad(this));
}

// Holds a Ref, because the exhibit may be destroyed while the routine waits; it is tested again
// after the wait.
Routine KartExhibit::CheckLoad(Ref<KartExhibit> exhibit) {
  // Also ends the check when somebody stops all routines.
  struct Check {
    Ref<KartExhibit> exhibit;
    ~Check() {
      if (exhibit) exhibit->isChecking_ = false;
    }
  } check{exhibit};
  co_yield EndOfFrame();
  if (!exhibit || !exhibit->kart_) co_return;
  auto kart = exhibit->kart_;
  auto role = exhibit->role_;
  // Invisible parts do not hold up the others. If the kart is complete and the visible driver is
  // not, the check ends silently and his arrival starts a new one. Handlers can be called more
  // than once, whenever a later arrival finds everything complete.
  if ((!kart->Visible || kart->IsLoadOK()) && (!role->Visible || role->IsLoadOK())) exhibit->OnLoadAllOK(exhibit.Get());
}

// Drivers missing from the tables count as 0.6 high.
float KartExhibit::GetHeadHeight() {
  auto row = RzConfig::Instance().KartRoleCfg.GetRzKartRoleUnitCfg(RoleEntity()->Id);
  return row ? row->_headHeight : 0.6f;
}
// The height is in the driver's own space, so his scale counts: height 0.6 and a lift of 0.2 for
// the hat, at scale 2, give a point 1.6 above an upright driver's origin. Until his model is
// there, the exhibit's own position has to do.
Vector3 KartExhibit::GetHeadPos() {
  const SceneObject* driver = RoleEntity()->ModelObj;
  if (!driver) return GetTransform().Position();
  return driver->GetTransform().TransformPoint({0, GetHeadHeight() + NameLift(RoleEntity()->HatNode->ModelObj), 0});
}

static void DescribeKartExhibit() {
  using E = KartExhibit;
  Describe<E>("KartExhibit", "Component")
      .Field("replaceMat", &E::replaceMat)
      .Field("IsHighQuality", &E::IsHighQuality)
      .Field("NoUpdate", &E::NoUpdate)
      .Field("HideAerial", &E::HideAerial)
      .Field("DriverPlace", &E::DriverPlace)
      .Field("DriverMove", &E::DriverMove)
      .Field("OnLoadAllOK", &E::OnLoadAllOK)
      .Property("KartEntity", &E::KartEntity)
      .Property("RoleEntity", &E::RoleEntity)
      .Operation("SetLayer", &E::SetLayer)
      .Operation("ChangeQuality", &E::ChangeQuality)
      .Operation("DestroyModel", &E::DestroyModel)
      .Operation("EnableExhibitAnim", &E::EnableExhibitAnim)
      .Operation("ShowType", &E::ShowType)
      .Operation("UpdateAll", &E::UpdateAll)
      .Operation("UpdateKart", &E::UpdateKart)
      .Operation("UpdateRole", &E::UpdateRole)
      .Operation("SetKart", &E::SetKart)
      .Operation("SetKartSkin", &E::SetKartSkin)
      .Operation("SetTyre", &E::SetTyre)
      .Operation("SetAerial", &E::SetAerial)
      .Operation("SetBoost", &E::SetBoost)
      .Operation("ActiveBoost", &E::ActiveBoost)
      .Operation("SetRole", &E::SetRole)
      .Operation("SetRoleSkin", &E::SetRoleSkin)
      .Operation("ReloadRole", &E::ReloadRole)
      .Operation("SetHat", &E::SetHat)
      .Operation("SetAniTrigger", &E::SetAniTrigger)
      .Operation("ChangeAllMat", &E::ChangeAllMat)
      .Operation("OnLoadOK", &E::OnLoadOK)
      .Operation("GetHeadHeight", &E::GetHeadHeight)
      .Operation("GetHeadPos", &E::GetHeadPos);
}
static const Description kartExhibitType(&DescribeKartExhibit);
