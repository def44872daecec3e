/*
 * Opens one line on the local network, as host or as client, and turns what arrives on it into
 * events. InitServerHost or InitClientHost comes first; without a line, sending only writes to the
 * log and Update does nothing. Update takes what has arrived and lets HandOn raise the host's or
 * the client's event, as isServer_ says.
 */
#include "online/LanNetwork.h"

#include "core/Log.h"
#include "engine/Console.h"
#include "engine/LanLine.h"

using engine::LanLine;

LanNetwork& LanNetwork::Instance() {
  // Never deleted, so it still exists when other static objects are destroyed at exit.
  static auto* instance = new LanNetwork;
  return *instance;
}

// ---- opening and closing ----

bool LanNetwork::Open(bool isServer, const char* name, int port, int maxConn) {
  // The old line is closed first, so a failed opening leaves no line at all.
  CloseHost();
  try {
    line_ = isServer ? LanLine::OpenHost(port, maxConn, kMostBytes) : LanLine::OpenClient(port, kMostBytes);
  } catch (const std::exception& problem) {
    Log::LogError("{0}: {1}", name, problem.what());
    return false;
  }
  isServer_ = isServer;
  Log::LogInfo("##{0}:port={1}, maxConn={2}", name, port, maxConn);
  return true;
}
bool LanNetwork::InitServerHost(int maxConn, int port) { return Open(true, "InitServerHost", port, maxConn); }
bool LanNetwork::InitClientHost(int port) { return Open(false, "InitClientHost", port, 1); }

void LanNetwork::CloseHost() {
  if (!line_) return;
  line_ = nullptr;
  Log::LogInfo("##CloseHost");
}

// ---- rooms ----

void LanNetwork::StartServerBroadCast(Packet message, int milliseconds, int port) {
  if (!GetLocalOrder()) return Log::LogError("Lan Network Server BroadCast Err : {0}", "this device is no host");
  line_->Announce({message.begin(), message.end()}, milliseconds, port);
  Log::LogInfo("<color=yellow>StartServerBroadCast</color>");
}
void LanNetwork::StopServerBroadCast() {
  if (line_) line_->Announce({}, 0, 0);
}

int LanNetwork::ConnectToServer(int roomId) {
  auto room = rooms_.find(roomId);
  // HandOn does not fill rooms_: a room has to be entered through ServerRoom() before this call,
  // or 0 comes back.
  if (room == rooms_.end() || !line_ || isServer_) return 0;
  int connId = line_->Connect(room->second.m_ip, room->second.m_port);
  if (connId == 0) Log::LogError("Lan Network Connect To Server Error : {0}", room->second.m_ip);
  return connId;
}

// The other side may just have left: the event that tells it comes later in this frame.
static void TellMissing(const char* what, const char* side, int connId) {
  Log::LogError("Lan Network {0} {1} Error : there is no connection {2}", what, side, connId);
}

void LanNetwork::Disconnect(int connId, const char* from) {
  if (!line_ || !line_->Disconnect(connId)) TellMissing("Disconnect From", from, connId);
}

// ---- packets ----

void LanNetwork::Send(int connId, Packet packet, bool isReliable, const char* to) {
  if (!line_ || !line_->Send(connId, packet, isReliable)) TellMissing("Send To", to, connId);
}

void LanNetwork::HandOn(const LanLine::Heard& heard) {
  using enum LanLine::Heard::Kind;
  int connId = heard.connection;
  switch (heard.kind) {
    case Connected: return (isServer_ ? OnClientConnect : OnConnectToServer).Raise(connId);
    case Disconnected: return (isServer_ ? OnClientDisconnect : OnDisconnectFromServer).Raise(connId);
    case Message: return (isServer_ ? OnRecvClientData : OnRecvServerData).Raise(connId, heard.bytes);
    case Announcement: {
      // Anybody may send here. A room's announcement is its id and nothing else.
      engine::ByteReader in(heard.bytes);
      auto roomId = in.Read<int32_t>();
      // Three bytes fail in Ok, five in AtEnd; both are dropped without a line in the log.
      if (in.Ok() && in.AtEnd()) OnRecBroadCastInfo.Raise(heard.address, heard.port, roomId);
    }
  }
}

void LanNetwork::Update() {
  // This copy keeps the line alive while the loop runs, even when a listener calls CloseHost.
  std::shared_ptr<LanLine> line = line_;
  if (!line) return;
  for (const LanLine::Heard& heard : line->Take()) {
    // An exception ends only this event; those after it are still handed on.
    try {
      HandOn(heard);
    } catch (...) {
      engine::console::CaughtException("what hears the local network");
    }
    if (line != line_) return;  // it has closed the line, or opened another one
  }
}
