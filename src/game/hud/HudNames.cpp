// Names over karts, hits by items, and what comes flying. HudMarkers.cpp has the racers who are out of sight.
#include "camera/CameraManager.h"
#include "effects/ItemPool.h"
#include "engine/Screen.h"
#include "engine/Ui.h"
#include "hud/HudTools.h"
#include "hud/NameTags.h"
#include "hud/SkillPanels.h"
#include "hud/UIManager.h"
#include "kart/Rondel.h"
#include "race/MainGameManager.h"
#include "race/RzVWorld.h"
#include "setup/RzData.h"

using namespace engine;
using namespace hud;

// Every racer gets two tags cut from templates: a name over the kart, kept in headNames, and a
// marker without a name, kept in screenNames. OnUpdateHeadInfoPos turns both down for karts out of
// range and otherwise lets OnHandleOutOfCamera choose one of them and note its distance.
// KeepTagsApart works with those notes: it gathers the areas in use, has PlaceMarkers add the
// markers, and fades names that would overlap. Item warnings are pooled and found by key in
// ToolHitDict, while the labels of the result scene are found by their index.
static InGameHud* MakeTag(SceneObject* source, SceneObject* parent, const RzPlayerData& racer, int playerIdx) {
  if (!source || !parent) return nullptr;
  SceneObject* made = Instantiate(*source, &parent->GetTransform());
  made->name = std::to_string(playerIdx);
  // The player's own tag is made but stays inactive, and OnUpdateHeadInfoPos returns early for
  // that index.
  made->SetActive(!RzVWorld::Instance().IsSelf(playerIdx));
  made->GetTransform().SetPosition({1000, 1000, 0});
  made->GetTransform().SetLocalScale(kOne);
  // For InGameHud::Fade, which would otherwise add it in the middle of the race.
  made->GetOrAddComponent<CanvasGroup>();
  auto* tag = made->GetComponent<InGameHud>();
  if (!tag) return nullptr;
  tag->SetIcon(racer.charId);
  tag->SetTeam(racer.teamId);
  return tag;
}

// A racer without data gets neither tag, and a missing template or parent leaves out just the tag
// that needs it. Whoever looks one up must therefore expect null.
void UIManager::OnCreateNameUI(int playerIdx) {
  const RzPlayerData* racer = Race().GetPlayerData(playerIdx);
  if (!racer) return;
  if (InGameHud* tag = MakeTag(HudNameItem, PlayerNameParent, *racer, playerIdx)) {
    tag->SetName(racer->playerName);
    headNames[playerIdx] = tag;
  }
  if (InGameHud* marker = MakeTag(ScreenNameItem, ScreenHeadRoot, *racer, playerIdx)) {
    marker->SetName("");
    // MakeTag has already added the group, so it can be used here without a test. LineUp shows the
    // marker later, and it then fades in from 0.
    marker->GetComponent<CanvasGroup>()->alpha = 0;
    Show(marker, false);
    screenNames[playerIdx] = marker;
  }
}

// Names lie where the camera behind the player's kart sees their drivers. Another one may have the picture.
static bool IsSeenFromBehind() {
  const CameraManager* rig = RzVWorld::Instance().CarCamera;
  const Camera* eye = rig ? rig->GetCurrentCamera() : nullptr;
  return eye && eye->Enabled();
}

// Both distances may be negative, hence fabs. With dist 25 and onRoadDis 70 the second test fails,
// so the name is hidden. The marker only loses isWanted, because PlaceMarkers fades it out before
// hiding it.
void UIManager::OnUpdateHeadInfoPos(int playerIdx, Vector3 realPos, float dist, float onRoadDis, bool,
                                    Transform* ownerTrans) {
  constexpr float kNear = 30, kNearOnRoad = 60;  // metres
  // The test with contains also keeps headNames[playerIdx] below from adding an empty entry.
  if (!IsUpdateHead || RzVWorld::Instance().IsSelf(playerIdx) || !headNames.contains(playerIdx)) return;
  if (ownerTrans && std::fabs(dist) <= kNear && std::fabs(onRoadDis) < kNearOnRoad && IsSeenFromBehind())
    return OnHandleOutOfCamera(playerIdx, *ownerTrans, realPos, dist);
  Show(headNames[playerIdx], false);
  if (InGameHud* marker = screenNames[playerIdx]) marker->isWanted = false;
}

