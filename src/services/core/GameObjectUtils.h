// Functions on trees of scene objects that the whole game shares. For what SceneObject offers itself (components of
// ancestors, adding a missing one, one layer for a whole tree), call that.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Animator.h"
#include "engine/Renderer.h"
#include "engine/SceneObject.h"

struct GameObjectUtils {
  using SceneObject = engine::SceneObject;
  using Transform = engine::Transform;

  // ---- walking and finding; inactive objects count unless it says otherwise ----

  // Visits the node itself, then all nodes below it, the last child first. Stops when the callback gives true.
  static void ForeachTransform(Transform& t, const std::function<bool(Transform&)>& callback);
  // The first object of this name in the same order, which may be `go` itself.
  static SceneObject* FindChildRecursively(SceneObject& go, std::string_view name);
  template <class T>
  static T* FindComponent(SceneObject& go) {
    T* found = nullptr;
    ForeachTransform(go.GetTransform(),
                     [&](Transform& node) { return (found = node.Owner().GetComponent<T>()) != nullptr; });
    return found;
  }
  // `alert` changes nothing.
  template <class T, class Item>
  static T* Find(const std::vector<Item>& list, std::string_view name, bool alert = false) {
    for (const Item& item : list)
      if (T* found = dynamic_cast<T*>(static_cast<engine::Object*>(item)); found && found->Name() == name) return found;
    return nullptr;
  }
  // The object's own component, active or not, else the first one on an active object below.
  template <class T>
  static T* GetComponentEx(SceneObject& go) {
    T* own = go.GetComponent<T>();
    return own ? own : go.GetComponentInChildren<T>();
  }
  // On the object, or on its nearest ancestor that has one.
  template <class T>
  static T* GetComponentInParentEx(SceneObject& go) {
    return go.GetComponentInParent<T>();
  }
  static engine::Component* GetComponentInParentEx(SceneObject& go, const engine::TypeInfo& type);
  // All components on the object and below it. Its own one counts even when the object is inactive.
  template <class T>
  static std::vector<T*> GetComponentsEx(SceneObject& go, bool includeInactive = false) {
    std::vector<T*> found = go.GetComponentsInChildren<T>(includeInactive);
    T* own = go.GetComponent<T>();
    if (own && std::find(found.begin(), found.end(), own) == found.end()) found.push_back(own);
    return found;
  }
  template <class T>
  static T* GetOrAddComponent(SceneObject& go) {
    return &go.GetOrAddComponent<T>();
  }
  template <class T>
  static T* GetOrCreateComponent(SceneObject& go) {
    return &go.GetOrAddComponent<T>();
  }
  static std::vector<SceneObject*> FindAllGosInScene();  // active roots
  // The first animator on an active object; with a filter, the first whose first clip has it in its name.
  static engine::Animator* FindAnimation(SceneObject& go, std::optional<std::string_view> clip_name_filter = {});
  // The objects with a T that the main camera sees at a place on the screen, in pixels from its top left. An object
  // counts for each collider below it that is met there. None without a main camera.
  template <class T>
  static std::optional<std::vector<SceneObject*>> FindBehaviourByScreenPos(engine::Vector2 spos, uint32_t layerMask) {
    auto hits = HitsAt(spos, layerMask);
    if (!hits) return {};
    std::vector<SceneObject*> found;
    for (SceneObject* hit : *hits)
      if (T* component = hit->GetComponentInParent<T>()) found.push_back(&component->Owner());
    return found;
  }
  static void FindMissBehaviour(SceneObject& go) {}  // no class can be missing from this program
  // The path "root/child/object", or only its last `max_depth` names.
  static std::string GetLocation(SceneObject& go, int max_depth = 0);
  // Reads a path from its end: for "a/b/x" it gives the children "a" of all children "b" of `root`, and ignores x. None
  // when there is no "b".
  static std::optional<std::vector<SceneObject*>> GetObjectsByLocation(SceneObject& root, std::string_view path);
  static bool IsChildOf(const SceneObject* child, const SceneObject* parent);

