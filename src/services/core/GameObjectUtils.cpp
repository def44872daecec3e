/*
 * Walks, searches, changes and measures trees of scene objects. ForeachTransform is the shared
 * walk for finding by name and for setting layers, while other functions rely on the engine's own
 * component searches or loop over children themselves. Destruction comes in two forms: ClearByMask
 * removes objects at once, the others hand them to Destroy, after which EndsWithFrame can tell
 * that they are going. The bounds functions start from the object's place and differ in what they
 * do when nothing is found.
 */
#include "core/GameObjectUtils.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "core/CameraUtils.h"
#include "core/Log.h"
#include "core/StringUtils.h"
#include "engine/Collider.h"
#include "engine/Material.h"
#include "engine/Mesh.h"
#include "engine/Particles.h"
#include "engine/Rigidbody.h"
#include "engine/Screen.h"
#include "engine/Sound.h"

using namespace engine;

// The shift binds tighter than the "and", so this reads the bit numbered by the layer: mask 0b100
// matches layer 2 only. The layer must be 0 to 31.
static bool IsOnLayerOf(uint32_t mask, const SceneObject& object) { return mask >> object.layer & 1; }

// ---- walking and finding ----

void GameObjectUtils::ForeachTransform(Transform& t, const std::function<bool(Transform&)>& callback) {
  // Limits the nodes waiting at one time, not the size of the tree: a chain of 5000 single
  // children needs one slot.
  constexpr size_t kMostPending = 1024;
  Transform* pending[kMostPending];
  size_t count = 0;
  pending[count++] = &t;
  while (count > 0) {
    Transform& node = *pending[--count];
    // Runs before the children are read, so children that the callback adds to this node are
    // visited too. The callback must not destroy this node or a waiting one at once, as plain
    // pointers to them are still used.
    if (callback(node)) return;
    // Checked before anything is pushed, so the array cannot overflow. Nodes visited so far keep
    // what the callback did to them.
    if (count + node.Children().size() > kMostPending)
      throw std::length_error("too many objects to walk below " + t.Name());
    // The last one pushed is taken first: of the children A and B, B and all below it come before
    // A.
    for (Transform* child : node.Children()) pending[count++] = child;
  }
}

SceneObject* GameObjectUtils::FindChildRecursively(SceneObject& go, std::string_view name) {
  SceneObject* found = nullptr;
  ForeachTransform(go.GetTransform(), [&](Transform& node) {
    if (node.Owner().name == name) found = &node.Owner();
    return found != nullptr;
  });
  return found;
}

std::vector<SceneObject*> GameObjectUtils::FindAllGosInScene() {
  std::vector<SceneObject*> found;
  auto add = [&](const Scene& scene) {
    std::copy_if(scene.roots.begin(), scene.roots.end(), std::back_inserter(found),
                 [](auto* root) { return root->ActiveInHierarchy(); });
  };
  for (const Scene* scene : scenes::Open()) add(*scene);
  add(scenes::Persistent());
  return found;
}

Component* GameObjectUtils::GetComponentInParentEx(SceneObject& go, const TypeInfo& type) {
  for (const SceneObject* at = &go; at; at = at->Parent())
    if (Component* found = at->GetComponent(type)) return found;
  return nullptr;
}

Animator* GameObjectUtils::FindAnimation(SceneObject& go, std::optional<std::string_view> clip_name_filter) {
  for (Animator* animator : go.GetComponentsInChildren<Animator>()) {
    const Clip* clip = animator->DefaultClip();
    // Without a filter even an animator that has no clip is accepted; with one, such an animator
    // is passed over.
    if (!clip_name_filter || (clip && clip->name.find(*clip_name_filter) != std::string::npos)) return animator;
  }
  return nullptr;
}

