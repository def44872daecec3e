// A connection that reports everything through one queue, which the main thread empties once a frame.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "core/Containers.h"
#include "engine/Socket.h"
#include "net/Frames.h"

namespace AsynClient {

enum NetDataType { NT_Null, NT_Connect, NT_Close, NT_Packet, NT_Exception };

struct NetData {
  NetDataType Type = NT_Null;
  int session = 0;             // the number of the connection it came from
  bool ConnectResult = false;  // NT_Connect
  engine::Bytes Packet;        // NT_Packet
  std::string ex;              // NT_Exception
};

class TcpClient;

// One connection, from its start to its end.
class TcpSession {
 public:
  TcpSession(const std::string& ip, uint16_t port, int number, TcpClient& client);
  bool IsConnect() const { return socket_.IsConnected(); }
  void Send(SharedBytes packet) { socket_.Send(std::move(packet)); }
  // Call it when the main thread has handled a packet of this size.
  void Handled(size_t size) { socket_.Handled(size + kRoomOfMessage); }

 private:
  void OnReceived(std::span<const uint8_t> bytes);
  void OnEnded(engine::SocketStep step, const std::string& problem);
  void Tell(NetData event);

  const int number_;
  TcpClient& client_;
  FrameReader frames_;
  engine::Socket socket_;
};

class TcpClient {
 public:
  std::function<void()> OnConnectClose;
  std::function<void(const engine::Bytes& packet)> OnNewPacket;
  std::function<void(const std::string& problem)> OnException;
  std::function<void(const std::string& text)> OnLogMsg;

  // Ends the present connection first. The callback gets the result within eleven seconds.
  void Connect(const std::string& ip, int16_t port, std::function<void(bool)> onConnctResult);
  void Disconnect();
  bool IsConnect() const { return session && session->IsConnect(); }
  // Without a connection, the packet waits for a later call that finds one.
  void SendPacket(SharedBytes packet);
  void ClearPacket() { sendList.Clear(); }
  void Update();

  // ---- for sessions, on any thread; Update handles it ----
  void AddData(NetData event) { netDataList.Enqueue(std::move(event)); }
  void OnClosed(int sessionNumber) { AddData({.Type = NT_Close, .session = sessionNumber}); }

 private:
  void Handle(const NetData& event);
  void OnConnect(bool ret);
  void Log(const std::string& text) const;

  SafeQueue<SharedBytes> sendList;
  SafeQueue<NetData> netDataList;
  std::unique_ptr<TcpSession> session;
  int sessions = 0;  // made so far
  std::function<void(bool)> onConnctResult;
  std::optional<double> connectTime;  // while a connect is in progress
};

}  // namespace AsynClient
