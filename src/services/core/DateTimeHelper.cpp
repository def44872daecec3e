/*
 * Keeps the game server's clock running between synchronisations and answers questions about days
 * and periods. SyncServerTime stores a pair, the server's time and the engine's running time at
 * that moment, and NowServerUTCTime extends the first by what has run since. Local times are made
 * by adding milliseconds to UTCStartTime, so one fixed zone offset serves these conversions.
 * CheckPeriod asks the device's clock instead.
 */
#include "core/DateTimeHelper.h"

#include <cmath>
#include <stdexcept>

#include "engine/Time.h"
#include "engine/Types.h"

DateTime DateTimeHelper::UTCStartTime = DateTime::FromUnixSeconds(0);
int64_t DateTimeHelper::serverUtc_ = 0;
double DateTimeHelper::syncSeconds_ = 0;

void DateTimeHelper::SyncServerTime(int64_t serverTime) {
  // Both values must change together, for one is the time at the moment of the other. A serverTime
  // of 0 counts as unknown in Now, Today and UTCTime.
  serverUtc_ = serverTime;
  syncSeconds_ = engine::Time::RealtimeSinceStartup();
}

double DateTimeHelper::NowServerUTCTime() {
  // Synchronised to 1,000,000 at second 20, it gives 1,002,500 at second 22.5.
  return static_cast<double>(serverUtc_) + (engine::Time::RealtimeSinceStartup() - syncSeconds_) * 1000;
}

DateTime DateTimeHelper::ServerToday() {
  double now = NowServerUTCTime();
  return FromUTC(now - std::fmod(now, 86'400'000.0));
}

double DateTimeHelper::ToUTC(DateTime time) { return std::trunc(time - UTCStartTime); }

int DateTimeHelper::CalcDays(DateTime targetDate, int year, int month, int day) {
  // Rounds down before the sign is dropped: 2.5 days after the date gives -2, but half a day
  // before it gives -1.
  return -std::abs(static_cast<int>(std::floor((targetDate - DateTime(year, month, day)) / 86'400'000.0)));
}

int DateTimeHelper::CalcDaysFromNowByUTC(double milliSecond) {
  // Numbers whole days since 1970, so the result counts midnights in UTC, not spans of 24 hours:
  // from 23:00 to 01:00 is 1.
  auto days = [](DateTime time) { return static_cast<int>((time - UTCStartTime) / 86'400'000.0); };
  return days(FromUTC(milliSecond)) - days(NowServerTime());
}

// The begin belongs to the period and the end does not: at exactly the end the result is 1.
static int Compare(DateTime now, DateTime begin, DateTime end) { return now < begin ? -1 : now >= end ? 1 : 0; }

int DateTimeHelper::CheckPeriod(int beginHour, int beginMinute, int endHour, int endMinute) {
  DateTime now = DateTime::Now();
  // Counts on from midnight, so an endHour of 24 means the start of tomorrow.
  auto at = [&](int hour, int minute) { return now.Date().AddMilliseconds((hour * 60.0 + minute) * 60'000); };
  return Compare(now, at(beginHour, beginMinute), at(endHour, endMinute));
}

int DateTimeHelper::CheckPeriod(const std::string& beginTime, const std::string& endTime) {
  auto begin = DateTime::Parse(beginTime), end = DateTime::Parse(endTime);
  if (!begin || !end) throw std::invalid_argument("no date or time: " + (begin ? endTime : beginTime));
  return Compare(DateTime::Now(), *begin, *end);
}

static void DescribeDateTimeHelper() {
  using H = DateTimeHelper;
  engine::Describe<H>("DateTimeHelper")
      .StaticField("UTCStartTime", &H::UTCStartTime)
      .StaticProperty("ServerUTCTime", &H::ServerUTCTime)
      .StaticProperty("SyncTimeSeconds", &H::SyncTimeSeconds)
      .StaticProperty("NowServerUTCTime", &H::NowServerUTCTime)
      .StaticProperty("NowServerTime", &H::NowServerTime)
      .StaticProperty("ServerToday", &H::ServerToday)
      .StaticProperty("Now", &H::Now)
      .StaticProperty("Today", &H::Today)
      .StaticProperty("UTCTime", &H::UTCTime)
      .Static("SyncServerTime", &H::SyncServerTime)
      .Static("FromUTC", &H::FromUTC)
      .Static("ToUTC", &H::ToUTC)
      .Static("CalcMilliSeconds", &H::CalcMilliSeconds)
      .Static("CalcDays", static_cast<int (*)(int, int, int)>(&H::CalcDays))
      .Static("CalcDays", static_cast<int (*)(DateTime, int, int, int)>(&H::CalcDays))
      .Static("CalcDaysFromNowByUTC", &H::CalcDaysFromNowByUTC)
      .Static("CheckPeriod", static_cast<int (*)(int, int, int, int)>(&H::CheckPeriod))
      .Static("CheckPeriod", static_cast<int (*)(const std::string&, const std::string&)>(&H::CheckPeriod));
}
static const engine::Description kDateTimeHelperTypes(&DescribeDateTimeHelper);
