// Takes a visual record of the simulation into the kart: its numbers first, then its events.
#include "engine/Time.h"
#include "kart/CarEffect.h"
#include "kart/KartInGame.h"
#include "kart/RaceDisplay.h"
#include "kart/Rondel.h"
#include "platform/ARFunction.h"
#include "setup/RzData.h"

using namespace engine;

static void Place(Transform& node, Vector3 position, Quaternion rotation) {
  node.SetPosition(position);
  node.SetRotation(rotation);
}

// The plain numbers are copied before the helpers run, and the events come after both, so a
// handler that reads the kart's members finds the values of this record and not of the one before.
void Rondel::ParseVisData(const VisKart& record) {
  kart_status = record.kart_status;
  isReplayKart_ = record.is_replay_kart;
  kart_steer = record.kart_steer;
  kart_ctrl = record.kart_ctrl;
  cur_speed_kmh = record.cur_speed_kmh;
  real_speed_vec = record.real_speed_vec;
  jump_height = record.jump_height;
  cur_lap = record.cur_lap;
  cur_wp = record.cur_wp;
  TakePoses(record);
  RecordLapTime(record);
  TakeLapAndRank(record);
  TakeItemsAndScores(record);
  TakeWheels(record);
  // This reference sits on the stack and turns false once the kart is destroyed. It has to be
  // asked after each handler, because from then on even reading a member would touch freed memory.
  Ref<Rondel> self = this;
  for (const VisEvent& event : record.events) {
    HandleEvent(event);
    if (!self) return;  // a handler may end the race, and destroy the kart
  }
  // Race time and HUD belong to the local kart alone. They are served last, so that whatever the
  // handlers changed in the members is shown as well.
  if (!IsSelf()) return;
  UpdateRaceTime(record);
  TellHud(record);
}

void Rondel::TakePoses(const VisKart& record) {
  const bool isOnTable = Race().iGameSubType == RzInGameSubType::IGST_AR;
  // On the AR table a position is first scaled and then moved to the scanned place: with a scale
  // of 0.1 and a place at x = 1, x = 10 becomes 2. Rotations need no such change.
  auto shown = [&](Vector3 place) { return isOnTable ? place * arScale + ARFunction::scanPos : place; };
  Vector3 real = shown(record.realPose.position);
  if (rondel_parent) Place(rondel_parent->GetTransform(), shown(record.logicPose.position), record.logicPose.rotation);
  GetTransform().SetLocalEulerAngles({0, record.visualYaw, 0});
  if (real_transform) Place(*real_transform, real, record.realPose.rotation);
  if (!policeKartRoot) return;
  // The disguise follows the kart with a delay.
  Transform& follower = policeKartRoot->GetTransform();
  // The time step is the share of the gap that is closed: in a frame of 0.02 s a gap of 5 m
  // shrinks by 0.1 m.
  Place(follower, Lerp(follower.Position(), real, Time::deltaTime),
        Slerp(follower.Rotation(), record.realPose.rotation, Time::deltaTime));
}

void Rondel::TakeLapAndRank(const VisKart& record) {
  if (record.kartRank != kartRank) {
    // Listeners get the old and the new rank, and the member still holds the old one while they
    // run.
    EventRankChange.Raise(kartRank, record.kartRank, player_idx);
    kartRank = record.kartRank;
  }
  kartFloatLap = record.kartFloatLap;
  kartFloatLapDistance = record.kartFloatLapDistance;
}

