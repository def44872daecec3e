/*
 * Holds small calculations for angles, positions, colours, rectangles, number text and chance.
 * Angles are in degrees, and directions count like a compass: 0 points along the second axis and
 * 90 along the first, in XZ2Degree as in GetPosition. Several distances go through FastSqrt, which
 * estimates, while IsNearBy compares squares and needs no root. The functions keep no state of
 * their own; the last two draw from Random.
 */
#include "core/MathUtils.h"

#include <bit>
#include <cmath>

#include "core/Random.h"
#include "core/TextFormat.h"

using namespace engine;

namespace {
constexpr float kDegree = 0.017453292f;
constexpr float kRadian = 57.29578f;
constexpr float kHalfTurn = 3.1415927f;

// Rect stores a corner and a size, while the conversions below work with edges.
Rect FromEdges(float xMin, float yMin, float xMax, float yMax) { return {xMin, yMin, xMax - xMin, yMax - yMin}; }
// In the default rounding mode halves go to the even neighbour: 0.5 gives 0, 1.5 and 2.5 give 2.
float Near(float value) { return std::nearbyint(value); }
}  // namespace

// Estimates the root by halving the exponent in the float's bits; the constants correct its bias.
// 4 gives exactly 2, but 2 gives 1.5 and 25 gives 5.125. Zero needs its own case, since the shift
// would make a tiny positive number of it. z must not be negative.
float FastSqrt::Sqrt(float z) {
  if (z == 0) return 0;
  int bits = std::bit_cast<int>(z);
  return std::bit_cast<float>(((bits - 0x00800000) >> 1) + 0x20000000);
}

// The result lies from -180 to 180, and both ends stay as they are: 540 gives 180, -190 gives 170.
float MathUtils::WrapAngle(float angle) {
  while (angle > 180) angle -= 360;
  while (angle < -180) angle += 360;
  return angle;
}
// The result is at least 0 and below 360. The order of the loops matters: a tiny negative angle
// plus 360 can round to 360 itself, which the second loop then brings to 0.
float MathUtils::RoundAngle(float angle) {
  while (angle < 0) angle += 360;
  while (angle >= 360) angle -= 360;
  return angle;
}
// Shifts by one turn at most before it clamps. With limits 0 and 90, -30 becomes 330 and ends at
// 90, not at 0.
float MathUtils::ClampAngle(float angle, float min, float max) {
  if (angle < 0) angle += 360;
  if (angle > 360) angle -= 360;
  return std::fmin(std::fmax(angle, min), max);
}
bool MathUtils::AngleFaceFront(float degree) {
  float a = ClampAngle(degree, 0, 360);
  return (a >= 0 && a <= 90) || (a >= 270 && a < 360);
}
// The shorter way round, from 0 to 180: 350 and 10 give 340, hence 20. Adding 360 keeps the
// remainder positive for angles less than a turn apart.
float MathUtils::DiffDegree(float a, float b) {
  float c = std::fmod(a - b + 360, 360.0f);
  return c < 180 ? c : 360 - c;
}
float MathUtils::XZ2Degree(float dx, float dz) {
  // atan2 counts from the x axis towards z; the minus sign and the 90 turn that into a compass
  // angle. The 360 keeps the number positive for %: dx -1, dz 0 gives -180 + 450 = 270. The result
  // is in whole degrees.
  return static_cast<float>(static_cast<int>(Near(std::atan2(dz, dx) * -kRadian + 90 + 360)) % 360);
}
int MathUtils::GetAngleStep(float angle, int num_step) {
  float step = 360.0f / static_cast<float>(num_step);
  // Half a step is added so that each sector is centred on its direction. With 8 steps of 45
  // degrees, 350 becomes 12.5 and falls in sector 0, and 30 becomes 52.5, sector 1. num_step must
  // be above 0.
  return static_cast<int>(std::floor(RoundAngle(angle + step * 0.5f) / step));
}
float MathUtils::GetShakeAngle(float time_pass, float cycle, float angle) {
  if (cycle == 0) return 0;
  // One full sine wave per cycle: +angle after a quarter of it, 0 at half, -angle after three
  // quarters.
  return std::sin(std::fmod(time_pass, cycle) / cycle * kHalfTurn * 2) * angle;
}

