/*
 * Builds, copies, switches and ends trees of objects, and keeps the list of open scenes. An object
 * is first put together silently, then attached to a parent or scene, and only then does
 * RefreshActivity let its components run callbacks. Activity flows down from the root: a root is
 * active only inside a scene, which keeps templates asleep. Copies are made in passes over the
 * whole tree, so that references can be redirected before anything wakes. Searches go through the
 * open scenes first and the persistent one last.
 */
#include "engine/SceneObject.h"

#include <algorithm>
#include <memory>

#include "engine/ComponentLists.h"

namespace engine {

namespace {

// Shared by all objects, so a component made later has a higher order, whichever object it is on.
uint64_t lastOrder = 0;

constexpr std::pair<int, std::string_view> kLayerNames[] = {
    {kLayerDefault, "Default"},
    {kLayerEffects, "Effects"},
    {kLayerUI, "UI"},
    {kLayerRoad, "Road"},
    {kLayerMainPlayer, "MainPlayer"},
    {kLayerInGameObj, "InGameObj"},
    {kLayerScreenShot, "ScreenShot"},
};

// Reused lists of objects, for loops that run callbacks, so that showing a menu does not allocate.
class WorkList {
 public:
  // Callbacks can start another such loop while one is running, so each nesting depth has its own
  // list: the outer loop uses list 0, one inside it list 1. Lists must be released in reverse
  // order, which holds for local variables. The unique_ptr keeps a list in place when the pool
  // grows.
  WorkList() {
    if (depth_ == static_cast<int>(pool_.size())) pool_.push_back(std::make_unique<std::vector<SceneObject*>>());
    list_ = pool_[depth_++].get();
    list_->clear();
  }
  ~WorkList() { --depth_; }
  std::vector<SceneObject*>& operator*() { return *list_; }

