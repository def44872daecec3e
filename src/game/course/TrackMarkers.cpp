/*
 * Helps builders place the marks of a level and describes them to the engine. A gate can be moved
 * to the road and turned to the next gate, as two separate operations. A start place checks itself
 * against its gate and the gates that follow; the answer depends on where those gates look, so
 * they have to be turned first. The respawn trigger stands apart and notes a place when the
 * player's kart touches it.
 */
#include "course/TrackMarkers.h"

#include "engine/Surfaces.h"
#include "kart/Rondel.h"

using namespace engine;

void WayPoint::StickToRoad(bool setup) {
  std::optional<SurfaceHit> road;
  // Tries the six directions of the world's axes, not the gate's own, so its present rotation
  // plays no part. The shortest hit wins; without any the gate stays where it is.
  for (Vector3 way : {-kUp, kUp, -kRight, kRight, -kForward, kForward}) {
    auto hit = CastRay({GetTransform().Position(), way}, 1u << kLayerRoad);
    if (hit && (!road || hit->distance < road->distance)) road = hit;
  }
  if (!road) return;
  // Stays 0.1 off the surface along its normal: above a level road at height 5 the gate ends at
  // 5.1.
  GetTransform().SetPosition(road->point + road->normal * 0.1f);
  // The turn from the gate's up to the road's normal is given in world directions, so it has to
  // stand to the left of the present rotation. It tilts the gate and otherwise keeps its heading.
  if (setup)
    GetTransform().SetRotation(Quaternion::FromTo(GetTransform().Up(), road->normal) * GetTransform().Rotation());
}

// Looks at the first entry alone, so forks have no say. Without one the gate keeps its rotation.
void WayPoint::PointToNext() {
  if (!next.empty() && next[0]) GetTransform().LookAt(next[0]->Position(), GetTransform().Up());
}

bool SpawnPoint::is_valid() const {
  const Transform* parent = GetTransform().Parent();
  const auto* gate = parent ? parent->GetComponent<WayPoint>() : nullptr;
  // The sign of the projection on a gate's forward tells the side, and the plane itself counts as
  // beyond. With the gate at 0 and the next at 50 along the same line, a place at 20 gives 20 and
  // -30 and is valid; one at 50 gives 50 and 0 and is not.
  auto isBeyond = [&](const Transform& node) {
    return Dot(GetTransform().Position() - node.Position(), node.Forward()) >= 0;
  };
  // The place must not be beyond any of the next gates, forks included. Empty entries are passed
  // over, and with no next gate its own gate decides alone.
  return gate && isBeyond(*parent) &&
         std::none_of(gate->next.begin(), gate->next.end(), [&](const auto& node) { return node && isBeyond(*node); });
}

void RespawnTrigger::OnTriggerEnter(Collider& other) {
  const auto* kart = other.Owner().GetComponentInParent<Rondel>();
  if (!kart || !kart->IsSelf()) return;
  // Squared lengths have the same order as lengths, so no root is needed. An empty entry counts as
  // infinitely far and loses to any real place.
  auto away = [&](const auto& place) {
    return place ? (place->Position() - other.GetTransform().Position()).LengthSquared() : INFINITY;
  };
  auto found = std::min_element(respawn_points.begin(), respawn_points.end(),
                                [&](const auto& a, const auto& b) { return away(a) < away(b); });
  // An empty list clears what an earlier touch noted. Of places equally near, the one listed first
  // is taken.
  nearest = found == respawn_points.end() ? nullptr : found->Get();
}

static void DescribeTrackMarkers() {
  using W = WayPoint;
  Describe<W>("WayPoint", "Component")
      .Field("id", &W::id)
      .Field("forkId", &W::forkId)
      .Field("isTouched", &W::isTouched)
      .Field("mat_jump_up_adjust_time", &W::mat_jump_up_adjust_time)
      .Field("mat_jump_adjust_time", &W::mat_jump_adjust_time)
      .Field("gravity", &W::gravity)
      .Field("min_jump_nitro_speed", &W::min_jump_nitro_speed)
      .Field("next", &W::next)
      .Field("Show_Plane", &W::Show_Plane)
      .Field("IsStart", &W::IsStart)
      .Field("IsEnd", &W::IsEnd)
      .Field("IsForkRoad", &W::IsForkRoad)
      .Field("IsRespawn", &W::IsRespawn)
      .Field("LeftSize", &W::LeftSize)
      .Field("RightSize", &W::RightSize)
      .Field("UpSize", &W::UpSize)
      .Field("DownSize", &W::DownSize)
      .Field("showTrack", &W::showTrack)
      .Field("TrackRightVec", &W::TrackRightVec)
      .Field("TrackOffset1", &W::TrackOffset1)
      .Field("TrackOffset2", &W::TrackOffset2)
      .Field("TrackOffset3", &W::TrackOffset3)
      .Field("TrackOffset4", &W::TrackOffset4)
      .Field("TrackPolice", &W::TrackPolice)
      .Field("TrackHeight1", &W::TrackHeight1)
      .Field("TrackHeight2", &W::TrackHeight2)
      .Field("TrackHeight3", &W::TrackHeight3)
      .Field("TrackHeight4", &W::TrackHeight4)
      .Field("TrackHeightPolice", &W::TrackHeightPolice)
      .Field("TrackDriftStart", &W::TrackDriftStart)
      .Field("TrackDriftEnd", &W::TrackDriftEnd)
      .Field("ReverseAng", &W::ReverseAng)
      .Field("TrackDistance", &W::TrackDistance)
      .Field("TrackDistanceNormal", &W::TrackDistanceNormal)
      .Operation("StickToRoad", &W::StickToRoad)
      .Operation("PointToNext", &W::PointToNext);
  Describe<SpawnPoint>("SpawnPoint", "Component").Property("is_valid", &SpawnPoint::is_valid);
  Describe<RespawnPoint>("RespawnPoint", "Component");
  Describe<RespawnTrigger>("RespawnTrigger", "Component")
      .Field("respawn_points", &RespawnTrigger::respawn_points)
      .Field("nearest", &RespawnTrigger::nearest);
}
static const Description kTrackMarkerTypes(&DescribeTrackMarkers);