Vector2 MathUtils::GetPosition(float x0, float y0, float angle, float distance) {
  return {x0 + std::sin(angle * kDegree) * distance, y0 + std::cos(angle * kDegree) * distance};
}
float MathUtils::Distance(float x0, float y0, float x1, float y1) {
  return FastSqrt::Sqrt((x1 - x0) * (x1 - x0) + (y1 - y0) * (y1 - y0));
}
float MathUtils::Distance2D_Sq(Vector3 pos1, Vector3 pos2) {
  // Height, the y axis, is left out, so points above each other have distance 0.
  float x = pos1.x - pos2.x, z = pos1.z - pos2.z;
  return x * x + z * z;
}
float MathUtils::Distance2D(Vector3 pos1, Vector3 pos2) { return FastSqrt::Sqrt(Distance2D_Sq(pos1, pos2)); }
bool MathUtils::IsNearBy(Vector3 pos1, Vector3 pos2, float distance) {
  return (pos1 - pos2).LengthSquared() <= distance * distance;
}
bool MathUtils::IsNearBy(float x0, float y0, float x1, float y1, float distance) {
  return IsNearBy({x0, y0, 0}, {x1, y1, 0}, distance);
}

Vector3 MathUtils::GetLerpPos(Vector3 pos1, Vector3 pos2, float time_pass, float speed) {
  float distance = engine::Distance(pos1, pos2);
  // distance / speed is the time of the whole way, so 10 units at speed 5 are half done after 1
  // second. Equal points are handled apart, because that time would be 0 and is a divisor.
  return distance == 0 ? pos2 : Lerp(pos1, pos2, time_pass / (distance / speed));
}
Vector3 MathUtils::GetDistancePos(Vector3 pos1, Vector3 pos2, float dist, float nearby) {
  Vector3 way = pos2 - pos1;
  // Goes at most dist, and stops nearby short of pos2: 4 apart with nearby 1 and dist 5 gives a
  // step of 3. Inside that margin the step is 0, never backwards.
  float step = std::fmin(std::fmax(FastSqrt::Sqrt(way.LengthSquared()) - nearby, 0.0f), dist);
  return pos1 + way.Normalized() * step;
}

// Adds up the angles under which the point sees the edges: about 360 from inside, less from
// outside. From the centre of a square it is 4 times 90. vertexs holds x and y in turn, so its
// size must be even.
bool MathUtils::IsPointInPolygon(float x0, float y0, const std::vector<float>& vertexs) {
  if (vertexs.size() < 2) return false;
  auto direction = [&](size_t i) { return Vector3{vertexs[i] - x0, vertexs[i + 1] - y0, 0}; };
  // Starting from the last corner includes the edge that closes the polygon.
  Vector3 before = direction(vertexs.size() - 2);
  float sum = 0;
  for (size_t i = 0; i + 1 < vertexs.size(); i += 2) {
    Vector3 now = direction(i);
    sum += Angle(before, now);
    before = now;
  }
  return std::fabs(360 - sum) < 1.0f;
}

std::vector<Vector2> MathUtils::ForeachPosByAngle(float x0, float y0, float dist, float angle_start, float angle_add,
                                                  float angle_max_add) {
  std::vector<Vector2> places;
  // Offsets grow from 0 and stop before angle_max_add: steps of 30 up to 60 give 0 and 30, each to
  // both sides, so the start itself comes twice. A step of 0 or less gives no places instead of an
  // endless loop.
  for (float add = 0; add < angle_max_add && angle_add > 0; add += angle_add) {
    places.push_back(GetPosition(x0, y0, angle_start + add, dist));
    places.push_back(GetPosition(x0, y0, angle_start - add, dist));
  }
  return places;
}

int MathUtils::HexToDecimal(char ch) {
  if (ch >= '0' && ch <= '9') return ch - '0';
  if (ch >= 'A' && ch <= 'F') return ch - 'A' + 10;
  if (ch >= 'a' && ch <= 'f') return ch - 'a' + 10;
  return 15;
}
char MathUtils::DecimalToHexChar(int num) {
  return static_cast<char>(num > 15 ? 'F' : num < 10 ? '0' + num : 'A' + num - 10);
}
// The mask keeps the low byte, so 300 gives 2C and not three digits.
std::string MathUtils::DecimalToHex8(int num) { return Format("{0:X2}", num & 0xff); }
std::string MathUtils::DecimalToHex24(int num) { return Format("{0:X6}", num & 0xffffff); }
std::string MathUtils::DecimalToHex32(int num) { return Format("{0:X8}", num); }

