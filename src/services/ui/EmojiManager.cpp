/*
 * Turns a text table into a map from UTF-16 sequences to places on a picture sheet. For each line
 * Read has ReadPlace check the four numbers and GetConvertedString turn the key into letters; both
 * throw on bad input, which Read catches and logs. Find matches whole sequences only.
 */
#include "ui/EmojiManager.h"

#include <charconv>
#include <stdexcept>

#include "core/StringUtils.h"
#include "engine/Console.h"
#include "engine/SceneLoading.h"

using namespace engine;

EmojiManager& EmojiManager::Instance() {
  static auto& instance = []() -> EmojiManager& {
    // Not deleted, so it can still be used while static objects are torn down.
    auto& made = *new EmojiManager;
    made.init();
    return made;
  }();
  return instance;
}

void EmojiManager::init() {
  if (auto* table = resources::Load<TextAsset>("emoji")) Read(table->text);
}

std::u16string EmojiManager::GetConvertedString(std::string_view inputString) {
  std::u16string letters;
  for (const std::string& part : StringUtils::Split(inputString, '-')) {
    uint32_t code = 0;
    auto [end, error] = std::from_chars(part.data(), part.data() + part.size(), code, 16);
    // The shift catches 0xd800 to 0xdfff, the halves of surrogate pairs, which are no letters
    // alone.
    if (error != std::errc() || end != part.data() + part.size() || code > 0x10ffff || (code >> 11) == 0x1b)
      throw std::invalid_argument("no letter: \"" + part + "\"");
    // 1f1e8 becomes the pair d83c dde8, while 263a stays one unit.
    if (code >= 0x10000) letters += static_cast<char16_t>(0xd800 + ((code - 0x10000) >> 10));
    letters += static_cast<char16_t>(code < 0x10000 ? code : 0xdc00 + (code & 0x3ff));
  }
  return letters;
}

static Rect ReadPlace(const std::vector<std::string>& fields) {
  float place[4];
  for (size_t i = 0; i < 4; ++i) {
    auto number = i + 1 < fields.size() ? StringUtils::ParseDouble(fields[i + 1]) : std::nullopt;
    if (!number) throw std::invalid_argument("a picture wants its corner and its size");
    place[i] = static_cast<float>(*number);
  }
  Rect rect{place[0], place[1], place[2], place[3]};
  constexpr float kEdge = 1.001f;
  // Written as a negation so that a NaN fails, too.
  if (!(rect.x >= 0 && rect.y >= 0 && rect.width > 0 && rect.XMax() < kEdge && rect.y + rect.width < kEdge))
    throw std::invalid_argument("the picture lies beside the sheet");
  return rect;
}

void EmojiManager::Read(std::string_view table) {
  for (const std::string& line : StringUtils::Split(table, '\n')) {
    if (line.size() < 2) return;
    try {
      auto fields = StringUtils::Split(line, ' ');
      Rect place = ReadPlace(fields);
      // The key is converted before the map makes an entry, so a bad line adds nothing. A repeated
      // key replaces the earlier place.
      emojiRects[GetConvertedString(fields[0])] = place;
    } catch (const std::invalid_argument& error) {
      return console::Error("emoji table, \"" + line + "\": " + error.what());
    }
  }
}

const Rect* EmojiManager::Find(std::u16string_view letters) const {
  auto found = emojiRects.find(letters);
  return found == emojiRects.end() ? nullptr : &found->second;
}
