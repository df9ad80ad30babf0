/*
 * Turns a tournament document into rounds, leagues and rewards, and answers which round counts
 * now, which league a player may enter and what a rank earns. Tournament::Read parses into data
 * types derived from the model's own, and the Build functions convert what differs before only the
 * model part is kept. Rounds end up sorted by start time and reward ranges by start rank, and the
 * lookups rely on both. Rounds ask a shared clock, so time-based answers change without a new
 * read. Lookups return pointers into the tournament, which are valid only as long as it is.
 */
#include "metagame/model/leagues/tournament.h"

#include "engine/core/fields.h"
#include "engine/core/numbers.h"
#include "foundation/time/clock.h"
#include "metagame/model/items/item_names.h"
#include "metagame/model/items/metagame_boosters_config.h"
#include "metagame/model/leagues/metagame_leagues_config.h"
#include "metagame/model/leagues/tournament_appearance.h"

namespace metagame {
namespace {

// Fields whose JSON form equals the model's are read straight into the base class. The derived
// part holds only what Build must convert, here the counts by the name of a rarity.
struct RewardData : TournamentReward {
  core::OrderedMap<std::string, int32_t> items;
};
struct RangeData : TournamentRewardRange {
  RewardData minReward, maxReward;
};
// The sign-up limits stand beside the league's other fields in the JSON. Inheriting LeagueRange
// lets them be read from the same object.
struct LeagueData : TournamentLeague, TournamentLeague::LeagueRange {
  core::OrderedMap<std::string, std::vector<RangeData>> rewardByRound;
};
struct RoundData : TournamentRound {
  struct Spec {
    int32_t minMatches = 0, maxMatches = 0;
    float qualifiedPercentage = 0;
    core::OrderedMap<std::string, float> qualifiedPercentagePerLeague;
  } spec;
  // A round that doesn't state its type is a qualification. An unknown type becomes None instead,
  // see ParseRoundType.
  std::string type = "qualification";
};
struct TournamentData : Tournament {
  std::vector<RoundData> rounds;
  std::vector<LeagueData> leagues;
  std::string paymentType;
  json::Value metadata;
};

}  // namespace
}  // namespace metagame

using enum json::Mark;
using metagame::RoundData;
using metagame::TournamentLeague;

// In the tables below, only a round's three dates and its spec are not optional. All other fields
// keep their initial values when left out.
FIELDS(match::FootballGameplay, {"GoalScoreMultiplier", &R::GoalScoreMultiplier, Optional})
FIELDS(metagame::RewardData, {"softCurrency", &R::SoftCurrency, Optional},
       {"hardCurrency", &R::HardCurrency, Optional}, {"items", &R::items, Optional},
       {"fixedItems", &R::FixedItems, Optional}, {"playerTitle", &R::PlayerTitle, Optional},
       {"tickets", &R::Tickets, Optional})
FIELDS(metagame::RangeData, {"startRank", &R::StartRank, Optional}, {"endRank", &R::EndRank, Optional},
       {"bagType", &R::BagType, Optional}, {"minReward", &R::minReward, Optional},
       {"maxReward", &R::maxReward, Optional})
FIELDS(TournamentLeague::BurnCost, {"base", &R::Base, Optional}, {"multiplier", &R::Multiplier, Optional},
       {"valuesByMatchSlot", &R::ValuesByMatchSlot, Optional})
FIELDS(TournamentLeague::LeagueRange, {"signUpMinLeagueGroup", &R::Min, Optional},
       {"signUpMaxLeagueGroup", &R::Max, Optional})
FIELDS(metagame::LeagueData, json::BaseFields<TournamentLeague::LeagueRange>(),
       {"name", &R::NameKey, Optional}, {"type", &R::Type, Optional}, {"entryCost", &R::EntryCost, Optional},
       {"entryBlocked", &R::EntryBlocked, Optional},
       {"matchRegistrationFee", &R::MatchRegistrationFee, Optional},
       {"matchReward", &R::MatchReward, Optional}, {"matchBagTourId", &R::MatchBagTourId, Optional},
       {"allowedBoosters", &R::AllowedBoosters, Optional}, {"burnCost", &R::TryAgainCost, Optional},
       {"rewardByRound", &R::rewardByRound, Optional})
