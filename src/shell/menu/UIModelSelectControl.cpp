#include "menu/UIModelSelectControl.h"

#include <algorithm>

#include "config/ConfigHelper.h"
#include "config/RzConfig.h"
#include "core/Log.h"
#include "core/Random.h"
#include "engine/Console.h"
#include "engine/Files.h"
#include "online/LuaLanControl.h"
#include "race/GhostBattle.h"
#include "race/MainGameManager.h"
#include "scripting/LuaUtil.h"
#include "setup/RzData.h"

using LuaSystem::LuaLanControl;
using LuaSystem::LuaUtil;
using enum LanPKG_ID;

static LanNetwork& Network() { return LanNetwork::Instance(); }

void UIModelSelectControl::InitLanEvents() {
  auto hear = [this](auto& event, auto handler) {
    events_.push_back(event.Connect([this, handler](const auto&... heard) { (this->*handler)(heard...); }));
  };
  using C = UIModelSelectControl;
  events_.clear();
  hear(Network().OnConnectToServer, &C::OnConnectToServer);
  hear(Network().OnRecBroadCastInfo, &C::OnRecBroadCastInfo);
  hear(Network().OnDisconnectFromServer, &C::OnDisconnectFromServer);
  hear(Network().OnRecvServerData, &C::OnRecvServerData);
  hear(Network().OnClientConnect, &C::OnClientConnect);
  hear(Network().OnClientDisconnect, &C::OnClientDisconnect);
  hear(Network().OnRecvClientData, &C::OnRecvClientData);
}

void UIModelSelectControl::Refresh(const engine::Records<RzPlayerData>& players) {
  if (View) View->RefreshWaitingList(players);
}
void UIModelSelectControl::SetDefaultView() {
  if (View) View->SetInitStatus();
}
void UIModelSelectControl::SetViewInstance(UIModelSelectView::ModelWaitingCell* cell) {
  if (View) View->ownerCell = cell;
}
void UIModelSelectControl::OnHide() {
  if (View) View->OnHide();
}

// ---- a client looks for a room ----

void UIModelSelectControl::InitUIHost() {
  Network().InitClientHost(client_port);
  IsServer = false;
}

void UIModelSelectControl::OnRecBroadCastInfo(const std::string& ip, int port, int roomId) {
  if (RoomIsValid(roomId)) return;
  Network().ServerRoom()[roomId] = {ip.substr(ip.rfind(':') + 1), port};
  Log::LogInfo("Server[{0}] IP : {1} roomId : {2}", ip, port, roomId);
}

bool UIModelSelectControl::RoomIsValid(int id) const { return Network().ServerRoom().contains(id); }

void UIModelSelectControl::JoinGame(int roomId) {
  if (!RoomIsValid(roomId)) return;
  _clientPlayerData.connId = -1;
  if (IsServer || Network().GetLocalOrder()) InitUIHost();  // its own room may have been left open
  _clientPlayerData.connId = Network().ConnectToServer(roomId);
}

void UIModelSelectControl::OnConnectToServer(int connId) {
  if (connId == _clientPlayerData.connId) engine::console::Info("Lan Client Connected to server.");
}
void UIModelSelectControl::OnDisconnectFromServer(int connId) {
  if (connId == _clientPlayerData.connId)
    engine::console::Info("A Lan Client Disconnnect. id = " + std::to_string(connId));
}

void UIModelSelectControl::OnRecvServerData(int connId, LanNetwork::Packet bytes) {
  if (connId != _clientPlayerData.connId || !LanPKG::recvPkg.unpack(bytes, LanPKG::Sender::Host)) return;
  const LanPKG& packet = LanPKG::recvPkg;
  if (packet.pkgId == LPI_SC_INDEX) SendEquipInfoCS(packet.pk_s2c_index.local_PlayerIdx);
  if (packet.pkgId == LPI_SSC_KartInfo) Refresh(packet.pdBody_AllKarts.all_player_karts);
  if (packet.pkgId != LPI_SC_StartLoad) return;
  const LanPKG_Body_StartLoad race = packet.pkgBody_StartLoad;
  StartClientGame(race.model, race.lapCount, race.trackId, race.local_playerIdx, race.all_player_karts);
}

