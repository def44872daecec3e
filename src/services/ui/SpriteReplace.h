// Gives the pictures of hidden views back: their images show a small placeholder meanwhile, and get their own sprites
// again from the bundles when the view is shown.
#pragma once

#include <string>
#include <vector>

#include "engine/Ui.h"
#include "ui/NameMapToLua.h"

// On the root of a view.
class SpriteReplaceRoot : public engine::Component {
 public:
  bool DisableAuto = false;  // left out of what is done to all views
  bool ActiveAuto = false;   // follows the hiding and showing of its object

  void Replace();
  // `isAuto`: the sprites are loaded already, for all views at once.
  void RevertSprite(bool isAuto);
  // Whether placeholders are shown. Also after RevertSprite, while a bundle that holds its sprites is not loaded.
  bool IsReplaced() const { return isReplace; }

  void Awake() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;

 private:
  struct NamedSprite {
    engine::Ref<NameMapToLua> map;
    size_t unit;
    std::string key;
  };
  bool isReplace = false;
  std::vector<NamedSprite> spriteUnitRecord;
};

// Beside an image that shows the placeholder.
class SpriteReplaceUnit : public engine::Component {
 public:
  engine::Ref<SpriteReplaceRoot> Root;
  std::string Key;
  engine::Ref<engine::Image> Img;
};

// Beside an image that has its sprite only while it is shown.
class StaticSpriteLoad : public engine::Component {
 public:
  std::string AssertBundleName, SpriteName;
  bool isAtlas = false;
  void OnEnable() override;
  void OnDisable() override;
};

struct SpriteReplaceMgr {
  static engine::Sprite* ReplaceSprite();
  // Forgets which bundle holds which atlas.
  static void Reset();
  static void AddRoot(SpriteReplaceRoot* root);
  static void RemoveRoot(SpriteReplaceRoot* root);
  static void Clear(SpriteReplaceRoot* root);
  // The key to get the sprite back by; none when it has to stay.
  static std::string GetLoadInfo(engine::Sprite* sprite, SpriteReplaceRoot* root);
  // Loads what one view needs, or all do.
  static void ReLoad(SpriteReplaceRoot* root);
  static engine::Sprite* GetSprite(const std::string& key);
  // While its bundle is not loaded a sprite cannot come back.
  static bool CanComeBack(const std::string& key);
  static void ReplaceAll();
  static void RevertAll();
};