std::optional<std::vector<SceneObject*>> GameObjectUtils::HitsAt(Vector2 spos, uint32_t layerMask) {
  const Camera* camera = CameraUtils::main();
  // No value means that there is no camera, while an empty list means that nothing was hit.
  if (!camera) return {};
  constexpr float kReach = 1000;
  std::vector<SceneObject*> hits;
  // The given place counts from the top and the camera's from the bottom: on a screen 1080 high, y
  // = 100 becomes 980.
  const Ray ray = camera->ScreenPointToRay({spos.x, static_cast<float>(Screen::height) - spos.y});
  // Gives an entry for each collider, so an object with two colliders on the ray is listed twice.
  for (Collider* collider : Collider::Along(ray, kReach, layerMask)) hits.push_back(&collider->Owner());
  return hits;
}

std::string GameObjectUtils::GetLocation(SceneObject& go, int max_depth) {
  std::string path = go.name;
  const SceneObject* at = go.Parent();
  // The object's own name uses up one of the count: with max_depth 2 only the parent is added.
  // Below 1 the limit is 999 names, which also ends the loop.
  for (int left = max_depth < 1 ? 999 : max_depth; at && --left > 0; at = at->Parent()) path = at->name + "/" + path;
  return path;
}

std::optional<std::vector<SceneObject*>> GameObjectUtils::GetObjectsByLocation(SceneObject& root,
                                                                               std::string_view path) {
  auto names = StringUtils::Split(path, '/');
  if (names.size() < 2)
    throw std::invalid_argument("a path of two names at least is wanted, not \"" + std::string(path) + "\"");
  std::vector<SceneObject*> found{&root};
  // The decrement in the condition skips the last name: for "a/b/x" the rounds use index 1, "b",
  // then index 0, "a".
  for (size_t i = names.size() - 1; i-- > 0;) {
    // Tested only when another name is left. So "a/b/x" gives no value when "b" is missing, but an
    // empty list when only "a" is.
    if (found.empty()) return {};
    // Takes the old list out and leaves an empty one, so the children can be added to found while
    // their parents are still being read.
    for (SceneObject* parent : std::exchange(found, {}))
      for (Transform* child : parent->GetTransform().Children())
        if (child->Owner().name == names[i]) found.push_back(&child->Owner());
  }
  return found;
}

bool GameObjectUtils::IsChildOf(const SceneObject* child, const SceneObject* parent) {
  return child && parent && child->GetTransform().IsChildOf(&parent->GetTransform());
}

// ---- making and placing ----

SceneObject* GameObjectUtils::createGameObject(const TypeInfo& type) {
  SceneObject* object = SceneObject::Create(type.Name());
  object->AddComponent(type);
  return object;
}

void GameObjectUtils::SetParent(SceneObject* go, SceneObject* parent, bool resetTransform) {
  if (!go || !parent) return;
  Transform& node = go->GetTransform();
  node.SetParent(&parent->GetTransform(), false);
  if (!resetTransform) return;
  node.SetLocalPosition({});
  node.SetLocalRotation({});
  node.SetLocalScale(kOne);
}

// ---- bodies and movement ----

void GameObjectUtils::AddRigidbody(SceneObject& go) {
  // A body that the object already has is switched to these settings as well.
  auto& body = go.GetOrAddComponent<Rigidbody>();
  body.isKinematic = true;
  body.useGravity = false;
}

static void SetBox(SceneObject& go, Vector3 center, Vector3 size) {
  GameObjectUtils::AddRigidbody(go);
  auto& box = go.GetOrAddComponent<BoxCollider>();
  box.center = center;
  box.size = size;
}
// Lifts the centre by half the height so that the bottom lies at the object's origin: a height of
// 2 puts the centre at 1.
void GameObjectUtils::SetBoxCollider(SceneObject& go, Vector3 size) { SetBox(go, {0, size.y * 0.5f, 0}, size); }
void GameObjectUtils::CopyBoxCollider(SceneObject& from, SceneObject& to) {
  // Without a box on the source, the target is left as it is and gets no body either.
  if (auto* box = from.GetComponent<BoxCollider>()) SetBox(to, box->center, box->size);
}

void GameObjectUtils::ResetAnim(SceneObject& go, bool bPlay) {
  auto* animator = go.GetComponent<Animator>();
  if (animator && animator->DefaultClip()) animator->Rewind(bPlay);
}
void GameObjectUtils::ResetAllAnim(SceneObject& go, bool bPlay) {
  // Includes inactive objects, so hidden parts are at their beginning when they are shown again.
  for (Animator* animator : go.GetComponentsInChildren<Animator>(true)) ResetAnim(animator->Owner(), bPlay);
}

