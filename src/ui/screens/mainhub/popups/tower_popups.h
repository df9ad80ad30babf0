#pragma once

#include "ui/screens/mainhub/popups/main_hub_popup.h"

// The tower of fortune, from home.
namespace ui {

bool IsTowerOpenForPlayer(const HubContext& hub);  // operators have it on, and he is far enough

// Where he is: in a run, before one, or with prizes of a tower that has gone since.
core::Task<> OpenTowerOfFortune(const HubContext& hub);

// Prizes of a tower that has gone.
bool IsTowerRewardPending(const HubContext& hub);
core::Task<> ShowTowerRewards(const HubContext& hub);

// He was through as the game ended.
bool IsTowerFinalLevelReached(const HubContext& hub);
core::Task<> ShowTowerFinalLevel(const HubContext& hub);

// He has just reached the tour from which on there is a tower.
bool IsTowerNew(const HubContext& hub);
core::Task<> ShowTowerUnlocked(const HubContext& hub);
void MarkTowerSeen(const HubContext& hub);

}  // namespace ui
