// A race between the devices of a room. The host's world is the true one; those of the clients follow what it says, and
// send it what their players do.
#pragma once

#include <array>

#include "online/LanNetwork.h"
#include "online/LanPKG.h"
#include "online/RaceClock.h"
#include "race/OwedSteps.h"
#include "race/RzInGame.h"

class RzLanGame : public RzInGame {
 public:
  RzLanGame() : RzInGame("RzLanGame") {}
  void OnExit(RzGameStateEnum next) override;
  void OnUpdate(float dt) override;
  void OnInput(uint32_t input) override;
  void OnSkipTrackIntro() override;

 protected:
  void AddRacers(RzWorldData& world) override;
  // Until everybody has loaded the race.
  void IntroduceCourse() override;

 private:
  enum class LanGameState { LGS_None, LGS_TrackIntro, LGS_Running };

  // ---- the host ----
  static RzPlayerData* GetClientPlayerDataFromConnId(int connId);
  void OnRecvClientData(int connId, LanNetwork::Packet bytes);
  void KeepInput(const RzPlayerData& sender, std::span<const uint8_t> payload);
  bool CheckAllClientLoaded() const;
  void SendAwayWhoNeverLoads(float passed);
  void TellWhoHasLoaded(float passed);
  void StepHost();
  void PackAndSendToAllClient(LanPKG_ID id, bool isReliable);

  // ---- a client ----
  void OnRecvServerData(int connId, LanNetwork::Packet bytes);
  void OnDisconnectFromServer(int connId);
  void StepClient();
  void PackAndSendToServer(LanPKG_ID id, bool isReliable);
  void TellLanServerImLoaded() { PackAndSendToServer(LanPKG_ID::LPI_CS_FinishLoad, false); }

  // What belongs to one race.
  struct Run {
    LanGameState state = LanGameState::LGS_None;
    RaceClock clock;
    OwedSteps owed;

    // The host: what the clients' worlds have sent since the last step, as the simulation reads it.
    engine::Bytes inputs;
    std::array<uint16_t, MAX_KART_CNT> inputsOf{};
    std::array<bool, MAX_KART_CNT> hasAnswered{};  // a ping, since the last step
    float waited = 0, sinceTold = 0;               // seconds: for the others to load, and since they have heard who has

    // A client: the newest state of the host that no step has used yet, and the seconds since it spoke.
    engine::Bytes hostState;
    float silent = 0;
    std::array<engine::Connection, 2> heard;
  } run;
};
