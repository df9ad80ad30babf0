#pragma once

#include "ui/screens/mainhub/popups/main_hub_popup.h"

namespace ui {

// The results of a week in the clubs' league or slam: the club's new division, and the player's bag.
bool IsClubLeagueChangeDue(const HubContext& hub);
core::Task<> ShowClubLeagueChange(const HubContext& hub);
bool IsClubSlamChangeDue(const HubContext& hub);
core::Task<> ShowClubSlamChange(const HubContext& hub);
bool IsSlamsTopClubDue(const HubContext& hub);
core::Task<> ShowSlamsTopClub(const HubContext& hub);

// A contest has begun, or an event in it.
bool IsClubContestNew(const HubContext& hub);
core::Task<> AnnounceClubContest(const HubContext& hub);
core::Task<> AnnounceNewSlam(const HubContext& hub);  // can be shown at any time; marks nothing as seen
void MarkClubContestSeen(const HubContext& hub);
bool IsClubEventNew(const HubContext& hub);
core::Task<> AnnounceClubEvent(const HubContext& hub);
void MarkClubEventSeen(const HubContext& hub);

}  // namespace ui
