/*
 * Makes item cells from one shared template and hangs them under a parent by name or by index.
 * Init has to be called first and its loading must have finished: until then no cell can be made,
 * and the callers get null. The scale goes into sizes, offsets and fonts, while the cell's own
 * local scale stays at one.
 */
#include "ui/ItemCell.h"

#include "core/Log.h"
#include "engine/Text.h"
#include "resource/ResourceManager.h"
#include "ui/UIHelper.h"

using namespace engine;

static Ref<SceneObject> instObj;

void ItemCellHelper::Init() {
  LuaSystem::ResourceManager::LoadPrefab("ItemCell", "ItemCellItem",
                                         [](Object* asset) { instObj = dynamic_cast<SceneObject*>(asset); });
}

void ItemCellHelper::ResetFitChild(RectTransform* parent, const std::string& childName, float scale) {
  Transform* child = parent ? parent->Find(childName) : nullptr;
  RectTransform* rect = child ? child->AsRect() : nullptr;
  if (!rect) return;
  // At a scale of 0.5, a child that keeps 10 from its parent's edges keeps 5.
  Vector2 low = rect->OffsetMin() * scale, high = rect->OffsetMax() * scale;
  rect->SetOffsetMin(low);
  rect->SetOffsetMax(high);
}

SceneObject* ItemCellHelper::NewCellItem(float scale) {
  if (!instObj) return Log::LogWarning("no item's cell: its template has not been loaded yet"), nullptr;
  SceneObject* cell = Instantiate(*instObj);
  cell->GetTransform().SetLocalScale(kOne);
  if (RectTransform* rect = cell->GetRect()) rect->SetSize(instObj->GetRect()->Size() * scale);
  for (const char* name : {"icon", "Experience", "imgFlash", "imgFlash/Image"})
    ResetFitChild(cell->GetRect(), name, scale);
  constexpr int kLeastFont = 22;
  for (Text* text : cell->GetComponentsInChildren<Text>()) {
    // Shrinking adds 1 to the cut-off size: 30 at 0.75 gives 22.5, then 22, then 23. At 0.5 it
    // gives 16, which the least size lifts to 22.
    int size = static_cast<int>(static_cast<float>(text->fontSize) * scale) + (scale < 1 ? 1 : 0);
    text->fontSize = std::max(kLeastFont, size);
    if (RectTransform* rect = text->GetTransform().AsRect())
      rect->SetAnchoredPosition(rect->AnchoredPosition() * scale);
  }
  return cell;
}

static Transform* Attach(Transform& parent, const std::string& name, float scale) {
  SceneObject* cell = ItemCellHelper::NewCellItem(scale);
  if (!cell) return nullptr;
  cell->name = name;
  cell->GetTransform().SetParent(&parent, false);
  cell->GetTransform().SetLocalScale(kOne);
  cell->GetTransform().SetLocalPosition({});
  return &cell->GetTransform();
}

// The scale counts only for a new cell; one that is found keeps the size it has.
Transform* ItemCellHelper::FindWithCreate(Object* obj, const std::string& childName, float scale) {
  Transform* parent = UIHelper::ToTransform(obj);
  if (!parent) return nullptr;
  Transform* found = parent->Find(childName);
  return found ? found : Attach(*parent, childName, scale);
}

Transform* ItemCellHelper::FindWithCreateByIndex(Object* obj, int index, float scale) {
  Transform* parent = UIHelper::ToTransform(obj);
  if (!parent) return nullptr;
  // Looks by place, not by name, so indexes should be asked for without gaps: with two children,
  // index 2 makes the third.
  return index < parent->ChildCount() ? parent->Child(index) : Attach(*parent, std::to_string(index), scale);
}

SceneObject* ItemCellHelper::AddCellItem(Object* obj, float scale) {
  Transform* parent = UIHelper::ToTransform(obj);
  // Has to be asked before FindWithCreate, which adds the missing "item". Only a new cell is moved
  // to its anchor; an old one stays where it was put.
  bool isNew = parent && !parent->Find("item");
  Transform* cell = FindWithCreate(obj, "item", scale);
  if (!cell) return nullptr;
  if (RectTransform* rect = cell->AsRect(); rect && isNew) rect->SetAnchoredPosition({});
  return &cell->Owner();
}

static void DescribeItemCell() {
  using I = ItemCellHelper;
  Describe<I>("ItemCellHelper")
      .Static("Init", &I::Init)
      .Static("NewCellItem", &I::NewCellItem)
      .Static("AddCellItem", &I::AddCellItem)
      .Static("FindWithCreate", &I::FindWithCreate)
      .Static("FindWithCreateByIndex", &I::FindWithCreateByIndex);
}
static const Description kItemCellTypes(&DescribeItemCell);
