// Answers the game's sign-in, finds races for players and runs them, and sends everything else back, on this machine
// only.
#pragma once

#include <chrono>
#include <deque>
#include <list>

#include "gameserver/Matches.h"
#include "net/Frames.h"

class GameServer {
 public:
  // Faults that the server can simulate.
  struct Manner {
    double lateSeconds = 0;
    bool silent = false;   // reads everything, but answers nothing
    bool damaged = false;  // sends an unknown message and one that is cut off before each answer
    int goneAfter = 0;     // closes the connection in the middle of this answer, counted from 1
  };

  struct Races {
    int laps = 3;
    int port = 0;  // that players are told; 0: the server's own
  };

  // With port 0 the system chooses a free one. Races have the same, for datagrams. Throws when the port is taken.
  GameServer(int port, Races races, Manner manner);
  ~GameServer();
  GameServer(const GameServer&) = delete;
  int Port() const;
  [[noreturn]] void Run();

 private:
  using Clock = std::chrono::steady_clock;
  struct Waiting {
    Clock::time_point due;
    SharedBytes bytes;
    bool isLast = false;
  };
  struct Client {
    int socket, number;
    FrameReader frames;
    std::deque<Waiting> answers;
    size_t sent = 0;      // bytes of the first answer that were sent
    int count = 0;        // answers made so far
    std::string account;  // empty before he has signed in

    bool IsDue(Clock::time_point now) const { return !answers.empty() && answers.front().due <= now; }
  };

  void Accept();
  bool Read(Client& client);
  bool Write(Client& client);
  void Reply(Client& client, std::span<const uint8_t> message);
  void Answer(Client& client, uint32_t id, const std::string& text);
  void TakeDatagrams();
  void StepRaces();

  Manner manner_;
  int listener_;
  engine::DatagramSocket battleLine_;  // of the same port
  std::list<Client> clients_;
  int number_ = 0;  // of the last client
  Matches matches_;
  Clock::time_point nextStep_;  // of the races
};
