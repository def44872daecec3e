// Words that names and messages must not hold.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace mygui {

class WordFilter {
 public:
  // Separated by ideographic commas. Without a list every text is valid.
  void Read(std::string_view list);
  bool IsWordValid(const std::string& wordToCheck) const;
  // With stars in place of such words.
  std::string GetValidString(const std::string& wordToCheck) const;

 private:
  std::optional<std::vector<std::u16string>> SentiWords;
};

}  // namespace mygui
