#include <algorithm>
#include <map>

#include "HostedRace.h"

using namespace sim;

namespace {

// A host and a guest over a bad line: late, lossy and out of order. The computer drives the guest's kart on the guest's
// own sight of the race, so that both ends have something to agree on.
class LinkedRace {
 public:
  explicit LinkedRace(RaceSetup setup)
      : server((setup.kind = MM_LAN_SERVER, setup)),
        client((setup.kind = MM_LAN_CLIENT, setup.self = 1, setup)),
        pilot(setup.Read()) {}

  void Step() {
    ++now;
    StepHost();
    StepGuest();
  }

  HostedRace server, client;
  bool isGuestSilent = false;
  int corrections = 0, combosOfGuest = 0;  // the latter as the host counts them

 private:
  struct Packet {
    int due;
    std::vector<uint8_t> bytes;
  };

  void Send(std::vector<Packet>& line, const uint8_t* bytes, size_t size, bool isLossy) {
    if (isLossy && chance.Below(100) < 5) return;
    line.push_back({now + 9 + chance.Below(3) - (isLossy && chance.Below(10) == 0 ? 3 : 0), {bytes, bytes + size}});
  }

  void StepHost() {
    std::vector<uint8_t> arrived;
    uint8_t count = 0;
    std::erase_if(up, [&](const Packet& packet) {
      if (packet.due > now) return false;
      arrived.insert(arrived.end(), {1, 1});
      arrived.insert(arrived.end(), packet.bytes.begin(), packet.bytes.end());
      return ++count, true;
    });
    std::fill_n(server.net.begin(), 8192, uint8_t{0});
    server.net[1] = count;
    std::copy(arrived.begin(), arrived.end(), server.net.begin() + 2);
    server.World().Manage(0, true);  // the host's player is a computer, too
    int size = server.session->Update(kStep);
    if (size >= 7) Send(down, server.net.data() + 4, static_cast<size_t>(size) - 4, true);
    for (const Event& event : server.World().events) combosOfGuest += event.kart == 1 && event.type == VKE_COMBO;
    server.World().events.clear();
  }

  void StepGuest() {
    const Packet* newest = nullptr;
    for (const Packet& packet : down)
      if (packet.due <= now) newest = &packet;
    std::fill_n(client.net.begin(), 8192, uint8_t{0});
    if (newest) std::copy(newest->bytes.begin(), newest->bytes.end(), client.net.begin());
    std::erase_if(down, [&](const Packet& packet) { return packet.due <= now; });

    World& guest = client.World();
    pilot.state.karts[1] = guest.state.karts[1];
    pilot.state.started = guest.state.started;
    pilot.Manage(1, true);
    std::array<uint32_t, MAX_KART_CNT> idle;
    idle.fill(kSteerStraight);
    pilot.Step(kStep, idle);
    pilot.events.clear();
    client.Press(pilot.state.karts[1].applied, 1);

    V3 before = guest.state.karts[1].pos;
    int size = client.session->Update(kStep);
    if (size >= 7 && client.net[0] > 0 && !isGuestSilent) Send(up, client.net.data() + 4, client.net[0], false);
    V3 jump = guest.state.karts[1].pos - before - guest.state.karts[1].velocity * kStep;
    corrections += Length(jump) > 0.5f && guest.state.karts[1].respawn <= 0;
  }

  World pilot;
  std::vector<Packet> down, up;
  Pcg chance{7};
  int now = 0;
};

class NetTest : public testing::Test {
 protected:
  static void SetUpTestSuite() { RaceSetup::Open(CONTENT_DIR); }
  static RaceSetup TwoPlayers() {
    RaceSetup setup;
    setup.karts = 4;
    setup.humans = 2;
    return setup;
  }
  static RzResultData ResultOf(HostedRace& race) {
    RzResultData data;
    EXPECT_TRUE(race.session->Result());
    engine::ByteReader in(race.buffer);
    EXPECT_TRUE(data.ParseResultData(in));
    return data;
  }
};

}  // namespace

