#pragma once

#include "analytics/player_collection.h"
#include "ui/framework/client_services.h"

namespace analytics {
struct AnalyticsServices;
}

namespace session {

// What events list at length, as the caches know it.
analytics::PlayerCollection ReadPlayerCollection(
    const metagame::MetagameCacheCollection& caches,
    std::shared_ptr<const metagame::MetagameConfigCollection> documents);
analytics::ShopFacts ReadShopFacts(const metagame::MetagameCacheCollection& caches,
                                   std::shared_ptr<const metagame::MetagameConfigCollection> documents);
analytics::SeasonFacts ReadSeasonFacts(const metagame::MetagameCacheCollection& caches);

// Of whoever plays in this session; nothing before he has logged in.
void ProvideCollections(analytics::AnalyticsServices& reports, const ui::Services& session);

}  // namespace session
