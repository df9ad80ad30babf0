#pragma once

#include "match/assembly/server/gameplay_match_server.h"

namespace match {

// What a player's result holds whoever rewards it: who he is and how he played.
EndMatchPlayerResult PlayedResultOf(const PlayerGameplayProfile& profile, const MatchResult& match);

}  // namespace match
