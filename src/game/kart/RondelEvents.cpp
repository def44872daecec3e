// What a kart shows of its driving: nitro, crashes, throws, spins, jumps, combos.
#include "core/Vibration.h"
#include "kart/CarEffect.h"
#include "kart/KartInGame.h"
#include "kart/RaceDisplay.h"
#include "kart/Rondel.h"
#include "setup/RzData.h"

using namespace engine;

// ---- nitro ----

namespace {

enum class Flames { None, Small, Big, OnKart };
// By default a nitro shows and sounds nothing, so a row of kNitros names only what it has. The
// rows are picked by the value of RzNitroType: a new kind needs its row at the same position, and
// initializers must follow the order of the fields here.
struct NitroShow {
  const char* sound = nullptr;
  Flames flames = Flames::None;
  bool burnsLong = false;  // a second flame on the body, and its sound
  bool lifts = false;      // the front wheel of a motorbike
  bool shakes = false;     // the camera
};

constexpr char kSmall[] = "Play_car_accerate_small", kBig[] = "Play_car_accerate_big", kLong[] = "Play_car_accerate_3s";
// By RzNitroType.
constexpr NitroShow kNitros[] = {
    {.sound = kBig, .flames = Flames::Big, .lifts = true},                      // NT_Normal
    {.sound = kSmall, .flames = Flames::Small},                                 // NT_BlueFire
    {.sound = kBig, .flames = Flames::Big},                                     // NT_RedFire
    {.sound = kSmall, .flames = Flames::Small, .shakes = true},                 // NT_Jump
    {.sound = "Play_Pofeng_Blast"},                                             // NT_WindBreak
    {.sound = kLong, .flames = Flames::Big, .burnsLong = true, .lifts = true},  // NT_Skill
    {},                                                                         // NT_SkillDebuff
    {.sound = kSmall, .flames = Flames::Small},                                 // NT_BeginEffectSmall
    {.sound = kBig, .flames = Flames::Big},                                     // NT_BeginEffectBig
    {.sound = kLong, .flames = Flames::Big, .burnsLong = true, .lifts = true},  // NT_SkillSpeedMode
    {.sound = kSmall, .flames = Flames::Small},                                 // NT_Combo
    {.sound = kBig, .flames = Flames::Big},                                     // NT_Skill_NoCombo
    {.sound = kSmall, .flames = Flames::OnKart},                                // NT_SkillSpeedModeSec
    {.sound = kSmall, .flames = Flames::Small},                                 // NT_MarlaJump
};

}  // namespace

void Rondel::OnNitroStart(RzNitroType kind, float duration) {
  // Kind and count are noted for every kart and every kind, even when nothing is shown below. A
  // police disguise hides flames and sounds, yet the local kart's nitro is still counted at the
  // end.
  curNitroType = static_cast<int>(kind);
  ++nitroStartCount;
  // A kind beyond the table is skipped here, so the index below stays in range.
  if (!IsInPolice() && carEffect && curNitroType >= 0 && curNitroType < static_cast<int>(std::size(kNitros))) {
    const NitroShow& show = kNitros[curNitroType];
    if (show.sound) PlaySound(show.sound);
    if (show.flames == Flames::Big) {
      SayIfSelf(ROLE_NITRO);
      if (IsSelf()) carEffect->PlaySwirlEffect();
      carEffect->PlayBoost(true);
    }
    if (show.flames == Flames::Small) carEffect->PlayBoostFast(true);
    if (show.flames == Flames::OnKart) carEffect->PlayKartBoost(true);
    // Applies to flames of all three sorts. NT_WindBreak has a sound but no flames, so it gets
    // neither of these effects.
    if (show.flames != Flames::None) {
      carEffect->PlaySpeedExplodeEffect();
      carEffect->PlaySpeedUpOnKartEffect(true);
    }
    // The second flame is for the local kart only, while its sound goes with every kart.
    if (show.burnsLong) {
      if (IsSelf()) carEffect->PlayKartBoost(true);
      PlaySound("Play_car_accerate_nitrogen_tail");
    }
    // The front wheel stays down in a drift.
    if (show.lifts && !IsDrifting() && kartArt) kartArt->SetMotorRotAroundBackWheelOn();
    if (show.shakes && IsSelf() && camMgr) camMgr->PlayCameraShake();
  }
  if (IsSelf()) CountNitro(kind, duration);
}