void UIModelSelectControl::SendEquipInfoCS(int local_PlayerIdx) {
  _clientPlayerData.playerIdx = local_PlayerIdx;
  SendKartInfo();
}

void UIModelSelectControl::StartClientGame(int model, int lap, int trackId, int myPlayerIdx,
                                           engine::Records<RzPlayerData> all_karts) {
  bool isListed = myPlayerIdx >= 0 && myPlayerIdx < static_cast<int>(all_karts.size());
  if (!isListed || !LuaSystem::ConfigHelper::GetTrackById(trackId))
    return LanPKG::Refuse("a race without this player or without a course");
  HidePanels(View, nullptr);
  for (size_t i = 0; i < all_karts.size(); ++i) {
    LuaSystem::MakeSafe(all_karts[i]);
    all_karts[i].playerIdx = static_cast<int>(i), all_karts[i].connId = _clientPlayerData.connId;
  }
  LanPKG_Body_StartLoad race{
      static_cast<int16_t>(model), lap, static_cast<int16_t>(trackId), static_cast<int16_t>(myPlayerIdx), {}};
  LuaLanControl::Instance().EnterRace(false, race, std::move(all_karts));
}

// ---- what both tell ----

void UIModelSelectControl::SendKartInfo() {
  if (IsServer) return NotifyClientsUIChange();
  RzPlayerData own;
  own.LoadSelfFromLua();
  LanPKG::sendPkg.pkgId = LPI_CS_EQUIP;
  LanPKG::sendPkg.pkgBody_JoinKartInfo.kpd = own;
  Network().SendToServer(_clientPlayerData.connId, LanPKG::sendPkg.pack(), true);
}

void UIModelSelectControl::SendNameCS(const std::string& value) {
  if (IsServer && all_players.empty()) return;
  RzPlayerData& own = IsServer ? all_players[0] : _clientPlayerData;
  own.playerName = value;
  LuaSystem::MakeSafe(own);  // no packet holds a name of any length
  if (IsServer) return NotifyClientsUIChange();
  LanPKG::sendPkg.pkgId = LPI_CS_Name;
  LanPKG::sendPkg.pdBody_Name = {own.playerIdx, own.playerName, 0};
  Network().SendToServer(_clientPlayerData.connId, LanPKG::sendPkg.pack(), true);
}

void UIModelSelectControl::CancelServerGame(bool isInLan) {
  IsServer = false;
  if (!isInLan) Network().CloseHost();
}

// ---- the host ----

int UIModelSelectControl::GenerateRoomInt() { return Random::Range(1000, 3000); }

std::vector<int> UIModelSelectControl::GetSpeicalRandom(int count) { return LuaLanControl::GetSpeicalRandom(count); }

bool UIModelSelectControl::IsContainId(int id) const {
  return std::any_of(all_players.begin(), all_players.end(), [id](const auto& player) { return player.connId == id; });
}

int UIModelSelectControl::FindClientIdx(int connId) const {
  for (size_t i = 1; i < all_players.size(); ++i)
    if (all_players[i].connId == connId) return static_cast<int>(i);
  return -1;
}

void UIModelSelectControl::SendIndexSC(int index, int connId) {
  LanPKG::sendPkg.pkgId = LPI_SC_INDEX;
  LanPKG::sendPkg.pk_s2c_index.local_PlayerIdx = index;
  Network().SendToClient(connId, LanPKG::sendPkg.pack(), true);
}

void UIModelSelectControl::NotifyClientsUIChange() {
  LanPKG::sendPkg.pkgId = LPI_SSC_KartInfo;
  LanPKG::sendPkg.pdBody_AllKarts.all_player_karts = all_players;
  LanNetwork::Packet packet = LanPKG::sendPkg.pack();
  for (size_t i = 1; i < all_players.size(); ++i) Network().SendToClient(all_players[i].connId, packet, true);
}

void UIModelSelectControl::OnClientConnect(int connId) {
  if (FindClientIdx(connId) != -1) return;
  if (all_players.size() >= MAX_KART_CNT) return Network().DisconnectClient(connId);
  RzPlayerData client;
  client.playerIdx = static_cast<int>(all_players.size());
  client.connId = connId;
  client.playerName = std::to_string(client.playerIdx);
  all_players.push_back(client);
  SendIndexSC(client.playerIdx, connId);
}

