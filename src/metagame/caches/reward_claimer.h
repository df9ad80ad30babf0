#pragma once

#include "engine/core/json.h"
#include "metagame/model/rewards/pack_reward.h"

namespace metagame {

// The only way in which clients credit what was bought, claimed or given: all caches have it at once. They do it in the
// step in which they get the answer. What this version of the game doesn't know is logged, and left out.
class IRewardClaimer {
 public:
  virtual ~IRewardClaimer() = default;

  // The answer, if it is there already, tells what became of wildcards above their cap.
  virtual ClaimedReward ClaimReward(const PackReward& reward, const json::Value& answer = {}) const = 0;
  virtual void ClaimRewards(const RewardList& rewards) const = 0;  // as answers list them
  // By id, as the tower of fortune has them.
  virtual ClaimedReward ClaimRewards(const core::OrderedMap<std::string, int64_t>& rewards,
                                     const json::Value& answer) const = 0;
  // Whoever has claimed a pack before its answer came corrects those wildcards with it.
  virtual void CorrectWildcards(const json::Value& answer) const = 0;
};

}  // namespace metagame
