/*
 * Assembles a ball machine match and the screen that shows it, and ties their lifetimes together.
 * Build completes the settings with a presentation and the match services, turns them into a
 * match, and wraps the match's loop and view in a screen controller. The settings are moved into
 * the match factory halfway through, so whatever is needed later is taken out of them before that.
 */
#include "ui/screens/match/ball_machine_match.h"

#include "analytics/analytics_adapters.h"
#include "assets/bundles/download_pause.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/scene_object.h"
#include "match/assembly/client/match_factory.h"
#include "match/model/match_type.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_view_navigation_cache.h"
#include "modes/practice/ball_machine_presentation.h"
#include "presentation/assembly/match_art.h"
#include "presentation/boards/in_game_court_ads_handler.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/hud/gameplay_basic_view_controller.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/screens/match/built_match.h"
#include "ui/screens/match/shown_match.h"

namespace ui {

// A coach takes precedence over the match type: a coached bullseye match gets the tutorial's ads,
// and one without a coach gets the bullseye ads.
static configuration::InGameAdsEventData CourtAdsOf(const match::ClientMatch::Settings& settings,
                                                    const Services& services) {
  using Mode = configuration::InGameAdsConfiguration::GameMode;
  const bool isBullseye = settings.Match.MatchType == match::MatchType::MatchTypeBullseye;
  return services->Configuration->RemoteConfiguration().InGameAdsConfiguration.GetConfigurationFor(
      settings.Coach ? Mode::Tutorial
      : isBullseye   ? Mode::Bullseye
                     : Mode::Practice);
}

BallMachineMatch BallMachineMatch::Build(match::ClientMatch::Settings settings, const Services& services,
                                         std::shared_ptr<ISceneWireframe> wireframe,
                                         std::shared_ptr<modes::BallMachinePresentation> presentation) {
  BallMachineMatch built;
  built.Presentation = presentation
                           ? std::move(presentation)
                           : std::make_shared<modes::BallMachinePresentation>(
                                 std::make_shared<presentation::GameplayAssetsFactory>(), services->MatchArt);
  // The match and the returned struct share one presentation, so targets and views added through
  // the struct reach the running match.
  settings.Presentation = built.Presentation;
  const auto reports = AddMatchServices(settings, services);
  const bool isLesson = settings.Coach.has_value();
  const configuration::InGameAdsEventData courtAds = CourtAdsOf(settings, services);
  // Captured by the destroy callback below, which keeps it alive beyond this function. As a mere
  // local it would end when Build returns.
  const auto pause = std::make_shared<assets::DownloadPause>(services->MatchArt->Bundles);
  // Kept aside because MatchBuilt needs the client after `settings` has been moved from.
  const std::shared_ptr<match::GameplayClient> client = settings.Client;
  built.Match = services->MatchFactory->CreateClientMatch(std::move(settings));
  presentation::InGameCourtAdsHandler::Choose(courtAds);
  using presentation::GameplayBasicViewController;
  GameplayBasicViewController::Dependencies around{
      .GameLoop = std::shared_ptr<match::AbstractGameLoop>(built.Match, &built.Match->Loop()),
      .SceneWireframe = std::move(wireframe),
      .Analytics = reports,
      .Arena = &services->MatchArt->Arenas.Arena()};
  // Caches may be absent here; the controller then gets no navigation cache.
  if (services->Caches) around.ViewNavigationCache = services->Caches->NavigationCache;
  presentation::GameplayBasicView& view = built.Presentation->View();
  if (isLesson)
    built.Screen = core::Make<presentation::GameplayEmptyViewController>(view, std::move(around));
  else
    built.Screen = core::Make<GameplayBasicViewController>(view, std::move(around));
  // The callback holds its own reference to the match, so Destroy can still be called after the
  // returned struct is gone.
  built.Screen->SetDestroyObjectsCallback([match = built.Match, pause] { match->Destroy(); });
  MatchBuilt(client, *built.Match);
  return built;
}

}  // namespace ui
