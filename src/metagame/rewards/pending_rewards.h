#pragma once

#include "metagame/model/rewards/reward_base.h"
#include "metagame/model/rewards/reward_origin.h"

namespace metagame {

// Rewards that the player has got already, but sees only later, perhaps after a restart: a list for each
// origin, in this installation's preferences.
struct PendingRewardsHelper {
  static bool HasPendingRewards(RewardOrigin origin);
  static RewardList GetPendingRewards(RewardOrigin origin);  // one entry an id
  static void AppendPendingRewards(RewardOrigin origin, const RewardList& rewards);
  static void ClearPendingRewards(RewardOrigin origin);
};

}  // namespace metagame
