// A local date and time of day, in ticks of 100 ns since the first of January of year 1.
#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

struct DateTime {
  static constexpr bool kReadAsCopy = true;
  static constexpr int64_t kTicksPerMillisecond = 10'000;
  static constexpr int64_t kTicksPerSecond = 1000 * kTicksPerMillisecond;
  static constexpr int64_t kTicksPerDay = 86'400 * kTicksPerSecond;

  int64_t ticks = 0;

  DateTime() = default;
  explicit DateTime(int64_t value) : ticks(value) {}
  // Throws for a date that is not in the calendar.
  DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, int millisecond = 0);

  // The device's wall clock.
  static DateTime Now();
  static DateTime Today() { return Now().Date(); }
  // Converts a moment in UTC to local time, by the zone's offset at that moment.
  static DateTime FromUnixSeconds(int64_t seconds);
  int64_t ToUnixSeconds() const;
  // "2026-12-22", "2026/12/22 18:05", "2026-12-22T18:05:30.5", "6:05 PM"; a time of day alone means today.
  static std::optional<DateTime> Parse(std::string_view text);

  DateTime Date() const { return DateTime(ticks - ticks % kTicksPerDay); }
  int Year() const;
  int Month() const;
  int Day() const;
  int Hour() const { return static_cast<int>(ticks / (3600 * kTicksPerSecond) % 24); }
  int Minute() const { return static_cast<int>(ticks / (60 * kTicksPerSecond) % 60); }
  int Second() const { return static_cast<int>(ticks / kTicksPerSecond % 60); }
  int Millisecond() const { return static_cast<int>(ticks / kTicksPerMillisecond % 1000); }

  DateTime AddMilliseconds(double milliseconds) const;
  DateTime AddDays(double days) const { return AddMilliseconds(days * 86'400'000.0); }
  // Difference in milliseconds, fractional.
  friend double operator-(DateTime a, DateTime b) {
    return static_cast<double>(a.ticks - b.ticks) / kTicksPerMillisecond;
  }
  auto operator<=>(const DateTime&) const = default;

  // Replaces yyyy yy MMMM MMM MM M dddd ddd dd d HH H hh h mm m ss s tt and f to fffffff, and copies everything else.
  // Names are English. An empty pattern means "yyyy-MM-dd HH:mm:ss".
  std::string Format(std::string_view pattern) const;
  std::string LongTime() const { return Format("HH:mm:ss"); }
};
