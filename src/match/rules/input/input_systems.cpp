/*
 * Defines how the player input systems are grouped into features and registers the systems
 * themselves. A feature can contain another one by name, as the player input feature does with the
 * aim systems. The names are plain strings that the compiler doesn't check against the classes, so
 * renaming a system means changing its entry too.
 */
#include "match/rules/input/input_systems.h"

#include "match/simulation/systems/system_registry.h"

namespace match {

namespace {

// Order matters here. Touches must exist before aims and moves are made from them, the rally is
// stamped after the other inputs are created, and the sanitizer comes last to see the finished
// move targets.
const FeatureOrder kFeatures[] = {
    {"PlayerInputSystems",
     "Player Input Systems",
     {"InputHandlerSystem", "AimSystems", "StrokeInfoCleanUpSystem", "CreateStrokeInfoFromAimSystem",
      "ComputeStrokeSystems", "FillAimWithStrokeInfoSystem", "StrokeScheduleSystems",
      "StrokePowerDumpDebugVisualSystem", "PlayerInputCreateSystems", "PlayerMoveInputSanitizerSystem"}},
    {"AimSystems", "Aim Systems", {"StartAimSystem", "SwipeAimSystem"}},
    {"StrokeScheduleSystems",
     "Stroke Schedule Systems",
     {"SavedStrokeInputCleanupSystem", "CreateSavedStrokeInputSystem"}},
    {"PlayerInputCreateSystems",
     "Player Input Create Systems",
     {"StrokeInputCreatorSystem", "PlayerThrowInputCreatorSystem", "ReceiveBallInputCreateSystem",
      "PlayerMoveInputCreatorSystem", "TimeToOpponentStrikeInputCreatorSystem", "NoStrokeInputCreatorSystem",
      "RallyIdentifierInputSystem"}},
};

}  // namespace

void RegisterInputSystems(SystemRegistry& registry) {
  RegisterFeatures(registry, kFeatures);
  REGISTER_SYSTEMS(registry, RegisterAimSystems, RegisterAutomaticInputSystems, RegisterBallScoreSystems,
                   RegisterCleanupSystems, RegisterInputHandlerSystem, RegisterPlayerInputCreatorSystems,
                   RegisterPlayerMoveInputCreatorSystem, RegisterPlayerMoveInputSanitizerSystem,
                   RegisterPolarGaussianStrokeScheduleSystem, RegisterSavedStrokeSystems,
                   RegisterStrokeInputSystems, RegisterStrokePowerDumpSystem, RegisterSwipeTimeToLandSystem);
}

}  // namespace match
