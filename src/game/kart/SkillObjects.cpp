/*
 * Keeps the scene in step with the simulation's list of items and skills. On each update event
 * UpdateSkillObject walks that list: a new key gets an object from the pool through Make, a known
 * one is moved by Place and animated by ShowState, and an invalid one is given up and erased on
 * both sides. The state number of an entry often carries the index of a kart too, and m_prevState
 * shows whether it has just changed. Steps that may run once per object are remembered in
 * m_localActionFlag, which lives in the simulation's data and is cleared by Make.
 */
#include "kart/SkillObjects.h"

#include <cstdio>

#include "core/CameraUtils.h"
#include "core/Log.h"
#include "effects/EffectPlayer.h"
#include "effects/ItemPool.h"
#include "effects/SkillObjectCtrl.h"
#include "kart/RaceDisplay.h"
#include "kart/RaceShown.h"
#include "kart/Rondel.h"
#include "setup/RzData.h"

using namespace engine;

constexpr std::string_view kItems = "Items/", kShield = "_shield";

// This relies on the ids of the triple items lying side by side in the enum.
static bool IsTriple(int id) { return id >= TET_TOOL17_ICECREAM_X_3 && id <= TET_TOOL19_SEARCH_DONUT_X_3; }

static void Show(SceneObject* object, bool on) {
  if (object) object->SetActive(on);
}

// The phases in Update_ColorDonut keep references to some of these hashes, so they must live as
// long as the program does.
static const NameHash kIdle("idle"), kRise("item_release_ColorTTQUp"), kHide("item_release_ColorTTQHide"),
    kHold("item_release_ColorTTQHold"), kDown("item_release_ColorTTQDown"), kIceCream("Ice_cream_02");

// Makes a few objects of each kind of item in advance, so that the first throw of a race does not wait for loading.
static void PrepareItems(Transform& place, const SceneObject* explodeObj) {
  constexpr int kAtOnce = 3;
  auto prepare = [&](const std::string& name, std::string_view form) {
    SceneObject* source = name.empty() ? nullptr : items::FindTemplate({kItems, name, form});
    if (source) items::Prepare(*source, place, kAtOnce);
  };
  // The row number is taken for the tool's id here, so the table has to list the tools in the
  // order of their ids.
  const auto& rows = RzConfig::Instance().ToolCfg.tools;
  for (size_t id = 0; id < rows.size(); ++id) {
    prepare(rows[id]->itemPrefabName, "");
    prepare(rows[id]->objectPrefabName, "");
    if (IsTriple(static_cast<int>(id))) prepare(rows[id]->objectPrefabName, kShield);
  }
  if (explodeObj) items::Prepare(*explodeObj, place, kAtOnce);
  // A beam is made in advance for each kart that can take part, as against a few for the other
  // items.
  if (SceneObject* beam = items::FindTemplate({Rondel::kLightning})) items::Prepare(*beam, place, MAX_KART_CNT);
}

void SkillObjectRoot::Start() {
  // The pool is opened before PrepareItems puts anything into it, and OnDestroy closes it again.
  items::OpenPool();
  if (Race().inGameMode == RzInGameMode::IGM_Item) PrepareItems(GetTransform(), explodeObj);
  if (RaceDisplay* hud = ShownRace().InGameUIManager) {
    hud->Follow(EventSkillHitTipForUI, &RaceDisplay::OnUpdateHitTipUI);
    hud->Follow(EventSkillItemShowOrNot, &RaceDisplay::OnShowHitTipOrNot);
  }
  // Updates come with the race's event and not with the frame, and the connection is kept in a
  // member.
  updates_ = ShownRace().EventSkillObjectUpdate.Connect(this, [this] { UpdateSkillObject(); });
}

void SkillObjectRoot::OnDestroy() { items::ClosePool(); }

