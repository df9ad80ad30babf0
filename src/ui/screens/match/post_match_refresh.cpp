#include "ui/screens/match/post_match_refresh.h"

#include "analytics/rudara_analytics.h"
#include "assets/factories/tour_assets.h"
#include "foundation/time/clock.h"
#include "match/netcode/messages/end_match_player_result.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/clubs/metagame_club_cache.h"
#include "metagame/clubs/metagame_club_slam_client.h"
#include "metagame/events/blitz.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/metagame_providers_collection.h"
#include "metagame/events/tournament_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_client.h"
#include "metagame/progress/metagame_season_client.h"
#include "metagame/progress/trophy_road_cache.h"
#include "metagame/rewards/player_rewarder.h"
#include "metagame/session_clients.h"
#include "metagame/shop/metagame_shop_client.h"
#include "metagame/social/metagame_leagues_client.h"
#include "presentation/assembly/match_art.h"
#include "ui/screens/common/rating.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/mainhub/popups/main_hub_requests.h"

namespace ui {

void PostMatchRefresh::Refresh(const match::EndMatchPlayerResult& result, std::function<void()> decided) {
  const bool hasLost = result.SoftCurrencyDelta < 1;
  MainHubRequests& requests = *_services->HubRequests;
  if (hasLost) {
    OnLost(result);
    requests.Rating = false;
    decided();
  } else {
    requests.Rating |= Rating(_services).ShouldPresentRating();
    requests.LeagueRankUp.reset();
    FindRankUp(_services, result.LeaguePoints, std::move(decided)).Forget();
  }
  RefreshCaches();
}

void PostMatchRefresh::OnLost(const match::EndMatchPlayerResult& result) const {
  MainHubRequests& requests = *_services->HubRequests;
  if (result.Offer && result.Offer->HasOffer()) requests.DoubleLossOffer = true;
  const metagame::MetagameTourConfigs& tours = *_services->Configs->TourConfig;
  if (tours.TourExists(result.TourId) &&
      _services->Caches->PlayerCache->SoftCurrency() < tours.GetTourById(result.TourId).EntryFee)
    requests.BankruptOnLastMatch = true;
}

// Waits for the ranking for two seconds at most.
core::Task<> PostMatchRefresh::FindRankUp(Services services, int32_t leaguePoints,
                                          std::function<void()> decided) {
  constexpr int32_t patience = 2;
  const auto caches = services->Caches;
  const core::Task<metagame::LeagueRanking> asked =
      CreateLeaguesClient(services)->GetTopnLeague(patience, true);
  co_await asked.Ended();
  if (services && asked.HasSucceeded()) {
    using Adapter = metagame::LeagueRankingAdapter;
    metagame::LeagueRanking ranking = asked.Get();
    Adapter::Adapted adapted = Adapter::AdaptRankingPrePlayerMatch(std::move(ranking.Entries), leaguePoints);
    const int32_t previous = caches->LeagueCache->PlayerPreviousPosition(), next = adapted.NewPosition;
    if (previous >= 1 && next >= 1 && next < previous) {
      Adapter::MovePlayerToRank(adapted.Entries, adapted.PreviousPosition, previous);
      ranking.Entries = std::move(adapted.Entries);
      services->HubRequests->LeagueRankUp = {std::move(ranking), previous, next};
    }
  }
  asked.Forget();
  decided();
}

// Refreshes each cache on its own. Those that can't be loaded stay as they were.
void PostMatchRefresh::RefreshCaches() const {
  const metagame::MetagameCacheCollection& caches = *_services->Caches;
  CreateShopClient(_services)->RefreshShop().Forget();
  if (caches.ClubCache->IsClubSlamVisible()) _services->Clients->ClubSlam->RefreshCycle(false);
  CreateSeasonClient(_services)->RefreshSeason();
  CreatePlayerClient(_services).CheckVersionAndFillConfigAsync().Forget();
  caches.EventsCache->RefreshEvents().Forget();
  const auto blitz = caches.EventsCache->BlitzCache();
  if (blitz->IsEnabled() && !blitz->IsAvailable()) blitz->UpdateData().Forget();  // may be unlocked now
  RefreshTournament(_services).Forget();
  _services->Providers->TryToRefresh(_services->Clock->Now()).Forget();
  caches.TrophyRoadCache
      ->TryToRefresh([tours = _services->MatchArt->Tours](const std::string& asset) {
        tours->SetTourAssetsOverride("GrandTour", asset);
      })
      .Forget();
}

core::Task<> PostMatchRefresh::RefreshTournament(Services services) {
  const auto events = services->Caches->EventsCache;
  const core::Task<bool> refreshed = events->RefreshTournamentAsync("");
  if (!co_await refreshed || !services) co_return;
  const auto tournament = events->TournamentCache()->SignedTournament();
  if (!tournament || tournament->Brackets.empty()) co_return;
  const metagame::TournamentBracket& bracket = tournament->LastBracket();
  const metagame::TournamentPlayerEntry& entry = bracket.PlayerEntry();
  const bool isQualifying = tournament->State() == metagame::PlayerTournamentState::Qualify;
  const metagame::TournamentRound* active = tournament->Tournament.ActiveRound();
  services->Analytics->RefreshedTournament(entry.TotalMatches, bracket.Round.RoundType,
                                           isQualifying && bracket.IsQualified(entry.Rank),
                                           active ? active->RemainingActiveTime() : INT64_MAX);
}

}  // namespace ui
