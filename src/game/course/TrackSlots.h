// Show item boxes, coins and checkpoints as the simulation's last record has them. The n-th state belongs to the n-th
// child whose name has the prefix of its kind.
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
  std::vector<engine::Ref<engine::SceneObject>> shown_;  // of each box what is hidden while it is taken
  std::vector<engine::Ref<EffectPlayer>> breaking_, free_;
};

class CoinRoot : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> coinObj;

  void PlayCoinBreak(const engine::Transform& slot) {}  // a coin is just gone
  void Start() override;
  void Update() override;

 private:
  std::vector<engine::Ref<engine::Transform>> nodes_;
};

class CheckpointRoot : public engine::Component {
 public:
  static constexpr uint8_t CP_STATE_HIDE = 0, CP_STATE_SHOW = 1, CP_STATE_CHECK = 2;
  engine::Ref<engine::SceneObject> checkpointObj;

  void Start() override;
  void Update() override;

 private:
  std::vector<engine::Ref<engine::Transform>> nodes_;
};
