#pragma once

#include "match/assembly/local/local_gameplay_match_router.h"

namespace match {

// Results that no back end hears of: the winner gets fixed rewards and nothing is lost. The player has so
// many coins before the match.
LocalMatchReport OfflineMatchResults(int64_t softCurrency = 0);

}  // namespace match
