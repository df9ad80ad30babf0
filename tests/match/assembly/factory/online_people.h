/*
 * Sets up two simulated people for an online match: the services that each client needs and the
 * match data.
 */
#pragma once

#include "match/assembly/factory/online_match.h"
#include "match/assembly/factory/skilled_player.h"
#include "match/rules/input/person.h"

namespace match::testing {

// Both people share the match's seed and are told apart by the client's id.
inline void LetPersonPlay(OnlineClient& client, core::Services& services) {
  services.Provide<ISwipeSource>(std::make_shared<Person>(client.contexts, client.id, client.match.Seed));
  services.Provide<ICourtView>(std::make_shared<FakeCourtView>(client.id == 2));
}

// A short match to three points. Ids 1 and 2 go with teams A and B, in that order.
inline MatchData MatchOfTwoPeople(int32_t seed) {
  MatchData match;
  match.Seed = seed;
  match.PointsToWinGame = 3;
  for (PlayerGameplayProfile* player : {&match.P1, &match.P2}) {
    const bool first = player == &match.P1;
    player->Id = first ? 1 : 2;
    player->Team = first ? Team::A : Team::B;
    player->PlayerId = first ? "ann" : "bob";
    EquipWithEverySkill(*player);
  }
  return match;
}

}  // namespace match::testing
