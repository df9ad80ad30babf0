#include "backend/wallet.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "foundation/time/clock.h"
#include "metagame/fake_caches.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/shop/player_store_deal.h"
#include "metagame/model/shop/shop_stock.h"
#include "metagame/online_player.h"
#include "metagame/shop/metagame_redeem_code_client.h"
#include "metagame/shop/metagame_token_client.h"
#include "metagame/shop/vip_status.h"

namespace metagame {

TEST(PlayerStoreDealTest, PricesFollowWhatWasBought) {
  PlayerStoreDeal deal{.Cost = 1,
                       .PurchaseInitialPrice = 10,
                       .PriceDelta = 5,
                       .PurchaseLimit = 3,
                       .LockedMultiplier = 3,
                       .PurchaseCount = 2};
  EXPECT_EQ(deal.ItemCost(true), 20);
  EXPECT_EQ(deal.ItemCost(false), 30);
  EXPECT_TRUE(deal.IsAvailable());
  EXPECT_FALSE(deal.UpdateBoughtItem().IsAvailable());

  PlayerStoreDeal bulk{.Cost = 1,
                       .PurchaseInitialPrice = 10,
                       .PurchaseLimit = 12,
                       .IsBulkPack = true,
                       .BulkAmount = 10,
                       .BulkLockedPrice = 99,
                       .BulkUnlockedPrice = 66};
  EXPECT_EQ(bulk.ItemCost(false), 99);
  EXPECT_EQ(bulk.Quantity(), 10);
  EXPECT_EQ(bulk.RemainingPurchases(), -1);
  EXPECT_EQ(bulk.UpdateBoughtItem().PurchaseCount, 10);
  EXPECT_EQ(bulk.Quantity(), 1);
  EXPECT_EQ(bulk.ItemCost(true), 10);
  EXPECT_EQ((PlayerStoreDeal{.PurchaseInitialPrice = 10}).ItemCost(false), 0);  // a gift
}

class ShopClientTest : public OnlineTest {
 protected:
  std::string MessageOf(const core::Task<>& task) {
    EXPECT_TRUE(Until([&] { return task.IsEnded(); }));
    try {
      task.Get();
    } catch (const net::MetagameClientResponseException& error) {
      return error.Code() + " " + error.Response.Msg;
    }
    return "";
  }
};

class TokensTest : public OnlineTest {};

TEST_F(TokensTest, TheBackEndKnowsThePlayersTokens) {
  StartBackend();
  OnlinePlayer player(*backend);
  backend::Wallet(*player.account).Add("gacha_academy", 12);
  const auto tokens = core::Make<PlayerTokensCache>(std::make_shared<MetagameTokenClient>(player.lanes));
  tokens->AddTokenReward({{"old", 3}});
  Wait(tokens->UpdateData());  // the academy has just opened and gives three tokens
  EXPECT_EQ(tokens->GetAmountOf("gacha_academy"), 15);
  EXPECT_EQ(tokens->GetAmountOf("old"), 0);

  core::ReplaceFile(core::Folders::Data() / "backend/controls.json", R"({"answers":{
      "metagame.playerTokensHandler.getPlayerTokens":{"code":"DOZ-503","msg":"later"}}})");
  logging::Capture log;
  const core::Task<> failed = tokens->UpdateData();
  ASSERT_TRUE(Until([&] { return failed.IsEnded(); }));
  EXPECT_TRUE(failed.HasFailed());
  EXPECT_EQ(tokens->GetAmountOf("gacha_academy"), 15);
}

class ShopRoutesTest : public ShopClientTest {};

