#pragma once

#include "backend/services.h"

namespace backend {

// The piggy bank grows with each bag that the player opens. It is emptied when it was full for too long, and
// begins anew with each season. All return it as clients get it.
json::Value CurrentPiggyBank(Services& services, Player& player);
json::Value FillPiggyBank(Services& services, Player& player, const std::string& bagType);
json::Value OpenPiggyBank(Services& services, Player& player);  // with the prizes

// Coins gather with each match, once the player has won often enough.
void FillCoinsPiggyBank(Services& services, Player& player, const std::string& tourId, int32_t points);

}  // namespace backend
