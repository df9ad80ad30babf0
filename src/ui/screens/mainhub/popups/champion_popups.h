#pragma once

#include "engine/core/task.h"
#include "ui/screens/mainhub/hub_context.h"

// Popups about trophies and the star champion, for players who come home.
namespace ui {

// Explains trophies per character, after an old account was migrated.
bool IsTrophiesPerCharacterDue(const HubContext& hub);
core::Task<> ShowTrophiesPerCharacter(const HubContext& hub);

// A new season lets the player choose another star champion.
bool IsStarChampionNewCycleDue(const HubContext& hub);
core::Task<> ShowStarChampionNewCycle(const HubContext& hub);
void MarkStarChampionNewCycleSeen(const HubContext& hub);

}  // namespace ui
