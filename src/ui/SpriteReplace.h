#pragma once

#include "engine/SceneObject.h"

// Gives the pictures of hidden views back to machines with little memory. Nothing is given back yet.
struct SpriteReplaceMgr {
  static void Reset() {}
  static void SwapOut(engine::SceneObject&) {}
  static void SwapIn(engine::SceneObject&) {}
};
