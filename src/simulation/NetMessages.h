// What the ends of a linked race tell each other. Reading a message returns all of it or nothing, and changes no world:
// whoever applies it finds every number checked.
#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <vector>

#include "simulation/Packed.h"
#include "simulation/World.h"

namespace sim {

// Events keep a running number, so that a lost state loses none of them.
struct NumberedEvent {
  uint32_t number = 0;
  Event event;
};

// The race after a step of the server.
struct NetState {
  // How far the server has got with what a player did.
  struct Inputs {
    uint32_t applied = 0;  // the player's last step that it has used; 0: none
    uint8_t queued = 0;    // steps that it still has in hand
  };

  RaceState race;
  Inputs inputs[MAX_KART_CNT];
  std::vector<NumberedEvent> events;
  // The only client that it is for: it has this kart whole, and the others as they are seen from outside. kNobody: all.
  uint8_t whose = kNobody;

  // Karts always go out; events, and things on the road, as far as `most` bytes have room for them. The result's
  // counters take turns.
  void Write(const World& world, size_t most, Out& out) const;
  // Whatever the message leaves out is as in this world.
  static std::optional<NetState> Read(In& in, const World& world);
};

// What a player did in his last steps.
struct NetInput {
  uint32_t newest = 0;          // the step of his own world at which he sent this
  uint32_t lastEvent = 0;       // the number of the last event that had reached him
  std::vector<uint32_t> words;  // of that step, and of each one before it

  // In so many runs of equal words; older ones are left out.
  void Write(int runs, Out& out) const;
  // Takes one message: several may follow each other.
  static std::optional<NetInput> Read(In& in);
};

constexpr size_t kMostEvents = 32;      // that a state repeats
constexpr size_t kDatagram = 1350;      // bytes of a state that the network does not have to cut up
constexpr uint32_t kLongest = 1 << 22;  // steps of a race, most of a day

// Every so many steps the server sends a state.
inline uint32_t StateStride(const WorldDesc& desc) {
  return static_cast<uint32_t>(std::max<int>(desc.global.server_state_update_stride, 1));
}

}  // namespace sim
