// Strips that turn their broad side to the camera: lines through given points, and trails behind what moves.
#pragma once

#include <span>
#include <vector>

#include "engine/Renderer.h"

namespace engine {

class RibbonRenderer : public LiveRenderer {
 public:
  float startWidth = 0.1f, endWidth = 0.1f;  // metres
  Color startColor, endColor;
  bool flat = false;  // lies on the ground: its broad side looks up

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
  bool loop = false;  // from the last point back to the first

  Bounds WorldBounds() const override;
  void Write(const Camera& camera, Mesh& mesh) override;

 private:
  Vector3 Place(Vector3 position) const { return worldSpace ? position : GetTransform().TransformPoint(position); }
};

class TrailRenderer : public RibbonRenderer {
 public:
  float time = 1;            // seconds that a place is remembered
  float minDistance = 0.1f;  // metres between two remembered places
  bool emitting = true;      // false lets the trail end

  void Clear() { places_.clear(); }
  // A hidden trail that is shown again begins anew.
  void OnEnable() override;
  void LateUpdate() override;
  Bounds WorldBounds() const override;
  void Write(const Camera& camera, Mesh& mesh) override;

 private:
  struct Place {
    Vector3 position;
    float age;
  };
  std::vector<Place> places_;  // the oldest first; the last one moves with the object while it emits
};

void DescribeRibbons();

}  // namespace engine
