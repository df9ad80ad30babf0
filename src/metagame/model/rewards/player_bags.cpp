/*
 * Reads a player's bags from the back end's JSON, works out their states, splits won victory
 * points among bags and counts opened bags. Each Read first fills a private struct shaped like the
 * JSON, then copies it into the public type, with dates turned into Unix seconds. States aren't
 * stored: they follow from these times and the clock at each call. The counters are independent of
 * the bags and live in the preferences.
 */
#include "metagame/model/rewards/player_bags.h"

#include "engine/core/fields.h"
#include "engine/core/ordered_map.h"
#include "engine/core/preferences.h"
#include "foundation/time/clock.h"

namespace metagame {
namespace {

// What is known about a place even when it holds no bag. The same JSON object is read again as a
// MatchChest if the place is occupied.
struct Place {
  bool occupied = false;
  int32_t todaySpeedUpCount = 0;
};
struct QueueEntry {
  core::DateTime startUnlockingAt = core::DateTime::UnixEpoch;
  bool addedToQueue = false;
};
// Without a lockedUntil, the epoch becomes an UnlockAt of 0, which has long passed, so such a bag
// can be collected.
struct MatchChest {
  std::string tour, tutorialId, subType, rewardOrigin;
  core::DateTime lockedUntil = core::DateTime::UnixEpoch;
  bool isNew = false;
  int32_t speedUpCount = 0, rerolls = 0;
  std::optional<QueueEntry> queue;
};
struct FreeChest {
  std::string tour;
  core::DateTime unavailableUntil = core::DateTime::UnixEpoch;
  bool isNew = false;
};
struct OpeningChest {
  std::string openingChestId, tour, contentType;
  int32_t rerollsLeft = 0;
};

}  // namespace
}  // namespace metagame

using enum json::Mark;

FIELDS(metagame::Place, {"occupied", &R::occupied}, {"todaySpeedUpCount", &R::todaySpeedUpCount})
FIELDS(metagame::QueueEntry, {"startUnlockingAt", &R::startUnlockingAt, Optional},
       {"addedToQueue", &R::addedToQueue, Optional})
FIELDS(metagame::MatchChest, {"tour", &R::tour, Optional}, {"tutorialId", &R::tutorialId, Optional},
       {"subType", &R::subType, Optional}, {"rewardOrigin", &R::rewardOrigin, Optional},
       {"lockedUntil", &R::lockedUntil, Optional}, {"isNew", &R::isNew}, {"speedUpCount", &R::speedUpCount},
       {"rerolls", &R::rerolls, Optional}, {"queue", &R::queue, Optional})
FIELDS(metagame::FreeChest, {"tour", &R::tour, Optional},
       {"unavailableUntil", &R::unavailableUntil, Optional}, {"isNew", &R::isNew})
FIELDS(metagame::OpeningChest, {"openingChestId", &R::openingChestId, Optional}, {"tour", &R::tour, Optional},
       {"contentType", &R::contentType, Optional}, {"rerollsLeft", &R::rerollsLeft})

