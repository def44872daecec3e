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

// Called on the I/O thread, one after the other.
struct SocketEvents {
  std::function<void()> connected;
  std::function<void(std::span<const uint8_t> bytes)> received;
  std::function<void(size_t count)> sent;  // so many bytes are with the system
  // The last call: in which step it ended and why. The peer's close is a Receive without a problem.
  std::function<void(SocketStep step, const std::string& problem)> ended;
};

class Socket {
 public:
  explicit Socket(SocketEvents events);
  ~Socket() { Close(); }
  Socket(const Socket&) = delete;

  // To an address, or to the first address of a name. Once in a socket's life.
  void Connect(const std::string& host, int port);
  // What was sent before still goes out if the system takes it at once. When this returns no event is under way, unless
  // it is the one that calls this, and none follows.
  void Close();
  bool IsConnecting() const;
  bool IsConnected() const;

  // Leaves whole, and in the order of the calls.
  void Send(std::shared_ptr<const Bytes> bytes);
  size_t Waiting() const;  // calls of Send that are not through yet

  // Reading pauses while so much of what was received has not been told to be done with.
  static constexpr int64_t kMostUnhandled = 64 << 20;
  void Handled(size_t count);
  // What was received takes so much more room than it had bytes, until that is told to be done with, too.
  void Keeps(size_t more);

 private:
  std::shared_ptr<SocketLink> link_;
};

}  // namespace engine
