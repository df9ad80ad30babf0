#pragma once

#include "backend/services.h"

namespace backend {

// Throws a core::Error for the first entry of store.json that can't be sold to this player as it was meant.
// The message names the entry.
void CheckStore(Services& services, Player& player);

}  // namespace backend
