#pragma once

#include "engine/SceneObject.h"

struct RzSectionUnitCfg;

// The film that shows what a driving test asks for. There is none yet.
class ExamVideoPanelCtrl : public engine::Component {
 public:
  void InitData(const RzSectionUnitCfg& exam) {}
  void OnActiveHUI() {}
  void OnInGameOpen() {}
};
