/*
 * Drives three displays from timers and target values. SpeedNitroPanelCtrl keeps a target that
 * SetSpeedNitro sets and a shown value that Update moves after it; UpdateUseSpeedNitro instead
 * empties both bars over totalTime and then hides the panel. ComboPanelCtrl has one timer for the
 * number and one for the skill name, which its show methods set to 3 seconds and Update runs down.
 * BeginAccumBarCtrl sorts a value into one of four zones, with limits that Start takes from the
 * rules.
 */
#include "hud/NitroPanels.h"

#include <cmath>

#include "config/RzConfig.h"
#include "engine/Time.h"
#include "engine/Tween.h"
#include "engine/Types.h"
#include "hud/HudTools.h"

using namespace engine;
using namespace hud;

// ---- the gauge ----

void SpeedNitroPanelCtrl::Start() {
  for (Image* bar : {barYellow.Get(), barGreen.Get()})
    if (bar) bar->SetFillAmount(targetValue);
  if (comboPos) comboAnchorPos = comboPos->AnchoredPosition();
  if (tmpPos) targetPos = tmpPos->AnchoredPosition();
  Show(effectObj, false);
  if (rightBorderRT) rightBorderRT->SetLocalEulerAngles({0, 0, initAngle});
  Show(rightBorderRT, false);
  if (!imgN2O) return;
  n2oAni = imgN2O->GetComponent<Animator>();
  // The first sprite is kept, because Update swaps it for shineN2O and needs it back at zero.
  emptyN2O_ = imgN2O->sprite;
}

void SpeedNitroPanelCtrl::SetSpeedNitro(float value) {
  value = std::clamp(value, 0.0f, 1.0f);
  // Compared with the old target, so this has to come before it is overwritten. Only a drop
  // triggers the shine.
  if (value < targetValue && n2oAni) n2oAni->SetTrigger("shine");
  targetValue = value;
  if (barGreen) barGreen->SetFillAmount(value);
}

float SpeedNitroPanelCtrl::NeedleAngle(float a, float v) {
  // The angle goes from a at v = 0 to 0 at the middle, and the upper half mirrors the lower with
  // 0.3 more. For a = 80, v = 0.25 gives 80 - 0.25 * 160 * 0.875 = 45, and v = 0.75 gives -45.3.
  auto half = [a](float from) { return a + from * -2 * a * (1 - 0.5f * std::fabs(0.5f - from)); };
  return v <= 0.5f ? half(v) : -(half(1 - v) + 0.3f);
}

void SpeedNitroPanelCtrl::Update() {
  float before = curNitroValue;
  // A rise takes time, a fall does not: min brings the value down to the target in the same frame.
  curNitroValue = std::min(curNitroValue + Time::deltaTime * yellowSpeed, targetValue);
  if (curNitroValue == before) return;
  Show(rightBorderRT, curNitroValue > 0);
  SetSprite(imgN2O, curNitroValue > 0 ? shineN2O : emptyN2O_);
  if (curNitroValue <= 0 && n2oAni) {
    n2oAni->Play("Default");
    n2oAni->SetBool("shine", false);
  }
  if (rightBorderRT) rightBorderRT->SetLocalEulerAngles({0, 0, NeedleAngle(initAngle, curNitroValue)});
  if (barYellow) barYellow->SetFillAmount(curNitroValue);
}

void SpeedNitroPanelCtrl::ComboShow() {
  // Those that have arrived go when the last of their sparks is gone.
  std::erase_if(effectList, [](const Ref<SceneObject>& effect) {
    // An effect with sparks stays until they stop, one without stays while it is active. The
    // completion step below stops or hides it, which lets a later call remove it here.
    auto* sparks = effect ? effect->GetComponentInChildren<ParticleSystem>() : nullptr;
    if (sparks && !sparks->IsStopped()) return false;
    if (!sparks && effect && effect->ActiveSelf()) return false;
    Destroy(effect);
    return true;
  });
  if (!effectObj) return;
  Ref<SceneObject> effect = Instantiate(*effectObj, &GetTransform());
  Ref<RectTransform> place = effect->GetRect();
  if (!place) return;
  place->SetAnchoredPosition(comboAnchorPos);
  Show(effect, true);
  effectList.push_back(effect);
  TweenTo<Vector2>(
      place, [place] { return place->AnchoredPosition(); }, [place](Vector2 at) { place->SetAnchoredPosition(at); },
      targetPos, flyTime)
      ->OnComplete([self = Ref<SpeedNitroPanelCtrl>(this), effect] {
        // The flight can outlast the panel, so both are held as Ref.
        if (!self) return;
        auto* sparks = effect ? effect->GetComponentInChildren<ParticleSystem>() : nullptr;
        sparks ? sparks->Stop() : Show(effect, false);
        if (self->bgAni) self->bgAni->SetTrigger("shine");
      });
}

