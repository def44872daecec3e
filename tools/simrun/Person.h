// A player for measurements of how hard races are: he sees the race late, steers with two keys, and keeps off the
// walls.
#pragma once

#include <deque>

#include "simulation/World.h"

class Person {
 public:
  // A skilled person also drifts, revs up at the start, and uses his items.
  Person(const sim::World& world, int kart, bool isSkilled) : world_(world), kart_(kart), isSkilled_(isSkilled) {}

  // The control word of the next step.
  uint32_t Press();

 private:
  float Wheel(const sim::Kart& seen);
  bool MustBrake(const sim::Kart& seen) const;
  void Drift(const sim::Kart& seen);

  const sim::World& world_;
  int kart_;
  bool isSkilled_;
  std::deque<sim::Kart> seen_;
  float key_ = 0;    // -1 left, 1 right
  int drift_ = 0;    // the side of the bend for which the drift button is held
  float pause_ = 0;  // seconds between two presses of the item button
};

// Runs races of the story and on both courses, so many of each, and prints how a person came off.
void RaceAPerson(int seeds);
