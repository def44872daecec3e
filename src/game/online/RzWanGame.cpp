/*
 * Runs an internet race as the client of a battle server. IntroduceCourse opens the connection;
 * OnUpdate first lets the network deliver its packets, then either waits for the start or drives
 * the world in steps of kStep. After each step SendInputs passes on what the simulation wants
 * sent, while states of the server go into the simulation as soon as they arrive. Each packet ends
 * the counted silence; Judge turns that silence into a verdict on the line, and ShowLine brings a
 * changed verdict to the HUD.
 */
#include "online/RzWanGame.h"

#include <algorithm>
#include <limits>

#include "config/ConfigHelper.h"
#include "core/Log.h"
#include "core/MyExpception.h"
#include "hud/HudTools.h"
#include "hud/UIManager.h"
#include "kart/Rondel.h"
#include "race/NetworkRaces.h"
#include "race/RzLWorld.h"
#include "race/RzVWorld.h"
#include "resource/InGameResManager.h"
#include "scripting/LuaUtil.h"
#include "setup/RzData.h"
#include "tutorial/TutorialManager.h"

using enum RzInGameState;
using enum UdpPKG_ID;

static RzWanGameData& Match() { return Race().wangameData; }
static RzInGameState& State() { return Race().inGameState; }
static RzLWorld& Simulation() { return RzLWorld::Instance(); }
static UIManager* Hud() { return UIManager::Instance(); }

std::unique_ptr<RzGameState> MakeWanGame() { return std::make_unique<RzWanGame>(); }

// ---- into the race, and out of it ----

void RzWanGame::AddRacers(RzWorldData& world) {
  world.self_idx = static_cast<uint8_t>(Match().localPlayerIdx);
  world.multi_mode = RzMultiMode::MM_NET_CLIENT;
  // Against a ghost there are no others to take items from.
  if (Race().replayData.play_mode != RzReplayMode::RM_Ghost) world.tool_table_id = Match().GetToolTable();
  RzInGame::AddRacers(world);
}

void RzWanGame::IntroduceCourse() {
  RzInGame::IntroduceCourse();
  run = {};
  RzData::Instance().net_ping = 0;
  // Connected before InitClientHost, so that an error raised there would already be heard.
  run.heard = {udp_net.OnRecvServerData.Connect([this](const UdpPKG_SC& pkg) { OnRecvServerData(pkg); }),
               udp_net.OnUdpError.Connect([this] { OnUdpNetError(); })};
  const RzWanGameData& match = Match();
  udp_net.InitClientHost(match.server_ip, match.port, static_cast<int64_t>(match.local_player_uid),
                         match.target_battle_id);
  Log::LogGameState("Track ID : {0}, Track Name : {1}", Race().trackId,
                    LuaSystem::ConfigHelper::GetTrackById(Race().trackId)->trackLevelName);
  // Without the player's id, which is his secret.
  Log::LogGameState("Udp battleSvr : {0}:{1}, battle id {2}, idx {3}", match.server_ip, match.port,
                    match.target_battle_id, match.localPlayerIdx);
  TutorialManager::OnWanGameStart();
  InGameResManager::Clear();
}

void RzWanGame::OnSkipTrackIntro() {
  // A repeated start signal must not read the clock again in the middle of a race, where the time
  // would be lost to Drive.
  if (State() != IGS_TrackIntro) return;
  run.clock.Passed();  // the introduction is not owed
  run.silent = 0;
  RzInGame::OnSkipTrackIntro();
}

void RzWanGame::OnExit(RzGameStateEnum next) {
  run = {};
  udp_net.CloseHost();
  RzInGame::OnExit(next);
}

void RzWanGame::OnInput(uint32_t input) {
  if (State() == IGS_Running) Simulation().SyncSingleCtrl(Match().localPlayerIdx, input);
}

// ---- frame by frame ----

