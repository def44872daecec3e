/*
 * Checks the way from a course's text to a level and on to a race. Texts are compiled to a Track,
 * written as bytes, read back, cut and filled with lies, and what is still accepted has to drive.
 * Other tests walk a Place along the compiled roads, compare racing lines with and without a pad,
 * and let computer drivers race each course. Where a test runs a World, RaceSetup::Open has to
 * come before RaceSetup::Read.
 */
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "pack/TrackCompiler.h"
#include "simrun/RaceSetup.h"

using namespace sim;

namespace {

// All that there are, so that a new one is tested with the others.
const std::vector<std::string> kCourses = [] {
  // Filled before main runs, so a missing folder throws before a single test has started. The
  // folder is listed in no fixed order, so failures have to name their course.
  std::vector<std::string> names;
  for (auto& entry : std::filesystem::directory_iterator(SOURCE_DIR "/content/tracks"))
    if (entry.path().extension() == ".track") names.push_back(entry.path().stem().string());
  return names;
}();
const std::string kRound = "track \"Round\"\nat 0 0\nat 0 80\nat 80 80\nat 80 0\n";

CompiledTrack Compile(const std::string& name) {
  std::ifstream file(std::string(SOURCE_DIR) + "/content/tracks/" + name + ".track");
  std::stringstream text;
  text << file.rdbuf();
  return CompileTrack(text.str(), name);
}

// Holds each answer to one rule: a track comes without a problem, a refusal comes with one. This
// doesn't end the test, so callers still have to look whether there is a track.
std::optional<Track> Read(const std::vector<uint8_t>& bytes) {
  std::string problem;
  auto track = Track::Read(bytes.data(), bytes.size(), problem);
  EXPECT_EQ(track.has_value(), problem.empty()) << problem;
  return track;
}

// Writes the checksum that belongs to the changed content, as a liar would.
void Sign(std::vector<uint8_t>& level) {
  // The content begins at byte 16 and the checksum fills bytes 12 to 15, so it doesn't cover the
  // header. A level shorter than 16 bytes must not come here.
  constexpr size_t kHeader = 16;
  uint32_t crc = ~0u;
  for (size_t i = kHeader; i < level.size(); ++i) {
    // The usual reflected CRC-32: it starts with all ones and is inverted at the end. The shift
    // binds tighter than the xor, so the polynomial is mixed in after shifting.
    crc ^= level[i];
    for (int bit = 0; bit < 8; ++bit) crc = crc & 1 ? crc >> 1 ^ 0xedb88320u : crc >> 1;
  }
  crc = ~crc;
  std::memcpy(&level[kHeader - 4], &crc, 4);
}

// Moves as a kart does: follows its road, and changes to another one where it would hit an open wall.
void Drive(const Track& track, Place& place, V3 to) {
  track.Follow(place, to);
  Track::Ground ground = track.GroundAt(place);
  // Offsets grow to the right and wallLeft is a distance: with walls 6 away the road ends at -6
  // and 6. The result of Switch is dropped; the tests look at the place instead.
  if (place.offset < -ground.wallLeft || place.offset > ground.wallRight) track.Switch(place, to);
}

}  // namespace

TEST(TrackTest, LevelFilesReadBackWhole) {
  for (const std::string& name : kCourses) {
    SCOPED_TRACE(name);
    CompiledTrack compiled = Compile(name);
    std::vector<uint8_t> level = compiled.track.Write();
    auto read = Read(level);
    ASSERT_TRUE(read);
    EXPECT_EQ(read->Write(), level);

    // The scene knows boxes only by their order in its own file.
    std::string scene = compiled.TrackBase();
    // Each search starts where the box before was found, so the boxes have to stand in the scene
    // in the order of the list. A miss ends the test, since npos is no place to search on from.
    size_t at = 0;
    for (size_t i = 0; i < read->boxes.size(); ++i) {
      char slot[80];
      std::snprintf(slot, sizeof slot, "Name=\"tb_%zu\"><Pos x=\"%.3f\"", i, static_cast<double>(read->boxes[i].x));
      at = scene.find(slot, at);
      ASSERT_NE(at, scene.npos) << slot;
    }
  }
}

