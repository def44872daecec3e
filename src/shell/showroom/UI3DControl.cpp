/*
 * Looks up the menu scene's turntable, main KartShow, camera and backgrounds by name, and keeps
 * references on which the other methods act. OnGameSceneInit has to run before them: while a
 * reference is empty, the calls that need it do nothing or return null, 0, false or an empty list.
 * Calls about the driver, kart and flames are passed on to the main KartShow, while camera,
 * background and board changes are made here directly. The camera's values at lookup are stored as
 * the default to which ResetKartCamera returns. The description at the end publishes all this to
 * scripts by name.
 */
#include "showroom/UI3DControl.h"

#include "effects/RzGFXQuality.h"
#include "engine/Types.h"
#include "resource/InGameResManager.h"
#include "showroom/AutoMoveAndRotate.h"
#include "showroom/KartShow.h"

using namespace engine;

// Finds a component by its path below `root`. A null root or a path that leads nowhere gives null,
// so callers can store the result without checks of their own.
template <class T>
static T* ComponentAt(const SceneObject* root, const char* path) {
  Transform* found = root ? root->GetTransform().Find(path) : nullptr;
  return found ? found->Owner().GetComponent<T>() : nullptr;
}

void UI3DControl::OnGameSceneInit() {
  // Without a ModelRoot the references and the stored camera place stay as they were; only the
  // bloom setting below is still applied.
  if (SceneObject* root = scenes::FindObject("ModelRoot")) {
    mainKartShow = ComponentAt<KartShow>(root, "kartShowCamera/RotRoot/KartShow");
    rotateRoot = ComponentAt<AutoMoveAndRotate>(root, "kartShowCamera/RotRoot");
    SceneObject* eye = scenes::FindObject("CameraGroup/Main");
    kartCamera = eye ? eye->GetComponent<Camera>() : nullptr;
    if (kartCamera) {
      Transform& place = kartCamera->GetTransform();
      // Taken before menus move the camera. A repeated call stores whatever the camera has at that
      // moment as the new default.
      defaultPlace_ = {place.LocalPosition(), place.LocalScale(), place.LocalRotation(), kartCamera->depth,
                       kartCamera->fieldOfView};
    }
    Transform* backgrounds = root->GetTransform().Find("Background");
    backgroundRoot = backgrounds ? &backgrounds->Owner() : nullptr;
    // The first child counts as the main background, so the order of children in the scene
    // matters. The default board is likewise the first child of the turntable.
    mainBackground = backgrounds && backgrounds->ChildCount() > 0 ? &backgrounds->Child(0)->Owner() : nullptr;
    if (rotateRoot && rotateRoot->GetTransform().ChildCount() > 0)
      defaultBoard = &rotateRoot->GetTransform().Child(0)->Owner();
    if (SceneObject* sideShow = scenes::FindObject("MallRoot")) sideShow->SetActive(false);
  }
  RzGFXQuality::Instance().SetUIBloom();
}

void UI3DControl::OnSet3DShowDefaultPos() {
  // Turns the turntable back to no rotation, but only while its KartShow child is switched on.
  Transform* show = rotateRoot ? rotateRoot->GetTransform().Find("KartShow") : nullptr;
  if (show && show->Owner().ActiveSelf()) rotateRoot->GetTransform().SetLocalRotation(Quaternion());
}

// ---- the main show ----

KartShow* UI3DControl::GetKartShow() const { return mainKartShow; }
AutoMoveAndRotate* UI3DControl::RotateRoot() const { return rotateRoot; }
SceneObject* UI3DControl::ObjKartShow() const { return mainKartShow ? &mainKartShow->Owner() : nullptr; }
// Compares addresses, so a KartShow that BindKartShowToGo put on another object can be remade
// without replacing the main one.
void UI3DControl::OnReCover(const KartShow& old, KartShow& made) {
  if (mainKartShow == &old) mainKartShow = &made;
}
void UI3DControl::LoadModelType(int type) {
  if (mainKartShow) mainKartShow->LoadModelType(type);
}
void UI3DControl::ResetDefKartShow(bool resetCam) {
  // Without a main show the camera is not reset either, even if resetCam is true.
  if (!mainKartShow) return;
  mainKartShow->ResetDefKartShow();
  if (resetCam) ResetKartCamera();
}
void UI3DControl::SetBoostOn(int id, bool isShow) {
  if (mainKartShow) mainKartShow->OnSetBoostEffect(id, isShow);
}
void UI3DControl::SetSpecAnimEnable(bool enable) {
  if (mainKartShow) mainKartShow->SetSpecAnimEnable(enable);
}
// Starts KartShow's countdown of 0.1 s, after which its Update plays the driver's "Interact" or
// "Select" state. No sound is requested here.
void UI3DControl::PlaySaveSound() {
  if (mainKartShow) mainKartShow->PlaySelectAnim();
}
// Works without a main show, because the login flag is static and shared by all KartShows.
void UI3DControl::OnLogOut() { KartShow::OnLogOut(); }
void UI3DControl::SetMainModelActive(bool show) {
  if (mainKartShow) mainKartShow->Owner().SetActive(show);
}
// Switches the show on again and sends "Stand" to its active children named "UIShow". Only direct
// children are searched.
void UI3DControl::ResetDefaultModelContent() {
  if (!mainKartShow) return;
  mainKartShow->Owner().SetActive(true);
  for (Transform* child : mainKartShow->GetTransform().Children())
    if (child->Name() == "UIShow" && child->Owner().ActiveSelf())
      if (auto* animator = child->Owner().GetComponent<Animator>()) animator->SetTrigger("Stand");
}

