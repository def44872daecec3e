// On a view: writes its parts into a table of the scripts, each under a name, as long as the view is there.
#pragma once

#include <string>

#include "engine/Records.h"
#include "engine/Text.h"

class NameMapToLua : public engine::Component {
 public:
  template <class T>
  struct Unit {
    std::string Name;
    engine::Ref<T> target;
    void Repoint() { target = static_cast<T*>(engine::Cloning::Counterpart(target)); }
  };

  std::string LuaTableName;  // none: the name of the object
  engine::Records<Unit<engine::SceneObject>> NameObj;
  engine::Records<Unit<engine::Transform>> NameTrans;
  engine::Records<Unit<engine::RectTransform>> NameRectTrans;
  engine::Records<Unit<engine::Text>> NameText;
  engine::Records<Unit<engine::Image>> NameImg;
  engine::Records<Unit<engine::Sprite>> NameSprite;

  // The first one to claim a name keeps it.
  void MapToLua();
  // Writes the sprites into the table again, also where scripts have changed its entries.
  void ReMapSpriteToLua();
  void UnMapFromLua();
  // Whether nothing in the table has this name yet; otherwise a line in the log.
  bool CheckName(const engine::Value& table, const std::string& mapName) const;

  void Awake() override;
  void OnDestroy() override { UnMapFromLua(); }

 private:
  engine::Value Table() const;
  template <class F>
  void ForEachUnit(F visit);
};