void SkillObjectRoot::UpdateSkillObject() {
  auto& listed = ShownRace().skillObjects;
  // The loop has no step of its own, because an entry may be erased on the way: that branch goes
  // on from the iterator that erase returns, the other one steps at its end.
  for (auto entry = listed.begin(); entry != listed.end();) {
    auto& [key, data] = *entry;
    auto shown = m_syncObjects.find(key);
    if (!data.valid) {
      // The object will be used again for another item: end the warning that follows this one.
      if (RaceDisplay* hud = ShownRace().InGameUIManager) hud->OnShowHitTipOrNot(key);
      SceneObject* object = shown != m_syncObjects.end() ? shown->second.obj : nullptr;
      // An object with a controller is left to end itself; one without goes straight back to the
      // pool.
      if (auto* end = object ? object->GetComponent<SkillObjectCtrl>() : nullptr)
        end->DestroySkillObject();
      else
        items::Give(object);
      // Our entry must go together with the listed one. If it stayed, a new item under the same
      // key would be shown with the old object.
      if (shown != m_syncObjects.end()) m_syncObjects.erase(shown);
      entry = listed.erase(entry);
      continue;
    }
    // An entry is stored even when Make found no template. Its empty object is skipped below, and
    // the search is not repeated with each update.
    if (shown == m_syncObjects.end()) shown = m_syncObjects.emplace(key, Make(key, data)).first;
    if (SceneObject* object = shown->second.obj) {
      Place(key, *object, data);
      ShowState(*object, data);
    }
    ++entry;
  }
}

// The template of an item, or of a driver's skill, and whether its target is warned.
static std::pair<SceneObject*, bool> LookOf(const SkillObjectData& data) {
  const RzConfig& tables = RzConfig::Instance();
  int id = data.m_skillId;
  // Ids below the step are tools. Above it, the quotient less one is the role and the remainder
  // the level: if the step were 100, 302 would mean role 2 at level 2. The step itself matches
  // neither branch and gives no template.
  if (id < kSkillIdStep) {
    auto row = tables.ToolCfg.GetRzToolUnitCfg(id);
    if (!row || row->objectPrefabName.empty()) return {};
    bool isShield = IsTriple(id) && data.m_data == 1;
    return {items::FindTemplate({kItems, row->objectPrefabName, isShield ? kShield : ""}), row->hintUINotice == 1};
  }
  if (id > kSkillIdStep && id < 9999)
    for (const auto& row : tables.RoleSkillCfg.role_skills)
      if (row->role_id == id / kSkillIdStep - 1 && row->skill_level == id % kSkillIdStep)
        return {row->objectPrefabName.empty() ? nullptr : items::FindTemplate({kItems, row->objectPrefabName}),
                row->hintUINotice == 1};
  return {};
}

SkillObjectRoot::SkillObject SkillObjectRoot::Make(int key, SkillObjectData& data) {
  // The record may still carry the flag of an earlier object; cleared, it lets the one-time
  // effects of the new one run.
  data.m_localActionFlag = 0;
  auto [source, isWarned] = LookOf(data);
  if (!source) return {data.m_instKey, nullptr};
  SceneObject* made = items::Take(*source, GetTransform());
  items::Number(*made, data.m_instKey);
  made->GetTransform().SetLocalPosition(data.m_pos);
  made->GetTransform().SetLocalRotation(data.m_rot);
  // An object from the pool may have stopped in the middle of its last animation, so it starts
  // from idle.
  if (auto* animator = made->GetComponentInChildren<Animator>()) animator->Play(kIdle);
  const Rondel* self = ShownRace().main_player;
  // A warning goes out if the table asks for one and the target is the local kart. It carries the
  // key, by which UpdateSkillObject ends it later.
  if (isWarned && self && data.m_targetKartId == self->player_idx)
    EventSkillHitTipForUI.Raise(key, data.m_targetKartId, &made->GetTransform());
  return {data.m_instKey, made};
}

