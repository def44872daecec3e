/*
 * Keeps one datagram socket to a battle server, sends packed packets to it and raises an event for
 * each matching answer. InitClientHost sets the address and ids, ConnectToServer asks to join, and
 * Update must then be called regularly to receive. Failures are logged and raised as OnUdpError,
 * but do not themselves close the socket.
 */
#include "net/UdpNetwork.h"

#include <chrono>

#include "core/Log.h"

void UdpNetwork::Fail(const std::string& reason) {
  Log::LogError("{0}", reason);
  OnUdpError.Raise();
}

void UdpNetwork::InitClientHost(const std::string& ip, int port, int64_t playerUid, uint32_t targetWrdId) {
  // Must come first, because it also clears the ids set below.
  CloseHost();
  localPlayerUid = playerUid;
  worldId = targetWrdId;
  auto server = engine::EndPoint::Of(ip, port);
  if (!server) return Fail("no address of a battle server: " + ip + ":" + std::to_string(port));
  svrEp = *server;
  try {
    udpFd.emplace();
  } catch (const std::exception& problem) {
    Fail(problem.what());
  }
}

void UdpNetwork::CloseHost() {
  localPlayerUid = 0;
  worldId = 0;
  udpFd.reset();
}

void UdpNetwork::Send(UdpPKG_CS& pkg, const char* withoutAddress) {
  if (!udpFd) return Log::LogError("{0}", withoutAddress);
  try {
    udpFd->Send(pkg.pack(), svrEp);
  } catch (const std::exception& problem) {
    Fail(problem.what());
  }
}

void UdpNetwork::ConnectToServer() {
  UdpPKG_CS::sendPkg.pkgId = UdpPKG_ID::UPI_CS_Connect;
  UdpPKG_CS::sendPkg.player_uid = localPlayerUid;
  Send(UdpPKG_CS::sendPkg, "No Address to Connect To.");
}
void UdpNetwork::SendToServer(UdpPKG_CS& pkg) { Send(pkg, "No Address to Send Udp Msg."); }

void UdpNetwork::Update() {
  using Clock = std::chrono::steady_clock;
  const Clock::time_point end = Clock::now() + std::chrono::milliseconds(20);
  engine::EndPoint from;
  try {
    while (udpFd && Clock::now() < end) {  // a handler may close the line
      auto datagram = udpFd->Receive(recv_buff_, from);
      if (!datagram) return;
      UdpPKG_SC& packet = UdpPKG_SC::recvPkg;
      // The sender is checked first, so a datagram from elsewhere never overwrites the shared
      // packet; world_id can be compared only after unpack has filled it.
      if (from == svrEp && packet.unpack(*datagram) && packet.world_id == worldId) OnRecvServerData.Raise(packet);
    }
  } catch (const std::system_error& problem) {
    Fail(problem.what());
  }
}
