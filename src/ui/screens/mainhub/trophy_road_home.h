#pragma once

#include "engine/core/task.h"
#include "ui/screens/mainhub/hub_context.h"

namespace ui {

// Opens the road over the hub, which hides meanwhile, and ends once it has closed.
core::Task<> OpenTrophyRoad(const HubContext& hub);
// A match has led the player to a new marker.
bool IsTrophyRoadDue(const HubContext& hub);
void MarkTrophyRoadSeen(const HubContext& hub);

}  // namespace ui
