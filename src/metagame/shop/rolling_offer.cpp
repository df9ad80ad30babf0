/*
 * Keeps the rolling offers, picks those to show and buys their milestones. The data that Fetch
 * returns goes to UpdateCache, which reuses the chain objects it already holds where it can, so
 * that pointers held elsewhere stay current. Purchase sends the request, then marks the milestone
 * in the cached chain, claims the reward and notifies observers.
 */
#include "metagame/shop/rolling_offer.h"

#include "foundation/time/clock.h"
#include "net/metagame/request_options.h"
#include "platform/modules/logger.h"

namespace metagame {

using platform::Logger;

// HasSeen and MarkSeen must build the same key: offer "a1" becomes "rolling_offer-a1".
static std::string EventID(const std::string& offerId) { return "rolling_offer-" + offerId; }

// Updates the known chain in place, as a screen may be showing it. Returns a new chain if the steps have
// changed.
static std::shared_ptr<RollingOffer> Renew(std::span<const std::shared_ptr<RollingOffer>> known,
                                           RollingOffer offer) {
  const auto same = std::ranges::find(
      known, offer.Id, [](const auto& chain) -> auto& { return chain->Id; });
  // The milestones must have the same ids in the same order. Equal lengths are also what makes the
  // element-wise move below fit.
  if (same == known.end() ||
      !std::ranges::equal((*same)->Milestones, offer.Milestones, {}, &Offer::Id, &Offer::Id))
    return std::make_shared<RollingOffer>(std::move(offer));
  RollingOffer& chain = **same;
  std::ranges::move(offer.Milestones, chain.Milestones.begin());  // a purchase may refer to these objects
  // Parks the container with the updated milestones in the new offer, so that the assignment below
  // brings it back instead of replacing it.
  offer.Milestones = std::move(chain.Milestones);
  chain = std::move(offer);
  return *same;
}

void MetagameRollingOfferCache::UpdateCache(const json::Value& data) {
  // The old chains stay alive here for Renew to find. Chains that the new data lacks drop out of
  // the cache, and null data empties it.
  const auto known = std::exchange(_offers, {});
  if (data.IsNull()) return;
  const json::Value offers = data["offers"].IsArray() ? data["offers"] : json::Array({data});
  for (const json::Value& offer : offers.Items()) try {
      // The offer is parsed before Renew runs, so one that can't be read leaves the known chain
      // untouched, and the loop goes on with the next.
      if (offer.IsObject()) _offers.push_back(Renew(known, RollingOffer(offer, *_checks.clock)));
    } catch (const core::Error& error) {
      Logger::LogError(error, "Skipping a rolling offer (id={0})", {json::ToText(offer["id"])});
    }
}

std::shared_ptr<RollingOffer> MetagameRollingOfferCache::Find(std::string_view id) const {
  const auto offer =
      std::ranges::find(_offers, id, [](const auto& offer) { return std::string_view(offer->Id); });
  return offer == _offers.end() ? nullptr : *offer;
}

void MetagameRollingOfferCache::UpdateBoughtPack(std::string_view packId) {
  for (const auto& offer : _offers)
    for (Offer& milestone : offer->Milestones)
      if (milestone.Pack->Id == packId) ++milestone.PurchaseCount;
  NotifyObservers();
}

std::vector<std::shared_ptr<RollingOffer>> MetagameRollingOfferCache::GetPrioritizedOffersByHook(
    HookType hook) const {
  std::vector<std::shared_ptr<RollingOffer>> shown;
  std::ranges::copy_if(_offers, std::back_inserter(shown), [&](const auto& offer) {
    // A single milestone whose reward has no available items hides the whole chain.
    return offer->Metadata.HasHook(hook) && offer->RemainingTime(*_checks.clock) > 0 && !offer->SoldOut() &&
           std::ranges::all_of(offer->Milestones, [&](const Offer& milestone) {
             return _checks.HasAvailableRewardItems(milestone.Reward());
           });
  });
  // The highest priority comes first, and equal ones keep the back end's order: 1, 3, 3 becomes 3,
  // 3, 1 with the two 3s in their old order.
  std::ranges::stable_sort(shown, std::greater(), [](const auto& offer) { return offer->Metadata.Priority; });
  return shown;
}

bool MetagameRollingOfferCache::HasSeen(const std::string& offerId) const {
  return !offerId.empty() && _seen->HasSeen(EventID(offerId));
}

void MetagameRollingOfferCache::MarkSeen(const std::string& offerId, bool seen) {
  if (!offerId.empty()) _seen->MarkSeen(EventID(offerId), seen);
}

core::Task<json::Value> MetagameRollingOfferClient::Fetch() {
  json::Value wish = json::Object();
  if (!_player->AccessToken().empty()) wish.Set("accessToken", _player->AccessToken());
  return _queue->RequestAsync("metagame.rollingOfferHandler.fetchRollingOffers", wish);
}

core::Task<MetagameRollingOfferClient::Unlocked> MetagameRollingOfferClient::Purchase(
    std::string rollingOfferId, const Offer& milestone) {
  const auto offers = _offers;  // this client may be gone when the answer comes
  const auto rewards = _rewards;
  // Copied before the wait, as an update of the cache may change or free the milestone meanwhile.
  const std::string milestoneId = milestone.Id;
  const PackReward reward = milestone.Reward();
  json::Value wish = json::Object();
  if (!_player->AccessToken().empty())
    wish = json::Object({{"AccessToken", _player->AccessToken()},
                         {"RollingOfferID", rollingOfferId},
                         {"milestoneID", milestoneId}});
  // After a refusal the caller reloads the chain.
  const json::Value answer =
      co_await _queue->RequestAsync("metagame.rollingOfferHandler.purchaseRollingOffer", wish, net::kClaim);
  Unlocked unlocked{json::ToText(answer["unlocked_milestone_id"]), {}};
  if (unlocked.MilestoneId != milestoneId) co_return unlocked;
  // Looked up only now, since the chain may have been replaced or dropped during the wait. The
  // reward is claimed even if it is gone.
  if (const auto chain = offers->Find(rollingOfferId)) chain->SetClaimed(milestoneId);
  unlocked.Reward = rewards->ClaimReward(reward, answer);
  // Comes last, so that observers see both the claimed milestone and the credited reward.
  offers->NotifyObservers();
  co_return unlocked;
}

}  // namespace metagame
