#pragma once

#include "metagame/model/rewards/pack_reward.h"

namespace metagame {

struct MetagameConfigCollection;

// Prizes that some answers list in ways of their own, as packs: so clients credit them as the back end grants them.
PackReward PackOf(const MetagameBagPrize& prize);

// By id, as the tower of fortune has them. Ids that no document knows count for nothing.
PackReward PackOf(const core::OrderedMap<std::string, int64_t>& amounts,
                  const MetagameConfigCollection& documents);

}  // namespace metagame
