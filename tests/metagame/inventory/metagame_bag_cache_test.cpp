/*
 * Checks the client's bag cache against hand-made JSON documents and a clock that the tests set
 * themselves. The fixture loads one document through UpdateCache, and the tests then change the
 * cache step by step and read states, gem prices and counts back. Match bags depend on time,
 * victory bags on points and pending bags on their origin. The steps of a test build on each
 * other, because cache and clock keep what earlier lines did.
 */
#include "metagame/inventory/metagame_bag_cache.h"

#include <gtest/gtest.h>

#include "configuration/runtime_configuration.h"
#include "engine/core/json.h"
#include "metagame/model/clock_at.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/items/metagame_boosters_config.h"
#include "metagame/model/rewards/metagame_bags_config.h"

namespace metagame {
namespace {

using enum MetagameBagState;

// Silver bags open after three hours. Each gem saves six minutes.
class MetagameBagCacheTest : public ::testing::Test {
 protected:
  MetagameBagCacheTest() {
    bags->UpdateConfig(json::Parse(R"({"content": {
        "match": {"subType": {"silver": {"unlockTime": 10800, "itemProbabilities": {}, "tours": {}, "tutorials": {}}},
                  "accelerationCost": [{"hoursRemaining": 0, "secondsPerGem": 360}]},
        "victory": {"pointsToUnlock": 10, "questChestPointsDifficulty": "hard", "rewardTrackClaimScore": 5,
                    "itemProbabilities": {}},
        "free": {"claimInterval": 14400, "itemProbabilities": {}}, "maxRerollsPerTour": {}}})"),
                       ItemConfigCollection(), MetagameBoostersConfig());
    // The clock stands at 1000 and the first place refreshes at 1200, so its count of 2 still
    // holds when a test begins.
    cache.UpdateCache(Document(R"([{"occupied": false, "todaySpeedUpCount": 2,
                                    "speedUpRefreshTime": "1970-01-01T00:20:00Z"},
                                   {"occupied": false, "todaySpeedUpCount": 0}])"));
  }
  // The text in more is pasted in behind the last list, so it has to begin with a comma. Both
  // victory bags start with 5 of 10 points and can take more at once, as their waiting time ended
  // at 0.
  static json::Value Document(const std::string& places, const std::string& more = "") {
    const std::string victory =
        R"({"tour": "Tour1", "isNew": false, "unavailableUntil": "1970-01-01T00:00:00Z",
                                    "tours": {"Tour1": 5}})";
    return json::Parse(R"({"matchChests": )" + places + R"(, "victoryChests": [)" + victory + "," + victory +
                       R"(], "freeChests": [])" + more + "}");
  }
  MetagameBagState StateOf(int32_t place) const { return cache.MatchBags()[place].GetBagState(*clock); }

  std::shared_ptr<MetagameBagsConfig> bags = std::make_shared<MetagameBagsConfig>();
  std::shared_ptr<ClockAt> clock = std::make_shared<ClockAt>(1000);
  MetagameBagCache cache{bags, std::make_shared<configuration::ReleaseRuntimeConfiguration>(), clock};
};

TEST_F(MetagameBagCacheTest, OneBagOpensAndAnotherWaits) {
  cache.AddBagAtIndex(0, "silver", "Tour1");
  // The place is taken, so this bag is ignored and the silver one stays.
  cache.AddBagAtIndex(0, "gold", "Tour2");
  EXPECT_EQ(cache.MatchBags()[0].Type, "silver");
  // The count belongs to the place and not to the bag, so it outlives AddBagAtIndex.
  EXPECT_EQ(cache.MatchBags()[0].TodaySpeedUpCount, 2);
  EXPECT_TRUE(cache.AvailableMatchBags());
  EXPECT_FALSE(cache.ShouldShowFullSlotsPopup());
  cache.AddBagAtIndex(1, "silver", "Tour1");
  // Asking uses up the answer: it is true once after the last place was filled, then false.
  EXPECT_TRUE(cache.ShouldShowFullSlotsPopup());
  EXPECT_FALSE(cache.ShouldShowFullSlotsPopup());

  // 10800 seconds at 360 seconds per gem make 30.
  EXPECT_EQ(cache.GetHardCurrencyAmountToForceOpen(0), 30);
  cache.StartUnlockingBag(0);
  EXPECT_FALSE(cache.AvailableMatchBags());
  EXPECT_TRUE(cache.IsAnotherBagAlreadyUnlocking(1));
  // The first bag started at 1000 and is due at 11800. The second takes over at that moment and
  // needs another 10800 seconds, which gives 22600.
  cache.EnqueueBag(1, 11800, 22600);
  clock->now += 7200;
  // It is 8200 now, so 3600 seconds are left, or 10 gems.
  EXPECT_EQ(cache.GetHardCurrencyAmountToForceOpen(0), 10);
  EXPECT_EQ(cache.SecondsToNextMatchBagUnlock(), 3600);
  EXPECT_TRUE(cache.Expired());

  // A cheer opens the first bag earlier, so the second one starts earlier, too.
  cache.UpdateMatchBagTimestampByCheerUp(0, 9000);
  clock->now = 9000;
  // A bag can be collected in the very second it is due. The second bag now runs from 9000 to
  // 19800.
  EXPECT_EQ(StateOf(0), BAG_COLLECT);
  EXPECT_EQ(StateOf(1), BAG_OPENING);
  EXPECT_EQ(cache.SecondsToNextMatchBagUnlock(), 10800);
  cache.CollectedPrize(0);
  EXPECT_EQ(cache.EmptyMatchBagSlots(), 1);
}

