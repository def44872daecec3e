// Races over the internet, from both ends of the line.
#include <chrono>
#include <cstdlib>
#include <map>
#include <nlohmann/json.hpp>

#include "LinkedRace.h"
#include "gameserver/Matches.h"

using namespace sim;
using nlohmann::json;
using enum UdpPKG_ID;

namespace {

// The content is opened once for the whole suite, before the first test makes a RaceSetup, and
// each test then builds its own race on it.
class BattleTest : public testing::Test {
 protected:
  static void SetUpTestSuite() { RaceSetup::Open(CONTENT_DIR); }
};

}  // namespace

TEST_F(BattleTest, EverybodyHearsHowItEnded) {
  RaceSetup setup;
  setup.humans = 3;
  setup.laps = 1;
  LinkedBattle race(setup);
  std::map<VisEvtType, int> told;
  // At most 14400 steps, so a race that never ends fails at the assertion below instead of hanging
  // the test.
  for (int step = 0; step < 60 * 240 && !race.battle.IsOver(); ++step) {
    race.Step();
    // Counted after each step rather than at the end, so an event that reached this guest twice
    // would raise its count to 2 and fail the checks below.
    for (const VisEvent& event : race.guests[1].race.Look().events) ++told[event.type];
  }
  ASSERT_TRUE(race.battle.IsOver());
  EXPECT_LE(race.longest, 1200) << "a router would cut it up";
  EXPECT_EQ(told[VWE_RACE_START], 1);
  EXPECT_EQ(told[VWE_RACE_FINISH], 1);
  // Half a second is taken off the host's clock; with an end at 90 s, a kart that finished at 89.7
  // s is skipped below and one at 89.2 s is compared.
  const float heardUntil = race.Host().state.time - 0.5f;  // what happened later is still on its way
  for (auto& guest : race.guests) {
    SCOPED_TRACE(guest.kart);
    RzResultData result = guest.race.Result();
    for (int i = 0; i < MAX_KART_CNT; ++i) {
      SCOPED_TRACE(i);
      const Kart& kart = race.Host().state.karts[i];
      if (kart.finishTime > heardUntil) continue;
      const RzKartResult& heard = result.result[static_cast<size_t>(i)];
      EXPECT_EQ(heard.is_finish_race, kart.finished);
      EXPECT_EQ(heard.kart_rank, kart.rank);
      // A kart that did not finish is compared as well: whatever time the guest holds for it is
      // ignored, and the host's finishTime has to be 0.
      EXPECT_EQ(kart.finished ? heard.kart_race_time : 0, kart.finishTime);
      EXPECT_EQ(heard.race_nitro_times, kart.counters.nitros);
    }
  }
}

// Kart 0 belongs to the one human and kart 1 replays a recorded lap. The guest's view of the ghost
// is checked for jumps, and the guest's own kart against the host's.
TEST_F(BattleTest, AGhostDrivesAsRecordedWhileTheServerReferees) {
  RaceSetup setup;
  setup.karts = 2, setup.humans = setup.laps = 1;
  setup.playMode = RzReplayMode::RM_Ghost;
  setup.replay = RecordedLap();
  LinkedBattle race(setup);
  HostedRace& guest = race.guests[0].race;
  // Each call serializes and decodes the guest's race anew, so the position is what the picture
  // would get and not the state of the world.
  auto ghost = [&] { return guest.Look().karts[1].realPose.position; };
  while (guest.World().state.time < 1) race.Step();
  // The loop header takes the position before each step, so the distance checked inside is what
  // the ghost moved in exactly one step.
  for (engine::Vector3 last = ghost(); !race.Host().state.over; last = ghost()) {
    race.Step();
    ASSERT_LT(Distance(ghost(), last), 2) << "after " << guest.World().state.time << " s";
    // The two worlds run at the two ends of a line and need not agree exactly; the check only
    // keeps the guest within 30 of the host.
    ASSERT_NEAR(guest.World().state.karts[0].distance, race.Host().state.karts[0].distance, 30);
  }
}

