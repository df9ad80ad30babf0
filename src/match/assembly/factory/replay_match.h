#pragma once

#include "match/assembly/factory/server_match.h"

namespace metagame {
class ItemConfigCollection;
}

namespace match {

struct Replay;
struct ReplayDivergenceStats;
struct ReplayOutcome;

// For a match that runs the recorded one again and counts how often it strayed.
ServerMatch::Settings ReplayMatchSettings(const ServerMatchContent& content,
                                          const metagame::ItemConfigCollection& items,
                                          std::shared_ptr<Replay> replay,
                                          std::shared_ptr<ReplayDivergenceStats> stats, TerrainType terrain);

// Whoever watches a replay sees its result, even when the simulation fails on the way. A second failure is
// handled as the match's own.
void EndOnRecordedResultAfterFailure(ServerMatch& match, const ReplayOutcome& outcome);

}  // namespace match
