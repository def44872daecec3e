/*
 * Runs the panel where the player puts a kart together. InitView finds the objects by their paths
 * and connects the clicks; it comes first, because the lists need the template cell and the grid
 * that it finds. Each tab's list is made of copies of that one template, and each copy takes a
 * table row through SetData. ShowAssembly switches between the main panel and the assembly panel,
 * whose items are gathered from the shared menu data.
 */
#include "menu/UIFactoryView.h"

#include "config/RzConfig.h"
#include "core/App.h"
#include "core/GameObjectUtils.h"
#include "core/Log.h"
#include "core/StringUtils.h"
#include "engine/Types.h"
#include "hud/HudTools.h"
#include "scripting/LuaUtil.h"
#include "scripting/LuaValue.h"
#include "scripting/SoundManager.h"
#include "setup/RzData.h"
#include "ui/EventTriggerListener.h"
#include "ui/UguiManager.h"

using namespace engine;
using namespace hud;
using LuaSystem::LuaUtil;
using mygui::EventTriggerListener;

static constexpr Color kWhite, kGray{0.5f, 0.5f, 0.5f, 1}, kBlack{0, 0, 0, 1}, kRed{1, 0, 0, 1}, kBlue{0, 0, 1, 1};

static RzUIData& Menu() { return RzData::Instance().menuData; }
static void Tint(Image* image, Color color) {
  if (image) image->color = color;
}
static void Click(SceneObject& on) { LuaSystem::SoundManager::PlayUISound("Play_ui_click", &on); }
// Text that is not a number counts as 0.
static int NumberIn(const std::string& text) { return StringUtils::ParseInt(text).value_or(0); }

// ---- cells ----

void UIFactoryView::AssembleCell::FindNumber() { _num = LuaUtil::Get<Text>(&Owner(), "Text"); }
// The result of each SetData tells ShowDetailItemCell whether the new cell is to be visible. The
// type of the row picks the overload.
bool UIFactoryView::AssembleCell::SetData(std::shared_ptr<RzKartRoleUnitCfg> row) {
  FindNumber();
  db_Role = std::move(row);
  return true;
}
bool UIFactoryView::AssembleCell::SetData(std::shared_ptr<RzKartBodyUnitCfg> row) {
  FindNumber();
  db_Kart = std::move(row);
  // Karts are the only rows that can be hidden this way.
  return !db_Kart || db_Kart->_isShow == 1;
}
bool UIFactoryView::AssembleCell::SetData(std::shared_ptr<RzKartWheelUnitCfg> row) {
  FindNumber();
  db_Wheel = std::move(row);
  if (!db_Wheel) return true;
  // Wheels without an entry keep the text of the template.
  auto owned = Menu().WheelData.find(db_Wheel->id);
  if (owned != Menu().WheelData.end()) Write(_num, owned->second);
  return true;
}
UiEventMask UIFactoryView::AssembleCell::ListensTo() const { return MaskOf(UiEventKind::Click); }
void UIFactoryView::AssembleCell::OnUiEvent(UiEventKind, PointerEvent&) {
  Log::LogInfo("evenData = Left");
  Click(Owner());
}

void UIFactoryView::StrengthCell::InitCell(int type) {
  // The type is kept even when the table has no row for it; the texts then stay as they are in the
  // template.
  _type = type;
  auto place = RzConfig::Instance().StrengthPosCfg.GetStrengthPosUnitCfg(type);
  if (!place) return;
  Write(LuaUtil::Get<Text>(&Owner(), "BasicInfos/PartsName"), InWords(place->posName.c_str()));
  Write(LuaUtil::Get<Text>(&Owner(), "BasicInfos/Info"), "");
}

void UIFactoryView::WarehouseCell::OnInitCell(int id, int num, int item) {
  // GetCell searches by typedId, not by itemId.
  typedId = id, itemId = item;
  _num = LuaUtil::Get<Text>(&Owner(), "Text/Num");
  Write(_num, num);
  _icon = GetComponent<Image>();
}
void UIFactoryView::WarehouseCell::SetClickEnable(bool clickAble) {
  Tint(_icon, clickAble ? kWhite : kBlack);
  _canClick = clickAble;
}
void UIFactoryView::WarehouseCell::UpdateCell() {
  // The count is read back from the text on screen, so "5" becomes "4". The wider type keeps the
  // subtraction from overflowing at the smallest int.
  if (_num) Write(_num, int64_t{NumberIn(_num->GetText())} - 1);
}
UiEventMask UIFactoryView::WarehouseCell::ListensTo() const { return MaskOf(UiEventKind::Click); }
void UIFactoryView::WarehouseCell::OnUiEvent(UiEventKind, PointerEvent&) { Click(Owner()); }

