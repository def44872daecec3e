// Answers the game's sign-in and sends everything else back, on this machine only.
#pragma once

#include <chrono>
#include <deque>
#include <list>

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

  // With port 0 the system chooses a free one. Throws when the port is taken.
  GameServer(int port, Manner manner);
  ~GameServer();
  GameServer(const GameServer&) = delete;
  int Port() const;
  [[noreturn]] void Run();

 private:
  using Clock = std::chrono::steady_clock;
  struct Answer {
    Clock::time_point due;
    SharedBytes bytes;
    bool isLast = false;
  };
  struct Client {
    int socket;
    FrameReader frames;
    std::deque<Answer> answers;
    size_t sent = 0;  // bytes of the first answer that were sent
    int count = 0;    // answers made so far

    bool IsDue(Clock::time_point now) const { return !answers.empty() && answers.front().due <= now; }
  };

  void Accept();
  bool Read(Client& client);
  bool Write(Client& client);
  void Reply(Client& client, std::span<const uint8_t> message);

  Manner manner_;
  int listener_;
  std::list<Client> clients_;
};
