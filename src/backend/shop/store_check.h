#pragma once

#include "backend/services.h"

namespace backend {

// core::Error: the first entry of store.json that this player couldn't be sold as it was meant, with its place.
void CheckStore(Services& services, Player& player);

}  // namespace backend
