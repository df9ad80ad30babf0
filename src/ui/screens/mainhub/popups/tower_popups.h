#pragma once

#include "ui/screens/mainhub/popups/main_hub_popup.h"

// The tower of fortune, from home.
namespace ui {

bool IsTowerOpenForPlayer(const HubContext& hub);  // operators have it on, and the player has unlocked it

// Opens the tower where the player stands: in a run, before one, or at prizes of a tower that has closed
// since.
core::Task<> OpenTowerOfFortune(const HubContext& hub);

// Prizes of a tower that has closed.
bool IsTowerRewardPending(const HubContext& hub);
core::Task<> ShowTowerRewards(const HubContext& hub);

// The player had finished the tower when the game was closed.
bool IsTowerFinalLevelReached(const HubContext& hub);
core::Task<> ShowTowerFinalLevel(const HubContext& hub);

// The player has just reached the tour that unlocks the tower.
bool IsTowerNew(const HubContext& hub);
core::Task<> ShowTowerUnlocked(const HubContext& hub);
void MarkTowerSeen(const HubContext& hub);

}  // namespace ui
