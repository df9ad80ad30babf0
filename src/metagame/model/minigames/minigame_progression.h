#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/json.h"
#include "match/model/pop_a_barrel_match_data.h"
#include "metagame/model/rewards/reward_base.h"

namespace foundation {
class IClock;
}

namespace metagame {

class EventItem;

ENUM(RewardKind, int32_t, Coins, Gems, Chest, Strings, Characters, Skins, ItemCommon, ItemRare, ItemEpic,
     EnergyDrinks, DoubleSPs, None)

// Minigame documents name a kind of reward by its type and, for boosters, by a reward group.
RewardKind GetRewardKind(std::string_view type, std::string_view rewardGroup = {});
std::string_view RewardKindToType(RewardKind kind);  // empty for None

struct MilestoneReward {
  int32_t Amount = 0;
  metagame::RewardKind RewardKind = metagame::RewardKind::None;
  std::string RewardGroup, FixedRewardID;
};

// A new level, or a reward on the way to it.
struct MinigameMilestone {
  bool Claimed = false;
  int32_t RequiredXP = 0;
  std::string Type;
  std::vector<MilestoneReward> Rewards;

  bool IsLevel() const { return Type == "level"; }
};

// A player's progress in a minigame. Milestones are sorted by points. Levels count from 0; players see them
// from 1. Screens change CurrentXP to show points as they are added. Read with json::Read.
struct MinigameProgression {
  int32_t CurrentXP = 0;
  std::vector<MinigameMilestone> Milestones;

  int32_t GetLevelCount() const { return GetLevelForXp(std::numeric_limits<int32_t>::max()); }
  int32_t GetLevelForXp(int32_t xp) const;
  int32_t GetPlayerLevel() const { return GetLevelForXp(CurrentXP); }
  int32_t GetPlayerVisualLevel() const { return GetPlayerLevel() + 1; }
  bool IsOnFinalLevel() const;

  const MinigameMilestone* GetFinalLevelMilestone() const;  // null if there is none
  const MinigameMilestone* GetLevelMilestone(int32_t level) const;
  int32_t GetXpForCurrentLevel() const;

  int32_t GetMilestoneIndex() const;        // the last one reached; -1 if none
  float ProgressionOnCurrentLevel() const;  // how much of the way to the next milestone is done, from 0 to 1
  int32_t QuantityRewardsToClaim() const;
  // Returns the milestones that need points, so not the starting point.
  std::vector<const MinigameMilestone*> GetRewardTrackMilestones() const;
};

// A minigame event, with the player's progress in it.
struct MinigameInstance {
  std::shared_ptr<metagame::EventItem> EventItem;
  MinigameProgression PlayerProgression;
  std::map<int32_t, int32_t> EntryTokensPerLevel;

  bool IsAvailable(const foundation::IClock& clock) const;
  int32_t GetEntryTokenCostForCurrentLevel() const;  // throws if the level has no cost
};

// What a match of a minigame has given.
struct MinigameReward {
  std::string Id;
  int32_t Quantity = 0;
  json::Value Metadata;

  std::shared_ptr<RewardBase> ToReward() const;
};
struct PopABarrelData {
  match::PopABarrelResult PopABarrelResult;
  float TotalDuration = 0;  // seconds
  std::string MatchId;
  int32_t StringWithBonus = 0;
  std::string StringStats;
  int32_t MatchCount = 0;
  float GoldenTime = 0;
  int32_t HardCurrencyCost = 0, BombHitXP = 0, BarrelHitXP = 0, BarrelBreakXP = 0, PointsGoldenClock = 0,
          GoldenClockMatchCount = 0;
};
struct FreeKickFinishedData {
  int32_t Goals = 0;
};

// Read with json::Read.
struct MinigameFinishedMatch {
  int32_t MatchXP = 0;
  std::vector<MinigameReward> MatchRewards;
  std::optional<metagame::PopABarrelData> PopABarrelData;
  std::optional<FreeKickFinishedData> FreeKickData;

  RewardList GetMatchRewardsList() const;
};

}  // namespace metagame
