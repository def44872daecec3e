/*
 * Finds or makes the one scene object that hosts races, and has it load the configuration before
 * anybody gets it.
 */
#include "race/RzGame.h"

#include "config/RzConfig.h"
#include "engine/Types.h"

RzGame* RzGame::Instance() {
  if (instance_) return instance_;
  engine::SceneObject* object = engine::scenes::FindObject("_RzGame__");
  if (!object) object = engine::SceneObject::Create("_RzGame__");
  RzGame& game = object->GetOrAddComponent<RzGame>();
  engine::Persist(*object);
  game.Init();
  // Held only after Init has returned: if that throws, the next call finds the same object and
  // initialises it again.
  instance_ = &game;
  return &game;
}

void RzGame::Init() {
  RzConfig::Instance().LoadAllEx();
  state_ = RzGameStateEnum::GS_None;
}
