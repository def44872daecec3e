// Maths, dates and containers.
#include <gtest/gtest.h>

#include "core/Containers.h"
#include "core/DateTimeHelper.h"
#include "core/MathUtils.h"
#include "core/Vibration.h"
#include "core/ZipUtils.h"
#include "engine/Device.h"
#include "engine/Frame.h"

using namespace engine;

TEST(MathUtils, Angles) {
  using M = MathUtils;
  // WrapAngle keeps both ends of -180 to 180, and 190 becomes 190 - 360 = -170. RoundAngle yields
  // 0 up to but not including 360. XZ2Degree counts from +z towards +x, so (1, 0) is 90.
  // DiffDegree takes the shorter way round: 350 and 10 are 20 apart, not 340. GetAngleStep centres
  // its sectors on the directions: with four of them, sector 0 ends just before 45, and -46, which
  // is 314, still belongs to sector 3.
  const std::pair<float, float> cases[] = {
      {M::WrapAngle(190), -170},      {M::WrapAngle(180), 180},     {M::WrapAngle(-180), -180},
      {M::RoundAngle(360), 0},        {M::RoundAngle(-90), 270},    {M::XZ2Degree(0, 1), 0},
      {M::XZ2Degree(1, 0), 90},       {M::XZ2Degree(0, -1), 180},   {M::XZ2Degree(-1, 0), 270},
      {M::DiffDegree(10, 350), 20},   {M::DiffDegree(350, 10), 20}, {M::DiffDegree(0, 180), 180},
      {M::GetAngleStep(44, 4), 0},    {M::GetAngleStep(45, 4), 1},  {M::GetAngleStep(-46, 4), 3},
      {M::GetShakeAngle(1, 0, 5), 0},
  };
  for (size_t i = 0; i < std::size(cases); ++i) EXPECT_EQ(cases[i].first, cases[i].second) << "case " << i;
  EXPECT_NEAR(M::GetShakeAngle(0.25f, 1, 5), 5, 1e-5);
  // 90 and 270 still count as front and 91 does not. 0 and 360 get different answers, so a caller
  // must not treat them as the same angle here.
  for (float front : {0.0f, -10.0f, 90.0f, 270.0f}) EXPECT_TRUE(M::AngleFaceFront(front)) << front;
  for (float side : {180.0f, 360.0f, 91.0f}) EXPECT_FALSE(M::AngleFaceFront(side)) << side;
}

TEST(MathUtils, DistancesAndPlaces) {
  EXPECT_EQ(FastSqrt::Sqrt(0), 0);
  EXPECT_EQ(FastSqrt::Sqrt(16), 4);
  // The root is an estimate: 5.125 is (4 + 25 / 4) / 2, one averaging step from 4, where the exact
  // distance is 5. Distance2D gives the same because it leaves out y.
  EXPECT_EQ(MathUtils::Distance(0, 0, 3, 4), 5.125f);
  EXPECT_EQ(MathUtils::Distance2D({0, 9, 0}, {3, -9, 4}), 5.125f);
  // The limit itself is still near. The estimate of 5.125 would already lie beyond it, so the
  // answer cannot rest on that.
  EXPECT_TRUE(MathUtils::IsNearBy(0, 0, 3, 4, 5));
  // Equal points with no time and no speed must not lead to a division by zero. Below, 1 * 4 moves
  // four units on, and 9 * 4 = 36 is cut off at the target.
  EXPECT_EQ(MathUtils::GetLerpPos({1, 2, 3}, {1, 2, 3}, 0, 0), (Vector3{1, 2, 3}));
  EXPECT_EQ(MathUtils::GetLerpPos({0, 0, 0}, {10, 0, 0}, 1, 4), (Vector3{4, 0, 0}));
  EXPECT_EQ(MathUtils::GetLerpPos({0, 0, 0}, {10, 0, 0}, 9, 4), (Vector3{10, 0, 0}));
  EXPECT_EQ(MathUtils::GetDistancePos({0, 0, 0}, {4, 0, 0}, 1, 2), (Vector3{1, 0, 0}));
  EXPECT_EQ(MathUtils::GetDistancePos({0, 0, 0}, {4, 0, 0}, 1, 9), (Vector3{0, 0, 0})) << "never backwards";
  EXPECT_TRUE(MathUtils::IsPointInPolygon(0.5f, 0.5f, {0, 0, 1, 0, 1, 1, 0, 1}));
  EXPECT_FALSE(MathUtils::IsPointInPolygon(2, 2, {0, 0, 1, 0, 1, 1, 0, 1}));
  auto places = MathUtils::ForeachPosByAngle(0, 0, 1, 0, 90, 180);
  ASSERT_EQ(places.size(), 4u);
  // The last two places mirror each other at x = 1 and x = -1, so their order in the list
  // alternates between the sides.
  EXPECT_NEAR(places[2].x, 1, 1e-5);
  EXPECT_NEAR(places[3].x, -1, 1e-5);
  // The multiple is found towards zero, so -7 gives -5 and not -10.
  EXPECT_EQ(MathUtils::ModTo(17, 5), 15);
  EXPECT_EQ(MathUtils::ModTo(-7, 5), -5);
}

