// Strips that turn their broad side to the camera: lines through given points, and trails behind moving objects.
#pragma once

#include <span>
#include <vector>

#include "engine/Renderer.h"

namespace engine {

class RibbonRenderer : public LiveRenderer {
 public:
  float startWidth = 0.1f, endWidth = 0.1f;  // metres
  Color startColor, endColor;
  bool flat = false;  // lies flat on the ground instead of facing the camera

 protected:
  struct Station {
    Vector3 position;  // in the world
    float part;        // 0 at the start to 1 at the end
  };
  void WriteStations(const Camera& camera, Mesh& mesh, std::span<const Station> stations) const;
  Bounds Around(const Bounds& points) const;
};

class LineRenderer : public RibbonRenderer {
 public:
  std::vector<Vector3> positions;
  bool worldSpace = true;
  bool loop = false;  // joins the last point to the first

  Bounds WorldBounds() const override;
  void Write(const Camera& camera, Mesh& mesh) override;

 private:
  Vector3 Place(Vector3 position) const { return worldSpace ? position : GetTransform().TransformPoint(position); }
};

class TrailRenderer : public RibbonRenderer {
 public:
  float time = 1;            // seconds until a point of the trail vanishes
  float minDistance = 0.1f;  // metres between two points of the trail
  bool emitting = true;      // false lets the trail end

  void Clear() { places_.clear(); }
  // A hidden trail starts empty when it is shown again.
  void OnEnable() override;
  void LateUpdate() override;
  Bounds WorldBounds() const override;
  void Write(const Camera& camera, Mesh& mesh) override;

 private:
  struct Place {
    Vector3 position;
    float age;
  };
  std::vector<Place> places_;  // the oldest first; while emitting, the last one moves with the object
};

void DescribeRibbons();

}  // namespace engine
