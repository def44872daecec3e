#include "app/Program.h"

#include "app/Types.h"
#include "engine/Frame.h"
#include "engine/Preferences.h"
#include "engine/SceneLoading.h"

namespace app {

using namespace engine;

void Start(const std::string& scene) {
  RegisterAllTypes();
  scenes::Load(scene);
}

void Stop() {
  frame::Shutdown();
  Preferences::Save();
}

int Run(const std::string& scene) {
  Start(scene);
  int code = frame::RunUntilQuit();
  Stop();
  return code;
}

}  // namespace app