void RzWanGame::OnUpdate(float) {
  // Comes first, so that a start or a state that has arrived counts for this frame.
  udp_net.Update();
  if (State() == IGS_Invalid) {
    State() = IGS_TrackIntro;
    udp_net.ConnectToServer();
  }
  // Read on every frame, whatever the state. Otherwise the time of the introduction would pile up
  // and be owed all at once.
  float seconds = run.clock.Passed();
  if (State() == IGS_TrackIntro) return AwaitStart(seconds);
  // After the finish the karts roll on until the result shows.
  if (State() == IGS_Running || State() == IGS_Finished) Drive(seconds);
  // The state is asked again, as Drive may have ended the race. Outside of it a warning about the
  // line is taken back.
  if (State() != IGS_Running) ShowLine(Line::Good);
}

void RzWanGame::AwaitStart(float seconds) {
  constexpr float kPause = 0.5f;
  run.sinceConnect += seconds;
  if (run.sinceConnect > kPause) {
    run.sinceConnect = 0;
    // Asked again about every half second until the start signal comes, since nothing else here
    // repeats a lost request.
    udp_net.ConnectToServer();
  }
  const auto& rules = RzConfig::Instance().WorldGlobalCfg;
  run.silent += seconds;
  // Judge takes `silent` by reference and may set it back, so the field itself must be passed.
  ShowLine(Judge(run.line, run.silent, rules.loading_first_disconnect_time, rules.loading_second_disconnect_time));
}

void RzWanGame::Drive(float seconds) {
  constexpr int kBatch = 10;
  // Only the simulation gets the scaled time. Ping and silence below count real seconds.
  float raced = seconds * RzVWorld::Instance().Logic_fps_factor();
  run.owed.Owe(raced);
  int unseen = 0;  // steps since the karts were shown last
  // A record may end the race, and with it everything here.
  while (Simulation().lib.HasWorld() && run.owed.Take(kStep)) {
    Simulation().UpdateWanClientWorld(kStep);
    SendInputs();
    // When many steps are owed, the karts are shown in between. With 25 steps that is after the
    // 10th and the 20th, and once more below for the last 5.
    if (++unseen == kBatch) unseen = 0, ShowWorld();
  }
  if (unseen > 0 && Simulation().lib.HasWorld()) ShowWorld();
  // The steps above may have finished the race, and then neither ping nor line matters any longer.
  if (State() != IGS_Running) return;
  CountDownToGhost(raced);
  Ping(seconds);
  const auto& rules = RzConfig::Instance().WorldGlobalCfg;
  run.silent += seconds;
  Line line = Judge(run.line, run.silent, rules.ingame_first_disconnect_time, rules.ingame_second_disconnect_time);
  // A player whom the server has given up is out of the race, even if he hears it again.
  const Rondel* own = RzVWorld::Instance().main_player;
  ShowLine(own && own->CheckKartStatus(KS_DISCONNECT) ? Line::Lost : line);
}

// ---- the line ----

void RzWanGame::Send(UdpPKG_ID id) {
  // sendPkg is shared, so the caller fills the body right before this call.
  UdpPKG_CS::sendPkg.pkgId = id;
  udp_net.SendToServer(UdpPKG_CS::sendPkg);
}

void RzWanGame::SendInputs() {
  std::span<const uint8_t> shared = Simulation().GetNetBuffer();
  // Each call puts one more packet into the shared buffer and returns its size; 0 or less ends the
  // loop. It must be copied before the next call overwrites it.
  for (int32_t size; (size = Simulation().SendWanClientWorld()) > 0;) {
    if (static_cast<size_t>(size) > RzUdpProto_Input::kMost) {
      Log::LogError("an input of {0} bytes is too long to be sent", size);
      // Only this one is dropped; the loop goes on to those behind it.
      continue;
    }
    UdpPKG_CS::sendPkg.bodyInput.buff.assign(shared.begin(), shared.begin() + size);
    Send(UPI_CS_Input);
  }
}

void RzWanGame::Ping(float seconds) {
  constexpr float kPause = 1, kLate = 2;
  if (auto stamp = run.clock.Ping(seconds, kPause)) {
    // Counts a second for each ping sent, and any answer sets it to 0. The third ping without an
    // answer makes it 3, which is over kLate, so at least 3000 ms are shown.
    run.unanswered += kPause;
    UdpPKG_CS::sendPkg.bodyPing.time_stamp = *stamp;
    Send(UPI_CS_Ping);
  }
  int64_t& shown = RzData::Instance().net_ping;
  if (run.unanswered > kLate) shown = std::max(shown, static_cast<int64_t>(run.unanswered * 1000));
}

