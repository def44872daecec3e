/*
 * Collects a kart's effects in Start, then plays them from Update in groups of five, a quarter of
 * a second apart. Each later group first stops the one before it. When a group comes out empty,
 * the effect root and the owner are switched off.
 */
#include "kart/EffectWarmUp.h"

#include "engine/Time.h"
#include "kart/CarEffect.h"

using namespace engine;

void EffectWarmUp::StartWarmUp() {
  isWarmUp_ = false;
  numWarmUp_ = 0;
  timeToWarmUp_ = 0;
  if (effectRoot) effectRoot->SetActive(true);
}

void EffectWarmUp::Start() {
  isWarmUp_ = false;
  numWarmUp_ = 0;
  timeToWarmUp_ = 0;
  auto* all = GetComponent<CarEffect>();
  if (!all) return;
  effects_.clear();
  effectsToClose_.clear();
  for (const CarEffect::Slot& slot : CarEffect::Slots()) {
    // The order of Slots decides what is warmed up, so a slot moved across this one joins or
    // leaves the list.
    if (slot.player == &CarEffect::boostSkidL_D) break;  // the first of the others in CarEffects.def
    if (const auto& effect = all->*slot.player) effects_.push_back(effect);
  }
}

void EffectWarmUp::Update() {
  constexpr size_t kAtOnce = 5;
  constexpr float kPause = 0.25f;
  if (isWarmUp_) return;
  timeToWarmUp_ -= Time::deltaTime;
  if (timeToWarmUp_ >= 0) return;
  for (const auto& effect : effectsToClose_)
    if (effect) effect->Stop();
  effectsToClose_.clear();
  for (size_t end = std::min(numWarmUp_ + kAtOnce, effects_.size()); numWarmUp_ < end; ++numWarmUp_) {
    const auto& effect = effects_[numWarmUp_];
    if (!effect) continue;
    if (!effect->IsRunning()) {
      effect->SetEnabled(true);
      effect->LoadEffect();
    }
    effect->Play();
    effectsToClose_.push_back(effect);
  }
  timeToWarmUp_ = kPause;
  // Twelve effects play as 5, 5 and 2; a fourth, empty round stops the last two and ends the
  // warm-up.
  if (!effectsToClose_.empty()) return;
  timeToWarmUp_ = 0;
  isWarmUp_ = true;
  if (effectRoot) effectRoot->SetActive(false);
  Owner().SetActive(false);
}

static void DescribeWarmUp() {
  Describe<EffectWarmUp>("EffectWarmUp", "Component").Field("effectRoot", &EffectWarmUp::effectRoot);
}
static const Description kWarmUpTypes(&DescribeWarmUp);
