// What a race has on its course, made into objects.
#pragma once

#include <string>

#include "engine/Transform.h"

// What every race scene has, and then what the course's track-base file lists, all below `root`. Hands camera, grid and
// HUD to the race. Throws for what is missing or damaged; what was made until then stays.
void BuildRaceObjects(const std::string& trackBase, engine::Transform& root);
