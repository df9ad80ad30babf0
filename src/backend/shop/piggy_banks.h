#pragma once

#include "backend/services.h"

namespace backend {

// The piggy bank grows with each bag that the player opens. It is emptied when it was full for too long, and
// begins anew with each season. All return it as clients get it.
json::Value CurrentPiggyBank(Services& services, Player& player);
json::Value FillPiggyBank(Services& services, Player& player, const std::string& bagType);
json::Value OpenPiggyBank(Services& services, Player& player);  // with the prizes
// A full one that was sold for money: what it gave, as a pack's reward.
json::Value ClaimPiggyBank(Services& services, Player& player, const std::string& sku);

// Coins gather with each match, once the player has won often enough.
void FillCoinsPiggyBank(Services& services, Player& player, const std::string& tourId, int32_t points);
// They were sold: they are the player's, and it begins anew. Returns how many there were.
int32_t ClaimCoinsPiggyBank(Services& services, Player& player);

}  // namespace backend
