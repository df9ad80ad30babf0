#pragma once

#include "ui/screens/mainhub/popups/main_hub_popup.h"

namespace ui {

// A club has taken the player in.
bool IsClubApplicationApproved(const HubContext& hub);
core::Task<> ShowClubApplicationApproved(const HubContext& hub);

// Somebody wants him in his club. The latest invitation, once.
bool IsClubInvitationDue(const HubContext& hub);
core::Task<> ShowClubInvitation(const HubContext& hub);

}  // namespace ui
