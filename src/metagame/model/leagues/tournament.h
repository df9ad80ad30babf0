#pragma once

#include "engine/core/date_time.h"
#include "engine/core/enumeration.h"
#include "engine/core/ordered_map.h"
#include "match/model/football_court.h"
#include "metagame/model/asset.h"
#include "metagame/model/items/metagame_item_info.h"
#include "metagame/model/matches/metagame_tour_configs.h"

namespace foundation {
class IClock;
}

namespace metagame {

class MetagameEventsConfig;

ENUM(TournamentRoundType, int32_t, Qualification, Final, Intermediate, None = -1)
enum class TournamentState : int32_t { Teaser, OpenForRegistration, ClosedForRegistration, Finished };

// Text keys of the rounds' names; empty for None.
struct TournamentRoundExtensions {
  static std::string_view GetName(TournamentRoundType type, bool isFootballTournament = false);
  static std::string_view GetRoundName(TournamentRoundType type);
  static std::string_view GetBracketName(TournamentRoundType type);  // needs the league's name in capitals
  static int32_t SortNumber(TournamentRoundType type);               // sorts rounds in the order of play
};

struct TournamentReward {
  int32_t Rank = 0, SoftCurrency = 0, HardCurrency = 0;
  core::OrderedMap<ItemRarity, int32_t> Items;
  core::OrderedMap<std::string, int32_t> FixedItems, Tickets;
  std::string PlayerTitle, BagType;

  int32_t TotalItems() const;
  int32_t GetItemAmount(ItemRarity rarity) const;

  static int32_t Calculate(int32_t minReward, int32_t maxReward, float t);  // interpolates between the two
};

// Rewards for a range of ranks, from MaxReward for StartRank to MinReward for EndRank.
struct TournamentRewardRange {
  int32_t StartRank = 0, EndRank = 0;
  std::string BagType;
  TournamentReward MinReward, MaxReward;

  TournamentReward GetReward(int32_t rank) const;
};

struct TournamentRound {
  TournamentRoundType RoundType = TournamentRoundType::Qualification;
  core::DateTime StartDate, EndDate;
  core::DateTime LimitDate;  // when the results are settled
  int32_t MinMatches = 0, MaxMatches = 0;
  float DefaultQualifiedPercentage = 0;
  core::OrderedMap<std::string, float> QualifiedPercentagePerLeague;
  std::shared_ptr<const foundation::IClock> Clock;

  int64_t Now() const;  // all times are Unix seconds
  int64_t StartTime() const { return StartDate.UnixSeconds(); }
  int64_t EndTime() const { return EndDate.UnixSeconds(); }
  int64_t LimitTime() const { return LimitDate.UnixSeconds(); }

  bool Started() const { return StartTime() < Now(); }
  bool Finished() const { return EndTime() < Now(); }
  bool Active() const { return Started() && !Finished(); }
  bool OverLimitTime() const { return LimitTime() < Now(); }
  bool WaitingResults() const { return Finished() && !OverLimitTime(); }
  int64_t TimeToStart() const { return std::max<int64_t>(StartTime() - Now(), 0); }
  int64_t RemainingActiveTime() const { return std::max<int64_t>(EndTime() - Now(), 0); }
  float GetQualifiedPercentage(std::string_view leagueType) const;
};

// A league of a tournament, for which players sign up.
struct TournamentLeague {
  struct LeagueRange {
    std::string Min, Max;  // leagues of the events' document
  };
  // The price of another try at a lost match. It depends on the matches played and the tries bought so far.
  struct BurnCost {
    float Base = 0, Multiplier = 0;
    std::map<int32_t, std::vector<int32_t>> ValuesByMatchSlot;

    int32_t CalculateMatchCost(int32_t slotBurnedMatches) const;
    int32_t CalculateMatchCostByMatchSlot(int32_t matchesPlayed, int32_t slotBurnedMatches) const;
  };

  std::string NameKey, Type;
  int32_t EntryCost = 0;
  bool EntryBlocked = false;
  int32_t MatchRegistrationFee = 0, MatchReward = 0;
  std::string MatchBagTourId;
  LeagueRange SignUpAllowedLeagueRange;
  std::map<TournamentRoundType, std::vector<TournamentRewardRange>> RewardRangesByRound;  // sorted by rank
  std::vector<std::string> AllowedBoosters;
  std::optional<BurnCost> TryAgainCost;

