/*
 * Fills a layout group inside a scroll view with copies of a template, one for each datum, or in
 * looping mode only enough for the rows in view and a few spare. New data, a new template and
 * scrolling all end in UpdateView, which places the window, reuses the views it has, adds or drops
 * the rest and hands out the data. m_startIndex is the datum of the first view. Nothing is drawn
 * until Awake has found the layout and SetItemRender has given a template and a usable type.
 */
#include "ui/DataGrid.h"

#include <algorithm>
#include <cmath>

#include "engine/Console.h"

using namespace engine;

namespace TarnEngine::UISystem {

void ItemRender::SetData(const Value& data) {
  // Stored before the call, so an OnSetData can read it; a click later selects this value.
  m_renderData = data;
  OnSetData(data);
}
void ItemRender::OnUiEvent(UiEventKind, PointerEvent& event) {
  if (m_owner && m_owner->useClickEvent) m_owner->OnItemClick(&Owner(), event);
}

// ---- set-up ----

void DataGrid::Awake() {
  m_toggleGroup = GetComponent<ToggleGroup>();
  m_LayoutGroup = Owner().GetComponentInChildren<LayoutGroup>(true);
  m_scrollRect = Owner().GetComponentInParent<ScrollRect>();
  if (!m_LayoutGroup || !m_scrollRect) return console::Error("scrollRect is null or verticalLayoutGroup is null");
  m_content = m_LayoutGroup->GetTransform().AsRect();
  // In looping mode PlaceWindow overwrites the padding and takes the sides across the scroll
  // direction from this copy.
  m_oldPadding = m_LayoutGroup->padding;
  m_tranScrollRect = m_scrollRect->GetTransform().AsRect();
  m_scrollRect->Owner().layer = kLayerUI;
  m_scrollRect->decelerationRate = 0.2f;
  m_isVertical = m_scrollRect->vertical;
  MeasureItems();
}

void DataGrid::Start() {
  if (!m_scrollRect) return;
  // Asked once, here: set useLoopItems before Start, or scrolling does not reach OnScroll.
  if (useLoopItems)
    scrolled_ = m_scrollRect->onValueChanged.event.Connect(this, [this](Vector2 position) { OnScroll(position); });
  // In looping mode the selected datum may have no view, so the group must bear having no switch
  // on.
  if (m_toggleGroup) m_toggleGroup->allowSwitchOff = useLoopItems;
  if (m_items.empty() && DataCount() > 0) UpdateView();  // it got its data while it was hidden
}

void DataGrid::SetItemSpace(float space) {
  m_itemSpace = static_cast<int>(space);
  // A view of 2000 and a step of 150 give 13.3, so 14 rows. A step of 0 means not measured yet and
  // must not divide.
  m_viewItemCount = m_itemSpace > 0 ? static_cast<int>(std::ceil(ViewSpace() / static_cast<float>(m_itemSpace))) : 0;
}

void DataGrid::SetItemRender(SceneObject* goItemRender, const std::string& type) {
  DropViews(0);
  m_goItemRender = goItemRender;
  m_itemRenderType = FindType(type);
  // AddView casts to ItemRender without a check, so another type must not get there. With a null
  // type UpdateView makes no views.
  if (m_itemRenderType && !m_itemRenderType->IsA(TypeOf<ItemRender>())) m_itemRenderType = nullptr;
  MeasureItems();
  UpdateView();  // the data may have come first
}

// Works out the step between rows, from the cells of a grid or from the template's LayoutElement
// in a line. Along needs m_isVertical, which Awake sets first. If neither fits, the old step
// stays.
void DataGrid::MeasureItems() {
  if (auto* grid = dynamic_cast<GridLayoutGroup*>(m_LayoutGroup.Get()))
    SetItemSpace(Along(grid->cellSize + grid->spacing));
  auto* element = m_goItemRender ? m_goItemRender->GetComponent<LayoutElement>() : nullptr;
  if (auto* line = dynamic_cast<LinearLayoutGroup*>(m_LayoutGroup.Get()); line && element)
    SetItemSpace(Along({element->preferredWidth, element->preferredHeight}) + std::trunc(line->spacing));
}

int DataGrid::Constraint() const {
  auto* grid = dynamic_cast<GridLayoutGroup*>(m_LayoutGroup.Get());
  return grid ? std::max({grid->columns, grid->rows, 1}) : 1;
}
float DataGrid::ContentSpace() const { return Along(m_content->SizeDelta()); }
float DataGrid::ViewSpace() const { return Along(m_tranScrollRect->SizeDelta() + Resolution); }

// ---- data and selection ----

void DataGrid::SetData(std::vector<Value> data) {
  // The views are filled before the selection moves, hence the second pass over their switches
  // below. Without autoSelectFirst the selection stays, even when its datum is gone from a list
  // that is not empty.
  m_data = std::move(data);
  UpdateView();
  if (m_data.empty()) return SelectItem({});
  if (!autoSelectFirst) return;
  if (!(m_selectedData == m_data.front())) SelectItem(m_data.front());
  for (size_t i = 0; i < m_items.size(); ++i)  // a switch's listener may change the list
    if (m_items[i]) ShowSelection(*m_items[i]);
}

// Takes out the first equal datum only. SetData then applies autoSelectFirst: with B selected in
// A, B, C, removing C selects A.
void DataGrid::Remove(const Value& item) {
  auto found = std::find(m_data.begin(), m_data.end(), item);
  if (item.IsNone() || found == m_data.end()) return;
  std::vector<Value> rest = m_data;
  rest.erase(rest.begin() + (found - m_data.begin()));
  SetData(std::move(rest));
}

// The listener is copied because Destroy, or the listener itself, may reset onItemSelected during
// the call. The switches are not touched here.
void DataGrid::SelectItem(const Value& renderData) {
  m_selectedData = renderData;
  if (auto listener = onItemSelected) listener(m_selectedData);  // which may end the grid
}

void DataGrid::Select(int index) {
  if (index < 0 || index >= DataCount()) return;
  const Value& datum = m_data[static_cast<size_t>(index)];
  if (!(m_selectedData == datum)) SelectItem(datum);
  UpdateView();
}

void DataGrid::Select(const Value& renderData) {
  if (!renderData.IsNone() && std::find(m_data.begin(), m_data.end(), renderData) == m_data.end()) return;
  SelectItem(renderData);
  UpdateView();
}

// The index counts views, not data: in looping mode 0 is the first item of the window.
void DataGrid::SetToggle(int index, bool value) {
  if (index < 0 || index >= static_cast<int>(m_items.size()) || !m_items[static_cast<size_t>(index)]) return;
  if (auto* toggle = m_items[static_cast<size_t>(index)]->GetComponent<Toggle>()) toggle->Set(value);
}

void DataGrid::OnItemClick(SceneObject* target, const PointerEvent&) {
  auto* view = target ? target->GetComponent<ItemRender>() : nullptr;
  if (!view) return;
  bool isSame = m_selectedData == view->m_renderData;
  // The group lets switches go off in looping mode, so a second click on the selected item has to
  // leave its switch on.
  if (auto* toggle = view->GetComponent<Toggle>(); toggle && useLoopItems && isSame) toggle->Set(true);
  SelectItem(view->m_renderData);
}

void DataGrid::ShowSelection(const ItemRender& view) const {
  if (!useClickEvent && !autoSelectFirst) return;
  if (auto* toggle = view.GetComponent<Toggle>()) toggle->Set(view.m_renderData == m_selectedData);
}

// ---- views ----

// Finds the first row that has a view. Padding takes the place of the rows before and behind those with views.
void DataGrid::PlaceWindow() {
  if (!useLoopItems) m_startIndex = 0;
  if (!useLoopItems || !m_LayoutGroup) return;
  // The last window must end on the last row. 100 items, 4 in a row, 6 rows in view and 1 spare
  // give 25 - 6 - 1 = 18.
  int last = DataUnitCount() - m_viewItemCount - CacheUnitCount();
  int unit = std::max(0, std::min(m_startIndex / Constraint(), last));
  m_startIndex = unit * Constraint();
  int before = unit * m_itemSpace;
  // With the same numbers, a step of 100 and unit 10, before is 1000 and behind 2400 - 1000 - 600
  // = 800. The 7 rows of views add 700, which makes the 2500 of all 25 rows, so the content keeps
  // its size while the window moves.
  int behind = std::max(0, (DataUnitCount() - CacheUnitCount()) * m_itemSpace - before - m_itemSpace * m_viewItemCount);
  const Padding& old = m_oldPadding;
  m_LayoutGroup->padding =
      m_isVertical ? Padding{old.left, old.right, before, behind} : Padding{before, behind, old.top, old.bottom};
}

void DataGrid::UpdateView() {
  PlaceWindow();
  if (!m_goItemRender || !m_itemRenderType || !m_content) return;
  // CacheCount is a spare row plus the odd items of the last one, so the last window ends on the
  // last datum: 97 items, 4 in a row and 6 rows in view give 29 views, and 68 + 29 = 97.
  int wanted = useLoopItems ? m_viewItemCount * Constraint() + CacheCount() : DataCount();
  size_t count = static_cast<size_t>(std::clamp(wanted, 0, DataCount()));
  // Views that ended elsewhere go first, as the loop below dereferences by position.
  std::erase_if(m_items, [](const Ref<ItemRender>& view) { return !view; });
  DropViews(count);
  for (size_t i = 0; i < count; ++i) {
    size_t datum = i + static_cast<size_t>(m_startIndex);
    if (datum >= m_data.size()) break;
    ItemRender& view = i < m_items.size() ? *m_items[i] : AddView();
    view.SetData(m_data[datum]);
    ShowSelection(view);
  }
}

ItemRender& DataGrid::AddView() {
  SceneObject* made = Instantiate(*m_goItemRender, m_content);
  made->SetActive(true);
  auto* view = static_cast<ItemRender*>(made->AddComponent(*m_itemRenderType));
  // A hidden object has not been woken, so its parts are found here, before SetData needs them.
  if (!made->ActiveInHierarchy()) view->StartUp();
  view->m_owner = this;
  m_items.push_back(view);
  return *view;
}

void DataGrid::DropViews(size_t keep) {
  for (; m_items.size() > keep; m_items.pop_back()) {
    if (!m_items.back()) continue;
    // The object lives until the frame ends: the layout would still count it.
    m_items.back()->Owner().SetActive(false);
    engine::Destroy(&m_items.back()->Owner());
  }
}

void DataGrid::Destroy() {
  onItemSelected = nullptr;
  DropViews(0);
}

// ---- scrolling ----

void DataGrid::OnScroll(Vector2 position) {
  if (m_itemSpace <= 0) return;
  float way = m_isVertical ? position.y : 1 - position.x;
  // The length scrolled past, 0 at the start in both directions. Content 2500, view 600 and
  // position 0.5 give 2500 - 950 - 600 = 950; with a step of 100 and 4 in a row, first is 9 * 4 =
  // 36.
  float hidden = ContentSpace() - (ContentSpace() - ViewSpace()) * way - ViewSpace();
  int first = std::max(0, static_cast<int>(std::floor(hidden / static_cast<float>(m_itemSpace))) * Constraint());
  if (std::exchange(m_startIndex, first) != first) UpdateView();
}

void DataGrid::ResetScrollPosition(int index) {
  if (m_data.empty() || !m_scrollRect) return;
  Canvas::UpdateAll();  // new data have given the content another size
  // The bool overload passes DataCount for the end: of 100 items wanted is 25 but unit 19, and
  // that difference makes part 1. Index 40 gives 1000 / 1900, about 0.53.
  int wanted = index / Constraint(), unit = std::clamp(wanted, 0, std::max(0, DataUnitCount() - m_viewItemCount));
  float room = std::max(ViewSpace(), ContentSpace() - ViewSpace());
  float part = unit != wanted ? 1 : Clamp01(static_cast<float>(unit * m_itemSpace) / room);
  m_isVertical ? SetVerticalPos(1 - part) : SetHorizonPos(part);
  m_startIndex = unit * Constraint();
  UpdateView();
}

// ---- a list of texts ----

void DGItemRender::StartUp() {
  Transform* child = GetTransform().Find("Text");
  label = child ? child->Owner().GetComponent<Text>() : nullptr;
}
void DGItemRender::OnSetData(const Value& data) {
  // A datum that is no text blanks the label, so a reused view does not keep its old words.
  if (label) label->SetText(data.Is(Value::Kind::Text) ? data.ToText() : "");
}

DGItemList::DGItemList(Needed<RectTransform> trans) : _trans(trans), _go(&trans->Owner()) {
  auto at = [&](const char* path) {
    Transform* found = trans->Find(path);
    return found ? &found->Owner() : nullptr;
  };
  if (SceneObject* content = at("Viewport/Content")) transContent = content->GetRect();
  scrollRect = _go->GetComponent<ScrollRect>();
  item = at("Viewport/Item");
}

static void DescribeDataGrid() {
  using G = DataGrid;
  Describe<ItemRender>("TarnEngine.UISystem.ItemRender", "Component")
      .ReadOnly("m_renderData", &ItemRender::m_renderData)
      .Operation("SetData", &ItemRender::SetData);
  Describe<DGItemRender>("TarnEngine.UISystem.DGItemRender", "TarnEngine.UISystem.ItemRender");
  Describe<G>("TarnEngine.UISystem.DataGrid", "Component")
      .Field("useLoopItems", &G::useLoopItems)
      .Field("useClickEvent", &G::useClickEvent)
      .Field("autoSelectFirst", &G::autoSelectFirst)
      .Field("onItemSelected", &G::onItemSelected)
      .Field("Resolution", &G::Resolution)
      .Property("Data", &G::Data, &G::SetData)
      .Property("SelectedData", &G::SelectedData)
      .Property("verticalPos", &G::VerticalPos, &G::SetVerticalPos)
      .Property("horizonPos", &G::HorizonPos, &G::SetHorizonPos)
      .Operation("SetItemRender", &G::SetItemRender)
      .Operation("Remove", &G::Remove)
      // The first one answers nil, too, and clears the selection.
      .Operation("Select", static_cast<void (G::*)(const Value&)>(&G::Select))
      .Operation("Select", static_cast<void (G::*)(int)>(&G::Select))
      .Operation("SetToggle", &G::SetToggle)
      .Operation("ResetScrollPosition", static_cast<void (G::*)(bool)>(&G::ResetScrollPosition))
      .Operation("ResetScrollPosition", static_cast<void (G::*)(int)>(&G::ResetScrollPosition));
}
static const Description kDataGridTypes(&DescribeDataGrid);

}  // namespace TarnEngine::UISystem
