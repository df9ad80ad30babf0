#pragma once

#include "metagame/caches/bag_cache.h"
#include "metagame/model/rewards/player_bags.h"

namespace configuration {
class IRuntimeConfiguration;
}

namespace metagame {

class MetagameBagsConfig;

// All bags of the player: in the places that matches fill, for victories, free ones, those that were given and
// wait to be shown, and those whose opening was interrupted. Only what is said to tell its observers does so.
class MetagameBagCache final : public IMetagameBagCache {
 public:
  using Clock = std::shared_ptr<const foundation::IClock>;

  MetagameBagCache(std::shared_ptr<const MetagameBagsConfig> bagsConfig,
                   std::shared_ptr<const configuration::IRuntimeConfiguration> configuration, Clock clock)
      : _bagsConfig(std::move(bagsConfig)),
        _configuration(std::move(configuration)),
        _clock(std::move(clock)) {}

  void UpdateCache(const json::Value& chests);  // tells; after an error nothing has changed

  // Places. An index of -1 stands for none.
  const std::vector<MetagameMatchBag>& MatchBags() const { return _bags.match; }
  int32_t GetCurrentMatchBagIndexByState(MetagameBagState state) const;  // the first one
  bool HasAnyBagOpening() const { return CountOf(MetagameBagState::BAG_OPENING) > 0; }
  bool HasAnyBagQueued() const { return CountOf(MetagameBagState::BAG_QUEUED) > 0; }
  bool OpenMatchBags() const { return CountOf(MetagameBagState::BAG_COLLECT) > 0; }  // some can be collected
  bool IsAnotherBagAlreadyUnlocking(int32_t index) const;
  int32_t EmptyMatchBagSlots() const { return CountOf(MetagameBagState::BAG_EMPTY); }
  bool AvailableMatchBags() const;              // one can be started, and none is under way
  int64_t SecondsToNextMatchBagUnlock() const;  // the highest number when none is under way
  bool ShouldShowFullSlotsPopup();              // once
  int32_t GetHardCurrencyAmountToForceOpen(int32_t index) const override;

  void AddBagAtIndex(int32_t index, std::string type, std::string tourId,
                     std::string tutorialId = {});                                // tells
  void StartUnlockingBag(int32_t index);                                          // tells
  void EnqueueBag(int32_t index, int64_t startUnlockingAt, int64_t lockedUntil);  // tells; only one can wait
  void UnlockedBag(int32_t index, int64_t unlockAt) { _bags.match.at(index).UnlockAt = unlockAt; }
  void MarkBagNotNew(int32_t index) { _bags.match.at(index).IsNew = false; }
  void UpdateQueuedBagUnlockingData(int64_t startUnlockingAt);
  void StartQueuedBag();  // now
  void UpdateMatchBagTimestampByCheerUp(int32_t index, int64_t expiresAt);
  void CollectedPrize(int32_t index) override;  // tells

  // Watching videos makes bags open sooner, within limits that a day renews.
  bool Expired() const;
  void SpeedUpBag(int32_t index, int64_t seconds);  // and those that wait for it
  bool SpeedUpDailyLimitReached() const;
  bool SpeedUpPerBagLimitReached(const MetagameMatchBag& bag) const;

  // Null when there is none at all.
  const MetagameVictoryBag* ClosestToOpenVictoryBag() const;
  const MetagameFreeBag* ClosestToOpenFreeBag() const;
  const MetagameVictoryBag* FarthestToOpenVictoryBag() const;
  const MetagameFreeBag* FarthestToOpenFreeBag() const;
  int32_t AvailableVictoryChests() const;
  int32_t AvailableFreeChests() const;
  // Returns the bag that still fills, null once it is full. What exceeds it goes to the last one.
  const MetagameVictoryBag* IncrementPoints(int32_t points);
  core::Event<const MetagameVictoryBag&, int32_t> VictoryBagPointsChanged;  // so many points were added
  int32_t RewardTrackClaimScore() const;  // what the season gets for such a bag
  // On this device alone: victory bags are full then, too.
  void UnlockVictoryChests();
  void UnlockFreeChests();
  // These tell. The next one is of the tour that the answer names, or of the same.
  void CollectedVictoryBag(int64_t nextUnlockAt, std::string nextTourId = {});
  void CollectedFreeBag(int64_t nextUnlockAt, std::string nextTourId = {});

  // Given bags. One of the wanted origin comes first.
  bool HasPendingChest() const { return !_bags.pending.empty(); }
  std::pair<int32_t, const MetagameMatchBag*> NextPendingBag(RewardOrigin origin) const;  // -1 and null: none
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
  std::vector<std::string> GetAllBagTypesToReceive() const;  // of both kinds, each once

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
