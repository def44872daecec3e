// What each driver can do that no other can. The button spends a charge, time brings it back; the rest is as with
// items.
#include "simulation/World.h"

namespace sim {

void World::UseSkill(int index, uint32_t word, float dt) {
  Kart& kart = state.karts[index];
  int which = desc.racers[static_cast<size_t>(index)].skill;
  if (which < 0) return;
  const SkillRow& row = desc.skills[static_cast<size_t>(which)];
  const Ability& ability = abilities_.skills[static_cast<size_t>(which)];
  RzToolEventType type = EventType(ability.id);

  for (float* timer : {&kart.skillStart, &kart.skillClick}) *timer = Max(*timer - dt, 0);
  if (kart.charges < row.max_skill_num && kart.skillStart <= 0) {
    if (kart.skillCharge <= 0) kart.skillCharge = Max(row.recharge_cd, 0.5f);
    kart.skillCharge -= dt;
    if (kart.skillCharge <= 0) ++kart.charges, kart.skillCharge = 0;
  }
  if (kart.skillUse.running) StepUse(index, kart.skillUse, true, false, dt);
  if (kart.skillInUse > 0) {
    bool hasLanded = ability.leaps && kart.grounded && kart.skillInUse < row.skill_time - 0.2f;
    kart.skillInUse = hasLanded ? 0 : Max(kart.skillInUse - dt, 0);
    if (kart.skillInUse <= 0) TellItem(index, type, TES_STATE_EXIT, 1);
  }

  const bool held = (word & CTL_ROLE_SKILL) != 0, canBegin = kart.grounded || !ability.leaps;
  bool pressed = held && !kart.skillHeld;
  // Nobody leaps in the air: the press counts once he lands, if he still holds the button.
  kart.skillHeld = held && (kart.skillHeld || canBegin);
  // A skill without a button begins by itself: at once, or with the next nitro.
  if (row.is_active != 0) pressed = row.passive_cond == 0 || kart.Running();
  if (!pressed || !canBegin || kart.charges <= 0 || kart.skillStart > 0 || kart.skillClick > 0 || kart.skillInUse > 0 ||
      !CanAct(index))
    return;
  --kart.charges;
  kart.skillClick = row.click_cd;
  kart.skillInUse = Max(row.skill_time, 0.1f);
  ++kart.counters.Of(ability.id).used;
  TellItem(index, type, TES_BEGIN);
  TellItem(index, type, TES_STATE_ENTER, 1);
  BeginUse(index, ability, kart.skillUse, false);
}

}  // namespace sim
