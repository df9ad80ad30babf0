#pragma once

#include "metagame/model/rewards/reward_base.h"
#include "metagame/model/rewards/reward_origin.h"

namespace metagame {

// Rewards that the player already has, but will see only later, perhaps after a restart. They are stored in
// this installation's preferences, with a list for each origin.
struct PendingRewardsHelper {
  static bool HasPendingRewards(RewardOrigin origin);
  static RewardList GetPendingRewards(RewardOrigin origin);  // one entry for each id
  static void AppendPendingRewards(RewardOrigin origin, const RewardList& rewards);
  static void ClearPendingRewards(RewardOrigin origin);
};

}  // namespace metagame
