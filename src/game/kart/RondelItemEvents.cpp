// What a kart shows of items and of drivers' skills: a table of events and the reactions to them.
#include "effects/ItemPool.h"
#include "effects/SkillObjectCtrl.h"
#include "kart/CarEffect.h"
#include "kart/KartInGame.h"
#include "kart/RaceDisplay.h"
#include "kart/RaceShown.h"
#include "kart/Rondel.h"
#include "resource/InGameResManager.h"

using namespace engine;

// Turns events of items and skills into sounds, effects and changes of a kart's state.
// HandleToolEvent takes the first row of the table whose type, state and value fit, runs its
// CarEffect members, then its sounds, then its more function for what the other fields cannot
// express. Rows for entering and leaving a state work in pairs: flags, the police counter and
// colours set by one are undone by the other, so both events must arrive. Beams are only started
// here, on the shooter's list; his frame update moves them and gives them back.
struct Rondel::ItemReaction {
  struct {
    RzToolEventType type;
    RzToolEventState state;
    int data = 0;  // the event's value must be this; 0: any will do
  } when;
  struct {
    // Slots that a row leaves out are null, and HandleToolEvent passes over them.
    std::array<const char*, 2> sounds{};
    // These are pointers to members, so one table serves all karts; the object is supplied when a
    // row is applied.
    CarEffect::Player CarEffect::*play = nullptr, CarEffect::*stop = nullptr;
    void (CarEffect::*effect)(bool) = nullptr;  // switched on when the state begins, off when it ends
    void (CarEffect::*once)() = nullptr;
    void (*more)(Rondel& kart, int data) = nullptr;
  } then;
};

