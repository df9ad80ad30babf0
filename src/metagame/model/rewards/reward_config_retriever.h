#pragma once

#include "metagame/model/rewards/reward_config.h"

namespace metagame {

struct MetagameConfigCollection;

class RewardConfigNotFoundException : public core::Error {
 public:
  explicit RewardConfigNotFoundException(std::string_view rewardId);
};
class DuplicatedRewardConfigException : public core::Error {
 public:
  explicit DuplicatedRewardConfigException(std::string_view rewardId);
};

// Knows what stands behind every reward's id. It looks into the documents each time, since new cards may come
// while somebody plays: keep a config no longer than it takes to show it.
class RewardConfigRetriever {
 public:
  explicit RewardConfigRetriever(std::shared_ptr<const MetagameConfigCollection> configs)
      : _documents(std::move(configs)) {}

  std::shared_ptr<const RewardConfig> GetRewardConfig(std::string_view rewardId) const;  // of a known one
  bool HasRewardConfig(std::string_view rewardId) const { return Find(rewardId) != nullptr; }
  void AddConfig(RewardConfig config);  // titles stand in no document

 private:
  std::shared_ptr<const RewardConfig> Find(std::string_view rewardId) const;

  const std::shared_ptr<const MetagameConfigCollection> _documents;
  std::map<std::string, std::shared_ptr<const RewardConfig>, std::less<>> _added;
};

}  // namespace metagame
