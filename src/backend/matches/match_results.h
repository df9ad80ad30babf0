#pragma once

#include "backend/services.h"
#include "engine/core/task.h"

namespace protos {
class MatchEndedArg;
class MatchEndedResponse;
}  // namespace protos

namespace metagame {
struct TourConfig;
}

namespace backend {

// Matches that players report themselves can't have been shorter than this.
inline constexpr int64_t kLeastSecondsPerPoint = 3;

// What players play for. Matches among friends, and those of parties, cost and give nothing. The costs and
// rewards of boss mode are left to the class BossMode.
enum class EndedMatchKind : uint8_t { Tour, Tournament, Blitz, ClubSlam, AmongFriends, BossMode };

// Gives the players of a finished match what it earned them, once for each match, and returns their new
// state.
protos::MatchEndedResponse RecordMatch(Services& services, const protos::MatchEndedArg& match,
                                       EndedMatchKind kind = EndedMatchKind::Tour);
// For match servers' reports: matches that end at the same moment are saved together, before the task ends.
core::Task<protos::MatchEndedResponse> RecordInBatch(Services& services, protos::MatchEndedArg match,
                                                     EndedMatchKind kind);
bool HasRecorded(Player& player, const std::string& matchId);  // for this player

// When a match begins, players are promised what its tour costs and brings now. This holds even if operators
// change the tour before the match ends.
json::Value TermsOf(const metagame::TourConfig& tour);
// Keeps what decides how the match's result counts: for a tour's match TermsOf, for a tournament's match
// Tournaments::Match::terms.
void KeepTerms(Player& player, const std::string& matchId, const json::Value& terms);

}  // namespace backend
