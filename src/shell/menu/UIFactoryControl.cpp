/*
 * Announces the choice of driver, kart and wheels through events, and turns the stored choice into
 * the figures of the radar chart. OnAppInit finds the view and OnGameSceneInit the turntable;
 * SetSolution and UpdateKartInfo do nothing until a KartShow is bound. SetPolyData builds the sum
 * in fc, OnChangeStrenRadarView adds to that same sum, and both draw it through OnSetRadarData.
 */
#include "menu/UIFactoryControl.h"

#include "config/RzConfig.h"
#include "core/App.h"
#include "engine/Preferences.h"
#include "engine/SceneLoading.h"
#include "hud/HudTools.h"
#include "menu/UIFactoryRadarView.h"
#include "menu/UIFactoryView.h"
#include "resource/InGameResManager.h"
#include "setup/RzData.h"
#include "showroom/AutoMoveAndRotate.h"
#include "showroom/KartShow.h"
#include "ui/UguiManager.h"

using namespace engine;

static constexpr char kShow[] = "kartShowCamera";

void UIFactoryControl::OnAppInit() {
  RzData::Instance().menuData.OnTestStrengthData();
  Transform* root = App::uiManager ? App::uiManager->UIRoot() : nullptr;
  Transform* panel = root ? root->Find("UI_Factory") : nullptr;
  View = panel ? panel->GetComponent<UIFactoryView>() : nullptr;
}

void UIFactoryControl::Bind(SceneObject& show) {
  Transform* turntable = show.GetTransform().Find("RotRoot");
  Transform* kart = turntable ? turntable->Find("KartShow") : nullptr;
  _kartShow = kart ? kart->GetComponent<KartShow>() : nullptr;
  _rotKart = turntable ? turntable->GetComponent<AutoMoveAndRotate>() : nullptr;
}

void UIFactoryControl::OnGameSceneInit(bool isTest) {
  if (SceneObject* show = scenes::FindObject(kShow)) {
    // An object that is already in the scene is bound only once.
    if (!_kartShow) Bind(*show);
  } else if (SceneObject* source = InGameResManager::LoadPrefab(kShow)) {
    show = Instantiate(*source);
    // FindObject searches for this name, so the next call finds this copy instead of making
    // another.
    show->name = kShow;
    show->GetTransform().SetPosition({10, 0, 0});
    Bind(*show);
  }
  if (!isTest) return;
  // The default of -1 tells a missing choice from a stored id 0. One stored choice is enough to
  // keep the defaults away.
  for (const char* choice : {"roleId", "kartId", "wheelId"})
    if (Preferences::GetInt(choice, -1) != -1) return;
  auto driver = RzConfig::Instance().KartRoleCfg.GetRzKartRoleUnitCfg(0);
  if (!driver) return;
  // Raised directly, because SetSolution would drop the defaults when no turntable is bound.
  EventChangeRole.Raise(driver->id, 0, 0);
  EventChangeKart.Raise(driver->_defaultKartId, 0);
  EventChangeWheel.Raise(driver->_defaultWheelId);
}

// Shows the given ids without storing them here, while UpdateKartInfo and SetPolyData read the
// stored ones.
void UIFactoryControl::SetSolution(int roleId, int kartId, int wheelId) {
  if (!_kartShow) return;
  EventChangeRole.Raise(roleId, 0, 0);
  EventChangeKart.Raise(kartId, 0);
  EventChangeWheel.Raise(wheelId);
}

void UIFactoryControl::UpdateKartInfo() {
  if (!_kartShow) return;
  EventChangeRole.Raise(GetRoleId(), 0, 0);
  EventChangeWheel.Raise(GetWheelId());
  EventChangeKart.Raise(GetKartId(), 0);
}

int UIFactoryControl::GetRoleId() { return Preferences::GetInt("roleId"); }
int UIFactoryControl::GetWheelId() { return Preferences::GetInt("wheelId"); }
int UIFactoryControl::GetKartId() { return Preferences::GetInt("kartId"); }

// Only showing turns the kart back to its starting angle; hiding leaves the angle as it is.
void UIFactoryControl::SetModelShowVisible(bool ret1, bool) {
  if (ret1 && _rotKart) _rotKart->GetTransform().SetLocalEulerAngles({0, -155, 0});
}

Sprite* UIFactoryControl::GetCharImage(int value) const { return View ? hud::At(View->charTextture, value) : nullptr; }
Sprite* UIFactoryControl::GetKartImage(int value) const { return View ? hud::At(View->kartTexture, value) : nullptr; }
Sprite* UIFactoryControl::GetWheelImage(int value) const { return View ? hud::At(View->wheelTexture, value) : nullptr; }
KartShow* UIFactoryControl::GetKartShow() const { return _kartShow; }
AutoMoveAndRotate* UIFactoryControl::KartRotObj() const { return _rotKart; }
Transform* UIFactoryControl::GetEquipTrans() const { return _kartShow ? _kartShow->EquipEngine.Get() : nullptr; }

// ---- figures ----

void UIFactoryControl::SetPolyData(int, int, int) {
  const RzConfig& tables = RzConfig::Instance();
  // All three rows are looked up before fc is touched, so a missing one leaves the old figures and
  // chart in place.
  auto kart = tables.KartCfg.GetRzKartUnitCfg(GetKartId()),
       wheels = tables.WheelParamCfg.GetRzKartUnitCfg(GetWheelId()),
       driver = tables.CharParamCfg.GetRzKartUnitCfg(GetRoleId());
  if (!kart || !wheels || !driver) return;
  // Starting from a reset drops the parts that OnChangeStrenRadarView added. The kart's row goes
  // in first, as the base for the other two.
  RzUIData::ResetRzKartBase(fc);
  kart->CopyTo(fc);
  wheels->AddTo(fc);
  driver->AddTo(fc);
  OnSetRadarData();
}

void UIFactoryControl::OnSetRadarData() {
  auto* radar = View ? View->Owner().GetComponentInChildren<UIFactoryRadarView>(true) : nullptr;
  if (!radar) return;
  // Not clamped: with the range 60 to 140, a speed of 100 gives 0.5 and 150 gives 1.125, which
  // lies outside the rectangle. The two limits must differ.
  auto within = [](float value, float least, float most) { return (value - least) / (most - least); };
  const float handling = 5 * fc.drift_inner_angle - 4 * fc.drift_outer_angle + 3 * fc.max_speed_angle +
                         2 * fc.drift_angle + fc.min_speed_angle + fc.slide_angle;
  radar->SetValue(0, within(fc.max_speed, radar->minSpeed, radar->maxSpeed));
  radar->SetValue(5, within(fc.acc, radar->minAcc, radar->maxAcc));
  radar->SetValue(1, within(fc.mass, radar->minWeight, radar->maxWeight));
  radar->SetValue(4, fc.suv / 100);
  radar->SetValue(3, fc.traction / 100);
  // With an operBase of 12, a handling sum of 600 gives 600 / 12 / 100 = 0.5.
  radar->SetValue(2, handling / radar->operBase / 100);
}

void UIFactoryControl::OnChangeStrenRadarView(int strenId) {
  auto part = RzConfig::Instance().StrengthDescCfg.GetStrengthDescUnitCfg(strenId);
  if (!part) return;
  // The part stays in fc, so further calls add up until SetPolyData starts again.
  RzUIData::AddTo(fc, *part);
  OnSetRadarData();
}
