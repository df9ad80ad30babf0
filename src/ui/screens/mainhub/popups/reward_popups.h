#pragma once

#include "engine/core/vector.h"
#include "ui/screens/mainhub/popups/main_hub_popup.h"

// What the player owns already and hasn't seen yet.
namespace ui {

// From where coins and gems fly to the wallet: the button of the tab that shows.
core::Vector2 OriginOfGains(const HubContext& hub);

// Bags whose opening was interrupted, and after them those that wait.
bool IsAnyBagInterrupted(const HubContext& hub);
core::Task<> ShowInterruptedBags(const HubContext& hub);

// Bags that were given.
bool IsAnyBagPending(const HubContext& hub);
core::Task<> ShowPendingBags(const HubContext& hub);

// What a match of an event earned before it broke off.
bool IsBullseyeRewardPending(const HubContext& hub);
core::Task<> ShowBullseyeReward(const HubContext& hub);
bool IsBossModeRewardPending(const HubContext& hub);
core::Task<> ShowBossModeReward(const HubContext& hub);

// Signature moves that their characters' shards are enough for.
bool IsSignatureMoveUpgradeDue(const HubContext& hub);
core::Task<> UpgradeSignatureMoves(const HubContext& hub);

}  // namespace ui
