/*
 * Runs a LAN race in one of two roles, host or client, as isServer says. IntroduceCourse starts a
 * fresh `run` and connects the network handlers; OnUpdate then waits in the introduction until the
 * host finds everybody loaded, and afterwards works off the owed time in steps of kStep. Inputs
 * and states that arrive are kept in `run` until the next StepHost or StepClient writes them into
 * the buffer shared with the simulation. LanPKG::sendPkg is shared by all senders, so its body has
 * to be filled right before it is packed.
 */
#include "online/RzLanGame.h"

#include <algorithm>
#include <numeric>

#include "core/Log.h"
#include "hud/UIManager.h"
#include "online/LuaLanControl.h"
#include "race/NetworkRaces.h"
#include "race/RzLWorld.h"
#include "race/RzLoading.h"
#include "race/RzVWorld.h"
#include "setup/RzData.h"

using engine::ByteWriter;
using enum LanPKG_ID;

static RzLanGameData& Lan() { return Race().lanGameData; }
static bool IsRunning() { return Race().inGameState == RzInGameState::IGS_Running; }
static RzLWorld& Simulation() { return RzLWorld::Instance(); }

std::unique_ptr<RzGameState> MakeLanGame() { return std::make_unique<RzLanGame>(); }
void UpdateLanRoom() { LuaSystem::LuaLanControl::Instance().Update(); }

// ---- into the race, and out of it ----

void RzLanGame::AddRacers(RzWorldData& world) {
  world.self_idx = static_cast<uint8_t>(Lan().localPlayerIdx);
  world.multi_mode = Lan().isServer ? RzMultiMode::MM_LAN_SERVER : RzMultiMode::MM_LAN_CLIENT;
  // Whoever is alone starts from the last slot.
  if (Lan().allPlayers.size() == 1) Lan().allPlayers[0].inGamePos = -1;
  // Among friends nobody drives faster for what he wears.
  for (RzPlayerData& racer : Lan().allPlayers) AddPlayerData(world, racer, {.isDecorated = false});
}

void RzLanGame::IntroduceCourse() {
  RzInGame::IntroduceCourse();
  // A fresh Run also starts its clock at this moment, so what went before does not count as
  // waiting time.
  run = {};
  run.state = LanGameState::LGS_TrackIntro;
  // The shown ping lives outside `run` and needs its own reset: StepClient only ever raises it,
  // and a value from the last race would stay until the first answer.
  RzData::Instance().net_ping = 0;
  LanNetwork& network = LanNetwork::Instance();
  if (Lan().isServer) {
    run.heard[0] = network.OnRecvClientData.Connect(
        [this](int connId, LanNetwork::Packet bytes) { OnRecvClientData(connId, bytes); });
  } else {
    run.heard[0] = network.OnRecvServerData.Connect(
        [this](int connId, LanNetwork::Packet bytes) { OnRecvServerData(connId, bytes); });
    run.heard[1] = network.OnDisconnectFromServer.Connect([this](int connId) { OnDisconnectFromServer(connId); });
    // The host may have gone while this device loaded.
    int host = Lan().GetLocalPlayerData()->connId;
    // The id kept for this race is compared with the one the room holds now. When they differ, the
    // handler is called by hand, because the signal may have fired before it was connected above.
    if (LuaSystem::LuaLanControl::Instance().GetLoaclPlayerData().connId != host) return OnDisconnectFromServer(host);
    RzLoading::SendProgressCS(Lan().localPlayerIdx, 1);  // the others hear it while the host still loads
  }
}

void RzLanGame::OnSkipTrackIntro() {
  // A second start signal ends here, so it cannot throw away race time by reading the clock again.
  if (run.state != LanGameState::LGS_TrackIntro) return;
  run.state = LanGameState::LGS_Running;
  run.clock.Passed();  // the introduction is not owed
  RzInGame::OnSkipTrackIntro();
}

void RzLanGame::OnExit(RzGameStateEnum next) {
  // With the state back at LGS_None, OnUpdate, OnInput and OnSkipTrackIntro do nothing more.
  run = {};
  LuaSystem::LuaLanControl& room = LuaSystem::LuaLanControl::Instance();
  // Without its host a race ends for everybody, as it stands.
  if (Lan().isServer && Race().inGameState != RzInGameState::IGS_GameResult) room.SendGameResult();
  room.EndGame();
  RzInGame::OnExit(next);
}

void RzLanGame::OnInput(uint32_t input) {
  RzInGameState state = Race().inGameState;
  if (run.state == LanGameState::LGS_Running && state != RzInGameState::IGS_Finished &&
      state != RzInGameState::IGS_GameResult)
    Simulation().SyncSingleCtrl(Lan().localPlayerIdx, input);
}

