#pragma once

#include "metagame/model/rewards/bag_prices.h"
#include "metagame/model/rewards/bag_prize.h"
#include "metagame/model/rewards/reward_origin.h"

namespace metagame {

// A player's bags, as the back end describes them. Times are Unix seconds.

namespace MetagameBagType {
inline constexpr std::string_view Free = "sponsor", Victory = "gold", Silver = "silver", Gold = "gold",
                                  King = "king", Platinum = "platinum", SuperCommon = "super-common",
                                  SuperRare = "super-rare", SuperEpic = "super-epic",
                                  SuperUnique = "super-unique", Bullseye01 = "bullseye_01",
                                  Bullseye02 = "bullseye_02", Bullseye03 = "bullseye_03",
                                  Bullseye04 = "bullseye_04", Bullseye05 = "bullseye_05",
                                  SuperBullseye1Bag = "super_bullseye_1",
                                  SuperBullseye2Bag = "super_bullseye_2",
                                  SuperBullseye3Bag = "super_bullseye_3",
                                  SuperBullseye4Bag = "super_bullseye_4",
                                  SuperBullseye5Bag = "super_bullseye_5";
}

// Bags open one after the other. This is a bag's state in the queue.
struct MetagameMatchBagQueue {
  bool AddedToQueue = false;
  int64_t StartUnlockingAt = -1;
};

// A place for a bag won in a match, or a bag that waits to be shown.
struct MetagameMatchBag {
  static const int64_t kLocked;  // UnlockAt until the player starts opening the bag

  int32_t BagIndex = 0;
  std::string TourId;
  std::string TutorialId;  // identifies the contents of a tutorial's bag
  std::string Type;
  bool IsEmpty = false, IsNew = false;
  int64_t UnlockAt = 0;
  int32_t SpeedUpCount = 0, TodaySpeedUpCount = 0;  // today's count belongs to the place, not to the bag
  metagame::RewardOrigin RewardOrigin = RewardOrigin::Unknown;
  int32_t Rerolls = 0;  // how often its cards can be exchanged when it opens
  MetagameMatchBagQueue Queue;

  static MetagameMatchBag Read(int32_t index, const json::Value& data);
  // Returns a bag that was just given and can be opened.
  static MetagameMatchBag Pending(int32_t index, std::string type, std::string tourId);

  MetagameBagState GetBagState(const foundation::IClock& clock) const;
  bool IsQueued(const foundation::IClock& clock) const;
  bool IsReadyToOpen(const foundation::IClock& clock) const;

  void Enqueue(int64_t startUnlockingAt, int64_t lockedUntil) {
    Queue = {true, startUnlockingAt};
    UnlockAt = lockedUntil;
  }
  void Dequeue() {
    Queue = {};
    UnlockAt = kLocked;
  }
  void UpdateUnlockingTimeForQueuedBag(int64_t startUnlockingAt) {  // the unlocking takes as long as before
    UnlockAt += startUnlockingAt - Queue.StartUnlockingAt;
    Queue.StartUnlockingAt = startUnlockingAt;
  }
};

struct MetagameFreeBag {
  std::string TourId;
  bool IsNew = false;
  int64_t UnlockAt = 0;

  static MetagameFreeBag Read(const json::Value& data);
  virtual ~MetagameFreeBag() = default;
  virtual bool IsReadyToOpen(const foundation::IClock& clock) const;
};

// Fills with points that the player wins. Can be opened once it is full and its time has come.
struct MetagameVictoryBag : MetagameFreeBag {
  int32_t Points = 0, PointsToUnlock = 0;

  static MetagameVictoryBag Read(int32_t pointsToUnlock, const json::Value& data);
  bool IsReady(const foundation::IClock& clock) const { return MetagameFreeBag::IsReadyToOpen(clock); }
  bool IsReadyToOpen(const foundation::IClock& clock) const override {
    return IsReady(clock) && Points >= PointsToUnlock;
  }
  bool IsOnCooldown(const foundation::IClock& clock) const {
    return !IsReady(clock) && Points < PointsToUnlock;
  }
};

// These return the recurring bag that opens first, or last. Null if there are none.
template <class Bags>
auto* FirstToOpen(Bags& bags) {
  const auto bag = std::ranges::min_element(bags, {}, &MetagameFreeBag::UnlockAt);
  return bag == std::end(bags) ? nullptr : &*bag;
}
template <class Bags>
auto* LastToOpen(Bags& bags) {  // if several open at the same time, the last of them
  const auto bag =
      std::ranges::min_element(bags.rbegin(), bags.rend(), std::greater(), &MetagameFreeBag::UnlockAt);
  return bag == bags.rend() ? nullptr : &*bag;
}

// Distributes won points: they fill the bag that opens first, and the rest goes to the one that opens last.
// Bags whose time hasn't come get none.
struct VictoryPoints {
  size_t Bag = 0;
  int32_t Amount = 0;
};
std::vector<VictoryPoints> DistributeVictoryPoints(const std::vector<MetagameVictoryBag>& bags,
                                                   int32_t points, const foundation::IClock& clock);

// A bag whose cards have been drawn, but don't belong to the player yet.
struct MetagameOpeningBag {
  std::string Id;  // identifies the opening
  std::string TourId, ContentType;
  int32_t RerollsLeft = 0;
  MetagameBagPrize Reward;

  static MetagameOpeningBag Read(const json::Value& data);
};

// How many bags a player has opened on this installation. Functions that begin with "Opened" count one more
// and return the new number.
namespace PlayerTotalBagsOpen {
int32_t OpenedMatchBag(std::string_view playerId);
int32_t OpenedMatchBagWithGems(std::string_view playerId);
int32_t OpenedFreeBag(std::string_view playerId);
int32_t OpenedVictoryBag(std::string_view playerId);
int32_t GetMatchBagsOpened(std::string_view playerId);
int32_t GetMatchBagsOpenedWithGems(std::string_view playerId);
int32_t GetFreeBagsOpened(std::string_view playerId);
int32_t GetVictoryBagsOpened(std::string_view playerId);
}  // namespace PlayerTotalBagsOpen

}  // namespace metagame