std::string MathUtils::IntToBinary(int val, int bits) {
  std::string text;
  for (int bit = bits - 1; bit >= 0; --bit) {
    if (bit == 23 || bit == 15 || bit == 7) text += ' ';
    text += static_cast<uint32_t>(val) >> bit & 1 ? '1' : '0';
  }
  return text;
}

int MathUtils::ColorToInt(Color c) {
  // Nothing is clamped, so parts must lie from 0 to 1; a larger one would spill into the
  // neighbouring byte. Opaque red gives 0xFF0000FF, which is negative as an int.
  auto byte = [](float v) { return static_cast<uint32_t>(static_cast<int>(Near(v * 255.0f))); };
  return static_cast<int>(byte(c.r) << 24 | byte(c.g) << 16 | byte(c.b) << 8 | byte(c.a));
}
Color MathUtils::IntToColor(int val) {
  auto part = [&](int shift) { return static_cast<float>(static_cast<uint32_t>(val) >> shift & 0xff) * 0.003921569f; };
  return {part(24), part(16), part(8), part(0)};
}

Rect MathUtils::ConvertToTexCoords(Rect rect, int width, int height) {
  if (width == 0 || height == 0) return rect;
  float w = static_cast<float>(width), h = static_cast<float>(height);
  // Pixels count y from the top and texture coordinates from the bottom, so the edges swap. In a
  // height of 100, y from 20 to 60 becomes 0.4 to 0.8.
  return FromEdges(rect.x / w, 1 - rect.YMax() / h, rect.XMax() / w, 1 - rect.y / h);
}
Rect MathUtils::ConvertToPixels(Rect rect, int width, int height, bool round) {
  float w = static_cast<float>(width), h = static_cast<float>(height);
  Rect pixels = FromEdges(w * rect.x, h * (1 - rect.YMax()), w * rect.XMax(), h * (1 - rect.y));
  return round ? MakePixelPerfect(pixels) : pixels;
}
Rect MathUtils::MakePixelPerfect(Rect rect) {
  // Edges are rounded, not the size, so rectangles that share an edge still meet: 0.4 to 1.6
  // becomes 0 to 2.
  return FromEdges(Near(rect.x), Near(rect.y), Near(rect.XMax()), Near(rect.YMax()));
}
Rect MathUtils::MakePixelPerfect(Rect rect, int width, int height) {
  return ConvertToTexCoords(MakePixelPerfect(ConvertToPixels(rect, width, height, true)), width, height);
}

Vector2 MathUtils::ConstrainRect(Vector2 minRect, Vector2 maxRect, Vector2 minArea, Vector2 maxArea) {
  auto axis = [](float low, float high, float areaLow, float areaHigh) {
    float excess = (high - low) - (areaHigh - areaLow);
    // A rectangle larger than the area gets room on both sides, so that it can be moved until it
    // covers the area. For 2 to 16 in an area of 0 to 10 the excess is 4, the limits become -4 and
    // 14, and the offset is -2.
    if (excess > 0) areaLow -= excess, areaHigh += excess;
    float offset = 0;
    if (low < areaLow) offset += areaLow - low;
    if (high > areaHigh) offset -= high - areaHigh;
    return offset;
  };
  return {axis(minRect.x, maxRect.x, minArea.x, maxArea.x), axis(minRect.y, maxRect.y, minArea.y, maxArea.y)};
}

int MathUtils::GetRandomIndex(const std::vector<int>& probs) {
  int draw = Random::Range(0, 100);
  for (size_t i = 0; i < probs.size(); ++i) {
    if (draw < probs[i]) return static_cast<int>(i);
    // The weights are percentages taken one after another. With {20, 30}, a draw of 35 leaves 15
    // and picks index 1; a draw of 70 passes both and gives -1.
    draw -= probs[i];
  }
  return -1;
}
// prob is a share of 1 here, not a percentage as in GetRandomIndex.
bool MathUtils::TestRand01(float prob) { return Random::Range(0.0f, 1.0f) < prob; }
