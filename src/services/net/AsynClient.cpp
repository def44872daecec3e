/*
 * Keeps one TCP connection at a time and brings its events from the I/O thread to the thread that
 * calls Update. The session stamps each event with its number and passes it to the client; Update
 * drops those whose number is no longer current and hands the rest to the callbacks.
 */
#include "net/AsynClient.h"

#include "core/ScriptCall.h"
#include "engine/Time.h"

namespace AsynClient {

using engine::SocketStep;

static constexpr double kConnectSeconds = 11;

// ---- the session; its events come on the I/O thread ----

TcpSession::TcpSession(const std::string& ip, uint16_t port, int number, TcpClient& client)
    : number_(number),
      client_(client),
      socket_({.connected = [this] { Tell({.Type = NT_Connect, .ConnectResult = true}); },
               .received = [this](std::span<const uint8_t> bytes) { OnReceived(bytes); },
               .sent = {},
               .ended = [this](SocketStep step, const std::string& problem) { OnEnded(step, problem); }}) {
  socket_.Connect(ip, port);
}

void TcpSession::Tell(NetData event) {
  event.session = number_;
  client_.AddData(std::move(event));
}

void TcpSession::OnReceived(std::span<const uint8_t> bytes) {
  // One block of bytes may complete several packets, so the loop runs until none is left.
  while (auto packet = frames_.Next(bytes)) {
    socket_.Handled(2);
    if (packet->empty()) continue;
    socket_.Keeps(kRoomOfMessage);
    Tell({.Type = NT_Packet, .Packet = std::move(*packet)});
  }
}

void TcpSession::OnEnded(SocketStep step, const std::string& problem) {
  // A failure before the connection stands is reported as a failed connect, not as a close.
  if (step == SocketStep::Lookup || step == SocketStep::Connect) return Tell({.Type = NT_Connect});
  if (step == SocketStep::Send) Tell({.Type = NT_Exception, .ex = problem});
  client_.OnClosed(number_);
}

// ---- the client ----

void TcpClient::Connect(const std::string& ip, int16_t port, std::function<void(bool)> onResult) {
  Disconnect();
  connectTime = engine::Time::RealtimeSinceStartup();
  onConnctResult = std::move(onResult);
  // Ports above 32,767 arrive as negative numbers.
  session = std::make_unique<TcpSession>(ip, static_cast<uint16_t>(port), ++sessions, *this);
}

void TcpClient::Disconnect() {
  if (!session) return;
  Log("TcpClient.Disconnect()");
  session = nullptr;
  ++sessions;  // so events of the old connection are ignored
}

void TcpClient::SendPacket(SharedBytes packet) {
  if (packet->empty()) return;
  sendList.Enqueue(std::move(packet));
  // What cannot be sent yet stays queued, and goes out in order with the first later call that
  // finds a connection.
  if (!session) return;
  if (!session->IsConnect()) return Log("session.IsConnect = false!!!");
  while (auto next = sendList.Dequeue()) session->Send(std::move(*next));
}

void TcpClient::Update() {
  // OnConnect clears connectTime, so a timeout is reported only once for each attempt.
  if (connectTime && engine::Time::RealtimeSinceStartup() - *connectTime >= kConnectSeconds) OnConnect(false);
  FrameShare share;
  while (auto event = netDataList.Dequeue()) {
    if (event->session != sessions) continue;  // the connection it came from has been replaced
    Handle(*event);
    // What is left stays queued for the next Update.
    if (!share.GoesOnAfter(event->Packet.size())) break;
  }
}

void TcpClient::Handle(const NetData& event) {
  switch (event.Type) {
    case NT_Connect: return OnConnect(event.ConnectResult);
    case NT_Close:
      // Comes before the callback, so that a new connection started there is not torn down.
      Disconnect();
      if (OnConnectClose) OnConnectClose();
      return;
    case NT_Packet:
      if (session) session->Handled(event.Packet.size());
      if (OnNewPacket) OnNewPacket(event.Packet);
      return;
    case NT_Exception:
      if (OnException) OnException(event.ex);
      return;
    case NT_Null: return;
  }
}

void TcpClient::OnConnect(bool ret) {
  int before = sessions;
  connectTime.reset();
  // Emptied before the call, because the callback may start a new connection and set its own.
  auto callback = std::exchange(onConnctResult, nullptr);
  if (callback) Guarded([&] { callback(ret); });
  // Leaves the connection alone if the callback has started a new one.
  if (!ret && sessions == before) Disconnect();
}

void TcpClient::Log(const std::string& text) const {
  if (OnLogMsg) OnLogMsg(text);
}

}  // namespace AsynClient
