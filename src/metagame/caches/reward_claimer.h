#pragma once

#include "engine/core/json.h"
#include "metagame/model/rewards/pack_reward.h"

namespace metagame {

// The only way in which clients credit what was bought, claimed or given. It updates all caches at once. When
// an answer brings rewards, clients must call it immediately, before they wait for anything else. Rewards
// that this version of the game doesn't know are logged and left out.
class IRewardClaimer {
 public:
  virtual ~IRewardClaimer() = default;

  // `answer`, if it has already arrived, says what became of wildcards above their cap.
  virtual ClaimedReward ClaimReward(const PackReward& reward, const json::Value& answer = {}) const = 0;
  virtual void ClaimRewards(const RewardList& rewards) const = 0;  // as answers list them
  // Takes amounts by id, as the tower of fortune has them.
  virtual ClaimedReward ClaimRewards(const core::OrderedMap<std::string, int64_t>& rewards,
                                     const json::Value& answer) const = 0;
  // For packs that were claimed before the answer came: corrects wildcards above their cap.
  virtual void CorrectWildcards(const json::Value& answer) const = 0;
};

}  // namespace metagame
