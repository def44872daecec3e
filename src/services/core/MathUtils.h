// Angles, hexadecimal numbers, colours, rectangles, chances and distances. Headings are compass angles: 0 along +z, 90
// along +x.
#pragma once

#include <string>
#include <vector>

#include "engine/Math.h"

// A fast approximate square root: exact for powers of four, else up to 6 per cent too large.
struct FastSqrt {
  static float Sqrt(float z);
};

struct MathUtils {
  static float WrapAngle(float angle);   // -180 to 180
  static float RoundAngle(float angle);  // 0 up to 360
  static float ClampAngle(float angle, float min, float max);
  static bool AngleFaceFront(float degree);
  static float DiffDegree(float a, float b);
  static float XZ2Degree(float dx, float dz);
  // The number of the sector that an angle lies in; the first sector is centred on 0.
  static int GetAngleStep(float angle, int num_step);
  static float GetShakeAngle(float time_pass, float cycle, float angle);

  static engine::Vector2 GetPosition(float x0, float y0, float angle, float distance);
  static float Distance(float x0, float y0, float x1, float y1);
  // Distance on the ground, ignoring height. Up to 6 per cent too large, like FastSqrt.
  static float Distance2D(engine::Vector3 pos1, engine::Vector3 pos2);
  static float Distance2D_Sq(engine::Vector3 pos1, engine::Vector3 pos2);
  static bool IsNearBy(engine::Vector3 pos1, engine::Vector3 pos2, float distance);
  static bool IsNearBy(float x0, float y0, float x1, float y1, float distance);
  static engine::Vector3 GetLerpPos(engine::Vector3 pos1, engine::Vector3 pos2, float time_pass, float speed);
  // A step of at most `dist` towards pos2 that stops `nearby` short of it.
  static engine::Vector3 GetDistancePos(engine::Vector3 pos1, engine::Vector3 pos2, float dist, float nearby);
  static int ModTo(int value, int mod) { return value - value % mod; }
  // `vertexs` holds x, y, x, y, ...
  static bool IsPointInPolygon(float x0, float y0, const std::vector<float>& vertexs);
  // Places on a circle, alternately to both sides of the starting angle.
  static std::vector<engine::Vector2> ForeachPosByAngle(float x0, float y0, float dist, float angle_start,
                                                        float angle_add, float angle_max_add);

  static int HexToDecimal(char ch);
  static char DecimalToHexChar(int num);
  static std::string DecimalToHex8(int num);
  static std::string DecimalToHex24(int num);
  static std::string DecimalToHex32(int num);
  static std::string IntToBinary(int val, int bits);
  // Red in the highest byte.
  static int ColorToInt(engine::Color c);
  static engine::Color IntToColor(int val);
  static engine::Color HexToColor(uint32_t val) { return IntToColor(static_cast<int>(val)); }

  // Turns the rectangle over, because texture coordinates count from the bottom and these pixels from the top.
  static engine::Rect ConvertToTexCoords(engine::Rect rect, int width, int height);
  static engine::Rect ConvertToPixels(engine::Rect rect, int width, int height, bool round);
  static engine::Rect MakePixelPerfect(engine::Rect rect);
  static engine::Rect MakePixelPerfect(engine::Rect rect, int width, int height);
  // The shift that brings a content rectangle into an area.
  static engine::Vector2 ConstrainRect(engine::Vector2 minRect, engine::Vector2 maxRect, engine::Vector2 minArea,
                                       engine::Vector2 maxArea);
  // Picks an index by weights in per cent. If they add up to less than 100, the rest gives -1.
  static int GetRandomIndex(const std::vector<int>& probs);
  static bool TestRand01(float prob);
};
