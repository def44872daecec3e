/*
 * Looks up a race's karts by index and tells the local kart's index; without such a kart they give
 * null and -1.
 */
#include "kart/RaceShown.h"

#include "kart/Rondel.h"
#include "setup/RzInGameData.h"

Rondel* RzRaceShown::GetKart(int idx) const {
  return idx >= 0 && idx < static_cast<int>(allVisKarts.size()) ? allVisKarts[static_cast<size_t>(idx)].Get() : nullptr;
}
int RzRaceShown::GetLocalIdx() const {
  const Rondel* kart = main_player;
  return kart ? kart->player_idx : -1;
}
int RzInGameData::GetLocalIdx() const { return ShownRace().GetLocalIdx(); }
