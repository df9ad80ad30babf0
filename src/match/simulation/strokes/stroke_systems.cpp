/*
 * Passes the register function of each stroke system to REGISTER_SYSTEMS, which declares and calls
 * them. The order here is not the order of execution, which the feature lists set.
 */
#include "match/simulation/systems/system_registry.h"

namespace match {

void RegisterStrokeSystems(SystemRegistry& registry) {
  REGISTER_SYSTEMS(registry, RegisterComputeTargetPositionSystem, RegisterCreateStrokeInfoFromAimSystem,
                   RegisterCreateStrokeInfoFromStrokeSystem, RegisterFillAimWithStrokeInfoSystem,
                   RegisterPlayerStrokeFailSystem, RegisterStrokeInfoCleanUpSystem,
                   RegisterStrokeOverrideSystem, RegisterStrokingStateSystem,
                   RegisterUnlockPlayerMovementSystem);
}

}  // namespace match
