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

// Finds out what a reward's id stands for. Searches the documents each time, as new cards may arrive during a
// session. Don't keep the configs: they point into these documents.
class RewardConfigRetriever {
 public:
  explicit RewardConfigRetriever(std::shared_ptr<const MetagameConfigCollection> configs)
      : _documents(std::move(configs)) {}

  // Throws RewardConfigNotFoundException if unknown.
  std::shared_ptr<const RewardConfig> GetRewardConfig(std::string_view rewardId) const;
  bool HasRewardConfig(std::string_view rewardId) const { return Find(rewardId) != nullptr; }
  void AddConfig(RewardConfig config);  // for titles, which are in no document

 private:
  std::shared_ptr<const RewardConfig> Find(std::string_view rewardId) const;

  const std::shared_ptr<const MetagameConfigCollection> _documents;
  std::map<std::string, std::shared_ptr<const RewardConfig>, std::less<>> _added;
};

}  // namespace metagame
