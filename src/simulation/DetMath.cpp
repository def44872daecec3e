/*
 * Approximates sine and arctangent with polynomials, and converts between directions, quaternions
 * and Euler angles. LookAlong packs a forward and an up direction into a quaternion, from which
 * Forward and Up read them back. No function keeps state, so they can be called in any order.
 */
#include "simulation/DetMath.h"

namespace sim {

float Sin(float radians) {
  // Into -pi/2 to pi/2, where the polynomial is good to the last bits of single precision.
  float turns = std::floor(radians * (1 / kPi) + 0.5f);
  // Pi is taken off in two parts, since the short first one loses less to rounding. For 3 radians
  // turns is 1 and x about -0.1416; the odd turn flips the sign, which gives 0.141.
  float x = (radians - turns * 3.140625f) - turns * 9.67653589793e-4f;
  float square = x * x;
  float value = x * (1 + square * (-1.6666654611e-1f +
                                   square * (8.3321608736e-3f + square * (-1.9515295891e-4f + square * 2.6e-6f))));
  return static_cast<int64_t>(turns) & 1 ? -value : value;
}

float Atan2(float y, float x) {
  float ax = Abs(x), ay = Abs(y), larger = Max(ax, ay);
  // Would otherwise divide zero by zero.
  if (larger == 0) return 0;
  float t = Min(ax, ay) / larger, square = t * t;
  float angle =
      t * (0.99997726f +
           square * (-0.33262347f +
                     square * (0.19354346f + square * (-0.11643287f + square * (0.05265332f - square * 0.01172120f)))));
  // The polynomial covers 0 to 45 degrees only; the rest is mirrored. For y = 2, x = -1 it gives
  // 0.464, then 1.107, then 2.034.
  if (ay > ax) angle = kPi / 2 - angle;
  if (x < 0) angle = kPi - angle;
  return y < 0 ? -angle : angle;
}

Q4 LookAlong(V3 forward, V3 up) {
  // `up` need not be at right angles to `forward`, as u is rebuilt from f and r. If the two are
  // parallel, r falls back to the x axis.
  V3 f = Normal(forward), r = Normal(Cross(up, f), {1, 0, 0}), u = Cross(f, r);
  float trace = r.x + u.y + f.z;
  if (trace > 0) {
    float s = std::sqrt(trace + 1) * 2;
    return {(u.z - f.y) / s, (f.x - r.z) / s, (r.y - u.x) / s, s / 4};
  }
  // With no positive trace w may be near zero, so the largest diagonal term picks a divisor that
  // is not.
  if (r.x > u.y && r.x > f.z) {
    float s = std::sqrt(1 + r.x - u.y - f.z) * 2;
    return {s / 4, (u.x + r.y) / s, (f.x + r.z) / s, (u.z - f.y) / s};
  }
  if (u.y > f.z) {
    float s = std::sqrt(1 + u.y - r.x - f.z) * 2;
    return {(u.x + r.y) / s, s / 4, (f.y + u.z) / s, (f.x - r.z) / s};
  }
  float s = std::sqrt(1 + f.z - r.x - u.y) * 2;
  return {(f.x + r.z) / s, (f.y + u.z) / s, s / 4, (r.y - u.x) / s};
}

V3 Forward(Q4 q) { return {2 * (q.x * q.z + q.w * q.y), 2 * (q.y * q.z - q.w * q.x), 1 - 2 * (q.x * q.x + q.y * q.y)}; }
V3 Up(Q4 q) { return {2 * (q.x * q.y - q.w * q.z), 1 - 2 * (q.x * q.x + q.z * q.z), 2 * (q.y * q.z + q.w * q.x)}; }

// A straight mix, made a unit again: between two samples of a drive that is as good as the great circle.
Q4 Slerp(Q4 a, Q4 b, float t) {
  // q and -q are the same rotation; the flip takes the shorter way.
  float sign = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w < 0 ? -1.0f : 1.0f;
  Q4 q{Lerp(a.x, b.x * sign, t), Lerp(a.y, b.y * sign, t), Lerp(a.z, b.z * sign, t), Lerp(a.w, b.w * sign, t)};
  float length = std::sqrt(q.x * q.x + q.y * q.y + q.z * q.z + q.w * q.w);
  if (length < 1e-6f) return a;
  return {q.x / length, q.y / length, q.z / length, q.w / length};
}

V3 EulerOf(V3 forward, V3 up) {
  V3 f = Normal(forward);
  // Pitch is positive when looking down.
  float yaw = Atan2(f.x, f.z), pitch = Atan2(-f.y, std::sqrt(f.x * f.x + f.z * f.z));
  V3 right = Cross(up, f), level = {Cos(yaw), 0, -Sin(yaw)}, upright = Cross(f, level);
  return {pitch * kRadToDeg, yaw * kRadToDeg, Atan2(Dot(right, upright), Dot(right, level)) * kRadToDeg};
}

}  // namespace sim
