// A room on the local network, as the menu's scripts run it: one device opens it, the others hear of it and join, and
// all of them race together.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <random>
#include <set>
#include <string>
#include <vector>

#include "engine/Event.h"
#include "engine/Records.h"
#include "online/LanNetwork.h"
#include "online/LanPKG.h"

struct RzActivityRobotDescUnitCfg;

namespace LuaSystem {

// What the host has announced last. Older hosts tell no rules: the laps are 0 then.
struct UpdRoomInfo {
  int roomId = 0, trackId = 0, laps = 0, mode = 0;
};

// For players as others describe them: a name that can be drawn, and parts that exist.
void MakeSafe(RzPlayerData& player);
// Players of one name are told apart: "Rookie", "Rookie 2".
std::string FreeName(const std::string& name, const std::set<std::string>& taken);

class LuaLanControl {
 public:
  static LuaLanControl& Instance();
  // Called in every frame, before the game's state: hears the network, and begins the race that the host has begun.
  void Update();

  // ---- the host ----
  // Returns the room's id, or 0 when it cannot be opened.
  int CreateRoom();
  // `computers`: 0 for none, else their difficulty and 1.
  void SetLanServerData(int16_t track, int laps, int mode, int computers);
  // Announces the course to everybody in the room, and the rules that have been set.
  void SendRoomInfoToC(int room, int track);
  void CreateGame();
  // Throws, and nobody starts, when there is no such course.
  void StartServerGame();
  void SendGameResult();
  // After a race: the computer's racers leave the room. Does nothing on a client.
  void EndGame();
  // The menu gives the room up. With true, those who race in it still have their host.
  void CancelServerGame(bool isInLan);

  // ---- a client ----
  // With false, rooms are heard from now on.
  void InitUIHost(bool isHost);
  bool RoomIsValid(int id) const;
  std::vector<int> GetRooms() const;  // those that have been announced just now
  // Throws when nobody has heard of the room. IsJoining tells how long the answer takes, IsInRoom what it was.
  void JoinGame(int room);
  bool IsJoining() const { return _clientPlayerData.connId > 0 && !isInRoom_; }
  bool IsInRoom() const { return isInRoom_; }
  // Why this player is out of the room: "NoAnswer", "Full", "HostGone" or "Without", when its race has begun while he
  // drove another one.
  std::string WhyOut() const { return whyOut_; }
  void ShowLanGameResult(const std::vector<OwnerResultData>& results);
  RzPlayerData& GetLoaclPlayerData() { return _clientPlayerData; }
  int LocalIdx() const { return _clientPlayerData.playerIdx; }

  // ---- both ----
  void CloseUpd();
  // Tells the others what this player drives. -1: as his equipment says.
  void SendKartInfo(int role, int kart, int tyre, int aerial, int roleSkin, int hat, int kartSkin);
  bool IsServer() const { return _isServer; }
  void SetIsServer(bool isServer) { _isServer = isServer; }

  // ---- what the line tells ----
  void OnConnectToServer(int connId);
  void OnDisconnectFromServer(int connId);
  void OnRecvServerData(int connId, LanNetwork::Packet packet);
  void OnRecBroadCastInfo(const std::string& ip, int port, int room);
  void OnClientConnect(int connId);
  void OnClientDisconnect(int connId);
  void OnRecvClientData(int connId, LanNetwork::Packet packet);

  // ---- computer racers and start slots ----
  // The same room gets the same ones.
  void GenerateTempAIPlayer(int room, int ai_difficult);
  // Fills the places that are left in the room.
  void CopyAIPlayer();
  void RemoveAIPlayer();
  void ClearAIPlayer() { tempAIPlayers.clear(); }
  static std::vector<int> GetSpeicalRandom(int count);  // the numbers below `count`, shuffled
  // Also for a race that another lobby begins: from then on its line is this room's.
  void EnterRace(bool isServer, const LanPKG_Body_StartLoad& race, engine::Records<RzPlayerData> racers);

  engine::Records<RzPlayerData> all_players;  // the host's list: itself, its clients, the computer's racers
  engine::Records<RzPlayerData> tempAIPlayers;
  // RONDEL_LAN_PORT sets the first one, and the second two above it: such a room is found with the same setting alone.
  int server_port = 8934, client_port = 8936;
  int roomId = 0;
  UpdRoomInfo info;

 private:
  LuaLanControl();
  // Before the line is closed, or another one opened.
  void ForgetRoom();
  RzPlayerData* FindClient(int connId);
  // False when the room is full.
  bool Seat(RzPlayerData client);
  void TellWhetherAway();
  void SendToClients();
  void SendToServer();
  void TellChange();
  void SendEquipInfoCS();
  void RelayProgress(int connId);
  void StartClientGame(LanPKG_Body_StartLoad race);
  void AddOneAIPlayer(int idx, const RzActivityRobotDescUnitCfg& robot, std::mt19937& random);

  RzPlayerData _clientPlayerData;
  bool _isServer = false, isInRoom_ = false;
  bool isAway_ = false;              // as the others have been told
  const char* whyOut_ = "NoAnswer";  // what it means if the line to the host ends now
  int16_t trackId = 0;
  int16_t gameMode = 0;  // 0: with items, 1: without
  int lapNum = 1, aiType = -1;
  std::map<int, double> heardAt_;  // when each room was announced last
  bool hasChanged_ = false;        // the host's list, since the others have heard of it
  bool isRacing_ = false;          // the host, and everybody who was in the room when he began
  // What the host has said, until this device has loaded whatever it loads: the race that begins, and how one ended.
  std::optional<LanPKG_Body_StartLoad> begun_;
  std::optional<std::vector<OwnerResultData>> results_;
  // And until its scripts hear of it, once in each frame: who is in the room, and that a race was chosen.
  std::optional<engine::Records<RzPlayerData>> inRoom_;
  bool hasPlan_ = false;
  std::vector<engine::Connection> events_;
};

}  // namespace LuaSystem
