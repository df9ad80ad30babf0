#pragma once

#include "backend/clubs/club_contest.h"

namespace backend {

bool IsSlamRunning(const Services& services);
// Who has joined his club too late for this week's bag earns none.
bool MayEarnSlamPoints(const Player& player, const Services& services);
// How a club does in the slam, as clients read it. Null: there is none.
json::Value SlamCycleOf(const metagame::Club* club, const Player& player, Services& services);

}  // namespace backend
