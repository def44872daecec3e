// A part of a scene object. Classes override the callbacks they need and pay for no others. Callbacks are public.
#pragma once

#include <memory>
#include <type_traits>
#include <utility>

#include "engine/Object.h"

namespace engine {

class SceneObject;
class Transform;
class Collider;
class Routine;
struct RoutineRun;
using RoutineHandle = std::shared_ptr<RoutineRun>;

using CallbackMask = uint32_t;
enum Callback : CallbackMask {
  kStart = 1,
  kUpdate = 2,
  kLateUpdate = 4,
  kFixedUpdate = 8,
  kPanel = 16,
  kApplication = 32,
};

// What the interface's passes look for in every object of a canvas, every frame.
enum class UiRole : uint8_t { None, Graphic, Group, Mask, Layout };

class Component : public Object {
 public:
  UiRole uiRole = UiRole::None;

  // Once, inside the call that creates, instantiates or first activates it.
  virtual void Awake() {}
  // Inside the call that changes its activity.
  virtual void OnEnable() {}
  virtual void OnDisable() {}
  // Once, before anything else it is called for in a frame.
  virtual void Start() {}
  virtual void Update() {}
  virtual void LateUpdate() {}
  virtual void FixedUpdate() {}
  // After OnDisable, only if it ever woke.
  virtual void OnDestroy() {}
  // Developer panels, after the picture is drawn.
  virtual void OnPanel() {}
  virtual void OnTriggerEnter(Collider& other) {}
  virtual void OnTriggerExit(Collider& other) {}
  virtual void OnApplicationFocus(bool focused) {}
  virtual void OnApplicationPause(bool paused) {}
  virtual void OnApplicationQuit() {}

  SceneObject& Owner() const { return *owner_; }
  Transform& GetTransform() const;
  const std::string& Name() const override;
  const TypeInfo& Type() const override { return *type_; }

  // The component's own flag; whether it runs also depends on its object.
  bool Enabled() const { return enabled_; }
  void SetEnabled(bool enabled);
  bool IsRunning() const { return running_; }

  // The first step runs inside the call. The routine ends when the component is destroyed or its object becomes
  // inactive, not when the component is merely disabled.
  RoutineHandle StartRoutine(Routine routine);
  void StopRoutine(const RoutineHandle& routine);
  void StopAllRoutines();

  template <class T>
  T* GetComponent() const;

 protected:
  void OnRetire() override;

 private:
  friend class SceneObject;
  friend class ComponentLists;
  friend class RoutineRunner;

  // Brings the callbacks in line with the activity of the object and the own flag.
  void Refresh();

  bool enabled_ = true;
  bool awake_ = false;
  bool running_ = false;
  bool started_ = false;
  uint16_t routines_ = 0;
  CallbackMask callbacks_ = 0;
  uint64_t order_ = 0;
  SceneObject* owner_ = nullptr;
  const TypeInfo* type_ = nullptr;
};

namespace detail {

template <class T, class F>
constexpr bool IsFromComponent(F T::*) {
  return std::is_same_v<T, Component>;
}

template <class T>
CallbackMask CallbacksOf() {
  if constexpr (std::is_base_of_v<Component, T>) {
    CallbackMask mask = 0;
    if (!IsFromComponent(&T::Start)) mask |= kStart;
    if (!IsFromComponent(&T::Update)) mask |= kUpdate;
    if (!IsFromComponent(&T::LateUpdate)) mask |= kLateUpdate;
    if (!IsFromComponent(&T::FixedUpdate)) mask |= kFixedUpdate;
    if (!IsFromComponent(&T::OnPanel)) mask |= kPanel;
    if (!IsFromComponent(&T::OnApplicationFocus) || !IsFromComponent(&T::OnApplicationPause) ||
        !IsFromComponent(&T::OnApplicationQuit))
      mask |= kApplication;
    return mask;
  } else {
    return 0;
  }
}

}  // namespace detail
}  // namespace engine