  bool FreeEntry() const { return EntryCost == 0; }
  std::vector<TournamentRoundType> GetRounds() const;  // rounds with rewards, in the order of play

  // These throw core::OutOfRange for rounds without rewards.
  const TournamentRewardRange& GetRewardRange(int32_t rank, TournamentRoundType round) const;
  int32_t GetMinRank(TournamentRoundType round) const { return RangesOf(round).front().StartRank; }
  int32_t GetMaxRank(TournamentRoundType round) const { return RangesOf(round).back().EndRank; }
  TournamentReward GetReward(int32_t rank, TournamentRoundType round) const {
    return GetRewardRange(rank, round).GetReward(rank);
  }

 private:
  const std::vector<TournamentRewardRange>& RangesOf(TournamentRoundType round) const;
};

// What decides which leagues a player may enter.
struct TournamentEntrant {
  std::string_view LeagueType;  // the player's league on the ladder
  const TourConfig& HighestUnlockedTour;
  const MetagameEventsConfig& Events;
  const MetagameTourConfigs& Tours;
};

// A competition of several rounds. Functions return null if there is no such round or league.
struct Tournament {
  std::string Id, TourId;
  std::optional<match::FootballGameplay> FootballGameplay;
  MatchPaymentMethod TournamentPaymentType = MatchPaymentMethod::SoftCurrency;
  std::string NameKey;
  Asset CustomizationAsset;
  std::vector<TournamentRound> Rounds;  // sorted by start
  std::vector<TournamentLeague> Leagues;
  // If true, the highest league that the player ever reached counts, not the current one.
  bool SignUpWithPlayerMaxLeague = false;

  static Tournament Read(const json::Value& data, std::shared_ptr<const foundation::IClock> clock,
                         const MetagameEventsConfig& events);

  bool IsFootballTournament() const { return FootballGameplay.has_value(); }
  TournamentState State() const;  // throws if the tournament has no final

  const TournamentRound* FirstRound() const { return Rounds.empty() ? nullptr : &Rounds.front(); }
  const TournamentRound* LastRound() const { return Rounds.empty() ? nullptr : &Rounds.back(); }
  const TournamentRound* IntermediateRound() const { return LastOf(TournamentRoundType::Intermediate); }
  const TournamentRound* FinalRound() const { return LastOf(TournamentRoundType::Final); }
  const TournamentRound* ActiveRound() const;
  const TournamentRound* NextRound() const;
  const TournamentRound* DisplayRound() const;
  const TournamentRound* CurrentQualificationRound() const;
  const TournamentRound* NextQualificationRound() const;
  bool HasMultipleRewards() const;  // whether a league has rewards for several rounds
  std::optional<int64_t> TimeToOpenRegistration() const;
  std::optional<int64_t> TimeToCloseRegistration() const;

  const TournamentLeague* GetLeague(std::string_view type) const;
  struct Enrollment {
    bool League = false, Tour = false;  // whether the player's league and tour allow it
  };
  Enrollment CanEnrollToLeague(std::string_view requestedType, const TournamentEntrant& entrant) const;
  bool IsEnrollable(const TournamentLeague& league, const TournamentEntrant& entrant) const;
  const TournamentLeague* GetHighestEnrollableLeague(const TournamentEntrant& entrant) const;
  // `recommendedType` follows from the level of the player's characters. Empty if operators have this
  // switched off.
  const TournamentLeague* GetSuggestedLeague(const TournamentEntrant& entrant,
                                             std::string_view recommendedType = {}) const;

  const TournamentLeague* GetMinimumEnergyDrinkLeague() const;
  bool IsEnergyDrinkAvailable() const { return GetMinimumEnergyDrinkLeague(); }
  bool IsEnergyDrinkAvailableOnAllLeagues() const;

 private:
  const TournamentRound* LastOf(TournamentRoundType type) const;
  const TournamentLeague* GetEnabledLeague(std::string_view type) const;
};

}  // namespace metagame
