#include "core/StringUtils.h"

#include <algorithm>
#include <bit>
#include <charconv>
#include <regex>

#include "core/TextFormat.h"
#include "engine/Types.h"

using namespace engine;

namespace {

constexpr std::pair<char, char> kEscapes[] = {{'n', '\n'}, {'r', '\r'}, {'t', '\t'}};

std::string Escaped(std::string_view text) {
  std::string result;
  for (char c : text) {
    auto escape = std::find_if(std::begin(kEscapes), std::end(kEscapes), [&](auto& pair) { return pair.second == c; });
    if (escape == std::end(kEscapes))
      result += c;
    else
      (result += '\\') += escape->first;
  }
  return result;
}

std::string Unescaped(std::string_view text) {
  std::string result;
  for (size_t i = 0; i < text.size(); ++i) {
    auto escape = std::find_if(std::begin(kEscapes), std::end(kEscapes),
                               [&](auto& pair) { return i + 1 < text.size() && pair.first == text[i + 1]; });
    if (text[i] != '\\' || escape == std::end(kEscapes)) {
      result += text[i];
    } else {
      result += escape->second;
      ++i;
    }
  }
  return result;
}

// Calls with each line that is not empty; CR, LF or both end one.
template <class F>
void ForEachLine(std::string_view text, F call) {
  while (!text.empty()) {
    size_t end = text.find_first_of("\r\n");
    if (end != 0) call(text.substr(0, end));
    if (end == text.npos) return;
    text.remove_prefix(end + 1);
  }
}

template <class T>
std::optional<T> Parse(std::string_view text) {
  std::string trimmed = StringUtils::Trim(text);
  const char *begin = trimmed.data(), *end = begin + trimmed.size();
  if (begin != end && *begin == '+' && end - begin > 1 && begin[1] != '-') ++begin;
  T value{};
  auto [used, error] = std::from_chars(begin, end, value);
  if (error != std::errc() || used != end) return {};
  return value;
}

template <class T>
T Get(const StringDict& dict, const std::string& key, T otherwise) {
  auto found = dict.find(key);
  return found == dict.end() ? otherwise : Parse<T>(found->second).value_or(otherwise);
}

// The first numbers of a comma-separated text.
void ReadNumbers(std::string_view text, float* numbers, size_t count) {
  auto pieces = StringUtils::Split(text, ',');
  if (pieces.size() < count) throw std::invalid_argument("too few numbers in \"" + std::string(text) + "\"");
  for (size_t i = 0; i < count; ++i) {
    auto number = Parse<float>(pieces[i]);
    if (!number) throw std::invalid_argument("no number: \"" + pieces[i] + "\"");
    numbers[i] = *number;
  }
}

}  // namespace

// ---- ini and query text ----

void TextParser::ParseIni(std::string_view text, const Take& take, char split_char) {
  ForEachLine(text, [&](std::string_view line) {
    size_t split = line.find(split_char);
    if (line[0] != '#' && split != line.npos)
      take(std::string(line.substr(0, split)), Unescaped(line.substr(split + 1)));
  });
}
void TextParser::ParseIni(std::string_view text, StringDict& dict, char split_char) {
  ParseIni(
      text, [&](std::string key, std::string value) { dict[std::move(key)] = std::move(value); }, split_char);
}

std::string TextParser::SaveIni(const StringDict& dict) {
  std::vector<std::string> lines;
  for (auto& [key, value] : dict) lines.push_back(key + "=" + Escaped(value));
  std::sort(lines.begin(), lines.end());
  return StringUtils::Join(lines, "\n");
}

bool TextParser::IsCommentLine(std::string_view line) {
  return line.empty() || line.starts_with("#") || line.starts_with("//");
}

void TextParser::ParseUrl(std::string_view text, StringDict& dict, char split, char equal) {
  ForEachLine(text, [&](std::string_view line) {
    if (IsCommentLine(line)) return;
    for (const std::string& piece : StringUtils::Split(line, split)) {
      size_t at = piece.find(equal);
      if (at != piece.npos && at > 0) dict[piece.substr(0, at)] = piece.substr(at + 1);
    }
  });
}

std::string TextParser::EncodeUrl(const StringDict& dict, char split, char equal) {
  std::string text;
  for (auto& [key, value] : dict) text += (text.empty() ? "" : std::string(1, split)) + key + equal + value;
  return text;
}

// ---- typed look-ups ----

