/*
 * Enters the player systems in the registry in two steps: first the feature that groups the
 * movement systems in their order, then the register functions of the single systems. A new player
 * system needs its function in the second list, and a place in the feature if it belongs to the
 * movement sequence.
 */
#include "match/simulation/systems/system_registry.h"

namespace match {

void RegisterPlayerSystems(SystemRegistry& registry) {
  // The order inside the braces counts. The names are plain strings, so the compiler doesn't
  // notice if a system is renamed and its entry isn't.
  static const FeatureOrder features[] = {
      {"PlayerMovementSystems",
       "Player Movement Systems",
       {"PlayerParametricTimeSystem", "AutomaticWalkSystems", "RecoverSystems", "PlayerResponseSystem",
        "PlayerLetResponseSystem", "PlayerMovementSystem", "PlayerEndMatchMovementSystem"}},
  };
  RegisterFeatures(registry, features);
  // This list is alphabetical and doesn't repeat the feature's order: parametric time comes after
  // movement here, but before it there.
  REGISTER_SYSTEMS(
      registry, RegisterCleanServeSystem, RegisterLockedMovementRemoveSystem,
      RegisterLockedMovementTimeoutCreateSystem, RegisterLowStaminaEffectSystem, RegisterMoveSystem,
      RegisterPendingAutomaticWalkSystem, RegisterPlayerAgilityUpdateSystem,
      RegisterPlayerAutomaticWalkSystem, RegisterPlayerEndMatchMovementSystem,
      RegisterPlayerLetResponseSystem, RegisterPlayerMovementSystem, RegisterPlayerParametricTimeSystem,
      RegisterPlayerRecoverMovementCreateSystem, RegisterPlayerRecoverSystem, RegisterPlayerResponseSystem,
      RegisterPlayerRolesChangeSystem, RegisterPlayerServingMissSystem, RegisterPlayerSpeedUpdateSystem,
      RegisterPlayerStaminaSpeedUpdateSystem, RegisterPlayerStrokeCollisionSystem,
      RegisterPlayerStrokeSeedSystem, RegisterRecoverMovementSystem, RegisterServeThrowSystem,
      RegisterStaminaConsumptionOnStrokeSystem, RegisterStaminaConsumptionSystem,
      RegisterStaminaRecoverSystem, RegisterStringBuffOnReceive, RegisterStringBuffResetOnReceive,
      RegisterStrokeCounterSystems, RegisterTimeToOpponentStrikeClockSystem,
      RegisterTimeToOpponentStrikeInputCreatorSystem, RegisterTimeToOpponentStrikeSystem);
}

}  // namespace match
