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

// Matches that players report by themselves can't have been shorter.
inline constexpr int64_t kLeastSecondsPerPoint = 3;

// What players play for. Matches among friends, and those of parties, cost and give nothing; BossMode pays for its own.
enum class EndedMatchKind : uint8_t { Tour, Tournament, Blitz, ClubSlam, AmongFriends, BossMode };

// Gives the players of a finished match what it earned them, once for each match, and tells how they stand.
protos::MatchEndedResponse RecordMatch(Services& services, const protos::MatchEndedArg& match,
                                       EndedMatchKind kind = EndedMatchKind::Tour);
// As match servers report it: matches that end at the same moment are saved together, and the answer waits for that.
core::Task<protos::MatchEndedResponse> RecordWithOthers(Services& services, protos::MatchEndedArg match,
                                                        EndedMatchKind kind);
bool HasRecorded(Player& player, const std::string& matchId);  // for him

// He has been promised what a tour's match costs and brings now: it holds also when operators change that before its end.
json::Value TermsOf(const metagame::TourConfig& tour);
void KeepTerms(Player& player, const std::string& matchId, const json::Value& terms);

}  // namespace backend
