// The race HUD. It shows nothing yet; races call what they need of it, and scripts leave through it.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/SceneObject.h"
#include "race/RzPlayerData.h"

class StoryManager;
struct RzSectionUnitCfg;

// Animations of the local kart's driver and of the HUD around him.
class AnimatorManager : public engine::Component {};

class UIManager : public engine::Component {
 public:
  // One racer's line in the ranking of a finished race.
  struct OwnerResultData {
    bool is_main = false;
    int idx = 0;
    std::string playerName;
    uint8_t team_id = 0;
    int rank = 0;       // from 0 on
    uint32_t time = 0;  // milliseconds
    bool isFinish = false;
    int score = 0;
    RzPlayerData data;
  };
  struct OwnerTeamData {
    int idx = 0;
    std::string playerName;
    uint8_t team_id = 0;
    int score = 0;
  };
  // The same of a match over the internet.
  struct NewMatchRankPlayerData {
    std::string playerUid;
    uint32_t robotId = 0;
    bool isMyFriend = false;
    int rank = 0, player_idx = 0;
    bool is_main_player = false;
    int roleId = 0;
    std::string playerName;
    bool isFinish = false;
    float raceTime = 0;
    RzPlayerData player_data;
    int maxComboNum = 0, driftNum = 0, jumpNitroNum = 0, mistakeNum = 0;
    int teamId = -1;
    int teamScore = 0, indexMvpScore = 0, attackMvpScore = 0, defenceMvpScore = 0, flag = 0;
  };

  // Of the present race scene; none outside of races.
  static UIManager* Instance() { return instance_; }
  void Awake() override { instance_ = this; }

  int TutourialId = 0;                          // 0: no lesson
  float replay_kart_display_delay_time = 5.5f;  // seconds until the ghost appears

  // ---- as the race goes on ----
  virtual void OnCreateNameUI(int playerIdx) {}
  virtual void activeHudUI(bool isStoryMode) {}
  virtual void activeHudUI_AR() {}
  virtual void InitExamVideoPanel(const RzSectionUnitCfg& exam) {}
  virtual void OpenExamVideoPanel_FirstTime() {}
  virtual StoryManager* CreateStoryRoot(engine::SceneObject* storyTemplate) { return nullptr; }
  virtual void CreateSkipStoryButton(engine::SceneObject* buttonTemplate) {}
  virtual void OnStartRace() {}
  virtual void OnUpdateSkillInfo(int toolId, int attackerIdx, std::span<const int16_t> targets) {}
  // -1: the local kart has finished; more than 0: so many seconds are left.
  virtual void OnHandleFinishCountDown(int count, int rank) {}

  // ---- after it ----
  virtual void OnHandleAfterCountDownFinishRaceSingleGame() {}
  virtual void OnHandleAfterCountDownFinishRaceWanGame() {}
  virtual void SaveGhostFile() {}
  virtual void OnEndOperate() {}
  virtual void OnHandleRaceErrorMsg(const std::string& msg) {}
  virtual void OnHandleMatchGameRaceOver(bool isRank) {}
  virtual void OnHandleTeamMatchGameRaceOver(bool isRank) {}
  virtual void OnLuaHandleRaceOverNoAward() {}
  virtual void HideFinishCountDownPanel() {}
  virtual void HideUIForGameFinish() {}
  virtual void ShowIngameAfterFinish2() {}

  // ---- the ways out ----
  // To the menu, from the result.
  virtual void OnRankConfirmClick(engine::SceneObject* clicked);
  // In the middle of a race.
  virtual void OnQuit(bool force_immadiate);

 private:
  static inline engine::Ref<UIManager> instance_;
};
