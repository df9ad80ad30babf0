#pragma once

#include "backend/services.h"

namespace backend {

// The piggy bank grows with each bag that the player opens. It is emptied after being full for too long, and
// starts over with each season. The first three functions return the piggy bank in the clients' format.
json::Value CurrentPiggyBank(Services& services, Player& player);
json::Value FillPiggyBank(Services& services, Player& player, const std::string& bagType);
json::Value OpenPiggyBank(Services& services, Player& player);  // with the prizes
// Gives the full contents of the piggy bank that the player has bought for money as `sku`. Returns them in
// the format of a pack's reward.
json::Value ClaimPiggyBank(Services& services, Player& player, const std::string& sku);

// Fills the coins piggy bank after a match, once the player has won often enough.
void FillCoinsPiggyBank(Services& services, Player& player, const std::string& tourId, int32_t points);
// Gives the coins after they were paid for, and empties the bank. Returns how many there were.
int32_t ClaimCoinsPiggyBank(Services& services, Player& player);

}  // namespace backend