void UIFactoryView::SlotCell::OnInitCell(int id) {
  SlotId = id;
  _slotImg = GetComponent<Image>();
}
void UIFactoryView::SlotCell::OnUpdateImg(int) { Tint(_slotImg, kBlue); }
UiEventMask UIFactoryView::SlotCell::ListensTo() const { return MaskOf(UiEventKind::Click); }
void UIFactoryView::SlotCell::OnUiEvent(UiEventKind, PointerEvent&) {
  Click(Owner());
  // Red goes back to white; any other colour, including the blue of OnUpdateImg, turns red.
  if (_slotImg) Tint(_slotImg, _slotImg->color == kRed ? kWhite : kRed);
}

// ---- the panel ----

void UIFactoryView::InitView() {
  Transform* root = App::uiManager ? App::uiManager->UIRoot() : nullptr;
  if (!root) return;
  // Reads _viewPath at each call, so the same helper searches the whole panel first and only
  // MainObjects once the path is extended below.
  auto find = [&](const char* child) -> SceneObject* {
    Transform* found = root->Find(_viewPath + "/" + child);
    return found ? &found->Owner() : nullptr;
  };
  auto onClick = [](SceneObject* button, std::function<void(SceneObject*)> call) {
    if (button) EventTriggerListener::Get(button, true)->onClick = std::move(call);
  };
  Ref<UIFactoryView> self(this);
  // A button that is not found leaves the one set through the described field in place.
  if (SceneObject* back = find("BackButton")) _backBtn = back;
  onClick(_backBtn, [self](SceneObject*) { self->OnClickBackBtn(); });
  if (SceneObject* panel = find("AssemblePanel")) _assemblePanel = panel;
  SceneObject* pad = find("KartDisplayShow/RotPad");
  _mainPanel = find("MainObjects");
  // BackButton, AssemblePanel, RotPad and MainObjects itself must be looked up before this line.
  // The path grows for good, so InitView is to run once for each view.
  _viewPath += "/MainObjects";
  struct Tab {
    Ref<Button>& button;
    const char* name;
    void (UIFactoryView::*clicked)();
  };
  // The reference lets the loop fill the member of the view itself. The handler copies the method
  // pointer, since the table is gone after the loop.
  for (const Tab& tab : {Tab{_charBtn, "CharacterButton", &UIFactoryView::OnClickCharBtn},
                         {_kartBtn, "KartButton", &UIFactoryView::OnClickKartBtn},
                         {_wheelBtn, "WheelButton", &UIFactoryView::OnClickWheelBtn}}) {
    SceneObject* found = find(tab.name);
    tab.button = found ? found->GetComponent<Button>() : nullptr;
    if (found)
      EventTriggerListener::GetTab(found)->onClick = [self, clicked = tab.clicked](SceneObject*) {
        (*self.*clicked)();
      };
  }
  _item = find("Scroll View/Viewport/Item");
  if (_item) {
    // The copies inherit this component, and ShowDetailItemCell uses it without a check. The
    // template itself stays hidden.
    _item->AddComponent<AssembleCell>();
    _item->SetActive(false);
  }
  SceneObject* content = find("Scroll View/Viewport/Content");
  _content = content ? content->GetComponent<GridLayoutGroup>() : nullptr;
  // The rest, from dragging to the plans and the strengthening rows, is set up only when there is
  // a pad.
  if (!pad) return;
  _RotPad = pad;
  EventTriggerListener::Get(pad)->onDragWithData = [self](SceneObject* dragged, const PointerEvent& event) {
    self->OnMoveRotPad(dragged, event);
  };
  onClick(find("AssembleBtn"), [self](SceneObject*) { self->OnClickAssemBtn(); });
  // The first plan starts out with the same grey that a clicked plan gets.
  Tint(s1 ? s1->GetComponent<Image>() : nullptr, kGray);
  for (const Object& plan : {s1, s2, s3, s4})
    onClick(plan, [self](SceneObject* clicked) { self->OnClickSolutionBtn(clicked); });
  onClick(saveText ? &saveText->Owner() : nullptr, [self](SceneObject*) { self->OnClickSaveSolutionBtn(); });
  InitStrengthPanel();
}

