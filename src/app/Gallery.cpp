// What only the gallery needs.
#include "engine/Collider.h"
#include "engine/Text.h"

namespace {

using namespace engine;

// Shows how many bodies have entered the trigger beside it.
struct GateCounter : Component {
  Ref<Text> text;
  int passed = 0;
  void OnTriggerEnter(Collider&) override { text->SetText(std::to_string(++passed)); }
};

const Description kGalleryTypes([] {
  Describe<GateCounter>("GateCounter", "Component")
      .Field("text", &GateCounter::text)
      .ReadOnly("passed", &GateCounter::passed);
});

}  // namespace
