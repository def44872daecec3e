/*
 * Serves game clients over TCP and races over UDP in a single thread. Run polls the listener, the
 * datagram socket and all clients, then handles what is ready and takes the race steps that are
 * due. A client's bytes become messages in Read, Reply decides whether the sign-in, the races or a
 * plain echo answers them, and Answer queues the result until it is due and Write can send it.
 * Races answer through the same queues, so a message from one client can add answers for others.
 */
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

using nlohmann::json;

namespace {

// A message is an id, low byte first, and a JSON text. The answer to a sign-in has the next id. Those of Matches are
// about races; the server sends all others back as they are.
enum MessageId : uint32_t { SignIn = 1, SignedIn = 2, Unknown = 0x7FFFFFFF };

constexpr size_t kMostAnswers = 1000;  // answers that one client may leave unread before he is heard again
constexpr size_t kMostUnread = 50000;  // with what others in his room cause; who leaves more has gone
constexpr size_t kLongestName = 100;   // bytes; the answer repeats the name, and has to have room for it

SharedBytes Message(uint32_t id, std::string_view text) {
  engine::ByteWriter message;
  message.Write(id);
  message.WriteBytes(engine::AsBytes(text));
  return MakeFrame(message.Written());
}

// Parsing does not throw: a broken text gives a value that is no object, and so ends in a refusal
// like a missing, empty or overlong name. The name is stored with the client either way, so a
// failed sign-in also signs him out.
std::string AnswerSignIn(std::string_view text, std::string& name) {
  json request = json::parse(text, nullptr, false);
  json account = request.is_object() ? request.value("account", json()) : json();
  name = account.is_string() ? account.get<std::string>() : "";
  if (name.size() > kLongestName) name.clear();
  if (name.empty()) account = nullptr;
  std::printf("sign-in: %s\n", account.dump().c_str());
  return json{{"ok", !name.empty()}, {"account", account}}.dump();
}

// Rounds up, because poll counts whole milliseconds: 0.3 ms cut down to 0 would keep the loop
// spinning until the time has come. What is already past gives 0, not a negative number, which
// poll takes for no limit.
int MillisecondsTo(std::chrono::steady_clock::time_point then, std::chrono::steady_clock::time_point now) {
  return std::max(0, static_cast<int>(std::chrono::ceil<std::chrono::milliseconds>(then - now).count()));
}

int Listen(int port) {
  int opened = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0), on = 1;
  // Lets a restarted server take the port while old connections still linger in the system.
  setsockopt(opened, SOL_SOCKET, SO_REUSEADDR, &on, sizeof(on));
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(static_cast<uint16_t>(port));
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  bool isOpen = bind(opened, reinterpret_cast<sockaddr*>(&address), sizeof(address)) == 0;
  if (isOpen && listen(opened, 64) == 0) return opened;
  // The text is taken before close, which may change errno.
  std::string problem = std::strerror(errno);
  close(opened);
  throw std::runtime_error("port " + std::to_string(port) + ": " + problem);
}

}  // namespace

// Members are initialized in the order of their declaration: the listener has to be open before
// Port can ask the system for its number, which the datagram socket and, by default, the players'
// races then share.
GameServer::GameServer(int port, Races races, Manner manner)
    : manner_(manner),
      listener_(Listen(port)),
      battleLine_({INADDR_LOOPBACK, static_cast<uint16_t>(Port())}),
      matches_(
          races.port > 0 ? races.port : Port(), races.laps,
          [this](const Battle::End& to, std::span<const uint8_t> datagram) { battleLine_.Send(datagram, to); },
          [this](int player, uint32_t id, const json& content) {
            for (Client& client : clients_)
              if (client.number == player) Answer(client, id, content.dump());
          }) {}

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
    if (!matches_.IsIdle()) wait = MillisecondsTo(nextStep_, now);
    // The two fixed sockets come first and the clients follow in list order; the walk below relies
    // on this to match each client with his result.
    std::vector<pollfd> sockets{{listener_, POLLIN, 0}, {battleLine_.Descriptor(), POLLIN, 0}};
    for (Client& client : clients_) {
      // Whoever has 1000 answers waiting is not read until he takes some, so he cannot make the
      // queue grow by his own requests.
      short events = client.answers.size() < kMostAnswers ? POLLIN : 0;
      if (client.IsDue(now)) {
        events |= POLLOUT;
      } else if (!client.answers.empty()) {
        int left = MillisecondsTo(client.answers.front().due, now);
        wait = wait < 0 ? left : std::min(wait, left);
      }
      sockets.push_back({client.socket, events, 0});
    }
    poll(sockets.data(), sockets.size(), wait);
    std::vector<int> left;
    auto ready = sockets.begin() + 2;
    std::erase_if(clients_, [&](Client& client) {
      // Poll also reports hang-ups and errors that were not asked for. They lead to Read as well,
      // where recv finds out that the connection is over.
      short events = (ready++)->revents;
      bool stays = client.answers.size() <= kMostUnread && (!(events & POLLOUT) || Write(client)) &&
                   (!(events & ~POLLOUT) || Read(client));
      if (!stays) close(client.socket), left.push_back(client.number);
      return !stays;
    });
    // Leaving makes answers for the others in the room, so it waits until the list of clients is
    // settled.
    for (int player : left) matches_.TakeOut(player);
    // New clients come in only now, as they had no entry in the polled sockets.
    if (sockets[0].revents) Accept();
    if (sockets[1].revents) TakeDatagrams();
    StepRaces();
  }
}