// ---- its driver ----

Animator* UI3DControl::OnGetSingleAnimator() const {
  if (!mainKartShow) return nullptr;
  // A single model takes precedence over the driver. If that model has no Animator the result is
  // null; there is no fallback to the driver's.
  SceneObject* single = mainKartShow->RootSingleModel();
  return single ? single->GetComponent<Animator>() : mainKartShow->RoleAnimator();
}
void UI3DControl::SetCurrentAniTrigger(const std::string& trigger) {
  if (Animator* animator = OnGetSingleAnimator()) animator->SetTrigger(trigger);
}
// Goes straight to the driver's animator, even while a single model is shown, unlike
// SetCurrentAniTrigger. It names a state to play, not a trigger to set.
void UI3DControl::OnPlayImdt(const std::string& name) {
  if (Animator* animator = mainKartShow ? mainKartShow->RoleAnimator() : nullptr) animator->Play(name, 0);
}
bool UI3DControl::IsAnimatorPlaying() const {
  Animator* animator = OnGetSingleAnimator();
  if (!animator) return false;
  // True only in the states "Idle" and "Blend Tree". During "Select", for example, the result is
  // false, the same as with no animator.
  Animator::StateInfo state = animator->CurrentState();
  return state.IsName("Idle") || state.IsName("Blend Tree");
}
// Returns name hashes, not positions, in the animator's own order. Parameters of every kind are
// included, not just triggers.
std::vector<int> UI3DControl::GetAllTriggersIdx() const {
  std::vector<int> names;
  if (Animator* animator = OnGetSingleAnimator())
    for (const AnimatorParameter& parameter : animator->Parameters()) names.push_back(NameHash(parameter.name).value);
  return names;
}

// ---- camera ----

void UI3DControl::SetKartCameraDepth(int depth) {
  if (!kartCamera) return;
  kartCamera->depth = static_cast<float>(depth);
  // Clearing only depth keeps the picture of cameras drawn earlier visible behind the models.
  // ResetKartCamera changes this back to the sky.
  kartCamera->clear = ClearKind::Depth;
}
void UI3DControl::SetKartCameraPos(Vector3 localPos) {
  if (kartCamera) kartCamera->GetTransform().SetLocalPosition(localPos);
}
void UI3DControl::SetKartCameraRot(Vector3 euler) {
  if (kartCamera) kartCamera->GetTransform().SetLocalEulerAngles(euler);
}
void UI3DControl::SetKartCameraScale(Vector3 scale) {
  if (kartCamera) kartCamera->GetTransform().SetLocalScale(scale);
}
// Sets place and view in one call but leaves depth and clear mode alone; those belong to
// SetKartCameraDepth.
void UI3DControl::SetKartCameraTrans(Vector3 localPos, Vector3 euler, Vector3 scale, float fov) {
  SetKartCameraPos(localPos);
  SetKartCameraRot(euler);
  SetKartCameraScale(scale);
  if (kartCamera) kartCamera->fieldOfView = fov;
}
void UI3DControl::ResetKartCamera() {
  if (!kartCamera) return;
  Transform& place = kartCamera->GetTransform();
  place.SetLocalPosition(defaultPlace_.position);
  place.SetLocalRotation(defaultPlace_.rotation);
  place.SetLocalScale(defaultPlace_.scale);
  kartCamera->fieldOfView = defaultPlace_.fieldOfView;
  kartCamera->depth = defaultPlace_.depth;
  // CameraPlace has no clear mode, so this is a fixed value and not one read from the scene.
  kartCamera->clear = ClearKind::Sky;
}

// ---- backgrounds, boards, turntable ----

