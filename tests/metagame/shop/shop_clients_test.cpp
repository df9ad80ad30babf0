#include "backend/wallet.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "metagame/model/shop/player_store_deal.h"
#include "metagame/online_player.h"
#include "metagame/shop/metagame_string_trade_client.h"
#include "metagame/shop/metagame_token_client.h"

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

struct FakeTrade final : IMetagameCardTradeCache, IPlayerInventoryCache, IMetagamePlayerCache {
  std::string log, item = "string", text;
  std::vector<PlayerMaxedCardTradeOption> TradeOptions() const override { return {{"1", "shoes", 5}}; }
  int32_t TradeCost() const override { return 20; }
  const std::string& PlayerItemId() const override { return item; }
  int32_t PlayerItemQuantity() const override { return 6; }
  void SetInTradeProcess(bool value) override { log += value ? "open " : "closed "; }
  void UpdateCache(const json::Value&) override { log += "updated "; }
  void UnlockTrade() override { log += "unlocked "; }
  void ClaimTrade() override { log += "claimed "; }
  void AddItemAmount(const std::string& id, int32_t quantity) override {
    log += id + std::to_string(quantity) + " ";
  }
  const PlayerItemInfo* GetPlayerItemInfo(const std::string&) const override { return nullptr; }
  void EarnItem(const std::string& id, int32_t quantity, int32_t) override { AddItemAmount(id, quantity); }
  bool EarnSkin(const std::string&) override { return false; }
  void HoldItemUnlockedEvents() override {}
  void ReleaseItemUnlockedEvents() override {}
  const std::string& PublicId() const override { return text; }
  const std::string& Name() const override { return text; }
  const std::string& ProviderUserPicUrl() const override { return text; }
  int32_t Trophies() const override { return 0; }
  int32_t TotalMatches() const override { return 0; }
  void AddTrophies(int32_t) override {}
  void AddSoftCurrency(int32_t) override {}
  void AddHardCurrency(int32_t) override {}
  void RemoveHardCurrency(int32_t value) override { log += "gems-" + std::to_string(value) + " "; }
};

class StringTradeTest : public OnlineTest {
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

TEST_F(StringTradeTest, TradesShowBeforeTheirAnswerComes) {
  StartBackend();
  OnlinePlayer player(*backend);
  const auto trade = std::make_shared<FakeTrade>();
  MetagameStringTradeClient client(player.lanes, trade, trade, trade);
  const auto prepared = client.PreparePlayerStringTrade();
  EXPECT_TRUE(client.WaitingForRefresh());
  Wait(prepared);
  EXPECT_FALSE(client.WaitingForRefresh());
  Wait(client.OpenPlayerStringTradeBag());
  EXPECT_EQ(trade->log, "updated open updated ");

  trade->log.clear();
  const auto confirmed = client.ConfirmPlayerStringTradeOption("string", "1");
  EXPECT_EQ(trade->log, "claimed string-6 shoes5 ");
  EXPECT_EQ(MessageOf(confirmed), "");
  EXPECT_EQ(trade->log, "claimed string-6 shoes5 closed updated ");
  trade->log.clear();
  const auto refreshed = client.BuyRefreshPlayerStringTrade();
  EXPECT_EQ(trade->log, "gems-20 unlocked ");
  Wait(refreshed);

  core::ReplaceFile(core::Folders::Data() / "backend/controls.json", R"({"answers":{
      "metagame.stringTradeHandler.preparePlayerStringTrade":{"code":"DOZ-503","msg":"later"},
      "metagame.stringTradeHandler.confirmPlayerStringTradeOption":{"code":"DOZ-404","msg":"gone"}}})");
  trade->log.clear();
  logging::Capture log;
  EXPECT_EQ(MessageOf(client.PreparePlayerStringTrade().WithoutValue()), "DOZ-503 later");
  EXPECT_FALSE(client.WaitingForRefresh());
  EXPECT_EQ(MessageOf(client.ConfirmPlayerStringTradeOption("string", "unknown")), "DOZ-404 gone");
  EXPECT_EQ(trade->log, "claimed string-6 closed ");
}

class TokensTest : public OnlineTest {};

TEST_F(TokensTest, TheBackEndKnowsThePlayersTokens) {
  StartBackend();
  OnlinePlayer player(*backend);
  backend::Wallet(*player.account).Add("gacha_academy", 12);
  const auto tokens = core::Make<PlayerTokensCache>(std::make_shared<MetagameTokenClient>(player.lanes));
  tokens->AddTokenReward({{"old", 3}});
  Wait(tokens->UpdateData());
  EXPECT_EQ(tokens->GetAmountOf("gacha_academy"), 12);
  EXPECT_EQ(tokens->GetAmountOf("old"), 0);

  core::ReplaceFile(core::Folders::Data() / "backend/controls.json", R"({"answers":{
      "metagame.playerTokensHandler.getPlayerTokens":{"code":"DOZ-503","msg":"later"}}})");
  logging::Capture log;
  const core::Task<> failed = tokens->UpdateData();
  ASSERT_TRUE(Until([&] { return failed.IsEnded(); }));
  EXPECT_TRUE(failed.HasFailed());
  EXPECT_EQ(tokens->GetAmountOf("gacha_academy"), 12);
}

}  // namespace metagame
