// Ties a view to the script module that has the view's name.
#pragma once

#include <map>
#include <memory>
#include <mutex>
#include <queue>
#include <string>
#include <vector>

#include "core/ParseDataThread.h"
#include "engine/SceneObject.h"
#include "engine/Value.h"

namespace LuaSystem {

class LuaBehaviour : public engine::Component {
 public:
  // Where memory is short, hidden views release their pictures.
  static inline bool UseViewSpriteReplace = false;
  static void Init();

  // Adds a function to a button. All added ones are called, but only the first for an object's name is remembered. A
  // negative index means no click sound.
  void AddClick(engine::SceneObject* object, engine::Function function, int soundIdx);
  void RemoveClick(engine::SceneObject* object);
  // Forgets the functions. The buttons can still be clicked, but that only writes a line in the console.
  void ClearClick();

  void Awake() override;
  void OnEnable() override;
  void Start() override;
  void OnDisable() override;
  void OnDestroy() override;
  void OnClick();
  void OnClickEvent(engine::SceneObject* object);

 private:
  void BindView(bool bind);
  std::map<std::string, std::shared_ptr<engine::Function>> buttons;  // shared with the buttons' listeners
};

struct ThreadEvent {
  std::string Key;
  std::vector<engine::Value> evParams;
};

// Collects events for background work. As nothing works on them yet, the oldest ones are dropped.
class ThreadManager : public engine::Component {
 public:
  static void AddEvent(const ThreadEvent& ev, std::function<void(const NotiData&)> fun);

 private:
  static constexpr size_t kMost = 100;
  static std::mutex m_lockObject;
  static std::queue<ThreadEvent> events;
  static std::function<void(const NotiData&)> func;
};

}  // namespace LuaSystem
