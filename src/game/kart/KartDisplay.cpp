/*
 * Builds karts that are not driven by reusing the base class and forcing its options. KartDisplay
 * turns demo ids into template names, and a separate flag then starts the build. KartShadow always
 * takes numbered in-race templates, and can switch between its two sets of wheels.
 */
#include "kart/KartDisplay.h"

using namespace engine;

// ---- from ids ----

void KartDisplay::Clear(bool) { KartDynamicBase::Clear(true); }

bool KartDisplay::LoadResources(bool) {
  for (std::string* name : {&bodyName, &suspensionName, &wheelName, &roleName}) {
    if (name->empty()) return false;
    // The check keeps a second load from turning "Kart_G" into "Kart_G_G".
    if (!name->ends_with("_G")) *name += "_G";
  }
  if (!KartDynamicBase::LoadResources(true)) return false;
  PutOnLayer(kLayerMainPlayer);
  return true;
}

void KartDisplay::Update() {
  // Taking the ids comes first, so that with both flags set the build in the same frame uses the
  // new names.
  if (std::exchange(LoadFromData, false)) TakeNumbers();
  if (std::exchange(UpdateOnce, false)) UpdateDisplay(true);
}

void KartDisplay::TakeNumbers() {
  if (DemoRoleId == -1 || DemoKartId == -1 || DemoWheelId == -1) return;
  const RzConfig& tables = RzConfig::Instance();
  // An id without a row falls back to row 0; only -1 leaves everything as it was.
  auto orFirst = [](auto row, auto first) { return row ? row : first; };
  auto role = orFirst(tables.KartRoleCfg.GetRzKartRoleUnitCfg(DemoRoleId), tables.KartRoleCfg.GetRzKartRoleUnitCfg(0));
  auto body = orFirst(tables.KartBodyCfg.GetRzKartBodyUnitCfg(DemoKartId), tables.KartBodyCfg.GetRzKartBodyUnitCfg(0));
  auto wheel =
      orFirst(tables.KartWheelCfg.GetRzKartWheelUnitCfg(DemoWheelId), tables.KartWheelCfg.GetRzKartWheelUnitCfg(0));
  auto suspension = role && body && wheel ? SuspensionFor(*body, *wheel) : nullptr;
  if (!suspension) return;
  TakeSizes(*role, *body, *wheel, *suspension);
  wheelName = wheel->_prefabDisplay + "_G";
  suspensionName = suspension->_prefabDisplay + "_G";
  bodyName = body->_prefabDisplay + "_G";
  roleName = role->_prefabDisplay + "_G";
}

// ---- for shadows ----

void KartShadow::TryUpdateKart(bool loadRole) {
  useAutoPrefab = loadInGamePrefab = true;
  KartDynamicBase::TryUpdateKart(loadRole);
}

bool KartShadow::LoadResources(bool) {
  // This must be set before the base loads, which fills in "Wh_Ant" only while the name is empty.
  antWheelName = "Wh_Ant_Static";
  if (!KartDynamicBase::LoadResources(true)) return false;
  PutOnLayer(kLayerMainPlayer);
  return true;
}

void KartShadow::SetKartType(int type) {
  if (type != 0 && type != 1) return;
  if (Role) Role->SetActive(false);
  // Both sets are loaded, so a change of type only switches them on and off and loads nothing.
  for (auto& wheel : CarWheels)
    if (wheel) wheel->SetActive(type == 0);
  for (auto& wheel : CarAntWheels) {
    if (!wheel) continue;
    wheel->SetActive(type == 1);
    for (auto* part : wheel->GetComponentsInChildren<Transform>())
      if (type == 1 && part->Name().starts_with("Effect")) part->Owner().SetActive(false);
  }
}

static void DescribeKartDisplay() {
  Describe<KartDisplay>("KartDisplay", "KartDynamicBase")
      .Field("LoadFromData", &KartDisplay::LoadFromData)
      .Field("DemoRoleId", &KartDisplay::DemoRoleId)
      .Field("DemoKartId", &KartDisplay::DemoKartId)
      .Field("DemoWheelId", &KartDisplay::DemoWheelId);
  Describe<KartShadow>("KartShadow", "KartDynamicBase").Operation("SetKartType", &KartShadow::SetKartType);
}
static const Description kartDisplayTypes(&DescribeKartDisplay);
