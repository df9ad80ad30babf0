/*
 * Checks the ways in which rewards arrive and are converted: lists of id and quantity, bag prizes
 * in several JSON shapes, packs of amounts, and configs looked up by id. A pack can become a
 * reward list or a bag prize, and bag ids made of parts joined by "::" link those lists to their
 * configs. Some input errors are tolerated, such as incomplete wildcard metadata, while others
 * throw, and the tests fix which is which. The token and lookup tests depend on the documents in
 * the content folder.
 */
#include <gtest/gtest.h>

#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "metagame/model/events/metagame_tokens_config.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/items/metagame_boosters_config.h"
#include "metagame/model/matches/match_result_simplified.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/bag_prize.h"
#include "metagame/model/rewards/pack_reward.h"
#include "metagame/model/rewards/reward_config_retriever.h"

namespace metagame {
namespace {

using Prizes = std::vector<BagItemPrize>;

TEST(RewardsTest, EntriesOfOneIdAreAddedUp) {
  // Must exist before the list is read, as it captures the message that the reading logs.
  const logging::Capture log;
  // The wildcard numbers fit together: 8 in the wallet and 5 granted exceed the cap of 10, so 2
  // are stored and 3 converted into 40 coins.
  const RewardList rewards = RewardBase::GetRewardContentFromJson(json::Parse(R"({"r": [
    {"id": "coins", "quantity": 100},
    {"id": "wild", "quantity": 5, "metadata": {"wildcardCapResult": {
      "rarity": 2, "granted": 5, "cap": 10, "walletBefore": 8, "walletAfter": 10, "stored": 2, "converted": 3,
      "conversion": {"goldFallback": 40}}}},
    {"id": "coins", "quantity": 50, "metadata": {"wildcardCapResult": {"rarity": 1}}},
    {"id": "rare", "quantity": 1, "metadata": {"wildcardCapResult": {"rarity": 1}}}]})"),
                                                                  "r");
  ASSERT_EQ(rewards.size(), 3);
  // The sum keeps the place of the first entry. The second entry's incomplete cap result leaves no
  // metadata on it.
  EXPECT_EQ(*rewards[0], (RewardBase{"coins", 150, nullptr}));
  ASSERT_TRUE(rewards[1]->WildcardCap());
  EXPECT_TRUE(rewards[1]->WildcardCap()->HasConversion());
  EXPECT_EQ(MetagameBagPrize::ComputeWildcardCapConvertedSoftCurrency(rewards), 40);
  EXPECT_FALSE(rewards[2]->WildcardCap());  // its "wildcardCapResult" lacks numbers, but the reward is valid
  EXPECT_TRUE(log.Contains("rendering reward without cap conversion"));
  // A missing list counts as no rewards.
  EXPECT_TRUE(RewardBase::GetRewardContentFromJson(json::Object(), "r").empty());
}

TEST(RewardsTest, BagsListTheirPrizesInSeveralShapes) {
  // Prizes may come as an array of objects, an object of objects or a map from id to quantity, and
  // a quantity may be text. Titles are looser still: a bare string loses its inner quotes, a
  // missing or null quantity means 1, and null entries or a quantity of 0 are dropped. A member of
  // the wrong type, like the boosters here, gives an empty list.
  const struct {
    const char* reward;
    Prizes items, boosters, tickets, titles;
  } cases[] = {
      {R"({"items": [{"itemID": "x", "quantity": 2}], "boosters": [{"boosterID": "b", "quantity": 3}],
           "tickets": [{"ticketID": "t", "quantity": 1}],
           "titles": ["\"t1\"", {"id": "t2"}, {"playerTitle": "", "id": "t3", "quantity": 0}, null]})",
       {{"x", 2}},
       {{"b", 3}},
       {{"t", 1}},
       {{"t1", 1}, {"t2", 1}}},
      {R"({"items": {"0": {"itemId": "x", "quantity": 2}}, "boosters": {"b": "3"}, "tickets": {"t": 1},
           "titles": {"t1": null, "t2": 2, "": 1}})",
       {{"x", 2}},
       {{"b", 3}},
       {{"t", 1}},
       {{"t1", 1}, {"t2", 2}}},
      {R"({"items": null, "boosters": 5, "playerTitle": "t9"})", {}, {}, {}, {{"t9", 1}}},
  };
  for (const auto& [reward, items, boosters, tickets, titles] : cases) {
    SCOPED_TRACE(reward);
    const auto prize = MetagameBagPrize::Read(json::Object({{"reward", json::Parse(reward)}}));
    EXPECT_EQ(prize.Items, items);
    EXPECT_EQ(prize.Boosters, boosters);
    EXPECT_EQ(prize.Tickets, tickets);
    EXPECT_EQ(prize.Titles, titles);
  }
  // The reward itself is required. So is the quantity of an item in an array, unlike that of a
  // title.
  EXPECT_THROW(MetagameBagPrize::Read(json::Object()), core::Argument);
  EXPECT_THROW(MetagameBagPrize::Read(json::Parse(R"({"reward": {"items": [{"itemID": "x"}]}})")),
               core::Format);
}