TEST(TrackTest, DamagedLevelFilesAreRefused) {
  const std::vector<uint8_t> level = Compile("owl_pass").track.Write();
  // Tries each length up to 64, then goes on in strides of 997 to stay quick: 63, 64, 1061, 2058.
  // The whole length is left out.
  for (size_t size = 0; size < level.size(); size += size < 64 ? 1 : 997)
    EXPECT_FALSE(Read({level.begin(), level.begin() + static_cast<std::ptrdiff_t>(size)})) << "cut at " << size;
  for (size_t at = 0; at < level.size(); at += at < 64 ? 1 : 997) {
    std::vector<uint8_t> flipped = level;
    // A single changed bit always changes a CRC-32, so from byte 16 on the checksum refuses. In
    // the header the wrong value itself has to be noticed, except in bytes 6 and 7.
    flipped[at] ^= 0x10;
    bool spare = at == 6 || at == 7;
    EXPECT_EQ(Read(flipped).has_value(), spare) << "changed at " << at;
  }
}

TEST(TrackTest, LevelsThatLeadOutsideOfTheirListsAreRefused) {
  const Track sound =
      CompileTrack(kRound + "side from=40 to=140 right : 30 50 0\nmover at=200 from=-3 to=3\n", "").track;
  struct Case {
    const char* what;
    void (*lie)(Track& track);
  } cases[] = {{"a side road begins before the course", [](Track& track) { track.roads[1].from = -30; }},
               {"a mover has one point and nowhere to go", [](Track& track) { track.movers[0].path.resize(1); }},
               {"the road jumps", [](Track& track) { track.roads[0].sections[3].pos.x += 3000; }},
               {"a mover is off the map", [](Track& track) { track.movers[0].path[1].pos.z = 9000; }},
               {"a wall stands beyond all numbers", [](Track& track) { track.roads[0].sections[3].wallLeft = 1e30f; }}};
  EXPECT_TRUE(Read(sound.Write()));
  for (const Case& c : cases) {
    Track lying = sound;
    c.lie(lying);
    std::string problem;
    // The lie goes in before writing, so the checksum fits it and only a look at the values can
    // refuse the level.
    std::vector<uint8_t> level = lying.Write();
    EXPECT_FALSE(Track::Read(level.data(), level.size(), problem)) << c.what;
  }
}

// A level comes with a race from outside. What its checksum confirms must still not bring the race down.
TEST(TrackTest, LyingLevelFilesAreRefusedOrHarmless) {
  RaceSetup::Open(CONTENT_DIR);
  RaceSetup setup;
  setup.karts = 3;
  setup.skipCountDown = true;
  WorldDesc desc = setup.Read();
  const std::vector<uint8_t> level =
      CompileTrack(kRound +
                       "side from=40 to=140 right : 30 50 0\nmover at=200 from=-3 to=3\nturner at=20\npad at=60\nboxes "
                       "at=30\ncoins from=80 to=90\n",
                   "")
          .track.Write();
  Pcg chance{7};
  int accepted = 0;
  for (int round = 0; round < 300; ++round) {
    SCOPED_TRACE(round);
    std::vector<uint8_t> lying = level;
    // Changes one to three bytes, as Below(3) gives 0 to 2. Only content from byte 16 on is
    // touched, since a broken header would mostly be refused before the content matters.
    for (int i = chance.Below(3); i >= 0; --i)
      lying[static_cast<size_t>(16 + chance.Below(static_cast<int>(level.size()) - 16))] =
          static_cast<uint8_t>(chance.Next());
    // Has to follow the last change, or the checksum alone would refuse the level and its values
    // would never be put to the test.
    Sign(lying);
    auto track = Read(lying);
    if (!track) continue;
    ++accepted;
    desc.track = std::move(*track);
    World world(desc);
    uint32_t words[MAX_KART_CNT] = {};
    for (int step = 0; step < 600; ++step) world.Step(kStep, words);
    for (int i = 0; i < world.Count(); ++i) {
      const Kart& kart = world.state.karts[i];
      EXPECT_TRUE(std::isfinite(kart.pos.x) && std::isfinite(kart.speed) && std::isfinite(kart.distance))
          << "kart " << i;
    }
  }
  EXPECT_GT(accepted, 50) << "or the test has tried nothing";
}

