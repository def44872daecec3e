/*
 * Lends out copies of templates and takes them back, sorted by name. Prepare makes copies ahead of
 * time and gives them in; Take prefers a used one and has Renew undo what its last use changed,
 * and Give returns it. The name without its number is the key throughout, so two different
 * templates must not share a name. A null pool means closed, and then the same calls just make and
 * destroy objects.
 */
#include "effects/ItemPool.h"

#include <map>
#include <memory>

#include "content/GameObjectCache.h"
#include "effects/EffectPlayer.h"
#include "effects/SkillObjectCtrl.h"
#include "engine/Animator.h"
#include "resource/InGameResManager.h"

using namespace engine;

namespace items {

static std::unique_ptr<GameObjectCache> pool;
static std::map<std::string, Ref<SceneObject>> templates;

void OpenPool() {
  constexpr int kMost = 500;
  pool = std::make_unique<GameObjectCache>("Items", kMost, 0, true, false);
}
void ClosePool() {
  pool = nullptr;
  templates.clear();
}

SceneObject* FindTemplate(std::initializer_list<std::string_view> path) {
  // Kept between calls so that its memory is used again. It is shared, so calls must not overlap
  // on several threads.
  static std::string whole;
  whole.clear();
  for (std::string_view part : path) whole += part;
  if (!pool) return InGameResManager::LoadPrefab(whole);
  auto found = templates.find(whole);
  // A failed search is remembered as well: the path stays without a template until ClosePool.
  if (found == templates.end()) found = templates.emplace(whole, InGameResManager::LoadPrefab(whole)).first;
  return found->second;
}

void Prepare(const SceneObject& source, Transform& parent, int count) {
  for (int i = 0; i < count; ++i) {
    SceneObject* made = Instantiate(source, &parent);
    made->SetActive(true);
    // Leaves room for the longest number that Number can add, 13 characters with its brackets, so
    // that naming a thrown object needs no memory.
    made->name.reserve(source.name.size() + std::string_view("(-2147483648)").size());
    // Done here so that the first use in the race need not make the effect. Inactive children are
    // included.
    for (auto* effect : made->GetComponentsInChildren<EffectPlayer>(true)) effect->LoadEffect();
    for (auto* animator : made->GetComponentsInChildren<Animator>(true)) animator->CurrentState();
    Give(made);
  }
}

// Gives a used object the template's state again. Its first children are the template's. Those that were added to it,
// such as the effect below a player, come after them and stay as they are.
static void Renew(SceneObject& object, const SceneObject& source, std::optional<int> layer) {
  if (auto* effect = object.GetComponent<EffectPlayer>()) effect->Reset();
  if (auto* use = object.GetComponent<SkillObjectCtrl>()) use->Reset();
  object.layer = layer.value_or(source.layer);
  const Transform& model = source.GetTransform();
  Transform& node = object.GetTransform();
  if (RectTransform* place = node.AsRect())
    place->SetAnchoredPosition(model.AsRect()->AnchoredPosition());
  else
    node.SetLocalPosition(model.LocalPosition());
  node.SetLocalRotation(model.LocalRotation());
  node.SetLocalScale(model.LocalScale());
  // Children are matched by index alone, so a use must not reorder those that came from the
  // template.
  for (int i = 0; i < std::min(model.ChildCount(), node.ChildCount()); ++i)
    Renew(node.Child(i)->Owner(), model.Child(i)->Owner(), layer);
  // Comes last, so that an object which is switched on here already has its state and children
  // restored.
  object.SetActive(source.ActiveSelf());
}

SceneObject* Take(const SceneObject& source, Transform& parent, std::optional<int> layer) {
  if (SceneObject* used = pool ? pool->Get(source.name) : nullptr) {
    // Drops the number of the last use, or the next one would be added behind it.
    used->name = source.name;
    Renew(*used, source, layer);
    used->GetTransform().SetParent(&parent, false);
    return used;
  }
  SceneObject* made = Instantiate(source, &parent);
  if (layer) made->SetLayerRecursively(*layer);
  return made;
}

void Give(SceneObject* object) {
  // An object about to be destroyed must not be lent out again.
  if (!object || IsDying(object)) return;
  if (!pool) return Destroy(object);
  static std::string kind;
  // "donut(12)" goes back as "donut"; a name without a bracket is taken whole. A template with a
  // bracket in its own name would be stored under a key that Take never asks for.
  kind.assign(object->name, 0, object->name.find('('));
  pool->Add(kind, object);
}

void Number(SceneObject& object, int number) { object.name.append("(").append(std::to_string(number)).append(")"); }

}  // namespace items
