/*
 * Runs both ends of a room on the local network: the host's list of players, and a client's line
 * to its host. The host changes all_players as packets come in and sends the whole list to the
 * others, while a client keeps its own record and what the host has said last. Most handlers only
 * store or set a flag, and Update, once in each frame, passes that on to the scripts, the others
 * and the race. A host calls InitUIHost, CreateRoom, SetLanServerData, CreateGame and
 * StartServerGame in this order; a client calls InitUIHost and JoinGame. LanPKG::sendPkg is shared
 * by all senders, so it is filled right before it is packed.
 */
#include "online/LuaLanControl.h"

#include <algorithm>
#include <cstdlib>

#include "config/ConfigHelper.h"
#include "config/LocalizationMgr.h"
#include "config/RzConfig.h"
#include "core/Log.h"
#include "core/MyExpception.h"
#include "core/Random.h"
#include "core/StringUtils.h"
#include "engine/Time.h"
#include "engine/Types.h"
#include "hud/UIManager.h"
#include "race/MainGameManager.h"
#include "race/RzGame.h"
#include "race/RzVWorld.h"
#include "scripting/LuaUtil.h"
#include "scripting/LuaValue.h"
#include "setup/RzData.h"
#include "simulation/Contract.h"

using engine::Value;
using enum LanPKG_ID;

