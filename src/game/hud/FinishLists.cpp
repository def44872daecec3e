/*
 * Fills the lists shown after a race. The rank panel makes one row for each result, in the order
 * given, and each row looks up its player in the race data for the name and the icons. The lap and
 * ghost lines only format what they are handed, but a ghost line also remembers it, so that
 * choosing the line can pass the ghost on to MainGameManager.
 */
#include "hud/FinishLists.h"

#include "core/GameObjectUtils.h"
#include "engine/Types.h"
#include "hud/HudTools.h"
#include "race/MainGameManager.h"
#include "setup/RzData.h"

using namespace engine;
using namespace hud;

// ---- everybody ----

void FinishRankPanelItemCtrl::SetData(const UIManager::OwnerResultData& data, bool isSelf) {
  // The result holds only an index; name, character, kart and wheels come from the race data.
  // Without that player the row stays as it was.
  const RzPlayerData* player = Race().GetPlayerData(data.idx);
  if (!player) return;
  bool plain = data.team_id == RzPlayerData::kNoTeam;
  // Sprite 0 is for the player's own row and for races without teams; team 0 takes sprite 1 and
  // team 1 takes sprite 2. A higher team number leaves the background alone.
  if (Back && (isSelf || plain || data.team_id <= 1)) {
    SetSprite(Back, At(backRes, isSelf || plain ? 0 : data.team_id + 1));
    // Every second line is lighter.
    if (isSelf || !plain)
      Back->color = {};
    else if (data.rank % 2 != 0)
      Back->color = {1, 1, 1, 1.0f / 3};
  }
  WriteName(Name, player->playerName);
  Write(ResultTime, data.isFinish ? TimeText(data.time) : InWords("未完成"));
  SetItemIcon(1, player->charId, RoleImage);
  SetItemIcon(2, player->kartId, KartImage);
  SetItemIcon(3, player->wheelId, WheelImage);
  if (UIManager* hud = UIManager::Instance(); hud && RankImage) hud->OnSetRankSpirt(RankImage, data.rank, isSelf);
}

// The scale is the screen's shape relative to 1920 x 1080, not its size: 3840 x 2160 gives 1,
// while 1440 x 1080 gives 0.75. A height of 0 is turned away before the division.
void FinishRankPanelCtrl::SetScalar() {
  if (!parentHud) return;
  curWidth = parentHud->Size().x;
  curHeight = parentHud->Size().y;
  if (curHeight <= 0) return;
  float scale = 1080 / curHeight * curWidth / 1920;
  for (RectTransform* part : {titlePanelScalar.Get(), selfItemScalar.Get(), rankItemScalar.Get()})
    if (part) part->SetLocalScale({scale, scale, 1});
  // The grid spaces its rows by cellSize, so it needs the row's size multiplied by the same scale;
  // otherwise the scaled rows would overlap or stand apart. The player's own row serves as the
  // measure for all.
  if (contentScalar && selfItemScalar) contentScalar->cellSize = selfItemScalar->Size() * scale;
}

// The list is built anew at each call, so the old rows go first. Nothing is sorted here: the
// caller's order is the order on the screen.
void FinishRankPanelCtrl::SetData(const std::vector<UIManager::OwnerResultData>& allKartsData) {
  if (!content || !RankItem) return;
  GameObjectUtils::DestroyChildren(content->Owner());
  items.clear();
  for (const auto& data : allKartsData) {
    SceneObject* row = Instantiate(*RankItem, content);
    // A copy of an inactive template is inactive too, so each row is switched on.
    row->SetActive(true);
    auto* item = row->GetComponent<FinishRankPanelItemCtrl>();
    if (item) item->SetData(data, false);
    // The key is the row's position from 0, as the size is read before the entry is added. A row
    // without the component is entered as null, which keeps the later positions right.
    items[static_cast<int>(items.size())] = item;
  }
}

void FinishRankPanelCtrl::SetSelfData(const UIManager::OwnerResultData& selfData) {
  if (selfItem) selfItem->SetSelfData(selfData);
}

// ---- laps and ghosts ----

void FormatFinishElement::Format(int index, int64_t millisecond) {
  Write(number, "Lap" + std::to_string(index));
  Write(Score, ShortTimeText(millisecond));
}

