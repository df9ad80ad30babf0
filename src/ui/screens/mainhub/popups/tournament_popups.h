#pragma once

#include "ui/screens/mainhub/popups/main_hub_popup.h"

namespace ui {

// A tournament has opened for which the player hasn't signed up. Once a day.
bool IsTournamentEventDue(const HubContext& hub);
core::Task<> ShowTournamentEvent(const HubContext& hub);
void MarkTournamentEventSeen(const HubContext& hub);

// A round in which the player took part is over.
bool IsTournamentTransitionDue(const HubContext& hub);
core::Task<> ShowTournamentEnd(const HubContext& hub);
void MarkTournamentTransitionSeen(const HubContext& hub);  // except for a prize, which waits

}  // namespace ui
