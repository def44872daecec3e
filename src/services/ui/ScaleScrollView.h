// A row of cards that lie over each other: the one in the middle of attention is the largest and on top.
#pragma once

#include <functional>
#include <map>
#include <vector>

#include "engine/Layout.h"
#include "engine/Routine.h"
#include "engine/Widgets.h"

enum class DragPosition { Left, Right, Up, Down };

// Beside the scroll view. Card i is named i and is item i of every list.
class CScaleScrollView : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> ScrollViewContent;  // parent of the cards
  engine::Ref<engine::ScrollRect> ScrollRectObj;
  engine::Ref<engine::GridLayoutGroup> layoutGroup;
  std::vector<engine::Ref<engine::SceneObject>> GachaItem;
  std::vector<engine::Ref<engine::RectTransform>> GachaItemRectTransform;
  std::vector<float> GachaItemDefaultScale, GachaItemRealTimeScale;  // at rest, and while the cards move
  std::vector<engine::Ref<engine::Image>> GachaItemImage;
  std::map<int, float> GachaItemScales;  // decide who is the largest after a move
  int currentIdx = 0, defaultIndex = 0;  // the card shown large; the one that lies in front at rest
  int totalCount = 0;
  float darkColor = 0.7f;   // grey that cards are tinted with
  float delScale = 0.05f;   // smaller by this for each card further away, and never smaller than this
  float itemXDistence = 0;  // from card to card
  engine::Ref<engine::SceneObject> objTestCell;  // templates name one; nothing uses it

  void Start() override;
  // Makes the cards.
  void Test();
  void ClearData();
  void InitScrollData() {}

  // Whether the content may still be dragged that way; back into its bounds where it may not.
  bool IsValidDrag(DragPosition dir) const;
  void OnHandleInValid(DragPosition dir);

  void SetDefaultDepthAndScale(int index);
  void ShowLastImage(int index);
  void OnBeginDragCard(int index);
  // The content has been moved so far from its start.
  void Move(float offsetX);
  void SetCardsSiblingIndex();
  engine::Routine closeLayoutGroup(float seconds, std::function<void()> callback);
  // For events of the scroll view. The cards tell of their own drags, so there is nothing to do here.
  void OnHandleScrollChange(engine::Vector2) {}
  void OnDrag(const engine::PointerEvent&) {}

 private:
  void StackAround(int index, int count);
  void SetScale(size_t card, float scale);
  engine::Ref<engine::RectTransform> layoutContent;
  float delScalePerXDis = 0;
};

// On a card: keeps drags across the row for itself and hands those along it to the scroll view.
class CDragOnCard : public engine::Component, public engine::UiListener {
 public:
  engine::Ref<CScaleScrollView> scrollView;
  bool dragOnSurfaces = true;  // the dragging plane is the card's own, else the canvas's
  engine::Ref<engine::ScrollRect> m_ScrollRect;
  engine::Ref<engine::RectTransform> m_DraggingPlane;
  bool isVertical = false;  // the row runs upwards
  bool isSelf = false;      // the card has kept this drag
  DragPosition m_dragPosition = DragPosition::Left;
  std::function<void(DragPosition)> EndDragCallBack, OnDragCallBack;
  std::function<void(int card)> BeginDragCallBack;

  void OnBeginDrag(engine::PointerEvent& event);
  void OnDrag(engine::PointerEvent& event);
  void OnEndDrag(engine::PointerEvent& event);
  // On the object, or on the nearest one above it.
  template <class T>
  static T* FindInParents(const engine::SceneObject* object) {
    return object ? object->GetComponentInParent<T>() : nullptr;
  }

  engine::UiEventMask ListensTo() const override;
  void OnUiEvent(engine::UiEventKind kind, engine::PointerEvent& event) override;

 private:
  void HandOn(engine::UiEventKind kind, engine::PointerEvent& event);
};
