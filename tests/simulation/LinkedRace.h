// A host and his guests over bad lines, on which packets come late, get lost and overtake each other. The computer
// drives the guests' karts on their own sight of the race, so that all ends have something to agree on.
#pragma once

#include <algorithm>
#include <deque>

#include "HostedRace.h"

class LinkedRace {
 public:
  struct Line {
    int delay = 9, jitter = 3;  // steps each way
    int lost = 5;               // of a hundred packets
  };
  struct Guest {
    explicit Guest(const RaceSetup& setup) : race(setup), pilot(setup.Read()) {}
    HostedRace race;
    bool isSilent = false;  // nothing of his reaches the host
    bool isDeaf = false;    // nothing of the host's reaches him
    int bytesUp = 0, bytesDown = 0, packetsUp = 0, packetsDown = 0;

   private:
    friend LinkedRace;
    struct Packet {
      int due;
      std::vector<uint8_t> bytes;
    };
    sim::World pilot;
    std::vector<Packet> up, down;
  };

  // The setup's first human is the host.
  explicit LinkedRace(RaceSetup setup) : server((setup.kind = sim::MM_LAN_SERVER, setup)) {
    setup.kind = sim::MM_LAN_CLIENT;
    for (int i = 1; i < setup.humans; ++i) setup.self = static_cast<uint8_t>(i), guests.emplace_back(setup);
  }

  void Step() {
    ++now;
    StepHost();
    for (size_t i = 0; i < guests.size(); ++i) StepGuest(guests[i], static_cast<int>(i) + 1);
  }

  Line line;
  HostedRace server;
  std::deque<Guest> guests;
  int combosOfGuest = 0;  // of the first one, as the host counts them

 private:
  void Send(std::vector<Guest::Packet>& to, const uint8_t* bytes, size_t size) {
    if (chance.Below(100) >= line.lost)
      to.push_back({now + line.delay + (line.jitter > 0 ? chance.Below(line.jitter + 1) : 0), {bytes, bytes + size}});
  }

  void StepHost() {
    std::vector<uint8_t> arrived;
    uint8_t count = 0;
    for (size_t i = 0; i < guests.size(); ++i)
      std::erase_if(guests[i].up, [&](const Guest::Packet& packet) {
        if (packet.due > now) return false;
        arrived.insert(arrived.end(), {1, static_cast<uint8_t>(i + 1)});
        arrived.insert(arrived.end(), packet.bytes.begin(), packet.bytes.end());
        return ++count, true;
      });
    std::fill_n(server.net.begin(), 8192, uint8_t{0});
    server.net[1] = count;
    std::copy(arrived.begin(), arrived.end(), server.net.begin() + 2);
    server.World().Manage(0, true);  // the host's player is a computer, too
    int size = server.session->Update(sim::kStep);
    for (Guest& guest : guests)
      if (size >= 7 && !guest.isDeaf) {
        guest.bytesDown += size - 4, ++guest.packetsDown;
        Send(guest.down, server.net.data() + 4, static_cast<size_t>(size) - 4);
      }
    for (const sim::Event& event : server.World().events)
      combosOfGuest += event.kart == 1 && event.type == sim::VKE_COMBO;
    server.World().events.clear();
  }

  void StepGuest(Guest& guest, int index) {
    const Guest::Packet* newest = nullptr;
    for (const Guest::Packet& packet : guest.down)
      if (packet.due <= now) newest = &packet;
    HostedRace& race = guest.race;
    std::fill_n(race.net.begin(), 8192, uint8_t{0});
    if (newest) std::copy(newest->bytes.begin(), newest->bytes.end(), race.net.begin());
    std::erase_if(guest.down, [&](const Guest::Packet& packet) { return packet.due <= now; });

    sim::World& pilot = guest.pilot;
    pilot.state.karts[index] = race.World().state.karts[index];
    pilot.state.started = race.World().state.started;
    pilot.Manage(index, true);
    std::array<uint32_t, MAX_KART_CNT> idle;
    idle.fill(kSteerStraight);
    pilot.Step(sim::kStep, idle);
    pilot.events.clear();
    race.Press(pilot.state.karts[index].applied, index);

    int size = race.session->Update(sim::kStep);
    if (size >= 7 && race.net[0] > 0 && !guest.isSilent) {
      guest.bytesUp += race.net[0], ++guest.packetsUp;
      Send(guest.up, race.net.data() + 4, race.net[0]);
    }
  }

  sim::Pcg chance{7};
  int now = 0;
};
