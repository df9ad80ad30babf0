#pragma once

#include "metagame/model/rewards/pack_reward.h"

namespace metagame {

struct MetagameConfigCollection;

// Some answers list prizes in formats of their own. These functions turn them into packs, so that clients
// credit the prizes in the same way as the back end grants them.
PackReward PackOf(const MetagameBagPrize& prize);

// Takes amounts by id, as the tower of fortune has them. Skips ids that no document knows.
PackReward PackOf(const core::OrderedMap<std::string, int64_t>& amounts,
                  const MetagameConfigCollection& documents);

}  // namespace metagame
