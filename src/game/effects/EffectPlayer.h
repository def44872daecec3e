// Shows one effect of a race at its object: made once, hidden, and shown for a while each time it is played.
#pragma once

#include <string>
#include <vector>

#include "engine/Particles.h"
#include "engine/Ribbons.h"
#include "engine/SceneObject.h"

class EffectPlayer : public engine::Component {
 public:
  // While it is off, nothing can be loaded, played or stopped. The camera of the first race turns it on.
  static inline bool isEffectOn = false;
  static constexpr int layerTransparentFX = engine::kLayerEffects;

  // Its particles, meshes and trails are started and stopped one by one, so that what flies already may end.
  bool ctrlEmit = false;
  bool IsLoop = false;       // until it is stopped
  float PeriodTime = 0;      // seconds; 0: as long as its particles take
  bool AutoDestroy = false;  // the object goes when the effect has ended
  std::string prefabFolder, prefabName;
  engine::Ref<engine::SceneObject> prefabObject;  // used when there is none of that name
  engine::Ref<engine::Transform> EffectRoot;      // the effect; made by LoadEffect or the first Play
  bool reduceGfxLevel = false;                    // one tier simpler than the picture: not the local kart's

  bool IsPlaying() const { return doPlay_ || isPlaying_; }
  // Makes the effect, also when there is one already.
  void LoadEffect();
  void ReduceGfxLevel();
  // From its beginning, with the next frame.
  void Play();
  void Stop();
  void Stop(float seconds);
  // As if it had never played.
  void Reset();

  void Awake() override;
  void Start() override;
  void Update() override;

 private:
  void CalculateEffectTime();
  void ShowParts(bool show);
  static engine::Routine StopLater(engine::Ref<EffectPlayer> player, float seconds);

  bool isLoaded_ = false, loadsLater_ = false;  // with the first Play
  bool doPlay_ = false, isPlaying_ = false;
  float playTimer_ = 0, realPeriodTime_ = 0;
  std::vector<engine::Ref<engine::ParticleSystem>> particles_;
  std::vector<engine::Ref<engine::SceneObject>> parts_;  // with a mesh or a trail
};