// ---- layers and destruction ----

void GameObjectUtils::SetLayerRecursively(SceneObject& go, int layer, uint32_t mask) {
  ForeachTransform(go.GetTransform(), [&](Transform& node) {
    // An object off the mask keeps its layer, but the walk goes on below it, so its children can
    // still change.
    if (IsOnLayerOf(mask, node.Owner())) node.Owner().layer = layer;
    return false;
  });
}

void GameObjectUtils::SetLayerStringRecursively(SceneObject& go, std::string_view layer) {
  int number = LayerByName(layer);
  if (number < 0) throw std::invalid_argument("no layer is named " + std::string(layer));
  // This is the scene object's own method, which takes no mask, not the function above.
  go.SetLayerRecursively(number);
}

void GameObjectUtils::ClearByMask(SceneObject& go, uint32_t layer_mask) {
  // Collected first, because destroying a child at once would change the list of children during
  // the loop over it.
  std::vector<SceneObject*> ending;
  for (Transform* child : go.GetTransform().Children())
    if (IsOnLayerOf(layer_mask, child->Owner())) ending.push_back(&child->Owner());
  for (SceneObject* object : ending) DestroyNow(object);
  // Reads the children afresh, so only the survivors are searched further down. The object passed
  // in is itself not tested against the mask.
  for (Transform* child : go.GetTransform().Children()) ClearByMask(child->Owner(), layer_mask);
}

bool GameObjectUtils::EndsWithFrame(const Component& component) {
  bool ends = IsDying(&component);
  // An object is gone with its ancestors, so one of them that is dying is enough.
  for (const SceneObject* at = &component.Owner(); at && !ends; at = at->Parent()) ends = IsDying(at);
  return ends;
}
void GameObjectUtils::DestroyChildren(SceneObject& go) {
  const auto children = go.GetTransform().Children();
  // Loops over a copy, so the loop does not depend on the child list staying the same while
  // objects are switched off and destroyed.
  for (Transform* child : std::vector(children.begin(), children.end())) {
    child->Owner().SetActive(false);  // a list that is filled anew does not show its old rows once more
    Destroy(&child->Owner());
  }
}
void GameObjectUtils::DestroyCollider(SceneObject& go) {
  for (Collider* collider : go.GetComponentsInChildren<Collider>()) Destroy(collider);
}
void GameObjectUtils::DestroySpeical(Transform& trans) {
  if (Transform* first = trans.Child(0)) Destroy(&first->Owner());
}

// ---- measuring and listing ----

static Bounds BoxAt(SceneObject& go) {
  Vector3 place = go.GetTransform().Position();
  return {place - kOne * 0.5f, place + kOne * 0.5f};
}

Bounds GameObjectUtils::GetColliderBounds(SceneObject& go) {
  Vector3 place = go.GetTransform().Position();
  // Starts as a point, so the result includes the object's place even when the colliders lie
  // elsewhere: with the place at x = 0 and a collider from 3 to 5, x runs from 0 to 5.
  Bounds bounds{place, place};
  for (Collider* collider : go.GetComponentsInChildren<Collider>()) {
    Bounds body = collider->WorldBounds();
    // Adding the two opposite corners is enough to enclose a box whose sides follow the axes.
    bounds.Add(body.min);
    bounds.Add(body.max);
  }
  return bounds;
}

Bounds GameObjectUtils::GetFirstColliderBounds(SceneObject& go) {
  Collider* collider = go.GetComponentInChildren<Collider>();
  return collider ? collider->WorldBounds() : BoxAt(go);
}

Bounds GameObjectUtils::GetRenderBounds(SceneObject& go, bool includeInactive) {
  // The cube is the starting size and not just a fallback, so small renderers inside it do not
  // make the result smaller.
  Bounds bounds = BoxAt(go);
  for (Renderer* renderer : GetComponentsEx<Renderer>(go, includeInactive)) {
    Bounds drawn = renderer->WorldBounds();
    bounds.Add(drawn.min);
    bounds.Add(drawn.max);
  }
  return bounds;
}

