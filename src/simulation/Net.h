// One race on several machines. The server drives the whole world; each client drives its own kart at once and lets the
// server put it right, and shows the others a little late.
//
// All payloads come from outside: every one is checked to its last byte before anything of it counts.
#pragma once

#include <array>
#include <deque>
#include <map>
#include <vector>

#include "simulation/Packed.h"
#include "simulation/Visual.h"
#include "simulation/World.h"

namespace sim {

// Events keep a running number, so that a lost state loses none of them.
struct NumberedEvent {
  uint32_t number = 0;
  Event event;
};

class NetServer {
 public:
  explicit NetServer(World& world) : world_(world) {}
  // What a client sent for its kart. False when it makes no sense; nothing of it is taken then.
  bool Receive(int kart, In& in);
  // The words of this step, the local kart's given.
  void Words(std::array<uint32_t, MAX_KART_CNT>& words, uint32_t own);
  // After each step.
  void Collect();
  // Everything a client needs, in less than `most` bytes.
  void WriteState(Out& out, size_t most) const;
  bool IsDue() const { return world_.state.step % Stride() == 0; }

 private:
  struct Client {
    std::map<uint32_t, uint32_t> queue;  // words by the client's step
    uint32_t next = 0, last = kSteerStraight;
    float silent = 0;
    bool heard = false, running = false;
  };
  World& world_;
  std::array<Client, MAX_KART_CNT> clients_;
  uint32_t Stride() const {
    return static_cast<uint32_t>(std::max<int>(world_.desc.global.server_state_update_stride, 1));
  }
  std::deque<NumberedEvent> events_;
  uint32_t number_ = 0;
};

class NetClient {
 public:
  NetClient(World& world, VisualWriter& visual);
  bool Receive(In& in);
  void Step(float dt, uint32_t word);
  // Nothing when no input is due.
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
  bool IsToldHere(const Event& event) const;
  void KeepTime(const RaceState& next, uint32_t appliedStep);
  void Correct(const Kart& truth, uint32_t appliedStep);
  void ShowOthers(float dt);

  World& world_;
  VisualWriter& visual_;
  std::deque<Past> past_;
  std::array<std::deque<Seen>, MAX_KART_CNT> seen_;
  uint32_t step_ = 0, acknowledged_ = 0, lastState_ = 0, lastEvent_ = 0;
  float shown_ = -1, clock_ = 1;  // server steps that others are shown at
};

}  // namespace sim