std::span<const Rondel::ItemReaction> Rondel::ItemReactions() {
  using E = CarEffect;
  static constexpr Color cyan{0, 1, 1, 1}, red{1, 0, 0, 1}, white;
  // The lambda captures nothing, which is what lets it convert to the plain function pointer in
  // more.
  static constexpr auto hurt = [](Rondel& kart, int) { kart.DoHitByToolVB(); };
  static constexpr char kCrack[] = "Play_Item_donut_crack", kParry[] = "Play_Item_crystal_ball";
  // The table must be static, because the returned span only refers to it.
  static const ItemReaction table[] = {
      {{TET_TOOL1_DONUT, TES_APPLY_HIT}, {.sounds = {kCrack}, .play = &E::hitByTTQEffect, .more = hurt}},
      {{TET_TOOL18_DONUT_X_3, TES_APPLY_HIT}, {.sounds = {kCrack}, .play = &E::hitByTTQEffect, .more = hurt}},
      {{TET_TOOL2_SEARCH_DONUT, TES_APPLY_HIT}, {.sounds = {kCrack}, .play = &E::hitBySearchTTQEffect, .more = hurt}},
      {{TET_TOOL19_SEARCH_DONUT_X_3, TES_APPLY_HIT},
       {.sounds = {kCrack}, .play = &E::hitBySearchTTQEffect, .more = hurt}},
      {{TET_TOOL6_COLOR_DONUT, TES_APPLY_HIT}, {.sounds = {kCrack}, .play = &E::hitByColorTTQEffect, .more = hurt}},
      {{TET_TOOL12_MINI_DONUT, TES_APPLY_HIT}, {.sounds = {kCrack}, .play = &E::hitByMiniTTQEffect, .more = hurt}},
      {{TET_TOOL4_TIME_BOMB, TES_APPLY_HIT}, {.sounds = {"Play_Item_bomb"}}},
      {{TET_TOOL4_TIME_BOMB, TES_SPEC_BOMB_COUNTDOWN}, {.sounds = {"Play_item_bomb_countdown_click"}}},
      {{TET_TOOL5_PAINT, TES_BEGIN}, {.sounds = {kParry}}},
      {{TET_TOOL8_INVINCIBLE, TES_STATE_ENTER},
       {.sounds = {"Play_Item_crystal_equip", "Play_BGM_Star"},
        .play = &E::invincibleEffect,
        .more = [](Rondel& kart, int) { kart.isInInvincible = true; }}},
      {{TET_TOOL8_INVINCIBLE, TES_STATE_EXIT},
       {.sounds = {"Stop_BGM_Star"},
        .stop = &E::invincibleEffect,
        .more = [](Rondel& kart, int) { kart.isInInvincible = false; }}},
      {{TET_TOOL8_INVINCIBLE, TES_SPEC_DEFENCE, 1}, {.sounds = {kParry}}},
      {{TET_TOOL9_MISSILE, TES_STATE_ENTER}, {.more = [](Rondel& kart, int) { kart.EnterPolice(); }}},
      {{TET_TOOL9_MISSILE, TES_STATE_EXIT}, {.more = [](Rondel& kart, int) { kart.LeavePolice(); }}},
      {{TET_TOOL10_SMALL_LIGHT, TES_BEGIN}, {.sounds = {"Play_Item_IceDrone_Deploy"}}},
      {{TET_TOOL10_SMALL_LIGHT, TES_STATE_ENTER},
       {.sounds = {"Play_Item_IceDrone_Hit"},
        .more =
            [](Rondel& kart, int) {
              // ShowItem updates kartToolId_Prev once a frame. If the hit takes the item before
              // that, the old id is still there: 5 before and 0 now passes 5 to the effect, while
              // equal ids pass 0.
              bool hasLost = kart.kartToolId_Prev != kart.kartToolId;
              if (kart.carEffect) kart.carEffect->PlaySXDEffect(hasLost ? kart.kartToolId_Prev : 0);
              if (kart.camMgr) kart.camMgr->SetFrozenEffect(true, 0.3f);
            }}},
      {{TET_TOOL10_SMALL_LIGHT, TES_STATE_EXIT},
       {.more =
            [](Rondel& kart, int) {
              if (kart.camMgr) kart.camMgr->SetFrozenEffect(false, 0);
            }}},
      {{TET_TOOL11_BIG_NITRO, TES_BEGIN}, {.more = [](Rondel& kart, int) { kart.ShowCoolDown(TET_TOOL11_BIG_NITRO); }}},
      {{TET_TOOL11_BIG_NITRO, TES_APPLY_ENHANCE},
       {.more =
            [](Rondel& kart, int) {
              SceneObject* held = kart.kartArt ? kart.kartArt->ItemObject() : nullptr;
              // The hand can be empty at this moment, and there is then nothing to animate.
              if (!held) return;
              if (auto* use = held->GetComponent<SkillObjectCtrl>()) use->OnUse();
              if (auto* animator = held->GetComponentInChildren<Animator>()) animator->Play("holdBigNitro");
            }}},
      {{TET_TOOL13_SHOCK_GUN, TES_BEGIN},
       {.sounds = {"Play_Item_ElectricBang_inUse", "Play_Item_ElectricBang_Deploy"},
        .more =
            [](Rondel& kart, int) {
              if (kart.kartArt) kart.kartArt->PlayUseEffect();
              kart.ShowCoolDown(TET_TOOL13_SHOCK_GUN);
            }}},
      {{TET_TOOL13_SHOCK_GUN, TES_END}, {.sounds = {"Stop_Item_ElectricBang_inUse"}}},
      {{TET_TOOL13_SHOCK_GUN, TES_APPLY_HIT},
       {.more =
            [](Rondel& kart, int shooter) {
              // The event reaches the kart that was hit, and its value is the index of the
              // shooter. The beam goes on the shooter's list, since it starts at his kart.
              if (Rondel* other = ShownRace().GetKart(shooter)) other->AddLightningEffect(&kart);
              if (!kart.carEffect) return;
              // The position is set before the effect plays, so that it does not begin at the
              // place of an earlier hit. Afterwards the shooter's UpdateLightingEffect keeps it on
              // the driver.
              if (kart.kartArt) kart.carEffect->SetHitByLightningEffectPos(kart.kartArt->RoleMountPos());
              kart.carEffect->PlayHitByLightningEffect();
            }}},
      {{TET_TOOL13_SHOCK_GUN, TES_APPLY_ENHANCE}, {.sounds = {"Play_Item_ElectricBang_hit"}}},
      {{TET_TOOL14_SPEAKER, TES_BEGIN}, {.sounds = {"Play_Item_horn"}, .play = &E::kyqEffect}},
      {{TET_TOOL15_CHAOS, TES_BEGIN}, {.sounds = {"Play_Item_Pistol"}}},
      {{TET_TOOL15_CHAOS, TES_STATE_ENTER, 2}, {.sounds = {"Play_Item_Dizzy"}, .play = &E::chaosEffect}},
      {{TET_TOOL15_CHAOS, TES_STATE_ENTER, 1}, {.sounds = {"Play_Item_Pistol_Hit"}, .play = &E::hitByChaosEffect}},
      {{TET_TOOL15_CHAOS, TES_STATE_EXIT}, {.sounds = {"Break_Item_Dizzy"}, .stop = &E::chaosEffect}},
      {{TET_TOOL16_COIN, TES_ENHANCE, 2},
       {.sounds = {"Play_Item_Coin"},
        .once = &E::PlayCoin_Road,
        .more =
            [](Rondel& kart, int) {
              // Other karts have the coin's sound and effect too, but the event is raised for the
              // local one alone.
              if (kart.IsSelf()) kart.EventOnGetCoin.Raise();
            }}},
      {{TET_TOOL16_COIN, TES_ENHANCE, 1}, {.sounds = {"Play_Item_Coin"}, .once = &E::PlayCoin}},
      {{TET_TOOL21_SHIELD, TES_STATE_ENTER}, {.sounds = {"Play_Item_crystal_equip"}, .play = &E::shieldEffect}},
      {{TET_TOOL21_SHIELD, TES_STATE_EXIT}, {.stop = &E::shieldEffect}},
      {{TET_TOOL21_SHIELD, TES_SPEC_DEFENCE, 1}, {.sounds = {kParry}, .play = &E::shieldDefenceEffect}},

      {{TET_ROLE101_WENDLE, TES_STATE_ENTER, 1}, {.more = [](Rondel& kart, int) { kart.StartWendleBB(); }}},
      {{TET_ROLE101_WENDLE, TES_STATE_EXIT, 1}, {.more = [](Rondel& kart, int) { kart.StopWendleBB(); }}},
      {{TET_ROLE201_MARLA, TES_BEGIN},
       {.sounds = {"Play_skill_marla_jump"},
        .once = &E::PlayMarlaJumpStart,
        .more =
            [](Rondel& kart, int) {
              if (kart.kartArt) kart.kartArt->OnMarlaJump();
              if (kart.camMgr) kart.camMgr->PlayCameraUp();
            }}},
      {{TET_ROLE201_MARLA, TES_STATE_EXIT},
       {.sounds = {"Play_car_land"},
        .once = &E::PlayMarlaJumpEnd,
        .more =
            [](Rondel& kart, int) {
              if (kart.camMgr) kart.camMgr->RestoreCameraUp();
            }}},
      {{TET_ROLE301_RASKO, TES_STATE_ENTER},
       {.sounds = {"Play_skill_rasko_ghost"},
        .more =
            [](Rondel& kart, int) {
              kart.isInRaskoGhost = true;
              kart.ChangeToTransparent(0.1f);
              kart.ChangeColor(cyan, 0.4f);
            }}},
      {{TET_ROLE301_RASKO, TES_STATE_EXIT},
       {.more =
            [](Rondel& kart, int) {
              kart.isInRaskoGhost = false;
              // Restores half opacity for a ghost player and full opacity for others, so a ghost
              // does not turn solid when the skill ends.
              kart.ShowAgain();
              kart.ChangeColor(white, 0);
            }}},
      {{TET_ROLE301_RASKO, TES_SPEC_DEFENCE, 1}, {.sounds = {kParry}}},
      {{TET_ROLE401_BRUMBLY, TES_BEGIN},
       {.sounds = {"Play_Jump_Great", "Play_brumbly_tiantianquan"},
        .play = &E::nitroJumpEffect,
        .once = &E::PlayBrumblyDonut,
        .more =
            [](Rondel& kart, int) {
              if (RaceDisplay* hud = kart.OwnHud()) hud->PlayBrumblySkillEffect();
              // A count and not a flag, because uses can overlap. Two uses 0.4 seconds apart make
              // it 2; the first routine brings it to 1 after one second and the second to 0 at
              // 1.4.
              ++kart.isInBrumblyNitro;
              kart.StartRoutine(ClearBrumblyNitro(&kart, 1));
            }}},
      {{TET_ROLE501_ELEPHANT, TES_STATE_ENTER},
       {.sounds = {"Play_skill_elephent_energy", "Play_skill_elephent_loop"},
        .effect = &E::SetElephantFire,
        .more = [](Rondel& kart, int) { kart.TellElephant(true); }}},
      {{TET_ROLE501_ELEPHANT, TES_STATE_EXIT},
       {.sounds = {"Stop_skill_elephent_loop"},
        .effect = &E::SetElephantFire,
        .more = [](Rondel& kart, int) { kart.TellElephant(false); }}},
      {{TET_ROLE601_BULL, TES_STATE_ENTER},
       {.sounds = {"Play_skill_garrow_big"},
        .effect = &E::SetBullCharge,
        .more =
            [](Rondel& kart, int) {
              // BullCharge is set before entering and, in the row below, cleared after leaving, so
              // both calls find it true. The comma keeps the two steps under the one check.
              if (kart.kartArt) kart.kartArt->BullCharge = true, kart.kartArt->EnterBullCharge();
              kart.ChangeColor(red, 0.4f);
            }}},
      {{TET_ROLE601_BULL, TES_STATE_EXIT},
       {.sounds = {"Play_skill_garrow_end"},
        .effect = &E::SetBullCharge,
        .more =
            [](Rondel& kart, int) {
              if (kart.kartArt) kart.kartArt->LeaveBullCharge(), kart.kartArt->BullCharge = false;
              kart.ChangeColor(white, 0);
            }}},
      {{TET_ROLE801_DORMO, TES_STATE_ENTER}, {.sounds = {"Play_Skill_Dormo"}, .effect = &E::SetDormoIgnoreSlow}},
      {{TET_ROLE801_DORMO, TES_STATE_EXIT}, {.sounds = {"Stop_skill_dormo_loop"}, .effect = &E::SetDormoIgnoreSlow}},
      {{TET_ROLE1001_QUILLON, TES_BEGIN}, {.sounds = {"Play_skill_sheep"}}},
      {{TET_ROLE1001_QUILLON, TES_APPLY_ENHANCE}, {.more = [](Rondel& kart, int) { kart.OnQuillonSpeedUp(); }}},
      {{TET_ROLE1101_LITTLEMARLA, TES_BEGIN}, {.sounds = {"Play_skill_bunny_flash"}, .once = &E::PlayBlink}},
      {{TET_ROLE1101_LITTLEMARLA, TES_STATE_ENTER}, {.more = [](Rondel& kart, int) { kart.ChangeToTransparent(0); }}},
      {{TET_ROLE1101_LITTLEMARLA, TES_STATE_EXIT}, {.more = [](Rondel& kart, int) { kart.ShowAgain(); }}},
      {{TET_ROLE1201_RHINO, TES_STATE_ENTER},
       {.sounds = {"Play_skill_xiniu_rocket"},
        .effect = &E::SetRhino,
        .more =
            [](Rondel& kart, int) {
              if (kart.camMgr) kart.camMgr->SetRhinoScreenEffect(true);
            }}},
      {{TET_ROLE1201_RHINO, TES_STATE_EXIT},
       {.sounds = {"Stop_skill_xiniu_rocket"},
        .effect = &E::SetRhino,
        .more =
            [](Rondel& kart, int) {
              if (kart.camMgr) kart.camMgr->SetRhinoScreenEffect(false);
            }}},
  };
  return table;
}

