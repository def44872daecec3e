/*
 * Builds the result list of a match one line at a time and, for team matches, then counts down to
 * leaving. PlayItemOneByOne starts the routine ShowLines, which copies the template line, hands
 * each copy to ShowLine and calls OnAllShown at the end. The team panel overrides those two steps
 * to pick a best player per team. Update stays idle until the routine has set finishShowAnime.
 */
#include "hud/MatchRankPanels.h"

#include "engine/Time.h"
#include "engine/Types.h"
#include "hud/HudTools.h"
#include "scripting/LuaUtil.h"

using namespace engine;
using namespace hud;
using LuaSystem::LuaUtil;

// ---- a line ----

void NewMatchRankItemCtrl::SetBk(bool isSelf, int index) {
  // The list passes the place, so the backgrounds alternate; the team panel passes the team, so 0
  // gets BK1 and 1 gets BK2.
  Show(SelfBK, isSelf);
  Show(BK1, index % 2 == 0);
  Show(BK2, index % 2 != 0);
}
void NewMatchRankItemCtrl::SetScore(int num, bool isWin) {
  Write(T4, num);
  if (isWin && T4) T4->color = highlight;
}
void NewMatchRankItemCtrl::SetMvpFirst(int teamId) {
  if (teamId == 0) Show(mvpRed, true);
  if (teamId == 1) Show(mvpBlue, true);
}
void NewMatchRankItemCtrl::ShowSingleOneFinish() { Show(singleOneFinish, true); }

void NewMatchRankItemCtrl::OnClickAddFriend() {
  Show(objAdd, false);
  Show(objAddOk, true);
  // The buttons have changed by now in either case; a uid of "0" sends no request.
  if (uid != "0") LuaUtil::CallMethod("IMManager", "SendFollowReq", uid);
}

// ---- the list ----

void NewMatchRankPanelCtrl::Start() { Show(ShareButton, false); }

void NewMatchRankPanelCtrl::OnClickShareCombo(SceneObject*) {
  LuaUtil::CallMethod("ScreenShotControl", "OnComboShare", curTrackId, time, mainPlayerMaxCombo);
}

RoutineHandle NewMatchRankPanelCtrl::PlayItemOneByOne(const UIManager::NewMatchRankResultData&,
                                                      engine::Records<Player> list, int i) {
  // A start above 0 keeps the lines already shown and adds to them; a negative one counts as 0.
  if (i <= 0) Clear();
  return reveal_ = StartRoutine(ShowLines(std::move(list), static_cast<size_t>(std::max(i, 0))));
}

// Nothing of an earlier match stays.
void NewMatchRankPanelCtrl::Clear() {
  // Stopped first, or the old routine would go on adding lines to the emptied list.
  StopRoutine(reveal_);
  finishShowAnime = false;
  progressTimer = 0;
  if (!listParent) return;
  // Hidden lines are searched as well. The template may lie under the same parent and has to
  // survive, as ShowLines copies it.
  for (auto* line : listParent->Owner().GetComponentsInChildren<NewMatchRankItemCtrl>(true))
    if (&line->Owner() != newMatchRankItem) Destroy(&line->Owner());
}

Routine NewMatchRankPanelCtrl::ShowLines(engine::Records<Player> list, size_t from) {
  for (size_t i = from; i < list.size(); ++i) {
    // Checked on every round, because either may go away during the wait. Leaving here keeps
    // finishShowAnime false, and OnAllShown does not run.
    if (!newMatchRankItem || !listParent) co_return;
    SceneObject* made = Instantiate(*newMatchRankItem, listParent);
    made->SetActive(true);
    if (auto* line = made->GetComponent<NewMatchRankItemCtrl>()) ShowLine(*line, list[i], static_cast<int>(i));
    // The wait also follows the last line: five lines at 0.2 seconds end after 1 second, and an
    // empty list ends at once.
    co_yield Seconds(animeTime);
  }
  finishShowAnime = true;
  OnAllShown();
}

void NewMatchRankPanelCtrl::ShowLine(NewMatchRankItemCtrl& line, const Player& player, int place) {
  line.SetBk(player.is_main_player, place);
  if (!player.is_main_player) return;
  // Kept for OnClickShareCombo, which is not told the player.
  mainPlayerMaxCombo = player.maxComboNum;
  time = player.raceTime;
}

void NewMatchRankPanelCtrl::Update() {
  if (!finishShowAnime || !isTeamStatus) return;
  // With 3 of 12 seconds gone the bar stands at 0.75. A progressTime of 0 goes straight to the
  // other branch, so nothing is divided by it.
  if (progressTimer < progressTime) {
    progressTimer += Time::deltaTime;
    if (returnProgress) returnProgress->SetFillAmount(1 - progressTimer / progressTime);
  } else if (auto leave = std::exchange(returnFunc, nullptr)) {
    leave(nullptr);
  }
}

