// The other end of a connection: bytes as they are, read and written by the test.
#pragma once

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <stdexcept>
#include <string>
#include <string_view>

class Peer {
 public:
  // `queue`: how many may wait to be accepted; the system lets in one more. Port 0 is any free one.
  explicit Peer(int queue = 16, const char* ip = "127.0.0.1", int wantedPort = 0)
      : listener_(socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(static_cast<uint16_t>(wantedPort));
    inet_pton(AF_INET, ip, &address.sin_addr);
    socklen_t size = sizeof(address);
    if (bind(listener_, reinterpret_cast<sockaddr*>(&address), size) || listen(listener_, queue))
      throw std::runtime_error("no port");
    getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size);
    port = ntohs(address.sin_port);
  }
  ~Peer() {
    Close();
    StopListening();
  }
  Peer(const Peer&) = delete;
  int port = 0;

  // All of these wait, five seconds at most.
  void Accept() {
    Close();
    timeval patience{5, 0};
    setsockopt(listener_, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof(patience));
    socket_ = accept(listener_, nullptr, nullptr);
    setsockopt(socket_, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof(patience));
    setsockopt(socket_, SOL_SOCKET, SO_SNDTIMEO, &patience, sizeof(patience));
  }
  void Send(std::string_view bytes) {
    while (!bytes.empty()) {
      ssize_t sent = send(socket_, bytes.data(), bytes.size(), MSG_NOSIGNAL);
      if (sent <= 0) throw std::runtime_error("nobody takes it");
      bytes.remove_prefix(static_cast<size_t>(sent));
    }
  }
  // Shorter when the connection ends or nothing more comes.
  std::string Receive(size_t count) {
    std::string bytes(count, '\0');
    ssize_t got = count ? recv(socket_, bytes.data(), count, MSG_WAITALL) : 0;
    bytes.resize(got > 0 ? static_cast<size_t>(got) : 0);
    return bytes;
  }
  // True when the other side has closed.
  bool IsLeft() {
    char byte;
    return recv(socket_, &byte, 1, 0) == 0;
  }
  void Close() {
    if (socket_ >= 0) close(socket_);
    socket_ = -1;
  }
  // As when a cable is cut and the machine starts anew.
  void Reset() {
    linger at_once{1, 0};
    setsockopt(socket_, SOL_SOCKET, SO_LINGER, &at_once, sizeof(at_once));
    Close();
  }
  void StopListening() {
    if (listener_ >= 0) close(listener_);
    listener_ = -1;
  }

 private:
  int listener_, socket_ = -1;
};
