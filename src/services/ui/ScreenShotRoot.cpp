/*
 * Builds views on a canvas meant for pictures and lets scripts switch its camera. Awake publishes
 * the canvas object and its camera in static references, through which the static methods work;
 * without a root, making, finding and clearing views do nothing. Looking up and stretching views
 * is left to PanelManager.
 */
#include "ui/ScreenShotRoot.h"

#include "core/GameObjectUtils.h"
#include "engine/Console.h"
#include "engine/Files.h"
#include "engine/Types.h"
#include "engine/Ui.h"
#include "resource/ResourceManager.h"
#include "scripting/LuaBehaviour.h"
#include "ui/PanelManager.h"

using namespace engine;

void ScreenShotRoot::Awake() {
  Instance = this;
  Canvas* canvas = GetComponent<Canvas>();
  ScreenShotCamera = canvas ? canvas->camera : nullptr;
}
void ScreenShotRoot::OnDestroy() {
  // Another root may have taken over in its own Awake; the old one must not clear the references
  // of its successor.
  if (Instance != this) return;
  Instance = nullptr;
  ScreenShotCamera = nullptr;
}

void ScreenShotRoot::ActiveCamera(bool active) {
  if (ScreenShotCamera) ScreenShotCamera->SetEnabled(active);
}

SceneObject* ScreenShotRoot::FindView(const std::string& name) {
  return Instance ? LuaSystem::PanelManager::ViewOn(Instance->GetTransform(), name) : nullptr;
}

void ScreenShotRoot::CreatView(const std::string& name, std::function<void(SceneObject*)> onCreate) {
  if (!Instance) return;
  // The name becomes part of a bundle name, so anything but a plain relative one is turned away
  // before the lookup and the load.
  if (!files::IsPlainRelative(name)) return console::Error("refused: a view named " + name);
  if (SceneObject* view = FindView(name)) {
    if (onCreate) onCreate(view);
    return;
  }
  auto place = [name, onCreate = std::move(onCreate)](Object* asset) {
    auto* source = dynamic_cast<SceneObject*>(asset);
    // Tested again because the root may have been destroyed while the prefab was loading. The
    // callback is then not called.
    if (!source || !Instance) return;
    SceneObject* view = Instantiate(*source, &Instance->GetTransform());
    view->name = name + "View";
    view->SetLayerRecursively(kLayerScreenShot);
    LuaSystem::PanelManager::Stretch(*view);
    view->GetOrAddComponent<LuaSystem::LuaBehaviour>();
    if (onCreate) onCreate(view);
  };
  LuaSystem::ResourceManager::LoadPrefab(name + ".ab", name + "View", std::move(place));
}

void ScreenShotRoot::DestroyView(const std::string& name) { Destroy(FindView(name)); }
void ScreenShotRoot::ClearChild() {
  if (Instance) GameObjectUtils::DestroyChildren(Instance->Owner());
}

static const Description kScreenShotRootTypes([] {
  using R = ScreenShotRoot;
  Describe<R>("ScreenShotRoot", "Component")
      .StaticProperty(
          "Instance", +[] { return R::Instance.Get(); })
      .StaticProperty(
          "ScreenShotCamera", +[] { return R::ScreenShotCamera.Get(); })
      .Static("ActiveCamera", &R::ActiveCamera)
      .Static("CreatView", &R::CreatView)
      .Static("DestroyView", &R::DestroyView)
      .Static("ClearChild", &R::ClearChild);
});
