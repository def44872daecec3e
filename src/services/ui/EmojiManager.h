// Which sequences of letters are small pictures, and where those lie on their sheet.
#pragma once

#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/Math.h"

class EmojiManager {
 public:
  // Reads the text resource "emoji" when it is first asked for.
  static EmojiManager& Instance();
  void init();

  // Lines of a key, the picture's corner and its size, in parts of the sheet: "1f1e8-1f1f3 0.5 0.25 0.125 0.125". An
  // empty line ends the table, a damaged one too, with a word in the log.
  void Read(std::string_view table);
  // Where the picture for these letters lies on the sheet. None when they are plain letters.
  const engine::Rect* Find(std::u16string_view letters) const;

  // "263a" or "1f1e8-1f1f3" as letters. Throws for what is no letter.
  static std::u16string GetConvertedString(std::string_view inputString);

 private:
  struct Hash : std::hash<std::u16string_view> {
    using is_transparent = void;
  };
  std::unordered_map<std::u16string, engine::Rect, Hash, std::equal_to<>> emojiRects;
};