// ---- of teams ----

void NewTeamMatchRankPanelCtrl::ShowLine(NewMatchRankItemCtrl& line, const Player& player, int place) {
  // The first place begins a new count, so nothing is carried over from an earlier list.
  if (place == 0) best_[0] = best_[1] = {};
  line.SetBk(player.is_main_player, player.teamId);
  if (!isItem || player.teamId < 0 || player.teamId > 1) return;
  Best& best = best_[player.teamId];
  int score = player.indexMvpScore + player.attackMvpScore + player.defenceMvpScore;
  // Equal scores go to the better rank: 15 points at rank 2 replace 15 at rank 3. As Best starts
  // with score 0 and rank 7, a player without points needs a rank below 7 to be taken.
  if (score > best.score || (score == best.score && player.rank < best.rank)) best = {&line, score, player.rank};
}

void NewTeamMatchRankPanelCtrl::OnAllShown() {
  // Both marks or none: one team without a best line leaves the other unmarked too.
  if (!best_[0].line || !best_[1].line) return;
  for (int team : {0, 1}) best_[team].line->SetMvpFirst(team);
}

static void DescribeMatchRanks() {
  using I = NewMatchRankItemCtrl;
  Describe<I> line("NewMatchRankItemCtrl", "Component");
  line.Field("BK1", &I::BK1).Field("BK2", &I::BK2).Field("SelfBK", &I::SelfBK).Field("thImg", &I::thImg);
  line.Field("selfData", &I::selfData).Field("singleOneFinish", &I::singleOneFinish).Field("other", &I::other);
  line.Field("objAdd", &I::objAdd).Field("objAddOk", &I::objAddOk).Field("mvpRed", &I::mvpRed);
  line.Field("mvpBlue", &I::mvpBlue).Field("rankImgs", &I::rankImgs).Field("rank", &I::rank);
  line.Field("playerIcon", &I::playerIcon).Field("playerName", &I::playerName).Field("T3", &I::T3).Field("T4", &I::T4);
  line.Field("T5", &I::T5).Field("T6", &I::T6).Field("T7", &I::T7).Field("T8", &I::T8).Field("coinAdd", &I::coinAdd);
  line.Field("expAdd", &I::expAdd).Field("coin", &I::coin).Field("coinMax", &I::coinMax).Field("exp", &I::exp);
  line.Field("expMax", &I::expMax).Field("uid", &I::uid).Field("robotId", &I::robotId);
  line.Operation("SetBk", &I::SetBk).Operation("SetData", &I::SetData).Operation("SetSelfData", &I::SetSelfData);
  line.Operation("SetScore", &I::SetScore).Operation("SetMvpFirst", &I::SetMvpFirst);
  line.Operation("ShowSingleOneFinish", &I::ShowSingleOneFinish).Operation("OnClickAddFriend", &I::OnClickAddFriend);
  using P = NewMatchRankPanelCtrl;
  Describe<P> list("NewMatchRankPanelCtrl", "Component");
  list.Field("btnRootSingle", &P::btnRootSingle).Field("btnRootTeam", &P::btnRootTeam).Field("itemHead", &P::itemHead);
  list.Field("speedHead", &P::speedHead).Field("newMatchRankItem", &P::newMatchRankItem);
  list.Field("ConfirmButton", &P::ConfirmButton).Field("ShareButton", &P::ShareButton);
  list.Field("titleName", &P::titleName).Field("playerName", &P::playerName).Field("kartName", &P::kartName);
  list.Field("listParent", &P::listParent).Field("returnProgress", &P::returnProgress).Field("isItem", &P::isItem);
  list.Field("isTeamStatus", &P::isTeamStatus).Field("progressTime", &P::progressTime);
  list.Field("animeTime", &P::animeTime).Field("curTrackId", &P::curTrackId);
  list.Event("EventAfterFlipItemFinish", &P::EventAfterFlipItemFinish).Operation("SetReturnFunc", &P::SetReturnFunc);
  list.Operation("SetData", &P::SetData).Operation("PlayItemOneByOne", &P::PlayItemOneByOne);
  list.Operation("OnClickShareCombo", &P::OnClickShareCombo);
  using T = NewTeamMatchRankPanelCtrl;
  // Names its base as the second string and lists only the fields it adds.
  Describe<T>("NewTeamMatchRankPanelCtrl", "NewMatchRankPanelCtrl")
      .Field("leftScore", &T::leftScore)
      .Field("rightScore", &T::rightScore)
      .Field("winObject", &T::winObject)
      .Field("loseObject", &T::loseObject);
}
static const engine::Description matchRanks(&DescribeMatchRanks);
