// Calls from the game into the scripts, and small functions that scripts use.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/SceneObject.h"
#include "engine/Value.h"

namespace LuaSystem {

class LuaUtil {
 public:
  // Calls "module.func" and returns its results. If the function is missing or no scripts are running, it does nothing
  // and gives none. The script's errors reach the caller.
  template <class... Args>
  static engine::Value CallMethod(std::string_view module, std::string_view func, const Args&... args) {
    const engine::Value values[] = {engine::Value(args)..., engine::Value()};
    return CallMethodWith(module, func, {values, sizeof...(Args)});
  }
  static engine::Value CallMethodWith(std::string_view module, std::string_view func, engine::Arguments args);

  static std::string GetFileText(const std::string& path);

  // Rounds to the nearest whole number, halves to the even one. Texts are read as decimal numbers.
  static int Int(const engine::Value& value);
  static int64_t Long(const engine::Value& value);
  // Rounds to two decimal places. As a float, 3.14 would reach the scripts as 3.1400001049042.
  static double Float(const engine::Value& value);
  static std::string Uid(const std::string& uid);
  static int64_t GetTime();

  static engine::SceneObject* Child(engine::SceneObject* object, const std::string& subnode);
  static engine::SceneObject* Peer(engine::SceneObject* object, const std::string& subnode);
  static void ClearChild(engine::Transform* transform);
  // Finds a component on the object at the path `subnode`.
  template <class T>
  static T* Get(engine::SceneObject* object, const std::string& subnode) {
    engine::SceneObject* found = Child(object, subnode);
    return found ? found->GetComponent<T>() : nullptr;
  }
  template <class T>
  static T* Get(engine::Component* component, const std::string& subnode) {
    return component ? Get<T>(&component->Owner(), subnode) : nullptr;
  }
  // Replaces all components of this type by a new one.
  template <class T>
  static T* Add(engine::SceneObject* object) {
    if (!object) return nullptr;
    for (T* old : object->GetComponents<T>()) engine::Destroy(old);
    return object->AddComponent<T>();
  }
  template <class T>
  static T* Add(engine::Component* component) {
    return component ? Add<T>(&component->Owner()) : nullptr;
  }

  static bool NetAvailable();
  static bool IsWifi();
  static int CheckRuntimeFile() { return 0; }  // only an authoring tool needs more
  // Asks for it: memory is cleaned once, in the next frame, however many ask.
  static void ClearMemory();

  // The scripts' number for the running platform. A desktop acts as a phone.
  static constexpr int kPlatform = 11;
};

}  // namespace LuaSystem
