/*
 * Loads and unloads scenes by name and opens the built-in bundle. Load and Unload return an
 * operation at once and queue the real work with AfterDestruction; that work finishes the
 * operation, with an error text if it failed.
 */
#include "engine/SceneLoading.h"

#include "engine/Console.h"
#include "engine/Files.h"
#include "engine/Frame.h"
#include "engine/TemplateData.h"

namespace engine {

namespace {

SceneAsset* FindScene(std::string_view name) {
  if (auto* scene = resources::Load<SceneAsset>(name)) return scene;
  for (Bundle* bundle : Bundle::All())
    if (auto* scene = bundle->TryLoad<SceneAsset>(name)) return scene;
  return nullptr;
}

// Builds the new content before it removes anything, so a missing or broken scene leaves the open
// ones as they are.
void LoadNow(const std::string& name, bool additive, AsyncOperation& load) {
  SceneAsset* asset = FindScene(name);
  if (!asset) {
    console::Error("missing scene " + name);
    return load.Finish("missing scene " + name);
  }
  SceneObject* content = nullptr;
  try {
    content = BuildTemplate(asset->content, "scene " + name);
  } catch (const std::exception& error) {
    console::Error(error.what());
    return load.Finish(error.what());
  }
  // A copy, because Remove erases from the list that Open returns.
  auto old = scenes::Open();
  if (!additive)
    for (Scene* scene : old) scenes::Remove(*scene);
  Scene& scene = scenes::Add(name);
  if (!additive) scenes::SetActive(scene);
  scenes::MoveContent(*content, scene);
  load.Finish();
}

}  // namespace

namespace scenes {

SceneLoad Load(std::string_view name, bool additive) {
  auto load = std::make_shared<AsyncOperation>();
  frame::AfterDestruction([name = std::string(name), additive, load] { LoadNow(name, additive, *load); });
  return load;
}

SceneLoad Unload(std::string_view name) {
  auto unload = std::make_shared<AsyncOperation>();
  // Leaves at once, so that new roots go to another open scene, if there is one that stays.
  if (Scene* scene = Find(name)) Leave(*scene);
  frame::AfterDestruction([name = std::string(name), unload] {
    // Looks the name up again, since the scene may have gone in the meantime.
    Scene* scene = Find(name);
    if (scene) Remove(*scene);
    unload->Finish(scene ? "" : "scene " + name + " is not open");
  });
  return unload;
}

}  // namespace scenes

Bundle* resources::Builtin() {
  // While no bundle is held, each call tries the file again.
  static Ref<Bundle> bundle;
  if (bundle) return bundle;
  std::string path = files::PackagedFolder() + "/builtin.ab", error = "missing file " + path;
  if (auto bytes = files::Read(path)) bundle = Bundle::Open(std::move(*bytes), "builtin.ab", error);
  if (bundle)
    bundle->LeaveIn(path);
  else
    console::Error(error);
  return bundle;
}

}  // namespace engine
