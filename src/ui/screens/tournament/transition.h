#pragma once

#include "engine/core/task.h"
#include "ui/screens/mainhub/hub_context.h"

namespace ui {

// What a player is told once a round is over: the last standings, then the bag that he has won, if there is one. It takes
// the hub's place meanwhile, and leads to the tab of events if there is more to play.
core::Task<> ShowTournamentTransition(HubRef hub);

}  // namespace ui
