#pragma once

#include "engine/core/task.h"
#include "engine/core/vector.h"
#include "ui/screens/mainhub/popups/main_hub_popup.h"

namespace ui {

class PiggyBankPopupViewController;

// The piggy bank by itself: once each time that it is full.
bool IsPiggyBankDue(const HubContext& hub);
void ShowFullPiggyBank(const HubContext& hub, core::Completion finished);

// `location` is where somebody asked for it.
void ShowPiggyBankOffer(const HubContext& hub, std::string location, core::Completion finished);

// Opens it for its gems; who has too few is offered some. What was in it flies from `origin` to the wallet.
// With a popup, that one closes first; the shop has none.
core::Task<> BuyPiggyBank(HubRef hub, std::string location, core::Vector2 origin,
                          core::Ref<PiggyBankPopupViewController> popup = nullptr);

// Once, and for money: when operators offer it while it is full.
bool IsPiggyBankContextualOfferDue(const HubContext& hub);
void ShowPiggyBankContextualOffer(const HubContext& hub, core::Completion finished);

// Coins of matches, for who has a badge.
bool IsCoinsPiggyBankDue(const HubContext& hub);
void ShowCoinsPiggyBank(const HubContext& hub, core::Completion finished);

// Gems of matches: once when the badge is full, and once more when its time has run out.
bool IsChampionBadgeDue(const HubContext& hub);
void ShowChampionBadge(const HubContext& hub, core::Completion finished);

}  // namespace ui
