// How a kart's driver and body react to what happens, the items in the driver's hand, and the effects on the model.
#include "effects/EffectPlayer.h"
#include "effects/ItemPool.h"
#include "effects/SkillObjectCtrl.h"
#include "engine/Sound.h"
#include "engine/Time.h"
#include "kart/CarEffect.h"
#include "kart/KartInGame.h"
#include "kart/KartParts.h"
#include "kart/Rondel.h"
#include "kart/TyrePrints.h"
#include "resource/InGameResManager.h"

using namespace engine;

// ---- reactions ----

void KartInGame::React(NameHash state) {
  // A model without an animator skips the reaction. The fade starts from whatever clip is running,
  // so a new reaction takes over from an earlier one.
  if (Animator* body = KartAnimator()) body->CrossFade(state, idle_ag_anim_crossfade_time);
}

void KartInGame::OnCrashWall(Vector3 at) {
  // The sign of x picks the row and the sign of z the column; exactly 0 counts as not above. A hit
  // at x = 0.4, z = -0.7 gives states[1][0], "ControllerRB". The table is static, so the names
  // become hashes only once.
  static const NameHash states[2][2] = {{"ControllerLB", "ControllerLT"}, {"ControllerRB", "ControllerRT"}};
  // While BullCharge is set the reaction is skipped, so it can't fade out the clip that
  // EnterBullCharge started.
  if (!BullCharge) React(states[at.x > 0][at.z > 0]);
}
void KartInGame::OnCrashWall() {
  if (!BullCharge) React("CollisionWall");
}
void KartInGame::OnCrashDynamicObject() { React("StopRotation"); }
void KartInGame::OnSlowRot() {
  if (!BullCharge) React("SlowRotation");
}
void KartInGame::OnStopRot() {
  if (!BullCharge) React("StopRotation");
}
void KartInGame::OnLongJump() {
  if (!BullCharge) React("KartAnim_ControllerRotate01");
}
// The game was held up at the take-off, or the flight was short: nobody lies on his back on the road.
void KartInGame::OnLongJumpEnd() {
  Animator* body = KartAnimator();
  // Only the long jump's own clip is cut off. If another reaction has taken its place by now, that
  // one plays on.
  if (body && body->CurrentState().IsName("KartAnim_ControllerRotate01")) body->Play("Idle");
}
void KartInGame::EnterBullCharge() {
  if (Animator* body = KartAnimator()) body->Play("KartAnim_Big");
}
void KartInGame::LeaveBullCharge() {
  if (Animator* body = KartAnimator()) body->Play("KartAnim_Smaill");
}

void KartInGame::OnNitroJump(int trackFlags) {
  // The driver's clips take turns: with three entries, index 2 is followed by 0. The test for an
  // empty list also keeps the remainder below from dividing by zero.
  if (Animator* driver = jumpAnims.empty() ? nullptr : RoleAnimator()) {
    driver->Play(jumpAnims[curJumpAnimIndex], 0.0f);
    curJumpAnimIndex = (curJumpAnimIndex + 1) % jumpAnims.size();
  }
  // The driver has had his clip by now; the rest concerns the body alone. TF_JPN_TYPE_1 keeps the
  // body still, and TYPE_2 wins where TYPE_3 is set too.
  if (BullCharge || (trackFlags & TF_JPN_TYPE_1)) return;
  if (trackFlags & TF_JPN_TYPE_2)
    React("KartAnim_ControllerRotate01");
  else if (trackFlags & TF_JPN_TYPE_3)
    React("KartAnim_ControllerRotate02");
}

void KartInGame::BeHitted() {
  if (Animator* driver = RoleAnimator()) driver->Play("Hitted", 0.0f);
}
void KartInGame::OnUseItem(int direction) {
  // Direction 0 plays nothing, above 0 throws forward and below 0 backward.
  if (Animator* driver = direction != 0 ? RoleAnimator() : nullptr)
    driver->Play(direction > 0 ? "ThrowItem" : "ThrowItemBack", 0.0f);
}
void KartInGame::PlaySkill01() {
  if (Animator* driver = RoleAnimator()) driver->CrossFade("Skill01", 0.1f);
}

