#pragma once

#include "engine/SceneObject.h"
#include "engine/Value.h"

// On the loading screen's view: what it waits for and shows. Not there yet, the screen shows what its template holds.
class LoadingPercent : public engine::Component {
 public:
  void OnInit(bool isEnterGame, const engine::Function& func, bool isToMenu) {}
};
