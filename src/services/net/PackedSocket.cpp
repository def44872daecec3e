/*
 * Cuts the bytes of a socket into messages, hands each to OnPack and reports connecting, closing
 * and errors to the derived class. Connect wires a fresh socket to the private handlers, which run
 * on the I/O thread. An empty message ends the cutting for this connection: later bytes are only
 * counted and, up to a limit, logged. Failures go through Error, which calls OnError before Close.
 */
#include "net/PackedSocket.h"

#include "core/Log.h"
#include "core/MyExpception.h"
#include "engine/Console.h"
#include "net/ByteUtils.h"

using engine::Bytes;
using engine::SocketStep;

static constexpr int kMostStrayBytes = 64;  // that are written to the log

PackedSocket::PackedSocket() : _name(std::to_string(index++)) {}
PackedSocket::~PackedSocket() { Close("~PackedSocket()"); }

void PackedSocket::Connect(const std::string& ip, int port) {
  Close("Connect");
  // Reset only after Close, because until then the I/O thread may still use it.
  _reading = {};
  engine::SocketEvents events;
  events.connected = [this] { OnConnected(); };
  events.received = [this](std::span<const uint8_t> bytes) { OnReceived(bytes); };
  events.sent = [this](size_t count) { _total_send_size += static_cast<int64_t>(count); };
  events.ended = [this](SocketStep step, const std::string& problem) { OnEnded(step, problem); };
  _sock = std::make_unique<engine::Socket>(std::move(events));
  _sock->Connect(ip, port);
}

void PackedSocket::Send(SharedBytes frame) {
  if (_sock) _sock->Send(std::move(frame));
}

void PackedSocket::Close(const std::string& msg) {
  // The exchange lets one caller alone see true, so OnClose runs once for each connection that was
  // made, even if it calls Close again. A failed attempt to connect gives OnError without OnClose.
  bool wasConnected = _was_connected.exchange(false);
  if (wasConnected) OnClose(msg);
  if (_sock) _sock->Close();
  if (wasConnected) engine::console::Info("PackedSocket Close msg = " + msg);
}

void PackedSocket::Error(const std::string& msg) {
  std::string text = "Error, msg:" + msg + ", sock:" + _name;
  OnError(text);
  Close(text);
  engine::console::Info(text);
}

bool PackedSocket::IsConnected() const { return _sock && _sock->IsConnected(); }
bool PackedSocket::IsClosed() const { return !_sock || (!_sock->IsConnecting() && !_sock->IsConnected()); }
int PackedSocket::GetSendQueueSize() const { return _sock ? static_cast<int>(_sock->Waiting()) : 0; }
void PackedSocket::OnHandled(size_t size) {
  // Gives back the message's own bytes and the room that OnReceived added with Keeps; the header
  // was given back there already.
  if (_sock) _sock->Handled(size + kRoomOfMessage);
}

// ---- on the I/O thread ----

void PackedSocket::OnConnected() {
  _was_connected = true;
  Log::LogInfo("Connect Server Success");
  engine::console::Info("Connect Server Success");
  OnConnect();
}

void PackedSocket::OnEnded(SocketStep step, const std::string& problem) {
  // The index is the step's value, so the texts must stay in the order of SocketStep.
  static const char* const operations[] = {"Connect: ", "OnConnect: ", "OnRead: ", "ContinueSend: "};
  if (problem.empty()) return Error(_reading.isLost ? "OnRead1Byte: bytesRead is zero!" : "OnRead: bytesRead is zero!");
  Error(operations[static_cast<int>(step)] + problem);
}

void PackedSocket::OnReceived(std::span<const uint8_t> bytes) {
  _total_recv_size += static_cast<int64_t>(bytes.size());
  try {
    while (!_reading.isLost) {
      auto message = _reading.frames.Next(bytes, static_cast<size_t>(GetPkgHdrPkgSize()));
      if (!message) return;
      _sock->Handled(static_cast<size_t>(GetPkgHdrPkgSize()));
      Log::LogInfo("XXXXXX rec  pack_len ={0}", message->size());
      if (message->empty()) {
        OnLostSync();
        break;
      }
      _sock->Keeps(kRoomOfMessage);
      _reading.last = std::make_shared<const Bytes>(std::move(*message));
      OnPack(_reading.last);
    }
    DumpStray(bytes);
  } catch (...) {
    Error("OnRead: " + TextOfException(std::current_exception()));
  }
}

void PackedSocket::OnLostSync() {
  _reading.isLost = true;
  std::string text = "OnRead, size is zero!\n";
  if (_reading.last) text += "Prev data\n" + ByteUtils::FormatBytes(*_reading.last) + "\n";
  Log::LogError(text);
}

void PackedSocket::DumpStray(std::span<const uint8_t> bytes) {
  // All bytes count as handled, even those the limit keeps out of the log. The limit holds for the
  // whole connection: after 60 logged bytes, 10 more add 4 lines.
  _sock->Handled(bytes.size());
  for (uint8_t byte : bytes) {
    if (_reading.stray == kMostStrayBytes) return;
    ++_reading.stray;
    Log::LogError("OnRead1Byte, {0:X2}", byte);
  }
}
