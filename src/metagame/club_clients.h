#pragma once

#include "metagame/session_caches.h"

namespace analytics {
class RudaraAnalytics;
}
namespace net {
class IMetagameClient;
}

namespace metagame {

class MetagameCheerUpBagClient;
class MetagameClubClient;
class MetagameClubLeagueClient;
class MetagameClubSlamClient;

// One for each session, as long as it lasts: through these the caches hear what other members do.
struct ClubClients {
  std::shared_ptr<MetagameClubSlamClient> Slam;
  std::shared_ptr<MetagameClubLeagueClient> League;
  std::shared_ptr<MetagameClubClient> Club;
  std::shared_ptr<MetagameCheerUpBagClient> CheerUps;
};

ClubClients CreateClubClients(const CacheSources& sources, const MetagameCacheCollection& caches,
                              std::shared_ptr<net::IMetagameClient> client,
                              std::shared_ptr<analytics::RudaraAnalytics> analytics);

}  // namespace metagame