void KartInGame::PlayCelebrateAnim() {
  // The value 4 set below blocks further calls until celebrateAnimCD is back at 0. Without a
  // driver's animator it isn't set at all.
  if (celebrateAnimCD != 0 || !RoleAnimator()) return;
  RoleAnimator()->SetTrigger("celebrate");
  celebrateAnimCD = 4;
}
void KartInGame::PlayWinAnim(bool withSound) {
  if (Animator* driver = RoleAnimator()) driver->Play("Win");
  if (withSound) PlayRoleSound(ROLE_VICTORY);
}
void KartInGame::PlayLoseAnim(bool withSound) {
  if (Animator* driver = RoleAnimator()) driver->Play("Lose");
  if (withSound) PlayRoleSound(ROLE_LOSE);
}

void KartInGame::PlayRoleSound(RoleSoundType kind) {
  static constexpr const char* kinds[] = {"Cheer", "ChongCi",   "Hurt",   "Jump",   "Victory",
                                          "Lose",  "Celebrate", "Attack", "Bypass", "Resist"};
  // Keeps kinds[kind - 1] inside the table, whose first entry belongs to kind 1. For a roleResName
  // "X", kind 3 posts "Play_X_Hurt".
  if (kind < ROLE_CHEER || kind > ROLE_RESIST) return;
  // All karts share this one buffer, so calls must come from a single thread.
  static std::string event;  // static: its memory is used again
  event.assign("Play_").append(roleResName).append("_").append(kinds[kind - 1]);
  Sound::StopAll(&Owner());  // he says one thing at a time
  Sound::PostEvent(event, &Owner());
}

// The driver begins to bend only while he sits idle. Mode 0 lets him sit up again.
void KartInGame::SetRoleMountRotTarget(int mode) {
  static const NameHash idle("Idle"), faster("Jiasu"), slower("Jiansu"), fasterEnd("JiasuEnd"), slowerEnd("JiansuEnd");
  Animator* driver = RoleAnimator();
  if (!driver || mode < -1 || mode > 1) return;
  if (mode == 0) {
    // curRotMode still holds the bend he is in, and so tells which end trigger fits. It must be
    // read before it is cleared.
    if (curRotMode != 0) driver->SetTrigger(curRotMode == 1 ? fasterEnd : slowerEnd);
    curRotMode = 0;
  } else if (curRotMode == 0 && driver->CurrentState().IsName(idle)) {
    // Set and never used, if he was busy with something else when he was to sit up.
    driver->SetBool(mode == 1 ? fasterEnd : slowerEnd, false);
    driver->CrossFade(mode == 1 ? faster : slower, 0.25f);
    curRotMode = mode;
  }
}

// ---- items ----

void KartInGame::SetRemain() {
  // The animator gets the number of items now in the hand, so this has to run after each change to
  // the hand's children.
  if (Animator* driver = itemLeftHoldMount ? RoleAnimator() : nullptr)
    driver->SetInteger("remain", itemLeftHoldMount->GetTransform().ChildCount());
}
void KartInGame::OnHoldItemDestory() { SetRemain(); }

