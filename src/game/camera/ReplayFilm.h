// Makes a film of a replay: the view on the kart changes every few seconds.
#pragma once

#include "engine/Component.h"

class ReplayFilm : public engine::Component {
 public:
  void Update() override;

 private:
  size_t shot_ = 0;
  float left_ = 0, finishTurn_ = 0;  // seconds until the next shot; degrees from which the finish is shown
};
