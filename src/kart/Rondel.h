// A kart of a race as the player sees it. It has no look of its own yet: it stands where the simulation says, and keeps
// what others ask of it.
#pragma once

#include <string>

#include "engine/SceneObject.h"
#include "race/RzPlayerData.h"
#include "race/VisualRecord.h"

class AnimatorManager;
class CameraManager;

class Rondel : public engine::Component {
 public:
  // ---- who it is; the race sets it ----
  RzPlayerData player_data;
  std::string kart_name;
  int player_idx = 0;
  uint8_t team_id = RzPlayerData::kNoTeam;
  bool IsAIPlayer = false, isGhostPlayer = false;
  engine::Ref<engine::SceneObject> rondel_parent;  // its slot of the starting grid, which carries it
  // The local kart's only.
  engine::Ref<engine::Transform> real_transform, cam_hook;
  engine::Ref<CameraManager> camMgr;
  engine::Ref<AnimatorManager> animMgr;

  // ---- how it stands; out of the last visual record ----
  int kartRank = -1;  // from 1 on
  int cur_lap = 0;    // laps completed
  float kartFloatLapDistance = 0;
  uint32_t kart_status = 0;  // of KartStatus
  RzKartResult ingame_result;

  int CurLap() const { return cur_lap; }
  bool IsReplayKart() const { return isReplayKart_; }
  bool IsSelf() const;
  void ParseVisData(const VisKart& record);

  // ---- what the race asks of it ----
  void UpdateKartArt(const RzPlayerData& data);
  void StartUpdate() {}
  void ProcessAllEffectPlayer() {}
  void InitSelfKart() {}
  void ConfigCarEffect(const RzPlayerData& data) {}
  void GenerateShadow() {}
  void SetGhostColor() {}
  void OnStartRace() {}
  void OnSelfFinishRace() { kart_status = 0; }
  void OnHandleGameFinish() {}
  void OnGameExit() {}
  void PlayCelebrateAnim() {}
  void PlaySound(const std::string& eventName);

 private:
  bool isReplayKart_ = false;
};
