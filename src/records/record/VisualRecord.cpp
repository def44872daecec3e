/*
 * Turns the bytes of one visual record into structs. Decode walks through the parts in a fixed
 * order: karts, ghosts, events of the race, states of boxes, coins and checkpoints, moving objects
 * and skill objects. Nothing in the bytes names a field, so one read too many or of the wrong
 * width shifts all that follows. The helpers share one reader, and Decode asks it only at the end
 * whether anything failed.
 */
#include "record/VisualRecord.h"

#include "record/RecordFields.h"

using engine::ByteReader;

namespace {

// Events of the race and of a kart are separate lists. Only types from `first` to `last` carry data in this one.
template <class Count>
void TakeEvents(ByteReader& in, std::vector<VisEvent>& events, VisEvtType first, VisEvtType last) {
  RecordFields take(in);
  events.reserve(16);
  // The smallest event is its type alone, hence the size of one 32-bit number. `Count` is the
  // width of the count itself, which differs between the two lists.
  events.resize(in.ReadCount<Count>(sizeof(int32_t)));
  for (VisEvent& event : events) {
    take(event.type);
    // Events are reused from the record before, so an old payload has to go even if the new type
    // carries none.
    event.payload = std::monostate();
    if (event.type < first || event.type > last) continue;
    // The type picks the payload's struct, which then reads its own fields. This keeps `type` and
    // `payload` matched, as VisEvent::As needs.
    VisPayloads::With(event.type, [&](auto payload) {
      payload.Each(take);
      event.payload = payload;
    });
    // A tool hit may count from 0 to MAX_KART_CNT karts; anything else fails the whole record.
    auto* hit = std::get_if<VisToolHit>(&event.payload);
    if (hit && (hit->count < 0 || hit->count > MAX_KART_CNT)) in.Fail();
  }
}

void TakeKart(ByteReader& in, VisKart& kart) {
  RecordFields take(in);
  take(kart.kart_status, kart.is_replay_kart, kart.kart_steer, kart.kart_ctrl);
  take(kart.logicPose.position, kart.logicPose.rotation, kart.realPose.position, kart.realPose.rotation);
  take(kart.visualYaw, kart.cur_speed_kmh, kart.real_speed_vec, kart.jump_height);
  take(kart.cur_lap, kart.lastLapTime, kart.lapTime, kart.raceTime);
  take(kart.cur_wp, kart.kartRank, kart.kartFloatLap, kart.kartFloatLapDistance);
  take(kart.kartToolResetReason, kart.kartToolId, kart.kartToolNum, kart.kartToolRollTimer);
  take(kart.kartSpeedAccumDisplay, kart.beginEngineValue, kart.reverseRunFlag, kart.itemCoinNum, kart.roadCoinNum);
  take(kart.kartDriftScore, kart.kartDriftScoreSection);
  take(kart.kartSkerLevel, kart.kartSkerNextValue, kart.kartSkeCurValue);
  take(kart.kartCheckPointScore, kart.specialSkillFlag);
  take(kart.skillStartTime, kart.skillRechargeTime, kart.skillInUseTime, kart.skillClickTime);
  take(kart.isInPelhamNightmare, kart.skillCount);
  // A 16-bit flag, of which only 1 announces a result. Without one `kart.result` keeps what an
  // earlier record left there, so look at hasResult first.
  kart.hasResult = in.Read<int16_t>() == 1;
  if (kart.hasResult) kart.result.ParseResultData(in);
  // The number of wheels is fixed at WP_NUM and isn't in the record.
  for (VisWheel& wheel : kart.wheels)
    take(wheel.suspension, wheel.steer, wheel.spin, wheel.flags, wheel.contact, wheel.normal);
  TakeEvents<uint16_t>(in, kart.events, VisEvtType::VKE_START_NITRO, VisEvtType::VKE_USE_ROLE_SKILL);
}

}  // namespace

std::string VisualRecord::Decode(std::span<const uint8_t> bytes, size_t kartCount) {
  ByteReader in(bytes);
  RecordFields take(in);
  std::string problem;
  // Fails the record when it counts more things than a race can have.
  auto takeCount = [&]<class Count>(const char* name, int most, Count count) -> size_t {
    // A negative count is taken as an empty list and is no fault: -1 gives 0.
    if (count <= most) return count > 0 ? static_cast<size_t>(count) : 0;
    problem = name + (" = " + std::to_string(count));
    return in.Fail(), 0;
  };
  auto takeStates = [&](const char* name, int most, std::vector<uint8_t>& states) {
    auto read = in.ReadBytes(takeCount(name, most, in.Read<uint8_t>()));
    states.assign(read.begin(), read.end());
  };

  take(logic_fps_factor);
  karts.resize(kartCount);
  for (VisKart& kart : karts) TakeKart(in, kart);
  // A ghost takes 40 bytes: 4 for the status, 12 and 16 for the pose, and 4 each for yaw and
  // steer.
  ghosts.resize(in.ReadCount<uint8_t>(40));
  for (VisGhost& ghost : ghosts)
    take(ghost.status, ghost.pose.position, ghost.pose.rotation, ghost.visualYaw, ghost.steer);
  TakeEvents<int16_t>(in, events, VisEvtType::VWE_RACE_START, VisEvtType::VWE_TOOL_HIT);
  takeStates("toolBoxNum", MAX_TOOLBOX_NUM, toolboxes);
  takeStates("coinNum", MAX_COIN_NUM, coins);
  takeStates("checkpointNum", MAX_CHECKPOINT_NUM, checkpoints);
  pathObjects.resize(takeCount("dynamicObjectNum(Path)", MAX_DYNAMICOBJECT_NUM, in.Read<uint8_t>()));
  for (DynamicObjectData& object : pathObjects) {
    take(object.id, object.type);
    // A piece is a position of 12 bytes and a rotation of 16. The record has them in turn, piece
    // by piece, while the object keeps two separate lists.
    object.SetCount(in.ReadCount<uint8_t>(28));
    for (size_t i = 0; i < object.pos.size(); ++i) take(object.pos[i], object.rot[i]);
  }
  rotatingObjects.resize(takeCount("dynamicObjectNum(Rot)", MAX_DYNAMICOBJECT_NUM, in.Read<uint8_t>()));
  for (DynamicObjectData& object : rotatingObjects) {
    // Turning objects have no count of pieces in the record. The one piece has to exist before
    // pos[0] and rot[0] are read into.
    object.SetCount(1);
    take(object.id, object.type, object.pos[0], object.rot[0]);
  }
  skillObjects.reserve(MAX_SKILLOBJECT_NUM);
  skillObjects.resize(takeCount("skillObjectNum", MAX_SKILLOBJECT_NUM, in.Read<int16_t>()));
  for (VisSkillObject& object : skillObjects) {
    take(object.key);
    object.Each(take);
  }
  // Only the limits in takeCount set `problem`; all other failures get the general text.
  if (in.Ok()) return {};
  return "RzVWorld.ParseVisData: " + (problem.empty() ? "the record ends too early" : problem);
}
