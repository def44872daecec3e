// A player's line to the battle server of an internet race. Whatever does not come from there, or belongs to another
// battle, is dropped.
#pragma once

#include <array>
#include <optional>
#include <string>

#include "engine/Datagrams.h"
#include "engine/Event.h"
#include "net/UdpPKG.h"

class UdpNetwork {
 public:
  // Raised by Update. The packet is overwritten by the next one.
  engine::Event<const UdpPKG_SC&> OnRecvServerData;
  // The socket has failed, or there is no such address; the log says why.
  engine::Event<> OnUdpError;

  // `ip` is an address in numbers.
  void InitClientHost(const std::string& ip, int port, int64_t playerUid, uint32_t targetWrdId);
  void CloseHost();

  // Asks to take part. This is the first thing to send: it puts the player's id into the shared packet.
  void ConnectToServer();
  void SendToServer(UdpPKG_CS& pkg);
  // Hands on what has arrived since the last frame. A server that never stops does not stop the game: the rest waits.
  void Update();

 private:
  void Send(UdpPKG_CS& pkg, const char* withoutAddress);
  void Fail(const std::string& reason);

  std::array<uint8_t, kLongestDatagram> recv_buff_{};
  int64_t localPlayerUid = 0;
  uint32_t worldId = 0;
  std::optional<engine::DatagramSocket> udpFd;
  engine::EndPoint svrEp;
};
