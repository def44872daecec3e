// Item boxes, coins and checkpoints: what the simulation says about each is what one sees of it. Their places are the
// children whose names begin alike, in their order.
#pragma once

#include <vector>

#include "engine/SceneObject.h"

class EffectPlayer;

class ToolBoxRoot : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> toolboxObj, toolboxBreakObj;  // the latter plays an effect

  void Start() override;
  void Update() override;

 private:
  void PlayToolBreak(const engine::Transform& slot);
  EffectPlayer* MakeToolBreak();

  std::vector<engine::Ref<engine::Transform>> nodes_;
  std::vector<engine::Ref<engine::SceneObject>> shown_;  // of each box, what goes when it is taken
  std::vector<engine::Ref<EffectPlayer>> breaking_, free_;
};

class CoinRoot : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> coinObj;

  void Start() override;
  void Update() override;

 private:
  std::vector<engine::Ref<engine::Transform>> nodes_;
};

class CheckpointRoot : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> checkpointObj;

  void Start() override;
  void Update() override;

 private:
  std::vector<engine::Ref<engine::Transform>> nodes_;
};
