// A named object of a scene, made of components, with one transform; and the open scenes.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Component.h"
#include "engine/Transform.h"
#include "engine/Types.h"

namespace engine {

// Layers have numbers 0 to 31; captures leave out 0, 19 and 28.
enum Layer {
  kLayerDefault = 0,
  kLayerEffects = 1,
  kLayerUI = 5,
  kLayerRoad = 8,
  kLayerMainPlayer = 10,
  kLayerInGameObj = 11,
  kLayerScreenShot = 13,
};
int LayerByName(std::string_view name);  // -1 when unknown

class SceneObject;

struct Scene {
  std::string name;
  std::vector<SceneObject*> roots;
  bool leaving = false;  // it will be removed at the end of the frame
};

namespace scenes {
void MoveContent(SceneObject& content, Scene& scene);
}

class SceneObject final : public Object {
 public:
  // A new object under `parent`, or as a root of the active scene. With `rect` it has a RectTransform.
  static SceneObject* Create(std::string_view name, Transform* parent = nullptr, bool rect = false);
  // A new object outside of all scenes: no callback ever runs on a template, and its fields may be written before it
  // is copied. Children are added with Create and a parent inside the template.
  static SceneObject* CreateTemplate(std::string_view name, bool rect = false);

  std::string name;
  std::string tag;
  int layer = 0;
  const std::string& Name() const override { return name; }

  bool ActiveSelf() const { return activeSelf_; }
  bool ActiveInHierarchy() const { return activeInHierarchy_; }
  void SetActive(bool active);
  bool IsTemplate() const { return template_; }
  void SetLayerRecursively(int value);

  Transform& GetTransform() const { return *transform_; }
  RectTransform* GetRect() const { return transform_->AsRect(); }
  SceneObject* Parent() const { return transform_->Parent() ? &transform_->Parent()->Owner() : nullptr; }

  const std::vector<Component*>& Components() const { return components_; }
  Component* AddComponent(const TypeInfo& type);
  template <class T>
  T* AddComponent() {
    return static_cast<T*>(AddComponent(TypeOf<T>()));
  }
  // Also finds components of derived classes, but none that are being destroyed.
  template <class T>
  T* GetComponent() const {
    for (Component* component : components_)
      if (!IsDying(component))
        if (T* found = dynamic_cast<T*>(component)) return found;
    return nullptr;
  }
  Component* GetComponent(const TypeInfo& type) const;
  // Finds a component by the name of its class; none also when there is no such class.
  Component* FindComponent(const std::string& type) const;
  template <class T>
  T& GetOrAddComponent() {
    T* found = GetComponent<T>();
    return found ? *found : *AddComponent<T>();
  }
  template <class T>
  std::vector<T*> GetComponents() const {
    std::vector<T*> found;
    Collect(found);
    return found;
  }
  // Searches this object, then its ancestors.
  template <class T>
  T* GetComponentInParent() const {
    for (const Transform* at = transform_; at; at = at->Parent())
      if (T* found = at->Owner().GetComponent<T>()) return found;
    return nullptr;
  }
  // Searches this object, then all below it, depth first.
  template <class T>
  T* GetComponentInChildren(bool includeInactive = false) const {
    if (!includeInactive && !activeInHierarchy_) return nullptr;
    if (T* found = GetComponent<T>()) return found;
    for (Transform* child : transform_->Children())
      if (T* found = child->Owner().GetComponentInChildren<T>(includeInactive)) return found;
    return nullptr;
  }
  template <class T>
  std::vector<T*> GetComponentsInChildren(bool includeInactive = false) const {
    std::vector<T*> found;
    CollectInChildren(found, includeInactive);
    return found;
  }

 protected:
  void OnRetire() override;

 private:
  friend class Component;
  friend class Transform;
  friend SceneObject* Instantiate(const SceneObject& source, Transform* parent);
  friend void Persist(SceneObject& object);
  friend void scenes::MoveContent(SceneObject& content, Scene& scene);

  template <class T>
  void Collect(std::vector<T*>& found) const {
    for (Component* component : components_)
      if (!IsDying(component))
        if (T* match = dynamic_cast<T*>(component)) found.push_back(match);
  }
  template <class T>
  void CollectInChildren(std::vector<T*>& found, bool includeInactive) const {
    if (!includeInactive && !activeInHierarchy_) return;
    Collect(found);
    for (Transform* child : transform_->Children()) child->Owner().CollectInChildren(found, includeInactive);
  }

  static SceneObject* Make(std::string_view name, bool rect);
  Component* AttachNew(const TypeInfo& type);
  SceneObject* CloneTree() const;
  void RepointTree() const;
  void RefreshActivity();
  void MarkActivity(bool parentActive, std::vector<SceneObject*>& changed);
  void SetTemplate(bool isTemplate);

  Transform* transform_ = nullptr;
  std::vector<Component*> components_;
  Scene* scene_ = nullptr;  // set for roots only; none for children and templates
  bool activeSelf_ = true;
  bool activeInHierarchy_ = false;
  bool template_ = false;
};

// Makes a deep copy under `parent` with the source's local placement, or as a root of the active scene. The copy has
// the source's name and is the last child. Component fields are copied, references inside the tree point into the copy,
// and run-time state starts fresh. Callbacks of active components run inside the call.
SceneObject* Instantiate(const SceneObject& source, Transform* parent = nullptr);

// Makes the object a root that survives scene loads.
void Persist(SceneObject& object);

namespace scenes {

// Open scenes in the order of loading. Persistent objects are in a scene of their own, which is not in this list.
const std::vector<Scene*>& Open();
Scene& Persistent();
// The scene that gets new roots. There always is one: before any scene is loaded it is a scene without a name.
Scene& Active();
void SetActive(Scene& scene);
Scene& Add(std::string_view name);
// Removes the scene at the end of the frame. If it was the active one, another scene becomes active at once.
void Leave(Scene& scene);
// Removes the scene and destroys its objects at once.
void Remove(Scene& scene);
Scene* Find(std::string_view name);
// Makes the children of a template roots of the scene, and ends the template. The first child wakes only when all have
// moved.
void MoveContent(SceneObject& content, Scene& scene);

// Searches all open scenes and the persistent objects for an active object, by name or path. The first name may be at
// any depth; with a leading "/" it must be a root.
SceneObject* FindObject(std::string_view path);
SceneObject* FindByTag(std::string_view tag);
std::vector<SceneObject*> FindAllByTag(std::string_view tag);

template <class T>
std::vector<T*> FindComponents(bool includeInactive = false) {
  std::vector<T*> found;
  auto add = [&](const Scene& scene) {
    for (SceneObject* root : scene.roots)
      for (T* component : root->GetComponentsInChildren<T>(includeInactive)) found.push_back(component);
  };
  for (const Scene* scene : Open()) add(*scene);
  add(Persistent());
  return found;
}
template <class T>
T* FindComponent(bool includeInactive = false) {
  auto found = FindComponents<T>(includeInactive);
  return found.empty() ? nullptr : found.front();
}

}  // namespace scenes

template <class T>
T* Component::GetComponent() const {
  return owner_->GetComponent<T>();
}

}  // namespace engine
