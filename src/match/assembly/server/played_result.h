#pragma once

#include "match/assembly/server/gameplay_match_server.h"

namespace match {

// Returns the part of a player's result that doesn't depend on rewards: who they are and how they played.
EndMatchPlayerResult PlayedResultOf(const PlayerGameplayProfile& profile, const MatchResult& match);

}  // namespace match
