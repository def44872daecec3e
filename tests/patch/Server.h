/*
 * Serves HTTP on a free loopback port from a thread of its own, one connection at a time. The path
 * of each request goes to the answer function, which runs on that thread, and the text it returns
 * becomes the body. The destructor stops the thread, so whatever the function uses has to outlive
 * the server.
 */
#pragma once

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <functional>
#include <stdexcept>
#include <string>
#include <thread>

#include "core/StringUtils.h"

// Answers one request after the other, on this machine only.
class Server {
 public:
  using Answer = std::function<std::string(const std::string& path)>;
  static constexpr char kCut[] = "\1cut";  // in front of a body that ends too early

  explicit Server(Answer answer) : answer_(std::move(answer)) {
    listener_ = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof(address);
    if (bind(listener_, reinterpret_cast<sockaddr*>(&address), size) || listen(listener_, 8))
      throw std::runtime_error("no port");
    getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size);
    url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port)) + "/";
    thread_ = std::thread([this] { Run(); });
  }
  ~Server() {
    // Wakes the thread out of accept with an error, which ends its loop. The descriptor is closed
    // only after the join, while nobody uses it any more.
    shutdown(listener_, SHUT_RDWR);
    thread_.join();
    close(listener_);
  }
  std::string url;

 private:
  void Run() {
    // Closing is the loop's last step, so continue closes the peer too.
    for (int peer; (peer = accept(listener_, nullptr, nullptr)) >= 0; close(peer)) {
      std::string request;
      char buffer[4096];
      while (request.find("\r\n\r\n") == request.npos) {
        ssize_t got = recv(peer, buffer, sizeof(buffer), 0);
        if (got <= 0) break;
        request.append(buffer, static_cast<size_t>(got));
      }
      auto words = StringUtils::Split(request, ' ');
      if (words.size() < 2) continue;
      std::string body = answer_(words[1]);
      bool cut = body.starts_with(kCut);
      if (cut) body.erase(0, sizeof(kCut) - 1);
      std::string status = body.empty() ? "404 Not Found" : "200 OK";
      std::string reply = "HTTP/1.1 " + status +
                          "\r\nConnection: close\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
      // Content-Length still names the whole body: of 10 bytes only 5 are sent.
      if (cut) reply.resize(reply.size() - body.size() / 2);
      for (size_t sent = 0; sent < reply.size();) {
        // With MSG_NOSIGNAL a client that has left causes an error here and not a SIGPIPE that
        // ends the process.
        ssize_t step = send(peer, reply.data() + sent, reply.size() - sent, MSG_NOSIGNAL);
        if (step <= 0) break;
        sent += static_cast<size_t>(step);
      }
    }
  }
  Answer answer_;
  int listener_;
  std::thread thread_;
};
