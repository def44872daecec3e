// A panel on which a driver, a kart and its wheels are put together, with the strengthening parts beside them. It is
// found below the interface's root as "UI_Factory".
#pragma once

#include <string>
#include <vector>

#include "config/Tables.h"
#include "engine/Layout.h"
#include "engine/Text.h"
#include "engine/Widgets.h"

class UIFactoryView : public engine::Component {
 public:
  using Object = engine::Ref<engine::SceneObject>;
  using Sprites = std::vector<engine::Ref<engine::Sprite>>;

  // A driver, a kart or wheels to choose.
  class AssembleCell : public engine::Component, public engine::UiListener {
   public:
    std::shared_ptr<RzKartRoleUnitCfg> db_Role;
    std::shared_ptr<RzKartBodyUnitCfg> db_Kart;
    std::shared_ptr<RzKartWheelUnitCfg> db_Wheel;
    engine::Ref<engine::Text> _num;
    // False for what is not to be shown.
    bool SetData(std::shared_ptr<RzKartRoleUnitCfg> row);
    bool SetData(std::shared_ptr<RzKartBodyUnitCfg> row);
    bool SetData(std::shared_ptr<RzKartWheelUnitCfg> row);
    void SetPolySpeed() {}
    engine::UiEventMask ListensTo() const override;
    void OnUiEvent(engine::UiEventKind kind, engine::PointerEvent& event) override;

   private:
    void FindNumber();
  };
  // The parts of one place on a kart.
  class StrengthCell : public engine::Component {
   public:
    int _type = -1;
    void InitCell(int type);
  };
  // A part that the player owns.
  class WarehouseCell : public engine::Component, public engine::UiListener {
   public:
    int typedId = 0, itemId = 0;
    engine::Ref<engine::Image> _icon;
    engine::Ref<engine::Text> _num;
    bool _canClick = false;
    void OnInitCell(int id, int num, int item);
    void SetClickEnable(bool clickAble);
    void UpdateCell();  // one less
    engine::UiEventMask ListensTo() const override;
    void OnUiEvent(engine::UiEventKind kind, engine::PointerEvent& event) override;
  };
  // A place for a part; a click marks it, or takes the mark away.
  class SlotCell : public engine::Component, public engine::UiListener {
   public:
    int SlotId = 0;
    engine::Ref<engine::Image> _slotImg;
    void OnInitCell(int id);
    void OnUpdateImg(int typeId);
    engine::UiEventMask ListensTo() const override;
    void OnUiEvent(engine::UiEventKind kind, engine::PointerEvent& event) override;
  };

  Object _backBtn, _item, _RotPad, _mainPanel, _assemblePanel, ItemParts, ItemPartsExtra, s1, s2, s3, s4;
  engine::Ref<engine::Button> _charBtn, _kartBtn, _wheelBtn;
  engine::Ref<engine::GridLayoutGroup> _content;
  engine::Ref<engine::RectTransform> KartShowPanel;
  engine::Ref<engine::Transform> ItemPartsParent, ItemPartDetailParent, _soltParentTrans;
  Sprites kartTexture, wheelTexture, charTextture;  // by id
  Sprites myTex;                                    // of a tab, and of the chosen one
  engine::Ref<engine::Text> saveText;
  std::vector<engine::Ref<WarehouseCell>> _wareCellList;
  int strengthTypeSelected = -1, _selectSlot = -1;
  uint32_t planId = 0;

  // Once for each view.
  void InitView();
  void OnInitDetailView();
  void OnShowTestData(int type);  // 0: all drivers, 1: karts, 2: wheels
  void _ButtonImageStatus(const engine::Button* selected);
  void OnClickBackBtn();
  void OnClickAssemBtn();
  void OnRefreshAssemOwnData();
  void OnClickSolutionBtn(engine::SceneObject* obj);
  void InitStrengthPanel();
  SlotCell* GetSlotCell(int slotId) const;
  WarehouseCell* GetCell(int strenId) const;
  void OnClickSoltCell(int slot) { _selectSlot = slot; }

  // ---- these have no effect ----
  void OnClickCharBtn() {}
  void OnClickKartBtn() {}
  void OnClickWheelBtn() {}
  void OnClickSaveSolutionBtn() {}
  void OnMoveRotPad(engine::SceneObject* pad, const engine::PointerEvent& event) {}
  void OnInitBtnImg() {}
  void OnSetBtnDetailImg(int id) {}

 private:
  // Shows a row of a table, unless it is hidden.
  template <class Row>
  void ShowDetailItemCell(const std::shared_ptr<Row>& row, int index, const Sprites& pictures);
  void ShowAssembly(bool on);
  std::string _viewPath = "UI_Factory";
};
