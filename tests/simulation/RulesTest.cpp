/*
 * Drives a simulated world step by step with chosen control words and checks the rules of racing,
 * from brakes, walls and pads to finishes, sub modes, gates, nitros and drifts. Most tests build a
 * Race, which first steps until the race has begun, then place karts just before the moment of
 * interest, set the words, and advance with Step or Run. They judge by the state of the karts and
 * by the events gathered in `told`. The fixture opens the content before the first test, because
 * the race descriptions are read after that.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "simrun/RaceSetup.h"

using namespace sim;

namespace {

// Karts that only do what a test tells them, in a race that has begun.
struct Race {
  World world;
  // One word for each kart slot, handed to the world at every step. A button stays held until the
  // test clears its bit.
  std::array<uint32_t, MAX_KART_CNT> words;
  // Everything announced since the race began or since a test last cleared it. Step empties the
  // world's own list after copying, so that no event is counted twice.
  std::vector<Event> told;

  explicit Race(const RaceSetup& setup) : Race(setup.Read()) {}
  explicit Race(WorldDesc desc) : world(std::move(desc)) {
    // The array starts uninitialised, so it must be filled before the first step reads it.
    words.fill(kSteerStraight);
    while (!world.state.started) Step();
    // Forgets what the start announced, so that tests count only what they cause.
    told.clear();
  }
  static RaceSetup Players(int karts, RzSingleGameMode subMode = SubMode_None) {
    RaceSetup setup;
    // Every kart counts as a player's; a test that wants the computer at the wheel hands the kart
    // over with Manage.
    setup.karts = setup.humans = karts;
    setup.subMode = subMode;
    setup.skipCountDown = true;
    return setup;
  }

  void Step() {
    world.Step(kStep, words);
    told.insert(told.end(), world.events.begin(), world.events.end());
    world.events.clear();
  }
  void Run(float seconds) {
    // Rounds to the nearest whole step. If the division gave 5.9999, a plain cast would run 5
    // steps instead of 6.
    for (int steps = static_cast<int>(seconds / kStep + 0.5f); steps > 0; --steps) Step();
  }
  // On the road of this lap, already moving.
  void Put(int kart, float distance, float speed, float offset = 0) {
    Kart& moved = world.state.karts[kart];
    world.Put(kart, world.track.Find(world.track.PointAt(0, distance, offset)));
    // `along` is measured from the place that was found, while `distance` is taken as given and
    // runs on over the laps: PutBeforeFinish passes the length of the whole race less a few
    // metres.
    moved.along = world.track.Along(moved.place);
    moved.distance = distance;
    moved.speed = speed;
  }
  void PutBeforeFinish(int kart, float metres, float speed) {
    // Laps count from 0, so in a race of three the last one is 2. Put leaves the lap alone, which
    // is why it is set here.
    world.state.karts[kart].lap = static_cast<int16_t>(world.desc.laps - 1);
    Put(kart, world.LapLength() * static_cast<float>(world.desc.laps) - metres, speed);
  }
  int Told(VisEvtType type) const {
    return static_cast<int>(
        std::count_if(told.begin(), told.end(), [&](const Event& event) { return event.type == type; }));
  }
  const Kart& operator[](int kart) const { return world.state.karts[kart]; }
};

class RulesTest : public testing::Test {
 protected:
  static void SetUpTestSuite() { RaceSetup::Open(CONTENT_DIR); }
};

}  // namespace

TEST_F(RulesTest, TheBrakeStopsAndThenReverses) {
  Race race(Race::Players(1));
  race.Put(0, 40, 25);
  race.words[0] |= CTL_BRAKE;
  race.Run(1.2f);
  float stopped = race[0].distance;
  race.Run(2);
  // The first 1.2 seconds are for stopping from 25; in the next two the kart must come back more
  // than 5 metres. Speed is negative in reverse, hence the minus in the next check.
  EXPECT_LT(race[0].distance, stopped - 5);
  EXPECT_LE(-race[0].speed, race.world.desc.global.kart_brack_speed * kKmh + 0.01f);
  race.words[0] = kSteerStraight;
  race.Run(2);
  // Measured along the heading, since the length of the velocity alone would not tell forwards
  // from backwards.
  EXPECT_GT(Dot(race[0].velocity, race[0].heading), 3) << "and forwards again";
}

TEST_F(RulesTest, AWallStopsNobodyWhoDrivesBackwardsAlongIt) {
  Race race(Race::Players(1));
  race.Put(0, 60, 0, 8);
  Kart& kart = race.world.state.karts[0];
  // Starting at rest, 8 metres to the side and turned by 20 degrees, the kart backs up at an angle
  // to the road. Heading and motion turn together, so it does not begin with a slide.
  kart.heading = kart.motion = Rotate(kart.heading, kart.up, -20 * kDegToRad);
  race.words[0] |= CTL_BRAKE;
  race.Run(4);
  EXPECT_NEAR(-kart.speed, race.world.desc.global.kart_brack_speed * kKmh, 0.5f);
}

// Whoever backs over the edge of a gap falls once, and is not put back where he would fall again.
TEST_F(RulesTest, AnEdgeThrowsNobodyUpAgain) {
  Race race(Race::Players(1));
  const Road& road = race.world.track.roads[0];
  auto isGap = [](const Section& section) { return (section.flags & Section::Gap) != 0; };
  // The search runs from the back, and base() of a reverse iterator points one element further on,
  // so this is the index of the first section after the last gap. With gaps in sections 10 to 12
  // it is 13.
  const auto last = std::find_if(road.sections.rbegin(), road.sections.rend(), isGap).base() - road.sections.begin();
  const float edge = static_cast<float>(last) * kSpacing;
  // Just past the gap, at rest, so that the held brake backs the kart over the edge.
  race.Put(0, edge + 0.01f, 0, 2.5f);
  race.words[0] |= CTL_BRAKE;
  int landings = 0;
  // `flew` holds whether the kart was in the air before the step, so a landing is a change from
  // air to ground. The loop ends after the step that tells of the respawn, whose landing is
  // therefore included; five seconds bound the wait.
  for (bool flew = false; race.Told(VKE_RESPAWN_EVENT) == 0 && race.world.state.time < 5; flew = !race[0].grounded) {
    race.Step();
    landings += flew && race[0].grounded;
  }
  EXPECT_EQ(landings, 1) << "on the road, where he is put back";
  EXPECT_GT(race[0].along, edge + 3);
}

TEST_F(RulesTest, WhoAsksOnAShortCutIsPutBackThere) {
  Race race(Race::Players(1));
  const Track& track = race.world.track;
  race.world.Put(0, track.Find(track.PointAt(1, track.roads[1].Length() / 2, 3)));
  race.Step();
  const float along = race[0].along;
  race.words[0] |= CTL_RESPAWN;
  race.Step();
  EXPECT_GT(race[0].respawn, 0);
  EXPECT_NEAR(race[0].along, along, 2);
}

TEST_F(RulesTest, PadsPushOnceAndJumpPadsThrowUp) {
  WorldDesc desc = Race::Players(1).Read();
  // Replaces the pads of the course. From 50, at 25 or more, one second carries the kart over the
  // pad at 60 to 67 but not as far as the one at 110, so each can be checked by itself.
  desc.track.pads = {{0, kBoostPad, 60, 67, -4, 4}, {0, kJumpPad, 110, 117, -4, 4}};
  Race race(std::move(desc));
  race.Put(0, 50, 25);
  race.Run(1);
  // The kart spends several steps on the pad, yet only one push may be told.
  EXPECT_EQ(race.Told(VKE_START_NITRO), 1);
  EXPECT_GT(race[0].speed, race.world.Row(0).max_speed * kKmh * 1.05f);
  EXPECT_EQ(race.Told(VKE_NITRO_JUMP), 0);
  float highest = 0;
  for (int step = 0; step < 120; ++step) race.Step(), highest = Max(highest, race[0].place.height);
  EXPECT_EQ(race.Told(VKE_NITRO_JUMP), 1);
  EXPECT_GT(highest, 0.7f);
  EXPECT_TRUE(race[0].grounded);
}

// So that what drivers show in the air does not begin on the road.
TEST_F(RulesTest, ALongJumpIsOneFromItsFirstMoment) {
  Race race(Race::Players(1));
  race.Put(0, 990, 50);
  int flown = 0, known = 0;
  for (int step = 0; step < 120; ++step) {
    race.Step();
    flown += !race[0].grounded;
    // Both count steps. If the status came only once a jump had proved long, `known` would fall
    // short of `flown` by more than the two steps allowed.
    known += (race[0].Status() & KS_LONGJUMP) != 0;
  }
  EXPECT_GT(flown, 20);
  EXPECT_NEAR(known, flown, 2);
}

// Outside of a bend, where the wheel holds the kart on a dry day.
TEST_F(RulesTest, APuddleCarriesAKartOutOfItsBend) {
  RaceSetup setup = Race::Players(1);
  setup.track = "palm_bay_rain";
  // The puddle's position comes from the rainy course and is used on the dry one as well, so both
  // karts start alike.
  const std::vector<Pad> pads = setup.Read().track.pads;
  const auto puddle = std::ranges::find(pads, kPuddle, &Pad::surface);
  ASSERT_NE(puddle, pads.end());
  auto outside = [&](const char* course) {
    setup.track = course;
    Race race(setup);
    race.Put(0, puddle->from, 27, (puddle->left + puddle->right) / 2);
    race.words[0] = kSteerRight;
    race.Run(0.5f);
    // Left of the middle is negative, and the outside of this right-hand bend is on the left. The
    // sign is turned so that more means farther out.
    return -race[0].place.offset;
  };
  EXPECT_GT(outside("palm_bay_rain"), outside("palm_bay") + 0.4f);
}

// Whatever angle a kart comes at, the wall leaves it on its way along the road, and a flat angle costs little.
TEST_F(RulesTest, WallsCostTimeAndStopNobody) {
  // Larger than any distance a kart can cover here, so the first angle always passes the
  // comparison.
  float before = 1e9f;
  for (float degrees : {10.0f, 30.0f, 50.0f, 70.0f, 90.0f}) {
    SCOPED_TRACE(degrees);
    WorldDesc desc = Race::Players(1).Read();
    for (SurfaceRow& surface : desc.surfaces)
      surface.slow_speed = surface.slow_max_acc = 0;  // the sand in front of the wall
    Race race(std::move(desc));
    race.Put(0, 40, 27, 4);
    Kart& kart = race.world.state.karts[0];
    // The direction of travel turns with the nose; otherwise the kart would go on along the road
    // and not meet the wall at this angle.
    kart.heading = kart.motion = Rotate(kart.heading, kart.up, degrees * kDegToRad);
    float start = kart.distance, slowest = 27;
    for (int step = 0; step < 120; ++step) race.Step(), slowest = Min(slowest, kart.speed);
    float come = kart.distance - start;
    // Of the 27 it came with, a kart at 10 degrees must keep more than 22 throughout; at the
    // steeper angles more than 5 is enough, which still rules out a standstill.
    EXPECT_GT(slowest, degrees < 15 ? 22 : 5);
    EXPECT_GT(come, 18);
    EXPECT_LT(come, before) << "the harder the blow, the dearer";
    before = come;
  }
}

// Both cross the line within one step; the one whose wheel was in front has won, whatever his place in the list.
TEST_F(RulesTest, AWheelDecidesTheRace) {
  Race race(Race::Players(3));
  // Kart 0 is first in the list but has the farthest to go. Ranking in list order would put it
  // first, whereas the distances of 0.20, 0.26 and 0.32 demand the order 1, 2, 0.
  race.PutBeforeFinish(0, 0.32f, 27);
  race.PutBeforeFinish(1, 0.20f, 27);
  race.PutBeforeFinish(2, 0.26f, 27);
  race.Step();
  ASSERT_TRUE(race[0].finished && race[1].finished && race[2].finished);
  EXPECT_EQ(race[1].rank, 1);
  EXPECT_EQ(race[2].rank, 2);
  EXPECT_EQ(race[0].rank, 3);
  // The times must differ although the step is the same, so they have to be finer than a step.
  EXPECT_LT(race[1].finishTime, race[2].finishTime);
}

TEST_F(RulesTest, TheStartIsGradedByItsRevs) {
  // `revs` is how many seconds before the start the button goes down; it is then held to the end.
  // So 1.1 gives the small nitro, 1.8 the big one, 0.2 comes too late for any, and 2.6 stalls the
  // engine.
  struct {
    float revs;
    std::optional<RzNitroType> nitro;
    bool stalls;
  } cases[] = {
      {0.2f, {}, false}, {1.1f, NT_BeginEffectSmall, false}, {1.8f, NT_BeginEffectBig, false}, {2.6f, {}, true}};
  for (auto& expected : cases) {
    SCOPED_TRACE(expected.revs);
    RaceSetup setup = Race::Players(1);
    setup.skipCountDown = false;
    // A World without the Race around it, because Race would run through the countdown with its
    // own words and throw away the events looked for here.
    World world(setup.Read());
    std::array<uint32_t, MAX_KART_CNT> words;
    words.fill(kSteerStraight);
    while (!world.state.started) {
      float left = world.desc.global.race_begin_count_time - world.state.clock;
      words[0] = kSteerStraight;
      if (left < expected.revs) words[0] |= CTL_BEGIN;
      world.Step(kStep, words);
    }
    auto nitro = std::find_if(world.events.begin(), world.events.end(),
                              [](const Event& event) { return event.type == VKE_START_NITRO; });
    ASSERT_EQ(nitro != world.events.end(), expected.nitro.has_value());
    if (expected.nitro) {
      EXPECT_EQ(nitro->As<VisStartNitro>().kind, *expected.nitro);
    }
    EXPECT_EQ(world.state.karts[0].stall > 0, expected.stalls);
    EXPECT_GT(world.state.karts[0].gauge, 0) << "the record of the start still shows it";
  }
}

TEST_F(RulesTest, ADuelEndsWithItsFirstFinish) {
  Race race(Race::Players(2, SubMode_Duel));
  // Kart 0 is still at the start, so the race can end in this step only because of the first
  // finish.
  race.PutBeforeFinish(1, 0.2f, 27);
  race.Step();
  EXPECT_EQ(race.Told(VWE_KART_FINISH), 1);
  EXPECT_EQ(race.Told(VWE_RACE_FINISH), 1);
}

TEST_F(RulesTest, WhenTimeIsUpTheRaceIsOver) {
  RaceSetup setup = Race::Players(2, SubMode_TimeLimit);
  setup.timeLimit = 3;
  Race race(setup);
  // The two runs lie on either side of the limit: 2.9 seconds, then 3.1.
  race.Run(2.9f);
  EXPECT_EQ(race.Told(VWE_RACE_FINISH), 0);
  race.Run(0.2f);
  EXPECT_EQ(race.Told(VWE_RACE_FINISH), 1);
}

TEST_F(RulesTest, TheLastOneRetiresWhenTheLeaderBeginsALap) {
  Race race(Race::Players(4, SubMode_Eliminate));
  float length = race.world.LapLength();
  race.Put(0, length - 60, 27);
  // Kart 1 leads and crosses the line in the next step, which retires kart 3, the last at 90
  // metres before it. Kart 0, at 60, would be the next to go if the crossing of kart 2 counted as
  // well.
  race.Put(1, length - 0.2f, 27);
  race.Put(2, length - 0.3f, 27);  // close behind the leader: retires nobody
  race.Put(3, length - 90, 27);
  race.Step();
  EXPECT_TRUE(race[3].gone);
  race.Step();
  EXPECT_EQ(race[2].lap, 1);
  EXPECT_FALSE(race[0].gone);
  EXPECT_EQ(race[3].rank, 4);
  // The computer takes over the retired kart, which must leave the road by itself within the four
  // seconds.
  race.world.Manage(3, true);
  race.Run(4);
  EXPECT_EQ(race.Told(VKE_RESPAWN_EVENT), 0) << "he is out, not stuck";
  EXPECT_GT(Abs(race[3].place.offset), race.world.track.GroundAt(race[3].place).edgeRight) << "in the others' way";

  // The same rule with one player, who stays at the start while the computer's kart crosses the
  // line. His retirement has to end the race in that very step.
  RaceSetup alone = Race::Players(2, SubMode_Eliminate);
  alone.humans = 1;
  Race other(alone);
  other.Put(1, length - 0.2f, 27);
  other.Step();
  EXPECT_EQ(other.Told(VWE_RACE_FINISH), 1) << "the only player learns at once that he is out";
}

// A gate that was left out is lost as soon as the kart is past it, and nothing but that gate.
TEST_F(RulesTest, GatesCountOnceALapAndOnlyForwards) {
  RaceSetup setup = Race::Players(1, SubMode_CheckPoint);
  setup.checkpointGroup = 1;
  Race race(setup);
  const std::vector<Checkpoint>& points = race.world.track.checkpoints;
  // Sets the kart down on a gate, lets one step notice it, and returns the count of gates so far,
  // which runs on over the laps.
  auto visit = [&](size_t number) {
    race.world.Put(0, race.world.track.Find(points[number].pos));
    race.Step();
    return race[0].checks;
  };
  EXPECT_EQ(visit(0), 1);
  EXPECT_EQ(visit(0), 1);
  float second = race.world.track.Along(race.world.track.Find(points[1].pos));
  // Two metres short of the gate's reach, and below two metres beyond it: the kart gets past
  // without ever having been inside.
  race.Put(0, second - points[1].radius - 2, 20);
  race.Step();
  EXPECT_TRUE(race.world.IsCheckpointAhead(1));
  race.Put(0, second + points[1].radius + 2, 20);
  race.Step();
  EXPECT_FALSE(race.world.IsCheckpointAhead(1)) << "missed, and told at once";
  EXPECT_TRUE(race.world.IsCheckpointAhead(2));
  EXPECT_EQ(visit(1), 1) << "too late";
  for (size_t number = 2; number < points.size(); ++number) visit(number);
  int all = static_cast<int>(points.size());
  // All gates but the missed one have counted, and the repeated visit to gate 0 adds nothing. With
  // 5 gates that makes 4.
  EXPECT_EQ(visit(0), all - 1) << "once a lap";
  // One metre into the next lap opens gate 0 again, so the count rises by one, to the number of
  // gates.
  race.Put(0, race.world.LapLength() + 1, 20);
  race.Step();
  EXPECT_TRUE(race.world.IsCheckpointAhead(0));
  EXPECT_EQ(visit(0), all);
}

// Close to either wall, and over every side road.
TEST_F(RulesTest, NoWayLeadsAroundAGate) {
  for (const char* name : {"palm_bay", "owl_pass", "frost_fair", "kite_heights"})
    for (int side : {-1, 1})
      for (int by = 0; by < 2; ++by) {
        SCOPED_TRACE(std::string(name) + (side < 0 ? " left" : " right") + (by ? ", side road" : ""));
        RaceSetup setup = Race::Players(1, SubMode_CheckPoint);
        setup.track = name;
        setup.checkpointGroup = 1;
        Race race(setup);
        const Track& track = race.world.track;
        const Road& detour = track.roads[1];
        for (float along = 1; along < track.LapLength() - 1; ++along) {
          // With `by` set, the kart takes road 1 wherever that runs beside the main road, and the
          // main road elsewhere.
          bool isOff = by && along > detour.from && along < detour.to;
          Place place;
          place.road = isOff;
          // Progress on the main road is scaled to the length of the side road. If that leaves at
          // 100, returns at 200 and is 120 long, 150 becomes 60 metres along it, which is then
          // divided into sections.
          place.section = static_cast<int16_t>(
              (isOff ? (along - detour.from) / (detour.to - detour.from) * detour.Length() : along) / kSpacing);
          Track::Ground ground = track.GroundAt(place);
          // 0.8 metres inside the wall. wallLeft is a distance, so it is subtracted to give a
          // negative offset.
          place.offset = side < 0 ? 0.8f - ground.wallLeft : ground.wallRight - 0.8f;
          race.world.Put(0, place);
          race.Step();
        }
        EXPECT_EQ(race[0].checks, static_cast<int>(track.checkpoints.size()));
      }
}

// Whoever has not finished when time is up never will, and drives on like those who have.
TEST_F(RulesTest, WhatIsDecidedStaysDecided) {
  for (RzSingleGameMode mode : {SubMode_TimeLimit, SubMode_Duel}) {
    SCOPED_TRACE(static_cast<int>(mode));
    RaceSetup setup = Race::Players(2, mode);
    setup.timeLimit = 1;
    Race race(setup);
    race.PutBeforeFinish(0, 60, 27);
    // At 27, 1.1 seconds cover about 30 metres. In the duel kart 1 therefore finishes from 10
    // metres and decides it, while under the time limit nobody arrives from 60 or 90.
    race.PutBeforeFinish(1, mode == SubMode_Duel ? 10 : 90, 27);
    race.Run(1.1f);
    ASSERT_EQ(race.Told(VWE_RACE_FINISH), 1);
    int finishes = race.Told(VWE_KART_FINISH);
    int16_t rank = race[0].rank;
    float time = race[0].raceTime;
    race.words[0] |= CTL_BRAKE;  // nobody listens any more
    race.Run(6);
    // Had the brake still worked, the kart would not have got over the line, so this also shows
    // that the computer drives.
    EXPECT_GT(race[0].distance, race.world.LapLength() * static_cast<float>(race.world.desc.laps));
    EXPECT_FALSE(race[0].finished);
    EXPECT_EQ(race[0].rank, rank);
    EXPECT_EQ(race[0].raceTime, time);
    EXPECT_EQ(race.Told(VWE_KART_FINISH), finishes);
  }
}

TEST_F(RulesTest, CoinsAreBackForTheNextLap) {
  Race race(Race::Players(2));
  V3 coin = race.world.track.coins[0];
  // Sets a kart down on the same coin each time and returns how many it has taken in the whole
  // race.
  auto take = [&](int kart) {
    race.world.Put(kart, race.world.track.Find(coin));
    race.Step();
    return race[kart].counters.roadCoins;
  };
  EXPECT_EQ(take(0), 1);
  EXPECT_EQ(take(1), 0);
  // Moves the other kart away from the coin before kart 0 crosses the line and brings the coins
  // back.
  race.Put(1, 20, 0);
  race.Put(0, race.world.LapLength() - 0.1f, 27);
  race.Step();
  EXPECT_EQ(take(0), 2);
}

// The later the button is pressed while a nitro lasts, the more it gives; then it is too late.
TEST_F(RulesTest, ANitroHasASecondStage) {
  float before = 0;
  // Must stay in rising order: each stage has to last longer than the one before, and the first
  // press that comes too late ends the loop.
  for (float after : {0.3f, 1.2f, 2.2f, 2.6f}) {
    SCOPED_TRACE(after);
    RaceSetup setup = Race::Players(1);
    setup.mode = IGM_Speed;
    Race race(setup);
    race.Put(0, 10, 27);
    race.world.GiveItem(0, TET_TOOL3_NITRO, false);
    race.words[0] = kSteerStraight | CTL_FORWARD_USE_ITEM | CTL_SPECIAL_SKILL;  // a held button is no press
    race.Step();
    race.words[0] = kSteerStraight;
    race.Run(after);
    // Forgets the first nitro, so that the count below and front() concern the second stage alone.
    race.told.clear();
    race.words[0] |= CTL_SPECIAL_SKILL;
    race.Run(0.2f);
    bool inTime = after < race.world.desc.global.sec_nitro_total_time;
    ASSERT_EQ(race.Told(VKE_START_NITRO), inTime);
    if (!inTime) break;
    auto nitro = race.told.front().As<VisStartNitro>();
    EXPECT_EQ(nitro.kind, NT_SkillSpeedModeSec);
    EXPECT_GT(nitro.seconds, before);
    before = nitro.seconds;
    EXPECT_EQ(race.told.back().As<VisCombo>().reason, RzComboType::CT_SkillSec);
  }
}

// Points come while sliding, are added up when the slide ends, and stay as they are after the finish.
TEST_F(RulesTest, DriftsAreScoredUntilTheFinish) {
  Race race(Race::Players(1, SubMode_Drift));
  race.Put(0, 40, 27);
  race.words[0] = 110 | CTL_JUMP | CTL_DRIFT_RIGHT;
  race.Run(0.5f);
  float section = race[0].driftSection;
  EXPECT_GT(section, 0);
  race.words[0] = kSteerStraight;
  race.Run(0.1f);
  EXPECT_EQ(race[0].driftSection, 0);
  // At least, not exactly: the slide may earn a little more between the reading and its end.
  EXPECT_GE(race[0].driftTotal, section);
  race.PutBeforeFinish(0, 0.2f, 27);
  race.Step();
  ASSERT_TRUE(race[0].finished);
  float total = race[0].driftTotal;
  race.Run(20);
  EXPECT_EQ(race[0].driftTotal, total);
}

TEST_F(RulesTest, NoSparksOutlastTheFinish) {
  Race race(Race::Players(1));
  race.Put(0, 40, 27);
  race.words[0] = 110 | CTL_JUMP | CTL_DRIFT_RIGHT;
  for (int i = 0; i < 180 && !race[0].blue; ++i) race.Step();
  ASSERT_TRUE(race[0].blue);
  // The buttons are still held, so the kart crosses the line in the middle of its drift with the
  // sparks ready.
  race.PutBeforeFinish(0, 0.2f, 27);
  race.Step();
  ASSERT_TRUE(race[0].finished);
  EXPECT_FALSE(race[0].Status() & (KS_DRIFT_BOOST_READY_1 | KS_DRIFT_BOOST_READY_2));
}

// The same driver in the same kart: who drifts is clearly faster, and a small difference in top speed does not make up
// for it.
TEST_F(RulesTest, DriftingBeatsAFasterKart) {
  auto finish = [](const char* track, bool drifts, float more) {
    RaceSetup setup;
    setup.track = track;
    setup.karts = 1;
    setup.laps = 2;
    setup.strength = 0;
    setup.mode = IGM_Speed;
    WorldDesc desc = setup.Read();
    // Neither side may use nitros or skills, which leaves drifting and the added top speed as the
    // only differences.
    for (AiRow& ai : desc.ais) ai.isDrift = drifts, ai.isUseN2O = ai.isUseSkill = 0;
    desc.racers[0].row.max_speed += more;
    Race race(std::move(desc));
    while (!race[0].finished && race.world.state.time < 200) race.Step();
    return race[0].finishTime;
  };
  // The drifter has to win by more than one percent against a kart whose top speed is 3 km/h
  // higher: against 100 seconds he needs less than 99.
  for (const char* track : {"palm_bay", "owl_pass", "frost_fair", "kite_heights"})
    EXPECT_LT(finish(track, true, 0), finish(track, false, 3) * 0.99f) << track;
}

// The computer drives for a player as fast as his kart is: there is nobody whom he has to keep company.
TEST_F(RulesTest, APlayerWhoIsDrivenDoesNotFollowHimself) {
  Race race(Race::Players(1));
  race.world.Manage(0, true);
  race.world.state.drivers[0].form = 1;
  race.Run(5);
  // Exactly 1 means the speed of the kart unchanged, even though `form` was set by hand to tempt
  // the driver away from it.
  EXPECT_EQ(race.world.state.drivers[0].boost, 1);
}

// Whoever leaps on a road of light comes down on it, even where the sky is below.
TEST_F(RulesTest, ARoadOfLightHoldsWhoeverIsUpsideDown) {
  RaceSetup setup = Race::Players(1);
  setup.track = "kite_heights";
  Race race(setup);
  const Road& road = race.world.track.roads[0];
  // Up points almost straight down, within about 18 degrees.
  auto isUpsideDown = [](const Section& section) { return section.up.y < -0.95f; };
  const auto top = std::find_if(road.sections.begin(), road.sections.end(), isUpsideDown) - road.sections.begin();
  race.Put(0, static_cast<float>(top) * kSpacing, 20);
  Kart& kart = race.world.state.karts[0];
  kart.grounded = false;
  // Must come after Put. The leap goes along the kart's own up, which here is towards the ground
  // below, so only a pull towards the road can bring it back. It must still fly after 0.2 seconds
  // and have landed after one.
  kart.velocity = kart.motion * 20 + kart.up * 6;
  race.Run(0.2f);
  EXPECT_FALSE(kart.grounded);
  race.Run(0.8f);
  EXPECT_TRUE(kart.grounded);
  EXPECT_EQ(race.Told(VKE_RESPAWN_EVENT), 0);
}
