// Race items: the slot of a kart, item boxes and coins, and everything that an item does from its use to its end.
#pragma once

#include <cstdint>

#include "simulation/ItemState.h"

namespace sim {

class World;

// One step for all karts and objects, after the karts have moved: presses of the item and skill buttons, running effects,
// objects on the road, boxes and coins. Afterwards KartItems::drive says how the effects change the next move.
void StepItems(World& world);

// A new item of this kind for the kart's slot, whatever it held before. `fromBox`: it rolls first and can be used afterwards.
void GiveItem(World& world, int kart, int kind, bool fromBox);

// Two karts have touched: a bomb changes hands, whoever rams throws the other one off.
void OnKartsTouched(World& world, int kart, int other);

}  // namespace sim
