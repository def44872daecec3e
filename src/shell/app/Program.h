// The program around the game: types, folders, window, frame loop.
#pragma once

#include <string>

namespace app {

// Opens the window and the scene, and runs frames until the game quits; returns its exit code. With RONDEL_VERBOSE in
// the environment, the terminal shows all that is logged.
int Run(const std::string& scene);

// Does the same without the loop, for programs that run the frames themselves.
void Start(const std::string& scene);
void Stop();

}  // namespace app
