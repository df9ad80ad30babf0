/*
 * Enters the animation systems in the match's registry. A table first sets the features and the
 * order within them, then the systems' own register functions are called.
 */
#include "presentation/animation/animation_systems.h"

#include "match/simulation/systems/system_registry.h"

namespace presentation {

// An entry in a feature's list may be a system or another feature of the table: the serve bounce
// and celebration features take their places inside the character's. The names are plain strings,
// so renaming a system means changing its entry here too.
void RegisterAnimationSystems(match::SystemRegistry& registry) {
  // Systems further down have the last word on what a character does.
  static const match::FeatureOrder features[] = {
      {"CharacterVisualAnimationSystems",
       "Player Animation Systems",
       {"CharacterAnimationSpeedSystem", "RunDistanceSystem", "LegsVisualAnimationSystem",
        "ThrowAnimationSystem", "PrepareAnimationSystem", "FakeStrokeAnimationSystem", "BummerVisualSystem",
        "GiveUpVisualSystem", "FlyByVisualSystem", "StrokeAnimationSystem", "ServeBounceAnimationSystems",
        "CelebrationSystems", "ResetVisualSystem", "SmokeRunDisableSystem", "MinigameVisualSystem"}},
      {"ServeBounceAnimationSystems",
       "Serve Bounce Animation Systems",
       {"ServeIdleLifecycleSystem", "ServeBounceAnimationLifecycleSystem"}},
      {"CelebrationSystems",
       "Celebration Systems",
       {"CelebrationAddSystem", "CelebrationRemoveSystem", "CelebrationPlaySystem"}},
      {"AudienceRequestSystems", "Audience Request Systems", {"AudienceAnimationPointRequestSystem"}},
  };
  RegisterFeatures(registry, features);
  // The order here is alphabetical and says nothing about which system has the last word; that is
  // up to the table above. Some systems, such as the one for the line referee, are registered
  // without a place in the table.
  REGISTER_SYSTEMS(
      registry, RegisterArenaAnimationSystem, RegisterAudienceAnimationSystems, RegisterBummerVisualSystem,
      RegisterCelebrationAddSystem, RegisterCelebrationPlaySystem, RegisterCelebrationRemoveSystem,
      RegisterCharacterAnimationSpeedSystem, RegisterCharacterAnimationTimeSystem, RegisterCharacterIkSystem,
      RegisterFakeStrokeAnimationSystem, RegisterFlyByVisualSystem, RegisterGiveUpVisualSystem,
      RegisterLegsVisualAnimationSystem, RegisterLineRefereeAnimationSystem, RegisterMinigameVisualSystem,
      RegisterPlayerMovementVisualSystem, RegisterPlayerOrientationVisualSystem,
      RegisterPrepareAnimationSystem, RegisterResetVisualSystem, RegisterRunDistanceSystem,
      RegisterServeBounceAnimationLifecycleSystem, RegisterServeIdleLifecycleSystem,
      RegisterServiceIndicatorVisualSystem, RegisterSmokeRunDisableSystem, RegisterStrokeAnimationSystem,
      RegisterThrowAnimationCleanupSystem, RegisterThrowAnimationSystem);
}

}  // namespace presentation
