/*
 * Does the arithmetic of vectors, springs, rotations and matrices. AngleAxis builds rotations from
 * half angles, Euler chains three of them with the quaternion product, and TRS turns a rotation
 * into matrix columns. The quaternion product and the matrix product both apply their right
 * operand first. Input without a usable direction or inverse falls back to zero or the identity.
 * Nothing is kept between calls: SmoothDamp leaves its velocity with the caller.
 */
#include "engine/Math.h"

namespace engine {

Vector2 Vector2::Normalized() const {
  float length = Length();
  return length > 1e-5f ? *this / length : Vector2{};
}

// Lengths up to 1e-5 count as zero too. LookRotation relies on that: it compares the result with
// exact zero.
Vector3 Vector3::Normalized() const {
  float length = Length();
  return length > 1e-5f ? *this / length : Vector3{};
}

float Angle(Vector3 from, Vector3 to) {
  float lengths = std::sqrt(from.LengthSquared() * to.LengthSquared());
  if (lengths < 1e-15f) return 0;
  // Rounding can push the cosine slightly past 1, where acos gives NaN; hence the clamp.
  return std::acos(std::clamp(Dot(from, to) / lengths, -1.0f, 1.0f)) * kRadToDeg;
}

Vector3 MoveTowards(Vector3 current, Vector3 target, float maxStep) {
  Vector3 way = target - current;
  float length = way.Length();
  // Landing exactly on the target avoids creeping around it. The test for length 0 matters with a
  // negative maxStep, which moves away from the target and would otherwise divide by zero.
  return length <= maxStep || length == 0 ? target : current + way * (maxStep / length);
}

namespace {
// The share of the distance that is left after one step of a critically damped spring.
float SpringDecay(float omega, float deltaTime) {
  // Approximates exp(-x) by a fraction that stays within 0 to 1 for any x from 0 up, so long
  // frames cannot make the spring explode. For x = 1 it gives 0.3683; the exact value is 0.3679.
  float x = omega * deltaTime;
  return 1.0f / (1.0f + x + 0.48f * x * x + 0.235f * x * x * x);
}
}  // namespace

float SmoothDamp(float current, float target, float& velocity, float smoothTime, float maxSpeed, float deltaTime) {
  if (deltaTime <= 0) return current;
  smoothTime = std::max(0.0001f, smoothTime);
  float omega = 2.0f / smoothTime;
  float decay = SpringDecay(omega, deltaTime);
  float maxChange = maxSpeed * smoothTime;
  float change = std::clamp(current - target, -maxChange, maxChange);
  // This must be computed before the velocity is overwritten, since the result needs it too. From
  // 10 towards 0 at rest, with smoothTime 0.5, a step of 0.1 and ample maxSpeed: omega 4, decay
  // 0.670, held 4, velocity -10.7, result 9.38.
  float held = (velocity + omega * change) * deltaTime;
  velocity = (velocity - omega * held) * decay;
  float result = current - change + (change + held) * decay;
  // The step went past the target: stop there, or the spring would swing back.
  if ((target - current > 0) == (result > target)) {
    velocity = 0;
    return target;
  }
  return result;
}

Vector3 SmoothDamp(Vector3 current, Vector3 target, Vector3& velocity, float smoothTime, float maxSpeed,
                   float deltaTime) {
  if (deltaTime <= 0) return current;
  smoothTime = std::max(0.0001f, smoothTime);
  float omega = 2.0f / smoothTime;
  float decay = SpringDecay(omega, deltaTime);
  Vector3 change = current - target;
  float maxChange = maxSpeed * smoothTime;
  // Shortened as a whole, not axis by axis, so that a capped movement keeps its direction.
  if (change.Length() > maxChange) change = change.Normalized() * maxChange;
  Vector3 held = (velocity + change * omega) * deltaTime;
  velocity = (velocity - held * omega) * decay;
  Vector3 result = current - change + (change + held) * decay;
  // Past the target means that the rest of the way and the overshoot point the same way.
  if (Dot(target - current, result - target) > 0) {
    velocity = {};
    return target;
  }
  return result;
}

uint32_t Color::Packed() const {
  // Adding 0.5 rounds to the nearest step: 0.5 becomes 128, and 1 stays 255.
  auto byte = [](float v) { return static_cast<uint32_t>(Clamp01(v) * 255.0f + 0.5f); };
  return byte(r) | byte(g) << 8 | byte(b) << 16 | byte(a) << 24;
}

Quaternion operator*(Quaternion a, Quaternion b) {
  return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
          a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}

// Rotates without building a matrix. It expects a unit quaternion; any other length distorts the
// vector.
Vector3 operator*(Quaternion q, Vector3 v) {
  Vector3 axis{q.x, q.y, q.z};
  Vector3 t = Cross(axis, v) * 2.0f;
  return v + t * q.w + Cross(axis, t);
}

Quaternion Quaternion::AngleAxis(float degrees, Vector3 axis) {
  axis = axis.Normalized();
  float half = degrees * kDegToRad * 0.5f;
  float s = std::sin(half);
  return {axis.x * s, axis.y * s, axis.z * s, std::cos(half)};
}

Quaternion Quaternion::Euler(Vector3 degrees) {
  return AngleAxis(degrees.y, kUp) * AngleAxis(degrees.x, kRight) * AngleAxis(degrees.z, kForward);
}

Vector3 Quaternion::EulerAngles() const {
  Quaternion q = Normalized();
  // Rounding may carry the sine beyond 1, which asin cannot take.
  float sinX = std::clamp(2.0f * (q.w * q.x - q.y * q.z), -1.0f, 1.0f);
  Vector3 angles;
  if (std::abs(sinX) > 0.99999f) {  // looking straight up or down: y gets the turn of z too
    angles.x = std::copysign(90.0f, sinX);
    angles.y = std::atan2(2.0f * (q.w * q.y - q.x * q.z), 1.0f - 2.0f * (q.y * q.y + q.z * q.z)) * kRadToDeg;
  } else {
    angles.x = std::asin(sinX) * kRadToDeg;
    angles.y = std::atan2(2.0f * (q.w * q.y + q.x * q.z), 1.0f - 2.0f * (q.x * q.x + q.y * q.y)) * kRadToDeg;
    angles.z = std::atan2(2.0f * (q.w * q.z + q.x * q.y), 1.0f - 2.0f * (q.x * q.x + q.z * q.z)) * kRadToDeg;
  }
  // Adding 360 to a tiny negative angle such as -0.000001 rounds to 360 itself, which is outside
  // the promised range, so that case becomes 0.
  auto positive = [](float a) { return a < 0 ? (a + 360.0f >= 360.0f ? 0.0f : a + 360.0f) : a; };
  return {positive(angles.x), positive(angles.y), positive(angles.z)};
}

Quaternion Quaternion::LookRotation(Vector3 forward, Vector3 up) {
  Vector3 f = forward.Normalized();
  if (f == Vector3{}) return {};
  Vector3 r = Cross(up, f).Normalized();
  // `up` runs along `forward` and gives no sideways axis, so the shortest turn from kForward is
  // taken.
  if (r == Vector3{}) return FromTo(kForward, f);
  Vector3 u = Cross(f, r);
  // r, u and f are the columns of a rotation matrix. The four cases pick a large quaternion
  // component to divide by, so s stays well away from 0. Looking along -z gives r = (-1, 0, 0), u
  // = (0, 1, 0) and trace -1; the y case has s = 4 and yields (0, 1, 0, 0), a half turn.
  float trace = r.x + u.y + f.z;
  if (trace > 0) {
    float s = std::sqrt(trace + 1.0f) * 2.0f;
    return {(u.z - f.y) / s, (f.x - r.z) / s, (r.y - u.x) / s, 0.25f * s};
  }
  if (r.x > u.y && r.x > f.z) {
    float s = std::sqrt(1.0f + r.x - u.y - f.z) * 2.0f;
    return {0.25f * s, (u.x + r.y) / s, (f.x + r.z) / s, (u.z - f.y) / s};
  }
  if (u.y > f.z) {
    float s = std::sqrt(1.0f + u.y - r.x - f.z) * 2.0f;
    return {(u.x + r.y) / s, 0.25f * s, (f.y + u.z) / s, (f.x - r.z) / s};
  }
  float s = std::sqrt(1.0f + f.z - r.x - u.y) * 2.0f;
  return {(f.x + r.z) / s, (f.y + u.z) / s, 0.25f * s, (r.y - u.x) / s};
}

Quaternion Quaternion::FromTo(Vector3 from, Vector3 to) {
  from = from.Normalized();
  to = to.Normalized();
  float cosine = Dot(from, to);
  // For opposite directions both the cross product and 1 + cosine vanish. Any axis at right angles
  // will do; kUp steps in where `from` lies close to kRight.
  if (cosine < -0.99999f) {
    Vector3 axis = Cross(std::abs(from.x) < 0.9f ? kRight : kUp, from);
    return AngleAxis(180.0f, axis);
  }
  Vector3 axis = Cross(from, to);
  // Normalising (sin, 1 + cos) halves the angle. From kRight to kUp this is (0, 0, 1, 1) before
  // scaling: 90 degrees about z.
  return Quaternion{axis.x, axis.y, axis.z, 1.0f + cosine}.Normalized();
}

Quaternion Quaternion::Normalized() const {
  float length = std::sqrt(Dot(*this, *this));
  return length > 1e-10f ? Quaternion{x / length, y / length, z / length, w / length} : Quaternion{};
}

Quaternion LerpUnclamped(Quaternion a, Quaternion b, float t) {
  // q and -q are the same rotation; flipping the sign picks the nearer of the two.
  float sign = Dot(a, b) < 0 ? -1.0f : 1.0f;
  float s = 1.0f - t;
  t *= sign;
  return Quaternion{a.x * s + b.x * t, a.y * s + b.y * t, a.z * s + b.z * t, a.w * s + b.w * t}.Normalized();
}

Quaternion Lerp(Quaternion a, Quaternion b, float t) { return LerpUnclamped(a, b, Clamp01(t)); }

Quaternion Slerp(Quaternion a, Quaternion b, float t) {
  t = Clamp01(t);
  float cosine = Dot(a, b);
  if (cosine < 0) {
    b = {-b.x, -b.y, -b.z, -b.w};
    cosine = -cosine;
  }
  // sin(angle) nears 0 here and the divisions below would lose precision; over so small an arc a
  // straight blend hardly differs.
  if (cosine > 0.9995f) return LerpUnclamped(a, b, t);
  float angle = std::acos(cosine);
  float s = std::sin((1.0f - t) * angle) / std::sin(angle);
  float u = std::sin(t * angle) / std::sin(angle);
  return {a.x * s + b.x * u, a.y * s + b.y * u, a.z * s + b.z * u, a.w * s + b.w * u};
}

float Angle(Quaternion a, Quaternion b) {
  float cosine = std::min(std::abs(Dot(a, b)), 1.0f);
  // The dot product is the cosine of half the angle, hence the 2. Differences below about 0.16
  // degrees are reported as 0.
  return cosine > 0.999999f ? 0 : 2.0f * std::acos(cosine) * kRadToDeg;
}

// Each column is a rotated axis times its scale, so scaling comes first, then turning, then
// moving. The quaternion must have unit length.
Matrix4 Matrix4::TRS(Vector3 p, Quaternion q, Vector3 s) {
  float xx = q.x * q.x, yy = q.y * q.y, zz = q.z * q.z;
  float xy = q.x * q.y, xz = q.x * q.z, yz = q.y * q.z, wx = q.w * q.x, wy = q.w * q.y, wz = q.w * q.z;
  return {{(1 - 2 * (yy + zz)) * s.x, 2 * (xy + wz) * s.x, 2 * (xz - wy) * s.x, 0,  //
           2 * (xy - wz) * s.y, (1 - 2 * (xx + zz)) * s.y, 2 * (yz + wx) * s.y, 0,  //
           2 * (xz + wy) * s.z, 2 * (yz - wx) * s.z, (1 - 2 * (xx + yy)) * s.z, 0,  //
           p.x, p.y, p.z, 1}};
}

Matrix4 Matrix4::Perspective(float fieldOfView, float aspect, float n, float f) {
  float scale = 1.0f / std::tan(fieldOfView * kDegToRad * 0.5f);
  // The lone 1 copies view z into w for the later division. With n = 1 and f = 3, z = 1 gives -1 /
  // 1 = -1 and z = 3 gives 3 / 3 = 1. The planes must differ.
  return {{scale / aspect, 0, 0, 0, 0, scale, 0, 0, 0, 0, (f + n) / (f - n), 1, 0, 0, -2 * f * n / (f - n), 0}};
}

Matrix4 Matrix4::Orthographic(float halfHeight, float aspect, float n, float f) {
  return {
      {1 / (halfHeight * aspect), 0, 0, 0, 0, 1 / halfHeight, 0, 0, 0, 0, 2 / (f - n), 0, 0, 0, -(f + n) / (f - n), 1}};
}

Vector4 Matrix4::operator*(Vector4 v) const {
  auto row = [&](int r) { return m[r] * v.x + m[r + 4] * v.y + m[r + 8] * v.z + m[r + 12] * v.w; };
  return {row(0), row(1), row(2), row(3)};
}

Matrix4 operator*(const Matrix4& a, const Matrix4& b) {
  Matrix4 result;
  for (int c = 0; c < 4; ++c)
    for (int r = 0; r < 4; ++r)
      result.m[c * 4 + r] = a.m[r] * b.m[c * 4] + a.m[4 + r] * b.m[c * 4 + 1] + a.m[8 + r] * b.m[c * 4 + 2] +
                            a.m[12 + r] * b.m[c * 4 + 3];
  return result;
}

Matrix4 Matrix4::Inverse() const {
  // Gauss-Jordan with row pivoting; a singular matrix gives the identity.
  double a[4][8] = {};
  for (int r = 0; r < 4; ++r) {
    for (int c = 0; c < 4; ++c) a[r][c] = m[c * 4 + r];
    a[r][4 + r] = 1;
  }
  for (int c = 0; c < 4; ++c) {
    // The largest entry of the column becomes the divisor, which limits rounding errors and finds
    // a usable row where the diagonal holds 0.
    int pivot = c;
    for (int r = c + 1; r < 4; ++r)
      if (std::abs(a[r][c]) > std::abs(a[pivot][c])) pivot = r;
    if (std::abs(a[pivot][c]) < 1e-30) return {};
    std::swap(a[pivot], a[c]);
    // Taken beforehand, because the loop overwrites a[c][c]; `factor` below is saved for the same
    // reason.
    double scale = 1.0 / a[c][c];
    for (double& v : a[c]) v *= scale;
    // Rows above are cleared as well as those below, so no back substitution is needed and the
    // right half ends up as the inverse.
    for (int r = 0; r < 4; ++r) {
      if (r == c) continue;
      double factor = a[r][c];
      for (int k = 0; k < 8; ++k) a[r][k] -= factor * a[c][k];
    }
  }
  Matrix4 result;
  for (int r = 0; r < 4; ++r)
    for (int c = 0; c < 4; ++c) result.m[c * 4 + r] = static_cast<float>(a[r][4 + c]);
  return result;
}

}  // namespace engine
