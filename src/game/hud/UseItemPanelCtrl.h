// The item in the player's hand, and the buttons that use it. In speed races it shows whether he has a nitro.
#pragma once

#include "engine/Animator.h"
#include "hud/HudTools.h"
#include "input/BrixTouchButton.h"

class UseItemPanelCtrl : public engine::Component {
 public:
  using Object = engine::Ref<engine::SceneObject>;
  engine::Ref<engine::Animator> UpItemPointerAni, DownItemPointerAni;
  Object UpDragBtn, DownDragBtn;     // throw it forward and backward
  Object ItemBKSingle, ItemBKMulti;  // behind one item, and behind several
  Object emptyLook;                  // on the button while there is no item
  Object ItemBKCount, itemCD, speedMod, speedModeEffect, ToolTipObj;
  engine::Ref<engine::Image> SkillIconImg, itemCDProgressBar;
  engine::Ref<engine::Image> NitroAccumProgressBar;  // for templates that have one; the gauge shows the charge
  engine::Ref<engine::Component> PelhamEffect;       // over a nitro, in the nightmare
  engine::Ref<engine::Text> ItemCountText, ToolTipText;
  engine::Ref<engine::Sprite> SpeedNitroIcon, NpSpeedNitroIcon, NoNitroPelham;
  engine::Ref<BrixTouchButton> itemBtn, itemUpBtn, itemDownBtn;
  float upDownItemInitHeight = 114, upDownItemPressHeight = 142, upDownItemInitPosY = 85, upDownItemPressPosY = 99;

  engine::Event<> EventClickSkill, EventClickUpSkill, EventClickDownSkill;
  int skillDir = 0;  // where the item is thrown: below 0 backward, above 0 forward
  int toolId = 0;    // 0: none
  bool IsRandomShowFinished = false;

  void OnItemButtonDown() { Press(itemBtn, &EventClickSkill); }
  void OnItemButtonUp() { Press(itemBtn, nullptr); }
  void OnItemUpButtonDown() { Press(itemUpBtn, &EventClickUpSkill); }
  void OnItemUpButtonUp() { Press(itemUpBtn, nullptr); }
  void OnItemDownButtonDown() { Press(itemDownBtn, &EventClickDownSkill); }
  void OnItemDownButtonUp() { Press(itemDownBtn, nullptr); }

  void SetItemIcon(bool enable, const std::string& iconName);
  void SetItemNum(int num);
  void StartItemCD(float seconds);
  void SetDragBtnsOn(bool enable);
  void SetItemUpDownBtnExpand(bool enable);
  void ShowTip(const std::string& tip);

  // ---- nitro ----
  void SetNitroGot(bool hasGot);
  void ChangeNitroIconToNightmare(bool enableD);
  void SetNitroEffectOn(bool enable) { PlaySpeedModeEffect(enable && isNitroGot); }
  void PlaySpeedModeEffect(bool isPlay) { hud::Show(speedModeEffect, isPlay); }
  void ShowSpeedModUI(bool show) { hud::Show(speedMod, show); }
  void SetSpeedNitro(float v) { targetValue = std::clamp(v, 0.0f, 1.0f); }

  // ---- all icons roll by before the new one stays; a new roll ends the old one ----
  void StartRandomSkillShow();
  void OnFinishRandomShow();
  // By how much the steps of a roll of `num` pictures grow, so that all of them last `sum` seconds.
  static float GetStepValue(int num, float start, float sum);
  static float GetRandomTime(int step, float start, float growth) {
    return start + static_cast<float>(step * (step - 1)) * growth;
  }
  // Seconds that this step of the present roll takes, from 1 on.
  float GetRandomTime(int idx) const { return GetRandomTime(idx, _startTime, _randomStep); }

  void Start() override;
  void Update() override;

 private:
  void Press(BrixTouchButton* button, engine::Event<>* used);
  void ShowNitro();
  void OnShowRandomIcon(int roll);

  hud::ItemIcons itemIcons;
  std::string lateIcon_;  // is shown as soon as the icons have been loaded
  float itemCDTime = 0, itemCDRemain = 0, targetValue = 0;
  bool isInPelhamEffect = false, isNitroGot = false;
  std::string _realName;
  float _startTime = 0.045f, _randomStep = 0;
  int _testIdx = 0, _countTime = 1, roll_ = 0;
};
