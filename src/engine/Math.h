// Vectors, rotations, colours and matrices. Left-handed: x right, y up, z forward; metres and degrees.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace engine {

inline constexpr float kPi = 3.14159265358979f;
inline constexpr float kDegToRad = kPi / 180.0f;
inline constexpr float kRadToDeg = 180.0f / kPi;

inline float Clamp01(float value) { return value < 0 ? 0 : value > 1 ? 1 : value; }
inline float Lerp(float a, float b, float t) { return a + (b - a) * Clamp01(t); }
inline float MoveTowards(float current, float target, float maxStep) {
  return std::abs(target - current) <= maxStep ? target : current + std::copysign(maxStep, target - current);
}
inline float Repeat(float t, float length) { return t - std::floor(t / length) * length; }
inline float DeltaAngle(float from, float to) {
  float delta = Repeat(to - from, 360.0f);
  return delta > 180.0f ? delta - 360.0f : delta;
}
// Critically damped spring towards `target`. The caller keeps `velocity` from one call to the next.
float SmoothDamp(float current, float target, float& velocity, float smoothTime, float maxSpeed, float deltaTime);

struct Vector2 {
  float x = 0, y = 0;
  friend Vector2 operator+(Vector2 a, Vector2 b) { return {a.x + b.x, a.y + b.y}; }
  friend Vector2 operator-(Vector2 a, Vector2 b) { return {a.x - b.x, a.y - b.y}; }
  friend Vector2 operator*(Vector2 a, Vector2 b) { return {a.x * b.x, a.y * b.y}; }
  friend Vector2 operator*(Vector2 a, float s) { return {a.x * s, a.y * s}; }
  friend Vector2 operator/(Vector2 a, float s) { return {a.x / s, a.y / s}; }
  friend Vector2 operator-(Vector2 a) { return {-a.x, -a.y}; }
  Vector2& operator+=(Vector2 b) { return *this = *this + b; }
  Vector2& operator-=(Vector2 b) { return *this = *this - b; }
  bool operator==(const Vector2&) const = default;
  float Length() const { return std::sqrt(x * x + y * y); }
  Vector2 Normalized() const;
};
inline float Dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
inline Vector2 Lerp(Vector2 a, Vector2 b, float t) { return a + (b - a) * Clamp01(t); }

