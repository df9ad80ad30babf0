#include "backend/shop/piggy_banks.h"
#include "backend/wallet.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "foundation/device/native_popups.h"
#include "foundation/tasks/engine_main_thread_dispatcher.h"
#include "metagame/fake_caches.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/lost_answer.h"
#include "metagame/model/events/wheel_prize.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/minigames/free_kick.h"
#include "metagame/online_player.h"
#include "metagame/player/player.h"
#include "metagame/progress/metagame_season_cache.h"
#include "metagame/real_claimer.h"
#include "metagame/shop/metagame_contextual_offers_client.h"
#include "metagame/shop/metagame_purchase_broker.h"
#include "metagame/shop/metagame_shop_client.h"
#include "metagame/shop/metagame_token_client.h"
#include "metagame/shop/one_time_offer_cache.h"
#include "metagame/shop/piggy_bank.h"
#include "metagame/shop/premium.h"
#include "metagame/shop/rolling_offer.h"

namespace metagame {
namespace {

// Presses `button` in each popup.
struct Buyer : foundation::INativePopupHandler {
  void Show(const std::string&, const std::string&, std::vector<std::string>,
            std::function<void(int32_t)> onClosed) override {
    ++asked;
    onClosed(button);
  }
  int32_t button = 0, asked = 0;
};

// The caches of a client that has just logged in.
struct Caches {
  explicit Caches(const OnlinePlayer& online) : queue(online.lanes) {
    player = std::make_shared<MetagamePlayerCache>(
        std::make_shared<Player>("server", online.accessToken, online.id),
        std::make_shared<NullLifetimeEvents>(),
        MetagamePlayerCache::Configs{configs.TourConfig, configs.PacksConfig, nullptr}, configuration);
    shop = core::Make<MetagamePlayerShopCache>(MetagamePlayerShopCache::Services{
        .tours = configs.TourConfig,
        .products = configs.ShopConfig,
        .configuration = configuration,
        .player = player,
        .inventory = inventory,
        .tokens = tokens,
        .seen = std::make_shared<LifetimeEvents>(),
        .checks = {.clock = std::make_shared<foundation::SystemClock>(),
                   .items = configs.ItemsConfig,
                   .isOwnedSkin = [this](const std::string& id) { return inventory->HasSkin(id); }}});
    const auto clock = std::make_shared<foundation::SystemClock>();
    const auto seen = std::make_shared<LifetimeEvents>();
    const auto all = std::make_shared<MetagameCacheCollection>();
    all->PlayerCache = player;
    all->PlayerShopCache = shop;
    all->PlayerInventoryCache = inventory;
    all->PlayerBoosterInventoryCache = boosters;
    all->PlayerTokensCache = tokens;
    all->BagCache = std::make_shared<MetagameBagCache>(configs.BagsConfig, configuration, clock);
    all->OneTimeOfferCache = oneTimeOffer;
    all->RollingOfferCache = std::make_shared<MetagameRollingOfferCache>(OfferChecks{.clock = clock}, seen);
    all->PremiumCache = premium;
    bank = core::Make<MetagamePiggyBankCache>(MetagamePiggyBankCache::Services{
        clock, configs.PiggyBankConfig, configs.TourConfig, player, configuration, seen});
    all->PiggyBankCache = bank;
    all->SeasonCache = std::make_shared<MetagameSeasonCache>(MetagameSeasonCache::Services{
        clock, seen, player, premium, configs.RewardTrackConfig, configuration});
    rewarder = MakeRewarder(*all, configs, configuration);
    client = std::make_shared<MetagameShopClient>(MetagameShopClient::Services{
        .queue = queue, .caches = all, .rewards = std::make_shared<RewardClaimer>(rewarder), .store = store});
    std::vector<foundation::StoreProduct> products;
    for (const auto& [sku, product] : configs.ShopConfig->Skus())
      products.push_back({sku, product.LocalizedPrice});
    store->SetProducts(products);
    shop->AddPendingOrders(store->UndeliveredOrders("game"));
  }

  core::Task<> Load() {
    const json::Value answer = co_await queue->RequestAsync("metagame.playerHandler.getPlayer");
    player->UpdateCache(answer["player"]);
    inventory->UpdateCache(answer["player"]["inventory"]);
    boosters->UpdateCache(answer["player"]["inventory"]);
    co_await tokens->UpdateData();
    shop->RefreshCache(co_await client->UpdateShop());
  }

  // Buys a bag as screens do: its prizes belong to the player once they have seen them.
  core::Task<> BuyBag(std::string packId) {
    const MetagameBagPrize prize = co_await client->BuyBagPackWithId(packId);
    rewarder->ClaimRewards(prize.RewardContent);
    const json::Value wish = json::Object({{"openingChestId", prize.Id}});
    co_await queue->RequestAsync("metagame.chestHandler.applyOpeningChestRewards", wish);
  }