TEST(RewardsTest, BagsPromiseWhatTheyHold) {
  ItemConfigCollection items;
  items.UpdateConfig(json::Parse(R"({"content": {
    "s1": {"physics": [], "metagame": {"type": 7, "rarity": 0, "category": 4, "upgrades": []}},
    "i1": {"physics": [], "metagame": {"type": 1, "rarity": 0, "category": 1, "upgrades": []}}}})"));
  MetagameBoostersConfig boosters;
  boosters.UpdateConfig(json::Parse(R"({"content": {"w": {"type": "Wildcard Epic"}}})"));
  const auto bag = MetagameBagPrizeDistribution::Read(
      json::Parse(R"({"minSoftCurrency": 10, "numberOfRandomItems": 4, "numberOfRandomWildcards": 1,
                      "numberOfStrings": 1, "fixedItems": {"s1": 2, "i1": 3},
                      "fixedBoosters": {"unknown": 1, "w": "2"}, "tickets": {"t": 1}})"),
      "bags", items, boosters);
  EXPECT_EQ(bag.MinGold, 10);
  EXPECT_EQ(bag.TotalItems(), 5);
  EXPECT_EQ(bag.NumberOfFixedItems, 5);
  // One string from numberOfStrings and the two fixed "s1", which is a string by its category,
  // make 3.
  EXPECT_EQ(bag.NumberOfStrings, 3);
  // The unknown booster still counts in the total of 1 + 2, but only "w" is known as an epic
  // wildcard.
  EXPECT_EQ(bag.NumberOfFixedBoosters, 3);
  EXPECT_EQ(bag.WildcardEpicCount, 2);
  EXPECT_TRUE(bag.IsWildcard());
  EXPECT_EQ(bag.Tickets, (Prizes{{"t", 1}}));
  try {
    MetagameBagPrizeDistribution::Read(json::Parse(R"({"fixedItems": {"i1": "many"}})"), "bags/free", items,
                                       boosters);
    FAIL();
  } catch (const core::Error& error) {
    // The path passed to Read is extended down to the failing entry, so the message leads to its
    // place in the document.
    EXPECT_TRUE(std::string_view(error.what()).starts_with("bags/free/fixedItems/i1: ")) << error.what();
  }
}

TEST(RewardsTest, BagsAreNamedByWhatTheyAre) {
  using enum BagConfigType;
  // Free bags have no subtype in their id, so the "king" passed here is dropped. Ids of match bags
  // have three parts, and the Extract methods throw on an id with fewer.
  EXPECT_EQ(BagRewardConfig::CreateBagRewardId(FreeBag, "Tour1", "king"), "free::Tour1");
  const std::string id = BagRewardConfig::CreateBagRewardId(MatchBag, "Tour3", "king");
  EXPECT_EQ(id, "match::king::Tour3");
  EXPECT_EQ(BagRewardConfig::ExtractBagSubtype(id), "king");
  EXPECT_EQ(BagRewardConfig::ExtractBagTourId(id), "Tour3");
  EXPECT_THROW(BagRewardConfig::ExtractBagTourId("free::Tour1"), core::Format);

  const RewardConfig bag{
      id, RewardCategory::BagRewardCategory,
      std::make_shared<BagRewardConfig>(MatchBag, "Tour3", "king", MetagameBagPrizeDistribution())};
  EXPECT_EQ(bag.Bag().Id, id);
  // A reward config holds one kind of content, and asking for another kind throws instead of
  // returning null.
  EXPECT_THROW(bag.Item(), IncompatibleRewardConfigException);
}

