#pragma once

#include "backend/services.h"

namespace backend {

// Gives the player what waits for them in events that operators have switched off or taken from the list.
// Games leave such events out, so nobody could claim anything there. Call it when a player's game loads.
void GiveWhatWaitsInClosedEvents(Services& services, Player& player);

}  // namespace backend
