// Finds races over the internet for players, and runs them. It has no socket and no clock of its own, as Battle.
#pragma once

#include <map>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <random>

#include "gameserver/Battle.h"
#include "setup/RzPlayerData.h"

class Matches {
 public:
  enum MessageId : uint32_t { FindRace = 11, Room, Ready, Leave, Begin, Result };
  using Tell = std::function<void(int player, MessageId id, const nlohmann::json& content)>;

  // Players are sent to this port for their races.
  Matches(int port, int laps, Battle::Send send, Tell tell)
      : port_(port), laps_(laps), send_(std::move(send)), tell_(std::move(tell)) {}
  // False for a message that has nothing to do with races.
  bool Hear(int player, uint32_t id, const nlohmann::json& content);
  void TakeOut(int player);  // of his room or race
  void Receive(const Battle::End& from, std::span<const uint8_t> datagram);
  void Step();  // 60 times a second, as long as it is not idle
  bool IsIdle() const { return gatherings_.empty() && battles_.empty(); }

 private:
  struct Seat {
    int player;
    RzPlayerData drives;
    bool isReady = false;
    int64_t id = 0;  // which his datagrams carry, and nobody else knows
  };
  struct Gathering {  // players who wait for their race
    int course, kind;
    std::vector<Seat> seats;
    int waited = 0;  // steps since the first one was ready
  };
  struct Running {
    std::vector<Seat> seats;  // the player is -1 when he has left
    Battle battle;
  };

  void Join(int player, const nlohmann::json& content);
  void TellRoom(const Gathering& room) const;
  void Start(Gathering& room);
  void TellResult(const Running& race) const;

  int port_, laps_;
  Battle::Send send_;
  Tell tell_;
  std::vector<Gathering> gatherings_;
  std::map<uint32_t, std::unique_ptr<Running>> battles_;
  std::map<int64_t, std::pair<Running*, int>> lines_;  // by the players' ids: their race and kart
  UdpPKG_CS packet_;
  uint32_t number_ = 0;  // of the last race
  std::random_device chance_;
};