TEST_F(NetTest, BothEndsAgreeOnTheRaceAndItsResult) {
  RaceSetup setup = TwoPlayers();
  setup.recordMode = RzRecordMode::Own;
  LinkedRace race(setup);
  std::map<VisEvtType, int> told;  // of the race and to the guest
  int startBoosts = 0;
  int steps = 0;
  for (int after = 0; after < 30 && steps < 60 * 240; ++steps) {
    race.Step();
    after += race.server.World().state.over;
    const VisualRecord& record = race.client.Look();
    for (const VisEvent& event : record.events) {
      ++told[event.type];
      if (auto* finish = std::get_if<VisKartFinish>(&event.payload)) {
        EXPECT_EQ(finish->countdown == -1, finish->kart == 1) << "only the own finish closes the HUD";
      }
    }
    for (const VisKart& kart : record.karts) ASSERT_GE(kart.lapTime, 0) << "at step " << steps;
    for (const VisEvent& event : record.karts[1].events) {
      ++told[event.type];
      if (auto* nitro = std::get_if<VisStartNitro>(&event.payload))
        startBoosts += nitro->kind == NT_BeginEffectSmall || nitro->kind == NT_BeginEffectBig;
    }
  }
  ASSERT_TRUE(race.server.World().state.over);
  EXPECT_LT(race.corrections, steps / 50);
  EXPECT_EQ(told[VWE_RACE_START], 1);
  EXPECT_LE(startBoosts, 1);
  EXPECT_NEAR(told[VKE_START_NITRO], race.server.World().state.karts[1].counters.nitros, 3);
  EXPECT_EQ(told[VKE_COMBO], race.combosOfGuest);

  RzResultData host = ResultOf(race.server), guest = ResultOf(race.client);
  ASSERT_EQ(host.result.size(), guest.result.size());
  for (size_t i = 0; i < host.result.size(); ++i) {
    SCOPED_TRACE(i);
    const RzKartResult &a = host.result[i], &b = guest.result[i];
    EXPECT_EQ(a.is_finish_race, b.is_finish_race);
    EXPECT_EQ(a.kart_rank, b.kart_rank);
    EXPECT_NEAR(a.kart_race_time, b.kart_race_time, 0.5f);
    EXPECT_EQ(a.race_nitro_times, b.race_nitro_times);
    EXPECT_EQ(a.race_gold_num, b.race_gold_num);
    EXPECT_EQ(a.item_gold_num, b.item_gold_num);
    EXPECT_EQ(a.fault_times, b.fault_times);
    EXPECT_EQ(a.all_attack_count, b.all_attack_count);
    EXPECT_EQ(a.max_combo, b.max_combo);
    EXPECT_EQ(a.all_skill_results.size(), b.all_skill_results.size());
    EXPECT_EQ(a.hit_by_item_results.size(), b.hit_by_item_results.size());
  }
  EXPECT_TRUE(host.result[1].is_finish_race) << "the guest got round on what he saw";
  EXPECT_TRUE(race.client.session->Replay());
}

TEST_F(NetTest, PlacesOutOfAnyWorldAreRefused) {
  RaceSetup setup = TwoPlayers();
  setup.kind = MM_LAN_SERVER;
  HostedRace server(setup);
  setup.kind = MM_LAN_CLIENT, setup.self = 1;
  for (float x : {3.0f, 3e7f}) {
    HostedRace client(setup);
    int size = 0;
    while (size < 7) std::fill_n(server.net.begin(), 8, uint8_t{0}), size = server.session->Update(kStep);
    constexpr size_t kFirstPlace = 4 + 25;
    V3 truth = server.World().state.karts[0].pos, there;
    std::memcpy(&there, &server.net[kFirstPlace], sizeof there);
    ASSERT_EQ(there, truth);
    std::memcpy(&server.net[kFirstPlace], &x, sizeof x);
    std::copy_n(server.net.begin() + 4, size - 4, client.net.begin());
    client.session->Update(kStep);
    EXPECT_EQ(client.World().state.clock > kStep * 1.5f, x == 3) << "the whole state counts, or nothing of it";
  }
}

// Things on the road give way when a state has to be small. What is left of it is whole.
TEST_F(NetTest, AStateKeepsToItsLimit) {
  World world(TwoPlayers().Read());
  for (Thing& thing : world.state.things) thing.alive = true, thing.pos = world.state.karts[0].pos;
  std::ptrdiff_t before = 0;
  for (size_t most : {1600u, 2200u, 2800u, 8000u}) {
    uint8_t bytes[8192];
    Out out(bytes, sizeof bytes);
    NetState{world.state, {}, {}}.Write(world, most, out);
    EXPECT_LE(out.Size(), most);
    In in(bytes, out.Size());
    std::optional<NetState> state = NetState::Read(in, world);
    ASSERT_TRUE(state) << most;
    auto& things = state->race.things;
    auto there = std::count_if(std::begin(things), std::end(things), [](const Thing& thing) { return thing.alive; });
    EXPECT_GT(there, before) << most;
    before = there;
  }
  EXPECT_EQ(before, kMostThings);
}

TEST(Event, BelongsToARaceOrToAKart) {
  VisKartFinish finish{-1, 1};
  VisCombo combo{2, RzComboType::CT_Reset};
  EXPECT_TRUE(Event(-1, finish).IsWhole() && Event(1, combo).IsWhole());
  EXPECT_FALSE(Event(1, finish).IsWhole() || Event(-1, combo).IsWhole()) << "readers of the record lose their place";
}

