/*
 * Checks and masks texts against a list of forbidden words. Read splits the list into UTF-16
 * words; IsWordValid and GetValidString search a lowercase copy of the text for them, so capitals
 * in the text do not hide a word. Both are offered to scripts as operations of UguiManager.
 */
#include "ui/WordFilter.h"

#include <locale.h>
#include <wctype.h>

#include "core/StringUtils.h"
#include "engine/Text.h"
#include "engine/Types.h"
#include "ui/UguiManager.h"

using namespace engine;

namespace mygui {

void WordFilter::Read(std::string_view list) {
  if (list.empty()) return;
  SentiWords.emplace();
  std::u16string text = ToUtf16(StringUtils::Trim(list));  // editors end a file with a line break
  for (size_t at = 0;;) {
    size_t comma = text.find(u'\u3001', at);
    // Without a further comma the length is larger than the rest, and substr stops at the end of
    // the text. A list of two words with two letters each is cut at 0 and at 3.
    SentiWords->push_back(text.substr(at, comma - at));
    if (comma == text.npos) break;
    at = comma + 1;
  }
}

// One unit for one unit, so that places stay the same.
static std::u16string LowerUnits(std::u16string text) {
  static const locale_t allAlphabets = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  for (char16_t& unit : text)
    unit = static_cast<char16_t>(allAlphabets ? towlower_l(unit, allAlphabets) : towlower(unit));
  return text;
}

bool WordFilter::IsWordValid(const std::string& wordToCheck) const {
  if (!SentiWords) return true;
  // These characters make a text invalid even if no listed word occurs in it, but only once a list
  // has been read.
  if (wordToCheck.find_first_of(" ,./\\?") != wordToCheck.npos) return false;
  std::u16string lower = LowerUnits(ToUtf16(wordToCheck));
  // Two commas in a row leave an empty word in the list. It would be found in every text, so it is
  // skipped.
  for (const std::u16string& word : *SentiWords)
    if (!word.empty() && lower.find(word) != lower.npos) return false;
  return true;
}

std::string WordFilter::GetValidString(const std::string& wordToCheck) const {
  if (!SentiWords) return wordToCheck;
  std::u16string text = ToUtf16(wordToCheck), masked = LowerUnits(text);
  for (const std::u16string& word : *SentiWords)
    for (size_t at = 0; !word.empty() && (at = masked.find(word, at)) != masked.npos; at += word.size())
      masked.replace(at, word.size(), word.size(), u'*');
  // The stars are carried over by position, which keeps the capitals elsewhere: with the word
  // "bad", "My BAD day" is masked as "my *** day" and returned as "My *** day".
  for (size_t i = 0; i < text.size(); ++i)
    if (masked[i] == u'*') text[i] = u'*';
  return ToUtf8(text);
}

}  // namespace mygui

static const Description wordsForScripts(
    [] {
      using U = mygui::UguiManager;
      Describe<U>()
          .Operation(
              "IsWordValid", +[](U& ui, const std::string& text) { return ui.words.IsWordValid(text); })
          .Operation(
              "GetValidString", +[](U& ui, const std::string& text) { return ui.words.GetValidString(text); });
    },
    true);