TEST_F(MetagameBagCacheTest, VictoryPointsSpillIntoTheNextBag) {
  int32_t told = 0;
  const core::Connection listener =
      cache.VictoryBagPointsChanged.Add([&](const MetagameVictoryBag&, int32_t points) { told += points; });
  // The first bag takes 5 of the 7 points and is full. The other 2 raise the second bag from 5 to
  // 7, while the listener hears of 5.
  EXPECT_EQ(cache.IncrementPoints(7), nullptr);
  EXPECT_EQ(told, 5);
  EXPECT_EQ(cache.AvailableVictoryChests(), 1);
  // The clock stays at 1000, so 2000 and 3000 both lie ahead.
  cache.CollectedVictoryBag(2000);
  EXPECT_EQ(cache.ClosestToOpenVictoryBag()->Points, 7);
  cache.CollectedVictoryBag(3000);
  // Both bags have just been opened, and the next ones only become available later: these points are lost.
  const MetagameVictoryBag* waiting = cache.IncrementPoints(4);
  ASSERT_NE(waiting, nullptr);
  EXPECT_EQ(waiting->Points, 0);
  cache.UnlockVictoryChests();
  // Both count as available now, although the clock has not moved and the last points were lost.
  EXPECT_EQ(cache.AvailableVictoryChests(), 2);
}

TEST_F(MetagameBagCacheTest, GivenBagsWaitForTheirOccasion) {
  // The text stops before the origin's value, so each use adds the origin and the closing brace.
  const std::string given = R"({"occupied": true, "todaySpeedUpCount": 0, "isNew": true, "speedUpCount": 0,
                                "subType": "king", "rewardOrigin": )";
  const std::string places = R"([{"occupied": false, "todaySpeedUpCount": 0}])";
  cache.UpdateCache(
      Document(places, R"(, "pendingChests": [)" + given + R"("league"}, )" + given + R"("quest"}],
      "openingChestQueue": [{"openingChestId": "o", "contentType": "free", "rerollsLeft": 0, "reward": {}}])"));
  cache.InsertPendingChest("silver", "Tour1", 0);
  // The two king bags are listed as one type.
  EXPECT_EQ(cache.GetAllBagTypesToReceive(), (std::vector<std::string>{"sponsor", "king", "silver"}));
  // The league bag comes first and the silver one went to the end, which leaves index 1 for the
  // quest bag.
  EXPECT_EQ(cache.NextPendingBag(RewardOrigin::Quest).first, 1);
  EXPECT_EQ(cache.DequePendingBag(RewardOrigin::Quest)->RewardOrigin, RewardOrigin::Quest);
  // No quest bag is left, so the search falls back to the first pending bag, the one from the
  // league.
  EXPECT_EQ(cache.NextPendingBag(RewardOrigin::Quest).first, 0);

  EXPECT_THROW(cache.UpdateCache(Document(places, R"(, "openingChestQueue": [{}])")), core::Error);
  EXPECT_TRUE(cache.HasPendingChest());  // a broken document changes nothing
  // A document without these two lists empties both queues.
  cache.UpdateCache(Document(places));
  EXPECT_FALSE(cache.HasPendingChest());
  EXPECT_EQ(cache.NextOpeningBagInQueue(), nullptr);
}

}  // namespace
}  // namespace metagame
