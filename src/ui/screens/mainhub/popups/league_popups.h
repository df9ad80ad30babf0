#pragma once

#include "ui/screens/mainhub/popups/main_hub_popup.h"

namespace ui {

class LeagueTransitionViewController;

// Hides the hub behind a background on which `change` shows its popups. Errors are logged.
core::Task<> ShowOnLeagueGround(
    const HubContext& hub,
    core::Task<> (*change)(HubRef hub, std::shared_ptr<LeagueTransitionViewController> ground));

// The end of a league's week: the result, the player's bag, and the league that comes next.
bool IsLeagueChangeDue(const HubContext& hub);
core::Task<> ShowLeagueChange(const HubContext& hub);

// The player has won a match and climbed in the league.
bool IsLeagueRankUpDue(const HubContext& hub);
core::Task<> ShowLeagueRankUp(const HubContext& hub);

}  // namespace ui
