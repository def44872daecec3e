/*
 * Loads an atlas from a resource item and makes its sprites on demand. Load reads the index first
 * and then the textures it counts; GetSprite creates each sprite through CreateSprite once and
 * keeps it by name. Unload destroys the sprites made so far and resets the object.
 */
#include "ui/AtlasInfoEx.h"

#include "content/UIBundle.h"
#include "core/Log.h"

using namespace engine;

namespace mygui {

void AtlasInfoEx::Load(const std::string& name, const Item& item) {
  auto* index = dynamic_cast<TextAsset*>(item->LoadObj("info"));
  if (!index) throw std::runtime_error("no atlas: " + item->ToString());
  ByteReader reader(AsBytes(index->text));
  // A missing or damaged index throws before any member has changed, so the atlas loaded earlier
  // stays usable.
  _info.Read(reader);
  _name = name;
  _is_q2 = item->RelPathname().find("-q2") != std::string::npos;
  _texs.clear();
  // The order matters: a sprite's tex_idx is its texture's position in this list.
  for (int i = 0; i < _info.NumTex(); ++i)
    _texs.push_back(dynamic_cast<Texture*>(item->LoadObj("tex_" + std::to_string(i))));
  _item_ref = item;
  _sprites.clear();
  item->UnloadAssetbundle();
}

void AtlasInfoEx::Unload() {
  // Resetting the object would only forget the pointers, so the sprites are destroyed first.
  for (auto& [name, sprite] : _sprites) Destroy(sprite);
  *this = {};
}

Sprite* AtlasInfoEx::GetSprite(const std::string& name) {
  if (auto known = _sprites.find(name); known != _sprites.end()) return known->second;
  Sprite* sprite = CreateSprite(_info, name, _texs, _is_q2);
  if (sprite)
    sprite->name = name;
  else
    Log::LogError("GetSprite, cant find sprite:{0} in atlas:{1}, cur ui:{2}", name, _name,
                  resource::UIBundle::CurrentBundleConfig);
  // A failure is kept as null too, so a missing name is searched and logged just once.
  _sprites[name] = sprite;
  return sprite;
}

Sprite* AtlasInfoEx::CreateSprite(const AtlasInfo& info, const std::string& name, const Textures& texs, bool is_q2) {
  constexpr Vector2 s_pivot{0.5f, 0.5f};
  constexpr float s_ppu = 100;
  const AtlasInfo::SpriteInfo* found = info.Get(name);
  if (!found) return nullptr;
  const auto place = static_cast<size_t>(found->tex_idx);
  // Only logs the details; `at` below then throws, and the handler returns null.
  if (place >= texs.size())
    Log::LogError("CreateSprite, name:{0}, tex_idx:{1}, tex_count:{2}, info:{3}", name, found->tex_idx, texs.size(),
                  info.Dump());
  try {
    Texture& texture = *texs.at(place);
    const Rect& r = found->rect;
    // The far edges may touch the border: in a texture 256 wide, x 192 with width 64 is still
    // inside.
    bool isInside = r.x >= 0 && r.y >= 0 && r.width > 0 && r.height > 0 &&
                    r.XMax() <= static_cast<float>(texture.Width()) && r.YMax() <= static_cast<float>(texture.Height());
    if (!isInside) throw std::out_of_range(name + " lies outside of its texture");
    Sprite* sprite = Sprite::Create(&texture, r, s_pivot, found->border);
    // Half the density doubles the size on screen, so 64 pixels of a "-q2" atlas cover the same
    // 1.28 units as 128 pixels of a normal one.
    sprite->pixelsPerUnit = is_q2 ? s_ppu / 2 : s_ppu;
    return sprite;
  } catch (const std::exception& error) {
    Log::LogError("CreateSprite failed, info:{0}, err:{1}", info.Dump(), error.what());
    return nullptr;
  }
}

void AtlasInfoEx::CollectResUse(resource::ResUseInfo& info) const {
  for (Texture* texture : _texs) info.AddObj(texture);
}

}  // namespace mygui
