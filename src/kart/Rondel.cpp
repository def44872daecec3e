/*
 * Holds what the simulation last said about one kart and answers questions from it. ParseVisData
 * copies each visual record into the fields, places the transforms that are set and passes lap
 * times on to MainGameManager; the tool, distance and status checks then read those fields, so
 * their answers are as old as the last record. Questions about wheels and steering go to kartArt
 * and fall back to fixed values or nothing while it is unset. Whether this is the local kart is
 * decided by comparing with RzVWorld's main_player, which limits sounds and the total race time to
 * that kart.
 */
#include "kart/Rondel.h"

#include "engine/Sound.h"
#include "kart/CarEffect.h"
#include "kart/KartInGame.h"
#include "race/MainGameManager.h"
#include "race/RzData.h"
#include "race/RzGame.h"
#include "race/RzVWorld.h"

using namespace engine;

// ---- questions ----

static const RzInGameData& Race() { return RzData::Instance().ingameData; }

bool Rondel::IsSelf() const { return RzVWorld::Instance().main_player == this; }

UIManager* Rondel::CachedUIManager() const { return RzVWorld::Instance().InGameUIManager; }

float Rondel::WheelWidth() const { return kartArt ? kartArt->wheelWidth : 1; }

int Rondel::GetWheelState() const { return kartArt ? kartArt->kartWheelState : 1; }

float Rondel::Turn(float straight) const {
  if (!kartArt) return 0;
  float turn = kartArt->KartTurn();
  // While drifting, the drift's side outweighs the steering: for a turn from -1 to 1 a right drift
  // gives 0.2 to 1 and a left one -1 to -0.2, so countersteering never changes the sign.
  // `straight` scales the turn only outside of drifts.
  if (CheckTurnStatus(TS_DRIFT_RIGHT)) return turn * 0.4f + 0.6f;
  if (CheckTurnStatus(TS_DRIFT_LEFT)) return turn * 0.4f - 0.6f;
  return turn * straight;
}

bool Rondel::CheckOnJumpMaterial() const {
  return std::any_of(wheels_flag.begin(), wheels_flag.end(), [](uint8_t flags) { return (flags & WF_OnJPN) != 0; });
}

// Below its wheel, on the road.
std::optional<Vector3> Rondel::GetBackWheelPos(RzWheelPos wheel) const {
  if (wheel < 0 || wheel >= WP_NUM || !kartArt) return {};
  auto place = kartArt->GetBackWheelPos(wheel);
  if (!place) return {};
  // Only the height is replaced, and in the kart's own space, so that on a slope the point moves
  // along the kart's up axis and not the world's.
  Vector3 local = GetTransform().InverseTransformPoint(*place);
  local.y = wheels_down_pos[wheel].y;
  return GetTransform().TransformPoint(local);
}

std::optional<Vector3> Rondel::GetBackWheelNormal(RzWheelPos wheel) const {
  if (wheel < 0 || wheel >= WP_NUM) return {};
  return wheels_down_normal[wheel];
}

bool Rondel::CheckHasTool() const { return Race().inGameMode == RzInGameMode::IGM_Item && kartToolId > 0; }

bool Rondel::CheckGetSpeedNitro() const {
  // The division drops the remainder, so a whole block of kItemIdStep ids counts as this tool.
  return Race().inGameMode == RzInGameMode::IGM_Speed && kartToolId / kItemIdStep == TET_TOOL3_NITRO;
}

bool Rondel::CheckUseSpeedNitro() const { return Race().inGameMode == RzInGameMode::IGM_Speed && kartToolId == 0; }

bool Rondel::IsShowHeadInfo() const {
  const Rondel* self = RzVWorld::Instance().main_player;
  if (!self || self == this) return false;
  float ahead = kartFloatLapDistance - self->kartFloatLapDistance;
  // With the local kart at 100, karts from 110 to 150 and those between 75 and 100 show it; a kart
  // less than 10 ahead, or exactly level, does not.
  return (ahead >= 10 && ahead <= 50) || (ahead > -25 && ahead < 0);
}

