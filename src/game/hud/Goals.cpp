/*
 * Turns a section's goal texts into objects that watch the player's kart, and shows their
 * progress. SetGoal has GenCondition build each goal, and the panel's Update then lets every goal
 * look at the kart and compares the outcome with what was shown last. IsMet judges a goal as it
 * stands now; IsSafe, which decides the star, also asks whether it can still be lost. Goals.def is
 * read twice, once for the classes and once for the switch that makes them.
 */
#include "hud/Goals.h"

#include "core/Log.h"
#include "core/StringUtils.h"
#include "engine/Time.h"
#include "engine/Types.h"
#include "hud/HudTools.h"
#include "hud/UIManager.h"
#include "kart/Rondel.h"
#include "race/MainGameManager.h"
#include "race/RzVWorld.h"
#include "setup/RzData.h"
#include "ui/Localization.h"

using namespace engine;
using namespace hud;
using enum InGameConditionType;

static bool IsPlayerFinished() { return Race().isMainRoleFinished; }

// ---- a goal ----

void InGameConditionBase::Init(InGameConditionType condType, int threshold) {
  type = condType;
  data = threshold;
  mainKart = RzVWorld::Instance().main_player;
}

// With data 3, a count of 5 is met and reads "3/3". As a limit, 2 is still within it and 3 is not.
// The text is rebuilt only when the shown pair changes.
void InGameConditionBase::Count(int count, bool isLimit) {
  isOk = isLimit ? count < data : count >= data;
  std::pair shown(std::min(count, data), data);
  if (std::exchange(counted_, shown) != shown)
    progressStr = std::to_string(shown.first) + "/" + std::to_string(shown.second);
}

// A goal to finish asks the race itself while it has a kart; after Reset it falls back on the isOk
// it had last.
bool InGameConditionBase::IsMet() const {
  bool met = type == IGCT_FinishGame && mainKart ? IsPlayerFinished() : isOk;
  return met && (!requireFinish || IsPlayerFinished());
}

// A number once reached stays reached, so such a goal is safe at once. Limits and the distance
// ahead are safe only when the player has finished or the race is over. Time, rank and goals with
// requireFinish need the player's own finish, even if the race has ended.
bool InGameConditionBase::IsSafe() const {
  const bool isForFinishers = requireFinish || type == IGCT_TotalTime || type == IGCT_Rank;
  const bool canBeLost = type == IGCT_MistakeNum || type == IGCT_HitByTool || type == IGCT_AheadDistance;
  const bool isRaceOver = Race().inGameState == RzInGameState::IGS_Finished;  // perhaps because its time was up
  return isOk && (IsPlayerFinished() || (!isForFinishers && (!canBeLost || isRaceOver)));
}

// ---- what there is to reach ----

static int HitsBy(const Rondel& kart, int item) {
  // A goal without an item has toolId -1, which matches nothing and gives 0.
  int hits = 0;
  for (const auto& hit : kart.ingame_result.hit_by_item_results)
    if (item >= 0 && hit.item_id == item) hits = hit.hit_num;
  return hits;
}

// Each entry of Goals.def becomes a class whose Update runs the entry's `look` on the kart.
// Without a kart nothing runs, and that is how Reset freezes isOk and progressStr.
#define GOAL(type, name, look)                               \
  struct name : InGameConditionBase {                        \
    void Update() override {                                 \
      if (mainKart) Look(*mainKart);                         \
    }                                                        \
    void Look([[maybe_unused]] const Rondel& kart) { look; } \
  };
namespace {
#include "hud/Goals.def"
}
#undef GOAL

// The same entries serve as cases here, so a new one in Goals.def gets its class and its case
// together. A number that has no entry gives null.
static std::unique_ptr<InGameConditionBase> MakeGoal(InGameConditionType type) {
  switch (type) {
#define GOAL(type, name, look) \
  case type:                   \
    return std::make_unique<name>();
#include "hud/Goals.def"
#undef GOAL
  }
  return nullptr;
}

