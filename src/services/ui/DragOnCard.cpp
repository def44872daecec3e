/*
 * Settles who gets a drag that begins on a card: the scroll view around it or the card itself. The
 * first movement decides this in isSelf for the whole drag, and HandOn then passes later events to
 * m_ScrollRect only when isSelf is false and scrollView accepts the direction. The callbacks
 * follow the drag in both cases; the one for the beginning gets the card's number, the other two
 * the direction.
 */
#include <cmath>

#include "core/Log.h"
#include "core/StringUtils.h"
#include "engine/Input.h"
#include "ui/ScaleScrollView.h"

using namespace engine;
using K = UiEventKind;

// Of the first finger in this frame; of the pointer where there is no finger.
static Vector2 Movement(const PointerEvent& event) {
  return Input::TouchCount() > 0 ? Input::Touches()[0].deltaPosition : event.delta;
}

UiEventMask CDragOnCard::ListensTo() const { return MaskOf(K::PotentialDrag, K::BeginDrag, K::Drag, K::EndDrag); }
void CDragOnCard::OnUiEvent(UiEventKind kind, PointerEvent& event) {
  // isSelf still belongs to the drag before, so it is not asked here.
  if (kind == K::PotentialDrag && m_ScrollRect) m_ScrollRect->OnUiEvent(kind, event);  // a touch stops a gliding row
  if (kind == K::BeginDrag) {
    event.eligibleForClick = false;  // whoever moves the row does not choose the card under his finger
    OnBeginDrag(event);
  }
  if (kind == K::Drag) OnDrag(event);
  if (kind == K::EndDrag) OnEndDrag(event);
}

void CDragOnCard::OnBeginDrag(PointerEvent& event) {
  Log::LogInfo("OnBeginDrag name = " + Owner().name);
  Vector2 way = Movement(event);
  if (isVertical)
    m_dragPosition = way.y > 0 ? DragPosition::Up : DragPosition::Down;
  else
    m_dragPosition = way.x > 0 ? DragPosition::Right : DragPosition::Left;
  // Movement across the row belongs to the card: in a horizontal row (3, -8) sets isSelf, as 3 <
  // 8. Equal parts, (0, 0) among them, go to the scroll view.
  isSelf = isVertical ? std::abs(way.x) > std::abs(way.y) : std::abs(way.x) < std::abs(way.y);
  if (isSelf) {
    auto* canvas = FindInParents<Canvas>(&Owner());
    // Without a canvas the plane stays as it was and BeginDragCallBack is not called.
    if (!canvas) return;
    m_DraggingPlane = dragOnSurfaces ? GetTransform().AsRect() : canvas->GetTransform().AsRect();
  } else if (m_ScrollRect) {
    m_ScrollRect->OnUiEvent(K::BeginDrag, event);
  }
  if (!BeginDragCallBack) return;
  // A name that is no number costs only this callback; the drag itself goes on.
  if (auto card = StringUtils::ParseInt(Owner().name))
    BeginDragCallBack(*card);
  else
    Log::LogError("a card's name is its number, not \"" + Owner().name + "\"");
}

void CDragOnCard::HandOn(UiEventKind kind, PointerEvent& event) {
  if (!isSelf && m_ScrollRect && scrollView && scrollView->IsValidDrag(m_dragPosition))
    m_ScrollRect->OnUiEvent(kind, event);
}

void CDragOnCard::OnDrag(PointerEvent& event) {
  Log::LogInfo("OnDrag name = " + Owner().name);
  // Set before HandOn, which asks IsValidDrag about this direction.
  m_dragPosition = Movement(event).x > 0 ? DragPosition::Right : DragPosition::Left;
  HandOn(K::Drag, event);
  if (OnDragCallBack) OnDragCallBack(m_dragPosition);
}

void CDragOnCard::OnEndDrag(PointerEvent& event) {
  // The direction is still that of the last OnDrag, or of OnBeginDrag when none came between.
  HandOn(K::EndDrag, event);
  if (EndDragCallBack) EndDragCallBack(m_dragPosition);
}

static void DescribeDragOnCard() {
  using C = CDragOnCard;
  DescribeEnum("DragPosition")
      .Constant("Left", DragPosition::Left)
      .Constant("Right", DragPosition::Right)
      .Constant("Up", DragPosition::Up)
      .Constant("Down", DragPosition::Down);
  Describe<C>("CDragOnCard", "Component")
      .Field("scrollView", &C::scrollView)
      .Field("dragOnSurfaces", &C::dragOnSurfaces)
      .Field("m_ScrollRect", &C::m_ScrollRect)
      .Field("m_DraggingPlane", &C::m_DraggingPlane)
      .Field("isVertical", &C::isVertical)
      .Field("isSelf", &C::isSelf)
      .Field("m_dragPosition", &C::m_dragPosition)
      .Field("EndDragCallBack", &C::EndDragCallBack)
      .Field("OnDragCallBack", &C::OnDragCallBack)
      .Field("BeginDragCallBack", &C::BeginDragCallBack)
      .Operation("OnBeginDrag", &TellListener<C, K::BeginDrag>)
      .Operation("OnDrag", &TellListener<C, K::Drag>)
      .Operation("OnEndDrag", &TellListener<C, K::EndDrag>);
}
static const Description kDragOnCardTypes(&DescribeDragOnCard);
