#include "core/DateTime.h"

#include <algorithm>
#include <cctype>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <cstring>
#include <ctime>
#include <stdexcept>

#include "engine/Types.h"

using namespace std::chrono;

namespace {

constexpr int64_t kDaysToUnixEpoch = 719'162;
// The last moment of the year 9999. Moments outside of the years 1 to 9999 become the first or last one.
constexpr int64_t kLastTick = 3'652'059 * DateTime::kTicksPerDay - 1;

// "20:30", "20:30:05.25" or "8:30 PM".
std::optional<int64_t> TicksOfDay(const char* at) {
  int hour = 0, minute = 0, second = 0, used = 0;
  int parts = std::sscanf(at, " %2d:%2d%n:%2d%n", &hour, &minute, &used, &second, &used);
  if (parts < 2 || hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 || second > 59) return {};
  at += used;
  int64_t fraction = 0;
  if (parts == 3 && *at == '.')
    for (int64_t unit = DateTime::kTicksPerSecond / 10; *++at >= '0' && *at <= '9'; unit /= 10)
      fraction += (*at - '0') * unit;
  char half[2] = {};
  used = 0;
  std::sscanf(at, " %1[AaPp]%*1[Mm]%n", half, &used);
  if (used > 0) {
    if (hour < 1 || hour > 12) return {};
    hour = hour % 12 + (std::toupper(half[0]) == 'P' ? 12 : 0);
    at += used;
  }
  if (at[std::strspn(at, " ")]) return {};
  return (hour * 3600 + minute * 60 + second) * DateTime::kTicksPerSecond + fraction;
}

year_month_day CivilOf(const DateTime& time) {
  return sys_days(days(time.ticks / DateTime::kTicksPerDay - kDaysToUnixEpoch));
}

bool IsDate(int year, int month, int day) {
  return year >= 1 && year <= 9999 && (std::chrono::year(year) / month / day).ok();
}

constexpr const char* kMonths[] = {"January", "February", "March",     "April",   "May",      "June",
                                   "July",    "August",   "September", "October", "November", "December"};
constexpr const char* kWeekdays[] = {"Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday", "Sunday"};

}  // namespace

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, int millisecond) {
  if (!IsDate(year, month, day)) {
    auto text = [](int number) { return std::to_string(number); };
    throw std::out_of_range("there is no date " + text(year) + "-" + text(month) + "-" + text(day));
  }
  auto date = sys_days(std::chrono::year(year) / month / day);
  int64_t seconds = (date.time_since_epoch().count() + kDaysToUnixEpoch) * 86'400 + hour * int64_t{3600} +
                    minute * int64_t{60} + second;
  ticks = std::clamp<int64_t>(seconds, 0, kLastTick / kTicksPerSecond) * kTicksPerSecond +
          millisecond * kTicksPerMillisecond;
}

DateTime DateTime::FromUnixSeconds(int64_t seconds) {
  constexpr int64_t kFirst = -kDaysToUnixEpoch * 86'400;
  seconds = std::clamp(seconds, kFirst + 86'400, kFirst + kLastTick / kTicksPerSecond - 86'400);  // in every zone
  time_t moment = seconds;
  tm local{};
  localtime_r(&moment, &local);
  return DateTime(kDaysToUnixEpoch * kTicksPerDay + (seconds + local.tm_gmtoff) * kTicksPerSecond);
}

int64_t DateTime::ToUnixSeconds() const {
  tm local{Second(), Minute(), Hour(), Day(), Month() - 1, Year() - 1900};
  local.tm_isdst = -1;  // by the zone's own rule
  return mktime(&local);
}

