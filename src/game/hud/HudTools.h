// Small steps that all panels of the HUD share. What a template leaves out is skipped.
#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "engine/Text.h"

namespace hud {

inline void Show(engine::SceneObject* object, bool on) {
  if (object && object->ActiveSelf() != on) object->SetActive(on);
}
inline void Show(const engine::Component* component, bool on) {
  if (component) Show(&component->Owner(), on);
}
// Whether it is there, and can be seen.
inline bool IsShown(const engine::SceneObject* object) { return object && object->ActiveInHierarchy(); }
inline bool IsShown(const engine::Component* component) { return component && IsShown(&component->Owner()); }

inline void Write(engine::Text* text, const std::string& value) {
  if (text) text->SetText(value);
}
inline void Write(engine::Text* text, int64_t value) { Write(text, std::to_string(value)); }
// Where it lies on the screen, in pixels; nothing for what is not there.
engine::Rect AreaOf(const engine::SceneObject* object);
// What another player wrote: plain and short.
void WriteName(engine::Text* text, const std::string& name);
void SetSprite(engine::Image* image, engine::Sprite* sprite);
// An icon that the scripts know; kind -1: they find it.
void SetItemIcon(int kind, int id, engine::Image* image);

// A sprite or object of a list of the template; none outside of it.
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

// Icons of items and skills by their names, without what stands behind the last dot.
struct ItemIcons {
  // They come in one of the next frames, if the owner is still there.
  void Load(engine::Component& owner);
  engine::Sprite* Find(const std::string& name) const;
  std::map<std::string, engine::Ref<engine::Sprite>> sprites;
};

}  // namespace hud
