#pragma once

#include "metagame/model/events/events_list.h"
#include "ui/screens/mainhub/hub_context.h"

namespace ui {

class EventCardView;

// A tournament's name and colours on its card in the list of events.
void DressTournamentCard(EventCardView& card, const HubContext& hub, const metagame::EventItem& event);

}  // namespace ui
