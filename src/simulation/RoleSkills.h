// The skill that only this driver has: charges, waiting times, and its begin. What it does are effects like those of items.
#pragma once

namespace sim {

class World;

// Finds each kart's skill row and sets its first waiting time. Called once, when the world has been made.
void PrepareRoleSkills(World& world);

// Called by StepItems.
void StepRoleSkill(World& world, int kart, float seconds);

}  // namespace sim