TEST(TrackTest, APlaceFollowsTheRoadOverBridgesAndTheLine) {
  for (const std::string& name : kCourses) {
    SCOPED_TRACE(name);
    Track track = Compile(name).track;
    Place place = track.Find(track.PointAt(0, 10, 3));
    float before = track.Along(place);
    // Goes on for a fifth of a lap behind the line, so the change from the last section to the
    // first is driven too.
    for (float way = 10.6f; way < track.LapLength() * 1.2f; way += 0.6f) {
      Drive(track, place, track.PointAt(0, way, 3));
      ASSERT_EQ(place.road, 0) << way;
      ASSERT_NEAR(place.offset, 3, 0.2) << way;
      ASSERT_NEAR(place.height, 0, 0.2) << way;
      float moved = track.Along(place) - before;
      // Along begins again at the line. On a lap of 500 a step from 499.8 to 0.4 gives -499.4, and
      // adding the lap makes it 0.6 again.
      if (moved < -track.LapLength() / 2) moved += track.LapLength();
      // Allows 0.25 to 0.95, so a place that stands still (0) or takes two steps in one (1.2) is
      // caught.
      ASSERT_NEAR(moved, 0.6, 0.35) << way;
      before = track.Along(place);
    }
  }
}

// Who turns late into a short cut, or out of it, changes the road there without a step.
TEST(TrackTest, RoadsMeetAtTheSameHeight) {
  for (const std::string& name : kCourses) {
    const Track track = Compile(name).track;
    for (int16_t road = 0; road < static_cast<int16_t>(track.roads.size()); ++road)
      for (int16_t at = 0; at < static_cast<int16_t>(track.roads[static_cast<size_t>(road)].sections.size()); ++at) {
        const Section& section = track.roads[static_cast<size_t>(road)].sections[static_cast<size_t>(at)];
        for (int side : {-1, 1}) {
          if (!(section.flags & (side < 0 ? Section::OpenLeft : Section::OpenRight))) continue;
          constexpr float kKart = 0.75f;  // metres from its middle to its side, which meets the wall
          Place place{.road = road, .section = at};
          // Here the kart's side just touches the wall: with walls at 6 its middle is at -5.25 or
          // 5.25.
          place.offset = side < 0 ? kKart - section.wallLeft : section.wallRight - kKart;
          // The point lies on the ground of the first road, so after the change the height is the
          // step between both roads. Where Switch finds no road there is nothing to compare.
          if (track.Switch(place, track.GroundAt(place).point, kKart)) {
            EXPECT_NEAR(place.height, 0, 0.25) << name << ", road " << road << " at " << at * 2;
          }
        }
      }
  }
}

TEST(TrackTest, SideRoadsLeadOffAndBack) {
  for (const std::string& name : kCourses) {
    Track track = Compile(name).track;
    for (size_t side = 1; side < track.roads.size(); ++side) {
      SCOPED_TRACE(name);
      const Road& road = track.roads[side];
      Place place = track.Find(track.PointAt(0, road.from - 10, 2));
      for (float way = 0; way < road.Length(); way += 0.5f) {
        Drive(track, place, track.PointAt(static_cast<int>(side), way, 0));
        // Near its ends the side road meets the main one and either may be the answer. Of 100
        // metres only those from 40 to 60 must be on the side road.
        bool inTheMiddle = way > road.Length() * 0.4f && way < road.Length() * 0.6f;
        ASSERT_TRUE(place.road == static_cast<int>(side) || !inTheMiddle) << way;
      }
      for (float way = road.to; way < road.to + 30; way += 0.5f) Drive(track, place, track.PointAt(0, way, 0));
      EXPECT_EQ(place.road, 0);
      EXPECT_NEAR(track.Along(place), road.to + 30, 2);
    }
  }
}

