// Built-in content: resources by path, and scenes by name. Both come out of the bundle "builtin.ab" in the packaged
// folder.
#pragma once

#include <memory>
#include <string_view>

#include "engine/AsyncOperation.h"
#include "engine/Bundle.h"
#include "engine/SceneObject.h"

namespace engine {

using SceneLoad = std::shared_ptr<AsyncOperation>;

namespace scenes {

// The scene changes at the end of a frame, never inside the call. Unless `additive`, all other scenes end first: their
// destroy callbacks run before the new scene wakes. Persistent objects stay.
SceneLoad Load(std::string_view name, bool additive = false);
SceneLoad Unload(std::string_view name);

}  // namespace scenes

namespace resources {

Bundle* Builtin();
// The resource with this path (without file ending); none, without an error line, when it does not exist.
template <class T>
T* Load(std::string_view path) {
  Bundle* builtin = Builtin();
  return builtin ? builtin->TryLoad<T>(path) : nullptr;
}

}  // namespace resources
}  // namespace engine
