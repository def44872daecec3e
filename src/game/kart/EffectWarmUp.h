// Plays every effect of a kart once, out of sight, while a race begins: the first Play of an effect costs the most.
#pragma once

#include <vector>

#include "effects/EffectPlayer.h"

class EffectWarmUp : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> effectRoot;  // active until all effects have played

  void StartWarmUp();
  void Start() override;
  void Update() override;

 private:
  std::vector<engine::Ref<EffectPlayer>> effects_, effectsToClose_;
  bool isWarmUp_ = false;  // all effects have played
  size_t numWarmUp_ = 0;
  float timeToWarmUp_ = 0;  // seconds until the next few effects play
};
