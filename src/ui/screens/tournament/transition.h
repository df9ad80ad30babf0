#pragma once

#include "engine/core/task.h"
#include "ui/screens/mainhub/hub_context.h"

namespace ui {

// Tells the player how a round has ended: the last standings, then the bag that the player has won, if any.
// Hides the hub meanwhile, then leads to the tab of events if there is more to play.
core::Task<> ShowTournamentTransition(HubRef hub);

}  // namespace ui
