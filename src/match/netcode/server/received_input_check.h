#pragma once

#include "match/netcode/input_message.h"

namespace match {

class Contexts;

// Why an input can't come from an honest client; null when it may. Whatever passes can be simulated.
const char* FindFault(const InputPayload& input, Contexts& contexts, int64_t latestTick);

}  // namespace match
