/*
 * Shows and changes the settings for steering, beginners' help and sound. On opening, the panel
 * reads its state from MainGameManager and SoundManager; a click or a moved slider then writes
 * straight to those managers, and the marks are redrawn from the result. Two pages share the
 * panel, and the controls page comes first. Closing the panel saves the preferences.
 */
#include "hud/SettingPanelCtrl.h"

#include "engine/Preferences.h"
#include "engine/Types.h"
#include "hud/HudTools.h"
#include "race/MainGameManager.h"
#include "scripting/SoundManager.h"
#include "ui/Localization.h"

using namespace engine;
using namespace hud;
using LuaSystem::SoundManager;

// One name serves the switch, the slider and the reading in OnEnable, so all three must keep using
// the same constant to speak of the same channel.
static constexpr char kMusic[] = "Volume_BGM", kEffects[] = "Volume_SFX";
static std::string InfoOf(int layout) { return "CtrlInfo_" + std::to_string(layout); }

// Each pair gets opposite values, so one page and the matching button picture are on while the
// others are off. A new page would need more than this one flag.
void SettingPanelCtrl::ShowPage(bool isControls) {
  Show(ctrlBtnEnable, isControls);
  Show(ctrlBtnDisable, !isControls);
  Show(soundBtnEnable, !isControls);
  Show(soundBtnDisable, isControls);
  Show(ctrlSettingObject, isControls);
  Show(soundSettingObject, !isControls);
}

void SettingPanelCtrl::SetBtnEnable(SceneObject* go, bool enable) {
  if (!go) return;
  // With enable true, the first pass shows the mark under "1" and the second hides the one under
  // "0"; with false it is the other way round. A switch that lacks one of the marks still gets the
  // other set.
  for (bool on : {true, false})
    if (Transform* mark = go->GetTransform().Find(on ? "1/imgSelect" : "0/imgSelect")) Show(mark, on == enable);
}

void SettingPanelCtrl::SetCtrlSelect(int which) {
  // First all marks off, then one on: two layouts may share a mark.
  for (const Object& mark : selectObj) Show(mark, false);
  // Layouts count from 1 and the list from 0: layout 2 lights selectObj[1], while its text keeps
  // the number itself, "CtrlInfo_2".
  Show(At(selectObj, which - 1), true);
  if (ctrlDesc) ctrlDesc->Owner().GetOrAddComponent<LocalizationText>().SetTextID(InfoOf(which));
}

void SettingPanelCtrl::OnEnable() {
  InitView();
  // Both start equal; OnAssistClick later changes curValue alone, so prevValue keeps what was set
  // when the panel opened.
  prevValue = curValue = MainGameManager::Instance().DriverAssist() == 1;
  ShowAssist();
  SetBtnEnable(bgmButton, SoundManager::IsAkSoundVolumeOpen(kMusic));
  if (bgmSlider) bgmSlider->SetValue(SoundManager::GetAkSoundVolumeVal(kMusic));
  SetBtnEnable(sfxButton, SoundManager::IsAkSoundVolumeOpen(kEffects));
  if (sfxSlider) sfxSlider->SetValue(SoundManager::GetAkSoundVolumeVal(kEffects));
  SetBtnEnable(voiceButton, SoundManager::IsYIMVolumeOpen());
}
// The volumes are not kept while a finger moves them.
void SettingPanelCtrl::OnDisable() { Preferences::Save(); }

void SettingPanelCtrl::ShowAssist() {
  Show(assistEnable, curValue);
  Show(assistDisable, !curValue);
}

void SettingPanelCtrl::OnAssistClick() {
  MainGameManager& settings = MainGameManager::Instance();
  // Just the value 1 counts as on, so anything else switches to 1. The setting is read back
  // afterwards, so the panel shows what the manager really holds.
  settings.SetDriverAssist(settings.DriverAssist() == 1 ? 0 : 1);
  curValue = settings.DriverAssist() == 1;
  ShowAssist();
}

// Flips the stored state of a channel and returns the new one, ready to be handed to SetBtnEnable.
static bool Switch(const char* channel) {
  bool open = !SoundManager::IsAkSoundVolumeOpen(channel);
  SoundManager::AkSoundVolumeOpen(channel, open);
  return open;
}
void SettingPanelCtrl::OnClickBGMButton() { SetBtnEnable(bgmButton, Switch(kMusic)); }
void SettingPanelCtrl::OnClickSFXButton() { SetBtnEnable(sfxButton, Switch(kEffects)); }
// Voice has its own pair of calls instead of a channel name, so Switch cannot serve it. The mark
// is set from a second reading, after the change.
void SettingPanelCtrl::OnClickVoiceButton() {
  SoundManager::YIMVolumeOpen(!SoundManager::IsYIMVolumeOpen());
  SetBtnEnable(voiceButton, SoundManager::IsYIMVolumeOpen());
}

// Reads the slider itself rather than the value that comes with the event, and holds it between 0
// and 100: 130 is stored as 100. Without a slider the volume stays as it was.
static void Follow(const char* channel, const Slider* slider) {
  if (slider) SoundManager::SetAkSoundVolumeVal(channel, std::clamp(slider->GetValue(), 0.0f, 100.0f));
}
void SettingPanelCtrl::OnBGMChanged(float) { Follow(kMusic, bgmSlider); }
void SettingPanelCtrl::OnSFXChanged(float) { Follow(kEffects, sfxSlider); }

// Each string is separate from the member beside it: renaming the member in C++ leaves the
// registered name as it was.
static void DescribeSettingPanel() {
  using P = SettingPanelCtrl;
  Describe<P>("SettingPanelCtrl", "Component")
      .Field("ctrlBtnEnable", &P::ctrlBtnEnable)
      .Field("ctrlBtnDisable", &P::ctrlBtnDisable)
      .Field("soundBtnEnable", &P::soundBtnEnable)
      .Field("soundBtnDisable", &P::soundBtnDisable)
      .Field("ctrlSettingObject", &P::ctrlSettingObject)
      .Field("soundSettingObject", &P::soundSettingObject)
      .Field("assistEnable", &P::assistEnable)
      .Field("assistDisable", &P::assistDisable)
      .Field("selectObj", &P::selectObj)
      .Field("ctrlDesc", &P::ctrlDesc)
      .Field("bgmSlider", &P::bgmSlider)
      .Field("sfxSlider", &P::sfxSlider)
      .Field("voiceSlider", &P::voiceSlider)
      .Field("bgmButton", &P::bgmButton)
      .Field("sfxButton", &P::sfxButton)
      .Field("voiceButton", &P::voiceButton)
      .Operation("OnCtrlBtnClick", &P::OnCtrlBtnClick)
      .Operation("OnSoundBtnClick", &P::OnSoundBtnClick)
      .Operation("OnAssistClick", &P::OnAssistClick)
      .Operation("OnClickBGMButton", &P::OnClickBGMButton)
      .Operation("OnClickSFXButton", &P::OnClickSFXButton)
      .Operation("OnClickVoiceButton", &P::OnClickVoiceButton)
      .Operation("OnBGMChanged", &P::OnBGMChanged)
      .Operation("OnSFXChanged", &P::OnSFXChanged)
      .Operation("OnVoiceChanged", &P::OnVoiceChanged);
}
static const engine::Description settingPanel(&DescribeSettingPanel);
