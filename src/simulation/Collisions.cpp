// What is in a kart's way: walls, other karts, and what moves on the course.
#include "simulation/World.h"

namespace sim {

using enum RzCrashType;

namespace {

constexpr float kCrashPause = 0.4f;  // seconds in which further blows are not told of, and count as the same fault

// Walls. "Hardness" is the part of the speed that goes into the wall, from 0 to 1.
constexpr float kHalfWidth = 0.75f;  // metres from a kart's middle to its side
constexpr float kHardBlow = 0.6f;    // hardness that ends a drift
// The wall leads a kart forwards, unless more than 1 / `kLedForwards` of its speed goes backwards.
constexpr float kLedForwards = 4;
constexpr float kNoseFollows = 3;    // over the hardness: from a third on the nose turns as far as the rules let it
constexpr float kLeastSpeed = 0.1f;  // m/s, to divide by

// Karts, which push each other aside.
constexpr float kBumper = 0.5f;      // metres between two models that already touch; with more one sees a gap
constexpr float kSpareRoom = 0.6f;   // metres more, a second after both are home: there one has time to look at wheels
constexpr float kKartHeight = 1.8f;  // metres; who flies higher is over it
constexpr float kKeepsSpeed = 0.9f;  // at least, in each push; with less a crowd stops whoever drives into it
constexpr float kPushable = 0.5f;    // m/s; who stands is moved aside, and does not start to roll

// What moves on the course.
constexpr float kSideReach = 0.8f, kUpReach = 1.5f;  // metres from the thing's box to a kart that touches it
constexpr float kThrownBack = 0.5f;  // of the speed of the blow; more throws farther, the rules say how far at least

}  // namespace

void World::Crash(int index, RzCrashType kind, V3 at, V3 normal, float speed) {
  Kart& kart = state.karts[index];
  if (speed / kKmh > desc.global.crash_min_speed_to_notify_visual && kart.crashPause <= 0) {
    Tell(index, VisCrash{kind, {at.x, at.y, at.z}, {normal.x, normal.y, normal.z}});
    kart.crashPause = kCrashPause;
    if (kind == CT_WALL && !IsDone(index)) ++kart.counters.faults;
    if (kart.combo > 0) kart.comboLeft = 0;
  }
}

// A wall turns a kart along itself. All that happens grows evenly with how hard it is hit, so that two karts that touch
// it nearly alike leave it nearly alike.
void World::MeetWall(int index, const Track::Ground& ground) {
  Kart& kart = state.karts[index];
  float left = -ground.wallLeft + kHalfWidth, right = ground.wallRight - kHalfWidth;
  int side = kart.place.offset < left ? -1 : kart.place.offset > right ? 1 : 0;
  if (side == 0) return;
  if ((ground.flags & (side < 0 ? Section::OpenLeft : Section::OpenRight)) &&
      track.Switch(kart.place, kart.pos, kHalfWidth))
    return;
  V3 outward = ground.right * static_cast<float>(side);
  float limit = side < 0 ? left : right;
  kart.pos -= ground.right * (kart.place.offset - limit);
  kart.place.offset = limit;
  float into = Dot(kart.velocity, outward);
  if (into <= 0) return;

  const GlobalRules& global = desc.global;
  float speed = Max(Length(kart.velocity), kLeastSpeed), hardness = into / speed;
  if (kart.speed < 0) {
    // Backwards it slides on along the wall, and turns with it.
    V3 slide = Flat(kart.velocity, outward);
    float kept = Length(slide) / speed;
    kart.speed *= kept;
    kart.wallTurn = kept * AngleAround(kart.heading, Normal(-slide, kart.heading), kart.up);
    return;
  }
  // The wall turns part of the blow into speed along the road, forwards for a kart that comes straight at it. So nobody
  // is left standing in front of a wall.
  V3 along = Normal(Flat(ground.forward, outward), ground.forward);
  float slide = Dot(kart.velocity, along), way = Clamp(slide / speed * kLedForwards + 1, -1.0f, 1.0f);
  float most = speed * (1 - Clamp(global.wall_crash_speed_factor, 0.0f, 1.0f) * hardness * hardness);
  float kept = Clamp(slide + way * into * (1 - Clamp(global.wall_crash_slow_factor, 0.0f, 1.0f)), -most, most);
  float bounce = Min(into * global.wall_crash_bounce_factor, global.wall_crash_max_bounce_speed * kKmh);
  kart.velocity += along * (kept - slide) - outward * (into + bounce);
  if (kart.grounded) {
    V3 rest = Flat(kart.velocity, kart.up);
    kart.speed = Length(rest);
    kart.motion = Normal(rest, ground.forward);
    // The nose comes round as well, as far as the rules let one blow turn it. In a drift it points the right way
    // already.
    float turn = global.wall_crash_adjust_max_angle * kDegToRad * Clamp(hardness * kNoseFollows, 0.0f, 1.0f);
    if (kart.drift == 0 || hardness > kHardBlow)
      kart.wallTurn = Clamp(AngleAround(kart.heading, kart.motion, kart.up), -turn, turn);
  }
  if (hardness > kHardBlow && kart.drift != 0) EndDrift(index, false);
  Crash(index, CT_WALL, kart.pos + outward * kHalfWidth, -outward, into);
}

void World::MeetKarts() {
  for (int a = 0; a < Count(); ++a)
    for (int b = a + 1; b < Count(); ++b) {
      Kart &first = state.karts[a], &second = state.karts[b];
      V3 way = second.pos - first.pos;
      float reach =
          (desc.racers[static_cast<size_t>(a)].size.x + desc.racers[static_cast<size_t>(b)].size.x) * 0.5f + kBumper;
      if (first.finished && second.finished)
        reach += kSpareRoom * Clamp(state.time - Max(first.finishTime, second.finishTime), 0.0f, 1.0f);
      if (Abs(way.x) > reach || Abs(way.z) > reach || Abs(way.y) > kKartHeight) continue;
      if (first.respawn > 0 || second.respawn > 0 || first.gone || second.gone || first.Under(Spell::Ghost) > 0 ||
          second.Under(Spell::Ghost) > 0)
        continue;
      way = Flat(way, first.up);
      float distance = Length(way);
      if (distance >= reach) continue;
      if (!guided) Touch(a, b), Touch(b, a);
      V3 normal = Normal(way, first.Side());
      float massA = Row(a).mass, massB = Row(b).mass, share = massB / (massA + massB), overlap = reach - distance;
      first.pos -= normal * (overlap * share);
      second.pos += normal * (overlap * (1 - share));
      float closing = Dot(first.velocity - second.velocity, normal);
      if (closing <= 0) continue;
      // Karts push each other aside like bumper cars, and drive on.
      float push = closing * (1 + Clamp(desc.global.kart_crash_speed_factor, 0.0f, 1.0f));
      auto shove = [&](Kart& kart, V3 change) {
        kart.velocity += change;
        if (!kart.grounded) return;
        V3 flat = Flat(kart.velocity, kart.up);
        float before = kart.speed, speed = Length(flat);
        if (before < kPushable) return;
        kart.speed = Max(speed, before * kKeepsSpeed);
        kart.motion = Normal(flat, kart.motion);
      };
      shove(first, normal * (-push * share));
      shove(second, normal * (push * (1 - share)));
      bool firstWins = first.speed * massA >= second.speed * massB;
      V3 at = first.pos + normal * (reach / 2);
      Crash(a, firstWins ? CT_KART_WIN : CT_KART_LOSE, at, -normal, closing);
      Crash(b, firstWins ? CT_KART_LOSE : CT_KART_WIN, at, normal, closing);
    }
}

// How far a mover is on its way: an angle, or a number that runs from 0 to twice the number of legs, there and back.
static float MoveOn(const Mover& mover, float at, float seconds) {
  if (mover.turns) {
    at += mover.speed * kDegToRad * seconds;
    return at > kPi * 2 ? at - kPi * 2 : at;
  }
  float legs = static_cast<float>(mover.path.size() - 1),
        length = Max(Length(mover.path[1].pos - mover.path[0].pos), 0.1f);
  return std::fmod(at + mover.speed / length * seconds, legs * 2);
}

Pose World::MoverPose(const Mover& mover, size_t index, float seconds) const {
  float at = MoveOn(mover, state.movers[index], seconds);
  if (mover.turns) {
    V3 forward = Forward(mover.path[0].rot), up = Up(mover.path[0].rot);
    return {mover.path[0].pos, LookAlong(Rotate(forward, up, at), up)};
  }
  auto legs = static_cast<float>(mover.path.size() - 1);
  float on = at > legs ? 2 * legs - at : at;
  auto leg = static_cast<size_t>(Clamp(on, 0.0f, legs - 0.001f));
  return {Lerp(mover.path[leg].pos, mover.path[leg + 1].pos, on - static_cast<float>(leg)), mover.path[leg].rot};
}

void World::MoveMovers(float dt) {
  for (size_t i = 0; i < track.movers.size(); ++i) state.movers[i] = MoveOn(track.movers[i], state.movers[i], dt);
}

void World::MeetMovers() {
  for (size_t i = 0; i < track.movers.size(); ++i) {
    const Mover& mover = track.movers[i];
    V3 pos = MoverAt(mover, i);
    for (int k = 0; k < Count(); ++k) {
      Kart& kart = state.karts[k];
      V3 away = Flat(kart.pos - pos, kart.up);
      float reach = mover.box.x + kSideReach, distance = Length(away);
      if (distance >= reach || Abs(Dot(kart.pos - pos, UpAt(kart))) > mover.box.y + kUpReach || kart.respawn > 0 ||
          kart.Under(Spell::Ghost) > 0)
        continue;
      V3 normal = Normal(away, -kart.heading);
      kart.pos += normal * (reach - distance);
      float into = -Dot(kart.velocity, normal);
      if (into <= 0) continue;
      V3 rest = kart.velocity + normal * (into + Max(into * kThrownBack, desc.global.crash_dynamic_obj_speed * kKmh));
      kart.velocity = rest;
      if (kart.grounded)
        kart.speed = Length(Flat(rest, kart.up)), kart.motion = Normal(Flat(rest, kart.up), kart.motion);
      Crash(k, mover.turns ? CT_DYNAMIC_ROTATION : CT_DYNAMIC_PATH, pos, normal * into, into);
    }
  }
}

}  // namespace sim
