#pragma once

#include "metagame/model/rewards/pack_reward.h"

namespace metagame {

// A step of a track.
struct RewardTrackMilestone {
  int32_t Index = 0;
  int32_t Number = 0;        // shown to players; 0 for a bonus, which needs no points
  int32_t ScoreToReach = 0;  // counted from the step before
  int32_t Tier = 0;
  PackReward Rewards;  // bags without a tour are those of the player's current tour
};

// Rewards that points unlock one after the other. An index of -1 means that none has been reached yet.
// Functions return null if there is no such step.
struct RewardTrack {
  std::vector<RewardTrackMilestone> Milestones;
  int32_t LastClaimedMilestoneIndex = -1, LastUnlockedMilestoneIndex = -1;

  const RewardTrackMilestone* GetMilestone(int32_t index) const;
  const RewardTrackMilestone* TargetMilestone() const;          // the last step if all are unlocked
  const RewardTrackMilestone* PreviousTargetMilestone() const;  // the first step if none is unlocked
  const RewardTrackMilestone* NextClaimableMilestone() const;   // the last step if all are claimed

  bool IsComplete() const { return LastUnlockedMilestoneIndex >= Count() - 1; }
  int32_t CountClaimableRewards() const;  // steps without a reward don't count
  bool CanClaimNextMilestone() const { return CountClaimableRewards() > 0; }
  // The steps between the last unlocked one and `referenceIndex`.
  std::span<const RewardTrackMilestone> FindUnlockableMilestones(int32_t referenceIndex) const;

  bool UpdateUnlockedMilestones(int32_t score);  // true if the score has unlocked any
  PackReward ClaimNextMilestone();               // call CanClaimNextMilestone first
  void SkipPendingMilestones() { LastClaimedMilestoneIndex = LastUnlockedMilestoneIndex; }

 private:
  int32_t Count() const { return static_cast<int32_t>(Milestones.size()); }
  int32_t NextClaimableIndex() const;
};

// Begins when the free track is complete. Its steps repeat endlessly, while the indices go on counting.
struct ExtraRewardTrack {
  std::vector<RewardTrackMilestone> Milestones;
  int32_t LastClaimedMilestoneIndex = -1, LastUnlockedMilestoneIndex = -1;

  bool IsAvailable() const { return !Milestones.empty(); }
  const RewardTrackMilestone* GetMilestone(int32_t repetition) const;
  const RewardTrackMilestone* NextClaimableMilestone() const {
    return GetMilestone(LastClaimedMilestoneIndex + 1);
  }
  const RewardTrackMilestone* TargetMilestone() const { return GetMilestone(LastUnlockedMilestoneIndex + 1); }

  int32_t CountClaimableRewards() const {
    return std::max(0, LastUnlockedMilestoneIndex - LastClaimedMilestoneIndex);
  }
  bool CanClaimNextMilestone() const { return CountClaimableRewards() > 0; }

  int32_t SpendScoreOnUnlocks(int32_t score);  // returns how much was spent
  PackReward ClaimNextMilestone();             // empty if none is claimable
  void SkipPendingMilestones() { LastClaimedMilestoneIndex = LastUnlockedMilestoneIndex; }
};

// A season's tracks. `Score` counts the points towards the next step. Only players with the pro pass get the
// rewards of the premium track.
struct RewardsTrack {
  static constexpr std::string_view FreeKey = "free", PremiumKey = "premium", ExtraKey = "extra";

  // What an increase of the score has changed. Converts to false if no points were added.
  struct Progress {
    int32_t PreviousScore = 0, Score = 0, Amount = 0;
    bool UnlockedMilestone = false, UnlockedExtraMilestone = false;

    explicit operator bool() const { return Amount > 0; }
    bool operator==(const Progress&) const = default;
  };

  RewardTrack FreeTrack, PremiumTrack;
  ExtraRewardTrack ExtraTrack;
  int32_t Score = 0;

  // A faulty extra track is reported and left out.
  static RewardsTrack Read(const json::Value& data, const std::function<std::string()>& suitableTour);

  Progress IncrementScore(int32_t amount, bool isPremium);

  bool IsComplete() const { return FreeTrack.IsComplete(); }
  int32_t TargetScore() const;
  int32_t PreviousTargetScore() const;
  int32_t TargetMilestone() const;  // the step's Number
  int32_t TargetMilestoneTier() const;
  int32_t PreviousTargetMilestoneTier() const;
  int32_t LastClaimedMilestone() const;
  int32_t LastUnlockedMilestoneIndex() const {
    return std::max(FreeTrack.LastUnlockedMilestoneIndex, PremiumTrack.LastUnlockedMilestoneIndex);
  }
  // Steps that buying the pro pass would unlock at once.
  std::span<const RewardTrackMilestone> ImmediatelyUnlockableMilestones() const {
    return PremiumTrack.FindUnlockableMilestones(FreeTrack.LastUnlockedMilestoneIndex);
  }

  bool HasClaimableRewards() const { return CountClaimableRewards() > 0; }
  int32_t CountClaimableRewards() const;
  bool CanClaimNextExtraMilestone() const { return IsComplete() && ExtraTrack.CanClaimNextMilestone(); }
  PackReward ClaimNextFreeMilestone() { return FreeTrack.ClaimNextMilestone(); }
  PackReward ClaimNextPremiumMilestone() { return PremiumTrack.ClaimNextMilestone(); }
  PackReward ClaimNextExtraMilestone() { return ExtraTrack.ClaimNextMilestone(); }
  void SkipPendingMilestones();

  // The free track's rewards come first, then the premium track's.
  std::vector<PackReward> GetCollectedRewards() const;
  std::vector<PackReward> GetRewardsToClaim() const;
};

}  // namespace metagame
