// The driver's own skill, and who hit whom with what.
#pragma once

#include <span>

#include "hud/HudTools.h"

// The button or badge of the own skill. SetIsActvie comes first, then InitTip, and OnRaceStart
// starts the time of the tip; SetSkillNum and SetTimer then keep charges and progress up to date.
class RoleSkillPanelCtrl : public engine::Component {
 public:
  using Object = engine::Ref<engine::SceneObject>;
  Object bkPassive, markPassive, bkActive, panelBegin, panelRecharge, panelClick, imgClick, panelUse, numBK,
      roleSkillBtnObject, wendleEffect, brumblyEffect, cdReadyEffect, skillReadyEffect, TipObj;
  engine::Ref<engine::Image> roleSkillIcon, imgRecharge, imgUse;
  engine::Ref<engine::Text> textRecharge, textUse, textNum, TipText;
  std::vector<engine::Ref<engine::Sprite>> roleSkillIcons;  // by driver
  float cdReadyEffectTime = 1;                              // seconds
  // Over the icon while the skill charges: without a charge, and with one left.
  static constexpr engine::Color dark1{0, 0, 0, 0.6f}, dark2{0, 0, 0, 0.3f};
  bool isHasSkill = false;

  // An active skill has a button; a passive one works by itself.
  void SetIsActvie(bool isActive);
  // The id is used directly as the index into roleSkillIcons, so that list has to keep the order
  // of the ids.
  void SetSkillIcon(int roleId);
  void InitTip(const std::string& skillName);
  void OnRaceStart();
  void SetSkillNum(int num);
  void SetTimer(bool isInStart, bool isInRecharge, bool isInClick, bool isInUse, float rechargeTime,
                float maxRechargeTime, float useTime, float maxUseTime, int num);
  void SetWendleEffect(bool enable) { hud::Show(wendleEffect, enable); }
  void PlayBrumblyEffect() { ShowFor(brumblyEffect, 1.8f); }
  void OnUseSkill();
  void Update() override;

 private:
  // The visibility of panelClick serves as state here: SetTimer sets it, and the tip and
  // OnUseSkill depend on it. Hiding that panel elsewhere would make the skill count as usable.
  bool IsUsable() const { return skillNum > 0 && !hud::IsShown(panelClick); }
  void ShowFor(engine::SceneObject* effect, float seconds);
  static engine::Routine HideLater(engine::Ref<engine::SceneObject> effect, float seconds);
  bool isActiveSkill = false, needShowTip = false;
  // The number of the last SetSkillNum, needed to tell a first charge from a further one.
  int skillNum = 0;
  float tipTimer_ = 0;  // seconds for which the tip is still shown
};

// One hit at a time: who, whom and with what. It hides itself when hideTimer runs out.
class SkillTipHudCtrl : public engine::Component {
 public:
  engine::Ref<engine::Sprite> SkillQuillon;
  engine::Ref<engine::SceneObject> AtkBK, DefBK;
  engine::Ref<engine::Text> attackName, hitedName;
  engine::Ref<engine::Image> toolIcon;
  void Init();
  void SetData(const std::string& a, const std::string& b, int toolId, bool isAttack);
  void Update() override;

 private:
  void ShowIcon();
  hud::ItemIcons itemIcons;
  int toolId_ = 0;
  float hideTimer = 0;
  bool inited = false;
};

// One line in the list of hits. It holds no icons of its own; the panel hands them in.
class SkillAttackPanelItemCtrl : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> BKNormal, BKAttack;
  engine::Ref<engine::Image> itemIcon;
  engine::Ref<engine::Text> AttckerName, TargetName;
  engine::Color normalColor, selfColor;
  // Seconds left; at 0 the panel destroys the line.
  float remainTime = 5;
  void SetData(int toolId, int attackerIdx, std::span<const int16_t> targets, const hud::ItemIcons& itemIcons);
  void ShowIcon(const hud::ItemIcons& itemIcons);
  void Update() override;

 private:
  void WritePlayer(engine::Text* text, int playerIdx) const;
  std::string iconName_;
};

// The last three hits.
class SkillAttackPanelCtrl : public engine::Component {
 public:
  engine::Ref<engine::Transform> content;
  engine::Ref<engine::RectTransform> scrollView;
  engine::Ref<engine::SceneObject> skillAttackItem;
  void AddData(int toolId, int attackerIdx, int num, const std::vector<int16_t>& targets);
  void Start() override { itemIcons.Load(*this); }
  void LateUpdate() override;

 private:
  // AddData takes from the front and adds at the back, so the order is also the order of age.
  std::vector<engine::Ref<SkillAttackPanelItemCtrl>> items;  // the oldest first
  // Loaded once in Start and shared by the lines, which get it by reference.
  hud::ItemIcons itemIcons;
};
