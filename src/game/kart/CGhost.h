// A ghost: follows the samples of a recorded drive. Nothing is drawn for it yet.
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