SceneObject* UI3DControl::SetNewBackground(const std::string& name) {
  // Reuses a child of that name if there is one, otherwise makes it from the prefab. Other
  // backgrounds are not switched off here; ResetDefBackground does that.
  if (!backgroundRoot || name.empty()) return nullptr;
  SceneObject* next = nullptr;
  for (Transform* child : backgroundRoot->GetTransform().Children())
    if (child->Name() == name) {
      next = &child->Owner();
      next->SetActive(true);
      break;
    }
  if (!next) {
    SceneObject* source = InGameResManager::LoadPrefab(name);
    // Nothing has been changed yet, so a failed load leaves the present background as it is.
    if (!source) return nullptr;
    next = Instantiate(*source, &backgroundRoot->GetTransform());
    // The copy must bear the requested name, or the search above would miss it next time and a
    // second copy would be made.
    next->name = name;
  }
  // The order of children changes here, but mainBackground is held by reference, so
  // ResetDefBackground still finds the right one.
  next->GetTransform().SetAsLastSibling();
  return next;
}

void UI3DControl::ResetDefBackground() {
  if (!backgroundRoot) return;
  // One pass switches the main background on and all others off. Loaded ones stay as inactive
  // children, ready for SetNewBackground to reuse.
  for (Transform* child : backgroundRoot->GetTransform().Children())
    child->Owner().SetActive(&child->Owner() == mainBackground);
}
void UI3DControl::SetMainBackgroundActive(bool show) {
  if (mainBackground) mainBackground->SetActive(show);
}

void UI3DControl::LoadShowBoard() {
  // The default board is hidden before anything is loaded, and stays hidden until RemoveShowBoard.
  if (defaultBoard) defaultBoard->SetActive(false);
  if (showBoard) return showBoard->SetActive(true);
  SceneObject* source = mainKartShow ? InGameResManager::LoadPrefab("ShowBoard") : nullptr;
  if (!source) return;
  // As a child of the main KartShow, the board turns with it and disappears when
  // SetMainModelActive hides the show.
  showBoard = Instantiate(*source, &mainKartShow->GetTransform());
  showBoard->GetTransform().SetAsLastSibling();
}
void UI3DControl::RemoveShowBoard() {
  if (showBoard) Destroy(showBoard);
  // Once this is empty, the next LoadShowBoard makes a new board and does not try to reactivate
  // the destroyed one.
  showBoard = nullptr;
  if (defaultBoard) defaultBoard->SetActive(true);
}

void UI3DControl::HandleRot(const PointerEvent& event, bool isSideShow) {
  // Only the horizontal part of a drag turns the table. Drags on a side show are ignored here.
  if (!isSideShow && rotateRoot) rotateRoot->HandleDrag(event.delta.x);
}
void UI3DControl::SetAutoRotateStatus(bool setOn) {
  if (!rotateRoot) return;
  setOn ? rotateRoot->EnterAutoRotate() : rotateRoot->EnterStopRotate();
}

void UI3DControl::BindKartShowToGo(Needed<SceneObject> go, int roleID, int kartID, int tyreID, int aerialId, int skinId,
                                   int hatId, int kartSkinId, bool loadLowPoly) {
  // A second call for the same object finds the KartShow added by the first, so an object does not
  // collect several.
  KartShow& show = go->GetOrAddComponent<KartShow>();
  ShownParts parts{roleID, kartID, tyreID, aerialId, skinId, hatId, kartSkinId};
  // Only the seven ids are compared; loadLowPoly has an effect only if at least one of them
  // differs.
  if (parts == show.Parts()) return;
  // The ids have to be stored first, since PerformanceChange receives none and is told only which
  // kind of model to load.
  show.SetParts(parts);
  show.PerformanceChange(loadLowPoly);
}

// ---- description ----

template <int KartDynamicBase::*id>
int UI3DControl::ShownId() const {
  return mainKartShow ? mainKartShow.Get()->*id : 0;
}
// The field is a template argument, so one getter and one setter serve all seven ids. Writing
// changes the number alone; the model on show stays until the next change.
template <int KartDynamicBase::*id>
void UI3DControl::SetShownId(int value) {
  if (mainKartShow) mainKartShow.Get()->*id = value;
}
// ShowBoostId is declared in KartShow, not in KartDynamicBase, so the templates above cannot take
// it. SetBoostOn does not update it.
int UI3DControl::BoostId() const { return mainKartShow ? mainKartShow->ShowBoostId : 0; }
void UI3DControl::SetBoostId(int value) {
  if (mainKartShow) mainKartShow->ShowBoostId = value;
}

