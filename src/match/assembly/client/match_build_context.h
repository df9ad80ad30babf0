#pragma once

#include "match/assembly/data/match_data.h"
#include "match/simulation/systems/match_build.h"

namespace metagame {
struct MetagameConfigCollection;
}

namespace match {

class Rules;

// A client's match while it is being built: what every step reads and adds to. Valid only during the build,
// but the contexts, their entities and the match's data live as long as the match.
struct MatchBuildContext {
  MatchBuild& Build;  // steps may add services to it
  const MatchData& Match;
  const PlayerGameplayProfile& LocalPlayer;  // who plays on this device
  const PlayerGameplayProfile& Opponent;
  const match::Rules& Rules;  // only for looking up positions; the game state has its own copy
  const metagame::MetagameConfigCollection& Configs;
  bool IsReplay = false;  // nobody plays: the local player is the one from whose side it is shown
};

}  // namespace match