// The point is turned from screen pixels into the space of the tag's parent. If there is no such
// rectangle or the conversion fails, the tag stays where it was.
void UIManager::PlaceOnScreen(RectTransform* tag, Vector2 screen) {
  Transform* parent = tag ? tag->Parent() : nullptr;
  Vector2 place;
  if (parent && parent->AsRect() && ui::ScreenPointToLocal(*parent->AsRect(), screen, UICamera(), place))
    tag->SetAnchoredPosition(place);
}

// Follows dir from center to the first edge, which lies offset inside the screen. On 1000 x 600
// with center (500, 300), dir (0.6, 0.8) and offset 50, x is 450 / 0.6 = 750 and y is 250 / 0.8 =
// 312.5. The smaller one wins and gives (687.5, 550).
Vector2 UIManager::GetScreenEdgePos(Vector2 center, Vector2 dir, float offset) {
  constexpr float kAxis = 0.1f;  // a ray that leans less than this meets the edges of one axis only
  // How far it is to the edge that the ray runs towards.
  auto reach = [offset](float from, float step, float size) {
    // A negative step makes this negative for a start inside the edges, and the opposite edge is
    // taken instead: from 500 with step -1 and offset 50, (50 - 500) / -1 = 450.
    const float far = (size - offset - from) / step;
    return far > 0 ? far : (offset - from) / step;
  };
  const Vector2 screen = Screen::Size();
  const float x = reach(center.x, dir.x, screen.x), y = reach(center.y, dir.y, screen.y);
  const float length = std::fabs(dir.x) < kAxis ? y : std::fabs(dir.y) < kAxis ? x : std::min(x, y);
  // A dir of zero gives no finite length, and the answer is then (0, 0) rather than center.
  return length > 0 && std::isfinite(length) ? center + dir * length : Vector2{};
}

// Name and marker exclude each other. The marker is only asked for here; PlaceMarkers decides
// whether it is among the nearest and shows it.
void UIManager::OnShowScreenHeadUI(bool ret, int idx) {
  if (InGameHud* marker = screenNames[idx]) marker->isWanted = ret;
  Show(headNames[idx], !ret);
}

void UIManager::OnHandleOutOfCamera(int idx, Transform& owner, Vector3 headPos, float dist) {
  CameraManager* rig = RzVWorld::Instance().CarCamera;
  const Camera* eye = rig ? rig->GetCurrentCamera() : nullptr;
  const Rondel* self = RzVWorld::Instance().main_player;
  InGameHud *tag = headNames[idx], *marker = screenNames[idx];
  if (!eye || !self || !tag) return;
  Vector2 screen = Screen::Size();
  Vector3 at = eye->WorldToScreenPoint(owner.Position());
  // As the camera looks: the kart itself spins when it is hit. Who drives beside it does not come and go.
  constexpr float kBeside = 0.7f;  // metres
  Vector3 way = owner.Position() - self->GetTransform().Position();
  float ahead = Dot(eye->GetTransform().Forward(), way), aside = Dot(eye->GetTransform().Right(), way);
  // The limit depends on what shows now. At 0.3 metres ahead, a visible name stays and a hidden
  // one stays hidden; it comes back at 0.7 and goes below -0.7.
  bool inView = at.x >= offset && at.x <= screen.x - offset && at.y >= offset && at.y <= screen.y - offset &&
                ahead >= (IsShown(tag) ? -kBeside : kBeside);
  // This changes whether the tag is shown, so inView must be worked out before it.
  OnShowScreenHeadUI(!inView, idx);
  tag->distance = dist;
  if (inView) {
    constexpr float kNearest = 5, kFarthest = 30;
    Vector3 head = eye->WorldToScreenPoint(headPos);
    PlaceOnScreen(tag->SelfTrans(), {head.x, head.y});
    // Runs from 0 at 5 metres to 1 at 30. At 17.5 it is 0.5, which makes the scale 0.75; the name
    // never shrinks below half.
    float part = (std::clamp(dist, kNearest, kFarthest) - kNearest) / (kFarthest - kNearest);
    tag->GetTransform().SetLocalScale(kOne * (1 - 0.5f * part));
  } else if (marker) {
    marker->distance = dist;
    marker->SetDir(aside, ahead);
    // The angle is measured from straight behind: 0 there, 0.5 for a kart 4 metres back and 4 to
    // the right, 1 for one level on the right. Whoever is ahead but out of view is clamped to the
    // edge.
    marker->side = std::clamp(std::atan2(aside, -ahead) / (kPi / 2), -1.0f, 1.0f);
  }
}

