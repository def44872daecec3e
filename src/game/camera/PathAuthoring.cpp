/*
 * Saves where the points of a group of camera paths lie relative to a parent object, and later
 * puts them back around wherever that object then stands. Update acts on two switches and passes
 * the paths that exist to Save or Restore. The values travel between those two through
 * Preferences, so both must build their keys with KeyOf.
 */
#include "camera/PathAuthoring.h"

#include "engine/Preferences.h"

using namespace engine;

void AssitRzCameraPath::Start() {
  if (!paths.empty()) return;
  for (Transform* child : GetTransform().Children()) paths.emplace_back(child->GetComponent<RzCameraPath>());
}

void AssitRzCameraPath::Update() {
  if (!parentTransform || paths.empty()) return;
  // A zero position marks the reference pose as not yet taken.
  if (startPosition_ == Vector3()) {
    startPosition_ = parentTransform->Position();
    startRotation_ = parentTransform->Rotation();
  }
  // Saving wins when both are set, so that a path is not saved and moved in one frame.
  if (startSave) starRecord = false;
  for (size_t i = 0; i < paths.size(); ++i) {
    if (!paths[i]) continue;
    if (startSave) Save(i);
    if (starRecord) Restore(i);
  }
  startSave = starRecord = false;
}

// Path 0, point 3 and part X give StartPos03X. The numbers are places in the lists, so saved
// values fit only while paths and points keep their order.
static std::string KeyOf(const char* what, size_t path, size_t point, const char* part) {
  return what + std::to_string(path) + std::to_string(point) + part;
}

void AssitRzCameraPath::Save(size_t path) const {
  const auto& points = paths[path]->points;
  for (size_t i = 0; i < points.size(); ++i) {
    Vector3 offset = parentTransform->Rotation().Inverse() * (points[i].position - startPosition_);
    Quaternion turn = points[i].rotation;
    auto set = [&](const char* what, const char* part, float value) {
      Preferences::SetFloat(KeyOf(what, path, i, part), value);
    };
    set("StartPos", "X", offset.x), set("StartPos", "Y", offset.y), set("StartPos", "Z", offset.z);
    set("StartRot", "X", turn.x), set("StartRot", "Y", turn.y), set("StartRot", "Z", turn.z);
    set("StartRot", "W", turn.w);
  }
}

void AssitRzCameraPath::Restore(size_t path) const {
  auto& points = paths[path]->points;
  for (size_t i = 0; i < points.size(); ++i) {
    auto get = [&](const char* what, const char* part) { return Preferences::GetFloat(KeyOf(what, path, i, part)); };
    Vector3 offset{get("StartPos", "X"), get("StartPos", "Y"), get("StartPos", "Z")};
    Quaternion turn{get("StartRot", "X"), get("StartRot", "Y"), get("StartRot", "Z"), get("StartRot", "W")};
    CPC_Point& point = points[i];
    point.position = parentTransform->Position() + parentTransform->Rotation() * offset;
    // Takes off the parent's first turn and puts on its present one: if it went from 30 to 90
    // degrees about one axis, the points turn by 60.
    point.rotation = parentTransform->Rotation() * startRotation_.Inverse() * turn;
    point.handlenext = -point.handlenext;
    point.handleprev = -point.handleprev;
  }
}

static void DescribePathAuthoring() {
  Describe<AssitRzCameraPath>("AssitRzCameraPath", "Component")
      .Field("parentTransform", &AssitRzCameraPath::parentTransform)
      .Field("startSave", &AssitRzCameraPath::startSave)
      .Field("starRecord", &AssitRzCameraPath::starRecord)
      .Field("paths", &AssitRzCameraPath::paths);
  Describe<ArtOutSrcRealPlayer>("ArtOutSrcRealPlayer", "Component")
      .Field("allPlayers", &ArtOutSrcRealPlayer::allPlayers);
}
static const Description kPathAuthoringTypes(&DescribePathAuthoring);
