// Stands between players of this machine and their host, as a bad line. Datagrams come DELAY to DELAY + JITTER
// milliseconds late, and so overtake each other; LOST of a hundred never come.
//
// relay HEARS TELLS [DELAY [JITTER [LOST]]]: hears a room announced to port HEARS, and announces it to port TELLS as
// its own. It ends when the host has been silent for a while. relay to PORT FRONT [DELAY [JITTER [LOST]]]: the host is
// a server at PORT, and its players take FRONT for it. It ends when nobody has spoken for some minutes.
#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <map>
#include <random>
#include <stdexcept>
#include <vector>

namespace {

using Clock = std::chrono::steady_clock;

sockaddr_in At(const char* address, int port) {
  sockaddr_in at{};
  at.sin_family = AF_INET;
  at.sin_port = htons(static_cast<uint16_t>(port));
  inet_pton(AF_INET, address, &at.sin_addr);
  return at;
}

int Open(const sockaddr_in& at) {
  int number = socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0), on = 1;
  // A port that the system chooses would be shared with another relay.
  if (at.sin_port != 0) setsockopt(number, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
  setsockopt(number, SOL_SOCKET, SO_BROADCAST, &on, sizeof on);
  if (number < 0 || bind(number, reinterpret_cast<const sockaddr*>(&at), sizeof at) != 0)
    throw std::runtime_error("no socket");
  return number;
}

struct Datagram {
  int from;  // a socket of the relay
  sockaddr_in to;
  std::vector<char> bytes;
};

}  // namespace

int main(int argc, char** argv) {
  const bool isServer = argc > 1 && std::strcmp(argv[1], "to") == 0;
  if (isServer) ++argv, --argc;
  if (argc < 3) return std::fprintf(stderr, "usage: relay HEARS TELLS [DELAY [JITTER [LOST]]]\n"), 2;
  auto number = [&](int i) { return i < argc ? std::atoi(argv[i]) : 0; };
  const int delay = number(3), jitter = number(4), lost = number(5);
  const sockaddr_in everybody = At("127.255.255.255", number(2));
  const int ears = isServer ? -1 : Open(At("127.255.255.255", number(1)));
  const int front = Open(isServer ? At("127.0.0.1", number(2)) : At("127.0.0.200", 0));
  sockaddr_in host = At("127.0.0.1", number(1));
  std::map<std::pair<uint32_t, uint16_t>, int> backs;  // a socket towards the host for each guest, by his address
  std::map<int, sockaddr_in> guests;                   // and the other way round
  std::multimap<Clock::time_point, Datagram> onTheirWay;
  std::minstd_rand chance(1);
  auto send = [&](Datagram datagram) {
    if (static_cast<int>(chance() % 100) < lost) return;
    auto late = std::chrono::milliseconds(
        delay + (jitter > 0 ? static_cast<int>(chance() % static_cast<unsigned>(jitter + 1)) : 0));
    onTheirWay.emplace(Clock::now() + late, std::move(datagram));
  };
  auto takeAll = [](int socket, auto use) {
    char bytes[65536];
    sockaddr_in from{};
    socklen_t size = sizeof from;
    ssize_t got;
    while ((got = recvfrom(socket, bytes, sizeof bytes, 0, reinterpret_cast<sockaddr*>(&from), &size)) >= 0)
      use(from, std::vector<char>(bytes, bytes + got));
  };

  const std::chrono::seconds kSilence(isServer ? 200 : 15), kMostLoading(120);
  for (auto heard = Clock::now() + kMostLoading; Clock::now() - heard < kSilence;) {
    std::vector<pollfd> ready{{ears, POLLIN, 0}, {front, POLLIN, 0}};
    for (auto& [back, guest] : guests) ready.push_back({back, POLLIN, 0});
    poll(ready.data(), ready.size(), onTheirWay.empty() ? 100 : 1);
    takeAll(ears, [&](const sockaddr_in& from, std::vector<char> bytes) {
      host = from, heard = Clock::now();
      onTheirWay.emplace(Clock::now(), Datagram{front, everybody, std::move(bytes)});
    });
    takeAll(front, [&](const sockaddr_in& from, std::vector<char> bytes) {
      if (isServer) heard = Clock::now();
      int& back = backs[{from.sin_addr.s_addr, from.sin_port}];
      if (back == 0) back = Open(At("127.0.0.200", 0)), guests[back] = from;
      send({back, host, std::move(bytes)});
    });
    for (auto& [back, guest] : guests)
      takeAll(back, [&](const sockaddr_in&, std::vector<char> bytes) { send({front, guest, std::move(bytes)}); });
    for (auto next = onTheirWay.begin(); next != onTheirWay.end() && next->first <= Clock::now();
         next = onTheirWay.begin()) {
      const Datagram& datagram = next->second;
      sendto(datagram.from, datagram.bytes.data(), datagram.bytes.size(), 0,
             reinterpret_cast<const sockaddr*>(&datagram.to), sizeof datagram.to);
      onTheirWay.erase(next);
    }
  }
}