void GameServer::TakeDatagrams() {
  uint8_t buffer[kLongestDatagram];
  Battle::End from;
  while (auto datagram = battleLine_.Receive(buffer, from)) matches_.Receive(from, *datagram);
}

void GameServer::StepRaces() {
  constexpr auto kStep = std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(sim::kStep));
  constexpr std::chrono::seconds kMostOwed(1);  // a machine that slept does not make up for the night
  const Clock::time_point now = Clock::now();
  // While nothing runs, the clock is held at now, so a new race owes no steps for the idle time.
  if (matches_.IsIdle() || now - nextStep_ > kMostOwed) nextStep_ = now;
  // Catches up on small delays: at 60 steps a second, a loop that comes 40 ms late takes three
  // steps and is then 10 ms ahead.
  for (; !matches_.IsIdle() && nextStep_ <= now; nextStep_ += kStep) matches_.Step();
}

void GameServer::Accept() {
  int socket = accept4(listener_, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
  // Clients are known by a running number from 1, since the system gives a closed socket's number
  // to the next one.
  if (socket >= 0) clients_.push_back({socket, ++number_, {}, {}});
}

// Read and Write answer false when the connection is over.

bool GameServer::Read(Client& client) {
  uint8_t buffer[65536];
  ssize_t got = recv(client.socket, buffer, sizeof(buffer), 0);
  // No bytes for now, or a signal, is no end; poll will report the socket again. An orderly close
  // shows as 0 bytes and ends the connection at the last line.
  if (got < 0) return errno == EAGAIN || errno == EINTR;
  std::span<const uint8_t> bytes(buffer, static_cast<size_t>(got));
  while (auto message = client.frames.Next(bytes)) Reply(client, *message);
  return got > 0;
}

bool GameServer::Write(Client& client) {
  const Waiting& answer = client.answers.front();
  // The last answer stops at half its size: of 200 bytes, 100 go out, and then the false below
  // closes the connection.
  size_t size = answer.isLast ? answer.bytes->size() / 2 : answer.bytes->size();
  ssize_t sent = send(client.socket, answer.bytes->data() + client.sent, size - client.sent, MSG_NOSIGNAL);
  if (sent < 0) return errno == EAGAIN || errno == EINTR;
  client.sent += static_cast<size_t>(sent);
  // The system may take only a part. The position stays with the client, and the next call goes on
  // from there.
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
    text = AnswerSignIn(text, client.account);
    return Answer(client, SignedIn, text);
  }
  json content = json::parse(text, nullptr, false);
  if (content.is_object()) content.emplace("playerName", client.account);  // unless he tells another one
  // Before a sign-in, messages about races are sent back like all others. The echo uses the text
  // as it came, not the content with the added name.
  bool isOfRaces = !client.account.empty() && matches_.Hear(client.number, id, content);
  if (!isOfRaces) Answer(client, id, text);
}

void GameServer::Answer(Client& client, uint32_t id, const std::string& text) {
  auto due =
      Clock::now() + std::chrono::duration_cast<Clock::duration>(std::chrono::duration<double>(manner_.lateSeconds));
  if (manner_.damaged) {
    client.answers.push_back({due, Message(Unknown, text)});
    client.answers.push_back({due, Message(id, std::string_view(text).substr(0, text.size() / 2))});
  }
  // The delay is the same for all answers, so the queue stays ordered by time and only its front
  // needs checking. The count starts at 1, so a goneAfter of 0 never matches; the damaged extras
  // are not counted.
  client.answers.push_back({due, Message(id, text), ++client.count == manner_.goneAfter});
}
