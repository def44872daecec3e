/*
 * Wraps a non-blocking UDP socket and converts between EndPoint, in the byte order of the host,
 * and sockaddr_in, in that of the network. After each transfer, failures that pass by themselves
 * become a dropped datagram or an empty result, and the others throw.
 */
#include "engine/Datagrams.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <system_error>

namespace engine {

// Reads errno, so nothing that may change it can come between the failed call and this one.
[[noreturn]] static void Fail(const char* step) { throw std::system_error(errno, std::generic_category(), step); }
// What passes by itself: nothing is there to be read, or the system has no room for now, and drops the datagram.
static bool Passes() { return errno == EAGAIN || errno == EINTR || errno == ENOBUFS; }

static sockaddr_in AddressOf(const EndPoint& end) {
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(end.port);
  address.sin_addr.s_addr = htonl(end.address);
  return address;
}

std::optional<EndPoint> EndPoint::Of(const std::string& address, int port) {
  in_addr read{};
  if (inet_pton(AF_INET, address.c_str(), &read) != 1 || port < 1 || port > 65535) return {};
  return EndPoint{ntohl(read.s_addr), static_cast<uint16_t>(port)};
}

DatagramSocket::DatagramSocket() : socket_(socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)) {
  if (socket_ < 0) Fail("socket");
}
DatagramSocket::DatagramSocket(const EndPoint& own) : DatagramSocket() {
  sockaddr_in at = AddressOf(own);
  // The delegated constructor has finished by now, so the destructor still closes the socket when
  // this throws.
  if (bind(socket_, reinterpret_cast<const sockaddr*>(&at), sizeof(at)) != 0) Fail("bind");
}
DatagramSocket::~DatagramSocket() { close(socket_); }

void DatagramSocket::Send(std::span<const uint8_t> datagram, const EndPoint& to) {
  sockaddr_in at = AddressOf(to);
  ssize_t sent =
      sendto(socket_, datagram.data(), datagram.size(), 0, reinterpret_cast<const sockaddr*>(&at), sizeof(at));
  // The caller is not told of a datagram dropped here.
  if (sent < 0 && !Passes()) Fail("sendto");
}

std::optional<std::span<const uint8_t>> DatagramSocket::Receive(std::span<uint8_t> buffer, EndPoint& from) {
  sockaddr_in at{};
  socklen_t size = sizeof(at);
  ssize_t got = recvfrom(socket_, buffer.data(), buffer.size(), 0, reinterpret_cast<sockaddr*>(&at), &size);
  if (got < 0) {
    if (!Passes()) Fail("recvfrom");
    return {};
  }
  from = {ntohl(at.sin_addr.s_addr), ntohs(at.sin_port)};
  // A datagram without content gives an empty span, which differs from none. `from` is set only
  // when something arrived.
  return buffer.first(static_cast<size_t>(got));
}

}  // namespace engine
