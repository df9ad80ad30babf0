#pragma once

#include "metagame/caches/metagame_cache_collection.h"

namespace configuration {
class IRuntimeConfiguration;
}
namespace foundation {
class IClock;
}
namespace json {
class Value;
}
namespace net {
class IMetagameClientQueue;
}

namespace metagame {

class Player;
struct MetagameConfigCollection;
struct Quest;

struct CacheSources {
  std::shared_ptr<metagame::Player> Player;
  const MetagameConfigCollection& Documents;
  std::shared_ptr<const configuration::IRuntimeConfiguration> Configuration;
  std::shared_ptr<const foundation::IClock> Clock;
  std::shared_ptr<net::IMetagameClientQueue> Queue;  // null: no back end; only the first tour is open
  std::shared_ptr<MetagameViewNavigationCache> Navigation;
  std::function<bool(const std::string& itemId)> HasItemAsset;  // if not set, all items have one
  std::function<std::string(const Quest&)> QuestName = [](const Quest&) { return ""; };  // the localised name
};

// All caches of one login, empty.
MetagameCacheCollection CreateCaches(const CacheSources& sources);

// Each passes a section of the back end's answers to the caches that it concerns.
void UpdatePlayerCache(const MetagameCacheCollection& caches, const json::Value& player);
void UpdateShopCache(const MetagameCacheCollection& caches, const json::Value& shop);
void UpdateClubCache(const MetagameCacheCollection& caches, const json::Value& club);
void UpdateClubCompetition(const MetagameCacheCollection& caches, const json::Value& status);
void UpdateClubSlamCache(const MetagameCacheCollection& caches, const json::Value& status);
void UpdateClubSlamLineupCache(const MetagameCacheCollection& caches, const json::Value& lineups);
void UpdateInventoryCache(const MetagameCacheCollection& caches, const json::Value& inventory);

}  // namespace metagame
