#include "resource/OutSourceLoadAB.h"

#include "engine/BundleFetch.h"
#include "engine/Console.h"
#include "engine/Files.h"
#include "engine/Types.h"

engine::Routine OutSourceLoadAB::Load() {
  auto fetch = engine::FetchBundle("file://" + engine::files::PackagedFolder() + "/ArtScenes/waterpark.ab",
                                   "ArtScenes/waterpark.ab");
  co_yield fetch;
  if (!fetch->bundle) {
    engine::console::Error(fetch->error);
    co_return;
  }
  if (auto* root = fetch->bundle->Load<engine::SceneObject>("ArtRoot")) engine::Instantiate(*root);
  fetch->bundle->Unload(false);
}

static void DescribeOutSourceLoadAB() { engine::Describe<OutSourceLoadAB>("OutSourceLoadAB", "Component"); }
static const engine::Description kOutSourceLoadABTypes(&DescribeOutSourceLoadAB);