TEST_F(ShopRoutesTest, EachCodeBringsItsPrizeOnce) {
  CopyContent();
  ChangeDocument("redemption_codes", [](json::Value& codes) {
    codes.Set("OVER", json::Object({{"softCurrency", 200}, {"until", "2020-05-01T00:00:00Z"}}));
    codes.Set("7b1f6c1e-0d9a-4f0b-9a53-2f4c8f1f6a10", json::Object({{"hardCurrency", 5}}));
  });
  StartBackend();
  OnlinePlayer player(*backend);
  const auto cache = std::make_shared<FakePlayer>();
  MetagameRedeemCodeClient client(player.lanes, cache);
  std::string told;
  const auto redeem = [&](const char* code) {
    return MessageOf(client.RedeemCode(code, [&](int32_t coins, int32_t gems) {
      told = std::to_string(coins) + " " + std::to_string(gems);
    }));
  };
  const backend::Wallet wallet(*player.account);
  const int64_t coins = wallet.Balance("softCurrency");
  EXPECT_EQ(redeem("WELCOME"), "");
  EXPECT_EQ(told, "500 10");
  EXPECT_EQ(wallet.Balance("softCurrency"), coins + 500);
  logging::Capture log;
  told = "";
  EXPECT_TRUE(redeem("WELCOME").starts_with("DOZ-427"));
  EXPECT_TRUE(redeem("UNKNOWN").starts_with("DOZ-404"));
  EXPECT_TRUE(redeem("OVER").starts_with("DOZ-403"));
  EXPECT_EQ(told, "");
  EXPECT_EQ(wallet.Balance("softCurrency"), coins + 500);
  EXPECT_EQ(redeem("7B1F6C1E-0D9A-4F0B-9A53-2F4C8F1F6A10"), "");  // lower and upper case are the same code
  EXPECT_EQ(told, "0 5");
}

TEST_F(ShopRoutesTest, OnlyVipsSwitchTheirDecorations) {
  StartBackend();
  OnlinePlayer player(*backend);
  MetagameVipStatusClient client(player.lanes);
  MetagameVIPStatusCache cache;
  {
    logging::Capture log;
    EXPECT_TRUE(MessageOf(client.SetVisualsEnabled(true)).starts_with("DOZ-403"));
  }
  player.account->data.Set("vip", json::Object({{"enabled", false}, {"isVIP", true}}));
  EXPECT_EQ(MessageOf(client.SetVisualsEnabled(true)), "");
  cache.UpdateCache(Wait(client.GetVisualsEnabled()));
  EXPECT_TRUE(cache.VIPStatus().VisualsEnabled);
  EXPECT_THROW(cache.UpdateCache(json::Object({{"enabled", false}})), core::Error);
  EXPECT_TRUE(cache.VIPStatus().IsVip);
}

TEST_F(ShopRoutesTest, TheShippedStoreIsReadWithoutAMistake) {
  StartBackend();
  OnlinePlayer player(*backend);
  const auto configs = MetagameConfigCollection::Offline();
  ShopStock stock({.tours = configs.TourConfig,
                   .products = configs.ShopConfig,
                   .clock = std::make_shared<foundation::SystemClock>(),
                   .isOwnedSkin = [](const std::string&) { return false; }});
  logging::Capture log;
  stock.Update(Wait(player.lanes->RequestAsync("metagame.gemStoreHandler.getPlayerStore")));
  EXPECT_TRUE(log.Lines().empty()) << log.Lines().front();
  EXPECT_EQ(stock.ExpirationTime % 86400, 0);
  EXPECT_EQ(stock.GetGemsDiscountPercent(500, stock.Gems.at("gems500")->BuyInfo.Sku), 19);
  EXPECT_EQ(stock.GetCoinsDiscountPercent(2640, 120), 9);
  for (const PlayerStoreDeal& deal : stock.Items)
    for (const auto& [id, quantity] : deal.Reward->Items) EXPECT_TRUE(configs.ItemsConfig->HasItem(id)) << id;
  for (const TourConfig& tour : configs.TourConfig->GetTours(true))
    EXPECT_TRUE(tour.IsPractice || stock.Coins.contains(tour.TourId)) << tour.TourId;
}

}  // namespace metagame
