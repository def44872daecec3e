#include "app/Program.h"

#include <malloc.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <vector>

#include "app/Types.h"
#include "config/LocalizationMgr.h"
#include "core/StringUtils.h"
#include "engine/Console.h"
#include "engine/Frame.h"
#include "engine/Preferences.h"
#include "engine/Rooms.h"
#include "engine/SceneLoading.h"
#include "engine/Sound.h"
#include "engine/Types.h"
#include "engine/Window.h"

namespace app {

using namespace engine;

// Large blocks, such as pictures, go back to the system when they are freed. By default the first ones that are freed
// teach malloc to keep all later ones. Blocks that a graphics driver takes for a single picture stay below this size:
// it would be a fifth slower otherwise.
static void GiveBackLargeBlocks() {
  constexpr int kLarge = 4 << 20;
  mallopt(M_MMAP_THRESHOLD, kLarge);
  mallopt(M_TRIM_THRESHOLD, kLarge);
}

void Start(const std::string& scene) {
  GiveBackLargeBlocks();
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
  Preferences::Save();
}

// Scenes that the program can start with. All others need a running game.
static const std::vector<std::string> kFirstScenes = {"launch", "gallery", "workshop", "screens"};

// Prints a message in the terminal, for when there is no window to show it.
static int Refuse(const char* textId, const std::vector<std::string>& param = {}) {
  std::fprintf(stderr, "%s\n", LocalizationMgr::Format(textId, param).c_str());
  return 1;
}

int Run(const std::string& scene) {
  RegisterAllTypes();
  if (!resources::Builtin()) return 1;  // an error line has been written
  if (std::find(kFirstScenes.begin(), kFirstScenes.end(), scene) == kFirstScenes.end())
    return Refuse("Tip_UnknownScene", {scene, StringUtils::Join(kFirstScenes, ", ")});
  Start(scene);
  int code = Window::IsSeen() ? frame::RunUntilQuit() : Refuse("Tip_NoDisplay");
  Stop();
  return code;
}

}  // namespace app