std::string StringDictUtils::GetString(const StringDict& dict, const std::string& key, const std::string& def_value) {
  auto found = dict.find(key);
  return found == dict.end() ? def_value : found->second;
}
int StringDictUtils::GetInt(const StringDict& dict, const std::string& key, int def_value) {
  return Get(dict, key, def_value);
}
int64_t StringDictUtils::GetLong(const StringDict& dict, const std::string& key, int64_t def_value) {
  return Get(dict, key, def_value);
}
uint64_t StringDictUtils::GetULong(const StringDict& dict, const std::string& key, uint64_t def_value) {
  return Get(dict, key, def_value);
}
float StringDictUtils::GetFloat(const StringDict& dict, const std::string& key, float def_value) {
  return Get(dict, key, def_value);
}
double StringDictUtils::GetDouble(const StringDict& dict, const std::string& key, double def_value) {
  return Get(dict, key, def_value);
}

std::string StringDictUtils::Dump(const StringDict& dict) {
  std::string text = "config:\r\n";
  for (auto& [key, value] : dict) text += Format("  {0} = {1}\r\n", key, Escaped(value));
  return text;
}

// ---- strings ----

std::vector<std::string> StringUtils::Split(std::string_view text, char separator) {
  std::vector<std::string> pieces;
  for (size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + 1))
    pieces.emplace_back(text.substr(0, end));
  pieces.emplace_back(text);
  return pieces;
}

std::string StringUtils::Join(const std::vector<std::string>& list, std::string_view separator) {
  std::string text;
  for (size_t i = 0; i < list.size(); ++i) {
    if (i > 0) text += separator;
    text += list[i];
  }
  return text;
}

std::string StringUtils::ToLower(std::string text) {
  for (char& letter : text)
    if (letter >= 'A' && letter <= 'Z') letter += 'a' - 'A';
  return text;
}

std::string StringUtils::Trim(std::string_view text) {
  constexpr char kSpace[] = " \t\r\n\f\v";
  size_t first = text.find_first_not_of(kSpace);
  if (first == text.npos) return {};
  return std::string(text.substr(first, text.find_last_not_of(kSpace) - first + 1));
}

constexpr std::string_view kSixBits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

std::string StringUtils::ToBase64(const std::string& val) {
  std::string text;
  for (size_t i = 0; i < val.size(); i += 3) {
    uint32_t three = 0;
    for (size_t k = 0; k < 3; ++k) three = three << 8 | (i + k < val.size() ? static_cast<uint8_t>(val[i + k]) : 0);
    for (size_t k = 0; k < 4; ++k) text += i + k <= val.size() ? kSixBits[three >> (18 - 6 * k) & 63] : '=';
  }
  return text;
}

std::string StringUtils::FromBase64(const std::string& val) {
  std::string text, letters;
  for (char c : val)
    if (!std::isspace(static_cast<unsigned char>(c))) letters += c;
  bool isWhole = letters.size() % 4 == 0;
  for (int i = 0; i < 2 && !letters.empty() && letters.back() == '='; ++i) letters.pop_back();
  uint32_t bits = 0;
  for (size_t i = 0; i < letters.size(); ++i) {
    size_t six = kSixBits.find(letters[i]);
    if (!isWhole || six == std::string_view::npos) throw std::invalid_argument("not a Base64 text");
    bits = bits << 6 | static_cast<uint32_t>(six);
    if (i % 4 > 0) text += static_cast<char>(bits >> (6 - 2 * (i % 4)));
  }
  return text;
}

std::optional<int> StringUtils::ParseInt(std::string_view text) { return Parse<int>(text); }
std::optional<int64_t> StringUtils::ParseLong(std::string_view text) { return Parse<int64_t>(text); }
std::optional<double> StringUtils::ParseDouble(std::string_view text) { return Parse<double>(text); }

std::shared_ptr<StringUtils::Buffer> StringUtils::GetBuff(std::string_view text, bool use_share_mem) {
  static thread_local auto shared = std::make_shared<Buffer>();
  auto buff = use_share_mem ? shared : std::make_shared<Buffer>();
  if (use_share_mem && buff->size() <= text.size()) buff->resize(std::bit_ceil(text.size() + 1));
  CopyToBuff(text, *buff, true);
  return buff;
}
void StringUtils::CopyToBuff(std::string_view str, Buffer& buff, bool append_end) {
  const size_t needed = str.size() + (append_end ? 1 : 0);
  if (buff.size() < needed) buff.resize(needed);
  std::copy(str.begin(), str.end(), buff.begin());
  if (append_end) buff[str.size()] = 0;
}

bool StringUtils::StartsWith(std::string_view str, const std::vector<std::string>& prefixs) {
  return std::any_of(prefixs.begin(), prefixs.end(),
                     [&](const std::string& prefix) { return str.starts_with(prefix); });
}

