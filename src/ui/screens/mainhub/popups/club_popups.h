#pragma once

#include "ui/screens/mainhub/popups/main_hub_popup.h"

namespace ui {

// The player has come far enough for clubs.
bool AreClubsNew(const HubContext& hub);
core::Task<> ShowClubsUnlocked(const HubContext& hub);
void MarkClubsSeen(const HubContext& hub);

// A club has taken the player in.
bool IsClubApplicationApproved(const HubContext& hub);
core::Task<> ShowClubApplicationApproved(const HubContext& hub);

// Somebody wants him in his club. The latest invitation, once.
bool IsClubInvitationDue(const HubContext& hub);
core::Task<> ShowClubInvitation(const HubContext& hub);

}  // namespace ui
