/*
 * Each root collects its slots once in Start, puts a model into them, and from then on only
 * switches objects on and off in Update from the recorded states. What ties a state to its object
 * is the index alone, so the lists built in Start keep an entry for each slot, even one that got
 * no model. Item boxes do more: when one vanishes, a break effect plays in its place. Its players
 * move from free_ to breaking_ and back, so that breaking a box seldom has to make an object.
 */
#include "course/TrackSlots.h"

#include "core/StringUtils.h"
#include "effects/EffectPlayer.h"
#include "kart/RaceShown.h"
#include "setup/RzData.h"

using namespace engine;
using Nodes = std::vector<Ref<Transform>>;

constexpr uint8_t kPresent = 1;  // any other state hides the thing
constexpr float kModelScale = 0.6f;

// Looks at direct children only and keeps their order. That order is the numbering of the states,
// so moving or renaming a slot in the scene shifts the states of those after it.
static Nodes SlotsOf(const Transform& root, std::string_view prefix) {
  Nodes slots;
  for (Transform* child : root.Children())
    if (child->Owner().name.starts_with(prefix)) slots.emplace_back(child);
  return slots;
}

// Without a template the slot stays empty and the result is null. The pose is overwritten, so the
// position, rotation and scale saved in the template have no effect here.
static SceneObject* Furnish(Transform& slot, SceneObject* source, const char* name, float scale) {
  if (!source) return nullptr;
  SceneObject* made = Instantiate(*source, &slot);
  made->name = name;
  made->GetTransform().SetLocalPosition({});
  made->GetTransform().SetLocalRotation({});
  made->GetTransform().SetLocalScale(kOne * scale);
  return made;
}

static void ShowSlots(const Nodes& nodes, const std::vector<uint8_t>& states, uint8_t shown) {
  // The shorter list sets the limit: while there are no states yet, the slots stay as they are.
  for (size_t i = 0; i < std::min(nodes.size(), states.size()); ++i)
    if (nodes[i]) nodes[i]->Owner().SetActive(states[i] == shown);
}

// ---- item boxes ----

static bool HasItems() { return Race().inGameMode == RzInGameMode::IGM_Item; }

void ToolBoxRoot::Start() {
  if (!HasItems()) return;
  nodes_ = SlotsOf(GetTransform(), "tb_");
  for (const auto& node : nodes_) {
    SceneObject* box = Furnish(*node, toolboxObj, "toolbox", kModelScale);
    Transform* shown = box ? box->GetTransform().Find("Brackel_ani/BOX") : nullptr;
    // One entry for each node, null included, or shown_[i] and nodes_[i] would stop meaning the
    // same box. If the inner part is found, the rest of the box stays visible while it is taken;
    // otherwise the whole box hides.
    shown_.emplace_back(shown ? &shown->Owner() : box);
  }
  constexpr size_t kAtOnce = 8;
  free_.reserve(kAtOnce);
  breaking_.reserve(kAtOnce);
  while (toolboxBreakObj && free_.size() < kAtOnce) {
    EffectPlayer* effect = MakeToolBreak();
    // The template has no player, so free_ would never grow and the loop would not end.
    if (!effect) return;
    effect->LoadEffect();
    effect->Owner().SetActive(false);
    free_.emplace_back(effect);
  }
}

// Needs toolboxBreakObj, which both callers check first. A copy without a player is of no use and
// goes at once.
EffectPlayer* ToolBoxRoot::MakeToolBreak() {
  SceneObject* made = Instantiate(*toolboxBreakObj, &GetTransform());
  made->name = "break";
  auto* effect = made->GetComponent<EffectPlayer>();
  if (!effect) Destroy(made);
  return effect;
}

