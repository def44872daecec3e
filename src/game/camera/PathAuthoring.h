// Aids for those who make courses; nothing of a race needs them.
#pragma once

#include "camera/RzCameraPath.h"

// Lets a group of paths move with an object: saves where their points are to it, and puts them back there.
class AssitRzCameraPath : public engine::Component {
 public:
  engine::Ref<engine::Transform> parentTransform;
  // Set the first to save, or the second to put back. Both are cleared when that is done.
  bool startSave = false, starRecord = false;
  std::vector<engine::Ref<RzCameraPath>> paths;

  void Start() override;
  void Update() override;

 private:
  void Save(size_t path) const;
  void Restore(size_t path) const;
  engine::Vector3 startPosition_;
  engine::Quaternion startRotation_;
};

// Marks where the karts of a course stand.
class ArtOutSrcRealPlayer : public engine::Component {
 public:
  std::vector<engine::Ref<engine::Transform>> allPlayers;
};