TEST(MathUtils, DigitsAndColours) {
  using M = MathUtils;
  EXPECT_EQ(M::HexToDecimal('b'), 11);
  // What is no hexadecimal digit reads as 15, and 16 is written as the highest digit F.
  // DecimalToHex8 instead keeps the low eight bits: 511 is 0x1FF and leaves FF.
  EXPECT_EQ(M::HexToDecimal('g'), 15);
  EXPECT_EQ(M::DecimalToHexChar(16), 'F');
  EXPECT_EQ(M::DecimalToHex8(511), "FF");
  EXPECT_EQ(M::DecimalToHex24(1), "000001");
  EXPECT_EQ(M::DecimalToHex32(-1), "FFFFFFFF");
  EXPECT_EQ(M::IntToBinary(5, 4), "0101");
  // A space stands before a full group of eight bits, counted from the low end, even at the start
  // of the text. The 32-bit text has none in front.
  EXPECT_EQ(M::IntToBinary(5, 8), " 00000101");
  EXPECT_EQ(M::IntToBinary(511, 9), "1 11111111");
  EXPECT_EQ(M::IntToBinary(-1, 32), "11111111 11111111 11111111 11111111");
  // Red takes the highest byte and alpha the lowest. With full red the int is negative, hence the
  // cast before comparing.
  EXPECT_EQ(static_cast<uint32_t>(M::ColorToInt({1, 0, 0, 1})), 0xff0000ffu);
  EXPECT_EQ(M::IntToColor(static_cast<int>(0xff0000ff)), (Color{1, 0, 0, 1}));
}

TEST(MathUtils, Rectangles) {
  const Rect half{0, 0.5f, 0.5f, 0.5f};  // the upper left quarter of a texture
  // Texture coordinates count y from below and pixels from above: the top edge at 0.5 + 0.5 = 1
  // becomes pixel row 0. A texture without width, further down, leaves the rectangle as it was.
  Rect pixels = MathUtils::ConvertToPixels(half, 64, 32, true);
  EXPECT_EQ(pixels, (Rect{0, 0, 32, 16}));
  EXPECT_EQ(MathUtils::ConvertToTexCoords(pixels, 64, 32), half);
  EXPECT_EQ(MathUtils::ConvertToTexCoords(half, 0, 32), half);
  // The result is the shift that brings the rectangle inside, not its new place: from x = -2 it
  // takes +2 to reach 0.
  EXPECT_EQ(MathUtils::ConstrainRect({-2, 0}, {1, 1}, {0, 0}, {5, 5}), (Vector2{2, 0}));
}

