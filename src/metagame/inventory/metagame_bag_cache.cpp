/*
 * Holds the player's bags between two loads from the back end and answers questions about them.
 * UpdateCache builds a complete new set from JSON and swaps it in; the other functions then change
 * single bags in place to mirror what the player does. The state of a match bag isn't stored here
 * but asked for with the clock at each call, so an answer can change without any write. A queued
 * bag starts when the opening one ends, which is why speeding up or cheering up moves the times of
 * both.
 */
#include "metagame/inventory/metagame_bag_cache.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/json.h"
#include "foundation/time/clock.h"
#include "foundation/time/date_extensions.h"
#include "metagame/model/rewards/metagame_bags_config.h"

namespace metagame {
namespace {

// Each bag gets its position in the list as its index, because `bags.size()` is read before the
// bag is added. Null gives an empty list, which suits lists that may be absent.
std::vector<MetagameMatchBag> ReadMatchBags(const json::Value& chests) {
  std::vector<MetagameMatchBag> bags;
  if (chests.IsNull()) return bags;
  for (const json::Value& chest : chests.Items())
    bags.push_back(MetagameMatchBag::Read(static_cast<int32_t>(bags.size()), chest));
  return bags;
}

template <class Bag>
int32_t CountReady(const std::vector<Bag>& bags, const foundation::IClock& clock) {
  return static_cast<int32_t>(
      std::ranges::count_if(bags, [&](const Bag& bag) { return bag.IsReadyToOpen(clock); }));
}

}  // namespace

void MetagameBagCache::UpdateCache(const json::Value& chests) {
  // Everything is read into a local set first. If a later bag can't be read, the exception leaves
  // `_bags` as it was and nobody is notified.
  Bags bags;
  bags.match = ReadMatchBags(chests.At("matchChests"));
  if (bags.match.empty()) throw core::Format("chests: there are no places for bags");
  for (const json::Value& chest : chests.At("victoryChests").Items())
    bags.victory.push_back(
        MetagameVictoryBag::Read(_bagsConfig->GetVictoryBagConfig().PointsToUnlock, chest));
  for (const json::Value& chest : chests.At("freeChests").Items())
    bags.free.push_back(MetagameFreeBag::Read(chest));
  bags.pending = ReadMatchBags(chests["pendingChests"]);
  if (const json::Value& opening = chests["openingChestQueue"]; !opening.IsNull())
    for (const json::Value& chest : opening.Items()) bags.opening.push_back(MetagameOpeningBag::Read(chest));
  // Without this text the time stays 0, and Expired then returns true for any clock past 0, as it
  // also does before the first load.
  if (const json::Value& refresh = chests["matchChests"][0]["speedUpRefreshTime"]; refresh.IsText())
    bags.speedUpRefreshTime = foundation::SecondsSinceStringDate(refresh.Text());
  _bags = std::move(bags);
  NotifyObservers();
}

// Places

int32_t MetagameBagCache::CountOf(MetagameBagState state) const {
  return static_cast<int32_t>(std::ranges::count_if(
      _bags.match, [&](const MetagameMatchBag& bag) { return bag.GetBagState(*_clock) == state; }));
}

int32_t MetagameBagCache::GetCurrentMatchBagIndexByState(MetagameBagState state) const {
  const auto bag = std::ranges::find_if(
      _bags.match, [&](const MetagameMatchBag& bag) { return bag.GetBagState(*_clock) == state; });
  return bag == _bags.match.end() ? -1 : static_cast<int32_t>(bag - _bags.match.begin());
}

// The bag at `index` doesn't count as another one. If bag 2 is opening, the result is false for 2
// and true for 0; if none is opening, it is false for all.
bool MetagameBagCache::IsAnotherBagAlreadyUnlocking(int32_t index) const {
  const int32_t opening = GetCurrentMatchBagIndexByState(MetagameBagState::BAG_OPENING);
  return opening >= 0 && opening != index;
}

bool MetagameBagCache::AvailableMatchBags() const {
  const int32_t ready = CountOf(MetagameBagState::BAG_READY_TO_OPEN);
  // Every place must be either ready or empty. With four places, one ready and three empty give
  // true; one ready, two empty and one opening give 1 + 2 = 3, so false.
  return ready > 0 && ready + EmptyMatchBagSlots() == std::ssize(_bags.match);
}

int64_t MetagameBagCache::SecondsToNextMatchBagUnlock() const {
  int64_t seconds = std::numeric_limits<int64_t>::max();
  for (const MetagameMatchBag& bag : _bags.match)
    if (bag.GetBagState(*_clock) == MetagameBagState::BAG_OPENING)
      seconds = std::min(seconds, SecondsToCollect(bag.UnlockAt, *_clock));
  return seconds;
}

bool MetagameBagCache::ShouldShowFullSlotsPopup() {
  // The flag is set only when the popup is really due. A call while the popup is disabled or a
  // place is empty doesn't use up the single showing.
  if (_fullSlotsPopupShown || !_configuration->RemoteConfiguration().EnableFullBagsPopup ||
      EmptyMatchBagSlots() > 0)
    return false;
  return _fullSlotsPopupShown = true;
}

int32_t MetagameBagCache::GetHardCurrencyAmountToForceOpen(int32_t index) const {
  const MetagameMatchBag& bag = _bags.match.at(index);
  const MetagameBagState state = bag.GetBagState(*_clock);
  // An empty place has no bag to pay for, so this returns before the type of the bag is looked up.
  if (state == MetagameBagState::BAG_EMPTY) return 0;
  return metagame::GetHardCurrencyAmountToForceOpen(_bagsConfig->GetMatchChestAccelerationCosts(), state,
                                                    bag.UnlockAt,
                                                    _bagsConfig->GetTotalSecondsToOpen(bag.Type), *_clock);
}

void MetagameBagCache::AddBagAtIndex(int32_t index, std::string type, std::string tourId,
                                     std::string tutorialId) {
  MetagameMatchBag& place = _bags.match.at(index);
  // A place that is taken keeps its bag, and observers hear nothing. An index outside the list
  // throws in the line above.
  if (!place.IsEmpty) return;
  // The whole place is replaced, so fields not named here return to their defaults.
  // TodaySpeedUpCount is carried over because SpeedUpDailyLimitReached adds it up over the places;
  // resetting it would give the player more speed-ups on the same day.
  place = {.BagIndex = index,
           .TourId = std::move(tourId),
           .TutorialId = std::move(tutorialId),
           .Type = std::move(type),
           .IsNew = true,
           .UnlockAt = MetagameMatchBag::kLocked,
           .TodaySpeedUpCount = place.TodaySpeedUpCount};
  NotifyObservers();
}

void MetagameBagCache::StartUnlockingBag(int32_t index) {
  MetagameMatchBag& bag = _bags.match.at(index);
  // With the clock at 1000 and a bag that takes 3600 seconds, UnlockAt becomes 4600. UnlockedBag
  // can later replace this local estimate.
  bag.UnlockAt = _clock->Now() + _bagsConfig->GetTotalSecondsToOpen(bag.Type);
  NotifyObservers();
}

void MetagameBagCache::EnqueueBag(int32_t index) {
  const int32_t opening = GetCurrentMatchBagIndexByState(MetagameBagState::BAG_OPENING);
  if (opening < 0) return;
  // The queued bag starts at the moment the opening one ends. If that is 5000 and the queued bag
  // takes 3600 seconds, it is locked until 8600.
  const int64_t start = _bags.match.at(opening).UnlockAt;
  EnqueueBag(index, start, start + _bagsConfig->GetTotalSecondsToOpen(_bags.match.at(index).Type));
}

void MetagameBagCache::EnqueueBag(int32_t index, int64_t startUnlockingAt, int64_t lockedUntil) {
  // `at` comes before the loop, so a wrong index throws while the old queued bag is still in
  // place. The loop must run before Enqueue, or it would remove the new bag from the queue as
  // well.
  MetagameMatchBag& added = _bags.match.at(index);
  for (MetagameMatchBag& bag : _bags.match)
    if (bag.IsQueued(*_clock)) bag.Dequeue();
  added.Enqueue(startUnlockingAt, lockedUntil);
  NotifyObservers();
}

void MetagameBagCache::UpdateQueuedBagUnlockingData(int64_t startUnlockingAt) {
  for (MetagameMatchBag& bag : _bags.match)
    if (bag.IsQueued(*_clock)) bag.UpdateUnlockingTimeForQueuedBag(startUnlockingAt);
}

void MetagameBagCache::StartQueuedBag() { UpdateQueuedBagUnlockingData(_clock->Now()); }

void MetagameBagCache::UpdateMatchBagTimestampByCheerUp(int32_t index, int64_t expiresAt) {
  // The check for negative numbers is needed because -1 would equal the result for "none is
  // opening" and then be used as an index.
  if (index < 0 || index != GetCurrentMatchBagIndexByState(MetagameBagState::BAG_OPENING)) return;
  _bags.match[index].UnlockAt = expiresAt;
  // The end of the opening bag has moved, so the queued bag has to start at the new end.
  UpdateQueuedBagUnlockingData(expiresAt);
}

void MetagameBagCache::CollectedPrize(int32_t index) {
  // Only the flag changes. The other fields stay, and AddBagAtIndex still reads today's speed-ups
  // from them.
  _bags.match.at(index).IsEmpty = true;
  NotifyObservers();
}

bool MetagameBagCache::Expired() const { return _bags.speedUpRefreshTime < _clock->Now(); }

void MetagameBagCache::SpeedUpBag(int32_t index, int64_t seconds) {
  MetagameMatchBag& spedUp = _bags.match.at(index);
  ++spedUp.SpeedUpCount;
  ++spedUp.TodaySpeedUpCount;
  // The queued bag moves by the same amount, so no gap appears between the two. If the bag ends at
  // 5000 and the queued one starts then, 1800 seconds less puts both at 3200.
  spedUp.UnlockAt -= seconds;
  for (MetagameMatchBag& bag : _bags.match)
    if (bag.IsQueued(*_clock)) bag.UpdateUnlockingTimeForQueuedBag(bag.Queue.StartUnlockingAt - seconds);
  NotifyObservers();
}

bool MetagameBagCache::SpeedUpDailyLimitReached() const {
  int32_t today = 0;
  for (const MetagameMatchBag& bag : _bags.match) today += bag.TodaySpeedUpCount;
  return today >= _configuration->RemoteConfiguration().BagsSpeedUp.DailyAdsLimit;
}

bool MetagameBagCache::SpeedUpPerBagLimitReached(const MetagameMatchBag& bag) const {
  return bag.SpeedUpCount >= _configuration->RemoteConfiguration().BagsSpeedUp.ChestAdsLimit;
}

// Victory bags and free bags

const MetagameVictoryBag* MetagameBagCache::ClosestToOpenVictoryBag() const {
  return FirstToOpen(_bags.victory);
}
const MetagameFreeBag* MetagameBagCache::ClosestToOpenFreeBag() const { return FirstToOpen(_bags.free); }
const MetagameVictoryBag* MetagameBagCache::FarthestToOpenVictoryBag() const {
  return LastToOpen(_bags.victory);
}
const MetagameFreeBag* MetagameBagCache::FarthestToOpenFreeBag() const { return LastToOpen(_bags.free); }
int32_t MetagameBagCache::AvailableVictoryChests() const { return CountReady(_bags.victory, *_clock); }
int32_t MetagameBagCache::AvailableFreeChests() const { return CountReady(_bags.free, *_clock); }

const MetagameVictoryBag* MetagameBagCache::IncrementPoints(int32_t points) {
  // Each share names a bag by its position in `_bags.victory`. Only the first share raises the
  // event, and it does so before later shares are added, so listeners see just the first bag
  // changed. The general observers aren't notified.
  const auto shares = DistributeVictoryPoints(_bags.victory, points, *_clock);
  for (const VictoryPoints& share : shares) {
    MetagameVictoryBag& bag = _bags.victory[share.Bag];
    bag.Points += share.Amount;
    if (&share == &shares.front()) VictoryBagPointsChanged(bag, share.Amount);
  }
  // Looked up after the points were added, so a bag that they made ready gives null. Null also
  // comes back if there are no victory bags.
  const MetagameVictoryBag* const next = ClosestToOpenVictoryBag();
  return next && next->IsReadyToOpen(*_clock) ? nullptr : next;
}

int32_t MetagameBagCache::RewardTrackClaimScore() const {
  return _bagsConfig->GetVictoryBagConfig().RewardTrackClaimScore;
}

void MetagameBagCache::UnlockVictoryChests() {
  for (MetagameVictoryBag& bag : _bags.victory) bag.UnlockAt = 0, bag.Points = bag.PointsToUnlock;
}
void MetagameBagCache::UnlockFreeChests() {
  for (MetagameFreeBag& bag : _bags.free) bag.UnlockAt = 0;
}

static void Renew(MetagameFreeBag& bag, int64_t unlockAt, std::string tourId) {
  bag.UnlockAt = unlockAt;
  if (!tourId.empty()) bag.TourId = std::move(tourId);
}

void MetagameBagCache::CollectedVictoryBag(int64_t nextUnlockAt, std::string nextTourId) {
  // The bag that opens first is taken to be the collected one and is reused for the next bag: its
  // points start again at 0 and it gets a new time. Without victory bags only the notification
  // remains.
  if (MetagameVictoryBag* bag = FirstToOpen(_bags.victory)) {
    bag->Points = 0;
    Renew(*bag, nextUnlockAt, std::move(nextTourId));
  }
  NotifyObservers();
}

void MetagameBagCache::CollectedFreeBag(int64_t nextUnlockAt, std::string nextTourId) {
  if (MetagameFreeBag* bag = FirstToOpen(_bags.free)) Renew(*bag, nextUnlockAt, std::move(nextTourId));
  NotifyObservers();
}

// Given bags

std::pair<int32_t, const MetagameMatchBag*> MetagameBagCache::NextPendingBag(RewardOrigin origin) const {
  if (_bags.pending.empty()) return {-1, nullptr};
  // The first bag with the wanted origin wins, otherwise the first of all. With origins A, B, B,
  // asking for B gives index 1 and asking for C gives index 0. The returned pointer leads into the
  // list, so it must not be used after the list changes.
  auto bag = std::ranges::find(_bags.pending, origin, &MetagameMatchBag::RewardOrigin);
  if (bag == _bags.pending.end()) bag = _bags.pending.begin();
  return {static_cast<int32_t>(bag - _bags.pending.begin()), &*bag};
}

std::optional<MetagameMatchBag> MetagameBagCache::DequePendingBag(RewardOrigin origin) {
  const auto [index, next] = NextPendingBag(origin);
  if (!next) return {};
  // Copied before the erase, since `next` points at the element that is about to go.
  MetagameMatchBag bag = *next;
  _bags.pending.erase(_bags.pending.begin() + index);
  return bag;
}

void MetagameBagCache::UpdatePendingChests(const json::Value& chests) {
  _bags.pending = ReadMatchBags(chests);
}

void MetagameBagCache::InsertPendingChest(std::string type, std::string tourId, int32_t rerolls) {
  const auto index = static_cast<int32_t>(_bags.pending.size());
  _bags.pending.push_back(MetagameMatchBag::Pending(index, std::move(type), std::move(tourId)));
  _bags.pending.back().Rerolls = rerolls;
}

std::vector<std::string> MetagameBagCache::GetAllBagTypesToReceive() const {
  std::vector<std::string> types;
  // Keeps the order in which types first appear, interrupted bags before given ones. Interrupted
  // types X, Y and given types Y, Z result in X, Y, Z.
  const auto add = [&](const std::string& type) {
    if (std::ranges::find(types, type) == types.end()) types.push_back(type);
  };
  for (const MetagameOpeningBag& bag : _bags.opening) add(bag.ContentType);
  for (const MetagameMatchBag& bag : _bags.pending) add(bag.Type);
  return types;
}

}  // namespace metagame
