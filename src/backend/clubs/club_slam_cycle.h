#pragma once

#include "backend/clubs/club_contest.h"

namespace backend {

bool IsSlamRunning(const Services& services);
// False if the player joined the club too late for this week's bag.
bool MayEarnSlamPoints(const Player& player, const Services& services);
// How a club does in the slam, as clients read it. `club` is null if the player is in none.
json::Value SlamCycleOf(const metagame::Club* club, const Player& player, Services& services);

}  // namespace backend
