// What good driving earns: the nitro gauge of speed races, combos, and the start.
#pragma once

#include "engine/Animator.h"
#include "engine/Particles.h"
#include "engine/Ui.h"
#include "simulation/Contract.h"

// The green bar has the charge, the yellow one follows it at its own speed; a needle stands at its end.
class SpeedNitroPanelCtrl : public engine::Component {
 public:
  engine::Ref<engine::Image> barYellow, barGreen, imgN2O;
  engine::Ref<engine::SceneObject> effectObj;
  engine::Ref<engine::Animator> bgAni;
  engine::Ref<engine::Sprite> shineN2O;
  engine::Ref<engine::RectTransform> tmpPos, comboPos, rightBorderRT;
  float yellowSpeed = 0.5f, initAngle = -11.33f, flyTime = 1;
  float totalTime = -1, timer = -1;

  void SetSpeedNitro(float value);
  // A light flies from the combo's display into the gauge.
  void ComboShow();
  void UpdateUseSpeedNitro();
  // The needle's rotation in degrees for a charge of 0 to 1.
  static float NeedleAngle(float initAngle, float value);
  void Start() override;
  void Update() override;

 private:
  engine::Ref<engine::Animator> n2oAni;
  engine::Ref<engine::Sprite> emptyN2O_;
  std::vector<engine::Ref<engine::SceneObject>> effectList;
  engine::Vector2 comboAnchorPos, targetPos;
  float curNitroValue = 0, targetValue = 0;
};

class ComboPanelCtrl : public engine::Component {
 public:
  using Object = engine::Ref<engine::SceneObject>;
  using Picture = engine::Ref<engine::Image>;
  engine::Ref<engine::Animator> comboAnim, skillAnim;
  Object comboObj, numObj1, numObj2, numObj3, smallComboEffect, bigComboEffect, skillNameObj;
  Picture comboImg, numImg1, numImg2, numImg3, skillNameImg;
  std::vector<engine::Ref<engine::Sprite>> numSprite, skillSprite;

  void ShowCombo(int num);
  void ShowSkill(RzComboType type);
  void ShowComboNitro() { ShowSkillName(7); }
  void ShowPerfectBegin() { ShowSkillName(8); }
  void Pause() { isPause = true; }
  void Resume() { isPause = false; }
  void Update() override;

 private:
  void ShowSkillName(int which);
  void ShowDigits(int num);
  void HideCombo();
  float comboTimer = 0, skillNameTimer = 0;
  int prevCombo = 0;
  bool isPause = false;
};

// The bar that shows how far the engine revs before the start, and how much boost that will give.
class BeginAccumBarCtrl : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> YellowLight, GreenLight, RedLight, TxtNormal, TxtGood, TxtPerfect, TxtBad,
      AccPointRoot;
  float AccRotAng = 117;  // degrees of the needle at rest
  float param_1 = 25, param_2 = 50, param_3 = 75, param_4 = 100;
  void Start() override;
  void SetPointValue(float value);
};
