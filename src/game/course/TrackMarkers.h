// Marks from which course builders make a level: its way from gate to gate, where karts start, and where they are put
// back. Races read the level instead.
#pragma once

#include <vector>

#include "engine/Collider.h"

// A gate of the way.
class WayPoint : public engine::Component {
 public:
  int16_t id = 0, forkId = 0;
  bool isTouched = false;
  float mat_jump_up_adjust_time = 0.5f, mat_jump_adjust_time = 0.2f, gravity = 10, min_jump_nitro_speed = 60;
  std::vector<engine::Ref<engine::Transform>> next;  // the way's next gate, then those of forks
  bool Show_Plane = false, IsStart = false, IsEnd = false, IsForkRoad = false, IsRespawn = true;
  float LeftSize = 250, RightSize = 250, UpSize = 250, DownSize = 250;
  // Where computer drivers and the police pass the gate: metres along TrackRightVec, and up.
  bool showTrack = false;
  engine::Vector3 TrackRightVec;
  float TrackOffset1 = 0, TrackOffset2 = 0, TrackOffset3 = 0, TrackOffset4 = 0, TrackPolice = 0;
  float TrackHeight1 = 0, TrackHeight2 = 0, TrackHeight3 = 0, TrackHeight4 = 0, TrackHeightPolice = 0;
  bool TrackDriftStart = false, TrackDriftEnd = false;
  float ReverseAng = 180, TrackDistance = 0, TrackDistanceNormal = 0;

  // Moves the gate to the nearest road; with `setup` it also stands upright there.
  void StickToRoad(bool setup);
  void PointToNext();
};

// Where a kart starts; a child of its gate.
class SpawnPoint : public engine::Component {
 public:
  // Whether it lies between its gate and the next ones.
  bool is_valid() const;
};

class RespawnPoint : public engine::Component {};

// Notes which place is the nearest one for the player where he leaves the road. The simulation puts him back.
class RespawnTrigger : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Transform>> respawn_points;
  engine::Ref<engine::Transform> nearest;

  void OnTriggerEnter(engine::Collider& other) override;
};
