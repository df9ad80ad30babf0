#pragma once

#include "ui/screens/mainhub/popups/main_hub_popup.h"

namespace ui {

// What was paid for and never arrived.
bool IsAnyOrderPending(const HubContext& hub);
void ShowPendingOrders(const HubContext& hub, core::Completion finished);

// Offers that show themselves, each once. Intrusive ones come first, and again after each match.
bool IsAutomaticOfferDue(const HubContext& hub);
bool IsIntrusiveOfferDue(const HubContext& hub);
void ShowAutomaticOffer(const HubContext& hub, core::Completion finished);
void ShowIntrusiveOffer(const HubContext& hub, core::Completion finished);

}  // namespace ui