// An event that fits no row does nothing. A kart without carEffect still gets the sounds and the
// changes of state.
void Rondel::HandleToolEvent(RzToolEventType type, RzToolEventState state, int data1, int data2) {
  // Picking up an item has no row in the table and ends here.
  if (type == TET_TOUCH_TOOL) return PlayGetToolEffect();
  for (const auto& [when, then] : ItemReactions()) {
    // For TET_TOOL15_CHAOS entering its state, a value of 2 picks the dizzy row, 1 picks the hit
    // row, and 3 finds none. A row with data 0 accepts any value, so one placed above a specific
    // row of the same type and state would hide it.
    if (when.type != type || when.state != state || (when.data != 0 && when.data != data1)) continue;
    if (carEffect) {
      if (then.play) CarEffect::Play(*carEffect.*then.play);
      if (then.stop) CarEffect::Switch(*carEffect.*then.stop, false);
      // The same member serves the entering and the leaving row, because the argument comes from
      // the state. In a row for any other state it would switch the effect off.
      if (then.effect) (*carEffect.*then.effect)(state == TES_STATE_ENTER);
      if (then.once) (*carEffect.*then.once)();
    }
    for (const char* sound : then.sounds)
      if (sound) PlaySound(sound);
    if (then.more) then.more(*this, data1);
    // One event sets off one row; a second row with the same conditions would not be reached.
    return;
  }
}

