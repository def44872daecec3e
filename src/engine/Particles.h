// Particles that face the camera: they are born, fly and fade. Duration and state of play are exact even when nothing
// is drawn.
#pragma once

#include <vector>

#include "engine/Renderer.h"

namespace engine {

class ParticleSystem : public LiveRenderer {
 public:
  float duration = 1;
  bool loop = true;
  bool playOnAwake = true;
  float rate = 10;         // new ones a second
  int burst = 0;           // how many are born at the start and each time the system loops
  Vector2 lifetime{1, 1};  // seconds, from least to most
  Vector2 speed{1, 1};
  Vector2 size{0.2f, 0.2f};
  float endSize = 1;  // times the size at birth
  Color startColor, endColor{1, 1, 1, 0};
  float stretch = 0;  // length as seconds of flight; 0: as long as wide
  float spread = 25;  // degrees around the object's forward axis
  float radius = 0;   // metres: particles are born inside a ball of this size
  Vector3 gravity;
  bool worldSpace = true;  // particles stay behind when the object moves
  int largest = 200;

  void Play(bool withChildren = true);
  // Stops emitting. Living particles fly on to their end.
  void Stop(bool withChildren = true);
  void Clear(bool withChildren = true);
  bool IsPlaying() const { return playing_; }
  // It emits nothing, and no particle is left.
  bool IsStopped() const { return !playing_ && particles_.empty(); }
  bool IsAlive() const { return !IsStopped(); }

  // A hidden system that is shown again starts from the beginning.
  void OnEnable() override;
  void Update() override;

  Bounds WorldBounds() const override;
  void Write(const Camera& camera, Mesh& mesh) override;

 private:
  struct Particle {
    Vector3 position, velocity;
    float age, life, size, turn;  // turn is in radians
  };
  template <class F>
  void ForEachSystem(bool withChildren, F call);
  void Emit();
  size_t MostAtOnce() const;

  std::vector<Particle> particles_;
  bool playing_ = false;
  float elapsed_ = 0, owed_ = 0;
};

void DescribeParticles();

}  // namespace engine
