// The game server's clock, as the scripts keep it, and questions about dates. Timestamps are milliseconds since 1970.
#pragma once

#include <cstdint>
#include <string>

#include "core/DateTime.h"

struct DateTimeHelper {
  // The start of 1970 in UTC as local time, by the zone's offset on that day. All conversions here count from it.
  static DateTime UTCStartTime;

  static void SyncServerTime(int64_t serverTime);
  static int64_t ServerUTCTime() { return serverUtc_; }
  static float SyncTimeSeconds() { return static_cast<float>(syncSeconds_); }

  static double NowServerUTCTime();
  static DateTime NowServerTime() { return FromUTC(NowServerUTCTime()); }
  static DateTime ServerToday();
  // The server's time once it is known, else the device's.
  static DateTime Now() { return serverUtc_ ? NowServerTime() : DateTime::Now(); }
  static DateTime Today() { return serverUtc_ ? ServerToday() : DateTime::Today(); }
  static double UTCTime() { return serverUtc_ ? NowServerUTCTime() : ToUTC(DateTime::Now()); }

  static DateTime FromUTC(double milliSecond) { return UTCStartTime.AddMilliseconds(milliSecond); }
  static double ToUTC(DateTime time);
  static double CalcMilliSeconds(DateTime time1, DateTime time2) { return time1 - time2; }
  static int CalcDays(int year, int month, int day) { return CalcDays(DateTime::Now(), year, month, day); }
  // Never positive.
  static int CalcDays(DateTime targetDate, int year, int month, int day);
  static int CalcDaysFromNowByUTC(double milliSecond);
  // Compares the device's time with a period of today: -1 before it, 0 inside, 1 after it.
  static int CheckPeriod(int beginHour, int beginMinute, int endHour, int endMinute);
  static int CheckPeriod(const std::string& beginTime, const std::string& endTime);

 private:
  static int64_t serverUtc_;
  static double syncSeconds_;
};
