// What panels have loaded for their interface, by ids: a sprite is "atlas/sprite", with the atlas in lower-case
// letters, a texture is the name of its file.
#pragma once

#include <map>
#include <optional>
#include <string>

#include "content/ResPack.h"
#include "engine/Font.h"
#include "ui/AtlasInfoEx.h"

namespace mygui {

// Gives components what their ids stand for. They say who asks.
struct IResourceLoader {
  virtual ~IResourceLoader() = default;
  virtual engine::Sprite* SpriteFromId(engine::Component* comp, const std::string& id) = 0;
  virtual engine::Texture* TextureFromId(engine::Component* comp, const std::string& id) = 0;
  virtual engine::Font* FontFromId(engine::Component* comp, const std::string& id) = 0;
  virtual std::optional<std::string> LangFromId(engine::Component* comp, const std::string& id) = 0;
  virtual void ReloadResource(engine::SceneObject& go) = 0;
};

// The way back, for whoever takes a component's pictures out before it is stored.
struct IResourceSaver {
  virtual ~IResourceSaver() = default;
  virtual bool IsDoClear() const = 0;
  virtual std::string SpriteToId(engine::Sprite* sprite) = 0;
  virtual std::string TextureToId(engine::Texture* texture) = 0;
  virtual std::string FontToId(engine::Font* font) = 0;
  virtual std::string LangToId(const std::string& text) = 0;
};

// A component that remembers ids.
struct IResourceOwner {
  virtual ~IResourceOwner() = default;
  virtual void ClearResource(IResourceSaver& saver) {}
  virtual void LoadResource(IResourceLoader& loader) = 0;
};

class UIResPool : public IResourceLoader {
 public:
  using Item = AtlasInfoEx::Item;
  static UIResPool& instance();

  // ---- what there is ----
  // The first one of a name stays. Throws for a file that is no atlas.
  static void AddAtlas(const Item& item);
  static void AddTexture(const Item& item);
  // Later texts win.
  static void AddLang(const StringDict& dict);
  static void AddFont(const std::string& id, engine::Font* font) { _fonts[id] = font; }
  static void SetDefaultFont(engine::Font* font) { _def_font = font; }
  // None, and it is forgotten, once nobody holds its file any more.
  static AtlasInfoEx* GetAtlasInfo(const std::string& atlas_name);
  static void DumpAtlas(const std::string& name);
  static void CollectResUse(resource::ResUseMap& map);

  // ---- what an id stands for; a miss is a line in the log ----
  bool HasSprite(const std::string& atlas_name, const std::string& sprite_name);
  engine::Sprite* SpriteFromId(engine::Component* comp, const std::string& id) override;
  engine::Texture* TextureFromId(engine::Component* comp, const std::string& id) override;
  // The default font for one that is not known.
  engine::Font* FontFromId(engine::Component* comp, const std::string& id) override;
  // None for "__clear"; the id in braces for one that is not known.
  std::optional<std::string> LangFromId(engine::Component* comp, const std::string& id) override;
  void OnLoadFailed(const std::string& msg, engine::Component* comp, const std::string& id);

  // ---- everything on an object and below it ----
  void ReloadResource(engine::SceneObject& go) override;
  void ReloadFonts(engine::SceneObject& go);  // as they are while there is no default font

  // ---- faces in a chat: the atlas "chatface" holds moving ones, up to the number 500 ----
  bool HasAnim(int face_id) const { return face_id <= 500; }
  std::string GetSpriteId(int face_id, int fid) const;
  int GetAnimLen(int face_id);  // pictures
  int GetCharNum(int face_id);  // how many letters wide
  engine::Sprite* GetSprite(int face_id, float time_start);
  engine::Sprite* GetUnderLineSprite(bool has_anim);

 private:
  static inline std::map<std::string, engine::Ref<engine::Texture>> _texs;
  static inline std::map<std::string, AtlasInfoEx> _atlas;
  static inline StringDict _langs;
  static inline std::map<std::string, engine::Ref<engine::Font>> _fonts;
  static inline engine::Ref<engine::Font> _def_font;
  std::map<int, int> _anim_lens_info, _anim_nums_info;  // by face
};

// Puts the atlases and pictures that it has loaded into the pool.
class UIResPack : public ResPack {
 public:
  using ResPack::ResPack;

 protected:
  void OnLoaded() override;
};

}  // namespace mygui
