/*
 * Writes the scenery's kart light over the sky and ground ambient of the active scene light in
 * every update.
 */
#include "course/RzArtTrack.h"

#include "engine/Types.h"

void RzArtTrack::Update() {
  if (auto* light = engine::SceneLight::Active()) light->skyAmbient = light->groundAmbient = SceneKartLight;
}

static void DescribeRzArtTrack() {
  engine::Describe<RzArtTrack>("RzArtTrack", "Component").Field("SceneKartLight", &RzArtTrack::SceneKartLight);
}
static const engine::Description kRzArtTrackTypes(&DescribeRzArtTrack);