// The nearest first: a name that would lie on another one, on a control or on a marker fades away.
void UIManager::KeepTagsApart() {
  // Static, so that their memory is not allocated anew in each frame.
  static std::vector<InGameHud*> shown;
  static std::vector<Rect> taken;
  shown.clear();
  taken.clear();
  for (const auto& part : keepFree) {
    const auto* group = part ? part->GetComponent<CanvasGroup>() : nullptr;
    // A control that is active but faded to nothing leaves its place to the names.
    if (IsShown(part) && (!group || group->alpha > 0)) taken.push_back(AreaOf(part));
  }
  if (ToolTipParent)
    for (Transform* warning : ToolTipParent->GetTransform().Children())
      if (IsShown(&warning->Owner())) taken.push_back(AreaOf(&warning->Owner()));
  // Markers come before the names, so a name gives way to a marker and not the other way round.
  PlaceMarkers(taken);
  for (const auto& [player, tag] : headNames)
    if (IsShown(tag)) shown.push_back(tag);
  std::sort(shown.begin(), shown.end(), [](auto* a, auto* b) { return a->distance < b->distance; });
  for (InGameHud* tag : shown) {
    Rect area = AreaOf(&tag->Owner());
    bool isFree = IsFree(area, taken);
    // A name that fades takes no room. If the second overlaps the first and the third overlaps
    // only the second, the first and the third stay.
    if (isFree) taken.push_back(area);
    tag->Fade(isFree);
  }
}

void UIManager::OnSelfFinishRace() {
  Show(PlayerNameParent, false);
  Show(ScreenHeadRoot, false);
  Show(skillTipHudCtrl, false);  // the medal takes its place
  const Rondel* self = RzVWorld::Instance().main_player;
  const bool hasFinished = self && self->CurLap() >= Race().totalLap;
  const float best = Race().lastBestScore, time = MainGameManager::Instance().AllLapTime();
  // A best of 0 counts as no record yet, so any time beats it; a negative one is never beaten.
  const bool isRecord = best == 0 || (best > 0 && best > time);
  // The exchange stands last, so recordShown is set only when the record really is shown, and that
  // happens once.
  if (isRecord && hasFinished && !std::exchange(run.recordShown, true)) ShowBestRecord(time);
}

// ---- items ----

void UIManager::OnUpdateSkillInfo(int toolId, int attackerIdx, std::span<const int16_t> targets) {
  if (!skillTipHudCtrl || Race().isMainRoleFinished) return;
  int self = RzVWorld::Instance().GetLocalIdx();
  auto name = [](int playerIdx) {
    const RzPlayerData* player = Race().GetPlayerData(playerIdx);
    return player ? player->playerName : "";
  };
  bool attacks = attackerIdx == self;
  // Only hits that the player deals or suffers are told.
  if (!attacks && std::find(targets.begin(), targets.end(), self) == targets.end()) return;
  std::string victim = !attacks              ? name(self)
                       : targets.size() >= 2 ? InWords("{0}个玩家", static_cast<int64_t>(targets.size()))
                       : !targets.empty()    ? name(targets.front())
                                             : "";
  Show(skillTipHudCtrl, true);
  skillTipHudCtrl->Init();
  skillTipHudCtrl->SetData(name(attackerIdx), victim, toolId, attacks);
}

