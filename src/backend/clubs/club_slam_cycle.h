#pragma once

#include "backend/clubs/club_contest.h"

namespace backend {

inline constexpr const char* kSlamClaimed = "clubSlamClaimed";  // the last week whose bag a player has got

bool IsSlamRunning(const Services& services);
// Who has joined his club too late for this week's bag earns none.
bool MayEarnSlamPoints(const Player& player, const Services& services);
// How a club does in the slam, as clients read it. Null: there is none.
json::Value SlamCycleOf(const metagame::Club* club, const Player& player, Services& services);
// What each member of a club gets for its place in its group.
struct SlamBag {
  std::string type, tourId;
};
SlamBag SlamBagAt(int32_t rank, const std::string& division, const Services& services);
bool CanClaimSlam(const ClubContest::Result& result, const Player& player, const Services& services);

}  // namespace backend