struct Vector3 {
  float x = 0, y = 0, z = 0;
  friend Vector3 operator+(Vector3 a, Vector3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
  friend Vector3 operator-(Vector3 a, Vector3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
  friend Vector3 operator*(Vector3 a, Vector3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
  friend Vector3 operator*(Vector3 a, float s) { return {a.x * s, a.y * s, a.z * s}; }
  friend Vector3 operator*(float s, Vector3 a) { return a * s; }
  friend Vector3 operator/(Vector3 a, float s) { return {a.x / s, a.y / s, a.z / s}; }
  friend Vector3 operator-(Vector3 a) { return {-a.x, -a.y, -a.z}; }
  Vector3& operator+=(Vector3 b) { return *this = *this + b; }
  Vector3& operator-=(Vector3 b) { return *this = *this - b; }
  Vector3& operator*=(float s) { return *this = *this * s; }
  // Compares exactly. To ask for "the same place" use Near.
  bool operator==(const Vector3&) const = default;
  float Length() const { return std::sqrt(x * x + y * y + z * z); }
  float LengthSquared() const { return x * x + y * y + z * z; }
  // Gives zero for the zero vector.
  Vector3 Normalized() const;
  Vector2 XY() const { return {x, y}; }
};
inline constexpr Vector3 kRight{1, 0, 0}, kUp{0, 1, 0}, kForward{0, 0, 1}, kOne{1, 1, 1};
inline float Dot(Vector3 a, Vector3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
inline Vector3 Cross(Vector3 a, Vector3 b) {
  return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline Vector3 Lerp(Vector3 a, Vector3 b, float t) { return a + (b - a) * Clamp01(t); }
inline float Distance(Vector3 a, Vector3 b) { return (a - b).Length(); }
inline bool Near(Vector3 a, Vector3 b) { return (a - b).LengthSquared() < 1e-10f; }
// Degrees, 0 to 180.
float Angle(Vector3 from, Vector3 to);
Vector3 MoveTowards(Vector3 current, Vector3 target, float maxStep);
Vector3 SmoothDamp(Vector3 current, Vector3 target, Vector3& velocity, float smoothTime, float maxSpeed,
                   float deltaTime);

struct Vector4 {
  float x = 0, y = 0, z = 0, w = 0;
  bool operator==(const Vector4&) const = default;
};

struct Color {
  float r = 1, g = 1, b = 1, a = 1;
  bool operator==(const Color&) const = default;
  friend Color operator*(Color c, Color d) { return {c.r * d.r, c.g * d.g, c.b * d.b, c.a * d.a}; }
  // Red in the lowest byte, as vertex buffers hold it.
  uint32_t Packed() const;
};
inline Color Lerp(Color a, Color b, float t) {
  t = Clamp01(t);
  return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a + (b.a - a.a) * t};
}

struct Quaternion {
  float x = 0, y = 0, z = 0, w = 1;
  bool operator==(const Quaternion&) const = default;

  // Degrees about the world axes, applied z, then x, then y.
  static Quaternion Euler(Vector3 degrees);
  static Quaternion Euler(float x, float y, float z) { return Euler(Vector3{x, y, z}); }
  static Quaternion AngleAxis(float degrees, Vector3 axis);
  static Quaternion LookRotation(Vector3 forward, Vector3 up = kUp);
  static Quaternion FromTo(Vector3 from, Vector3 to);
  // Each angle in [0, 360).
  Vector3 EulerAngles() const;
  Quaternion Normalized() const;
  Quaternion Inverse() const { return {-x, -y, -z, w}; }
  friend Quaternion operator*(Quaternion a, Quaternion b);
  friend Vector3 operator*(Quaternion q, Vector3 v);
};
inline float Dot(Quaternion a, Quaternion b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }
// All take the shorter arc. The Lerps normalise the result; LerpUnclamped goes on beyond 0 and 1.
Quaternion Slerp(Quaternion a, Quaternion b, float t);
Quaternion Lerp(Quaternion a, Quaternion b, float t);
Quaternion LerpUnclamped(Quaternion a, Quaternion b, float t);
float Angle(Quaternion a, Quaternion b);

// Column-major: m[column * 4 + row]; a point is a column vector.
struct Matrix4 {
  float m[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

  static Matrix4 TRS(Vector3 position, Quaternion rotation, Vector3 scale);
  // Vertical field of view in degrees; the view space looks along +z, depth goes to -1..1.
  static Matrix4 Perspective(float fieldOfView, float aspect, float nearPlane, float farPlane);
  static Matrix4 Orthographic(float halfHeight, float aspect, float nearPlane, float farPlane);
  Matrix4 Inverse() const;
  Vector4 operator*(Vector4 v) const;
  // Transforms a point (w = 1), without a perspective division.
  Vector3 Point(Vector3 p) const {
    return {m[0] * p.x + m[4] * p.y + m[8] * p.z + m[12], m[1] * p.x + m[5] * p.y + m[9] * p.z + m[13],
            m[2] * p.x + m[6] * p.y + m[10] * p.z + m[14]};
  }
  // Transforms a direction (w = 0): scaled, but not moved.
  Vector3 Direction(Vector3 d) const {
    return {m[0] * d.x + m[4] * d.y + m[8] * d.z, m[1] * d.x + m[5] * d.y + m[9] * d.z,
            m[2] * d.x + m[6] * d.y + m[10] * d.z};
  }
  Vector3 Translation() const { return {m[12], m[13], m[14]}; }
  friend Matrix4 operator*(const Matrix4& a, const Matrix4& b);
};

struct Rect {
  float x = 0, y = 0, width = 0, height = 0;
  bool operator==(const Rect&) const = default;
  float XMax() const { return x + width; }
  float YMax() const { return y + height; }
  Vector2 Min() const { return {x, y}; }
  Vector2 Size() const { return {width, height}; }
  Vector2 Center() const { return {x + width * 0.5f, y + height * 0.5f}; }
  // Points on the upper edges are outside.
  bool Contains(Vector2 p) const { return p.x >= x && p.x < x + width && p.y >= y && p.y < y + height; }
  // The common part; its width or height is 0 when there is none.
  Rect Overlap(Rect other) const {
    float left = std::max(x, other.x), bottom = std::max(y, other.y);
    return {left, bottom, std::max(0.0f, std::min(XMax(), other.XMax()) - left),
            std::max(0.0f, std::min(YMax(), other.YMax()) - bottom)};
  }
};

struct Bounds {
  Vector3 min, max;
  bool operator==(const Bounds&) const = default;
  Vector3 Center() const { return (min + max) * 0.5f; }
  Vector3 Size() const { return max - min; }
  void Add(Vector3 p) {
    min = {std::min(min.x, p.x), std::min(min.y, p.y), std::min(min.z, p.z)};
    max = {std::max(max.x, p.x), std::max(max.y, p.y), std::max(max.z, p.z)};
  }
};

struct Ray {
  Vector3 origin, direction;
};

}  // namespace engine
