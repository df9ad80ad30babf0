#pragma once

#include "engine/core/event.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/matchmaking/matchmaking_client.h"

namespace analytics {
class RudaraAnalytics;
}
namespace configuration {
class IClientConfigProvider;
class IRuntimeConfiguration;
struct RemoteConfiguration;
}  // namespace configuration
namespace foundation {
class IClock;
}
namespace net {
class IMetagameAsyncClientQueue;
}  // namespace net
namespace platform {
class IOrvanePlatform;
}

namespace metagame {

class AchievementsManager;
class GameStatsManager;
class IChatClient;
class IRewardClaimer;
class MetagameBattleRequestsClient;
class MetagameCheerUpBagClient;
class MetagameClubClient;
class MetagameClubLeagueClient;
class MetagameClubSlamClient;
class MetagameFriendsClient;
class MetagameQuestsClient;
class MetagameSyncClient;
class Player;
struct MetagameConfigCollection;

// The clients that live as long as the session, because most of them update the caches whenever the back end
// reports news. All other clients are created where they are needed.
struct SessionClients {
  std::shared_ptr<MetagameSyncClient> Sync;
  std::shared_ptr<MetagameFriendsClient> Friends;
  std::shared_ptr<MetagameBattleRequestsClient> BattleRequests;
  std::shared_ptr<MetagameClubSlamClient> ClubSlam;
  std::shared_ptr<MetagameClubLeagueClient> ClubLeague;
  std::shared_ptr<MetagameClubClient> Club;
  std::shared_ptr<MetagameCheerUpBagClient> CheerUps;
  std::shared_ptr<MetagameQuestsClient> Quests;
  std::shared_ptr<IChatClient> Chat;
  MatchmakingClient::Services Matchmaking;  // used by all searches for matches

  // These report the player's progress to Google Play while the player is signed in there. Null without
  // Google Play.
  std::shared_ptr<AchievementsManager> Achievements;
  std::shared_ptr<GameStatsManager> GameStats;
  core::Connection SignedIn, ConfigChanged;
};

struct ClientSources {
  std::shared_ptr<metagame::Player> Player;
  const MetagameCacheCollection& Caches;
  const MetagameConfigCollection& Documents;
  std::shared_ptr<const match::LocalGameplayMatchFactory> MatchFactory;
  std::shared_ptr<net::IMetagameClient> Client;
  std::shared_ptr<net::IMetagameAsyncClientQueue> Queue;
  std::shared_ptr<platform::IOrvanePlatform> Platform;  // may be null
  std::shared_ptr<const configuration::IRuntimeConfiguration> Configuration;
  std::shared_ptr<const configuration::IClientConfigProvider> ClientConfig;
  std::shared_ptr<analytics::RudaraAnalytics> Analytics;
  std::shared_ptr<const foundation::IClock> Clock;
  std::shared_ptr<const IRewardClaimer> Rewards;
};

// Also sets the clients of caches that send requests themselves.
std::shared_ptr<const SessionClients> CreateSessionClients(const ClientSources& sources);

// Call after each load of the session. Loads into the caches what players needn't wait for. What can't be
// loaded stays as it was.
void RefreshInBackground(const SessionClients& clients, const MetagameCacheCollection& caches,
                         std::shared_ptr<net::IMetagameClientQueue> queue,
                         const configuration::RemoteConfiguration& remote);

}  // namespace metagame
