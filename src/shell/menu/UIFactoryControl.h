// Behind the panel that puts karts together: what is on its turntable, and the kart's figures in its radar chart.
#pragma once

#include "config/Tables.h"
#include "core/Modules.h"
#include "engine/Event.h"
#include "engine/Ui.h"

class AutoMoveAndRotate;
class KartShow;
class UIFactoryControl;
class UIFactoryView;

class UIFactoryModel : public Model {
 public:
  explicit UIFactoryModel(UIFactoryControl& owner) : Model("UIFactoryModel"), control(&owner) {}
  UIFactoryControl* control;
};

class UIFactoryControl : public Control {
 public:
  enum class em_Type { em_Char, em_Kart, em_Wheel, em_All };

  UIFactoryControl() : Control("UIFactoryControl"), model(*this) {}

  UIFactoryModel model;
  engine::Event<int, int, int> EventChangeRole;  // driver, skin, hat
  engine::Event<int, int> EventChangeKart;       // kart, skin
  engine::Event<int> EventChangeWheel;
  engine::Event<bool> EventRoleShow;
  engine::Event<const std::vector<int>&> EventChangeAll;  // driver, kart, wheels, driver's skin, hat, kart's skin
  em_Type TypeNow = em_Type::em_Char;
  engine::Ref<UIFactoryView> View;
  RzKartUnitCfg fc;  // the figures of the whole kart

  void OnAppInit() override;
  // Binds the turntable, which it makes where there is none. A test shows the first driver when nobody was chosen yet.
  void OnGameSceneInit(bool isTest);
  void SetSolution(int roleId, int kartId, int wheelId);
  void UpdateKartInfo();
  static int GetRoleId();
  static int GetWheelId();
  static int GetKartId();

  void SendEventChangePro(int value) { EventChangeRole.Raise(value, 0, 0); }
  void SendEventChangeKart(int value) { EventChangeKart.Raise(value, 0); }
  void SendEventChangeWheel(int value) { EventChangeWheel.Raise(value); }
  void SendEventRoleShow(bool value) { EventRoleShow.Raise(value); }
  void SendEventChangeAll(int roleId, int kartId, int wheelId, int roleSkinId, int hatId, int kartSkinId) {
    EventChangeAll.Raise({roleId, kartId, wheelId, roleSkinId, hatId, kartSkinId});
  }
  void SetModelShowVisible(bool ret1, bool ret2);

  engine::Sprite* GetCharImage(int value) const;
  engine::Sprite* GetKartImage(int value) const;
  engine::Sprite* GetWheelImage(int value) const;
  engine::Transform* GetEquipTrans() const;
  KartShow* GetKartShow() const;
  AutoMoveAndRotate* KartRotObj() const;

  // Of the stored choice; the arguments are not needed.
  void SetPolyData(int charId = 0, int kartId = 0, int wheelId = 0);
  void OnSetRadarData();
  void OnChangeStrenRadarView(int strenId);

 private:
  void Bind(engine::SceneObject& show);
  engine::Ref<KartShow> _kartShow;
  engine::Ref<AutoMoveAndRotate> _rotKart;
};
