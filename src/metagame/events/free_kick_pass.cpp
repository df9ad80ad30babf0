/*
 * Keeps the player's free kick pass in a cache and claims its milestone rewards. An answer from
 * the back end replaces the whole pass, while goals and claims can be applied locally, so the pass
 * held may run ahead until the next load. Both ways of gaining score compare the old score with
 * the new one, and raise the increment only after the observers were notified.
 */
#include "metagame/events/free_kick_pass.h"

#include "engine/core/fields.h"
#include "net/metagame/request_options.h"

namespace metagame {

// Answers may be wrapped.
static const json::Value& Unwrapped(const json::Value& answer) {
  return answer.Contains("payload") ? answer["payload"] : answer;
}

void MetagameFreeKickPassCache::UpdateCache(const json::Value& data) {
  auto pass = json::Read<FreeKickPassDto>(Unwrapped(data), json::Lenient, "free kick pass");
  const int32_t previousScore = _pass ? _pass->Score : 0;
  // Scores of different passes can't be compared, so a first load or another pass raises no
  // increment.
  const bool isSame = _pass && _pass->InstanceId == pass.InstanceId;
  _pass = std::move(pass);
  // The key contains the id of the new pass, so this must come after the pass is stored.
  _seenReachedScore = _pass->InstanceId.empty() ? 0 : _seen->GetIntData(SeenReachedScoreKey());
  NotifyObservers();
  if (isSame) RaiseIncrement(previousScore);
}

void MetagameFreeKickPassCache::ApplyMatchProgress(int32_t goals) {
  if (!_pass || goals < 1) return;
  const int32_t previousScore = _pass->Score;
  _pass->ApplyMatchProgress(goals);
  NotifyObservers();
  RaiseIncrement(previousScore);
}

void MetagameFreeKickPassCache::RaiseIncrement(int32_t previousScore) {
  const int32_t score = _pass->Score;
  if (score <= previousScore) return;
  // The lower bound is excluded: going from 40 to 60 reaches milestones at 50 and 60, but not one
  // at 40.
  const bool hasReachedOne = std::ranges::any_of(_pass->Milestones, [&](const auto& milestone) {
    return milestone.RequiredScore > previousScore && milestone.RequiredScore <= score;
  });
  const FreeKickPassDto pass = *_pass;
  IncrementedScore(pass, {previousScore, score, score - previousScore, hasReachedOne, false});
}

// With 20 last claimed and a score of 50, milestones at 30 and 50 can count, but not those at 20
// or 60.
bool MetagameFreeKickPassCache::HasUnclaimedReached(bool isPaid) const {
  return _pass && std::ranges::any_of(_pass->Milestones, [&](const FreeKickPassMilestoneDto& milestone) {
           return milestone.RequiredScore >
                      (isPaid ? _pass->LastClaimedPaidScore : _pass->LastClaimedFreeScore) &&
                  milestone.RequiredScore <= _pass->Score &&
                  !(isPaid ? milestone.PaidClaimed : milestone.FreeClaimed) &&
                  !(isPaid ? milestone.PaidReward : milestone.FreeReward).empty();
         });
}

int32_t MetagameFreeKickPassCache::FinalMilestoneScore() const {
  int32_t last = 0;
  if (_pass)
    for (const FreeKickPassMilestoneDto& milestone : _pass->Milestones)
      last = std::max(last, milestone.RequiredScore);
  return last;
}

void MetagameFreeKickPassCache::MarkSeenReachedScore(int32_t score) {
  // The mark only rises while the same pass is held.
  if (score <= _seenReachedScore) return;
  _seenReachedScore = score;
  if (_pass && !_pass->InstanceId.empty()) _seen->SetIntData(SeenReachedScoreKey(), score);
}

void MetagameFreeKickPassCache::ApplyClaimLocally(bool isPaid) {
  if (!_pass) return;
  _pass->MarkClaimedLocally(isPaid);
  NotifyObservers();
}

core::Task<> MetagameFreeKickPassClient::GetFreeKickPass() {
  // Held by the coroutine, so the cache outlives this client until the answer is stored.
  const auto pass = _pass;
  pass->UpdateCache(co_await _queue->RequestOffQueueAsync("metagame.miniGameHandler.getFreeKickPass"));
}

core::Task<RewardList> MetagameFreeKickPassClient::ClaimFreeKickPassMilestone(bool isPaid) {
  MetagameFreeKickPassClient client(*this);  // this object may be gone when the answer comes
  const json::Value wish =
      json::Object({{"instanceId", _pass->Pass()->InstanceId}, {"track", isPaid ? "paid" : "free"}});
  _pass->ApplyClaimLocally(isPaid);
  const auto claim = net::ReadAnswer(
      _queue->RequestAsync("metagame.miniGameHandler.claimFreeKickPassMilestone", wish, net::kClaim),
      [](const json::Value& answer) {
        return RewardBase::GetRewardContentFromJson(Unwrapped(answer), "rewards");
      });
  // Waits for the end, not the result, so a refusal still gets to the reload, which replaces the
  // local claim. Get() then passes the refusal to the caller.
  co_await claim.Ended();
  if (claim.HasSucceeded()) client._rewards->ClaimRewards(claim.Get());
  co_await client.GetFreeKickPass().Ended();  // the reward is already credited, so this may fail
  co_return claim.Get();
}

}  // namespace metagame
