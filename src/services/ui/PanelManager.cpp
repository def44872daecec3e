/*
 * Shows, hides and closes views by name for the scripts, on layers below the object tagged UIRoot.
 * Making and hiding share one lookup, which finds the layer first and then the view on it. A
 * missing view is loaded by a coroutine, so the callback of CreatePanel may run long after the
 * call has returned. Closing needs no type, as it searches below the children of the root. ViewOn
 * and Stretch use no state of the manager and serve the screenshot canvas too.
 */
#include "ui/PanelManager.h"

#include "core/GameObjectUtils.h"
#include "core/StringUtils.h"
#include "engine/Console.h"
#include "engine/Types.h"
#include "resource/InGameResManager.h"
#include "resource/ResourceManager.h"
#include "scripting/LuaBehaviour.h"
#include "ui/ScreenFit.h"

using namespace engine;

namespace LuaSystem {

// The tag is looked up only while the reference is empty, so a root that appears late is still
// found by a later call.
Transform* PanelManager::Parent() {
  if (!parent)
    if (SceneObject* root = scenes::FindByTag("UIRoot")) parent = &root->GetTransform();
  return parent;
}

SceneObject* PanelManager::ViewOn(const Transform& layer, const std::string& name) {
  for (Transform* child : layer.Children())
    if (SceneObject& view = child->Owner(); view.name == name + "View" && !IsDying(&view)) return &view;
  return nullptr;
}

// Leaves `layer` null when the root or the layer is missing. That lets CreatePanel tell a missing
// layer, where it gives up, from a missing view, which it loads.
static SceneObject* FindView(Transform* root, const std::string& name, const std::string& type, Transform*& layer) {
  layer = root ? root->Find(type + "Panel") : nullptr;
  if (!layer) console::Error("no panel layer " + type + "Panel");
  return layer ? PanelManager::ViewOn(*layer, name) : nullptr;
}

void PanelManager::Stretch(SceneObject& view, Vector2 offsetMin, Vector2 offsetMax) {
  RectTransform* rect = view.GetRect();
  if (!rect) return;
  rect->SetOffsetMin(offsetMin);
  rect->SetOffsetMax(offsetMax);
  Vector3 place = rect->LocalPosition();
  rect->SetLocalPosition({place.x, place.y, 0});
  rect->SetLocalRotation({});
  rect->SetLocalScale(kOne);
}

void PanelManager::CreatePanel(const std::string& name, const std::string& type, Created func) {
  auto answer = [func](SceneObject* view) {
    if (func) func(view);
  };
  Transform* layer;
  if (SceneObject* view = FindView(Parent(), name, type, layer)) {
    view->SetActive(true);
    return answer(view);
  }
  if (!layer) return answer(nullptr);
  auto place = [this, name, type, answer](Object* asset) {
    if (!asset) return answer(nullptr);
    auto* source = dynamic_cast<SceneObject*>(asset);
    if (!source) return;
    Transform* layer;
    // Looks again because loading takes time: two calls for the same name may both have started a
    // load, and the second to arrive must use the view that the first has made.
    if (SceneObject* view = FindView(Parent(), name, type, layer)) return answer(view);
    if (!layer) return answer(nullptr);
    // One that was closed in this frame ends first: it would take the new one's script along.
    if (Transform* closed = layer->Find(name + "View")) DestroyNow(&closed->Owner());
    SceneObject* view = Instantiate(*source, layer);
    view->name = name + "View";
    view->SetLayerRecursively(LayerByName("UI"));
    auto* fit = view->GetComponent<ScreenFit>();
    // The margins come from the ScreenFit on the new view; without one the view fills its layer.
    Stretch(*view, fit ? fit->GetOffsetMin() : Vector2(), fit ? fit->GetOffsetMax() : Vector2());
    if (type != "Cover") view->GetOrAddComponent<LuaBehaviour>();
    answer(view);
  };
  // For the name "Shop" this loads "ShopView" from "ui/shop.ab": only the bundle name is in lower
  // case.
  ResourceManager::StartCoroutine(
      InGameResManager::LoadOrNone("ui/" + StringUtils::ToLower(name) + ".ab", name + "View", std::move(place)));
}

void PanelManager::HidePanel(const std::string& name, const std::string& type) {
  Transform* layer;
  if (SceneObject* view = FindView(Parent(), name, type, layer)) view->SetActive(false);
}

void PanelManager::ClosePanel(const std::string& name) {
  // Starts at 1, so the first child of the root is not searched. The view is only marked for its
  // end here, which is why ViewOn skips dying views.
  for (int i = 1; Parent() && i < Parent()->ChildCount(); ++i)
    if (SceneObject* view = GameObjectUtils::FindChildRecursively(Parent()->Child(i)->Owner(), name + "View"))
      return Destroy(view);
}

void PanelManager::NewItemByParent(const std::string& name, Needed<Transform> under,
                                   std::function<void(Transform*)> func) {
  if (Transform* item = under->Find(name)) {
    if (func) func(item);
    return;
  }
  std::string bundle = StringUtils::ToLower(name) + ".ab";
  // The parent is held by a Ref and tested again on arrival, since it may be gone by the time the
  // prefab is loaded.
  ResourceManager::LoadPrefab(bundle, name + "Item", [bundle, func, under = Ref<Transform>(under)](Object* asset) {
    auto* source = dynamic_cast<SceneObject*>(asset);
    if (!source || !under) return;
    SceneObject* item = Instantiate(*source, under);
    item->GetTransform().SetLocalScale(kOne);
    item->name = bundle;
    item->SetLayerRecursively(LayerByName("UI"));
    if (func) func(&item->GetTransform());
  });
}

static void DescribePanelManager() {
  using P = PanelManager;
  Describe<P>("LuaSystem.PanelManager")
      .Property("Parent", &P::Parent)
      .Operation("CreatePanel", &P::CreatePanel)
      .Operation("HidePanel", &P::HidePanel)
      .Operation("ClosePanel", &P::ClosePanel)
      .Operation("NewItemByParent", &P::NewItemByParent);
}
static const engine::Description kPanelManagerTypes(&DescribePanelManager);

}  // namespace LuaSystem