// Returns for other karts before anything plays, so their pickups are neither seen nor heard
// through this method.
void Rondel::PlayGetToolEffect() {
  if (!IsSelf()) return;
  if (carEffect) CarEffect::Play(carEffect->getTool01Effect), CarEffect::Play(carEffect->getTool02Effect);
  PlaySound("Play_QuestionMarkBox");
}

// ---- items ----

float Rondel::GetItemCDTime(RzToolEventType type) {
  // A type without a row in the configuration has a time of 0, as do the types that the switch
  // does not name.
  auto row = RzConfig::Instance().ToolCfg.GetRzToolUnitCfg(type);
  if (!row) return 0;
  switch (type) {
    // This time comes from the first effect of the row, so an empty list has to be caught before
    // the index.
    case TET_TOOL9_MISSILE: return row->effects.empty() ? 0 : row->effects[0]->effectCompParam1;
    case TET_TOOL11_BIG_NITRO:
    case TET_TOOL12_MINI_DONUT: return row->triggerCompParam2;
    // With parameters 0.5 and 5 this gives 0.5 * 4 = 2, the span from the first to the last of
    // five moments that lie 0.5 apart.
    case TET_TOOL13_SHOCK_GUN: return row->triggerCompParam1 * (row->triggerCompParam2 - 1);
    default: return 0;
  }
}

