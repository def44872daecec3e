/*
 * Loads the prefab behind each shared template and stores it in Template when the load calls back.
 */
#include "ui/UiMarks.h"

#include "resource/ResourceManager.h"

template <int kWhich>
void SharedTemplate<kWhich>::Init() {
  static constexpr const char* kNames[][2] = {
      {"RedPoint", "RedPointItem"}, {"NewTag", "NewTagItem"}, {"ItemCell", "ItemCellItem"}};
  LuaSystem::ResourceManager::LoadPrefab(kNames[kWhich][0], kNames[kWhich][1], [](engine::Object* asset) {
    Template = dynamic_cast<engine::SceneObject*>(asset);
  });
}
// Init's body is visible only here, so each index needs its own line.
template struct SharedTemplate<0>;
template struct SharedTemplate<1>;
template struct SharedTemplate<2>;