DateTime DateTime::Now() {
  auto now = duration_cast<nanoseconds>(system_clock::now().time_since_epoch()).count();
  DateTime time = FromUnixSeconds(now / 1'000'000'000);
  time.ticks += now % 1'000'000'000 / 100;
  return time;
}

std::optional<DateTime> DateTime::Parse(std::string_view text) {
  std::string copy(text);
  int year = 0, month = 0, day = 0, used = 0;
  char separator = 0;
  const char* at = copy.c_str();
  bool hasDate = std::sscanf(at, " %4d%c%2d%*c%2d%n", &year, &separator, &month, &day, &used) == 4 &&
                 (separator == '-' || separator == '/');
  if (hasDate && !IsDate(year, month, day)) return {};
  if (hasDate) at += used;
  if (hasDate && *at == 'T') ++at;
  bool isWholeDay = hasDate && at[std::strspn(at, " ")] == 0;
  auto time = isWholeDay ? 0 : TicksOfDay(at);
  if (!time) return {};
  return DateTime((hasDate ? DateTime(year, month, day) : Today()).ticks + *time);
}

int DateTime::Year() const { return static_cast<int>(CivilOf(*this).year()); }
int DateTime::Month() const { return static_cast<int>(static_cast<unsigned>(CivilOf(*this).month())); }
int DateTime::Day() const { return static_cast<int>(static_cast<unsigned>(CivilOf(*this).day())); }

DateTime DateTime::AddMilliseconds(double milliseconds) const {
  constexpr auto kMost = static_cast<double>(kLastTick);
  double moved = std::isnan(milliseconds) ? 0 : std::clamp(milliseconds * kTicksPerMillisecond, -kMost, kMost);
  return DateTime(std::clamp<int64_t>(ticks + std::llround(moved), 0, kLastTick));
}

std::string DateTime::Format(std::string_view pattern) const {
  if (pattern.empty()) pattern = "yyyy-MM-dd HH:mm:ss";
  std::string text;
  auto add = [&](int value, int digits) {
    char buffer[16];
    std::snprintf(buffer, sizeof buffer, "%0*d", digits, value);
    text += buffer;
  };
  // Three letters stand for a short name, more for the whole one.
  auto addName = [&](std::string_view name, int letters) { text += letters == 3 ? name.substr(0, 3) : name; };
  for (size_t i = 0; i < pattern.size();) {
    char letter = pattern[i];
    size_t end = i;
    while (end < pattern.size() && pattern[end] == letter) ++end;
    int count = static_cast<int>(end - i);
    switch (letter) {
      case 'y': add(count <= 2 ? Year() % 100 : Year(), count); break;
      case 'M': count < 3 ? add(Month(), count) : addName(kMonths[Month() - 1], count); break;
      case 'd': count < 3 ? add(Day(), count) : addName(kWeekdays[ticks / kTicksPerDay % 7], count); break;
      case 't': text.append(Hour() < 12 ? "AM" : "PM", static_cast<size_t>(std::min(count, 2))); break;
      case 'H': add(Hour(), count); break;
      case 'h': add(Hour() % 12 == 0 ? 12 : Hour() % 12, count); break;
      case 'm': add(Minute(), count); break;
      case 's': add(Second(), count); break;
      case 'f': {
        char digits[16];
        std::snprintf(digits, sizeof digits, "%07d", static_cast<int>(ticks % kTicksPerSecond));
        text.append(digits, static_cast<size_t>(std::min(count, 7)));
        break;
      }
      default: text.append(pattern.substr(i, end - i));
    }
    i = end;
  }
  return text;
}

static void DescribeDateTime() {
  engine::Describe<DateTime>("DateTime")
      .Property("Year", &DateTime::Year)
      .Property("Month", &DateTime::Month)
      .Property("Day", &DateTime::Day)
      .Property("Hour", &DateTime::Hour)
      .Property("Minute", &DateTime::Minute)
      .Property("Second", &DateTime::Second)
      .Property("Millisecond", &DateTime::Millisecond)
      .Operation("AddDays", &DateTime::AddDays)
      .Operation("AddMilliseconds", &DateTime::AddMilliseconds)
      .Operation("ToString", &DateTime::Format)
      .Static("Now", &DateTime::Now)
      .Constructor<int, int, int, int, int, int, int>();
}
static const engine::Description kDateTimeTypes(&DescribeDateTime);
