/*
 * Checks the bag config from its JSON to the totals that a player is promised. The fixture
 * prepares two items and one content document, and Update hands both to the config, since bags
 * need the item and booster configs to sort their contents. RewardsSummary then joins what a
 * reward gives directly with what its bags hold. The last test uses the shipped documents instead,
 * so its totals change with them.
 */
#include <gtest/gtest.h>

#include "engine/core/fields.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/items/metagame_boosters_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/metagame_bags_config.h"
#include "metagame/model/rewards/pack_reward.h"
#include "metagame/model/rewards/rewards_summary.h"
#include "metagame/model/seasons/metagame_quests_config.h"

namespace metagame {
namespace {

// Before Update is called the bags config is empty, and the first test relies on that. The items
// must be loaded first, because the bags refer to them by id.
struct BagsConfigTest : ::testing::Test {
  BagsConfigTest() {
    items.UpdateConfig(json::Parse(R"({"content": {
      "string": {"physics": [], "metagame": {"type": 7, "rarity": 0, "category": 4, "upgrades": []}},
      "hero": {"physics": [], "metagame": {"type": 0, "rarity": 2, "category": 1, "upgrades": []}}}})"));
  }
  void Update(const json::Value& content) {
    bags.UpdateConfig(json::Object({{"content", content}}), items, boosters);
  }

  // The acceleration costs are listed from the longest wait down, the reverse of the order in
  // which they are applied. The members are also searched as text by the error test, so renaming
  // or changing them affects its cases.
  const json::Value content = json::Parse(R"({
    "match": {
      "subType": {"king": {
        "unlockTime": 28800, "itemProbabilities": {"common": 0.65, "rare": 0.35},
        "tours": {"Tour1": {"numberOfRandomItems": 10, "fixedItems": {"string": 1}, "tickets": {"free_kick": 2}}},
        "tutorials": {"first": {"steps": {"0": {"numberOfStrings": 7}, "1": {"numberOfStrings": 8}}}}}},
      "accelerationCost": [{"hoursRemaining": 4, "secondsPerGem": 900}, {"hoursRemaining": 0, "secondsPerGem": 600}]},
    "victory": {"pointsToUnlock": 10, "questChestPointsDifficulty": "hard", "rewardTrackClaimScore": 5,
                "itemProbabilities": {}},
    "free": {"claimInterval": 14400, "itemProbabilities": {}},
    "maxRerollsPerTour": {"Tour1": 1}})");
  ItemConfigCollection items;
  MetagameBoostersConfig boosters;
  MetagameBagsConfig bags;
};

TEST_F(BagsConfigTest, TellsWhatBagsHoldAndCost) {
  EXPECT_EQ(bags.GetTotalSecondsToOpen("king"), 0);
  Update(content);
  EXPECT_EQ(bags.GetTotalSecondsToOpen("king"), 28800);
  EXPECT_EQ(bags.GetMatchBagConfigWithType("King"), nullptr);
  // The first 4 of the 8 hours cost 14400 / 600 = 24 and the rest 14400 / 900 = 16, together 40.
  EXPECT_EQ(SecondsToHardCurrency(bags.GetMatchChestAccelerationCosts(), 28800), 40);  // cheaper beyond 4 h
  const MatchBagConfig& king = *bags.GetMatchBagConfigWithType("king");
  // Expected amounts are rounded down: 10 random items give 6.5 common and 3.5 rare, so 6 and 3.
  // The fixed string isn't added to the common items but counted as a string. Rarities without
  // items are present with 0.
  EXPECT_EQ(king.GetSummary("Tour1").TotalPerRarity,
            (std::map<ItemRarity, int32_t>{{ItemRarity::COMMON, 6},
                                           {ItemRarity::RARE, 3},
                                           {ItemRarity::EPIC, 0},
                                           {ItemRarity::UNIQUE, 0},
                                           {ItemRarity::UNKNOWN, 0}}));
  // A tutorial's name works in place of a tour. The result is the 8 of step 1, not the sum of both
  // steps.
  EXPECT_EQ(king.GetSummary("first").TotalStrings, 8);
  EXPECT_THROW(king.GetSummary("Tour2"), core::OutOfRange);
  EXPECT_EQ(bags.GetFreeBagConfig().ClaimInterval, 14400);

  MetagameQuestsConfig quests;
  quests.UpdateConfig(json::Object({{"content", json::ParseFile("content/metagame/quests.json")}}));
  // The points come from the shipped quests for the difficulty named in the bag's content, so this
  // 6 follows that document.
  EXPECT_EQ(bags.GetVictoryBagConfig().GetQuestChestPoints(quests, "Tour1"), 6);

  // The tour's limit of 1 cuts the 3 rerolls down. Tour2 has no limit, so they stay.
  PackReward reward{.ChestsRerolls = 3, .ChestsTour = "Tour1"};
  EXPECT_EQ(bags.GetChestsRerolls(reward), 1);
  reward.ChestsTour = "Tour2";
  EXPECT_EQ(bags.GetChestsRerolls(reward), 3);
}