void SpeedNitroPanelCtrl::UpdateUseSpeedNitro() {
  // A totalTime above 0 marks a run and allows the division below: with 1.5 of 3 seconds left the
  // bars are half full.
  if (totalTime <= 0) return;
  bool over = CountDown(timer);
  for (Image* bar : {barYellow.Get(), barGreen.Get()})
    if (bar) bar->SetFillAmount(timer / totalTime);
  if (!over) return;
  totalTime = 0;
  Show(this, false);
}

// ---- combos ----

void ComboPanelCtrl::HideCombo() {
  for (const Object& part : {comboObj, numObj1, numObj2, numObj3}) Show(part, false);
}

void ComboPanelCtrl::ShowDigits(int num) {
  constexpr int kMost = 999;  // of three digits
  if (!numImg1 || !numImg2 || !numObj1 || !numObj2 || !numObj3) return;
  // 42 shows 4 and 2 and hides the third slot; 1500 shows as 999. The digit is also the index, so
  // numSprite has to hold the digits in order from 0.
  std::string digits = std::to_string(std::min(num, kMost));
  const Object slots[] = {numObj1, numObj2, numObj3};
  const Picture pictures[] = {numImg1, numImg2, numImg3};
  for (size_t i = 0; i < std::size(slots); ++i) {
    Show(slots[i], i < digits.size());
    if (i < digits.size()) SetSprite(pictures[i], At(numSprite, digits[i] - '0'));
  }
  Show(comboObj, true);
}

void ComboPanelCtrl::ShowCombo(int num) {
  constexpr int kBig = 6;
  if (num < 1) {
    comboTimer = 0;
    HideCombo();
    // The end is played only after a combo of 2 or more, which is why prevCombo is updated last.
    if (prevCombo > 1 && comboAnim) comboAnim->Play("End");
    Show(smallComboEffect, false);
    Show(bigComboEffect, false);
  } else {
    comboTimer = 3;
    ShowDigits(num);
    if (comboAnim) comboAnim->Play("Show", 0.0f);
    if (smallComboEffect && bigComboEffect) {
      // 1 has no effect, 2 to 5 the small one, 6 and more the big one.
      Show(smallComboEffect, num > 1 && num < kBig);
      Show(bigComboEffect, num >= kBig);
    }
  }
  prevCombo = num;
}

void ComboPanelCtrl::ShowSkill(RzComboType type) {
  using enum RzComboType;
  // The numbers are places in skillSprite; the two drift brake types share one. Types not listed
  // leave a name on show until its time is up.
  switch (type) {
    case CT_Reset:
      skillNameTimer = 0;
      Show(skillNameObj, false);
      return;
    case CT_Jump: return ShowSkillName(0);
    case CT_WindBreak: return ShowSkillName(1);
    case CT_SkillSec: return ShowSkillName(2);
    case CT_DriftBrakeBlueFire:
    case CT_DriftBrakeRedFire: return ShowSkillName(3);
    case CT_NitroPassSlow: return ShowSkillName(4);
    case CT_SkillInDrift: return ShowSkillName(5);
    case CT_SkillSecInDrift: return ShowSkillName(6);
    default: return;
  }
}

void ComboPanelCtrl::ShowSkillName(int which) {
  if (!skillNameImg) return;
  SetSprite(skillNameImg, At(skillSprite, which));
  skillNameTimer = 3;
  Show(skillNameObj, true);
  if (skillAnim) skillAnim->Play("Show", 0.0f);
}

