#include "core/TextFormat.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>

#include "core/DateTime.h"
#include "core/StringUtils.h"
#include "engine/Types.h"

using namespace engine;

namespace {

constexpr int kMostDigits = 99, kMostLetters = 1000;

// Rounds halves away from zero, as readers expect, and avoids "-0".
double Rounded(double number, int decimals) {
  double scale = std::pow(10.0, decimals), scaled = number * scale;
  if (std::abs(scaled) < 1e15) number = std::round(scaled) / scale;
  return number == 0 ? 0 : number;
}

// Digits of `number` with `decimals` places, and thousands separators when asked for.
std::string Fixed(double number, int decimals, bool grouped) {
  char buffer[512];
  std::snprintf(buffer, sizeof buffer, "%.*f", decimals, Rounded(number, decimals));
  std::string text = buffer;
  if (!grouped) return text;
  size_t first = text[0] == '-' ? 1 : 0;
  size_t point = text.find('.');
  for (size_t at = point == text.npos ? text.size() : point; at > first + 3;) text.insert(at -= 3, ",");
  return text;
}

std::string Number(const Value& value, std::string_view spec) {
  char kind = spec[0];
  int digits = spec.size() > 1 ? std::clamp(std::atoi(std::string(spec.substr(1)).c_str()), 0, kMostDigits) : -1;
  char buffer[128];
  switch (kind) {
    case 'd':
    case 'D': {
      int64_t whole = value.To<int64_t>();
      std::string text = std::to_string(whole < 0 ? -static_cast<uint64_t>(whole) : static_cast<uint64_t>(whole));
      if (static_cast<int>(text.size()) < digits) text.insert(0, static_cast<size_t>(digits) - text.size(), '0');
      return whole < 0 ? "-" + text : text;
    }
    case 'x':
    case 'X':
      std::snprintf(buffer, sizeof buffer, kind == 'x' ? "%0*llx" : "%0*llX", std::max(digits, 1),
                    static_cast<unsigned long long>(value.To<int64_t>() &
                                                    (value.Is(Value::Kind::Integer) ? ~0ull : 0xffffffffull)));
      return buffer;
    case 'n':
    case 'N': return Fixed(value.To<double>(), digits < 0 ? 2 : digits, true);
    case 'f':
    case 'F': return Fixed(value.To<double>(), digits < 0 ? 2 : digits, false);
    case 'p':
    case 'P': return Fixed(value.To<double>() * 100, digits < 0 ? 2 : digits, true) + " %";
    case 'g':
    case 'G': return value.ToText();
    default: break;
  }
  // In patterns such as "0", "00", "0.0" and "0.##", 0 is a digit that is always written, # one that is left out if it
  // is 0.
  size_t point = spec.find('.');
  std::string_view places = point == spec.npos ? std::string_view() : spec.substr(point + 1);
  std::string text = Fixed(value.To<double>(), static_cast<int>(places.size()), false);
  for (size_t i = places.size(); i > 0 && places[i - 1] == '#' && text.back() == '0'; --i) text.pop_back();
  if (!text.empty() && text.back() == '.') text.pop_back();
  size_t width = static_cast<size_t>(
      std::count(spec.begin(), spec.begin() + static_cast<long>(std::min(point, spec.size())), '0'));
  size_t whole = std::min(text.find('.'), text.size());
  if (whole < width) text.insert(text[0] == '-' ? 1 : 0, width - whole, '0');
  return text;
}

std::string One(const Value& value, std::string_view spec) {
  if (const DateTime* time = ValueTraits<DateTime>::Find(value)) return time->Format(spec);
  if (spec.empty() || !value.IsNumber()) return value.ToText();
  return Number(value, spec);
}

}  // namespace

std::string FormatText(std::string_view format, Arguments arguments) {
  std::string text;
  text.reserve(format.size() + 16 * arguments.size());
  for (size_t i = 0; i < format.size(); ++i) {
    char c = format[i];
    if (c != '{' && c != '}') {
      text += c;
      continue;
    }
    if (i + 1 < format.size() && format[i + 1] == c) {
      text += c;
      ++i;
      continue;
    }
    size_t end = format.find('}', i);
    if (c == '}' || end == format.npos) throw FormatError("unpaired brace in \"" + std::string(format) + "\"");
    std::string_view place = format.substr(i + 1, end - i - 1);
    size_t colon = place.find(':');
    std::string_view spec = colon == place.npos ? std::string_view() : place.substr(colon + 1);
    place = place.substr(0, colon);
    size_t comma = place.find(',');
    int width = comma == place.npos ? 0 : std::atoi(std::string(place.substr(comma + 1)).c_str());
    width = std::clamp(width, -kMostLetters, kMostLetters);
    place = place.substr(0, comma);
    if (place.empty() || place.size() > 4 || place.find_first_not_of("0123456789") != place.npos)
      throw FormatError("bad place in \"" + std::string(format) + "\"");
    size_t index = static_cast<size_t>(std::atoi(std::string(place).c_str()));
    if (index >= arguments.size())
      throw FormatError("no argument {" + std::string(place) + "} for \"" + std::string(format) + "\"");
    std::string part = One(arguments[index], spec);
    size_t wanted = static_cast<size_t>(std::abs(width));
    size_t letters = static_cast<size_t>(std::count_if(part.begin(), part.end(), &StringUtils::BeginsLetter));
    if (letters < wanted) part.insert(width > 0 ? 0 : part.size(), wanted - letters, ' ');
    text += part;
    i = end;
  }
  return text;
}
