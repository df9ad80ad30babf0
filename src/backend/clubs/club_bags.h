#pragma once

#include "backend/clubs/club_contest.h"

namespace backend {

// Bags that members get for their club's place in its group. The home screen announces them in the week after
// the contest. Players who leave the club get theirs on leaving.

// Unix time until which players must have joined the club to get a week's bags.
int64_t LastEntry(int64_t week, const Services& services);
bool IsEligible(const Player& player, int64_t week, const Services& services);
// False for players who joined the club after that week.
bool HasTakenPart(const Player& player, const ClubContest::Result& result);

// Returns the league's last result if the player was in the club then and hasn't been told yet, else null.
const ClubContest::Result* LeagueNewsOf(const ClubContest& contest, const Player& player);
void ClaimLeagueResult(const ClubContest::Result& result, Player& player,
                       Services& services);  // gives the bags, too

struct SlamBag {
  std::string type, tourId;
};
SlamBag SlamBagAt(int32_t rank, const std::string& division, const Services& services);
bool HasTakenSlamBag(const Player& player, const ClubContest::Result& result);
// Returns the player's bag of the last slam, or nullopt if there is none to take. Its tour is never above the
// highest that the player has reached. Each slam's bag can be taken once.
std::optional<SlamBag> TakeSlamBag(const ClubContest& contest, Player& player, const Services& services);

// Gives the bag of the last contest of this kind, unless the player has got it. It waits to be opened.
void GiveLastBag(ContestKind kind, const metagame::Club& club, Player& player, Services& services);

}  // namespace backend
