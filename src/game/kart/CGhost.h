// A kart that only repeats samples of a drive. It has no look yet.
#pragma once

#include "engine/SceneObject.h"
#include "race/RzPlayerData.h"
#include "race/VisualRecord.h"

class CGhost : public engine::Component {
 public:
  uint32_t status = 0;  // of KartStatus

  void RefreshData(const VisGhost& sample) {
    status = sample.status;
    if (engine::Transform* parent = GetTransform().Parent()) {
      parent->SetPosition(sample.pose.position);
      parent->SetRotation(sample.pose.rotation);
    }
  }
  void UpdateKartArt(const RzPlayerData& data) {}
  void StartUpdate() {}
  void ConfigCarEffect(const RzPlayerData& data) {}
  void GenerateShadow() {}
};
