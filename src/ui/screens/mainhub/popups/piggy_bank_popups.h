#pragma once

#include "engine/core/task.h"
#include "engine/core/vector.h"
#include "ui/screens/mainhub/popups/main_hub_popup.h"

namespace ui {

class PiggyBankPopupViewController;

// Opens the piggy bank's popup by itself, once each time that the bank is full.
bool IsPiggyBankDue(const HubContext& hub);
void ShowFullPiggyBank(const HubContext& hub, core::Completion finished);

// `location` says where the popup was asked for.
void ShowPiggyBankOffer(const HubContext& hub, std::string location, core::Completion finished);

// Opens the bank for its price in gems. Players who have too few are offered some. The contents fly from
// `origin` to the wallet. If there is a `popup`, it closes first; the shop has none.
core::Task<> BuyPiggyBank(HubRef hub, std::string location, core::Vector2 origin,
                          core::Ref<PiggyBankPopupViewController> popup = nullptr);

// Offers a full piggy bank for money, once, if operators want that.
bool IsPiggyBankContextualOfferDue(const HubContext& hub);
void ShowPiggyBankContextualOffer(const HubContext& hub, core::Completion finished);

// Offers the coins that matches have collected, to players who have a champion badge.
bool IsCoinsPiggyBankDue(const HubContext& hub);
void ShowCoinsPiggyBank(const HubContext& hub, core::Completion finished);

// Offers the gems that matches have collected in the champion badge: once when the badge is full, and once
// more when its time has run out.
bool IsChampionBadgeDue(const HubContext& hub);
void ShowChampionBadge(const HubContext& hub, core::Completion finished);

}  // namespace ui
