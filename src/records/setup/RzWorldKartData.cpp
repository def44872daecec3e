// One kart as the race simulation gets it: the physics of its parts, added up.
#include "config/ConfigHelper.h"
#include "core/StringUtils.h"
#include "scripting/LuaValue.h"
#include "setup/RzData.h"
#include "setup/RzUtility.h"
#include "setup/RzWorldData.h"

using engine::ByteWriter;
using engine::Value;
using engine::Vector3;
using LuaSystem::ConfigHelper;
using LuaSystem::LuaValue;

namespace {

using Places = RzKartSuspensionUnitExCfg;

// For each place of a wheel, the columns of the table that describe it.
struct PlaceColumns {
  // Pointers to members let one slot number pick the same seven values for any wheel, although
  // each place has columns with names of their own.
  float Places::*x, Places::*y, Places::*z, Places::*length, Places::*jumpSpeed, Places::*acc, Places::*damp;
};
// Pastes the name of the place into the column names: PLACE(LF) starts with LF_pos_X and ends with
// LF_Sus_Damp.
#define PLACE(slot)                                                                               \
  {                                                                                               \
    &Places::slot##_pos_X, &Places::slot##_pos_Y, &Places::slot##_pos_Z, &Places::slot##_Sus_Len, \
        &Places::slot##_Sus_Jump_Speed, &Places::slot##_Sus_Acc, &Places::slot##_Sus_Damp         \
  }
// A slot number indexes this array, so the order has to match the WP_ constants.
constexpr PlaceColumns kPlaces[WP_NUM] = {PLACE(LF), PLACE(CF), PLACE(RF), PLACE(LC),
                                          PLACE(RC), PLACE(LB), PLACE(CB), PLACE(RB)};
#undef PLACE

// Each slot has one bit. With wheel_exist 5, binary 101, slots 0 and 2 have a wheel and slot 1 has
// none.
bool HasWheel(const Places& places, int slot) { return places.wheel_exist >> slot & 1; }

// The row of AIKartCfg that drives in races through the device's camera.
constexpr int kArKart = 37;

}  // namespace

// ---- what it is made of ----

RzWorldKartData RzWorldKartData::Whole(const RzPlayerData& racer, bool isDecorated) {
  RzWorldKartData kart = Of(racer, racer.inGamePos);
  kart.CopyTrackData(racer.aiTrackData);
  // Has to come before the driver's bonuses: it clears strenIds, while CopyRoleStrengthData
  // appends to it.
  kart.CopyStrenData(racer.strenLev);
  kart.CopyRoleStrengthData(racer.charId, racer.roleLevel);
  // Without decorations propertyIds stays empty, and Physics adds the strength bonuses alone.
  if (isDecorated) kart.CopyAllPropertyId(racer);
  kart.GenKartPhys();
  return kart;
}

RzWorldKartData RzWorldKartData::Of(const RzPlayerData& player, int startPos) {
  RzWorldKartData kart;
  kart.playerLevel = player.playerLevel;
  kart.kartId = player.kartId;
  kart.wheelId = player.wheelId;
  kart.charId = player.charId;
  kart.roleLevel = player.roleLevel;
  kart.start_pos = static_cast<uint8_t>(startPos);
  kart.team_id = player.teamId;
  // Zero is a valid id here. A negative one marks a racer who isn't driven by the computer.
  kart.ai_player = player.aiId >= 0;
  kart.ai_id = player.aiId;
  kart.ai_kart_id = player.aiKartId;
  return kart;
}

void RzWorldKartData::CopyTrackData(const std::vector<int>& path) {
  if (!path.empty()) ai_track = path;
}

void RzWorldKartData::CopyStrenData(int strenLev) {
  strenIds.clear();
  Value levels = LuaValue::GetTable("StrenLevCfg");
  // The bonuses pile up: at strenLev 3 each row with an id of 3 or less gives its porpId, not just
  // the row of level 3.
  for (int i = 0, count = levels.Count(); i < count; ++i)
    if (LuaValue::To<int>(levels[i]["id"]) <= strenLev) strenIds.push_back(LuaValue::To<int>(levels[i]["porpId"]));
}

