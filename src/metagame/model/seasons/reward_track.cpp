/*
 * Keeps the progress of a season's free, premium and extra tracks: points unlock steps, and
 * unlocked steps are claimed in order. Read builds the tracks from one document, and
 * IncrementScore then feeds points to the free and premium tracks and passes what is left to the
 * extra track once the free one is complete. Each track holds two indices, the last claimed and
 * the last unlocked step, and the steps between them are waiting to be claimed. ScoreToReach is
 * relative to the step before, so Score shrinks whenever the free or extra track unlocks
 * something.
 */
#include "metagame/model/seasons/reward_track.h"

#include "engine/core/fields.h"
#include "engine/core/text.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace metagame {
namespace {

// Adds the tour from the document, which Build moves into the rewards if they name none
// themselves.
struct Milestone : RewardTrackMilestone {
  std::string reachedAtTourId;
};
struct Tracks {
  struct Indices {
    int32_t free = -1, premium = -1;
  } lastClaimed, lastUnlocked;
  struct Milestones {
    std::vector<Milestone> free, premium;
  } milestones;
  int32_t score = 0;
};
// Read separately from Tracks, though from the same document, so that an error in here can't spoil
// the free and premium tracks.
struct Extra {
  struct Index {
    int32_t extra = -1;
  } lastClaimed, lastUnlocked;
  struct Milestones {
    std::vector<Milestone> extra;
  } milestones;
};

}  // namespace
}  // namespace metagame

using enum json::Mark;
using metagame::Extra;
using metagame::Tracks;

FIELDS(metagame::Milestone, {"scoreToReach", &R::ScoreToReach}, {"tier", &R::Tier},
       {"rewards", &R::Rewards, Optional}, {"reachedAtTourId", &R::reachedAtTourId, Optional})
FIELDS(Tracks::Indices, {"free", &R::free}, {"premium", &R::premium})
FIELDS(Tracks::Milestones, {"free", &R::free}, {"premium", &R::premium})
FIELDS(Tracks, {"score", &R::score, Optional}, {"lastClaimedMilestone", &R::lastClaimed},
       {"lastUnlockedMilestone", &R::lastUnlocked}, {"milestones", &R::milestones})
FIELDS(Extra::Index, {"extra", &R::extra, Optional})
FIELDS(Extra::Milestones, {"extra", &R::extra, Optional})
FIELDS(Extra, {"lastClaimedMilestone", &R::lastClaimed, Optional},
       {"lastUnlockedMilestone", &R::lastUnlocked, Optional}, {"milestones", &R::milestones, Optional})

