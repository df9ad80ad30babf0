#pragma once

#include "analytics/player_facts.h"

namespace metagame {
struct MetagameCacheCollection;
}

namespace session {

// Reads facts about the player from the caches. Before the login `caches` is null, and only the id is set.
analytics::PlayerFacts ReadPlayerFacts(const std::string& publicId,
                                       std::shared_ptr<const metagame::MetagameCacheCollection> caches);

}  // namespace session