// A key that is already in ToolHitDict is turned away. OnShowHitTipOrNot sets its entry to null
// but does not erase it, so the key stays taken.
void UIManager::OnUpdateHitTipUI(int key, int targetId, Transform* item) {
  if (!ToolTipItem || !ToolTipParent || ToolHitDict.contains(key)) return;
  SceneObject* made = items::Take(*ToolTipItem, *ToolTipParent);
  made->SetActive(true);
  auto* warning = &made->GetOrAddComponent<ToolTipUI>();
  warning->InitToolTip(key, targetId, item);
  ToolHitDict[key] = warning;
}

void UIManager::OnShowHitTipOrNot(int key) {
  auto found = ToolHitDict.find(key);
  if (found == ToolHitDict.end()) return;
  // Warnings are pooled: this one may show another item by now.
  Ref<ToolTipUI> warning = std::exchange(found->second, nullptr);
  if (warning && warning->Key() == key && warning->Owner().ActiveInHierarchy()) items::Give(&warning->Owner());
}

// ---- in the scene that shows the result ----

static void PlaceOver(UIManager& hud, SceneObject* label, const Camera& cam, Vector3 head) {
  Vector3 at = cam.WorldToScreenPoint(head);
  Transform* parent = label->GetTransform().Parent();
  Vector2 place;
  if (ui::ScreenPointToLocal(*parent->AsRect(), {at.x, at.y}, hud.UICamera(), place))
    label->GetRect()->SetAnchoredPosition(place);
}

void UIManager::OnCreateResultName(Camera* cam, const std::vector<Vector3>& targetPos,
                                   const std::vector<std::string>& names, int mainPlayerRankIdx) {
  if (!ResultNameItem || !PlayerNameParent || !cam || names.size() != targetPos.size() || !UICamera()) return;
  // OnSelfFinishRace has hidden this parent, and the labels below it would stay unseen.
  Show(PlayerNameParent, true);
  for (size_t i = 0; i < targetPos.size(); ++i) {
    SceneObject* label = Instantiate(*ResultNameItem, &PlayerNameParent->GetTransform());
    bool own = static_cast<int>(i) == mainPlayerRankIdx;
    for (bool first : {true, false})
      if (Transform* look = label->GetTransform().Find(first ? "First" : "Other")) {
        // The player's own label shows "First" and hides "Other"; all the others do the reverse.
        // Only the look that shows gets the name.
        Show(look, first == own);
        if (Transform* name = first == own ? look->Find("Name") : nullptr)
          WriteName(name->GetComponent<Text>(), names[i]);
      }
    PlaceOver(*this, label, *cam, targetPos[i]);
    // Labels wait unseen until UpdateResultName shows them. It matches them to targetPos by index,
    // so the order must stay the same.
    label->SetActive(false);
    resultNames.push_back(label);
  }
}

void UIManager::UpdateResultName(Camera* cam, const std::vector<Vector3>& targetPos) {
  if (!cam || resultNames.size() != targetPos.size() || !UICamera()) return;
  for (size_t i = 0; i < targetPos.size(); ++i) {
    if (!resultNames[i]) continue;
    Show(resultNames[i], true);
    PlaceOver(*this, resultNames[i], *cam, targetPos[i]);
  }
}

void UIManager::OnSetRankSpirt(Image* spObject, int idx, bool isSelf) {
  Sprite* badge = At(isSelf ? rankSelfTexture : rankTexture, idx);
  // Without a badge the image is hidden, so that no earlier one remains on it.
  badge ? SetSprite(spObject, badge) : Show(spObject, false);
}
