#pragma once

#include "backend/events/daily_quests.h"
#include "backend/matches/match_results.h"

namespace protos {
class MatchEndedTeamPlayer;
}

namespace backend {

// What a match counts for in its player's quests.
std::vector<QuestDeed> DeedsOf(const protos::MatchEndedTeamPlayer& reported, bool hasWon, EndedMatchKind kind,
                               const Services& services);

}  // namespace backend