int Rondel::GetWheelPosByName(const std::string& name) {
  for (int wheel = 0; wheel < WP_NUM; ++wheel)
    if (name.ends_with(KartDynamicBase::kWheelEnds[static_cast<size_t>(wheel)])) return wheel;
  // An unmatched name gives the same answer as wheel 0, so callers can't tell the two apart.
  return 0;
}

// ---- putting it together ----

void Rondel::UpdateKartArt(const RzPlayerData& data) {
  data.CopyTo(player_data);
  kart_name = data.playerName;
}

void Rondel::StartUpdate() { canDoUpdate = true; }
void Rondel::InitSelfKart() {}
void Rondel::ProcessAllEffectPlayer() {}
void Rondel::ConfigCarEffect(const RzPlayerData&) {}
void Rondel::GenerateShadow() {}

void Rondel::Awake() {}
void Rondel::Start() {}
void Rondel::Update() {}
void Rondel::LateUpdate() {}
void Rondel::OnDestroy() {}

// ---- records ----

void Rondel::ParseVisData(const VisKart& record) {
  kart_status = record.kart_status;
  kart_ctrl = record.kart_ctrl;
  kart_steer = record.kart_steer;
  cur_speed_kmh = record.cur_speed_kmh;
  isReplayKart_ = record.is_replay_kart;
  cur_lap = record.cur_lap;
  kartRank = record.kartRank;
  kartFloatLapDistance = record.kartFloatLapDistance;
  kartToolId = record.kartToolId;
  kartToolNum = record.kartToolNum;
  auto place = [](Transform& node, const VisPose& pose) {
    node.SetPosition(pose.position);
    node.SetRotation(pose.rotation);
  };
  if (rondel_parent) place(rondel_parent->GetTransform(), record.logicPose);
  if (real_transform) place(*real_transform, record.realPose);

  // The first record of a lap tells the time of the one before.
  MainGameManager& laps = MainGameManager::Instance();
  // With cur_lap 2, lapTime 0 and lastLapTime 61000, lap 1 gets 61000. During lap 0 there is no
  // lap before, so even a time of 0 goes to lap 0.
  if (record.lapTime != 0 || cur_lap < 1)
    laps.RecordSingleLapScore(player_idx, record.lapTime, cur_lap);
  else
    laps.RecordSingleLapScore(player_idx, record.lastLapTime, cur_lap - 1);
  if (record.hasResult) {
    // These two are kept over the assignment, which would otherwise replace them with the record's
    // values.
    int ahead = ingame_result.ahead_distance, checkpoints = ingame_result.checkpoint_num;
    ingame_result = record.result;
    ingame_result.ahead_distance = ahead;
    ingame_result.checkpoint_num = checkpoints;
  }
  if (IsSelf()) laps.UpdateAllLapTime(player_idx, cur_lap, record.raceTime);
}

// ---- sounds, start and finish ----

void Rondel::PlaySound(const std::string& eventName) {
  if (IsSelf()) Sound::PostEvent(eventName, &Owner());
}
void Rondel::OnStartRace() {}
// Holds until the next ParseVisData, which sets kart_status from the record again.
void Rondel::OnSelfFinishRace() { kart_status = 0; }
void Rondel::OnHandleGameFinish() {}
void Rondel::OnGameExit() {}
void Rondel::PlayCelebrateAnim() {}
void Rondel::StartEngineSound() {}
void Rondel::SetKartEngineHumState(bool) {}
void Rondel::PlayBrakeSound(bool) {}
void Rondel::PlayGetToolEffect() {}
void Rondel::DoTeleport() {}
void Rondel::DoShutdown() {}
void Rondel::AddTutorialTool(int) {}
void Rondel::PutBomb(SceneObject*) {}
void Rondel::SetTyreEffect(bool, bool) {}
void Rondel::RestoreEffectGroup() {}
void Rondel::WheelRotAnimation(float, float) {}
void Rondel::ChangeToTransparent(float) {}
void Rondel::ChangeToNormal() {}
void Rondel::ChangeColor(Color, float, float) {}
void Rondel::DisableRecieveShadow() {}
void Rondel::DisableRealShadow() {}

static void DescribeRondel() { Describe<Rondel>("Rondel", "Component"); }
static const Description rondelType(&DescribeRondel);
