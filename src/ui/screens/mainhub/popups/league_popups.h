#pragma once

#include "ui/screens/mainhub/popups/main_hub_popup.h"

namespace ui {

// A league's week is over: how it ended, the bag that it has brought, and where the player goes from there.
bool IsLeagueChangeDue(const HubContext& hub);
core::Task<> ShowLeagueChange(const HubContext& hub);

// He has won, and climbed.
bool IsLeagueRankUpDue(const HubContext& hub);
core::Task<> ShowLeagueRankUp(const HubContext& hub);

}  // namespace ui