void RzLanGame::OnUpdate(float) {
  if (run.state == LanGameState::LGS_TrackIntro) {
    if (Race().inGameState == RzInGameState::IGS_Invalid) Race().inGameState = RzInGameState::IGS_TrackIntro;
    // Sent unreliably, but again on each update until the countdown arrives, so a lost report is
    // made good by the next one.
    if (!Lan().isServer) return TellLanServerImLoaded();
    if (!CheckAllClientLoaded()) {
      float passed = run.clock.Passed();
      // Both get the same `passed`. A second call of Passed() would return almost nothing, as the
      // first one has moved the clock on.
      return TellWhoHasLoaded(passed), SendAwayWhoNeverLoads(passed);
    }
    // Sent once, and therefore reliably: this packet is what takes the clients out of the
    // introduction.
    PackAndSendToAllClient(LPI_SC_StartCountDown, true);
    OnSkipTrackIntro();
  }
  if (run.state != LanGameState::LGS_Running) return;
  // The time comes from the race's own clock and not from the parameter, and is scaled before it
  // is owed.
  run.owed.Owe(run.clock.Passed() * RzVWorld::Instance().Logic_fps_factor());
  // A step may end the race, and with it everything here.
  while (Simulation().lib.HasWorld() && run.owed.Take(kStep)) Lan().isServer ? StepHost() : StepClient();
}

// ---- how far everybody has loaded ----

void RzLoading::SendProgressSC(int playerIdx, float value) {
  LanPKG::sendPkg.pkgId = LPI_SSC_Progress;
  // The body carries whole numbers, so 0.6 goes out as 0 and only a full 1 arrives as 1.
  LanPKG::sendPkg.pdBody_Progress = {playerIdx, static_cast<int32_t>(value)};
  // Packed once for all receivers. The racer it is about is left out, as he knows his own
  // progress.
  LanNetwork::Packet packet = LanPKG::sendPkg.pack();
  Log::LogInfo("SendProgressSSC S2C  : idx = {0} prog = {1}", playerIdx, value);
  for (const RzPlayerData& racer : Lan().allPlayers)
    if (racer.connId != 0 && racer.playerIdx != playerIdx)
      LanNetwork::Instance().SendToClient(racer.connId, packet, true);
}

void RzLoading::SendProgressCS(int playerIdx, float value) {
  LanPKG::sendPkg.pkgId = LPI_CS_Progress;
  LanPKG::sendPkg.pdBody_Progress = {playerIdx, static_cast<int32_t>(value)};
  Log::LogInfo("SendProgressCS S2C  : idx = {0} prog = {1}", playerIdx, value);
  const RzPlayerData* own = Lan().GetLocalPlayerData();
  // A connId of 0 means no connection; OnDisconnectFromServer sets it when the host is gone.
  if (own && own->connId != 0) LanNetwork::Instance().SendToServer(own->connId, LanPKG::sendPkg.pack(), true);
}

// ---- the host ----

bool RzLanGame::CheckAllClientLoaded() const {
  const engine::Records<RzPlayerData>& racers = Lan().allPlayers;
  // The first racer is not asked, so the list must hold at least one. With exactly one the range
  // is empty and the answer is true: whoever is alone starts at once.
  return std::all_of(racers.begin() + 1, racers.end(),
                     [](const RzPlayerData& racer) { return racer.isLoaded || racer.isAIPlayer; });
}

// Again and again, because whoever still begins to load forgets what he has heard.
void RzLanGame::TellWhoHasLoaded(float passed) {
  constexpr float kPause = 0.5f;
  run.sinceTold += passed;
  if (run.sinceTold < kPause) return;
  // Set to 0 and not lowered by kPause, so after a long frame the reports are not sent several
  // times in a row.
  run.sinceTold = 0;
  for (const RzPlayerData& racer : Lan().allPlayers)
    if (racer.isLoaded) RzLoading::SendProgressSC(racer.playerIdx, 1);
}

void RzLanGame::SendAwayWhoNeverLoads(float passed) {
  constexpr float kPatience = 60;
  run.waited += passed;
  if (run.waited < kPatience) return;
  // Counting begins anew, so whoever is still missing after another 60 seconds is cut off then.
  // Whether the race may start remains the decision of CheckAllClientLoaded on later updates.
  run.waited = 0;
  for (const RzPlayerData& racer : Lan().allPlayers)
    if (racer.connId != 0 && !racer.isLoaded) LanNetwork::Instance().DisconnectClient(racer.connId);
}

