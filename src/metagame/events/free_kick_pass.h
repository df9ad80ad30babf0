#pragma once

#include "metagame/caches/reward_claimer.h"
#include "metagame/events/events_cache.h"
#include "metagame/model/minigames/free_kick.h"
#include "metagame/model/player/lifetime_events.h"
#include "metagame/model/seasons/reward_track.h"
#include "net/metagame/request_lanes.h"

namespace metagame {

// Rewards for the goals of free kick matches.
class MetagameFreeKickPassCache final : public MetagameCache<MetagameFreeKickPassCache>,
                                        public IUpdatableCache,
                                        public core::Object {
 public:
  // Not raised when another pass begins.
  core::Event<const FreeKickPassDto&, const RewardsTrack::Progress&> IncrementedScore;

  explicit MetagameFreeKickPassCache(std::shared_ptr<IMetagameLifetimeEvents> seen)
      : _seen(std::move(seen)) {}

  void UpdateCache(const json::Value& data) override;

  const std::optional<FreeKickPassDto>& Pass() const { return _pass; }
  bool HasActivePass() const { return _pass && _pass->HasActivePass(); }
  bool HasUnclaimedReachedFreeMilestone() const { return HasUnclaimedReached(false); }
  bool HasUnclaimedReachedPaidMilestone() const {
    return _pass && _pass->PaidUnlocked && HasUnclaimedReached(true);
  }
  int32_t FinalMilestoneScore() const;

  // The player has seen which milestones were reached up to this score.
  int32_t SeenReachedScore() const { return _seenReachedScore; }
  void MarkSeenReachedScore(int32_t score);

  void ApplyClaimLocally(bool isPaid);  // called before the claim is sent
  void ApplyMatchProgress(int32_t goals);

 private:
  bool HasUnclaimedReached(bool isPaid) const;
  std::string SeenReachedScoreKey() const { return "freekick_pass_seen_reached_" + _pass->InstanceId; }
  void RaiseIncrement(int32_t previousScore);

  const std::shared_ptr<IMetagameLifetimeEvents> _seen;
  std::optional<FreeKickPassDto> _pass;
  int32_t _seenReachedScore = 0;
};

class MetagameFreeKickPassClient final {
 public:
  MetagameFreeKickPassClient(std::shared_ptr<net::IMetagameClientQueue> queue,
                             std::shared_ptr<MetagameFreeKickPassCache> pass,
                             std::shared_ptr<const IRewardClaimer> rewards)
      : _queue(std::move(queue)), _pass(std::move(pass)), _rewards(std::move(rewards)) {}

  core::Task<> GetFreeKickPass();  // loads it into the cache
  // Marks the milestone as claimed at once. Finally it loads the pass again, even after a refusal.
  core::Task<RewardList> ClaimFreeKickPassMilestone(bool isPaid);

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const std::shared_ptr<MetagameFreeKickPassCache> _pass;
  const std::shared_ptr<const IRewardClaimer> _rewards;
};

}  // namespace metagame
