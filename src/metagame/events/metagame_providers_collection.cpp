/*
 * Connects the tower of fortune to the game's request queue, remote configuration and reward
 * claimer. Errors are translated on both sides of the tower: Ask turns the queue's exception into
 * the tower's own, and Update turns that back into the kind that callers of requests expect.
 */
#include "metagame/events/metagame_providers_collection.h"

#include "configuration/runtime_configuration.h"

namespace metagame {

using net::MetagameClientResponseException;

// The parameters are taken by value because the coroutine can outlive the references that the
// request callback receives.
static core::Task<json::Value> Ask(std::shared_ptr<net::IMetagameClientQueue> queue, std::string route,
                                   json::Value parameters) {
  try {
    // Awaiting inside the try block matters: if the task were handed on without it, its failure
    // would bypass the handler.
    co_return co_await queue->RequestOffQueueAsync(route, parameters);
  } catch (const MetagameClientResponseException& error) {
    throw TowerOfFortuneRequestError(error.Code(), error.Response.Msg, error.Response.Data);
  }
}

MetagameProvidersCollection::MetagameProvidersCollection(
    std::shared_ptr<net::IMetagameClientQueue> queue, Configuration configuration,
    decltype(TowerOfFortuneGame::LuckyCanMachineRetryLimitExceeded) analytics,
    std::function<void()> restartGame)
    : TowerOfFortune(core::Make<TowerOfFortuneProvider>(TowerOfFortuneGame{
          .Request = [queue = std::move(queue)](
                         const std::string& route,
                         const json::Value& parameters) { return Ask(queue, route, parameters); },
          .LuckyCanMachineRetryLimitExceeded = std::move(analytics),
          .RestartGame = std::move(restartGame),
          .MaximumNumberOfRetries =
              [configuration] {
                // Read at each call, so a new remote value takes effect at once. The lambda holds
                // its own copy of the pointer, as the parameter is moved into the member
                // afterwards.
                return configuration->RemoteConfiguration()
                    .TowerOfFortuneConfiguration.MaximumNumberOfRetries;
              }})),
      _configuration(std::move(configuration)) {}

bool MetagameProvidersCollection::IsTowerEnabled() const {
  return _configuration->RemoteConfiguration().TowerOfFortuneConfiguration.Enabled;
}

core::Task<> MetagameProvidersCollection::Update() const {
  try {
    co_await TowerOfFortune->Update(false);
  } catch (const TowerOfFortuneRequestError& error) {
    throw MetagameClientResponseException("The tower of fortune", {error.Code, error.what(), error.Data});
  }
}

core::Task<> MetagameProvidersCollection::TryToRefresh(int64_t now) const {
  constexpr int64_t pause = 60;  // seconds; the next tower may be a long time coming
  if (!IsTowerEnabled() || TowerOfFortune->HasActiveInstance(now) || now < _refreshedAt + pause)
    return core::Task<>::Completed();
  // Set before the request starts, so a failed attempt also has to wait. After a refresh at 1000,
  // calls up to 1059 do nothing and the one at 1060 may ask again.
  _refreshedAt = now;
  return Update();
}

core::Task<ClaimedReward> MetagameProvidersCollection::FinishTowerOfFortune(
    std::shared_ptr<const IRewardClaimer> rewards, bool forceLoseRewards) const {
  // Shared with the callback, which fills it in. If the tower never calls it, the caller gets an
  // empty reward.
  const auto won = std::make_shared<ClaimedReward>();
  const TowerOfFortuneProvider::Rewarder claim = [won, rewards](const auto& prizes, const auto& answer) {
    *won = rewards->ClaimRewards(prizes, answer);
  };
  co_await TowerOfFortune->FinishTowerOfFortune(claim, forceLoseRewards);
  co_return *won;
}

}  // namespace metagame
