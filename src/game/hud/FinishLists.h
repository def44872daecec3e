// Lists of a finished race: everybody's line, lap times, and the ghosts to choose from.
#pragma once

#include <map>

#include "engine/Layout.h"
#include "engine/Text.h"
#include "hud/UIManager.h"

class FinishRankPanelItemCtrl : public engine::Component {
 public:
  engine::Ref<engine::Image> Back, RoleImage, KartImage, WheelImage, RankImage;
  engine::Ref<engine::Text> Name, ResultTime;
  std::vector<engine::Ref<engine::Sprite>> backRes;  // own or no team, red, blue
  void SetData(const UIManager::OwnerResultData& data, bool isSelf);
  void SetSelfData(const UIManager::OwnerResultData& data) { SetData(data, true); }
};

class FinishRankPanelCtrl : public engine::Component {
 public:
  engine::Ref<engine::Transform> content;
  engine::Ref<engine::SceneObject> scrollView, RankItem, ConfirmButton;
  engine::Ref<engine::RectTransform> parentHud, titlePanelScalar, selfItemScalar, rankItemScalar;
  engine::Ref<engine::GridLayoutGroup> contentScalar;
  engine::Ref<FinishRankPanelItemCtrl> selfItem;
  // Fits the list to the shape of the screen.
  void SetScalar();
  void SetData(const std::vector<UIManager::OwnerResultData>& allKartsData);
  void SetSelfData(const UIManager::OwnerResultData& selfData);

 private:
  std::map<int, engine::Ref<FinishRankPanelItemCtrl>> items;
  float curWidth = 0, curHeight = 0;
};

class FormatFinishElement : public engine::Component {
 public:
  engine::Ref<engine::Text> number, Score;
  void Format(int index, int64_t millisecond);
};

class FormatLeaderElement : public engine::Component {
 public:
  engine::Ref<engine::Text> number, Score, playerNameText;
  // `seed` is the number of its ghost.
  void Format(int index, const std::string& playerName, int64_t millisecond, int roleId, int seed);
  void OnSelect(bool select);
  int Index() const { return index; }
  void setGameResult(bool isWin);
  void HideHighLight();

 private:
  engine::Image* Picture(const char* child) const;
  std::string playerName_;
  int roleId_ = 0, index = 0;
  int64_t score = 0;
};
