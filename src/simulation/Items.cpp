// Items and driver skills: picking up, using, flying, hitting, wearing off.
#include "simulation/Items.h"

#include <algorithm>

#include "simulation/World.h"

namespace sim {

namespace {

// Phases of item events.
enum Phase { kBegin = 1, kEnd, kUse, kApplyHit, kApplyEnhance, kHit, kEnhance, kEnter, kExit, kClick, kDefence };

constexpr int kNitroItem = 3, kTimeBomb = 4, kPaint = 5, kInvincible = 8, kDisguise = 9, kDrone = 10, kBigNitro = 11, kShockGun = 13, kSpeaker = 14,
              kChaos = 15, kCoins = 16, kShield = 21, kColourDonut = 6;
constexpr int kMostCoinsHeld = 10;

// The event type of an item or of a skill at any level.
int EventType(int skill) { return skill < 100 ? skill : skill / 100 * 100 + 1; }

const Spell kSpellOf[] = {Spell::Count, Spell::Count, Spell::Slow, Spell::Spin, Spell::Stop, Spell::Shield, Spell::Invincible, Spell::Disguise, Spell::Cover,
                          Spell::Confuse, Spell::Count, Spell::Ghost, Spell::IgnoreSlow, Spell::Nightmare, Spell::Drone, Spell::Count, Spell::Count};

bool IsHarmful(int comp) {
  auto kind = static_cast<EffectKind>(comp);
  return kind == EffectKind::Slow || kind == EffectKind::Spin || kind == EffectKind::Stop || kind == EffectKind::Cover || kind == EffectKind::Confuse ||
         kind == EffectKind::Nightmare || kind == EffectKind::Drone;
}

// States that are shown on the kart while they last.
bool ShowsStates(int type) {
  return type == kInvincible || type == kDisguise || type == kDrone || type == kChaos || type == kShield || type == 101 || type == 301 || type == 501 ||
         type == 601 || type == 801 || type == 1101 || type == 1201;
}

}  // namespace

const std::vector<Effect>* World::EffectsOf(int skill) const {
  if (skill < 100) return skill >= 0 && skill < static_cast<int>(desc.items.size()) ? &desc.items[static_cast<size_t>(skill)].effects : nullptr;
  for (const SkillRow& row : desc.skills)
    if ((row.role_id + 1) * 100 + row.skill_level == skill) return &row.effects;
  return nullptr;
}

// ---- states ----

void World::Begin(int index, Spell spell, float seconds, float value, int source) {
  Timed& timed = state.karts[index].spells[static_cast<int>(spell)];
  bool fresh = timed.left <= 0;
  timed = {Max(seconds, timed.left), value, static_cast<int16_t>(source)};
  int type = EventType(source);
  if (fresh && ShowsStates(type)) TellItem(index, type, kEnter, type == 101 ? 1 : type == kChaos ? 2 : 0);
}

void World::End(int index, Spell spell) {
  Timed& timed = state.karts[index].spells[static_cast<int>(spell)];
  if (timed.left <= 0) return;
  timed.left = 0;
  if (int type = EventType(timed.source); ShowsStates(type)) TellItem(index, type, kExit, type == 101 ? 1 : 0);
}

void World::RunSpells(int index, float dt) {
  Kart& kart = state.karts[index];
  for (int i = 0; i < kSpells; ++i)
    if (kart.spells[i].left > 0 && kart.spells[i].left <= dt) End(index, static_cast<Spell>(i));
    else kart.spells[i].left = Max(kart.spells[i].left - dt, 0);
  kart.rolling = Max(kart.rolling - dt, 0);
  kart.clickPause = Max(kart.clickPause - dt, 0);
  if (kart.secondStage > 0) kart.secondStage = Max(kart.secondStage - dt, 0);
  if (kart.repeats > 0 && (kart.repeat -= dt) <= 0) {
    kart.repeats = 0;
    if (kart.item == kShockGun) TellItem(index, kShockGun, kEnd);
    kart.item = -1;
    kart.count = 0;
  }
  // Speed races: boosts that are ready fill the tank.
  if (desc.mode != Mode::Speed || kart.finished) return;
  const KartRow& row = Row(index);
  float rate = kart.red ? row.speed_mode_accum_red : kart.blue ? row.speed_mode_accum_blue : kart.drift != 0 ? row.speed_mode_accum_blue * 0.5f : 0;
  rate *= 1 + Min(static_cast<float>(kart.combo) * desc.global.combo_accum_scale, desc.global.max_combo_accum);
  kart.charge += rate * dt;
  if (kart.charge < 1) return;
  kart.charge = kart.item == kNitroItem && kart.count >= 2 ? 1 : 0;
  if (kart.charge == 0) GiveItem(index, kNitroItem, false);
}

bool World::Hit(int victim, int owner, int skill, const std::vector<Effect>& effects) {
  Kart& kart = state.karts[victim];
  int type = EventType(skill);
  if (kart.gone || kart.respawn > 0 || kart.Under(Spell::Ghost) > 0) return false;
  bool harmful = std::any_of(effects.begin(), effects.end(), [](const Effect& effect) { return IsHarmful(effect.comp); });
  if (harmful && victim != owner) {
    // Something may stand in between.
    for (Spell shield : {Spell::Invincible, Spell::Shield}) {
      if (kart.Under(shield) <= 0) continue;
      int source = EventType(kart.spells[static_cast<int>(shield)].source);
      TellItem(victim, source, kDefence, 1);
      if (!kart.finished) ++kart.counters.defences;
      if (shield == Spell::Shield) End(victim, shield);
      return false;
    }
    if (type < kItemKinds && !kart.finished) ++kart.counters.taken[type];
    if (type >= 100 && type < 1300 && !kart.finished) ++kart.counters.skillTaken[type / 100 - 1];
    if (owner >= 0 && !state.karts[owner].finished) {
      Counters& counters = state.karts[owner].counters;
      ++counters.attacks;
      if (type < kItemKinds) ++counters.done[type];
      else ++counters.skillDone;
    }
    if (type == 1 || type == 2 || type == kTimeBomb || type == kColourDonut || type == 12 || type == 18 || type == 19) TellItem(victim, type, kApplyHit);
    if (type == kShockGun) TellItem(victim, type, kApplyHit, owner);
  }
  for (const Effect& effect : effects) {
    auto kind = static_cast<EffectKind>(effect.comp);
    switch (kind) {
      case EffectKind::Nitro: Push(victim, type == kNitroItem && desc.mode == Mode::Speed ? Nitro::SpeedMode : type == 201 ? Nitro::SkillJump : Nitro::Item, effect.param1, effect.param2); break;
      case EffectKind::Coins: {
        int coins = std::min(static_cast<int>(effect.param1), kMostCoinsHeld - kart.coins);
        kart.coins = static_cast<int16_t>(kart.coins + coins);
        if (!kart.finished) kart.counters.itemCoins += coins;
        TellItem(victim, kCoins, kEnhance, 1);
        break;
      }
      case EffectKind::Blink: {
        float ahead = effect.param1;
        Place there = track.Find(track.PointAt(kart.place.road, (static_cast<float>(kart.place.section) + kart.place.part) * kSpacing + ahead, Clamp(kart.place.offset, -4.0f, 4.0f)));
        Track::Ground ground = track.GroundAt(there);
        if (ground.flags & Section::Gap) break;
        kart.place = there, kart.pos = ground.point, kart.up = ground.up;
        kart.heading = kart.motion = ground.forward;
        Push(victim, Nitro::Blink, 0.6f, Row(victim).drift_nitro_speed);
        break;
      }
      case EffectKind::Leap:
        if (!kart.grounded) break;
        kart.grounded = false;
        kart.airTime = kart.trick = 0;
        kart.velocity = kart.motion * kart.speed + kUp * effect.param1;
        kart.pos += kUp * 0.1f;
        break;
      case EffectKind::Drone:
        Begin(victim, Spell::Drone, effect.param1, 0, skill);
        if (kart.item >= 0) kart.item = -1, kart.count = 0, kart.repeats = 0;
        break;
      case EffectKind::None: break;
      default: {
        Spell spell = kSpellOf[std::clamp<int>(effect.comp, 0, 16)];
        if (spell == Spell::Count) break;
        Begin(victim, spell, effect.param1, effect.param2, skill);
        if (spell == Spell::Spin) Tell(victim, 10);
        if (spell == Spell::Stop) Tell(victim, 11);
        if (spell == Spell::Cover) Tell(victim, 12, static_cast<uint8_t>(std::max(owner, 0)));
        if (spell == Spell::Spin || spell == Spell::Stop) EndDrift(victim, false);
      }
    }
  }
  return true;
}

// ---- picking up ----

void World::GiveItem(int index, int kind, bool rolls) {
  Kart& kart = state.karts[index];
  if (kind < 0 || kind >= static_cast<int>(desc.items.size())) return;
  const ItemRow& row = desc.items[static_cast<size_t>(kind)];
  bool more = kart.item == kind && desc.mode == Mode::Speed;
  kart.count = static_cast<int16_t>(more ? std::min(kart.count + 1, 2) : std::clamp<int>(row.action, 1, 3));
  kart.item = static_cast<int16_t>(kind);
  kart.pickUp = static_cast<int16_t>(kart.pickUp % 9999 + 1);
  kart.rolling = rolls ? desc.global.tool_roll_time : 0;
  kart.repeats = 0;
}

void World::PickUp(int index, float) {
  Kart& kart = state.karts[index];
  if (kart.respawn > 0 || kart.gone) return;
  auto touches = [&](V3 thing, float reach) {
    V3 away = thing - kart.pos;
    return Abs(away.x) < reach && Abs(away.z) < reach && Abs(away.y - 0.8f) < 1.8f && away.x * away.x + away.z * away.z < reach * reach;
  };
  for (size_t i = 0; i < track.coins.size(); ++i)
    if (!state.coins[i] && touches(track.coins[i], 1.5f)) {
      state.coins[i] = 1;
      if (kart.coins < kMostCoinsHeld) ++kart.coins;
      if (!kart.finished) ++kart.counters.roadCoins;
      TellItem(index, kCoins, kEnhance, 2);
    }
  if (desc.mode != Mode::Item) return;
  for (size_t i = 0; i < track.boxes.size(); ++i) {
    if (state.boxes[i] > 0 || !touches(track.boxes[i], 1.7f)) continue;
    state.boxes[i] = Max(desc.global.toolbox_refresh_time, 0.5f);
    TellItem(index, 10000, kUse);
    if (kart.item >= 0 || kart.finished) continue;
    // The odds of the race's table, by how far the leader is away.
    float behind = 0;
    for (int k = 0; k < Count(); ++k) behind = Max(behind, state.karts[k].distance - kart.distance);
    const OddsRow* odds = nullptr;
    for (const OddsRow& row : desc.odds)
      if (row.table == desc.oddsTable && static_cast<float>(row.distance) <= behind && (!odds || row.distance > odds->distance)) odds = &row;
    if (!odds)
      for (const OddsRow& row : desc.odds)
        if (row.table == desc.oddsTable || !odds) odds = &row;
    if (!odds) continue;
    int total = 0;
    for (int16_t weight : odds->weight) total += std::max<int16_t>(weight, 0);
    int draw = state.chance.Below(total);
    for (int kind = 0; kind < kItemKinds && total > 0; ++kind)
      if ((draw -= std::max<int16_t>(odds->weight[kind], 0)) < 0) {
        GiveItem(index, kind, true);
        break;
      }
  }
}

// ---- using ----

int World::NextAhead(int index) const {
  int best = -1;
  for (int i = 0; i < Count(); ++i)
    if (state.karts[i].rank < state.karts[index].rank && !state.karts[i].finished && !state.karts[i].gone && (best < 0 || state.karts[i].rank > state.karts[best].rank)) best = i;
  return best;
}

// To all that are meant, and one line for the whole table to read.
void World::Apply(int user, int skill, const std::vector<Effect>& effects, int target, float param) {
  const Kart& kart = state.karts[user];
  std::vector<int16_t> hits;
  auto hit = [&](int victim) {
    if (victim >= 0 && Hit(victim, user, skill, effects) && victim != user) hits.push_back(static_cast<int16_t>(victim));
  };
  switch (static_cast<Target>(target)) {
    case Target::Self: hit(user); break;
    case Target::NextAhead: hit(NextAhead(user)); break;
    case Target::Leader:
      for (int i = 0; i < Count(); ++i)
        if (state.karts[i].rank == 1 && i != user) hit(i);
      break;
    default:
      for (int i = 0; i < Count(); ++i) {
        if (i == user || state.karts[i].gone) continue;
        V3 away = state.karts[i].pos - kart.pos;
        bool meant = target == static_cast<int>(Target::AllAhead) ? state.karts[i].rank < kart.rank : target == static_cast<int>(Target::Near) ? Dot(away, away) < param * param : true;
        if (meant) hit(i);
      }
  }
  if (hits.empty() || silent_) return;
  Event event{-1, 5, 0, {}};
  auto put = [&](int16_t value) {
    std::memcpy(event.data + event.size, &value, 2);
    event.size += 2;
  };
  put(static_cast<int16_t>(EventType(skill))), put(0), put(static_cast<int16_t>(user)), put(0), put(static_cast<int16_t>(hits.size()));
  for (int16_t victim : hits) put(victim);
  events.push_back(event);
}

void World::Launch(int user, int skill, int body, float param1, float param2, float life, int target, bool back) {
  const Kart& kart = state.karts[user];
  auto free = std::find_if(std::begin(state.things), std::end(state.things), [](const Thing& thing) { return !thing.alive; });
  if (free == std::end(state.things)) free = std::max_element(std::begin(state.things), std::end(state.things), [](const Thing& a, const Thing& b) { return a.age < b.age; });
  Thing thing;
  thing.alive = true;
  thing.skill = static_cast<int16_t>(skill);
  thing.owner = static_cast<int16_t>(user);
  thing.key = state.nextKey++;
  thing.body = static_cast<uint8_t>(body);
  thing.up = kart.up;
  thing.forward = back ? -kart.motion : kart.motion;
  thing.life = life > 0 ? life : 20;
  thing.speed = param1 > 0 ? Max(param1, kart.speed + 8) : 0;
  thing.fuse = param2;
  switch (static_cast<Body>(body)) {
    case Body::Lies:
      thing.pos = kart.pos - kart.heading * 2.6f;
      thing.speed = 0;
      break;
    case Body::Rolls:
    case Body::Seeks:
      thing.pos = kart.pos + thing.forward * 2.4f;
      if (static_cast<Body>(body) == Body::Seeks) thing.target = static_cast<int16_t>(NextAhead(user));
      if (back) thing.speed = param1;
      break;
    case Body::Falls:
    case Body::Clings: {
      int victim = user;
      if (target == static_cast<int>(Target::Leader))
        for (int i = 0; i < Count(); ++i) victim = state.karts[i].rank == 1 ? i : victim;
      else if (int ahead = NextAhead(user); ahead >= 0)
        victim = ahead;
      thing.target = static_cast<int16_t>(victim);
      thing.pos = state.karts[victim].pos + kUp * 3;
      thing.fuse = param1;
      thing.state = static_cast<int16_t>((static_cast<Body>(body) == Body::Clings ? 101 : 300) + victim);
      break;
    }
    default: return;
  }
  thing.place = kart.place;
  track.Follow(thing.place, thing.pos);
  if (body != static_cast<int>(Body::Falls) && body != static_cast<int>(Body::Clings)) thing.pos = track.GroundAt(thing.place).point;
  *free = thing;
}

void World::UseItem(int index, bool back) {
  Kart& kart = state.karts[index];
  if (kart.item < 0 || kart.rolling > 0 || kart.clickPause > 0 || kart.respawn > 0 || kart.finished || kart.gone) return;
  int kind = kart.item;
  const ItemRow& row = desc.items[static_cast<size_t>(kind)];
  kart.clickPause = 0.25f;
  ++kart.counters.used[kind];
  bool repeats = row.triggerComp == static_cast<int>(Trigger::Repeats);
  if (repeats && kart.repeats == 0) {
    kart.repeats = static_cast<int16_t>(std::clamp(static_cast<int>(row.triggerCompParam2), 1, 20));
    kart.repeat = Max(row.triggerCompParam1, 0.5f) * static_cast<float>(kind == kBigNitro ? 1 : std::max(kart.repeats - 1, 1));
    TellItem(index, kind, kBegin);
    if (kind == kShockGun) return;  // it is drawn first
  }
  if (kind == kPaint || kind == kDrone || kind == kSpeaker || kind == kChaos) TellItem(index, kind, kBegin);
  if (kind == kNitroItem || kind == kBigNitro || kind == kShockGun) TellItem(index, kind, kApplyEnhance);

  bool behind = back && row.physicComp_back > 0;
  int body = behind ? row.physicComp_back : row.physicComp;
  if (body == 0) {
    Apply(index, kind, row.effects, row.targetComp, row.targetCompParam1);
  } else {
    Launch(index, kind, body, behind ? row.physicCompParam1_back : row.physicCompParam1, behind ? row.physicCompParam2_back : row.physicCompParam2, row.existTime, row.targetComp, behind);
    if (body == static_cast<int>(Body::Rolls) || body == static_cast<int>(Body::Seeks)) Tell(index, behind ? 9 : 8);
  }
  if (kind == kNitroItem && desc.mode == Mode::Speed) kart.secondStage = desc.global.sec_nitro_total_time;
  if (repeats && --kart.repeats > 0) return;
  if (repeats && kind == kShockGun) TellItem(index, kind, kEnd);
  kart.repeats = 0;
  if (--kart.count > 0) return;
  kart.item = -1;
  kart.count = 0;
}

void World::UseSkill(int index, uint32_t word, float dt) {
  Kart& kart = state.karts[index];
  // The second push of a speed race, in its window.
  if ((word & control::kSpecial) && kart.secondStage > 0 && kart.secondStage < desc.global.sec_nitro_total_time - 0.15f) {
    float late = 1 - kart.secondStage / Max(desc.global.sec_nitro_total_time, 0.1f);
    Push(index, Nitro::SecondStage, Lerp(desc.global.sec_nitro_min_time, desc.global.sec_nitro_max_time, late), Row(index).speed_mode_nitro_speed + desc.global.sec_nitro_speed_up);
    kart.secondStage = 0;
  }
  int which = desc.racers[static_cast<size_t>(index)].skill;
  if (which < 0) return;
  const SkillRow& row = desc.skills[static_cast<size_t>(which)];
  for (float* timer : {&kart.skillStart, &kart.skillInUse, &kart.skillClick}) *timer = Max(*timer - dt, 0);
  if (kart.charges < row.max_skill_num && kart.skillStart <= 0) {
    if (kart.skillCharge <= 0) kart.skillCharge = Max(row.recharge_cd, 0.5f);
    kart.skillCharge -= dt;
    if (kart.skillCharge <= 0) ++kart.charges, kart.skillCharge = 0;
  }
  // Skills that are not used by the button begin by themselves.
  bool wanted = row.is_active == 0 ? (word & control::kSkill) != 0 : kart.Running() != nullptr || row.passive_cond == 0;
  if (!wanted || kart.charges <= 0 || kart.skillStart > 0 || kart.skillClick > 0 || kart.respawn > 0 || kart.finished || kart.gone) return;
  --kart.charges;
  kart.skillClick = Max(row.click_cd, 0.3f);
  kart.skillInUse = row.skill_time;
  ++kart.counters.skillUsed;
  kart.counters.skillInDrift += kart.drift != 0;
  int skill = (row.role_id + 1) * 100 + row.skill_level, type = EventType(skill);
  if (type == 201 || type == 401 || type == 1001 || type == 1101) TellItem(index, type, kBegin);
  if (row.physicComp == 0) {
    Apply(index, skill, row.effects, row.targetComp, row.targetCompParam1);
  } else {
    Launch(index, skill, row.physicComp, row.physicCompParam1, row.physicCompParam2, row.existTime, row.targetComp, false);
    Tell(index, 18);
    if (type == 1001) TellItem(index, type, kApplyEnhance);
  }
  if (type == 201) TellItem(index, type, kExit);
}

// ---- things on the course ----

void World::MoveThings(float dt) {
  for (Thing& thing : state.things) {
    if (!thing.alive) continue;
    thing.age += dt;
    const std::vector<Effect>* effects = EffectsOf(thing.skill);
    auto body = static_cast<Body>(thing.body);
    if (!effects || (thing.age > thing.life && body != Body::Clings && body != Body::Falls)) {
      thing.alive = false;
      continue;
    }
    auto strike = [&](int victim) {
      if (!Hit(victim, thing.owner, thing.skill, *effects) || silent_) return;
      Tell(-1, 5, static_cast<int16_t>(EventType(thing.skill)), int16_t{0}, thing.owner, int16_t{0}, int16_t{1}, static_cast<int16_t>(victim));
    };

    if (body == Body::Falls || body == Body::Clings) {
      const Kart& victim = state.karts[thing.target];
      float before = thing.fuse;
      thing.fuse -= dt;
      thing.pos = victim.pos + victim.up * (body == Body::Clings ? 2.0f : 1.2f + Max(thing.fuse, 0) * 3);
      thing.forward = victim.heading;
      if (body == Body::Clings && thing.fuse > 0) {
        if (static_cast<int>(before) != static_cast<int>(thing.fuse)) TellItem(thing.target, kTimeBomb, kClick);
        // A touch hands it on.
        for (int i = 0; i < Count(); ++i) {
          V3 away = state.karts[i].pos - victim.pos;
          if (i == thing.target || thing.age < 0.8f || Dot(away, away) > 4.4f || state.karts[i].gone) continue;
          thing.target = static_cast<int16_t>(i);
          thing.age = 0;
          thing.state = static_cast<int16_t>(101 + i);
          break;
        }
      }
      if (body == Body::Falls && thing.fuse < 0.4f) thing.state = static_cast<int16_t>(400 + thing.target);
      if (thing.fuse > 0) continue;
      strike(thing.target);
      thing.alive = false;
      continue;
    }

    if (thing.speed > 0) {
      V3 way = thing.forward;
      if (body == Body::Seeks) {
        V3 goal = track.LinePoint(thing.place, 6, 1);
        if (thing.target >= 0 && Length(state.karts[thing.target].pos - thing.pos) < 14) goal = state.karts[thing.target].pos;
        way = Normal(Flat(goal - thing.pos, thing.up), way);
      }
      thing.pos += way * (thing.speed * dt);
      track.Follow(thing.place, thing.pos);
      Track::Ground ground = track.GroundAt(thing.place);
      bool outside = thing.place.offset < -ground.wallLeft + 0.4f || thing.place.offset > ground.wallRight - 0.4f;
      if (outside && !track.Switch(thing.place, thing.pos)) {
        // Off the wall, like a ball.
        float side = thing.place.offset < 0 ? -1.0f : 1.0f;
        thing.place.offset = side < 0 ? -ground.wallLeft + 0.4f : ground.wallRight - 0.4f;
        way -= ground.right * (2 * Dot(way, ground.right));
        ground = track.GroundAt(thing.place);
      }
      thing.pos = ground.point;
      thing.up = ground.up;
      thing.forward = Normal(Flat(way, ground.up), ground.forward);
    }
    for (int i = 0; i < Count(); ++i) {
      V3 away = state.karts[i].pos - thing.pos;
      if (Dot(away, away) > 2.6f || (i == thing.owner && thing.age < 1) || state.karts[i].respawn > 0 || state.karts[i].gone) continue;
      strike(i);
      thing.alive = false;
      break;
    }
  }
}

}  // namespace sim
