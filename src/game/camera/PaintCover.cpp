/*
 * Steps a paint cover through its three phases by a timer, then switches its object off.
 */
#include "camera/PaintCover.h"

#include "engine/Time.h"
#include "engine/Types.h"

using namespace engine;

void PenqiCtrl::Update() {
  const float lengths[] = {beginTime, stayTime, endTime};
  // Has to come before `lengths[state]` is read, since that has no entry 3.
  if (state == 3) return Owner().SetActive(false);
  timer += Time::deltaTime;
  if (timer > lengths[state]) ++state, timer = 0;
}

static const Description paintCoverType([] {
  using P = PenqiCtrl;
  Describe<P>("PenqiCtrl", "Component")
      .Field("beginTime", static_cast<float P::*>(&P::beginTime))
      .Field("stayTime", static_cast<float P::*>(&P::stayTime))
      .Field("endTime", static_cast<float P::*>(&P::endTime));
});
