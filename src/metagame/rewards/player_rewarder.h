#pragma once

#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/caches/reward_claimer.h"
#include "metagame/model/rewards/reward_config_retriever.h"

namespace configuration {
class IRuntimeConfiguration;
}

namespace metagame {

struct RewarderServices {
  MetagameCacheCollection Caches;
  std::shared_ptr<const MetagameConfigCollection> Documents;
  std::shared_ptr<const configuration::IRuntimeConfiguration> Configuration;
};

// Thrown for rewards that can't be credited, such as a surprise, whose contents only the back end knows.
class RewarderNotFoundException final : public core::Error {
 public:
  explicit RewarderNotFoundException(RewardCategory category);
};

// Adds what the back end has given the player to the caches, so that they needn't be loaded again. Takes
// lists of rewards, as answers have them under "rewardContent".
class PlayerRewarder final {
 public:
  // Adds the game's titles to `configs` as soon as they are loaded.
  PlayerRewarder(RewarderServices services, std::shared_ptr<RewardConfigRetriever> configs);

  void ClaimRewards(const RewardList& rewards) const;  // stops at an error; earlier rewards stay credited
  // Call after crediting wildcards. Replaces those above the cap with what the back end made of them.
  void CorrectWildcards(const WildcardCapResultParser::ByBooster& results) const;

  // For screens. These throw RewardConfigNotFoundException for unknown ids.
  std::shared_ptr<Reward> GetRewardData(const RewardBase& reward) const;
  RewardExtensions::Rewards GetRewardsData(const RewardList& rewards) const;

 private:
  friend class RewardClaimer;
  void ClaimReward(const RewardConfig& config, const RewardBase& reward) const;

  const RewarderServices _services;
  const std::shared_ptr<const RewardConfigRetriever> _configs;
};

// The part of PlayerRewarder that clients may use.
class RewardClaimer final : public IRewardClaimer {
 public:
  explicit RewardClaimer(std::shared_ptr<const PlayerRewarder> rewarder) : _rewarder(std::move(rewarder)) {}

  ClaimedReward ClaimReward(const PackReward& reward, const json::Value& answer = {}) const override;
  void ClaimRewards(const RewardList& rewards) const override;
  ClaimedReward ClaimRewards(const core::OrderedMap<std::string, int64_t>& rewards,
                             const json::Value& answer) const override;
  void CorrectWildcards(const json::Value& answer) const override;

 private:
  const std::shared_ptr<const PlayerRewarder> _rewarder;
};

}  // namespace metagame
