#pragma once

namespace configuration {
struct RemoteConfiguration;
struct RudaraAdsForPayingPlayers;
}  // namespace configuration

namespace metagame {

// True if a player is shown ads. Players who have paid only see those that operators allow: either all, if the
// player has one of their tags (`hasTags`), or those whose switch is on (`forPayers`).
bool SeesAds(const configuration::RemoteConfiguration& settings, bool hasPaid, bool hasTags,
             bool configuration::RudaraAdsForPayingPlayers::*forPayers);

}  // namespace metagame
