// What items put on the course: how it moves, whom it touches, and what the picture is told of it.
#include <algorithm>

#include "simulation/World.h"

namespace sim {

namespace {

constexpr float kOwnerIsSafe = 1;            // seconds until one's own trap works
constexpr float kOwnerGetsAway = 4;          // seconds until one's own bomb clings
constexpr float kFlight = 0.7f;              // seconds that a thrown bomb flies
constexpr float kHandOver = 0.8f;            // seconds that a bomb stays at least with whom it hangs on
constexpr float kBang = 0.5f;                // seconds that an explosion is shown
constexpr int16_t kWaits = 0, kLies = 1;     // states of what nobody has met yet
constexpr float kRise = 0.8f, kDrop = 0.5f;  // of what comes down on its target

}  // namespace

// Answers the key by which the picture knows the new thing.
int32_t World::Launch(int user, const Ability& ability, const Part<Body>& body, bool back) {
  const Kart& kart = state.karts[user];
  auto free =
      std::find_if(std::begin(state.things), std::end(state.things), [](const Thing& thing) { return !thing.alive; });
  if (free == std::end(state.things))
    free = std::max_element(std::begin(state.things), std::end(state.things),
                            [](const Thing& a, const Thing& b) { return a.age < b.age; });
  Thing thing;
  thing.alive = true;
  thing.key = state.nextKey++;
  thing.skill = ability.id;
  thing.owner = static_cast<int16_t>(user);
  thing.body = static_cast<uint8_t>(body.kind);
  thing.up = kart.up;
  thing.forward = back ? -kart.motion : kart.motion;
  thing.pos = kart.pos + thing.forward * 2.4f;
  thing.life = ability.life;
  thing.speed = body.first;
  KartList targets = Targets(ability.target, user);
  if (targets.count > 0 && ability.target.kind != Target::Near) thing.target = targets.karts[0];
  switch (body.kind) {
    case Body::Lies:
      thing.pos = kart.pos - kart.heading * 2.6f;
      thing.state = kWaits;
      thing.speed = 0;
      break;
    case Body::Rolls:
      if (back) thing.target = -1;  // it rolls away from him
      [[fallthrough]];
    case Body::Seeks:
      // A thing is never slower than the kart that throws it.
      if (!back) thing.speed = Max(thing.speed, kart.speed + 8);
      break;
    case Body::Clings:
      thing.target = -1;
      thing.fuse = ability.trigger.first;
      thing.state = kWaits;
      thing.speed = back ? 0 : body.first / kFlight + kart.speed;
      thing.pos = back ? kart.pos - kart.heading * 2.6f : kart.pos;
      break;
    case Body::Circles:
      thing.data = 1;
      thing.target = -1;
      break;
    default: break;
  }
  thing.place = kart.place;
  track.Follow(thing.place, thing.pos);
  if (kart.grounded) thing.pos = track.GroundAt(thing.place).point, thing.place.height = 0;
  *free = thing;
  return thing.key;
}

void World::MoveThings(float dt) {
  for (Thing& thing : state.things) {
    if (!thing.alive) continue;
    thing.age += dt;
    MoveThing(thing, abilities_.Of(thing.skill), dt);
  }
}

// In a guided world things go on as the server has sent them, and meet nobody.
void World::CarryThings(float dt) {
  for (Thing& thing : state.things) {
    if (!thing.alive) continue;
    auto body = static_cast<Body>(thing.body);
    bool isOnOwner = body == Body::Circles || (body == Body::Falls && thing.state >= SKILLSS_ROCKET_FLY &&
                                               thing.state <= SKILLSS_ROCKET_FLY_MAX);
    bool isOnTarget = body == Body::Falls || body == Body::Clings;
    int carrier = isOnOwner ? thing.owner : isOnTarget ? thing.target : -1;
    if (carrier >= 0) {
      const Kart& kart = state.karts[carrier];
      thing.pos = kart.pos, thing.forward = kart.heading, thing.up = kart.up;
    } else if (thing.speed > 0 && !isOnTarget) {
      Roll(thing, dt);
    }
  }
}

void World::MoveThing(Thing& thing, const Ability& ability, float dt) {
  switch (static_cast<Body>(thing.body)) {
    case Body::Falls: return Fall(thing, ability);
    case Body::Clings: return Cling(thing, ability, dt);
    case Body::Circles: return Circle(thing);
    default: break;
  }
  if (thing.age > thing.life) {
    thing.alive = false;
    return;
  }
  if (thing.speed > 0) {
    Roll(thing, dt);
  } else {
    Sink(thing, dt);
    if (thing.age > 0.3f) thing.state = kLies;
  }
  int toucher = Toucher(thing, ability.size + 1);
  if (toucher < 0) return;
  thing.alive = false;
  KartList touched;
  touched.Add(toucher);
  if (Strike(ability, thing.owner, touched) == 0 || toucher == thing.owner) return;
  // Some skills help the thrower when they hit.
  bool helps = std::any_of(ability.effects.begin(), ability.effects.end(),
                           [](const Part<EffectKind>& effect) { return effect.kind == EffectKind::Nitro; });
  if (!helps || IsDone(thing.owner)) return;
  Help(thing.owner, ability);
  TellItem(thing.owner, EventType(ability.id), TES_APPLY_ENHANCE);
}

// The first kart that a thing touches, or -1. Things pass through ghosts and through karts that have just been hit.
int World::Toucher(const Thing& thing, float reach) const {
  for (int i = 0; i < Count(); ++i) {
    const Kart& kart = state.karts[i];
    V3 away = kart.pos - thing.pos;
    if (Abs(away.x) > reach || Abs(away.z) > reach || Dot(away, away) > reach * reach) continue;
    if (i == thing.owner && thing.age < kOwnerIsSafe) continue;
    if (kart.gone || kart.respawn > 0 || kart.grace > 0 || kart.Under(Spell::Ghost) > 0) continue;
    return i;
  }
  return -1;
}

void World::Roll(Thing& thing, float dt) {
  V3 way = thing.forward;
  if (static_cast<Body>(thing.body) == Body::Seeks) {
    V3 goal = track.LinePoint(thing.place, 6, 1);
    bool isNear = thing.target >= 0 && Length(state.karts[thing.target].pos - thing.pos) < 14;
    if (isNear) goal = state.karts[thing.target].pos;
    way = Normal(Flat(goal - thing.pos, thing.up), way);
  }
  thing.pos += way * (thing.speed * dt);
  track.Follow(thing.place, thing.pos);
  Track::Ground ground = track.GroundAt(thing.place);
  float left = -ground.wallLeft + 0.4f, right = ground.wallRight - 0.4f;
  bool isOutside = thing.place.offset < left || thing.place.offset > right;
  if (isOutside && !track.Switch(thing.place, thing.pos)) {
    // The thing bounces off the wall like a ball.
    thing.place.offset = Clamp(thing.place.offset, left, right);
    way -= ground.right * (2 * Dot(way, ground.right));
  }
  ground = track.GroundAt(thing.place);
  thing.pos = ground.point;
  thing.up = ground.up;
  thing.forward = Normal(Flat(way, ground.up), ground.forward);
}

// What was let go in flight falls on the road, or through a gap and out of the race.
void World::Sink(Thing& thing, float dt) {
  constexpr float kFallsAway = 8;  // metres below the road
  const Track::Ground ground = track.GroundAt(thing.place);
  const bool isOverGap = ground.flags & Section::Gap;
  if (!isOverGap && thing.place.height <= 0) return;
  thing.place.height -= desc.global.gravity * thing.age * dt;
  if (!isOverGap) thing.place.height = Max(thing.place.height, 0);
  thing.pos = ground.point + ground.up * thing.place.height;
  thing.alive = thing.place.height > -kFallsAway;
}

// A missile rises from its user, is out of sight on the way, stands above its target and comes down.
void World::Fall(Thing& thing, const Ability& ability) {
  float hidden = kRise + thing.speed, above = hidden + ability.trigger.first, down = above + kDrop;
  bool hasTarget = thing.target >= 0 && !state.karts[thing.target].finished && !state.karts[thing.target].gone;
  int follows = thing.age < kRise ? thing.owner : thing.target;
  if (thing.age >= hidden && !hasTarget) {
    thing.alive = false;
    return;
  }
  if (thing.age < kRise)
    thing.state = static_cast<int16_t>(SKILLSS_ROCKET_FLY + thing.owner);
  else if (thing.age < hidden)
    thing.state = SKILLSS_ROCKET_HIDE;
  else
    thing.state = static_cast<int16_t>((thing.age < above ? SKILLSS_ROCKET_HOLD : SKILLSS_ROCKET_DOWN) + thing.target);
  if (follows >= 0) {
    const Kart& kart = state.karts[follows];
    thing.pos = kart.pos;
    thing.forward = kart.heading;
    thing.up = kart.up;
  }
  if (thing.age < down) return;
  thing.alive = false;
  KartList below;
  below.Add(thing.target);
  Strike(ability, thing.owner, below);
}

// A time bomb. It lies until somebody touches it, hangs on him, and goes from kart to kart until its fuse has burnt
// down.
void World::Cling(Thing& thing, const Ability& ability, float dt) {
  if (thing.state == SKILLSS_BOMB_EXPLODE) {
    if (thing.age > kBang) thing.alive = false;
    return;
  }
  bool isHeld = thing.target >= 0;
  if (isHeld) {
    const Kart& holder = state.karts[thing.target];
    thing.pos = holder.pos;
    thing.forward = holder.heading;
    thing.up = holder.up;
    thing.place = holder.place;
    float before = thing.fuse;
    thing.fuse -= dt;
    if (static_cast<int>(before) != static_cast<int>(thing.fuse))
      TellItem(thing.target, EventType(thing.skill), TES_SPEC_BOMB_COUNTDOWN);
    bool fallsOff = holder.finished || holder.gone || holder.respawn > 0 || holder.Under(Spell::Ghost) > 0;
    if (fallsOff) thing.target = -1, thing.state = SKILLSS_BOMB_HOLD, thing.owner = -1;
  } else if (thing.speed > 0) {
    Roll(thing, dt);
    float t = Min(thing.age / kFlight, 1);
    if (t < 1)
      thing.pos += thing.up * (4 * 1.6f * t * (1 - t));
    else
      thing.speed = 0;
  } else {
    Sink(thing, dt);
    if (thing.state == kWaits) thing.state = kLies;
  }
  if (thing.fuse <= 0 || (!isHeld && thing.age > thing.life)) {
    KartList around;
    for (int i = 0; i < Count(); ++i)
      if (Length(state.karts[i].pos - thing.pos) < ability.target.first) around.Add(i);
    thing.state = SKILLSS_BOMB_EXPLODE;
    thing.target = -1;
    thing.age = 0;
    Strike(ability, thing.owner, around);
    return;
  }
  if (thing.speed > 0 || (isHeld && thing.age < kHandOver)) return;
  for (int i = 0; i < Count(); ++i) {
    const Kart& kart = state.karts[i];
    if (i == thing.target || kart.gone || kart.finished || kart.respawn > 0 || kart.Under(Spell::Ghost) > 0) continue;
    if (i == thing.owner && !isHeld && thing.age < kOwnerGetsAway) continue;
    if (Length(kart.pos - thing.pos) > ability.size + (isHeld ? 1.4f : 1)) continue;
    thing.target = static_cast<int16_t>(i);
    thing.state = static_cast<int16_t>(SKILLSS_BOMB_HOLD + 1 + i);
    thing.age = 0;
    return;
  }
}

// A shield goes round its kart for as long as the kart holds the item; its state shows how many hits it still stands.
void World::Circle(Thing& thing) {
  static constexpr int16_t kShown[] = {SKILLSS_DONUTSHILED_0, SKILLSS_DONUTSHILED_1, SKILLSS_DONUTSHILED_2,
                                       SKILLSS_DONUTSHILED_3};
  const Kart& kart = state.karts[thing.owner];
  bool isOver = kart.circling != thing.key || kart.item != thing.skill || kart.gone || kart.finished;
  if (isOver) {
    thing.alive = false;
    return;
  }
  thing.state = kShown[std::clamp<int>(kart.count, 0, 3)];
  thing.pos = kart.pos;
  thing.forward = kart.heading;
  thing.up = kart.up;
}

}  // namespace sim
