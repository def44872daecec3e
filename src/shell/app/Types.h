#pragma once

namespace app {

// Describes every class of the program that content, scripts, interface events or clips reach by name.
void RegisterAllTypes();

}  // namespace app
