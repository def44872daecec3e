// Players over bad lines, on which packets come late, get lost and overtake each other. The computer drives their karts
// on their own sight of the race, so that all ends have something to agree on.
#pragma once

#include <algorithm>
#include <deque>

#include "HostedRace.h"
#include "gameserver/Battle.h"

// Send notes for a packet the step at which it is due, and the packet lies in the guest's up or
// down queue until Arrived takes it out. The derived races move the clock on by one at the start
// of their Step, so a delay is a number of steps. Luck comes from a fixed seed, so the losses fall
// alike in each run.
class BadLines {
 public:
  struct Line {
    // With these numbers a packet is due 9 to 12 steps after it was sent. One sent at step 100 may
    // be due at 112 and its successor of step 101 at 110, which is how they overtake each other.
    int delay = 9, jitter = 3;  // steps each way
    int lost = 5;               // of a hundred packets
  };
  struct Packet {
    int due;
    std::vector<uint8_t> bytes;
  };
  struct Guest {
    explicit Guest(const RaceSetup& setup) : race(setup), kart(setup.self), pilot(setup.Read()) {}
    HostedRace race;
    int kart;
    bool isSilent = false;  // nothing of his reaches the host
    bool isDeaf = false;    // nothing of the host's reaches him
    int bytesUp = 0, bytesDown = 0, packetsUp = 0, packetsDown = 0;

   private:
    friend BadLines;
    sim::World pilot;
    std::vector<Packet> up, down;
  };
  Line line;
  std::deque<Guest> guests;
  std::function<void(std::vector<uint8_t>&)> damage;  // spoils copies of each packet, which arrive beside it

 protected:
  void SendUp(Guest& guest, std::span<const uint8_t> bytes) {
    // Counted before the line may lose the packet, and without the spoiled copies: the numbers
    // tell what was sent, not what arrived.
    if (!guest.isSilent) guest.bytesUp += static_cast<int>(bytes.size()), ++guest.packetsUp, Send(guest.up, bytes);
  }
  void SendDown(Guest& guest, std::span<const uint8_t> bytes) {
    if (!guest.isDeaf) guest.bytesDown += static_cast<int>(bytes.size()), ++guest.packetsDown, Send(guest.down, bytes);
  }
  std::vector<Packet> ArrivedUp(Guest& guest) { return Arrived(guest.up); }
  std::vector<Packet> ArrivedDown(Guest& guest) { return Arrived(guest.down); }

  // The guest's kart is copied from his own race into the pilot's world, the computer drives it
  // there for one step, and the controls it applied are pressed in his race. Where the trial step
  // took the kart does not matter, since the next call copies it anew.
  void Drive(Guest& guest) {
    sim::World &pilot = guest.pilot, &seen = guest.race.World();
    sim::Kart& kart = pilot.state.karts[guest.kart];
    kart = seen.state.karts[guest.kart];
    pilot.state.started = seen.state.started;
    pilot.Manage(guest.kart, true);
    std::array<uint32_t, MAX_KART_CNT> idle;
    idle.fill(kSteerStraight);
    pilot.Step(sim::kStep, idle);
    pilot.events.clear();
    guest.race.Press(kart.applied, guest.kart);
  }
  int now = 0;

 private:
  void Send(std::vector<Packet>& to, std::span<const uint8_t> bytes) {
    auto due = [&] { return now + line.delay + (line.jitter > 0 ? chance.Below(line.jitter + 1) : 0); };
    if (chance.Below(100) >= line.lost) to.push_back({due(), {bytes.begin(), bytes.end()}});
    for (int copies = damage ? 8 : 0; copies > 0; --copies) {
      to.push_back({due(), {bytes.begin(), bytes.end()}});
      damage(to.back().bytes);
    }
  }
  std::vector<Packet> Arrived(std::vector<Packet>& line) {
    std::vector<Packet> arrived;
    // Packets that are taken in the same step come out in the order of sending, so the last one is
    // the newest.
    std::erase_if(line, [&](Packet& packet) {
      if (packet.due > now) return false;
      return arrived.push_back(std::move(packet)), true;
    });
    return arrived;
  }
  sim::Pcg chance{7};
};

// A race on a local network: the setup's first human is the host.
class LinkedRace : public BadLines {
 public:
  // The kind is set before the server is made from the setup, which then serves for the guests.
  // They start at 1, since 0 is the host's own player.
  explicit LinkedRace(RaceSetup setup) : server((setup.kind = sim::MM_LAN_SERVER, setup)) {
    setup.kind = sim::MM_LAN_CLIENT;
    for (int i = 1; i < setup.humans; ++i) setup.self = static_cast<uint8_t>(i), guests.emplace_back(setup);
  }
  void Step() {
    ++now;
    StepHost();
    for (Guest& guest : guests) StepGuest(guest);
  }
  const sim::World& Host() { return server.World(); }

  HostedRace server;
  int combosOfGuest = 0;  // of the first one, as the host counts them