  std::map<std::string, int64_t> Balances() const {
    std::map<std::string, int64_t> balances{{"coins", player->SoftCurrency()},
                                            {"gems", player->HardCurrency()}};
    for (const auto& [id, card] : inventory->Inventory()) balances[id] = card->CopiesOwned;
    for (const auto& [id, booster] : boosters->PlayerBoosters())
      if (booster.Quantity) balances[id] = booster.Quantity;
    for (const PlayerToken& token : tokens->GetTokens())
      if (token.Amount) balances[token.Kind] = token.Amount;
    return balances;
  }

  const std::shared_ptr<net::IMetagameClientQueue> queue;
  const MetagameConfigCollection configs = MetagameConfigCollection::Offline();
  const std::shared_ptr<configuration::IRuntimeConfiguration> configuration =
      std::make_shared<configuration::ReleaseRuntimeConfiguration>();
  const std::shared_ptr<Buyer> buyer = std::make_shared<Buyer>();
  const std::shared_ptr<foundation::IStore> store = std::make_shared<foundation::TestStore>(buyer);
  const std::shared_ptr<PlayerInventoryCache> inventory =
      std::make_shared<PlayerInventoryCache>(configs, std::make_shared<FakePremium>(false), configuration);
  const std::shared_ptr<PlayerBoosterInventoryCache> boosters =
      std::make_shared<PlayerBoosterInventoryCache>(configs.BoostersConfig, configs.ItemsConfig);
  const std::shared_ptr<PlayerTokensCache> tokens =
      core::Make<PlayerTokensCache>(std::make_shared<MetagameTokenClient>(queue));
  const std::shared_ptr<MetagamePremiumCache> premium = std::make_shared<MetagamePremiumCache>(
      std::make_shared<foundation::SystemClock>(), configs.PremiumConfig, configuration);
  const std::shared_ptr<MetagameOneTimeOfferCache> oneTimeOffer =
      std::make_shared<MetagameOneTimeOfferCache>(std::make_shared<foundation::SystemClock>());
  std::shared_ptr<MetagamePlayerCache> player;
  std::shared_ptr<MetagamePlayerShopCache> shop;
  std::shared_ptr<MetagamePiggyBankCache> bank;
  std::shared_ptr<const PlayerRewarder> rewarder;
  std::shared_ptr<MetagameShopClient> client;
};

class ShopPurchasesTest : public OnlineTest {
 protected:
  ShopPurchasesTest() {
    foundation::EngineMainThreadDispatcher::Initialize();
    CopyContent();
    StartBackend();
    online.emplace(*backend);
    backend::Wallet(*online->account).Add("hardCurrency", 100'000);
    caches.emplace(*online);
    Wait(caches->Load());
  }

  std::optional<OnlinePlayer> online;
  std::optional<Caches> caches;
  int matches = 0;
};

TEST_F(ShopPurchasesTest, BalancesAreTheSameAfterTheNextLogin) {
  // Energy drinks are sold from the second tour on.
  backend::Wallet(*online->account).Add("maxTrophies", 100);
  Wait(caches->Load());
  core::SeededRandom random(7);
  const auto any = [&](const auto& list) {
    return std::next(std::begin(list), random.Next() % std::size(list));
  };
  MetagameShopClient& client = *caches->client;
  const ShopStock& stock = caches->shop->Stock();
  const auto card = [&] { return any(caches->inventory->Inventory())->first; };
  const std::function<core::Task<>()> purchases[] = {
      [&] { return client.BuyCoinsPackWithId(any(caches->shop->ShopCoins())->first); },
      [&] { return caches->BuyBag(any(caches->shop->ShopBags())->first); },
      [&] { return client.BuyConsumableWithId(any(stock.Consumables)->first); },
      [&] { return client.BuyBoosterWithId(any(stock.Boosters)->first); },
      [&] { return client.BuyHardCurrencyTicketPackWithId(any(stock.Tickets)->first); },
      [&] {
        const auto deal = any(stock.Items);
        if (!deal->IsAvailable()) return core::Task<>::Completed();
        if (deal->IsGift()) {  // gifts are for players who have watched a video
          Wait(online->queue->RequestAsync(
              "metagame.gameAdsHandler.videoWatched",
              json::Object({{"adsPlacementType", "dailyPackVideoAds"}, {"adsImpressionId", deal->PackId}})));
          return client.BuyGiftPackWithId(deal->PackId).WithoutValue();
        }
        return client.BuyCardWithId(deal->PackId);
      },
      [&] { return client.ConvertGemsToPayCoins(static_cast<int32_t>(random.Next() % 3000)); },
      [&] {
        const std::string id = card();
        const PlayerItemInfo& owned = *caches->inventory->GetPlayerItemInfo(id);
        const MetagameItemInfo& info = caches->configs.ItemsConfig->GetItemConfig(id).MetagameInfo;
        const int32_t missing = GetMissingCopies(info, owned.Level, owned.CopiesOwned);
        const int32_t gems = stock.MissingCards.GetTotalMissingCardsGemCostByRarity(missing, info.Rarity);
        if (gems == 0) return core::Task<>::Completed();
        return client.BuyMissingCardsWithGems(id, missing, gems);
      }};
  std::vector<core::Task<>> open;
  for (int i = 0; i < 200; ++i) {
    open.push_back((*any(purchases))());
    if (i % 3 == 0)  // waits only now and then, so that purchases overlap
      for (const auto& purchase : std::exchange(open, {})) Wait(purchase);
  }
  for (const auto& purchase : open) Wait(purchase);

  Caches next(*online);
  Wait(next.Load());
  EXPECT_EQ(caches->Balances(), next.Balances());
  EXPECT_LT(next.player->HardCurrency(), 100'000);
  for (size_t i = 0; i < stock.Items.size(); ++i)
    EXPECT_EQ(stock.Items[i].PurchaseCount, next.shop->Stock().Items[i].PurchaseCount);
}

TEST_F(ShopPurchasesTest, TicketsThatAreBoughtWhileTheyAreCountedStay) {
  const auto& [packId, pack] = *caches->shop->Stock().Tickets.begin();
  const std::string kind = pack->Reward.Tickets.begin()->first;
  const core::Task<> counting = caches->tokens->UpdateData();
  Wait(caches->client->BuyHardCurrencyTicketPackWithId(packId));
  Wait(counting);
  EXPECT_EQ(caches->tokens->GetAmountOf(kind), backend::Wallet(*online->account).Balance(kind));
}

TEST_F(ShopPurchasesTest, DealsGetDearerUntilTheyAreSoldOutAndBeginAnewEachDay) {
  ChangeDocument("store", [](json::Value& store) {
    json::Value deals = json::Array();
    for (json::Value deal : std::as_const(store).At("itemPacks").Items()) {
      json::Value pack = deal["packInfo"];
      if (pack["packId"] == "common") {
        pack.Set("buyInfo", json::Object({{"hardCurrency", 2}}));
        pack.Set("metadata", json::Object({{"initialPurchasePrice", 2}, {"priceDeltaPerPurchase", 1}}));
      }
      deal.Set("packInfo", pack);
      deals.Add(deal);
    }
    store.Set("itemPacks", deals);
  });
  const auto gems = [&] { return caches->player->HardCurrency(); };
  const auto buy = [&](const std::string& deal) {
    const int32_t before = gems();
    Wait(caches->client->BuyCardWithId(deal));
    return before - gems();
  };
  const std::string card = caches->shop->GetStoreItem("common").Goods().ItemReward().Id;
  backend::Services& services = backend->GetServices();
  PackReward owned;
  owned.Items[card] = 1;
  services.Change([&] { return backend::Wallet(*online->account).Grant(services, owned); });
  Wait(caches->Load());
  EXPECT_EQ(buy("common"), 2);
  const core::Task<> refreshing = caches->client->RefreshShop();  // as after a purchase of gems
  EXPECT_EQ(buy("common"), 3);
  Wait(refreshing);
  EXPECT_EQ(buy("common"), 4);

  EXPECT_FALSE(Wait(caches->client->BuyGiftPackWithId("gift")));
  EXPECT_FALSE(caches->shop->HasPendingGift() && caches->shop->FreeGift().IsAvailable());
  logging::Capture log;
  EXPECT_EQ(CodeOf(caches->queue
                       ->RequestOffQueueAsync("metagame.gemStoreHandler.buyPack",
                                              json::Object({{"itemID", "gift"}}))
                       .WithoutValue()),
            "DOZ-403");

  backend->GetServices().clock.Move(caches->shop->TimeLeft() + 1);
  const int64_t until = caches->shop->Stock().ExpirationTime;
  Wait(caches->client->TryRefreshShop());
  EXPECT_EQ(caches->shop->Stock().ExpirationTime, until + 86400);
  EXPECT_TRUE(caches->shop->FreeGift().IsAvailable());
  EXPECT_EQ(caches->shop->GetStoreItem("common").PurchaseCount, 0);
}

TEST_F(ShopPurchasesTest, StringsCostWhatTheDiscountSays) {
  logging::Capture log;
  ChangeDocument("remote_config", [](json::Value& settings) {
    settings.Set(
        "StringProgressiveDiscount",
        json::Object({{"Enabled", true}, {"HardCurrencyByPack", json::Object({{"deep_breath10", 13}})}}));
  });
  Wait(caches->Load());
  const auto before = caches->Balances();
  EXPECT_EQ(caches->shop->Stock().Consumables.at("deep_breath10")->BuyInfo.HardCurrency, 13);
  Wait(caches->client->BuyConsumableWithId("deep_breath10"));
  EXPECT_EQ(caches->Balances().at("gems"), before.at("gems") - 13);
  EXPECT_EQ(backend::Wallet(*online->account).Balance("hardCurrency"), before.at("gems") - 13);

  EXPECT_TRUE(log.Contains("deep_breath30"));
  EXPECT_FALSE(caches->shop->Stock().Consumables.contains("deep_breath30"));
  EXPECT_EQ(CodeOf(caches->queue
                       ->RequestOffQueueAsync("metagame.gemStoreHandler.buyPack",
                                              json::Object({{"itemID", "deep_breath30"}}))
                       .WithoutValue()),
            "DOZ-404");
}

TEST_F(ShopPurchasesTest, WhatCantBeBoughtChangesNothing) {
  logging::Capture log;
  backend::Services& services = backend->GetServices();
  const std::string skin = services.documents.Configs().SkinsConfig->GetConfigs().begin()->first;
  services.Change([&] {
    backend::Wallet wallet(*online->account);
    wallet.Add("hardCurrency", 100'000);
    return wallet.Grant(services, json::Array({json::Object({{"id", skin}, {"quantity", 1}})}));
  });
  const auto wallet = [&] { return json::Write(online->account->data["balances"]); };
  const std::string before = wallet();
  const auto request = [&](const char* method, json::Value wish) {
    return CodeOf(caches->queue->RequestOffQueueAsync("metagame.gemStoreHandler." + std::string(method), wish)
                      .WithoutValue());
  };
  EXPECT_EQ(request("buyPack", json::Object({{"itemID", "nothing"}})), "DOZ-404");
  EXPECT_EQ(request("buyPack", json::Object({{"itemID", "gems80"}})), "DOZ-404");          // sold for money
  EXPECT_EQ(request("buyPack", json::Object({{"itemID", "outfit_" + skin}})), "DOZ-403");  // already owned
  EXPECT_EQ(request("convertGemsToPayCoins", json::Object({{"coins", -5}})), "DOZ-400");
  EXPECT_EQ(request("convertGemsToPayCoins", json::Object({{"coins", 2'000'000'000}})), "DOZ-422");
  EXPECT_EQ(request("buyTemporaryPack", json::Object({{"itemID", "double_defeat"}})), "DOZ-404");
  EXPECT_EQ(CodeOf(MetagamePiggyBankClient(caches->queue, nullptr, nullptr).Open().WithoutValue()),
            "DOZ-403");
  EXPECT_EQ(wallet(), before);
  EXPECT_THROW(caches->client->BuyConsumableWithId("nothing"), core::Error);
}

// Whatever happens between payment and delivery, client and back end must both have the goods exactly once.
TEST_F(ShopPurchasesTest, WhatWasPaidWithMoneyArrivesOnce) {
  constexpr auto sku = "com.orvaneworks.courtfall.gems500";
  const foundation::StoreOrder order{"game", "transaction", sku, "gems500", ""};
  const json::Value claim =
      json::Object({{"transactionId", "transaction"}, {"sku", sku}, {"packId", "gems500"}, {"packType", ""}});
  int32_t gems = caches->player->HardCurrency();
  const auto restart = [&] {
    caches.emplace(*online);
    Wait(caches->Load());
    while (const auto pending = caches->shop->PopPendingOrder())
      Wait(caches->client->ClaimPendingOrder(*pending));
    EXPECT_EQ(caches->player->HardCurrency(), gems);
    EXPECT_EQ(backend::Wallet(*online->account).Balance("hardCurrency"), gems);
    EXPECT_TRUE(caches->store->UndeliveredOrders("game").empty());
  };

  const auto bought = Wait(caches->client->PurchaseSKUAsync(sku, "gems500"));
  EXPECT_EQ(bought.Outcome, foundation::StoreOutcome::Bought);
  EXPECT_EQ(bought.Reward.PackReward.HardCurrency, 500);
  gems += 500;
  EXPECT_EQ(caches->player->HardCurrency(), gems);
  restart();

  Wait(caches->store->Buy(order));  // the program ends before the claim
  gems += 500;
  restart();

  Wait(caches->store->Buy({"game", "other", sku, "gems500", ""}));
  json::Value other = claim;
  other.Set("transactionId", "other");
  Wait(caches->queue->RequestAsync("metagame.gemStoreHandler.claimOrder", other));  // the answer gets lost
  gems += 500;
  logging::Capture log;
  restart();
}

TEST_F(ShopPurchasesTest, WhoLosesTheConnectionWhileBuyingWithGemsPaysOnceAndPlaysOn) {
  const logging::Capture log;
  const auto buying = LoseAnswer<void>(*online, "metagame.gemStoreHandler.buyPack", [&] {
    return caches->client->BuyCoinsPackWithId(caches->shop->ShopCoins().begin()->first);
  });
  ASSERT_TRUE(buying.HasSucceeded());
  Caches next(*online);
  Wait(next.Load());
  EXPECT_EQ(caches->Balances(), next.Balances());
}

TEST_F(ShopPurchasesTest, WhoLosesTheConnectionWhilePayingWithMoneySeesWhatTheyHaveBought) {
  const logging::Capture log;
  const int32_t gems = caches->player->HardCurrency();
  const auto buying = LoseAnswer<MetagameShopClient::StorePurchase>(
      *online, "metagame.gemStoreHandler.claimOrder",
      [&] { return caches->client->PurchaseSKUAsync("com.orvaneworks.courtfall.gems500", "gems500"); });
  ASSERT_TRUE(buying.HasSucceeded());
  EXPECT_EQ(buying.Get().Reward.PackReward.HardCurrency, 500);
  EXPECT_EQ(caches->player->HardCurrency(), gems + 500);
}

TEST_F(ShopPurchasesTest, ABoughtBagIsStillKnownAsBoughtAtTheNextStart) {
  Wait(online->queue->RequestAsync("metagame.gemStoreHandler.buyPack",
                                   json::Object({{"itemID", caches->shop->ShopBags().begin()->first}})));
  const json::Value& waiting = online->account->data["chests"]["pendingChests"];
  EXPECT_EQ(MetagameMatchBag::Read(0, waiting[0]).RewardOrigin, RewardOrigin::Purchase);
}

TEST_F(ShopPurchasesTest, ALateOrderArrivesThoughTheConnectionIsLost) {
  const logging::Capture log;
  bool restarts = false;
  online->lanes->SetAbortCallback([&](const auto&, const auto&) { restarts = true; });
  const int32_t gems = caches->player->HardCurrency();
  const foundation::StoreOrder order{"game", "late", "com.orvaneworks.courtfall.gems500", "gems500", ""};
  Wait(caches->store->Buy(order));
  const auto controls = core::Folders::Data() / "backend/controls.json";
  core::ReplaceFile(
      controls, R"({"answers": {"metagame.gemStoreHandler.claimOrder": {"code": "DOZ-500", "msg": "no"}}})");
  EXPECT_EQ(CodeOf(caches->client->ClaimPendingOrder(order)), "DOZ-500");
  core::ReplaceFile(controls, "{}");

  const auto claimed =
      LoseAnswer<std::optional<ClaimedReward>>(*online, "metagame.gemStoreHandler.claimOrder",
                                               [&] { return caches->client->ClaimPendingOrder(order); });
  ASSERT_TRUE(claimed.HasSucceeded());
  EXPECT_EQ(claimed.Get()->PackReward.HardCurrency, 500);
  EXPECT_EQ(caches->player->HardCurrency(), gems + 500);
  EXPECT_TRUE(caches->store->UndeliveredOrders("game").empty());
  EXPECT_FALSE(restarts);
}

// The answer to the claim was lost. After the next start, the player has everything that was paid for, and
// nothing twice.
TEST_F(ShopPurchasesTest, WhatWasClaimedUnheardIsThereAfterTheNextStart) {
  ChangeDocument("store", [](json::Value& store) {
    store.Set("rollingOffers", json::Parse(R"([{"id": "streak", "end": "<+1d>", "milestones": [
        {"id": "a", "packInfo": {"packId": "gems80",
         "buyInfo": {"productSku": "com.orvaneworks.courtfall.gems80"}, "reward": {"hardCurrency": 80}}},
        {"id": "b", "packInfo": {"packId": "b", "buyInfo": {}, "reward": {"hardCurrency": 5}}}]}])"));
  });
  const foundation::StoreOrder orders[] = {
      {"game", "pass", "com.orvaneworks.courtfall.premium.weekly", "pass_weekly", ""},
      // A step of the rolling offer. The shop also sells the same pack on its own.
      {"game", "step", "com.orvaneworks.courtfall.gems80", "gems80", ""},
      {"game", "goals", "com.orvaneworks.courtfall.freekickpass", "", std::string(FreeKickPassDto::PackType)},
      {"game", "bank", "com.orvaneworks.courtfall.piggybank1", "",
       std::string(MetagamePiggyBankConfig::BagType)},
      {"game", "spin", "com.orvaneworks.courtfall.wheel", "",
       WheelTicketOrder{"daily-premium", "7ad0bd4c-9b6f-4a3f-8d0e-2d1f6a1c9b11", "trace"}.ToPackType()}};
  for (const foundation::StoreOrder& order : orders) {
    Wait(caches->store->Buy(order));
    Wait(caches->queue->RequestAsync("metagame.gemStoreHandler.claimOrder",
                                     json::Object({{"transactionId", order.TransactionId},
                                                   {"sku", order.Sku},
                                                   {"packId", order.PackId},
                                                   {"packType", order.PackType}})));
  }
  const json::Value paid = online->account->data;
  EXPECT_EQ(paid["premium"]["type"], "weekly");
  EXPECT_EQ(paid["purchases"]["rolling/streak"]["a"], 1);
  EXPECT_EQ(paid["piggyBank"]["level"], 2);
  EXPECT_EQ(paid["prizeWheels"]["premium"].Size(), 1u);
  EXPECT_EQ(paid["minigames"]["free_kick"]["pass"]["paidUnlocked"], true);

  logging::Capture log;
  caches.emplace(*online);
  Wait(caches->Load());
  const auto balances = caches->Balances();
  while (const auto pending = caches->shop->PopPendingOrder())
    EXPECT_FALSE(Wait(caches->client->ClaimPendingOrder(*pending)));
  EXPECT_EQ(caches->Balances(), balances);
  EXPECT_TRUE(caches->store->UndeliveredOrders("game").empty());
  for (const char* part :
       {"balances", "premium", "purchases", "piggyBank", "minigames", "inventory", "prizeWheels"})
    EXPECT_EQ(online->account->data[part], paid[part]) << part;
}

TEST_F(ShopPurchasesTest, NobodyGetsWhatIsntPaidFor) {
  using enum foundation::StoreOutcome;
  constexpr auto sku = "com.orvaneworks.courtfall.gems80";
  const int32_t gems = caches->player->HardCurrency();
  const auto buy = [&](const char* product, const char* pack) {
    return caches->client->PurchaseSKUAsync(product, pack);
  };
  caches->buyer->button = 1;
  EXPECT_EQ(Wait(buy(sku, "gems80")).Outcome, Cancelled);
  EXPECT_EQ(Wait(buy("unknown", "gems80")).Outcome, Failed);
  caches->buyer->button = 0;
  logging::Capture log;
  EXPECT_EQ(CodeOf(buy(sku, "gems14000")), "DOZ-403");
  EXPECT_EQ(Wait(buy(sku, "gems80")).Outcome, AlreadyOwned);  // as long as the first order isn't settled
  EXPECT_TRUE(caches->shop->HasPendingOrder());
  EXPECT_EQ(caches->buyer->asked, 2);
  EXPECT_EQ(backend::Wallet(*online->account).Balance("hardCurrency"), gems);
}

TEST_F(ShopPurchasesTest, ThePassRunsForAsLongAsItWasPaid) {
  const auto buy = [&](const char* sku, const char* pack) {
    Wait(caches->client->PurchaseSKUAsync(std::string("com.orvaneworks.courtfall.premium.") + sku, pack));
  };
  const auto hasPass = [&](int days) {
    backend::Services& services = backend->GetServices();
    services.clock.Move(days * 86400);
    const bool has = backend::Wallet(*online->account).HasPremium(services.clock);
    services.clock.Move(-days * 86400);
    return has;
  };
  EXPECT_FALSE(hasPass(0));
  buy("weekly", "pass_weekly");
  EXPECT_TRUE(caches->premium->IsActive());
  EXPECT_TRUE(hasPass(6));
  EXPECT_FALSE(hasPass(8));
  buy("monthly", "pass_monthly");
  EXPECT_TRUE(hasPass(36));
  EXPECT_FALSE(hasPass(38));
}

TEST_F(ShopPurchasesTest, OffersForMoneyAreCountedAndEndAWhileAfterTheyWereFirstSeen) {
  ASSERT_EQ(caches->shop->SpecialOffers().size(), 1);
  const auto welcome = caches->shop->SpecialOffers()[0];
  EXPECT_FLOAT_EQ(welcome->Metadata.Value, 4.3f);
  ASSERT_EQ(caches->shop->ArenaOffers().size(), 1);
  EXPECT_EQ(caches->shop->ArenaOffers()[0]->Metadata.TourId, "Tour1");  // the player's current tour
  backend->GetServices().clock.Move(3600);
  Caches later(*online);
  Wait(later.Load());
  ASSERT_EQ(later.shop->SpecialOffers().size(), 1);
  EXPECT_EQ(later.shop->SpecialOffers()[0]->ExpirationTime, welcome->ExpirationTime);

  Wait(later.client->PurchaseSKUAsync(welcome->Pack->BuyInfo.Sku, welcome->Pack->Id));
  EXPECT_TRUE(later.shop->SpecialOffers()[0]->SoldOut());
  const metagame::BuyInfo upsell = later.shop->Stock().GemUpsell->Pack->BuyInfo;
  Wait(later.client->PurchaseSKUAsync(upsell.Sku, later.shop->Stock().GemUpsell->Pack->Id));
  EXPECT_FALSE(later.shop->Stock().GemUpsell);
  Wait(caches->Load());
  Caches next(*online);
  Wait(next.Load());
  EXPECT_TRUE(next.shop->SpecialOffers().empty());
}

TEST_F(ShopPurchasesTest, GemsThatNobodyBoughtInTimeAreNotOfferedAgain) {
  EXPECT_TRUE(caches->shop->Stock().GemUpsell);
  backend->GetServices().clock.Move(3 * 86400);
  Wait(caches->Load());
  EXPECT_FALSE(caches->shop->Stock().GemUpsell);
}

TEST_F(ShopPurchasesTest, OffersAreMadeForTheMomentAndBoughtOnce) {
  ChangeDocument("store", [](json::Value& store) {
    store.Set("contextualOffers",
              json::Parse(R"({"comeback": {"validUntil": "<+1d>", "packInfo": {"packId": "pack",
        "buyInfo": {"softCurrency": 1400}, "reward": {"hardCurrency": 7, "tickets": {"free_kick": 2}}}}})"));
  });
  MetagameContextualOffersClient client(caches->queue, caches->shop);
  logging::Capture log;
  EXPECT_EQ(CodeOf(client.CreateOffer({.Type = "static", .ID = "unknown"}).WithoutValue()), "DOZ-404");
  const auto offer = Wait(client.CreateOffer({.Type = "dynamic", .ID = "7", .ModelName = "comeback"}));
  ASSERT_TRUE(offer);
  EXPECT_EQ(offer->Id, "7");

  const int32_t gems = caches->player->HardCurrency();
  const auto bought = Wait(caches->client->BuyRemoteOfferWithCurrency(offer, true));
  EXPECT_EQ(std::pair(bought.Paid.SoftCurrency, bought.Paid.HardCurrency), std::pair(1000, 20));
  EXPECT_EQ(bought.Reward.PackReward.HardCurrency, 7);
  EXPECT_EQ(caches->player->HardCurrency(), gems - 13);
  EXPECT_TRUE(offer->SoldOut());
  const auto again = Wait(client.CreateOffer({.Type = "dynamic", .ID = "8", .ModelName = "comeback"}));
  EXPECT_FALSE(again) << "the player has this one already, under another name";

  Caches next(*online);
  Wait(next.Load());
  EXPECT_EQ(next.Balances(), caches->Balances());
  ASSERT_EQ(next.shop->Stock().RemoteOffers.size(), 2);  // the bought offer comes first, as it ends first
  EXPECT_TRUE(next.shop->Stock().RemoteOffers[0]->SoldOut());
}

TEST_F(ShopPurchasesTest, MilestonesOfRollingOffersFollowEachOther) {
  ChangeDocument("store", [](json::Value& store) {
    store.Set("rollingOffers", json::Parse(R"([{"id": "streak", "end": "<+1d>", "milestones": [
        {"id": "a", "maxPurchases": 2,
         "packInfo": {"packId": "a", "buyInfo": {}, "reward": {"softCurrency": 70}}},
        {"id": "b", "packInfo": {"packId": "b", "buyInfo": {}, "reward": {"hardCurrency": 5}}}]}])"));
  });
  const auto cache = std::make_shared<MetagameRollingOfferCache>(
      OfferChecks{.clock = std::make_shared<foundation::SystemClock>()}, std::make_shared<LifetimeEvents>());
  MetagameRollingOfferClient client(caches->queue,
                                    std::make_shared<Player>("server", online->accessToken, online->id),
                                    cache, std::make_shared<RewardClaimer>(caches->rewarder));
  const auto current = [&](bool asks) {
    if (asks) cache->UpdateCache(Wait(client.Fetch()));
    const auto offers = cache->GetPrioritizedOffersByHook(HookType::Home);
    return offers.empty() ? "" : offers[0]->GetCurrentMilestone()->Id;
  };
  EXPECT_EQ(current(true), "a");
  const Offer first = cache->Find("streak")->Milestones[0];
  for (const auto& [id, next] : {std::pair("a", "b"), {"b", ""}}) {
    EXPECT_EQ(Wait(client.Purchase("streak", *cache->Find("streak")->GetCurrentMilestone())).MilestoneId, id);
    for (const bool asks : {false, true}) EXPECT_EQ(current(asks), next);
  }
  Caches next(*online);
  Wait(next.Load());
  EXPECT_EQ(next.Balances(), caches->Balances());
  logging::Capture log;
  EXPECT_EQ(CodeOf(client.Purchase("streak", first).WithoutValue()), "DOZ-403");
}

TEST_F(ShopPurchasesTest, TwoDefeatsInARowBringABargain) {
  const auto play = [&](bool hasWon) {
    const json::Value self = json::Object({{"publicId", online->id}, {"tourId", "Tour1"}}),
                      bot = json::Object({{"publicId", "bot"}, {"botSkill", "1"}});
    BeginLocalMatch(online->id, std::to_string(++matches), "Tour1");
    const json::Value answer =
        Wait(caches->queue->RequestAsync("metagame.localMatchesHandler.matchEnded",
                                         json::Object({{"matchId", std::to_string(matches)},
                                                       {"winnerPoints", 5},
                                                       {"winnerTeam", json::Array({hasWon ? self : bot})},
                                                       {"loserTeam", json::Array({hasWon ? bot : self})}})));
    return answer["Players"][online->id]["doubleDefeatPack"];
  };
  for (const bool hasWon : {false, true, false}) EXPECT_TRUE(play(hasWon).IsNull());
  const json::Value pack = play(false);
  ASSERT_TRUE(pack.IsObject());
  Wait(caches->Load());
  match::MatchEndOfferMessage offer;
  offer.Id = pack["PackID"].Text();
  offer.SoftCurrencyReward = json::Read<int32_t>(pack["Reward"]["SoftCurrency"]);
  offer.HardCurrencyCost = json::Read<int32_t>(pack["BuyInfo"]["HardCurrency"]);
  EXPECT_EQ(std::pair(offer.SoftCurrencyReward, offer.HardCurrencyCost), std::pair(250, 10));
  caches->oneTimeOffer->AddOneTimeOffer("Tour1", offer);
  EXPECT_THROW(caches->client->BuyTemporaryPack("another"), core::Error);
  EXPECT_EQ(Wait(caches->client->BuyTemporaryPack(offer.Id)).Reward.SoftCurrency, 250);
  const auto balances = caches->Balances();
  Wait(caches->Load());
  EXPECT_EQ(caches->Balances(), balances);
  EXPECT_TRUE(play(false).IsNull());
}

TEST_F(ShopPurchasesTest, ThePiggyBankHoldsTheSameOnBothSides) {
  backend::Services& services = backend->GetServices();
  backend::Wallet(*online->account).Add("trophies", 150);
  const auto bank = caches->bank;
  Wait(caches->Load());
  bank->UpdateCache(Wait(caches->client->UpdateShop()));
  for (int i = 0; i < 4; ++i) {
    services.Change([&] { return backend::FillPiggyBank(services, *online->account, "king"); });
    Wait(caches->client->RefreshShop());  // before the client adds the points, which mustn't count twice
    EXPECT_TRUE(bank->AddPoints("king"));
  }
  const int32_t points = bank->Current().Score, coins = bank->GetCurrentRewards()[0].Amount;
  bank->UpdateCache(Wait(caches->client->UpdateShop()));
  EXPECT_EQ(bank->Current().Score, points);

  caches->player->RemoveHardCurrency(bank->GetCostToOpen());
  const auto opened = Wait(
      MetagamePiggyBankClient(caches->queue, bank, std::make_shared<RewardClaimer>(caches->rewarder)).Open());
  EXPECT_EQ(opened.Prizes.SoftCurrency(), coins);
  EXPECT_EQ(bank->Current().Level, 2);
  const auto balances = caches->Balances();
  Wait(caches->Load());
  EXPECT_EQ(caches->Balances(), balances);

  services.clock.Move(28 * 86400);  // the next season has begun
  Wait(caches->client->RefreshShop());
  EXPECT_EQ(bank->Current().Level, 1);
}

TEST_F(ShopPurchasesTest, ScreensHearWhatIsMissingBeforeTheyBuy) {
  MetagamePurchaseBroker broker(caches->player, caches->shop, caches->tokens);
  caches->shop->RefreshCache(
      json::Parse(R"({"goldPerGem": 50.0, "itemPacksValidUntil": "2030-01-01T00:00:00Z"})"));
  std::string heard;
  const auto success = [&] { heard = "yes"; };
  const auto buyFor500 = [&](int32_t gems) {
    caches->player->UpdateCurrencyRewards(gems, 200);
    MetagamePurchaseBroker::CurrencyValues missing;
    broker.ShopPurchaseWithSoftCurrency(500, success, [&](const auto& values) { missing = values; });
    return missing;
  };
  EXPECT_EQ(buyFor500(10), (MetagamePurchaseBroker::CurrencyValues{200, 6, 300, -4}));
  EXPECT_TRUE(broker.CanBuyOrCompleteWithHardCurrency(500));
  EXPECT_EQ(buyFor500(2), (MetagamePurchaseBroker::CurrencyValues{200, 6, 300, 4}));
  EXPECT_FALSE(broker.CanBuyOrCompleteWithHardCurrency(500));
  EXPECT_EQ(heard, "");
  broker.ShopPurchaseWithSoftCurrency(200, success, {});
  EXPECT_EQ(heard, "yes");
  caches->player->UpdateCurrencyRewards(12, int64_t{1} << 40);
  EXPECT_EQ(broker.CalculateCurrencyValues(500).GemsCost, 0);
  broker.ValidateBalanceBeforePurchaseWithHardCurrency(30, {},
                                                       [&](int32_t gems) { heard = std::to_string(gems); });
  EXPECT_EQ(heard, "18");

  struct Event final : IPlayerTokensAvailability {
    bool CheckEventAvailability() const override { return true; }
    std::string TokenKind() const override { return "free_kick"; }
  };
  caches->tokens->AddAvailability(std::make_shared<Event>());
  caches->tokens->AddTokenReward({{"free_kick", 2}, {"pop_a_barrel", 9}});
  const auto pay = [&](const char* kind, int32_t cost) {
    auto reason = MetagamePurchaseBrokerFailureReason::None;
    broker.ShopPurchaseWithCustomCurrency(kind, cost, success, [&](auto why) { reason = why; });
    return reason;
  };
  EXPECT_EQ(pay("free_kick", 2), MetagamePurchaseBrokerFailureReason::None);
  EXPECT_EQ(pay("free_kick", 30), MetagamePurchaseBrokerFailureReason::NotEnoughTickets);
  EXPECT_EQ(pay("pop_a_barrel", 1), MetagamePurchaseBrokerFailureReason::TicketUnavailable);
}

}  // namespace
}  // namespace metagame
