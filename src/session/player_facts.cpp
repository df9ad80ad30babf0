/*
 * Fills one PlayerFacts value from several caches at the moment of the call: the player cache with
 * its profile and highest unlocked tour, then the premium, tournament and region caches. Nothing
 * is kept between calls, so a caller who wants newer numbers has to call again.
 */
#include "session/player_facts.h"

#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/events/tournament_cache.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/regions/region_cache.h"
#include "metagame/shop/premium.h"
#include "ui/kit/localization/localization.h"

namespace session {

analytics::PlayerFacts ReadPlayerFacts(const std::string& publicId,
                                       std::shared_ptr<const metagame::MetagameCacheCollection> caches) {
  analytics::PlayerFacts facts{.PublicId = publicId, .Language = ui::Localization::GetSelectedLanguageId()};
  // The id and the language don't depend on the caches, so they are set even here. The other
  // fields keep their defaults.
  if (!caches) return facts;
  const metagame::MetagamePlayerCache& player = *caches->PlayerCache;
  const metagame::PlayerProfile& profile = player.Profile();
  const metagame::TourConfig& tour = player.HighestUnlockedTour();
  facts.Trophies = player.Trophies();
  facts.Gems = player.HardCurrency();
  facts.Coins = player.SoftCurrency();
  facts.TotalMatches = player.TotalMatches();
  facts.Wins = profile.Wins;
  facts.Mu = profile.EloMu;
  facts.Sigma = profile.EloSigma;
  facts.HighestTour = tour.TourNumber;
  facts.HighestTourId = tour.TourId;
  facts.IsPayer = profile.IsPayer;
  facts.IsSubscriber = caches->PremiumCache->IsActive();
  // The entry cost is set only if there is a signed tournament and it has a league. Otherwise the
  // field keeps its default.
  if (const auto& tournament = caches->EventsCache->TournamentCache()->SignedTournament())
    if (const metagame::TournamentLeague* league = tournament->League())
      facts.TournamentEntryCost = league->EntryCost;
  facts.MatchmakingRegion = caches->RegionCache->MatchmakingRegion();
  facts.Pings = caches->RegionCache->GetPings();
  return facts;
}

}  // namespace session
