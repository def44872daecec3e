// What a section asks of the player, up to three goals, and the panel that shows how far he is. A goal may be met and
// be lost again.
#pragma once

#include <array>
#include <memory>
#include <string>

#include "engine/Text.h"

class Rondel;

enum class InGameConditionType {
  IGCT_TotalTime,
  IGCT_Rank,
  IGCT_RedFire = 3,
  IGCT_FinishGame = 5,
  IGCT_JumpDrift,
  IGCT_DrfitScore,
  IGCT_WindDrift,
  IGCT_MistakeNum,
  IGCT_SpeedNitro,
  IGCT_HitByTool,
  IGCT_AheadDistance,
  IGCT_CheckPoint,
  IGCT_SkillInDrift,
  IGCT_NitroPassSlow,
  IGCT_SkillSecInDrift,
  IGCT_MaxCombo
};

// A goal. Goals.def has a class for each type.
struct InGameConditionBase {
  bool isOk = false;
  InGameConditionType type = InGameConditionType::IGCT_TotalTime;
  int data = 0;     // milliseconds, a rank, a number, metres or points
  int toolId = -1;  // -1: none
  engine::Ref<Rondel> mainKart;
  std::string progressStr;     // "2/3", where something is counted
  bool requireFinish = false;  // is met only once the player has finished the race

  virtual ~InGameConditionBase() = default;
  // Looks at the player's kart, which must stand by then.
  void Init(InGameConditionType condType, int threshold);
  virtual void Update() {}
  void Reset() { mainKart = nullptr; }  // stays as it is from now on
  bool IsMet() const;
  bool IsSafe() const;  // is met, and cannot be lost again

 protected:
  void Count(int count, bool isLimit = false);  // of a limit, less is better

 private:
  std::pair<int, int> counted_{-1, -1};  // the two numbers that `progressStr` shows
};

struct InGameConditionManager {
  // "type_data" or "type_item_data", and ":5_1" where the race must be finished. None for a text that is no goal; what
  // is no number is reported.
  static std::unique_ptr<InGameConditionBase> GenCondition(const std::string& text);
};

class StarConditionItem : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> starImageObj;
  engine::Ref<engine::Text> txtDesc, txtProgress;
  void SetData(const InGameConditionBase* goal);
};

class StarConditionPanelCtrl : public engine::Component {
 public:
  engine::Ref<StarConditionItem> s1, s2, s3;
  engine::Ref<engine::SceneObject> s1Effect, s2Effect, s3Effect;
  std::array<std::unique_ptr<InGameConditionBase>, 3> conds;

  // An empty text, or "-1", is no goal: its line is hidden.
  void SetGoal(size_t which, const std::string& goal, const std::string& descriptionId);
  bool IsConditionOK() const;     // whether at least one goal is met
  bool IsAllConditionOK() const;  // whether there are goals, and all are met
  // The id of a goal's words; empty where there is none.
  const std::string& WordsOf(size_t which) const { return words_.at(which); }
  bool IsEarned(size_t which) const { return conds.at(which) && conds[which]->IsSafe(); }
  void PlayFinishEffect();
  void Start() override;
  void Update() override;

 private:
  std::array<std::string, 3> words_;
  // Seconds that the panel still shows the goals: at the start, in the pause, and whenever one moves. Then it hides
  // them, so that they don't cover the road.
  float shownTimer_ = 8;
  std::array<std::pair<std::string, bool>, 3> told_;  // progress and star as they were shown last
  engine::Ref<engine::CanvasGroup> group_;
};
