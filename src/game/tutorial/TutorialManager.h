// Guides new players through the menus: scripts tell what happens there, and missions from the table answer. What is
// finished is kept by the scripts, as a text.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/SceneObject.h"
#include "tutorial/TutorialMission.h"

class TutorialManager {
 public:
  using Chain = std::shared_ptr<TutorialMissionChain>;
  static inline engine::Ref<engine::SceneObject> TutoSoundObj;  // voices come from it

  // Missions: the main ones, and the first of each sub-mission.
  static constexpr int Tutorial_Main1 = 1, Tutorial_Main2 = 2, Tutorial_Main3 = 3, Tutorial_Main4 = 4,
                       Tutorial_Main5 = 5, Tutorial_Main6 = 6, Tutorial_Main7 = 7;
  static constexpr int Tutorial_Sub1 = 101, Tutorial_Sub2 = 201, Tutorial_Sub3 = 301, Tutorial_Sub4 = 401,
                       Tutorial_Sub5 = 501, Tutorial_Sub6 = 601, Tutorial_Sub7 = 701, Tutorial_Sub8 = 801,
                       Tutorial_Sub9 = 901, Tutorial_Sub10 = 1001, Tutorial_Sub11 = 1101, Tutorial_Sub12 = 1201;

  // Forgets which missions are finished.
  static void Init();
  // `recStr` lists the finished missions: "0", or "0,1,101". An empty text, or one that does not begin with 0, switches
  // the guides off. `dataFrom` is "Normal", or "GM" for a developer's record, which no normal one replaces.
  static void OnTutorialInit(const std::optional<std::string>& recStr, const std::string& dataFrom);
  // Marks what is finished by now, and leaves the missions as they stand.
  static void OnTutorialRecordChanged(const std::optional<std::string>& recStr, const std::string& dataFrom);
  static void Update();

  static bool IsTutorialFinish(int key);
  // Also has the scripts save the record.
  static void SetTutorialFinish(int key);
  static bool IsInTutorial();
  static bool IsInMainTutorial();
  static bool IsTutorialShowMatchGuid() { return false; }
  // What each chain waits for now.
  static std::vector<TutorialSubState*> GetStates();

  // ---- what has happened ----
  static void OnViewEnable(const std::string& viewName, engine::SceneObject* obj);
  static void OnViewDisable(const std::string& viewName, engine::SceneObject* obj);
  // A section that was lost is offered again.
  static void OnInstanceGameFinish(int sectionId, bool isSuccess);
  static void OnLicenceExamFinish(int sectionId, bool isSuccess);
  static void OnWanGameStart();
  static void OnDialogClick();
  static void OnHollowBtnClick();
  static void OnReturnToView(const std::string& name);
  static void OnPlayerLevel(uint32_t curLevel);
  static void OnPlayerLevelState(uint32_t curLevel);
  static void OnDisconnect();

  // The main missions always listen. Of the others one runs at a time, and none while a main one does.
  static bool AllowCheckMission(const Chain& mission);
  static void SetCurSubMissionRunning(const Chain& mission);
  static uint32_t PlayerLevel();
  // Tells the publisher how far a player has come.
  static void SendMarkStep(int mainId, int subId, const std::string& data);
};
