// Rows, columns and grids that arrange their active children, once a frame before drawing.
#pragma once

#include "engine/Text.h"

namespace engine {

struct Padding {
  int left = 0, right = 0, top = 0, bottom = 0;
  bool operator==(const Padding&) const = default;
};

// Overrides the size that a layout gives this object. 0 or less: the graphic's preferred size.
class LayoutElement : public Component {
 public:
  float preferredWidth = 0, preferredHeight = 0;
  bool ignoreLayout = false;
};

class LayoutGroup : public Component {
 public:
  Padding padding;
  TextAlign alignment = TextAlign::UpperLeft;
  LayoutGroup() { uiRole = UiRole::Layout; }
  virtual void Arrange() = 0;
  virtual Vector2 PreferredSize() const = 0;
};

class LinearLayoutGroup : public LayoutGroup {
 public:
  float spacing = 0;
  bool controlWidth = false, controlHeight = false;  // sets children to their preferred size
  bool expandWidth = false, expandHeight = false;    // shares the remaining room among the children
  void Arrange() override;
  Vector2 PreferredSize() const override;
  virtual bool IsVertical() const = 0;
};
class HorizontalLayoutGroup : public LinearLayoutGroup {
  bool IsVertical() const override { return false; }
};
class VerticalLayoutGroup : public LinearLayoutGroup {
  bool IsVertical() const override { return true; }
};

class GridLayoutGroup : public LayoutGroup {
 public:
  Vector2 cellSize{100, 100}, spacing;
  int columns = 0;  // 0: as many as fit
  int rows = 0;     // 0: fills row after row; else fills columns of this many, one after the other
  void Arrange() override;
  Vector2 PreferredSize() const override;

 private:
  int Columns(int count) const;
};

// Gives the object the size that its layout or graphic prefers.
class ContentSizeFitter : public Component {
 public:
  bool fitWidth = false, fitHeight = true;
  ContentSizeFitter() { uiRole = UiRole::Layout; }
};

namespace ui {
// The size that the object's layout, text or picture asks for.
Vector2 PreferredSize(RectTransform& rect);
}  // namespace ui

void LayoutAll();
void DescribeLayouts();

}  // namespace engine
