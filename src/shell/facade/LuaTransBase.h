// Where the scripts ask for the game's services, and how they start it anew.
#pragma once

#include "engine/Routine.h"
#include "engine/Value.h"

namespace LuaSystem {

struct LuaTransBase {
  // Tears everything down at the end of the frame and opens the launch scene again.
  static void Destory();
};

// Calls a script function later, on the task clock, which stands still without focus.
class LuaTimerManager {
 public:
  static LuaTimerManager& Instance();
  // After as many whole seconds as `time` needs, counted from the next frame.
  void CallTimeFunc(float time, engine::Object* obj, engine::Function func);
  engine::Routine OneTimeCall(float time, engine::Ref<engine::Object> obj, engine::Function func);
};

}  // namespace LuaSystem
