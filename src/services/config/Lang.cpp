/*
 * Holds the texts by id and answers with a copy, formatted on request. LoadString fills the list,
 * and texts loaded later replace those with the same id. The lookups go through Find, which
 * searches from the front.
 */
#include "config/Lang.h"

#include "core/Log.h"
#include "core/StringUtils.h"
#include "core/TextFormat.h"
#include "resource/VersionHelper.h"

static std::vector<std::pair<std::string, std::string>> dict;

static std::string* Find(const std::string& id) {
  for (auto& [known, text] : dict)
    if (known == id) return &text;
  return nullptr;
}

void Lang::LoadString(const std::string& text) {
  TextParser::ParseIni(text, [](std::string id, std::string value) {
    if (std::string* known = Find(id))
      *known = std::move(value);
    else
      dict.emplace_back(std::move(id), std::move(value));
  });
}

bool Lang::Contains(const std::string& id) { return Find(id) != nullptr; }

std::string Lang::GetString(const std::string& id) {
  if (const std::string* text = Find(id)) return *text;
  // The id in braces stands in for the lost text.
  Log::LogError("GetString, lost id:{0}", id);
  return "{" + id + "}";
}

std::string Lang::GetString(const std::string& id, engine::Arguments args) {
  // A lost id skips FormatText, which would otherwise get the braces around the id as part of its
  // format.
  return Contains(id) ? FormatText(GetString(id), args) : GetString(id);
}

std::vector<std::string> Lang::FilterId(const std::string& prefix) {
  std::vector<std::string> ids;
  for (auto& [id, text] : dict)
    if (id.starts_with(prefix)) ids.push_back(id);
  return ids;
}

std::string Lang::FirstChar(const std::string& id) { return StringUtils::Limit(GetString(id), 1); }

std::string Lang::ChineseNum(int n) {
  if (n < 0 || n > 9) return "?";
  std::string_view language = BuilderConfig::lang_id;
  std::string_view digits = language == "cn" ? "零一二三四五六七八九" : language == "tw" ? "靈壹贰叁肆伍陆柒捌玖" : "";
  // Each of these digits takes three bytes in UTF-8: for "cn", 2 starts at byte 6 and gives "二".
  return digits.empty() ? std::to_string(n) : std::string(digits.substr(static_cast<size_t>(n) * 3, 3));
}
