// Draws the edges of its object's mesh as lines. Meant for small meshes: each edge is compared with all others.
#pragma once

#include "engine/Renderer.h"

class WireFrameRenderHelper : public engine::LiveRenderer {
 public:
  struct Line {
    engine::Vector3 PointA, PointB, LineNormal;  // in the mesh; the normal is that of the face that has the edge
    engine::Vector3 side;                      // from the middle of the quad to its edge, unless it follows the camera
    bool innerLine = false;                    // between two faces that lie in one plane
    bool operator==(const Line& other) const;  // the same points, in either order
  };

  engine::Color LineColor;
  // All of these count as they are when the component starts.
  bool singleLine = true;  // lines of one pixel; otherwise quads of this width, in hundredths of a metre
  float LineWidth = 1;
  bool DynamicQuad = false;  // the quads go on turning to the camera
  bool CheckDir = false;     // leaves out the edges of faces that look away from the camera
  bool QuadOnly = false;     // leaves out inner lines

  std::vector<Line> LinesArray;
  void AddLine(Line line);

  void Start() override;
  void OnDestroy() override;
  engine::Bounds WorldBounds() const override;
  void Write(const engine::Camera& camera, engine::Mesh& mesh) override;

 private:
  struct Settings {
    bool single = true, turns = false, checksDirection = false, quadsOnly = false;
    float width = 0;  // metres
  } settings_;
};