// Empties the hand, then puts in the new item, if there is one. An itemId below 1, an unknown row
// or a row without a prefab name leaves no new item.
void KartInGame::OnHoldItem(int itemId, int reason) {
  if (!itemLeftHoldMount) return;
  Transform& hand = itemLeftHoldMount->GetTransform();
  // Runs from the last child to the first, because detaching child i moves only the children
  // behind it, which are already done.
  for (int i = hand.ChildCount(); i-- > 0;) {
    SceneObject& item = hand.Child(i)->Owner();
    // Only TRT_NORMAL lets an item play its end. With another reason, or without a
    // SkillObjectCtrl, it goes straight back to the pool.
    auto* end = reason == TRT_NORMAL ? item.GetComponent<SkillObjectCtrl>() : nullptr;
    if (end) {
      // The item plays its end in the driver's hand. The kart outlives it, so the handler may keep `this`.
      if (!end->onDestory) end->onDestory = [this] { OnHoldItemDestory(); };
      end->DestroySkillObject();
    } else {
      // Detached first, so that SetRemain no longer counts it as held.
      item.GetTransform().SetParent(nullptr);
      items::Give(&item);
    }
  }
  // Several item ids share one row of the table: the division by kItemIdStep drops the remainder.
  auto row = itemId >= 1 ? RzConfig::Instance().ToolCfg.GetRzToolUnitCfg(itemId / kItemIdStep) : nullptr;
  SceneObject* source =
      row && !row->itemPrefabName.empty() ? items::FindTemplate({"Items/", row->itemPrefabName}) : nullptr;
  if (source) {
    SceneObject* item = items::Take(*source, hand, kLayerMainPlayer);
    Transform& node = item->GetTransform();
    node.SetLocalPosition({});
    node.SetLocalRotation({});
    // Cancels KartGlobalScale, so that the item isn't scaled by it a second time in the hand.
    node.SetLocalScale(kOne / KartGlobalScale);
  }
  // Items that still play their end are counted here too. Their onDestory handler calls SetRemain
  // again later.
  SetRemain();
}

void KartInGame::PlayUseEffect() {
  if (!itemLeftHoldMount) return;
  for (Transform* item : itemLeftHoldMount->GetTransform().Children())
    if (auto* use = item->GetComponent<SkillObjectCtrl>()) use->OnUse();
}

void KartInGame::PutBomb(SceneObject* bomb) {
  // The mount is made once, on the first call, and used again for later bombs. A null bomb only
  // gets the mount ready.
  if (!bombBack) {
    bombBack = SceneObject::Create("bombBack", &GetTransform());
    bombBack->GetTransform().SetLocalPosition({0, 0, -0.735f});
    bombBack->GetTransform().SetLocalEulerAngles({23.9f, 0, 0});
  }
  if (!bomb) return;
  Transform& node = bomb->GetTransform();
  node.SetParent(&bombBack->GetTransform(), false);
  node.SetLocalPosition({});
  node.SetLocalRotation({});
  node.SetLocalScale(kOne * 0.75f);
}

// ---- the engine before the start ----

void KartInGame::OnBeginEngine(bool revving, EffectPlayer* left, EffectPlayer* right) {
  // Stored on each call, since UpdateBeginEngine reads it every time it runs. The preparation
  // below is done on the first call alone.
  revving_.on = revving;
  const std::pair<EffectPlayer*, SceneObject*> sides[] = {{left, WheelSpeedUpLeft}, {right, WheelSpeedUpRight}};
  if (!std::exchange(revving_.prepared, true)) {
    float radius = 0;
    // The last match wins, so the left wheel's radius is preferred, then the centre one's, then
    // the right one's. If the mask has none of them, the radius stays 0 and revving is not
    // allowed.
    for (int wheel : {WP_RB, WP_CB, WP_LB})
      if (CarWheelMask[static_cast<size_t>(wheel)]) radius = GetWheelRadius(wheel);
    if (radius == 0) revving_.allowed = false;
    for (auto& [effect, node] : sides) {
      if (!effect || !node || radius == 0) continue;
      effect->GetTransform().SetPosition(node->GetTransform().Position());
      if (effect->GetTransform().ChildCount() == 0) effect->LoadEffect();
      // The effect is drawn for a wheel radius of 0.15: a radius of 0.3 doubles its height and
      // depth and leaves its width. This is done only when there is exactly one child to scale.
      if (revving && effect->GetTransform().ChildCount() == 1)
        effect->GetTransform().Child(0)->SetLocalScale({1, radius / 0.15f, radius / 0.15f});
    }
  }
  // Both effects go off when revving ends, and stay off for a kart that isn't allowed to rev.
  for (auto& [effect, node] : sides) CarEffect::Switch(effect, revving && revving_.allowed);
}

