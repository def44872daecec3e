// Messages between the devices of a local network, without a server. A thread of its own serves them, so connections
// outlive frames that take seconds.
//
// RONDEL_LAN names the address by which this program takes part. With 127.0.0.1, 127.0.0.2 and so on, several of them
// meet on one machine, and nothing leaves it.
#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/Bytes.h"

namespace engine {

class LanLine {
 public:
  struct Heard {
    enum class Kind { Connected, Disconnected, Message, Announcement } kind;
    int connection = 0;
    Bytes bytes;
    std::string address;  // of who announces
    int port = 0;
  };

  // A host is reached at `port`, a client hears what is announced to it. Throws when the port is taken. No longer
  // message is sent or received than `mostBytes`.
  static std::unique_ptr<LanLine> OpenHost(int port, int mostConnections, size_t mostBytes);
  static std::unique_ptr<LanLine> OpenClient(int port, size_t mostBytes);
  // Ends all connections, and the other side hears it at once.
  virtual ~LanLine() = default;

  // A connection's number is above 0, and is not given twice. 0: there is no such address.
  virtual int Connect(const std::string& address, int port) = 0;
  // False when there is no such connection.
  virtual bool Disconnect(int connection) = 0;
  // Reliable messages arrive in their order. Others may get lost, and those that come after a newer one are dropped.
  // False when there is no such connection, or the message is too long.
  virtual bool Send(int connection, std::span<const uint8_t> message, bool isReliable) = 0;
  // Sends a few bytes to everybody on the network now and every so many milliseconds. An empty message ends it.
  virtual void Announce(Bytes message, int milliseconds, int port) = 0;
  // Everything that has come since the last call, in its order.
  virtual std::vector<Heard> Take() = 0;
};

}  // namespace engine