TEST(RewardsTest, PacksBecomeListsOfRewards) {
  auto pack =
      json::Read<PackReward>(json::Parse(R"({"softCurrency": 0, "bullseyeTickets": 3, "chestsRerolls": 1,
    "chestsTourId": " ", "chests": {"king": 2, "gold": 1}, "items": {"i": 0}, "boosters": {"w": 5},
    "skins": ["s", 7], "signatureMoves": {"m": 1}})"),
                             json::Complete);
  // Needed because the pack's tour is blank: the retriever supplies the tour that goes into the
  // bag ids.
  pack.SuitableTourRetriever = [] { return "Tour3"; };
  // The cap result is attached to the booster by its id, so it must follow "w" into the list
  // below.
  const auto cap = std::make_shared<RewardMetadata>(
      WildcardCapResult{.Converted = 1, .Conversion = WildcardCapConversion{.GoldFallback = 40}});
  pack.BoosterMetadata["w"] = cap;
  std::string text;
  const RewardList rewards = pack.ConvertToNewRewardsModel();
  for (const auto& reward : rewards) text += reward->Id + "=" + std::to_string(reward->Quantity) + " ";
  // The soft currency of 0 is left out, but the item with amount 0 stays. Bags keep the order of
  // the document, king before gold, and the skin given as the number 7 becomes text.
  EXPECT_EQ(text, "bullseyeTicket=3 i=0 w=5 match::king::Tour3=2 match::gold::Tour3=1 s=1 7=1 ");
  EXPECT_EQ(rewards[2]->Metadata, cap);
  EXPECT_EQ(std::get<BagRewardMetadata>(*rewards[3]->Metadata).ChestRerolls, 1);
  // The pack has no coins of its own; the 40 are what the converted wildcards are worth.
  EXPECT_EQ(pack.AsBagPrize().SoftCurrency(), 40);
  EXPECT_EQ(pack.ChestReward(), (BagItemPrize{"king", 2}));
  // OrderedChests sorts for itself and puts gold first, unlike the list above.
  EXPECT_EQ(pack.OrderedChests().front(), "gold");
  // The additional id of a claimed reward is appended after the rewards of the pack.
  EXPECT_EQ((ClaimedReward{pack, {"new"}}).ConvertToNewRewardsModel().back()->Id, "new");

  EXPECT_TRUE(pack.HasRewards());
  pack.Boosters.clear();
  EXPECT_FALSE(pack.HasVisibleRewards([](const std::string& id) { return id == "i"; }));
}

TEST(RewardsTest, ExpiredTokensBecomeCoins) {
  MetagameTokensConfig tokens;
  tokens.UpdateConfig(json::Object({{"content", json::ParseFile("content/metagame/tokens.json")}}));
  PackReward reward{.SoftCurrency = 5, .Tickets = {{"free_kick", 3}, {"season_token", 1}, {"of_later", 2}}};
  // The predicate names the tokens that are still active. The 3 free kick tokens are exchanged at
  // 50 coins each, so 5 + 150 = 155. The active token stays, and so does "of_later", for which no
  // exchange takes place.
  reward.ExchangeExpiredTokensForSoftCurrency([](const std::string& kind) { return kind == "season_token"; },
                                              tokens);
  EXPECT_EQ(reward.SoftCurrency, 155);
  EXPECT_EQ(reward.Tickets, (PackReward::Amounts{{"season_token", 1}, {"of_later", 2}}));
}

TEST(RewardsTest, ResultsOfMatchesNeedBothPlayers) {
  const auto result = [](const char* text) { return json::Read<MatchResultSimplified>(json::Parse(text)); };
  // The opponent's missing score counts as 0, which makes this a win by zero. An empty player
  // object, or no opponent at all, makes the result invalid.
  const auto won = result(R"({"player": {"name": "A", "score": 2}, "opponent": {"name": "B"}})");
  EXPECT_TRUE(won.IsValid() && won.IsWinMatch() && won.IsWinByZeroMatch());
  EXPECT_FALSE(result(R"({"player": {}, "opponent": {}})").IsValid());
  EXPECT_FALSE(result(R"({"player": {"score": 2}})").IsValid());
}

// Uses the shipped documents.
TEST(RewardsTest, EveryRewardIsKnownByItsId) {
  RewardConfigRetriever rewards(
      std::make_shared<const MetagameConfigCollection>(MetagameConfigCollection::Offline()));
  using enum RewardCategory;
  // One lookup serves several forms of id: composed bag ids, ids of items and boosters, names of
  // currencies and names of rarities. Shards are listed among the boosters but get a category of
  // their own.
  const std::pair<std::string_view, RewardCategory> cases[] = {
      {"match::king::Tour1", BagRewardCategory},
      {"free::Tour1", BagRewardCategory},
      {ItemConfigCollection::ROOKIE_STRING_ID, ItemRewardCategory},
      {MetagameBoostersConfig::kEnergyDrinkBoosterId, BoosterRewardCategory},
      {MetagameBoostersConfig::kSMShardWildId, SignatureMoveShardRewardCategory},
      {"hardCurrency", HardCurrencyRewardCategory},
      {"unique", RandomItemByRarityCategory},
  };
  for (const auto& [id, category] : cases) EXPECT_EQ(rewards.GetRewardConfig(id)->Category, category) << id;
  EXPECT_EQ(rewards.GetRewardConfig("match::king::Tour1")->Bag().Subtype, "king");

  rewards.AddConfig({"champion", TitleRewardCategory, {}});
  EXPECT_EQ(rewards.GetRewardConfig("champion")->Category, TitleRewardCategory);
  // An id can be added once. A second config for it throws instead of replacing the first, even if
  // both are equal.
  EXPECT_THROW(rewards.AddConfig({"champion", TitleRewardCategory, {}}), DuplicatedRewardConfigException);
  EXPECT_THROW(rewards.GetRewardConfig("somebody"), RewardConfigNotFoundException);
}

}  // namespace
}  // namespace metagame
