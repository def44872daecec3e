// The faces of those who come from behind: a calm row below the player's kart, each on the side where he drives.
#include "engine/Time.h"
#include "hud/HudTools.h"
#include "hud/NameTags.h"
#include "hud/UIManager.h"

using namespace engine;
using namespace hud;

using Markers = std::vector<InGameHud*>;

// Leaves the nearest few. Who is shown already stays until another one is clearly nearer.
static void KeepNearest(Markers& markers) {
  constexpr size_t kMost = 3;
  constexpr float kNearer = 3;  // metres
  auto rank = [](const InGameHud* marker) { return marker->distance - (IsShown(marker) ? kNearer : 0); };
  std::sort(markers.begin(), markers.end(), [&](auto* a, auto* b) { return rank(a) < rank(b); });
  if (markers.size() > kMost) markers.resize(kMost);
}

// A new marker comes in where its driver is. Two change places only when one has clearly passed the other.
void UIManager::LineUp(const Markers& near) {
  constexpr float kPassed = 0.08f;
  std::erase_if(markerRow, [](const auto& marker) { return !IsShown(marker); });
  for (InGameHud* marker : near) {
    if (IsShown(marker)) continue;
    Show(marker, true);
    marker->place = marker->side;
    auto isRight = [&](const auto& other) { return other->side > marker->side; };
    markerRow.insert(std::find_if(markerRow.begin(), markerRow.end(), isRight), marker);
  }
  for (size_t i = 1; i < markerRow.size(); ++i)
    if (markerRow[i - 1]->side > markerRow[i]->side + kPassed) std::swap(markerRow[i - 1], markerRow[i]);
}

// Pushes neighbours apart until they are `step` from each other.
static void SpreadOut(std::vector<float>& places, float step) {
  constexpr int kRounds = 12;  // enough for as few as there are
  for (int round = 0; round < kRounds; ++round)
    for (size_t i = 1; i < places.size(); ++i) {
      float push = std::max(0.0f, step - (places[i] - places[i - 1])) / 2;
      places[i - 1] = std::max(places[i - 1] - push, -1.0f);
      places[i] = std::min(places[i] + push, 1.0f);
    }
}

void UIManager::PlaceMarkers(std::vector<Rect>& taken) {
  if (!IsShown(ScreenHeadRoot)) return;  // until the race begins
  constexpr float kGlide = 10;           // a second
  // Static, so that their memory is not allocated anew in each frame.
  static Markers near;
  static std::vector<float> wanted;
  near.clear();
  wanted.clear();
  for (const auto& [player, marker] : screenNames)
    if (marker && marker->isWanted) near.push_back(marker);
  KeepNearest(near);
  LineUp(near);
  if (markerRow.empty()) return;

  const Rect field = AreaOf(ScreenHeadRoot);
  const float wide = AreaOf(&markerRow.front()->Owner()).width, reach = std::max((field.width - wide) / 2, 1.0f);
  for (const auto& marker : markerRow) wanted.push_back(marker->side);
  SpreadOut(wanted, wide * 1.1f / reach);
  for (size_t i = 0; i < markerRow.size(); ++i) {
    float& place = markerRow[i]->place;
    place = Lerp(place, wanted[i], kGlide * Time::deltaTime);
    PlaceOnScreen(markerRow[i]->SelfTrans(), {field.Center().x + place * reach, field.Center().y});
  }

  // Where one glides past another, the farther one fades.
  const size_t others = taken.size();
  for (const auto& marker : markerRow) {
    const bool isNear = std::find(near.begin(), near.end(), marker.Get()) != near.end();
    const bool isCovered = std::any_of(markerRow.begin(), markerRow.end(), [&](const auto& other) {
      return other->distance < marker->distance && std::fabs(other->place - marker->place) * reach < wide - 1;
    });
    const Rect area = AreaOf(&marker->Owner());
    const bool isFree = IsFree(area, std::span(taken).first(others));
    taken.push_back(area);
    if (!marker->Fade(isFree && isNear && !isCovered) && !isNear) Show(marker, false);
  }
}
