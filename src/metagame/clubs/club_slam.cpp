/*
 * Converts the back end's club slam answers into the types the game uses: the running cycle with
 * its clubs, the last cycle, courts, lineups and the ranking. Most are first read into local types
 * that extend the public ones with raw texts and nested rewards. The Read functions then turn
 * these into enums, badges and Unix times and hand out only the public part. A cycle without a
 * Group means that no slam is running, and the time and status methods depend on this.
 */
#include "metagame/clubs/club_slam.h"

#include "engine/core/date_time.h"
#include "engine/core/fields.h"
#include "foundation/values/string_extensions.h"

namespace metagame {
namespace {

constexpr std::string_view kNoCycleStatus = "nocycle";

struct Rewards {
  int32_t rank = 0;
  std::string tourId;
  core::OrderedMap<std::string, int64_t> chests;
};
struct PodiumClub : ClubSlamPodiumClub {
  std::string badge, result;
  std::optional<metagame::Rewards> rewards;
};
struct Cycle : ClubSlamCycle {
  // These defaults stand when the answer leaves the fields out, so an answer without a status
  // counts as having no cycle.
  std::string status{kNoCycleStatus}, groupId{foundation::kEmptyUuid};
  core::DateTime startTime, endTime;
  std::vector<PodiumClub> clubs;
};
struct PreviousCycle : ClubSlamPreviousCycle {
  std::string result;
  // Written with the namespace because the inherited member `Rewards` hides the type's name here.
  std::optional<metagame::Rewards> rewards;
};
struct MatchRewards {
  ClubSlamMatchReward winner, loser;
};
struct Court : ClubSlamCourtData {
  ClubSlamCourt name{};
  MatchRewards reward;
};
struct Lineup : ClubSlamLineup {
  std::string state;
};
// The little that ReadStates() needs of a lineup, so its entries may lack the other fields.
struct LineupState {
  int32_t position = 0;
  std::string state;
};
struct GlobalRanking {
  ClubSlamRankingData globalRanking;
};

// A name that matches no result counts as Remain, so an unknown one moves no club up or down.
ClubSlamResult ResultNamed(std::string_view name) {
  return core::ParseIgnoringCase<ClubSlamResult>(name).value_or(ClubSlamResult::Remain);
}
ClubSlamLineupState StateNamed(std::string_view name) {
  return core::Parse<ClubSlamLineupState>(name).value_or(ClubSlamLineupState::Unavailable);
}
std::optional<ClubSlamCycleChangeRewards> RewardsOf(const std::optional<Rewards>& rewards) {
  // Rewards without chests count as no rewards, even if they have a rank and a tour. The check
  // also protects the access to the first chest below.
  if (!rewards || rewards->chests.empty()) return std::nullopt;
  // Only the first chest's key is kept, as the bag type; its number and further chests are
  // dropped.
  return ClubSlamCycleChangeRewards{rewards->rank, rewards->tourId, rewards->chests.begin()->first};
}

}  // namespace
}  // namespace metagame

using json::Optional;

FIELDS(metagame::Rewards, {"rank", &R::rank}, {"tourID", &R::tourId}, {"chests", &R::chests, Optional})
FIELDS(metagame::PodiumClub, {"id", &R::Id}, {"name", &R::Name}, {"badge", &R::badge},
       {"slamPoints", &R::SlamPoints}, {"order", &R::Order}, {"rank", &R::Rank, Optional},
       {"result", &R::result, Optional}, {"deleted", &R::Deleted}, {"rewards", &R::rewards, Optional})
FIELDS(metagame::Cycle, {"cycleId", &R::Id, Optional}, {"status", &R::status, Optional},
       {"endTime", &R::endTime}, {"startTime", &R::startTime},
       {"eligibleToEarnPoints", &R::EligibleToEarnPoints, Optional},
       {"isFootballEvent", &R::IsFootballEvent, Optional}, {"clubs", &R::clubs, Optional},
       {"groupId", &R::groupId, Optional})
