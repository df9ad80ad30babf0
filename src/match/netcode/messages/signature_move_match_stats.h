#pragma once

#include "engine/core/ordered_map.h"

namespace match {

// How often a player's signature move came into play, and what came of it.
struct SignatureMoveMatchStats {
  int32_t TotalTriggers = 0;
  core::OrderedMap<int32_t, int32_t> RallyResult;
  core::OrderedMap<int32_t, float> RallyTrigger;
};

}  // namespace match