// "6_3" is type 6 with threshold 3. "11_2_4:5_1" is type 11 with item 2 and threshold 4, and
// counts only after the finish. The last number is the threshold in both forms.
std::unique_ptr<InGameConditionBase> InGameConditionManager::GenCondition(const std::string& text) {
  std::vector<std::string> parts = StringUtils::Split(text, ':');
  if (parts.empty() || parts[0].empty()) return nullptr;
  std::vector<std::string> fields = StringUtils::Split(parts[0], '_');
  if (fields.size() != 2 && fields.size() != 3) return nullptr;
  std::vector<int> numbers;
  for (const std::string& field : fields) {
    auto number = StringUtils::ParseInt(field);
    if (!number) return Log::LogError("a section's goal \"{0}\" is no goal", text), nullptr;
    numbers.push_back(*number);
  }
  const auto type = static_cast<InGameConditionType>(numbers.front());
  auto goal = MakeGoal(type);
  if (!goal) return nullptr;
  if (numbers.size() == 3) goal->toolId = numbers[1];
  goal->Init(type, numbers.back());
  goal->requireFinish = parts.size() == 2 && parts[1] == "5_1";
  return goal;
}

// ---- the panel ----

// The star stays hollow as long as the goal can be lost again.
void StarConditionItem::SetData(const InGameConditionBase* goal) {
  if (!goal) return;
  Show(starImageObj, goal->IsSafe());
  Write(txtProgress, goal->progressStr);
}

// `which` must be 0 to 2. If a text is present but cannot be read, its line and words still show,
// while the goal is null and is passed over by the checks.
void StarConditionPanelCtrl::SetGoal(size_t which, const std::string& goal, const std::string& descriptionId) {
  const Ref<StarConditionItem> items[] = {s1, s2, s3};
  bool present = !goal.empty() && goal != "-1";
  Show(items[which], present);
  conds[which] = present ? InGameConditionManager::GenCondition(goal) : nullptr;
  words_[which] = present ? descriptionId : "";
  if (present && items[which] && items[which]->txtDesc)
    items[which]->txtDesc->Owner().GetOrAddComponent<LocalizationText>().SetTextID(descriptionId);
}

void StarConditionPanelCtrl::Start() { group_ = &Owner().GetOrAddComponent<CanvasGroup>(); }

void StarConditionPanelCtrl::Update() {
  constexpr float kNews = 4;  // seconds
  CountDown(shownTimer_);
  const Ref<StarConditionItem> items[] = {s1, s2, s3};
  const Ref<SceneObject> effects[] = {s1Effect, s2Effect, s3Effect};
  for (size_t i = 0; i < conds.size(); ++i) {
    if (!conds[i]) continue;
    conds[i]->Update();
    // What moves: a count, or a star.
    std::pair state(conds[i]->progressStr, conds[i]->IsSafe());
    // The larger value is kept, so that news during the first seconds does not cut the opening
    // display short.
    if (std::exchange(told_[i], state) != state) shownTimer_ = std::max(shownTimer_, kNews);
    if (items[i]) items[i]->SetData(conds[i].get());
    // The effect follows isOk and can go out again, unlike the star, which waits for IsSafe.
    Show(effects[i], conds[i]->isOk);
  }
  const bool isPaused = Time::timeScale == 0;
  // The panel fades during its last second: 0.4 seconds left give an alpha of 0.4. In the pause it
  // is fully visible.
  if (group_) group_->alpha = isPaused ? 1 : std::min(shownTimer_, 1.0f);
}

void StarConditionPanelCtrl::PlayFinishEffect() {
  const Ref<SceneObject> effects[] = {s1Effect, s2Effect, s3Effect};
  for (size_t i = 0; i < conds.size(); ++i)
    if (conds[i] && conds[i]->isOk) Show(effects[i], true);
}

bool StarConditionPanelCtrl::IsConditionOK() const {
  return std::any_of(conds.begin(), conds.end(), [](const auto& goal) { return goal && goal->IsMet(); });
}

// all_of is true when there are no goals at all, so IsConditionOK must first find one that is met.
bool StarConditionPanelCtrl::IsAllConditionOK() const {
  return IsConditionOK() &&
         std::all_of(conds.begin(), conds.end(), [](const auto& goal) { return !goal || goal->IsMet(); });
}

static void DescribeGoals() {
  Describe<StarConditionItem>("StarConditionItem", "Component")
      .Field("starImageObj", &StarConditionItem::starImageObj)
      .Field("txtDesc", &StarConditionItem::txtDesc)
      .Field("txtProgress", &StarConditionItem::txtProgress);
  using P = StarConditionPanelCtrl;
  Describe<P>("StarConditionPanelCtrl", "Component")
      .Field("s1", &P::s1)
      .Field("s2", &P::s2)
      .Field("s3", &P::s3)
      .Field("s1Effect", &P::s1Effect)
      .Field("s2Effect", &P::s2Effect)
      .Field("s3Effect", &P::s3Effect)
      .Operation("PlayFinishEffect", &P::PlayFinishEffect);
}
static const engine::Description goals(&DescribeGoals);
