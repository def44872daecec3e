/*
 * Finds or makes the lasting host object, initialises it once, and in each update serves the LAN
 * room before it moves the state machine on.
 */
#include "race/RzGame.h"

#include "config/RzConfig.h"
#include "effects/RzGFXQuality.h"
#include "engine/Time.h"
#include "engine/Types.h"

RzGame* RzGame::Instance() {
  if (instance_) return instance_;
  engine::SceneObject* object = engine::scenes::FindObject("_RzGame__");
  if (!object) object = engine::SceneObject::Create("_RzGame__");
  RzGame& game = object->GetOrAddComponent<RzGame>();
  engine::Persist(*object);
  instance_ = &game;  // set before Init, which calls code that asks for it
  try {
    game.Init();
  } catch (...) {
    // Forgotten again, so that the next call repeats the initialisation and does not return a
    // half-prepared host.
    instance_ = nullptr;
    throw;
  }
  return &game;
}

void RzGame::Init() {
  RzConfig::Instance().LoadAllEx();
  RzGFXQuality::Instance().ReInit();
  gsMgr.Reset();
}

void RzGame::Update() {
  UpdateLanRoom();
  gsMgr.Update(engine::Time::deltaTime);
}
