/*
 * Turns the back end's answers about club leagues into plain structs and keeps the current league
 * for the player's club. The answer types add raw fields to the public structs, and the Read
 * functions convert these and return only the public part. The cache is filled either by a full
 * league answer, which notifies observers, or by a cycle status, which doesn't.
 */
#include "metagame/clubs/club_league.h"

#include "engine/core/fields.h"
#include "foundation/time/clock.h"
#include "metagame/model/clubs/club_competition_configs.h"

namespace metagame {
namespace {

// Holds the fields that need converting. Returning it as a ClubLeague copies the base part and
// drops these.
struct LeagueAnswer : ClubLeague {
  bool notInLeagues = false;
  core::DateTime cycleStartedAt, validUntil;
};
struct StatusAnswer : ClubLeagueCycleStatus {
  core::DateTime currentCycleStart;
};
struct ContributionsAnswer {
  std::vector<ClubMemberRank> contributions;
};

}  // namespace
}  // namespace metagame

using json::Optional;

FIELDS(metagame::LeagueAnswer, {"notInLeagues", &R::notInLeagues}, {"earnings", &R::Earnings},
       {"rank", &R::Rank}, {"division", &R::Division, Optional}, {"cycleStartedAt", &R::cycleStartedAt},
       {"validUntil", &R::validUntil})
FIELDS(metagame::ClubLeagueCycleStatus::LeagueChangeStatus, {"promoted", &R::Promoted},
       {"demoted", &R::Demoted}, {"lastDivision", &R::LastDivision, Optional},
       {"newDivision", &R::NewDivision, Optional})
FIELDS(metagame::StatusAnswer, {"currentCycleStart", &R::currentCycleStart},
       {"cycleChanged", &R::CycleChanged}, {"notInLeagues", &R::NotInLeagues}, {"ineligible", &R::Ineligible},
       {"leagueChangeStatus", &R::ChangeStatus})
FIELDS(metagame::ClubLeagueRank, {"clubId", &R::ClubId}, {"earnings", &R::Earnings}, {"rank", &R::Rank},
       {"name", &R::Name}, {"badge", &R::Badge})
FIELDS(metagame::ClubMemberRank, {"publicId", &R::PublicID}, {"earnings", &R::Earnings},
       {"slamPoints", &R::SlamPoints}, {"rank", &R::Rank})
FIELDS(metagame::ContributionsAnswer, {"contributions", &R::contributions})

namespace metagame {

ClubLeague ClubLeague::Read(const json::Value& data) {
  auto league = json::Read<LeagueAnswer>(data, json::Complete, "club league");
  // The answer states the opposite, so the value is turned round.
  league.IsInLeague = !league.notInLeagues;
  league.CycleStartedAtUnixTime = league.cycleStartedAt.ToUtc().UnixSeconds();
  league.ValidUntilUnixTime = league.validUntil.ToUtc().UnixSeconds();
  return league;
}

ClubLeagueCycleStatus ClubLeagueCycleStatus::Read(const json::Value& data) {
  auto status = json::Read<StatusAnswer>(data, json::Complete, "club league's cycle");
  status.CurrentCycleStartUnixTime = status.currentCycleStart.ToUtc().UnixSeconds();
  return status;
}

std::vector<ClubMemberRank> ClubMemberRank::ReadAll(const json::Value& answer) {
  return json::Read<ContributionsAnswer>(answer, json::Complete, "contributions").contributions;
}

void MetagameClubLeagueCache::UpdateCache(const json::Value& league) {
  // Read before anything is stored: if this throws, the flags and the league stay as they were.
  ClubLeague read = ClubLeague::Read(league);
  _changedCycle = league["cycleChanged"] == json::Value(true);
  // Without the field, the value from an earlier answer or from ClubCycleUpdated() stays.
  if (league.Contains("ineligible"))  // earlier back ends only say it with a week's result
    _isIneligible = league["ineligible"] == json::Value(true);
  // Comes last because it notifies the observers, who may then read the flags set above.
  UpdateClubLeague(std::move(read));
}

void MetagameClubLeagueCache::UpdateClubLeague(ClubLeague league) {
  _league = std::move(league);
  NotifyObservers();
}

int64_t MetagameClubLeagueCache::LeagueSecondsLeft() const {
  // Becomes negative once the cycle is over: valid until 1000, at 1030 it gives -30. An unknown
  // league gives 0, so check CurrentLeague() to tell the cases apart.
  return _league ? _league->ValidUntilUnixTime - _clock->Now() : 0;
}

void MetagameClubLeagueCache::ClubCycleUpdated(const ClubLeagueCycleStatus& status) {
  _changedCycle = status.CycleChanged;
  _isIneligible = status.Ineligible;
  // Only a league that wasn't known yet takes IsInLeague from the status. From here on `_league`
  // has a value, which the lines below rely on.
  if (!_league) _league.emplace().IsInLeague = !status.NotInLeagues;
  // A new cycle starts with no earnings, at rank 1 in the new division. This overwrites the whole
  // league, so the times must be set after it.
  if (status.CycleChanged)
    *_league = {.IsInLeague = true, .Rank = 1, .Division = status.ChangeStatus.NewDivision};
  _league->CycleStartedAtUnixTime = status.CurrentCycleStartUnixTime;
  // The end is worked out from the configured length: a start at 1,000,000 and seven days (604,800
  // seconds) give 1,604,800.
  _league->ValidUntilUnixTime =
      status.CurrentCycleStartUnixTime +
      std::chrono::duration_cast<std::chrono::seconds>(_clubLeagueConfig->Duration).count();
}

}  // namespace metagame
