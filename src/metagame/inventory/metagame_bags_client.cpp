/*
 * Turns what the player does with bags into back end requests and brings the caches in line with
 * the answers. Starting, queueing and marking a bag change the cache first and send the request
 * afterwards, while collecting changes the caches only once the answer is there. Functions that go
 * on after an answer work with their own copies of the shared pointers, not with members. Times
 * arrive as date texts and are converted to the seconds that the bag cache uses.
 */
#include "metagame/inventory/metagame_bags_client.h"

#include "foundation/time/date_extensions.h"
#include "metagame/caches/player_cache.h"
#include "metagame/inventory/refresh_pause.h"

namespace metagame {
namespace {

json::Value At(int32_t index) { return json::Object({{"position", index}}); }
json::Value Opening(std::string_view id) { return json::Object({{"openingChestId", id}}); }

int64_t TimeOf(const json::Value& answer, std::string_view key) {
  return foundation::SecondsSinceStringDate(answer.At(key).Text());
}

// A free coroutine that owns its reference to the cache, so it can finish without the client. The
// cache is replaced as a whole by UpdateCache.
core::Task<> Take(std::shared_ptr<MetagameBagCache> bags, core::Task<json::Value> asked) {
  const json::Value answer = co_await asked;
  bags->UpdateCache(answer.At("chests"));
}

}  // namespace

core::Task<> MetagameBagsClient::UnlockBag(int32_t index) {
  const auto bags = _caches.bags;  // this client may be gone when the answer comes
  bags->StartUnlockingBag(index);
  const json::Value answer = co_await _queue->RequestAsync("metagame.chestHandler.startUnlockingMatchChest",
                                                           At(index), net::kRetryOrRestart);
  // The time from the back end replaces the one worked out on the device by StartUnlockingBag.
  // This second write doesn't notify observers.
  bags->UnlockedBag(index, TimeOf(answer, "lockedUntil"));
}

core::Task<> MetagameBagsClient::AddBagToQueue(int32_t index) {
  const auto bags = _caches.bags;
  // Estimates the times from the bag that is opening now, and does nothing if there is none. The
  // call after the answer sets the times from the back end in either case, and notifies again.
  bags->EnqueueBag(index);
  const json::Value answer =
      co_await _queue->RequestAsync("metagame.chestHandler.addChestToQueue", At(index), net::kRetryOrRestart);
  bags->EnqueueBag(index, TimeOf(answer, "startUnlockingAt"), TimeOf(answer, "lockedUntil"));
}

core::Task<> MetagameBagsClient::MarkBagNotNew(int32_t index) {
  // This isn't a coroutine: the cache changes during the call itself, and the returned task stands
  // only for the request.
  _caches.bags->MarkBagNotNew(index);
  return _queue->RequestAsync("metagame.chestHandler.matchChestSeen", At(index), net::kRetryOrRestart)
      .WithoutValue();
}

core::Task<MetagameBagsClient::MatchBagPrize> MetagameBagsClient::CollectBagPrize(int32_t index,
                                                                                  bool forceOpen) {
  const Caches caches = _caches;
  json::Value wish = At(index);
  wish.Set("forceOpen", forceOpen);
  const json::Value answer =
      co_await _queue->RequestAsync("metagame.chestHandler.openMatchChest", wish, net::kRetryOrRestart);
  MetagameBagCache& bags = *caches.bags;
  // Must be read before CollectedPrize, because an empty place costs 0 and no gems would be
  // removed.
  const int32_t gems = bags.GetHardCurrencyAmountToForceOpen(index);
  // If this bag was still opening, the queued one was waiting for its end time and has to start
  // now instead. A bag that had already finished needs no such step, as the queued start was set
  // to that end.
  if (bags.GetCurrentMatchBagIndexByState(MetagameBagState::BAG_OPENING) == index) bags.StartQueuedBag();
  caches.player->RemoveHardCurrency(gems);
  caches.player->NotifyObservers();
  // Comes last because it notifies the observers, which StartQueuedBag doesn't do. They then see
  // the place empty and the queued bag already started.
  bags.CollectedPrize(index);
  co_return MatchBagPrize{MetagameBagPrize::Read(answer), gems};
}

core::Task<MetagameBagPrize> MetagameBagsClient::CollectVictoryChest() {
  const Caches caches = _caches;
  const json::Value answer = co_await _queue->RequestAsync("metagame.chestHandler.openVictoryChest",
                                                           json::Object(), net::kRetryOrRestart);
  // Sets up the next bag in place of the collected one; an empty tour text keeps the present tour.
  caches.bags->CollectedVictoryBag(TimeOf(answer, "nextUnavailableUntil"), json::ToText(answer["nextTour"]));
  // Season points are added on the device only for players with premium.
  if (caches.premium->IsEnabled()) caches.season->IncrementScore(caches.bags->RewardTrackClaimScore());
  co_return MetagameBagPrize::Read(answer);
}

core::Task<MetagameBagPrize> MetagameBagsClient::CollectFreeChest() {
  const auto bags = _caches.bags;
  const json::Value answer = co_await _queue->RequestAsync("metagame.chestHandler.openFreeChest",
                                                           json::Object(), net::kRetryOrRestart);
  bags->CollectedFreeBag(TimeOf(answer, "nextUnavailableUntil"), json::ToText(answer["nextTour"]));
  co_return MetagameBagPrize::Read(answer);
}

core::Task<std::optional<MetagameBagsClient::PendingBagPrize>> MetagameBagsClient::CollectPendingChest(
    RewardOrigin origin) {
  const auto bags = _caches.bags;
  // The position in the local list tells the back end which bag is meant, so both sides must hold
  // the given bags in the same order. With an empty list no request is sent.
  const int32_t index = bags->NextPendingBag(origin).first;
  if (index < 0) co_return std::nullopt;
  const json::Value answer = co_await _queue->RequestAsync("metagame.chestHandler.openPendingChest",
                                                           At(index), net::kRetryOrRestart);
  // The bag leaves the list only now, so it stays visible as pending while the request is under
  // way.
  co_return PendingBagPrize{bags->DequePendingBag(origin).value(), MetagameBagPrize::Read(answer)};
}

core::Task<BagItemPrize> MetagameBagsClient::RerollItem(std::string openingChestId, std::string itemId) {
  json::Value wish = Opening(openingChestId);
  wish.Set("itemID", itemId);
  const json::Value answer =
      co_await _queue->RequestAsync("metagame.chestHandler.rerollItem", wish, net::kClaim);
  co_return BagItemPrize{answer.At("itemID").Text(), static_cast<int32_t>(answer.At("quantity").Int())};
}

core::Task<> MetagameBagsClient::ApplyOpeningChestRewards(std::string openingChestId) {
  // Removed before the request is sent, so that NextOpeningBagInQueue no longer offers this bag
  // while the answer is awaited. An id that isn't in the list changes nothing.
  _caches.bags->RemoveOpeningBag(openingChestId);
  return _queue
      ->RequestAsync("metagame.chestHandler.applyOpeningChestRewards", Opening(openingChestId),
                     net::kRetryOrRestart)
      .WithoutValue();
}

core::Task<> MetagameBagsClient::TryRefreshBags() {
  *_waitingForRefresh = true;
  // The cache changes only if an answer arrives, after at most three retries. The same task goes
  // to EndWaiting and to the caller, who can thus follow the outcome.
  const core::Task<> refresh =
      Take(_caches.bags,
           _queue->RequestAsync(
               "metagame.chestHandler.getPlayerChests", json::Object(),
               {.MaxRetries = 3, .ErrorHandlingStrategy = net::MetagameErrorHandlingStrategy::None}));
  // Gets the flag as a shared pointer, so the flag outlives the client if the wait ends later.
  EndWaiting(refresh, _waitingForRefresh).Forget();
  return refresh;
}

}  // namespace metagame
