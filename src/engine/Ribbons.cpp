/*
 * Turns rows of points into strips of triangles, appended in world space to the mesh that live
 * renderers share. Lines and trails each fill one reused list of stations, then WriteStations sets
 * two corners for each station and joins neighbouring pairs. A trail gathers its points in
 * LateUpdate, and Write only reads them.
 */
#include "engine/Ribbons.h"

#include <algorithm>

#include "engine/Camera.h"
#include "engine/Time.h"
#include "engine/Types.h"

namespace engine {

void RibbonRenderer::WriteStations(const Camera& camera, Mesh& mesh, std::span<const Station> stations) const {
  if (stations.size() < 2) return;
  Vector3 eye = camera.GetTransform().Position();
  uint32_t normal = PackNormal(camera.GetTransform().Forward() * -1);
  // The mesh may already hold the triangles of other renderers, so indices count from its present
  // size.
  auto first = static_cast<uint32_t>(mesh.vertices.size());
  Vector3 side;
  size_t last = stations.size() - 1;
  // In a closed ribbon both ends take their direction from the same two neighbours, so the seam
  // has no kink. With five stations, 0 and 4 both use 3 and 1.
  bool closed = last > 1 && stations[0].position == stations[last].position;
  for (size_t i = 0; i <= last; ++i) {
    const Station& at = stations[i];
    Vector3 before = stations[i > 0 ? i - 1 : closed ? last - 1 : 0].position;
    Vector3 after = stations[i < last ? i + 1 : closed ? 1 : last].position;
    Vector3 along = after - before;
    // Where the ribbon points straight at the camera, it keeps the side of the station before.
    if (Vector3 across = Cross(along, flat ? kUp : eye - at.position); across.LengthSquared() > 1e-12f)
      side = across.Normalized();
    Vector3 half = side * (Lerp(startWidth, endWidth, at.part) * 0.5f);
    uint32_t color = Seen(Lerp(startColor, endColor, at.part));
    mesh.vertices.push_back({at.position - half, normal, color, {at.part, 0}});
    mesh.vertices.push_back({at.position + half, normal, color, {at.part, 1}});
    if (i == 0) continue;
    uint32_t pair = first + static_cast<uint32_t>(i) * 2;
    // Two triangles join this pair of corners to the one before: with `first` 0 and `i` 1 they are
    // 0, 1, 3 and 0, 3, 2.
    mesh.indices.insert(mesh.indices.end(), {pair - 2, pair - 1, pair + 1, pair - 2, pair + 1, pair});
  }
}

Bounds RibbonRenderer::Around(const Bounds& points) const {
  // The side can point any way, so half the greatest width is added along all axes.
  Vector3 margin = kOne * (std::max(startWidth, endWidth) * 0.5f);
  return {points.min - margin, points.max + margin};
}

// A list that is reused for every ribbon.
template <class Station>
static std::vector<Station>& Scratch() {
  // Lines and trails share this list, as their Station is the same type. Its content lasts only
  // until the next call.
  static auto& stations = *new std::vector<Station>;
  stations.clear();
  return stations;
}

// ---- lines ----

Bounds LineRenderer::WorldBounds() const {
  if (positions.empty()) return {GetTransform().Position(), GetTransform().Position()};
  Bounds bounds{Place(positions[0]), Place(positions[0])};
  for (Vector3 position : positions) bounds.Add(Place(position));
  return Around(bounds);
}

void LineRenderer::Write(const Camera& camera, Mesh& mesh) {
  // A loop repeats its first point as an extra station, which WriteStations recognises by its
  // equal position.
  size_t count = positions.size() + (loop && !positions.empty() ? 1 : 0);
  auto& stations = Scratch<Station>();
  for (size_t i = 0; i < count; ++i)
    stations.push_back({Place(positions[i % positions.size()]),
                        static_cast<float>(i) / static_cast<float>(std::max<size_t>(count - 1, 1))});
  WriteStations(camera, mesh, stations);
}

// ---- trails ----

void TrailRenderer::OnEnable() {
  RibbonRenderer::OnEnable();
  Clear();
}

void TrailRenderer::LateUpdate() {
  // Ageing comes before the check of `emitting`, so that a stopped trail still runs out.
  for (Place& place : places_) place.age += Time::deltaTime;
  std::erase_if(places_, [this](const Place& place) { return place.age >= time; });
  if (!emitting) return;
  Vector3 here = GetTransform().Position();
  // The last place always follows the object. It is left behind once it is `minDistance` away from the place before.
  bool stays = places_.size() < 2 || Distance(places_[places_.size() - 2].position, here) >= minDistance;
  // With `minDistance` 0.1 and steps of 0.04, the places become 0 and 0.04, then 0 and 0.08, then
  // 0, 0.08 and 0.12.
  if (stays)
    places_.push_back({here, 0});
  else
    places_.back() = {here, 0};
}

Bounds TrailRenderer::WorldBounds() const {
  Vector3 here = GetTransform().Position();
  Bounds bounds{here, here};
  for (const Place& place : places_) bounds.Add(place.position);
  return Around(bounds);
}

void TrailRenderer::Write(const Camera& camera, Mesh& mesh) {
  auto& stations = Scratch<Station>();
  // Goes from the newest place to the oldest, so the start width and colour are at the object. An
  // age of 0.5 with `time` 2 gives part 0.25.
  for (size_t i = places_.size(); i-- > 0;) stations.push_back({places_[i].position, places_[i].age / time});
  WriteStations(camera, mesh, stations);
}

void DescribeRibbons() {
  Describe<RibbonRenderer>("RibbonRenderer", "LiveRenderer")
      .Field("startWidth", &RibbonRenderer::startWidth)
      .Field("endWidth", &RibbonRenderer::endWidth)
      .Field("startColor", &RibbonRenderer::startColor)
      .Field("endColor", &RibbonRenderer::endColor)
      .Field("flat", &RibbonRenderer::flat);
  Describe<LineRenderer>("LineRenderer", "RibbonRenderer")
      .Field("positions", &LineRenderer::positions)
      .Field("worldSpace", &LineRenderer::worldSpace)
      .Field("loop", &LineRenderer::loop);
  Describe<TrailRenderer>("TrailRenderer", "RibbonRenderer")
      .Field("time", &TrailRenderer::time)
      .Field("minDistance", &TrailRenderer::minDistance)
      .Field("emitting", &TrailRenderer::emitting)
      .Operation("Clear", &TrailRenderer::Clear);
}

}  // namespace engine
