#include "race/RzGame.h"

#include <filesystem>

#include "config/RzConfig.h"
#include "engine/Console.h"
#include "engine/Files.h"
#include "engine/Types.h"

RzGame* RzGame::Instance() {
  if (instance_) return instance_;
  engine::SceneObject* object = engine::scenes::FindObject("_RzGame__");
  if (!object) object = engine::SceneObject::Create("_RzGame__");
  RzGame& game = object->GetOrAddComponent<RzGame>();
  engine::Persist(*object);
  game.Init();
  instance_ = &game;
  return &game;
}

void RzGame::Init() {
  try {
    RzConfig::Instance().LoadAllEx();
  } catch (const std::exception& error) {
    // A damaged patched copy must not end every start from now on.
    std::string patched = RzConfig::PatchedPath();
    if (!engine::files::Exists(patched)) throw;
    std::error_code failure;
    std::filesystem::rename(patched, patched + ".damaged", failure);
    if (failure) throw;
    engine::console::Error(std::string(error.what()) + "; put aside as " + patched +
                           ".damaged, the built-in tables are used");
    RzConfig::Instance().LoadAllEx();
  }
  state_ = RzGameStateEnum::GS_None;
}
