// A part of a scene object. Classes override the callbacks they need and pay for no others. Callbacks are public.
#pragma once

#include <memory>
#include <type_traits>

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

// What the layout, drawing and touch passes of a canvas look for, in every object and every frame.
enum class UiRole : uint8_t { None, Graphic, Group, Mask, Layout };

class Component : public Object {
 public:
  UiRole uiRole = UiRole::None;

  // Called once, inside the call that creates or instantiates the component, or first activates its object.
  virtual void Awake() {}
  // Both are called inside the call that changes the component's activity.
  virtual void OnEnable() {}
  virtual void OnDisable() {}
  // Called once, before the first of the frame's other callbacks.
  virtual void Start() {}
  virtual void Update() {}
  virtual void LateUpdate() {}
  virtual void FixedUpdate() {}
  // Called after OnDisable, and only if Awake was called.
  virtual void OnDestroy() {}
  // Draws developer panels, after the picture.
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

  // Calls OnEnable, OnDisable or Awake when the object's activity and the component's own flag ask for it.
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
