#pragma once

#include "engine/core/task.h"
#include "ui/screens/mainhub/hub_context.h"

namespace ui {

// Opens the trophy road over the hub, which is hidden meanwhile. Completes once the road has closed.
core::Task<> OpenTrophyRoad(const HubContext& hub);
// A match has led the player to a new marker.
bool IsTrophyRoadDue(const HubContext& hub);
void MarkTrophyRoadSeen(const HubContext& hub);

}  // namespace ui
