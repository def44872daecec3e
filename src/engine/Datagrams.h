// Datagrams over IPv4, without a connection: they may get lost, overtake each other, or come twice. All calls return at
// once; a failure of the system throws.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>

namespace engine {

struct EndPoint {
  uint32_t address = 0;  // the first part of 127.0.0.1 is the highest byte
  uint16_t port = 0;
  bool operator==(const EndPoint&) const = default;

  // None for what is no address in numbers, or no port.
  static std::optional<EndPoint> Of(const std::string& address, int port);
};

class DatagramSocket {
 public:
  DatagramSocket();
  explicit DatagramSocket(const EndPoint& own);  // where others reach it
  ~DatagramSocket();
  DatagramSocket(const DatagramSocket&) = delete;

  // The first one takes a free port of this device, unless the socket has its own.
  void Send(std::span<const uint8_t> datagram, const EndPoint& to);
  // The next one that has arrived, none when there is none. It lies at the beginning of `buffer`, and what does not fit
  // is cut off.
  std::optional<std::span<const uint8_t>> Receive(std::span<uint8_t> buffer, EndPoint& from);
  int Descriptor() const { return socket_; }  // for who waits for several lines at once

 private:
  int socket_;
};

}  // namespace engine