void Rondel::ShowCoolDown(RzToolEventType type) {
  if (RaceDisplay* hud = OwnHud()) hud->StartItemCD(GetItemCDTime(type));
}

// A second disguise over the first is only counted.
void Rondel::EnterPolice() {
  // The count goes up before any return below, because LeavePolice takes one off for each exit
  // whether or not a disguise was built.
  ++policeKartState;
  if (policeKartPrefabName.empty() || !policeKartRoot || policeKartObject) return;
  if (SceneObject* source = InGameResManager::LoadPrefab(policeKartPrefabName)) {
    policeKartObject = Instantiate(*source, &policeKartRoot->GetTransform());
    Transform& disguise = policeKartObject->GetTransform();
    disguise.SetLocalPosition({});
    disguise.SetLocalRotation({});
    disguise.SetLocalScale(kOne);
    // The model is hidden only once the disguise stands in its place; with no template the kart
    // stays visible.
    if (kartArt) kartArt->EnterHideScale();
  }
  PlaySound("Play_PoliceSiren");
  if (carEffect) carEffect->PlayPoliceEffect();
  ShowCoolDown(TET_TOOL9_MISSILE);
}

void Rondel::LeavePolice() {
  // With two disguises running, the first exit brings the count from 2 to 1 and changes nothing;
  // the second reaches 0 and ends it.
  if (--policeKartState != 0) return;
  PlaySound("Stop_PoliceSiren");  // the siren sounds even where the disguise's template is missing
  // Without a disguise object EnterPolice did not hide the model, so there is no scale to restore.
  if (!policeKartObject) return;
  // The pointer is cleared along with the object, because EnterPolice returns early while it is
  // set.
  Destroy(std::exchange(policeKartObject, nullptr));
  if (kartArt) kartArt->RestoreScale();
  if (carEffect) carEffect->PlayPoliceEffect();
}

void Rondel::AddLightningEffect(Rondel* target) {
  if (!target) return;
  SceneObject* source = items::FindTemplate({kLightning});
  // The entry lives 0.3 seconds. Without a template it holds no beam, and UpdateLightingEffect
  // then just lets its time run out. Each hit adds an entry of its own, even for a target already
  // on the list.
  lightningList.push_back({target, 0.3f, source ? items::Take(*source, GetTransform()) : nullptr});
}

void Rondel::PutBomb(SceneObject* bomb) {
  if (kartArt) kartArt->PutBomb(bomb);
  PlaySound("Play_item_bomb_hook");
  PlaySound("Play_item_bomb_hold_loop");
}

// ---- skills ----

void Rondel::ShowAgain() { ChangeToTransparent(isGhostPlayer ? 0.5f : 1); }

// The flag is what makes OnUpdate call UpdateWendleBB, which handles the horn and the fury from
// the next update on.
void Rondel::StartWendleBB() {
  wendleBBFlag = true;
  if (RaceDisplay* hud = OwnHud()) hud->SetWendleSkillEffect(true);
}

void Rondel::StopWendleBB() {
  wendleBBFlag = false;
  fury_.untilHorn = 0;
  // UpdateWendleBB no longer runs once the flag is off, so the fury must be put out here. A level
  // already at 0 needs no call.
  if (std::exchange(fury_.level, 0) != 0 && carEffect) carEffect->SetWendleFury(0);
  if (RaceDisplay* hud = OwnHud()) hud->SetWendleSkillEffect(false);
}

void Rondel::OnQuillonSpeedUp() {
  if (carEffect) CarEffect::Play(carEffect->nitroJumpEffect);
  PlaySound("Play_Jump_Great");
  SayIfSelf(ROLE_CHEER);
}

void Rondel::TellElephant(bool on) {
  if (RaceDisplay* hud = OwnHud()) hud->SetElephantSkillEffect(on);
}

Routine Rondel::ClearBrumblyNitro(Ref<Rondel> kart, float seconds) {
  co_yield Seconds(seconds);
  // The lower bound keeps the count from going negative if it was reset during the wait.
  kart->isInBrumblyNitro = std::max(kart->isInBrumblyNitro - 1, 0);
}