// The same packets are sent twice, first from a foreign end and then from the player's own. The
// second round proves that they are well formed, so the refusal in the first can only come from
// where they were sent.
TEST_F(BattleTest, DatagramsFromElsewhereAreNobodys) {
  RaceSetup setup;
  setup.humans = 2;
  LinkedBattle race(setup);
  while (race.Host().state.time < 5) race.Step();
  // The first player's line is dead, and somebody sends inputs with his id.
  race.guests[0].isSilent = true;
  // Sends one connect and then 59 inputs that brake for player 0, and tells whether the host
  // applied the brake to his kart in at least one step.
  auto canBrake = [&](const Battle::End& from) {
    bool brakes = false;
    UdpPKG_CS packet;
    for (int step = 0; step < 60; ++step) {
      // The connect comes first, so the foreign end also gets its chance to take over the seat
      // before it sends inputs.
      packet.pkgId = step == 0 ? UPI_CS_Connect : UPI_CS_Input;
      // Out writes into memory that must already be there, so the buffer gets its greatest size
      // first and is cut to the written length afterwards.
      packet.bodyInput.buff.resize(RzUdpProto_Input::kMost);
      Out input(packet.bodyInput.buff.data(), RzUdpProto_Input::kMost);
      // Stamped with the host's current step, so that the input is not refused merely for being
      // old.
      NetInput{race.Host().state.step, 0, {CTL_BRAKE | kSteerStraight}}.Write(2, input);
      packet.bodyInput.buff.resize(input.Size());
      race.battle.Receive(0, from, packet);
      race.Step();
      brakes |= (race.Host().state.karts[0].applied & CTL_BRAKE) != 0;
    }
    return brakes;
  };
  // This round must come first: had the player's own end braked before, a brake still applied
  // could be mistaken for the stranger's.
  EXPECT_FALSE(canBrake({1, 99}));
  EXPECT_TRUE(canBrake(LinkedBattle::EndOf(race.guests[0])));
}

// Damaged, cut and foreign datagrams at both ends: for a second here, or as long as RONDEL_FUZZ_SECONDS says.
TEST_F(BattleTest, NoDatagramBringsItDown) {
  const char* wish = std::getenv("RONDEL_FUZZ_SECONDS");
  const char* again = std::getenv("RONDEL_FUZZ_SEED");
  // The seed is printed before the first number is drawn, so a failed run can be repeated by
  // passing the same number back. Without one, the clock supplies it.
  Pcg chance{again ? std::strtoull(again, nullptr, 10) : static_cast<uint64_t>(std::time(nullptr))};
  std::printf("RONDEL_FUZZ_SEED=%llu\n", static_cast<unsigned long long>(chance.state));
  // A crash would lose whatever still sits in the output buffer, and the seed with it.
  std::fflush(stdout);
  // Text that is not a number counts as 0 for atof, and then no race is run at all.
  auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(wish ? std::atof(wish) : 1);
  RaceSetup setup;
  setup.humans = 2;
  int count = 0;
  while (std::chrono::steady_clock::now() < end) {
    LinkedBattle race(setup);
    // Changes the bytes in place. Of eight kinds, 0 cuts the datagram, 1 appends zeros and 2
    // replaces all its bytes; the other five keep length and content until the last loop.
    race.damage = [&](std::vector<uint8_t>& bytes) {
      ++count;
      int kind = chance.Below(8);
      if (kind == 0) bytes.resize(static_cast<size_t>(chance.Below(static_cast<int>(bytes.size()))));
      if (kind == 1) bytes.resize(bytes.size() + static_cast<size_t>(chance.Below(3000)));
      if (kind == 2) std::ranges::generate(bytes, [&] { return static_cast<uint8_t>(chance.Next()); });
      // The count runs down to 0 inclusive, so a draw of 0 changes one byte and a draw of 3
      // changes four. The check for empty bytes is needed because kind 0 can cut a datagram to
      // nothing.
      for (int i = chance.Below(4); i >= 0 && !bytes.empty(); --i)
        bytes[static_cast<size_t>(chance.Below(static_cast<int>(bytes.size())))] = static_cast<uint8_t>(chance.Next());
    };
    // After 1800 steps a fresh race begins, so damage also meets races that are only starting.
    for (int step = 0; step < 60 * 30 && std::chrono::steady_clock::now() < end; ++step) {
      race.Step();
      // Look expects the record to decode without an error, so damage that got into a guest's
      // world can show here even when nothing crashes.
      for (auto& guest : race.guests) guest.race.Look();
    }
  }
  std::printf("%d datagrams\n", count);
}

