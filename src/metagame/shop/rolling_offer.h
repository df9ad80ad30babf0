#pragma once

#include "metagame/caches/metagame_cache.h"
#include "metagame/caches/reward_claimer.h"
#include "metagame/model/player/lifetime_events.h"
#include "metagame/model/shop/rolling_offer.h"
#include "metagame/player/player.h"
#include "metagame/shop/offer_checks.h"
#include "net/metagame/request_lanes.h"

namespace metagame {

// The player's rolling offers: chains of packs that players buy or claim one after the other.
class MetagameRollingOfferCache final : public MetagameCache<MetagameRollingOfferCache> {
 public:
  MetagameRollingOfferCache(OfferChecks checks, std::shared_ptr<IMetagameLifetimeEvents> seen)
      : _checks(std::move(checks)), _seen(std::move(seen)) {}

  // Takes {"offers": […]} or a single offer. Doesn't notify observers. Unreadable offers are logged.
  void UpdateCache(const json::Value& data);
  std::shared_ptr<RollingOffer> Find(std::string_view id) const;  // null if unknown
  void UpdateBoughtPack(std::string_view packId);  // marks the step with this pack as bought, if there is one
  // The offers that can be shown now, by priority.
  std::vector<std::shared_ptr<RollingOffer>> GetPrioritizedOffersByHook(HookType hook) const;

  bool HasSeen(const std::string& offerId) const;
  void MarkSeen(const std::string& offerId, bool seen = true);

 private:
  const OfferChecks _checks;
  const std::shared_ptr<IMetagameLifetimeEvents> _seen;
  std::vector<std::shared_ptr<RollingOffer>> _offers;
};

class MetagameRollingOfferClient final {
 public:
  MetagameRollingOfferClient(std::shared_ptr<net::IMetagameClientQueue> queue,
                             std::shared_ptr<const Player> player,
                             std::shared_ptr<MetagameRollingOfferCache> offers,
                             std::shared_ptr<const IRewardClaimer> rewards)
      : _queue(std::move(queue)),
        _player(std::move(player)),
        _offers(std::move(offers)),
        _rewards(std::move(rewards)) {}

  core::Task<json::Value> Fetch();  // returns data for the cache
  // If the back end has unlocked another milestone than the requested one, nothing is credited.
  struct Unlocked {
    std::string MilestoneId;
    ClaimedReward Reward;
  };
  core::Task<Unlocked> Purchase(std::string rollingOfferId, const Offer& milestone);

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const std::shared_ptr<const Player> _player;
  const std::shared_ptr<MetagameRollingOfferCache> _offers;
  const std::shared_ptr<const IRewardClaimer> _rewards;
};

}  // namespace metagame
