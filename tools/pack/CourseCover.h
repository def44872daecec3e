// A picture of a course's ground from above: shades of all that stands there, rubber where karts drive, and dust blown
// onto the road.
#pragma once

#include <span>

#include "CourseFaces.h"
#include "ShownModels.h"

namespace pack {

// Triangles seen from one direction of light, to find out what is in the shade.
class LightView {
 public:
  // `towards` points to the light, the corners enclose what it can fall on, and `fine` is the resolution in metres.
  LightView(Vector3 towards, Vector3 low, Vector3 high, float fine);

  void Add(Vector3 a, Vector3 b, Vector3 c);
  // Metres between a point and what hides the light from it; 0 where the light arrives.
  float Above(Vector3 at) const;

 private:
  Vector3 ToView(Vector3 at) const { return {Dot(at, right_) / fine_, Dot(at, up_) / fine_, Dot(at, towards_)}; }

  Vector3 towards_, right_, up_;
  float fine_;
  int left_, bottom_, width_, height_;
  std::vector<float> nearest_;  // height of the triangle nearest to the light
};

class CourseCover {
 public:
  static constexpr float kPixel = 0.3f;  // metres

  // Covers the land between two corners. `faces` are the ground itself. Under clouds the sun throws no shades.
  CourseCover(const CoursePlan& plan, const CourseFaces& faces, Vector3 low, Vector3 high, bool isCloudy);

  // Adds a model that throws a shade.
  void Add(const ShownPart& shown);
  // Red, green and blue are multiplied with the ground's colour; alpha is the share of sunlight that arrives.
  std::vector<uint32_t> Paint(int width, int height) const;

 private:
  struct Triangle {
    Vector3 a, b, c;
  };
  // The ground below each pixel.
  struct Heights {
    int width, height;
    Vector3 low;
    std::vector<float> all;

    Heights(const LightView& ground, Vector3 low, int wide, int high);
    float At(int x, int y) const;
    Vector3 PointAt(int x, int y) const;
    float SlopeX(int x, int y) const;  // metres up on a metre
    float SlopeZ(int x, int y) const;
  };
  static constexpr float kSunFine = 0.12f;  // metres
  static constexpr int kSkyStep = 4;        // pixels between points where the sky is looked at: its shade is soft

  // The share of sunlight that arrives at a point of the ground.
  float SunAt(Vector3 at, float slopeX, float slopeZ, const LightView& sun) const;
  // The share of the sky that is seen from every so many pixels.
  std::vector<float> OpenSky(const Heights& heights, std::span<const LightView> sky) const;
  // Adds rubber, dust and snow to the road.
  void Wear(std::vector<Color>& colors, int width, int height, const LightView& ground) const;
  // A place on the road, so many metres from the nearest ice.
  Color WearAt(const Section& s, float along, float right, float toIce) const;

  const CoursePlan& plan_;
  Vector3 low_, high_, sun_;
  Color sunColor_, skyColor_;
  float fade_;                 // metres before the picture's edge over which shades end, where land goes on beyond it
  float bounced_;              // the part of the sky's light that arrives where no sky is visible
  std::optional<Color> dust_;  // none when the course has no dust
  std::vector<Triangle> ground_, things_;
};

}  // namespace pack
