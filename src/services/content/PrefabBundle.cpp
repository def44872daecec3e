/*
 * Loads an object template and then the separate files that its "deps" text lists, and fits those
 * into a copy of the template. CollectSubItems fetches the main file, keeps the parsed lines in
 * _deps and lets ParseDepends request a file for each line that needs one. OnBuild later copies
 * the template, and BuildDepends goes through _deps again, taking each loaded asset from
 * _dep_items by the same key. The keys therefore have to stay unchanged between loading and
 * building.
 */
#include "content/PrefabBundle.h"

#include "content/ShaderManager.h"
#include "core/GameObjectUtils.h"
#include "core/Log.h"
#include "engine/Animator.h"
#include "engine/Sound.h"

using namespace engine;

namespace resource {

// Only digits count as a number: "12a" is returned unchanged, while an empty id becomes "go_".
std::string PrefabBundle::GetResName(const std::string& res_id) {
  return res_id.find_first_not_of("0123456789") == res_id.npos ? "go_" + res_id : res_id;
}

// ---- which files ----

Routine PrefabBundle::CollectSubItems() {
  _item = AddDownload(Config());
  if (!_item) co_return;
  while (!_item->IsDone()) co_yield nullptr;
  // A main file that failed or has no "deps" text is no error at this point: _deps stays empty,
  // and OnBuild then skips BuildDepends.
  auto* deps = _item->HasError() ? nullptr : dynamic_cast<TextAsset*>(_item->LoadObj("deps"));
  if (!deps || deps->text.empty()) co_return;
  _dep_str = deps->text;
  _deps = TextParser::ParseIni(_dep_str);
  ParseDepends();
  for (auto& [key, item] : _dep_items)
    if (item->IsLost()) {
      // One message is enough, as it contains the whole list; hence the break after the first lost
      // file.
      Log::LogError("CollectSubItems, lost! config:{0}, item:{1}, deps:{2}", Config(), item->BaseName(), _dep_str);
      break;
    }
}

void PrefabBundle::ParseDepends() {
  constexpr std::string_view half = "--q2";  // textures of half the size, where the list has them
  for (auto [key, value] : _deps) {
    // The value of such a line is the name of a shader, not of a file. BuildDepend looks it up in
    // ShaderManager.
    if (key.ends_with(".shader")) continue;
    // The value is a copy, so _deps keeps the text as it was. For example, "wall--q2.tex" is
    // requested as "wall.tex".
    for (size_t at; (at = value.find(half)) != value.npos;) value.erase(at, half.size());
    AddDependItem(key, value);
  }
}

void PrefabBundle::AddDependItem(const std::string& key, const std::string& value) {
  auto item = AddDownload(value);
  // A file for which AddDownload returns nothing gets no entry, and BuildDepend then works with a
  // null asset. A second file under the same key throws instead of silently losing one of them.
  if (item && !_dep_items.emplace(key, item).second) throw std::invalid_argument(Config() + " needs " + key + " twice");
}

// ---- what becomes of them ----

Object* PrefabBundle::OnBuild() {
  Object* main = _item ? _item->MainObj() : nullptr;
  // A main object of another type has nothing to fit parts into and is returned itself, not as a
  // copy.
  auto* prefab = dynamic_cast<SceneObject*>(main);
  if (!prefab) return main;
  _item->OptimizeMainGo(clear_mask);
  SceneObject* copy = Instantiate(*prefab, nullptr);
  if (!_deps.empty()) BuildDepends(*copy);
  InitGO(copy, false);
  KeepFor(*copy);
  return copy;
}

// The controller may be shared with other animators, so its contents are copied into a new one and
// the shared one stays as it is. A missing clip throws, which BuildDepends catches and logs.
void PrefabBundle::SetClip(Animator* animation, Clip* clip) {
  if (!animation) return;
  if (!clip) throw std::invalid_argument("there is no clip for " + animation->Name());
  auto* own = new AnimatorController;
  EndWhenUnused(*own);
  if (const AnimatorController* shared = animation->controller) {
    own->parameters = shared->parameters;
    own->states = shared->states;
    own->transitions = shared->transitions;
  }
  // Removing the state of the same name first keeps names unique: with the states "idle, run" and
  // the clip "run", the result is "run, idle".
  erase_if(own->states, [&](const AnimatorState& state) { return state.name == clip->name; });
  own->states.insert(own->states.begin(), {clip->name, "", {{clip}}});
  animation->controller = own;
}

void PrefabBundle::SetSound(SoundBankUser* source, Asset* clip, bool play) {
  if (!source || !clip || !Sound::LoadBank(*clip)) return;
  source->bank = clip->name;
  if (play) Sound::PostEvent(clip->name, &source->Owner());
}

void PrefabBundle::BuildDepends(SceneObject& copy) const {
  // The exchange takes the list over and leaves an empty one in its place. What the components use
  // is then added, so that BuildDepend can find it by name.
  std::vector<Ref<Object>> objs = std::exchange(GameObjectUtils::GetDependAssetsList(copy), {});
  for (Component* component : copy.GetComponentsInChildren<Component>(true))
    GameObjectUtils::AddDepList(objs, component);
  // An exception ends the loop: lines before the wrong one remain applied, later ones are not
  // tried, and OnBuild still returns the copy.
  try {
    for (auto& [key, value] : _deps) BuildDepend(key, value, objs);
  } catch (const std::exception& error) {
    std::vector<std::string> names;
    for (Object* object : objs) names.push_back(Format("{0}({1})", object->Name(), object->Type().Name()));
    Log::LogError("BuildDepends, config:{0}, error:{1}, objs:{2}, deps:{3}", Config(), error.what(),
                  StringUtils::Join(names, ", "), _dep_str);
  }
}

// The key is split at its dots into object name, kind and, for "tex2", the property.
// "body.tex2._Mask" puts the texture into _Mask of the material "body", while "body.tex" uses
// _MainTex. An unknown kind is ignored, as is an object that cannot be found.
void PrefabBundle::BuildDepend(const std::string& key, const std::string& value,
                               const std::vector<Ref<Object>>& objs) const {
  auto parts = StringUtils::Split(key, '.');
  const std::string kind = parts.size() > 1 ? parts[1] : "";
  auto found = _dep_items.find(key);
  Object* asset = found == _dep_items.end() ? nullptr : found->second->MainObj();
  auto* material = GameObjectUtils::Find<Material>(objs, parts[0]);
  if (kind == "clip") {
    SetClip(GameObjectUtils::Find<Animator>(objs, parts[0]), dynamic_cast<Clip*>(asset));
  } else if (kind == "sound") {
    SetSound(GameObjectUtils::Find<SoundBankUser>(objs, parts[0]), dynamic_cast<Asset*>(asset), true);
  } else if (kind == "mesh" || kind == "smesh") {
    if (auto* renderer = GameObjectUtils::Find<MeshRenderer>(objs, parts[0]))
      renderer->mesh = dynamic_cast<Mesh*>(asset);
  } else if (kind == "shader") {
    const Shader* shader = ShaderManager::Find(value, true);
    if (!shader) Log::LogError("Cant find shader, key:{0}, sdr_name:{1}, config:{2}", key, value, Config());
    if (material) material->shader = shader;
  } else if (kind == "tex" || kind == "tex2") {
    // A "tex2" key without a third part makes at() throw, which BuildDepends reports together with
    // the list.
    std::string property = kind == "tex" ? "_MainTex" : parts.at(2);
    if (material) material->SetTexture(property, dynamic_cast<Texture*>(asset));
  }
}

}  // namespace resource