 private:
  void StepHost() {
    std::vector<uint8_t> arrived;
    uint8_t count = 0;
    for (Guest& guest : guests)
      for (const Packet& packet : ArrivedUp(guest)) {
        // Each packet gets two bytes in front, a 1 and the guest's kart. The block starts behind
        // the first two bytes of the buffer, the second of which is the count.
        arrived.insert(arrived.end(), {1, static_cast<uint8_t>(guest.kart)});
        arrived.insert(arrived.end(), packet.bytes.begin(), packet.bytes.end());
        ++count;
      }
    // Update reads its input from the buffer in which it leaves its output, so the last output has
    // to go first.
    std::fill_n(server.net.begin(), 8192, uint8_t{0});
    server.net[1] = count;
    std::copy(arrived.begin(), arrived.end(), server.net.begin() + 2);
    server.World().Manage(0, true);  // the host's player is a computer, too
    int size = server.session->Update(sim::kStep);
    for (Guest& guest : guests)
      if (size >= 7) SendDown(guest, {server.net.data() + 4, static_cast<size_t>(size) - 4});
    for (const sim::Event& event : server.World().events)
      combosOfGuest += event.kart == 1 && event.type == sim::VKE_COMBO;
    server.World().events.clear();
  }

  void StepGuest(Guest& guest) {
    HostedRace& race = guest.race;
    std::fill_n(race.net.begin(), 8192, uint8_t{0});
    std::vector<Packet> arrived = ArrivedDown(guest);
    // The buffer holds one state. Of several that arrive together the one sent last is taken; with
    // none it stays zeroed.
    if (!arrived.empty()) std::copy(arrived.back().bytes.begin(), arrived.back().bytes.end(), race.net.begin());
    Drive(guest);
    int size = race.session->Update(sim::kStep);
    if (size >= 7 && race.net[0] > 0) SendUp(guest, {race.net.data() + 4, race.net[0]});
  }
};

// A race over the internet: all of the setup's humans are guests of a battle server.
class LinkedBattle : public BadLines {
 public:
  static constexpr uint32_t kNumber = 17;

  // The battle knows a guest by the port that EndOf makes from his kart, and the same number finds
  // him in the list, so guests have to be added in the order of their karts.
  explicit LinkedBattle(RaceSetup setup)
      : battle(kNumber, (setup.kind = sim::MM_NET_SERVER, setup.Read()),
               [this](const Battle::End& to, std::span<const uint8_t> datagram) {
                 longest = std::max(longest, datagram.size());
                 SendDown(guests.at(to.port), datagram);
               }) {
    setup.kind = sim::MM_NET_CLIENT;
    for (int i = 0; i < setup.humans; ++i) setup.self = static_cast<uint8_t>(i), guests.emplace_back(setup);
  }
  void Step() {
    ++now;
    UdpPKG_CS packet;
    for (Guest& guest : guests)
      for (const Packet& arrived : ArrivedUp(guest))
        if (packet.unpack(arrived.bytes)) battle.Receive(guest.kart, EndOf(guest), packet);
    battle.Step();
    for (Guest& guest : guests) StepGuest(guest);
  }
  const sim::World& Host() { return battle.World(); }
  static Battle::End EndOf(const Guest& guest) { return {1, static_cast<uint16_t>(guest.kart)}; }

  Battle battle;
  size_t longest = 0;  // bytes of a datagram to the guests

 private:
  // What a game does with its line, without its pictures.
  void StepGuest(Guest& guest) {
    HostedRace& race = guest.race;
    auto send = [&](UdpPKG_ID id) { packet_.pkgId = id, SendUp(guest, packet_.pack()); };
    UdpPKG_SC heard;
    for (const Packet& arrived : ArrivedDown(guest)) {
      if (!heard.unpack(arrived.bytes) || heard.world_id != kNumber) continue;
      // Each countdown that arrives is answered, also a repeated one, in case the first answer was
      // lost. States are dropped until one was heard.
      if (heard.pkgId == UdpPKG_ID::UPI_SC_StartCountDown)
        isStarted_[guest.kart] = true, send(UdpPKG_ID::UPI_CS_StartCountDownRsp);
      if (heard.pkgId != UdpPKG_ID::UPI_SC_StateUpdate || !isStarted_[guest.kart]) continue;
      std::ranges::copy(heard.bodyStateUpdate.buff, race.net.begin());
      race.session->ReceiveFromServer();
    }
    if (!isStarted_[guest.kart]) {
      // Asked again at steps 1, 31, 61 and so on until the countdown is heard, since a request may
      // get lost.
      if (now % 30 == 1) send(UdpPKG_ID::UPI_CS_Connect);
      return;
    }
    Drive(guest);
    race.session->Update(sim::kStep);
    while (int size = race.session->SendToServer()) {
      packet_.bodyInput.buff.assign(race.net.begin(), race.net.begin() + size);
      send(UdpPKG_ID::UPI_CS_Input);
    }
  }
  UdpPKG_CS packet_;
  bool isStarted_[MAX_KART_CNT] = {};
};
