// The packets of a room on the local network, against bytes written by hand, and against bytes that nobody should
// write.
#include <gtest/gtest.h>

#include <random>

#include "online/LanPKG.h"
#include "simulation/Contract.h"

using engine::Bytes;
using enum LanPKG_ID;
using Sender = LanPKG::Sender;

namespace {

// left is a copy, so the sum can be built up without changing its parts.
Bytes operator+(Bytes left, const Bytes& right) { return left.insert(left.end(), right.begin(), right.end()), left; }
// Lowest byte first: 1234 is 0x04d2 and becomes d2 04 00 00. The change to unsigned makes the
// shifts plain for negative values too.
Bytes Int(int32_t value) {
  auto bits = static_cast<uint32_t>(value);
  return {uint8_t(bits), uint8_t(bits >> 8), uint8_t(bits >> 16), uint8_t(bits >> 24)};
}

// A racer as he travels: the order of his fields is that of these numbers.
RzPlayerData Racer(int idx, int slot) {
  RzPlayerData racer;
  // Eight different bytes, so a wrong byte order would show. The ids below differ from each other
  // for the same reason: two swapped fields would change the bytes.
  racer.uid = 0x0102030405060708;
  racer.playerName = "Zoë";
  racer.kartId = 1, racer.kartSkinId = 2, racer.wheelId = 3, racer.charId = 4, racer.charSkinId = 5,
  racer.charHatId = 6, racer.aerialId = 7, racer.paintFacadeId = 8, racer.gasFacadeId = 9, racer.treadFacadeId = 10;
  racer.playerIdx = idx, racer.inGamePos = slot;
  racer.isAIPlayer = true, racer.aiId = 13, racer.aiKartId = 14, racer.aiTrackData = {15, 16};
  return racer;
}
Bytes TenIds() {
  Bytes bytes;
  for (int id = 1; id <= 10; ++id) bytes = bytes + Int(id);
  return bytes;
}
Bytes RacerBytes(int idx, int slot) {
  // The name is 4 bytes long and not 3, because ë takes two in UTF-8. The list at the end has its
  // count, 2, in front. All in all a racer takes 82 bytes.
  return Bytes{8, 7, 6, 5, 4, 3, 2, 1, 4, 'Z', 'o', 0xc3, 0xab} + TenIds() + Int(idx) + Int(slot) + Bytes{1} + Int(13) +
         Int(14) + Int(2) + Int(15) + Int(16);
}
Bytes StartBytes(int laps, int own, const std::vector<std::pair<int, int>>& racers) {
  // First the kind in one byte, then two-byte numbers with the lowest byte first, except for laps
  // and the count of racers, which take four.
  Bytes bytes = Bytes{2, 1, 0} + Int(laps) + Bytes{5, 0, uint8_t(own), 0} + Int(static_cast<int>(racers.size()));
  for (auto [idx, slot] : racers) bytes = bytes + RacerBytes(idx, slot);
  return bytes;
}

// One packet in both forms: fill sets the fields of an LanPKG, and bytes is what packing it must
// give, written without help from the code under test.
struct Example {
  const char* name;
  Sender sender;
  LanPKG_ID id;
  void (*fill)(LanPKG&);
  Bytes bytes;
};
// Built once and kept, since the last test asks for it again and again. None of the byte rows is
// empty, which that test relies on when it picks a byte to change. Note that "kart" carries just
// three of the racer's ids, whereas "look" carries all ten.
const std::vector<Example>& Examples() {
  static const std::vector<Example> examples = {
      {"start", Sender::Host, LPI_SC_StartLoad,
       [](LanPKG& p) {
         p.pkgBody_StartLoad = {1, 3, 5, 1, {Racer(0, 1), Racer(1, 0)}};
       },
       StartBytes(3, 1, {{0, 1}, {1, 0}})},
      {"loaded", Sender::Client, LPI_CS_FinishLoad, [](LanPKG&) {}, {3}},
      {"room", Sender::Host, LPI_SSC_RoomSetting,
       [](LanPKG& p) {
         p.pkgRoom_Setting = {1234, 1};
       },
       Bytes{4} + Int(1234) + Int(1)},
      {"kart", Sender::Client, LPI_CS_EQUIP, [](LanPKG& p) { p.pkgBody_JoinKartInfo.kpd = Racer(0, 0); },
       Bytes{5} + Int(4) + Int(1) + Int(3)},
      {"players", Sender::Host, LPI_SSC_KartInfo, [](LanPKG& p) { p.pdBody_AllKarts.all_player_karts = {Racer(3, 0)}; },
       Bytes{6} + Int(1) + RacerBytes(3, 0)},
      {"index", Sender::Host, LPI_SC_INDEX, [](LanPKG& p) { p.pk_s2c_index.local_PlayerIdx = 2; }, Bytes{7} + Int(2)},
      {"name", Sender::Client, LPI_CS_Name,
       [](LanPKG& p) {
         // The index takes four bytes, the name has its length in front, and the number 9 takes
         // eight.
         p.pdBody_Name = {2, "Ann", 9};
       },
       Bytes{8} + Int(2) + Bytes{3, 'A', 'n', 'n', 9, 0, 0, 0, 0, 0, 0, 0}},
      {"result", Sender::Host, LPI_CS_GameResult,
       [](LanPKG& p) {
         // The first result stays all zero, to show that such an entry still takes its full 13
         // bytes: three numbers of four and a flag of one.
         p.pkgBody_GameResult.results.assign(2, {});
         p.pkgBody_GameResult.results[1].idx = 1, p.pkgBody_GameResult.results[1].rank = 1;
         p.pkgBody_GameResult.results[1].time = 61000, p.pkgBody_GameResult.results[1].isFinish = true;
       },
       Bytes{9} + Int(2) + Int(0) + Int(0) + Int(0) + Bytes{0} + Int(1) + Int(1) + Int(61000) + Bytes{1}},
      {"state", Sender::Host, LPI_SC_StateUpdate,
       [](LanPKG& p) {
         p.pkgBody_StateUpdate.state_info = {7, 8, 9};
       },
       Bytes{12} + Int(3) + Bytes{7, 8, 9}},
      {"input",
       Sender::Client,
       LPI_CS_LanInput,
       [](LanPKG& p) {
         // The length of this buffer takes one byte, unlike the state above, whose count takes
         // four.
         p.pkgBody_LanInput.buff = {7, 8};
       },
       {14, 2, 7, 8}},
      {"ping",
       Sender::Client,
       LPI_CS_Ping,
       [](LanPKG& p) { p.pkgBody_Ping.time_stamp = 5; },
       {16, 5, 0, 0, 0, 0, 0, 0, 0}},
      {"look", Sender::Client, LPI_CS_Look, [](LanPKG& p) { p.pkgBody_Look.worn = Racer(0, 0); }, Bytes{17} + TenIds()},
      {"rules", Sender::Host, LPI_SSC_Rules,
       [](LanPKG& p) {
         p.pkgBody_Rules = {1, 5};
       },
       Bytes{18, 1, 0} + Int(5)},
      {"away", Sender::Client, LPI_CS_Away, [](LanPKG& p) { p.pkgBody_Away.isAway = true; }, {19, 1}},
  };
  return examples;
}

}  // namespace

