// The touch controls of the scene by the name of their object, and the joysticks' axes by theirs. Settings and states
// can also be reached by name, as described at the end of the .cpp.
#pragma once

#include <map>
#include <string>

#include "input/BrixTouchBase.h"

class BrixTouchInput : public engine::Component {
 public:
  // Found in the scene, or made there.
  static BrixTouchInput& Instance();
  // Of two controls with one name, the first is found by it.
  static void Register(BrixTouchBase* ctrl) { Instance().RegisterControl(*ctrl); }
  // A control that is only disabled stays registered.
  static void UnRegister(BrixTouchBase* ctrl);

  // None for a name that nobody has, or whose control is gone.
  static BrixTouchBase* FindControl(const std::string& name);
  static BrixTouchAxis* FindAxis(const std::string& name);

 private:
  void RegisterControl(BrixTouchBase& ctrl);
  void RegisterAxis(BrixTouchBase& ctrl, BrixTouchAxis& axis);

  struct Axis {
    engine::Ref<BrixTouchBase> control;  // which owns it
    BrixTouchAxis* axis;
  };
  std::map<std::string, engine::Ref<BrixTouchBase>> controls;
  std::map<std::string, Axis> axes;
  static inline engine::Ref<BrixTouchInput> instance_;
};
