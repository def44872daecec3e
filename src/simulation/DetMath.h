// Vectors and angles whose results are the same in every build: no call into the system's mathematics library, which
// may differ, but for the exact square root. Left-handed: x right, y up, z forward.
#pragma once

#include <cmath>
#include <cstdint>

namespace sim {

constexpr float kPi = 3.14159265f;
constexpr float kDegToRad = kPi / 180;
constexpr float kRadToDeg = 180 / kPi;

template <class T>
constexpr T Clamp(T value, T low, T high) {
  return value < low ? low : value > high ? high : value;
}
constexpr float Lerp(float a, float b, float t) { return a + (b - a) * t; }
constexpr float Abs(float value) { return value < 0 ? -value : value; }
constexpr float Min(float a, float b) { return a < b ? a : b; }
constexpr float Max(float a, float b) { return a > b ? a : b; }
// Towards a goal, by a step at most.
constexpr float Approach(float value, float goal, float step) {
  return value < goal ? Min(value + step, goal) : Max(value - step, goal);
}

struct V3 {
  float x = 0, y = 0, z = 0;
  constexpr V3 operator+(V3 b) const { return {x + b.x, y + b.y, z + b.z}; }
  constexpr V3 operator-(V3 b) const { return {x - b.x, y - b.y, z - b.z}; }
  constexpr V3 operator*(float s) const { return {x * s, y * s, z * s}; }
  constexpr V3 operator-() const { return {-x, -y, -z}; }
  constexpr V3& operator+=(V3 b) { return *this = *this + b; }
  constexpr V3& operator-=(V3 b) { return *this = *this - b; }
  constexpr bool operator==(const V3&) const = default;
};
constexpr V3 kUp{0, 1, 0};

constexpr float Dot(V3 a, V3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr V3 Cross(V3 a, V3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }
constexpr V3 Lerp(V3 a, V3 b, float t) { return a + (b - a) * t; }
inline float Length(V3 a) { return std::sqrt(Dot(a, a)); }
inline V3 Normal(V3 a, V3 otherwise = {0, 0, 1}) {
  float length = Length(a);
  return length > 1e-6f ? a * (1 / length) : otherwise;
}
// What is left of a vector in the plane of a normal.
constexpr V3 Flat(V3 a, V3 normal) { return a - normal * Dot(a, normal); }

float Sin(float radians);
inline float Cos(float radians) { return Sin(radians + kPi / 2); }
float Atan2(float y, float x);

inline V3 Rotate(V3 v, V3 axis, float radians) {
  float s = Sin(radians), c = Cos(radians);
  return v * c + Cross(axis, v) * s + axis * (Dot(axis, v) * (1 - c));
}
// From one direction to another around an axis, -pi to pi; positive to the right when the axis points up.
inline float AngleAround(V3 from, V3 to, V3 axis) { return Atan2(Dot(axis, Cross(from, to)), Dot(from, to)); }

struct Q4 {
  float x = 0, y = 0, z = 0, w = 1;
};
// A pose that looks along `forward` with `up` above.
Q4 LookAlong(V3 forward, V3 up);
V3 Forward(Q4 q);
V3 Up(Q4 q);
Q4 Slerp(Q4 a, Q4 b, float t);
// Degrees around the world's axes: z first, then x, then y.
V3 EulerOf(V3 forward, V3 up);

// A small random generator whose state lies in the world.
struct Pcg {
  uint64_t state = 0;
  uint32_t Next() {
    uint64_t old = state;
    state = old * 6364136223846793005ull + 1442695040888963407ull;
    auto mixed = static_cast<uint32_t>(((old >> 18) ^ old) >> 27);
    auto turn = static_cast<uint32_t>(old >> 59);
    return (mixed >> turn) | (mixed << ((32 - turn) & 31));
  }
  int Below(int count) { return count > 0 ? static_cast<int>(Next() % static_cast<uint32_t>(count)) : 0; }
  float Unit() { return static_cast<float>(Next() >> 8) * (1.0f / 16777216); }
  float Between(float low, float high) { return low + (high - low) * Unit(); }
};

}  // namespace sim
