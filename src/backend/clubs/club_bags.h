#pragma once

#include "backend/clubs/club_contest.h"

namespace backend {

// What each member gets for his club's place in its group. Who leaves gets it before he goes.

// Until when he must have joined the club for a week's bags.
int64_t LastEntry(int64_t week, const Services& services);
bool IsEligible(const Player& player, int64_t week, const Services& services);

// The league's last week, if it was also his and he hasn't heard of it. Null: there is nothing new.
const ClubContest::Result* LeagueNewsOf(const ClubContest& contest, const Player& player);
void TakeLeagueNews(const ClubContest::Result& result, Player& player, Services& services);  // and its bags

struct SlamBag {
  std::string type, tourId;
};
SlamBag SlamBagAt(int32_t rank, const std::string& division, const Services& services);
std::optional<SlamBag> TakeSlamBag(const ClubContest& contest, Player& player, const Services& services);

void GiveLastBags(const metagame::Club& club, Player& player, Services& services);  // that he hasn't taken

}  // namespace backend
