// The game's door to the scripts, and small things that scripts ask for.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/SceneObject.h"
#include "engine/Value.h"

namespace LuaSystem {

class LuaUtil {
 public:
  // Calls "module.func" and gives its results; none, and nothing is called, while no script host runs or when the
  // function is missing. Errors of the script reach the caller.
  template <class... Args>
  static engine::Value CallMethod(std::string_view module, std::string_view func, const Args&... args) {
    const engine::Value values[] = {engine::Value(args)..., engine::Value()};
    return CallMethodWith(module, func, {values, sizeof...(Args)});
  }
  static engine::Value CallMethodWith(std::string_view module, std::string_view func, engine::Arguments args);

  static std::string GetFileText(const std::string& path);

  // Numbers to the nearest whole one, halves to the even neighbour; texts are decimal.
  static int Int(const engine::Value& value);
  static int64_t Long(const engine::Value& value);
  static float Float(const engine::Value& value);  // two places
  static std::string Uid(const std::string& uid);
  static int64_t GetTime();

  static engine::SceneObject* Child(engine::SceneObject* object, const std::string& subnode);
  static engine::SceneObject* Peer(engine::SceneObject* object, const std::string& subnode);
  static void ClearChild(engine::Transform* transform);
  // The component on the descendant at `subnode`.
  template <class T>
  static T* Get(engine::SceneObject* object, const std::string& subnode) {
    engine::SceneObject* found = Child(object, subnode);
    return found ? found->GetComponent<T>() : nullptr;
  }
  // In place of all of its kind.
  template <class T>
  static T* Add(engine::SceneObject* object) {
    if (!object) return nullptr;
    for (T* old : object->GetComponents<T>()) engine::Destroy(old);
    return object->AddComponent<T>();
  }

  static bool NetAvailable();
  static bool IsWifi();
  static int CheckRuntimeFile() { return 0; }  // tells something in an authoring tool only
  static void ClearMemory();

  // The code of the running platform, as the scripts know it. A desktop plays the part of a phone.
  static constexpr int kPlatform = 11;
};

}  // namespace LuaSystem
