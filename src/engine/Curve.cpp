/*
 * Turns flat lists of numbers into keys and evaluates them as cubic Hermite pieces. The setters
 * differ in the slopes they leave in the keys, and Curve::At works from the keys alone, so smooth,
 * straight and stepped curves share one evaluation. Gradient::At finds its segment by the same
 * search, but blends colours linearly.
 */
#include "engine/Curve.h"

#include <algorithm>
#include <limits>

#include "engine/Types.h"

namespace engine {

namespace {

// Marks a jump in place of a slope. At() tests for it before calculating, as infinity times 0
// would give NaN.
constexpr float kJump = std::numeric_limits<float>::infinity();

// A number left over at the end is dropped: 5 numbers make 2 keys. The slopes start at 0.
std::vector<Curve::Key> KeysOf(const std::vector<float>& points) {
  std::vector<Curve::Key> keys(points.size() / 2);
  for (size_t i = 0; i < keys.size(); ++i) keys[i] = {points[i * 2], points[i * 2 + 1]};
  // Stable, so points at the same time stay in the order of the list, and At() gives the last of
  // them at that time.
  std::stable_sort(keys.begin(), keys.end(), [](const Curve::Key& a, const Curve::Key& b) { return a.time < b.time; });
  return keys;
}

float SlopeBetween(const Curve::Key& a, const Curve::Key& b) {
  return b.time > a.time ? (b.value - a.value) / (b.time - a.time) : 0;
}

// The harmonic mean of two slopes with the same sign never overshoots. Where the curve turns, the slope is 0.
float SlopeAt(float before, float after) { return before * after <= 0 ? 0 : 2 * before * after / (before + after); }

}  // namespace

// Slopes of 0 make both ends level: from 0 to 1, a quarter of the time gives 0.15625. Nothing
// sorts these keys, so `fromTime` must come first.
Curve Curve::EaseInOut(float fromTime, float from, float toTime, float to) {
  return {{{fromTime, from}, {toTime, to}}};
}
Curve Curve::Linear(float fromTime, float from, float toTime, float to) {
  Curve curve;
  curve.SetStraight({fromTime, from, toTime, to});
  return curve;
}

float Curve::At(float time) const {
  if (keys.empty()) return 0;
  // The first key after `time`, so a key's own time belongs to the segment that it begins.
  auto next = std::upper_bound(keys.begin(), keys.end(), time, [](float t, const Key& key) { return t < key.time; });
  if (next == keys.begin()) return next->value;
  const Key& a = *(next - 1);
  if (next == keys.end() || std::isinf(a.out) || std::isinf(next->in)) return a.value;
  const Key& b = *next;
  // Never divides by 0, since a.time <= time < b.time.
  float length = b.time - a.time, t = (time - a.time) / length, u = 1 - t;
  // Slopes are per unit of time, hence the factor `length`. Straight from (0, 0) to (2, 4) both
  // slopes are 2, and time 1 gives 0.25 * 2 + 0.25 * 6 = 2.
  return u * u * ((1 + 2 * t) * a.value + t * length * a.out) + t * t * ((3 - 2 * t) * b.value - u * length * b.in);
}

void Curve::SetSmooth(const std::vector<float>& points) {
  keys = KeysOf(points);
  if (keys.size() < 2) return;
  size_t last = keys.size() - 1;
  for (size_t i = 1; i < last; ++i)
    keys[i].in = keys[i].out = SlopeAt(SlopeBetween(keys[i - 1], keys[i]), SlopeBetween(keys[i], keys[i + 1]));
  // Equal end values count as a closed loop, whose slope is taken across the seam. Otherwise both
  // ends stay level.
  if (keys[0].value == keys[last].value)
    keys[0].out = keys[last].in = SlopeAt(SlopeBetween(keys[last - 1], keys[last]), SlopeBetween(keys[0], keys[1]));
}

void Curve::SetStraight(const std::vector<float>& points) {
  keys = KeysOf(points);
  for (size_t i = 1; i < keys.size(); ++i) keys[i].in = keys[i - 1].out = SlopeBetween(keys[i - 1], keys[i]);
}

void Curve::SetSteps(const std::vector<float>& points) {
  keys = KeysOf(points);
  for (Key& key : keys) key.out = kJump;
}

// Does not sort: the times must already ascend for the search in At().
void Curve::SetKeys(const std::vector<float>& numbers) {
  keys.resize(numbers.size() / 4);
  for (size_t i = 0; i < keys.size(); ++i)
    keys[i] = {numbers[i * 4], numbers[i * 4 + 1], numbers[i * 4 + 2], numbers[i * 4 + 3]};
}
std::vector<float> Curve::Keys() const {
  std::vector<float> numbers;
  for (const Key& key : keys) numbers.insert(numbers.end(), {key.time, key.value, key.in, key.out});
  return numbers;
}

Color Gradient::At(float time) const {
  size_t count = std::min(times.size(), colors.size());
  if (count == 0) return {};
  auto next = static_cast<size_t>(std::upper_bound(times.begin(), times.begin() + count, time) - times.begin());
  // Past this line both neighbours exist and their times differ.
  if (next == 0 || next == count) return colors[next == 0 ? 0 : count - 1];
  return Lerp(colors[next - 1], colors[next], (time - times[next - 1]) / (times[next] - times[next - 1]));
}

void DescribeCurves() {
  Describe<Curve>("Curve")
      .Property("smooth", &Curve::Keys, &Curve::SetSmooth)
      .Property("straight", &Curve::Keys, &Curve::SetStraight)
      .Property("steps", &Curve::Keys, &Curve::SetSteps)
      .Property("keys", &Curve::Keys, &Curve::SetKeys)
      .Operation("At", &Curve::At);
  Describe<Gradient>("Gradient")
      .Field("times", &Gradient::times)
      .Field("colors", &Gradient::colors)
      .Operation("At", &Gradient::At);
}

}  // namespace engine
