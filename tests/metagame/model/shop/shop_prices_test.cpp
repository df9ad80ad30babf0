/*
 * Checks the arithmetic of shop prices: gems for missing cards, gems for missing coins and the
 * price of a player's deal. The inputs are small JSON texts or plain numbers, so no shop or back
 * end is needed.
 */
#include "metagame/model/shop/shop_prices.h"

#include <gtest/gtest.h>

#include "engine/core/json.h"
#include "metagame/model/shop/player_store_deal.h"

namespace metagame {
namespace {

TEST(ShopPricesTest, MissingCardsCostWholeSteps) {
  auto prices = MissingCardPrices::Read(
      json::Parse(R"({"factorByRarity": {"common": 2.5, "Rare": 16, "epic": null}, "roundFactor": 5})"));
  const auto cost = [&](int32_t cards, ItemRarity rarity = ItemRarity::COMMON) {
    return prices.GetTotalMissingCardsGemCostByRarity(cards, rarity);
  };
  EXPECT_EQ(cost(0), 0);
  // One card comes to 2.5 and still costs a whole step of 5, while three come to 7.5 and cost no
  // more than that.
  EXPECT_EQ(cost(1), 5);
  EXPECT_EQ(cost(3), 5);
  EXPECT_EQ(cost(4), 10);
  // 2.5 times INT32_MAX is about 5.4 billion, more than 32 bits hold, so the cost must stay high
  // and not wrap round to a negative number.
  EXPECT_GT(cost(INT32_MAX), 2'000'000'000);
  EXPECT_EQ(cost(3, ItemRarity::RARE), 0);
  EXPECT_EQ(cost(3, ItemRarity::EPIC), 0);
  prices.RoundFactor = 0;
  EXPECT_EQ(cost(3), 0);
}

TEST(ShopPricesTest, MissingCoinsCostGemsRoundedUp) {
  EXPECT_EQ(ConvertSoftCurrencyToHardCurrency(100, 12.5), 8);
  EXPECT_EQ(ConvertSoftCurrencyToHardCurrency(101, 12.5), 9);
  EXPECT_EQ(ConvertSoftCurrencyToHardCurrency(-5, 12.5), 0);
  EXPECT_EQ(ConvertSoftCurrencyToHardCurrency(INT64_MAX, 0.5), INT32_MAX);
  EXPECT_EQ(ConvertSoftCurrencyToHardCurrency(1, 0), INT32_MAX);  // a rate of 0 doesn't make coins free
}

TEST(ShopPricesTest, MetadataHasTheLastWordOnADealsPrice) {
  // The text lands inside packInfo after lockedMultiplier, so it is either empty or starts with a
  // comma.
  const auto read = [](std::string_view metadata) {
    return PlayerStoreDeal::Read(json::Parse(R"({"purchaseCount": 2, "packInfo": {"packId": "deal",
        "buyInfo": {"hardCurrency": 2}, "reward": {"items": {"card": 1}}, "initialPurchasePrice": 7,
        "priceDeltaPerPurchase": 3, "purchaseCountLimit": 20, "lockedMultiplier": 3)" +
                                             std::string(metadata) + "}}"));
  };
  // 7 plus 3 for each of the 2 purchases made.
  EXPECT_EQ(read("").ItemCost(true), 13);
  const auto deal = read(R"(, "metadata": {"initialPurchasePrice": 2, "priceDeltaPerPurchase": 1})");
  // The metadata replaces both numbers: 2 + 2 * 1.
  EXPECT_EQ(deal.ItemCost(true), 4);
  EXPECT_EQ(deal.ItemCost(false), 6);
  EXPECT_EQ(read(R"(, "metadata": {"isAdPack": true})").PurchaseInitialPrice, 0);
  EXPECT_THROW(PlayerStoreDeal::Read(json::Parse(R"({"packInfo": {"buyInfo": {}, "reward": {}}})")),
               core::Error);
}

}  // namespace
}  // namespace metagame
