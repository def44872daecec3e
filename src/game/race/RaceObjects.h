// Makes the objects that a race needs on its course.
#pragma once

#include <string>

#include "engine/Transform.h"

// Makes, below `root`, what every race scene has and what the course's track-base file lists. Hands camera, grid and
// HUD to RzVWorld. Throws when something is missing or damaged; the caller removes what has been made until then.
void BuildRaceObjects(const std::string& trackBase, engine::Transform& root);
