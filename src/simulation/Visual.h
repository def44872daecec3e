// The records that the program reads: what is to be seen, and how the race has gone.
#pragma once

#include "simulation/Packed.h"
#include "simulation/World.h"

namespace sim {

class VisualWriter {
 public:
  // Everything that happened since the last call; the world's events are used up.
  void Write(World& world, Out& out, float clockFactor);
  // A valid record without anything in it, for a race that could not begin. It serves any number of karts.
  static void WriteNothing(Out& out);
  static void WriteResult(const World& world, Out& out);

  // Set by network worlds: how far the picture of a kart is still from where the kart is. It comes softly.
  struct Glide {
    V3 offset;
    float turn = 0;  // radians to the right
  } glides[MAX_KART_CNT];

 private:
  void WriteKart(const World& world, int index, Out& out) const;
  void TurnView(const World& world, int index, float seconds);
  void MoveSpring(const World& world, int index, float seconds);
  static void WriteResultBlock(const World& world, int index, Out& out);
  int16_t laps_[MAX_KART_CNT] = {};
  struct View {
    V3 ahead, up;
  } views_[MAX_KART_CNT];  // of the cameras that hang on the karts
  // How far the body of each kart stands above where it rests on its wheels.
  struct Spring {
    float travel = 0, speed = 0;
    float fall = 0;  // metres a second at which the kart comes down; 0: it has landed
  } springs_[MAX_KART_CNT];
  uint32_t step_ = 0;  // of the last record
  // Keys of things are never used twice in a process: the scene keeps what it knows of old ones.
  static inline int32_t lastKey_ = 0;
  int32_t keyBase_ = lastKey_;
};

}  // namespace sim
