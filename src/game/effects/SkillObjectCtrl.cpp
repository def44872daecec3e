/*
 * Runs the use and the end of an item or skill object as a small state machine, and fills the
 * effect that shows a lost item. DestroySkillObject begins the end, and Update carries it through:
 * it counts the delay down, then detaches and hides the object, tells the listener and gives the
 * object to the pool. The last state is never left by itself, so a pooled object needs Reset
 * before it can end a second time.
 */
#include "effects/SkillObjectCtrl.h"

#include "config/RzConfig.h"
#include "effects/EffectPlayer.h"
#include "effects/ItemPool.h"
#include "engine/Time.h"
#include "engine/Types.h"
#include "simulation/Contract.h"

using namespace engine;

void SkillObjectCtrl::OnUse() {
  if (useEffect) useEffect->Stop(), useEffect->Play();
  // Off and on again, so that a second use begins anew while the first still shows.
  if (useObject) useObject->SetActive(false), useObject->SetActive(true);
}

void SkillObjectCtrl::Reset() {
  state = None;
  destroyTimer = 0;
  laterDestroy = false;
  onDestory = nullptr;
}

void SkillObjectCtrl::DestroySkillObject() {
  // The states are in order, so this turns away a second call while the end is under way or over,
  // and the finish effect is not played twice.
  if (state >= WaitDestroy) return;
  // With a delay of 0.5 the object waits and shows its finish; with 0 it goes straight to
  // DoDestroy, and the next Update ends it without one.
  state = destroyDelayTime > 0 ? WaitDestroy : DoDestroy;
  destroyTimer = destroyDelayTime;
  if (state == DoDestroy) return;
  if (finishEffect) finishEffect->Play();
  if (finishObject) finishObject->SetActive(true);
  if (animRoot && !finishAnimName.empty()) animRoot->Play(finishAnimName);
  if (!hideWhenDestroy) return;
  for (Transform* child : GetTransform().Children())
    if (&child->Owner() != finishObject && (!finishEffect || child != &finishEffect->GetTransform()))
      child->Owner().SetActive(false);
}

void SkillObjectCtrl::Update() {
  if (state == None) state = InUpdate;  // the object may have ended before its first frame
  // The exchange clears the request, so it acts once. Without a delay the object then ends in this
  // same call.
  if (std::exchange(laterDestroy, false)) DestroySkillObject();
  if (state == WaitDestroy && (destroyTimer -= Time::deltaTime) < 0) state = DoDestroy;
  if (state != DoDestroy) return;
  // Set before the listener and the pool get their turn, so a further Update finds nothing left to
  // do.
  state = Destroyed;
  GetTransform().SetParent(nullptr);
  Owner().SetActive(false);
  if (onDestory) onDestory();
  items::Give(&Owner());
}

// ---- a lost item ----

void ItemRobotCtrl::SetLostItem(int skillId) {
  if (!itemRoot) return;
  // This object is pooled, and may still have the model of the last item: that goes back to its own pool.
  while (itemRoot->ChildCount() > 0) {
    // Detaching is what lowers the child count, and so what ends this loop.
    Transform& before = *itemRoot->Child(0);
    before.SetParent(nullptr);
    items::Give(&before.Owner());
  }
  auto item = skillId > 0 ? RzConfig::Instance().ToolCfg.GetRzToolUnitCfg(skillId / kItemIdStep) : nullptr;
  SceneObject* source =
      item && !item->itemPrefabName.empty() ? items::FindTemplate({"Items/", item->itemPrefabName}) : nullptr;
  // The old model is gone by now: an id of 0 or less, an unknown item or one without a prefab
  // leaves the root empty.
  if (!source) return;
  Transform& node = items::Take(*source, *itemRoot, kLayerMainPlayer)->GetTransform();
  node.SetLocalPosition({});
  node.SetLocalRotation({});
  node.SetLocalScale(kOne);
}

static void DescribeSkillObject() {
  using C = SkillObjectCtrl;
  Describe<C>("SkillObjectCtrl", "Component")
      .Field("hideWhenDestroy", &C::hideWhenDestroy)
      .Field("destroyDelayTime", &C::destroyDelayTime)
      .Field("useEffect", &C::useEffect)
      .Field("useObject", &C::useObject)
      .Field("finishEffect", &C::finishEffect)
      .Field("finishObject", &C::finishObject)
      .Field("finishAnimName", &C::finishAnimName)
      .Field("animRoot", &C::animRoot)
      .Operation("OnUse", &C::OnUse)
      .Operation("DestroySkillObject", &C::DestroySkillObject);
  Describe<ItemRobotCtrl>("ItemRobotCtrl", "Component").Field("itemRoot", &ItemRobotCtrl::itemRoot);
}
static const Description skillObjectType(&DescribeSkillObject);