// Called for the local kart only. Counters go up before their event is raised, so listeners
// already find the new number. A missing HUD skips the display but not the count or the flag.
void Rondel::CountNitro(RzNitroType kind, float seconds) {
  using enum RzNitroType;
  RaceDisplay* hud = CachedUIManager();
  switch (kind) {
    case NT_BlueFire: ++i_blueNum; return EventBlueFireNitro.Raise();
    case NT_RedFire: ++i_redNum; return EventRedFireNitro.Raise();
    case NT_Jump: ++i_jumpDriftNum; return EventJumpNitro.Raise();
    case NT_WindBreak: ++i_pofengNum; return;
    case NT_BeginEffectBig:
      if (hud) hud->ShowPerfectBegin();
      return;
    case NT_SkillSpeedMode:
      if (hud) hud->ShowSpeedNitroCtrl(seconds);
      ++i_speedNitroNum;
      return EventSpeedNitro.Raise();
    case NT_Combo:
      if (hud) hud->ShowComboNitro();
      return;
    case NT_SkillSpeedModeSec:
      if (hud) hud->ShowUseSecNitro();
      nitroSecFlag = true;
      return;
    // The remaining kinds, such as NT_Normal, have no counter, event or message of their own.
    default: return;
  }
}

// ---- crashes ----

void Rondel::Vibrate(bool isLong) {
  // Single bursts are left out after the finish, and while enterSlowVB is set, so that they don't
  // disturb the vibration that belongs to it. `isLong` changes the length, not the strength.
  if (!IsSelf() || Race().isMainRoleFinished || enterSlowVB) return;
  using enum Vibration::Time;
  Vibration::Instance().StartSingleVibrate(isLong ? Long : Medium, Vibration::Amplitude::Medium);
}

void Rondel::SayIfSelf(int roleSound) {
  if (IsSelf() && EnableSound && kartArt) kartArt->PlayRoleSound(static_cast<RoleSoundType>(roleSound));
}

void Rondel::HandleCrash(const VisCrash& crash) {
  using enum RzCrashType;
  // Records hold bare arrays of three floats. Taking them by reference keeps the size in the type,
  // so an array of another length would not compile.
  auto vector = [](const float(&v)[3]) { return Vector3{v[0], v[1], v[2]}; };
  Vector3 position = vector(crash.position), normal = vector(crash.normal);
  switch (crash.kind) {
    case CT_WALL: return OnCrashWall(position, normal);
    case CT_KART_WIN:
    case CT_KART_LOSE: return OnCrashKart(position, normal, crash.kind == CT_KART_WIN);
    case CT_DYNAMIC_PATH:
    // Both sorts of moving object look the same, and OnCrashDynamicObject ignores the vector. A
    // kind not listed here shows nothing.
    case CT_DYNAMIC_ROTATION: return OnCrashDynamicObject(normal);
  }
}

void Rondel::OnCrashWall(Vector3 pos, Vector3 normal) {
  if (carEffect) carEffect->CrashWall(pos, normal);
  PlaySound("Play_car_impact_to_things");
  // The effect above takes the point in the world, but the model takes it in the kart's own space,
  // where it tells which side was hit.
  if (kartArt) kartArt->OnCrashWall(GetTransform().InverseTransformPoint(pos));
  DoCollisionWallVB();
  // Only walls count as collisions; bumps with karts and moving objects leave the number alone.
  ++i_collisionNum;
}

void Rondel::OnCrashKart(Vector3 pos, Vector3 normal, bool win) {
  if (carEffect) carEffect->CrashKart(pos, normal);
  PlaySound("Play_car_impact_to_car");
  // The winner of the bump and the loser have different lines; only the local driver speaks.
  SayIfSelf(win ? ROLE_BYPASS : ROLE_RESIST);
  DoCollisionKartVB();
  if (kartArt) kartArt->OnCrashWall(GetTransform().InverseTransformPoint(pos));
}

void Rondel::OnCrashDynamicObject(Vector3) {
  // Without a model the whole reaction is dropped, the sound included, unlike in the other
  // crashes.
  if (!kartArt) return;
  kartArt->OnCrashDynamicObject();
  SayIfSelf(ROLE_HURT);
  PlaySound("Play_Item_slip");
}

// ---- items thrown and taken ----