 private:
  static inline std::vector<std::unique_ptr<std::vector<SceneObject*>>> pool_;
  static inline int depth_ = 0;
  std::vector<SceneObject*>* list_;
};

}  // namespace

int LayerByName(std::string_view name) {
  for (auto& [layer, known] : kLayerNames)
    if (known == name) return layer;
  return -1;
}

// The transform is attached before any other component and so has index 0, on which OnRetire
// relies. The object has no scene yet and stays inactive.
SceneObject* SceneObject::Make(std::string_view name, bool rect) {
  auto* object = new SceneObject;
  object->name = name;
  object->transform_ = static_cast<Transform*>(object->AttachNew(rect ? TypeOf<RectTransform>() : TypeOf<Transform>()));
  return object;
}

SceneObject* SceneObject::Create(std::string_view name, Transform* parent, bool rect) {
  SceneObject* object = Make(name, rect);
  object->template_ = parent && parent->Owner().template_;
  object->transform_->Attach(parent);
  object->RefreshActivity();
  return object;
}

SceneObject* SceneObject::CreateTemplate(std::string_view name, bool rect) {
  SceneObject* object = Make(name, rect);
  object->template_ = true;
  return object;
}

// Makes and lists the component without waking it; the caller decides when Refresh runs. Throws
// when the type has no create function or makes something that is not a component.
Component* SceneObject::AttachNew(const TypeInfo& type) {
  Object* made = type.create ? type.create() : nullptr;
  auto* component = dynamic_cast<Component*>(made);
  if (!component) {
    delete made;
    throw std::logic_error("no component can be made of type " + type.Name());
  }
  component->owner_ = this;
  component->type_ = &type;
  component->callbacks_ = type.callbacks;
  component->order_ = ++lastOrder;
  components_.push_back(component);
  return component;
}

// On an inactive object the component waits for a later RefreshActivity. On an object that has
// already ended it is destroyed at once, and the returned pointer is to a dying component.
Component* SceneObject::AddComponent(const TypeInfo& type) {
  Component* component = AttachNew(type);
  if (activeInHierarchy_) component->Refresh();
  if (ended_) DestroyNow(component);
  return component;
}

Component* SceneObject::FindComponent(const std::string& type) const {
  const TypeInfo* known = FindType(type);
  return known ? GetComponent(*known) : nullptr;
}

Component* SceneObject::GetComponent(const TypeInfo& type) const {
  for (Component* component : components_)
    if (!IsDying(component) && component->type_->IsA(type)) return component;
  return nullptr;
}

void SceneObject::SetLayerRecursively(int value) {
  layer = value;
  for (Transform* child : transform_->Children()) child->Owner().SetLayerRecursively(value);
}

void SceneObject::SetActive(bool active) {
  if (activeSelf_ == active) return;
  activeSelf_ = active;
  RefreshActivity();
}

void SceneObject::SetTemplate(bool isTemplate) {
  template_ = isTemplate;
  for (Transform* child : transform_->Children()) child->Owner().SetTemplate(isTemplate);
}

// Stops where the state stays the same, because everything below depends on it. If a parent is
// switched off and one child was already off by itself, that child's subtree is skipped. Parents
// come before their children in the list.
void SceneObject::MarkActivity(bool parentActive, std::vector<SceneObject*>& changed) {
  bool active = parentActive && activeSelf_ && !gone_;
  if (active == activeInHierarchy_) return;
  activeInHierarchy_ = active;
  changed.push_back(this);
  for (Transform* child : transform_->Children()) child->Owner().MarkActivity(active, changed);
}

void SceneObject::RefreshActivity() {
  SceneObject* parent = Parent();
  WorkList changed;
  // A template root has neither parent nor scene, so it gets false here.
  MarkActivity(parent ? parent->activeInHierarchy_ : scene_ != nullptr, *changed);
  // The whole subtree has its new state before the first callback runs. As callbacks may change anything, each
  // component checks its state again; destroyed objects stay in memory until the frame ends.
  for (size_t i = 0; i < (*changed).size(); ++i) {
    SceneObject* object = (*changed)[i];
    // Loops by index because a callback may add components, which can move the vector's storage.
    for (size_t k = 0; k < object->components_.size(); ++k) object->components_[k]->Refresh();
  }
}

void SceneObject::OnRetire() {
  RefreshActivity();
  // Last callbacks may add components and children, so both loops go on until nothing is left. They also use the
  // transform, which comes first in the list and ends last.
  for (size_t i = 1; i < components_.size(); ++i) DestroyNow(components_[i]);
  auto isLeft = [](Transform* child) { return !child->Owner().gone_; };
  for (;;) {
    // Fetched again after each destroyed child, since callbacks may have changed the list.
    auto children = transform_->Children();
    auto next = std::find_if(children.begin(), children.end(), isLeft);
    if (next == children.end()) break;
    DestroyNow(&(*next)->Owner());
  }
  transform_->Detach();
  DestroyNow(transform_);
}

// ---- copies ----

SceneObject* SceneObject::CloneTree() const {
  // Notes in copy_ of each source object and component which twin it got, for RepointTree to use.
  // The twins are linked directly through parent_ and children_, so no callback runs on a
  // half-built tree. Dying components and children are left out.
  SceneObject* copy = Make(name, transform_->AsRect() != nullptr);
  copy->tag = tag;
  copy->layer = layer;
  copy->activeSelf_ = activeSelf_;
  copy->transform_->CopyPlacement(*transform_);
  const_cast<SceneObject*>(this)->copy_ = copy;
  static_cast<Object*>(transform_)->copy_ = copy->transform_;
  for (Component* component : components_) {
    // Make has already given the copy its transform.
    if (component == transform_ || component->dying_) continue;
    Component* twin = copy->AttachNew(*component->type_);
    twin->enabled_ = component->enabled_;
    component->copy_ = twin;
    component->type_->CopyFields(twin, component);
  }
  for (Transform* child : transform_->Children()) {
    if (child->Owner().dying_) continue;
    Transform* twin = child->Owner().CloneTree()->transform_;
    twin->parent_ = copy->transform_;
    copy->transform_->children_.push_back(twin);
  }
  return copy;
}

// Called on the copy: references that point into the source are changed to point into the copy.
void SceneObject::RepointTree() const {
  // The address of a field is that of its component plus the offset. Kinds without a repoint
  // function need no change.
  for (Component* component : components_)
    for (const FieldInfo* field : component->type_->CopiedFields())
      if (field->kind->repoint) field->kind->repoint(reinterpret_cast<char*>(component) + field->offset);
  for (Transform* child : transform_->Children()) child->Owner().RepointTree();
}

static void ForgetCopies(const SceneObject& object) {
  Cloning::Forget(const_cast<SceneObject&>(object));
  for (Component* component : object.Components()) Cloning::Forget(*component);
  for (Transform* child : object.GetTransform().Children()) ForgetCopies(child->Owner());
}

// The order matters. All twins must exist before RepointTree, as a field may point to an object
// that is copied later. The notes are cleared before RefreshActivity, whose callbacks may copy the
// same source again. The copy of a template is an ordinary object unless its new parent belongs to
// a template.
SceneObject* Instantiate(const SceneObject& source, Transform* parent) {
  SceneObject* copy = source.CloneTree();
  copy->RepointTree();
  ForgetCopies(source);
  if (parent && parent->Owner().template_) copy->SetTemplate(true);
  copy->transform_->Attach(parent);
  copy->RefreshActivity();
  return copy;
}

// Becomes a root first, because only roots have a scene and stand in its list. The children need
// no change.
void Persist(SceneObject& object) {
  object.GetTransform().SetParent(nullptr);
  if (object.scene_ == &scenes::Persistent()) return;
  if (object.scene_) std::erase(object.scene_->roots, &object);
  object.scene_ = &scenes::Persistent();
  object.scene_->roots.push_back(&object);
}

// ---- scenes ----

namespace scenes {

namespace {
struct State {
  std::vector<Scene*> open;
  Scene persistent;
  Scene* active = nullptr;
};
// Never deleted, so it can still be used while static objects are destroyed at exit.
State& Get() {
  static auto* state = new State;
  return *state;
}

// Finds the rest of a path below an object, active objects only. Tries every child with a matching name.
SceneObject* FindBelow(const SceneObject& object, std::string_view path) {
  size_t slash = path.find('/');
  std::string_view name = path.substr(0, slash);
  for (Transform* child : object.GetTransform().Children()) {
    SceneObject& at = child->Owner();
    // Its own flag is enough here, as FindFrom has checked that the object above is active.
    if (!at.ActiveSelf() || at.name != name) continue;
    if (slash == path.npos) return &at;
    if (SceneObject* found = FindBelow(at, path.substr(slash + 1))) return found;
  }
  return nullptr;
}

// With "Menu/Ok" and anyDepth, an object "Menu" without a child "Ok" does not end the search: it
// goes on below that object and then in the other trees.
SceneObject* FindFrom(SceneObject& object, std::string_view first, std::string_view rest, bool anyDepth) {
  if (!object.ActiveInHierarchy()) return nullptr;
  if (object.name == first) {
    if (rest.empty()) return &object;
    if (SceneObject* found = FindBelow(object, rest)) return found;
  }
  if (!anyDepth) return nullptr;
  for (Transform* child : object.GetTransform().Children())
    if (SceneObject* found = FindFrom(child->Owner(), first, rest, true)) return found;
  return nullptr;
}

// Stops as soon as the call returns false. The call must not add or remove roots, which would
// break the loops.
template <class F>
void ForEachRoot(F call) {
  for (Scene* scene : Get().open)
    for (SceneObject* root : scene->roots)
      if (!call(*root)) return;
  for (SceneObject* root : Get().persistent.roots)
    if (!call(*root)) return;
}

void CollectByTag(SceneObject& object, std::string_view tag, std::vector<SceneObject*>& found) {
  if (!object.ActiveInHierarchy()) return;
  if (object.tag == tag) found.push_back(&object);
  for (Transform* child : object.GetTransform().Children()) CollectByTag(child->Owner(), tag, found);
}
}  // namespace

const std::vector<Scene*>& Open() { return Get().open; }
Scene& Persistent() { return Get().persistent; }

Scene& Active() {
  if (!Get().active) Get().active = &Add("");
  return *Get().active;
}
void SetActive(Scene& scene) { Get().active = &scene; }

Scene& Add(std::string_view name) {
  auto* scene = new Scene{std::string(name), {}};
  Get().open.push_back(scene);
  if (!Get().active) Get().active = scene;
  return *scene;
}

// Only marks the scene; scenes::Unload queues the removal. The loop has no break, so the scene
// opened last among those that stay becomes active. If all are leaving, this one remains active
// until Remove.
void Leave(Scene& scene) {
  scene.leaving = true;
  if (Get().active != &scene) return;
  for (Scene* other : Get().open)
    if (!other->leaving) Get().active = other;
}

// The loop ends only because destroying a root takes it out of the list. The scene stays open
// until its objects are gone, so their last callbacks can still find it. The reference is invalid
// afterwards.
void Remove(Scene& scene) {
  Leave(scene);
  while (!scene.roots.empty()) DestroyNow(scene.roots.back());
  std::erase(Get().open, &scene);
  // With no scene left this is null, and Active makes a nameless scene when next asked.
  if (Get().active == &scene) Get().active = Get().open.empty() ? nullptr : Get().open.back();
  delete &scene;
}

void MoveContent(SceneObject& content, Scene& scene) {
  auto children =
      std::vector<Transform*>(content.GetTransform().Children().begin(), content.GetTransform().Children().end());
  // Goes through a copy, since Detach changes the list of children.
  for (Transform* child : children) {
    SceneObject& root = child->Owner();
    child->Detach();
    root.SetTemplate(false);
    root.scene_ = &scene;
    scene.roots.push_back(&root);
  }
  // By now the template is empty, so ending it does not take the moved objects along.
  DestroyNow(&content);
  for (Transform* child : children) child->Owner().RefreshActivity();
}

Scene* Find(std::string_view name) {
  for (Scene* scene : Get().open)
    if (scene->name == name) return scene;
  return nullptr;
}

// "/Ui/Menu/Ok" looks for a root "Ui" and below it "Menu/Ok"; "Ok" alone has an empty rest and
// matches at any depth.
SceneObject* FindObject(std::string_view path) {
  bool fromRoot = path.starts_with('/');
  if (fromRoot) path.remove_prefix(1);
  size_t slash = path.find('/');
  std::string_view first = path.substr(0, slash),
                   rest = slash == path.npos ? std::string_view() : path.substr(slash + 1);
  SceneObject* found = nullptr;
  ForEachRoot([&](SceneObject& root) { return !(found = FindFrom(root, first, rest, !fromRoot)); });
  return found;
}

std::vector<SceneObject*> FindAllByTag(std::string_view tag) {
  std::vector<SceneObject*> found;
  // The comma makes the call return true, so no root is skipped.
  ForEachRoot([&](SceneObject& root) { return CollectByTag(root, tag, found), true; });
  return found;
}
// Collects all matches before it takes the first, so the cost is that of a full search.
SceneObject* FindByTag(std::string_view tag) {
  auto found = FindAllByTag(tag);
  return found.empty() ? nullptr : found.front();
}

}  // namespace scenes
}  // namespace engine
