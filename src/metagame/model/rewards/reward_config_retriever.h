#pragma once

#include "engine/core/ordered_map.h"
#include "metagame/model/rewards/reward_config.h"

namespace metagame {

struct BagConfig;
struct MetagameConfigCollection;

class RewardConfigNotFoundException : public core::Error {
 public:
  explicit RewardConfigNotFoundException(std::string_view rewardId);
};
class DuplicatedRewardConfigException : public core::Error {
 public:
  explicit DuplicatedRewardConfigException(std::string_view rewardId);
};

// Knows what stands behind every reward's id.
class RewardConfigRetriever {
 public:
  explicit RewardConfigRetriever(std::shared_ptr<const MetagameConfigCollection> configs);

  std::shared_ptr<const RewardConfig> GetRewardConfig(std::string_view rewardId) const;  // of a known one
  bool HasRewardConfig(std::string_view rewardId) const { return _configs.contains(rewardId); }
  void AddConfig(RewardConfig config);  // titles come later than the documents

 private:
  void AddBag(const BagConfig& bag, const std::string& subtype);

  const std::shared_ptr<const MetagameConfigCollection> _collection;  // has what the configs point to
  core::OrderedMap<std::string, std::shared_ptr<const RewardConfig>> _configs;
};

}  // namespace metagame