void ToolBoxRoot::Update() {
  if (!HasItems()) return;
  const auto& states = ShownRace().ToolboxStates();
  for (size_t i = 0; i < std::min(states.size(), shown_.size()); ++i) {
    if (!shown_[i]) continue;
    bool isPresent = states[i] == kPresent;
    // The object's own active flag serves as the memory of the last state, so this has to be read
    // before the next line changes it. A box that stays away for many frames breaks just once.
    if (!isPresent && shown_[i]->ActiveSelf()) PlayToolBreak(*nodes_[i]);
    shown_[i]->SetActive(isPresent);
  }
  // Ended players go back to free_, and destroyed ones drop out. IsPlaying is already true between
  // Play and the player's next Update, so a break started above is not collected in the same
  // frame.
  std::erase_if(breaking_, [this](const Ref<EffectPlayer>& effect) {
    // A player without an effect would count as playing for ever.
    if (effect && effect->EffectRoot && effect->IsPlaying()) return false;
    if (effect) {
      effect->Owner().SetActive(false);
      free_.push_back(effect);
    }
    return true;
  });
}

void ToolBoxRoot::PlayToolBreak(const Transform& slot) {
  if (!toolboxBreakObj) return;
  Ref<EffectPlayer> effect;
  if (free_.empty()) {
    // More boxes are breaking than there are players. The new one joins free_ when it ends, so the
    // stock grows to the largest number needed at once.
    effect = MakeToolBreak();
    if (!effect) return;
  } else {
    effect = free_.back();
    free_.pop_back();
    // Play leaves the showing to the player's Update, so its object has to be active again.
    effect->Owner().SetActive(true);
  }
  Transform& node = effect->GetTransform();
  // Slots and players are both children of this root, so a local position can be copied from one
  // to the other.
  node.SetLocalPosition(slot.LocalPosition());
  node.SetLocalRotation({});
  node.SetLocalScale(kOne);
  // A player has no effect yet if it is new or was prepared while effects were switched off.
  if (!effect->EffectRoot) effect->LoadEffect();
  effect->Play();
  breaking_.push_back(effect);
}

// ---- coins ----

void CoinRoot::Start() {
  nodes_ = SlotsOf(GetTransform(), "c_");
  for (const auto& node : nodes_) Furnish(*node, coinObj, "coin", kModelScale);
}
void CoinRoot::Update() { ShowSlots(nodes_, ShownRace().CoinStates(), kPresent); }

// ---- checkpoints ----

void CheckpointRoot::Start() {
  auto stage = Race().GetStageRow();
  int raced = stage ? stage->enableCheckpoint : 0;
  nodes_ = SlotsOf(GetTransform(), "CP_");
  for (const auto& node : nodes_) {
    // Names are "CP_a_group_b_scale".
    auto parts = StringUtils::Split(node->Owner().name, '_');
    // "CP_a_2_b_5" splits into five parts and gives group 2 and scale 5. A name with another
    // number of parts means group 0 and scale 1, and group 0 is also what is raced without a stage
    // row.
    int group = 0, scale = 1;
    if (parts.size() == 5) {
      group = StringUtils::ParseInt(parts[2]).value_or(0);
      scale = StringUtils::ParseInt(parts[4]).value_or(1);
    }
    // Slots of other groups get no model but stay in nodes_, so that the states still meet the
    // right slots.
    if (group == raced) Furnish(*node, checkpointObj, "cp", static_cast<float>(scale));
    node->Owner().SetActive(false);
  }
}
// Both CP_STATE_HIDE and CP_STATE_CHECK hide the slot.
void CheckpointRoot::Update() { ShowSlots(nodes_, ShownRace().CheckPointStates(), CP_STATE_SHOW); }

static void DescribeTrackSlots() {
  Describe<ToolBoxRoot>("ToolBoxRoot", "Component")
      .Field("toolboxObj", &ToolBoxRoot::toolboxObj)
      .Field("toolboxBreakObj", &ToolBoxRoot::toolboxBreakObj);
  Describe<CoinRoot>("CoinRoot", "Component").Field("coinObj", &CoinRoot::coinObj);
  Describe<CheckpointRoot>("CheckpointRoot", "Component").Field("checkpointObj", &CheckpointRoot::checkpointObj);
}
static const Description kTrackSlotTypes(&DescribeTrackSlots);
