#pragma once

#include "analytics/player_collection.h"
#include "ui/framework/client_services.h"

namespace analytics {
struct PlayerFacts;
class RudaraAnalytics;
struct AnalyticsServices;
}  // namespace analytics

namespace session {

// These read long lists for analytics events from the caches.
analytics::PlayerCollection ReadPlayerCollection(
    const metagame::MetagameCacheCollection& caches,
    std::shared_ptr<const metagame::MetagameConfigCollection> documents);
analytics::ShopFacts ReadShopFacts(const metagame::MetagameCacheCollection& caches,
                                   std::shared_ptr<const metagame::MetagameConfigCollection> documents);
analytics::SeasonFacts ReadSeasonFacts(const metagame::MetagameCacheCollection& caches);
analytics::ClubSlamFacts ReadClubSlamFacts(const metagame::MetagameCacheCollection& caches, int64_t now);

// Adds the player's league, club and current character.
void AddStanding(analytics::PlayerFacts& player, const metagame::MetagameCacheCollection& caches);

// Lets `reports` read all these facts about the session's player. They are empty before the login.
void ProvideCollections(analytics::AnalyticsServices& reports, const ui::Services& session);

// Reports all changes of the player's tokens to `analytics` from now on.
void ReportTokens(const metagame::MetagameCacheCollection& caches,
                  std::shared_ptr<analytics::RudaraAnalytics> analytics);

}  // namespace session
