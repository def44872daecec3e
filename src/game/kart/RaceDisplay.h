// What karts and the race tell those who show them: the camera behind the local kart, and the HUD. Both stand above the
// karts, which know no more of them than this. All karts tell the same; most of it counts for the local one alone.
#pragma once

#include <span>

#include "engine/Event.h"
#include "engine/SceneObject.h"
#include "simulation/Contract.h"

namespace engine {
class Camera;
}

struct RzRoleSkillUnitCfg;
struct RzSectionUnitCfg;

// The camera behind the local kart is a CameraManager, in camera/.
class RaceCamera : public engine::Component {
 public:
  virtual engine::Camera* GetCurrentCamera() const = 0;
  // Goes behind its kart at once.
  virtual void UpdateFollowTarget_First() = 0;
  virtual void PlayCameraShake() = 0;
  virtual void PlayCameraUp() = 0;
  virtual void RestoreCameraUp() = 0;
  virtual void SetFrozenEffect(bool enable, float delay) = 0;  // seconds until it begins
  virtual void SetPelhamScreenEffect(bool enable) = 0;
  virtual void SetRhinoScreenEffect(bool enable) = 0;
  // Paint on the lens, thrown by the kart of this index.
  virtual void StartPlayScreenCover(int caster_id) = 0;

  // After the finish it looks at the kart's front.
  void FinishLookBack(bool ret) { isFinishLookBack = ret; }
  bool IsFinishLookBack() const { return isFinishLookBack; }

  float m_camRotModify = 0;  // more pitch for a high or a low kart
  bool isFinishLookBack = false;
};

// The HUD is a UIManager, in hud/.
class RaceDisplay : public engine::Component {
 public:
  // It hears of the event with this handler, unless somebody else hears of it already.
  template <class... Args>
  void Follow(engine::Event<Args...>& event, void (RaceDisplay::*handler)(Args...)) {
    if (!event.Empty()) return;
    event.Add([display = engine::Ref<RaceDisplay>(this), handler](Args... args) {
      if (display) (display.Get()->*handler)(args...);
    });
  }

  // ---- the race ----
  // Called once all karts have their names. Makes ready what the race will show, so that nothing stutters later.
  virtual void Prepare() = 0;
  virtual void OnCreateNameUI(int playerIdx) = 0;
  virtual void activeHudUI(bool isStoryMode) = 0;
  // False when this section has no story. Otherwise the controls are shown at its end.
  virtual bool BeginStory(int sectionId) = 0;
  // The film of a driving test. Opening it stops the race.
  virtual void InitExamVideoPanel(const RzSectionUnitCfg& exam) = 0;
  virtual void OpenExamVideoPanel_FirstTime() = 0;
  virtual void OnStartRace() = 0;
  virtual void OnUpdateSkillInfo(int toolId, int attackerIdx, std::span<const int16_t> targets) = 0;
  // `count` is -1 when the local kart has finished; above 0 it is the seconds that are left for the others.
  virtual void OnHandleFinishCountDown(int count, int rank) = 0;
  virtual void OnHandleAfterCountDownFinishRaceSingleGame() = 0;
  virtual void OnHandleAfterCountDownFinishRaceWanGame() = 0;
  virtual void SaveGhostFile() = 0;

  // ---- a kart's drive ----
  virtual void OnUpdateHeadInfoPos(int playerIdx, engine::Vector3 realPos, float dist, float onRoadDis, bool isShow,
                                   engine::Transform* ownerTrans) = 0;
  virtual void OnHandleRankInGame(int prevRank, int rank, int playerIdx) = 0;
  virtual void OnHandlePosLap(float distance, int playerIdx) = 0;
  virtual void OnBeginEngineChange(float value, int playerIdx) = 0;
  virtual void OnSpeedAccumDisplay(float value, int playerIdx) = 0;
  virtual void SetReversePanel(bool wrongWay) = 0;
  // The kart stands from one moment to the next, and so does the number of its speed.
  virtual void ShowStanding() = 0;
  // The picture comes out of the dark, where the camera has suddenly gone elsewhere.
  virtual void SetFulScreenFade(bool show) = 0;
  virtual void UpdateDriftScore(int score, int sectionScore, int level, float value, float nextLevel) = 0;
  virtual void UpdateCheckPointNum(int num) = 0;
  virtual void ShowCombo(int combo, RzComboType reason) = 0;
  virtual void ShowComboNitro() = 0;
  virtual void ShowPerfectBegin() = 0;
  virtual void ShowSpeedNitroCtrl(float seconds) = 0;
  virtual void ShowUseSecNitro() = 0;
  // Called a second time when the race ends: then also for a player who has not finished.
  virtual void OnSelfFinishRace() = 0;

  // ---- its items ----
  virtual void OnHandleSkillChange(int prevToolId, int curToolId, bool randShow, int playerIdx, int curToolNum) = 0;
  virtual void OnHandleSkillNum(int num, int playerIdx) = 0;
  virtual void StartItemCD(float seconds) = 0;
  // An item that flies at a kart; `key` is never used twice.
  virtual void OnUpdateHitTipUI(int key, int targetId, engine::Transform* item) = 0;
  virtual void OnShowHitTipOrNot(int key) = 0;
  virtual void ShowPaint(int paintId) = 0;
  // One of CameraManager::ScreenEffect.
  virtual void SetScreenEffect(int which, bool enable) = 0;

  // ---- its driver's skill ----
  virtual void InitRoleSkill(const RzRoleSkillUnitCfg& skill) = 0;
  virtual void SetRoleSkillData(float startTimer, float rechargeTimer, float inuseTimer, float clickTimer, int16_t num,
                                const RzRoleSkillUnitCfg& skill) = 0;
  virtual void SetSpecialSkillState(bool enable) = 0;
  virtual void SetInPelhamNightmare(bool enable) = 0;
  virtual void SetElephantSkillEffect(bool show) = 0;
  virtual void SetWendleSkillEffect(bool show) = 0;
  virtual void PlayBrumblySkillEffect() = 0;

  // ---- what they ask of it ----
  // Whether the player has reached the goals that he needs to pass. A race without goals is won by finishing it.
  virtual bool HasReachedGoals() const = 0;
  bool IsInTutourial = false;
  int TutourialId = 0;                          // 0: no lesson
  float DuelDistance = 0;                       // metres that the first kart is ahead of the second
  float replay_kart_display_delay_time = 5.5f;  // seconds until the ghost appears
  float disconnectBlinkTime = 0.2f;             // seconds between two blinks of a kart that the server has lost
};