void SkillObjectRoot::Place(int key, SceneObject& object, const SkillObjectData& data) {
  // The simulation parks objects that are off the course at such places.
  bool isParked = data.m_pos.x < -900 && data.m_pos.z < -900;
  // Both x and z must lie below -900, so an object at x = -1000 and z = 5 is still shown. A parked
  // one keeps its last place and reports nothing to the HUD.
  object.SetActive(!isParked);
  if (isParked) return;
  Transform& node = object.GetTransform();
  if (node.Parent() == &GetTransform()) {  // otherwise it hangs on a kart
    node.SetLocalPosition(data.m_pos);
    node.SetLocalRotation(data.m_rot);
  }
  const Rondel* self = ShownRace().main_player;
  // This is raised anew with each update for as long as the object is in the picture.
  if (self && self->camMgr && CameraUtils::IsInCameraRect(self->camMgr->GetCurrentCamera(), node.Position()))
    EventSkillItemShowOrNot.Raise(key);
}

void SkillObjectRoot::ShowState(SceneObject& object, SkillObjectData& data) {
  int id = data.m_skillId;
  // A triple item carried as a shield has a look of its own and skips the rest. The effects below
  // belong to objects whose m_data is 0.
  if (data.m_data == 1 && IsTriple(id)) return Update_DonutShield(object, data);
  if (data.m_data != 0) return;
  if (id == TET_TOOL4_TIME_BOMB) Update_TimeBomb(object, data);
  if (id == TET_TOOL6_COLOR_DONUT) Update_ColorDonut(object, data);
  if (id == TET_TOOL0_ICECREAM || id == TET_TOOL17_ICECREAM_X_3) Update_IceCream(object, data);
}

// ---- what some of them do ----

static SceneObject* Below(SceneObject& object, const char* path) {
  Transform* node = object.GetTransform().Find(path);
  return node ? &node->Owner() : nullptr;
}

static EffectPlayer* EffectBelow(SceneObject& object, const char* path) {
  SceneObject* node = Below(object, path);
  return node ? node->GetComponentInChildren<EffectPlayer>(true) : nullptr;
}

// The local flag only climbs: 0 for a new bomb, 1 once its range is shown, 2 once somebody has
// held it. A bomb that is passed from kart to kart therefore lights its fuse once.
void SkillObjectRoot::Update_TimeBomb(SceneObject& object, SkillObjectData& data) {
  auto isHeld = [](int state) { return state >= SKILLSS_BOMB_HOLD && state < SKILLSS_BOMB_HOLD_MAX; };
  // The state holds the kart's index plus one: SKILLSS_BOMB_HOLD + 3 means kart 2. Any state
  // outside the range has no holder.
  auto holder = [&](int state) { return isHeld(state) ? ShownRace().GetKart(state - SKILLSS_BOMB_HOLD - 1) : nullptr; };
  EffectPlayer* range = EffectBelow(object, "root/effectRange");
  // This stands before the comparison of states, so the range appears even if the state did not
  // change in this update.
  if (data.m_localActionFlag == 0 && data.m_state == 1) {
    if (range) range->Play();
    data.m_localActionFlag = 1;
  }
  if (data.m_state == data.m_prevState) return;
  Rondel* before = holder(data.m_prevState);
  if (isHeld(data.m_state)) {
    if (data.m_localActionFlag < 2) {
      Show(Below(object, "root/ZDback"), true);
      Show(Below(object, "root/ZDground"), false);
      if (EffectPlayer* fuse = EffectBelow(object, "root/effectFire")) fuse->Play();
      if (range) range->Stop();
      Show(Below(object, "root/ZDback/ZDnum"), true);
      data.m_localActionFlag = 2;
    }
    // The former holder lets go before the next one takes the bomb, since both deal with the same
    // object.
    if (before) before->PutOffBomb();
    if (Rondel* now = holder(data.m_state))
      now->PutBomb(&object);
    else
      object.GetTransform().SetParent(&GetTransform());
  } else if (data.m_state == SKILLSS_BOMB_EXPLODE) {
    if (before) before->PutOffBomb();
    // The blast appears where the last holder is now, or at the bomb itself if nobody held it.
    Explode(object, before ? before->GetTransform() : object.GetTransform());
    Show(Below(object, "root"), false);  // the simulation lists a bomb for a while after it has exploded
  }
}

