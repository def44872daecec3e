// Behind the screen of race modes: a room on the local network, the way into a race over the internet, and the ghost
// that was chosen. The menu's scripts have a room of their own; this one hears the network only from InitLanEvents on.
#pragma once

#include <string>
#include <vector>

#include "core/Modules.h"
#include "engine/Records.h"
#include "menu/UIModelSelectView.h"
#include "online/LanNetwork.h"
#include "online/LanPKG.h"

class UIModelSelectControl;

// Races over the internet, once the battle server's address is known.
class UIModelSelectModel : public Model {
 public:
  explicit UIModelSelectModel(UIModelSelectControl& owner) : Model("UIModelSelectModel"), control(&owner) {}
  UIModelSelectControl* control;
  void OnConnectBattleServer(const std::string& ip, int port, uint32_t world_id);
  // Of the room and the players that the scripts hold.
  void StartClientGame(const std::string& ip, int port, uint32_t world_id);
  void LogData(const std::string& text) {}
};

class UIModelSelectControl : public Control {
 public:
  UIModelSelectControl() : Control("UIModelSelectControl"), model(*this) {}

  UIModelSelectModel model;
  engine::Ref<UIModelSelectView> View;
  // The host's list: itself, then its clients in the order in which they came.
  engine::Records<RzPlayerData> all_players;
  int server_port = 8934, client_port = 8936;
  bool IsServer = false, IsWan = false, IsMaster = false;
  const RzPlayerData& GetLoaclPlayerData() const { return _clientPlayerData; }
  int LocalIdx() const { return _clientPlayerData.playerIdx; }

  // ---- both ----
  void InitLanEvents();
  void SendKartInfo();
  void SendNameCS(const std::string& value);
  void CancelServerGame(bool isInLan);
  void SetDefaultView();
  void SetViewInstance(UIModelSelectView::ModelWaitingCell* cell);
  void OnHide();
  void OnSetTip(const std::string& text) {}
  void OnUpdateOwnerUI() {}

  // ---- a client ----
  void InitUIHost();
  bool RoomIsValid(int id) const;
  void JoinGame(int roomId);
  void SendEquipInfoCS(int local_PlayerIdx);
  // Ignored when the own place is none of the list.
  void StartClientGame(int model, int lap, int trackId, int myPlayerIdx, engine::Records<RzPlayerData> all_karts);

  // ---- the host ----
  bool CreateGame() { return false; }  // rooms are opened by the menu's scripts
  static int GenerateRoomInt();
  static std::vector<int> GetSpeicalRandom(int count);  // the numbers from 0 on, shuffled
  void SendIndexSC(int index, int connId);
  void NotifyClientsUIChange();
  void NotifyClientsChange() {}
  bool IsContainId(int id) const;       // whether somebody has this connection
  int FindClientIdx(int connId) const;  // a place in the list; -1: none
  void SetLanServerData(int trackId, int lapNum, int mode);
  void StartServerGame();

  // ---- ghosts ----
  int cur_activity_id = -1;  // as the server has confirmed it
  uint32_t cur_selected_actId = 0, cur_selected_rank = 0;
  RzPlayerData cur_ghost_data;
  std::string saveFileName;
  void OnHandleGhostGameStartAck(int actId) { cur_activity_id = actId; }
  bool OnGhostBattleStartAck() const;
  void StartGhostGameNow(int mapId) {}
  // Only keeps the choice, and where the file would go.
  void DownloadGhostFile(const std::string& ghostFileName, uint32_t actId, uint32_t rank,
                         const RzPlayerData& ghostData);

 private:
  void OnConnectToServer(int connId);
  void OnDisconnectFromServer(int connId);
  void OnRecBroadCastInfo(const std::string& ip, int port, int roomId);
  void OnRecvServerData(int connId, LanNetwork::Packet bytes);
  void OnClientConnect(int connId);
  void OnClientDisconnect(int connId);
  void OnRecvClientData(int connId, LanNetwork::Packet bytes);
  void Refresh(const engine::Records<RzPlayerData>& players);

  RzPlayerData _clientPlayerData;
  std::vector<engine::Connection> events_;
};
