// What items and driver skills add to the state of a race: plain data, copied as a whole with the world's state.
// All fields are four bytes wide, so that a state can be hashed and compared byte by byte.
#pragma once

#include <cstdint>

#include "simulation/DetMath.h"

namespace sim {

inline constexpr int kMaxItemBoxes = 80;
inline constexpr int kMaxCoins = 120;
inline constexpr int kMaxTrackObjects = 96;
inline constexpr int kMaxRunningEffects = 8;
inline constexpr int kMaxUses = 4;
inline constexpr int kMaxItemTallies = 40;

// An ability is an item kind (0 to 21) or a driver skill: (role + 1) * 100 + level.
using AbilityId = int32_t;

// Something that an ability does to a kart for a while. kind 0: the slot is free.
struct RunningEffect {
  int32_t kind = 0;
  AbilityId ability = 0;
  int32_t owner = -1;
  int32_t hitsLeft = 0;  // of a shield
  float secondsLeft = 0;
  float amount = 0;
};

// An ability that its user has set going and that still has something to do: after a while, several times, or at each press.
struct RunningUse {
  int32_t running = 0;
  AbilityId ability = 0;
  int32_t target = -1;
  int32_t timesLeft = 0;
  float secondsLeft = 0;
  float nextIn = 0;
};

struct SkillState {
  int32_t row = -1;  // in the description's skills; -1: this driver has none
  int32_t charges = 0;
  float startWait = 0;
  float recharge = 0;
  float inUse = 0;
  float clickWait = 0;
};

// How often a kart used an ability, met somebody with it, and was met by it.
struct AbilityTally {
  AbilityId ability = 0;
  int32_t used = 0;
  int32_t done = 0;
  int32_t taken = 0;
};

// What the running effects do to driving, worked out anew in every step.
struct DriveChange {
  float topSpeedFactor = 1;  // 0: the kart is to stand within half a second
  float steerFactor = 1;     // -1: left is right, 0: no control, also none over drifts
  int32_t untouchable = 0;   // karts, movers and objects pass through
  int32_t rams = 0;          // wins every contact with a kart
  int32_t steady = 0;        // no ground slows
  int32_t noNitro = 0;       // no nitro can start
};

struct KartItems {
  int32_t held = 0;  // kind * 10000 + a running number from 1, so that each new item has a new id; 0: nothing
  int32_t heldCount = 0;
  int32_t heldNumber = 0;
  int32_t lostReason = 0;  // 1: the last item was taken away
  float rollTime = 0;
  int32_t itemCoins = 0;
  int32_t roadCoins = 0;
  int32_t attacks = 0;
  int32_t defences = 0;
  SkillState skill;
  DriveChange drive;
  RunningEffect effects[kMaxRunningEffects];
  RunningUse uses[kMaxUses];
  AbilityTally tallies[kMaxItemTallies];
  int32_t tallyCount = 0;
};

// An object that an ability has put on the road or around a kart. key 0: the slot is free.
struct TrackObject {
  int32_t key = 0;  // from 1, never used twice in a race
  AbilityId ability = 0;
  int32_t state = 0;  // as the picture knows it
  int32_t body = 0;
  int32_t owner = -1;
  int32_t target = -1;
  int32_t holder = -1;  // the kart that carries it
  int32_t isShield = 0;  // the rings around a kart that holds a triple item
  int32_t strip = -1;    // where on the road it is, for the ground below it
  int32_t row = 0;
  float secondsLeft = 0;
  float age = 0;
  Vec3 position;
  Quat rotation;
  Vec3 velocity;
};

struct TrackItems {
  int32_t lastKey = 0;
  TrackObject objects[kMaxTrackObjects];
  float boxBackIn[kMaxItemBoxes] = {};  // seconds until the box is back; 0: it is there
  float coinBackIn[kMaxCoins] = {};
};

}  // namespace sim
