// A race over the internet. The battle server's world is the true one; the player's own follows what it says, and sends
// it what he does.
#pragma once

#include <array>

#include "net/UdpNetwork.h"
#include "online/RaceClock.h"
#include "race/OwedSteps.h"
#include "race/RzInGame.h"

class RzWanGame : public RzInGame {
 public:
  enum class Line { Good, Weak, Lost };
  // How the line is after so many seconds without a word from the server. It is never lost before it was weak: a
  // program that was asleep for long listens a while first, and `silent` is set back for that.
  static Line Judge(Line before, float& silent, float weakAfter, float lostAfter);

  RzWanGame() : RzInGame("RzWanGame") {}
  void OnExit(RzGameStateEnum next) override;
  void OnUpdate(float dt) override;
  void OnInput(uint32_t input) override;
  void OnSkipTrackIntro() override;

 protected:
  void AddRacers(RzWorldData& world) override;
  // Until the server begins the race.
  void IntroduceCourse() override;

 private:
  void OnRecvServerData(const UdpPKG_SC& pkg);
  void OnUdpNetError();
  void Send(UdpPKG_ID id);
  void AwaitStart(float seconds);
  void Drive(float seconds);
  void SendInputs();
  void Ping(float seconds);

  // The player hears of each change.
  void ShowLine(Line line);
  void ShowLost();

  UdpNetwork udp_net;
  // What belongs to one race. All times are seconds.
  struct Run {
    RaceClock clock;
    OwedSteps owed;
    float sinceConnect = 0;
    float unanswered = 0;  // since the last answer to a ping
    float silent = 0;      // since the server was heard
    Line line = Line::Good;
    std::array<engine::Connection, 2> heard;
  } run;
};