// Along +z the angle is -90 and the sum 0; along -z it is 90 and the sum 180. Results run from -90
// to 270, and a zero vector gives 90.
float GameObjectUtils::GetRotateY(Vector3 forward) { return std::atan2(-forward.z, forward.x) * 57.29578f + 90; }

void GameObjectUtils::AddMaterial(std::vector<Material*>& list, const Renderer& r) {
  // Compares pointers, so two equal materials that are separate objects both stay. The order is
  // that of the first meeting.
  for (Material* material : r.sharedMaterials)
    if (material && std::find(list.begin(), list.end(), material) == list.end()) list.push_back(material);
}

std::vector<Material*> GameObjectUtils::GetAllMaterials(SceneObject& go, bool includeInactive) {
  std::vector<Material*> materials;
  for (Renderer* renderer : GetComponentsEx<Renderer>(go, includeInactive)) AddMaterial(materials, *renderer);
  return materials;
}

void GameObjectUtils::AddDepList(std::vector<Ref<Object>>& list, Object* obj) {
  // Null is passed over, so callers can hand in empty material slots or a missing controller
  // without a test.
  if (obj && std::find(list.begin(), list.end(), obj) == list.end()) list.push_back(obj);
}

std::vector<Ref<Object>>& GameObjectUtils::GetDependAssetsList(SceneObject& go) {
  // Shared by all callers: a caller that needs the result beyond the next call must copy it, and
  // two threads must not call this together.
  static std::vector<Ref<Object>> list;
  list.clear();
  std::vector<SceneObject*> level{&go};  // one level of the tree after the other
  while (!level.empty()) {
    // Empties level for the next generation while the present one is read. The outer loop ends
    // when a whole generation has no children.
    for (SceneObject* object : std::exchange(level, {})) {
      for (Component* component : object->GetComponents<Component>()) {
        if (auto* renderer = dynamic_cast<Renderer*>(component)) {
          for (Material* material : renderer->sharedMaterials) AddDepList(list, material);
          AddDepList(list, go.GetComponent<ParticleSystem>());
          if (auto* solid = dynamic_cast<MeshRenderer*>(renderer)) AddDepList(list, solid->mesh);
        } else if (auto* animator = dynamic_cast<Animator*>(component)) {
          AddDepList(list, animator);
          AddDepList(list, animator->controller);
        } else if (dynamic_cast<SoundSource*>(component) || dynamic_cast<SoundBankUser*>(component)) {
          AddDepList(list, component);
        }
      }
      for (Transform* child : object->GetTransform().Children()) level.push_back(&child->Owner());
    }
  }
  return list;
}

std::optional<std::string> GameObjectUtils::GetLightmapKey(const Renderer& mr,
                                                           const std::map<const Transform*, int64_t>& t_ids) {
  const Transform* own = &mr.GetTransform();
  // The nearest known transform wins. With id 12 on the renderer's own object the key is "12";
  // with it on an ancestor, the renderer's name follows, as in "12|wall", to tell apart renderers
  // below the same ancestor.
  for (const Transform* at = own; at; at = at->Parent())
    if (auto known = t_ids.find(at); known != t_ids.end())
      return std::to_string(known->second) + (at == own ? "" : "|" + mr.Name());
  return {};
}

void GameObjectUtils::DumpResource(SceneObject& go) {
  std::string text = Format("DumpResource, name:{0}\n", go.name);
  // Counts without inactive objects, whereas the renderers listed below include them.
  text += Format("  Transform, count:{0}\n", static_cast<int>(go.GetComponentsInChildren<Transform>().size()));
  for (Renderer* renderer : go.GetComponentsInChildren<Renderer>(true)) {
    text += Format("  Renderer, name:{0}\n", renderer->Name());
    for (Material* material : renderer->sharedMaterials)
      if (material)
        text += Format("    mat:{0}, sdr:{1}, tex:{2}\n", material->name,
                       material->shader ? material->shader->name : "", material->texture.Get());
  }
  // Written in one call, so the whole dump is a single log message.
  Log::LogInfo(text);
}
