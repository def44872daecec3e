#pragma once

#include "engine/SceneObject.h"

// How long a training run took, beside the earlier record. There is none yet.
class TrainingResPanelCtrl : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> btnContinue;
  void SetScore(float myTime, float oldTime) {}
};
