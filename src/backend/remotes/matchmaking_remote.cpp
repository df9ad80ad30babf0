#include "backend/matches/match_results.h"
#include "backend/remotes/remotes.h"
#include "foundation/network/tarrow_codes.h"
#include "protos/match_cancelled.pb.h"
#include "protos/match_ended.pb.h"
#include "protos/simple_response.pb.h"

namespace backend {

namespace {

// Match servers report how matches went.
class MatchmakingRemote final : public cluster::BaseRemote {
 public:
  explicit MatchmakingRemote(Services& services) : _services(services) {
    Serve<&MatchmakingRemote::MatchEnded>("matchEnded");
    for (const char* kind : {"friendMatchEnded", "partyMatchEnded"})
      Serve<&MatchmakingRemote::FriendMatchEnded>(kind);
    Serve<&MatchmakingRemote::MatchCancelled>("matchCancelled");
  }

  core::Task<protos::MatchEndedResponse> MatchEnded(protos::MatchEndedArg match) {
    co_return RecordMatch(_services, match);
  }
  core::Task<protos::MatchEndedResponse> FriendMatchEnded(protos::MatchEndedArg match) {
    co_return RecordMatch(_services, match, EndedMatchKind::AmongFriends);
  }

  core::Task<protos::SimpleResponse> MatchCancelled(protos::MatchCancelledArg match) {
    _services.matches.End(match.matchid());
    protos::SimpleResponse response;
    response.set_code(std::string(foundation::TarrowCodes::OK));
    co_return response;
  }

 private:
  Services& _services;
};

}  // namespace

std::shared_ptr<cluster::BaseRemote> MakeMatchmakingRemote(Services& services) {
  return std::make_shared<MatchmakingRemote>(services);
}

}  // namespace backend
