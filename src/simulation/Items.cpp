// The item slot of a kart: boxes fill it, the button empties it. What items do is in ItemEffects.cpp and Things.cpp.
#include "simulation/Items.h"

#include <algorithm>

#include "simulation/World.h"

namespace sim {

namespace {

constexpr float kReach = 1.7f;

template <class Kind>
Part<Kind> PartOf(int kind, Kind last, float first = 0, float second = 0, float third = 0) {
  bool known = kind >= 0 && kind <= static_cast<int>(last);
  return {known ? static_cast<Kind>(kind) : Kind{}, first, second, third};
}

// What item and skill rows have in common.
template <class Row>
Ability CommonOf(const Row& row, int id) {
  Ability ability;
  ability.id = static_cast<int16_t>(id);
  ability.life = row.existTime > 0 ? row.existTime : 20;
  ability.size = row.physicSize;
  ability.hold = PartOf(row.physicComp_hold, Body::Circles, row.physicCompParam1_hold, row.physicCompParam2_hold);
  ability.body = ability.bodyBack = PartOf(row.physicComp, Body::Circles, row.physicCompParam1, row.physicCompParam2);
  ability.target = PartOf(row.targetComp, Target::Team, row.targetCompParam1, row.targetCompParam2);
  ability.trigger = PartOf(row.triggerComp, Trigger::Press, row.triggerCompParam1, row.triggerCompParam2);
  for (const Effect& effect : row.effects) {
    ability.effects.push_back(PartOf(effect.comp, EffectKind::Leap, effect.param1, effect.param2, effect.param3));
    ability.leaps |= ability.effects.back().kind == EffectKind::Leap;
  }
  return ability;
}

bool Touches(const Kart& kart, V3 thing, V3 up) {
  V3 away = thing - kart.pos;
  float above = Dot(away, up);
  return Abs(above - 0.8f) < 1.8f && Dot(away, away) - above * above < kReach * kReach;
}

}  // namespace

AbilityBook::AbilityBook(const WorldDesc& desc) {
  for (const ItemRow& row : desc.items) {
    Ability& ability = items.emplace_back(CommonOf(row, static_cast<int>(items.size())));
    if (row.physicComp_back > 0)
      ability.bodyBack =
          PartOf(row.physicComp_back, Body::Circles, row.physicCompParam1_back, row.physicCompParam2_back);
  }
  for (const SkillRow& row : desc.skills)
    skills.push_back(CommonOf(row, (row.role_id + 1) * kSkillIdStep + row.skill_level));
}

const Ability& AbilityBook::Of(int id) const {
  static const Ability nothing;
  if (id >= 0 && id < static_cast<int>(items.size())) return items[static_cast<size_t>(id)];
  auto found = std::find_if(skills.begin(), skills.end(), [&](const Ability& skill) { return skill.id == id; });
  return found != skills.end() ? *found : nothing;
}

Counters::Tally& Counters::Of(int ability) {
  for (Tally& tally : tallies) {
    if (tally.ability < 0) tally.ability = ability;
    if (tally.ability == ability) return tally;
  }
  return std::end(tallies)[-1];
}

// ---- picking up ----

void World::GiveItem(int index, int kind, bool rolls) {
  if (kind < 0 || kind >= static_cast<int>(desc.items.size())) return;
  Kart& kart = state.karts[index];
  const Ability& ability = abilities_.Of(kind);
  bool more = kart.item == kind && desc.mode == IGM_Speed;
  if (ability.hold.kind == Body::Circles)
    kart.count = static_cast<int16_t>(Clamp(ability.hold.first, 1.0f, 3.0f));
  else
    kart.count = more ? 2 : 1;
  kart.item = static_cast<int16_t>(kind);
  // A new number for every item, by which the HUD knows that the slot was filled again.
  kart.pickUp = static_cast<int16_t>(kart.pickUp % 9999 + 1);
  kart.rolling = rolls ? desc.global.tool_roll_time : 0;
  kart.robbed = false;
  kart.circling = 0;
  // An item in use loses the slot to the new one, unless it is on its way to its target already.
  if (abilities_.Of(kart.itemUse.ability).trigger.kind != Trigger::After) kart.itemUse = {};
}

void World::SpendItem(int index) {
  Kart& kart = state.karts[index];
  if (--kart.count > 0) return;
  kart.item = -1;
  kart.count = 0;
}

// Draws an item by the odds of the race's table, which depend on how far the leader is away.
void World::DrawItem(int index) {
  float behind = 0;
  for (int i = 0; i < Count(); ++i) behind = Max(behind, state.karts[i].distance - state.karts[index].distance);
  const OddsRow* odds = nullptr;
  for (const OddsRow& row : desc.odds) {
    if (row.table != desc.oddsTable || static_cast<float>(row.distance) > behind) continue;
    if (!odds || row.distance > odds->distance) odds = &row;
  }
  if (!odds) return;
  int total = 0;
  for (int16_t weight : odds->weight) total += std::max<int16_t>(weight, 0);
  int draw = state.chance.Below(total);
  for (int kind = 0; kind < kItemKinds && total > 0; ++kind) {
    draw -= std::max<int16_t>(odds->weight[kind], 0);
    if (draw < 0) return GiveItem(index, kind, true);
  }
}

void World::PickUp(int index) {
  Kart& kart = state.karts[index];
  if (kart.respawn > 0 || kart.gone) return;
  const V3 up = UpAt(kart);
  for (size_t i = 0; i < track.coins.size(); ++i) {
    if (state.coins[i] || !Touches(kart, track.coins[i], up)) continue;
    state.coins[i] = 1;
    if (kart.coins < kMostCoinsHeld) ++kart.coins;
    if (!IsDone(index)) ++kart.counters.roadCoins;
    Tell(index, VKE_GET_COIN);
    TellItem(index, TET_TOOL16_COIN, TES_ENHANCE, 2);
  }
  if (desc.mode != IGM_Item) return;
  for (size_t i = 0; i < track.boxes.size(); ++i) {
    if (state.boxes[i] > 0 || !Touches(kart, track.boxes[i], up)) continue;
    state.boxes[i] = Max(desc.global.toolbox_refresh_time, 0.5f);
    TellItem(index, TET_TOUCH_TOOL, TES_USE);
    if (kart.item < 0 && !IsDone(index) && desc.playMode != RzReplayMode::RM_Replay) DrawItem(index);
  }
}

// In speed races drifting fills a tank, faster once a boost is ready, and a full tank gives a nitro.
void World::FillTank(int index, float dt) {
  Kart& kart = state.karts[index];
  if (desc.mode != IGM_Speed || IsDone(index)) return;
  const KartRow& row = Row(index);
  float rate = kart.red          ? row.speed_mode_accum_red
               : kart.blue       ? row.speed_mode_accum_blue
               : kart.drift != 0 ? row.speed_mode_accum_blue * 0.5f
                                 : 0;
  rate *= 1 + Min(static_cast<float>(kart.combo) * desc.global.combo_accum_scale, desc.global.max_combo_accum);
  if (IsDriven(index)) rate *= state.drivers[index].tank;
  kart.charge += rate * dt;
  if (kart.charge < 1) return;
  bool full = kart.item == TET_TOOL3_NITRO && kart.count >= 2;
  // What is left begins the next one. The HUD's flame, which jumps for a new nitro, goes out at an empty tank.
  kart.charge = full ? 1 : kart.charge - 1;
  if (!full) GiveItem(index, TET_TOOL3_NITRO, false);
}

// ---- using ----

bool World::CanAct(int index) const {
  const Kart& kart = state.karts[index];
  return kart.respawn <= 0 && !IsDone(index) && !kart.gone && kart.Under(Spell::Spin) <= 0 &&
         kart.Under(Spell::Stop) <= 0 && kart.Under(Spell::Nightmare) <= 0;
}

// Pressing again while a nitro lasts gives a second one: the later, the longer.
void World::UseSecondStage(int index, uint32_t word) {
  Kart& kart = state.karts[index];
  bool pressed = (word & CTL_SPECIAL_SKILL) && !kart.secondHeld;
  kart.secondHeld = (word & CTL_SPECIAL_SKILL) != 0;
  if (!pressed || kart.secondStage <= 0 || !CanAct(index)) return;
  const GlobalRules& rules = desc.global;
  float left = kart.secondStage / Max(rules.sec_nitro_total_time, 0.01f);
  kart.secondStage = 0;
  Push(index, NT_SkillSpeedModeSec, Lerp(rules.sec_nitro_max_time, rules.sec_nitro_min_time, Min(left, 1)),
       Row(index).speed_mode_nitro_speed + rules.sec_nitro_speed_up);
}

void World::UseItem(int index, uint32_t word, float dt) {
  Kart& kart = state.karts[index];
  UseSecondStage(index, word);
  kart.clickPause = Max(kart.clickPause - dt, 0);
  const Ability& ability = abilities_.Of(kart.itemUse.running ? kart.itemUse.ability : kart.item);
  bool isReady = kart.item >= 0 && kart.rolling <= 0;
  if (isReady && ability.hold.kind == Body::Circles && kart.circling == 0)
    kart.circling = Launch(index, ability, ability.hold, false);
  bool pressed = (word & kItemUse) && CanAct(index), back = !(word & CTL_FORWARD_USE_ITEM);
  if (kart.itemUse.running) {
    // A computer driver presses as often as the item allows.
    bool inHand = ability.trigger.kind != Trigger::After;
    if (StepUse(index, kart.itemUse, (pressed || IsDriven(index)) && CanAct(index), back, dt) || !inHand) return;
    if (kart.item == ability.id) SpendItem(index);
    return;
  }
  if (!pressed || !isReady || kart.clickPause > 0 || (ability.leaps && !kart.grounded)) return;
  kart.clickPause = 0.2f;
  ++kart.counters.Of(kart.item).used;
  if (desc.mode == IGM_Speed && kart.item == TET_TOOL3_NITRO) {
    Push(index, NT_SkillSpeedMode, Row(index).speed_mode_nitro_time, Row(index).speed_mode_nitro_speed);
    kart.secondStage = desc.global.sec_nitro_total_time;
    return SpendItem(index);
  }
  // An item that works several times stays in the slot until it is used up.
  bool staysInHand = ability.trigger.kind == Trigger::Series || ability.trigger.kind == Trigger::Press;
  if (staysInHand || ability.body.kind == Body::None) TellItem(index, EventType(ability.id), TES_BEGIN);
  BeginUse(index, ability, kart.itemUse, back);
  if (!staysInHand) SpendItem(index);
}

void World::BeginUse(int index, const Ability& ability, Kart::Use& use, bool back) {
  const Part<Trigger>& trigger = ability.trigger;
  bool hasBody = ability.body.kind != Body::None;
  use = {true, 0, ability.id, -1, 0, 0};
  switch (trigger.kind) {
    case Trigger::Series:
      use.timesLeft = static_cast<int16_t>(Clamp(trigger.second, 1.0f, 50.0f));
      use.left = trigger.first * trigger.second + 1;
      break;
    case Trigger::Press: use.left = trigger.second; break;
    case Trigger::After:
      // A thing on the course has its own fuse.
      if (hasBody) break;
      use.timesLeft = 1;
      use.next = trigger.first;
      use.left = trigger.first + 1;
      return;
    default: break;
  }
  if (use.left > 0) {
    StepUse(index, use, true, back, 0);
  } else {
    use = {};
    Release(index, ability, back, nullptr);
  }
}

// One step of an item or skill that works for a while. Answers whether it goes on.
bool World::StepUse(int index, Kart::Use& use, bool pressed, bool back, float dt) {
  const Ability& ability = abilities_.Of(use.ability);
  use.left -= dt;
  use.next -= dt;
  const Kart& kart = state.karts[index];
  bool over = use.left <= 0 || IsDone(index) || kart.gone || kart.respawn > 0;
  if (!over && use.next <= 0 && (pressed || ability.trigger.kind != Trigger::Press)) {
    use.next += Max(ability.trigger.first, 0.1f);
    if (ability.trigger.kind == Trigger::Press) use.next = ability.trigger.first;
    Release(index, ability, back, &use.met);
    if (use.timesLeft > 0) over = --use.timesLeft == 0;
  }
  if (!over) return true;
  TellItem(index, EventType(ability.id), TES_END);
  use = {};
  return false;
}

// The moment at which an item or skill works: it sends a thing on its way, or changes karts at once.
void World::Release(int index, const Ability& ability, bool back, uint8_t* met) {
  const Part<Body>& body = back ? ability.bodyBack : ability.body;
  if (body.kind != Body::None) {
    Launch(index, ability, body, back);
    bool behind = back || body.kind == Body::Lies;
    return Tell(index, IsSkill(ability.id) ? VKE_USE_ROLE_SKILL : behind ? VKE_USE_ITEM_BACK : VKE_USE_ITEM);
  }
  bool hasMet = Strike(ability, index, Targets(ability.target, index), met) > 0;
  if (ability.target.kind == Target::Team) {
    for (int kart : Targets(ability.target, index)) Help(kart, ability);
  } else {
    Help(index, ability);
  }
  if (hasMet || ability.trigger.kind == Trigger::Press) TellItem(index, EventType(ability.id), TES_APPLY_ENHANCE);
}

}  // namespace sim
