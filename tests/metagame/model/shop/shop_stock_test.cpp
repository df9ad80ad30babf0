/*
 * Feeds store answers, written as JSON text, to a ShopStock and checks what it keeps, logs and
 * calculates. The helpers build the JSON for packs and offers, and the fixture supplies product
 * prices, a fixed clock and a skin that counts as owned. Several tests update the same stock
 * repeatedly, because what an update leaves out or gets wrong is treated differently from section
 * to section: gem packs vanish, while offers and the last good expiry stay.
 */
#include "metagame/model/shop/shop_stock.h"

#include <gtest/gtest.h>

#include "../clock_at.h"
#include "engine/core/log.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/shop/metagame_shop_config.h"

namespace metagame {
namespace {

// `price` and `reward` are the members of their JSON objects without the braces, so an empty text
// gives an empty object.
std::string Pack(std::string_view id, std::string_view price, std::string_view reward) {
  return R"({"packInfo": {"packId": ")" + std::string(id) + R"(", "buyInfo": {)" + std::string(price) +
         R"(}, "reward": {)" + std::string(reward) + "}}}";
}
// The SKU serves as pack id and as product, so it must be one of the fixture's productSkus for the
// pack to have a price.
std::string GemPack(std::string_view sku, int gems) {
  return Pack(sku, R"("productSku": ")" + std::string(sku) + "\"",
              R"("hardCurrency": )" + std::to_string(gems));
}
std::string CoinPack(std::string_view id, int gems, int coins) {
  return Pack(id, R"("hardCurrency": )" + std::to_string(gems),
              R"("softCurrency": )" + std::to_string(coins));
}

struct ShopStockTest : ::testing::Test {
  ShopStockTest() {
    const auto products = std::make_shared<MetagameShopConfig>();
    products->UpdateConfig(
        json::Parse(R"({"content": {"productSkus": {"gems80": {"price": 1}, "gems500": {"price": 5}}}})"));
    // The skin check reads `ownedSkin` at each call, so a test can change what the player owns
    // between two updates.
    stock.emplace(
        ShopStock::Sources{.tours = MetagameConfigCollection::Offline().TourConfig,
                           .products = products,
                           .clock = clock,
                           .isOwnedSkin = [this](const std::string& id) { return id == ownedSkin; }});
  }
  void Update(const std::string& store) { stock->Update(json::Parse(store)); }
  std::string Order(const Offers& offers) const {
    std::string ids;
    for (const auto& offer : offers) ids += offer->Id;
    return ids;
  }

