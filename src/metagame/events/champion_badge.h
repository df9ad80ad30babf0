#pragma once

#include "metagame/events/events_cache.h"
#include "metagame/model/shop/player_champion_badge.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player_tutorial_cache.h"
#include "net/metagame/request_lanes.h"

namespace metagame {

// Events that fill badges faster. Times are Unix seconds.
struct ChampionBadgeEventSpec {
  int32_t Level = 0;
  std::string ProductSKU;
};
struct ChampionBadgeEventCustomization {
  float HardCurrencyPerPointMultiplier = 1;
  core::OrderedMap<std::string, std::vector<ChampionBadgeEventSpec>> TourSpecs;
};
struct ChampionBadgeEventInstance {
  int64_t StartTime = 0, EndTime = 0;
  std::string EventType;
  bool IsActive(int64_t now) const { return StartTime <= now && now <= EndTime; }
};
struct ChampionBadgeInstances {
  core::OrderedMap<std::string, ChampionBadgeEventCustomization> EventTypes;
  std::vector<ChampionBadgeEventInstance> Events;

  static ChampionBadgeInstances Read(const json::Value& data);

  const ChampionBadgeEventInstance* GetActiveInstance(int64_t now) const;  // null if there is none
  bool HasActiveInstance(int64_t now) const { return GetActiveInstance(now) != nullptr; }
  // These return the defaults if the type has no customization or no event is active.
  ChampionBadgeEventCustomization GetEventCustomization(std::string_view eventType) const;
  ChampionBadgeEventCustomization GetActiveEventCustomization(int64_t now) const;
};

// A badge that fills with gems for points in matches. When it is full, the player has some time to claim
// them. Then they are offered once more, and after that they are lost.
class MetagameChampionBadgeCache final : public MetagameCache<MetagameChampionBadgeCache>,
                                         public IUpdatableCache,
                                         public core::Object {
 public:
  struct Services {
    std::shared_ptr<const foundation::IClock> clock;
    std::shared_ptr<const MetagameChampionBadgeConfig> config;
    std::shared_ptr<const MetagamePlayerCache> player;
    std::shared_ptr<IMetagameLifetimeEvents> seen;
    std::shared_ptr<const PlayerTutorialCache> tutorials;
  };
  explicit MetagameChampionBadgeCache(Services services) : _services(std::move(services)) {}

  void UpdateCache(
      const json::Value& data) override;  // takes the shop's answer; no "championBadge" means no badge
  void UpdateInstancesCache(const json::Value& data);
  void UpdateAfterMatch(int32_t playerScore);
  void UpdateAfterClaim();
  void UpdateAfterLastChance();
  void ResetCacheAfterLastChance();  // the player has refused the badge

  bool HasBadge() const { return _hasBadge; }
  const PlayerChampionBadge& Current() const { return _badge; }
  const ChampionBadge* CurrentBadge() const {
    return _hasBadge ? &_badge.Definition(*_services.config) : nullptr;
  }
  const ChampionBadge& NextBadge() const;  // at the highest level, the same one again
  const ChampionBadgeInstances& Instances() const { return _instances; }
  const std::string& Group() const { return _services.config->Group(); }
  bool HasJustUnlocked() const { return _hasJustUnlocked; }  // the player got the badge in the last match
  bool JustBecameFull() const { return _justBecameFull; }

  bool IsUnlocked() const;
  bool IsExpired() const;
  bool ChampionBadgeInstanceActive() const;
  bool IsActive() const { return IsUnlocked() && _hasBadge && !IsLastChance(); }
  bool IsLastChance() const { return IsExpired() && !ChampionBadgeInstanceActive(); }
  int64_t SecondsToExpire() const;
  bool IsFirstLevel() const;
  bool IsNewLevel() const { return _badge.RefuseCount == 0; }
  bool CannotBuy() const;
  bool CanBuyWithoutBeingFull() const;
  bool CanBuyAndIsFull() const;
  float Progression() const;  // from 0 to 1
  bool IsTutorialAvailable() const;
  bool ShouldShowChampionBadgePopup() const;
  void SetCurrentBadgeFullAsSeen() { _services.seen->MarkSeen(FullBadgeKey()); }

 private:
  void BeginLevel(int32_t level);  // with an empty badge, in the highest tour that the player has reached
  bool ReachedRefuseCap() const;
  std::string FullBadgeKey() const;

  const Services _services;
  PlayerChampionBadge _badge;
  ChampionBadgeInstances _instances;
  bool _hasBadge = false, _hasJustUnlocked = false, _justBecameFull = false;
  bool _isDismissed = false;     // matches bring no new badge until the back end allows it
  int32_t _pendingRefusals = 0;  // not yet counted by the back end
};

class MetagameChampionBadgeClient final {
 public:
  MetagameChampionBadgeClient(std::shared_ptr<net::IMetagameClientQueue> queue,
                              std::shared_ptr<MetagameChampionBadgeCache> badge,
                              std::shared_ptr<MetagamePlayerCache> player)
      : _queue(std::move(queue)), _badge(std::move(badge)), _player(std::move(player)) {}

  core::Task<> UseLastChance();
  core::Task<bool> HasPendingChampionBadge();  // whether a badge is paid for, but not credited yet
  core::Task<> ClaimFreeChampionBadge();       // credits its gems to the player
  core::Task<> GetChampionBadgeInstances();

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const std::shared_ptr<MetagameChampionBadgeCache> _badge;
  const std::shared_ptr<MetagamePlayerCache> _player;
};

}  // namespace metagame
