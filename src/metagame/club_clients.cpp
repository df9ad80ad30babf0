/*
 * Builds a session's club clients and connects them to the shared queue and to the caches they
 * work on. The order matters: the slam client comes first because the club client is given it. The
 * caller receives them together as shared pointers and decides how long they live.
 */
#include "metagame/club_clients.h"

#include "metagame/clubs/metagame_cheer_up_bag_client.h"
#include "metagame/clubs/metagame_club_client.h"
#include "metagame/clubs/metagame_club_league_client.h"
#include "metagame/clubs/metagame_club_slam_client.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"

namespace metagame {

ClubClients CreateClubClients(const CacheSources& sources, const MetagameCacheCollection& caches,
                              std::shared_ptr<net::IMetagameClient> client,
                              std::shared_ptr<analytics::RudaraAnalytics> analytics) {
  const MetagameConfigCollection& documents = sources.Documents;
  ClubClients made;
  // Has to stand before made.Club, which would otherwise be handed a null slam client. `analytics`
  // can be moved because nothing further down uses it.
  made.Slam = std::make_shared<MetagameClubSlamClient>(sources.Queue, caches.ClubSlamCache,
                                                       caches.ClubSlamLineupCache, caches.ClubCache,
                                                       std::move(analytics));
  // Takes no metagame client, only the queue, two caches and two configs.
  made.League = std::make_shared<MetagameClubLeagueClient>(
      sources.Queue, caches.ClubLeagueCache, caches.BagCache, documents.TourConfig, documents.ClubSlamConfig);
  made.Club = std::make_shared<MetagameClubClient>(
      MetagameClubClient::Services{.Queue = sources.Queue,
                                   .Client = client,
                                   .ClubCache = caches.ClubCache,
                                   .ClubLeagueCache = caches.ClubLeagueCache,
                                   .PlayerCache = caches.PlayerCache,
                                   .ClubSlamClient = made.Slam,
                                   .ClubsConfig = documents.ClubsConfig,
                                   .Clock = sources.Clock,
                                   .Configuration = sources.Configuration});
  // Gets the same bag cache as the league client, and the same player cache and metagame client as
  // the club client.
  made.CheerUps = std::make_shared<MetagameCheerUpBagClient>(client, sources.Queue, caches.CheerUpBagCache,
                                                             caches.BagCache, caches.PlayerCache);
  return made;
}

}  // namespace metagame
