/*
 * Swaps the sprites of a view for one placeholder and finds them again by a key made of atlas and
 * sprite name. Replace has GetLoadInfo record, for each key, the bundle it comes from and the
 * roots that gave it up. To go back, ReLoad first fills spriteReload from the loaded bundles, then
 * RevertSprite takes the sprites from there. These records are shared by all roots, so filling or
 * clearing spriteReload for one view affects the others too.
 */
#include "ui/SpriteReplace.h"

#include <algorithm>
#include <optional>
#include <set>

#include "core/JsonHelper.h"
#include "engine/Bundle.h"
#include "engine/SceneLoading.h"
#include "resource/ResourceManager.h"
#include "scripting/LuaUtil.h"

using namespace engine;
using LuaSystem::LuaUtil;
using LuaSystem::ResourceManager;

namespace {

// A record stays when its last root is gone, so the bundle of a key is looked up only once.
struct SpriteLoadInfo {
  std::string Key, AssetBundleName;
  std::vector<Ref<SpriteReplaceRoot>> RefRoot;  // that have it swapped out
  void Forget(const SpriteReplaceRoot* root) {
    // Roots that no longer exist are dropped along the way.
    std::erase_if(RefRoot, [&](auto& entry) { return !entry || entry.Get() == root; });
  }
};

struct State {
  std::optional<std::map<std::string, std::string>> atlasToAssetBundle;
  std::vector<SpriteLoadInfo> spriteLoadInfos;
  std::vector<Ref<SpriteReplaceRoot>> spriteReplaceRoots;
  std::map<std::string, Ref<Sprite>> spriteReload;  // only while sprites are being put back
};
State& Get() {
  // Never deleted, so roots destroyed while the program ends can still reach it.
  static auto* state = new State;
  return *state;
}

const std::map<std::string, std::string>& AtlasToAssetBundle() {
  auto& map = Get().atlasToAssetBundle;
  if (map) return *map;
  // Set before reading: a missing or empty file counts as an empty map and is not read again until
  // Reset.
  map.emplace();
  auto text = ResourceManager::ReadString("atlasToAssetbundle.txt");
  if (text && !text->empty()) *map = JsonHelper::StringToJson(*text).To<std::map<std::string, std::string>>();
  return *map;
}

// Atlas "menu" and sprite "ok" give "menu/ok". Without an atlas or either name the key is empty,
// and the sprite is not swapped.
std::string KeyOf(const Sprite& sprite) {
  Texture* atlas = sprite.texture;
  return atlas && !atlas->name.empty() && !sprite.name.empty() ? atlas->name + "/" + sprite.name : "";
}

// The pointer leads into the vector and holds only until a record is added.
SpriteLoadInfo* FindInfo(const std::string& key) {
  auto& all = Get().spriteLoadInfos;
  auto found = std::find_if(all.begin(), all.end(), [&](auto& info) { return info.Key == key; });
  return found == all.end() ? nullptr : &*found;
}

}  // namespace

// ---- all views ----

Sprite* SpriteReplaceMgr::ReplaceSprite() {
  static Ref<Sprite> replaceSprite;
  // Tried again at each call for as long as nothing was loaded.
  if (!replaceSprite) replaceSprite = resources::Load<Sprite>("replaceSprite");
  return replaceSprite;
}

void SpriteReplaceMgr::Reset() { Get().atlasToAssetBundle.reset(); }
void SpriteReplaceMgr::AddRoot(SpriteReplaceRoot* root) { Get().spriteReplaceRoots.emplace_back(root); }
void SpriteReplaceMgr::RemoveRoot(SpriteReplaceRoot* root) {
  Clear(root);
  std::erase_if(Get().spriteReplaceRoots, [&](auto& entry) { return !entry || entry.Get() == root; });
}

// Empties spriteReload for all views, so it must not run between ReLoad and the last GetSprite
// that relies on it.
void SpriteReplaceMgr::Clear(SpriteReplaceRoot* root) {
  for (SpriteLoadInfo& info : Get().spriteLoadInfos) info.Forget(root);
  Get().spriteReload.clear();
  if (root) LuaUtil::ClearMemory();
}

// Also records that the root gives the sprite up, so call it only when the sprite will really be
// swapped.
std::string SpriteReplaceMgr::GetLoadInfo(Sprite* sprite, SpriteReplaceRoot* root) {
  std::string key = sprite ? KeyOf(*sprite) : "";
  if (key.empty()) return key;
  SpriteLoadInfo* info = FindInfo(key);
  if (!info) {
    auto bundle = AtlasToAssetBundle().find(sprite->texture->name);
    // A new key is taken only if its atlas is listed and the bundle is loaded now; otherwise the
    // image keeps its sprite.
    if (bundle == AtlasToAssetBundle().end() || !ResourceManager::GetAssetBundle(bundle->second)) return {};
    info = &Get().spriteLoadInfos.emplace_back(SpriteLoadInfo{key, bundle->second, {}});
  }
  // Removed first, so that a root is listed once even when many of its images use the same sprite.
  info->Forget(root);
  info->RefRoot.emplace_back(root);
  return key;
}

