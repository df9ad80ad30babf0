#pragma once

#include "analytics/player_collection.h"
#include "ui/framework/client_services.h"

namespace analytics {
struct PlayerFacts;
class RudaraAnalytics;
struct AnalyticsServices;
}  // namespace analytics

namespace session {

// What events list at length, as the caches know it.
analytics::PlayerCollection ReadPlayerCollection(
    const metagame::MetagameCacheCollection& caches,
    std::shared_ptr<const metagame::MetagameConfigCollection> documents);
analytics::ShopFacts ReadShopFacts(const metagame::MetagameCacheCollection& caches,
                                   std::shared_ptr<const metagame::MetagameConfigCollection> documents);
analytics::SeasonFacts ReadSeasonFacts(const metagame::MetagameCacheCollection& caches);
analytics::ClubSlamFacts ReadClubSlamFacts(const metagame::MetagameCacheCollection& caches, int64_t now);

// His league, his club and the character that he plays.
void AddStanding(analytics::PlayerFacts& player, const metagame::MetagameCacheCollection& caches);

// Of whoever plays in this session; nothing before he has logged in.
void ProvideCollections(analytics::AnalyticsServices& reports, const ui::Services& session);

// From now on they hear of tokens that come and go.
void ReportTokens(const metagame::MetagameCacheCollection& caches,
                  std::shared_ptr<analytics::RudaraAnalytics> analytics);

}  // namespace session
