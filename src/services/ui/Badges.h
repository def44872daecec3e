// Small marks on the things of a menu, which scripts name by keys of their own: a red dot, with a number or a picture,
// and a "new" mark. A thing carries one of each kind; under a second key the same mark answers to that one.
#pragma once

#include <string>

#include "engine/Text.h"

class RedPoint : public engine::Component {
 public:
  // For a picture, and for a picture with a number.
  engine::Ref<engine::Image> ImgIcon, ImgIcon2;
  engine::Ref<engine::Text> TxtCount, TxtCount2, TxtText;
  std::string ShowName;  // its key

  void SetActive(bool enable) { Owner().SetActive(enable); }
  // Each hides the mark when there is nothing to show.
  void SetCount(int count);
  void SetIcon(engine::Sprite* spr);
  void SetText(const std::string& txt);
  void SetIconCount(engine::Sprite* spr, int count, engine::Vector2 size);
  // One of its looks, from 1 on.
  void SetType(int type);
  void OnDestroy() override;

 private:
  int rpType = -1;
};

struct RedPointManager {
  static void Init();
  static void Add(const std::string& name, engine::Object* obj, int alignType = 0);
  // Forgets the mark; it stays where it is.
  static void Remove(const std::string& name);
  static bool Has(const std::string& name);
  static RedPoint* GetRedPoint(const std::string& name);
  static void SetIcon(const std::string& name, const std::string& imgName);  // "bundle/sprite"
  static void SetIconText(const std::string& name, const engine::Value& iconInfo);
};

class NewTag : public engine::Component {
 public:
  engine::Ref<engine::Image> ImgIcon;
  void SetIcon(engine::Sprite* spr);
  void OnDestroy() override;
};

struct NewTagManager {
  static void Init();
  static void Add(const std::string& name, engine::Object* obj, const std::string& imgName = {}, int alignType = 0);
  // Moves the key to another thing.
  static void ReplaceObj(const std::string& name, engine::Object* obj);
  // Adds a tag without a key: it cannot be found or removed later.
  static void AddOverlayTag(engine::Object* obj, const std::string& imgName, int alignType);
  // Into a corner of its parent: 1 top left, 2 bottom right, 3 bottom left.
  static void SetAlignment(engine::RectTransform* rt, int alignType);
  static bool IsNewTagExist(engine::Object* obj);
  static NewTag* GetNewTag(const std::string& name);
  static void SetIcon(const std::string& name, const std::string& imgName);
  static void Active(const std::string& name, bool bShow);
  static void OnDestroy(const std::string& name);
};
