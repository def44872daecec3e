// Whose karts are loaded together with the course.
#include "kart/KartInGame.h"
#include "race/SceneControl.h"
#include "setup/RzData.h"

void SceneModel::GenResNames() {
  allLoadPlayers.clear();
  prefabNames.clear();
  if (!Race().HasLoadedKarts()) return;
  for (const RzPlayerData* racer : Race().Racers()) {
    allLoadPlayers.push_back(*racer);
    KartInGame::GetAllResNames(*racer, prefabNames);
  }
}
