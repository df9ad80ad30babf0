#pragma once

#include "match/netcode/input_message.h"

namespace match {

class Contexts;

// Returns why an input can't come from an honest client, or null. Inputs without fault can be simulated.
const char* FindFault(const InputPayload& input, Contexts& contexts, int64_t latestTick);

}  // namespace match
