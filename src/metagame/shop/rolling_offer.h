#pragma once

#include "metagame/caches/metagame_cache.h"
#include "metagame/model/player/lifetime_events.h"
#include "metagame/player/player.h"
#include "metagame/shop/offer_checks.h"
#include "net/metagame/request_lanes.h"

namespace metagame {

// A chain of packs that players buy or claim one after the other.
class RollingOffer {
 public:
  RollingOffer(const json::Value& data, const foundation::IClock& clock);

  std::string Id;
  int64_t Start = 0, End = 0;  // Unix seconds
  OfferMetadata Metadata;
  std::vector<Offer> Milestones;

  int32_t PurchaseLimit() const { return static_cast<int32_t>(Milestones.size()); }
  int32_t PurchaseCount() const;              // all up to the last one that was bought
  const Offer* GetCurrentMilestone() const;  // null: all are used up
  bool SetClaimed(std::string_view milestoneId);  // false: there is no such one
  int64_t RemainingTime(const foundation::IClock& clock) const;  // seconds, not below 0
  bool SoldOut() const { return PurchaseCount() >= PurchaseLimit(); }
};

class MetagameRollingOfferCache final : public MetagameCache<MetagameRollingOfferCache> {
 public:
  MetagameRollingOfferCache(OfferChecks checks, std::shared_ptr<IMetagameLifetimeEvents> seen)
      : _checks(std::move(checks)), _seen(std::move(seen)) {}

  // {"offers": […]}, or a single offer. The observers don't hear of it. What can't be read is logged.
  void UpdateCache(const json::Value& data);
  // Those that can be shown now, the most important first.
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
  MetagameRollingOfferClient(std::shared_ptr<net::IMetagameClientQueue> queue, std::shared_ptr<const Player> player)
      : _queue(std::move(queue)), _player(std::move(player)) {}

  core::Task<json::Value> Fetch();  // for the cache
  // Ends with the milestone that is paid for; when it is this one, whoever asked claims its reward.
  core::Task<std::string> Purchase(const std::string& rollingOfferId, const std::string& milestoneId);

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const std::shared_ptr<const Player> _player;
};

}  // namespace metagame
