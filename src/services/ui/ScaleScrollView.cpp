/*
 * Scales and stacks a row of overlapping cards so that one card stands out in front. Start derives
 * from the grid how much scale a card gains or loses per unit of movement, and Test makes the
 * cards and fills the parallel lists. At rest the scales follow from the distance to defaultIndex.
 * While a card is dragged, its callback passes the position of the content to Move, which derives
 * new scales from those at rest and then brings the largest card to the front.
 */
#include "ui/ScaleScrollView.h"

#include <algorithm>
#include <cmath>

#include "core/Log.h"
#include "engine/SceneLoading.h"

using namespace engine;

// Where the content may not be dragged any further, and where it comes back to.
static constexpr float kMostLeft = -6700, kLeftRest = -6000, kMostRight = 50;

// Signs are dropped, so a negative spacing, which makes cards overlap, shortens the distance: a
// cell of 300 with a spacing of -200 gives 100. With delScale 0.05 that is 0.0005 of scale per
// unit. The two widths must differ, or the division is by zero.
void CScaleScrollView::Start() {
  layoutContent = layoutGroup->GetTransform().AsRect();
  itemXDistence = std::abs(std::abs(layoutGroup->cellSize.x) - std::abs(layoutGroup->spacing.x));
  delScalePerXDis = delScale / itemXDistence;
}

void CScaleScrollView::Test() {
  Needed<SceneObject> model(resources::Load<SceneObject>("Prefab/GachaItem"));
  for (int i = 0; i < totalCount; ++i) {
    SceneObject* made = Instantiate(*model, &ScrollViewContent->GetTransform());
    made->name = std::to_string(i);
    made->GetTransform().SetLocalScale({1, 1, 1});
    auto* card = made->AddComponent<CDragOnCard>();
    card->scrollView = this;
    card->m_ScrollRect = ScrollRectObj;
    card->EndDragCallBack = [self = Ref<CScaleScrollView>(this)](DragPosition dir) { self->OnHandleInValid(dir); };
    card->OnDragCallBack = [self = Ref<CScaleScrollView>(this)](DragPosition) {
      self->Move(self->ScrollViewContent->GetTransform().LocalPosition().x);
    };
    auto* image = made->GetComponent<Image>();
    if (image) image->color = {darkColor, darkColor, darkColor, 1};
    GachaItem.push_back(made);
    GachaItemRectTransform.push_back(made->GetRect());
    // Added even when the card has no image, so that item i still belongs to card i.
    GachaItemImage.push_back(image);
    GachaItemDefaultScale.push_back(1);
    GachaItemRealTimeScale.push_back(1);
    GachaItemScales[i] = 1;
  }
  // The cards keep scale 1 and their order of creation until this wait is over; then card 0 comes
  // to the front.
  StartRoutine(closeLayoutGroup(0.1f, [self = Ref<CScaleScrollView>(this)] {
    self->defaultIndex = 0;
    self->SetDefaultDepthAndScale(0);
  }));
}

void CScaleScrollView::ClearData() {
  GachaItem.clear();
  GachaItemRectTransform.clear();
  GachaItemDefaultScale.clear();
  GachaItemRealTimeScale.clear();
  GachaItemScales.clear();
}

Routine CScaleScrollView::closeLayoutGroup(float seconds, std::function<void()> callback) {
  co_yield Seconds(seconds);
  if (callback) callback();
  co_yield nullptr;
}

// ---- bounds ----

bool CScaleScrollView::IsValidDrag(DragPosition dir) const {
  // Before Start there is no content to measure. Answering true here also keeps OnHandleInValid
  // from using the null reference.
  if (!layoutContent) return true;
  float x = layoutContent->AnchoredPosition().x;
  return !(dir == DragPosition::Left && x < kMostLeft) && !(dir == DragPosition::Right && x > kMostRight);
}

void CScaleScrollView::OnHandleInValid(DragPosition dir) {
  // The rest positions lie inside the limits: content dragged left beyond -6700 returns to -6000,
  // and content dragged right beyond 50 returns to 0.
  if (!IsValidDrag(dir)) layoutContent->SetAnchoredPosition({dir == DragPosition::Left ? kLeftRest : 0, 0});
}

// ---- sizes and order ----

void CScaleScrollView::SetScale(size_t card, float scale) {
  GachaItem[card]->GetTransform().SetLocalScale({scale, scale, 1});
}

