// One race on several machines. The server drives the whole world; each client drives its own kart at once and lets the
// server put it right, and shows the others a little late.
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
  // Everything a client needs; see NetState::Write.
  void WriteState(Out& out, size_t most) const;
  bool IsDue() const { return world_.state.step % StateStride(world_.desc) == 0; }

 private:
  struct Client {
    std::map<uint32_t, uint32_t> queue;  // control words by the steps of the client
    uint32_t next = 0, last = kSteerStraight;
    float silent = 0;
    bool heard = false, running = false;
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
  struct Past {
    uint32_t step = 0, word = 0;
    Kart kart;
  };
  struct Seen {  // of another kart
    uint32_t step = 0;
    V3 pos, heading, up;
    float speed = 0, distance = 0;
  };
  void Apply(const NetState& state);
  void See(int kart, const NetState& state);
  void Hear(const std::vector<NumberedEvent>& events);
  bool IsToldHere(const Event& event) const;
  void KeepTime(const RaceState& next, uint32_t appliedStep);
  void Correct(const Kart& truth, uint32_t appliedStep);
  void ShowOthers(float dt);

  World& world_;
  VisualWriter& visual_;
  std::deque<Past> past_;
  std::array<std::deque<Seen>, MAX_KART_CNT> seen_;
  uint32_t step_ = 0, acknowledged_ = 0, lastState_ = 0, lastEvent_ = 0;
  float shown_ = -1;  // the server's step at which the others are shown; it lies between two of them
  float clock_ = 1;   // how fast the program should make steps, so that the server always has a few in hand
};

}  // namespace sim
