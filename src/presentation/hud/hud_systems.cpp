/*
 * Registers the systems that draw over a match: first the named feature with its list of systems,
 * then the systems themselves through their own registration functions.
 */
#include "presentation/hud/hud_systems.h"

namespace presentation {

void RegisterHudSystems(match::SystemRegistry& registry) {
  // The systems are listed by name as strings, so the compiler doesn't notice a misspelt or
  // renamed one. Keep the names in step with the classes.
  static const match::FeatureOrder features[] = {
      {"RegularMatchVisualSystems",
       "Regular Match Visual Systems",
       {"RefereeMessageSystem", "LineRefereeAnimationSystem", "RefereeOfficialReviewMessageSystem",
        "GameplayMessageSystem", "GameplayShortLivedMessageRequestSystem",
        "GameplayShortLivedMessageShowSystem", "GameplayShortLivedMessageRequestCleanupSystem",
        "TutorialProgressUpdateSystem", "GameplayScoresSystem", "ArenaAnimationSystem",
        "ServeCountdownVisualSystem", "OfficialReviewVisualSystem", "CourtLinesVisualSystem",
        "ServeTeleportCameraSystem"}},
  };
  RegisterFeatures(registry, features);
  // A new system over the match needs its registration function here as well.
  REGISTER_SYSTEMS(
      registry, RegisterBoosterVisualSystem, RegisterDebugHudSystem, RegisterEmojiVisualSystem,
      RegisterFollowPlayerVisualSystem, RegisterGameplayMessageSystem, RegisterGameplayScoresSystem,
      RegisterRefereeMessageSystems, RegisterServeCountdownVisualSystem, RegisterShortLivedMessageSystems,
      RegisterStrokeTypeIndicatorSystem, RegisterTutorialProgressUpdateSystem, RegisterVisualDebugSystem);
}

}  // namespace presentation
