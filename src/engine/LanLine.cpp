#include "engine/LanLine.h"

#include <arpa/inet.h>
#include <enet/enet.h>
#include <fcntl.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <cstring>
#include <map>
#include <mutex>
#include <stdexcept>
#include <thread>
#include <utility>

namespace engine {

namespace {

using Clock = std::chrono::steady_clock;
enum Channel : uint8_t { Reliable, Newest, ChannelCount };
constexpr int kTick = 10;  // milliseconds between two looks at what has to be sent again
// A connection that says nothing for so many milliseconds has ended.
constexpr enet_uint32 kSilence = 10'000;
constexpr std::chrono::milliseconds kPingPause(500);
constexpr size_t kMostWaiting = 4 << 20;  // bytes that wait for Take
constexpr int kMostAtOnce = 1000;         // events, before others get the lock

// Addresses here have the order of the network.
in_addr_t OwnAddress() {
  const char* text = std::getenv("RONDEL_LAN");
  in_addr address{};
  if (text && *text && inet_pton(AF_INET, text, &address) != 1)
    throw std::runtime_error(std::string("RONDEL_LAN is no address: ") + text);
  return address.s_addr;  // 0: any
}

// Where everybody hears it: in the network of this address, or without one in all that the device is part of.
std::vector<in_addr_t> AddressesOfAll(in_addr_t own) {
  std::vector<in_addr_t> found;
  ifaddrs* first = nullptr;
  if (getifaddrs(&first) != 0) return found;
  for (const ifaddrs* card = first; card; card = card->ifa_next) {
    if (!card->ifa_addr || !card->ifa_netmask || card->ifa_addr->sa_family != AF_INET || !(card->ifa_flags & IFF_UP))
      continue;
    auto number = [](const sockaddr* address) {
      return reinterpret_cast<const sockaddr_in*>(address)->sin_addr.s_addr;
    };
    in_addr_t address = number(card->ifa_addr), mask = number(card->ifa_netmask);
    bool isPart = own != 0 ? (own & mask) == (address & mask) : (card->ifa_flags & IFF_BROADCAST) != 0;
    if (isPart) found.push_back(address | ~mask);
  }
  freeifaddrs(first);
  return found;
}

struct Descriptor {
  int number = -1;
  explicit Descriptor(int opened = -1) : number(opened) {}
  Descriptor(const Descriptor&) = delete;
  ~Descriptor() {
    if (number >= 0) close(number);
  }
};

class Line final : public LanLine {
 public:
  Line(int port, size_t mostConnections, bool isHost, size_t mostBytes) : own_(OwnAddress()), isHost_(isHost) {
    ENetAddress address{own_, static_cast<enet_uint16>(isHost ? port : 0)};
    host_ = enet_host_create(&address, mostConnections, ChannelCount, 0, 0);
    if (!host_) throw std::runtime_error("port " + std::to_string(port) + " is taken");
    host_->maximumPacketSize = mostBytes;
    fcntl(host_->socket, F_SETFD, FD_CLOEXEC);
    try {
      if (!isHost) HearAnnouncements(port);
    } catch (...) {
      enet_host_destroy(host_);
      throw;
    }
    thread_ = std::thread([this] { Serve(); });
  }
  ~Line() override {
    {
      std::lock_guard guard(lock_);
      ends_ = true;
    }
    Wake();
    thread_.join();
    for (auto& [connection, peer] : peers_) enet_peer_disconnect_now(peer, 0);
    enet_host_destroy(host_);
  }

  int Connect(const std::string& address, int port) override {
    ENetAddress to{0, static_cast<enet_uint16>(port)};
    if (inet_pton(AF_INET, address.c_str(), &to.host) != 1 || port < 1 || port > 65535) return 0;
    std::lock_guard guard(lock_);
    ENetPeer* peer = enet_host_connect(host_, &to, ChannelCount, 0);
    if (!peer) return 0;
    Wake();
    return Add(*peer);
  }

  bool Disconnect(int connection) override {
    std::lock_guard guard(lock_);
    auto found = peers_.find(connection);
    if (found == peers_.end()) return false;
    enet_peer_disconnect_later(found->second, 0);
    // One that was not up yet ends without an event.
    if (found->second->state == ENET_PEER_STATE_DISCONNECTED) {
      found->second->data = nullptr;
      peers_.erase(found), Keep({Heard::Kind::Disconnected, connection});
    }
    Wake();
    return true;
  }

  bool Send(int connection, std::span<const uint8_t> message, bool isReliable) override {
    std::lock_guard guard(lock_);
    auto found = peers_.find(connection);
    if (found == peers_.end()) return false;
    // Without the second flag the pieces of a long message would be sent reliably.
    ENetPacket* packet = enet_packet_create(
        message.data(), message.size(), isReliable ? ENET_PACKET_FLAG_RELIABLE : ENET_PACKET_FLAG_UNRELIABLE_FRAGMENT);
    if (!packet) return false;
    if (enet_peer_send(found->second, isReliable ? Reliable : Newest, packet) != 0)
      return enet_packet_destroy(packet), false;
    Wake();
    return true;
  }

  void Announce(Bytes message, int milliseconds, int port) override {
    std::lock_guard guard(lock_);
    announcement_ = std::move(message);
    pause_ = std::chrono::milliseconds(std::max(milliseconds, kTick));
    announcedTo_ = static_cast<enet_uint16>(port);
    nextAnnouncement_ = Clock::now();
    Wake();
  }

  std::vector<Heard> Take() override {
    std::lock_guard guard(lock_);
    waiting_ = 0;
    return std::exchange(heard_, {});
  }