FIELDS(metagame::ClubSlamTopClub, {"clubName", &R::ClubName}, {"clubBadge", &R::ClubBadge})
FIELDS(metagame::PreviousCycle, {"result", &R::result, Optional}, {"cycleId", &R::CycleId},
       {"groupId", &R::GroupId}, {"eligibleForRewards", &R::EligibleForRewards},
       {"rank", &R::RankPosition, Optional}, {"podiumSize", &R::PodiumSize, Optional},
       {"division", &R::Division, Optional}, {"topClub", &R::TopClub, Optional},
       {"rewards", &R::rewards, Optional})
FIELDS(metagame::ClubSlamMatchReward, {"softCurrency", &R::SoftCurrency, Optional},
       {"slamPoints", &R::SlamPoints, Optional})
FIELDS(metagame::MatchRewards, {"winner", &R::winner, Optional}, {"loser", &R::loser, Optional})
FIELDS(metagame::ClubSlamCourtData, {"court_state", &R::State}, {"try_again_cost", &R::TryAgainCost},
       {"try_again_number", &R::TryAgainNumber})
FIELDS(metagame::Court, json::BaseFields<metagame::ClubSlamCourtData>(), {"court_name", &R::name},
       {"match_reward", &R::reward, Optional})
FIELDS(metagame::Lineup, {"character", &R::CharacterItemId, Optional}, {"equipped", &R::Equipped},
       {"position", &R::Position}, {"name", &R::NameKey, Optional}, {"deck_state", &R::state, Optional})
FIELDS(metagame::LineupState, {"position", &R::position}, {"deck_state", &R::state, Optional})
FIELDS(metagame::ClubSlamClubRank, {"clubId", &R::ID}, {"clubName", &R::Name}, {"clubBadge", &R::Badge},
       {"slamPoints", &R::SlamPoints}, {"rank", &R::Rank})
FIELDS(metagame::ClubSlamRankingData, {"leaders", &R::Top100, Optional},
       {"aroundClub", &R::AroundClub, Optional}, {"positionsBetween", &R::SkippedPositions})
FIELDS(metagame::GlobalRanking, {"globalRanking", &R::globalRanking})

