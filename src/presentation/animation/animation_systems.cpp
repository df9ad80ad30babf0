#include "presentation/animation/animation_systems.h"

#include "match/simulation/systems/add_system.h"
#include "presentation/animation/arena_animation_system.h"
#include "presentation/animation/audience_animation_systems.h"
#include "presentation/animation/bummer_visual_system.h"
#include "presentation/animation/celebration_add_system.h"
#include "presentation/animation/celebration_play_system.h"
#include "presentation/animation/celebration_remove_system.h"
#include "presentation/animation/character_animation_speed_system.h"
#include "presentation/animation/character_animation_time_system.h"
#include "presentation/animation/character_ik_system.h"
#include "presentation/animation/fake_stroke_animation_system.h"
#include "presentation/animation/fly_by_visual_system.h"
#include "presentation/animation/give_up_visual_system.h"
#include "presentation/animation/legs_visual_animation_system.h"
#include "presentation/animation/line_referee_animation_system.h"
#include "presentation/animation/minigame_visual_system.h"
#include "presentation/animation/player_movement_visual_system.h"
#include "presentation/animation/player_orientation_visual_system.h"
#include "presentation/animation/prepare_animation_system.h"
#include "presentation/animation/reset_visual_system.h"
#include "presentation/animation/run_distance_system.h"
#include "presentation/animation/serve_bounce_animation_lifecycle_system.h"
#include "presentation/animation/serve_idle_lifecycle_system.h"
#include "presentation/animation/service_indicator_visual_system.h"
#include "presentation/animation/smoke_run_disable_system.h"
#include "presentation/animation/stroke_animation_system.h"
#include "presentation/animation/throw_animation_cleanup_system.h"
#include "presentation/animation/throw_animation_system.h"

namespace presentation {

void RegisterAnimationSystems(match::SystemRegistry& registry) {
  // Later ones have the last word on what a character does.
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

  // Between the steps of the simulation
  AddSystem<PlayerMovementVisualSystem>(registry);
  AddSystem<PlayerOrientationVisualSystem>(registry);
  AddSystem<CharacterAnimationTimeSystem>(registry);
  AddSystem<CharacterIKSystem>(registry);
  AddSystem<ServiceIndicatorVisualSystem>(registry);

  // Legs
  AddSystem<RunDistanceSystem>(registry);
  AddSystem<LegsVisualAnimationSystem>(registry);
  AddSystem<SmokeRunDisableSystem>(registry);

  // Strokes
  AddSystem<CharacterAnimationSpeedSystem>(registry);
  AddSystem<PrepareAnimationSystem>(registry);
  AddSystem<FakeStrokeAnimationSystem>(registry);
  AddSystem<StrokeAnimationSystem>(registry);

  // Serves
  AddSystem<ThrowAnimationSystem>(registry);
  AddSystem<ThrowAnimationCleanupSystem>(registry);
  AddSystem<ServeIdleLifecycleSystem>(registry);
  AddSystem<ServeBounceAnimationLifecycleSystem>(registry);

  // Reactions
  AddSystem<BummerVisualSystem>(registry);
  AddSystem<GiveUpVisualSystem>(registry);
  AddSystem<FlyByVisualSystem>(registry);
  AddSystem<CelebrationAddSystem>(registry);
  AddSystem<CelebrationRemoveSystem>(registry);
  AddSystem<CelebrationPlaySystem>(registry);
  AddSystem<ResetVisualSystem>(registry);
  AddSystem<MinigameVisualSystem>(registry);

  // Around the court
  AddSystem<LineRefereeAnimationSystem>(registry);
  AddSystem<ArenaAnimationSystem>(registry);
  AddSystem<AudienceAnimationPointRequestSystem>(registry);
  AddSystem<AudienceAnimationSystem>(registry);
}

}  // namespace presentation
