/*
 * Fills texts and pictures from LocalizationMgr, looking them up by a stored ID or by language.
 * Awake and Refresh both lead to UpdateText or UpdateImage, so a component needs no memory of the
 * language it showed last. Texts are written through Show, which does nothing on an object without
 * a Text.
 */
#include "ui/Localization.h"

#include "engine/Types.h"

using namespace engine;

Text* LocalizedText::TxtComponent() {
  // Looked up on first use and kept; while none is found, each call searches again.
  if (!txtComponent) txtComponent = GetComponent<Text>();
  return txtComponent;
}
void LocalizedText::Show(const std::string& text) {
  if (TxtComponent()) TxtComponent()->SetText(text);
}
void LocalizedText::UpdateText() {
  // An ID without an entry is shown as it stands. An empty ID leaves the present text alone.
  if (!TextID.empty()) Show(LocalizationMgr::GetTextById(TextID).value_or(TextID));
}
void LocalizationText::SetTextID(const std::string& strID) {
  if (strID == TextID) return;
  TextID = strID;
  // UpdateText ignores an empty ID, so the old text has to be cleared here.
  TextID.empty() ? Show("") : UpdateText();
}

void LocalizationFormat::UpdateText() {
  // Without parameters the entry is shown as stored, without going through Format.
  if (strParams.empty())
    LocalizedText::UpdateText();
  else if (!TextID.empty())
    Show(LocalizationMgr::Format(TextID, strParams));
}
void LocalizationFormat::SetTextFormat(const std::string& strID, const std::vector<std::string>& args) {
  TextID = strID;
  strParams = args;
  // No early return for an equal ID as in SetTextID: SetParamsOnly passes the same ID with new
  // parameters.
  TextID.empty() ? Show("") : UpdateText();
}

void LocalizationImage::UpdateImage() {
  auto* image = GetComponent<Image>();
  if (!image || Infos.empty()) return;
  // Stays the choice if no entry matches; of several entries for one language the first wins.
  const LocalizationImageInfo* fitting = &Infos.front();
  for (const LocalizationImageInfo& info : Infos)
    if (info.language == LocalizationMgr::GetLanguage()) {
      fitting = &info;
      break;
    }
  image->SetSprite(fitting->sprite);
  if (NativeSize) image->SetNativeSize();
}

static void DescribeLocalizedComponents() {
  Describe<LocalizedComponent>("LocalizedComponent", "Component");
  Describe<LocalizationRoot>("LocalizationRoot", "Component");
  Describe<LocalizedText>("LocalizedText", "LocalizedComponent")
      .Field("TextID", &LocalizedText::TextID)
      .Property("TxtComponent", &LocalizedText::TxtComponent)
      .Operation("UpdateText", &LocalizedText::UpdateText);
  Describe<LocalizationText>("LocalizationText", "LocalizedText").Operation("SetTextID", &LocalizationText::SetTextID);
  Describe<LocalizationFormat>("LocalizationFormat", "LocalizedText")
      .Field("strParams", &LocalizationFormat::strParams)
      .Operation("SetTextFormat", &LocalizationFormat::SetTextFormat)
      .Operation("SetParamsOnly", &LocalizationFormat::SetParamsOnly);
  Describe<LocalizationImageInfo>("LocalizationImageInfo")
      .Field("language", &LocalizationImageInfo::language)
      .Field("sprite", &LocalizationImageInfo::sprite);
  Describe<LocalizationImage>("LocalizationImage", "LocalizedComponent")
      .Field("NativeSize", &LocalizationImage::NativeSize)
      .Field("Infos", &LocalizationImage::Infos)
      .Operation("UpdateImage", &LocalizationImage::UpdateImage);
}
static const engine::Description kLocalizedComponentsTypes(&DescribeLocalizedComponents);