 private:
  // Several programs of one machine hear the same announcements, so this is a socket beside that of the connection.
  void HearAnnouncements(int port) {
    ears_.number = socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    int on = 1;
    setsockopt(ears_.number, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(static_cast<uint16_t>(port));
    if (own_ != 0) {
      std::vector<in_addr_t> all = AddressesOfAll(own_);
      if (all.empty()) throw std::runtime_error("RONDEL_LAN is in no network of this machine");
      address.sin_addr.s_addr = all[0];
    }
    if (bind(ears_.number, reinterpret_cast<sockaddr*>(&address), sizeof address) != 0)
      throw std::runtime_error("port " + std::to_string(port) + " is taken: " + std::strerror(errno));
  }

  void Wake() { eventfd_write(wake_.number, 1); }
  int Add(ENetPeer& peer) {
    peer.data = reinterpret_cast<void*>(static_cast<intptr_t>(++lastConnection_));
    peers_[lastConnection_] = &peer;
    enet_peer_timeout(&peer, 0, kSilence, kSilence);
    return lastConnection_;
  }

  void Serve() {
    pollfd ready[] = {{host_->socket, POLLIN, 0}, {wake_.number, POLLIN, 0}, {ears_.number, POLLIN, 0}};
    while (true) {
      // Somebody who sends without end must neither keep the game from the lock nor this thread from the others.
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      poll(ready, std::size(ready), kTick);
      eventfd_t calls;
      eventfd_read(wake_.number, &calls);
      std::lock_guard guard(lock_);
      if (ends_) return;
      ENetEvent event;
      for (int turn = 0; turn < kMostAtOnce && enet_host_service(host_, &event, 0) > 0; ++turn) Hear(event);
      if (Clock::now() >= nextPing_) Ping();
      if (ears_.number >= 0) Listen();
      if (!announcement_.empty() && Clock::now() >= nextAnnouncement_) Shout();
    }
  }

  // What was lost is sent again after ever longer pauses. With nothing new in between, a line that was away for three
  // seconds would be given up before anything showed that it is back.
  void Ping() {
    nextPing_ = Clock::now() + kPingPause;
    for (auto& [connection, peer] : peers_) enet_peer_ping(peer);
  }

  void Hear(ENetEvent& event) {
    auto connection = static_cast<int>(reinterpret_cast<intptr_t>(event.peer->data));
    switch (event.type) {
      case ENET_EVENT_TYPE_CONNECT:
        if (!isHost_ && !peers_.contains(connection)) return enet_peer_disconnect_now(event.peer, 0);  // a stranger
        if (connection == 0) connection = Add(*event.peer);
        // By default messages that are not sent reliably are dropped on purpose as soon as the line grows slower.
        enet_peer_throttle_configure(event.peer, ENET_PEER_PACKET_THROTTLE_INTERVAL, ENET_PEER_PACKET_THROTTLE_SCALE,
                                     0);
        return Keep({Heard::Kind::Connected, connection});
      case ENET_EVENT_TYPE_DISCONNECT:
        event.peer->data = nullptr;
        if (peers_.erase(connection) != 0) Keep({Heard::Kind::Disconnected, connection});
        return;
      case ENET_EVENT_TYPE_RECEIVE: {
        const ENetPacket& packet = *event.packet;
        if (waiting_ + packet.dataLength <= kMostWaiting)
          Keep({Heard::Kind::Message, connection, Bytes(packet.data, packet.data + packet.dataLength)});
        else if (event.channelID == Reliable)  // it would miss something for good
          enet_peer_disconnect(event.peer, 0);
        return enet_packet_destroy(event.packet);
      }
      default: return;
    }
  }
  void Keep(Heard heard) {
    waiting_ += sizeof heard + heard.bytes.size();
    heard_.push_back(std::move(heard));
  }

  void Listen() {
    uint8_t bytes[64];
    sockaddr_in from{};
    socklen_t size = sizeof from;
    for (int turn = 0; turn < 100; ++turn) {
      ssize_t got = recvfrom(ears_.number, bytes, sizeof bytes, 0, reinterpret_cast<sockaddr*>(&from), &size);
      if (got < 0) return;
      if (waiting_ > kMostWaiting) continue;
      char address[INET_ADDRSTRLEN];
      inet_ntop(AF_INET, &from.sin_addr, address, sizeof address);
      Keep({Heard::Kind::Announcement, 0, Bytes(bytes, bytes + got), address, ntohs(from.sin_port)});
    }
  }

  void Shout() {
    nextAnnouncement_ = Clock::now() + pause_;
    ENetBuffer message{announcement_.data(), announcement_.size()};
    // Asked for anew each time: a device may join a network while its room is open.
    for (in_addr_t all : AddressesOfAll(own_)) {
      ENetAddress to{all, announcedTo_};
      enet_socket_send(host_->socket, &to, &message, 1);
    }
  }

  in_addr_t own_;
  bool isHost_;
  Descriptor wake_{eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC)}, ears_;
  std::mutex lock_;  // for everything below, the host included
  ENetHost* host_ = nullptr;
  std::map<int, ENetPeer*> peers_;
  int lastConnection_ = 0;
  std::vector<Heard> heard_;
  size_t waiting_ = 0;
  Bytes announcement_;
  std::chrono::milliseconds pause_{};
  enet_uint16 announcedTo_ = 0;
  Clock::time_point nextAnnouncement_, nextPing_;
  bool ends_ = false;
  std::thread thread_;
};

}  // namespace

std::unique_ptr<LanLine> LanLine::OpenHost(int port, int mostConnections, size_t mostBytes) {
  return std::make_unique<Line>(port, static_cast<size_t>(mostConnections), true, mostBytes);
}
std::unique_ptr<LanLine> LanLine::OpenClient(int port, size_t mostBytes) {
  return std::make_unique<Line>(port, 1, false, mostBytes);
}

}  // namespace engine
