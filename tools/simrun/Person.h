// Somebody at the keys: sees the race late, has two keys to steer with, and keeps off the walls. To find out how a
// beginner fares against the computer drivers.
#pragma once

#include <deque>

#include "simulation/World.h"

class Person {
 public:
  // Whoever is skilled also drifts, revs up at the start, and uses what he holds.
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

// Races of the story and on both courses, over so many seeds each, and how a person came off.
void RaceAPerson(int seeds);
