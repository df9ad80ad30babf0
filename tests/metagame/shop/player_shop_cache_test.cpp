#include <gtest/gtest.h>

#include "../model/clock_at.h"
#include "engine/core/engine_test.h"
#include "engine/core/log.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/player.h"
#include "metagame/shop/metagame_player_shop_cache.h"

namespace metagame {
namespace {

struct Inventory final : IPlayerInventoryCacheReadonly {
  const PlayerItemInfo* GetPlayerItemInfo(const std::string&) const override { return nullptr; }
  std::set<std::string> skins;
};

std::string Remote(std::string_view id, std::string_view reward, std::string_view metadata = "") {
  return R"({"id": ")" + std::string(id) +
         R"(", "validUntil": "2030-01-01T00:00:00Z", "packInfo": {"packId": "p",
      "buyInfo": {}, "reward": {)" +
         std::string(reward) + R"(}, "metadata": {)" + std::string(metadata) + "}}}";
}

class PlayerShopCacheTest : public core::EngineTest {
 protected:
  PlayerShopCacheTest() {
    const auto configs = MetagameConfigCollection::Offline();
    const auto configuration = std::make_shared<configuration::ReleaseRuntimeConfiguration>();
    player = std::make_shared<MetagamePlayerCache>(
        std::make_shared<Player>("server", "token", "id"), std::make_shared<NullLifetimeEvents>(),
        MetagamePlayerCache::Configs{configs.TourConfig, std::make_shared<MetagamePacksConfig>(), nullptr},
        configuration);
    shop = core::Make<MetagamePlayerShopCache>(MetagamePlayerShopCache::Services{
        .tours = configs.TourConfig,
        .products = configs.ShopConfig,
        .configuration = configuration,
        .player = player,
        .inventory = inventory,
        .tokens = tokens,
        .seen = std::make_shared<LifetimeEvents>(),
        .checks = {.clock = clock,
                   .items = configs.ItemsConfig,
                   .isOwnedSkin = [this](const std::string& id) { return inventory->skins.contains(id); },
                   .isTicketOnSale = [](const std::string& kind) { return kind != "closed"; }}});
    observer = shop->AddCacheObserverCallback([this](const auto&) { ++notifications; }, true);
    player->UpdateCache(json::Parse(R"({"softCurrency": 200, "hardCurrency": 100, "numberOfWins": 1})"));
  }
  void Refresh(const std::string& store) { shop->RefreshCache(json::Parse(store)); }
  static std::string Ids(const MetagamePlayerShopCache::ShownOffers& offers) {
    std::string ids;
    for (const auto& offer : offers) ids += offer->Id;
    return ids;
  }

