// The race as it is shown: where race states, HUD, karts, cameras and the things of the course meet.
#pragma once

#include <fstream>
#include <map>
#include <span>
#include <string_view>
#include <vector>

#include "engine/Event.h"
#include "engine/SceneObject.h"
#include "engine/Value.h"
#include "record/SkillObjectData.h"
#include "record/VisualRecord.h"
#include "setup/RankRows.h"

class AnimatorManager;
class ArtSceneCameraSuper;
class BatchManager;
class CameraManager;
class CGhost;
class Rondel;
class ShadowManager;
class UIManager;

// All that begins anew with every race.
struct RzRaceShown {
  // Handed over by the race scene while it is built.
  engine::Ref<engine::Transform> MainPlayerRealTransform, CameraHook;
  engine::Ref<CameraManager> CarCamera;
  engine::Ref<ArtSceneCameraSuper> artSceneCamera;
  engine::Ref<AnimatorManager> MainPlayeranimMgr;
  engine::Ref<UIManager> InGameUIManager;
  engine::Ref<ShadowManager> shadowMgr;
  std::vector<engine::Ref<engine::Transform>> allStartTransforms;  // the starting grid

  engine::Ref<Rondel> main_player;
  engine::Ref<CGhost> ghost;
  std::vector<engine::Ref<Rondel>> allVisKarts;  // by player index; null: a kart that cannot be shown

  float firstPlayerLapPos = 0;  // metres that the leader has come
  bool isSceneValid = true;     // records are shown only while it is
  bool show_ghost_kart = true;  // false: karts that play a recording are kept out of sight
  bool isNetWeak = false;

  // The ranking of the finished race.
  std::vector<OwnerResultData> rankArray;
  std::vector<OwnerTeamData> team0Data, team1Data;
  bool isTeamMatch = false;
};

class RzVWorld : public RzRaceShown {
 public:
  static RzVWorld& Instance();

  engine::Ref<BatchManager> BatchMgr;
  engine::Ref<engine::Transform> GhostPlayer;
  // Of the last match over the internet, until the next one.
  std::vector<NewMatchRankPlayerData> playerDatas;
  bool isTeam0Win = false;

  // ---- karts ----
  // `startPos` is a slot of the grid; -1: the last one. Takes the kart that was loaded with the course, or makes one.
  void AddVisKart(int playerIdx, const RzPlayerData& data, bool isMainPlayer, bool isAIPlayer, int startPos,
                  bool isGhost);
  void AddVisGhost(const RzPlayerData& data, int startPos);
  const std::vector<engine::Ref<Rondel>>& AllKartInGame() const { return allVisKarts; }
  Rondel* GetKart(int idx) const;
  // The index of the kart that this screen follows; -1 while there is none.
  int GetLocalIdx() const;
  bool IsSelf(int playerIdx) const { return playerIdx == GetLocalIdx(); }

  // ---- the simulation's records ----
  void ParseVisData(std::span<const uint8_t> buffer);
  float Logic_fps_factor() const { return shown_.logic_fps_factor; }
  const std::vector<uint8_t>& ToolboxStates() const { return shown_.toolboxes; }
  const std::vector<uint8_t>& CoinStates() const { return shown_.coins; }
  const std::vector<uint8_t>& CheckPointStates() const { return shown_.checkpoints; }
  const std::vector<VisDynamicObject>& dynamicPathObjects() const { return shown_.pathObjects; }
  const std::vector<VisDynamicObject>& dynamicRotationObjects() const { return shown_.rotatingObjects; }
  // By their keys, which are never used twice. An object that the last record did not list has `valid` false, and
  // whoever shows it removes it.
  std::map<int32_t, SkillObjectData, std::less<>, engine::Recycler<std::pair<const int32_t, SkillObjectData>>>
      skillObjects;
  engine::Event<> EventSkillObjectUpdate;

  // ---- what happens ----
  void OnFinishRace();
  void HandleToolHitEvent(const VisToolHit& hit);
  static engine::Routine DelayHandleToolHitEvent(float seconds, VisToolHit hit);
  void PlayCelebrateAnim(int ownerKartId);
  // The scene with the result begins: from now on records are ignored.
  void OnSwitchScene();
  void Reset();

  // ---- cameras ----
  void EnableArtSceneCamera();
  void EnableCarCamera();
  void EnableArtSceneCamera_StartPath();

  // ---- results; rows that name no racer or no rank are left out ----
  // Index, rank, time and whether he has finished, for each kart.
  static std::vector<OwnerResultData> ResultsOf(const std::vector<engine::Ref<Rondel>>& kartData);
  void MakeRankArray(const std::vector<engine::Ref<Rondel>>& kartData);
  void MakeRankArray(const std::vector<OwnerResultData>& lanResult);
  void MakeRankArray(const engine::Value& matchResult);
  void MakeTeamRankArray(const engine::Value& teamResult);
  void MakeTeamScoreArray(const engine::Value& teamResult);
  void MakeNewMatchResult(const engine::Value& matchResult);
  void MakeNewTeamMatchResult(const engine::Value& teamMatchResult);
  static bool CheckIsFriend(const std::string& uid);

  // ---- the simulation's own log, kept when the race asks for it ----
  void StartLibDebugLog();
  void WriteLogToFile(std::string_view text);
  void FinishLibDebugLog() { log_fs.close(); }

 private:
  Rondel* TakeKart(int playerIdx, const RzPlayerData& data, engine::Transform& slot);
  void SetUpMainPlayer(Rondel& kart);
  void ShowKarts(const VisualRecord& record);
  void ShowEvent(const VisEvent& event);
  void ShowSkillObjects();
  void SwitchCameras(bool toCar);
  std::vector<OwnerResultData> Ranked(std::vector<OwnerResultData> rows, size_t places = 0) const;

  VisualRecord shown_, next_;
  int races_ = 0;  // races ended so far: tells whether an event's handler has ended this one
  std::ofstream log_fs;
};
