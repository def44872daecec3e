/*
 * Sizes and places the children of rows, columns and grids below each canvas. LayoutAll walks down
 * from every canvas until it meets an object with a running layout component, and hands that whole
 * subtree to LayoutTree. There FitSizes works from the leaves up and ArrangeTree from the top
 * down, as preferred sizes depend on the children and the room depends on the parent. The groups
 * answer both passes with PreferredSize and Arrange, which go through ForEachChild and so agree on
 * which children count.
 */
#include "engine/Layout.h"

#include <algorithm>

#include "engine/Text.h"

namespace engine {

namespace {

// Calls `call` for each child that a layout arranges.
template <class F>
void ForEachChild(const Component& group, F call) {
  // Left out are inactive children, those without a rectangle, and those whose LayoutElement says
  // ignoreLayout. A child without that component takes part.
  for (Transform* child : group.GetTransform().Children()) {
    if (!child->Owner().ActiveSelf() || !child->AsRect()) continue;
    auto* element = child->Owner().GetComponent<LayoutElement>();
    if (!element || !element->ignoreLayout) call(*child->AsRect());
  }
}
int CountChildren(const Component& group) {
  int count = 0;
  ForEachChild(group, [&](RectTransform&) { ++count; });
  return count;
}

// Places a child; `left` and `top` count from the parent's upper left corner.
void Place(RectTransform& child, float left, float top, Vector2 size) {
  // With both anchors in one point, sizeDelta is the size itself and the position counts from the
  // parent's upper left corner.
  child.SetAnchorMin({0, 1});
  child.SetAnchorMax({0, 1});
  child.SetSizeDelta(size);
  // The position is that of the pivot, and y grows upwards. Left 10, top 20, size 100 by 40 and a
  // pivot in the middle give x = 10 + 50 = 60 and y = -20 - 20 = -40.
  child.SetAnchoredPosition({left + size.x * child.Pivot().x, -top - size.y * (1 - child.Pivot().y)});
}

// Reads the alignment as a number that counts row by row, three to a row. 5 gives column 2 and row
// 1, so Column returns 1 (right) and Row 0.5 (middle).
float Column(TextAlign alignment) { return static_cast<float>(static_cast<int>(alignment) % 3) * 0.5f; }
float Row(TextAlign alignment) { return static_cast<float>(static_cast<int>(alignment) / 3) * 0.5f; }

template <class F>
void ForEachShownChild(const SceneObject& object, F call) {
  for (Transform* child : object.GetTransform().Children())
    if (child->Owner().ActiveSelf()) call(child->Owner());
}

void FitSizes(SceneObject& object) {
  // Children first: the size wanted below may be made up of theirs.
  ForEachShownChild(object, FitSizes);
  RectTransform* rect = object.GetRect();
  auto* fitter = rect ? object.GetComponent<ContentSizeFitter>() : nullptr;
  if (!fitter || !fitter->IsRunning()) return;
  // Starts from the present size, so a direction that is not fitted keeps it.
  Vector2 size = rect->Size(), wanted = ui::PreferredSize(*rect);
  if (fitter->fitWidth) size.x = wanted.x;
  if (fitter->fitHeight) size.y = wanted.y;
  rect->SetSize(size);
}

void ArrangeTree(SceneObject& object) {
  auto* group = object.GetRect() ? object.GetComponent<LayoutGroup>() : nullptr;
  // The parent goes first, because Arrange sets the sizes that the children's own groups then take
  // as their room.
  if (group && group->IsRunning()) group->Arrange();
  ForEachShownChild(object, ArrangeTree);
}

// Sizes are found from the innermost objects outwards, then places from the outermost inwards.
void LayoutTree(SceneObject& object) {
  FitSizes(object);
  ArrangeTree(object);
}

// The role is set by the constructors of LayoutGroup and ContentSizeFitter. A LayoutElement does
// not set it, so alone it starts no layout.
bool NeedsLayout(const SceneObject& object) {
  for (Component* component : object.Components())
    if (component->uiRole == UiRole::Layout && component->IsRunning()) return true;
  return false;
}

void FindLayouts(SceneObject& object) {
  // Stops at the outermost layout. LayoutTree covers everything below it, so going on would
  // arrange inner groups twice.
  if (NeedsLayout(object)) return LayoutTree(object);
  for (Transform* child : object.GetTransform().Children())
    if (child->Owner().ActiveSelf()) FindLayouts(child->Owner());
}

}  // namespace

// Without a group, and without a graphic that asks for something, the present size is the answer.
Vector2 ui::PreferredSize(RectTransform& rect) {
  SceneObject& object = rect.Owner();
  Vector2 size = rect.Size();
  // The group comes before the graphic, so a picture behind a row does not decide the row's size.
  if (auto* group = object.GetComponent<LayoutGroup>())
    size = group->PreferredSize();
  else if (auto* graphic = object.GetComponent<Graphic>(); graphic && graphic->PreferredSize() != Vector2{})
    size = graphic->PreferredSize();
  // Each direction is overridden by itself: a text of 80 by 20 with preferredWidth 120 and
  // preferredHeight 0 wants 120 by 20.
  if (auto* element = object.GetComponent<LayoutElement>()) {
    if (element->preferredWidth > 0) size.x = element->preferredWidth;
    if (element->preferredHeight > 0) size.y = element->preferredHeight;
  }
  return size;
}

Vector2 LinearLayoutGroup::PreferredSize() const {
  float along = 0, across = 0, gap = 0;
  ForEachChild(*this, [&](RectTransform& child) {
    Vector2 own = child.Size(), wanted = ui::PreferredSize(child);
    Vector2 size{controlWidth ? wanted.x : own.x, controlHeight ? wanted.y : own.y};
    // The exchange yields 0 for the first child and the spacing from then on. Three children of 50
    // with spacing 10 make 50 + 60 + 60 = 170.
    along += std::exchange(gap, spacing) + (IsVertical() ? size.y : size.x);
    across = std::max(across, IsVertical() ? size.x : size.y);
  });
  Vector2 edges{static_cast<float>(padding.left + padding.right), static_cast<float>(padding.top + padding.bottom)};
  return edges + (IsVertical() ? Vector2{across, along} : Vector2{along, across});
}

void LinearLayoutGroup::Arrange() {
  int count = CountChildren(*this);
  // Also keeps the division by the count below from meeting 0.
  if (count == 0) return;
  Vector2 room = GetTransform().AsRect()->Size(), wanted = PreferredSize();
  float inner[2] = {room.x - static_cast<float>(padding.left + padding.right),
                    room.y - static_cast<float>(padding.top + padding.bottom)};
  // The wanted size includes the padding, so the difference is the spare room. When it is
  // negative, a centred row sticks out equally on both sides.
  float left = static_cast<float>(padding.left) + (room.x - wanted.x) * Column(alignment);
  float top = static_cast<float>(padding.top) + (room.y - wanted.y) * Row(alignment);
  // Never below 0, so children are not shrunk when the room is too small. Room 300, wanted 240 and
  // three children give 20 each.
  float extra = std::max(0.0f, IsVertical() ? room.y - wanted.y : room.x - wanted.x) / static_cast<float>(count);
  bool share = IsVertical() ? expandHeight : expandWidth;
  // Sharing uses up the spare room, so the first child starts at the padding whatever the
  // alignment.
  if (share) (IsVertical() ? top : left) = static_cast<float>(IsVertical() ? padding.top : padding.left);
  ForEachChild(*this, [&](RectTransform& child) {
    Vector2 size = child.Size(), preferred = ui::PreferredSize(child);
    // Along the group's direction a controlled child gets its preferred size, and any extra comes
    // on top below. Across it, expanding fills the whole inner room.
    if (controlWidth) size.x = !IsVertical() || !expandWidth ? preferred.x : inner[0];
    if (controlHeight) size.y = IsVertical() || !expandHeight ? preferred.y : inner[1];
    // Without control, the enlarged size becomes the child's own. The next frame then wants the
    // full room, and extra is 0.
    if (share) (IsVertical() ? size.y : size.x) += extra;
    // Across the direction each child is aligned by itself, as their sizes differ.
    float x = IsVertical() ? static_cast<float>(padding.left) + (inner[0] - size.x) * Column(alignment) : left;
    float y = IsVertical() ? top : static_cast<float>(padding.top) + (inner[1] - size.y) * Row(alignment);
    Place(child, x, y, size);
    (IsVertical() ? top : left) += (IsVertical() ? size.y : size.x) + spacing;
  });
}

// The lines that so many cells fill, without a sum: content may name numbers that overflow it.
static int LinesOf(int inLine, int cells) { return cells / inLine + (cells % inLine > 0); }

// A fixed number of rows wins over columns: 7 cells in rows of 3 need 7 / 3 + 1 = 3 columns.
int GridLayoutGroup::Columns(int count) const {
  if (rows > 0) return LinesOf(rows, count);
  if (columns > 0) return columns;
  // One spacing is added because n cells have only n - 1 gaps. Width 320, cells of 100 and spacing
  // 10 make 330 / 110 = 3 columns.
  float room = GetTransform().AsRect()->Size().x - static_cast<float>(padding.left + padding.right) + spacing.x;
  // The small addition keeps rounding from losing a column that just fits. At least 1 is returned
  // here, as the result becomes a divisor.
  return std::clamp(static_cast<int>((room + 0.01f) / (cellSize.x + spacing.x)), 1, std::max(count, 1));
}
Vector2 GridLayoutGroup::PreferredSize() const {
  int count = CountChildren(*this), across = Columns(count);
  int down = rows > 0 ? rows : LinesOf(across, count);
  auto length = [](int cells, float cell, float gap) {
    // Takes off the gap after the last cell: 3 * 110 - 10 = 320. No cells have no gap to take off,
    // so their length is 0.
    return static_cast<float>(cells) * (cell + gap) - (cells > 0 ? gap : 0);
  };
  return {static_cast<float>(padding.left + padding.right) + length(across, cellSize.x, spacing.x),
          static_cast<float>(padding.top + padding.bottom) + length(down, cellSize.y, spacing.y)};
}
void GridLayoutGroup::Arrange() {
  // With fixed rows and no children this is 0, which does no harm: the division below then uses
  // rows.
  int across = Columns(CountChildren(*this)), i = 0;
  Vector2 room = GetTransform().AsRect()->Size(), wanted = PreferredSize();
  // Unlike a linear group, a grid larger than its room starts at the padding and sticks out to the
  // right and below.
  float left = static_cast<float>(padding.left) + std::max(0.0f, room.x - wanted.x) * Column(alignment);
  float top = static_cast<float>(padding.top) + std::max(0.0f, room.y - wanted.y) * Row(alignment);
  ForEachChild(*this, [&](RectTransform& child) {
    // Child 4 lands in column 2, row 0 with two rows, but in column 1, row 1 with three across.
    int column = rows > 0 ? i / rows : i % across, row = rows > 0 ? i % rows : i / across;
    Place(child, left + static_cast<float>(column) * (cellSize.x + spacing.x),
          top + static_cast<float>(row) * (cellSize.y + spacing.y), cellSize);
    ++i;
  });
}

void LayoutAll() {
  for (Canvas* canvas : Canvas::All()) FindLayouts(canvas->Owner());
}

void DescribeLayouts() {
  Describe<Padding>("Padding")
      .Field("left", &Padding::left)
      .Field("right", &Padding::right)
      .Field("top", &Padding::top)
      .Field("bottom", &Padding::bottom);
  Describe<LayoutElement>("LayoutElement", "Component")
      .Field("preferredWidth", &LayoutElement::preferredWidth)
      .Field("preferredHeight", &LayoutElement::preferredHeight)
      .Field("ignoreLayout", &LayoutElement::ignoreLayout);
  Describe<LayoutGroup>("LayoutGroup", "Component")
      .Field("padding", &LayoutGroup::padding)
      .Field("alignment", &LayoutGroup::alignment);
  Describe<LinearLayoutGroup>("LinearLayoutGroup", "LayoutGroup")
      .Field("spacing", &LinearLayoutGroup::spacing)
      .Field("controlWidth", &LinearLayoutGroup::controlWidth)
      .Field("controlHeight", &LinearLayoutGroup::controlHeight)
      .Field("expandWidth", &LinearLayoutGroup::expandWidth)
      .Field("expandHeight", &LinearLayoutGroup::expandHeight);
  // The two add no fields. They differ only in what IsVertical answers.
  Describe<HorizontalLayoutGroup>("HorizontalLayoutGroup", "LinearLayoutGroup");
  Describe<VerticalLayoutGroup>("VerticalLayoutGroup", "LinearLayoutGroup");
  // spacing is described again here because a grid has its own, with one gap for each direction.
  Describe<GridLayoutGroup>("GridLayoutGroup", "LayoutGroup")
      .Field("cellSize", &GridLayoutGroup::cellSize)
      .Field("spacing", &GridLayoutGroup::spacing)
      .Field("columns", &GridLayoutGroup::columns)
      .Field("rows", &GridLayoutGroup::rows);
  Describe<ContentSizeFitter>("ContentSizeFitter", "Component")
      .Field("fitWidth", &ContentSizeFitter::fitWidth)
      .Field("fitHeight", &ContentSizeFitter::fitHeight);
}

}  // namespace engine
