/*
 * Keeps the list of places and the large picture of the player's own rank up to date. InitData
 * makes the rows, keyed by place, and they keep their places: once isRankChanged is set,
 * LateUpdate writes each kart into the row of its rank. In the elimination mode it also hides,
 * frame by frame, the rows of places that are out. A row styles itself by team and by whether it
 * is the player's own.
 */
#include "hud/RankPanelCtrl.h"

#include "engine/Animator.h"
#include "engine/Types.h"
#include "hud/HudTools.h"
#include "hud/UIManager.h"
#include "kart/Rondel.h"
#include "race/RzVWorld.h"
#include "setup/RzData.h"

using namespace engine;
using namespace hud;

// ---- a line ----

void RankPanelItemCtrl::SetRank(int r, bool _isSelf, uint8_t team_id) {
  rank = r;
  Write(RankText, std::to_string(r) + ".");
  SetSelf(_isSelf, team_id);
  RzInGameType type = Race().inGameType;
  Show(wifiImg, _isSelf && (type == RzInGameType::IGT_Lan || type == RzInGameType::IGT_Wan));
}

// The line changes between two overtakings, too.
void RankPanelItemCtrl::Update() {
  if (IsShown(wifiImg)) SetSelfWifiInfo(RzData::Instance().net_ping);
}

void RankPanelItemCtrl::SetLook(Text* text, float outline, int& templateSize) const {
  if (!text) return;
  // The template's size must be remembered before the first overwrite; 0 means not yet read. With
  // a template of 24, selfSize 30 and normalSize 0, a row goes to 30 for the player and back to 24
  // for others.
  if (templateSize == 0) templateSize = text->fontSize;
  text->outlineWidth = isSelf ? outline : 0;
  text->color = isSelf ? selfColor : normalColor;
  int size = isSelf ? selfSize : normalSize;
  text->fontSize = size > 0 ? size : templateSize;
}

void RankPanelItemCtrl::SetSelf(bool _isSelf, uint8_t team_id) {
  constexpr uint8_t kRed = 0, kBlue = 1;
  // SetLook reads this further down, so it has to be set first.
  isSelf = _isSelf;
  bool plain = team_id == RzPlayerData::kNoTeam;
  for (const Object& podium : {BKRank1, BKRnak2, BKRank3}) Show(podium, false);
  if (!isSelf || plain || team_id == kRed || team_id == kBlue) {
    Show(BKSelf, isSelf && plain);
    Show(BKTeamRedSelf, isSelf && team_id == kRed);
    Show(BKTeamBlueSelf, isSelf && team_id == kBlue);
  }
  Show(BKRankOther, !isSelf && plain);
  Show(BKTeamRed, !isSelf && team_id == kRed);
  Show(BKTeamBlue, !isSelf && !plain && team_id != kRed);
  SetLook(RankText, rankOutline, rankSize_);
  SetLook(PlayerName, playerOutline, nameSize_);
}

void RankPanelItemCtrl::SetName(const std::string& _name) {
  if (playerName == _name) return;
  playerName = _name;
  WriteName(PlayerName, _name);
}

void RankPanelItemCtrl::SetSelfWifiInfo(int64_t curPing) {
  const UIManager* hud = UIManager::Instance();
  auto* look = wifiImg ? wifiImg->GetComponent<Animator>() : nullptr;
  if (hud && look) look->SetBool("wifiWeak", curPing > hud->pingMax);
}

// ---- the list ----

void RankPanelCtrl::InitData(std::span<const Ref<Rondel>> karts) {
  if (!content || !RankItem) return;
  for (const auto& kart : karts) {
    if (!kart) continue;
    int place = kart->player_idx + 1;
    // The index gives a first order until ranks come in. A second call finds the rows already made
    // and fills them anew.
    Ref<RankPanelItemCtrl>& item = items[place];
    if (!item) {
      SceneObject* row = Instantiate(*RankItem, &content->GetTransform());
      row->SetActive(true);
      item = row->GetComponent<RankPanelItemCtrl>();
    }
    if (!item) continue;
    item->SetRank(place, kart->IsSelf(), kart->team_id);
    item->SetName(kart->kart_name);
  }
  Show(content, items.size() > 1);  // who drives alone is neither first nor last
}

