/*
 * Asks the back end whether the player is in a running match and reads what is needed to rejoin
 * it. GetMatchInfo sorts out the answers without a match, and RejoinMatchInfo::Read takes the tour
 * and the try-again flag from the team it picks for the player.
 */
#include "metagame/matchmaking/match_info_client.h"

#include "engine/core/fields.h"
#include "net/metagame/request_options.h"

namespace metagame {

struct RejoinPlayer {
  std::string publicId, tourId;
  bool isTryAgain = false;
};
// Holds the team lists only while reading; returning it as a RejoinMatchInfo cuts them off.
struct RunningMatch : RejoinMatchInfo {
  std::vector<RejoinPlayer> teamA, teamB;
};

}  // namespace metagame

using json::Optional;

FIELDS(metagame::RejoinPlayer, {"publicId", &R::publicId, Optional}, {"tourId", &R::tourId, Optional},
       {"isTryAgain", &R::isTryAgain})
FIELDS(metagame::RunningMatch, {"matchId", &R::MatchId}, {"region", &R::Region, Optional},
       {"matchType", &R::MatchType, Optional}, {"proxyAddress", &R::ProxyAddress, Optional},
       {"rejoinFriendMatchConfig", &R::RejoinFriendMatchConfig, Optional}, {"teamA", &R::teamA},
       {"teamB", &R::teamB, Optional})

namespace metagame {

RejoinMatchInfo RejoinMatchInfo::Read(const json::Value& match, std::string_view playerPublicId) {
  auto running = json::Read<RunningMatch>(match, json::Complete, "the running match");
  // Only the last player of team A is compared. If A ends with "p1" and B with "p2", then "p1"
  // gets A and anyone else gets B. If one list is empty, the other is used.
  const bool isTeamB =
      !running.teamB.empty() && (running.teamA.empty() || running.teamA.back().publicId != playerPublicId);
  if (const auto& team = isTeamB ? running.teamB : running.teamA; !team.empty()) {
    running.TourId = team.back().tourId;
    running.IsTryAgain = team.back().isTryAgain;
  }
  // Also makes IsMinigame() false, since that tests for null.
  running.MatchmakingData = match;
  return running;
}

core::Task<std::optional<RejoinMatchInfo>> MetagameMatchInfoClient::GetMatchInfo(std::string playerPublicId) {
  return net::ReadAnswer(
      _queue->RequestAsync("metagame.matchInfoHandler.getMatchInfo", json::Object(), net::kMayFail),
      [player = std::move(playerPublicId)](const json::Value& answer) -> std::optional<RejoinMatchInfo> {
        const json::Value match = answer["match"];
        const json::Value id = match["matchId"];
        if (id.IsNull() || id == "") return std::nullopt;
        return RejoinMatchInfo::Read(match, player);
      });
}

}  // namespace metagame
