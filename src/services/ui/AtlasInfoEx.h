// One downloaded atlas, and the sprites that were cut out of it so far. Its textures last as long as its file is held.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "content/DownloadItem.h"
#include "engine/Texture.h"
#include "ui/AtlasInfo.h"

namespace mygui {

class AtlasInfoEx {
 public:
  using Item = std::shared_ptr<resource::DownloadItem>;
  using Textures = std::vector<engine::Ref<engine::Texture>>;

  // Throws when the file has no index, or a damaged one.
  void Load(const std::string& name, const Item& item);
  void Unload();
  bool IsValid() const { return !_item_ref.expired(); }
  bool IsValidItem(const Item& item) const { return _item_ref.lock() == item; }

  // One that cannot be had is missed aloud once.
  engine::Sprite* GetSprite(const std::string& name);
  bool HasSprite(const std::string& name) const { return _info.Get(name) != nullptr; }
  std::vector<std::string> GetAllSpriteNames() const { return _info.GetAllNames(); }
  std::string Dump() const { return _info.Dump(); }
  void CollectResUse(resource::ResUseInfo& info) const;

  // None, with the reason in the log, for what its texture does not hold. `is_q2`: the textures have half the size.
  static engine::Sprite* CreateSprite(const AtlasInfo& info, const std::string& name, const Textures& texs, bool is_q2);

 private:
  std::string _name;
  bool _is_q2 = false;
  AtlasInfo _info;
  Textures _texs;
  std::weak_ptr<resource::DownloadItem> _item_ref;
  std::map<std::string, engine::Ref<engine::Sprite>> _sprites;  // also names that were asked for in vain
};

}  // namespace mygui