void Rondel::TakeItemsAndScores(const VisKart& record) {
  kartToolResetReason = record.kartToolResetReason;
  kartToolId = record.kartToolId;
  kartToolNum = record.kartToolNum;
  kartToolRollTimer = record.kartToolRollTimer;
  kartSpeedAccumDisplay = record.kartSpeedAccumDisplay;
  beginEngineValue = record.beginEngineValue;
  reverseRunFlag = record.reverseRunFlag == 1;
  itemCoinNum = record.itemCoinNum;
  roadCoinNum = record.roadCoinNum;
  kartDriftScore = record.kartDriftScore;
  // This must come before the section score is overwritten below, as it looks for the fall from a
  // positive score to zero: 120 followed by 0 plays the sound, 0 followed by 0 does not.
  if (record.kartDriftScoreSection == 0 && kartDriftScoreSection > 0 &&
      Race().singleGameMode == RzSingleGameMode::SubMode_Drift)
    PlaySound("Play_ui_drift_score");
  kartDriftScoreSection = record.kartDriftScoreSection;
  kartSkerLevel = record.kartSkerLevel;
  kartSkerNextValue = record.kartSkerNextValue;
  kartSkeCurValue = record.kartSkeCurValue;
  kartCheckPointScore = record.kartCheckPointScore;
  specialSkillFlag = record.specialSkillFlag;
  // Screen, HUD and drift effect are switched when the state changes, not with every record.
  if (record.isInPelhamNightmare != isInPelhamNightmare) {
    isInPelhamNightmare = record.isInPelhamNightmare;
    if (camMgr) {
      camMgr->SetPelhamScreenEffect(isInPelhamNightmare);
      if (RaceDisplay* hud = CachedUIManager()) hud->SetInPelhamNightmare(isInPelhamNightmare);
    }
    if (carEffect) carEffect->ReplaceDriftEffectByPelham(isInPelhamNightmare);
  }
  if (!record.hasResult) return;
  // These two values are kept by the kart itself. The assignment below replaces the whole result,
  // so they are saved and put back.
  int ahead = ingame_result.ahead_distance, checkpoints = ingame_result.checkpoint_num;
  ingame_result = record.result;
  ingame_result.ahead_distance = ahead;
  ingame_result.checkpoint_num = checkpoints;
  kartMaxCombo = ingame_result.max_combo;
}

void Rondel::TakeWheels(const VisKart& record) {
  for (size_t i = 0; i < WP_NUM; ++i) {
    const VisWheel& wheel = record.wheels[i];
    if (kartArt)
      kartArt->SetWheelTransform(static_cast<int>(i), wheel.suspension, wheel.steer, wheel.spin,
                                 kartArt->origin_wheel_y[i]);
    wheels_flag[i] = wheel.flags;
    wheels_down_pos[i] = wheel.contact;
    wheels_down_normal[i] = wheel.normal;
  }
  // The shadow needs the contacts of all wheels, so it waits until the loop has filled them in.
  if (kartArt) kartArt->SetWheelPosForShadow(wheels_down_pos);
}

void Rondel::TellHud(const VisKart& record) {
  // The state is set before the HUD is looked up, so it stays current even when there is no HUD.
  checkPointNumState.SetValue(kartCheckPointScore);
  RaceDisplay* hud = CachedUIManager();
  if (!hud) return;
  hud->UpdateDriftScore(static_cast<int>(kartDriftScore), static_cast<int>(kartDriftScoreSection), kartSkerLevel,
                        kartSkeCurValue, kartSkerNextValue);
  hud->UpdateCheckPointNum(kartCheckPointScore);
  hud->SetSpecialSkillState(specialSkillFlag);
  if (roleSkill)
    hud->SetRoleSkillData(record.skillStartTime, record.skillRechargeTime, record.skillInUseTime, record.skillClickTime,
                          record.skillCount, *roleSkill);
}

// Each case returns straight from its handler, and nothing may be added after the call that
// touches the kart, since the handler may have destroyed it. Types without a case are ignored.
void Rondel::HandleEvent(const VisEvent& event) {
  using enum VisEvtType;
  switch (event.type) {
    case VKE_START_NITRO: return OnNitroStart(event.As<VisStartNitro>().kind, event.As<VisStartNitro>().seconds);
    case VKE_CRASH_WALL: return HandleCrash(event.As<VisCrash>());
    // One handler serves three uses, told apart by the number: 1 for an item, -1 for an item used
    // backwards, 2 for the role skill.
    case VKE_USE_ITEM: return OnUseItem(1);
    case VKE_USE_ITEM_BACK: return OnUseItem(-1);
    case VKE_USE_ROLE_SKILL: return OnUseItem(2);
    case VKE_SLOW_ROT: return OnSlowRot();
    case VKE_STOP_ROT: return OnStopRot();
    case VKE_SCREEN_COVER: return OnEnterScreenCover(event.As<VisScreenCover>().caster);
    case VKE_NITRO_JUMP: return OnNitroJumpStart(event.As<VisNitroJump>().flags);
    case VKE_TOOL_EVENT: {
      const auto& tool = event.As<VisToolEvent>();
      return HandleToolEvent(tool.type, tool.state, tool.data1, tool.data2);
    }
    case VKE_RESPAWN_EVENT: return OnRespawn(event.As<VisRespawn>().phase);
    case VKE_COMBO: return ShowCombo(event.As<VisCombo>());
    default: return;
  }
}
