#pragma once

#include "engine/core/task.h"
#include "ui/screens/mainhub/hub_context.h"

// What players hear of their star champion on the way home.
namespace ui {

// After an account of old was loaded anew.
bool IsTrophiesPerCharacterDue(const HubContext& hub);
core::Task<> ShowTrophiesPerCharacter(const HubContext& hub);

// Another season lets him choose.
bool IsStarChampionNewCycleDue(const HubContext& hub);
core::Task<> ShowStarChampionNewCycle(const HubContext& hub);
void MarkStarChampionNewCycleSeen(const HubContext& hub);

}  // namespace ui