TEST(LanPacket, TravelsInTheAgreedBytes) {
  // Both directions are checked against the same handwritten bytes. A mistake made alike in pack
  // and unpack would pass a mere round trip, but not this.
  for (const Example& example : Examples()) {
    SCOPED_TRACE(example.name);
    LanPKG sent, received, again;
    sent.pkgId = example.id;
    example.fill(sent);
    auto bytes = sent.pack();
    EXPECT_EQ(Bytes(bytes.begin(), bytes.end()), example.bytes);
    // What was received and is packed anew is the same again: nothing was lost on the way.
    ASSERT_TRUE(received.unpack(example.bytes, example.sender));
    EXPECT_EQ(received.pkgId, example.id);
    auto forwarded = received.pack();
    EXPECT_EQ(Bytes(forwarded.begin(), forwarded.end()), example.bytes);
  }
}

TEST(LanPacket, IsRefusedWholeWhenSomethingIsWrong) {
  // The five bytes after the index claim a name far longer than the single letter that follows, so
  // the length has to be held against what is left of the packet.
  Bytes longName = Bytes{8} + Int(0) + Bytes{0xff, 0xff, 0xff, 0xff, 0x7f, 'A'};
  // Some rows are refused for their bytes and others for their sender: input, kind 14, is fine
  // from a client but not from a host. In a start packet the index of a racer must be his place in
  // the list, and the slots must be 0 up to the count less one, without repeats. So one racer with
  // slot 1 is refused.
  const std::tuple<const char*, Sender, Bytes> cases[] = {
      {"nothing at all", Sender::Host, {}},
      {"an unknown kind", Sender::Host, {99}},
      {"a kind that nobody sends", Sender::Client, {1}},
      {"a client that begins the race", Sender::Client, {15}},
      {"a host that drives", Sender::Host, {14, 0}},
      {"more bytes than its layout", Sender::Client, {3, 0}},
      {"a name longer than the packet", Sender::Client, longName},
      {"a name that is no text", Sender::Client, Bytes{8} + Int(0) + Bytes{1, 0xff, 0, 0, 0, 0, 0, 0, 0, 0}},
      {"a state longer than the packet", Sender::Host, Bytes{12} + Int(4) + Bytes{1, 2, 3}},
      {"two billion players", Sender::Host, Bytes{6} + Int(0x7fffffff)},
      {"a race for nobody", Sender::Host, StartBytes(3, 0, {})},
      {"a race without laps", Sender::Host, StartBytes(0, 0, {{0, 0}})},
      {"rules without laps", Sender::Host, Bytes{18, 0, 0} + Int(0)},
      {"a race without this player", Sender::Host, StartBytes(3, 1, {{0, 0}})},
      {"two in one place", Sender::Host, StartBytes(3, 0, {{0, 0}, {1, 0}})},
      {"a place that the grid has not", Sender::Host, StartBytes(3, 0, {{0, 1}})},
      {"a player in the wrong line", Sender::Host, StartBytes(3, 0, {{1, 0}, {0, 1}})},
      {"a rank that the race has not", Sender::Host, Bytes{9} + Int(1) + Int(0) + Int(8) + Int(0) + Bytes{1}},
  };
  for (const auto& [name, sender, bytes] : cases) {
    LanPKG packet;
    // Filled beforehand, so that a refusal that had already written the kind or a part of a body
    // would show below.
    packet.pkgId = LPI_CS_Ping;
    packet.pkgBody_StateUpdate.state_info = {1};
    EXPECT_FALSE(packet.unpack(bytes, sender)) << name;
    EXPECT_EQ(packet.pkgId, LPI_CS_Ping) << name;
    EXPECT_EQ(packet.pkgBody_StateUpdate.state_info, Bytes{1}) << name;
  }
}

