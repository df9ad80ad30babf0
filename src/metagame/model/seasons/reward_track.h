#pragma once

#include "metagame/model/rewards/pack_reward.h"

namespace metagame {

// A step of a track.
struct RewardTrackMilestone {
  int32_t Index = 0;
  int32_t Number = 0;        // as players count; 0: a bonus, which needs no points
  int32_t ScoreToReach = 0;  // from the step before
  int32_t Tier = 0;
  PackReward Rewards;  // of its bags' tour, or of the one that suits the player when he opens them
};

// Rewards that points unlock one after the other. An index of -1 means that none is reached yet. Where there is
// no such step, pointers are null.
struct RewardTrack {
  std::vector<RewardTrackMilestone> Milestones;
  int32_t LastClaimedMilestoneIndex = -1, LastUnlockedMilestoneIndex = -1;

  const RewardTrackMilestone* GetMilestone(int32_t index) const;
  const RewardTrackMilestone* TargetMilestone() const;          // at the end the last one
  const RewardTrackMilestone* PreviousTargetMilestone() const;  // at the start the first one
  const RewardTrackMilestone* NextClaimableMilestone() const;   // at the end the last one

  bool IsComplete() const { return LastUnlockedMilestoneIndex >= Count() - 1; }
  int32_t CountClaimableRewards() const;  // steps without a reward don't count
  bool CanClaimNextMilestone() const { return CountClaimableRewards() > 0; }
  // Those between the last unlocked one and an index.
  std::span<const RewardTrackMilestone> FindUnlockableMilestones(int32_t referenceIndex) const;

  bool UpdateUnlockedMilestones(int32_t score);  // true: the score has unlocked some
  PackReward ClaimNextMilestone();               // ask CanClaimNextMilestone first
  void SkipPendingMilestones() { LastClaimedMilestoneIndex = LastUnlockedMilestoneIndex; }

 private:
  int32_t Count() const { return static_cast<int32_t>(Milestones.size()); }
  int32_t NextClaimableIndex() const;
};

// What follows when the free track is complete: its steps repeat without end, and so do the indices.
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

  int32_t SpendScoreOnUnlocks(int32_t score);  // what was spent
  PackReward ClaimNextMilestone();             // nothing when none is claimable
  void SkipPendingMilestones() { LastClaimedMilestoneIndex = LastUnlockedMilestoneIndex; }
};

// A season's tracks, with the points on the way to the next step. The rewards of the premium track are for who
// has the pro pass.
struct RewardsTrack {
  static constexpr std::string_view FreeKey = "free", PremiumKey = "premium", ExtraKey = "extra";

  // What an increment of the score has done. False: nothing.
  struct Progress {
    int32_t PreviousScore = 0, Score = 0, Amount = 0;
    bool UnlockedMilestone = false, UnlockedExtraMilestone = false;

    explicit operator bool() const { return Amount > 0; }
    bool operator==(const Progress&) const = default;
  };

  RewardTrack FreeTrack, PremiumTrack;
  ExtraRewardTrack ExtraTrack;
  int32_t Score = 0;

  // A wrong extra track is reported and left out.
  static RewardsTrack Read(const json::Value& data, const std::function<std::string()>& suitableTour);

  Progress IncrementScore(int32_t amount, bool isPremium);

  bool IsComplete() const { return FreeTrack.IsComplete(); }
  int32_t TargetScore() const;
  int32_t PreviousTargetScore() const;
  int32_t TargetMilestone() const;  // its number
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

  // Of the free track, then of the premium one.
  std::vector<PackReward> GetCollectedRewards() const;
  std::vector<PackReward> GetRewardsToClaim() const;
};

}  // namespace metagame
