#pragma once

#include "backend/clubs/club_contest.h"

namespace backend {

inline constexpr const char* kSlamClaimed = "clubSlamClaimed";  // the last week whose bag a player has got

bool IsSlamRunning(const Services& services);
// How a club does in the slam, as clients read it. Null: there is none.
json::Value SlamCycleOf(const metagame::Club* club, const Player& player, Services& services);
bool CanClaimSlam(const ClubContest::Result& result, const Player& player, const Services& services);

}  // namespace backend
