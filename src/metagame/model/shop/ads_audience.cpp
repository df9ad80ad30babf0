/*
 * Decides whether a player sees ads by ruling out cases in turn, so once tags are enabled for
 * advertising the `forPayers` switch has no say.
 */
#include "metagame/model/shop/ads_audience.h"

#include "configuration/runtime_configuration.h"

namespace metagame {

bool SeesAds(const configuration::RemoteConfiguration& settings, bool hasPaid, bool hasTags,
             bool configuration::RudaraAdsForPayingPlayers::*forPayers) {
  if (!settings.AdsConfiguration.EnablePayingPlayersAdFree || !hasPaid) return true;
  if (settings.PlayerTags.EnabledForAdvertising) return hasTags;
  return settings.AdsForPayingPlayers.*forPayers;
}

}  // namespace metagame