TEST_F(BagsConfigTest, ErrorsNameTheBagAndChangeNothing) {
  Update(content);
  // The search texts have no spaces, as json::Write leaves none. Where a member is removed its
  // comma goes too, so the text stays valid JSON and the error comes from the config, not from the
  // parser.
  const struct {
    std::string_view from, to, error;
  } cases[] = {
      {"\"unlockTime\":28800,", "", "bags/match/subType/king: no member unlockTime"},
      {"\"numberOfStrings\":7", "\"numberOfStrings\":{}",
       "bags/match/subType/king/tutorials/first/steps/0/numberOfStrings: "},
      {"\"claimInterval\":14400,", "", "bags/free: no member claimInterval"},
  };
  for (const auto& [from, to, message] : cases) {
    std::string text = json::Write(content);
    // If a search text no longer occurs, find gives npos and replace throws std::out_of_range,
    // which points at the case and not at the config.
    text.replace(text.find(from), from.size(), to);
    try {
      Update(json::Parse(text));
      ADD_FAILURE() << message;
    } catch (const core::Error& error) {
      // Only the start is compared, because the end of the message may carry the parser's own
      // words.
      EXPECT_TRUE(std::string_view(error.what()).starts_with(message)) << error.what();
    }
  }
  // The failed updates must leave the earlier config whole. A half-applied one would show here, as
  // the first case removes this very value.
  EXPECT_EQ(bags.GetTotalSecondsToOpen("king"), 28800);
}

TEST_F(BagsConfigTest, RewardsAreSummedUpWithTheirBags) {
  Update(content);
  const std::vector<PackReward> rewards = {
      json::Read<PackReward>(
          json::Parse(R"({"chests": {"king": 2}, "chestsTourId": "Tour1", "hardCurrency": 7,
        "items": {"string": 5, "hero": 2}, "tickets": {"pop_a_barrel": 1}, "skins": ["a", "b"]})")),
      PackReward{.SoftCurrency = 100,
                 .Boosters = {{std::string(MetagameBoostersConfig::kWildcardRareId), 3},
                              {std::string(MetagameBoostersConfig::kEnergyDrinkBoosterId), 9}}}};
  // Two king bags for Tour1 add 6 common items, 1 string and 2 tickets each. So there are 12
  // common items, 5 + 2 = 7 strings and 1 + 4 = 5 tickets. The 5 direct strings don't count as
  // common, and the energy drinks don't count as wildcards.
  const RewardsSummary sum(rewards, items, bags);
  EXPECT_EQ(sum.TotalPerRarity.at(ItemRarity::COMMON), 12);
  EXPECT_EQ(sum.TotalPerRarity.at(ItemRarity::EPIC), 2);
  EXPECT_EQ(sum.TotalPerRarity.size(), 5);
  EXPECT_EQ(sum.TotalStrings, 7);
  EXPECT_EQ(sum.TotalTickets, 5);
  EXPECT_EQ(sum.TotalWildcards, 3);
  EXPECT_EQ(sum.TotalHardCurrency + sum.TotalSoftCurrency, 107);
  EXPECT_EQ(sum.TotalSkins, 2);
  // A bag that the config doesn't know stops the summary instead of being skipped.
  EXPECT_THROW(RewardsSummary(std::vector{PackReward{.Chests = {{"queen", 1}}}}, items, bags),
               core::OutOfRange);
}

TEST(RewardsSummaryTest, CountsWhatShippedBagsPromise) {
  const MetagameConfigCollection shipped = MetagameConfigCollection::Offline();
  const PackReward reward{.HardCurrency = 50,
                          .Boosters = {{std::string(MetagameBoostersConfig::kWildcardCommonId), 5}},
                          .Chests = {{"gold", 2}},
                          .ChestsTour = "Tour1"};
  // The reward has no items of its own, so the items and strings come from the two gold bags: 8
  // common, 1 rare and 2 strings in each.
  const RewardsSummary sum(std::vector{reward}, *shipped.ItemsConfig, *shipped.BagsConfig);
  EXPECT_EQ(std::tuple(sum.TotalPerRarity.at(ItemRarity::COMMON), sum.TotalPerRarity.at(ItemRarity::RARE),
                       sum.TotalStrings, sum.TotalHardCurrency, sum.TotalWildcards),
            std::tuple(16, 2, 4, 50, 5));
}

}  // namespace
}  // namespace metagame
