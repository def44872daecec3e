/*
 * Shows an effect for a set time and hides it again. Play merely leaves a request in doPlay_; the
 * next Update shows the effect and starts counting, and calls Stop when realPeriodTime_ is over.
 * LoadEffect must have run before there is anything to show, so Play calls it when nobody has. The
 * same player can be played again and again, and Reset readies it for another use from the item
 * pool.
 */
#include "effects/EffectPlayer.h"

#include "effects/ItemPool.h"
#include "effects/RzGFXProcess.h"
#include "engine/Routine.h"
#include "engine/Time.h"
#include "resource/InGameResManager.h"

using namespace engine;

void EffectPlayer::Awake() {
  doPlay_ = false;
  playTimer_ = 0;
}

// A template may bring the effect itself, which hides until it plays.
void EffectPlayer::Start() {
  // A player that was loaded ahead of its Start must not make a second effect.
  if (EffectRoot && !isLoaded_) LoadEffect();
}

// Does not go through Stop, which would hand an AutoDestroy object back to the pool while it is
// being taken out.
void EffectPlayer::Reset() {
  doPlay_ = isPlaying_ = false;
  playTimer_ = 0;
  if (isLoaded_ && EffectRoot) EffectRoot->Owner().SetActive(false);
}

void EffectPlayer::LoadEffect() {
  if (!isEffectOn) return;
  // Set before anything is found, so that a player whose template is missing does not search again
  // at each Play.
  isLoaded_ = true;
  if (!prefabFolder.empty() && !prefabName.empty())
    if (SceneObject* found = InGameResManager::LoadPrefab(prefabFolder + prefabName)) prefabObject = found;
  // Without a template, an EffectRoot that came with the object is used as it is.
  if (prefabObject) EffectRoot = &Instantiate(*prefabObject, &GetTransform())->GetTransform();
  if (!EffectRoot) return;
  // Has to come before the time is worked out: parts taken away here must neither lengthen the
  // effect nor end up in the lists for ShowParts.
  if (reduceGfxLevel) ReduceGfxLevel();
  CalculateEffectTime();
  EffectRoot->Owner().SetLayerRecursively(layerTransparentFX);
  EffectRoot->Owner().SetActive(false);
}

void EffectPlayer::CalculateEffectTime() {
  constexpr float kLastParticles = 1;  // seconds
  // A given time is used as it is, without the extra second for the last particles.
  if (PeriodTime != 0) {
    realPeriodTime_ = PeriodTime;
    return;
  }
  SceneObject& root = EffectRoot->Owner();
  particles_.clear();
  parts_.clear();
  for (ParticleSystem* system : root.GetComponentsInChildren<ParticleSystem>()) {
    particles_.emplace_back(system);
    // The longest system decides: durations of 0.5 and 2 seconds make the effect last 3 on its
    // first load.
    realPeriodTime_ = std::max(realPeriodTime_, system->duration);
  }
  for (MeshRenderer* mesh : root.GetComponentsInChildren<MeshRenderer>()) parts_.emplace_back(&mesh->Owner());
  for (TrailRenderer* trail : root.GetComponentsInChildren<TrailRenderer>()) parts_.emplace_back(&trail->Owner());
  realPeriodTime_ += kLastParticles;
}

void EffectPlayer::ReduceGfxLevel() {
  if (!isEffectOn || !EffectRoot) return;
  if (auto* tiers = EffectRoot->GetComponent<RzGFXProcess>()) tiers->ReprocessForLowerLevel();
}

void EffectPlayer::Play() {
  if (!isEffectOn) return;
  // A race has hundreds of these players, and most never play.
  if (!isLoaded_) LoadEffect();
  doPlay_ = true;
  isPlaying_ = false;
  playTimer_ = 0;
  if (!ctrlEmit && EffectRoot) EffectRoot->Owner().SetActive(false);  // the effect restarts when Update shows it again
}

void EffectPlayer::ShowParts(bool show) {
  for (const auto& system : particles_)
    if (system) show ? system->Play(false) : system->Stop(false);
  for (const auto& part : parts_)
    if (part) part->SetActive(show);
}

void EffectPlayer::Update() {
  if (doPlay_) {
    // The root goes first, because LoadEffect has hidden it and the parts below could not be seen
    // otherwise.
    if (EffectRoot) EffectRoot->Owner().SetActive(true);
    if (ctrlEmit) ShowParts(true);
    doPlay_ = false;
    isPlaying_ = true;
  }
  if (!isPlaying_ || IsLoop) return;
  // The frame that shows the effect already counts towards its time.
  playTimer_ += Time::deltaTime;
  if (playTimer_ >= realPeriodTime_) Stop();
}

void EffectPlayer::Stop() {
  // With the effect loaded but no root there is nothing to end. A player that was never loaded
  // passes, so that AutoDestroy still removes its object.
  if (!isEffectOn || (!EffectRoot && isLoaded_)) return;
  isPlaying_ = false;
  playTimer_ = 0;
  if (ctrlEmit)
    ShowParts(false);
  else if (EffectRoot)
    EffectRoot->Owner().SetActive(false);
  // Last, as the object may be in the pool or on its way to destruction afterwards.
  if (AutoDestroy) items::Give(&Owner());
}

// Nothing cancels the wait: if Play is called again meanwhile, that run is ended too.
Routine EffectPlayer::StopLater(Ref<EffectPlayer> player, float seconds) {
  co_yield Seconds(seconds);
  player->Stop();
}
void EffectPlayer::Stop(float seconds) {
  if (isEffectOn) StartRoutine(StopLater(this, seconds));
}

static void DescribeEffectPlayer() {
  using E = EffectPlayer;
  Describe<E>("EffectPlayer", "Component")
      .StaticField("isEffectOn", &E::isEffectOn)
      .Field("ctrlEmit", &E::ctrlEmit)
      .Field("IsLoop", &E::IsLoop)
      .Field("PeriodTime", &E::PeriodTime)
      .Field("AutoDestroy", &E::AutoDestroy)
      .Field("prefabFolder", &E::prefabFolder)
      .Field("prefabName", &E::prefabName)
      .Field("prefabObject", &E::prefabObject)
      .Field("EffectRoot", &E::EffectRoot)
      .Field("reduceGfxLevel", &E::reduceGfxLevel)
      .Property("IsPlaying", &E::IsPlaying)
      .Operation("LoadEffect", &E::LoadEffect)
      .Operation("Play", &E::Play)
      .Operation("Stop", static_cast<void (E::*)()>(&E::Stop))
      .Operation("Stop", static_cast<void (E::*)(float)>(&E::Stop));
}
static const Description kEffectPlayerTypes(&DescribeEffectPlayer);
