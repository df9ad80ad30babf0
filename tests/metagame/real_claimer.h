/*
 * Builds the game's PlayerRewarder, and a RewardClaimer on top of it, from a test's own caches and
 * configuration.
 */
#pragma once

#include "metagame/rewards/player_rewarder.h"

namespace metagame {

// Creates the game's real rewarder for those caches that a test has.
inline std::shared_ptr<const PlayerRewarder> MakeRewarder(
    MetagameCacheCollection caches, const MetagameConfigCollection& documents,
    std::shared_ptr<const configuration::IRuntimeConfiguration> configuration) {
  // This pointer has no owner: it refers to documents but neither keeps it alive nor deletes it,
  // so the caller's collection must outlive the rewarder.
  const std::shared_ptr<const MetagameConfigCollection> borrowed(std::shared_ptr<void>(), &documents);
  return std::make_shared<PlayerRewarder>(
      RewarderServices{std::move(caches), borrowed, std::move(configuration)},
      std::make_shared<RewardConfigRetriever>(borrowed));
}
inline std::shared_ptr<const RewardClaimer> MakeClaimer(
    MetagameCacheCollection caches, const MetagameConfigCollection& documents,
    std::shared_ptr<const configuration::IRuntimeConfiguration> configuration) {
  return std::make_shared<RewardClaimer>(
      MakeRewarder(std::move(caches), documents, std::move(configuration)));
}

}  // namespace metagame