namespace metagame {

namespace {

constexpr std::pair<std::string_view, RewardOrigin> kOrigins[] = {{"league", RewardOrigin::League},
                                                                  {"purchase", RewardOrigin::Purchase},
                                                                  {"clubLeague", RewardOrigin::ClubLeague},
                                                                  {"quest", RewardOrigin::Quest},
                                                                  {"proPass", RewardOrigin::ProPass},
                                                                  {"ps", RewardOrigin::PlayerSupport},
                                                                  {"accountLink", RewardOrigin::AccountLink},
                                                                  {"cheats", RewardOrigin::Cheats},
                                                                  {"gacha", RewardOrigin::Gacha}};

// Names have to match the table exactly. Others give Unknown, so a new origin doesn't keep a bag
// from being read.
RewardOrigin OriginOf(std::string_view name) {
  const auto* found = std::ranges::find(kOrigins, name, &std::pair<std::string_view, RewardOrigin>::first);
  return found == std::end(kOrigins) ? RewardOrigin::Unknown : found->second;
}

// The moment itself counts as past: 100 is past when the clock shows 100, but not at 99.
bool IsPast(int64_t time, const foundation::IClock& clock) { return time <= clock.Now(); }

}  // namespace

// The earliest date stands for "not started". It also counts as past, so GetBagState has to test
// for it before comparing times.
const int64_t MetagameMatchBag::kLocked = core::DateTime::Min.UnixSeconds();

MetagameMatchBag MetagameMatchBag::Read(int32_t index, const json::Value& data) {
  const auto place = json::Read<Place>(data, json::Complete, "matchChest");
  MetagameMatchBag bag{
      .BagIndex = index, .IsEmpty = !place.occupied, .TodaySpeedUpCount = place.todaySpeedUpCount};
  // An empty place keeps only its index and today's count of speed-ups, as the fields of a bag
  // aren't read.
  if (bag.IsEmpty) return bag;
  auto chest = json::Read<MatchChest>(data, json::Complete, "matchChest");
  bag.TourId = std::move(chest.tour);
  bag.TutorialId = std::move(chest.tutorialId);
  bag.Type = std::move(chest.subType);
  bag.IsNew = chest.isNew;
  bag.UnlockAt = chest.lockedUntil.UnixSeconds();
  bag.SpeedUpCount = chest.speedUpCount;
  bag.RewardOrigin = OriginOf(chest.rewardOrigin);
  bag.Rerolls = chest.rerolls;
  // Without queue data the defaults stay, which say that the bag isn't queued.
  if (chest.queue) bag.Queue = {chest.queue->addedToQueue, chest.queue->startUnlockingAt.UnixSeconds()};
  return bag;
}

// An UnlockAt of -1 is just before 1970: past, yet different from kLocked. So GetBagState gives
// BAG_COLLECT at once.
MetagameMatchBag MetagameMatchBag::Pending(int32_t index, std::string type, std::string tourId) {
  return {
      .BagIndex = index, .TourId = std::move(tourId), .Type = std::move(type), .IsNew = true, .UnlockAt = -1};
}

// The order of the tests matters. A locked bag would pass IsReadyToOpen, so kLocked is tested
// first. Take a queued bag with StartUnlockingAt 100 and UnlockAt 400: at 50 it is BAG_QUEUED,
// from 100 BAG_OPENING and from 400 BAG_COLLECT. BAG_READY_TO_OPEN means that the player can start
// the unlocking, not that it is over.
MetagameBagState MetagameMatchBag::GetBagState(const foundation::IClock& clock) const {
  using enum MetagameBagState;
  return IsEmpty                ? BAG_EMPTY
         : UnlockAt == kLocked  ? BAG_READY_TO_OPEN
         : IsQueued(clock)      ? BAG_QUEUED
         : IsReadyToOpen(clock) ? BAG_COLLECT
                                : BAG_OPENING;
}

// AddedToQueue stays set once the unlocking has begun, so the start time decides whether the bag
// still waits.
bool MetagameMatchBag::IsQueued(const foundation::IClock& clock) const {
  return Queue.AddedToQueue && !IsPast(Queue.StartUnlockingAt, clock);
}
// Compares times only, so it is also true for a bag at kLocked. GetBagState tells these cases
// apart.
bool MetagameMatchBag::IsReadyToOpen(const foundation::IClock& clock) const {
  return IsPast(UnlockAt, clock);
}

// Without an unavailableUntil, UnlockAt is 0 and the bag can be opened right away.
MetagameFreeBag MetagameFreeBag::Read(const json::Value& data) {
  auto chest = json::Read<FreeChest>(data, json::Complete, "freeChest");
  MetagameFreeBag bag;
  bag.TourId = std::move(chest.tour);
  bag.IsNew = chest.isNew;
  bag.UnlockAt = chest.unavailableUntil.UnixSeconds();
  return bag;
}

bool MetagameFreeBag::IsReadyToOpen(const foundation::IClock& clock) const { return IsPast(UnlockAt, clock); }

MetagameVictoryBag MetagameVictoryBag::Read(int32_t pointsToUnlock, const json::Value& data) {
  MetagameVictoryBag bag;
  // Fills just the part shared with free bags. The bag remains a MetagameVictoryBag, so its own
  // IsReadyToOpen applies, which asks for enough points as well.
  static_cast<MetagameFreeBag&>(bag) = MetagameFreeBag::Read(data);
  bag.PointsToUnlock = pointsToUnlock;
  // The back end lists points by tour, and the bag counts their sum: 30 and 20 give 50.
  for (const auto& [tour, points] : json::Read<core::OrderedMap<std::string, int32_t>>(
           data.At("tours"), json::Strict, "victoryChest/tours"))
    bag.Points += points;
  return bag;
}

// Only computes the shares; the bags stay unchanged and callers apply the amounts. Suppose the
// first bag has 7 of 10 points and the player wins 5: it gets 3, and the last bag gets the other
// 2. With a single bag, both shares carry the same index, so amounts must be added up, not
// assigned.
std::vector<VictoryPoints> DistributeVictoryPoints(const std::vector<MetagameVictoryBag>& bags,
                                                   int32_t points, const foundation::IClock& clock) {
  const MetagameVictoryBag* const next = FirstToOpen(bags);
  // The first bag has the smallest UnlockAt, so if its time hasn't come, no other bag's has.
  // Having at least one point also keeps the bounds of the clamp below in order.
  if (points < 1 || !next || !next->IsReady(clock)) return {};
  // The lower bound covers a bag with more points than it needs. A full bag gets a share of 0, and
  // everything goes on to the last bag.
  const int32_t added = std::clamp(next->PointsToUnlock - next->Points, 0, points);
  std::vector<VictoryPoints> shares{{size_t(next - bags.data()), added}};
  const MetagameVictoryBag* const last = LastToOpen(bags);
  // The rest isn't limited by what the last bag still needs. If that bag's time hasn't come, the
  // rest is dropped.
  if (points > added && last->IsReady(clock)) shares.push_back({size_t(last - bags.data()), points - added});
  return shares;
}

MetagameOpeningBag MetagameOpeningBag::Read(const json::Value& data) {
  auto chest = json::Read<OpeningChest>(data, json::Complete, "openingChest");
  // Translates two names into those of MetagameBagType and keeps others as they are. Victory and
  // Gold are the same string there, so ContentType alone can't tell these bags apart. The view may
  // point into chest.contentType, which therefore must not be moved away before the string is
  // built.
  const std::string_view type = chest.contentType == "free"      ? MetagameBagType::Free
                                : chest.contentType == "victory" ? MetagameBagType::Victory
                                                                 : std::string_view(chest.contentType);
  return {std::move(chest.openingChestId), std::move(chest.tour), std::string(type), chest.rerollsLeft,
          MetagameBagPrize::Read(data)};
}

namespace PlayerTotalBagsOpen {
namespace {

// Appended to the player's id, as in "p1:FreeBagsOpened", so players on one device are counted
// separately. With a changed key, counts stored so far would no longer be found.
constexpr std::string_view kOpenedMatchBagsKey = ":MatchBagsOpened",
                           kOpenedMatchWithGemsBagsKey = ":MatchBagsOpenedWithGems",
                           kOpenedFreeBagsKey = ":FreeBagsOpened",
                           kOpenedVictoryBagsKey = ":VictoryBagsOpened";

int32_t Get(std::string_view playerId, std::string_view key) {
  return core::Preferences::GetInt(std::string(playerId).append(key));
}

// Saves at once instead of leaving the new count to a later save.
int32_t CountOne(std::string_view playerId, std::string_view key) {
  const int32_t count = Get(playerId, key) + 1;
  core::Preferences::SetInt(std::string(playerId).append(key), count);
  core::Preferences::Save();
  return count;
}

}  // namespace

int32_t OpenedMatchBag(std::string_view id) { return CountOne(id, kOpenedMatchBagsKey); }
// Has its own counter and doesn't raise the one of OpenedMatchBag.
int32_t OpenedMatchBagWithGems(std::string_view id) { return CountOne(id, kOpenedMatchWithGemsBagsKey); }
int32_t OpenedFreeBag(std::string_view id) { return CountOne(id, kOpenedFreeBagsKey); }
int32_t OpenedVictoryBag(std::string_view id) { return CountOne(id, kOpenedVictoryBagsKey); }
int32_t GetMatchBagsOpened(std::string_view id) { return Get(id, kOpenedMatchBagsKey); }
int32_t GetMatchBagsOpenedWithGems(std::string_view id) { return Get(id, kOpenedMatchWithGemsBagsKey); }
int32_t GetFreeBagsOpened(std::string_view id) { return Get(id, kOpenedFreeBagsKey); }
int32_t GetVictoryBagsOpened(std::string_view id) { return Get(id, kOpenedVictoryBagsKey); }

}  // namespace PlayerTotalBagsOpen
}  // namespace metagame
