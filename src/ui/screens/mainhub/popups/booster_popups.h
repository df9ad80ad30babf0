#pragma once

#include "ui/screens/mainhub/popups/main_hub_popup.h"

namespace ui {

// Announces a kind of booster that the player has just unlocked with a tour.
bool IsBoosterUnlocked(const HubContext& hub);
void MarkBoosterSeen(const HubContext& hub);
core::Task<> ShowBoosterUnlocked(const HubContext& hub);

// Suggests using wildcards when the player holds as many of a rarity as allowed and has a card that needs
// some.
bool IsWildcardCapNudgeDue(const HubContext& hub);
core::Task<> ShowWildcardCapNudge(const HubContext& hub);

}  // namespace ui
