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

// Keys of the rounds' names; empty for None.
struct TournamentRoundExtensions {
  static std::string_view GetName(TournamentRoundType type, bool isFootballTournament = false);
  static std::string_view GetRoundName(TournamentRoundType type);
  static std::string_view GetBracketName(TournamentRoundType type);  // takes the league's name in capitals
  static int32_t SortNumber(TournamentRoundType type);               // rounds as they are played
};

struct TournamentReward {
  int32_t Rank = 0, SoftCurrency = 0, HardCurrency = 0;
  core::OrderedMap<ItemRarity, int32_t> Items;
  core::OrderedMap<std::string, int32_t> FixedItems, Tickets;
  std::string PlayerTitle, BagType;

  int32_t TotalItems() const;
  int32_t GetItemAmount(ItemRarity rarity) const;

  static int32_t Calculate(int32_t minReward, int32_t maxReward, float t);  // between the two
};

// The rewards of some ranks: the first of them gets the most, the last one the least.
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

  int64_t Now() const;  // Unix seconds, as all times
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
  // What another try at a lost match costs, by how many matches were played and tries were bought.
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
  std::map<TournamentRoundType, std::vector<TournamentRewardRange>> RewardRangesByRound;  // by rank
  std::vector<std::string> AllowedBoosters;
  std::optional<BurnCost> TryAgainCost;

  bool FreeEntry() const { return EntryCost == 0; }
  std::vector<TournamentRoundType> GetRounds() const;  // that have rewards, as they are played

  // Of rounds that have rewards; others are a core::OutOfRange.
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
  std::string_view LeagueType;  // his own, of the ladder
  const TourConfig& HighestUnlockedTour;
  const MetagameEventsConfig& Events;
  const MetagameTourConfigs& Tours;
};

// A competition of several rounds. Where there is no such round or league, pointers are null.
struct Tournament {
  std::string Id, TourId;
  std::optional<match::FootballGameplay> FootballGameplay;
  MatchPaymentMethod TournamentPaymentType = MatchPaymentMethod::SoftCurrency;
  std::string NameKey;
  Asset CustomizationAsset;
  std::vector<TournamentRound> Rounds;  // by their start
  std::vector<TournamentLeague> Leagues;
  bool SignUpWithPlayerMaxLeague = false;  // with the highest one that he has reached, not the present one

  static Tournament Read(const json::Value& data, std::shared_ptr<const foundation::IClock> clock,
                         const MetagameEventsConfig& events);

  bool IsFootballTournament() const { return FootballGameplay.has_value(); }
  TournamentState State() const;  // of tournaments with a final

  const TournamentRound* FirstRound() const { return Rounds.empty() ? nullptr : &Rounds.front(); }
  const TournamentRound* LastRound() const { return Rounds.empty() ? nullptr : &Rounds.back(); }
  const TournamentRound* IntermediateRound() const { return LastOf(TournamentRoundType::Intermediate); }
  const TournamentRound* FinalRound() const { return LastOf(TournamentRoundType::Final); }
  const TournamentRound* ActiveRound() const;
  const TournamentRound* NextRound() const;
  const TournamentRound* DisplayRound() const;
  const TournamentRound* CurrentQualificationRound() const;
  const TournamentRound* NextQualificationRound() const;
  bool HasMultipleRewards() const;  // of several rounds
  std::optional<int64_t> TimeToOpenRegistration() const;
  std::optional<int64_t> TimeToCloseRegistration() const;

  const TournamentLeague* GetLeague(std::string_view type) const;
  struct Enrollment {
    bool League = false, Tour = false;  // whether his league and his tour allow it
  };
  Enrollment CanEnrollToLeague(std::string_view requestedType, const TournamentEntrant& entrant) const;
  bool IsEnrollable(const TournamentLeague& league, const TournamentEntrant& entrant) const;
  const TournamentLeague* GetHighestEnrollableLeague(const TournamentEntrant& entrant) const;
  // `recommendedType`: by the level of his characters, where operators want that; empty: no recommendation.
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