void Rondel::OnUseItem(int dir) {
  constexpr int kSkill = 2, kQuillon = 9;
  // The model knows only the two directions, so a skill (2) is shown as a throw backwards (-1).
  if (kartArt) kartArt->OnUseItem(dir == kSkill ? -1 : dir);
  if (dir == kSkill && player_data.charId == kQuillon && carEffect) carEffect->PlayQuillonThrow();
  PlaySound("Play_ThrowItem");
  SayIfSelf(ROLE_ATTACK);
}

void Rondel::OnSlowRot() {
  // A spin that slows and one that stops share the hit and the stars; only the slowing one adds
  // slowEffect.
  if (kartArt) kartArt->OnSlowRot(), kartArt->BeHitted();
  SayIfSelf(ROLE_HURT);
  if (carEffect) CarEffect::Play(carEffect->slowEffect), CarEffect::Play(carEffect->starEffect);
  PlaySound("Play_Item_slip");
}

void Rondel::OnStopRot() {
  if (kartArt) kartArt->OnStopRot(), kartArt->BeHitted();
  SayIfSelf(ROLE_HURT);
  if (carEffect) CarEffect::Play(carEffect->starEffect);
  PlaySound("Play_car_burnt");
}

void Rondel::OnEnterScreenCover(int cast_id) {
  // Paint covers the screen, so it concerns only the kart that this screen follows. cast_id tells
  // the camera who threw it.
  if (!IsSelf()) return;
  PlaySound("Play_Item_SprayPaint_attacking");
  if (camMgr) camMgr->StartPlayScreenCover(cast_id);
}

// ---- jumps, combos, coming back ----

void Rondel::OnNitroJumpStart(int jpn_type) {
  if (carEffect) CarEffect::Play(carEffect->nitroJumpEffect);
  PlaySound("Play_Jump_Great");
  if (kartArt) kartArt->OnNitroJump(jpn_type);
  SayIfSelf(ROLE_CHEER);
}

void Rondel::OnCombo(RzComboType type) {
  // Each comparison adds 0 or 1, so a call raises at most one of the three counters, and other
  // reasons raise none.
  kartNitroPassSlow += type == RzComboType::CT_NitroPassSlow;
  kartSkillSecInDrift += type == RzComboType::CT_SkillSecInDrift;
  kartSkillInDrift += type == RzComboType::CT_SkillInDrift;
}

void Rondel::ShowCombo(const VisCombo& combo) {
  if (!IsSelf()) return;
  if (RaceDisplay* hud = CachedUIManager()) hud->ShowCombo(combo.count, combo.reason);
  OnCombo(combo.reason);
  static constexpr const char* sounds[] = {
      "Play_ui_combo_01", "Play_ui_combo_02", "Play_ui_combo_03", "Play_ui_combo_04", "Play_ui_combo_05",
      "Play_ui_combo_06", "Play_ui_combo_07", "Play_ui_combo_08", "Play_ui_combo_09", "Play_ui_combo_10"};
  // The pitch climbs with the count and stays at the last sound: 1 plays the first, 10 the tenth,
  // and 12 the tenth again. The test for 1 must come before the cast, since a negative count would
  // turn into a huge one and play the last sound.
  if (combo.count >= 1) PlaySound(sounds[std::min<size_t>(static_cast<size_t>(combo.count), std::size(sounds)) - 1]);
}

// Comes in two phases. Gone silences the engine and prepares HUD and camera; Back starts the
// engine again and shows the return. Other values are ignored, before the engine loop is touched.
void Rondel::OnRespawn(int phase) {
  bool isBack = phase == VisRespawn::Back;
  if (!isBack && phase != VisRespawn::Gone) return;
  SetLoop(Loop::Engine, isBack);
  // The device's camera, which shows a race on a table, goes nowhere.
  const bool isFollowed = IsSelf() && camMgr && camMgr->Owner().ActiveInHierarchy();
  RaceDisplay* hud = IsSelf() ? CachedUIManager() : nullptr;
  if (!isBack && hud) hud->ShowStanding();
  if (!isBack && isFollowed) {
    // The camera gets its follow target as the fade is set, and the fade depends on the same
    // condition: where no kart camera is active, only the standing is shown.
    camMgr->UpdateFollowTarget_First();
    if (hud) hud->SetFulScreenFade(true);
  }
  if (!isBack) return;
  if (carEffect) carEffect->PlayReborn();
  PlaySound("Play_ReBorn");
  // Counted on the return only, so the two phases of one respawn make one.
  ++i_respawnNum;
}
