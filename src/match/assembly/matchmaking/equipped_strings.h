#pragma once

#include "engine/core/ordered_map.h"
#include "match/assembly/data/match_data.h"

namespace metagame {
class ItemConfigCollection;
}

// Players may change their racket string between joining and the start.
namespace match {

// Returns the string with which the player plays; empty: none. If they have several, it is the last.
std::string StringOf(const PlayerGameplayProfile& profile);

// Returns the profile with this string instead of the player's, and with the attributes that it gives them.
// If `itemId` is empty, the player keeps their string. Returns nullopt if there is no such string.
std::optional<PlayerGameplayProfile> WithString(const PlayerGameplayProfile& profile,
                                                const std::string& itemId, const std::string& packId,
                                                const metagame::ItemConfigCollection& itemConfigs);

// Applies the strings that the server announced, by game id. Bots stay as they are.
void UpdateMatchdata(MatchData& match, const core::OrderedMap<int32_t, std::string>& playerItemIds,
                     const core::OrderedMap<int32_t, std::string>& playerPackIds,
                     const metagame::ItemConfigCollection& itemConfigs);

}  // namespace match
