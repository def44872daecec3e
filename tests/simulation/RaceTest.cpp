/*
 * Drives single worlds and whole sessions step by step, without a line between them, and checks
 * what comes out: records, the state of the karts, a replay, or a refusal. Tests that need a
 * certain place or moment reach into the state between two steps, through references that go on
 * showing the live world. Those with a session read by Look what a game would get, while those
 * with a bare World call Step themselves. A recording made by one race goes into the setup of the
 * next, so the replay tests compare two worlds.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <cstdlib>
#include <map>
#include <set>

#include "HostedRace.h"

using namespace sim;

namespace {

class RaceTest : public testing::Test {
 protected:
  static void SetUpTestSuite() { RaceSetup::Open(CONTENT_DIR); }
};

}  // namespace

// Every record of a whole race reads to its end, and tells the story that the game counts on.
TEST_F(RaceTest, RecordsTellTheWholeRace) {
  // Gathered over all four races: an event has to turn up in one of them, not in each.
  std::set<VisEvtType> kartEvents, raceEvents;
  for (int number = 0; number < 4; ++number) {
    RaceSetup setup;
    setup.seed = static_cast<uint32_t>(number + 1);
    setup.mode = number == 3 ? IGM_Speed : IGM_Item;
    setup.humans = number == 1 ? 1 : 0;
    HostedRace race(setup);
    std::vector<float> finished(8, -1);
    std::vector<int> laps(8, 0);
    bool over = false;
    for (int step = 0; step < 60 * 260 && !over; ++step) {
      // Computer drivers seldom fall, so the player asks to be put back.
      if (setup.humans && (step == 900 || step == 901)) race.Press(kSteerStraight | (step == 900 ? CTL_RESPAWN : 0u));
      race.session->Update(kStep);
      // A record is taken at steps 9, 19, 29 and so on, so it has to hold the events of ten steps,
      // or the end of the race could be missed.
      if (step % 10 != 9) continue;
      const VisualRecord& record = race.Look();
      std::set<int> ranks;
      for (size_t i = 0; i < 8; ++i) {
        const VisKart& kart = record.karts[i];
        // A set drops doubles, so it equals 1 to 8 below only if no two karts share a rank.
        ranks.insert(kart.kartRank);
        for (const VisEvent& event : kart.events) kartEvents.insert(event.type);
        EXPECT_TRUE(kart.cur_lap == laps[i] || kart.lapTime == 0) << "the first record of a lap";
        laps[i] = kart.cur_lap;
        // The stored time stays at -1 until a record shows 3 laps. The check comes before the
        // value is stored, so it compares with an earlier record.
        EXPECT_TRUE(finished[i] < 0 || kart.raceTime == finished[i]) << "a finished kart's time stands still";
        if (kart.cur_lap == 3) finished[i] = kart.raceTime;
        EXPECT_TRUE(kart.kartToolId == 0 || kart.kartToolNum >= 1);
      }
      EXPECT_EQ(ranks, (std::set<int>{1, 2, 3, 4, 5, 6, 7, 8}));
      for (const VisEvent& event : record.events) {
        raceEvents.insert(event.type);
        over |= event.type == VWE_RACE_FINISH;
      }
    }
    EXPECT_TRUE(over);
  }
  for (VisEvtType event : {VWE_RACE_START, VWE_KART_FINISH, VWE_TOOL_HIT})
    EXPECT_TRUE(raceEvents.contains(event)) << static_cast<int>(event);
  for (VisEvtType event : {VKE_START_NITRO, VKE_CRASH_WALL, VKE_USE_ITEM, VKE_SLOW_ROT, VKE_STOP_ROT, VKE_TOOL_EVENT,
                           VKE_RESPAWN_EVENT, VKE_COMBO})
    EXPECT_TRUE(kartEvents.contains(event)) << static_cast<int>(event);
}

// What no table of ours asks for, and others may.
TEST_F(RaceTest, RecordsKnowWhatRacesSeldomShow) {
  RaceSetup setup;
  setup.karts = setup.humans = 1;
  setup.skipCountDown = true;
  WorldDesc desc = setup.Read();
  // A boost pad on an anti-gravity road, which holds the kart there, too.
  for (Section& section : desc.track.roads[0].sections) section.surface = kAntiGravity;
  // The pad lies from 20 to 80 along the road and 4 to either side, so the kart that is put at 40
  // in the middle is on it.
  desc.track.pads = {{0, kBoostPad, 20, 80, -4, 4}};
  World world(std::move(desc));
  uint32_t words[MAX_KART_CNT] = {kSteerStraight};
  while (!world.state.started) world.Step(kStep, words);
  world.Put(0, world.track.Find(world.track.PointAt(0, 40, 0)));
  world.Begin(0, Spell::Confuse, 3, 0, TET_TOOL15_CHAOS);
  // What the start and the spell told is dropped, so that the record holds the three pushes alone.
  world.events.clear();
  // Three pushes make four events: the second NT_Combo running is followed by a VisCombo that
  // counts 2.
  for (RzNitroType kind : {NT_SkillDebuff, NT_Combo, NT_Combo}) world.Push(0, kind, 1, 120);

  std::vector<uint8_t> buffer(1 << 20);
  Out out(buffer.data(), buffer.size());
  VisualWriter().Write(world, out, 1);
  VisualRecord record;
  ASSERT_EQ(record.Decode(buffer, 1), "");
  const VisKart& kart = record.karts[0];
  constexpr uint32_t kShown = KS_ANTI_GRAVITY | KS_MIRROR_CAMERA;
  EXPECT_EQ(kart.kart_status & kShown, kShown);
  ASSERT_EQ(kart.events.size(), 4u);
  EXPECT_EQ(kart.events[0].As<VisStartNitro>().kind, NT_SkillDebuff);
  EXPECT_EQ(kart.events[1].As<VisStartNitro>().kind, NT_Combo);
  EXPECT_EQ(kart.events[3].As<VisCombo>().reason, RzComboType::CT_ComboDonut);
  EXPECT_EQ(kart.events[3].As<VisCombo>().count, 2);
}

TEST_F(RaceTest, TheSameRaceTwiceIsTheSame) {
  auto run = [](uint32_t seed) {
    RaceSetup setup;
    setup.seed = seed;
    World world(setup.Read());
    uint32_t words[MAX_KART_CNT] = {100, 100, 100, 100, 100, 100, 100, 100};
    // 3600 steps with the same controls. Nothing but the seed differs between the runs, so unequal
    // hashes for one seed mean that something else, such as memory that was not set, gets into the
    // race.
    for (int i = 0; i < 60 * 60; ++i) world.Step(kStep, words), world.events.clear();
    return world.Hash();
  };
  uint64_t first = run(1);
  EXPECT_EQ(first, run(1));
  EXPECT_NE(first, run(2));
}

// A player who does nothing but steer gets round; the drift button pays.
TEST_F(RaceTest, DriftingPaysAndWallsForgive) {
  RaceSetup setup;
  setup.karts = setup.humans = 1;
  setup.skipCountDown = true;
  World world(setup.Read());
  uint32_t words[MAX_KART_CNT] = {100};
  auto drive = [&](float seconds, uint32_t word) {
    words[0] = word;
    for (int i = 0; i < static_cast<int>(seconds * 60); ++i) world.Step(kStep, words);
  };
  Kart& kart = world.state.karts[0];
  drive(4, 100);
  // A copy, while kart is a reference: this speed is the measure for what follows. The drift may
  // cost up to 15 percent of it, and half a second later the boost has to give more than 10
  // percent on top.
  float straight = kart.speed;
  EXPECT_GT(straight, 20);
  // To the tight end of the bay, at the outside of the road.
  world.Put(0, world.track.Find(world.track.PointAt(0, 455, -4)));
  drive(1.2f, 75 | CTL_JUMP | CTL_DRIFT_RIGHT);
  EXPECT_EQ(kart.drift, 1);
  EXPECT_TRUE(kart.blue);
  EXPECT_GT(kart.speed, straight * 0.85f);
  drive(0.5f, 100);
  EXPECT_GT(kart.speed, straight * 1.1f) << "the boost";
  drive(4, 100);  // into the wall, and along it
  EXPECT_GT(kart.speed, straight * 0.3f);
  EXPECT_LT(std::abs(kart.place.offset), 12);
}

// Two karts that touch a wall nearly alike leave it nearly alike.
TEST_F(RaceTest, SmallDifferencesStaySmall) {
  // Three seconds straight on, then a turn by 0.25 radians, some 14 degrees, plus the nudge, and
  // two seconds for the wall.
  auto brush = [](float nudge) {
    RaceSetup setup;
    setup.karts = setup.humans = 1;
    setup.skipCountDown = true;
    World world(setup.Read());
    uint32_t words[MAX_KART_CNT] = {100};
    for (int i = 0; i < 180; ++i) world.Step(kStep, words);
    Kart& kart = world.state.karts[0];
    kart.heading = kart.motion = Normal(Rotate(kart.heading, kart.up, 0.25f + nudge));
    for (int i = 0; i < 120; ++i) world.Step(kStep, words);
    return kart.pos;
  };
  V3 base = brush(0);
  // The limit grows with the nudge: 0.001 radians may make 0.4 metres after the wall, 0.002 may
  // make 0.8.
  for (float nudge : {0.0005f, 0.001f, 0.002f}) EXPECT_LT(Length(brush(nudge) - base), nudge * 400) << nudge;
}

// Walls and landings turn a kart at once, and the camera that hangs on it as fast as a player can follow.
TEST_F(RaceTest, TheCameraFollowsEvenly) {
  RaceSetup setup;
  setup.karts = setup.humans = 1;
  setup.skipCountDown = true;
  // Two turns on the spot, as a wall would make them, and for 0 a landing instead, for which the
  // kart is put on the road ahead of it.
  for (float degrees : {40.0f, 80.0f, 0.0f}) {
    SCOPED_TRACE(degrees);
    HostedRace race(setup);
    for (int step = 0; step < 180; ++step) race.session->Update(kStep);
    const Track& track = race.World().track;
    constexpr float kBeforeTheHarbour = 990;
    if (degrees == 0) race.World().Put(0, track.Find(track.PointAt(0, kBeforeTheHarbour, 0)));
    auto look = [&] {
      const engine::Quaternion q = race.Look().karts[0].realPose.rotation;
      return Forward({q.x, q.y, q.z, q.w});
    };
    V3 before = look();
    Kart& kart = race.World().state.karts[0];
    kart.heading = kart.motion = Rotate(kart.heading, kart.up, degrees * kDegToRad);
    float most = 0;
    for (int step = 0; step < 120; ++step) {
      race.session->Update(kStep);
      V3 now = look();
      most = Max(most, AngleAround(before, now, Normal(Cross(before, now))) * kRadToDeg);
      before = now;
    }
    // Degrees in one step. At less than 4 the turn by 80 takes more than 20 of the 120 steps; more
    // than 1 shows that there was something to follow.
    EXPECT_LT(most, 4);
    EXPECT_GT(most, 1);
    EXPECT_LT(Abs(AngleAround(before, kart.heading, kart.up)) * kRadToDeg, 10) << "and gets there";
  }
}

// There may be several pictures to a step.
TEST_F(RaceTest, AButtonThatIsLetGoBeforeTheNextStepWasPressed) {
  RaceSetup setup;
  setup.karts = setup.humans = 1;
  HostedRace race(setup);
  for (uint32_t button : {CTL_FORWARD_USE_ITEM, CTL_ROLE_SKILL, CTL_SPECIAL_SKILL}) {
    race.Press(kSteerStraight | button);
    // Let go before a step has run: the first Update still has to apply the button, and the second
    // must not.
    race.Press(kSteerStraight);
    race.session->Update(kStep);
    EXPECT_EQ(race.World().state.karts[0].applied, kSteerStraight | button);
    race.session->Update(kStep);
    EXPECT_EQ(race.World().state.karts[0].applied, kSteerStraight);
  }
}

// Springs stretch in the air, give way when the kart comes down, and rest again. Its shadow and its tyre prints, which
// lie where its wheels would touch, stay on the road.
TEST_F(RaceTest, WheelsSpring) {
  RaceSetup setup;
  setup.karts = setup.humans = 1;
  setup.skipCountDown = true;
  HostedRace race(setup);
  for (int step = 0; step < 180; ++step) race.session->Update(kStep);
  World& world = race.World();
  world.Put(0, world.track.Find(world.track.PointAt(0, 990, 0)));
  world.state.karts[0].speed = 50;
  float least = 0, most = 0, last = 1, highest = 0;
  for (int step = 0; step < 180; ++step) {
    race.session->Update(kStep);
    const VisKart kart = race.Look().karts[0];
    const Track::Ground road = world.track.GroundAt(world.state.karts[0].place);
    // The contact is given from the kart's own place, so the sum is a height in the world that can
    // be held against the road's.
    const float shadow = kart.logicPose.position.y + kart.wheels[WP_LF].contact.y;
    const float above = shadow - road.point.y;
    // On the ground a shadow too high or too low is wrong; in the air it may lie below the road
    // point under the kart, but not above it.
    highest = Max(highest, world.state.karts[0].grounded ? Abs(above) : above);
    last = kart.wheels[WP_LF].suspension;
    least = Min(least, last), most = Max(most, last);
  }
  EXPECT_GT(most, 0.05f);
  EXPECT_LT(least, -0.03f);
  EXPECT_NEAR(last, 0, 0.01f);
  EXPECT_LT(highest, 0.01f);
}

// From the grid on, upside down too, and with everything that happened to each kart.
TEST_F(RaceTest, AReplayFollowsTheRaceWithinFiveCentimetres) {
  RaceSetup setup;
  setup.track = "kite_heights";
  setup.karts = 4;
  setup.laps = 1;
  setup.recordMode = RzRecordMode::All;
  HostedRace race(setup);
  std::vector<std::array<V3, 4>> truth;
  std::map<std::pair<int, VisEvtType>, int> told, toldAgain;
  int flown = 0, flownAgain = 0;  // steps in long jumps
  while (!race.session->GetWorld()->state.over) {
    race.session->Update(kStep);
    RaceState& state = race.session->GetWorld()->state;
    flown += (state.karts[0].Status() & KS_LONGJUMP) != 0;
    // Kept from the start on, one entry for each step, so that the replay's time can be turned
    // into an index.
    if (state.started)
      truth.push_back({state.karts[0].pos, state.karts[1].pos, state.karts[2].pos, state.karts[3].pos});
    // An event of the race itself adds 0, which leaves an empty entry; erase_if takes those out
    // before the two maps are compared.
    for (const Event& event : race.World().events) told[{event.kart, event.type}] += event.kart >= 0;
    race.World().events.clear();
  }
  ASSERT_TRUE(race.session->Replay());
  In in(race.buffer.data(), race.buffer.size());
  // 13 bytes come before the play mode, then one more byte and four of size, so the recording
  // starts at byte 19.
  in.TakeBytes(2 + 4 + 4 + 1 + 2);
  EXPECT_EQ(in.Take<uint8_t>(), 1) << "play mode";
  in.Take<uint8_t>();
  auto size = static_cast<size_t>(in.Take<int32_t>());
  auto bytes = in.TakeBytes(size);
  EXPECT_LT(size, 900000u);

  setup.recordMode = RzRecordMode::None;
  setup.playMode = RzReplayMode::RM_Replay;
  setup.replay.assign(bytes.begin(), bytes.end());
  setup.skipCountDown = true;
  HostedRace replay(setup);
  ASSERT_TRUE(replay.session->GetWorld());
  RaceState& state = replay.session->GetWorld()->state;
  for (int i = 0; i < 4; ++i) EXPECT_EQ(state.karts[i].Status() & KS_NITRO, 0u) << "on the grid, kart " << i;
  float worst = 0, roughest = 0;
  std::array<V3, 4> off{}, before{};
  size_t at = 0;
  int finishes = 0;
  // Called before each step and once after the loop, so that neither what is told on the grid nor
  // what the last step tells is left out.
  auto listen = [&] {
    for (const Event& event : replay.World().events) {
      toldAgain[{event.kart, event.type}] += event.kart >= 0;
      finishes += event.type == VWE_KART_FINISH;
    }
    replay.World().events.clear();
  };
  while (!state.over) {
    listen();
    // Half a step is added to round to the nearest: a time of 59.98 steps becomes 60, not 59. At
    // the end of the list the index stands still.
    if (at + 1 < truth.size()) at = static_cast<size_t>(state.time / kStep + 0.5f);
    before = off;
    for (size_t i = 0; i < 4; ++i) {
      off[i] = state.karts[i].pos - truth[at][i];
      worst = Max(worst, Length(off[i]));
      // Compares the error with that of the step before. 0.04 to one side all the way passes, but
      // from 0.04 on one side to 0.04 on the other is 0.08 and fails, though each alone is within
      // the limit.
      roughest = Max(roughest, Length(off[i] - before[i]));
    }
    replay.session->Update(kStep);
    flownAgain += (state.karts[0].Status() & KS_LONGJUMP) != 0;
  }
  listen();  // to what the last step told
  EXPECT_GT(at, 2000u);
  EXPECT_LT(worst, 0.05f);
  EXPECT_LT(roughest, 0.05f) << "a kart that slides shakes";
  for (int i = 0; i < 4; ++i)
    EXPECT_NEAR(state.karts[i].finishTime, race.World().state.karts[i].finishTime, 0.001f) << "kart " << i;
  std::erase_if(told, [](auto& one) { return one.second == 0; });
  std::erase_if(toldAgain, [](auto& one) { return one.second == 0; });
  EXPECT_EQ(told, toldAgain);
  EXPECT_GT(flown, 30);
  EXPECT_NEAR(flownAgain, flown, 2);
  EXPECT_EQ(finishes, 4);
  const World& then = race.World();
  EXPECT_TRUE(std::ranges::equal(state.coins, then.state.coins)) << "other coins are gone";
  for (size_t i = 0; i < then.track.movers.size(); ++i) {
    const Mover& mover = then.track.movers[i];
    EXPECT_LT(Length(replay.World().MoverAt(mover, i) - then.MoverAt(mover, i)), 0.1f)
        << "what crosses the road, " << i;
  }
  const V3 end = state.karts[0].pos;
  for (int step = 0; step < 60; ++step) replay.session->Update(kStep);
  EXPECT_GT(Length(state.karts[0].pos - end), 10) << "behind the end of the recording the kart stands still";

  constexpr size_t kTime = 10, kPlace = 14;  // the first ones of the first kart
  for (auto [where, wrong] : {std::pair{kTime, NAN}, {kPlace, 1e8f}}) {
    RaceSetup damaged = setup;
    std::memcpy(&damaged.replay[where], &wrong, sizeof wrong);
    EXPECT_FALSE(HostedRace(damaged).session->GetWorld()) << where;
  }
}

TEST_F(RaceTest, AReplayAlsoDrivesBackwards) {
  RaceSetup setup;
  setup.karts = setup.humans = 1;
  setup.recordMode = RzRecordMode::Own;
  setup.skipCountDown = true;
  HostedRace race(setup);
  race.Press(kSteerStraight | CTL_BRAKE);
  for (int step = 0; step < 300; ++step) race.session->Update(kStep);
  const V3 end = race.World().state.karts[0].pos;
  setup.recordMode = RzRecordMode::None;
  setup.playMode = RzReplayMode::RM_Replay;
  setup.replay = RecordingOf(race);
  HostedRace replay(setup);
  const Kart& kart = replay.World().state.karts[0];
  const V3 start = kart.pos;
  for (V3 last = start; !replay.World().state.over; last = kart.pos) {
    replay.session->Update(kStep);
    ASSERT_LT(Length(kart.pos - last), 0.5f) << "after " << replay.World().state.time << " s";
  }
  // Without this a kart that stood still in both races would pass as well.
  EXPECT_GT(Length(end - start), 10);
  EXPECT_LT(Length(kart.pos - end), 0.05f);
}

// The ghost of an earlier drive is in nobody's way, starts from the player's own place, and the race does not wait for
// it.
TEST_F(RaceTest, GhostsTouchNothingAndNobodyWaitsForThem) {
  RaceSetup setup;
  setup.laps = 1;
  setup.skipCountDown = true;
  setup.playMode = RzReplayMode::RM_Ghost;
  setup.replay = RecordedLap();
  // Kart 0 is the player and kart 1 the ghost, though it sets off from the first place on the
  // grid.
  setup.karts = setup.humans = 2;
  HostedRace race(setup);
  World& world = *race.session->GetWorld();
  EXPECT_LT(Length(world.state.karts[1].pos - world.track.grid[0].pos), 0.5f) << "from where it once began";
  world.Put(0, world.state.karts[1].place);
  V3 place = world.state.karts[0].pos;
  auto run = [&](float seconds) {
    for (int i = 0; i < static_cast<int>(seconds * 60); ++i) race.session->Update(kStep), world.events.clear();
  };
  // The player stands where the ghost starts and is held there for longer than the 4 seconds, so
  // if he moves the ghost has pushed him.
  world.state.karts[0].stall = 5;
  run(4);
  EXPECT_LT(Length(world.state.karts[0].pos - place), 0.01f);
  EXPECT_GT(world.state.karts[1].distance, 30);
  EXPECT_EQ(world.state.karts[1].rank, 1);
  // The player jumps ahead and has finished long before the ghost.
  world.state.karts[0].distance = world.LapLength();
  run(3);
  EXPECT_TRUE(world.state.karts[0].finished);
  EXPECT_TRUE(world.state.over);
  EXPECT_FALSE(world.state.karts[1].finished);
  // The session goes on after the end of the race: the ghost gets its minute to finish, and has to
  // come in behind the player.
  run(60);
  EXPECT_TRUE(world.state.karts[1].finished);
  EXPECT_EQ(world.state.karts[0].rank, 1);
  const V3 end = world.state.karts[1].pos;
  run(1);
  EXPECT_GT(Length(world.state.karts[1].pos - end), 10) << "behind the end of its recording it stands still";
}

TEST_F(RaceTest, WhatMakesNoSenseIsRefused) {
  RaceSetup setup;
  setup.laps = 0;
  HostedRace refused(setup);
  EXPECT_FALSE(refused.session->GetWorld());
  EXPECT_FALSE(refused.session->Result());
  // The refusal is a text in the buffer, behind the first four bytes.
  const auto* report = reinterpret_cast<const char*>(refused.buffer.data()) + sizeof(int32_t);
  EXPECT_TRUE(std::string_view(report, refused.buffer.size() - sizeof(int32_t)).starts_with(kRefused));
  refused.Look();  // a valid record all the same
}

// Damaged descriptions, controls and payloads: for a second here, or as long as RONDEL_FUZZ_SECONDS says.
TEST_F(RaceTest, NoInputBringsItDown) {
  const char* wish = std::getenv("RONDEL_FUZZ_SECONDS");
  double seconds = wish ? std::atof(wish) : 1;
  RaceSetup setup;
  setup.karts = 3;
  setup.humans = 2;
  const char* again = std::getenv("RONDEL_FUZZ_SEED");
  Pcg chance{again ? std::strtoull(again, nullptr, 10) : static_cast<uint64_t>(std::time(nullptr))};
  // Printed and flushed before the first round, so the seed is known even if a round ends the
  // program.
  std::printf("RONDEL_FUZZ_SEED=%llu\n", static_cast<unsigned long long>(chance.state));
  std::fflush(stdout);
  auto start = std::chrono::steady_clock::now();
  std::vector<uint8_t> state, net(1048576);
  while (std::chrono::steady_clock::now() - start < std::chrono::duration<double>(seconds)) {
    RzMultiMode kinds[] = {MM_SIGNLE, MM_LAN_SERVER, MM_LAN_CLIENT, MM_NET_CLIENT};
    setup.kind = kinds[chance.Below(4)];
    setup.self = setup.kind == MM_SIGNLE || setup.kind == MM_LAN_SERVER ? 0 : 1;
    auto bytes = setup.Describe();
    // The level in the middle has a checksum: what is changed there is always noticed.
    if (chance.Below(4))
      for (int i = chance.Below(6); i >= 0; --i) {
        // 1 to 6 bytes change, near the ends of the description: numbers below 7500 count from its
        // start, while 7500 is the last byte and 8999 the 1500th from the end.
        int at = chance.Below(9000);
        bytes[static_cast<size_t>(at < 7500 ? at : static_cast<int>(bytes.size()) - at + 7499)] =
            static_cast<uint8_t>(chance.Next());
      }
    // About one round in four also cuts the description short, at times down to nothing.
    if (chance.Below(4) == 0) bytes.resize(static_cast<size_t>(chance.Below(static_cast<int>(bytes.size()))));
    std::vector<uint8_t> exact(bytes.size() + 700000);
    std::copy(bytes.begin(), bytes.end(), exact.begin());
    Session session(exact.data(), exact.size(), net.data(), net.size(), setup.kind);
    for (int step = 0; step < 40; ++step) {
      for (int i = 0; i < 64; ++i) exact[static_cast<size_t>(i)] = static_cast<uint8_t>(i == 0 ? 1 : chance.Next());
      session.SyncControl();
      // A true payload with a few wrong bytes, or noise.
      for (int i = 0; i < 300; ++i) net[static_cast<size_t>(i)] = static_cast<uint8_t>(chance.Next());
      if (!state.empty() && chance.Below(3)) std::copy(state.begin(), state.end(), net.begin());
      for (int i = chance.Below(4); i > 0; --i)
        net[static_cast<size_t>(chance.Below(1500))] = static_cast<uint8_t>(chance.Next());
      session.ReceiveFromServer();
      int r = session.Update(kStep);
      // Kept beyond this session: a payload that a host really wrote, without its first 4 bytes,
      // is the true one that later steps and rounds receive.
      if (setup.kind == MM_LAN_SERVER && r > 6) state.assign(net.begin() + 4, net.begin() + r);
      session.Serialize();
      session.SendToServer();
    }
    // Nothing is compared here. The test is passed if the session comes through these calls, even
    // when it refused its description.
    session.Result();
    session.Replay();
  }
}
