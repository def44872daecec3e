// Operations on the tree of scene objects that the whole game shares. What a SceneObject offers itself (components of
// ancestors, adding a missing one, one layer for everything below) is called there.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Renderer.h"
#include "engine/SceneObject.h"

struct GameObjectUtils {
  using SceneObject = engine::SceneObject;
  using Transform = engine::Transform;

  // ---- walking and finding; inactive objects count unless it says otherwise ----

  // The node itself, then what is below it, the last child first. Ends when the callback answers true.
  static void ForeachTransform(Transform& t, const std::function<bool(Transform&)>& callback);
  // The first one of this name in that order, the object itself included.
  static SceneObject* FindChildRecursively(SceneObject& go, std::string_view name);
  template <class T>
  static T* FindComponent(SceneObject& go) {
    T* found = nullptr;
    ForeachTransform(go.GetTransform(),
                     [&](Transform& node) { return (found = node.Owner().GetComponent<T>()) != nullptr; });
    return found;
  }
  template <class T, class Item>
  static T* Find(const std::vector<Item>& list, std::string_view name) {
    for (const Item& item : list)
      if (T* found = dynamic_cast<T*>(static_cast<engine::Object*>(item)); found && found->Name() == name) return found;
    return nullptr;
  }
  // Its own, active or not, else the first one on active objects below.
  template <class T>
  static T* GetComponentEx(SceneObject& go) {
    T* own = go.GetComponent<T>();
    return own ? own : go.GetComponentInChildren<T>();
  }
  // All on itself and below; its own one also when the object is inactive.
  template <class T>
  static std::vector<T*> GetComponentsEx(SceneObject& go, bool includeInactive = false) {
    std::vector<T*> found = go.GetComponentsInChildren<T>(includeInactive);
    T* own = go.GetComponent<T>();
    if (own && std::find(found.begin(), found.end(), own) == found.end()) found.push_back(own);
    return found;
  }
  static std::vector<SceneObject*> FindAllGosInScene();  // active roots
  // "root/child/object", or only its last `max_depth` names.
  static std::string GetLocation(SceneObject& go, int max_depth = 0);
  // A path read from its end: "a/b/x" finds the children "a" of the children "b" of `root`, whatever x says. None when
  // no "b" exists.
  static std::optional<std::vector<SceneObject*>> GetObjectsByLocation(SceneObject& root, std::string_view path);
  static bool IsChildOf(const SceneObject* child, const SceneObject* parent);

  // ---- making and placing ----

  // A new root with a component of this class.
  static SceneObject* createGameObject(const engine::TypeInfo& type);
  template <class T>
  static T* createComponent() {
    return createGameObject(engine::TypeOf<T>())->template GetComponent<T>();
  }
  // Beside the original, with its name and placement.
  static SceneObject* Clone(SceneObject& go) { return engine::Instantiate(go, go.GetTransform().Parent()); }
  // Keeps the local placement, or puts the object where its parent is. Nothing when one of both is missing.
  static void SetParent(SceneObject* go, SceneObject* parent, bool resetTransform = false);

  // ---- layers and destruction ----

  // Only objects that lie on a layer of the mask.
  static void SetLayerRecursively(SceneObject& go, int layer, uint32_t mask);
  static void SetLayerStringRecursively(SceneObject& go, std::string_view layer);
  // Ends everything below that lies on a layer of the mask, at once, with all that hangs on it.
  static void ClearByMask(SceneObject& go, uint32_t layer_mask);
  static void DestroyChildren(SceneObject& go);
  static void DestroySpeical(Transform& trans);  // the first child
  static void DestroyComponent(SceneObject& go, const engine::TypeInfo& type) {
    engine::Destroy(go.GetComponent(type));
  }

  // ---- measuring and listing ----

  // At least a box of size one at the object's place.
  static engine::Bounds GetRenderBounds(SceneObject& go, bool includeInactive = false);
  // Without a collider, the box of size one.
  static engine::Bounds GetFirstColliderBounds(SceneObject& go);
  static float GetRotateY(engine::Vector3 forward);  // degrees: 0 along +z, 90 along +x
  // Each material once.
  static std::vector<engine::Material*> GetAllMaterials(SceneObject& go, bool includeInactive = false);
  static void AddMaterial(std::vector<engine::Material*>& list, const engine::Renderer& r);
  // What has to stay loaded while the object is in use. The next call fills the same list anew.
  static std::vector<engine::Ref<engine::Object>>& GetDependAssetsList(SceneObject& go);
  static void AddDepList(std::vector<engine::Ref<engine::Object>>& list, engine::Object* obj);
  // The id of the nearest known node on the way up, with the renderer's name when that is not its own node.
  static std::optional<std::string> GetLightmapKey(const engine::Renderer& mr,
                                                   const std::map<const Transform*, int64_t>& t_ids);
  // Writes renderers and materials to the log.
  static void DumpResource(SceneObject& go);
};
