#pragma once

#include "analytics/player_facts.h"

namespace metagame {
struct MetagameCacheCollection;
}

namespace session {

// Of the player as his caches know him. Before the login (no caches) it is his id alone.
analytics::PlayerFacts ReadPlayerFacts(const std::string& publicId,
                                       std::shared_ptr<const metagame::MetagameCacheCollection> caches);

}  // namespace session
