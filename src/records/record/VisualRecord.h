// What the simulation shows after each batch of steps, as plain structs. A record is decoded whole before any of it is
// applied: an event's handler may end the race, and then the simulation writes over the buffer.
#pragma once

#include <array>
#include <span>
#include <string>
#include <variant>
#include <vector>

#include "engine/Math.h"
#include "record/RzResultData.h"
#include "simulation/Contract.h"

struct VisEvent {
  VisEvtType type{};
  // Monostate for types without data.
  std::variant<std::monostate, VisKartFinish, VisToolHit, VisStartNitro, VisCrash, VisScreenCover, VisNitroJump,
               VisToolEvent, VisRespawn, VisCombo>
      payload;

  // `Payload` has to be the struct that belongs to `type`.
  template <class Payload>
  const Payload& As() const {
    return std::get<Payload>(payload);
  }
};

struct VisPose {
  engine::Vector3 position;
  engine::Quaternion rotation;
};

struct VisWheel {
  float suspension = 0, steer = 0, spin = 0;
  uint8_t flags = 0;  // of WheelFlag
  engine::Vector3 contact, normal;
};

struct VisKart {
  uint32_t kart_status = 0;
  bool is_replay_kart = false;
  uint8_t kart_steer = kSteerStraight;
  uint32_t kart_ctrl = 0;
  VisPose logicPose, realPose;
  float visualYaw = 0;  // degrees
  float cur_speed_kmh = 0;
  engine::Vector3 real_speed_vec;
  float jump_height = 0;
  uint8_t cur_lap = 0;                               // laps completed
  float lastLapTime = 0, lapTime = 0, raceTime = 0;  // seconds; the second is 0 in the first record of a lap
  int16_t cur_wp = 0;
  uint8_t kartRank = 0;
  float kartFloatLap = 0, kartFloatLapDistance = 0;
  int16_t kartToolResetReason = 0;
  int32_t kartToolId = 0, kartToolNum = 0;
  float kartToolRollTimer = 0, kartSpeedAccumDisplay = 0, beginEngineValue = 0;
  uint8_t reverseRunFlag = 0;  // 1: the wrong way
  uint8_t itemCoinNum = 0, roadCoinNum = 0;
  float kartDriftScore = 0, kartDriftScoreSection = 0;
  uint8_t kartSkerLevel = 0;
  float kartSkerNextValue = 0, kartSkeCurValue = 0;
  int32_t kartCheckPointScore = 0;
  bool specialSkillFlag = false;
  float skillStartTime = 0, skillRechargeTime = 0, skillInUseTime = 0, skillClickTime = 0;
  bool isInPelhamNightmare = false;
  int16_t skillCount = 0;
  bool hasResult = false;
  RzKartResult result;
  std::array<VisWheel, WP_NUM> wheels;
  std::vector<VisEvent> events;
};

struct VisGhost {
  uint32_t status = 0;
  VisPose pose;
  float visualYaw = 0, steer = 0;
};

// A moving thing of the track. One that travels along a path may have several pieces, one that turns has one.
struct DynamicObjectData {
  int16_t id = 0, type = 0;
  int num_obj = 0;  // pieces
  std::vector<engine::Vector3> pos;
  std::vector<engine::Quaternion> rot;

  void SetCount(size_t pieces) {
    num_obj = static_cast<int>(pieces);
    pos.resize(pieces);
    rot.resize(pieces);
  }
};

struct VisSkillObject {
  int32_t key = 0, instKey = 0;
  int16_t skillId = 0, state = 0;
  VisPose pose;
  int16_t targetKartId = 0, data = 0;
  // All but the key, in the order of the record.
  void Each(auto&& visit) { visit(instKey, skillId, state, pose.position, pose.rotation, targetKartId, data); }
};

struct VisualRecord {
  float logic_fps_factor = 1;
  std::vector<VisKart> karts;
  std::vector<VisGhost> ghosts;
  std::vector<VisEvent> events;  // of the race
  std::vector<uint8_t> toolboxes, coins, checkpoints;
  std::vector<DynamicObjectData> pathObjects, rotatingObjects;
  std::vector<VisSkillObject> skillObjects;

  // `kartCount` has to be given, as the record doesn't tell it. Returns what is wrong with the record, or an empty
  // text; after a fault the fields hold no meaning. Decode every record with the same object: that allocates nothing.
  std::string Decode(std::span<const uint8_t> bytes, size_t kartCount);
};