void RzWanGame::OnRecvServerData(const UdpPKG_SC& pkg) {
  run.silent = 0;
  switch (pkg.pkgId) {
    // Answered each time, even when the race already runs, so that a server whose answer got lost
    // receives another.
    case UPI_SC_StartCountDown: OnSkipTrackIntro(); return Send(UPI_CS_StartCountDownRsp);
    case UPI_SC_StateUpdate: {
      const engine::Bytes& state = pkg.bodyStateUpdate.buff;
      // A state that comes before the start or after the finish must not reach the simulation.
      if (State() != IGS_Running || state.empty()) return;
      std::copy(state.begin(), state.end(), Simulation().GetNetBuffer().begin());
      return Simulation().RecvWanClientWorld();
    }
    case UPI_SC_PingRsp: run.unanswered = 0; return run.clock.HearPing(pkg.bodyPingRsp.time_stamp);
    default: return;
  }
}

// ---- a weak line, and a lost one ----

RzWanGame::Line RzWanGame::Judge(Line before, float& silent, float weakAfter, float lostAfter) {
  // With limits of 5 and 10, a program that wakes after 30 seconds has `silent` set back to 5 and
  // gets Weak. Five more silent seconds make it Lost. Once lost, the line stays so until the
  // silence is down to weakAfter or less, because max keeps the worse verdict.
  if (silent <= weakAfter) return Line::Good;
  if (before == Line::Good && silent > lostAfter) silent = weakAfter;
  return before != Line::Good && silent > lostAfter ? Line::Lost : std::max(before, Line::Weak);
}

void RzWanGame::ShowLine(Line line) {
  if (run.line == line) return;
  // Stored before the HUD is asked for, so the verdict is kept even when there is none.
  Line before = std::exchange(run.line, line);
  // Relies on the order of the states: Running and those behind it count as the race.
  bool isRace = State() >= IGS_Running;
  if (line != Line::Good)  // for so long before the start (#1) or in the race (#2)
    Log::LogError("#{0} {1} disconnect check", isRace ? 2 : 1, line == Line::Weak ? "first" : "second");
  UIManager* hud = Hud();
  if (!hud) return;
  if (line == Line::Lost) {
    ShowLost();  // closes the pause menu, and with it a pause
    if (isRace) hud->ForbidControl();
    return;
  }
  // Control was forbidden only for a line lost in the race, so only then is it given back.
  if (before == Line::Lost && isRace) hud->AllowControl();
  if (line == Line::Weak && !isRace) return hud->ShowTipView(2, hud::InWords("网络连线不稳定"));
  bool isWeak = line == Line::Weak;
  // Reached for a weak line in the race and for a good one at any time, so it both sets the
  // warning and clears it.
  RzVWorld::Instance().isNetWeak = isWeak;
  hud->SetWifiStatus(isWeak);
  hud->onNetWeakCallback(isWeak);
  if (!isWeak) hud->HideTipView();
}

void RzWanGame::ShowLost() {
  UIManager* hud = Hud();
  if (!hud) return;
  // The player may answer much later, so the HUD is held by a Ref and tested again before use.
  hud->ShowTipView(1, hud::InWords("您已与服务器断开连接，比赛中断"), [hud = engine::Ref<UIManager>(hud)](auto*) {
    Guarded([] { LuaSystem::LuaUtil::CallMethod("NetPackHandler", "Disconnect"); });
    if (hud) hud->OnQuit(true);
  });
}

// A player who cannot send is lost at once, until the server is heard again. After the finish he needs it no more.
void RzWanGame::OnUdpNetError() {
  if (State() > IGS_Running) return;
  // Infinity stays infinity however many seconds are added, so Judge keeps saying Lost. A small
  // number would bring the line back on the next update. The first packet heard sets it to 0.
  run.silent = std::numeric_limits<float>::infinity();
  ShowLine(Line::Lost);
}