TEST(MathUtils, WeightsBelowAHundredLeaveRoomForNone) {
  std::map<int, int> drawn;
  // Weights are percentages, so 30 and 30 leave 40 for the index -1, which makes 8000 of 20,000
  // draws. The tolerance of 400 is about six standard deviations, so chance alone hardly ever
  // fails the test.
  for (int i = 0; i < 20'000; ++i) ++drawn[MathUtils::GetRandomIndex({30, 30})];
  EXPECT_NEAR(drawn[0], 6000, 400);
  EXPECT_NEAR(drawn[1], 6000, 400);
  EXPECT_NEAR(drawn[-1], 8000, 400);
}

TEST(DateTime, ReadsAndWritesTexts) {
  EXPECT_EQ(DateTime::Parse("2026/2/28 18:05"), DateTime(2026, 2, 28, 18, 5));
  EXPECT_EQ(DateTime::Parse("2026-12-22 18:05:30"), DateTime(2026, 12, 22, 18, 5, 30));
  EXPECT_EQ(DateTime::Parse("2026-12-22"), DateTime(2026, 12, 22));
  EXPECT_EQ(DateTime::Parse("2026-12-22T18:05:30.25"), DateTime(2026, 12, 22, 18, 5, 30, 250));
  EXPECT_EQ(DateTime::Parse("2026-12-22 12:05 am"), DateTime(2026, 12, 22, 0, 5));
  EXPECT_EQ(DateTime::Parse("8:30 PM"), DateTime::Today().AddMilliseconds(20.5 * 3600'000));
  EXPECT_EQ(DateTime::Parse("07:30"), DateTime::Today().AddMilliseconds(7.5 * 3600'000));
  // Dates and times that do not exist are refused like plain words. The constructor, given such a
  // date, throws instead.
  for (const char* text : {"", "soon", "2026-02-30", "25:00", "12:60", "2026-12-22 noon"})
    EXPECT_EQ(DateTime::Parse(text), std::nullopt) << text;
  // Results beyond the calendar are held at its ends, the years 1 and 9999, even for 1e300 days.
  EXPECT_EQ(DateTime(2026, 1, 2).AddDays(1e300).Year(), 9999);
  EXPECT_EQ(DateTime::FromUnixSeconds(INT64_MIN).Year(), 1);
  EXPECT_EQ(DateTime(2024, 2, 29, 23, 59, 58, 7).Format("yyyy-MM-dd HH:mm:ss.fff"), "2024-02-29 23:59:58.007");
  EXPECT_EQ(DateTime(2024, 2, 29, 23).Format("ddd d MMM, h tt; dddd, MMMM"), "Thu 29 Feb, 11 PM; Thursday, February");
  EXPECT_THROW(DateTime(2026, 2, 29), std::out_of_range);
}

TEST(DateTimeHelper, FollowsTheServerOnceItIsKnown) {
  using H = DateTimeHelper;
  EXPECT_NEAR(H::Now() - DateTime::Now(), 0, 1000);
  EXPECT_NEAR(H::UTCTime(), H::ToUTC(DateTime::Now()), 1000);
  EXPECT_EQ(H::NowServerTime().Year(), H::UTCStartTime.Year()) << "the time since the start, counted from 1970";

  const int64_t moment = 1'600'000'000'000;  // 2020-09-13 12:26:40 UTC
  frame::Run(0);
  H::SyncServerTime(moment);
  EXPECT_EQ(H::NowServerUTCTime(), static_cast<double>(moment));
  // The server's clock moves on with the engine's frames, so five seconds pass here without
  // waiting.
  frame::Run(5);
  EXPECT_NEAR(H::NowServerUTCTime(), static_cast<double>(moment + 5000), 1);
  EXPECT_EQ(H::ToUTC(H::Today()), 1'599'955'200'000.0) << "the UTC day";
  // Calendar days are counted, not spans of 24 hours: one hour after 12:26 is still the same UTC
  // day.
  EXPECT_EQ(H::CalcDaysFromNowByUTC(static_cast<double>(moment + 3'600'000)), 0);
  EXPECT_EQ(H::CalcDaysFromNowByUTC(static_cast<double>(moment + 86'400'000)), 1);
  // The synchronised time is static and outlives this test, so it must not be left at 2020 for the
  // ones that follow.
  H::SyncServerTime(0);
}

TEST(DateTimeHelper, CountsDays) {
  using H = DateTimeHelper;
  const DateTime date(2026, 5, 10);
  // The hours are dropped before counting: noon on 13 May is 3 days off and noon on 6 May is 4.
  // Both results are negative, so the sign does not tell earlier from later.
  EXPECT_EQ(H::CalcDays(date.AddDays(3.5), 2026, 5, 10), -3);
  EXPECT_EQ(H::CalcDays(date.AddDays(-3.5), 2026, 5, 10), -4);
  EXPECT_EQ(H::CalcDays(date.AddDays(0.5), 2026, 5, 10), 0);
  EXPECT_EQ(H::ToUTC(H::FromUTC(1'600'000'000'123.0)), 1'600'000'000'123.0);
  // 0 means within the period, -1 before it and 1 after it. The hours are chosen so that the
  // answer is the same at whatever time of day the test runs.
  EXPECT_EQ(H::CheckPeriod(0, 0, 24, 0), 0);
  EXPECT_EQ(H::CheckPeriod(24, 0, 25, 0), -1);
  EXPECT_EQ(H::CheckPeriod(0, 0, 0, 0), 1);
  EXPECT_EQ(H::CheckPeriod("2000-01-01", "2001-01-01"), 1);
  EXPECT_ANY_THROW(H::CheckPeriod("soon", "later"));
}

TEST(Vibration, EachPartOfAPatternHasItsStrengthUntilItIsSwitchedOff) {
  std::vector<std::pair<int, int>> felt;
  Device::rumble = [&](float strength, int milliseconds) {
    // The strength arrives as a fraction of 1. Rounding brings back the whole number out of 255
    // despite the float division.
    felt.emplace_back(std::lround(strength * 255), milliseconds);
  };
  Vibration& vibration = Vibration::Instance();
  vibration.StartWaveVibrate({70, 1, 200}, {40, 0, 90}, -1);
  vibration.StartWaveVibrate({70}, {}, -1);  // a pause alone
  vibration.StartSingleVibrate(Vibration::Time::Medium, Vibration::Amplitude::Heavy);
  vibration.SetVibrationOn(false);
  vibration.StartSingleVibrate(Vibration::Time::Medium, Vibration::Amplitude::Heavy);
  // The instance is shared by the process, so it is switched on again; the call made while it was
  // off leaves no entry.
  vibration.SetVibrationOn(true);
  EXPECT_EQ(felt, (std::vector<std::pair<int, int>>{{40, 70}, {120, 300}}));
  EXPECT_THROW(vibration.StartWaveVibrate({70, 1}, {40}, -1), std::invalid_argument);
  // The callback refers to the local list and must not outlive it.
  Device::rumble = nullptr;
}

TEST(CachedDictionary, DropsWhatWasUsedLongestAgo) {
  CachedDictionary<std::string, int> cache(2);
  std::vector<int> dropped;
  cache.OnRemoveEvent.Add([&](const int& value) { dropped.push_back(value); });
  cache.Add("A", 1);
  cache.Add("B", 2);
  cache.Add("A", 9);
  EXPECT_EQ(cache.GetAllKeys(), (std::vector<std::string>{"B", "A"})) << "a known key keeps value and place";
  EXPECT_EQ(cache.Get("A"), 1);
  // Get has made A the latest used, so the third key pushes out B. Adding A again had no such
  // effect: the order stayed B, A, newest first.
  cache.Add("C", 3);
  EXPECT_EQ(cache.GetAllKeys(), (std::vector<std::string>{"C", "A"}));
  EXPECT_EQ(dropped, std::vector<int>{2});
  CachedDictionary<int, int> none(0);
  none.Add(1, 1);
  EXPECT_EQ(none.Count(), 0);
}

TEST(ManagedCache, FindsDroppedValuesWhileSomebodyHoldsThem) {
  ManagedCache<int, std::string> cache(1);
  auto held = std::make_shared<std::string>("held");
  cache.Add(1, held);
  // With room for one, this pushes out the first value, which the cache can still find because the
  // test holds it. Getting it back in turn displaces the second, which then has no owner left.
  cache.Add(2, std::make_shared<std::string>("second"));
  EXPECT_EQ(cache.Get(1), held);
  EXPECT_EQ(cache.Get(2), nullptr) << "nothing but the cache held it";
  // Key 1 still has a living value, so the new one is ignored.
  cache.Add(1, std::make_shared<std::string>("other"));
  EXPECT_EQ(cache.Get(1), held);
}

TEST(MaxSizeList, KeepsTheNewest) {
  MaxSizeList<int> list(3);
  for (int i = 1; i <= 5; ++i) list.Add(i);
  EXPECT_EQ(list.List(), (std::vector<int>{3, 4, 5}));
  EXPECT_EQ(list.TotalCount(), 5);
  list.SetMaxCount(1);
  EXPECT_EQ(list.List(), std::vector<int>{5});
}

TEST(ArrayListT, MayChangeWhileItIsWalked) {
  ArrayListT<int> list;
  for (int i = 0; i < 3; ++i) list.Add(i);
  auto snapshot = list.Array();
  EXPECT_EQ(list.Array(), snapshot);
  EXPECT_FALSE(list.Remove(9));
  EXPECT_EQ(list.Array(), snapshot) << "nothing changed";
  // The walk runs over the snapshot, which keeps its three items while the list itself empties. A
  // new array is made only after a real change.
  for (int item : *snapshot) list.Remove(item);
  EXPECT_EQ(list.Count(), 0);
  EXPECT_NE(list.Array(), snapshot);
}

TEST(SafeDictionary, ConvertsKeysAndKeepsTheFirstValue) {
  SafeDictionary<int, std::string> names;
  names.Add("7", "seven");
  names.Add(7, "again");
  EXPECT_EQ(names.Get(7), "seven");
  EXPECT_EQ(names.Get(8), "");
}

TEST(FlagArray, FindsTheFirstFreeRun) {
  FlagArray flags(4);
  EXPECT_EQ(flags.Find(4), 0);
  EXPECT_EQ(flags.Find(5), -1);
  flags.Set(0, 3, true);
  EXPECT_EQ(flags.Find(1), 3);
  flags.Set(0, 3, false);
  // Set takes a start and a count, so only index 1 is taken. The single free place at 0 is too
  // short for two, and the run starts at 2.
  flags.Set(1, 1, true);
  EXPECT_EQ(flags.Find(2), 2);
}

TEST(ValueChangeAction, TellsWhenTheDefaultIsReachedOrLeft) {
  auto tracker = ValueChangeAction<int>::SetDefault(0);
  std::string heard;
  tracker.SetAction([&] { heard += 'r'; }, [&] { heard += 'l'; });
  // Both 3 and 5 report a value off the default, and the repeated 5 and 0 report nothing. So a
  // change from one such value to another also counts as leaving.
  for (int value : {3, 5, 5, 0, 0}) tracker.SetValue(value);
  EXPECT_EQ(heard, "llr");
}

TEST(SafeQueue, IsEmptyWithoutBlocking) {
  AsynClient::SafeQueue<int> queue;
  EXPECT_EQ(queue.Dequeue(), std::nullopt);
  queue.Enqueue(1);
  queue.Enqueue(2);
  EXPECT_EQ(queue.Peek(), 1);
  EXPECT_EQ(queue.Dequeue(), 1);
  EXPECT_EQ(queue.Dequeue(), 2);
}

TEST(ZipUtils, ReadsWholeStreamsOnly) {
  engine::Bytes data = {0x78, 0x9c, 0xcb, 0x4e, 0x2c, 0x2a, 0x51, 0xc8, 0x86, 0x11, 0x00, 0x27, 0xd1, 0x05, 0x57};
  engine::Bytes text = ZipUtils::Decompress(data);
  EXPECT_EQ(std::string(text.begin(), text.end()), "kart kart kart");
  // A stream cut off before its end must throw, not return the part that could be read. The next
  // call starts inside the stream and fails as well.
  EXPECT_ANY_THROW(ZipUtils::Decompress(data, 0, data.size() - 5));
  EXPECT_ANY_THROW(ZipUtils::Decompress(data, 1, 4));
}