  std::shared_ptr<ClockAt> clock = std::make_shared<ClockAt>(1'700'000'000);
  std::shared_ptr<Inventory> inventory = std::make_shared<Inventory>();
  std::shared_ptr<PlayerTokensCache> tokens = core::Make<PlayerTokensCache>();
  std::shared_ptr<MetagamePlayerCache> player;
  std::shared_ptr<MetagamePlayerShopCache> shop;
  core::Connection observer;
  int notifications = 0;
  logging::Capture log;
};

TEST_F(PlayerShopCacheTest, GemsMakeUpForMissingCoins) {
  Refresh(R"({"goldPerGem": 20.0})");
  auto paid = shop->Pay({.SoftCurrency = 500}, true);
  EXPECT_EQ(std::pair(paid.SoftCurrency, paid.HardCurrency), std::pair(200, 15));
  EXPECT_EQ(std::pair(player->SoftCurrency(), player->HardCurrency()), std::pair(int64_t{0}, 85));

  tokens->AddTokenReward({{"free_kick", 5}});
  paid = shop->Pay({.HardCurrency = 9, .SoftCurrency = 9, .TokenCurrency = {"free_kick", 2}}, true);
  EXPECT_EQ(std::pair(paid.SoftCurrency, paid.HardCurrency), std::pair(0, 0));
  EXPECT_EQ(tokens->GetAmountOf("free_kick"), 3);
  EXPECT_EQ(player->HardCurrency(), 85);

  player->UpdateCache(json::Parse(R"({"softCurrency": 600})"));
  paid = shop->Pay({.HardCurrency = 5, .SoftCurrency = 500}, true);
  EXPECT_EQ(std::pair(paid.SoftCurrency, paid.HardCurrency), std::pair(500, 5));
}

// Contains one offer for each reason to hide it.
TEST_F(PlayerShopCacheTest, PlayersSeeOnlyOffersThatAreGoodForThem) {
  inventory->skins = {"owned"};
  Refresh(R"({"segmentedPacks": [)" + Remote("a", R"("softCurrency": 5)") + "," +
          Remote("b", R"("items": {"unheard of": 1})") + "," + Remote("c", R"("skins": ["owned"])") + "," +
          Remote("d", R"("softCurrency": 5, "skins": ["owned"])") + "," +
          Remote("e", R"("tickets": {"closed": 1})") + "," + Remote("f", R"("tickets": {"open": 1})") + "]}");
  EXPECT_EQ(Ids(shop->RemoteOffers()), "adf");
  EXPECT_EQ(shop->UnknownRewardItems(), std::set<std::string>{"unheard of"});
  clock->now = 1893456000;
  EXPECT_EQ(Ids(shop->RemoteOffers()), "");
  EXPECT_TRUE(shop->UnknownRewardItems().empty());
  clock->now -= 1;
  player->UpdateCache(json::Parse(R"({"numberOfWins": 0})"));
  EXPECT_EQ(Ids(shop->RemoteOffers()), "");
}

TEST_F(PlayerShopCacheTest, OffersAreNewUntilTheyHaveBeenSeenWhereTheyAppear) {
  Refresh(R"({"segmentedPacks": [)" + Remote("a", R"("softCurrency": 5)") + "," +
          Remote("b", R"("softCurrency": 5)", R"("storeTab": "seasonal", "hooks": [{"type": "Store"}])") +
          "," + Remote("c", R"("softCurrency": 5)", R"("hooks": [{"type": "Intrusive"}])") +
          R"(], "specialPacks": [)" + Remote("", R"("softCurrency": 5)") + "]}");
  EXPECT_EQ(Ids(shop->AvailableOffersWithHook(HookType::Store, ShopTabType::Default)), "pa");
  EXPECT_EQ(Ids(shop->AvailableOffersWithHook(HookType::Store, ShopTabType::Seasonal)), "b");
  EXPECT_EQ(Ids(shop->AvailableOffersWithHook(HookType::Intrusive, ShopTabType::Default)), "pc");

  shop->SeenShopOffers(ShopTabType::Default);
  EXPECT_TRUE(shop->HasSeenAllShopOffers(ShopTabType::Default));
  EXPECT_FALSE(shop->HasSeenAllShopOffers(ShopTabType::Seasonal));
  EXPECT_FALSE(shop->HasSeenAllIntrusiveOfferPopups());
  shop->SeenAllIntrusiveOfferPopups();
  EXPECT_TRUE(shop->HasSeenAllIntrusiveOfferPopups());
  shop->PiggyBankContextualOffer = {"sku", 2};
  EXPECT_TRUE(shop->ShouldDisplayPiggyBankContextualOffer(2));
  EXPECT_FALSE(shop->HasSeenAllIntrusiveOfferPopups());
  shop->MarkPiggyBankOfferSeen(2);
  shop->PiggyBankContextualOffer = {"sku", 2};
  EXPECT_FALSE(shop->ShouldDisplayPiggyBankContextualOffer(2));
}

TEST_F(PlayerShopCacheTest, ObserversHearOnceOfWhatChanged) {
  Refresh(R"({"segmentedPacks": [)" + Remote("a", R"("skins": ["x", "y"])") + "]}");
  EXPECT_EQ(notifications, 1);
  inventory->skins = {"x"};
  inventory->NotifyObservers();
  inventory->NotifyObservers();
  EXPECT_EQ(notifications, 2);

  EXPECT_FALSE(shop->AddRemotePack(json::Parse(Remote("a", R"("softCurrency": 5)"))));
  EXPECT_EQ(notifications, 2);
  EXPECT_TRUE(shop->AddRemotePack(json::Parse(Remote("b", R"("softCurrency": 5)"))));
  EXPECT_FALSE(shop->AddRemotePack(json::Parse(Remote("c", R"("items": {"unheard of": 1})"))));
  EXPECT_EQ(notifications, 4);
  EXPECT_EQ(shop->Stock().RemoteOffers.size(), 3);
}

TEST_F(PlayerShopCacheTest, TheShopIsNewEachDay) {
  Refresh(R"({"itemPacksValidUntil": "2023-11-15T00:00:00Z"})");
  EXPECT_FALSE(shop->HasSeenShop());
  shop->SeenShop();
  EXPECT_TRUE(shop->HasSeenShop());
  clock->now = 1700006400 - 3;
  EXPECT_EQ(shop->TimeLeft(), 3);
  clock->now += 4;
  EXPECT_TRUE(shop->Expired());
  EXPECT_EQ(shop->TimeLeft(), 0);
  Refresh(R"({"itemPacksValidUntil": "2023-11-16T00:00:00Z"})");
  EXPECT_FALSE(shop->Expired());
  EXPECT_FALSE(shop->HasSeenShop());
}

TEST_F(PlayerShopCacheTest, DealsCountTheirPurchases) {
  const auto deal = [](std::string_view id, int price, std::string_view more) {
    return R"({"packInfo": {"packId": ")" + std::string(id) + R"(", "buyInfo": {"hardCurrency": )" +
           std::to_string(price) + R"(}, "reward": {}, "purchaseCountLimit": 1)" + std::string(more) + "}}";
  };
  EXPECT_EQ(shop->FreeGift().PackId, "");
  Refresh(R"({"itemPacks": [)" + deal("ad", 0, R"(, "metadata": {"isAdPack": true})") + "," +
          deal("gift", 0, "") + "," + deal("late", 5, R"(, "minTour": "Tour3")") + "]}");
  EXPECT_EQ(shop->FreeGift().PackId, "gift");
  EXPECT_EQ(shop->DailyAdPack().PackId, "ad");
  EXPECT_EQ(shop->UnlockedShopItems().size(), 2);
  EXPECT_TRUE(shop->HasPendingGift());
  shop->UpdateBoughtStoreItem("gift");
  shop->UpdateBoughtStoreItem("ad");
  EXPECT_FALSE(shop->HasPendingGift());
  EXPECT_THROW(shop->UpdateBoughtStoreItem("unknown"), core::Error);
}

TEST_F(PlayerShopCacheTest, PacksAreFoundByWhatTheyHold) {
  const auto pack = [](std::string_view id, int price, std::string_view reward, std::string_view more = "") {
    return R"({"packInfo": {"packId": ")" + std::string(id) + R"(", "buyInfo": {"hardCurrency": )" +
           std::to_string(price) + R"(, "productSku": "sku-)" + std::string(id) + R"("}, "reward": {)" +
           std::string(reward) + "}" + std::string(more) + "}}";
  };
  const std::string tour = player->HighestUnlockedTour().TourId;
  const auto plus = [&](std::string_view id, int base) {
    return pack(id, 1, "",
                R"(, "name": ")" + std::string(id) + R"(", "metadata": {"baseOfferValue": )" +
                    std::to_string(base) + "}");
  };
  Refresh(R"({"consumablePacks": [)" + pack("ten", 20, R"("items": {"string": 10})") + "," +
          pack("one", 3, R"("items": {"string": 1, "other": 1})") + "," +
          pack("other", 1, R"("items": {"other": 1, "string": 1})") + R"(], "goldPacks": {")" + tour +
          R"(": [)" + pack("400", 1, R"("softCurrency": 400)") + "," +
          pack("600", 1, R"("softCurrency": 600)") + R"(]}, "gemPlusPromotionPacks": [)" +
          plus("500 High", 500) + "," + plus("500 LOW", 500) + "," + plus("100 low", 100) + "," +
          plus("900 low", 900) + "]}");
  const auto ids = [](const MetagamePlayerShopCache::Packs& packs) {
    std::string ids;
    for (const auto& pack : packs) ids += pack->Id + ",";
    return ids;
  };
  EXPECT_EQ(ids(shop->GetConsumablePacks("string")), "one,ten,");
  EXPECT_EQ(shop->GetCoinsPackIdClosestTo(500)->Id, "600");
  EXPECT_EQ(shop->GetCoinsPackIdClosestTo(499)->Id, "400");
  EXPECT_FALSE(shop->GetGemsPackIdClosestTo(5));
  EXPECT_EQ(ids(shop->SelectGemsPlusPromotionOffers(101)), "500 LOW,500 High,");
  EXPECT_EQ(ids(shop->SelectGemsPlusPromotionOffers(5000)), "900 low,");
  EXPECT_EQ(shop->GetSku("100 low"), "sku-100 low");
  EXPECT_EQ(shop->GetSku("400"), "");  // not sold for money
}

}  // namespace
}  // namespace metagame
