// What items and skills do to karts: whom they are meant for, who is protected, how it begins and how it wears off.
#include <algorithm>

#include "simulation/World.h"

namespace sim {

namespace {

// After losing control a kart is left alone for a moment, or it would never get away from a crowd.
constexpr float kGrace = 1.2f;

struct EffectRule {
  Spell spell = Spell::Count;  // none: the effect is over at once
  bool harmful = false;
};
// By EffectKind.
constexpr EffectRule kEffectRules[] = {
    {},
    {},
    {Spell::Slow, true},
    {Spell::Spin, true},
    {Spell::Stop, true},
    {Spell::Shield},
    {Spell::Invincible},
    {Spell::Disguise},
    {Spell::Cover, true},
    {Spell::Confuse, true},
    {},
    {Spell::Ghost},
    {Spell::IgnoreSlow},
    {Spell::Nightmare, true},
    {Spell::Drone, true},
    {},
    {},
};
static_assert(std::size(kEffectRules) == static_cast<size_t>(EffectKind::Leap) + 1);
const EffectRule& RuleOf(EffectKind kind) { return kEffectRules[static_cast<size_t>(kind)]; }

// Items whose states the picture shows. Skills report themselves, for as long as they are in use.
bool ShowsState(Spell spell, int source) {
  if (IsSkill(source)) return false;
  return spell == Spell::Invincible || spell == Spell::Disguise || spell == Spell::Drone || spell == Spell::Confuse ||
         spell == Spell::Shield || spell == Spell::Ghost;
}

constexpr Spell kProtection[] = {Spell::Ghost, Spell::Invincible, Spell::Disguise, Spell::Shield};

}  // namespace

// ---- states ----

void World::Begin(int index, Spell spell, float seconds, float value, int source) {
  Timed& timed = state.karts[index].spells[static_cast<int>(spell)];
  // A spell that is cast again begins anew, so that the HUD shows its whole time. A shorter one does not replace a
  // longer one.
  if (timed.left > seconds) return;
  End(index, spell);
  timed = {seconds, value, static_cast<int16_t>(source)};
  if (!ShowsState(spell, source)) return;
  TellItem(index, EventType(source), TES_STATE_ENTER, 1);
  // The picture shows two things: the shot, and the dizziness after it.
  if (spell == Spell::Confuse) TellItem(index, EventType(source), TES_STATE_ENTER, 2);
}

void World::End(int index, Spell spell) {
  Timed& timed = state.karts[index].spells[static_cast<int>(spell)];
  if (timed.left <= 0) return;
  timed.left = 0;
  if (ShowsState(spell, timed.source)) TellItem(index, EventType(timed.source), TES_STATE_EXIT, 1);
}

void World::RunSpells(int index, float dt) {
  Kart& kart = state.karts[index];
  for (int i = 0; i < kSpells; ++i) {
    if (kart.spells[i].left <= 0) continue;
    if (kart.spells[i].left <= dt)
      End(index, static_cast<Spell>(i));
    else
      kart.spells[i].left -= dt;
  }
  for (float* timer : {&kart.rolling, &kart.secondStage, &kart.grace}) *timer = Max(*timer - dt, 0);
  FillTank(index, dt);
}

// ---- who is meant ----

bool World::AreFriends(int index, int other) const {
  uint8_t team = desc.racers[static_cast<size_t>(index)].team;
  return index == other || (team != 255 && team == desc.racers[static_cast<size_t>(other)].team);
}

KartList World::Targets(const Part<Target>& target, int user) const {
  const Kart& own = state.karts[user];
  KartList found;
  for (int i = 0; i < Count(); ++i) {
    const Kart& kart = state.karts[i];
    if (AreFriends(user, i)) {
      if (target.kind == Target::Team) found.Add(i);
      continue;
    }
    if (IsDone(i) || kart.gone || IsGhost(i)) continue;
    bool isAhead = kart.rank < own.rank;
    switch (target.kind) {
      case Target::AllAhead:
        if (isAhead) found.Add(i);
        break;
      case Target::Near:
        if (Length(kart.pos - own.pos) < target.first) found.Add(i);
        break;
      case Target::NextAhead:
      case Target::Leader: {
        // NextAhead is the last one of those ahead, Leader the first one.
        bool wantsLast = target.kind == Target::NextAhead;
        if (isAhead && (found.count == 0 || (kart.rank > state.karts[found.karts[0]].rank) == wantsLast))
          found = {}, found.Add(i);
        break;
      }
      default: break;
    }
  }
  return found;
}

// ---- harm ----

// Whether something protects the kart from a hit. Each hit uses up some of a shield.
bool World::Defend(int index) {
  Kart& kart = state.karts[index];
  for (Spell spell : kProtection) {
    Timed& timed = kart.spells[static_cast<int>(spell)];
    if (timed.left <= 0) continue;
    TellItem(index, EventType(timed.source), TES_SPEC_DEFENCE, 1);
    if (spell == Spell::Shield && --timed.value < 0.5f) End(index, spell);
    return true;
  }
  // Things that circle round a kart stop one hit each.
  if (kart.item < 0 || kart.rolling > 0 || abilities_.Of(kart.item).hold.kind != Body::Circles) return false;
  TellItem(index, EventType(kart.item), TES_SPEC_DEFENCE, 1);
  SpendItem(index);
  return true;
}

int World::Strike(const Ability& ability, int owner, const KartList& victims, uint8_t* metBefore) {
  bool harmful = std::any_of(ability.effects.begin(), ability.effects.end(),
                             [](const Part<EffectKind>& effect) { return RuleOf(effect.kind).harmful; });
  if (!harmful) return 0;
  int all = 0;
  KartList met;  // by this use for the first time
  for (int victim : victims) {
    Kart& kart = state.karts[victim];
    if (kart.gone || kart.respawn > 0 || kart.grace > 0) continue;
    if (Defend(victim)) {
      if (!IsDone(victim)) ++kart.counters.defences;
      continue;
    }
    TellItem(victim, EventType(ability.id), TES_APPLY_HIT, Max(owner, 0));
    for (const Part<EffectKind>& effect : ability.effects)
      if (RuleOf(effect.kind).harmful) Harm(victim, ability, effect, owner);
    ++all;
    int bit = 1 << victim;
    if (metBefore && (*metBefore & bit)) continue;
    if (metBefore) *metBefore = static_cast<uint8_t>(*metBefore | bit);
    if (!IsDone(victim)) ++kart.counters.Of(ability.id).taken;
    if (victim != owner) met.Add(victim);
  }
  if (met.count == 0 || owner < 0) return all;
  if (Counters& counters = state.karts[owner].counters; !IsDone(owner)) {
    counters.attacks += met.count;
    counters.Of(ability.id).done += met.count;
  }
  TellHit(ability, owner, met);
  return all;
}

// Tells everybody who has hit whom with what.
void World::TellHit(const Ability& ability, int owner, const KartList& met) {
  // The HUD leaves out some kinds unless it is told not to, and whom they hit would not know who it was.
  constexpr int16_t kAlwaysShown = -1;
  VisToolHit hit{EventType(ability.id), kAlwaysShown, static_cast<int16_t>(owner), 0, 0, {}};
  for (int kart : met) hit.targets[hit.count++] = static_cast<int16_t>(kart);
  Tell(-1, hit);
}

void World::Harm(int index, const Ability& ability, const Part<EffectKind>& effect, int owner) {
  Kart& kart = state.karts[index];
  Begin(index, RuleOf(effect.kind).spell, effect.first, effect.second, ability.id);
  switch (effect.kind) {
    case EffectKind::Spin:
    case EffectKind::Stop:
      Tell(index, effect.kind == EffectKind::Spin ? VKE_SLOW_ROT : VKE_STOP_ROT);
      kart.grace = effect.first + kGrace;
      if (kart.drift != 0) EndDrift(index, false);
      break;
    case EffectKind::Cover: Tell(index, VisScreenCover{static_cast<uint8_t>(owner)}); break;
    case EffectKind::Drone:
      if (kart.item < 0) break;
      if (kart.itemUse.ability == kart.item) kart.itemUse.left = 0;  // ends with it, and so does its sound
      kart.item = -1;
      kart.count = 0;
      kart.robbed = true;
      break;
    default: break;
  }
}

// Two karts have touched: an invincible or disguised one does to the other what its item does.
void World::Touch(int index, int other) {
  for (Spell spell : {Spell::Invincible, Spell::Disguise}) {
    const Timed& timed = state.karts[index].spells[static_cast<int>(spell)];
    if (timed.left <= 0 || AreFriends(index, other)) continue;
    KartList touched;
    touched.Add(other);
    Strike(abilities_.Of(timed.source), index, touched);
    return;
  }
}

// ---- help ----

void World::Help(int index, const Ability& ability) {
  Kart& kart = state.karts[index];
  for (const Part<EffectKind>& effect : ability.effects) {
    const EffectRule& rule = RuleOf(effect.kind);
    if (rule.harmful) continue;
    // A shield is seen as one, whoever or whatever gives it.
    const int source = rule.spell == Spell::Shield ? int{TET_TOOL21_SHIELD} : ability.id;
    if (rule.spell != Spell::Count) Begin(index, rule.spell, effect.first, effect.second, source);
    switch (effect.kind) {
      case EffectKind::Nitro: {
        auto kind = static_cast<int>(Clamp(effect.third, 0.0f, static_cast<float>(NT_Blink)));
        Push(index, kind == 0 ? NT_Skill : static_cast<RzNitroType>(kind), effect.first, effect.second);
        break;
      }
      case EffectKind::Coins: {
        int coins = std::min(static_cast<int>(effect.first), kMostCoinsHeld - kart.coins);
        kart.coins = static_cast<int16_t>(kart.coins + coins);
        if (!IsDone(index)) kart.counters.itemCoins += coins;
        TellItem(index, TET_TOOL16_COIN, TES_ENHANCE, 1);
        break;
      }
      case EffectKind::Blink: Blink(index, effect.first); break;
      case EffectKind::Leap: Leap(index, effect.first); break;
      default: break;
    }
  }
}

void World::Blink(int index, float metres) {
  Kart& kart = state.karts[index];
  float from = (static_cast<float>(kart.place.section) + kart.place.part) * kSpacing;
  V3 goal = track.PointAt(kart.place.road, from + metres, Clamp(kart.place.offset, -4.0f, 4.0f));
  Place there = track.Find(goal);
  Track::Ground ground = track.GroundAt(there);
  if (!kart.grounded || ground.flags & Section::Gap) return;
  Put(index, there);
}

void World::Leap(int index, float speed) {
  Kart& kart = state.karts[index];
  if (!kart.grounded) return;
  kart.grounded = false;
  kart.airTime = kart.trick = kart.flight = 0;
  const V3 up = UpAt(kart);
  kart.velocity = kart.motion * kart.speed + up * speed;
  kart.pos += up * 0.1f;
}

}  // namespace sim
