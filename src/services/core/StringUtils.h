// Converts between texts and values: ini and query text, typed look-ups, lists, vectors.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Math.h"
#include "engine/Value.h"

using StringDict = std::map<std::string, std::string>;

// Something that can describe itself for the log; every line begins with `sp`.
struct IDump {
  virtual ~IDump() = default;
  virtual void Dump(std::string& sb, const std::string& sp) const = 0;
};

struct TextParser {
  // Reads lines "key=value". In a value \r, \n and \t stand for the characters. Of equal keys the last one counts.
  static void ParseIni(std::string_view text, StringDict& dict, char split_char = '=');
  // Gives the pairs in the order of the text.
  using Take = std::function<void(std::string key, std::string value)>;
  static void ParseIni(std::string_view text, const Take& take, char split_char = '=');
  static StringDict ParseIni(std::string_view text) {
    StringDict dict;
    return ParseIni(text, dict), dict;
  }
  static std::string SaveIni(const StringDict& dict);
  // Lines of key=value pairs joined by "&". Nothing is decoded.
  static void ParseUrl(std::string_view text, StringDict& dict, char split = '&', char equal = '=');
  static std::string EncodeUrl(const StringDict& dict, char split = '&', char equal = '=');
  static bool IsCommentLine(std::string_view line);
};

struct StringDictUtils {
  static std::string GetString(const StringDict& dict, const std::string& key, const std::string& def_value = {});
  static int GetInt(const StringDict& dict, const std::string& key, int def_value = 0);
  static int64_t GetLong(const StringDict& dict, const std::string& key, int64_t def_value = 0);
  static uint64_t GetULong(const StringDict& dict, const std::string& key, uint64_t def_value = 0);
  static float GetFloat(const StringDict& dict, const std::string& key, float def_value = 0);
  static double GetDouble(const StringDict& dict, const std::string& key, double def_value = 0);
  static std::string Dump(const StringDict& dict);
};

struct StringUtils {
  static std::vector<std::string> Split(std::string_view text, char separator);  // keeps empty pieces
  static std::string Join(const std::vector<std::string>& list, std::string_view separator);
  static std::string Trim(std::string_view text);
  static std::string ToLower(std::string text);  // Latin letters
  static std::string ToBase64(const std::string& val);
  static std::string FromBase64(const std::string& val);  // throws when it is not Base64
  // False for the second and later bytes of a letter.
  static bool BeginsLetter(char byte) { return (byte & 0xc0) != 0x80; }
  // Whole decimal numbers with white space and a sign allowed; none for anything else.
  static std::optional<int> ParseInt(std::string_view text);
  static std::optional<int64_t> ParseLong(std::string_view text);
  static std::optional<double> ParseDouble(std::string_view text);

  // The text's characters, and a 0 behind them. With `use_share_mem` they lie in a buffer of this thread, which may be
  // longer, until the next such call.
  using Buffer = std::vector<char>;
  static std::shared_ptr<Buffer> GetBuff(std::string_view text, bool use_share_mem = false);
  // Copies the characters to the start of `buff`, which is replaced when it is too short.
  static void CopyToBuff(std::string_view str, Buffer& buff, bool append_end);
  static bool StartsWith(std::string_view str, const std::vector<std::string>& prefixs);
  // The pieces between the matches of a regular expression, and the matches themselves, in order.
  static std::vector<std::string> SplitWithPattern(const std::string& source, const std::string& pattern);
  // What stands between `prefix` and `tail`; none unless both occur in this order.
  static std::optional<std::string> Slice(std::string_view src, std::string_view prefix, std::string_view tail);
  // Trimmed pieces that are not empty.
  static std::vector<std::string> SplitArgs(std::string_view cmd, char ch = ' ');
  static std::string FormatUnitNumber(int64_t value) { return std::to_string(value); }
  static std::string ToLines(const std::vector<std::string>& list) { return Join(list, "\r\n"); }
  // The newest lines that hold one of the filter's words.
  static std::string GetLastLines(const std::vector<std::string>& list, std::string_view filter, int max_line);
  // The first `max_chars` letters; never cuts a letter apart.
  static std::string Limit(const std::string& str, int max_chars);
  static std::string Dump(const IDump* obj);
  // An empty text has no pieces; empty pieces are kept.
  static std::vector<std::string> ParseStringArr(std::string_view str, char split_ch);
  static std::vector<std::string> ParseStringArr(engine::Arguments ar);
  static std::string CheckIsNull(const std::string& str) { return str.empty() ? "0" : str; }
  template <class T>
  static std::string FormatList(const std::vector<T>& arr) {
    std::vector<std::string> texts;
    for (const T& item : arr) texts.push_back(engine::Value(item).ToText());
    return Join(texts, ", ");
  }
  template <class T>
  static std::string FormatArray(const std::vector<T>& arr) {
    return FormatList(arr);
  }
};

// Comma-separated numbers. A text with too few of them throws.
struct DataParse {
  static std::string ToString(engine::Vector2 v);
  static std::string ToString(engine::Vector3 v);
  static std::string ToString(engine::Vector4 v);
  static std::string ToString(engine::Color c);
  static std::string ToString(engine::Quaternion q);
  static std::string ToString(bool value) { return value ? "1" : "0"; }
  static engine::Vector2 GetVector2(std::string_view text);
  static engine::Vector3 GetVector3(std::string_view text, engine::Vector3 def = {});
  static engine::Vector4 GetVector4(std::string_view text);
  static engine::Color GetColor(std::string_view text);
  static engine::Quaternion GetQuaternion(std::string_view text);
  static bool GetBool(std::string_view text) { return text == "1"; }
};
