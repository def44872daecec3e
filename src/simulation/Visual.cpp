/*
 * Turns the state of a World into the packed records that the program draws from. For each kart,
 * Write first moves the camera view and the body spring on by the steps since the last record.
 * WriteKart then reads both and puts the kart's block, which ends with a result block and the
 * kart's own events. After the karts come the events of the race, the boxes, coins, checkpoints,
 * movers and things, and the world's events are cleared. The order of the Put calls is the layout
 * itself, so moving, adding or dropping one shifts everything behind it for the reader.
 */
#include "simulation/Visual.h"

#include <algorithm>
#include <utility>

namespace sim {

namespace {

// Both helpers stop at the ends of the range instead of wrapping: B(300) gives 255 and B(-1) gives
// 0.
int16_t H(int value) { return static_cast<int16_t>(Clamp(value, -32768, 32767)); }
uint8_t B(int value) { return static_cast<uint8_t>(Clamp(value, 0, 255)); }

constexpr float kFastestLook = 2.6f;  // radians a second that a player can follow
constexpr float kGapDepth = 4;        // metres from the road's line to the land or water in a gap

// The degrees by which the body leans when it swings out so far. A row has them for the whole swing of a bend, a slide
// and a drift; between these they grow evenly.
float LeanOf(const KartRow& row, float swing) {
  // The sign is taken off for the search and put back at the end, so left and right lean alike.
  // With a turn row of 10 degrees and tilt 2, and a slide row of 20 and tilt 6, a swing of -15
  // gives -(2 + 0.5 * 4) = -4.
  const float side = swing < 0 ? -1.0f : 1.0f;
  float from = 0, lean = 0;
  for (auto [to, tilt] :
       {std::pair(row.turn_chassis_vis_angle, row.turn_tilt), std::pair(row.slide_chassis_vis_angle, row.slide_tilt),
        std::pair(row.drift_chassis_vis_angle, row.drift_tilt)}) {
    // An angle that is not beyond the last one is passed over, which also keeps the division below
    // from dividing by zero.
    if (to <= from) continue;
    if (swing * side < to) return side * Lerp(lean, tilt, (swing * side - from) / (to - from));
    from = to, lean = tilt;
  }
  // Beyond the widest row the lean stays at that row's tilt.
  return side * lean;
}

// Puts the events of one kart, or of the race for kart -1, behind their number. The size of an
// event is not written, so the reader has to know it from the type.
void WriteEvents(const std::vector<Event>& events, int kart, Out& out) {
  auto mine = [&](const Event& event) { return event.kart == kart; };
  out.Put(H(static_cast<int>(std::count_if(events.begin(), events.end(), mine))));
  for (const Event& event : events)
    if (mine(event)) out.Put(event.type).PutBytes(event.data, event.size);
}

}  // namespace

// Gathers the bits that the kart's own fields can tell; WriteKart adds those that need the track
// or the rules of the race.
uint32_t Kart::Status() const {
  uint32_t word = drift < 0 ? TS_DRIFT_LEFT : drift > 0 ? TS_DRIFT_RIGHT : TS_NO_TURN;
  // A drift outranks the wheel, so steering shows just without one and on the ground. After 0.4 s
  // of sliding the turn is told as a slide.
  if (drift == 0 && grounded && Abs(steer) > 0.15f)
    word = slideTime > 0.4f ? (steer > 0 ? TS_SLIDE_RIGHT : TS_SLIDE_LEFT) : steer > 0 ? TS_TURN_RIGHT : TS_TURN_LEFT;
  // Pushes can run side by side, so several nitro bits may be set at once. A used-up slot keeps
  // its kind, hence the look at the time left.
  for (auto& push : pushes) {
    if (push.left <= 0 || push.kind == NT_SkillDebuff) continue;
    word |= IsDriftNitro(push.kind) ? KS_DRIFT_NITRO : push.kind == NT_WindBreak ? KS_WIND_BREAK_NITRO : KS_NITRO;
  }
  if (!grounded) word |= KS_JUMP;
  if (!grounded && flight > 0.5f) word |= KS_LONGJUMP;  // from the take-off on, so that the kart has time for its roll
  if (blue) word |= KS_DRIFT_BOOST_READY_1;
  if (red) word |= KS_DRIFT_BOOST_READY_2;
  if (windTime > 0.15f) word |= KS_WIND_BREAK_CAST;
  if (Under(Spell::Slow) > 0 || Under(Spell::Drone) > 0) word |= KS_TOOL_SLOW | KS_SLOW | KS_SLOW_STATE;
  if (Under(Spell::Stop) > 0 || Under(Spell::Spin) > 0) word |= KS_TOOL_STOP;
  if (Under(Spell::Confuse) > 0) word |= KS_MIRROR_CAMERA;  // or the camera would lean with the wheel, against the bend
  if (applied & CTL_USE_DRIVE_FIXER) word |= KS_DRIVE_HELPER_WORKING;
  if (lost) word |= KS_DISCONNECT;
  if (weak) word |= KS_DISCONNECT_UDP;
  return word;
}

// Shared by the kart's block and the final result, so both have the same layout. Its length varies
// with the tallies at its end.
void VisualWriter::WriteResultBlock(const World& world, int index, Out& out) {
  const Kart& kart = world.state.karts[index];
  const Counters& c = kart.counters;
  out.Put(B(kart.finished)).Put(B(kart.rank)).Put(kart.finished ? kart.finishTime : kart.raceTime);
  out.Put(c.pads)
      .Put(c.slipstreams)
      .Put(c.reds)
      .Put(c.blues)
      .Put(c.driftNitros)
      .Put(c.jumpNitros)
      .Put(kart.finished ? static_cast<float>(kart.lap) * world.LapLength() : kart.distance)
      .Put(c.faults);
  // The order matters when both flags are set: a lost kart that is also gone is told as
  // disconnected, not as having quit.
  out.Put(kart.lost   ? RzSvrPlayerState::SPS_Disconnect
          : kart.gone ? RzSvrPlayerState::SPS_Quit
                      : RzSvrPlayerState::SPS_Normal)
      .Put(kart.driftTotal)
      .Put(kart.driftTotal + kart.driftSection);
  out.Put(c.nitros)
      .Put(c.roadCoins)
      .Put(c.itemCoins)
      .Put(c.longestCombo)
      .Put(c.attacks)
      .Put(c.defences)
      .Put(c.skillInDrift)
      .Put(c.nitroPastSlow)
      .Put(c.secondInDrift);
  // Each list needs its length in front, so the tallies are counted before they are written. An
  // ability that was both used and suffered stands in both lists.
  int32_t used = 0, taken = 0;
  for (const Counters::Tally& tally : c.tallies) used += tally.used > 0, taken += tally.taken > 0;
  out.Put(used);
  for (const Counters::Tally& tally : c.tallies)
    if (tally.used > 0) out.Put(tally.ability).Put(tally.used).Put(tally.done);
  out.Put(taken);
  for (const Counters::Tally& tally : c.tallies)
    if (tally.taken > 0) out.Put(tally.ability).Put(tally.taken);
}

void VisualWriter::WriteResult(const World& world, Out& out) {
  out.Put(B(world.Count()));
  for (int i = 0; i < world.Count(); ++i) WriteResultBlock(world, i, out);
  out.Put(B(world.state.over));
}

// Needs TurnView and MoveSpring to have run for this record, and laps_ still to hold the lap of
// the record before.
void VisualWriter::WriteKart(const World& world, int index, Out& out) const {
  const Kart& kart = world.state.karts[index];
  const WorldDesc& desc = world.desc;
  const KartRow& row = world.Row(index);
  const Racer& racer = desc.racers[static_cast<size_t>(index)];
  const RaceState& state = world.state;
  const SurfaceRow& surface = world.SurfaceAt(kart);
  uint32_t word = kart.Status();
  if (surface.slow_speed > 0 && kart.grounded && kart.Under(Spell::IgnoreSlow) <= 0) word |= KS_SLOW_STATE;
  if (world.IsHeld(kart)) word |= KS_ANTI_GRAVITY;
  if (desc.subMode == SubMode_Drift && kart.drift != 0)
    word |= kart.driftLevel > 2 ? KS_ON_PERFECT_DRIFT : KS_ON_NORMAL_DRIFT;
  bool ghost = desc.playMode == RzReplayMode::RM_Replay || world.IsGhost(index);

  V3 pos = kart.pos + glides[index].offset, heading = Rotate(kart.heading, kart.up, glides[index].turn);
  // The hop is a parabola over twice jump_up_time: halfway, 4 * 0.5 * 0.5 = 1 gives the full
  // jump_height, and at the end it is back to 0. A negative hop means that there is none.
  float hop = kart.hop < 0 ? 0 : kart.hop / (row.jump_up_time * 2);
  float hopHeight = kart.grounded ? row.jump_height * 4 * hop * (1 - hop) : 0;
  // The camera follows a flying kart upwards only in part.
  float height = kart.grounded ? hopHeight : Min(kart.place.height * 0.3f, 1.2f);
  // The kart hops and leans out of its bends, with its outer wheels on the road; the eye behind it does neither.
  const float lean = LeanOf(row, kart.visualYaw) * kDegToRad, spring = springs_[index].travel;
  // The lean in radians serves as a sideways shift of the up vector, which is close enough to a
  // rotation for small angles.
  V3 aside = Cross(kart.up, heading) * lean;
  // A body leaning about its middle would push its outer wheels into the road, so it is raised
  // with the lean: 0.1 rad lifts it by 5.5 cm.
  const float lift = spring + (kart.grounded ? hopHeight + Abs(lean) * 0.55f : 0);
  V3 body = pos + kart.up * lift;
  out.Put(word).Put(B(ghost)).Put(B(static_cast<int>(kart.applied & kSteerMask))).Put(kart.applied);
  out.Put(body).Put(LookAlong(heading, kart.up - aside)).Put(pos).Put(LookAlong(views_[index].ahead, views_[index].up));
  out.Put(kart.visualYaw).Put(Abs(kart.speed) / kKmh).Put(kart.velocity).Put(Max(height, 0));
  // The first record of a new lap shows a lap time of 0, and so does every record after the
  // finish.
  bool fresh = kart.finished || laps_[index] != kart.lap;
  // Rounding down keeps this within the lap for negative distances too: -10 m on a lap of 900 m
  // gives 890, not -10.
  float length = world.LapLength(), inLap = kart.distance - std::floor(kart.distance / length) * length;
  out.Put(B(kart.lap))
      .Put(kart.lastLap)
      .Put(fresh || !state.started ? 0.0f : Max(kart.raceTime - kart.lapStart, 0))
      .Put(kart.finished ? kart.finishTime : kart.raceTime);
  // Road and section share one number: road 2, section 50 gives 2 * 1000 + 50 / 4 = 2012.
  out.Put(H(kart.place.road * 1000 + kart.place.section / 4)).Put(B(kart.rank)).Put(inLap / length).Put(kart.distance);
  out.Put(H(kart.robbed));
  // No item is told as 0 with a count of 0; a held one counts at least 1, even if its own count is
  // 0.
  out.Put(int32_t{kart.item < 0 ? 0 : kart.item * kItemIdStep + kart.pickUp})
      .Put(int32_t{kart.item < 0 ? 0 : std::max<int16_t>(kart.count, 1)})
      .Put(kart.rolling);
  out.Put(Clamp(kart.charge, 0.0f, 1.0f)).Put(kart.gauge).Put(B(kart.wrongWay > desc.global.reverse_run_time));
  out.Put(B(kart.counters.itemCoins)).Put(B(kart.counters.roadCoins));
  // The score at which the next level begins, looked up by the present one. The last value stands
  // twice because level 5 has no next. driftLevel has to stay within 1 to 5, or the index leaves
  // the array.
  const float levels[] = {desc.global.drift_mode_sker_level2, desc.global.drift_mode_sker_level3,
                          desc.global.drift_mode_sker_level4, desc.global.drift_mode_sker_level5,
                          desc.global.drift_mode_sker_level5};
  out.Put(kart.driftTotal + kart.driftSection)
      .Put(kart.driftSection)
      .Put(kart.driftLevel)
      .Put(levels[kart.driftLevel - 1])
      .Put(kart.driftBar);
  out.Put(kart.checks).Put(B(kart.secondStage > 0));
  // While a charge is in store, the progress towards the next one is shown as 0.
  out.Put(kart.skillStart)
      .Put(kart.charges > 0 ? 0.0f : kart.skillCharge)
      .Put(kart.skillInUse)
      .Put(kart.skillClick)
      .Put(B(kart.Under(Spell::Nightmare) > 0))
      .Put(H(kart.charges));
  out.Put(H(1));
  WriteResultBlock(world, index, out);

  float turn = world.SwingOf(index).wheels;
  // The puddle is asked first, so it wins over whatever kind of surface lies there.
  const int special = world.track.SurfaceAt(kart.place) == kPuddle ? WF_InWater
                      : surface.Type() == RzRoadMatType::JumpPad   ? WF_OnJPN
                      : surface.Type() == RzRoadMatType::Slippery  ? WF_OnIce
                                                                   : 0;
  const int underWheels = kart.grounded ? WF_OnGround | special : 0;
  // Wheel places are relative to the raised and leaning body. Taking off the lift, and wheel.pos.x
  // * lean below, brings them back to the ground: at x 0.6 and a lean of 0.1 a wheel sits 6 cm
  // lower than at the middle.
  float toGround = lift + (kart.grounded ? 0 : Max(kart.place.height, 0));
  if (!kart.grounded && (world.track.GroundAt(kart.place).flags & Section::Gap)) toGround += kGapDepth;
  for (const Wheel& wheel : racer.wheels) {
    bool front = wheel.pos.z > 0;
    out.Put(spring).Put(front ? turn : 0.0f).Put(kart.spin).Put(B(underWheels));
    out.Put(V3{wheel.pos.x, -toGround - wheel.pos.x * lean, wheel.pos.z}).Put(kart.up);
  }
  WriteEvents(world.events, index, out);
}

// Turns one direction towards another about the axis square to both, by at most so many radians.
static V3 Towards(V3 from, V3 to, float most) {
  V3 axis = Normal(Cross(from, to));
  return Normal(Rotate(from, axis, Min(AngleAround(from, to, axis), most)), to);
}

// The camera looks where the kart goes rather than where its nose points, and comes round evenly when a wall or a
// landing has turned the kart at once.
void VisualWriter::TurnView(const World& world, int index, float seconds) {
  const Kart& kart = world.state.karts[index];
  View& view = views_[index];
  // On the first record and during a respawn there is no view worth turning from, so the camera
  // jumps into place.
  bool isNew = Dot(view.ahead, view.ahead) == 0 || kart.respawn > 0;
  // One step of 1/60 s allows 0.043 rad, about 2.5 degrees; half a turn takes about 1.2 s.
  float most = kFastestLook * seconds;
  // The up vector goes first, since both directions below are laid flat against the new one.
  view.up = isNew ? kart.up : Towards(view.up, kart.up, most);
  // At 3 m/s or less, and with a negative speed, the nose alone gives the direction.
  V3 ahead = Flat(kart.speed > 3 ? Lerp(kart.heading, kart.motion, 0.6f) : kart.heading, view.up);
  V3 before = Normal(Flat(view.ahead, view.up), kart.heading);
  float turn = Clamp(AngleAround(before, ahead, view.up), -most, most);
  view.ahead = isNew ? Normal(ahead, kart.heading) : Rotate(before, view.up, turn);
}

// The springs stretch in the air, and give way on landing, the more the harder the kart comes down.
void VisualWriter::MoveSpring(const World& world, int index, float seconds) {
  const Kart& kart = world.state.karts[index];
  const KartRow& row = world.Row(index);
  // The first wheel's values stand for the whole kart, which has a single spring.
  const Wheel& wheel = world.desc.racers[static_cast<size_t>(index)].wheels[0];
  Spring& spring = springs_[index];
  const bool flies = !kart.grounded || kart.hop >= 0;
  // While the kart is off its wheels, the speed of its coming down is kept up to date. For a hop
  // this is 2 * height / rise time: 0.5 m in 0.2 s lands at 5 m/s. The floor of 0.1 keeps the
  // value above 0, so that the landing is noticed; the exchange then clears it, and the spring is
  // pushed down just once.
  if (flies)
    spring.fall = kart.grounded ? 2 * row.jump_height / row.jump_up_time : Max(-kart.velocity.y, 0.1f);
  else if (float fall = std::exchange(spring.fall, 0.0f); fall > 0)
    spring.speed = -Min(fall, wheel.jumpSpeed);
  if (kart.respawn > 0) spring = {};
  // Fixed steps make the swing independent of how often records are written. Stopping at half a
  // step absorbs rounding in the seconds, so three steps of time give three rounds.
  for (float left = seconds; left > kStep / 2; left -= kStep) {
    // A damped spring that is drawn to the wheel's length in the air and to 0 on the ground. The
    // new speed is used for the travel at once, which keeps such a spring steadier than using the
    // old one.
    spring.speed += (((flies ? wheel.length : 0) - spring.travel) * wheel.acc - spring.speed * wheel.damp) * kStep;
    float travel = spring.travel + spring.speed * kStep;
    spring.travel = Clamp(travel, -wheel.length, wheel.length);
    // At either end the speed is dropped, or it would go on pressing against the stop and delay
    // the way back.
    if (travel != spring.travel) spring.speed = 0;
  }
}

void VisualWriter::Write(World& world, Out& out, float clockFactor) {
  const RaceState& state = world.state;
  const WorldDesc& desc = world.desc;
  const Track& track = world.track;
  out.Put(clockFactor);
  // Time is taken from the step counter, so a second record of the same step moves neither views
  // nor springs.
  float seconds = static_cast<float>(state.step - step_) * kStep;
  step_ = state.step;
  for (int i = 0; i < world.Count(); ++i) {
    TurnView(world, i, seconds);
    MoveSpring(world, i, seconds);
    WriteKart(world, i, out);
    // Has to follow WriteKart, which compares the old value to notice a new lap.
    laps_[i] = state.karts[i].lap;
  }
  out.Put(B(0));  // no ghosts of their own: they are among the karts
  // The local kart's finish is told with a countdown of -1.
  for (Event& event : world.events)
    if (event.type == VWE_KART_FINISH && event.As<VisKartFinish>().kart == desc.self)
      event = Event(-1, VisKartFinish{-1, desc.self});
  // Comes after the rewriting above, because the replaced finish event now belongs to kart -1 and
  // goes out here.
  WriteEvents(world.events, -1, out);

  auto states = [&](size_t count, auto value) {
    out.Put(B(static_cast<int>(count)));
    for (size_t i = 0; i < count; ++i) out.Put(B(value(i)));
  };
  // Boxes can show as present in item races alone; elsewhere each is told as 0.
  states(track.boxes.size(), [&](size_t i) { return desc.mode == IGM_Item && state.boxes[i] <= 0; });
  states(track.coins.size(), [&](size_t i) { return !state.coins[i]; });
  // 1 is a checkpoint still ahead, 2 one of this race's group that is not, and 0 one of another
  // group.
  states(track.checkpoints.size(), [&](size_t i) {
    return world.IsCheckpointAhead(i) ? 1 : track.checkpoints[i].group == desc.checkpointGroup ? 2 : 0;
  });

  // Two lists, first the movers that travel, then those that turn. MoverPose gets the index in the
  // whole list, not the place in the one being written.
  for (bool turns : {false, true}) {
    out.Put(B(static_cast<int>(std::count_if(track.movers.begin(), track.movers.end(),
                                             [&](const Mover& mover) { return mover.turns == turns; }))));
    for (size_t i = 0; i < track.movers.size(); ++i) {
      const Mover& mover = track.movers[i];
      if (mover.turns != turns) continue;
      Pose pose = world.MoverPose(mover, i);
      out.Put(mover.id).Put(mover.type);
      if (!turns) out.Put(B(1));
      out.Put(pose.pos).Put(pose.rot);
    }
  }

  out.Put(H(static_cast<int>(std::count_if(std::begin(state.things), std::end(state.things),
                                           [](const Thing& thing) { return thing.alive; }))));
  for (const Thing& thing : state.things) {
    if (!thing.alive) continue;
    // The key may come from a peer and be any number: unsigned, the sum cannot overflow.
    auto key = static_cast<int32_t>(static_cast<uint32_t>(keyBase_) + static_cast<uint32_t>(thing.key));
    // Remembers the highest key given out, from which the next writer starts: after key 40, its
    // thing 1 gets key 41.
    lastKey_ = std::max(lastKey_, key);
    out.Put(key)
        .Put(key)
        .Put(thing.skill)
        .Put(thing.state)
        .Put(thing.pos)
        .Put(LookAlong(thing.forward, thing.up))
        .Put(thing.target)
        .Put(thing.data);
  }
  // Without this the next record would tell the same events again.
  world.events.clear();
}

void VisualWriter::WriteNothing(Out& out) {
  // Bytes of a kart without events and without a result, and where its rank is among them.
  constexpr size_t kKart = 480, kRank = 105;
  // Stands where Write puts the clock factor.
  out.Put(1.0f);
  for (int i = 0; i <= MAX_KART_CNT; ++i) {  // the last one is read as what follows the karts
    uint8_t block[kKart] = {};
    Out kart(block, sizeof block);
    kart.Put(uint32_t{0}).Put(uint8_t{0}).Put(uint8_t{0}).Put(uint32_t{0});
    kart.Put(V3{}).Put(Q4{}).Put(V3{}).Put(Q4{});
    // The rank follows 10 bytes of flags, 56 for the two poses, 24 of movement, 13 of lap data and
    // 2 for the road number, 105 in all. Whoever changes WriteKart or the result block has to
    // adjust both constants.
    block[kRank] = 1;
    out.PutBytes(block, sizeof block);
  }
}

}  // namespace sim