Sprite* SpriteReplaceMgr::GetSprite(const std::string& key) {
  auto found = Get().spriteReload.find(key);
  return found == Get().spriteReload.end() ? nullptr : found->second.Get();
}

// Looks only at the bundle; the sprite itself comes from GetSprite after a ReLoad.
bool SpriteReplaceMgr::CanComeBack(const std::string& key) {
  SpriteLoadInfo* info = FindInfo(key);
  return info && ResourceManager::GetAssetBundle(info->AssetBundleName);
}

void SpriteReplaceMgr::ReLoad(SpriteReplaceRoot* root) {
  Get().spriteReload.clear();
  std::set<std::string> bundles;
  for (SpriteLoadInfo& info : Get().spriteLoadInfos) {
    bool wanted = !root || std::any_of(info.RefRoot.begin(), info.RefRoot.end(),
                                       [&](auto& entry) { return entry.Get() == root; });
    // Each bundle is loaded from once, however many records name it.
    if (!wanted || !bundles.insert(info.AssetBundleName).second) continue;
    // Bundles not loaded now are passed over. Of two sprites with the same key the first is kept.
    if (Bundle* bundle = ResourceManager::GetAssetBundle(info.AssetBundleName))
      for (Sprite* sprite : bundle->LoadAll<Sprite>()) Get().spriteReload.emplace(KeyOf(*sprite), sprite);
  }
}

void SpriteReplaceMgr::ReplaceAll() {
  // A copy is walked, so roots added or removed meanwhile do not disturb the loop.
  auto roots = Get().spriteReplaceRoots;
  for (auto& root : roots)
    if (root) root->Replace();
  LuaUtil::ClearMemory();
}

void SpriteReplaceMgr::RevertAll() {
  ReLoad(nullptr);
  auto roots = Get().spriteReplaceRoots;
  for (auto& root : roots) {
    if (!root) continue;
    // True, as the sprites for all views were loaded above; a ReLoad for each root would empty
    // them again.
    root->RevertSprite(true);
    // Its records must stay, because a later ReLoad for this root finds its bundles through them.
    if (root->IsReplaced()) continue;  // it still waits for a bundle
    // Forget and not Clear, which would drop the sprites that the next roots still need.
    for (SpriteLoadInfo& info : Get().spriteLoadInfos) info.Forget(root);
  }
  Get().spriteReload.clear();
}

// ---- one view ----

void SpriteReplaceRoot::Awake() {
  if (!DisableAuto) SpriteReplaceMgr::AddRoot(this);
}
void SpriteReplaceRoot::OnEnable() {
  // Does nothing the first time, as nothing has been replaced yet.
  if (ActiveAuto) RevertSprite(false);
}
void SpriteReplaceRoot::OnDisable() {
  if (ActiveAuto) Replace();
}
void SpriteReplaceRoot::OnDestroy() {
  if (!DisableAuto) SpriteReplaceMgr::RemoveRoot(this);
}

void SpriteReplaceRoot::Replace() {
  Sprite* placeholder = SpriteReplaceMgr::ReplaceSprite();
  if (!placeholder) return;
  for (Image* image : Owner().GetComponentsInChildren<Image>(true)) {
    SceneObject& object = image->Owner();
    // An image with a SpriteReplaceUnit has its key recorded already, and one with a
    // StaticSpriteLoad fetches and drops its sprite by itself.
    if (!image->sprite || image->sprite.Get() == placeholder || object.GetComponent<SpriteReplaceUnit>() ||
        object.GetComponent<StaticSpriteLoad>())
      continue;
    // The key has to be taken before the placeholder is set, since it is read from the sprite.
    std::string key = SpriteReplaceMgr::GetLoadInfo(image->sprite, this);
    if (key.empty()) continue;
    image->SetSprite(placeholder);
    auto* unit = object.AddComponent<SpriteReplaceUnit>();
    unit->Root = this;
    unit->Key = key;
    unit->Img = image;
  }
  for (NameMapToLua* map : Owner().GetComponentsInChildren<NameMapToLua>(true)) {
    for (size_t i = 0; i < map->NameSprite.size(); ++i) {
      auto& sprite = map->NameSprite[i].target;
      std::string key = sprite.Get() == placeholder ? "" : SpriteReplaceMgr::GetLoadInfo(sprite, this);
      if (key.empty()) continue;
      sprite = placeholder;
      spriteUnitRecord.push_back({map, i, key});
    }
    map->ReMapSpriteToLua();
  }
  // Set even when nothing was swapped; RevertSprite then finds nothing to put back and resets it.
  isReplace = true;
}

