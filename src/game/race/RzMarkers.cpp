// Components that scenes may carry although nothing acts on them.
#include "engine/Types.h"

class RzTrack : public engine::Component {};
class RzLevelGame : public engine::Component {};

static const engine::Description markerTypes([] {
  engine::Describe<RzTrack>("RzTrack", "Component");
  engine::Describe<RzLevelGame>("RzLevelGame", "Component");
});
