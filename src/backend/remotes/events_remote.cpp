#include "backend/match_results.h"
#include "backend/remotes/remotes.h"
#include "protos/bullseye_match_ended.pb.h"
#include "protos/bullseye_match_ended_result.pb.h"
#include "protos/match_ended.pb.h"

namespace backend {

namespace {

// Match servers report how the matches of events went.
class EventsRemote final : public cluster::BaseRemote {
 public:
  explicit EventsRemote(Services& services) : _services(services) {
    for (const char* kind : {"clubSlamMatchEnded", "tournamentMatchEnded", "blitzMatchEnded"})
      Serve<&EventsRemote::MatchEnded>(kind);
    Serve<&EventsRemote::SuperBullseyeMatchEnded>("superBullseyeMatchEnded");
  }

  core::Task<protos::MatchEndedResponse> MatchEnded(protos::MatchEndedArg match) {
    co_return RecordMatch(_services, match);
  }

  core::Task<protos::BullseyeMatchEndedResult> SuperBullseyeMatchEnded(protos::BullseyeMatchEndedArg match) {
    protos::BullseyeMatchEndedResult result;
    result.set_score(match.score());
    co_return result;
  }

 private:
  Services& _services;
};

}  // namespace

std::shared_ptr<cluster::BaseRemote> MakeEventsRemote(Services& services) {
  return std::make_shared<EventsRemote>(services);
}

}  // namespace backend
