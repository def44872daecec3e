/*
 * Builds the mesh of a radar chart from quads. SetValue stores a share and marks the graphic
 * dirty; OnPopulateMesh then works out the whole shape again from the fields, with one quad
 * between each two neighbouring axes and, if wanted, a line along each axis.
 */
#include "menu/UIFactoryRadarView.h"

#include <cmath>

#include "engine/Types.h"

using namespace engine;

void UIFactoryRadarView::SetValue(int index, float rate) {
  if (index < 0 || index >= static_cast<int>(values.size())) return;
  values[static_cast<size_t>(index)] = rate;
  SetAllDirty();
}

Vector2 UIFactoryRadarView::GetPoint(Vector2 halfSize, int i) const {
  // Six values stand 60 degrees apart: with no offset and a half size of 100 by 100, axis 1 ends
  // near (50, 86.6).
  float angle = (angleOffset + static_cast<float>(i) * (360 / static_cast<float>(values.size()))) * kDegToRad;
  return {halfSize.x * std::cos(angle), halfSize.y * std::sin(angle)};
}

static UIFactoryRadarView::Quad MakeQuad(const std::array<Vector2, 4>& points, uint32_t color) {
  static constexpr Vector2 kCorners[] = {{0, 0}, {0, 1}, {1, 0}, {1, 1}};
  UIFactoryRadarView::Quad quad;
  for (size_t i = 0; i < 4; ++i) quad[i] = {{points[i].x, points[i].y, 0}, color, kCorners[i]};
  return quad;
}

UIFactoryRadarView::Quad UIFactoryRadarView::GetQuad(const std::array<Vector2, 4>& points) {
  constexpr uint32_t kOwnColor = 0xffffffff;  // of the graphic
  return MakeQuad(points, kOwnColor);
}

UIFactoryRadarView::Quad UIFactoryRadarView::GetLine(Vector2 start, Vector2 end) const {
  Vector2 way = end - start;
  // At right angles to the line: for a way of (3, 4) this is (0.8, -0.6). A level line is handled
  // apart, as it would divide by zero.
  Vector2 side = way.y != 0 ? Vector2{1, -way.x / way.y}.Normalized() : Vector2{0, 1};
  Vector2 off = side * (lineWidth * 0.5f);
  // Clearing the lowest bit keeps a white line from equalling kOwnColor, which stands for the
  // graphic's colour.
  return MakeQuad({start + off, end + off, end - off, start - off}, lineColor.Packed() & 0xfffffffe);
}

void UIFactoryRadarView::OnPopulateMesh(std::vector<UiVertex>& quads) {
  RectTransform* place = Owner().GetRect();
  if (!place) return;
  auto add = [&](const Quad& quad) { quads.insert(quads.end(), quad.begin(), quad.end()); };
  Vector2 half = place->Size() * 0.5f;
  // At 0 the two inner corners meet in the centre and the quad becomes a triangle. Otherwise a
  // fillPercent of 0.8 and a value of 0.5 give a band from 0.4 to 0.5.
  const float inner = isFill ? 0 : fillPercent;
  const int count = static_cast<int>(values.size());
  auto outer = [&](int i) { return GetPoint(half, i) * values[static_cast<size_t>(i)]; };
  for (int i = 0; i < count; ++i) {
    const int next = (i + 1) % count;
    add(GetQuad({outer(i), outer(i) * inner, outer(next) * inner, outer(next)}));
    if (!useStateLine) continue;
    // A line is added after the quads on both its sides, so that neither covers it. Axis 0 also
    // borders on the last quad and therefore waits for the last round.
    if (i != 0) add(GetLine({}, GetPoint(half, i) * lineLength));
    if (next == 0) add(GetLine({}, GetPoint(half, 0) * lineLength));
  }
}

static void DescribeRadar() {
  using R = UIFactoryRadarView;
  Describe<R>("UIFactoryRadarView", "Graphic")
      .Field("isFill", &R::isFill)
      .Field("fillPercent", &R::fillPercent)
      .Field("values", &R::values)
      .Field("angleOffset", &R::angleOffset)
      .Field("useStateLine", &R::useStateLine)
      .Field("lineColor", &R::lineColor)
      .Field("lineWidth", &R::lineWidth)
      .Field("lineLength", &R::lineLength)
      .Field("minSpeed", &R::minSpeed)
      .Field("maxSpeed", &R::maxSpeed)
      .Field("minAcc", &R::minAcc)
      .Field("maxAcc", &R::maxAcc)
      .Field("minWeight", &R::minWeight)
      .Field("maxWeight", &R::maxWeight)
      .Field("operBase", &R::operBase)
      .Operation("SetValue", &R::SetValue);
}
static const engine::Description radar(&DescribeRadar);
