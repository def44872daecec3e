/*
 * Plays whole races between a host and guests over lines that delay and lose packets, and compares
 * what the ends saw and counted. Some tests step a LinkedRace or a LinkedBattle and read the
 * host's world beside the record that a guest would draw. Others do without the lines: they write
 * a NetState into bytes, or take the one a server left in its buffer, and look at what a client
 * makes of it when it is short or spoiled.
 */
#include <map>

#include "LinkedRace.h"

using namespace sim;

namespace {

class NetTest : public testing::Test {
 protected:
  static void SetUpTestSuite() { RaceSetup::Open(CONTENT_DIR); }
  static RaceSetup TwoPlayers() {
    RaceSetup setup;
    setup.karts = 4;
    setup.humans = 2;
    return setup;
  }
};

}  // namespace

TEST_F(NetTest, BothEndsAgreeOnTheRaceAndItsResult) {
  RaceSetup setup = TwoPlayers();
  setup.track = "kite_heights";  // upside down too
  setup.recordMode = RzRecordMode::Own;
  LinkedRace race(setup);
  std::map<VisEvtType, int> told;  // of the race and to the guest
  int startBoosts = 0;
  int steps = 0;
  // After the end the race goes on for 30 steps. Packets take up to 12, so the last states still
  // reach the guest, even if one is lost. The limit of 60 * 240 steps stops a race that does not
  // end.
  for (int after = 0; after < 30 && steps < 60 * 240; ++steps) {
    race.Step();
    after += race.server.World().state.over;
    const VisualRecord& record = race.guests[0].race.Look();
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
  EXPECT_EQ(told[VWE_RACE_START], 1);
  EXPECT_LE(startBoosts, 1);
  EXPECT_NEAR(told[VKE_START_NITRO], race.server.World().state.karts[1].counters.nitros, 3);
  // Equal counts mean that a combo whose packet was lost is told later, and that none is told
  // twice.
  EXPECT_EQ(told[VKE_COMBO], race.combosOfGuest);

  RzResultData host = race.server.Result(), guest = race.guests[0].race.Result();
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
  EXPECT_TRUE(race.guests[0].race.session->Replay());
}

// What a guest sees over a bad line: nobody jumps, whoever is beside him is there on the host, too, and his kart does
// what he does. One guest hears nothing for a second, and the race goes on before his eyes.
template <class Race>
static void ExpectFairRace(const char* course, int bytesDown) {
  SCOPED_TRACE(course);
  RaceSetup setup;
  setup.track = course;
  // With three humans a LinkedRace has the guests 1 and 2 beside its host, a LinkedBattle the
  // guests 0, 1 and 2. The loop looks at the first two of the list in either case.
  setup.humans = 3;
  Race race(setup);
  const World& host = race.Host();
  struct Eye {
    V3 place, step;
  };
  std::array<std::array<Eye, MAX_KART_CNT>, 2> eyes{};
  std::array<std::deque<std::array<V3, MAX_KART_CNT>>, 2> seen;
  std::array<std::deque<uint32_t>, 2> pressed;
  constexpr uint32_t kWheelAndBrake = kSteerMask | CTL_BRAKE;
  constexpr int kSeconds = 60;
  double wrong = 0;
  int compared = 0;
  for (int step = 0; step < 60 * kSeconds; ++step) {
    race.guests[1].isDeaf = step / 60 == 30;
    race.Step();
    for (size_t g = 0; g < 2; ++g) {
      World& world = race.guests[g].race.World();
      const VisualRecord& record = race.guests[g].race.Look();
      auto own = static_cast<size_t>(race.guests[g].kart);
      pressed[g].push_back(world.state.karts[own].applied & kWheelAndBrake);
      auto& places = seen[g].emplace_back();
      for (size_t k = 0; k < MAX_KART_CNT; ++k) {
        const engine::Vector3& at = record.karts[k].realPose.position;
        places[k] = world.state.karts[k].pos;
        // The new step is worked out from the old place before exchange puts the new one there.
        // What comes back is the sight of the step before.
        Eye before = std::exchange(eyes[g][k], {{at.x, at.y, at.z}, V3{at.x, at.y, at.z} - eyes[g][k].place});
        // A kart that is put back on the road jumps by right, whether it is the guest or the host
        // who has it respawning.
        if (host.state.time < 2 || world.state.karts[k].respawn > 0 || host.state.karts[k].respawn > 0) continue;
        // The change of motion is measured, not the speed: a kart that moves 0.5 and then 0.6 the
        // same way gives 0.1, while one that suddenly moves 3 gives 2.5 and fails.
        ASSERT_LT(Length(eyes[g][k].step - before.step), 2) << "guest " << own << ", kart " << k << ", step " << step;
      }
      if (host.state.time < 2) continue;
      if (g == 0 || step / 60 < 30) {
        // The host applies what the guest pressed some steps ago, so its wheel and brake have to
        // be among those of about the last 60 steps.
        uint32_t applied = host.state.karts[own].applied & kWheelAndBrake;
        ASSERT_TRUE(std::ranges::count(pressed[g], applied)) << "the computer drives for guest " << own;
      }
      // The moment of the guest at which the host is now.
      auto now = std::ranges::min_element(
          seen[g], {}, [&](const auto& moment) { return Length(moment[own] - host.state.karts[own].pos); });
      for (size_t k = 0; k < MAX_KART_CNT; ++k) {
        // Both ends are compared by distances to the guest's own kart, at the moment when he had
        // it where the host has it now, so the delay does not count. If another kart is 3 metres
        // to the side on the host and was 3.4 for the guest, 0.4 is added.
        V3 beside = host.state.karts[k].pos - host.state.karts[own].pos;
        if (k != own && Length(beside) < 10) wrong += Length((*now)[k] - (*now)[own] - beside), ++compared;
      }
      if (seen[g].size() > 60) seen[g].pop_front();
      if (pressed[g].size() > 60) pressed[g].pop_front();
    }
  }
  // An average over the neighbours. If no kart ever came within 10 metres, zero by zero is not a
  // number, and the check fails as well.
  EXPECT_LT(wrong / compared, 0.7) << "metres";
  EXPECT_LT(race.guests[0].bytesDown, bytesDown * kSeconds);
  EXPECT_LT(race.guests[0].bytesUp, 4'000 * kSeconds);
}
// Level, upside down, and on ice.
constexpr const char* kRoads[] = {"palm_bay", "kite_heights", "frost_fair"};
TEST_F(NetTest, ABadLineLeavesTheRaceFair) {
  for (const char* course : kRoads) ExpectFairRace<LinkedRace>(course, 35'000);
}
TEST_F(NetTest, ABadInternetLineLeavesTheRaceFair) {
  for (const char* course : kRoads) ExpectFairRace<LinkedBattle>(course, 20'000);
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
    uint8_t place[sizeof(V3)];
    std::memcpy(place, &server.World().state.karts[0].pos, sizeof place);
    // The kart's place is looked for by its bytes, so the test needs no offset into the packet.
    // Its first float is then replaced, by 3 or by 30 million.
    auto sent = std::search(server.net.begin(), server.net.begin() + size, place, std::end(place));
    ASSERT_NE(sent, server.net.begin() + size);
    std::memcpy(&*sent, &x, sizeof x);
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
  // Each limit has to let through more things than the one before, and the first at least one,
  // since the count starts from 0.
  for (size_t most : {600u, 800u, 1000u, 8000u}) {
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

// Over the internet each client gets a state of its own, which no router has to cut up, whatever goes on.
TEST_F(NetTest, AStateForOneClientIsSmall) {
  constexpr size_t kMost = 1190;
  RaceSetup setup;
  setup.humans = 2;
  setup.kind = MM_NET_SERVER;
  World server(setup.Read());
  setup.kind = MM_NET_CLIENT, setup.self = 1;
  World client(setup.Read());
  setup.self = 0;
  World other(setup.Read());
  std::array<uint32_t, MAX_KART_CNT> words;
  words.fill(kSteerStraight);
  for (int kart : {0, 1}) server.Manage(kart, true);
  while (server.state.time < 30) server.Step(kStep, words);

  // The last value is the kart for whose player the state is written. The world of player 0 has to
  // refuse it below.
  NetState state{server.state, {}, {}, 1};
  const Kart& own = server.state.karts[1];
  for (Thing& thing : state.race.things) thing = {.alive = true, .skill = 1, .place = own.place, .pos = own.pos};
  for (int i = 0; i < 24; ++i) state.race.things[i].pos.x += 5;  // the nearer ones come last
  for (uint32_t i = 0; i < kMostEvents; ++i) state.events.push_back({100 + i, Event(2, VisCrash{})});
  uint8_t bytes[4096];
  Out out(bytes, sizeof bytes);
  state.Write(server, kMost, out);
  EXPECT_LE(out.Size(), kMost);

  In in(bytes, out.Size());
  std::optional<NetState> read = NetState::Read(in, client);
  ASSERT_TRUE(read);
  EXPECT_TRUE(read->race.karts[1].pos == own.pos && read->race.karts[1].speed == own.speed) << "he drives on from here";
  for (int i = 0; i < MAX_KART_CNT; ++i) {
    const Kart &seen = read->race.karts[i], &truth = server.state.karts[i];
    EXPECT_TRUE(seen.pos == truth.pos) << i;
    EXPECT_EQ(seen.rank, truth.rank) << i;
    // A state may round speeds to one part in a hundred and headings to a little over one degree,
    // of which 0.9998 is the cosine. Places have to come through exactly.
    EXPECT_NEAR(seen.speed, truth.speed, truth.speed / 100) << i;
    EXPECT_GT(Dot(seen.heading, truth.heading), 0.9998f) << i;
  }
  EXPECT_GT(read->events.size(), 3);
  EXPECT_EQ(read->events[0].number, 100) << "the later ones follow once he has these";
  // Slot 5 was one of those moved aside. Read back, it holds a thing at the kart's own place, so
  // the nearer ones were written first.
  EXPECT_TRUE(read->race.things[5].alive && read->race.things[5].pos == own.pos);
  In again(bytes, out.Size());
  EXPECT_FALSE(NetState::Read(again, other)) << "it is not for him";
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
  for (int step = 0; step < 240; ++step) std::fill_n(server.net.begin(), 8, uint8_t{0}), server.session->Update(kStep);

  NetState state{server.World().state, {}, {}};
  uint32_t steps = 0;
  // Counts the client's steps for send, and zeroes the start of the buffer so that the next Update
  // does not read the same packet again.
  auto update = [&] {
    client.session->Update(kStep), ++steps;
    std::fill_n(client.net.begin(), 8, uint8_t{0});
  };
  // Writes a state with a higher step number and the count of the client's own updates, lays the
  // wrong float over four bytes of it and steps the client. A place of 0 leaves the packet whole.
  auto send = [&](size_t at = 0, float absurd = 0) {
    ++state.race.step;
    state.inputs[1].applied = steps;
    Out out(client.net.data(), client.net.size());
    state.Write(server.World(), 4000, out);
    if (at > 0) std::memcpy(&client.net[at], &absurd, sizeof absurd);
    update();
    return out.Size();
  };
  update();
  const Kart& kart = client.World().state.karts[1];
  // The wrong float is laid over each offset from 10 on, aligned or not, so the test need not know
  // where the fields lie. The first send gives the size.
  for (size_t at = 10, size = send(); at + sizeof(float) < size; ++at)
    for (float absurd : {1e30f, 9e6f, -9e6f}) {
      // A whole state comes first to undo the last damage, and the speed shows that it did. After
      // the damaged one, six steps without a packet let the kart run on with the wrong number.
      send();
      ASSERT_GT(kart.speed, 5);
      send(at, absurd);
      for (int step = 0; step < 6; ++step) update();
      ASSERT_TRUE(client.World().track.Reaches(kart.pos) && Abs(kart.speed) < kTopSpeed) << at << " " << absurd;
    }
}

// What the server alone decides arrives whole, also late in a race without an end.
TEST_F(NetTest, TheServerHasTheLastWord) {
  RaceSetup setup = TwoPlayers();
  setup.laps = 1000;
  LinkedRace race(setup);
  for (int step = 0; step < 60 * 8; ++step) race.Step();
  for (int i = 0; i < 4; ++i) {
    // Changed on the host alone, so the guest can learn of it just from packets. The distance
    // grows along with the lap, by 150 lap lengths, so that the two still fit.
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
    const Kart &truth = race.server.World().state.karts[i], &seen = race.guests[0].race.World().state.karts[i];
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
    // Waits up to a minute until the host has him in a drift with a driftTime above 0.3. The
    // assertion behind the loop makes sure that there is a drift to interrupt.
    for (int step = 0; step < 60 * 60 && !(kart.drift != 0 && kart.driftTime > 0.3f); ++step) race.Step();
    ASSERT_NE(kart.drift, 0);
    float before = kart.distance, wrongWay = 0;
    race.guests[0].isSilent = true;
    for (int step = 0; step < 180; ++step) race.Step(), wrongWay = Max(wrongWay, kart.wrongWay);
    EXPECT_EQ(wrongWay, 0);
    EXPECT_GT(kart.distance, before + 50);
    race.guests[0].isSilent = false;
    for (int step = 0; step < 120; ++step) race.Step();
  }
  race.guests[0].isSilent = true;
  // 14 seconds of silence are enough to be given up as lost, and the kart then has to be beyond
  // the edge of the road.
  for (int step = 0; step < 60 * 14; ++step) race.Step();
  EXPECT_TRUE(kart.lost);
  EXPECT_GT(Abs(kart.place.offset), race.server.World().track.GroundAt(kart.place).edgeRight) << "in the others' way";
}