namespace metagame {

namespace {

// Numbers the steps for display. With hasBonuses, scores of 0, 0, 100, 0, 100 get the numbers 0,
// 0, 1, 0, 3: the two leading bonuses don't shift the count, but the later one uses up a number.
std::vector<RewardTrackMilestone> Build(std::vector<Milestone> read,
                                        const std::function<std::string()>& suitableTour, bool hasBonuses) {
  std::vector<RewardTrackMilestone> milestones;
  int32_t bonusesBefore = 0;
  for (Milestone& milestone : read) {
    const auto index = static_cast<int32_t>(milestones.size());
    const bool isBonus = hasBonuses && milestone.ScoreToReach == 0;
    // Only bonuses at the start of the track are left out of the numbering.
    if (isBonus && bonusesBefore == index) ++bonusesBefore;
    milestone.Index = index;
    milestone.Number = isBonus ? 0 : index - bonusesBefore + 1;
    if (core::IsBlank(milestone.Rewards.ChestsTour))
      milestone.Rewards.ChestsTour = std::move(milestone.reachedAtTourId);
    milestone.Rewards.SuitableTourRetriever = suitableTour;
    // Slices the Milestone down to its base, so reachedAtTourId must have been used before this.
    milestones.push_back(std::move(milestone));
  }
  return milestones;
}

ExtraRewardTrack ReadExtra(const json::Value& data, const std::function<std::string()>& suitableTour) {
  try {
    auto read = json::Read<Extra>(data, json::Complete, "rewardsTrack");
    // The steps repeat endlessly, so SpendScoreOnUnlocks would never finish if they cost nothing.
    // This check guarantees that each one uses up at least a point.
    for (const Milestone& milestone : read.milestones.extra)
      if (milestone.ScoreToReach < 1)
        throw core::Format("Extra reward track entry " +
                           std::to_string(&milestone - read.milestones.extra.data()) +
                           " has a non-positive scoreToReach");
    // Indices below -1 are raised to -1, so that the next index is never negative and GetMilestone
    // finds a step whenever the track has any.
    return {Build(std::move(read.milestones.extra), suitableTour, false),
            std::max(read.lastClaimed.extra, -1), std::max(read.lastUnlocked.extra, -1)};
  } catch (const core::Error& error) {
    platform::ObservabilityToolsWrapper::RecordException(core::Error(
        std::string("Failed to parse the extra reward track, leaving tail rewards off: ") + error.what()));
    // An empty track is one that IsAvailable reports as absent, so the season goes on without it.
    return {};
  }
}

// A missing step counts as 0, so an empty track leaves the decision to the other one.
int32_t Larger(const RewardTrackMilestone* a, const RewardTrackMilestone* b,
               int32_t RewardTrackMilestone::*value) {
  return std::max(a ? a->*value : 0, b ? b->*value : 0);
}

}  // namespace

const RewardTrackMilestone* RewardTrack::GetMilestone(int32_t index) const {
  return index >= 0 && index < Count() ? &Milestones[index] : nullptr;
}

// On an empty track the index becomes -1, which GetMilestone answers with null.
const RewardTrackMilestone* RewardTrack::TargetMilestone() const {
  return GetMilestone(std::min(LastUnlockedMilestoneIndex + 1, Count() - 1));
}

const RewardTrackMilestone* RewardTrack::PreviousTargetMilestone() const {
  const RewardTrackMilestone* milestone = GetMilestone(LastUnlockedMilestoneIndex);
  return milestone ? milestone : TargetMilestone();
}

// Passes over steps without a reward. The result may lie beyond the last unlocked step, or be
// Count() if no reward is left.
int32_t RewardTrack::NextClaimableIndex() const {
  int32_t index = LastClaimedMilestoneIndex + 1;
  for (const RewardTrackMilestone* milestone;
       (milestone = GetMilestone(index)) && milestone->Rewards.NoReward;)
    ++index;
  return index;
}

const RewardTrackMilestone* RewardTrack::NextClaimableMilestone() const {
  return GetMilestone(std::min(NextClaimableIndex(), Count() - 1));
}

int32_t RewardTrack::CountClaimableRewards() const {
  int32_t count = 0;
  for (int32_t index = LastClaimedMilestoneIndex + 1; index <= LastUnlockedMilestoneIndex; ++index)
    if (const RewardTrackMilestone* milestone = GetMilestone(index)) count += !milestone->Rewards.NoReward;
  return count;
}

// The two indices may come in either order, and the lower one is excluded: 1 and 4 give steps 2 to
// 4. Clamping end to at least begin keeps the length from going negative.
std::span<const RewardTrackMilestone> RewardTrack::FindUnlockableMilestones(int32_t referenceIndex) const {
  const auto [lower, upper] = std::minmax(referenceIndex, LastUnlockedMilestoneIndex);
  const int32_t begin = std::clamp(lower + 1, 0, Count()), end = std::clamp(upper + 1, begin, Count());
  return std::span(Milestones).subspan(begin, end - begin);
}

// Works on its own copy of the score, so the caller has to deduct the points itself. With steps of
// 0, 100 and 150, a score of 260 unlocks all three, the bonus costing nothing.
bool RewardTrack::UpdateUnlockedMilestones(int32_t score) {
  const int32_t before = LastUnlockedMilestoneIndex;
  // IsComplete has to be tested first: TargetMilestone keeps returning the last step when all are
  // unlocked, and the index would run past the end.
  while (!IsComplete() && score >= TargetMilestone()->ScoreToReach)
    score -= Milestones[++LastUnlockedMilestoneIndex].ScoreToReach;
  return LastUnlockedMilestoneIndex > before;
}

PackReward RewardTrack::ClaimNextMilestone() {
  // Must be fetched before the index moves, or it would be the step after the one being claimed.
  const RewardTrackMilestone* milestone = NextClaimableMilestone();
  LastClaimedMilestoneIndex = NextClaimableIndex();
  return milestone ? milestone->Rewards : PackReward();
}

// The remainder maps the ever-growing index to a step: with 3 steps, repetition 7 is step 1.
const RewardTrackMilestone* ExtraRewardTrack::GetMilestone(int32_t repetition) const {
  return repetition >= 0 && IsAvailable() ? &Milestones[repetition % Milestones.size()] : nullptr;
}

// With a single step of 100, a score of 250 unlocks it twice and returns 200. The caller keeps the
// other 50.
int32_t ExtraRewardTrack::SpendScoreOnUnlocks(int32_t score) {
  int32_t remaining = score;
  for (const RewardTrackMilestone* next; (next = TargetMilestone()) && remaining >= next->ScoreToReach;
       ++LastUnlockedMilestoneIndex)
    remaining -= next->ScoreToReach;
  return score - remaining;
}

PackReward ExtraRewardTrack::ClaimNextMilestone() {
  const RewardTrackMilestone* milestone = NextClaimableMilestone();
  if (!milestone || !CanClaimNextMilestone()) return {};
  ++LastClaimedMilestoneIndex;
  return milestone->Rewards;
}

// Errors in the free or premium track reach the caller, unlike those in the extra track.
RewardsTrack RewardsTrack::Read(const json::Value& data, const std::function<std::string()>& suitableTour) {
  auto read = json::Read<Tracks>(data, json::Complete, "rewardsTrack");
  return {{Build(std::move(read.milestones.free), suitableTour, true), read.lastClaimed.free,
           read.lastUnlocked.free},
          {Build(std::move(read.milestones.premium), suitableTour, true), read.lastClaimed.premium,
           read.lastUnlocked.premium},
          ReadExtra(data, suitableTour),
          read.score};
}

// Suppose the last free step needs 100 points and the extra steps 50 each. Going from 0 by 180
// completes the free track, unlocks one extra step and leaves a Score of 30.
RewardsTrack::Progress RewardsTrack::IncrementScore(int32_t amount, bool isPremium) {
  Progress progress{.PreviousScore = Score, .Amount = amount};
  Score += amount;
  if (IsComplete() && !ExtraTrack.IsAvailable()) return {};
  if (!IsComplete()) {
    // Remembered before the update, because the steps unlocked by it are found as those between
    // the old and the new index.
    const int32_t before = FreeTrack.LastUnlockedMilestoneIndex;
    progress.UnlockedMilestone = FreeTrack.UpdateUnlockedMilestones(Score);
    // Both tracks are given the same Score, and the loop below deducts just the free track's
    // steps, so a step on both tracks isn't paid for twice.
    if (isPremium) PremiumTrack.UpdateUnlockedMilestones(Score);
    for (const RewardTrackMilestone& unlocked : FreeTrack.FindUnlockableMilestones(before))
      Score -= unlocked.ScoreToReach;
  }
  // Tested again instead of using else, so that points left over from completing the free track
  // count for the extra track at once.
  if (IsComplete()) {
    const int32_t spent = ExtraTrack.SpendScoreOnUnlocks(Score);
    Score -= spent;
    progress.UnlockedExtraMilestone = spent > 0;
  }
  progress.Score = Score;
  return progress;
}

// Without an extra track, a completed season keeps showing the score of the last step.
int32_t RewardsTrack::TargetScore() const {
  if (IsComplete() && ExtraTrack.IsAvailable()) return ExtraTrack.TargetMilestone()->ScoreToReach;
  return Larger(FreeTrack.TargetMilestone(), PremiumTrack.TargetMilestone(),
                &RewardTrackMilestone::ScoreToReach);
}

int32_t RewardsTrack::PreviousTargetScore() const {
  return Larger(FreeTrack.PreviousTargetMilestone(), PremiumTrack.PreviousTargetMilestone(),
                &RewardTrackMilestone::ScoreToReach);
}

int32_t RewardsTrack::TargetMilestone() const {
  return Larger(FreeTrack.TargetMilestone(), PremiumTrack.TargetMilestone(), &RewardTrackMilestone::Number);
}

int32_t RewardsTrack::TargetMilestoneTier() const {
  return Larger(FreeTrack.TargetMilestone(), PremiumTrack.TargetMilestone(), &RewardTrackMilestone::Tier);
}

int32_t RewardsTrack::PreviousTargetMilestoneTier() const {
  return Larger(FreeTrack.PreviousTargetMilestone(), PremiumTrack.PreviousTargetMilestone(),
                &RewardTrackMilestone::Tier);
}

// The premium track matters just while it has something to claim; otherwise its index could hold
// the result back. With free at 4 and premium at 2 with rewards waiting, the result is 2.
int32_t RewardsTrack::LastClaimedMilestone() const {
  const int32_t free = FreeTrack.LastClaimedMilestoneIndex;
  return PremiumTrack.CanClaimNextMilestone() ? std::min(free, PremiumTrack.LastClaimedMilestoneIndex) : free;
}

// Takes the larger count of the two parallel tracks, not their sum: 3 free, 2 premium and 1 extra
// give 4.
int32_t RewardsTrack::CountClaimableRewards() const {
  return std::max(FreeTrack.CountClaimableRewards(), PremiumTrack.CountClaimableRewards()) +
         ExtraTrack.CountClaimableRewards();
}

// Marks unlocked steps as claimed without handing out their rewards.
void RewardsTrack::SkipPendingMilestones() {
  FreeTrack.SkipPendingMilestones();
  PremiumTrack.SkipPendingMilestones();
  ExtraTrack.SkipPendingMilestones();
}

namespace {

// Both ends are included. Indices outside the track are skipped, and a range with last below first
// adds nothing.
void AddRewards(const RewardTrack& track, int32_t first, int32_t last, std::vector<PackReward>& rewards) {
  for (int32_t index = first; index <= last; ++index)
    if (const RewardTrackMilestone* milestone = track.GetMilestone(index))
      rewards.push_back(milestone->Rewards);
}

}  // namespace

std::vector<PackReward> RewardsTrack::GetCollectedRewards() const {
  std::vector<PackReward> rewards;
  for (const RewardTrack* track : {&FreeTrack, &PremiumTrack})
    AddRewards(*track, 0, track->LastClaimedMilestoneIndex, rewards);
  return rewards;
}

// Changes no index, so the rewards remain claimable. The extra track is not included, though
// CountClaimableRewards counts it.
std::vector<PackReward> RewardsTrack::GetRewardsToClaim() const {
  std::vector<PackReward> rewards;
  for (const RewardTrack* track : {&FreeTrack, &PremiumTrack})
    AddRewards(*track, track->LastClaimedMilestoneIndex + 1, track->LastUnlockedMilestoneIndex, rewards);
  return rewards;
}

}  // namespace metagame
