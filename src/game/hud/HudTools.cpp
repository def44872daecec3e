/*
 * Free functions turn values into screen areas, cut names, clock texts and pictures, and they hold
 * no state between calls. ItemIcons alone keeps data: Load fills its map later through a callback,
 * and until then Find returns null. SetSprite ignores null, so a picture that is not found leaves
 * the old one standing.
 */
#include "hud/HudTools.h"

#include <cmath>
#include <cstdio>

#include "config/LocalizationMgr.h"
#include "core/App.h"
#include "core/StringUtils.h"
#include "engine/Time.h"
#include "engine/Types.h"
#include "hud/UIManager.h"
#include "resource/ResourceManager.h"
#include "ui/UguiManager.h"

using namespace engine;

namespace hud {

Rect AreaOf(const SceneObject* object) {
  const auto [low, high] = UIManager::BoundOf(object);
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

bool IsFree(const Rect& area, std::span<const Rect> taken) {
  // Both sides must be above zero, so areas that only share an edge count as free.
  return std::none_of(taken.begin(), taken.end(), [&](const Rect& other) {
    Rect shared = area.Overlap(other);
    return shared.width > 0 && shared.height > 0;
  });
}

void WriteName(Text* text, const std::string& name) {
  constexpr int kLongest = 24;
  if (!text) return;
  text->richText = false;
  std::string shown = StringUtils::Limit(name, kLongest);
  text->SetText(shown);
  if (text->fits) return;
  // A name that is too wide is cut, so that it does not run over its neighbours.
  float width = text->Owner().GetRect() ? text->Owner().GetRect()->Size().x : 0;
  // Bytes that do not begin a letter go first, then the one that does, so no letter is left half
  // cut. The dots go only into the text, not into `shown`, so they do not pile up. Without a rect
  // the width is 0 and nothing is cut.
  while (width > 0 && !shown.empty() && text->PreferredWidth() > width) {
    while (!StringUtils::BeginsLetter(shown.back())) shown.pop_back();
    shown.pop_back();
    text->SetText(shown + "...");
  }
}

void SetSprite(Image* image, Sprite* sprite) {
  if (image && sprite) image->SetSprite(sprite);
}

void SetItemIcon(int kind, int id, Image* image) {
  if (!App::uiManager || !image) return;
  const Value arguments[] = {kind, id, image};
  Call(ValueTraits<std::shared_ptr<mygui::UguiManager>>::To(App::uiManager), "SetItemSpirt", arguments);
}

static std::string Clock(const char* format, int64_t milliseconds) {
  char text[64];
  // 61005 ms gives 1, 1 and 5: "01:01:005" in TimeText, "1:1:5" in ShortTimeText.
  int length = std::snprintf(text, sizeof text, format, static_cast<long long>(milliseconds / 60000),
                             static_cast<int>(milliseconds / 1000 % 60), static_cast<int>(milliseconds % 1000));
  return {text, static_cast<size_t>(length)};
}
std::string TimeText(int64_t milliseconds) { return Clock("%02lld:%02d:%03d", milliseconds); }
std::string ShortTimeText(int64_t milliseconds) { return Clock("%lld:%d:%d", milliseconds); }
std::string SecondsText(float seconds) {
  constexpr float kMost = 1e9f;  // no clock goes on for so long
  // NaN and infinity fail the comparison too, so they never reach the cast, which has no defined
  // result for them.
  return std::abs(seconds) < kMost ? TimeText(static_cast<int64_t>(seconds * 1000)) : "--:--:---";
}

std::string InWords(const char* text, int64_t number) {
  return LocalizationMgr::Format(text, {std::to_string(number)});
}

bool CountDown(float& timer) {
  if (timer <= 0) return false;
  timer = std::max(timer - Time::deltaTime, 0.0f);
  // A timer already at 0 has returned false above, so the end is reported once per run.
  return timer == 0;
}

void ItemIcons::Load(Component& owner) {
  LuaSystem::ResourceManager::LoadAllSprite(
      "newskilliconatlas", [this, owner = Ref<Component>(&owner)](const std::vector<Sprite*>& found) {
        // The callback holds a bare `this`, so `owner` has to be the component that these icons
        // live in.
        if (!owner) return;
        for (Sprite* sprite : found)
          if (sprite) sprites.emplace(sprite->name.substr(0, sprite->name.rfind('.')), sprite);
      });
}

Sprite* ItemIcons::Find(const std::string& name) const {
  auto found = sprites.find(name);
  return found == sprites.end() ? nullptr : found->second.Get();
}

}  // namespace hud
