// Texts and pictures of a view that follow the player's language.
#pragma once

#include <string>
#include <vector>

#include "config/LocalizationMgr.h"
#include "engine/Records.h"
#include "engine/Text.h"

// On a view: all that lies below is refreshed when the language changes.
class LocalizationRoot : public engine::Component {
 public:
  void Awake() override { LocalizationMgr::RegistRoot(&Owner()); }
  void OnDestroy() override { LocalizationMgr::UnRegistRoot(&Owner()); }
};

// On an object with a text.
class LocalizedText : public LocalizedComponent {
 public:
  std::string TextID;
  virtual void UpdateText();
  engine::Text* TxtComponent();
  void Awake() override { UpdateText(); }
  void Refresh() override { UpdateText(); }

 protected:
  void Show(const std::string& text);

 private:
  engine::Ref<engine::Text> txtComponent;
};

class LocalizationText : public LocalizedText {
 public:
  void SetTextID(const std::string& strID);
};

class LocalizationFormat : public LocalizedText {
 public:
  std::vector<std::string> strParams;
  void UpdateText() override;
  void SetTextFormat(const std::string& strID, const std::vector<std::string>& args);
  void SetParamsOnly(const std::vector<std::string>& args) { SetTextFormat(TextID, args); }
};

struct LocalizationImageInfo {
  int language = 0;
  engine::Ref<engine::Sprite> sprite;
};

class LocalizationImage : public LocalizedComponent {
 public:
  bool NativeSize = false;
  engine::Records<LocalizationImageInfo> Infos;
  // The first picture serves languages without one of their own.
  void UpdateImage();
  void Awake() override { UpdateImage(); }
  void Refresh() override { UpdateImage(); }
};