// The card itself on top, under it those behind it up to the last, and at the bottom those before it.
void CScaleScrollView::StackAround(int index, int count) {
  // Places are given from the highest down, so a later move does not disturb those already given.
  // With 5 cards and index 2, cards 2, 3, 4, 1, 0 get places 4, 3, 2, 1, 0.
  int place = count - 1;
  auto put = [&](int card) { GachaItem[static_cast<size_t>(card)]->GetTransform().SetSiblingIndex(place--); };
  for (int card = index; card < count; ++card) put(card);
  for (int card = index - 1; card >= 0; --card) put(card);
}

void CScaleScrollView::SetDefaultDepthAndScale(int index) {
  int count = static_cast<int>(GachaItem.size());
  if (index < 0 || index >= count) return;
  StackAround(index, count);
  for (int i = 0; i < count; ++i) {
    // With delScale 0.05 the card at `index` gets 1 and one two places away 0.9. From 19 places on
    // the lower limit of 0.05 holds.
    float scale = std::max(delScale, 1 - static_cast<float>(std::abs(i - index)) * delScale);
    SetScale(static_cast<size_t>(i), GachaItemDefaultScale[static_cast<size_t>(i)] = scale);
  }
  // Must follow the loop, which has just set this card to 1. The enlarged 1.2 is not stored as its
  // scale at rest, so Move still counts from 1.
  ShowLastImage(index);
}

void CScaleScrollView::ShowLastImage(int index) {
  currentIdx = index;
  SetScale(static_cast<size_t>(index), 1.2f);
}

void CScaleScrollView::OnBeginDragCard(int index) {
  if (index == defaultIndex) return;
  defaultIndex = index;
  SetDefaultDepthAndScale(index);
}

void CScaleScrollView::Move(float offsetX) {
  Log::LogInfo("Move defaultIndex = " + std::to_string(defaultIndex));
  // The sign tells the direction. At 0.0005 per unit an offset of 40 gives 0.02: with card 2 in
  // front, card 1 grows from 0.95 to 0.97, card 2 shrinks from 1 to 0.98 and card 3 from 0.95 to
  // 0.93.
  float way = delScalePerXDis * offsetX;
  for (size_t i = 0; i < GachaItem.size(); ++i) {
    int card = static_cast<int>(i);
    // Cards that move towards the middle grow to their full size, and shrink again once they are past it.
    bool comesNearer = way > 0 ? card < defaultIndex : card > defaultIndex;
    float scale = GachaItemDefaultScale[i] + (comesNearer ? std::abs(way) : -std::abs(way));
    // A scale above 1 is mirrored, so 1.03 becomes 0.97: the card has passed the middle.
    scale = std::max(scale > 1 ? 2 - scale : scale, delScale);
    SetScale(i, scale);
    GachaItemRealTimeScale[i] = GachaItemScales[card] = scale;
  }
  SetCardsSiblingIndex();
}

void CScaleScrollView::SetCardsSiblingIndex() {
  int focus = 0, count = static_cast<int>(GachaItemScales.size());
  float largest = 0;
  // On equal scales the lowest index wins, because only a larger scale replaces the one found.
  for (int card = 0; card < count; ++card)
    if (GachaItemScales[card] > largest) largest = GachaItemScales[focus = card];
  Log::LogInfo("SetCardSiblingIdx focusIndex = " + std::to_string(focus));
  // Without cards, focus is still 0 and the next call would reach into an empty list.
  if (count == 0) return;
  ShowLastImage(focus);
  StackAround(focus, count);
}

static void DescribeScaleScrollView() {
  using V = CScaleScrollView;
  Describe<V>("CScaleScrollView", "Component")
      .Field("ScrollViewContent", &V::ScrollViewContent)
      .Field("ScrollRectObj", &V::ScrollRectObj)
      .Field("layoutGroup", &V::layoutGroup)
      .Field("totalCount", &V::totalCount)
      .Field("darkColor", &V::darkColor)
      .Field("delScale", &V::delScale)
      .Field("objTestCell", &V::objTestCell)
      .ReadOnly("currentIdx", &V::currentIdx)
      .Operation("OnHandleScrollChange", &V::OnHandleScrollChange);
}
static const Description kScaleScrollViewTypes(&DescribeScaleScrollView);
