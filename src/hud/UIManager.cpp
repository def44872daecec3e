/*
 * Holds the basic behaviour of the race interface, together with a small counter that goes down
 * with each jump. Nearly all the interface's methods have empty bodies here, so calling them on
 * this class has no effect, and those that return an object give null. Only two of them act:
 * confirming the ranking and quitting both lead back to the start scene through MainGameManager.
 * The counter works apart from this: Start shows the first number, onJump lowers it, and an
 * animation is switched on at zero.
 */
#include "hud/UIManager.h"

#include "engine/Animator.h"
#include "engine/Text.h"
#include "engine/Time.h"
#include "race/GhostBattle.h"
#include "race/MainGameManager.h"

// The animator is held back here so that it cannot play before the count has run out. Both
// references are optional.
void AnimatorManager::Start() {
  if (itemCountText) itemCountText->SetText(std::to_string(itemCount));
  if (itemCountAnimator) itemCountAnimator->SetEnabled(false);
}

void AnimatorManager::onJump() {
  // Without a label the count does not go down either, so the animator is never switched on. At
  // zero further jumps are ignored, which keeps the number from turning negative.
  if (itemCount <= 0 || !itemCountText) return;
  // Lowered before it is shown: from 2, the first jump shows 1, and the second shows 0 and starts
  // the animator.
  itemCountText->SetText(std::to_string(--itemCount));
  if (itemCount == 0 && itemCountAnimator) itemCountAnimator->SetEnabled(true);
}

// There is no camera at this level, so a caller has to be ready for null.
engine::Camera* UIManager::UICamera() { return nullptr; }
engine::SceneObject* UIManager::GetTutorialPrefab() const { return nullptr; }
void UIManager::OnCreateNameUI(int playerIdx) {}
void UIManager::activeHudUI(bool isStoryMode) {}
void UIManager::activeHudUI_AR() {}
void UIManager::activeHudUI_StoryEnd() {}
void UIManager::OnStartRace() {}
void UIManager::OnUpdateSkillInfo(int toolId, int attackerIdx, std::span<const int16_t> targets) {}
void UIManager::OnHandleFinishCountDown(int count, int rank) {}
void UIManager::OnSkipTrackIntro() {}
void UIManager::OnSpeedAccumDisplay(float value, int playerIdx) {}
void UIManager::OnHandleRankInGame(int prevRank, int rank, int playerIdx) {}
void UIManager::OnBeginEngineChange(float value, int playerIdx) {}
void UIManager::OnUpdateHeadInfoPos(int playerIdx, Vector3 realPos, float dist, float onRoadDis, bool isShow,
                                    Transform* ownerTrans) {}
void UIManager::OnHandleSkillChange(int prevToolId, int curToolId, bool randShow, int playerIdx, int curToolNum) {}
void UIManager::OnHandleSkillNum(int num, int playerIdx) {}
void UIManager::StartItemCD(float seconds) {}
void UIManager::InitRoleSkill(const RzRoleSkillUnitCfg& skill) {}
void UIManager::SetRoleSkillData(float startTimer, float rechargeTimer, float inuseTimer, float clickTimer, int16_t num,
                                 const RzRoleSkillUnitCfg& skill) {}