std::vector<std::string> StringUtils::SplitWithPattern(const std::string& source, const std::string& pattern) {
  std::vector<std::string> tokens;
  auto add = [&](std::string piece) {
    if (!piece.empty()) tokens.push_back(std::move(piece));
  };
  std::regex expression(pattern);
  auto rest = source.begin();
  for (std::sregex_iterator match(source.begin(), source.end(), expression), end; match != end; ++match) {
    add(std::string(rest, (*match)[0].first));
    tokens.push_back(match->str());
    rest = (*match)[0].second;
  }
  add(std::string(rest, source.end()));
  return tokens;
}

std::optional<std::string> StringUtils::Slice(std::string_view src, std::string_view prefix, std::string_view tail) {
  size_t begin = src.find(prefix), end = src.find(tail);
  if (begin == src.npos || end == src.npos || end < begin + prefix.size()) return {};
  return std::string(src.substr(begin + prefix.size(), end - begin - prefix.size()));
}

std::vector<std::string> StringUtils::SplitArgs(std::string_view cmd, char ch) {
  std::vector<std::string> args;
  for (const std::string& piece : Split(cmd, ch))
    if (std::string trimmed = Trim(piece); !trimmed.empty()) args.push_back(std::move(trimmed));
  return args;
}

std::string StringUtils::GetLastLines(const std::vector<std::string>& list, std::string_view filter, int max_line) {
  std::vector<std::string> words;
  if (filter.find(' ') != filter.npos) words = SplitArgs(filter);
  if (words.empty() && !filter.empty()) words.emplace_back(filter);
  std::vector<std::string> kept;
  for (const std::string& line : list) {
    bool fits = words.empty() ||
                std::any_of(words.begin(), words.end(), [&](auto& word) { return line.find(word) != line.npos; });
    if (!line.empty() && fits) kept.push_back(line);
  }
  size_t most = static_cast<size_t>(std::max(max_line, 0));
  if (kept.size() > most) kept.erase(kept.begin(), kept.end() - static_cast<long>(most));
  return ToLines(kept);
}

std::string StringUtils::Limit(const std::string& str, int max_chars) {
  int letters = 0;
  for (size_t i = 0; i < str.size(); ++i)
    if (BeginsLetter(str[i]) && ++letters > max_chars) return str.substr(0, i);
  return str;
}

std::string StringUtils::Dump(const IDump* obj) {
  if (!obj) return "obj is null!";
  std::string text;
  obj->Dump(text, "");
  return text;
}

std::vector<std::string> StringUtils::ParseStringArr(std::string_view str, char split_ch) {
  return str.empty() ? std::vector<std::string>() : Split(str, split_ch);
}
std::vector<std::string> StringUtils::ParseStringArr(Arguments ar) {
  std::vector<std::string> texts;
  for (const Value& item : ar) {
    if (!item.IsNone() && !item.Is(Value::Kind::Text))
      throw ConversionError(std::string("a text is wanted, not a ") + item.KindName());
    texts.push_back(item.ToText());
  }
  return texts;
}

// ---- vectors and colours ----

std::string DataParse::ToString(Vector2 v) { return Format("{0},{1}", v.x, v.y); }
std::string DataParse::ToString(Vector3 v) { return Format("{0},{1},{2}", v.x, v.y, v.z); }
std::string DataParse::ToString(Vector4 v) { return Format("{0},{1},{2},{3}", v.x, v.y, v.z, v.w); }
std::string DataParse::ToString(Color c) { return ToString(Vector4{c.r, c.g, c.b, c.a}); }
std::string DataParse::ToString(Quaternion q) { return ToString(Vector4{q.x, q.y, q.z, q.w}); }

Vector2 DataParse::GetVector2(std::string_view text) {
  Vector2 v;
  return ReadNumbers(text, &v.x, 2), v;
}
Vector3 DataParse::GetVector3(std::string_view text, Vector3 def) {
  if (!text.empty()) ReadNumbers(text, &def.x, 3);
  return def;
}
Vector4 DataParse::GetVector4(std::string_view text) {
  Vector4 v;
  return ReadNumbers(text, &v.x, 4), v;
}
Color DataParse::GetColor(std::string_view text) {
  Vector4 v = GetVector4(text);
  return {v.x, v.y, v.z, v.w};
}
Quaternion DataParse::GetQuaternion(std::string_view text) {
  if (text.empty()) return {};
  Vector4 v = GetVector4(text);
  return {v.x, v.y, v.z, v.w};
}
