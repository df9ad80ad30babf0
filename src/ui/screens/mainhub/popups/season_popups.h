#pragma once

#include "ui/screens/mainhub/popups/main_hub_popup.h"

// Popups about a season: its start and end, rewards that are left to claim, and offers of the pro pass.
namespace ui {

bool IsSeasonStartDue(const HubContext& hub);
core::Task<> ShowSeasonStart(const HubContext& hub);
void MarkSeasonStartSeen(const HubContext& hub);

bool IsSeasonEndDue(const HubContext& hub);
core::Task<> ShowSeasonEnd(const HubContext& hub);

// Rewards of the previous season that the player has earned but never claimed.
bool ArePreviousSeasonRewardsDue(const HubContext& hub);
core::Task<> ShowPreviousSeasonRewards(const HubContext& hub);

// Offers the pro pass: once a session to players who have lost their last coins, and once a day to those who
// have completed one of its quests.
bool IsPassForBankruptDue(const HubContext& hub);
core::Task<> OfferPassToBankrupt(const HubContext& hub);
bool IsPassForQuestDue(const HubContext& hub);
core::Task<> OfferPassForQuest(const HubContext& hub);

}  // namespace ui
