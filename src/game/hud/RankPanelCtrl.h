// The ranks while the race runs: one line for each, and a large number for the player's own.
#pragma once

#include <map>
#include <span>

#include "engine/Text.h"

class Rondel;

class RankPanelItemCtrl : public engine::Component {
 public:
  using Object = engine::Ref<engine::SceneObject>;
  Object BKSelf, BKTeamBlueSelf, BKTeamRedSelf, BKRank1, BKRnak2, BKRank3, BKRankOther, BKTeamBlue, BKTeamRed;
  engine::Ref<engine::Image> wifiImg;
  engine::Ref<engine::Text> RankText, PlayerName;
  engine::Color normalColor, selfColor;
  int normalSize = 0, selfSize = 0;          // 0: as the template has it
  float rankOutline = 0, playerOutline = 0;  // how wide they are; only the player's own line has them

  void SetRank(int r, bool _isSelf, uint8_t team_id);
  void SetName(const std::string& _name);
  void SetSelf(bool _isSelf, uint8_t team_id);
  void SetSelfWifiInfo(int64_t curPing);
  void Update() override;

 private:
  void SetLook(engine::Text* text, float outline, int& templateSize) const;
  int rankSize_ = 0, nameSize_ = 0;  // as the template has them
  int rank = 0;
  std::string playerName;
  bool isSelf = false;
};

class RankPanelCtrl : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> content, scrollView, RankItem, thImg;
  engine::Ref<engine::Image> InGameSelfRank;
  std::vector<engine::Ref<engine::Sprite>> rankNum;
  bool isRankChanged = true;

  void InitData(std::span<const engine::Ref<Rondel>> karts);
  void SetRankActive(bool enable);
  static bool IsSentHome(int rank);  // by an elimination race
  void LateUpdate() override;

 private:
  void ShowOwnRank(int rank);
  std::map<int, engine::Ref<RankPanelItemCtrl>> items;  // from 1 on
};