// While the engine is revved, the back wheels spin and the kart shakes.
void KartInGame::UpdateBeginEngine() {
  if (!revving_.allowed) return;
  // With shake at 0 each wave below becomes 0, so body and shadow return to rest by themselves
  // once revving ends. The wheels keep the angle they had.
  float t = Time::time, shake = revving_.on ? 1.2f : 0;
  // 540 degrees a second are one and a half turns.
  if (revving_.on) revving_.wheelAngle += 540 * Time::deltaTime;
  for (size_t wheel : {WP_LB, WP_CB, WP_RB})
    if (WheelRotRoot[wheel]) WheelRotRoot[wheel]->SetLocalEulerAngles({revving_.wheelAngle, 0, 0});
  // The sine repeats speed * 0.75 times a second. The body's lift, with speed 24 and size 0.0075,
  // swings 18 times a second by 0.009 either way, as shake is 1.2.
  auto wave = [&](float speed, float size) { return std::sin(t * speed * kPi * 1.5f) * size * shake; };
  revving_.bodyLift = wave(24, 0.0075f);
  if (!CarSuspension) return;
  float aside = wave(2, 0.005f);
  // Added to the stored rest position, not to the current one, so the shaking can't push the
  // suspension away over time. The shadow follows it sideways, but not up and down.
  CarSuspension->GetTransform().SetLocalPosition(suspensionPos + Vector3{aside, wave(12, 0.015f), 0});
  if (ShadowGroup) ShadowGroup->GetTransform().SetLocalPosition({aside, 0, 0});
}

void KartInGame::StopBeginEngine(EffectPlayer* left, EffectPlayer* right) {
  // From here on UpdateBeginEngine returns at once, so it can't undo the resting pose that is set
  // below.
  revving_.allowed = false;
  for (EffectPlayer* effect : {left, right}) {
    if (!effect) continue;
    effect->Stop();
    effect->Owner().SetActive(false);
  }
  for (auto& wheel : WheelRotRoot)
    if (wheel) wheel->SetLocalRotation({});
  revving_.bodyLift = 0;
  if (!CarSuspension) return;
  CarSuspension->GetTransform().SetLocalPosition(suspensionPos);
  if (ShadowGroup) ShadowGroup->GetTransform().SetLocalPosition({});
}

// ---- effects ----

Transform* KartInGame::Wearer() const {
  // The wearer is the grandparent: the model hangs in a holder, and the holder below the wearer.
  // Null while either is absent.
  const Transform* holder = GetTransform().Parent();
  return holder ? holder->Parent() : nullptr;
}

// Adapts the wearer to this model: its collider takes the model's size, its effect anchors move
// onto the model, and its flames and overhead effects are placed to fit. Each part is skipped if
// its node or component is absent.
void KartInGame::FitWearer() {
  Transform* wearer = Wearer();
  if (!wearer) return;
  Transform* body = wearer->Find("phys/box_collider");
  if (auto* box = body ? body->GetComponent<BoxCollider>() : nullptr)
    if (BoxCollider* size = GetBodyCollider()) box->size = size->size;
  if (Transform* group = wearer->Find("EffectGroup"))
    SetEffectParent(group->Find("WheelLeft"), group->Find("WheelRight"), group->Find("AntWheelLeft"),
                    group->Find("AntWheelRight"));
  auto* effects = wearer->GetComponent<CarEffect>();
  if (!effects) return;
  if (!effects->flames.empty()) ConfigBoostEffect(*effects);
  // Measured along the wearer's own up direction and lowered by 1: a head 1.8 above the wearer
  // gives 0.8. The loop below changes only the height and keeps each effect's x and z.
  const float overHead = Dot(GetHeadPos() - wearer->Position(), wearer->Up()) - 1;  // also on a road that turns over
  for (auto player : {&CarEffect::chaosEffect, &CarEffect::wendleFury1, &CarEffect::wendleFury2,
                      &CarEffect::wendleFury3, &CarEffect::raskoGhost, &CarEffect::quillonThrow}) {
    auto& effect = effects->*player;
    if (!effect) continue;
    Vector3 at = effect->GetTransform().LocalPosition();
    effect->GetTransform().SetLocalPosition({at.x, overHead, at.z});
  }
}