void UIFactoryView::OnInitDetailView() {
  _ButtonImageStatus(_charBtn);
  // Old cells go first, because both steps below only append.
  if (_content) GameObjectUtils::DestroyChildren(_content->Owner());
  OnShowTestData(0);
  for (auto [driver, count] : Menu().RoleData)
    ShowDetailItemCell(RzConfig::Instance().KartRoleCfg.GetRzKartRoleUnitCfg(driver), driver, charTextture);
}

// Lists a whole table: 0 for drivers, 1 for karts, 2 for wheels; any other type adds nothing. The
// picture is picked by the position of the row, not by its id.
void UIFactoryView::OnShowTestData(int type) {
  const RzConfig& tables = RzConfig::Instance();
  auto show = [this](const auto& rows, const Sprites& pictures) {
    for (int row = 0; row < static_cast<int>(rows.size()); ++row)
      ShowDetailItemCell(rows[static_cast<size_t>(row)], row, pictures);
  };
  if (type == 0) show(tables.KartRoleCfg.kart_roles, charTextture);
  if (type == 1) show(tables.KartBodyCfg.kart_bodies, kartTexture);
  if (type == 2) show(tables.KartWheelCfg.kart_wheels, wheelTexture);
}

template <class Row>
void UIFactoryView::ShowDetailItemCell(const std::shared_ptr<Row>& row, int index, const Sprites& pictures) {
  // A null row, such as a driver that the table does not know, makes no cell.
  if (!row || !_item || !_content) return;
  SceneObject* cell = Instantiate(*_item, &_content->GetTransform());
  cell->name = TypeOf<Row>().name + "_" + std::to_string(index);
  cell->GetTransform().SetLocalScale(kOne);
  // The template is inactive, so each copy has to be switched on here. A kart that is not to be
  // shown still gets its cell, but a hidden one.
  cell->SetActive(cell->GetComponent<AssembleCell>()->SetData(row));
  if (Transform* icon = cell->GetTransform().Find("Icon")) SetSprite(icon->GetComponent<Image>(), At(pictures, index));
}

void UIFactoryView::_ButtonImageStatus(const Button* selected) {
  for (Button* tab : {_charBtn.Get(), _kartBtn.Get(), _wheelBtn.Get()}) {
    if (!tab) continue;
    bool isSelected = tab == selected;
    // The flag serves as the index: picture 0 for the other tabs, 1 for the selected one.
    SetSprite(tab->GetComponent<Image>(), At(myTex, isSelected));
    RectTransform* place = tab->GetTransform().AsRect();
    if (!place) continue;
    // The selected tab is larger and stands 14 units further right; its height on the panel does
    // not change.
    place->SetLocalPosition({isSelected ? -505.0f : -519.0f, place->LocalPosition().y, 0});
    place->SetSizeDelta(isSelected ? Vector2{301, 123} : Vector2{228, 96});
  }
}

// One of the two panels shows at a time, and the kart moves left to make room for the assembly
// panel.
void UIFactoryView::ShowAssembly(bool on) {
  Show(_assemblePanel, on);
  Show(_mainPanel, !on);
  if (KartShowPanel) KartShowPanel->SetLocalPosition(on ? Vector3{36, -43, 0} : Vector3{199, -43, 1});
}

void UIFactoryView::OnClickBackBtn() {
  // During matching, back closes the whole panel and lets the Lua side reset its view. Otherwise
  // it only leads from the assembly panel to the main one, and does nothing when that is already
  // showing.
  if (LuaSystem::LuaValue::Get<int>("RzLuaData.isMatching") == 1) {
    Owner().SetActive(false);
    if (App::uiManager) App::uiManager->OperateCommonBack(true);
    LuaUtil::CallMethod("Game", "OnResetMatchView");
  } else if (_assemblePanel && _assemblePanel->ActiveSelf()) {
    ShowAssembly(false);
  }
}

void UIFactoryView::OnClickAssemBtn() {
  ShowAssembly(true);
  OnRefreshAssemOwnData();
}

