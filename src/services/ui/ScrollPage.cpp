/*
 * Makes a scroll view come to rest on whole pages and shows the current page as a row of dots.
 * Update watches the number of active pages and, while nobody drags, moves the content towards the
 * target position. The end of a drag goes through TurnPage to ChangePage, which sets index and
 * target and tells the listeners. ScrollPagePoint registers itself as such a listener and keeps
 * one toggle per page.
 */
#include "ui/ScrollPage.h"

#include <algorithm>

#include "engine/Layout.h"
#include "engine/Time.h"

using namespace engine;

void ScrollPage::Start() {
  startime = Time::time;
  FindPages();
  rect->SetNormalizedPosition({0, rect->NormalizedPosition().y});
}

void ScrollPage::SetUpLayout() {
  PageCount = rect->content->ChildCount();
  for (Transform* page : rect->content->Children()) {
    // Hidden pages are passed over, and a page that brings its own LayoutElement keeps its size.
    if (!page->Owner().ActiveSelf() || page->Owner().GetComponent<LayoutElement>()) continue;
    auto* size = page->Owner().AddComponent<LayoutElement>();
    size->preferredWidth = static_cast<float>(Width);
    size->preferredHeight = static_cast<float>(Height);
  }
}

void ScrollPage::FindPages() {
  if (_pagesPercent.empty()) SetUpLayout();  // the first pages may have been added only now
  auto pages = rect->content->Children();
  auto count = std::count_if(pages.begin(), pages.end(), [](Transform* page) { return page->Owner().ActiveSelf(); });
  // Runs from Update, so it stops here unless the number of active pages has changed. With none
  // active, the last known positions stay.
  if (count == static_cast<long>(_pagesPercent.size()) || count == 0) return;
  _pagesPercent.clear();
  // Positions run from 0 to 1: four pages lie at 0, 1/3, 2/3 and 1. A single page gets 0, which
  // avoids dividing by zero.
  for (long k = 0; k < count; ++k)
    _pagesPercent.push_back(count > 1 ? static_cast<float>(k) / static_cast<float>(count - 1) : 0);
  _starDragPosX = Position();  // so that TurnPage does not take the new layout for a drag
  int before = CurrentPageIndex;
  TurnPage();
  if (CurrentPageIndex == before) TellPage();  // the page is the same, but the number of pages has changed
}

void ScrollPage::TellPage() {
  if (OnPageChanged) OnPageChanged(static_cast<int>(_pagesPercent.size()), CurrentPageIndex);
}

void ScrollPage::Update() {
  if (Time::time - startime < delay) return;
  FindPages();
  if (isDrag || _pagesPercent.empty()) return;
  // Covers a share of the remaining way: at speed 4 a frame of 0.05 seconds covers a fifth. The
  // clamp keeps a long frame from overshooting the target.
  float part = Clamp01(Time::deltaTime * SmoothSpeed), position = Position();
  rect->SetNormalizedPosition({position + (targethorizontal - position) * part, rect->NormalizedPosition().y});
}

void ScrollPage::OnUiEvent(UiEventKind kind, PointerEvent&) {
  if (kind == UiEventKind::BeginDrag) {
    _starDragPosX = Position();
    isDrag = true;
  } else if (isDrag) {  // with several fingers, the first one that is lifted turns the page
    TurnPage();
  }
}

void ScrollPage::TurnPage() {
  isDrag = false;
  if (_pagesPercent.empty()) return;
  // With 5 pages and a sensitivity of 2 the threshold is 0.1, so a drag of 0.15 turns one page and
  // one of 0.05 none. However long the drag, it turns one page at most.
  float way = Position() - _starDragPosX, threshold = 1 / static_cast<float>(PageCount * Sensitivity);
  ChangePage(CurrentPageIndex + (way > threshold) - (way < -threshold));
  // An index still below zero means that no page has been chosen yet; the one asked for before
  // there were pages is taken now.
  if (CurrentPageIndex < 0) ChangePage(firstPage_);
  // Pages may have been added or removed since.
  int last = static_cast<int>(_pagesPercent.size()) - 1;
  if (CurrentPageIndex > last) ChangePage(last);
  // Set here as well, because ChangePage returns early when the page stays the same, and the
  // content must still move back after a short drag.
  targethorizontal = _pagesPercent[static_cast<size_t>(CurrentPageIndex)];
}

