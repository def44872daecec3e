// The result of a match, line by line. The menus' scripts show results instead: these panels serve screens that carry
// them.
#pragma once

#include <functional>

#include "engine/Event.h"
#include "engine/Text.h"
#include "hud/UIManager.h"

class NewMatchRankItemCtrl : public engine::Component {
 public:
  using Object = engine::Ref<engine::SceneObject>;
  using Label = engine::Ref<engine::Text>;
  static constexpr engine::Color highlight{250.0f / 255, 170.0f / 255, 0, 1};
  Object BK1, BK2, SelfBK, thImg, selfData, singleOneFinish, other, objAdd, objAddOk, mvpRed, mvpBlue;
  std::vector<engine::Ref<engine::Sprite>> rankImgs;
  engine::Ref<engine::Image> rank, playerIcon;
  Label playerName, T3, T4, T5, T6, T7, T8, coinAdd, expAdd, coin, coinMax, exp, expMax;
  std::string uid;
  uint32_t robotId = ~0u;

  void SetBk(bool isSelf, int index);
  // Nothing to do, as in the list's SetData.
  void SetData(const UIManager::NewMatchRankPlayerData& data, const RzPlayerData& playerData, bool isItem) {}
  void SetSelfData(const UIManager::NewMatchRankPlayerData& data) {}
  void SetScore(int num, bool isWin);
  void SetMvpFirst(int teamId);
  void ShowSingleOneFinish();
  void OnClickAddFriend();
};

class NewMatchRankPanelCtrl : public engine::Component {
 public:
  using Object = engine::Ref<engine::SceneObject>;
  using Player = UIManager::NewMatchRankPlayerData;
  Object btnRootSingle, btnRootTeam, newMatchRankItem, ConfirmButton, ShareButton, itemHead, speedHead;
  engine::Ref<engine::Text> titleName, playerName, kartName;
  engine::Ref<engine::Transform> listParent;
  engine::Ref<engine::Image> returnProgress;
  int curTrackId = -1;
  bool isItem = false, isTeamStatus = false;  // a team's panel closes by itself
  float progressTime = 0, animeTime = 0.2f;   // seconds until it does, and between two lines
  engine::Event<> EventAfterFlipItemFinish;

  void SetReturnFunc(std::function<void(engine::SceneObject*)> func) { returnFunc = std::move(func); }
  virtual void SetData(const UIManager::NewMatchRankResultData& data) {}  // nothing to do: scripts show the result
  void OnClickShareCombo(engine::SceneObject* btn);
  // Shows the lines of `list` from place `i` on, one after the other. From 0 on, they replace those of an earlier
  // match.
  engine::RoutineHandle PlayItemOneByOne(const UIManager::NewMatchRankResultData& data, engine::Records<Player> list,
                                         int i);
  void Start() override;
  void Update() override;

 protected:
  virtual void ShowLine(NewMatchRankItemCtrl& line, const Player& player, int place);
  virtual void OnAllShown() { EventAfterFlipItemFinish.Raise(); }

 private:
  void Clear();
  engine::Routine ShowLines(engine::Records<Player> list, size_t from);
  int mainPlayerMaxCombo = 0;
  float time = 0, progressTimer = 0;
  bool finishShowAnime = false;
  engine::RoutineHandle reveal_;
  std::function<void(engine::SceneObject*)> returnFunc;
};

// Marks the most valuable player of each team.
class NewTeamMatchRankPanelCtrl : public NewMatchRankPanelCtrl {
 public:
  engine::Ref<engine::Text> leftScore, rightScore;
  Object winObject, loseObject;

 protected:
  void ShowLine(NewMatchRankItemCtrl& line, const Player& player, int place) override;
  void OnAllShown() override;

 private:
  struct Best {
    engine::Ref<NewMatchRankItemCtrl> line;
    int score = 0, rank = 7;
  };
  Best best_[2];  // red, blue
};
