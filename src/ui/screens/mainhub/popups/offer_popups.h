#pragma once

#include "ui/screens/mainhub/popups/main_hub_popup.h"

namespace metagame {
class RollingOffer;
}

namespace ui {

// What was paid for and never arrived.
bool IsAnyOrderPending(const HubContext& hub);
void ShowPendingOrders(const HubContext& hub, core::Completion finished);

// Offers that show themselves, each once. Intrusive ones come first, and again after each match.
bool IsAutomaticOfferDue(const HubContext& hub);
bool IsIntrusiveOfferDue(const HubContext& hub);
void ShowAutomaticOffer(const HubContext& hub, core::Completion finished);
void ShowIntrusiveOffer(const HubContext& hub, core::Completion finished);

// What is offered for a character that the player has just got.
bool IsCharacterUnlockedOfferDue(const HubContext& hub);
void ShowCharacterUnlockedOffer(const HubContext& hub, core::Completion finished);
void MarkCharacterUnlockedOfferSeen(const HubContext& hub);

// A chain of offers: each by itself once, and no more than one until the game begins anew.
bool IsRollingOfferDue(const HubContext& hub);
void ShowRollingOffer(const HubContext& hub, core::Completion finished);
void MarkRollingOfferSeen(const HubContext& hub);
// Whose looks must still be downloaded doesn't show now: the completion is dropped.
void ShowRollingOfferPopup(const HubContext& hub, std::shared_ptr<metagame::RollingOffer> offer,
                           std::string location, core::Completion finished);

// Coins for who has lost twice.
bool IsDoubleLossOfferDue(const HubContext& hub);
void ShowDoubleLossOffer(const HubContext& hub, core::Completion finished);

}  // namespace ui
