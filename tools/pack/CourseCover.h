// What lies on the ground of a course, as a picture from above: the shades of all that stands there, the rubber where
// karts drive, patches on the road, and dust that the wind has blown onto it.
#pragma once

#include "CourseFaces.h"
#include "ShownModels.h"

namespace pack {

// Triangles as light sees them that comes from one direction.
class LightView {
 public:
  // Towards the light; what it falls on, between two corners; metres that it tells apart.
  LightView(Vector3 towards, Vector3 low, Vector3 high, float fine);

  void Add(Vector3 a, Vector3 b, Vector3 c);
  // How far above a point something hides it; 0 where light falls on it.
  float Above(Vector3 at) const;

 private:
  Vector3 ToView(Vector3 at) const { return {Dot(at, right_) / fine_, Dot(at, up_) / fine_, Dot(at, towards_)}; }

  Vector3 towards_, right_, up_;
  float fine_;
  int left_, bottom_, width_, height_;
  std::vector<float> nearest_;  // to the light
};

class CourseCover {
 public:
  static constexpr float kPixel = 0.3f;  // metres

  // Of the land between two corners. `faces` are the ground itself. Under clouds the sun throws no shades.
  CourseCover(const CoursePlan& plan, const CourseFaces& faces, Vector3 low, Vector3 high, bool isCloudy);

  // Something that throws a shade.
  void Add(const ShownPart& shown);
  // Red, green and blue change the colours of the ground, and alpha is how much sun there is.
  std::vector<uint32_t> Paint(int width, int height) const;

 private:
  struct Triangle {
    Vector3 a, b, c;
  };
  // What the light leaves of the ground's colour there, and in alpha how much sun.
  Color LightAt(Vector3 at, const LightView& sun, const std::vector<LightView>& sky) const;
  // Colours the road, seen from above.
  void Wear(std::vector<Color>& colors, int width, int height, const LightView& ground) const;
  Color WearAt(const Section& s, float along, float right) const;

  const CoursePlan& plan_;
  Vector3 low_, high_, sun_;
  Color sunColor_, skyColor_;
  std::optional<Color> dust_;  // over the road's own colour
  std::vector<Triangle> ground_, things_;
};

}  // namespace pack
