// The numbers that the tables of items and skills use. A row says what kind of body appears, whom it is meant for, what
// sets it off, and a list of effects.
#pragma once

#include <cstdint>

namespace sim {

enum class Body : uint8_t {
  None,
  Lies,     // dropped behind, stays for existTime
  Rolls,    // thrown ahead along the road, physicCompParam1 metres a second
  Seeks,    // follows the road to its target
  Falls,    // waits physicCompParam1 seconds above its target, then comes down
  Clings,   // hangs on its target until it goes off; a touch hands it on
};
enum class Target : uint8_t {
  Self,
  NextAhead,
  Leader,
  AllAhead,
  Near,     // all others within targetCompParam1 metres
  Toucher,
  Others,
};
enum class Trigger : uint8_t {
  AtOnce,
  OnTouch,
  After,    // triggerCompParam1 seconds
  Repeats,  // each use of the button, triggerCompParam2 times at most, within triggerCompParam1 seconds each
};
enum class EffectKind : uint8_t {
  None,
  Nitro,       // seconds, km/h
  Slow,        // seconds, factor of the top speed
  Spin,        // seconds
  Stop,        // seconds
  Shield,      // seconds; turns one hit away
  Invincible,  // seconds, km/h
  Disguise,    // seconds
  Cover,       // seconds; paint on the screen
  Confuse,     // seconds; left is right
  Coins,       // how many
  Ghost,       // seconds; touches nothing
  IgnoreSlow,  // seconds; every ground is road
  Nightmare,   // seconds
  Drone,       // seconds; takes the held item, and slows
  Blink,       // metres ahead
  Leap,        // metres a second upwards
};

}  // namespace sim