void UIManager::SetSpecialSkillState(bool enable) {}
void UIManager::SetInPelhamNightmare(bool enable) {}
void UIManager::SetElephantSkillEffect(bool show) {}
void UIManager::UpdateDriftScore(int score, int sectionScore, int level, float value, float nextLevel) {}
void UIManager::UpdateCheckPointNum(int num) {}
void UIManager::ShowCombo(int combo, RzComboType reason) {}
void UIManager::ShowComboNitro() {}
void UIManager::ShowPerfectBegin() {}
void UIManager::ShowBestRecord(float seconds) {}
void UIManager::ShowPaint(int paintId) {}
void UIManager::SetReversePanel(bool wrongWay) {}
void UIManager::OnSelfFinishRace() {}
void UIManager::OnUpdateHitTipUI(int key, int targetId, Transform* item) {}
void UIManager::OnShowHitTipOrNot(int key) {}
// Makes nothing from the template and returns null, so the result must be checked before it is
// used.
StoryManager* UIManager::CreateStoryRoot(SceneObject* storyTemplate) { return nullptr; }
void UIManager::CreateSkipStoryButton(SceneObject* buttonTemplate) {}
void UIManager::DestroyStoryRoot() {}
void UIManager::InitExamVideoPanel(const RzSectionUnitCfg& exam) {}
void UIManager::OpenExamVideoPanel_FirstTime() {}
void UIManager::OpenExamVideoPanel() {}
void UIManager::CloseExamVideoPanel() {}
void UIManager::HideTipView() {}
void UIManager::SetWifiStatus(bool isWeak) {}
void UIManager::ShowDisconnectMsgBox() {}
void UIManager::ForbidControl() {}
void UIManager::AllowControl() {}
void UIManager::OnPause() {}
void UIManager::OnResume() {}
void UIManager::EnterBulletTime() {}
void UIManager::LeaveBulletTime() {}
void UIManager::activeHudUI_FromSetting(const UIManagerButtonSetting& setting) {}
void UIManager::activeHudUI_TutourialState1() {}
void UIManager::activeHudUI_TutourialState2() {}
void UIManager::activeHudUI_TutourialState3() {}
void UIManager::activeLeftRightTopPanel() {}
void UIManager::StartCountDownForTutourial() {}
void UIManager::SetFulScreenFade(bool show) {}
void UIManager::StartEngineSound() {}
// Neither this nor Resume touches the time scale here; of these methods only OnQuit sets it.
void UIManager::Pause() {}
void UIManager::Resume() {}
void UIManager::ForceDirButtonTouch(int direction) {}
void UIManager::CancelForceDirButtonTouch() {}
void UIManager::ForceHoldTutorialButton(TutorialKey key) {}
// Null for every key, so code that wants to point at a button has to manage without one.
BrixTouchButton* UIManager::GetTutorialButton(TutorialKey key) const { return nullptr; }
void UIManager::SetAutoDrift(int leftOrRight) {}
void UIManager::ResetAutoDrift() {}
void UIManager::OnHandleAfterCountDownFinishRaceSingleGame() {}
void UIManager::OnHandleAfterCountDownFinishRaceWanGame() {}
void UIManager::SaveGhostFile() {}
void UIManager::OnEndOperate() {}
void UIManager::OnHandleRaceErrorMsg(const std::string& msg) {}
void UIManager::OnHandleMatchGameRaceOver(bool isRank) {}
void UIManager::OnHandleTeamMatchGameRaceOver(bool isRank) {}
void UIManager::OnLuaHandleRaceOverNoAward() {}
void UIManager::OnShowLanClientGameRanking(const std::vector<OwnerResultData>& rows) {}
void UIManager::OnHandleRaceOverLanServerGame() {}
void UIManager::HideFinishCountDownPanel() {}
void UIManager::HideUIForGameFinish() {}
void UIManager::ShowIngameAfterFinish2() {}
// The scene that is named is not loaded here. The ways to the start scene are the two methods with
// a body below.
void UIManager::OnShowRankSwitchScene(const std::string& toScene) {}
void UIManager::FinishInGameToMenu() {}

// Which object was clicked makes no difference. Unlike OnQuit, this leaves the time scale and the
// ghost battle as they are.
void UIManager::OnRankConfirmClick(engine::SceneObject*) { MainGameManager::Instance().ChangeToStartScene(); }

void UIManager::OnQuit(bool) {
  // The time scale is global and outlasts the scene, so a race left while it was slowed or stopped
  // would hand that on to the menu.
  engine::Time::timeScale = 1;
  // The ghost battle is told before the change of scene is asked for, while the race is still the
  // current one.
  LuaSystem::GhostBattle::OnQuit();
  MainGameManager::Instance().ChangeToStartScene();
}

static void DescribeHud() {
  engine::Describe<AnimatorManager>("AnimatorManager", "Component")
      .Field("turnSpeed", &AnimatorManager::turnSpeed)
      .Field("itemCountText", &AnimatorManager::itemCountText)
      .Field("itemCountAnimator", &AnimatorManager::itemCountAnimator)
      .Field("itemCount", &AnimatorManager::itemCount)
      .Operation("onJump", &AnimatorManager::onJump);
  // Described without fields or operations, so only the type itself is known by name.
  engine::Describe<UIManager>("UIManager", "Component");
}
static const engine::Description hudTypes(&DescribeHud);
