// Races over a network stand above this room. What it needs of them is in online/, with two functions of RzLoading.
#pragma once

#include <memory>

class RzGameState;

std::unique_ptr<RzGameState> MakeLanGame();
std::unique_ptr<RzGameState> MakeWanGame();
// Hears the local network, where rooms are found between races, too.
void UpdateLanRoom();
