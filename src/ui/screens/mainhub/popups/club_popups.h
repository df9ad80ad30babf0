#pragma once

#include "ui/screens/mainhub/popups/main_hub_popup.h"

namespace ui {

// Announces clubs to players who have just unlocked them.
bool AreClubsNew(const HubContext& hub);
core::Task<> ShowClubsUnlocked(const HubContext& hub);
void MarkClubsSeen(const HubContext& hub);

// A club has accepted the player's application.
bool IsClubApplicationApproved(const HubContext& hub);
core::Task<> ShowClubApplicationApproved(const HubContext& hub);

// Shows the latest invitation to a club, once.
bool IsClubInvitationDue(const HubContext& hub);
core::Task<> ShowClubInvitation(const HubContext& hub);

}  // namespace ui
