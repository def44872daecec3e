// Functions for menu scripts about the tables. Scripts call them on the UguiManager. Ids are places in the list.
#include "config/ConfigHelper.h"
#include "config/LocalizationMgr.h"
#include "config/Tables.h"
#include "engine/Types.h"
#include "ui/UguiManager.h"

using U = mygui::UguiManager;
using KartCfg = std::shared_ptr<RzKartUnitCfg>;

// The row that GetDetailUnitCfg and GetPlanUnitCfg return. Each call overwrites it.
static const KartCfg cfg = std::make_shared<RzKartUnitCfg>();

// Without a row, the fields stay 0.
static void Copy(const KartCfg& row, RzKartUnitCfg& to) {
  // Leaves the target untouched when there is no row, so callers must pass one that is already
  // zeroed.
  if (row) row->CopyTo(to);
}
static void AddUp(const KartCfg& row, RzKartUnitCfg& to) {
  if (row) row->AddTo(to);
}

// For a role this is the driver's row alone, and wheelId is ignored. For anything else it is the
// kart's row with that of the wheels added.
static KartCfg GetDetailUnitCfg(U&, int type, int typeid_, int wheelId) {
  RzConfig& tables = RzConfig::Instance();
  *cfg = {};
  // Every type but Role takes the other branch, so typeid_ is then read as a kart's id, even if
  // the type is Tyre.
  if (type == static_cast<int>(ItemType::Role)) {
    Copy(config::RowAt(tables.CharParamCfg.chars, typeid_), *cfg);
  } else {
    Copy(config::RowAt(tables.KartCfg.karts, typeid_), *cfg);
    // Copy comes first and AddUp second, so that the wheels add to the kart's values. If the kart
    // has no row, they add to the zeros from the reset above.
    AddUp(config::RowAt(tables.WheelParamCfg.wheels, wheelId), *cfg);
  }
  return cfg;
}

// Returns a single row, without adding others to it. The result is a new object at each call, so
// scripts can keep several and compare them, which the shared row of the other two functions does
// not allow.
static KartCfg GetUnitCfgByType(U&, int type, int typeId) {
  RzConfig& tables = RzConfig::Instance();
  auto row = std::make_shared<RzKartUnitCfg>();
  switch (static_cast<ItemType>(type)) {
    case ItemType::Role: Copy(config::RowAt(tables.CharParamCfg.chars, typeId), *row); break;
    case ItemType::Kart: Copy(config::RowAt(tables.KartCfg.karts, typeId), *row); break;
    case ItemType::Tyre: Copy(config::RowAt(tables.WheelParamCfg.wheels, typeId), *row); break;
    // An unknown type gives a row of zeros, not none, so scripts can read its fields without a
    // check.
    default: break;
  }
  return row;
}

// Sums up kart, wheels and driver. An id without a row adds nothing, and the rest still counts.
// The result is the same object that GetDetailUnitCfg returns, so a script that needs both must
// read the values of the first before it calls the second.
static KartCfg GetPlanUnitCfg(U&, int charId, int kartId, int wheelId) {
  RzConfig& tables = RzConfig::Instance();
  *cfg = {};
  Copy(config::RowAt(tables.KartCfg.karts, kartId), *cfg);
  AddUp(config::RowAt(tables.WheelParamCfg.wheels, wheelId), *cfg);
  AddUp(config::RowAt(tables.CharParamCfg.chars, charId), *cfg);
  return cfg;
}

static const engine::Description tablesForScripts(
    [] {
      // The lambdas with RowAt pass its result on as it is, so scripts must expect none for an id
      // without a row. The three functions above always return an object. GetLanguageString takes
      // an optional key, so a script may pass nil and leave that case to GetTextById.
      engine::Describe<U>()
          .Operation("GetDetailUnitCfg", &GetDetailUnitCfg)
          .Operation("GetUnitCfgByType", &GetUnitCfgByType)
          .Operation("GetPlanUnitCfg", &GetPlanUnitCfg)
          .Operation(
              "GetDetailRoleCfg",
              +[](U&, int id) { return config::RowAt(RzConfig::Instance().KartRoleCfg.kart_roles, id); })
          .Operation(
              "GetDetailRzBodyCfg",
              +[](U&, int id) { return config::RowAt(RzConfig::Instance().KartBodyCfg.kart_bodies, id); })
          .Operation(
              "GetDetailRzWheelCfg",
              +[](U&, int id) { return config::RowAt(RzConfig::Instance().KartWheelCfg.kart_wheels, id); })
          .Operation(
              "GetAerialCfg",
              +[](U&, int id) { return config::RowAt(RzConfig::Instance().DecoAerialCfg.deco_aerials, id); })
          .Operation(
              "GetNitroCfg",
              +[](U&, int id) { return config::RowAt(RzConfig::Instance().DecoNitroCfg.deco_nitros, id); })
          .Operation(
              "GetPaintCfg",
              +[](U&, int id) { return config::RowAt(RzConfig::Instance().DecoPaintCfg.deco_paints, id); })
          .Operation(
              "GetMallPackCfg",
              +[](U&, int id) { return config::RowAt(RzConfig::Instance().MallPackCfg.mallPacks, id); })
          .Operation(
              "GetTreadCfg", +[](U&, int id) { return config::RowAt(RzConfig::Instance().DecoTyreCfg.deco_tyres, id); })

          .Operation(
              "GetPlanScore", +[](U&, int role, int kart,
                                  int wheel) { return LuaSystem::ConfigHelper::CalPowerScore(role, kart, wheel); })
          .Operation(
              "GetLanguageString",
              +[](U&, const std::optional<std::string>& key) { return LocalizationMgr::GetTextById(key); });
    },
    true);
