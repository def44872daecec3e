// Gives scripts access to the game's services, and lets them restart the game.
#pragma once

#include "engine/Routine.h"
#include "engine/Value.h"

namespace LuaSystem {

struct LuaTransBase {
  // Ends the game at the end of the frame, and opens the launch scene again.
  static void Destory();
};

// Calls a script function later. It uses the task clock, which stops while the game has no focus.
class LuaTimerManager {
 public:
  static LuaTimerManager& Instance();
  // `time` is rounded up to whole seconds, counted from the next frame.
  void CallTimeFunc(float time, engine::Object* obj, engine::Function func);
  engine::Routine OneTimeCall(float time, engine::Ref<engine::Object> obj, engine::Function func);
};

}  // namespace LuaSystem
