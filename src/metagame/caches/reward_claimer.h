#pragma once

#include "engine/core/json.h"
#include "metagame/model/rewards/pack_reward.h"

namespace metagame {

// The only way in which clients credit a pack, whether it was bought, claimed or given: all caches have it at once.
class IRewardClaimer {
 public:
  virtual ~IRewardClaimer() = default;

  // The answer, if it is there already, tells what became of wildcards above their cap.
  virtual ClaimedReward ClaimReward(const PackReward& reward, const json::Value& answer = {}) const = 0;
  // Whoever has claimed a pack before its answer came corrects those wildcards with it.
  virtual void CorrectWildcards(const json::Value& answer) const = 0;
};

}  // namespace metagame
