#include "engine/Camera.h"
#include "engine/Particles.h"
#include "engine/Time.h"
#include "engine/Types.h"
#include "kart/Rondel.h"

using namespace engine;

// What a kart's wheels throw up on a wet road, or from ice: none while it stands or flies, all at full speed. The
// particle systems below this object are described as they are then.
class Spray : public Component {
 public:
  bool puddlesAlone = false;

  void Start() override {
    const SceneLight* light = SceneLight::Active();
    if (!light || light->wetness <= 0) return Owner().SetActive(false);
    kart_ = Owner().GetComponentInParent<Rondel>();
    onIceAlone_ = light->frozen;
    for (ParticleSystem* system : Owner().GetComponentsInChildren<ParticleSystem>())
      parts_.push_back({system, system->rate, system->speed});
    before_ = GetTransform().Position();
  }
  void LateUpdate() override {
    constexpr float kFull = 28, kSmooth = 6;  // metres a second; how fast it follows, a second
    const Vector3 place = GetTransform().Position();
    const float way = Distance(place, std::exchange(before_, place)), seconds = Time::deltaTime;
    if (seconds <= 0) return;
    const float wanted = IsThrowing() ? Clamp01(way / seconds / kFull) : 0;
    strength_ += (wanted - strength_) * Clamp01(kSmooth * seconds);
    for (const Part& part : parts_) {
      if (!part.system) continue;
      part.system->rate = part.rate * strength_;
      part.system->speed = part.speed * strength_;
    }
  }

 private:
  bool IsThrowing() const {
    if (!kart_) return !puddlesAlone;
    if (puddlesAlone) return kart_->IsInPuddle();
    return onIceAlone_ ? kart_->IsWheelOnIce(WP_LB) || kart_->IsWheelOnIce(WP_RB)
                       : kart_->IsWheelOnGround(WP_LB) || kart_->IsWheelOnGround(WP_RB);
  }
  struct Part {
    Ref<ParticleSystem> system;
    float rate;
    Vector2 speed;
  };
  std::vector<Part> parts_;
  Ref<Rondel> kart_;
  Vector3 before_;
  float strength_ = 0;
  bool onIceAlone_ = false;
};

static const Description kSpray([] {
  Describe<Spray>("Spray", "Component").Field("puddlesAlone", &Spray::puddlesAlone);
});
