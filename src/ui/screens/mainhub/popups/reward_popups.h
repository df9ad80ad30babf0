#pragma once

#include "engine/core/vector.h"
#include "ui/screens/mainhub/popups/main_hub_popup.h"

// Rewards that the player owns already but hasn't seen yet.
namespace ui {

// Returns where coins and gems start to fly to the wallet: at the button of the current tab.
core::Vector2 OriginOfGains(const HubContext& hub);

// Shows bags whose opening was interrupted, then calls ShowPendingBags.
bool IsAnyBagInterrupted(const HubContext& hub);
core::Task<> ShowInterruptedBags(const HubContext& hub);

// Shows bags that the player has been given but hasn't opened yet.
bool IsAnyBagPending(const HubContext& hub);
core::Task<> ShowPendingBags(const HubContext& hub);

// Claims and shows what the player won in an event's match but hasn't received yet, for instance because the
// connection was lost.
bool IsBullseyeRewardPending(const HubContext& hub);
core::Task<> ShowBullseyeReward(const HubContext& hub);
bool IsBossModeRewardPending(const HubContext& hub);
core::Task<> ShowBossModeReward(const HubContext& hub);

// Upgrades the signature moves for which the player has enough shards.
bool IsSignatureMoveUpgradeDue(const HubContext& hub);
core::Task<> UpgradeSignatureMoves(const HubContext& hub);

}  // namespace ui
