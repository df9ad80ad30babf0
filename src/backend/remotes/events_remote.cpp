#include "backend/events/bullseye.h"
#include "backend/matches/match_results.h"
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
    Serve<&EventsRemote::MatchEnded<EndedMatchKind::ClubSlam>>("clubSlamMatchEnded");
    Serve<&EventsRemote::MatchEnded<EndedMatchKind::Tournament>>("tournamentMatchEnded");
    Serve<&EventsRemote::MatchEnded<EndedMatchKind::Blitz>>("blitzMatchEnded");
    Serve<&EventsRemote::SuperBullseyeMatchEnded>("superBullseyeMatchEnded");
  }

  template <EndedMatchKind Kind>
  core::Task<protos::MatchEndedResponse> MatchEnded(protos::MatchEndedArg match) {
    return RecordInBatch(_services, std::move(match), Kind);
  }

  core::Task<protos::BullseyeMatchEndedResult> SuperBullseyeMatchEnded(protos::BullseyeMatchEndedArg match) {
    const auto record = [&] {
      Player* const player = _services.players.Find(match.playerid());
      if (!player) throw core::OutOfRange("there is no player " + match.playerid());
      const Documents::Reading reading(_services.documents, DocumentsVersionOf(*player));
      Bullseye bullseye(_services, *player);
      const Bullseye::End end = bullseye.EndMatch(match.matchid(), static_cast<int32_t>(match.score()));
      if (match.isrepeated()) {  // the player's game knows neither the prize nor what the match cost
        _services.push(player->id, "bullseye.dataupdate", bullseye.Describe());
        _services.push(player->id, "metagame.onLateMatchResult", json::Object());
      }
      return end;
    };
    const Bullseye::End end = _services.Change(record);
    _services.matches.End(match.matchid());
    protos::BullseyeMatchEndedResult result;
    result.set_score(end.score);
    result.set_rewardindex(end.rewardIndex);
    result.set_extra1roundcost(end.costs[0]);
    result.set_extra2roundscost(end.costs[1]);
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
