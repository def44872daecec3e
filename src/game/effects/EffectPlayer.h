// Plays one effect of a race at its object. The effect is made once and stays hidden; each Play shows it for a while.
#pragma once

#include <string>
#include <vector>

#include "engine/Particles.h"
#include "engine/Ribbons.h"
#include "engine/SceneObject.h"

class EffectPlayer : public engine::Component {
 public:
  // While this is false, no player loads, plays or stops anything. The camera of the first race sets it.
  static inline bool isEffectOn = false;
  static constexpr int layerTransparentFX = engine::kLayerEffects;

  // Stop ends the particle systems, meshes and trails one by one instead of hiding the whole effect: particles that are
  // in the air already fly on.
  bool ctrlEmit = false;
  bool IsLoop = false;       // plays until Stop
  float PeriodTime = 0;      // seconds that the effect plays; 0: as long as its particles take
  bool AutoDestroy = false;  // removes the player's object when the effect has ended
  std::string prefabFolder, prefabName;
  engine::Ref<engine::SceneObject> prefabObject;  // the effect's template, unless there is one of that name
  engine::Ref<engine::Transform> EffectRoot;      // the effect itself; LoadEffect or the first Play makes it
  bool reduceGfxLevel = false;                    // draws one graphics tier simpler, as on all karts but the local one

  bool IsPlaying() const { return doPlay_ || isPlaying_; }
  // Makes the effect, even when there is one already.
  void LoadEffect();
  void ReduceGfxLevel();
  // The effect starts from its beginning, in the next frame.
  void Play();
  void Stop();
  void Stop(float seconds);
  // Back to the state before the first Play.
  void Reset();

  void Awake() override;
  void Start() override;
  void Update() override;

 private:
  void CalculateEffectTime();
  void ShowParts(bool show);
  static engine::Routine StopLater(engine::Ref<EffectPlayer> player, float seconds);

  bool isLoaded_ = false;  // LoadEffect has been there
  bool doPlay_ = false, isPlaying_ = false;
  float playTimer_ = 0, realPeriodTime_ = 0;
  std::vector<engine::Ref<engine::ParticleSystem>> particles_;
  std::vector<engine::Ref<engine::SceneObject>> parts_;  // objects with a mesh or a trail
};