void SpriteReplaceRoot::RevertSprite(bool isAuto) {
  if (!isReplace) return;
  if (!isAuto) SpriteReplaceMgr::ReLoad(this);
  Sprite* placeholder = SpriteReplaceMgr::ReplaceSprite();
  bool isWhole = true;  // false when some sprites have to wait until their bundle is loaded
  auto comesBack = [&](const std::string& key) {
    bool can = SpriteReplaceMgr::CanComeBack(key);
    isWhole = isWhole && can;
    return can;
  };
  for (SpriteReplaceUnit* unit : Owner().GetComponentsInChildren<SpriteReplaceUnit>(true)) {
    // comesBack is asked last, so an image that has been given another sprite meanwhile does not
    // make the view wait.
    if (unit->Root.Get() != this || !unit->Img || unit->Img->sprite.Get() != placeholder || !comesBack(unit->Key))
      continue;
    unit->Img->SetSprite(SpriteReplaceMgr::GetSprite(unit->Key));
    // A unit left here would make the next Replace pass over the image.
    DestroyNow(unit);
  }
  std::vector<NamedSprite> waiting;
  for (NamedSprite& named : spriteUnitRecord) {
    // The map may be gone or have become shorter since the index was recorded; such records are
    // dropped.
    if (!named.map || named.unit >= named.map->NameSprite.size()) continue;
    auto& sprite = named.map->NameSprite[named.unit].target;
    if (sprite.Get() != placeholder) continue;
    if (comesBack(named.key))
      sprite = SpriteReplaceMgr::GetSprite(named.key);
    else
      waiting.push_back(named);
  }
  // Also those whose sprites scripts have changed meanwhile.
  for (NameMapToLua* map : Owner().GetComponentsInChildren<NameMapToLua>(true)) map->ReMapSpriteToLua();
  spriteUnitRecord = std::move(waiting);
  // While something waits, the records of this root are kept for the next try. With isAuto,
  // RevertAll sees to them.
  if (!isAuto && isWhole) SpriteReplaceMgr::Clear(this);
  // Still true when a bundle was missing, so a later call does not return early.
  isReplace = !isWhole;
}

void StaticSpriteLoad::OnEnable() {
  auto* image = GetComponent<Image>();
  // An image that already has a sprite keeps it and loads nothing.
  if (!image || image->sprite) return;
  image->waitsForSprite = true;
  image->SetSprite(isAtlas ? ResourceManager::LoadMulitSpriteSync(AssertBundleName, SpriteName)
                           : ResourceManager::LoadSingleSpriteSync(AssertBundleName, SpriteName));
}
void StaticSpriteLoad::OnDisable() {
  if (auto* image = GetComponent<Image>()) image->SetSprite(nullptr);
}

static void DescribeSpriteReplace() {
  using M = SpriteReplaceMgr;
  using R = SpriteReplaceRoot;
  Describe<M>("SpriteReplaceMgr")
      .StaticProperty("ReplaceSprite", &M::ReplaceSprite)
      .Static("Reset", &M::Reset)
      .Static("AddRoot", &M::AddRoot)
      .Static("RemoveRoot", &M::RemoveRoot)
      .Static("Clear", &M::Clear)
      .Static(
          "GetLoadInfo",
          +[](Sprite* sprite, R* root) {
            std::string key = M::GetLoadInfo(sprite, root);
            // An empty key becomes no value at all for callers that come through the description.
            return key.empty() ? std::nullopt : std::optional(key);
          })
      .Static("GetSprite", &M::GetSprite)
      .Static("ReLoad", &M::ReLoad)
      .Static("ReplaceAll", &M::ReplaceAll)
      .Static("RevertAll", &M::RevertAll);
  Describe<R>("SpriteReplaceRoot", "Component")
      .Field("DisableAuto", &R::DisableAuto)
      .Field("ActiveAuto", &R::ActiveAuto)
      .Operation("Replace", &R::Replace)
      .Operation("RevertSprite", &R::RevertSprite);
  Describe<SpriteReplaceUnit>("SpriteReplaceUnit", "Component")
      .Field("Root", &SpriteReplaceUnit::Root)
      .Field("Key", &SpriteReplaceUnit::Key)
      .Field("Img", &SpriteReplaceUnit::Img);
  Describe<StaticSpriteLoad>("StaticSpriteLoad", "Component")
      .Field("AssertBundleName", &StaticSpriteLoad::AssertBundleName)
      .Field("SpriteName", &StaticSpriteLoad::SpriteName)
      .Field("isAtlas", &StaticSpriteLoad::isAtlas);
}
static const Description kSpriteReplaceTypes(&DescribeSpriteReplace);
