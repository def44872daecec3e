/*
 * Builds records of a race by hand and checks what VisualRecord::Decode makes of them. A record is
 * put together from one kart out of KartWith, which is zero but for a single number, and the
 * sections out of Rest that follow the karts. Decode takes the bytes and the number of karts, and
 * returns an empty text or the reason for refusing them. The tests go from single numbers in the
 * kart's head, through the parts of varying length, to records that are cut short or hold a bad
 * count. The last test stands apart and looks for the winner in a list of results.
 */
#include "record/VisualRecord.h"

#include <gtest/gtest.h>

using engine::Bytes;
using engine::ByteWriter;

namespace {

// The last two bytes of the head, at 180, count the results that come between head and wheels.
// There are eight wheels of 37 bytes each.
constexpr size_t kHead = 182, kWheels = 8 * 37;

// The head of a kart with one number in it, its wheels, and no events.
template <class T>
Bytes KartWith(size_t offset, T value) {
  // Four bytes come before the head and offsets don't include them; the last two are the number of
  // events, 0. With 182 and 296 between them that is 484 bytes.
  Bytes bytes(4 + kHead + kWheels + 2);
  // Copied bytewise because fields lie at odd places, such as 99, where a float can't simply be
  // assigned.
  std::memcpy(bytes.data() + 4 + offset, &value, sizeof value);
  return bytes;
}

// What follows the karts: no ghost, no event, three boxes, a coin, a checkpoint, one thing of each kind.
Bytes Rest() {
  ByteWriter out;
  // Writes 1, 2, 3 and so on, so that the value of a float tells its place.
  auto numbers = [&](int count) {
    for (int i = 1; i <= count; ++i) out.Write(static_cast<float>(i));
  };
  // These first three bytes are what the test with events cuts off to put its own in their place.
  out.Write(uint8_t{0}), out.Write(int16_t{0});
  // Three lists, each led by its length: boxes 1, 0, 1, then one coin, then one checkpoint with
  // the value 2.
  for (int byte : {3, 1, 0, 1, 1, 1, 1, 2}) out.Write(static_cast<uint8_t>(byte));
  // One object with id 7 and two places of seven floats each, so the second place begins with the
  // 8.
  out.Write(uint8_t{1}), out.Write(int16_t{7}), out.Write(int16_t{8}), out.Write(uint8_t{2}), numbers(14);
  out.Write(uint8_t{1}), out.Write(int16_t{9}), out.Write(int16_t{10}), numbers(7);
  out.Write(int16_t{1}), out.Write(int32_t{500}), out.Write(int32_t{501}), out.Write(int16_t{18}),
      out.Write(int16_t{300});
  numbers(7), out.Write(int16_t{-1}), out.Write(int16_t{1});
  return out.Take();
}

Bytes operator+(Bytes a, const Bytes& b) {
  a.insert(a.end(), b.begin(), b.end());
  return a;
}

}  // namespace

TEST(VisualRecord, KartNumbersLieWhereTheSimulationPutsThem) {
  VisualRecord record;
  // The type of value decides how many bytes are written, so each literal below needs the width of
  // its field: 30001 is an int and fills four bytes.
  auto check = [&](size_t offset, auto value, auto VisKart::*field) {
    ASSERT_EQ(record.Decode(KartWith(offset, value) + Rest(), 1), "") << offset;
    EXPECT_EQ(record.karts[0].*field, value) << offset;
  };
  check(0, uint32_t{0x8001}, &VisKart::kart_status);
  check(6, uint32_t{0x464}, &VisKart::kart_ctrl);
  check(66, 2.5f, &VisKart::visualYaw);
  check(86, 2.5f, &VisKart::jump_height);
  check(90, uint8_t{3}, &VisKart::cur_lap);
  check(99, 2.5f, &VisKart::raceTime);
  check(105, uint8_t{3}, &VisKart::kartRank);
  check(116, 30001, &VisKart::kartToolId);
  check(132, 2.5f, &VisKart::beginEngineValue);
  check(143, 2.5f, &VisKart::kartDriftScoreSection);
  check(156, 12, &VisKart::kartCheckPointScore);
  check(173, 2.5f, &VisKart::skillClickTime);
  check(178, int16_t{2}, &VisKart::skillCount);
}

