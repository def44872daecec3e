// Small results: of two teams, of a training run, and of runs that are kept.
#pragma once

#include "engine/Text.h"
#include "hud/UIManager.h"

class TeamScoreItemCtrl : public engine::Component {
 public:
  engine::Ref<engine::Text> txtName, txtScore;
  void SetData(const std::string& name, int score);
};

// Each list has two elements: the second one shows team 0, the first one team 1.
class TeamScorePanelCtrl : public engine::Component {
 public:
  using Team = std::vector<UIManager::OwnerTeamData>;
  using Objects = std::vector<engine::Ref<engine::SceneObject>>;
  std::vector<engine::Ref<engine::Text>> TotalScore;
  Objects WinObj, LoseObj, WinImg;
  Objects ListItem;  // templates of a player's row
  std::vector<engine::Ref<engine::Transform>> ListParent;
  engine::Ref<engine::SceneObject> ConfirmButton;

  void SetData(bool isTeam0Win, const Team& team0, const Team& team1);
  static int GetTotalScore(const Team& team);
};

// How long a training run took, beside the earlier record.
class TrainingResPanelCtrl : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> myScoreRoot, oldScoreRoot, newRecObj, btnContinue;
  engine::Ref<engine::Text> myScore, oldScore;
  // In seconds; 0: none.
  void SetScore(float myTime, float oldTime);
};

// A run that is kept. Sorted, the fastest comes first.
class LocalRunScore {
 public:
  LocalRunScore(std::string playerName, int64_t millisecond, int kartId, int index)
      : playerName(std::move(playerName)), millisecond(millisecond), roleId(kartId), index(index) {}
  virtual ~LocalRunScore() = default;
  virtual int CompareTo(const LocalRunScore& other) const {
    return (millisecond > other.millisecond) - (millisecond < other.millisecond);
  }
  const std::string& PlayerName() const { return playerName; }
  int64_t Millisecond() const { return millisecond; }
  int RoleId() const { return roleId; }
  void SetRoleId(int value) { roleId = value; }
  int Index() const { return index; }
  void SetIndex(int value) { index = value; }

 private:
  std::string playerName;
  int64_t millisecond;
  int roleId, index;
};