// Whatever number a host sends for the guest's own kart, it stays in this world.
TEST_F(NetTest, AbsurdNumbersMoveNobodyFar) {
  RaceSetup setup = TwoPlayers();
  setup.skipCountDown = true;
  setup.kind = MM_LAN_SERVER;
  HostedRace server(setup);
  setup.kind = MM_LAN_CLIENT, setup.self = 1;
  HostedRace client(setup);
  std::vector<uint8_t> state;
  for (int step = 0; step < 240 || state.empty(); ++step) {
    std::fill_n(server.net.begin(), 8, uint8_t{0});
    int size = server.session->Update(kStep);
    state.clear();
    if (size >= 7) state.assign(server.net.begin() + 4, server.net.begin() + size);
  }
  uint8_t place[sizeof(V3)];
  std::memcpy(place, &server.World().state.karts[1].pos, sizeof place);
  size_t own = static_cast<size_t>(std::search(state.begin(), state.end(), place, std::end(place)) - state.begin());
  ASSERT_LT(own + 200, state.size());

  uint32_t steps = 0, number = 1000;
  auto send = [&](std::vector<uint8_t> bytes) {
    constexpr size_t kNumber = 4, kUsed = 5;  // of the state; and before the place, the step of the guest that it knows
    std::memcpy(&bytes[kNumber], &++number, sizeof number);
    std::memcpy(&bytes[own - kUsed], &steps, sizeof steps);
    std::copy(bytes.begin(), bytes.end(), client.net.begin());
    client.session->Update(kStep), ++steps;
    std::fill_n(client.net.begin(), 8, uint8_t{0});
  };
  client.session->Update(kStep), ++steps;
  const Kart& kart = client.World().state.karts[1];
  for (size_t at = own; at < own + 200; ++at)
    for (float absurd : {1e30f, 9e6f, -9e6f}) {
      send(state);
      ASSERT_GT(kart.speed, 5);
      std::vector<uint8_t> wrong = state;
      std::memcpy(&wrong[at], &absurd, sizeof absurd);
      send(wrong);
      for (int step = 0; step < 6; ++step) client.session->Update(kStep), ++steps;
      ASSERT_TRUE(client.World().track.Reaches(kart.pos) && Abs(kart.speed) < kTopSpeed) << at - own << " " << absurd;
    }
}

// What the server alone decides arrives whole, also late in a race without an end.
TEST_F(NetTest, TheServerHasTheLastWord) {
  RaceSetup setup = TwoPlayers();
  setup.laps = 1000;
  LinkedRace race(setup);
  for (int step = 0; step < 60 * 8; ++step) race.Step();
  for (int i = 0; i < 4; ++i) {
    Kart& kart = race.server.World().state.karts[i];
    kart.lap = 150;
    kart.distance += 150 * race.server.World().LapLength();
    kart.driftTotal = 77;
    kart.checks = 12;
    kart.robbed = true;
    kart.skillClick = 500;
    kart.charge = 0.25f;
  }
  for (int step = 0; step < 60; ++step) race.Step();
  for (int i = 0; i < 4; ++i) {
    const Kart &truth = race.server.World().state.karts[i], &seen = race.client.World().state.karts[i];
    EXPECT_EQ(seen.lap, 150) << i;
    EXPECT_EQ(seen.driftTotal, truth.driftTotal) << i;
    EXPECT_EQ(seen.checks, 12) << i;
    EXPECT_EQ(seen.robbed, truth.robbed) << i;
    EXPECT_NEAR(seen.skillClick, truth.skillClick, 0.5f) << i;
    EXPECT_NEAR(seen.charge, truth.charge, 0.1f) << i;
  }
}

// A driver who falls silent in the middle of a drift goes on along the road until he is back.
TEST_F(NetTest, WhoFallsSilentFollowsTheRoad) {
  LinkedRace race(TwoPlayers());
  const Kart& kart = race.server.World().state.karts[1];
  for (int drift = 0; drift < 6; ++drift) {
    SCOPED_TRACE(drift);
    for (int step = 0; step < 60 * 60 && !(kart.drift != 0 && kart.driftTime > 0.3f); ++step) race.Step();
    ASSERT_NE(kart.drift, 0);
    float before = kart.distance, wrongWay = 0;
    race.isGuestSilent = true;
    for (int step = 0; step < 180; ++step) race.Step(), wrongWay = Max(wrongWay, kart.wrongWay);
    EXPECT_EQ(wrongWay, 0);
    EXPECT_GT(kart.distance, before + 50);
    race.isGuestSilent = false;
    for (int step = 0; step < 120; ++step) race.Step();
  }
}
