#include "presentation/hud/hud_systems.h"

#include "match/simulation/systems/add_system.h"
#include "presentation/devtools/debug_hud_system.h"
#include "presentation/devtools/visual_debug_system.h"
#include "presentation/hud/expressions/emoji_visual_system.h"
#include "presentation/hud/follow_player_visual_system.h"
#include "presentation/hud/messages/gameplay_message_system.h"
#include "presentation/hud/messages/referee_message_systems.h"
#include "presentation/hud/messages/serve_countdown_visual_system.h"
#include "presentation/hud/messages/short_lived_message_systems.h"
#include "presentation/hud/messages/stroke_type_indicator_system.h"
#include "presentation/hud/scores/gameplay_scores_system.h"
#include "presentation/hud/skills/booster_visual_system.h"
#include "presentation/hud/tutorial_progress_update_system.h"

namespace presentation {

void RegisterHudSystems(match::SystemRegistry& registry) {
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

  match::AddSystem<RefereeMessageSystem>(registry);
  match::AddSystem<RefereeOfficialReviewMessageSystem>(registry);
  match::AddSystem<GameplayMessageSystem>(registry);
  match::AddSystem<GameplayShortLivedMessageRequestSystem>(registry);
  match::AddSystem<GameplayShortLivedMessageShowSystem>(registry);
  match::AddSystem<GameplayShortLivedMessageRequestCleanupSystem>(registry);
  match::AddSystem<ServeCountdownVisualSystem>(registry);
  match::AddSystem<StrokeTypeIndicatorSystem>(registry);
  match::AddSystem<BoosterVisualSystem>(registry);
  match::AddSystem<EmojiVisualSystem>(registry);
  match::AddSystem<FollowPlayerVisualSystem>(registry);
  match::AddSystem<TutorialProgressUpdateSystem>(registry);
  match::AddSystem<GameplayScoresSystem>(registry);
  match::AddSystem<devtools::DebugHUDSystem>(registry);
  match::AddSystem<devtools::VisualDebugSystem>(registry);
}

}  // namespace presentation