void UIFactoryView::OnRefreshAssemOwnData() {
  constexpr int kStrengtheningPart = 4;
  if (ItemPartDetailParent) GameObjectUtils::DestroyChildren(ItemPartDetailParent->Owner());
  const RzConfig& tables = RzConfig::Instance();
  // Rebuilt from scratch, so items that are no longer owned disappear.
  Menu().FactoryAssembleItemsDict.clear();
  for (auto [id, count] : Menu().OwnAllData) {
    auto item = tables.ItemDescCfg.GetRzItemDescUnitCfg(static_cast<int>(id));
    // An item counts only if it is a strengthening part and also has a row in the strength table.
    // The count is stored under the itemId of its row.
    if (item && item->itemType == kStrengtheningPart && tables.StrengthDescCfg.GetStrengthDescUnitCfg(item->itemTypeId))
      Menu().FactoryAssembleItemsDict[item->itemId] = count;
  }
}

void UIFactoryView::OnClickSolutionBtn(SceneObject* obj) {
  Tint(obj->GetComponent<Image>(), kGray);
  // The name of the object holds the plan number from 0: "2" selects plan 2 and the button reads
  // 3. Negative numbers become 0, as the cast would turn them into huge ones.
  planId = static_cast<uint32_t>(std::max(NumberIn(obj->name), 0));
  Write(saveText, InWords("保存方案 {0}", int64_t{planId} + 1));
}

// Each equipment type gets a visible row and, right after it, a hidden extra one: type 3 makes "3"
// and "3_Extra". The rows are appended, so a second call would double them.
void UIFactoryView::InitStrengthPanel() {
  if (!ItemParts || !ItemPartsExtra || !ItemPartsParent) return;
  for (const auto& [type, parts] : Menu().EquipsData) {
    SceneObject* row = Instantiate(*ItemParts, ItemPartsParent);
    row->SetActive(true);
    row->name = std::to_string(type);
    row->AddComponent<StrengthCell>()->InitCell(type);
    SceneObject* extra = Instantiate(*ItemPartsExtra, ItemPartsParent);
    extra->SetActive(false);
    extra->name = row->name + "_Extra";
  }
}

// Slots are found by the name of their object, which must be the plain number, and not by SlotId.
UIFactoryView::SlotCell* UIFactoryView::GetSlotCell(int slotId) const {
  Transform* slot = _soltParentTrans ? _soltParentTrans->Find(std::to_string(slotId)) : nullptr;
  return slot ? slot->GetComponent<SlotCell>() : nullptr;
}

// Gives the first cell with this id, or null if there is none; empty entries are skipped.
UIFactoryView::WarehouseCell* UIFactoryView::GetCell(int strenId) const {
  for (const auto& cell : _wareCellList)
    if (cell && cell->typedId == strenId) return cell;
  return nullptr;
}

static void DescribeFactoryView() {
  using V = UIFactoryView;
  // The cells are described without fields, since their setup methods fill them in code.
  Describe<V::AssembleCell>("UIFactoryView.AssembleCell", "Component");
  Describe<V::StrengthCell>("UIFactoryView.StrengthCell", "Component");
  Describe<V::WarehouseCell>("UIFactoryView.WarehouseCell", "Component");
  Describe<V::SlotCell>("UIFactoryView.SlotCell", "Component");
  // The names are separate strings, so renaming a member does not change the name it is described
  // under.
  Describe<V> view("UIFactoryView", "Component");
  view.Field("_backBtn", &V::_backBtn).Field("KartShowPanel", &V::KartShowPanel).Field("kartTexture", &V::kartTexture);
  view.Field("wheelTexture", &V::wheelTexture).Field("charTextture", &V::charTextture).Field("myTex", &V::myTex);
  view.Field("ItemParts", &V::ItemParts).Field("ItemPartsExtra", &V::ItemPartsExtra);
  view.Field("ItemPartsParent", &V::ItemPartsParent).Field("ItemPartDetailParent", &V::ItemPartDetailParent);
  view.Field("s1", &V::s1).Field("s2", &V::s2).Field("s3", &V::s3).Field("s4", &V::s4);
  view.Field("saveText", &V::saveText).Field("_soltParentTrans", &V::_soltParentTrans);
}
static const engine::Description factoryView(&DescribeFactoryView);