void RzWorldKartData::CopyRoleStrengthData(int roleId, int level) {
  Value rows = LuaValue::GetTable("RoleStrenLevCfg");
  // Without the table there are no such bonuses, and that is no error.
  if (rows.IsNone()) return;
  // Scripts count rows from 1. A driver has as many of these bonuses as his level says.
  Value list = LuaValue::GetTable("KartRoleCfg")[roleId - 1]["strengthenLevelIdList"];
  std::vector<std::string> ids = StringUtils::ParseStringArr(LuaValue::To<std::string>(list), ':');
  // The level limits the places that are read, not the bonuses found. With "7:-1:9" and level 2,
  // row 7 is added, the -1 uses up the second place, and 9 is not reached.
  for (size_t i = 0; i < ids.size() && static_cast<int>(i) < level; ++i) {
    auto id = StringUtils::ParseInt(ids[i]);
    // Text that is no number stops the race from being described, whereas -1 and an id without a
    // row are passed over.
    if (!id) throw std::runtime_error("strengthenLevelIdList: \"" + ids[i] + "\" is no number");
    if (*id == -1) continue;
    Value row = rows[*id - 1];
    if (!row.IsNone()) strenIds.push_back(LuaValue::To<int>(row["porpId"]));
  }
}

void RzWorldKartData::CopyAllPropertyId(const RzPlayerData& player) {
  propertyIds.clear();
  // The rows are of different types, so the lambda is generic. It needs no more of them than
  // _modelParamId, and a decoration without a row adds nothing.
  auto add = [&](const auto& row) {
    if (row) propertyIds.push_back(row->_modelParamId);
  };
  const RzConfig& tables = RzConfig::Instance();
  add(tables.DecoAerialCfg.GetRzDecoAerialUnitCfg(player.aerialId));
  add(ConfigHelper::GetKartSkinCfgBySkinId(player.kartSkinId));
  add(tables.DecoNitroCfg.GetRzDecoNitroUnitCfg(player.gasFacadeId));
  add(tables.DecoPaintCfg.GetRzDecoPaintUnitCfg(player.paintFacadeId));
  add(tables.DecoRoleHatCfg.GetRzDecoRoleHatUnitCfg(player.charHatId));
  add(ConfigHelper::GetRoleSkinCfgBySkinId(player.charSkinId));
  add(tables.DecoTyreCfg.GetRzDecoTyreUnitCfg(player.treadFacadeId));
}

// ---- wheels ----

Vector3 RzWorldKartData::GetWheelPos(const Places& places, int slot) {
  // The slot isn't checked here or in GetSuspensionParam. It must lie between 0 and WP_NUM - 1.
  const PlaceColumns& place = kPlaces[slot];
  return {places.*place.x, places.*place.y, places.*place.z};
}

float RzWorldKartData::GetFrontWheelPosY(const Places& places) {
  // The first front wheel that exists, from left to right, gives the height against which the
  // radius of every wheel is worked out. Without a front wheel that height is 0.
  for (int slot : {WP_LF, WP_CF, WP_RF})
    if (HasWheel(places, slot)) return places.*kPlaces[slot].y;
  return 0;
}

RzSuspension RzWorldKartData::GetSuspensionParam(const Places& places, int slot) {
  const PlaceColumns& place = kPlaces[slot];
  return {places.*place.length, places.*place.jumpSpeed, places.*place.acc, places.*place.damp};
}

void RzWorldKartData::SetWheelCfg(int slot, Vector3 position, float radius, const RzSuspension& suspension) {
  // A slot outside the array is ignored, so nothing is written past its end.
  if (slot < 0 || slot >= WP_NUM) return;
  wheel_phys_cfg[static_cast<size_t>(slot)].SetWheelData(slot, position, radius, suspension);
}

void RzWorldKartData::GenKartPhys() {
  const RzConfig& tables = RzConfig::Instance();
  auto body = tables.KartBodyCfg.GetRzKartBodyUnitCfg(kartId);
  auto wheel = tables.KartWheelCfg.GetRzKartWheelUnitCfg(wheelId);
  auto driver = tables.KartRoleCfg.GetRzKartRoleUnitCfg(charId);
  // Leaving here or at the second check keeps the wheels invalid and the box at its default, and
  // Export still writes them in that state.
  if (!body || !wheel || !driver) return;
  // The type of the wheel picks one of the body's three frames: 2 the big one, 0 the small one,
  // any other value the middle one. The frame then leads to both suspension tables.
  int frame = wheel->_type == 2 ? body->_susBigId : wheel->_type == 0 ? body->_susSmallId : body->_susMidId;
  auto suspension = tables.KartSuspensionCfg.GetRzKartSuspensionUnitCfg(frame);
  auto places = config::RowAt(tables.KartSuspensionExCfg.kart_suspensions_ex, frame);
  auto box = config::RowAt(tables.KartBodyExCfg.kart_bodies_ex, kartId);
  if (!suspension || !places || !box) return;

  float scale = driver->_kartScale, front = GetFrontWheelPosY(*places);
  // The centre of the collision box, moved by the body's offsets. Wheel positions are stored
  // relative to it, so both have to be scaled alike before the subtraction.
  Vector3 centre = Vector3{box->pos_X, box->pos_Y + body->_offset, box->pos_Z + body->_offsetZ} * scale;
  for (int slot = 0; slot < WP_NUM; ++slot) {
    // A slot that is passed over keeps is_valid at 0.
    if (!HasWheel(*places, slot)) continue;
    Vector3 position = GetWheelPos(*places, slot);
    // Brings the lowest points of all wheels to one height. At scale 1, with the front wheel at
    // 0.3 and a basic radius of 0.25, a wheel at 0.35 gets 0.35 - 0.3 + 0.25 = 0.3, and both reach
    // down to 0.05.
    float radius = scale * (position.y - front + wheel->_radius * suspension->_wheelScale);
    SetWheelCfg(slot, position * scale - centre, radius, GetSuspensionParam(*places, slot));
  }
  col_size = {box->size_X, box->size_Y, box->size_Z};
}