// Players who look for a race wait for it together; the computer drives the karts that are left.
TEST_F(BattleTest, PlayersFindEachOther) {
  std::map<int, std::map<uint32_t, json>> heard;  // the last of each kind, by player
  int datagrams = 0;
  Matches matches(
      9, 1, [&](const Battle::End&, std::span<const uint8_t>) { ++datagrams; },
      [&](int player, uint32_t id, const json& content) { heard[player][id] = content; });
  auto step = [&](int seconds) {
    for (int i = 0; i < 60 * seconds; ++i) matches.Step();
  };
  // A number far out of range, text in place of a number, an array and an empty object: each
  // sender must still get a seat, which the count of three players below confirms.
  matches.Hear(1, Matches::FindRace, {{"playerName", "Wren"}, {"kartBody", 2}, {"tyreId", 1e99}, {"roleId", "x"}});
  matches.Hear(2, Matches::FindRace, json::array());
  matches.Hear(3, Matches::FindRace, json::object());
  EXPECT_EQ(heard[1][Matches::Room]["players"].size(), 3);
  EXPECT_EQ(heard[3][Matches::Room]["seat"], 2);
  // Only the first of the two remaining players is ready, so the race has to begin by waiting: not
  // yet after 29 seconds, but by 31.
  matches.Hear(1, Matches::Ready, {{"ready", true}});
  matches.TakeOut(3);
  step(29);
  // Asked with contains because operator[] would create the missing entry.
  EXPECT_FALSE(heard[2].contains(Matches::Begin));
  step(2);
  const json &first = heard[1][Matches::Begin], &second = heard[2][Matches::Begin];
  ASSERT_EQ(first["players"].size(), MAX_KART_CNT);
  EXPECT_EQ(first["players"], second["players"]);
  EXPECT_NE(first["id"], second["id"]) << "whoever knows it speaks for this player";
  EXPECT_EQ(first["players"][0]["kartBody"], 2);
  // This was the seat of player 3, who left while waiting; a computer has it now.
  EXPECT_GE(first["players"][2]["aiId"], 0);
  EXPECT_FALSE(heard[3].contains(Matches::Begin));

  UdpPKG_CS packet;
  auto connect = [&](int64_t id) { packet.player_uid = id, matches.Receive({1, 1}, packet.pack()); };
  // The id arrives as text and goes into the packet as a number. Flipping its lowest bit, say 6 to
  // 7, gives the nearest wrong id, which must get no answer.
  connect(std::stoll(first["id"].get<std::string>()) ^ 1);
  EXPECT_EQ(datagrams, 0) << "nobody's";
  connect(std::stoll(first["id"].get<std::string>()));
  EXPECT_EQ(datagrams, 1);

  // The second player's line ends, and the first one falls silent. The others race on to the end.
  matches.TakeOut(2);
  // Four minutes are enough for the race to end without either player, and the match must then be
  // gone as well.
  step(60 * 4);
  EXPECT_EQ(heard[1][Matches::Result]["ranks"].size(), MAX_KART_CNT);
  EXPECT_FALSE(heard[2].contains(Matches::Result));
  EXPECT_TRUE(matches.IsIdle());
}
