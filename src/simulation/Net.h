// One race on several machines. The server drives the whole world. What it says is old when it arrives, so each client
// makes the steps since then by itself: with its own input for its own kart, and with what the others did last for
// theirs. So all karts are seen at the same moment, and who is beside me here is so on the server, too.
#pragma once

#include <array>
#include <deque>
#include <map>
#include <vector>

#include "simulation/NetMessages.h"
#include "simulation/Visual.h"

namespace sim {

class NetServer {
 public:
  explicit NetServer(World& world) : world_(world) {}
  // Takes what a client sent for its kart. False, and nothing changes, when it makes no sense.
  bool Receive(int kart, In& in);
  // Fills in the control words of this step. That of the local kart is given.
  void Words(std::array<uint32_t, MAX_KART_CNT>& words, uint32_t own);
  // To be called after each step: keeps its events for the next states.
  void Collect();
  // Everything that all clients need, or this one alone; see NetState.
  void WriteState(Out& out, size_t most, uint8_t whose = kNobody) const;
  bool IsDue() const { return world_.state.step % StateStride(world_.desc) == 0; }

 private:
  struct Client {
    std::map<uint32_t, uint32_t> queue;  // control words by the steps of the client
    uint32_t next = 0, last = kSteerStraight;
    uint32_t lastEvent = 0;  // that has reached him
    float silent = 0;
    bool heard = false, running = false;
    void TakeInput();
  };
  World& world_;
  std::array<Client, MAX_KART_CNT> clients_;
  std::deque<NumberedEvent> events_;
  uint32_t number_ = 0;
};

class NetClient {
 public:
  NetClient(World& world, VisualWriter& visual);
  bool Receive(In& in);
  void Step(float dt, uint32_t word);
  // Writes nothing when no input is due.
  void WriteInput(Out& out);
  float ClockFactor() const { return clock_; }

 private:
  void Apply(const NetState& state);
  void Foresee(uint32_t word, float dt);
  void Glide(int kart, const Kart& shown);
  void Hear(const std::vector<NumberedEvent>& events);
  bool IsToldHere(const Event& event) const;

  World& world_;
  VisualWriter& visual_;
  std::deque<uint32_t> words_;  // of this client's last steps, the newest at the end
  uint32_t step_ = 0, acknowledged_ = 0, lastState_ = 0, lastEvent_ = 0;
  uint32_t foreseen_ = 0;  // steps from the last state to what is shown
  float clock_ = 1;        // how fast the program should make steps, so that the server always has a few in hand
};

}  // namespace sim
