// A player for measurements of how hard races are: he sees the race late, steers with two keys, and keeps off the
// walls.
#pragma once

#include <deque>

#include "simulation/World.h"

// Nobody is at the wheel, he steers and brakes, or he also drifts, revs up at the start, and uses his items.
enum class Skill { None, Steers, Drifts };

class Person {
 public:
  Person(const sim::World& world, int kart, Skill skill) : world_(world), kart_(kart), skill_(skill) {}

  // The control word of the next step.
  uint32_t Press();

 private:
  float Wheel(const sim::Kart& seen);
  bool MustBrake(const sim::Kart& seen) const;
  void Drift(const sim::Kart& seen);

  const sim::World& world_;
  int kart_;
  Skill skill_;
  std::deque<sim::Kart> seen_;
  float key_ = 0;    // -1 left, 1 right
  int drift_ = 0;    // the side of the bend for which the drift button is held
  float pause_ = 0;  // seconds between two presses of the item button
};

// How a race ended for a person in the first kart.
struct PersonsRace {
  int place = 0, karts = 0;
  bool isHome = false;  // before the others had waited too long
  int faults = 0;
  float lap = 0;    // seconds, on average; 0 when he was out before the first one ended
  float field = 0;  // seconds from the first kart home to the sixth, or to the last of fewer
};
// Luck is another one with each `number`. Friends of his, in the karts behind the first one, all drift.
PersonsRace RaceAPerson(sim::WorldDesc race, Skill skill, int number);
