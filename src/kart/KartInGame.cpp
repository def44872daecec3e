/*
 * Gives the world position of a back wheel's node, or nothing for other wheels.
 */
#include "kart/KartInGame.h"

std::optional<engine::Vector3> KartInGame::GetBackWheelPos(RzWheelPos wheel) const {
  const Transform* node = wheel == WP_LB ? tyrePrintLeftTrans : wheel == WP_RB ? tyrePrintRightTrans : nullptr;
  if (!node) return {};
  return node->Position();
}
