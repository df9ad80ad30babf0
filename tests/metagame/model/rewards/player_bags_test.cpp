/*
 * Follows a player's bags from the slot to the opening and the count of opened ones. A bag stores
 * times rather than a state; GetBagState works the state out from them and the clock it is given.
 * The victory bag adds a points condition to the free bag it can stand in for, and the counters
 * are kept per player outside any object.
 */
#include "metagame/model/rewards/player_bags.h"

#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "engine/core/json.h"
#include "metagame/model/clock_at.h"

namespace metagame {
namespace {

using PlayerBagsTest = core::EngineTest;

// The extra members are pasted in before the closing brace, so a non-empty argument has to begin
// with a comma.
MetagameMatchBag Bag(const std::string& more) {
  return MetagameMatchBag::Read(2, json::Parse(R"({"occupied": true, "todaySpeedUpCount": 3, "tour": "Tour2",
      "subType": "silver", "isNew": true, "speedUpCount": 1)" +
                                               more + "}"));
}

TEST_F(PlayerBagsTest, ABagPassesThroughItsStatesByTheClockAlone) {
  using enum MetagameBagState;
  // The year 1 date means that unlocking hasn't begun, and it wins over a queue entry. The other
  // times are seconds 400 for the unlocking and 100 for the start from the queue.
  const std::string locked = R"(, "lockedUntil": "0001-01-01T00:00:00Z")",
                    opening = R"(, "lockedUntil": "1970-01-01T00:06:40Z")",
                    queue =
                        R"(, "queue": {"addedToQueue": true, "startUnlockingAt": "1970-01-01T00:01:40Z"})";
  // Both limits belong to the later state: at 100 a queued bag is already opening, and at 400 an
  // opening bag can be collected.
  const struct {
    std::string bag;
    int64_t now;
    MetagameBagState state;
  } cases[] = {{locked, 0, BAG_READY_TO_OPEN},    {locked + queue, 0, BAG_READY_TO_OPEN},
               {opening + queue, 99, BAG_QUEUED}, {opening + queue, 100, BAG_OPENING},
               {opening, 0, BAG_OPENING},         {opening, 399, BAG_OPENING},
               {opening, 400, BAG_COLLECT}};
  for (const auto& [bag, now, state] : cases)
    EXPECT_EQ(Bag(bag).GetBagState(ClockAt(now)), state) << bag << " at " << now;

  MetagameMatchBag queued = Bag(opening + queue);
  queued.UpdateUnlockingTimeForQueuedBag(1000);
  // The duration is kept when the start moves: 400 - 100 = 300 seconds, counted from the new start
  // at 1000.
  EXPECT_EQ(queued.UnlockAt, 1300);
  queued.Dequeue();
  // Leaving the queue also drops the unlock time, so the bag is back to waiting for the player.
  EXPECT_EQ(queued.GetBagState(ClockAt(0)), BAG_READY_TO_OPEN);

  const auto empty = MetagameMatchBag::Read(0, json::Parse(R"({"occupied": false, "todaySpeedUpCount": 3})"));
  EXPECT_EQ(empty.GetBagState(ClockAt(0)), BAG_EMPTY);
  // The day's speed-up count is read even from an empty slot.
  EXPECT_EQ(empty.TodaySpeedUpCount, 3);
  EXPECT_EQ(MetagameMatchBag::Pending(0, "gold", "Tour1").GetBagState(ClockAt(0)), BAG_COLLECT);
}

TEST_F(PlayerBagsTest, OriginsAreReadByTheLetter) {
  EXPECT_EQ(Bag(R"(, "rewardOrigin": "ps")").RewardOrigin, RewardOrigin::PlayerSupport);
  // Origins are case-sensitive, and an unmatched or absent one gives Unknown instead of an error.
  EXPECT_EQ(Bag(R"(, "rewardOrigin": "Quest")").RewardOrigin, RewardOrigin::Unknown);
  EXPECT_EQ(Bag("").RewardOrigin, RewardOrigin::Unknown);
}

TEST_F(PlayerBagsTest, AVictoryBagNeedsItsPointsAndItsTime) {
  // The points of both tours are added, 20 + 5, and just reach the 25 needed.
  const auto bag = MetagameVictoryBag::Read(25, json::Parse(R"({"tour": "Tour2", "isNew": false,
      "unavailableUntil": "1970-01-01T00:01:40Z", "tours": {"Tour1": 20, "Tour2": 5}})"));
  const MetagameFreeBag& asFreeBag = bag;
  EXPECT_FALSE(asFreeBag.IsReadyToOpen(ClockAt(99)));
  // A full bag that still waits for its time isn't on cooldown, though it isn't ready either. With
  // one point less, the same second counts as cooldown.
  EXPECT_FALSE(bag.IsOnCooldown(ClockAt(99)));
  EXPECT_TRUE(asFreeBag.IsReadyToOpen(ClockAt(100)));
  MetagameVictoryBag notFull = bag;
  notFull.Points = 24;
  EXPECT_TRUE(notFull.IsOnCooldown(ClockAt(99)));
  // Time alone isn't enough: at second 100 the bag one point short stays closed.
  EXPECT_FALSE(notFull.IsReadyToOpen(ClockAt(100)));
}

TEST_F(PlayerBagsTest, AnOpeningBagIsShownAsItsKind) {
  const auto typeOf = [](const std::string& contentType) {
    return MetagameOpeningBag::Read(json::Object({{"openingChestId", "o"},
                                                  {"contentType", contentType},
                                                  {"rerollsLeft", 1},
                                                  {"reward", json::Object()}}))
        .ContentType;
  };
  // Two content types are renamed for display, and another one such as "platinum" passes through
  // unchanged.
  EXPECT_EQ(typeOf("free"), "sponsor");
  EXPECT_EQ(typeOf("victory"), "gold");
  EXPECT_EQ(typeOf("platinum"), "platinum");
}

TEST_F(PlayerBagsTest, OpenedBagsAreCountedForEachPlayer) {
  // The call returns the new total. Starting at 1 requires that no count for this player is left
  // from before.
  EXPECT_EQ(PlayerTotalBagsOpen::OpenedFreeBag("a"), 1);
  EXPECT_EQ(PlayerTotalBagsOpen::OpenedFreeBag("a"), 2);
  EXPECT_EQ(PlayerTotalBagsOpen::GetFreeBagsOpened("a"), 2);
  EXPECT_EQ(PlayerTotalBagsOpen::GetFreeBagsOpened("b"), 0);
  PlayerTotalBagsOpen::OpenedMatchBagWithGems("a");
  EXPECT_EQ(PlayerTotalBagsOpen::GetMatchBagsOpenedWithGems("a"), 1);
  // Opening with gems has a counter of its own and doesn't raise the general one for match bags.
  EXPECT_EQ(PlayerTotalBagsOpen::GetMatchBagsOpened("a"), 0);
  EXPECT_EQ(PlayerTotalBagsOpen::GetVictoryBagsOpened("a"), 0);
}

}  // namespace
}  // namespace metagame
