#include "presentation/hud/hud_systems.h"

#include "match/simulation/systems/add_system.h"
#include "presentation/devtools/debug_hud_system.h"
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

  match::AddSystem<RefereeMessageSystem>(registry, "RefereeMessageSystem");
  match::AddSystem<RefereeOfficialReviewMessageSystem>(registry, "RefereeOfficialReviewMessageSystem");
  match::AddSystem<GameplayMessageSystem>(registry, "GameplayMessageSystem");
  match::AddSystem<GameplayShortLivedMessageRequestSystem>(registry,
                                                           "GameplayShortLivedMessageRequestSystem");
  match::AddSystem<GameplayShortLivedMessageShowSystem>(registry, "GameplayShortLivedMessageShowSystem");
  match::AddSystem<GameplayShortLivedMessageRequestCleanupSystem>(
      registry, "GameplayShortLivedMessageRequestCleanupSystem");
  match::AddSystem<ServeCountdownVisualSystem>(registry, "ServeCountdownVisualSystem");
  match::AddSystem<StrokeTypeIndicatorSystem>(registry, "StrokeTypeIndicatorSystem");
  match::AddSystem<BoosterVisualSystem>(registry, "BoosterVisualSystem");
  match::AddSystem<EmojiVisualSystem>(registry, "EmojiVisualSystem");
  match::AddSystem<FollowPlayerVisualSystem>(registry, "FollowPlayerVisualSystem");
  match::AddSystem<TutorialProgressUpdateSystem>(registry, "TutorialProgressUpdateSystem");
  match::AddSystem<GameplayScoresSystem>(registry, "GameplayScoresSystem");
  match::AddSystem<devtools::DebugHUDSystem>(registry, "DebugHUDSystem");
}

}  // namespace presentation
