/*
 * Runs a scene load in a routine of its own and tells the caller either once, when the scene is
 * open, or all along how far it is.
 */
#include "resource/SceneAsyncLoader.h"

#include "core/Immortal.h"
#include "engine/SceneLoading.h"
#include "resource/ResourceManager.h"

using namespace engine;

static Routine Load(std::string name, std::function<void()> onReady, bool additive) {
  co_yield scenes::Load(name, additive);
  bool isOpen = scenes::Find(name);  // another load may have closed it again
  if (isOpen && onReady) onReady();
}

void SceneAsyncLoader::LoadScene(const std::string& name, std::function<void()> onReady, bool additive) {
  if (scenes::Active().name != name)
    Immortal::StartCoroutine(Load(name, std::move(onReady), additive));
  else if (onReady)
    onReady();
}

static Routine LoadWithProgress(std::string name, std::function<void(float, bool)> onProgress, bool additive) {
  // Unlike LoadScene this also loads a scene that is active already. If there is no operation to
  // wait for, the yield ends at once without a report.
  co_yield std::make_shared<LuaSystem::AsyncOperationYield>(scenes::Load(name, additive), std::move(onProgress));
}
void SceneAsyncLoader::LoadSceneProgress(const std::string& name, std::function<void(float, bool)> onProgress,
                                         bool additive) {
  Immortal::StartCoroutine(LoadWithProgress(name, std::move(onProgress), additive));
}