namespace metagame {

// Returns copies in the group's order; the list is empty if no club has this result.
std::vector<ClubSlamPodiumClub> ClubSlamGroup::ClubsWith(ClubSlamResult result) const {
  std::vector<ClubSlamPodiumClub> clubs;
  std::ranges::copy_if(Clubs, std::back_inserter(clubs),
                       [&](auto& club) { return club.CurrentResult == result; });
  return clubs;
}

// Points into Clubs, so it is valid only until that list changes. Null for an unknown id.
const ClubSlamPodiumClub* ClubSlamGroup::GetClubById(std::string_view clubId) const {
  const auto club = std::ranges::find(Clubs, clubId, &ClubSlamPodiumClub::Id);
  return club == Clubs.end() ? nullptr : &*club;
}

ClubSlamCycle ClubSlamCycle::Read(const json::Value& data) {
  auto cycle = json::Read<Cycle>(data, json::Complete, "club slam");
  cycle.StartTime = cycle.startTime.ToUtc().UnixSeconds();
  cycle.EndTime = cycle.endTime.ToUtc().UnixSeconds();
  // Leaves Group empty, which is how the other methods recognise that there is no cycle. The start
  // and end times are already set by then.
  if (cycle.status == kNoCycleStatus) return cycle;
  cycle.Group = ClubSlamGroup{cycle.groupId, {}};
  for (PodiumClub& club : cycle.clubs) {
    club.Badge = ClubBadge(club.badge);
    club.CurrentResult = ResultNamed(club.result);
    // Of a club's rewards only the bag type is kept; without chests RewardBagType keeps its
    // default.
    if (const auto rewards = RewardsOf(club.rewards)) club.RewardBagType = rewards->BagType;
    // Stores only the ClubSlamPodiumClub part. The raw texts have been converted above and are no
    // longer needed.
    cycle.Group->Clubs.push_back(std::move(club));
  }
  // Clubs with the same Order stay as the answer listed them.
  std::ranges::stable_sort(cycle.Group->Clubs, {}, &ClubSlamPodiumClub::Order);
  return cycle;
}

float ClubSlamCycle::CycleTimeProgressPercent(int64_t now) const {
  if (!Group) return 0;
  // The result is a fraction, not a percentage: with 250 of 1000 seconds left it is 1 - 0.25 =
  // 0.75. A cycle of no length counts as complete, which avoids dividing by zero.
  return TotalTime() == 0 ? 1 : 1 - static_cast<float>(RemainingTime(now)) / static_cast<float>(TotalTime());
}

ClubSlamStatus ClubSlamCycle::Status(int64_t now) const {
  if (!Group) return ClubSlamStatus::NoCycle;
  // The last second still belongs to the cycle: with an end at 500 it is Running at 500 and
  // CalculatingResults at 501.
  return now > EndTime ? ClubSlamStatus::CalculatingResults : ClubSlamStatus::Running;
}

std::optional<ClubSlamPreviousCycle> ClubSlamPreviousCycle::Read(const json::Value& data) {
  // An empty object, or anything that isn't an object, means there is no last cycle to report.
  // Reading it would fail on the required fields.
  if (!data.IsObject() || data.Members().empty()) return std::nullopt;
  auto cycle = json::Read<PreviousCycle>(data, json::Complete, "club slam's last cycle");
  cycle.Result = ResultNamed(cycle.result);
  cycle.Rewards = RewardsOf(cycle.rewards);
  return cycle;
}

ClubSlamCourtData::Courts ClubSlamCourtData::ReadAll(const json::Value& courts, int64_t cooldownUntil) {
  Courts all;
  for (Court& court : json::Read<std::vector<Court>>(courts, json::Complete, "club slam's courts")) {
    // Courts are keyed by name, so a second one would silently replace the first. The whole answer
    // is refused instead.
    if (all.contains(court.name)) throw core::Format("a court of the club slam is there twice");
    court.WinnerReward = court.reward.winner;
    court.LoserReward = court.reward.loser;
    // The cooldown comes from the caller, not from the court's own data, and is the same for all
    // courts of the answer.
    court.CooldownUntil = cooldownUntil;
    all[court.name] = court;
  }
  return all;
}

ClubSlamLineup ClubSlamLineup::Read(const json::Value& deck, int64_t cooldownUntil) {
  auto lineup = json::Read<Lineup>(deck, json::Complete, "club slam's lineup");
  // No character can arrive as an empty UUID. Clearing it leaves callers a single form to test
  // for.
  if (foundation::IsEmptyUuid(lineup.CharacterItemId)) lineup.CharacterItemId.clear();
  lineup.State = StateNamed(lineup.state);
  lineup.CooldownUntil = cooldownUntil;
  return lineup;
}

// Reads only the state of each lineup, by position. Null gives an empty map and entries that
// aren't objects are skipped. If a position occurs twice, the later state wins.
std::map<int32_t, ClubSlamLineupState> ClubSlamLineup::ReadStates(const json::Value& decks) {
  std::map<int32_t, ClubSlamLineupState> states;
  if (decks.IsNull()) return states;
  for (const json::Value& deck : decks.Items()) {
    if (!deck.IsObject()) continue;
    const auto lineup = json::Read<LineupState>(deck, json::Complete, "club slam's lineups");
    states[lineup.position] = StateNamed(lineup.state);
  }
  return states;
}

ClubSlamRankingData ClubSlamRankingData::Read(const json::Value& answer) {
  // The ranking sits one level down in the answer, so the wrapper is read and only its content
  // returned.
  return json::Read<GlobalRanking>(answer, json::Complete, "club slam's ranking").globalRanking;
}

}  // namespace metagame
