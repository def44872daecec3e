// The lists of components that are called in a frame. Used by Component and Frame only.
#pragma once

#include <string_view>
#include <vector>

#include "engine/Component.h"
#include "engine/Console.h"

namespace engine {

class ComponentLists {
 public:
  static void Add(Component& component);
  static void Forget() { anyGone_ = true; }
  // Removes destroyed components from the lists. Must run before their memory is freed.
  static void Compact();

  // Calls Start of all new components, and of those that these calls add.
  static void RunStarts();
  static void Update();
  static void LateUpdate();
  static void FixedUpdate();
  static void Panels();
  static void Application(void (*call)(Component& component));

 private:
  struct CallList {
    CallbackMask callback;
    std::vector<Component*> members;  // in order of creation
    std::vector<Component*> added;    // since the list was called last
    void Merge();
  };
  template <class F>
  static void CallAll(CallList& list, std::string_view what, F call);

  static CallList lists_[5];
  static std::vector<Component*> starting_;
  static bool anyGone_;
};

// Runs a callback. An exception ends only this callback: it is reported, and the frame goes on.
template <class F>
void Guarded(std::string_view what, const Component& component, F call) {
  try {
    call();
  } catch (...) {
    console::CaughtException(component.Name() + "." + std::string(what));
  }
}

}  // namespace engine
