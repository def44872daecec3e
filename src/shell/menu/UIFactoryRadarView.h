// A radar chart: one axis for each value, and the area between them filled.
#pragma once

#include <array>

#include "engine/Ui.h"

class UIFactoryRadarView : public engine::Graphic {
 public:
  bool isFill = true;  // else a band from `fillPercent` of each value to the value
  float fillPercent = 0;
  std::vector<float> values;  // 1 reaches the edge of the rectangle
  float angleOffset = 0;      // degrees of the first axis, against the clock from the right
  bool useStateLine = false;  // lines along the axes
  engine::Color lineColor;
  float lineWidth = 0.5f, lineLength = 0.8f;  // in units of the canvas; as a share of the half size
  // What the values of a kart mean: 0 to 1 of these ranges.
  float minSpeed = 60, maxSpeed = 140, minAcc = 0, maxAcc = 70, minWeight = 100, maxWeight = 1000, operBase = 12;

  void SetValue(int index, float rate);
  void OnPopulateMesh(std::vector<engine::UiVertex>& quads) override;

  using Quad = std::array<engine::UiVertex, 4>;
  // The end of an axis, where its value is 1.
  engine::Vector2 GetPoint(engine::Vector2 halfSize, int i) const;
  static Quad GetQuad(const std::array<engine::Vector2, 4>& points);
  Quad GetLine(engine::Vector2 start, engine::Vector2 end) const;
};
