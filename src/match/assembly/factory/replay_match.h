#pragma once

#include "match/assembly/factory/server_match.h"

namespace metagame {
class ItemConfigCollection;
}

namespace match {

struct Replay;
struct ReplayDivergenceStats;
struct ReplayOutcome;

// Returns the settings of a match that runs the recorded one again. `stats` counts how often it diverges.
ServerMatch::Settings ReplayMatchSettings(const ServerMatchContent& content,
                                          const metagame::ItemConfigCollection& items,
                                          std::shared_ptr<Replay> replay,
                                          std::shared_ptr<ReplayDivergenceStats> stats, TerrainType terrain);

// If the simulation of a replay fails, ends the match with the recorded result, so that viewers still see it.
// A second failure is handled as in any match.
void EndOnRecordedResultAfterFailure(ServerMatch& match, const ReplayOutcome& outcome);

}  // namespace match