// The strings are what scripts use, so renaming a C++ method must leave them alone. ShownId and
// SetShownId are defined in this .cpp, and the uses below create the versions that other files can
// link to.
static const Description kUI3DControlTypes([] {
  using U = UI3DControl;
  using K = KartDynamicBase;
  DescribeEnum("UI3DControl.em_Type")
      .Constant("em_Char", U::em_Type::em_Char)
      .Constant("em_Kart", U::em_Type::em_Kart)
      .Constant("em_Wheel", U::em_Type::em_Wheel)
      .Constant("em_All", U::em_Type::em_All);
  // Properties given a single function, such as KartCamera, have no setter. TypeNow is published
  // as a plain field, so writing it runs no code of this class.
  Describe<U>("UI3DControl", "Control")
      .Event("EventChangeRole", &U::EventChangeRole)
      .Event("EventChangeKart", &U::EventChangeKart)
      .Event("EventChangeWheel", &U::EventChangeWheel)
      .Event("EventChangeAll", &U::EventChangeAll)
      .Field("TypeNow", &U::TypeNow)
      .Property("ShowRoleId", &U::ShownId<&K::roleId>, &U::SetShownId<&K::roleId>)
      .Property("ShowKartId", &U::ShownId<&K::kartId>, &U::SetShownId<&K::kartId>)
      .Property("ShowWheelId", &U::ShownId<&K::wheelId>, &U::SetShownId<&K::wheelId>)
      .Property("ShowAerialId", &U::ShownId<&K::aerialId>, &U::SetShownId<&K::aerialId>)
      .Property("ShowBoostId", &U::BoostId, &U::SetBoostId)
      .Property("ShowHatId", &U::ShownId<&K::hatId>, &U::SetShownId<&K::hatId>)
      .Property("ShowRoleSkinId", &U::ShownId<&K::roleSkinId>, &U::SetShownId<&K::roleSkinId>)
      .Property("ShowKartSkinId", &U::ShownId<&K::kartSkinId>, &U::SetShownId<&K::kartSkinId>)
      .Property("GetKartShow", &U::GetKartShow)
      .Property("ObjKartShow", &U::ObjKartShow)
      .Property("KartCamera", &U::KartCamera)
      .Property("RotateRoot", &U::RotateRoot)
      .Operation("OnGameSceneInit", &U::OnGameSceneInit)
      .Operation("OnSet3DShowDefaultPos", &U::OnSet3DShowDefaultPos)
      .Operation("SendEventChangeRole", &U::SendEventChangeRole)
      .Operation("SendEventChangeKart", &U::SendEventChangeKart)
      .Operation("SendEventChangeWheel", &U::SendEventChangeWheel)
      .Operation("SendEventChangeAll", &U::SendEventChangeAll)
      .Operation("LoadModelType", &U::LoadModelType)
      .Operation("ResetDefKartShow", &U::ResetDefKartShow)
      .Operation("SetBoostOn", &U::SetBoostOn)
      .Operation("SetSpecAnimEnable", &U::SetSpecAnimEnable)
      .Operation("PlaySaveSound", &U::PlaySaveSound)
      .Operation("OnLogOut", &U::OnLogOut)
      .Operation("SetMainModelActive", &U::SetMainModelActive)
      .Operation("ResetDefaultModelContent", &U::ResetDefaultModelContent)
      .Operation("OnGetSingleAnimator", &U::OnGetSingleAnimator)
      .Operation("SetCurrentAniTrigger", &U::SetCurrentAniTrigger)
      .Operation("OnPlayImdt", &U::OnPlayImdt)
      .Operation("IsAnimatorPlaying", &U::IsAnimatorPlaying)
      .Operation("GetAllTriggersIdx", &U::GetAllTriggersIdx)
      .Operation("SetKartCameraDepth", &U::SetKartCameraDepth)
      .Operation("SetKartCameraPos", &U::SetKartCameraPos)
      .Operation("SetKartCameraRot", &U::SetKartCameraRot)
      .Operation("SetKartCameraScale", &U::SetKartCameraScale)
      .Operation("SetKartCameraTrans", &U::SetKartCameraTrans)
      .Operation("ResetKartCamera", &U::ResetKartCamera)
      .Operation("SetNewBackground", &U::SetNewBackground)
      .Operation("ResetDefBackground", &U::ResetDefBackground)
      .Operation("SetMainBackgroundActive", &U::SetMainBackgroundActive)
      .Operation("LoadShowBoard", &U::LoadShowBoard)
      .Operation("RemoveShowBoard", &U::RemoveShowBoard)
      .Operation("HandleRot", &U::HandleRot)
      .Operation("SetAutoRotateStatus", &U::SetAutoRotateStatus)
      .Operation("BindKartShowToGo", &U::BindKartShowToGo);
});
