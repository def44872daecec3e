// Answers the game's sign-in and sends everything else back, on this machine only.
#pragma once

#include <chrono>
#include <deque>
#include <list>

#include "net/Frames.h"

class GameServer {
 public:
  // How it misbehaves.
  struct Manner {
    double lateSeconds = 0;
    bool silent = false;   // takes everything, answers nothing
    bool damaged = false;  // each answer comes after an unknown one and one that is cut off
    int goneAfter = 0;     // hangs up in the middle of this answer, counted from 1
  };

  // Port 0 takes any free one. Throws when there is none.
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
    size_t sent = 0;  // of the first answer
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