void UIModelSelectControl::OnClientDisconnect(int connId) {
  Log::LogInfo("OnClientDisconnect");
  int place = FindClientIdx(connId);
  if (place == -1) return;
  all_players.erase(all_players.begin() + place);
  Refresh(all_players);
}

void UIModelSelectControl::OnRecvClientData(int connId, LanNetwork::Packet bytes) {
  int place = FindClientIdx(connId);
  if (place == -1 || !LanPKG::recvPkg.unpack(bytes, LanPKG::Sender::Client)) return;
  const LanPKG& packet = LanPKG::recvPkg;
  // The sender is known by his connection.
  RzPlayerData& client = all_players[static_cast<size_t>(place)];
  if (packet.pkgId == LPI_CS_Name)
    client.playerName = packet.pdBody_Name.name;
  else if (packet.pkgId == LPI_CS_EQUIP)
    static_cast<RzEquipment&>(client) = packet.pkgBody_JoinKartInfo.kpd;
  else
    return;
  LuaSystem::MakeSafe(client);
  Refresh(all_players);
  NotifyClientsUIChange();
}

void UIModelSelectControl::SetLanServerData(int trackId, int lapNum, int mode) {
  MainGameManager::KnownCourse(static_cast<int16_t>(trackId));
  RzInGameData& race = Race();
  race.Reset();
  race.trackId = static_cast<int16_t>(trackId);
  race.inGameType = RzInGameType::IGT_Lan;
  race.totalLap = lapNum;
  race.inGameMode = mode != 0 ? RzInGameMode::IGM_Speed : RzInGameMode::IGM_Item;
  race.lanGameData.isServer = true;
  race.lanGameData.localPlayerIdx = 0;
}

void UIModelSelectControl::StartServerGame() {
  if (all_players.empty()) return Log::LogWarning("a race begins in a room without players");
  std::vector<int> places = GetSpeicalRandom(static_cast<int>(all_players.size()));
  for (size_t i = 0; i < all_players.size(); ++i)
    all_players[i].playerIdx = static_cast<int>(i), all_players[i].inGamePos = places[i];
  LanPKG_Body_StartLoad race{static_cast<int16_t>(Race().inGameMode), Race().totalLap, Race().trackId, 0, all_players};
  LanPKG::sendPkg.pkgId = LPI_SC_StartLoad;
  LanPKG::sendPkg.pkgBody_StartLoad = race;
  for (size_t i = 1; i < all_players.size(); ++i) {
    LanPKG::sendPkg.pkgBody_StartLoad.local_playerIdx = static_cast<int16_t>(i);
    Network().SendToClient(all_players[i].connId, LanPKG::sendPkg.pack(), true);
  }
  LuaLanControl::Instance().EnterRace(true, race, all_players);
}

// ---- over the internet, and against ghosts ----

void UIModelSelectModel::OnConnectBattleServer(const std::string& ip, int port, uint32_t world_id) {
  if (!control->OnGhostBattleStartAck()) StartClientGame(ip, port, world_id);
}

void UIModelSelectModel::StartClientGame(const std::string& ip, int port, uint32_t world_id) {
  const RzLuaMenuType menu = Race().GetCSharpMenuType();
  const char* script = menu == RzLuaMenuType::ModelMatch   ? "MatchControl"
                       : menu == RzLuaMenuType::ModelWanGm ? "WaitingControl"
                                                           : "";
  LuaSystem::GhostBattle::EnterMatch(script, ip, port, world_id);
}

bool UIModelSelectControl::OnGhostBattleStartAck() const {
  return config::RowAt(RzConfig::Instance().ActivityCfg.activities, cur_activity_id) != nullptr;
}

void UIModelSelectControl::DownloadGhostFile(const std::string&, uint32_t actId, uint32_t rank,
                                             const RzPlayerData& ghostData) {
  cur_selected_actId = actId, cur_selected_rank = rank;
  cur_ghost_data = ghostData;
  if (saveFileName.empty()) saveFileName = engine::files::PersistentFolder() + "/ghost.bytes";
}