void RzLanGame::PackAndSendToAllClient(LanPKG_ID id, bool isReliable) {
  LanPKG::sendPkg.pkgId = id;
  LanNetwork::Packet packet = LanPKG::sendPkg.pack();
  for (const RzPlayerData& racer : Lan().allPlayers)
    if (racer.connId != 0) LanNetwork::Instance().SendToClient(racer.connId, packet, isReliable);
}

// Finds the racer behind a connection, but never the local player. Null means the id belongs to no
// other racer, and OnRecvClientData then drops the packet. The pointer leads into allPlayers and
// holds only as long as that list is not changed.
RzPlayerData* RzLanGame::GetClientPlayerDataFromConnId(int connId) {
  for (RzPlayerData& racer : Lan().allPlayers)
    if (racer.connId == connId && racer.playerIdx != Lan().localPlayerIdx) return &racer;
  return nullptr;
}

void RzLanGame::OnRecvClientData(int connId, LanNetwork::Packet bytes) {
  RzPlayerData* sender = GetClientPlayerDataFromConnId(connId);
  // recvPkg is shared and overwritten by the next packet, so what is needed later must be copied
  // out, as KeepInput does.
  if (!sender || !LanPKG::recvPkg.unpack(bytes, LanPKG::Sender::Client)) return;
  switch (LanPKG::recvPkg.pkgId) {
    case LPI_CS_FinishLoad: sender->isLoaded = true; return;
    case LPI_CS_LanInput: return KeepInput(*sender, LanPKG::recvPkg.pkgBody_LanInput.buff);
    case LPI_CS_Ping:
      // One answer for each player between two host steps: exchange returns the old flag and sets
      // it, and StepHost clears them all. An index beyond the array makes at() throw, and a
      // negative one does too, since the cast turns it into a huge number.
      if (std::exchange(run.hasAnswered.at(static_cast<size_t>(sender->playerIdx)), true)) return;
      LanPKG::sendPkg.pkgId = LPI_CS_Ping;
      // The stamp goes back unchanged, because the client's HearPing compares it with the newest
      // one it sent.
      LanPKG::sendPkg.pkgBody_Ping = LanPKG::recvPkg.pkgBody_Ping;
      return LanNetwork::Instance().SendToClient(connId, LanPKG::sendPkg.pack(), true);
    default: return;
  }
}

void RzLanGame::KeepInput(const RzPlayerData& sender, std::span<const uint8_t> payload) {
  constexpr uint16_t kMost = 64;  // of one player for one step; each one repeats those before it
  auto kart = static_cast<size_t>(sender.playerIdx);
  // Tested before anything is stored. The records lie one behind another without a separator, so
  // one with a wrong length would spoil the reading of those after it.
  if (!IsLinkedInput(payload)) return LanPKG::Refuse("an input without its length");
  if (run.inputsOf.at(kart) >= kMost) return;
  // Count and bytes must grow together, since StepHost writes the sum of the counts in front of
  // the bytes.
  ++run.inputsOf[kart];
  // An input of 5 bytes from kart 2 adds 7 bytes here: 1, 2, then the 5.
  run.inputs.insert(run.inputs.end(), {1, static_cast<uint8_t>(kart)});
  run.inputs.insert(run.inputs.end(), payload.begin(), payload.end());
}

void RzLanGame::StepHost() {
  // Noted before the step, which may change the state. Comparing both at the end finds the one
  // step in which the race finished.
  const bool wasRunning = IsRunning();
  // Inputs that came while the race was not running are dropped; the step then gets a count of 0.
  if (!wasRunning) run.inputs.clear(), run.inputsOf = {};
  std::span<uint8_t> shared = Simulation().GetNetBuffer();
  ByteWriter out(shared, engine::ByteOrder::Big);
  // Three inputs of one kart and two of another give a count of 5, written in two bytes, the high
  // one first.
  out.Write(std::accumulate(run.inputsOf.begin(), run.inputsOf.end(), uint16_t{0}));
  out.WriteBytes(run.inputs);
  // Cleared only now that the bytes are in the shared buffer. Each player may get one more ping
  // answered from here on.
  run.inputs.clear(), run.inputsOf = {}, run.hasAnswered = {};

  constexpr size_t kHeader = 4;  // bytes before a state
  // The step reads the inputs from the shared buffer and leaves the new state in the same place,
  // so the writing above must be complete. A negative result becomes 0; cast to size_t as it is,
  // it would pass the test below as a huge size.
  auto size = static_cast<size_t>(std::max(Simulation().UpdateLanServerWorld(kStep), 0));
  if (wasRunning && size >= kHeader + 3) {
    // Of a result of 20 bytes the 16 from index 4 on are sent.
    auto state = shared.subspan(kHeader, size - kHeader);
    LanPKG::sendPkg.pkgBody_StateUpdate.state_info.assign(state.begin(), state.end());
    // Unreliable, because the next step brings a newer state anyway.
    PackAndSendToAllClient(LPI_SC_StateUpdate, false);
  }
  ShowWorld();
  if (!wasRunning || Race().inGameState != RzInGameState::IGS_Finished) return;
  PackAndSendToAllClient(LPI_SC_FinishGame, true);
  if (UIManager* hud = UIManager::Instance()) hud->OnHandleRaceOverLanServerGame();
}

