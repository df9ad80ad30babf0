#include "ui/screens/match/shown_match.h"

#include "analytics/analytics_adapters.h"
#include "assets/bundles/download_pause.h"
#include "assets/factories/tour_assets.h"
#include "foundation/client/session_cache.h"
#include "match/assembly/client/match_factory.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/tournament_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/metagame_view_navigation_cache.h"
#include "metagame/player/player_tutorial_cache.h"
#include "metagame/progress/trophy_road_cache.h"
#include "presentation/assembly/match_art.h"
#include "presentation/assembly/match_presentation.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/input/swipe_calibration_view.h"
#include "ui/screens/common/tour_lock.h"
#include "ui/screens/match/built_match.h"
#include "ui/screens/match/profile_caches.h"

namespace ui {

namespace {

using match::PlayerGameplayProfile;

// In tournaments between teams, dresses both players in their teams' outfits and returns the local player's
// team. In matches against friends or giants there, players keep their own outfits, and the team is 0.
// Returns none for all other matches.
std::optional<int32_t> DressForTeams(match::MatchData& match, bool localIsFirst, const Services& services) {
  if (services->MatchArt->Tours->GetTourAssetsById(match.TourId)->SkinOverride.empty()) return std::nullopt;
  using namespace match::MatchType;
  if (match.MatchType == MatchTypeFriend || match.MatchType == MatchTypeBossMode) return 0;
  int32_t team = 0, opponents = 1;
  if (const auto& caches = services->Caches) {
    if (const auto& tournament = caches->EventsCache->TournamentCache()->SignedTournament()) {
      team = tournament->GetPlayerTeamID();
      opponents = tournament->GetOpponentTeamID();
    }
    // A replay that the opponent has shared is shown from their side: they count as the local player there.
    const PlayerGameplayProfile& opponent = localIsFirst ? match.P2 : match.P1;
    if (opponent.PlayerId == caches->PlayerCache->PublicId()) std::swap(team, opponents);
  }
  const auto dress = [&](PlayerGameplayProfile& player, int32_t itsTeam) {
    const auto character =
        std::ranges::find(player.EquippedItems, match::ItemType::CHARACTER, &match::PlayerItem::Type);
    if (character == player.EquippedItems.end()) return;
    const std::string outfit =
        services->MatchArt->Tours->GetSkinOverride(match.TourId, character->Id, itsTeam);
    if (!outfit.empty()) player.EquippedSkin = outfit;
  };
  dress(match.P1, localIsFirst ? team : opponents);
  dress(match.P2, localIsFirst ? opponents : team);
  return team;
}

// Hides both players' clubs while clubs aren't open to the local player, and always in single matches without a
// back end. A club with an empty name shows nothing; without a club, screens would say that the player has none.
void HideClubsUnlessOpen(match::MatchData& match, const Services& services) {
  if (services->Caches && AreClubsOpen(services)) return;
  for (PlayerGameplayProfile* player : {&match.P1, &match.P2}) player->Club = match::ClubNameAndBadge();
}

}  // namespace

std::shared_ptr<presentation::MatchPresentation> Present(match::ClientMatch::Settings& settings,
                                                         const Services& services) {
  const auto presentation = std::make_shared<presentation::MatchPresentation>(
      std::make_shared<presentation::GameplayAssetsFactory>(), services->MatchArt);
  match::MatchData& data = settings.Match;
  presentation->LocalPlayerTeam = DressForTeams(data, data.P1.PlayerId == settings.PublicId, services);
  HideClubsUnlessOpen(data, services);
  if (services->Caches) presentation->SlowdownFactor = services->Caches->PlayerCache->SlowdownFactor();
  settings.Presentation = presentation;
  return presentation;
}

std::shared_ptr<analytics::MatchReports> AddMatchServices(match::ClientMatch::Settings& settings,
                                                          const Services& services) {
  const match::MatchData& data = settings.Match;
  if (const auto& caches = services->Caches) {
    settings.Services.Provide<metagame::IMetagamePlayerCacheReadonly>(caches->PlayerCache);
    settings.Services.Provide<metagame::IPlayerTutorialCacheReadonly>(caches->TutorialCache);
    settings.Services.Provide<metagame::ITrophyRoadCache>(caches->TrophyRoadCache);
    settings.Services.Provide<metagame::IMetagameViewNavigationCache>(caches->NavigationCache);
  } else {
    const auto profile =
        std::make_shared<ProfileCaches>(data.P1.PlayerId == settings.PublicId ? data.P1 : data.P2);
    settings.Services.Provide<metagame::IMetagamePlayerCacheReadonly>(profile);
    settings.Services.Provide<metagame::IPlayerTutorialCacheReadonly>(profile);
  }

  const auto reports = std::make_shared<analytics::MatchReports>(
      services->Analytics ? services->Analytics : std::make_shared<analytics::RudaraAnalytics>(),
      std::make_shared<match::MatchData>(data), settings.PublicId);
  if (services->Caches && services->Caches->SessionCache)
    reports->SessionMetadata = services->Caches->SessionCache->SessionMetadata;
  settings.Services.Provide<match::IGameplayAnalytics>(reports);
  settings.Services.Provide<match::IConnectionAnalytics>(reports);
  settings.Services.Provide<match::IStrokeAnalytics>(reports);
  if (services->Analytics) {
    settings.Services.Provide<analytics::RudaraAnalytics>(services->Analytics);
    settings.Services.Provide<analytics::MatchReports>(reports);
  }

  settings.SwipeSensitivity = presentation::SwipeCalibrationViewController::ChosenSensitivity();
  return reports;
}

ShownMatch ShownMatch::Build(match::ClientMatch::Settings settings, const Services& services,
                             const MatchTerms& terms) {
  ShownMatch shown;
  shown.Presentation = Present(settings, services);  // first, as the reports contain what the players wear
  shown.Terms = terms;
  shown.Reports = AddMatchServices(settings, services);
  shown.Reports->StartMatch(services->Configs->TourConfig->GetTourById(settings.Match.TourId).TourNumber,
                            terms.IsTryAgain);
  shown.DownloadPause = std::make_shared<assets::DownloadPause>(services->MatchArt->Bundles);
  const std::string arena = services->MatchArt->Tours->GetTourAssetsById(settings.Match.TourId)->ArenaAssets;
  const std::shared_ptr<match::GameplayClient> client = settings.Client;
  shown.Match = services->MatchFactory->CreateClientMatch(std::move(settings));
  if (services->Analytics) services->Analytics->LogDeviceMemory("AfterCreateClientMatch", arena);
  MatchBuilt(client, *shown.Match);
  return shown;
}

}  // namespace ui