// ---- physics ----

static const RzKartUnitCfg& Needed(const std::shared_ptr<RzKartUnitCfg>& row, const char* what, int id) {
  // The result refers into the row, so callers use it within the same statement, while the
  // temporary pointer to the row still lives.
  if (!row) throw std::runtime_error(std::string("no physics for ") + what + " " + std::to_string(id));
  return *row;
}

RzKartUnitCfg RzWorldKartData::Physics() const {
  const RzConfig& tables = RzConfig::Instance();
  RzKartUnitCfg sum;
  // The kart's row starts the sum and the others are added to it, so the copy has to come first.
  Needed(tables.KartCfg.GetRzKartUnitCfg(kartId), "kart", kartId).CopyTo(sum);
  Needed(tables.WheelParamCfg.GetRzKartUnitCfg(wheelId), "wheels", wheelId).AddTo(sum);
  Needed(tables.CharParamCfg.GetRzKartUnitCfg(charId), "driver", charId).AddTo(sum);
  // A bonus without a row is left out silently, unlike the three parts above, which have to exist.
  for (const auto* ids : {&propertyIds, &strenIds})
    for (int id : *ids)
      if (auto bonus = tables.ModelParamCfg.GetRzKartUnitCfg(id)) bonus->AddTo(sum);

  // A computer's kart drives by a row of its own, but keeps the mass of the kart that one sees.
  auto replace = [&](int id) {
    auto row = tables.AIKartCfg.GetRzKartUnitCfg(id);
    if (!row) return;
    // The mass is that of the finished sum, with wheels, driver and bonuses. It is set aside
    // because the copy overwrites it.
    float mass = sum.mass;
    row->CopyTo(sum);
    sum.mass = mass;
  };
  // Being driven by the computer isn't enough: ai_id must also have a row in AIActionCfg, or the
  // kart keeps its summed physics.
  if (ai_player != 0 && tables.AIActionCfg.GetRzAIActionUnitCfg(ai_id)) replace(ai_kart_id);
  // Comes last, so in such a race this row also replaces what a computer's kart was just given.
  if (Race().iGameSubType == RzInGameSubType::IGST_AR) replace(kArKart);
  return sum;
}

// ---- writing ----

void RzWheelData::Export(ByteWriter& out) const {
  out.Write(is_valid);
  out.Write(wheel_idx);
  RzUtility::ExportVector3(wheel_pos, out);
  for (float value : {wheel_radius, suspension.length, suspension.jumpSpeed, suspension.acc, suspension.damp})
    out.Write(value);
}

void RzWorldKartData::Export(ByteWriter& out) const {
  out.Write(start_pos);
  RzUtility::ExportVector3(col_size, out);
  out.Write(team_id);
  out.Write(ai_player);
  RzUtility::ExportInt32(ai_id, out);
  RzUtility::ExportInt32(ai_kart_id, out);
  // The length goes ahead of the path, so an empty path is a single 0.
  RzUtility::ExportInt16(static_cast<int>(ai_track.size()), out);
  for (int road : ai_track) RzUtility::ExportInt16(road, out);
  for (int value : {kartId, wheelId, charId, playerLevel, roleLevel}) RzUtility::ExportInt16(value, out);
  // The physics are added up at this moment, so changes to the ids count until the export. If a
  // part is missing, this throws after the values above have been written.
  Physics().ExportCore(out);
  // All WP_NUM slots are written, with or without a wheel, so this part has the same length for
  // every kart.
  for (const RzWheelData& wheel : wheel_phys_cfg) wheel.Export(out);
}
