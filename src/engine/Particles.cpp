/*
 * Simulates particles and writes them as quads that face a camera. Play starts a run with a burst;
 * Update emits what the rate asks for, then ages and moves the particles and erases the expired
 * ones; Write builds quads from the rest. Emit is where particles are made and the limit is
 * enforced. Positions and velocities are in world space or the object's own, as worldSpace says,
 * so WorldBounds and Write convert them when needed.
 */
#include "engine/Particles.h"

#include <algorithm>

#include "engine/Camera.h"
#include "engine/Quality.h"
#include "engine/Time.h"
#include "engine/Types.h"

namespace engine {

namespace {
// A simple random number generator, so that a headless run gives the same picture each time.
uint32_t seed = 0x2545f491;
float Chance() {
  seed ^= seed << 13;
  seed ^= seed >> 17;
  seed ^= seed << 5;
  // Keeps 24 bits, which a float holds exactly, so the result lies between 0 and just below 1.
  return static_cast<float>(seed >> 8) / 16777216.0f;
}
float Between(Vector2 range) { return range.x + (range.y - range.x) * Chance(); }
Vector3 OnBall() {
  // Slices of equal height have equal area on a ball, so an even z does not crowd points at the
  // poles.
  float z = Chance() * 2 - 1, angle = Chance() * 2 * kPi, r = std::sqrt(std::max(0.0f, 1 - z * z));
  return {r * std::cos(angle), r * std::sin(angle), z};
}
// The most particles at once, limited whatever content or a script asks for.
int Largest(const ParticleSystem& system) { return std::clamp(system.largest, 0, 10'000); }
}  // namespace

template <class F>
void ParticleSystem::ForEachSystem(bool withChildren, F call) {
  if (!withChildren) return call(*this);
  for (ParticleSystem* system : Owner().GetComponentsInChildren<ParticleSystem>()) call(*system);
}

void ParticleSystem::Play(bool withChildren) {
  ForEachSystem(withChildren, [](ParticleSystem& system) {
    // Calling Play during a run gives no second burst.
    if (system.playing_) return;
    system.playing_ = true;
    system.elapsed_ = system.owed_ = 0;
    system.particles_.reserve(system.MostAtOnce());
    for (int i = std::min(system.burst, Largest(system)); i > 0; --i) system.Emit();
  });
}
size_t ParticleSystem::MostAtOnce() const {
  // Counts the bursts that can be alive together. With duration 2, lifetime up to 5, burst 10 and
  // rate 4 that is 3 rounds, so 30 + 20 + 2 = 52.
  float rounds = loop && duration > 0 ? std::floor(lifetime.y / duration) + 1 : 1;
  float most = static_cast<float>(burst) * rounds + rate * lifetime.y + 2;
  return static_cast<size_t>(std::clamp(most, 0.0f, static_cast<float>(Largest(*this))));
}
void ParticleSystem::Stop(bool withChildren) {
  // Particles that exist live on, since Update moves them whether or not the system plays.
  ForEachSystem(withChildren, [](ParticleSystem& system) { system.playing_ = false; });
}
void ParticleSystem::Clear(bool withChildren) {
  ForEachSystem(withChildren, [](ParticleSystem& system) { system.particles_.clear(); });
}

void ParticleSystem::OnEnable() {
  LiveRenderer::OnEnable();
  particles_.clear();
  // Must come before Play, which ignores a system that is playing.
  playing_ = false;
  if (playOnAwake) Play(false);
}
void ParticleSystem::Emit() {
  if (static_cast<int>(particles_.size()) >= Largest(*this)) return;
  Vector3 aim = kForward;
  // The square root keeps directions from crowding at the middle of the cone: with spread 30, a
  // chance of 0.25 gives 15 degrees.
  if (spread > 0) aim = (Quaternion::AngleAxis(spread * std::sqrt(Chance()), kUp) * kForward);
  aim = Quaternion::AngleAxis(Chance() * 360, kForward) * aim;
  // The cube root fills the ball evenly: a chance of 1/8 gives half the radius, which encloses 1/8
  // of the volume.
  Vector3 place = OnBall() * (radius * std::cbrt(Chance()));
  if (worldSpace) {
    place = GetTransform().TransformPoint(place);
    aim = GetTransform().TransformDirection(aim);
  }
  // The shortest life is above zero because Write divides by it.
  particles_.push_back(
      {place, aim * Between(speed), 0, std::max(Between(lifetime), 0.01f), Between(size), Chance() * 2 * kPi});
}

void ParticleSystem::Update() {
  float seconds = Time::deltaTime;
  if (playing_) {
    elapsed_ += seconds;
    if (elapsed_ >= duration) {
      playing_ = loop;
      // Carries the overshoot into the next round: with duration 2, 2.1 becomes 0.1.
      elapsed_ = duration > 0 ? std::fmod(elapsed_, duration) : 0;
      for (int i = std::min(burst, Largest(*this)); loop && i > 0; --i) Emit();
    }
    // Fractions are saved up: 0.6 a frame emits nothing at first, then one at 1.2, leaving 0.2.
    // The cap bounds the loop after a very long frame.
    owed_ = std::min(owed_ + rate * Quality::Now().particles * seconds, static_cast<float>(Largest(*this)));
    for (; owed_ >= 1 && playing_; --owed_) Emit();
  }
  for (Particle& particle : particles_) {
    particle.age += seconds;
    particle.velocity += gravity * seconds;
    particle.position += particle.velocity * seconds;
  }
  // Leaves only ages below the life, so `part` in Write stays below 1.
  std::erase_if(particles_, [](const Particle& particle) { return particle.age >= particle.life; });
}

Bounds ParticleSystem::WorldBounds() const {
  Vector3 origin = GetTransform().Position();
  if (particles_.empty()) return {origin, origin};
  auto place = [&](const Particle& particle) {
    return worldSpace ? particle.position : GetTransform().TransformPoint(particle.position);
  };
  // Starts from a particle, so that the world's origin is not drawn into the bounds.
  Bounds bounds{place(particles_[0]), place(particles_[0])};
  for (const Particle& particle : particles_) bounds.Add(place(particle));
  float margin = std::max(size.x, size.y) * std::max(endSize, 1.0f) + stretch * speed.y;
  return {bounds.min - kOne * margin, bounds.max + kOne * margin};
}

// Particles shrink near the camera, where a single one would cover the picture.
static float SizeBefore(const Camera& camera, Vector3 place) {
  constexpr float kGoneAt = 0.8f, kWholeFrom = 4;  // metres
  // Gives 0 up to 0.8 m, 0.5 at 2.4 m and 1 from 4 m on.
  return Clamp01((Distance(place, camera.GetTransform().Position()) - kGoneAt) / (kWholeFrom - kGoneAt));
}

void ParticleSystem::Write(const Camera& camera, Mesh& mesh) {
  Quaternion facing = camera.GetTransform().Rotation();
  Vector3 right = facing * kRight, up = facing * kUp;
  const Vector3 eye = camera.GetTransform().Position();
  uint32_t normal = PackNormal(facing * Vector3{0, 0, -1});
  for (const Particle& particle : particles_) {
    float part = particle.age / particle.life;
    Vector3 at = worldSpace ? particle.position : GetTransform().TransformPoint(particle.position);
    // endSize is a factor reached at the end of life: size 1 and endSize 3 give a half width of 1
    // at mid-life, far from the camera.
    float half = particle.size * (1 + (endSize - 1) * part) * 0.5f * SizeBefore(camera, at);
    float across = std::cos(particle.turn) * half, along = std::sin(particle.turn) * half;
    Vector3 x = right * across + up * along, y = up * across - right * along;
    if (stretch > 0) {
      Vector3 way = worldSpace ? particle.velocity : GetTransform().TransformDirection(particle.velocity);
      // Replaces the random turn by the direction of flight. At speed 10, stretch 0.2 and half
      // 0.1, y is 1.1 long, so the quad measures 2.2 by 0.2.
      y = way * (stretch * 0.5f) + way.Normalized() * half;
      // At right angles to both flight and line of sight, so the streak shows the eye its broad
      // side.
      x = Cross(way, at - eye).Normalized() * half;
    }
    mesh.AddQuad({at - x - y, at - x + y, at + x + y, at + x - y}, {0, 0, 1, 1}, normal,
                 Seen(Lerp(startColor, endColor, part)));
  }
}

void DescribeParticles() {
  using P = ParticleSystem;
  Describe<P>("ParticleSystem", "LiveRenderer")
      .Field("duration", &P::duration)
      .Field("loop", &P::loop)
      .Field("playOnAwake", &P::playOnAwake)
      .Field("rate", &P::rate)
      .Field("burst", &P::burst)
      .Field("lifetime", &P::lifetime)
      .Field("speed", &P::speed)
      .Field("size", &P::size)
      .Field("endSize", &P::endSize)
      .Field("startColor", &P::startColor)
      .Field("endColor", &P::endColor)
      .Field("stretch", &P::stretch)
      .Field("spread", &P::spread)
      .Field("radius", &P::radius)
      .Field("gravity", &P::gravity)
      .Field("worldSpace", &P::worldSpace)
      .Field("largest", &P::largest)
      .Operation("Play", &P::Play)
      .Operation("Stop", &P::Stop)
      .Operation("Clear", &P::Clear);
}

}  // namespace engine