// Undoes the moves of FitWearer. The anchors must be back in "EffectGroup" before another model is
// fitted, because FitWearer looks for them there by name.
void KartInGame::RestoreEffectGroup() {
  Transform* wearer = Wearer();
  if (!wearer) return;
  if (auto* effects = wearer->GetComponent<CarEffect>()) effects->ClearBoostGroup();
  for (auto& anchor : effectAnchors_)
    if (anchor) anchor->SetParent(wearer->Find("EffectGroup"), false);
  // Forgotten once they are back, so a second call moves no anchor.
  effectAnchors_ = {};
}

void KartInGame::SetEffectParent(Transform* wheelLeft, Transform* wheelRight, Transform* antWheelLeft,
                                 Transform* antWheelRight) {
  effectAnchors_ = {wheelLeft, wheelRight, antWheelLeft, antWheelRight};
  const std::pair<SceneObject*, const char*> places[] = {{CarSuspension, "WheelEffectLeft"},
                                                         {CarSuspension, "WheelEffectRight"},
                                                         {CarBody, "AntWheelEffectLeft"},
                                                         {CarBody, "AntWheelEffectRight"}};
  // effectAnchors_ and places run in the same order, so index i has to mean the same anchor in
  // both.
  for (size_t i = 0; i < effectAnchors_.size(); ++i) {
    auto& [part, name] = places[i];
    if (!effectAnchors_[i] || !part) continue;
    Transform& anchor = *effectAnchors_[i];
    Transform* place = part->GetTransform().Find(name);
    // A model without the named place gets its anchor switched off, so that the effect doesn't
    // show at the wrong spot.
    anchor.Owner().SetActive(place);
    if (place) anchor.SetParent(place);
    // Reset after the change of parent, so that the anchor sits exactly on its place.
    anchor.SetLocalPosition({});
    anchor.SetLocalRotation({});
    anchor.SetLocalScale(kOne);
  }
}

void KartInGame::ConfigBoostEffect(CarEffect& effects) {
  if (!CarBody) return;
  // Cleared first, or the groups of an earlier body would stay beside the new ones.
  effects.ClearBoostGroup();
  const std::vector<Transform*> exhausts = ExhaustsOf(*CarBody);
  for (Transform* exhaust : exhausts) effects.GenerateBoostGroup(exhaust);
  const ParticleSystem* gas[] = {effects.tailGasLeft, effects.tailGasRight};
  // Left and right tail gas take the first two exhausts in the order of ExhaustsOf. A body with
  // one exhaust moves only the left.
  for (size_t i = 0; i < std::min(std::size(gas), exhausts.size()); ++i)
    if (gas[i]) gas[i]->GetTransform().SetPosition(exhausts[i]->Position());
}

void KartInGame::AddTyreEffect(const std::string& path) {
  if (SceneObject* source = InGameResManager::LoadPrefab(path)) AddTyreEffect(*source);
}

void KartInGame::AddTyreEffect(SceneObject& source) {
  // The vertices of trails are in world space. So trails stay at its origin, below the race's root, and are destroyed
  // with the race.
  Transform* race = kart && kart->rondel_parent ? &kart->rondel_parent->GetTransform().Root() : &GetTransform().Root();
  for (auto& trail : tyreTrails_) {
    SceneObject* made = Instantiate(source, race);
    made->GetTransform().SetPosition({});
    made->GetTransform().SetRotation({});
    // Stays null if the template has no TyreTrail; SetTyreEffect then does nothing for that side.
    trail = made->GetComponent<TyreTrail>();
  }
}

void KartInGame::SetTyreEffect(Rondel& owner, bool enable, bool left) {
  // Slot 0 is the left trail and follows WP_LB, slot 1 the right one and WP_RB.
  TyreTrail* trail = tyreTrails_[left ? 0 : 1];
  if (!trail) return;
  if (enable)
    trail->BeginSample(owner, left ? WP_LB : WP_RB);
  else
    trail->StopSample();
}
