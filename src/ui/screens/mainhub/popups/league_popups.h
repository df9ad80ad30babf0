#pragma once

#include "ui/screens/mainhub/popups/main_hub_popup.h"

namespace ui {

class LeagueTransitionViewController;

// Hides the hub behind a ground of its own while a change shows something on it. What fails is logged.
core::Task<> ShowOnLeagueGround(
    const HubContext& hub,
    core::Task<> (*change)(HubRef hub, std::shared_ptr<LeagueTransitionViewController> ground));

// A league's week is over: how it ended, the bag that it has brought, and where the player goes from there.
bool IsLeagueChangeDue(const HubContext& hub);
core::Task<> ShowLeagueChange(const HubContext& hub);

// He has won, and climbed.
bool IsLeagueRankUpDue(const HubContext& hub);
core::Task<> ShowLeagueRankUp(const HubContext& hub);

}  // namespace ui
