#pragma once

#include "ui/screens/mainhub/popups/main_hub_popup.h"

namespace metagame {
class RollingOffer;
}

namespace ui {

// Purchases that were paid for but never arrived.
bool IsAnyOrderPending(const HubContext& hub);
void ShowPendingOrders(const HubContext& hub, core::Completion finished);

// Offers that open by themselves, each once. Intrusive ones may also open after a match.
bool IsAutomaticOfferDue(const HubContext& hub);
bool IsIntrusiveOfferDue(const HubContext& hub);
void ShowAutomaticOffer(const HubContext& hub, core::Completion finished);
void ShowIntrusiveOffer(const HubContext& hub, core::Completion finished);

// An offer for a character that the player has just got.
bool IsCharacterUnlockedOfferDue(const HubContext& hub);
void ShowCharacterUnlockedOffer(const HubContext& hub, core::Completion finished);
void MarkCharacterUnlockedOfferSeen(const HubContext& hub);

// A chain of offers. Each chain opens by itself once, and only one does so in a session.
bool IsRollingOfferDue(const HubContext& hub);
void ShowRollingOffer(const HubContext& hub, core::Completion finished);
void MarkRollingOfferSeen(const HubContext& hub);
// If the offer's assets must still be downloaded, nothing is shown and `finished` is dropped.
void ShowRollingOfferPopup(const HubContext& hub, std::shared_ptr<metagame::RollingOffer> offer,
                           std::string location, core::Completion finished);

// Offers coins to players who have lost twice.
bool IsDoubleLossOfferDue(const HubContext& hub);
void ShowDoubleLossOffer(const HubContext& hub, core::Completion finished);

}  // namespace ui