Image* FormatLeaderElement::Picture(const char* child) const {
  Transform* found = GetTransform().Find(child);
  return found ? found->GetComponent<Image>() : nullptr;
}

// Keeps name, role, ghost number and time for OnSelect, so it has to run before the line can be
// chosen. Roles other than 0 and 1 keep the picture they have.
void FormatLeaderElement::Format(int place, const std::string& name, int64_t millisecond, int roleId, int seed) {
  playerName_ = name;
  roleId_ = roleId;
  index = seed;
  score = millisecond;
  Write(number, place);
  WriteName(playerNameText, name);
  Write(Score, ShortTimeText(millisecond));
  const char* icon = roleId == 0 ? "icon garrow" : roleId == 1 ? "item-marla" : nullptr;
  if (icon) SetSprite(Picture("RoleImage"), MainGameManager::Instance().GetSpriteByName(icon, icon));
}

// Deselecting changes nothing, so the last choice stands until another line is selected. Name
// "Ann" with ghost number 3 gives the file name "Ann_3".
void FormatLeaderElement::OnSelect(bool select) {
  if (!select) return;
  MainGameManager& race = MainGameManager::Instance();
  race.GhostRoleId = roleId_;
  race.SelectGhostIndex = index;
  race.GhostFileName = playerName_ + "_" + std::to_string(index);
  race.GhostScore = score;
}

void FormatLeaderElement::setGameResult(bool isWin) {
  Image* sign = Picture("GameResultImage");
  if (!sign) return;
  sign->SetEnabled(true);
  SetSprite(sign, MainGameManager::Instance().GetSpriteByName("words", isWin ? "win" : "lose"));
}

// Undoes setGameResult by hiding its sign, and gives the line's own image the "panel02" sprite.
void FormatLeaderElement::HideHighLight() {
  if (Image* sign = Picture("GameResultImage")) sign->SetEnabled(false);
  SetSprite(GetComponent<Image>(), MainGameManager::Instance().GetSpriteByName("panel02", "panel02"));
}

static void DescribeFinishLists() {
  using I = FinishRankPanelItemCtrl;
  Describe<I>("FinishRankPanelItemCtrl", "Component")
      .Field("Back", &I::Back)
      .Field("RoleImage", &I::RoleImage)
      .Field("KartImage", &I::KartImage)
      .Field("WheelImage", &I::WheelImage)
      .Field("RankImage", &I::RankImage)
      .Field("Name", &I::Name)
      .Field("ResultTime", &I::ResultTime)
      .Field("backRes", &I::backRes)
      .Operation("SetData", &I::SetData)
      .Operation("SetSelfData", &I::SetSelfData);
  using P = FinishRankPanelCtrl;
  Describe<P>("FinishRankPanelCtrl", "Component")
      .Field("content", &P::content)
      .Field("scrollView", &P::scrollView)
      .Field("RankItem", &P::RankItem)
      .Field("ConfirmButton", &P::ConfirmButton)
      .Field("parentHud", &P::parentHud)
      .Field("titlePanelScalar", &P::titlePanelScalar)
      .Field("selfItemScalar", &P::selfItemScalar)
      .Field("rankItemScalar", &P::rankItemScalar)
      .Field("contentScalar", &P::contentScalar)
      .Field("selfItem", &P::selfItem)
      .Operation("SetScalar", &P::SetScalar)
      .Operation("SetData", &P::SetData)
      .Operation("SetSelfData", &P::SetSelfData);
  Describe<FormatFinishElement>("FormatFinishElement", "Component")
      .Field("number", &FormatFinishElement::number)
      .Field("Score", &FormatFinishElement::Score)
      .Operation("Format", &FormatFinishElement::Format);
  using L = FormatLeaderElement;
  Describe<L>("FormatLeaderElement", "Component")
      .Field("number", &L::number)
      .Field("Score", &L::Score)
      .Field("playerNameText", &L::playerNameText)
      .Operation("Format", &L::Format)
      .Operation("OnSelect", &L::OnSelect)
      .Property("Index", &L::Index)
      .Operation("setGameResult", &L::setGameResult)
      .Operation("HideHighLight", &L::HideHighLight);
}
static const engine::Description finishLists(&DescribeFinishLists);
