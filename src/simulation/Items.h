// What race items and driver skills are made of: small parts, each with a few numbers, put together by the tables. The
// numbers of the kinds are those of the tables.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <vector>

#include "simulation/Contract.h"

namespace sim {

struct WorldDesc;

enum class Body : uint8_t {
  None,
  Lies,     // dropped behind
  Rolls,    // straight on and off the walls: metres a second
  Seeks,    // follows the road to its target: metres a second
  Falls,    // rises, and comes down on its target: seconds on the way there
  Clings,   // lies where it was thrown (metres ahead), and hangs on whoever touches it until it goes off
  Circles,  // goes round the kart that holds the item, and stops one hit each: how many
};
enum class Target : uint8_t {
  Self,
  NextAhead,
  Leader,
  AllAhead,
  Near,  // all within so many metres
  Toucher,
  Team,  // the user and his team
};
enum class Trigger : uint8_t {
  AtOnce,
  OnTouch,
  After,   // so many seconds
  Series,  // every so many seconds, so many times
  Press,   // at each press, at least so many seconds apart, for so many seconds
};
enum class EffectKind : uint8_t {
  None,
  Nitro,       // seconds, km/h, and which kind of nitro
  Slow,        // seconds, factor of the top speed
  Spin,        // seconds
  Stop,        // seconds
  Shield,      // seconds, hits that it stands
  Invincible,  // seconds
  Disguise,    // seconds
  Cover,       // seconds; paint on the screen
  Confuse,     // seconds; left is right
  Coins,       // how many
  Ghost,       // seconds; touches nothing
  IgnoreSlow,  // seconds; every ground is road
  Nightmare,   // seconds; no nitro and no item
  Drone,       // seconds; takes the held item
  Blink,       // metres ahead
  Leap,        // metres a second upwards
};

template <class Kind>
struct Part {
  Kind kind{};
  float first = 0, second = 0, third = 0;
};

// An item kind (id 0 to 21), or a driver skill: (role + 1) * 100 + level.
struct Ability {
  int16_t id = -1;
  float life = 0;  // of its body, seconds
  float size = 0;
  Part<Body> hold, body, bodyBack;
  Part<Target> target;
  Part<Trigger> trigger;
  std::vector<Part<EffectKind>> effects;
  bool leaps = false;  // it does not begin in the air
};

struct AbilityBook {
  explicit AbilityBook(const WorldDesc& desc);
  const Ability& Of(int id) const;  // one that does nothing when the tables have no such row

  std::vector<Ability> items, skills;  // by the place of their rows
};

constexpr int kMostCoinsHeld = 10;
constexpr bool IsSkill(int ability) { return ability >= kSkillIdStep; }
// How events name an ability: a skill has the same name at every level.
constexpr RzToolEventType EventType(int ability) {
  return static_cast<RzToolEventType>(IsSkill(ability) ? ability / kSkillIdStep * kSkillIdStep + 1 : ability);
}

struct KartList {
  std::array<int8_t, 8> karts{};
  int count = 0;

  void Add(int kart) { karts[static_cast<size_t>(count++)] = static_cast<int8_t>(kart); }
  const int8_t* begin() const { return karts.data(); }
  const int8_t* end() const { return karts.data() + count; }
};

}  // namespace sim
