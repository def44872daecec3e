/*
 * Fetches an animation clip as a single file and attaches timed calls to it.
 */
#include "content/AssetBundles.h"

#include "core/Log.h"

using namespace engine;

namespace resource {

bool AnimClipBundle::CollectAllItems() {
  // "run" and "run.ani" lead to the same file.
  item = AddDownload(Config().ends_with(".ani") ? Config() : Config() + ".ani");
  return true;
}

Object* AnimClipBundle::OnBuild() {
  // A missing item, a failed load and an asset of another type all end in the same error.
  auto* clip = dynamic_cast<Clip*>(item ? item->MainObj() : nullptr);
  if (!clip) Log::LogError("no assetbundle, config:{0}", Config());
  return clip;
}

void AnimClipBundle::AddEvent(const std::string& name, float time) {
  if (_events.contains(name)) return;
  auto* clip = dynamic_cast<Clip*>(Build());
  if (!clip) return;  // it can be added again once the clip is there
  _events.insert(name);
  clip->calls.push_back({time, name, {}});
}

}  // namespace resource