// Drivers take a boost on their way, but no ice, and leave the road for neither.
TEST(TrackTest, RacingLinesLeadOverBoosts) {
  const Track plain = CompileTrack(kRound, "").track;
  const struct {
    const char* pad;
    bool leadsOver;
  } kCases[] = {{"pad boost at=60 offset=2 width=3", true},
                {"pad boost at=4 offset=3 width=3", true},  // just behind the line, where the road begins anew
                {"pad jump at=60 offset=5.5 width=3", true},
                {"pad ice at=60 offset=2 width=3", false}};
  for (auto& c : kCases) {
    SCOPED_TRACE(c.pad);
    const Track track = CompileTrack(kRound + c.pad, "").track;
    const Pad& pad = track.pads[0];
    const std::vector<Section>& sections = track.roads[0].sections;
    for (int line = 1; line < kLines; ++line) {
      for (size_t i = 0; i < sections.size(); ++i) {
        if (!c.leadsOver) {
          EXPECT_EQ(sections[i].line[line], plain.roads[0].sections[i].line[line]);
        }
        EXPECT_LT(Abs(sections[i].line[line]), sections[i].edgeRight);
        // The first section is compared with the last, since the road is a ring and a swerve could
        // hide at the line.
        const float before = sections[i > 0 ? i - 1 : sections.size() - 1].line[line];
        EXPECT_LT(Abs(sections[i].line[line] - before), kSpacing / 3) << "a swerve at " << i * 2;
      }
      // The first section behind the start of the pad: with sections 2 metres apart, a pad from 59
      // gives 29 + 1, which lies at 60.
      const float over = sections[static_cast<size_t>(pad.from / kSpacing) + 1].line[line];
      EXPECT_TRUE(!c.leadsOver || (over > pad.left && over < pad.right)) << "line " << line << " at " << over;
    }
  }
}

TEST(TrackTest, MistakesInATextAreNamedWithTheirLine) {
  EXPECT_NO_THROW(CompileTrack(kRound, "round"));
  for (std::string wrong :
       {"boxs at=20", "boxes at=9000", "boxes at=20 cuont=3", "boxes", "pad lava at=20", "tunnel from=60 to=20",
        "coins from=x to=20", "side from=20 to=25 right", "side from=-40 to=90 right", "check at=20 group=1e9",
        "scenery palm from=-30", "ramp at=60 length=0", "at 1e9 0", "twist from=40 to=80 turn=90", "at 5 O 2",
        "scenery palm rigth", "scenery \"palm", "pad boost at=-5", "side from=20 to=90 right 1 2"}) {
    try {
      CompileTrack(kRound + wrong, "round");
      ADD_FAILURE() << wrong;
    } catch (const TrackError& error) {
      // Searching backwards from 0 can only match at the very start, so this asks for a prefix.
      // Other types of exception aren't caught here and fail the test.
      EXPECT_EQ(std::string(error.what()).rfind("round:6: ", 0), 0u) << error.what();
    }
  }
}

