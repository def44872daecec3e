// The game's texts in the player's language, by text id.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/SceneObject.h"

enum class LanguageType { None, CN, EN, TW, MAX_COUNT };

// The language table. Column 0 holds the text ids, column n the texts of the language with the value n.
class LanguageCfg {
 public:
  std::vector<std::vector<std::string>> allTxts;

  // Throws when the file is damaged or missing.
  void Load();
  // Gives each id its text of this column; rows without one are reported. A column that the first row does not have
  // changes nothing.
  void ToMap(std::map<std::string, std::string>& idTextMap, int index) const;
};

class LocalizationMgr {
 public:
  // Found at the first call: the player's choice, or else the start-up settings. None as long as neither names a
  // language.
  static LanguageType Language();
  // Only keeps the choice; none is ignored.
  static void Language(LanguageType type);
  static int GetLanguage() { return static_cast<int>(Language()); }
  // Loads the texts, keeps the choice and refreshes all screens. Numbers that are no language are ignored.
  static void SetLanguage(LanguageType type);
  static void RestoreLanguage(LanguageType type);
  static void Init();
  // Reads the language table anew; throws when it is damaged, and then there are no texts.
  static void ReLoad();

  // An id without a text is returned as it is; none without an id, or while there is no language.
  static std::optional<std::string> GetTextById(const std::optional<std::string>& strId);
  static std::string Format(const std::string& strId, const std::vector<std::string>& param);

  // Registers a screen, whose localised components will follow each change of the language.
  static void RegistRoot(engine::SceneObject* root);
  static void UnRegistRoot(engine::SceneObject* root);
  static void UpdateAll();

  static std::string LanguageTypeToFlag(LanguageType type);
  static LanguageType FlagToLanguageType(const std::string& flag);
};

// Something on a screen that depends on the language.
class LocalizedComponent : public engine::Component {
 public:
  virtual void Refresh() = 0;
};
