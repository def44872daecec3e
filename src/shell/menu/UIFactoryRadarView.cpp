#include "menu/UIFactoryRadarView.h"

#include <cmath>

#include "engine/Types.h"

using namespace engine;

void UIFactoryRadarView::SetValue(int index, float rate) {
  if (index < 0 || index >= static_cast<int>(values.size())) return;
  values[static_cast<size_t>(index)] = rate;
  SetAllDirty();
}

Vector2 UIFactoryRadarView::GetPoint(Vector2 halfSize, size_t axis) const {
  float angle = (angleOffset + static_cast<float>(axis) * (360 / static_cast<float>(values.size()))) * kDegToRad;
  return {halfSize.x * std::cos(angle), halfSize.y * std::sin(angle)};
}

static constexpr uint32_t kOwnColor = 0xffffffff;  // of the graphic

static void AddQuad(std::vector<UiVertex>& quads, const Vector2 (&points)[4], uint32_t color) {
  static constexpr Vector2 kCorners[] = {{0, 0}, {0, 1}, {1, 0}, {1, 1}};
  for (int i = 0; i < 4; ++i) quads.push_back({{points[i].x, points[i].y, 0}, color, kCorners[i]});
}

// From the middle.
void UIFactoryRadarView::AddLine(std::vector<UiVertex>& quads, Vector2 end) const {
  Vector2 side = end.y != 0 ? Vector2{1, -end.x / end.y}.Normalized() : Vector2{0, 1};
  Vector2 off = side * (lineWidth * 0.5f);
  AddQuad(quads, {off, end + off, end - off, Vector2{} - off}, lineColor.Packed() & 0xfffffffe);
}

void UIFactoryRadarView::OnPopulateMesh(std::vector<UiVertex>& quads) {
  RectTransform* place = Owner().GetRect();
  if (!place) return;
  Vector2 half = place->Size() * 0.5f;
  size_t count = values.size();
  for (size_t i = 0; i < count; ++i) {
    size_t next = (i + 1) % count;
    Vector2 outer = GetPoint(half, i) * values[i], outerNext = GetPoint(half, next) * values[next];
    float inner = isFill ? 0 : fillPercent;
    AddQuad(quads, {outer, outer * inner, outerNext * inner, outerNext}, kOwnColor);
    if (!useStateLine) continue;
    if (i != 0) AddLine(quads, GetPoint(half, i) * lineLength);
    if (next == 0) AddLine(quads, GetPoint(half, 0) * lineLength);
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
      .Field("operBase", &R::operBase);
}
static const engine::Description radar(&DescribeRadar);
