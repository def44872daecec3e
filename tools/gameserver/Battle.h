// One race over the internet: the world that referees it, and the lines to its players. It owns no socket and looks at
// no clock: whoever runs it brings the datagrams, and calls Step 60 times a second.
#pragma once

#include <functional>

#include "engine/Datagrams.h"
#include "net/UdpPKG.h"
#include "simulation/Net.h"

class Battle {
 public:
  using End = engine::EndPoint;  // where a player's datagrams come from
  using Send = std::function<void(const End& to, std::span<const uint8_t> datagram)>;

  Battle(uint32_t number, sim::WorldDesc desc, Send send);
  // Takes what the player of this kart sent. His first datagram binds him to where it came from.
  void Receive(int kart, const End& from, const UdpPKG_CS& packet);
  void Leave(int kart);
  void Step();
  // The race has ended, and everybody could hear of it; or all players have left.
  bool IsOver() const;
  const sim::World& World() const { return world_; }

 private:
  struct Line {
    End end;
    bool isConnected = false, isStarted = false, hasLeft = false;
  };
  void Tell(const Line& line, UdpPKG_ID id);

  sim::World world_;
  sim::NetServer server_{world_};
  UdpPKG_SC packet_;
  Send send_;
  std::vector<Line> lines_;  // to the players, by their karts; the computer's karts have none
  int waited_ = 0;           // steps
  int after_ = 0;            // the end of the race
  bool isRunning_ = false;
};
