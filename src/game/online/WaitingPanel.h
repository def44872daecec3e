// What a player reads who waits in a race with others: before the start, who still loads it; after his own finish, how
// it went, and who still drives.
#pragma once

#include "engine/Text.h"

class WaitingPanel : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> home, others;  // his own result, and the line about the others
  engine::Ref<engine::SceneObject> th;            // behind the places that have no ending of their own
  engine::Ref<engine::Image> place;
  engine::Ref<engine::Text> time, names;
  std::vector<engine::Ref<engine::Sprite>> places;

  void Update() override;
};