// ---- a client ----

void RzLanGame::PackAndSendToServer(LanPKG_ID id, bool isReliable) {
  LanPKG::sendPkg.pkgId = id;
  int host = Lan().GetLocalPlayerData()->connId;
  // After the host is lost its id is 0, and the packet is dropped silently.
  if (host != 0) LanNetwork::Instance().SendToServer(host, LanPKG::sendPkg.pack(), isReliable);
}

void RzLanGame::OnDisconnectFromServer(int connId) {
  if (connId != Lan().GetLocalPlayerData()->connId) return;
  // With the ids at 0 later sends are skipped, and a repeated report of the old id no longer
  // passes the test above.
  for (RzPlayerData& racer : Lan().allPlayers) racer.connId = 0;
  if (Race().inGameState != RzInGameState::IGS_GameResult && UIManager::Instance())
    UIManager::Instance()->ShowDisconnectMsgBox();
}

void RzLanGame::OnRecvServerData(int connId, LanNetwork::Packet bytes) {
  if (connId != Lan().GetLocalPlayerData()->connId || !LanPKG::recvPkg.unpack(bytes, LanPKG::Sender::Host)) return;
  switch (LanPKG::recvPkg.pkgId) {
    case LPI_SC_StartCountDown: return OnSkipTrackIntro();
    case LPI_SC_StateUpdate:
      // Only the newest state is kept; one that no step has used yet is overwritten. Just a state
      // or the finish ends the silence, the answer to a ping does not.
      run.hostState = LanPKG::recvPkg.pkgBody_StateUpdate.state_info;
      run.silent = 0;
      return;
    case LPI_SC_FinishGame:
      run.silent = 0;
      // Ignored unless the race is running, so a finish that comes twice does no harm.
      if (IsRunning()) RzVWorld::Instance().OnFinishRace();
      return;
    case LPI_CS_Ping: return run.clock.HearPing(LanPKG::recvPkg.pkgBody_Ping.time_stamp);
    default: return;
  }
}

void RzLanGame::StepClient() {
  constexpr float kLate = 2, kDisconnected = 10, kPingPause = 3;  // seconds
  if (Race().inGameState == RzInGameState::IGS_GameResult) return;
  const bool isRunning = IsRunning();
  if (isRunning) {
    if (auto stamp = run.clock.Ping(kStep, kPingPause)) {
      LanPKG::sendPkg.pkgBody_Ping.time_stamp = *stamp;
      PackAndSendToServer(LPI_CS_Ping, false);
    }
    run.silent += kStep;
    int64_t& ping = RzData::Instance().net_ping;
    // After 2.5 seconds of silence at least 2500 ms are shown. The number grows with the silence
    // until HearPing sets a measured one.
    if (run.silent > kLate) ping = std::max(ping, static_cast<int64_t>(run.silent * 1000));
    // Past this the client's world stands still. A new state sets `silent` back to 0, and the
    // steps go on.
    if (run.silent > kDisconnected) {
      if (UIManager* hud = UIManager::Instance()) hud->ShowDisconnectMsgBox();
      return;
    }
  }
  std::span<uint8_t> shared = Simulation().GetNetBuffer();
  ByteWriter out(shared);
  if (isRunning) out.WriteBytes(run.hostState);
  // Cleared even when it was not written, so that a state is used once at most and none from
  // before the race is left over.
  run.hostState.clear();
  // Without it the simulation would find at the start of the buffer what the last step left there.
  out.Write(int16_t{0});  // in place of a state, or behind it

  constexpr size_t kHeader = 4;  // bytes before an input; the first one is its length
  // Input and output share the buffer here as well: the host's state is read from it, and the
  // player's input stands in it afterwards.
  int size = Simulation().UpdateLanClientWorld(kStep);
  if (isRunning && size >= static_cast<int>(kHeader) + 3 && shared[0] > 0) {
    // With 12 in the first byte, the bytes 4 to 15 are sent.
    auto input = shared.subspan(kHeader, shared[0]);
    LanPKG::sendPkg.pkgBody_LanInput.buff.assign(input.begin(), input.end());
    // Each input repeats those before it. Sent reliably, a lost one would hold them up.
    PackAndSendToServer(LPI_CS_LanInput, false);
  }
  ShowWorld();
}
