// The light on a course, which is baked into its colours: sun or moon, the shade under bridges, a pool around every
// lamp.
#pragma once

#include "CourseLand.h"

namespace pack {

class CourseLight {
 public:
  // `lamps` are those beside the road, from the look. Lamps of buildings come with their faces.
  CourseLight(const CoursePlan& plan, const CourseLand& land, std::vector<Lamp> lamps);

  // The colour of a face's corner in the light that falls there.
  // Alpha says how much of what covers the ground lies there too.
  Color Lit(const Face& face, Vector3 at) const;
  // Light of the lamps on moving things; alpha is the share of sun and sky that is left there.
  Color LampsAt(float x, float z) const;

 private:
  // Whether a bridge is met on the way up from a point, or passed at less than `beside` metres.
  bool IsUnderBridge(Vector3 at, Vector3 up, float beside = 0) const;
  // Alpha is the share that comes from lamps.
  Color LightAt(Vector3 at, Vector3 normal, bool indoors) const;

  const CoursePlan& plan_;
  const CourseLand& land_;
  std::vector<Lamp> lamps_;
  Vector3 sun_;  // towards it
  Color sunColor_, skyColor_, groundColor_, indoorColor_;
};

}  // namespace pack
