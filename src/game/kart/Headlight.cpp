#include "engine/Camera.h"
#include "engine/Renderer.h"
#include "engine/Types.h"
#include "kart/Rondel.h"

using namespace engine;

// The light that a kart's headlights throw on the road. It is on only on courses that have lamps, too.
class Headlight : public Component {
 public:
  void Start() override {
    const SceneLight* light = SceneLight::Active();
    if (!light || !light->lamps) Owner().SetActive(false);
    kart_ = Owner().GetComponentInParent<Rondel>();
    beam_ = GetComponent<MeshRenderer>();
  }
  // While both front wheels are in the air, no light falls on the road.
  void LateUpdate() override {
    if (kart_ && beam_) beam_->SetEnabled(kart_->IsWheelOnGround(WP_LF) || kart_->IsWheelOnGround(WP_RF));
  }

 private:
  Ref<Rondel> kart_;
  Ref<MeshRenderer> beam_;
};

static const Description kHeadlight([] { Describe<Headlight>("Headlight", "Component"); });
