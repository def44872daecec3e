/*
 * Gives scripts one object for the roots of the interface, the loading screen and small jobs on
 * widgets. Init looks the roots up by path and has to run first, because the other methods work on
 * what it found and do nothing where a root is missing. ShowLoading puts the loading screen up and
 * passes on to SetupLoading, while HideMainAfterLoading waits beside it to take the interface
 * away. The description at the end ties the methods to the names that scripts call.
 */
#include "ui/UguiManager.h"

#include "core/App.h"
#include "core/GameObjectUtils.h"
#include "core/Log.h"
#include "engine/Console.h"
#include "engine/Frame.h"
#include "engine/Input.h"
#include "engine/RoutineValues.h"
#include "engine/SceneLoading.h"
#include "engine/Types.h"
#include "resource/InGameResManager.h"
#include "resource/ResourceManager.h"
#include "scripting/LuaBehaviour.h"
#include "scripting/LuaUtil.h"
#include "ui/UIHelper.h"

using namespace engine;
using LuaSystem::LuaUtil;

namespace mygui {

// ---- roots, loading screen, menu scene ----

void UguiManager::Init() {
  auto at = [](const char* path) {
    SceneObject* found = scenes::FindObject(path);
    return found ? &found->GetTransform() : nullptr;
  };
  _root = at("GameRootView/Main/UIRoot");
  _loadingRoot = at("GameRootView/Main/LoadingRoot");
  // UIBack lies beside UIRoot, not below it, so the search starts at their common parent. Without
  // it _commonBack stays empty and OperateCommonBack does nothing.
  if (_root && _root->Parent())
    if (Transform* back = _root->Parent()->Find("UIBack")) _commonBack = &back->Owner();
  if (Transform* eye = _root ? _root->Find("UICamera") : nullptr) _uiCamera = eye->Owner().GetComponent<Camera>();
  if (!_root) console::Error("no interface: GameRootView/Main/UIRoot is missing");
  // A missing file counts as an empty list.
  words.Read(LuaSystem::ResourceManager::ReadString("sentiword.txt").value_or(""));
}

// A second call finds the component already there and adds no other.
void UguiManager::AddRootLua() {
  if (_root) _root->Owner().GetOrAddComponent<LuaSystem::LuaBehaviour>();
}

// Hiding the back also calls OnSet3DShowDefaultPos, but only after the back is off; without a back
// neither happens.
void UguiManager::OperateCommonBack(bool ret) {
  if (!_commonBack) return;
  _commonBack->SetActive(ret);
  if (!ret) OnSet3DShowDefaultPos();
}

// Switches off the camera below the back and not the back itself. _commonBack needs no test
// because UIHelper leaves a missing object alone, while _root is dereferenced here and does.
void UguiManager::HideMainUI() {
  if (_root) UIHelper::Active(&_root->Owner(), false);
  UIHelper::Active(_commonBack, false, "UIBackCamera");
}

void UguiManager::ActiveSdk(bool ret) {
  if (_root) UIHelper::Active(&_root->Owner(), ret, "SdkUI");
}

void UguiManager::QuitApp() {
  Log::LogInfo("--------->quit app:");
  frame::Quit();
}

// A call for the state that the screen already has ends at once, and its func is not passed on.
// Only a real change from hidden to shown clears memory and goes to SetupLoading; hiding ignores
// the other arguments.
void UguiManager::ShowLoading(bool ret, bool isTrigger, Function func, bool isToMenu) {
  if (!_loadingRoot || _loadingRoot->Owner().ActiveSelf() == ret) return;
  _loadingRoot->Owner().SetActive(ret);
  if (!ret) return;
  LuaUtil::ClearMemory();
  SetupLoading(isTrigger, std::move(func), isToMenu);
}

Routine UguiManager::HideMainAfterLoading() {
  auto root = _root, loading = _loadingRoot;  // the routine may outlive this object
  // Gives way once before the first look, even if the loading screen is already up.
  co_yield nullptr;
  while (loading && !loading->Owner().ActiveSelf()) co_yield nullptr;
  // Both may have gone during the wait. If the loading screen was destroyed, the loop ends too,
  // and the interface then stays visible.
  if (root && loading) root->Owner().SetActive(false);
}

// ---- objects of the interface ----

void UguiManager::ShowPanels(const std::string& uiName, bool ret) {
  // The name "Shop" finds the child "UI_Shop" of the root. Hiding only moves the panel far aside
  // and leaves it active, so its components go on running; showing activates it and puts it back
  // to the origin.
  Transform* panel = _root ? _root->Find(UIPath + uiName) : nullptr;
  if (!panel) return;
  if (ret) UIHelper::Active(&panel->Owner(), true);
  panel->SetPosition(ret ? Vector3() : Vector3{1000, 1000, 0});
}

void UguiManager::SetLayerStringRecursively(SceneObject* obj, const std::string& layer) {
  // A negative number is taken as an unknown layer, and the object keeps its layers.
  int number = LayerByName(layer);
  if (obj && number >= 0) obj->SetLayerRecursively(number);
}

void UguiManager::ForeachTransform(Transform& root, const std::function<bool(Transform&)>& visitor) {
  GameObjectUtils::ForeachTransform(root, visitor);
}

void UguiManager::DeleteChildren(Needed<SceneObject> obj) { GameObjectUtils::DestroyChildren(*obj); }

Font* UguiManager::GetFontByName(const std::string& name) {
  Font* font = Font::Default();
  return font->name == name ? font : nullptr;
}
SceneObject* UguiManager::GetResLoadGO(const std::string& resName) { return InGameResManager::LoadPrefab(resName); }

// The old cells go first, and RefreshCells comes last so that it works with the new function and
// the new count.
void UguiManager::SetLoopListLength(Needed<SceneObject> list, int len,
                                    std::function<void(SceneObject*, int)> createdFunc) {
  auto& loop = list->GetOrAddComponent<LoopScrollRect>();
  loop.ClearCells();
  loop.cellItemCreatedFunc = std::move(createdFunc);
  loop.totalCount = len;
  loop.RefreshCells();
}

// Adds a listener beside earlier ones, so registering the same function twice calls it twice. It
// gets the text first and the field second, which lets one function serve several fields.
void UguiManager::OnEditEnd(Needed<InputField> field, Function f) {
  field->onEndEdit.event.Add([field = Ref<InputField>(field), f](const std::string& text) { f(text, field.Get()); });
}
void UguiManager::OnValueChange(Needed<InputField> field, Function f) {
  field->onValueChanged.event.Add(
      [field = Ref<InputField>(field), f](const std::string& text) { f(text, field.Get()); });
}
void UguiManager::OnScrollValueChange(Needed<ScrollRect> scroll, Function f) {
  scroll->onValueChanged.event.Add([f](Vector2 position) { f(position); });
}
// Changes the upper padding only, and nothing on an object without a grid.
void UguiManager::OnChangePadding(Needed<Transform> tr, int value) {
  if (auto* grid = tr->Owner().GetComponent<GridLayoutGroup>()) grid->padding.top = value;
}

// Positions below are reckoned within the parent's rectangle. Null comes back, with a line in the
// console, for no transform, no parent, or a parent that is no rectangle.
static RectTransform* ParentRect(Transform* of) {
  RectTransform* rect = of && of->Parent() ? of->Parent()->AsRect() : nullptr;
  if (!rect) console::Error("no interface rectangle above " + (of ? of->Name() : "none"));
  return rect;
}

// Goes through two cameras: `cam`, which sees the world, turns realPos into a point on the screen,
// and the interface camera turns that into a point in the parent's rectangle. Swapping them would
// put the object elsewhere.
void UguiManager::SetPosWorldToRectTrans(Needed<RectTransform> rt, Vector3 realPos, Camera* cam) {
  RectTransform* parent = ParentRect(rt);
  if (!parent || !cam) return;
  Vector2 local;
  ui::ScreenPointToLocal(*parent, cam->WorldToScreenPoint(realPos).XY(), _uiCamera, local);
  rt->SetAnchoredPosition(local);
}

// Measures the pointer, not `trans`: the result is the mouse position within the rectangle of its
// parent, and `trans` only picks that parent.
Vector2 UguiManager::GetUiPosFromTrans(Transform* trans, Camera* cam) {
  Vector2 local;
  if (RectTransform* parent = ParentRect(trans)) ui::ScreenPointToLocal(*parent, Input::MousePosition(), cam, local);
  return local;
}

}  // namespace mygui