FIELDS(RoundData::Spec, {"minMatches", &R::minMatches, Optional}, {"maxMatches", &R::maxMatches, Optional},
       {"qualifiedPercentage", &R::qualifiedPercentage, Optional},
       {"qualifiedPercentagePerLeague", &R::qualifiedPercentagePerLeague, Optional})
FIELDS(RoundData, {"type", &R::type, Optional}, {"startDate", &R::StartDate}, {"endDate", &R::EndDate},
       {"limitDate", &R::LimitDate}, {"spec", &R::spec})
FIELDS(metagame::TournamentData, {"id", &R::Id, Optional}, {"tourId", &R::TourId, Optional},
       {"footballTournament", &R::FootballGameplay, Optional},
       {"tournamentPaymentType", &R::paymentType, Optional},
       {"signUpWithPlayerMaxLeague", &R::SignUpWithPlayerMaxLeague, Optional},
       {"rounds", &R::rounds, Optional}, {"leagues", &R::leagues, Optional},
       {"metadata", &R::metadata, Optional})

namespace metagame {

namespace {

struct RoundNames {
  std::string_view name, footballName, roundName, bracketName;
};

// The number of the type selects the row, so the rows must stay in the order of the enum's values.
// Numbers from 3 up, and negative ones, which become huge as size_t, get the last row with its
// empty names.
const RoundNames& NamesOf(TournamentRoundType type) {
  static constexpr RoundNames names[] = {
      {"tournament_qualification_round", "football_tournament_quarter_finals", "tournaments_qualifying_round",
       "tournament_bracket_qualification_round"},
      {"tournament_final_round", "football_tournament_grand_final", "tournaments_tournament_round",
       "tournament_bracket_final_round"},
      {"tournament_qualification2_round", "football_tournament_semi_finals", "tournaments_qualifying2_round",
       "tournament_bracket_qualification2_round"},
      {}};
  return names[std::min<size_t>(static_cast<size_t>(type), 3)];
}

// The comparison is exact, unlike that of the round names in rewardByRound, which ignores case.
TournamentRoundType ParseRoundType(std::string_view type) {
  if (type == "qualification") return TournamentRoundType::Qualification;
  if (type == "intermediate") return TournamentRoundType::Intermediate;
  return type == "final" ? TournamentRoundType::Final : TournamentRoundType::None;
}

// The rank and the bag type come from the range, as the JSON has them there and not in the reward.
// The returned move takes the base part out of `read`, which must not be used afterwards.
TournamentReward Build(RewardData& read, int32_t rank, const std::string& bagType) {
  read.Rank = rank;
  read.BagType = bagType;
  for (const auto& [rarity, count] : read.items)
    read.Items[MetagameItemRarityExtensions::GetRarity(rarity)] = count;
  return std::move(read);
}

// A league without limits for signing up is open from its own type up to the hardest one of the
// tournament. The result is moved out of `read`, so call this once for each league.
TournamentLeague Build(LeagueData& read, const std::string& highestType) {
  TournamentLeague::LeagueRange range = read;
  if (range.Min.empty()) range.Min = read.Type;
  if (range.Max.empty()) range.Max = highestType;
  read.SignUpAllowedLeagueRange = std::move(range);
  for (auto& [name, ranges] : read.rewardByRound) {
    const auto round = core::ParseIgnoringCase<TournamentRoundType>(name);
    // Rewards for an unknown round name are skipped, and the rest of the league is still read.
    if (!round) continue;
    auto& own = read.RewardRangesByRound[*round];
    for (RangeData& range : ranges) {
      // The smaller reward belongs to the end of the range, since a higher rank number is a worse
      // result. Both must be built before the range is moved into the list below.
      range.MinReward = Build(range.minReward, range.EndRank, range.BagType);
      range.MaxReward = Build(range.maxReward, range.StartRank, range.BagType);
      own.push_back(std::move(range));
    }
    // GetRewardRange takes the first and the last range for ranks outside all of them, so the best
    // ranks must come first.
    std::ranges::stable_sort(own, {}, &TournamentRewardRange::StartRank);
    // The lookup above has created an entry even for an empty list. Removing it keeps front() and
    // back() valid in GetRewardRange, and makes the presence of a key mean that the round has
    // rewards.
    if (own.empty()) read.RewardRangesByRound.erase(*round);
  }
  return std::move(read);
}

TournamentRound Build(RoundData& read, const std::shared_ptr<const foundation::IClock>& clock) {
  read.RoundType = ParseRoundType(read.type);
  read.MinMatches = read.spec.minMatches;
  read.MaxMatches = read.spec.maxMatches;
  read.DefaultQualifiedPercentage = read.spec.qualifiedPercentage;
  read.QualifiedPercentagePerLeague = std::move(read.spec.qualifiedPercentagePerLeague);
  // All rounds share this clock. Now() uses it without a check, so it must be set.
  read.Clock = clock;
  return std::move(read);
}

// A type that the events config doesn't know has difficulty 0 and could otherwise hold its place
// against a known league that also has 0, so it gives way to the next league in any case. Of
// equally hard leagues the earlier one stays. Without leagues the result is empty.
std::string HighestType(std::span<const LeagueData> leagues, const MetagameEventsConfig& events) {
  std::string highest;
  for (const LeagueData& league : leagues)
    if (!events.LeagueExists(highest) ||
        events.GetLeagueInfo(highest).Difficulty < events.GetLeagueInfo(league.Type).Difficulty)
      highest = league.Type;
  return highest;
}

// Returns a pointer into the list, or null if nothing matches, so the list must outlive the
// result. The test may also be a pointer to a member function, as in ActiveRound.
template <class Test>
auto FindFirst(const auto& list, Test test) -> decltype(&list.front()) {
  const auto found = std::ranges::find_if(list, test);
  return found == list.end() ? nullptr : &*found;
}

}  // namespace

std::string_view TournamentRoundExtensions::GetName(TournamentRoundType type, bool isFootballTournament) {
  return isFootballTournament ? NamesOf(type).footballName : NamesOf(type).name;
}
std::string_view TournamentRoundExtensions::GetRoundName(TournamentRoundType type) {
  return NamesOf(type).roundName;
}
std::string_view TournamentRoundExtensions::GetBracketName(TournamentRoundType type) {
  return NamesOf(type).bracketName;
}
// The order of play, which isn't that of the enum's values: NamesOf has the final in its second
// row and the intermediate round in its third. None sorts with the qualification.
int32_t TournamentRoundExtensions::SortNumber(TournamentRoundType type) {
  return type == TournamentRoundType::Intermediate ? 1 : type == TournamentRoundType::Final ? 2 : 0;
}

int32_t TournamentReward::TotalItems() const {
  int32_t total = 0;
  // FixedItems are not included.
  for (const auto& [rarity, count] : Items) total += count;
  return total;
}

int32_t TournamentReward::GetItemAmount(ItemRarity rarity) const {
  const auto count = Items.find(rarity);
  return count == Items.end() ? 0 : count->second;
}

// The fraction is cut off, so the middle between 10 and 25 gives 17.
int32_t TournamentReward::Calculate(int32_t minReward, int32_t maxReward, float t) {
  return core::TruncToInt32(core::Lerp(static_cast<float>(minReward), static_cast<float>(maxReward), t));
}

// Ranks outside the range get the nearer end's reward as it is, including that end's Rank instead
// of the one asked for. The comparison of both ends comes first because equal ones would lead to a
// division by zero below.
TournamentReward TournamentRewardRange::GetReward(int32_t rank) const {
  if (StartRank == EndRank || rank < StartRank) return MaxReward;
  if (rank > EndRank) return MinReward;
  // This is 1 at StartRank and 0 at EndRank. For ranks 1 to 5, rank 2 gives -3 / -4 = 0.75, so
  // amounts from 100 to 500 yield 400.
  const float t = static_cast<float>(rank - EndRank) / static_cast<float>(StartRank - EndRank);
  const auto mix = [&](const auto& least, const auto& most) {
    std::decay_t<decltype(most)> mixed;
    // Only keys of the larger reward are kept. One that the smaller reward lacks grows from 0: 4
    // pieces at 0.75 become 3. A key found only in the smaller reward is left out.
    for (const auto& [key, count] : most) {
      const auto low = least.find(key);
      mixed[key] = TournamentReward::Calculate(low == least.end() ? 0 : low->second, count, t);
    }
    return mixed;
  };
  // A title can't be mixed, so each rank that gets this far, EndRank included, has the title of
  // the larger reward.
  return {.Rank = rank,
          .SoftCurrency = TournamentReward::Calculate(MinReward.SoftCurrency, MaxReward.SoftCurrency, t),
          .HardCurrency = TournamentReward::Calculate(MinReward.HardCurrency, MaxReward.HardCurrency, t),
          .Items = mix(MinReward.Items, MaxReward.Items),
          .FixedItems = mix(MinReward.FixedItems, MaxReward.FixedItems),
          .Tickets = mix(MinReward.Tickets, MaxReward.Tickets),
          .PlayerTitle = MaxReward.PlayerTitle,
          .BagType = BagType};
}

int64_t TournamentRound::Now() const { return Clock->Now(); }

float TournamentRound::GetQualifiedPercentage(std::string_view leagueType) const {
  const auto own = QualifiedPercentagePerLeague.find(leagueType);
  return own == QualifiedPercentagePerLeague.end() ? DefaultQualifiedPercentage : own->second;
}

// Each repetition multiplies the price, and only the end result is rounded down. Base 10 and
// multiplier 1.5 give 10, 15 and 22 for 0, 1 and 2 earlier repetitions.
int32_t TournamentLeague::BurnCost::CalculateMatchCost(int32_t slotBurnedMatches) const {
  constexpr int32_t most = std::numeric_limits<int32_t>::max();
  const float cost = std::floor(Base * std::pow(Multiplier, static_cast<float>(slotBurnedMatches)));
  // As a float the limit rounds up to 2^31, so whatever is below it fits into int32_t. Larger
  // prices, infinity and NaN fail the comparison and give the limit.
  return cost < static_cast<float>(most) ? core::TruncToInt32(cost) : most;
}

int32_t TournamentLeague::BurnCost::CalculateMatchCostByMatchSlot(int32_t matchesPlayed,
                                                                  int32_t slotBurnedMatches) const {
  // Finds the last slot that starts at or before matchesPlayed. With slots 0 and 3, two played
  // matches use slot 0 and three use slot 3. If there is no such slot, or it has no prices, the
  // formula applies. The check for begin() must come first, as the iterator can't step back from
  // there.
  auto slot = ValuesByMatchSlot.upper_bound(matchesPlayed);
  if (slot == ValuesByMatchSlot.begin() || (--slot)->second.empty())
    return CalculateMatchCost(slotBurnedMatches);
  const auto& costs = slot->second;  // the last price applies to all further tries
  // With the prices 5 and 10, the first try costs 5 and each later one 10. A negative count is
  // treated as 0.
  return costs[std::min<size_t>(std::max(slotBurnedMatches, 0), costs.size() - 1)];
}

std::vector<TournamentRoundType> TournamentLeague::GetRounds() const {
  std::vector<TournamentRoundType> rounds;
  for (const auto& [round, ranges] : RewardRangesByRound) rounds.push_back(round);
  // The map isn't in the order of play, so the rounds are sorted by it here.
  std::ranges::stable_sort(rounds, {}, TournamentRoundExtensions::SortNumber);
  return rounds;
}

// Throws for a round without rewards. Lists built by Read are never empty.
const std::vector<TournamentRewardRange>& TournamentLeague::RangesOf(TournamentRoundType round) const {
  const auto ranges = RewardRangesByRound.find(round);
  if (ranges != RewardRangesByRound.end()) return ranges->second;
  throw core::OutOfRange("league " + Type + " has no rewards for round " + std::string(core::Name(round)));
}

const TournamentRewardRange& TournamentLeague::GetRewardRange(int32_t rank, TournamentRoundType round) const {
  const auto& ranges = RangesOf(round);
  const auto* range = FindFirst(ranges, [&](const TournamentRewardRange& range) {
    return range.StartRank <= rank && rank <= range.EndRank;
  });
  // Ranks beyond the last range, and those in a gap between two ranges, get the last one. With the
  // ranges 1 to 1 and 2 to 5, rank 9 gets the second, whose GetReward then returns the smaller
  // reward.
  return range ? *range : rank < GetMinRank(round) ? ranges.front() : ranges.back();
}

TournamentAppearance TournamentAppearance::Read(const json::Value& metadata) {
  const std::string key = json::ToText(metadata["nameKey"]);
  return {key.empty() ? "default_tournament" : key,
          Asset::Read(metadata["customization"], "DefaultTournamentAssets", "viewsassetbundle.unity3d")};
}

// Throws if the document can't be read. Without metadata, the name and the asset keep their
// initial values.
Tournament Tournament::Read(const json::Value& data, std::shared_ptr<const foundation::IClock> clock,
                            const MetagameEventsConfig& events) {
  auto read = json::Read<TournamentData>(data, json::Complete, "tournament " + json::ToText(data["id"]));
  read.TournamentPaymentType = MatchPaymentMethodConverter::Convert(read.paymentType);
  if (!read.metadata.IsNull()) {
    TournamentAppearance guise = TournamentAppearance::Read(read.metadata);
    read.NameKey = std::move(guise.NameKey);
    read.CustomizationAsset = std::move(guise.CustomizationAsset);
  }
  for (RoundData& round : read.rounds) read.Rounds.push_back(Build(round, clock));
  // ActiveRound and NextRound take the first match and LastOf the last one, so they need the order
  // of time. PlayerTournament also assigns its brackets to rounds by this order. Rounds that start
  // together stay as the document has them.
  std::ranges::stable_sort(read.Rounds, {}, &TournamentRound::StartTime);
  // Must be found before the leagues are built, because Build moves their types away.
  const std::string highestType = HighestType(read.leagues, events);
  for (LeagueData& league : read.leagues) read.Leagues.push_back(Build(league, highestType));
  // Only the Tournament part is returned. The raw rounds and leagues, already emptied by the
  // moves, are dropped.
  return read;
}

// Registration is tied to qualification rounds. In a pause before another qualification the state
// is Teaser again, while a pause before an intermediate round or the final counts as closed.
TournamentState Tournament::State() const {
  const TournamentRound* final = FinalRound();
  if (!final) throw core::InvalidOperation("tournament " + Id + " has no final");
  if (final->Finished()) return TournamentState::Finished;
  // There is at least the final, so a round to display exists.
  const TournamentRound& round = *DisplayRound();
  if (round.RoundType != TournamentRoundType::Qualification) return TournamentState::ClosedForRegistration;
  return round.Active() ? TournamentState::OpenForRegistration : TournamentState::Teaser;
}

const TournamentRound* Tournament::LastOf(TournamentRoundType type) const {
  const auto round = std::find_if(Rounds.rbegin(), Rounds.rend(),
                                  [&](const TournamentRound& round) { return round.RoundType == type; });
  return round == Rounds.rend() ? nullptr : &*round;
}

const TournamentRound* Tournament::ActiveRound() const { return FindFirst(Rounds, &TournamentRound::Active); }

const TournamentRound* Tournament::NextRound() const {
  return FindFirst(Rounds, [](const TournamentRound& round) { return !round.Started(); });
}

// Between two rounds this is the coming one, and after the last round it stays with that one. Null
// only if there are no rounds.
const TournamentRound* Tournament::DisplayRound() const {
  const TournamentRound* round = ActiveRound();
  if (!round) round = NextRound();
  return round ? round : LastRound();
}

// Tests the type and the activity together instead of asking ActiveRound, so that another round
// active at the same time can't hide the qualification.
const TournamentRound* Tournament::CurrentQualificationRound() const {
  return FindFirst(Rounds, [](const TournamentRound& round) {
    return round.RoundType == TournamentRoundType::Qualification && round.Active();
  });
}

const TournamentRound* Tournament::NextQualificationRound() const {
  return FindFirst(Rounds, [](const TournamentRound& round) {
    return round.RoundType == TournamentRoundType::Qualification && !round.Started();
  });
}

// Counts the rounds with rewards within one league. Two leagues with one rewarded round each don't
// make it true.
bool Tournament::HasMultipleRewards() const {
  return std::ranges::any_of(Leagues,
                             [](const auto& league) { return league.RewardRangesByRound.size() > 1; });
}

// Looks only at qualifications that haven't started, so it can have a value even while
// registration is open. It is empty when no further one will come.
std::optional<int64_t> Tournament::TimeToOpenRegistration() const {
  const TournamentRound* round = NextQualificationRound();
  return round ? std::optional(round->TimeToStart()) : std::nullopt;
}

std::optional<int64_t> Tournament::TimeToCloseRegistration() const {
  const TournamentRound* round = CurrentQualificationRound();
  return round ? std::optional(round->RemainingActiveTime()) : std::nullopt;
}

// Also finds leagues whose entry is blocked, as a player's existing sign-up needs its league in
// any case. Use GetEnabledLeague when offering one.
const TournamentLeague* Tournament::GetLeague(std::string_view type) const {
  return FindFirst(Leagues, [&](const TournamentLeague& league) { return league.Type == type; });
}

const TournamentLeague* Tournament::GetEnabledLeague(std::string_view type) const {
  return FindFirst(
      Leagues, [&](const TournamentLeague& league) { return !league.EntryBlocked && league.Type == type; });
}

// Reports the league and the tour condition apart, so that callers can tell which one fails. It
// doesn't look at EntryBlocked; the methods that choose a league below check that themselves.
// Throws if the tournament doesn't have the requested league.
Tournament::Enrollment Tournament::CanEnrollToLeague(std::string_view requestedType,
                                                     const TournamentEntrant& entrant) const {
  const auto& [leagueType, tour, events, tours] = entrant;
  const TournamentLeague* league = GetLeague(requestedType);
  if (!league) throw core::OutOfRange("tournament " + Id + " has no league " + std::string(requestedType));
  Enrollment can{
      events.CanEnrollToLeagueUsingLeagueConstraint(*league, leagueType),
      events.CanEnrollToLeagueUsingTourConstraint(events.GetLeagueInfo(requestedType), tours, tour)};
  // A player who couldn't enter any league may enter the lowest one.
  if (can.Tour && !events.HasAnyLeagueForTournamentAvailable(Leagues, leagueType, tours, tour))
    can.League = events.IsLowestLeagueFromAvailable(requestedType, tours, tour);
  return can;
}

bool Tournament::IsEnrollable(const TournamentLeague& league, const TournamentEntrant& entrant) const {
  const Enrollment can = CanEnrollToLeague(league.Type, entrant);
  return can.League && can.Tour;
}

// Leagues may come in any order. One that is no harder than the best so far is skipped before the
// costlier enrollment check, and of equally hard ones the first wins. Null if the player can enter
// none.
const TournamentLeague* Tournament::GetHighestEnrollableLeague(const TournamentEntrant& entrant) const {
  const TournamentLeague* highest = nullptr;
  const auto difficulty = [&](const TournamentLeague& league) {
    return entrant.Events.GetLeagueInfo(league.Type).Difficulty;
  };
  for (const TournamentLeague& league : Leagues)
    if (!league.EntryBlocked && (!highest || difficulty(league) > difficulty(*highest)) &&
        IsEnrollable(league, entrant))
      highest = &league;
  return highest;
}

// Tries the recommended league, or the player's own if none is recommended, then the hardest that
// the player can enter. The last two steps return a league even though the player can't enter it,
// so check IsEnrollable before signing up. Null only if all leagues are blocked.
const TournamentLeague* Tournament::GetSuggestedLeague(const TournamentEntrant& entrant,
                                                       std::string_view recommendedType) const {
  const TournamentLeague* own = GetEnabledLeague(entrant.LeagueType);
  const TournamentLeague* best = recommendedType.empty() ? own : GetEnabledLeague(recommendedType);
  if (best && IsEnrollable(*best, entrant)) return best;
  if (const TournamentLeague* highest = GetHighestEnrollableLeague(entrant)) return highest;
  if (own) return own;
  const auto last = std::find_if(Leagues.rbegin(), Leagues.rend(),
                                 [](const TournamentLeague& league) { return !league.EntryBlocked; });
  return last == Leagues.rend() ? nullptr : &*last;
}

// Takes the first match in the order of the document, which Read keeps for leagues. The difficulty
// isn't compared.
const TournamentLeague* Tournament::GetMinimumEnergyDrinkLeague() const {
  return FindFirst(Leagues, [](const TournamentLeague& league) {
    return !league.EntryBlocked &&
           std::ranges::count(league.AllowedBoosters, MetagameBoostersConfig::kEnergyDrinkBoosterId) > 0;
  });
}

bool Tournament::IsEnergyDrinkAvailableOnAllLeagues() const {
  const TournamentLeague* lowest = GetMinimumEnergyDrinkLeague();
  const auto* first = FindFirst(Leagues, [](const TournamentLeague& league) { return !league.EntryBlocked; });
  // Compares the first open league with the first open one that allows the booster, by name key,
  // and doesn't look at those after it. If `lowest` exists, there is an open league, so `first`
  // isn't null either.
  return lowest && lowest->NameKey == first->NameKey;
}

}  // namespace metagame
