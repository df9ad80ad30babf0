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

// A reward that is only a promise: the back end decides what it becomes.
class RewarderNotFoundException final : public core::Error {
 public:
  explicit RewarderNotFoundException(RewardCategory category);
};

// The back end has given the player something: the caches have it at once, without asking for them anew. For
// lists of rewards, as answers have them under "rewardContent".
class PlayerRewarder final {
 public:
  // Titles are rewards, too, once their cache knows them.
  PlayerRewarder(RewarderServices services, std::shared_ptr<RewardConfigRetriever> configs);

  void ClaimRewards(const RewardList& rewards) const;  // an error ends it; what came before stays
  void CorrectWildcards(const WildcardCapResultParser::ByBooster& results) const;  // of those that he has been given

  // For screens. An unknown id is a RewardConfigNotFoundException.
  std::shared_ptr<Reward> GetRewardData(const RewardBase& reward) const;
  RewardExtensions::Rewards GetRewardsData(const RewardList& rewards) const;

 private:
  friend class RewardClaimer;
  void ClaimReward(const RewardConfig& config, const RewardBase& reward) const;

  const RewarderServices _services;
  const std::shared_ptr<const RewardConfigRetriever> _configs;
};

// What clients get of it.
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
