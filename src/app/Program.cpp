/*
 * Runs the program from start to exit: Run brings up types, rooms, window and sound, loads the
 * given scene, stays in the frame loop until quit, then shuts down and returns the loop's exit
 * code.
 */
#include "app/Program.h"

#include <cstdlib>

#include "app/Types.h"
#include "engine/Console.h"
#include "engine/Frame.h"
#include "engine/Preferences.h"
#include "engine/Rooms.h"
#include "engine/SceneLoading.h"
#include "engine/Sound.h"
#include "engine/Window.h"

namespace app {

using namespace engine;

void Start(const std::string& scene) {
  if (std::getenv("RONDEL_VERBOSE")) console::verbose = true;
  RegisterAllTypes();
  StartRooms();
  Window::Open("Rondel", 1280, 720);
  Sound::Open();
  scenes::Load(scene);
}

void Stop() {
  frame::Shutdown();
  frame::ClearSteps();
  Sound::Close();
  Window::Close();
  // Saved last, so that preferences set while the parts above shut down are written too.
  Preferences::Save();
}

int Run(const std::string& scene) {
  Start(scene);
  int code = frame::RunUntilQuit();
  Stop();
  return code;
}

}  // namespace app