  // ---- making and placing ----

  // A new root with a component of this class.
  static SceneObject* createGameObject(const engine::TypeInfo& type);
  static engine::Component* createComponent(const engine::TypeInfo& type) {
    return createGameObject(type)->GetComponent(type);
  }
  template <class T>
  static T* createComponent() {
    return static_cast<T*>(createComponent(engine::TypeOf<T>()));
  }
  // Makes a copy beside the original, with its name and placement.
  static SceneObject* Clone(SceneObject& go) { return engine::Instantiate(go, go.GetTransform().Parent()); }
  // Keeps the local placement, or with `resetTransform` moves the object to its parent's place. Does nothing without
  // both.
  static void SetParent(SceneObject* go, SceneObject* parent, bool resetTransform = false);

  // ---- bodies and movement ----

  // Gives the object a body that only its transform moves.
  static void AddRigidbody(SceneObject& go);
  // The box stands on the object's place. Both make a body of the object, too.
  static void SetBoxCollider(SceneObject& go, engine::Vector3 size);
  static void CopyBoxCollider(SceneObject& from, SceneObject& to);
  // Shows the beginning of the object's first clip, and plays or stops there.
  static void ResetAnim(SceneObject& go, bool bPlay);
  static void ResetAllAnim(SceneObject& go, bool bPlay);

  // ---- layers and destruction ----

  // Changes only objects whose present layer is in the mask.
  static void SetLayerRecursively(SceneObject& go, int layer, uint32_t mask = ~0u);
  static void SetLayerStringRecursively(SceneObject& go, std::string_view layer);
  // Destroys all objects below that are on a layer of the mask, at once, with everything below them.
  static void ClearByMask(SceneObject& go, uint32_t layer_mask);
  static void Destroy(engine::Object* obj) { engine::Destroy(obj); }
  static void DestroyChildren(SceneObject& go);
  // Whether it will be gone with this frame, alone or with something that it lies in.
  static bool EndsWithFrame(const engine::Component& component);
  static void DestroySpeical(Transform& trans);  // destroys the first child
  static void DestroyCollider(SceneObject& go);  // those of the object and of all below it, unless inactive
  static void DestroyComponent(SceneObject& go, const engine::TypeInfo& type) {
    engine::Destroy(go.GetComponent(type));
  }

  // ---- measuring and listing ----

  // At least a cube of size one at the object's place.
  static engine::Bounds GetRenderBounds(SceneObject& go, bool includeInactive = false);
  // Without a collider a box of no size, at the object's place.
  static engine::Bounds GetColliderBounds(SceneObject& go);
  // A cube of size one when there is no collider.
  static engine::Bounds GetFirstColliderBounds(SceneObject& go);
  static float GetRotateY(engine::Vector3 forward);  // degrees: 0 along +z, 90 along +x
  // Lists each material once.
  static std::vector<engine::Material*> GetAllMaterials(SceneObject& go, bool includeInactive = false);
  static void AddMaterial(std::vector<engine::Material*>& list, const engine::Renderer& r);
  // Assets that must stay loaded while the object is in use. The next call reuses the same list.
  static std::vector<engine::Ref<engine::Object>>& GetDependAssetsList(SceneObject& go);
  static void AddDepList(std::vector<engine::Ref<engine::Object>>& list, engine::Object* obj);
  // The id of the nearest known ancestor, plus the renderer's name if that is another object.
  static std::optional<std::string> GetLightmapKey(const engine::Renderer& mr,
                                                   const std::map<const Transform*, int64_t>& t_ids);
  // Writes renderers and materials to the log.
  static void DumpResource(SceneObject& go);

 private:
  static std::optional<std::vector<SceneObject*>> HitsAt(engine::Vector2 spos, uint32_t layerMask);
};
