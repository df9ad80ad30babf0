#pragma once

#include "ui/screens/mainhub/popups/main_hub_popup.h"

namespace ui {

// A kind of booster that the player's tours have just unlocked.
bool IsBoosterUnlocked(const HubContext& hub);
void MarkBoosterSeen(const HubContext& hub);
core::Task<> ShowBoosterUnlocked(const HubContext& hub);

// He holds as many wildcards of a rarity as he can, and has a card that needs some.
bool IsWildcardCapNudgeDue(const HubContext& hub);
core::Task<> ShowWildcardCapNudge(const HubContext& hub);

}  // namespace ui