TEST(VisualRecord, EverySectionIsReadBehindResultsAndEvents) {
  ByteWriter result;
  result.Write(uint8_t{1}), result.Write(uint8_t{2});
  // Numbers from 0 to 20, so the field read last, skill_sec_in_drift, has to be 20.
  for (int i = 0; i < 21; ++i) result.Write(int32_t{i});
  // A count of 2 with three numbers for each skill, (3, 5, 4) and (103, 1, 1), then a count of 1
  // with the pair (7, 6) for the item.
  for (int32_t value : {2, 3, 5, 4, 103, 1, 1, 1, 7, 6}) result.Write(value);  // two skills, and one item

  ByteWriter events;
  // Four events of different lengths. One read too short or too long would shift those behind it,
  // so the coin at the end also vouches for the others.
  events.Write(int16_t{4});
  events.Write(int32_t{7}), events.Write(int16_t{2});
  for (int i = 1; i <= 6; ++i) events.Write(static_cast<float>(i));
  events.Write(int32_t{1000});  // of a kind that nobody knows: a type and nothing else
  events.Write(int32_t{17}), events.Write(int16_t{4}), events.Write(int32_t{10});
  events.Write(int32_t{16});

  Bytes kart = KartWith(180, int16_t{1});
  // Drops the empty list of events, as the list built above brings its own count.
  kart.resize(kart.size() - 2);
  Bytes written = result.Take();
  kart.insert(kart.begin() + 4 + kHead, written.begin(), written.end());

  ByteWriter race;
  race.Write(uint8_t{0}), race.Write(int16_t{3});
  race.Write(int32_t{7});  // of a kart's kinds: in the race's list a type and nothing else
  race.Write(int32_t{5});
  // Seven numbers of two bytes: the third is the owner, 3, the fifth the number of targets, 2, and
  // the targets 4 and 6 follow.
  for (int value : {10, -1, 3, 0, 2, 4, 6}) race.Write(static_cast<int16_t>(value));
  race.Write(int32_t{3}), race.Write(int16_t{-1}), race.Write(uint8_t{5});

  Bytes rest = Rest();
  rest.erase(rest.begin(), rest.begin() + 3);
  VisualRecord record;
  ASSERT_EQ(record.Decode(kart + events.Take() + race.Take() + rest, 1), "");
  const VisKart& read = record.karts[0];
  EXPECT_EQ(read.result.skill_sec_in_drift, 20);
  ASSERT_EQ(read.result.all_skill_results.size(), 2u);
  EXPECT_EQ(read.result.all_skill_results[1].skill_id, 103);
  EXPECT_EQ(read.result.hit_by_item_results.at(0).hit_num, 6);

  ASSERT_EQ(read.events.size(), 4u);
  EXPECT_EQ(read.events[0].As<VisCrash>().kind, RzCrashType::CT_KART_LOSE);
  EXPECT_EQ(read.events[0].As<VisCrash>().normal[2], 6);
  EXPECT_EQ(read.events[2].As<VisCombo>().reason, RzComboType::CT_SkillInDrift);
  EXPECT_EQ(read.events[3].type, VisEvtType::VKE_GET_COIN);

  ASSERT_EQ(record.events.size(), 3u);
  const auto& hit = record.events[1].As<VisToolHit>();
  EXPECT_EQ(hit.owner, 3);
  EXPECT_EQ((std::vector<int>{hit.targets, hit.targets + hit.count}), (std::vector<int>{4, 6}));
  EXPECT_EQ(record.events[2].As<VisKartFinish>().kart, 5);

  EXPECT_EQ(record.toolboxes, (Bytes{1, 0, 1}));
  EXPECT_EQ(record.checkpoints, (Bytes{2}));
  EXPECT_EQ(record.pathObjects.at(0).pos.at(1).x, 8);
  EXPECT_EQ(record.rotatingObjects.at(0).id, 9);
  EXPECT_EQ(record.skillObjects.at(0).instKey, 501);
  EXPECT_EQ(record.skillObjects.at(0).targetKartId, -1);
}

TEST(VisualRecord, WhatIsDamagedIsRefusedWithItsReason) {
  VisualRecord record;
  Bytes whole = KartWith(0, uint32_t{0}) + Rest();
  ASSERT_EQ(record.Decode(whole, 1), "");
  // Each shorter piece of a good record has to be refused with the same reason, wherever the cut
  // falls. ASSERT stops at the first that isn't.
  for (size_t size = 0; size < whole.size(); ++size)
    ASSERT_EQ(record.Decode(std::span(whole).first(size), 1), "RzVWorld.ParseVisData: the record ends too early")
        << size;
  // The length of the kart plus the three bytes for no ghost and no events, which is where the
  // number of boxes lies.
  size_t boxes = whole.size() - Rest().size() + 3;
  whole[boxes] = 81;
  EXPECT_EQ(record.Decode(whole, 1), "RzVWorld.ParseVisData: toolBoxNum = 81");
}

TEST(RzResultData, NamesTheFirstWinner) {
  RzResultData data;
  // Without results the answer is 0, so a caller can't tell an empty list from a win by the first.
  EXPECT_EQ(data.GetWinnerIdx(), 0);
  for (uint8_t rank : {2, 1, 1}) data.result.emplace_back().kart_rank = rank;
  EXPECT_EQ(data.GetWinnerIdx(), 1);
}
