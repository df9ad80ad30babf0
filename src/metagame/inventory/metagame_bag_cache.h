#pragma once

#include "metagame/caches/bag_cache.h"
#include "metagame/model/rewards/player_bags.h"

namespace configuration {
class IRuntimeConfiguration;
}

namespace metagame {

class MetagameBagsConfig;

// All bags of the player: those won in matches, victory bags, free bags, those that were given and wait to be
// shown, and those whose opening was interrupted. Only functions marked with "notifies" notify the observers.
class MetagameBagCache final : public IMetagameBagCache {
 public:
  using Clock = std::shared_ptr<const foundation::IClock>;

  MetagameBagCache(std::shared_ptr<const MetagameBagsConfig> bagsConfig,
                   std::shared_ptr<const configuration::IRuntimeConfiguration> configuration, Clock clock)
      : _bagsConfig(std::move(bagsConfig)),
        _configuration(std::move(configuration)),
        _clock(std::move(clock)) {}

  void UpdateCache(const json::Value& chests);  // notifies; after an error nothing has changed

  // Places for bags won in matches. Index -1 means none.
  const std::vector<MetagameMatchBag>& MatchBags() const { return _bags.match; }
  int32_t GetCurrentMatchBagIndexByState(MetagameBagState state) const;  // the first one
  bool HasAnyBagOpening() const { return CountOf(MetagameBagState::BAG_OPENING) > 0; }
  bool HasAnyBagQueued() const { return CountOf(MetagameBagState::BAG_QUEUED) > 0; }
  bool OpenMatchBags() const { return CountOf(MetagameBagState::BAG_COLLECT) > 0; }  // some can be collected
  bool IsAnotherBagAlreadyUnlocking(int32_t index) const;
  int32_t EmptyMatchBagSlots() const { return CountOf(MetagameBagState::BAG_EMPTY); }
  bool AvailableMatchBags() const;              // whether there are bags, none of which has begun to open
  int64_t SecondsToNextMatchBagUnlock() const;  // the highest int64_t if none is opening
  bool ShouldShowFullSlotsPopup();              // true only once
  int32_t GetHardCurrencyAmountToForceOpen(int32_t index) const override;

  void AddBagAtIndex(int32_t index, std::string type, std::string tourId,
                     std::string tutorialId = {});  // notifies
  void StartUnlockingBag(int32_t index);            // notifies
  // Replaces the bag that was queued before, and notifies. Without times, the bag begins to open once the one
  // that is opening now is ready. If none is opening, nothing changes.
  void EnqueueBag(int32_t index);
  void EnqueueBag(int32_t index, int64_t startUnlockingAt, int64_t lockedUntil);
  void UnlockedBag(int32_t index, int64_t unlockAt) { _bags.match.at(index).UnlockAt = unlockAt; }
  void MarkBagNotNew(int32_t index) { _bags.match.at(index).IsNew = false; }
  void UpdateQueuedBagUnlockingData(int64_t startUnlockingAt);
  void StartQueuedBag();  // begins to unlock it now
  void UpdateMatchBagTimestampByCheerUp(int32_t index, int64_t expiresAt);
  void CollectedPrize(int32_t index) override;  // notifies

  // Players can watch videos to make bags open sooner, within limits for each bag and each day.
  // Expired returns true once that day is over and the bags must be loaded again.
  bool Expired() const;
  void SpeedUpBag(int32_t index, int64_t seconds);  // notifies; the queued bag also opens sooner
  bool SpeedUpDailyLimitReached() const;
  bool SpeedUpPerBagLimitReached(const MetagameMatchBag& bag) const;

  // Null if there are no such bags.
  const MetagameVictoryBag* ClosestToOpenVictoryBag() const;
  const MetagameFreeBag* ClosestToOpenFreeBag() const;
  const MetagameVictoryBag* FarthestToOpenVictoryBag() const;
  const MetagameFreeBag* FarthestToOpenFreeBag() const;
  int32_t AvailableVictoryChests() const;
  int32_t AvailableFreeChests() const;
  // Adds won points to the victory bag that opens first. Points that don't fit into it go to the bag that
  // opens last. Returns the first bag, or null if it can be opened now.
  const MetagameVictoryBag* IncrementPoints(int32_t points);
  core::Event<const MetagameVictoryBag&, int32_t> VictoryBagPointsChanged;  // the bag and the added points
  int32_t RewardTrackClaimScore() const;  // the season points for opening a victory bag
  // These unlock the bags on this device only, not in the back end. Victory bags also become full.
  void UnlockVictoryChests();
  void UnlockFreeChests();
  // These notify. An empty `nextTourId` means that the next bag is of the same tour.
  void CollectedVictoryBag(int64_t nextUnlockAt, std::string nextTourId = {});
  void CollectedFreeBag(int64_t nextUnlockAt, std::string nextTourId = {});

  // Bags that were given to the player. If one has the wanted origin, it comes before the others.
  bool HasPendingChest() const { return !_bags.pending.empty(); }
  // Returns -1 and null if there is none.
  std::pair<int32_t, const MetagameMatchBag*> NextPendingBag(RewardOrigin origin) const;
  std::optional<MetagameMatchBag> DequePendingBag(RewardOrigin origin);
  void UpdatePendingChests(const json::Value& chests);  // all of them, as a list; null: none
  void InsertPendingChest(std::string type, std::string tourId, int32_t rerolls);

  // Interrupted openings.
  const MetagameOpeningBag* NextOpeningBagInQueue() const {
    return _bags.opening.empty() ? nullptr : &_bags.opening.front();
  }
  void RemoveOpeningBag(std::string_view id) {
    std::erase_if(_bags.opening, [&](auto& bag) { return bag.Id == id; });
  }
  std::vector<std::string> GetAllBagTypesToReceive() const;  // of given and interrupted bags, each type once

 private:
  struct Bags {
    std::vector<MetagameMatchBag> match, pending;
    std::vector<MetagameVictoryBag> victory;
    std::vector<MetagameFreeBag> free;
    std::vector<MetagameOpeningBag> opening;
    int64_t speedUpRefreshTime = 0;
  };
  int32_t CountOf(MetagameBagState state) const;

  const std::shared_ptr<const MetagameBagsConfig> _bagsConfig;
  const std::shared_ptr<const configuration::IRuntimeConfiguration> _configuration;
  const Clock _clock;
  Bags _bags;
  bool _fullSlotsPopupShown = false;
};

}  // namespace metagame
