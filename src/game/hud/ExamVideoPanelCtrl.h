#pragma once

#include "engine/SceneObject.h"

struct RzSectionUnitCfg;

// The film that shows what a driving test asks for. No screen has this panel yet.
class ExamVideoPanelCtrl : public engine::Component {
 public:
  void InitData(const RzSectionUnitCfg& exam) {}
  void OnActiveHUI() {}
  void OnInGameOpen() {}
};
