// The menu of a paused race: how to steer, help for beginners, and sound.
#pragma once

#include "engine/Widgets.h"

class SettingPanelCtrl : public engine::Component {
 public:
  using Object = engine::Ref<engine::SceneObject>;
  Object ctrlBtnEnable, ctrlBtnDisable, soundBtnEnable, soundBtnDisable, ctrlSettingObject, soundSettingObject,
      assistEnable, assistDisable, bgmButton, sfxButton, voiceButton;
  std::vector<Object> selectObj;  // a mark for each layout
  engine::Ref<engine::Text> ctrlDesc;
  engine::Ref<engine::Slider> bgmSlider, sfxSlider, voiceSlider;
  // Whether help for beginners was on when the panel opened, and whether it is on now.
  bool prevValue = false, curValue = false;

  void SetCtrlSelect(int which);
  void InitView() { ShowPage(true); }
  void OnCtrlBtnClick() { InitView(); }
  void OnSoundBtnClick() { ShowPage(false); }
  void OnAssistClick();
  void OnClickBGMButton();
  void OnClickSFXButton();
  void OnClickVoiceButton();
  void OnBGMChanged(float);
  void OnSFXChanged(float);
  void OnVoiceChanged(float) {}
  // Of the two marks below a switch, "1/imgSelect" and "0/imgSelect", shows one.
  static void SetBtnEnable(engine::SceneObject* go, bool enable);
  void OnEnable() override;
  void OnDisable() override;

 private:
  void ShowPage(bool isControls);
  void ShowAssist();
};