void ComboPanelCtrl::Update() {
  if (isPause) return;
  if (comboTimer > 0) {
    if (CountDown(comboTimer)) HideCombo();
    // Opaque for the first 2 of the 3 seconds, then fading: with 0.4 left the alpha is 0.4. A new
    // combo resets the timer and so makes the pictures opaque again.
    for (const Picture& picture : {numImg1, numImg2, numImg3, comboImg})
      if (picture) picture->color.a = std::min(comboTimer, 1.0f);
  }
  if (CountDown(skillNameTimer)) Show(skillNameObj, false);
}

// ---- the start ----

void BeginAccumBarCtrl::Start() {
  const RzWorldGlobalCfg& rules = RzConfig::Instance().WorldGlobalCfg;
  // SetPointValue divides by param_4, so rules without a positive one are passed over and all four
  // fields keep their earlier values.
  if (rules.begin_param_4 <= 0) return;
  param_1 = rules.begin_param_1, param_2 = rules.begin_param_2;
  param_3 = rules.begin_param_3, param_4 = rules.begin_param_4;
}

void BeginAccumBarCtrl::SetPointValue(float value) {
  // The angle runs from AccRotAng at 0 to -AccRotAng at param_4: with 60 and 100, a value of 25
  // gives 60 - 120 * 0.25 = 30.
  if (AccPointRoot)
    AccPointRoot->GetTransform().SetLocalEulerAngles(
        {0, 0, AccRotAng - 2 * AccRotAng * std::clamp(value / param_4, 0.0f, 1.0f)});
  // A value on a limit belongs to the zone above it, and the limits have to rise from param_1 to
  // param_3. Zone 0 has a text but no light.
  int zone = value < param_1 ? 0 : value < param_2 ? 1 : value < param_3 ? 2 : 3;
  const Ref<SceneObject> texts[] = {TxtNormal, TxtGood, TxtPerfect, TxtBad},
                         lights[] = {{}, YellowLight, GreenLight, RedLight};
  for (int i = 0; i < 4; ++i) Show(texts[i], i == zone), Show(lights[i], i == zone);
}

static void DescribeNitroPanels() {
  using N = SpeedNitroPanelCtrl;
  Describe<N>("SpeedNitroPanelCtrl", "Component")
      .Field("barYellow", &N::barYellow)
      .Field("barGreen", &N::barGreen)
      .Field("imgN2O", &N::imgN2O)
      .Field("effectObj", &N::effectObj)
      .Field("bgAni", &N::bgAni)
      .Field("shineN2O", &N::shineN2O)
      .Field("tmpPos", &N::tmpPos)
      .Field("comboPos", &N::comboPos)
      .Field("rightBorderRT", &N::rightBorderRT)
      .Field("yellowSpeed", &N::yellowSpeed)
      .Field("initAngle", &N::initAngle)
      .Field("flyTime", &N::flyTime);
  using C = ComboPanelCtrl;
  Describe<C>("ComboPanelCtrl", "Component")
      .Field("comboAnim", &C::comboAnim)
      .Field("skillAnim", &C::skillAnim)
      .Field("comboObj", &C::comboObj)
      .Field("comboImg", &C::comboImg)
      .Field("numObj1", &C::numObj1)
      .Field("numImg1", &C::numImg1)
      .Field("numObj2", &C::numObj2)
      .Field("numImg2", &C::numImg2)
      .Field("numObj3", &C::numObj3)
      .Field("numImg3", &C::numImg3)
      .Field("smallComboEffect", &C::smallComboEffect)
      .Field("bigComboEffect", &C::bigComboEffect)
      .Field("skillNameObj", &C::skillNameObj)
      .Field("skillNameImg", &C::skillNameImg)
      .Field("numSprite", &C::numSprite)
      .Field("skillSprite", &C::skillSprite);
  using B = BeginAccumBarCtrl;
  Describe<B>("BeginAccumBarCtrl", "Component")
      .Field("YellowLight", &B::YellowLight)
      .Field("GreenLight", &B::GreenLight)
      .Field("RedLight", &B::RedLight)
      .Field("TxtNormal", &B::TxtNormal)
      .Field("TxtGood", &B::TxtGood)
      .Field("TxtPerfect", &B::TxtPerfect)
      .Field("TxtBad", &B::TxtBad)
      .Field("AccPointRoot", &B::AccPointRoot)
      .Field("AccRotAng", &B::AccRotAng);
}
static const engine::Description nitroPanels(&DescribeNitroPanels);
