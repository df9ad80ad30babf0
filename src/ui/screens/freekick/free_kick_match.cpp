#include "ui/screens/freekick/free_kick_match.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/scene_object.h"
#include "foundation/security/unique_id.h"
#include "match/assembly/client/ball_machine_settings.h"
#include "match/model/match_type.h"
#include "metagame/model/metagame_config_collection.h"
#include "modes/free_kick/free_kick_hud.h"
#include "modes/free_kick/free_kick_presentation.h"
#include "presentation/assembly/match_art.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/hud/gameplay_basic_view_controller.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/screens/freekick/free_kick_tutorial.h"
#include "ui/screens/match/match_frame.h"

namespace ui {

static BallMachineMatch BuildFreeKick(const Services& services, const MatchFrame& frame,
                                      match::PlayerGameplayProfile player) {
  auto settings = match::BallMachineSettings(match::ClientMatchKind::FreeKick, std::move(player), "Tour4",
                                             *services->Configs);
  settings.BallMachine = modes::kFreeKickMachine;
  settings.Match.MatchType = match::MatchType::MatchTypeFreeKick;
  settings.Match.TourId = kFreeKickTour;
  if (services->Analytics) settings.Services.Provide(services->Analytics);
  return BallMachineMatch::Build(
      std::move(settings), services, frame.Wireframe(),
      std::make_shared<modes::FreeKickPresentation>(std::make_shared<presentation::GameplayAssetsFactory>(),
                                                    services->MatchArt));
}

FreeKickMatch::FreeKickMatch(const Services& services, std::shared_ptr<MatchFrame> frame,
                             metagame::FreeKickMatchData record, match::PlayerGameplayProfile player,
                             Callbacks callbacks)
    : _frame(std::move(frame)), _built(BuildFreeKick(services, *_frame, std::move(player))) {
  core::Transform& screen = _built.Screen->TView().GetTransform();
  modes::FreeKickSetup setup{.Match = std::move(record),
                             .TrackMatchProgress = std::move(callbacks.Track),
                             .EndMatch = std::move(callbacks.Finish),
                             .HUD = core::Make<modes::FreeKickGameplayHUDViewController>(screen),
                             .TutorialCompleted = std::move(callbacks.Learned)};
  if (setup.Match.IsTutorial) setup.Tutorial = &FreeKickTutorialView::Create(services, *_built.Screen);
  modes::SetupFreeKick(*_built.Match, setup,
                       _built.Presentation->Pool(core::SceneObject::Create("FreeKick")).GetTransform());
  _built.Screen->SetLumettaMarker("FreeKick");
  _frame->Present(_built.Screen);
}

FreeKickMatch::~FreeKickMatch() { _frame->Close(); }

// A low target first, then a high one, and nobody in the way.
metagame::FreeKickMatchData FreeKickMatch::TutorialRecord(const std::string& characterId, bool isForced) {
  constexpr int32_t balls = 5, points = 2;
  metagame::FreeKickMatchData record{.MatchId = foundation::UniqueId::Generate().ToString(),
                                     .TotalBalls = balls,
                                     .MaxGoals = balls,
                                     .IsTutorial = true,
                                     .IsForcedTutorial = isForced,
                                     .CharacterID = characterId};
  for (const char* place : {"goalBottomCenter", "goalTopCenter"})
    record.Stages.push_back(
        {.Target = metagame::FreeKickTargetData{.Position = place, .ScoreMultiplier = points}});
  return record;
}

}  // namespace ui
