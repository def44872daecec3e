// A TCP connection. The I/O thread serves it; all calls here return at once.
#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>

#include "engine/Bytes.h"

namespace engine {

struct SocketLink;

enum class SocketStep { Lookup, Connect, Receive, Send };

// All of these are called on the I/O thread, one at a time.
struct SocketEvents {
  std::function<void()> connected;
  std::function<void(std::span<const uint8_t> bytes)> received;
  std::function<void(size_t count)> sent;  // this many bytes were handed to the system
  // The last call: the step in which the connection ended, and why. When the peer closes it, that is Receive with an
  // empty problem.
  std::function<void(SocketStep step, const std::string& problem)> ended;
};

class Socket {
 public:
  explicit Socket(SocketEvents events);
  ~Socket() { Close(); }
  Socket(const Socket&) = delete;

  // Connects to an address, or to the first address of a host name that lets it in. Call it once for each socket.
  void Connect(const std::string& host, int port);
  // Bytes sent before still go out if the system takes them at once. After this returns no event is called any more;
  // only if an event calls Close does that one run to its end.
  void Close();
  bool IsConnecting() const;
  bool IsConnected() const;

  // Messages are sent whole, in the order of the calls.
  void Send(std::shared_ptr<const Bytes> bytes);
  size_t Waiting() const;  // number of messages that are not sent completely

  // Reading pauses while more bytes than this were received but not yet reported with Handled.
  static constexpr int64_t kMostUnhandled = 64 << 20;
  void Handled(size_t count);
  // Counts extra memory that received bytes take up, until it is reported with Handled too.
  void Keeps(size_t more);

 private:
  std::shared_ptr<SocketLink> link_;
};

}  // namespace engine