// Drivers go round a mover where it will be when they get there. A slow one looks so far ahead that the mover has gone
// there and back by then.
TEST(TrackTest, MoversComeToWhereTheyWereForeseen) {
  RaceSetup::Open(CONTENT_DIR);
  RaceSetup setup;
  setup.track = "kite_heights";
  World world(setup.Read());
  uint32_t words[MAX_KART_CNT] = {};
  while (!world.state.started) world.Step(kStep, words);
  constexpr int kAhead = 8;  // seconds
  std::vector<V3> foreseen;
  // Asked once the race has started; 480 steps later the same question without a time ahead must
  // give the same places.
  for (size_t i = 0; i < world.track.movers.size(); ++i)
    foreseen.push_back(world.MoverAt(world.track.movers[i], i, kAhead));
  for (int step = 0; step < kAhead * 60; ++step) world.Step(kStep, words);
  for (size_t i = 0; i < foreseen.size(); ++i)
    EXPECT_LT(Length(world.MoverAt(world.track.movers[i], i) - foreseen[i]), 0.1f) << "mover " << i;
}

// All arrive, nobody is stuck, few fall at jumps, few throw the wheel about, and the strong ones are a few per cent
// faster than the weak.
TEST(TrackTest, ComputerDriversRaceWell) {
  RaceSetup::Open(CONTENT_DIR);
  for (const std::string& name : kCourses) {
    SCOPED_TRACE(name);
    const float length = Compile(name).track.LapLength();
    // On a lap of 1000 metres this is 25 seconds, so strength 0, the fastest, has to need more
    // than 25.25. Each later strength must be over 1 per cent slower than the one before, and the
    // last must stay below 50.
    float before = length / 40;  // seconds a lap: nobody is faster
    int falls = 0, throws = 0, driven = 0;
    for (int strength = 0; strength < 3; ++strength) {
      float lap = 0;
      for (uint32_t seed = 1; seed <= 2; ++seed) {
        SCOPED_TRACE("strength " + std::to_string(strength) + " seed " + std::to_string(seed));
        RaceSetup setup;
        setup.track = name;
        setup.seed = seed;
        setup.strength = strength;
        setup.mode = seed % 2 ? IGM_Item : IGM_Speed;
        World world(setup.Read());
        uint32_t words[MAX_KART_CNT] = {};
        float standing[MAX_KART_CNT] = {}, away[MAX_KART_CNT] = {}, turned[MAX_KART_CNT] = {}, since[MAX_KART_CNT] = {};
        while (!world.state.over && world.state.time < 400) {
          world.Step(kStep, words);
          world.events.clear();
          for (int i = 0; i < world.Count(); ++i) {
            const Kart& kart = world.state.karts[i];
            standing[i] = world.state.started && !kart.finished && kart.speed < 2 ? standing[i] + kStep : 0;
            ASSERT_LT(standing[i], 3) << "kart " << i << " at " << kart.along;
            // Counts a fall once, in the step where respawn leaves 0, so away may only be updated
            // after this.
            falls += kart.respawn > 0 && away[i] <= 0;
            away[i] = kart.respawn;
            // From one side to the other within a moment, though nobody drifts.
            since[i] += kStep;
            if (float wheel = SteerOf(kart.applied); kart.drift != 0) {
              turned[i] = 0;
            } else if (Abs(wheel) > 0.6f) {
              // From 0.9 to -0.7 within half a second the product is -0.63 and it counts. While
              // the wheel stays beyond 0.6, since is set back in each step, so it measures the
              // time since the last hard turn ended.
              throws += wheel * turned[i] < 0 && since[i] < 0.8f;
              turned[i] = wheel, since[i] = 0;
            }
          }
        }
        driven += world.Count() * setup.laps;
        for (int i = 0; i < world.Count(); ++i) {
          EXPECT_TRUE(world.state.karts[i].finished) << "kart " << i;
          // The 2 is the number of seeds, which makes lap the mean over both races. It has to
          // change together with that loop.
          lap += world.state.karts[i].finishTime / static_cast<float>(world.Count() * setup.laps * 2);
        }
      }
      EXPECT_GT(lap, before * 1.01f) << "the weaker, the slower";
      before = lap;
    }
    EXPECT_LT(before, length / 20);
    EXPECT_LT(falls, 12);
    EXPECT_LT(throws, driven * 5) << "in each lap of a kart";
  }
}
