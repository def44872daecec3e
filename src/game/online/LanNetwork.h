// The line between the devices of a room on the local network: one device is the host, the others are its clients. It
// carries packets without looking into them.
#pragma once

#include <map>
#include <memory>
#include <span>
#include <string>

#include "engine/Event.h"
#include "engine/LanLine.h"

class LanNetwork {
 public:
  using Packet = std::span<const uint8_t>;
  static constexpr size_t kMostBytes = 4096;  // of a packet

  static LanNetwork& Instance();

  // ---- heard by a client; `connId` is its connection to the host ----
  engine::Event<int> OnConnectToServer, OnDisconnectFromServer;
  engine::Event<int, Packet> OnRecvServerData;
  engine::Event<const std::string&, int, int> OnRecBroadCastInfo;  // a room's address, port and id
  // ---- heard by the host; `connId` is the client's ----
  engine::Event<int> OnClientConnect, OnClientDisconnect;
  engine::Event<int, Packet> OnRecvClientData;

  // Each of these two closes what was open before. False, with a line in the log, when the port is taken.
  bool InitServerHost(int maxConn, int port);
  // From now on the rooms are heard that are announced to `port`.
  bool InitClientHost(int port);
  void CloseHost();
  bool IsNoLanState() const { return !line_; }
  bool GetLocalOrder() const { return line_ && isServer_; }  // true: this device is the host

  // The host sends these few bytes to everybody on the network, again and again.
  void StartServerBroadCast(Packet message, int milliseconds, int port);
  void StopServerBroadCast();

  struct ServerInfo {
    std::string m_ip;
    int m_port = 0;
  };
  std::map<int, ServerInfo>& ServerRoom() { return rooms_; }  // the rooms heard, by their ids

  // Returns the connection at once; OnConnectToServer tells when it is up. 0: nobody has heard of this room.
  int ConnectToServer(int roomId);
  void DisconnectFromServer(int connId) { Disconnect(connId, "Server"); }
  void DisconnectClient(int connId) { Disconnect(connId, "Client"); }

  // A packet that is not sent reliably may get lost, and is dropped when a newer one has arrived before it.
  void SendToServer(int connId, Packet packet, bool isReliable) { Send(connId, packet, isReliable, "Server"); }
  void SendToClient(int connId, Packet packet, bool isReliable) { Send(connId, packet, isReliable, "Client"); }

  // Hands on everything that has arrived since the last frame.
  void Update();

 private:
  bool Open(bool isServer, const char* name, int port, int maxConn);
  void Disconnect(int connId, const char* from);
  void HandOn(const engine::LanLine::Heard& heard);
  void Send(int connId, Packet packet, bool isReliable, const char* to);

  std::shared_ptr<engine::LanLine> line_;
  bool isServer_ = false;
  std::map<int, ServerInfo> rooms_;
};