void SkillObjectRoot::Explode(const SceneObject& bomb, const Transform& place) {
  if (!explodeObj) return;
  char line[100];  // a std::string would allocate memory
  // The buffer cuts a long name off at 99 characters and does not overflow.
  std::snprintf(line, sizeof line, "%s SKILLSS_BOMB_EXPLODE", bomb.name.c_str());
  Log::LogInfo(line);
  SceneObject* blast = items::Take(*explodeObj, GetTransform());
  blast->GetTransform().SetPosition(place.Position());
  blast->GetTransform().SetRotation(place.Rotation());
  if (auto* effect = blast->GetComponent<EffectPlayer>()) effect->Play();
}

void SkillObjectRoot::Update_ColorDonut(SceneObject& object, const SkillObjectData& data) {
  struct Phase {
    int from, to;
    const NameHash& move;
  };
  // A state is the start of its phase plus the index of a kart, here without the extra one that
  // the bomb uses: SKILLSS_ROCKET_HOLD + 2 hovers over kart 2. Both ends belong to the range, and
  // the hiding phase is a single state without a kart.
  static const Phase phases[] = {{SKILLSS_ROCKET_FLY, SKILLSS_ROCKET_FLY_MAX, kRise},
                                 {SKILLSS_ROCKET_HIDE, SKILLSS_ROCKET_HIDE, kHide},
                                 {SKILLSS_ROCKET_HOLD, SKILLSS_ROCKET_HOLD_MAX, kHold},
                                 {SKILLSS_ROCKET_DOWN, SKILLSS_ROCKET_DOWN_MAX, kDown}};
  for (const Phase& phase : phases) {
    if (data.m_state < phase.from || data.m_state > phase.to) continue;
    Rondel* kart = phase.from == phase.to ? nullptr : ShownRace().GetKart(data.m_state - phase.from);
    // The animation starts when the state changes; played with each update, it would stay at its
    // first frame.
    if (data.m_state != data.m_prevState) {
      SceneObject* root = Below(object, "animRoot");
      if (auto* animator = root ? root->GetComponent<Animator>() : nullptr) animator->Play(phase.move, 0.0f);
      if (kart && phase.from == SKILLSS_ROCKET_HOLD) kart->PlayColorDonutAppearSound();
    }
    if (!kart) return;
    // This runs after Place in the same update, so the kart's pose wins over the one in the
    // record.
    object.GetTransform().SetPosition(kart->GetTransform().Position());
    object.GetTransform().SetRotation(kart->GetTransform().Rotation());
  }
}

void SkillObjectRoot::Update_IceCream(SceneObject& object, SkillObjectData& data) {
  // The flag makes the animation start once, though the state may stay at 1 for many updates.
  if (data.m_localActionFlag != 0 || data.m_state != 1) return;
  auto* ctrl = object.GetComponent<SkillObjectCtrl>();
  if (ctrl && ctrl->animRoot) ctrl->animRoot->Play(kIceCream);
  data.m_localActionFlag = 1;
}

// Of the three items that circle the kart, only those that are left are shown.
void SkillObjectRoot::Update_DonutShield(SceneObject& object, const SkillObjectData& data) {
  // The whole multiples count: a state of twice SKILLSS_DONUTSHILED_0 leaves one item, four times
  // leaves three. A state below the first multiple gives -1 and is ignored.
  int left = data.m_state / SKILLSS_DONUTSHILED_0 - 1;
  SceneObject* ring = Below(object, "animRoot/RotRoot");
  if (data.m_state == data.m_prevState || left < 0 || left > 3 || !ring || ring->GetTransform().ChildCount() != 3)
    return;
  for (int i = 0; i < 3; ++i) ring->GetTransform().Child(i)->Owner().SetActive(i < left);
}

static void DescribeSkillObjects() {
  Describe<SkillObjectRoot>("SkillObjectRoot", "Component").Field("explodeObj", &SkillObjectRoot::explodeObj);
}
static const Description skillObjectTypes(&DescribeSkillObjects);