namespace LuaSystem {

// Both ends belong to the range, and OnRecBroadCastInfo ignores any other number. As 0 is outside,
// a roomId of 0 can mean that no room is open.
constexpr int kFirstRoom = 1000, kLastRoom = 2999;
// More than there are places, so that who comes too late hears it at once.
constexpr int kMostConnections = 12;

// In place of a place on the grid: he drives a race that is not the room's.
constexpr int kAway = -2;

static LanNetwork& Network() { return LanNetwork::Instance(); }

// Names are drawn where "<" would begin a colour or a size.
static std::string PlainName(std::string name) {
  constexpr size_t kMostBytes = 64;
  // The cut moves back to where a letter begins, so that none is split. If a letter of three bytes
  // lies at 62 to 64, the end goes from 64 to 62, and 62 bytes stay.
  size_t end = std::min(name.size(), kMostBytes);
  while (end < name.size() && end > 0 && !StringUtils::BeginsLetter(name[end])) --end;
  name.resize(end);
  // Where char is signed, the bytes of letters beyond ASCII are negative and so less than a space.
  // Without the test for 0 they would be removed as control characters.
  std::erase_if(name, [](char letter) { return letter == '<' || (letter >= 0 && letter < ' '); });
  return name;
}

void MakeSafe(RzPlayerData& player) {
  player.playerName = PlainName(player.playerName);
  player.UseKnownParts();
}

std::string FreeName(const std::string& name, const std::set<std::string>& taken) {
  // With "Rookie" and "Rookie 2" taken, the loop tries 2, then 3, and returns "Rookie 3". A free
  // name comes back unchanged.
  std::string free = name;
  for (int number = 2; taken.contains(free); ++number) free = name + " " + std::to_string(number);
  return free;
}

static void TellScripts(const engine::Records<RzPlayerData>& players) {
  LuaUtil::CallMethod("Game", "NotfiyUpdChange", engine::ValueTraits<engine::Records<RzPlayerData>>::To(players));
}

static void KeepProgress(const LanPKG_Body_Progress& progress) {
  RzLoading::SetLanGamePlayerLoadPercent(progress.playerIdx, static_cast<float>(progress.percent));
}

static uint64_t OwnId() { return LuaValue::GetULongData("RzLuaData.int64UserID"); }

// Other menus may know no decorations, so those need not be there.
static int Worn(ItemType kind, bool isNeeded) {
  std::string entry = "RzLuaData.currentEquip." + std::to_string(static_cast<int>(kind));
  // A missing table is an error only for the parts every player has. It is thrown before
  // SendKartInfo has changed or sent anything.
  if (isNeeded && LuaValue::GetTable(entry).IsNone()) throw std::runtime_error(entry + " is no table");
  return LuaValue::Get<int>(entry + ".id");
}

LuaLanControl& LuaLanControl::Instance() {
  // Never deleted, so the handlers connected in the constructor have their object until the
  // process ends.
  static auto* instance = new LuaLanControl;
  return *instance;
}

LuaLanControl::LuaLanControl() {
  if (const char* setting = std::getenv("RONDEL_LAN_PORT")) {
    // A setting that is no number leaves both ports as they are.
    if (auto port = StringUtils::ParseInt(setting))
      server_port = *port, client_port = *port + 2;
    else
      Log::LogError("RONDEL_LAN_PORT is no number: {0}", setting);
  }
  // An error in a script must not keep a packet from the race, which hears it next.
  auto hear = [this](auto& event, auto handler) {
    // The handler is a pointer to a member and `heard` takes whatever the event passes, so one
    // wrapper serves handlers with different parameters.
    events_.push_back(
        event.Connect([this, handler](const auto&... heard) { Guarded([&] { (this->*handler)(heard...); }); }));
  };
  hear(Network().OnConnectToServer, &LuaLanControl::OnConnectToServer);
  hear(Network().OnRecBroadCastInfo, &LuaLanControl::OnRecBroadCastInfo);
  hear(Network().OnDisconnectFromServer, &LuaLanControl::OnDisconnectFromServer);
  hear(Network().OnRecvServerData, &LuaLanControl::OnRecvServerData);
  hear(Network().OnClientConnect, &LuaLanControl::OnClientConnect);
  hear(Network().OnClientDisconnect, &LuaLanControl::OnClientDisconnect);
  hear(Network().OnRecvClientData, &LuaLanControl::OnRecvClientData);
}

// The network comes first, so what arrives now is dealt with in the same frame. TellWhetherAway
// follows because it may set hasChanged_, which the next step sends. Each flag is cleared before
// its work is done: a script that fails is not called again with the same news in every frame.
void LuaLanControl::Update() {
  Network().Update();
  TellWhetherAway();
  // Once for all that has come, however much that is. Another menu may have opened the line for a room of its own.
  if (std::exchange(hasChanged_, false) && roomId != 0 && Network().GetLocalOrder()) Guarded([this] { TellChange(); });
  if (auto players = std::exchange(inRoom_, {})) Guarded([&] { TellScripts(*players); });
  if (std::exchange(hasPlan_, false))
    Guarded([this] {
      LuaUtil::CallMethod("Game", "NotifyClientWaitingShow", Value::ListOf({info.roomId, info.trackId}));
    });
  const RzGame& game = *RzGame::Instance();
  // Results and a race that has begun stay stored while this device loads, and are taken up in the
  // first frame after that.
  if (game.GetCurGameState() == RzGameStateEnum::GS_Loading) return;
  if (auto results = std::exchange(results_, {})) Guarded([&] { ShowLanGameResult(*results); });
  if (!begun_) return;
  // Taken out before anything is tried, so a race that cannot be started is not tried again in the
  // next frame.
  LanPKG_Body_StartLoad race = std::move(*begun_);
  begun_.reset();
  // A slow player may still be looking at the result of the race before.
  if (game.GetCurGameState() == RzGameStateEnum::GS_InGame && Race().inGameState != RzInGameState::IGS_GameResult) {
    // Set before the line is closed; OnDisconnectFromServer leaves the reason as it finds it.
    whyOut_ = "Without";
    return Network().DisconnectFromServer(_clientPlayerData.connId);  // the others wait for nobody
  }
  if (!Guarded([&] { StartClientGame(std::move(race)); }))
    Network().DisconnectFromServer(_clientPlayerData.connId);  // or the others would wait for this player
}

// ---- the host opens a room ----

void LuaLanControl::ForgetRoom() {
  // The list of players, the rooms heard of, info and _isServer stay. CreateRoom, JoinGame and
  // CloseUpd each reset what they need of these.
  _clientPlayerData = {};
  roomId = 0;
  isInRoom_ = isAway_ = isRacing_ = hasChanged_ = hasPlan_ = false;
  begun_.reset(), results_.reset(), inRoom_.reset();
}

int LuaLanControl::CreateRoom() {
  roomId = 0;
  // InitUIHost(true) must have come before. Otherwise nothing is opened and the result is 0.
  if (_isServer) {
    // The host's own record is read before the old room is forgotten, so an error in reading it
    // leaves the list and the line as they were.
    RzPlayerData host;
    host.LoadSelfFromLua();
    host.uid = OwnId();
    ForgetRoom();
    all_players.clear();
    // If the port cannot be opened, the list stays empty, which is how StartServerGame and
    // SendKartInfo see that there is no room.
    if (Network().InitServerHost(kMostConnections, server_port)) {
      roomId = Random::Range(kFirstRoom, kLastRoom + 1);
      engine::ByteWriter id;
      id.Write(int32_t{roomId});
      // The announcement goes to the port on which clients listen, not to the one on which they
      // connect.
      Network().StartServerBroadCast(id.Written(), 1000, client_port);
      // The host is the first entry. SendKartInfo and TellWhetherAway rely on this when they write
      // to all_players[0].
      all_players.push_back(std::move(host));
    }
  }
  Log::LogInfo("<color=yellow>CreateRoom:</color> roomId = {0}", roomId);
  return roomId;
}

void LuaLanControl::SetLanServerData(int16_t track, int laps, int mode, int computers) {
  // Only stored here; SendRoomInfoToC and StartServerGame send it. Computers of 3 becomes
  // difficulty 2, and 0 becomes -1, for which no racers are made. Laps below 1 count as 1.
  trackId = track, lapNum = std::clamp<int>(laps, 1, MAX_LAP_NUM), gameMode = mode != 0, aiType = computers - 1;
  Log::LogInfo("<color=yellow>SetLanServerData:</color>trackId={0}, lapNum={1},mode={2},aiType={3}", track, laps, mode,
               aiType);
}

void LuaLanControl::CreateGame() {
  Log::LogInfo("<color=yellow>CreateGame</color>");
  // Needs the room's id and the difficulty, so it comes after CreateRoom and SetLanServerData. A
  // second call replaces the racers of the first.
  GenerateTempAIPlayer(roomId, aiType);
}

void LuaLanControl::CancelServerGame(bool isInLan) {
  _isServer = false;
  // The line and the list stay for the race. That is why SendGameResult and EndGame ask the
  // network whether this is the host, and not _isServer, which is false by now.
  if (isInLan) return;
  ForgetRoom();
  Network().CloseHost();
}

// ---- the host and its clients ----

RzPlayerData* LuaLanControl::FindClient(int connId) {
  // Connection 0 is that of the host himself and of the computer's racers, so it finds nobody. The
  // pointer leads into all_players and must not be kept once the list changes.
  auto isHis = [&](const RzPlayerData& player) { return player.connId == connId; };
  auto found = std::find_if(all_players.begin(), all_players.end(), isHis);
  return connId != 0 && found != all_players.end() ? &*found : nullptr;
}

// Sends what LanPKG::sendPkg holds to everybody else in the room.
void LuaLanControl::SendToClients() {
  // Packed once, and the same bytes go to each client.
  LanNetwork::Packet packet = LanPKG::sendPkg.pack();
  for (const RzPlayerData& player : all_players)
    if (player.connId != 0) Network().SendToClient(player.connId, packet, true);
}

void LuaLanControl::TellChange() {
  // Who stands earlier in the list keeps his name: three times "Rookie" becomes "Rookie", "Rookie
  // 2" and "Rookie 3". The new names are written back, so the next call finds them free and leaves
  // them.
  std::set<std::string> taken;
  for (RzPlayerData& player : all_players) {
    if (player.playerName.empty()) continue;  // he has not told it yet
    player.playerName = FreeName(player.playerName, taken);
    taken.insert(player.playerName);
  }
  // During a race the places on the grid stay: by them a new guest sees that it runs.
  if (!isRacing_)
    for (RzPlayerData& player : all_players)
      if (player.inGamePos != kAway) player.inGamePos = -1;
  // The scripts are called before the packet is filled, since what they call in turn may use
  // sendPkg too.
  TellScripts(all_players);
  LanPKG::sendPkg.pkgId = LPI_SSC_KartInfo;
  LanPKG::sendPkg.pdBody_AllKarts.all_player_karts = all_players;
  SendToClients();
}

void LuaLanControl::OnClientConnect(int connId) {
  // A connection that has its place already gets no second one.
  if (FindClient(connId)) return;
  Log::LogInfo("<color=yellow>OnClientConnect</color>");
  RzPlayerData client;
  client.connId = connId;
  client.inGamePos = -1;  // none, if a race runs
  // He has no name yet and hasChanged_ is not set here. The others hear of him when his first
  // packets have been taken in by OnRecvClientData.
  if (!Seat(std::move(client))) return Network().DisconnectClient(connId);
  LuaUtil::CallMethod("Game", "OnClientConnect", connId);
}

bool LuaLanControl::Seat(RzPlayerData client) {
  // While a race runs, the computer's racers stand at the end of the list. Who joins takes the place of one of them.
  auto computers = std::find_if(all_players.begin(), all_players.end(), [](auto& player) { return player.isAIPlayer; });
  // Only people are counted, as they stand before the computer's racers. The room is full when
  // they alone fill the grid.
  if (computers - all_players.begin() >= MAX_KART_CNT) return false;
  // Who has left has freed his number, and the others keep theirs.
  client.playerIdx = 1;
  while (
      std::any_of(all_players.begin(), computers, [&](auto& player) { return player.playerIdx == client.playerIdx; }))
    ++client.playerIdx;
  // Read out now, because the record is moved into the list next.
  int connId = client.connId, idx = client.playerIdx;
  all_players.insert(computers, std::move(client));
  // The list was full with computer's racers, and the last of them makes room. No person can be
  // last here, after the check above.
  if (all_players.size() > MAX_KART_CNT) all_players.pop_back();

  // For a client this number is the answer to JoinGame: it counts as being in the room from then
  // on.
  LanPKG::sendPkg.pkgId = LPI_SC_INDEX;
  LanPKG::sendPkg.pk_s2c_index.local_PlayerIdx = idx;
  Network().SendToClient(connId, LanPKG::sendPkg.pack(), true);
  return true;
}

void LuaLanControl::OnClientDisconnect(int connId) {
  Log::LogInfo("OnClientDisconnect");
  // The race waits for nobody who has left, and sends him nothing more.
  for (RzPlayerData& racer : Race().lanGameData.allPlayers)
    if (racer.connId == connId) racer.isLoaded = true, racer.connId = 0;
  // A guest who was refused for want of a place was never in the list, and his leaving is no news.
  if (erase_if(all_players, [&](const RzPlayerData& player) { return player.connId == connId; }) != 0)
    hasChanged_ = true;
}

void LuaLanControl::OnRecvClientData(int connId, LanNetwork::Packet bytes) {
  RzPlayerData* client = FindClient(connId);
  // Packets from a connection without a place, and those that cannot be unpacked as a client's,
  // change nothing.
  if (!client || !LanPKG::recvPkg.unpack(bytes, LanPKG::Sender::Client)) return;
  const LanPKG& packet = LanPKG::recvPkg;
  // The sender is known by his connection; what he says of his place in the list counts for nothing.
  switch (packet.pkgId) {
    case LPI_CS_Name:
      client->uid = packet.pdBody_Name.uid;
      client->playerName = packet.pdBody_Name.name;
      break;
    case LPI_CS_EQUIP: {  // all else comes with LPI_CS_Look
      const RzPlayerData& driven = packet.pkgBody_JoinKartInfo.kpd;
      client->charId = driven.charId, client->kartId = driven.kartId, client->wheelId = driven.wheelId;
      break;
    }
    // Only the equipment part of the record is assigned. Name, connection and places in the list
    // and on the grid stay.
    case LPI_CS_Look: static_cast<RzEquipment&>(*client) = packet.pkgBody_Look.worn; break;
    case LPI_CS_Away: client->inGamePos = packet.pkgBody_Away.isAway ? kAway : -1; break;
    // Returns before hasChanged_ is set, or each step of loading would send the whole list to
    // everybody.
    case LPI_CS_Progress: return RelayProgress(connId);
    default: return;
  }
  // Done after each kind of packet, because the name and the parts come in different ones.
  MakeSafe(*client);
  hasChanged_ = true;
}

void LuaLanControl::SendRoomInfoToC(int room, int track) {
  // The rules go first. A client tells its scripts of the plan once the course has come, and laps
  // and mode must be in info by then.
  LanPKG::sendPkg.pkgId = LPI_SSC_Rules;
  LanPKG::sendPkg.pkgBody_Rules = {gameMode, lapNum};
  SendToClients();
  LanPKG::sendPkg.pkgId = LPI_SSC_RoomSetting;
  LanPKG::sendPkg.pkgRoom_Setting = {room, track};
  SendToClients();
}

// ---- a client looks for a room ----

void LuaLanControl::InitUIHost(bool isHost) {
  // Only a client opens its line here. A host's is opened by CreateRoom, which needs _isServer to
  // be set.
  if (!isHost) {
    Log::LogInfo("<color=yellow>InitUIHost</color>");
    ForgetRoom();
    Network().InitClientHost(client_port);
  }
  _isServer = isHost;
}

void LuaLanControl::OnRecBroadCastInfo(const std::string& ip, int port, int room) {
  if (room < kFirstRoom || room > kLastRoom || port == 0) return;
  // The time is renewed with each announcement, also for a room that is known already: GetRooms
  // goes by it.
  heardAt_[room] = engine::Time::RealtimeSinceStartup();
  if (RoomIsValid(room)) return;
  // An IPv4 address written as IPv6 stands after the last colon. Without a colon rfind gives npos,
  // npos + 1 is 0, and the whole text is kept.
  std::string address = ip.substr(ip.rfind(':') + 1);
  Network().ServerRoom()[room] = {address, port};
  Log::LogInfo("Server[{0}] IP : {1} roomId : {2}", address, port, room);
}

bool LuaLanControl::RoomIsValid(int id) const { return Network().ServerRoom().contains(id); }

std::vector<int> LuaLanControl::GetRooms() const {
  // Two announcements in a row may get lost: the third comes after about 3 seconds, still within
  // 3.5. Older rooms are only left out here, not erased.
  constexpr double kFresh = 3.5;  // seconds; a room is announced once a second
  std::vector<int> rooms;
  for (auto [room, time] : heardAt_)
    if (engine::Time::RealtimeSinceStartup() - time < kFresh) rooms.push_back(room);
  return rooms;
}

void LuaLanControl::JoinGame(int room) {
  // Thrown before anything changes, so a room that this player is in stays as it is.
  if (!RoomIsValid(room)) throw std::invalid_argument("nobody has heard of room " + std::to_string(room));
  // Asked before ForgetRoom, which sets the connection to 0. A line that is in use, closed or open
  // as a host's is opened anew before connecting.
  bool isFree = _clientPlayerData.connId == 0 && !Network().IsNoLanState() && !Network().GetLocalOrder();
  ForgetRoom();
  whyOut_ = "NoAnswer";
  // Course, laps and mode start at 0 until the new host tells them.
  info = {room};
  if (!isFree) Network().InitClientHost(client_port);
  _isServer = false;
  _clientPlayerData.connId = Network().ConnectToServer(room);
}

// Goes further than CancelServerGame: the rooms heard of are forgotten as well, so JoinGame throws
// until one is announced again.
void LuaLanControl::CloseUpd() {
  Log::LogInfo("<color=red>CloseUpd</color>");
  _isServer = false;
  ForgetRoom();
  Network().CloseHost();
  Network().ServerRoom().clear();
  heardAt_.clear();
}

// ---- a client and its host ----

void LuaLanControl::OnConnectToServer(int connId) {
  // News of an earlier connection, come late, must not touch the present one.
  if (connId != _clientPlayerData.connId) return;
  whyOut_ = "Full";  // until there is a place
  Log::LogInfo("Lan Client Connected to server.");
}

void LuaLanControl::OnDisconnectFromServer(int connId) {
  if (connId != _clientPlayerData.connId) return;
  // Results and the list of players stay stored if they have come already, so Update can still
  // show how the race ended after the host has gone.
  _clientPlayerData.connId = 0, isInRoom_ = false;
  begun_.reset();               // he would wait for the host for ever
  heardAt_.erase(info.roomId);  // if it is still open, it is heard again at once
  Log::LogInfo("A Lan Client Disconnnect. id = {0}", connId);
}

void LuaLanControl::OnRecvServerData(int connId, LanNetwork::Packet bytes) {
  if (connId != _clientPlayerData.connId || !LanPKG::recvPkg.unpack(bytes, LanPKG::Sender::Host)) return;
  const LanPKG& packet = LanPKG::recvPkg;
  switch (packet.pkgId) {
    case LPI_SC_INDEX:  // the host has a place for this player, or another one since a race has begun without him
      _clientPlayerData.playerIdx = packet.pk_s2c_index.local_PlayerIdx;
      // The first number means that the player is in, and is answered with his equipment and name.
      // A later one only replaces the number.
      if (std::exchange(isInRoom_, true)) return;
      whyOut_ = "HostGone";
      return SendEquipInfoCS();
    case LPI_SSC_KartInfo:
      // A newer list replaces one that the scripts have not heard of yet, so they get just the
      // last in a frame.
      inRoom_ = packet.pdBody_AllKarts.all_player_karts;
      for (RzPlayerData& player : *inRoom_) MakeSafe(player);
      return;
    case LPI_SSC_Rules:  // the course follows, and the scripts hear of both
      info.laps = packet.pkgBody_Rules.lapCount, info.mode = packet.pkgBody_Rules.model;
      return;
    case LPI_SSC_RoomSetting:
      info.roomId = packet.pkgRoom_Setting.roomId, info.trackId = packet.pkgRoom_Setting.trackId;
      hasPlan_ = true;
      return;
    case LPI_SC_StartLoad: begun_ = packet.pkgBody_StartLoad; return;
    case LPI_SSC_Progress: return KeepProgress(packet.pdBody_Progress);
    case LPI_CS_GameResult: results_ = packet.pkgBody_GameResult.results; return;
    default: return;
  }
}

void LuaLanControl::SendToServer() { Network().SendToServer(_clientPlayerData.connId, LanPKG::sendPkg.pack(), true); }

void LuaLanControl::SendEquipInfoCS() {
  // SendKartInfo sends a name only when it differs from the one kept here. Emptying it makes the
  // name go to the new host, even if an earlier one had it.
  _clientPlayerData.playerName.clear();  // the host has not heard it
  SendKartInfo(-1, -1, -1, -1, -1, -1, -1);
}

void LuaLanControl::SendKartInfo(int role, int kart, int tyre, int aerial, int roleSkin, int hat, int kartSkin) {
  // What is worn is looked up only for a part given as -1.
  auto choose = [](int chosen, ItemType kind) { return chosen != -1 ? chosen : Worn(kind, true); };
  RzPlayerData own;
  own.playerName = LuaValue::Get<std::string>("RzLuaData.strUserName");
  own.charId = choose(role, ItemType::Role), own.kartId = choose(kart, ItemType::Kart);
  own.wheelId = choose(tyre, ItemType::Tyre), own.aerialId = choose(aerial, ItemType::Aerial);
  own.charSkinId = choose(roleSkin, ItemType::RSkin), own.kartSkinId = choose(kartSkin, ItemType::KSkin);
  own.charHatId = choose(hat, ItemType::Hat);
  own.paintFacadeId = Worn(ItemType::Paint, false), own.gasFacadeId = Worn(ItemType::Boost, false);
  own.treadFacadeId = Worn(ItemType::Tread, false);
  if (_isServer) {
    if (all_players.empty()) return Log::LogWarning("a kart is chosen for a room that is not open");
    // The host has no line to himself, so he writes to his own entry. Only the equipment is
    // assigned, and his places stay.
    static_cast<RzEquipment&>(all_players[0]) = own;
    all_players[0].playerName = own.playerName;
    return TellChange();
  }
  if (_clientPlayerData.connId == 0) return;
  LanPKG::sendPkg.pkgId = LPI_CS_EQUIP;
  LanPKG::sendPkg.pkgBody_JoinKartInfo.kpd = own;
  SendToServer();
  LanPKG::sendPkg.pkgId = LPI_CS_Look;
  LanPKG::sendPkg.pkgBody_Look.worn = own;
  SendToServer();
  // The name now sent is remembered, so changing karts in the same room sends the two packets
  // above and no name.
  if (std::exchange(_clientPlayerData.playerName, own.playerName) == own.playerName) return;
  LanPKG::sendPkg.pkgId = LPI_CS_Name;
  LanPKG::sendPkg.pdBody_Name = {LocalIdx(), own.playerName, OwnId()};
  SendToServer();
}

// ---- a race ----

void LuaLanControl::TellWhetherAway() {
  const bool isHost = roomId != 0 && Network().GetLocalOrder();
  if (!isHost && !isInRoom_) return;
  RzGameStateEnum state = RzGame::Instance()->GetCurGameState();
  // During loading the state that comes next counts. Otherwise a player would seem to be back for
  // as long as his other race loads.
  if (state == RzGameStateEnum::GS_Loading) state = RzData::Instance().loadingData.nextState;
  // From a podium he still comes into the room's race.
  bool isAway = state == RzGameStateEnum::GS_InGame && Race().inGameType != RzInGameType::IGT_Lan &&
                Race().inGameState != RzInGameState::IGS_GameResult;
  // This runs in every frame, but only a change is told.
  if (std::exchange(isAway_, isAway) == isAway) return;
  if (isHost) {
    all_players[0].inGamePos = isAway ? kAway : -1;
    hasChanged_ = true;
    return;
  }
  LanPKG::sendPkg.pkgId = LPI_CS_Away;
  LanPKG::sendPkg.pkgBody_Away = {isAway};
  SendToServer();
}

void LuaLanControl::EnterRace(bool isServer, const LanPKG_Body_StartLoad& race, engine::Records<RzPlayerData> racers) {
  MainGameManager::Instance().ResetLastGameScore();
  // Reset comes before the fields below are filled, and LoadRace after the last of them.
  Race().Reset();
  Race().inGameType = RzInGameType::IGT_Lan;
  Race().inGameMode = race.model != 0 ? RzInGameMode::IGM_Speed : RzInGameMode::IGM_Item;
  Race().trackId = race.trackId;
  Race().totalLap = race.lapCount;
  RzLanGameData& lan = Race().lanGameData;
  lan.isServer = isServer;
  lan.localPlayerIdx = race.local_playerIdx;
  lan.allPlayers = std::move(racers);
  // The packets carry no levels, and every device has to know the same ones: all drivers have their skills.
  for (RzPlayerData& player : lan.allPlayers) {
    player.playerLevel = player.isAIPlayer ? 0 : RzConfig::Instance().WorldGlobalCfg.role_skill_min_level + 1;
    // Up to here a computer's racer has a text's id for a name. If the text is missing, the name
    // is empty.
    if (player.isAIPlayer) player.playerName = LocalizationMgr::GetTextById(player.playerName).value_or("");
  }
  for (const RzPlayerData& player : lan.allPlayers)
    Log::LogInfo("<color={0}>player:</color>idx={1},pos={2}, CKW=[{3},{4},{5}], AI=[{6},{7},{8}]",
                 isServer ? "yellow" : "red", player.playerIdx, player.inGamePos, player.charId, player.kartId,
                 player.wheelId, player.isAIPlayer, player.aiId, player.aiKartId);
  MainGameManager::LoadRace();
  _isServer = isRacing_ = isServer;
  // The host's list takes over the racers with their levels and names, also when another lobby has
  // handed them in.
  if (isServer) all_players = lan.allPlayers;
  // On a client every racer has the connection to the host, so any of them would give it. On the
  // host the local player's is 0. The local number must belong to one of the racers, or there is
  // no record to read.
  _clientPlayerData.connId = lan.GetLocalPlayerData()->connId;
  _clientPlayerData.playerIdx = lan.localPlayerIdx;
  // A race still waiting in begun_ would otherwise start over this one.
  begun_.reset();
}

void LuaLanControl::StartServerGame() {
  if (!_isServer || all_players.empty()) return Log::LogWarning("a race begins in a room that is not open");
  if (RzGame::Instance()->GetCurGameState() == RzGameStateEnum::GS_Loading) return;  // it has begun
  // Checked before the scripts hear of a race and before the list changes, so the room stays as it
  // was when this throws.
  if (!ConfigHelper::GetTrackById(trackId)) throw std::runtime_error("there is no course " + std::to_string(trackId));
  LuaUtil::CallMethod("WaitingControl", "OnEnterGame");
  // Who is away misses this race, and sits in the room like those who come while it runs.
  auto isAway = [](const RzPlayerData& player) { return player.connId != 0 && player.inGamePos == kAway; };
  engine::Records<RzPlayerData> away;
  std::copy_if(all_players.begin(), all_players.end(), std::back_inserter(away), isAway);
  erase_if(all_players, isAway);
  // Comes after the absent are taken out, so the computer's racers fill their places too.
  if (aiType != -1) CopyAIPlayer();
  // With 3 racers the slots are 0, 1 and 2 in random order. The numbers of the players become
  // their positions in the list, without gaps.
  std::vector<int> slots = GetSpeicalRandom(static_cast<int>(all_players.size()));
  for (size_t i = 0; i < all_players.size(); ++i)
    all_players[i].playerIdx = static_cast<int>(i), all_players[i].inGamePos = slots[i];

  LanPKG& packet = LanPKG::sendPkg;
  // Copied before EnterRace, which puts the names of the computer's racers into the host's
  // language. The copy still has the ids of their texts, for each client to look up.
  LanPKG_Body_StartLoad race{gameMode, lapNum, trackId, 0, all_players};
  packet.pkgId = LPI_SC_StartLoad;
  packet.pkgBody_StartLoad = race;
  packet.pack();  // throws when it is too long, before anybody has begun
  Log::LogInfo("<color=yellow>SetInGameData</color>");
  EnterRace(true, race, all_players);
  hasChanged_ = true;

  // Filled again, since entering the race may have used sendPkg for something else.
  packet.pkgId = LPI_SC_StartLoad;
  packet.pkgBody_StartLoad = std::move(race);
  for (const RzPlayerData& player : all_players) {
    if (player.connId == 0) continue;
    // The packets differ only in this number, by which each client finds himself among the racers.
    packet.pkgBody_StartLoad.local_playerIdx = static_cast<int16_t>(player.playerIdx);
    Network().SendToClient(player.connId, packet.pack(), true);
  }
  // Only now, so that the absent are not sent the start. Each takes the place of a computer's
  // racer in the list and hears his new number. The race itself has its own list by now and keeps
  // that racer.
  for (RzPlayerData& player : away) Seat(std::move(player));
}

void LuaLanControl::StartClientGame(LanPKG_Body_StartLoad race) {
  // Thrown before the scripts hear of the race; Update then leaves the room.
  if (!ConfigHelper::GetTrackById(race.trackId))
    throw std::runtime_error("there is no course " + std::to_string(race.trackId));
  LuaUtil::CallMethod("WaitingControl", "OnEnterGame");
  engine::Records<RzPlayerData> racers = std::move(race.all_player_karts);
  for (RzPlayerData& racer : racers) {
    racer.connId = _clientPlayerData.connId;  // all of them are reached through the host
    MakeSafe(racer);
  }
  EnterRace(false, race, std::move(racers));
}

void LuaLanControl::RelayProgress(int connId) {
  const LanPKG_Body_Progress& progress = LanPKG::recvPkg.pdBody_Progress;
  const RzPlayerData* sender = Race().lanGameData.GetPlayerData(progress.playerIdx);
  // A client may report only for the racer who has his connection.
  if (!sender || sender->connId != connId) return LanPKG::Refuse("somebody else's progress");
  // The packet counts in parts of 1 and loadPercent in hundredths: 0.5 is dropped when 50 is
  // already known.
  if (progress.percent * 100 <= sender->loadPercent) return;  // nothing new for the others
  KeepProgress(progress);
  RzLoading::SendProgressSC(progress.playerIdx, static_cast<float>(progress.percent));
}

void LuaLanControl::SendGameResult() {
  // A client has nothing to send; it gets the results from its host and keeps them until Update
  // shows them.
  if (!Network().GetLocalOrder()) return;
  LanPKG::sendPkg.pkgId = LPI_CS_GameResult;
  LanPKG::sendPkg.pkgBody_GameResult.results = RzVWorld::ResultsOf(RzVWorld::Instance().AllKartInGame());
  SendToClients();
}

void LuaLanControl::ShowLanGameResult(const std::vector<OwnerResultData>& results) {
  UIManager* hud = UIManager::Instance();
  // Results that come when there is no screen for them, or during another kind of race, are
  // dropped.
  if (!hud || Race().inGameType != RzInGameType::IGT_Lan) return;
  if (Race().inGameState == RzInGameState::IGS_Finished) return hud->OnShowLanClientGameRanking(results);
  // The host has left, and the race ends as it stands.
  Race().inGameState = RzInGameState::IGS_GameResult;
  // If nobody has reached the finish there is no ranking to show, only the message that the host
  // has left.
  if (std::none_of(results.begin(), results.end(), [](const OwnerResultData& row) { return row.isFinish; }))
    return hud->OnHandleRaceErrorMsg(LocalizationMgr::GetTextById("Together_HostLeft").value_or(""));
  hud->ShowTipView(1, LocalizationMgr::GetTextById("Together_HostLeftLate").value_or(""),
                   [hud = engine::Ref<UIManager>(hud), results](auto*) {
                     // The screen may be gone when the tip is closed, so it is held by a reference
                     // that can be asked. The results are copied, because the caller's list does
                     // not last until then.
                     if (hud) hud->OnShowLanClientGameRanking(results);
                   });
}

void LuaLanControl::EndGame() {
  if (!Network().GetLocalOrder()) return;
  // The racers and isRacing_ go first: TellChange then sends a list of people only, and takes back
  // their places on the grid.
  RemoveAIPlayer();
  isRacing_ = false;
  TellChange();
}

// Scripts hand over the buffer, and how many of its bytes are the packet.
template <auto handler>
static void HandPacket(LuaLanControl& room, int connId, const engine::Bytes& buff, int recvSize) {
  (room.*handler)(connId, LanNetwork::Packet(buff).first(std::min(buff.size(), static_cast<size_t>(recvSize))));
}

static void DescribeLanRoom() {
  using L = LuaLanControl;
  engine::Describe<UpdRoomInfo>("LuaSystem.UpdRoomInfo")
      .Constructor<>()
      .Field("roomId", &UpdRoomInfo::roomId)
      .Field("trackId", &UpdRoomInfo::trackId)
      .Field("laps", &UpdRoomInfo::laps)
      .Field("mode", &UpdRoomInfo::mode);
  // Scripts find these members by the text, so a member can be renamed here freely but its text
  // cannot. SendRoomInfoToC takes a third number from scripts and ignores it. roomId and info can
  // be read but not set.
  engine::Describe<L>("LuaSystem.LuaLanControl")
      .StaticProperty("Instance", &L::Instance)
      .Operation("InitUIHost", &L::InitUIHost)
      .Operation("CloseUpd", &L::CloseUpd)
      .Operation("RoomIsValid", &L::RoomIsValid)
      .Operation("GetRooms", &L::GetRooms)
      .Operation("JoinGame", &L::JoinGame)
      .Property("IsJoining", &L::IsJoining)
      .Property("IsInRoom", &L::IsInRoom)
      .Property("WhyOut", &L::WhyOut)
      .Operation("CreateRoom", &L::CreateRoom)
      .Operation("SetLanServerData", &L::SetLanServerData)
      .Operation("CreateGame", &L::CreateGame)
      .Operation(
          "SendRoomInfoToC", +[](L& room, int id, int track, int) { room.SendRoomInfoToC(id, track); })
      .Operation("SendKartInfo", &L::SendKartInfo)
      .Operation("StartServerGame", &L::StartServerGame)
      .Operation("SendGameResult", &L::SendGameResult)
      .Operation("EndGame", &L::EndGame)
      .Operation("CancelServerGame", &L::CancelServerGame)
      .Operation("ShowLanGameResult", &L::ShowLanGameResult)
      .Operation("GenerateTempAIPlayer", &L::GenerateTempAIPlayer)
      .Operation("CopyAIPlayer", &L::CopyAIPlayer)
      .Operation("RemoveAIPlayer", &L::RemoveAIPlayer)
      .Operation("ClearAIPlayer", &L::ClearAIPlayer)
      .Static("GetSpeicalRandom", &L::GetSpeicalRandom)
      .Operation("OnConnectToServer", &L::OnConnectToServer)
      .Operation("OnDisconnectFromServer", &L::OnDisconnectFromServer)
      .Operation("OnRecvServerData", &HandPacket<&L::OnRecvServerData>)
      .Operation("OnRecBroadCastInfo", &L::OnRecBroadCastInfo)
      .Operation("OnClientConnect", &L::OnClientConnect)
      .Operation("OnClientDisconnect", &L::OnClientDisconnect)
      .Operation("OnRecvClientData", &HandPacket<&L::OnRecvClientData>)
      .Operation("GetLoaclPlayerData", &L::GetLoaclPlayerData)
      .Property("LocalIdx", &L::LocalIdx)
      .Property("IsServer", &L::IsServer, &L::SetIsServer)
      .Field("all_players", &L::all_players)
      .Field("tempAIPlayers", &L::tempAIPlayers)
      .Field("server_port", &L::server_port)
      .Field("client_port", &L::client_port)
      .ReadOnly("roomId", &L::roomId)
      .ReadOnly("info", &L::info);
}
static const engine::Description kLanRoomTypes(&DescribeLanRoom);

}  // namespace LuaSystem