void RankPanelCtrl::SetRankActive(bool enable) { Show(scrollView, enable); }

// Each lap that the first one begins sends the last one home.
bool RankPanelCtrl::IsSentHome(int rank) {
  if (Race().singleGameMode != RzSingleGameMode::SubMode_Eliminate) return false;
  int racers = 0, laps = 0;
  for (const auto& kart : RzVWorld::Instance().AllKartInGame())
    if (kart) ++racers, laps = std::max(laps, kart->CurLap());
  // With 6 karts, 5 laps in total and a highest CurLap of 2, ranks above 4 are out, so 5 and 6 are
  // hidden. The cap of totalLap - 1 stops this at 4 karts, which leaves two.
  return rank > racers - std::min(laps, Race().totalLap - 1);
}

void RankPanelCtrl::LateUpdate() {
  // Done before the early return, because laps can move on without a change of rank.
  for (const auto& [place, item] : items) Show(item, !IsSentHome(place));
  // Reads and clears the flag in one step, so several changes before this point cost one pass.
  if (!std::exchange(isRankChanged, false)) return;
  for (const auto& kart : RzVWorld::Instance().AllKartInGame()) {
    if (!kart) continue;
    // Uses find because [] would add an entry for an unknown rank and change items.size(), on
    // which the picture of the own rank depends.
    if (auto found = items.find(kart->kartRank); found != items.end() && found->second) {
      found->second->SetRank(kart->kartRank, kart->IsSelf(), kart->team_id);
      found->second->SetName(kart->kart_name);
    }
    if (kart->IsSelf()) ShowOwnRank(kart->kartRank);
  }
}

void RankPanelCtrl::ShowOwnRank(int rank) {
  if (!InGameSelfRank) return;
  constexpr int kFirstWithEnding = 4;
  // First place is at index 0. A lone driver gets no number, which hides both pictures.
  Sprite* number = items.size() > 1 ? At(rankNum, rank - 1) : nullptr;
  Show(InGameSelfRank, number);
  Show(thImg, number && rank >= kFirstWithEnding);
  if (!number) return;
  SetSprite(InGameSelfRank, number);
  // The size comes from the sprite, so this has to follow SetSprite.
  InGameSelfRank->SetNativeSize();
}

static void DescribeRankPanel() {
  using I = RankPanelItemCtrl;
  // normalSize and selfSize may be 0 or less, which keeps the template's font size.
  Describe<I>("RankPanelItemCtrl", "Component")
      .Field("BKSelf", &I::BKSelf)
      .Field("BKTeamBlueSelf", &I::BKTeamBlueSelf)
      .Field("BKTeamRedSelf", &I::BKTeamRedSelf)
      .Field("BKRank1", &I::BKRank1)
      .Field("BKRnak2", &I::BKRnak2)
      .Field("BKRank3", &I::BKRank3)
      .Field("BKRankOther", &I::BKRankOther)
      .Field("BKTeamBlue", &I::BKTeamBlue)
      .Field("BKTeamRed", &I::BKTeamRed)
      .Field("wifiImg", &I::wifiImg)
      .Field("RankText", &I::RankText)
      .Field("PlayerName", &I::PlayerName)
      .Field("normalColor", &I::normalColor)
      .Field("selfColor", &I::selfColor)
      .Field("normalSize", &I::normalSize)
      .Field("selfSize", &I::selfSize)
      .Field("rankOutline", &I::rankOutline)
      .Field("playerOutline", &I::playerOutline);
  using R = RankPanelCtrl;
  Describe<R>("RankPanelCtrl", "Component")
      .Field("content", &R::content)
      .Field("scrollView", &R::scrollView)
      .Field("RankItem", &R::RankItem)
      .Field("InGameSelfRank", &R::InGameSelfRank)
      .Field("thImg", &R::thImg)
      .Field("rankNum", &R::rankNum);
}
static const engine::Description rankPanel(&DescribeRankPanel);
