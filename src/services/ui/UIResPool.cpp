/*
 * Turns the ids that interface components remember into sprites, textures, fonts and texts. When a
 * pack has loaded, UIResPack::OnLoaded sorts its items into static maps; later ReloadResource
 * hands the pool to the components of an object, which ask for their ids one by one. Chat faces
 * take the same road: a face number becomes a sprite id, and SpriteFromId resolves it. Packs must
 * be loaded before the objects that need them are reloaded, since a lookup does not load anything
 * itself.
 */
#include "ui/UIResPool.h"

#include <cmath>

#include "core/Log.h"
#include "core/StringUtils.h"
#include "engine/Text.h"
#include "engine/Time.h"

using namespace engine;

namespace mygui {

// Made at the first call and never deleted. The resource maps are static and shared, while the two
// caches of face sizes belong to this object.
UIResPool& UIResPool::instance() {
  static auto* pool = new UIResPool;
  return *pool;
}

// ---- what there is ----

void UIResPack::OnLoaded() {
  // The start of the path decides, in exactly these small letters; items from other folders are
  // passed over.
  for (const auto& item : _items) {
    if (item->RelPathname().starts_with("atlas/"))
      UIResPool::AddAtlas(item);
    else if (item->RelPathname().starts_with("icons/"))
      UIResPool::AddTexture(item);
  }
}

// GetAtlasInfo throws out an entry whose file is gone, so an atlas can come back under its old
// name after its pack was unloaded. A living entry stays, and the log speaks only if IsValidItem
// refuses the new item.
void UIResPool::AddAtlas(const Item& item) {
  const std::string name = StringUtils::ToLower(item->BaseName());
  if (AtlasInfoEx* known = GetAtlasInfo(name)) {
    if (!known->IsValidItem(item)) Log::LogError("AddAtlas, item 重复加载, item2:{0}", item->ToString());
    return;
  }
  // Filled outside the map first, so that a throwing Load leaves no half-made entry behind.
  AtlasInfoEx atlas;
  atlas.Load(name, item);
  _atlas[name] = std::move(atlas);
}

// Keys are lower-cased here but not in TextureFromId, so ids must come in small letters. A main
// object that is no texture is stored as null, and an exception is logged without stopping the
// rest of the pack.
void UIResPool::AddTexture(const Item& item) {
  try {
    _texs[StringUtils::ToLower(item->BaseName())] = dynamic_cast<Texture*>(item->MainObj());
  } catch (const std::exception&) {
    Log::LogError("[REPORT]AddTexture, exception! item:{0}", item->ToString());
  }
}

void UIResPool::AddLang(const StringDict& dict) {
  for (auto& [id, text] : dict) _langs[id] = text;
}

// The pointer leads into the map. Adding other atlases does not move it, but a later lookup of the
// same name may erase the entry, so fetch it anew instead of keeping it.
AtlasInfoEx* UIResPool::GetAtlasInfo(const std::string& atlas_name) {
  auto found = _atlas.find(atlas_name);
  if (found == _atlas.end()) return nullptr;
  if (found->second.IsValid()) return &found->second;
  found->second.Unload();
  _atlas.erase(found);
  return nullptr;
}

void UIResPool::DumpAtlas(const std::string& name) {
  if (AtlasInfoEx* atlas = GetAtlasInfo(name))
    Log::LogInfo("DumpAtlas, name:{0}, info:{1}", name, atlas->Dump());
  else
    Log::LogError("DumpAtlas, cant find:{0}", name);
}

// Walks the map directly: GetAtlasInfo could erase the entry that the loop stands on.
void UIResPool::CollectResUse(resource::ResUseMap& map) {
  for (auto& [id, texture] : _texs) map.GetOrCreate("UIResPool.texs").AddObj(texture);
  for (auto& [name, atlas] : _atlas) atlas.CollectResUse(map.GetOrCreate("UIResPool.atlas"));
  for (auto& [id, font] : _fonts) map.GetOrCreate("UIResPool.font").AddObj(font);
}

// ---- what an id stands for ----

bool UIResPool::HasSprite(const std::string& atlas_name, const std::string& sprite_name) {
  AtlasInfoEx* atlas = GetAtlasInfo(atlas_name);
  return atlas && atlas->HasSprite(sprite_name);
}

// An empty id means no picture and is not logged. "common/icon-501" splits into the atlas "common"
// and the sprite "icon-501"; "a/b/c" has three parts and is refused.
Sprite* UIResPool::SpriteFromId(Component* comp, const std::string& id) {
  if (id.empty()) return nullptr;
  auto parts = StringUtils::Split(id, '/');
  if (parts.size() != 2) return Log::LogError("SpriteFromId, 格式错误, id:{0}", id), nullptr;
  AtlasInfoEx* atlas = GetAtlasInfo(parts[0]);
  if (!atlas) return OnLoadFailed("SpriteFromId, 图集不存在!", comp, id), nullptr;
  return atlas->GetSprite(parts[1]);
}

Texture* UIResPool::TextureFromId(Component* comp, const std::string& id) {
  if (id.empty()) return nullptr;
  auto found = _texs.find(id);
  if (found != _texs.end() && found->second) return found->second;
  return OnLoadFailed("TextureFromId, 贴图不存在", comp, id), nullptr;
}

Font* UIResPool::FontFromId(Component*, const std::string& id) {
  auto found = _fonts.find(id);
  return found == _fonts.end() ? _def_font : found->second;
}

std::optional<std::string> UIResPool::LangFromId(Component* comp, const std::string& id) {
  // Tested before the dictionary, so a text stored under this id would never be reached.
  if (id == "__clear") return {};
  if (auto found = _langs.find(id); found != _langs.end()) return found->second;
  OnLoadFailed("LangFromId, 语言包不存在", comp, id);
  return "{" + id + "}";
}

void UIResPool::OnLoadFailed(const std::string& msg, Component*, const std::string& id) {
  Log::LogError(id.empty() ? msg : msg + ", id:" + id);
}

// ---- everything on an object ----

void UIResPool::ReloadResource(SceneObject& go) {
  for (IResourceOwner* owner : go.GetComponentsInChildren<IResourceOwner>(true)) owner->LoadResource(*this);
}
void UIResPool::ReloadFonts(SceneObject& go) {
  if (!_def_font) return;
  for (Text* text : go.GetComponentsInChildren<Text>(true)) text->font = _def_font;
}

// ---- faces ----

std::string UIResPool::GetSpriteId(int face_id, int fid) const {
  // Face 12 with frame 3 gives "chatface/chatface-012_03"; face 501 gives "common/icon-501",
  // whatever the frame.
  return HasAnim(face_id) ? Format("chatface/chatface-{0:d3}_{1:d2}", face_id, fid)
                          : Format("common/icon-{0:d3}", face_id);
}

// Reads the lengths of all faces from the sprite names at once and keeps them. While the atlas is
// missing the cache stays empty, so the next call tries again.
int UIResPool::GetAnimLen(int face_id) {
  if (_anim_lens_info.empty()) {
    AtlasInfoEx* atlas = GetAtlasInfo("chatface");
    if (!atlas) return Log::LogError("GetAnimLen cant find atlas: chatface!"), 0;
    for (const std::string& name : atlas->GetAllSpriteNames()) {
      if (name.size() != std::string_view("chatface-001_00").size()) continue;
      // In "chatface-012_03" the face stands at 9 to 11 and the frame at 13 and 14. Frame 3 makes
      // face 12 at least 4 pictures long; the highest frame counts, even if one below it is
      // missing.
      auto face = StringUtils::ParseInt(name.substr(9, 3)), frame = StringUtils::ParseInt(name.substr(13, 2));
      if (face && frame) _anim_lens_info[*face] = std::max(_anim_lens_info[*face], *frame + 1);
    }
  }
  auto found = _anim_lens_info.find(face_id);
  return found == _anim_lens_info.end() ? 0 : found->second;
}

// A picture of 72 by 24 is 3 letters wide. The answer is kept, also the 0 for a missing sprite, so
// the atlas must be there before the first question.
int UIResPool::GetCharNum(int face_id) {
  auto known = _anim_nums_info.find(face_id);
  if (known != _anim_nums_info.end()) return known->second;
  Sprite* sprite = SpriteFromId(nullptr, GetSpriteId(face_id, 0));
  int letters = sprite ? static_cast<int>(std::nearbyint(sprite->rect.width / sprite->rect.height)) : 0;
  return _anim_nums_info[face_id] = letters;
}

Sprite* UIResPool::GetSprite(int face_id, float time_start) {
  int frame = 0;
  if (HasAnim(face_id)) {
    constexpr float kFramesPerSecond = 5;
    int length = GetAnimLen(face_id);
    if (length == 0) return nullptr;
    // With 4 pictures, 1.3 seconds after the start gives 6.5, cut to 6, and 6 % 4 shows frame 2. A
    // start later than now would make the frame negative.
    frame = static_cast<int>((Time::time - time_start) * kFramesPerSecond) % length;
  }
  return SpriteFromId(nullptr, GetSpriteId(face_id, frame));
}

Sprite* UIResPool::GetUnderLineSprite(bool has_anim) {
  return SpriteFromId(nullptr, has_anim ? "chatface/white" : "common/white");
}

}  // namespace mygui
