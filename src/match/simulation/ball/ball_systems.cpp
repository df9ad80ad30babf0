/*
 * Hands the registration functions of the six ball systems to the registry; a new ball system has
 * to be added to this list.
 */
#include "match/simulation/systems/system_registry.h"

namespace match {

void RegisterBallSystems(SystemRegistry& registry) {
  REGISTER_SYSTEMS(registry, RegisterBallParametricMovementSystem, RegisterBallServingCleanupSystem,
                   RegisterBallStrokeCollisionCleanupSystem, RegisterBallStrokeCreateCollisionSystem,
                   RegisterBallStrokeSystem, RegisterBallThrowStateCreateSystem);
}

}  // namespace match
