// Small steps that all panels of the HUD share. What a template leaves out is skipped.
#pragma once

#include <cstdint>
#include <map>
#include <span>
#include <string>

#include "engine/Text.h"

namespace hud {

inline void Show(engine::SceneObject* object, bool on) {
  if (object && object->ActiveSelf() != on) object->SetActive(on);
}
inline void Show(const engine::Component* component, bool on) {
  if (component) Show(&component->Owner(), on);
}
// Whether the object or component exists and is active with all its parents.
inline bool IsShown(const engine::SceneObject* object) { return object && object->ActiveInHierarchy(); }
inline bool IsShown(const engine::Component* component) { return component && IsShown(&component->Owner()); }

inline void Write(engine::Text* text, const std::string& value) {
  if (text) text->SetText(value);
}
inline void Write(engine::Text* text, int64_t value) { Write(text, std::to_string(value)); }
// Where the object lies on the screen, in pixels. Empty without an object.
engine::Rect AreaOf(const engine::SceneObject* object);
// Whether it overlaps none of the others.
bool IsFree(const engine::Rect& area, std::span<const engine::Rect> taken);
// Shows a player's name. Others have written it: markup is not read, and long names are cut.
void WriteName(engine::Text* text, const std::string& name);
void SetSprite(engine::Image* image, engine::Sprite* sprite);
// Has the scripts show the icon of item `id`. With kind -1 they find out themselves what kind of item it is.
void SetItemIcon(int kind, int id, engine::Image* image);

// Element `index` of a list that the template has filled; none for an index outside of it.
template <class List>
auto At(const List& list, int index) -> decltype(list[0].Get()) {
  return index >= 0 && index < static_cast<int>(list.size()) ? list[static_cast<size_t>(index)].Get() : nullptr;
}

// "01:23:456"; more than 99 minutes take more digits.
std::string TimeText(int64_t milliseconds);
std::string SecondsText(float seconds);
// "1:23:456", without leading zeros.
std::string ShortTimeText(int64_t milliseconds);

// A text of the program itself, with a number where it has a place for one. Its words are also the id of its
// translations.
std::string InWords(const char* text, int64_t number = 0);

// From 1 to 0 in so many seconds; true in the frame in which it ends.
bool CountDown(float& timer);

// Icons of items and skills by name, without the file's extension.
struct ItemIcons {
  // The icons arrive some frames later. They are dropped when `owner` is gone by then.
  void Load(engine::Component& owner);
  engine::Sprite* Find(const std::string& name) const;
  std::map<std::string, engine::Ref<engine::Sprite>> sprites;
};

}  // namespace hud
