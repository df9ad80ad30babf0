#pragma once

#include "engine/core/ordered_map.h"
#include "metagame/model/clubs/club_badge.h"
#include "metagame/model/clubs/club_slam_court.h"

namespace json {
class Value;
}

namespace metagame {

// The records of the club slam. Times are Unix seconds.
ENUM(ClubSlamStatus, int32_t, Running, CalculatingResults, NoCycle)
ENUM(ClubSlamResult, int32_t, Promoted, Remain, Demoted)
ENUM(ClubSlamCourtState, int32_t, Available, Unavailable, TryAgain)
ENUM(ClubSlamLineupState, int32_t, Available, Unavailable)

struct ClubSlamCycleChangeRewards {
  int32_t Rank = 0;
  std::string TourId, BagType;
};

// A club of the player's group.
struct ClubSlamPodiumClub {
  std::string Id, Name;
  ClubBadge Badge;
  int64_t SlamPoints = 0;
  int32_t Order = 0, Rank = 1;
  bool Deleted = false;
  std::string RewardBagType;                              // empty: none
  ClubSlamResult CurrentResult = ClubSlamResult::Remain;  // if the cycle ended now
};

struct ClubSlamGroup {
  std::string GroupId;
  std::vector<ClubSlamPodiumClub> Clubs;  // sorted by Order

  std::vector<ClubSlamPodiumClub> ClubsWith(ClubSlamResult result) const;
  const ClubSlamPodiumClub* GetClubById(std::string_view clubId) const;  // null if not in the group
};

struct ClubSlamCycle {
  std::string Id = "00000000-0000-0000-0000-000000000000";
  int64_t StartTime = 0, EndTime = 0;
  bool EligibleToEarnPoints = true;
  bool IsFootballEvent = false;
  std::optional<ClubSlamGroup> Group;  // nullopt if there is no cycle

  static ClubSlamCycle Read(const json::Value& data);

  int64_t TotalTime() const { return std::max<int64_t>(EndTime - StartTime, 0); }
  int64_t RemainingTime(int64_t now) const { return std::max<int64_t>(EndTime - now, 0); }
  float CycleTimeProgressPercent(int64_t now) const;  // from 0 to 1
  ClubSlamStatus Status(int64_t now) const;
  const ClubSlamPodiumClub* GetPodiumClub(std::string_view clubId) const {
    return Group ? Group->GetClubById(clubId) : nullptr;
  }
  // Keys for remembering that the player has seen the cycle.
  std::string PopupEventIdentifier() const { return "new_club_slam_cycle_popup:" + Id; }
  std::string BadgeEventIdentifier() const { return "new_club_slam_cycle_badge:" + Id; }
};

struct ClubSlamTopClub {
  std::string ClubName, ClubBadge;
};

// The result of the last cycle.
struct ClubSlamPreviousCycle {
  ClubSlamResult Result = ClubSlamResult::Remain;
  std::string CycleId, GroupId;
  bool EligibleForRewards = false;
  std::optional<ClubSlamCycleChangeRewards> Rewards;
  int32_t RankPosition = -1, PodiumSize = -1;
  std::string Division = "unknown";
  std::optional<ClubSlamTopClub> TopClub;

  static std::optional<ClubSlamPreviousCycle> Read(const json::Value& data);  // nullopt for an empty object

  std::string EventIdentifier() const { return "club_slam_previous_cycle:" + CycleId; }
  std::string TopClubEventIdentifier() const { return "club_slam_top_club:" + CycleId; }
};

struct ClubSlamMatchReward {
  int32_t SoftCurrency = 0, SlamPoints = 0;
};

// A court of the day. Players can play on it once, and again for gems.
struct ClubSlamCourtData {
  int32_t TryAgainCost = 0, TryAgainNumber = 0;
  ClubSlamMatchReward WinnerReward, LoserReward;
  int64_t CooldownUntil = 0;
  ClubSlamCourtState State = ClubSlamCourtState::Available;

  using Courts = core::OrderedMap<ClubSlamCourt, ClubSlamCourtData>;
  static Courts ReadAll(const json::Value& courts, int64_t cooldownUntil);

  ClubSlamCourtState CourtState(int64_t now) const {
    return now > CooldownUntil ? ClubSlamCourtState::Available : State;
  }
};

// A character for the slam. After a match it must rest until the next day.
struct ClubSlamLineup {
  int32_t Position = 0;
  bool Equipped = false;
  std::string CharacterItemId;  // empty: none
  std::string NameKey;
  ClubSlamLineupState State = ClubSlamLineupState::Unavailable;
  int64_t CooldownUntil = 0;

  static ClubSlamLineup Read(const json::Value& deck, int64_t cooldownUntil);
  static std::map<int32_t, ClubSlamLineupState> ReadStates(const json::Value& decks);  // by position

  bool IsOnCooldown(int64_t now) const {
    return State == ClubSlamLineupState::Unavailable && now <= CooldownUntil;
  }
};

struct ClubSlamClubRank {
  std::string ID, Name, Badge;
  int64_t SlamPoints = 0;
  int32_t Rank = 0;
};

struct ClubSlamRankingData {
  std::vector<ClubSlamClubRank> Top100, AroundClub;
  int32_t SkippedPositions = 0;  // between the two lists

  static ClubSlamRankingData Read(const json::Value& answer);
};

}  // namespace metagame
