#pragma once

#include "ui/screens/mainhub/popups/main_hub_popup.h"

// What a season has to say: that it begins or ends, what it still has for the player, and what the pro pass would bring.
namespace ui {

bool IsSeasonStartDue(const HubContext& hub);
core::Task<> ShowSeasonStart(const HubContext& hub);
void MarkSeasonStartSeen(const HubContext& hub);

bool IsSeasonEndDue(const HubContext& hub);
core::Task<> ShowSeasonEnd(const HubContext& hub);

// Prizes of the season before that he has earned, and never claimed.
bool ArePreviousSeasonRewardsDue(const HubContext& hub);
core::Task<> ShowPreviousSeasonRewards(const HubContext& hub);

// The pro pass, once a session to who has lost his last coins, and once a day to who has completed a quest of it.
bool IsPassForBankruptDue(const HubContext& hub);
core::Task<> OfferPassToBankrupt(const HubContext& hub);
bool IsPassForQuestDue(const HubContext& hub);
core::Task<> OfferPassForQuest(const HubContext& hub);

}  // namespace ui