void ScrollPage::ChangePage(int pageNum) {
  // While there are no pages the wish is only remembered, and TurnPage uses it once they exist.
  if (_pagesPercent.empty()) firstPage_ = std::max(pageNum, 0);
  if (pageNum == CurrentPageIndex || _pagesPercent.empty()) return;
  // With 5 pages a request for page 7 ends at index 4. The listeners are told even if that page
  // was already the current one.
  CurrentPageIndex = std::clamp(pageNum, 0, static_cast<int>(_pagesPercent.size()) - 1);
  TellPage();
  isDrag = false;
  targethorizontal = _pagesPercent[static_cast<size_t>(CurrentPageIndex)];
  if (PageChangeAction) PageChangeAction();
}

// ---- dots ----

void ScrollPagePoint::Awake() {
  // Replaces any earlier listener, so one scroll page drives one row of dots. The reference is
  // tested on each call because the dots may be gone before the page.
  if (scrollPage)
    scrollPage->OnPageChanged = [self = Ref<ScrollPagePoint>(this)](int pageCount, int currentPageIndex) {
      if (self) self->OnScrollPageChanged(pageCount, currentPageIndex);
    };
}

// The dots may appear after the pages.
void ScrollPagePoint::Start() {
  // Toggles that exist already show that the page has reported.
  if (scrollPage && toggleList.empty()) scrollPage->TellPage();
}

void ScrollPagePoint::OnScrollPageChanged(int pageCount, int currentPageIndex) {
  while (static_cast<int>(toggleList.size()) < pageCount) toggleList.push_back(CreateToggle());
  while (static_cast<int>(toggleList.size()) > pageCount) {
    if (toggleList.back()) DestroyNow(&toggleList.back()->Owner());
    toggleList.pop_back();
  }
  // A template may name its page before there are any.
  auto current = static_cast<size_t>(currentPageIndex);
  // A negative index turns into a huge unsigned number and fails this test too.
  if (current < toggleList.size()) toggleList[current]->Set(true);
}

Toggle* ScrollPagePoint::CreateToggle() {
  // Hides the template, so that it does not show as an extra dot; the copy is switched on
  // separately.
  togglePrefab->Owner().SetActive(false);
  SceneObject* copy = Instantiate(togglePrefab->Owner(), toggleGroup);
  copy->SetActive(true);
  copy->GetTransform().SetLocalScale({1, 1, 1});
  copy->GetTransform().SetLocalPosition({});
  return copy->GetComponent<Toggle>();
}

static void DescribeScrollPage() {
  using P = ScrollPage;
  Describe<P>("ScrollPage", "Component")
      .Field("CurrentPageIndex", &P::CurrentPageIndex)
      .Field("SmoothSpeed", &P::SmoothSpeed)
      .Field("Height", &P::Height)
      .Field("Width", &P::Width)
      .Field("Sensitivity", &P::Sensitivity)
      .ReadOnly("PageCount", &P::PageCount)
      .Field("PageChangeAction", &P::PageChangeAction)
      .Operation("ChangePage", &P::ChangePage);
  Describe<ScrollPagePoint>("ScrollPagePoint", "Component")
      .Field("scrollPage", &ScrollPagePoint::scrollPage)
      .Field("toggleGroup", &ScrollPagePoint::toggleGroup)
      .Field("togglePrefab", &ScrollPagePoint::togglePrefab);
}
static const Description kScrollPageTypes(&DescribeScrollPage);