  std::string ownedSkin;
  // This is November 2023, so offers that end at the start of 2024 are still running.
  std::shared_ptr<ClockAt> clock = std::make_shared<ClockAt>(1'700'000'000);
  std::optional<ShopStock> stock;
  logging::Capture log;
};

// `more` goes beside the id and must start with a comma, while `metadata` fills an object of its
// own and must not. A validUntil in `more` comes after the fixed one, and the tests count on the
// later of the two keys winning.
std::string RemoteOffer(std::string_view id, std::string_view more = "", std::string_view metadata = "") {
  return R"({"id": ")" + std::string(id) + R"(", "validUntil": "2030-01-01T00:00:00Z")" + std::string(more) +
         R"(, "packInfo": {"packId": "p", "buyInfo": {}, "reward": {"skins": ["a", "b"]}, "metadata": {)" +
         std::string(metadata) + "}}}";
}

TEST_F(ShopStockTest, AMistakeCostsOnlyItsEntryOrItsSection) {
  const std::string gems = GemPack("gems80", 80);
  // Closes the list of gem packs that the caller has opened, then adds a valid expiry and rate.
  const std::string good = R"(], "itemPacksValidUntil": "2030-01-01T00:00:00Z", "goldPerGem": 20.0)";
  Update(R"({"gemPacks": [)" + gems + R"(, {"packInfo": {"packId": "broken", "reward": {}}})" + good + "}");
  EXPECT_EQ(stock->Gems.size(), 1);
  EXPECT_EQ(stock->ExpirationTime, 1893456000);
  EXPECT_EQ(stock->CoinsPerGem, 20);
  ASSERT_EQ(log.Lines().size(), 1);
  EXPECT_NE(log.Lines()[0].find("PurchasePackData"), std::string::npos);
  EXPECT_NE(log.Lines()[0].find("broken"), std::string::npos);

  // Mistakes: two packs with the same id, packs of coins that aren't a list, a rate that isn't a fraction,
  // and no expiry.
  Update(R"({"gemPacks": [)" + gems + "," + gems + R"(], "goldPacks": {"Tour1": "none"}, "goldPerGem": 12,
      "ticketPacks": [)" +
         CoinPack("ticket", 1, 1) + "]}");
  // One line from the first update and one for each of the four mistakes in the second.
  EXPECT_EQ(log.Lines().size(), 5);
  EXPECT_EQ(stock->Gems.size(), 1);
  // The second update brought no usable expiry or rate, so those of the first remain.
  EXPECT_EQ(stock->ExpirationTime, 1893456000);
  EXPECT_EQ(stock->CoinsPerGem, 20);
  // The product's price of 1 counts as 0.99, so 80 gems for it are about 80.8 gems per unit of
  // price.
  EXPECT_FLOAT_EQ(stock->GemsPerPrice, 80 / 0.99f);
  EXPECT_EQ(stock->Tickets.size(), 1);
}

TEST_F(ShopStockTest, PacksOutliveTheirRefresh) {
  Update(R"({"gemPacks": [)" + GemPack("gems80", 80) + "]}");
  // Holds the pack itself, as a screen would, so its contents must still be readable once the next
  // update has emptied the list.
  const auto shown = stock->Gems.at("gems80");
  Update("{}");
  EXPECT_TRUE(stock->Gems.empty());
  EXPECT_EQ(shown->Reward.HardCurrency, 80);
}

TEST_F(ShopStockTest, PercentagesCompareWithTheUsualRates) {
  Update(R"({"goldPerGem": 20.0, "gemPacks": [)" + GemPack("gems500", 500) + "," + GemPack("gems80", 80) +
         "]}");
  // At the rate of gems80, a price of 4.99 buys about 403 gems. Those are 19% fewer than 500, and
  // 500 is 24% more than them, which is the free share checked below.
  EXPECT_EQ(stock->GetGemsDiscountPercent(500, "gems500"), 19);
  EXPECT_EQ(stock->GetGemsDiscountPercent(80, "gems80"), 0);
  EXPECT_EQ(stock->GetGemsFreeDiscountPercent(500, "gems500"), 24);
  EXPECT_THROW(stock->GetGemsDiscountPercent(80, "unknown"), core::Error);
  // 120 gems usually buy 120 * 20 = 2400 coins, which is 9% less than 2640.
  EXPECT_EQ(stock->GetCoinsDiscountPercent(2640, 120), 9);
}

TEST_F(ShopStockTest, CoinsCostWhatTheCheapestLargeEnoughPackAsks) {
  Update(R"({"goldPacks": {"Tour1": [)" + CoinPack("a", 10, 500) + R"(], "Tour2": [)" +
         CoinPack("b", 10, 1000) + "," + CoinPack("c", 25, 3000) + "," + CoinPack("d", 5, 200) + "]}}");
  EXPECT_EQ(stock->CoinsPerGem, 40);  // the fewest coins per gem among the last tour's packs
  // Pack d holds only 200 coins, too few for 250. Pack b gives 100 coins per gem, so the cost is
  // 2.5 gems, rounded down.
  EXPECT_EQ(stock->GetSoftCurrencyCost("Tour2", 250), 2);
  // Only pack c is large enough. It gives 120 coins per gem, and 2000 / 120 = 16.7 is rounded
  // down.
  EXPECT_EQ(stock->GetSoftCurrencyCost("Tour2", 2000), 16);
  // With no pack that large, or no packs for the tour as in the next line, the amount comes back
  // unchanged.
  EXPECT_EQ(stock->GetSoftCurrencyCost("Tour2", 5000), 5000);
  EXPECT_EQ(stock->GetSoftCurrencyCost("Tour3", 70), 70);
}

TEST_F(ShopStockTest, OffersStayAsTheyCameFirst) {
  ownedSkin = "b";
  Update(R"({"segmentedPacks": [)" + RemoteOffer("1", R"(, "purchaseCount": 2)", R"("offerValue": 3)") + "," +
         RemoteOffer("2") + "]}");
  const auto first = stock->RemoteOffers[0];
  EXPECT_EQ(first->Reward().Skins, std::vector<std::string>{"a"});
  ownedSkin = "a";
  Update(R"({"segmentedPacks": [)" + RemoteOffer("1", R"(, "purchaseCount": 1)", R"("offerValue": 9)") +
         "]}");
  // The same offer object lives on through updates: a lower purchase count and new metadata are
  // ignored, and a higher count is taken over below.
  EXPECT_EQ(first->PurchaseCount, 2);
  EXPECT_EQ(first->Metadata.Value, 3);
  // Skin "b" went at the first update and stays away although it no longer counts as owned. Now
  // "a" has gone too.
  EXPECT_TRUE(first->Reward().Skins.empty());
  Update(R"({"segmentedPacks": [)" + RemoteOffer("1", R"(, "purchaseCount": 3)") + "]}");
  EXPECT_EQ(first->PurchaseCount, 3);
  EXPECT_EQ(stock->RemoteOffers.size(), 2);
  // Offer 2 wasn't sent again, so its skin "a" is still there to strip. The second call finds
  // nothing left to change.
  EXPECT_TRUE(stock->StripPlayerSkins());
  EXPECT_FALSE(stock->StripPlayerSkins());
}

// Offers may end more than 68 years apart, which is more seconds than 32 bits can hold.
TEST_F(ShopStockTest, ImportantOffersComeFirstThenThoseThatEndSoon) {
  const auto until = [](const char* year) {
    return R"(, "validUntil": ")" + std::string(year) + R"(-01-01T00:00:00Z")";
  };
  Update(R"({"segmentedPacks": [)" + RemoteOffer("a", until("2150")) + "," + RemoteOffer("b", until("2090")) +
         "," + RemoteOffer("c", until("2024")) + "," + RemoteOffer("d", until("2150"), R"("priority": 1)") +
         "," + RemoteOffer("e", until("2024")) + "]}");
  // The one with a priority leads, then the earliest end. "c" and "e" end together and keep the
  // order in which they were sent.
  EXPECT_EQ(Order(stock->RemoteOffers), "dceba");
  stock->AddCharacterUnlockedPacks(json::Parse(R"({"characterUnlockedPack": )" +
                                               RemoteOffer("f", until("2025"), R"("priority": 2)") + "}"));
  EXPECT_EQ(Order(stock->RemoteOffers), "fdceba");
}

TEST_F(ShopStockTest, RecommendedPacksGoWhenTheyAreNoLongerSent) {
  // Drops the pack's opening brace so that validUntil joins the same object, which the pack's own
  // last brace closes.
  const std::string upsell =
      R"({"gemUpsellPack": {"validUntil": "2030-01-01T00:00:00Z", )" + GemPack("gems80", 80).substr(1) + "}";
  Update(upsell);
  ASSERT_TRUE(stock->GemUpsell);
  // A pack that can't be read leaves the former one in place. Only an answer without the section
  // removes it.
  Update(R"({"gemUpsellPack": {"packInfo": {}}})");
  EXPECT_TRUE(stock->GemUpsell);
  Update("{}");
  EXPECT_FALSE(stock->GemUpsell);

  const std::string skin = Pack("look", "", R"("skins": ["look"])");
  // "gone" is selected but isn't among the skin packs, so it is passed over.
  Update(R"({"skinPacks": [)" + skin + R"(], "shopSkinsPacks": ["gone", "look"]})");
  EXPECT_EQ(stock->SelectedSkins.size(), 1);
}

}  // namespace
}  // namespace metagame
