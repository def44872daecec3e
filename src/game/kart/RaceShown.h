// Who races, and what the scene of the race has. race/RzVWorld fills it in; whatever shows the race looks here.
#pragma once

#include <map>
#include <vector>

#include "engine/Event.h"
#include "engine/Recycling.h"
#include "engine/SceneObject.h"
#include "record/SkillObjectData.h"
#include "record/VisualRecord.h"
#include "setup/RankRows.h"

class AnimatorManager;
class ArtSceneCameraSuper;
class BatchManager;
class CameraManager;
class CGhost;
class RaceDisplay;
class Rondel;
class ShadowManager;

// All that begins anew with every race.
struct RzRaceShown {
  // Handed over by the race scene while it is built.
  engine::Ref<engine::Transform> MainPlayerRealTransform, CameraHook;
  engine::Ref<CameraManager> CarCamera;
  engine::Ref<ArtSceneCameraSuper> artSceneCamera;
  engine::Ref<AnimatorManager> MainPlayeranimMgr;  // on the HUD's object
  engine::Ref<RaceDisplay> InGameUIManager;        // of this race; UIManager::Instance() may be that of the podium
  engine::Ref<ShadowManager> shadowMgr;
  engine::Ref<BatchManager> BatchMgr;
  std::vector<engine::Ref<engine::Transform>> allStartTransforms;  // the starting grid

  engine::Ref<Rondel> main_player;
  engine::Ref<CGhost> ghost;
  std::vector<engine::Ref<Rondel>> allVisKarts;  // by player index; null: a kart that cannot be shown
  const std::vector<engine::Ref<Rondel>>& AllKartInGame() const { return allVisKarts; }
  Rondel* GetKart(int idx) const;
  Rondel* GetVisKart(int playerIdx) const { return GetKart(playerIdx); }
  // The index of the kart that this screen follows; -1 while there is none.
  int GetLocalIdx() const;
  bool IsSelf(int playerIdx) const { return playerIdx == GetLocalIdx(); }

  float firstPlayerLapPos = 0;  // metres that the leader has come
  bool isSceneValid = true;     // records are shown only while it is
  bool show_ghost_kart = true;  // false: karts that play a recording are kept out of sight
  bool isNetWeak = false;

  VisualRecord lastRecord;  // of the simulation
  float Logic_fps_factor() const { return lastRecord.logic_fps_factor; }
  const std::vector<uint8_t>& ToolboxStates() const { return lastRecord.toolboxes; }
  const std::vector<uint8_t>& CoinStates() const { return lastRecord.coins; }
  const std::vector<uint8_t>& CheckPointStates() const { return lastRecord.checkpoints; }
  const std::vector<DynamicObjectData>& dynamicPathObjects() const { return lastRecord.pathObjects; }
  const std::vector<DynamicObjectData>& dynamicRotationObjects() const { return lastRecord.rotatingObjects; }

  // By their keys, which are never used twice. An object that the last record did not list has `valid` false, and
  // whoever shows it removes it.
  std::map<int32_t, SkillObjectData, std::less<>, engine::Recycler<std::pair<const int32_t, SkillObjectData>>>
      skillObjects;
  engine::Event<> EventSkillObjectUpdate;

  // Which camera shows the race; camera/ArtSceneCameraSuper.cpp has these.
  void EnableArtSceneCamera();
  void EnableCarCamera();
  void EnableArtSceneCamera_StartPath();

  // The ranking of the finished race.
  std::vector<OwnerResultData> rankArray;
  std::vector<OwnerTeamData> team0Data, team1Data;
  bool isTeamMatch = false;
};

// As Race() is the race that was set up, this is the one that is seen.
RzRaceShown& ShownRace();
