#include "gameserver/GameServer.h"

#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cstdio>
#include <cstring>
#include <nlohmann/json.hpp>
#include <string>
#include <vector>

using engine::Bytes;
using nlohmann::json;

namespace {

// A message is an id, low byte first, and a JSON text. The answer to a sign-in has the next id; the server sends all
// other messages back as they are.
enum MessageId : uint32_t { SignIn = 1, SignedIn = 2, Unknown = 0x7FFFFFFF };

constexpr size_t kMostAnswers = 1000;  // answers that one client may leave unread
constexpr size_t kLongestName = 100;   // bytes; the answer repeats the name, and has to have room for it

SharedBytes Message(uint32_t id, std::string_view text) {
  engine::ByteWriter message;
  message.Write(id);
  message.WriteBytes(engine::AsBytes(text));
  return MakeFrame(message.Written());
}

std::string AnswerSignIn(std::string_view text) {
  json request = json::parse(text, nullptr, false);
  json account = request.is_object() ? request.value("account", json()) : json();
  size_t length = account.is_string() ? account.get_ref<const std::string&>().size() : 0;
  bool isName = length > 0 && length <= kLongestName;
  if (!isName) account = nullptr;
  std::printf("sign-in: %s\n", account.dump().c_str());
  return json{{"ok", isName}, {"account", account}}.dump();
}

}  // namespace

GameServer::GameServer(int port, Manner manner)
    : manner_(manner), listener_(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)) {
  int on = 1;
  setsockopt(listener_, SOL_SOCKET, SO_REUSEADDR, &on, sizeof(on));
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(static_cast<uint16_t>(port));
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  if (bind(listener_, reinterpret_cast<sockaddr*>(&address), sizeof(address)) || listen(listener_, 64)) {
    std::string problem = std::strerror(errno);
    close(listener_);
    throw std::runtime_error("port " + std::to_string(port) + ": " + problem);
  }
}

GameServer::~GameServer() {
  for (Client& client : clients_) close(client.socket);
  close(listener_);
}

int GameServer::Port() const {
  sockaddr_in address{};
  socklen_t size = sizeof(address);
  getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size);
  return ntohs(address.sin_port);
}

void GameServer::Run() {
  for (;;) {
    Clock::time_point now = Clock::now();
    int wait = -1;  // milliseconds
    std::vector<pollfd> sockets{{listener_, POLLIN, 0}};
    for (Client& client : clients_) {
      short events = client.answers.size() < kMostAnswers ? POLLIN : 0;
      if (client.IsDue(now)) {
        events |= POLLOUT;
      } else if (!client.answers.empty()) {
        auto left = std::chrono::ceil<std::chrono::milliseconds>(client.answers.front().due - now);
        wait = wait < 0 ? static_cast<int>(left.count()) : std::min(wait, static_cast<int>(left.count()));
      }
      sockets.push_back({client.socket, events, 0});
    }
    poll(sockets.data(), sockets.size(), wait);
    auto ready = sockets.begin() + 1;
    std::erase_if(clients_, [&](Client& client) {
      short events = (ready++)->revents;
      bool stays = (!(events & POLLOUT) || Write(client)) && (!(events & ~POLLOUT) || Read(client));
      if (!stays) close(client.socket);
      return !stays;
    });
    if (sockets[0].revents) Accept();
  }
}

void GameServer::Accept() {
  int socket = accept4(listener_, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
  if (socket >= 0) clients_.push_back({socket, {}, {}});
}

// Read and Write answer false when the connection is over.

bool GameServer::Read(Client& client) {
  uint8_t buffer[65536];
  ssize_t got = recv(client.socket, buffer, sizeof(buffer), 0);
  if (got < 0) return errno == EAGAIN || errno == EINTR;
  std::span<const uint8_t> bytes(buffer, static_cast<size_t>(got));
  while (auto message = client.frames.Next(bytes)) Reply(client, *message);
  return got > 0;
}

bool GameServer::Write(Client& client) {
  const Answer& answer = client.answers.front();
  size_t size = answer.isLast ? answer.bytes->size() / 2 : answer.bytes->size();
  ssize_t sent = send(client.socket, answer.bytes->data() + client.sent, size - client.sent, MSG_NOSIGNAL);
  if (sent < 0) return errno == EAGAIN || errno == EINTR;
  client.sent += static_cast<size_t>(sent);
  if (client.sent < size) return true;
  if (answer.isLast) return false;
  client.sent = 0;
  client.answers.pop_front();
  return true;
}

void GameServer::Reply(Client& client, std::span<const uint8_t> message) {
  engine::ByteReader reader(message);
  auto id = reader.Read<uint32_t>();
  if (!reader.Ok() || manner_.silent) return;
  std::string text(engine::AsText(message.subspan(reader.Position())));
  if (id == SignIn) {
    id = SignedIn;
    text = AnswerSignIn(text);
  }
  auto due =
      Clock::now() + std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(manner_.lateSeconds));
  if (manner_.damaged) {
    client.answers.push_back({due, Message(Unknown, text)});
    client.answers.push_back({due, Message(id, std::string_view(text).substr(0, text.size() / 2))});
  }
  client.answers.push_back({due, Message(id, text), ++client.count == manner_.goneAfter});
}
