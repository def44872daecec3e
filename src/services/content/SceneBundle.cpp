/*
 * Loads a scene step by step and builds its objects over as many frames as they need.
 * CollectSubItems reads the description into _scene, waits for the mask, requests templates and
 * pictures, and repeats CreateReady until all is built. Only then does it call Show, which applies
 * the wish that SetVisible may have stored in _is_wanted long before.
 */
#include "content/SceneBundle.h"

#include <algorithm>

#include "content/DownloadManager.h"
#include "core/Log.h"
#include "engine/Renderer.h"

using namespace engine;

namespace resource {

Routine SceneBundle::CollectSubItems() {
  std::string file = "scenes/" + Config() + ".xml";
  auto description = AddDownload(file);
  if (!description) co_return;
  while (!description->IsDone()) co_yield nullptr;
  // Leaving early keeps _scene empty, which HasFailed reports as a failure once the bundle is
  // done.
  if (description->HasError()) co_return;
  _scene = std::make_unique<ArtScene>(ArtSceneFile::Read(*description->Text(), file), Config());
  // Scenes with the same name up to the first "_" share a mask: "harbor_02" uses
  // "shield/harbor.shield". Without "_" the whole name is used.
  if (!dont_load_mask)
    _mask = DownloadManager::GetDownload("shield/" + Config().substr(0, Config().find('_')) + ".shield", false);
  while (!IsMaskDone()) co_yield nullptr;
  RequestFiles();
  while (!CreateReady()) co_yield nullptr;
  Show();
}

void SceneBundle::RequestFiles() {
  const ArtSceneFile& file = _scene->File();
  for (const GoInfo& object : file.objects) {
    // Many objects may use one template, which is requested once. Objects without a template need
    // no file.
    if (object.prefab.empty() || _templates.contains(object.prefab)) continue;
    auto& bundle = _templates[object.prefab] = PrefabBundle::Create(object.prefab, false);
    bundle->NeedInitGo = false;
  }
  // A picture named by several lightmaps is loaded once. The part "a1" of the scene "harbor"
  // becomes "harbor-a1.lm"; Show has to form the same name to find it.
  auto request = [&](const std::string& picture) {
    auto& bundle = _pictures[picture];
    if (!bundle) bundle = Make<SingleBundle>(picture, false);
  };
  for (const LightmapInfo& lightmap : file.lightmaps)
    for (const std::string& part : {lightmap.near, lightmap.far})
      if (!part.empty()) request(Config() + "-" + part + ".lm");
  if (file.smallMap) request(Config() + ".tex");
}

bool SceneBundle::HasFailed() {
  if (!IsDone()) return false;
  auto isWrong = [](const auto& named) { return named.second->HasFailed(); };
  return !_scene || std::any_of(_templates.begin(), _templates.end(), isWrong) ||
         std::any_of(_pictures.begin(), _pictures.end(), isWrong);
}

// Builds objects whose files have arrived, as long as this frame has time; true when all are built.
bool SceneBundle::CreateReady() {
  const auto& objects = _scene->File().objects;
  bool isAll = true;
  auto create = [&](const std::string& prefab, PrefabBundle* bundle) {
    for (size_t i = 0; i < objects.size(); ++i) {
      // Objects built in earlier calls are skipped, which lets the work resume after a timeout: if
      // two of five were built, the next call continues with the third.
      if (objects[i].prefab != prefab || _scene->IsCreated(i)) continue;
      auto* made = bundle ? dynamic_cast<SceneObject*>(bundle->Build()) : nullptr;
      if (bundle && !made) Log::LogError("Can not build go! bundle:{0}", bundle->ToString());
      _scene->CreateGo(i, made);
      // Checked after building, so every call with an object ready to build makes progress, even
      // in a slow frame. A timeout right after the last object costs one more call, which finds
      // nothing left to do.
      if (FrameTime::IsFrameTimeout()) return false;
    }
    return true;
  };
  for (auto& [prefab, bundle] : _templates) {
    // State 1 marks a template whose objects are all built, and saves going through the list
    // again.
    if (bundle->state == 1) continue;
    if (!bundle->IsDone()) {
      isAll = false;
      continue;
    }
    if (!create(prefab, bundle.get())) return false;
    bundle->state = 1;
  }
  for (auto& [name, bundle] : _pictures) isAll &= bundle->IsDone();
  // Objects without a template come last, when all files have arrived.
  return isAll && create("", nullptr);
}

Texture* SceneBundle::PictureOf(const std::string& file) {
  auto found = _pictures.find(file);
  return found == _pictures.end() ? nullptr : dynamic_cast<Texture*>(found->second->Build());
}

void SceneBundle::SetVisible(bool visible) {
  _is_wanted = visible;
  if (IsDone()) Show();
}
void SceneBundle::Show() {
  if (_scene)
    _scene->SetVisible(_is_wanted,
                       [this](const std::string& name) { return PictureOf(Config() + "-" + name + ".lm"); });
}

void SceneBundle::Destroy() {
  // The loading routine has to stop first, because CreateReady uses _scene without a check.
  StopSubItems();
  _scene = nullptr;
  _mask = nullptr;
  _templates.clear();
  _pictures.clear();
}

void SceneBundle::CollectResUse(ResUseInfo& info) const {
  for (auto& [name, bundle] : _templates) bundle->CollectResUse(info);
  for (auto& [name, bundle] : _pictures) bundle->CollectResUse(info);
  if (!_scene) return;
  // Adds the meshes that the renderers hold now; AddObj drops null and repeated ones.
  for (MeshRenderer* renderer : _scene->GetRoot()->GetComponentsInChildren<MeshRenderer>(true))
    info.AddObj(renderer->mesh);
}

}  // namespace resource
