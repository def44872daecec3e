// A list or grid over data of any length. In its looping mode only the rows around the window are alive.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/Layout.h"
#include "engine/Widgets.h"

namespace TarnEngine::UISystem {

class DataGrid;

// Shows one datum, and tells the grid when it is clicked; on a copy of the grid's template.
class ItemRender : public engine::Component, public engine::UiListener {
 public:
  engine::Value m_renderData;
  engine::Ref<DataGrid> m_owner;

  // Finds its parts. The grid calls it for views that are hidden; it may be called again when they wake.
  virtual void StartUp() = 0;
  virtual void OnSetData(const engine::Value& data) = 0;
  void SetData(const engine::Value& data);
  void Awake() override { StartUp(); }
  engine::UiEventMask ListensTo() const override {
    return MaskOf(engine::UiEventKind::Click, engine::UiEventKind::Submit);
  }
  void OnUiEvent(engine::UiEventKind kind, engine::PointerEvent& event) override;
};

// Inside of a scroll view and above a layout group.
class DataGrid : public engine::Component {
 public:
  bool useLoopItems = false;
  bool useClickEvent = true;    // the switches of the views follow the selection
  bool autoSelectFirst = true;  // of new data
  using OnDataGridItemSelect = std::function<void(const engine::Value& datum)>;
  OnDataGridItemSelect onItemSelected;
  engine::Vector2 Resolution{1242, 2208};  // what a view that fills its parent has beyond its size delta

  // `type` is a class that derives from ItemRender.
  void SetItemRender(engine::SceneObject* goItemRender, const std::string& type);

  const std::vector<engine::Value>& Data() const { return m_data; }
  void SetData(std::vector<engine::Value> data);
  void Remove(const engine::Value& item);
  const std::vector<engine::Ref<ItemRender>>& ItemRenders() const { return m_items; }
  void UpdateView();

  const engine::Value& SelectedData() const { return m_selectedData; }
  void Select(int index);
  void Select(const engine::Value& renderData);
  void SelectItem(const engine::Value& renderData);
  void SetToggle(int index, bool value);
  void OnItemClick(engine::SceneObject* target, const engine::PointerEvent& event = {});

  // 0 to 1, as the scroll view has them.
  float VerticalPos() const { return m_scrollRect->NormalizedPosition().y; }
  float HorizonPos() const { return m_scrollRect->NormalizedPosition().x; }
  void SetVerticalPos(float part) { m_scrollRect->SetNormalizedPosition({HorizonPos(), part}); }
  void SetHorizonPos(float part) { m_scrollRect->SetNormalizedPosition({part, VerticalPos()}); }
  void ResetScrollPosition(bool top) { ResetScrollPosition(top ? 0 : DataCount()); }
  void ResetScrollPosition(int index);
  void OnReset() { m_startIndex = 0; }
  // Forgets its views and whoever listens.
  void Destroy();

  void SetItemClickSound(const std::string& sound) { m_itemClickSound = sound; }
  void ShowItemOnTop(const engine::Value&) {}
  void Enable(int, bool) {}

  int DataCount() const { return static_cast<int>(m_data.size()); }
  int CacheCount() const { return Constraint() + DataCount() % Constraint(); }
  int DataUnitCount() const { return Units(DataCount()); }
  int CacheUnitCount() const { return Units(CacheCount()); }
  float ContentSpace() const;
  float ViewSpace() const;

  void Awake() override;
  void Start() override;

 private:
  // Items in a row, or in a column of a grid that scrolls sideways.
  int Constraint() const;
  int Units(int items) const { return (items + Constraint() - 1) / Constraint(); }
  float Along(engine::Vector2 v) const { return m_isVertical ? v.y : v.x; }
  void MeasureItems();
  void SetItemSpace(float space);
  void OnScroll(engine::Vector2 position);
  void PlaceWindow();
  void ShowSelection(const ItemRender& view) const;
  ItemRender& AddView();
  void DropViews(size_t keep);

  engine::Ref<engine::RectTransform> m_content, m_tranScrollRect;
  engine::Ref<engine::ToggleGroup> m_toggleGroup;
  engine::Ref<engine::LayoutGroup> m_LayoutGroup;
  engine::Ref<engine::ScrollRect> m_scrollRect;
  engine::Padding m_oldPadding;
  std::vector<engine::Value> m_data;
  engine::Ref<engine::SceneObject> m_goItemRender;
  const engine::TypeInfo* m_itemRenderType = nullptr;
  std::vector<engine::Ref<ItemRender>> m_items;  // in the order of the window
  engine::Value m_selectedData;
  int m_itemSpace = 0;  // from one row to the next
  int m_viewItemCount = 0;
  bool m_isVertical = true;
  int m_startIndex = 0;
  std::string m_itemClickSound;
  engine::Connection scrolled_;
};

// A text in a child named "Text".
class DGItemRender : public ItemRender {
 public:
  engine::Ref<engine::Text> label;
  void StartUp() override;
  void OnSetData(const engine::Value& data) override;
};

// The parts of a list of texts.
struct DGItemList {
  explicit DGItemList(engine::Needed<engine::RectTransform> trans);
  engine::Ref<engine::RectTransform> _trans;
  engine::Ref<engine::SceneObject> _go;
  engine::Ref<engine::RectTransform> transContent;
  engine::Ref<engine::ScrollRect> scrollRect;
  engine::Ref<engine::SceneObject> item;
  engine::Ref<DataGrid> dataGrid;
};

}  // namespace TarnEngine::UISystem