TEST(LanPacket, TooLongToBeSentIsAnError) {
  LanPKG packet;
  packet.pkgId = LPI_SC_StateUpdate;
  // One byte for the kind and four for the count leave 4091 of the 4096 for the state itself. One
  // byte more, below, must throw instead of being cut.
  packet.pkgBody_StateUpdate.state_info.resize(LanPKG_Body_StateUpdate::kMost);
  EXPECT_EQ(packet.pack().size(), 4096u);
  packet.pkgBody_StateUpdate.state_info.push_back(0);
  EXPECT_THROW(packet.pack(), std::length_error);
  packet.pkgId = LPI_SSC_KartInfo;
  packet.pdBody_AllKarts.all_player_karts.assign(8, Racer(0, 0));
  // Eight ordinary racers take 5 + 8 * 82 = 661 bytes and would fit. The long name brings that to
  // more than 4600.
  packet.pdBody_AllKarts.all_player_karts[0].playerName.assign(4000, 'a');
  EXPECT_THROW(packet.pack(), std::length_error);
}

// Damaged, cut and invented packets: whatever is taken from them keeps to the bounds that the race relies on.
TEST(LanPacket, NoRubbishGetsThrough) {
  // The fixed seed gives the same packets on every run, so a failure can be repeated.
  std::mt19937 random(1);
  auto below = [&](size_t count) { return random() % count; };
  // One packet serves for all turns, so bodies taken earlier are checked again after later ones of
  // other kinds.
  LanPKG packet;
  int taken = 0;
  for (int i = 0; i < 1'000'000; ++i) {
    Bytes bytes = Examples()[below(Examples().size())].bytes;
    switch (below(4)) {
      // The + 1 lets the cut length be anything from zero to the full length, so some packets stay
      // whole.
      case 0: bytes.resize(below(bytes.size() + 1)); break;
      case 1:
        // Up to 199 bytes of pure chance. Few of these get past the kind, which is why the other
        // branches start from good examples.
        bytes.resize(below(200));
        for (uint8_t& byte : bytes) byte = static_cast<uint8_t>(random());
        break;
      default:
        // Half of the turns come here, with one to four bytes changed. The rest stays valid, so
        // the damage reaches counts and indexes deep in a body.
        for (size_t changes = 1 + below(4); changes > 0; --changes)
          bytes[below(bytes.size())] = static_cast<uint8_t>(random());
    }
    // The sender is drawn too, so good bytes from the wrong side are among the refused.
    if (!packet.unpack(bytes, below(2) == 0 ? Sender::Host : Sender::Client)) continue;
    ++taken;
    const LanPKG_Body_StartLoad& start = packet.pkgBody_StartLoad;
    ASSERT_LE(start.all_player_karts.size(), size_t{MAX_KART_CNT});
    // Until a start packet has been taken the list is empty and the index is 0. The max with 1
    // allows for that, while a list with racers needs an index inside it.
    ASSERT_LT(start.local_playerIdx, std::max<size_t>(start.all_player_karts.size(), 1));
    for (const RzPlayerData& racer : start.all_player_karts) ASSERT_LT(racer.inGamePos, MAX_KART_CNT);
    ASSERT_LE(packet.pdBody_AllKarts.all_player_karts.size(), size_t{MAX_KART_CNT});
    ASSERT_LE(packet.pkgBody_LanInput.buff.size(), LanPKG_Body_LanInput::kMost);
  }
  // Without this a decoder that refused everything would pass the test.
  EXPECT_GT(taken, 1000) << "most were refused before their bodies were read";
}
