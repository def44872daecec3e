// A sideways scroll view that comes to rest on whole pages, and the dots that tell which.
#pragma once

#include <functional>
#include <vector>

#include "engine/Widgets.h"

// Beside the scroll view. Its pages are the active children of the content.
class ScrollPage : public engine::Component, public engine::UiListener {
 public:
  int CurrentPageIndex = -1;  // none yet
  float SmoothSpeed = 4;
  int Height = 300, Width = 300;  // of pages that do not say their own
  int Sensitivity = 4;            // a drag over this part of a page turns it
  int PageCount = 0;              // when the view was laid out, hidden ones too
  std::function<void()> PageChangeAction;
  std::function<void(int pageCount, int currentIndex)> OnPageChanged;

  void ChangePage(int pageNum);
  void TellPage();

  void Awake() override { rect = GetComponent<engine::ScrollRect>(); }
  void Start() override;
  void Update() override;
  engine::UiEventMask ListensTo() const override {
    return MaskOf(engine::UiEventKind::BeginDrag, engine::UiEventKind::EndDrag);
  }
  void OnUiEvent(engine::UiEventKind kind, engine::PointerEvent& event) override;

 private:
  float Position() const { return rect->NormalizedPosition().x; }
  void SetUpLayout();
  void FindPages();
  void TurnPage();

  engine::Ref<engine::ScrollRect> rect;
  std::vector<float> _pagesPercent;  // where each page is, 0 to 1
  int firstPage_ = 0;                // asked for before there were pages
  float targethorizontal = 0, _starDragPosX = 0;
  bool isDrag = false;
  float startime = 0, delay = 0.1f;  // it stands still at first
};

class ScrollPagePoint : public engine::Component {
 public:
  engine::Ref<ScrollPage> scrollPage;
  engine::Ref<engine::Transform> toggleGroup;  // holds the dots
  engine::Ref<engine::Toggle> togglePrefab;
  std::vector<engine::Ref<engine::Toggle>> toggleList;

  engine::Toggle* CreateToggle();
  void Awake() override;
  void Start() override;

 private:
  void OnScrollPageChanged(int pageCount, int currentPageIndex);
};