// The quoted names are what scripts use, so renaming one breaks them even where the C++ still
// builds. OnMainViewShow and OnGameSceneReady have empty bodies and are there only to be callable.
static void DescribeUguiManager() {
  using U = mygui::UguiManager;
  Describe<U>("mygui.UguiManager")
      .Field("isTutorial", &U::isTutorial)
      .Operation("Init", &U::Init)
      .Property("UIRoot", &U::UIRoot)
      .Property("UICamera", &U::UICamera)
      .Operation("AddRootLua", &U::AddRootLua)
      .Operation(
          "OnMainViewShow", +[](U&) {})
      .Operation(
          "OnGameSceneReady", +[](U&) {})
      .Operation("OperateCommonBack", &U::OperateCommonBack)
      .Operation("OnSet3DShowDefaultPos", &U::OnSet3DShowDefaultPos)
      .Operation("HideMainUI", &U::HideMainUI)
      .Operation("OpenGameScene", &U::OpenGameScene)
      .Operation("OnTestInit", &U::OnTestInit)
      .Operation("ActiveSdk", &U::ActiveSdk)
      .Operation("QuitApp", &U::QuitApp)
      .Operation("ShowLoading", &U::ShowLoading)
      .Operation("SetupLoading", &U::SetupLoading)
      .Operation("HideMainAfterLoading", &U::HideMainAfterLoading)
      .Operation("ShowPanels", &U::ShowPanels)
      .Operation("SetLayerStringRecursively", &U::SetLayerStringRecursively)
      .Operation("DeleteChildren", &U::DeleteChildren)
      .Operation("GetFontByName", &U::GetFontByName)
      .Operation("GetResLoadGO", &U::GetResLoadGO)
      .Operation("SetLoopListLength", &U::SetLoopListLength)
      .Operation("OnEditEnd", &U::OnEditEnd)
      .Operation("OnValueChange", &U::OnValueChange)
      .Operation("OnScrollValueChange", &U::OnScrollValueChange)
      .Operation("OnSetLayoutLeft", &U::OnSetLayoutLeft)
      .Operation("OnChangePadding", &U::OnChangePadding)
      .Operation("SetPosWorldToRectTrans", &U::SetPosWorldToRectTrans)
      .Operation("GetUiPosFromTrans", &U::GetUiPosFromTrans)
      // Scripts have no panels of MyPanel, and get no roots for them.
      .Static(
          "UpdateAlpha", +[](const Value&) {})
      .Static(
          "UpdateOrder", +[](const Value&) {})
      .Static(
          "HidePanel", +[](const Value&, bool) {})
      .Static(
          "CreatePanelInfo", +[](const std::string&, const Value&) { return Value(); });
}
// Being a static object, it hands over the description at program start, with no call from
// elsewhere.
static const engine::Description kUguiManagerTypes(&DescribeUguiManager);
