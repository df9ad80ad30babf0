#include "assets/factories/item_assets_factory.h"
#include "configuration/volatile_preferences.h"
#include "engine/core/until.h"
#include "liveops/api/rudara_ads.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/card_trade_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/progress/metagame_season_cache.h"
#include "metagame/rewards/player_rewarder.h"
#include "metagame/session_caches.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "metagame/shop/metagame_shop_client.h"
#include "metagame/shop/premium.h"
#include "metagame/shop/rolling_offer.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/kit/list_area.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/mainhub/hub_test.h"
#include "ui/screens/mainhub/late_downloads.h"
#include "ui/screens/offers/paying_player.h"
#include "ui/screens/rewards/prism_bag.h"
#include "ui/screens/rewards/unlock_ceremony.h"
#include "ui/screens/screen_reports.h"
#include "ui/screens/shop/buy_card.h"
#include "ui/screens/shop/shop.h"
#include "ui/screens/shop/shop_sections.h"
#include "ui/screens/slow_line.h"

namespace ui {
namespace {

using Section = ShopViewController::Section;
using Money = std::pair<int64_t, int64_t>;  // gems, coins

// The hub of a player with 356 gems and 12,480 coins.
struct ShopTabTest : HubTest {
  ShopTabTest() {
    foundation::EngineMainThreadDispatcher::Initialize();
    Show();
  }

  ShopViewController& Shop() const { return *hub->GetViewControllerByType<ShopViewController>(); }
  void Open(Section section) {
    ShowShop(*hub, section);
    t.Step(1);
    Ask("metagame.playerHandler.getPlayer");  // answered after everything that the hub has requested before
  }
  void Buy(const char* goods, const char* popup) {
    t.Click(goods);
    t.Step(1);
    t.Click(std::string(popup) + "/Buy");
  }
  // Waits in real time, which the back end needs.
  void Await(const std::function<bool()>& holds) {
    ASSERT_TRUE(core::testing::Until(holds, [&] { t.Step(0.02); }));
  }
  ui::Money MoneyNow() const {
    const metagame::MetagamePlayerCache& player = *services->Caches->PlayerCache;
    return {player.HardCurrency(), player.SoftCurrency()};
  }
  json::Value Ask(const char* route) const {
    return core::RunUntilEnded(services->ClientQueue->RequestAsync(route));
  }
  // Returns the player's money as the next session will load it.
  ui::Money StoredMoney() const {
    const json::Value answer = Ask("metagame.playerHandler.getPlayer");
    return {answer["player"]["hardCurrency"].Int(), answer["player"]["softCurrency"].Int()};
  }
  json::Value Stock() const { return Ask("metagame.gemStoreHandler.getPlayerStore"); }
};

TEST_F(ShopTabTest, CoinsCostGemsAtOnceAndForGood) {
  Open(Section::Coins);
  Buy("ShopCoinsViewCell[0]", "ShopConfirmBuyCurrencyView");
  EXPECT_EQ(MoneyNow(), ui::Money(306, 16480));
  EXPECT_EQ(StoredMoney(), ui::Money(306, 16480));
  t.Until([&] { return !t.Shown("ShopConfirmBuyCurrencyView"); });
}

TEST_F(ShopTabTest, ABagOpensAndItsContentIsThePlayers) {
  Open(Section::Bags);
  Buy("ShopBagsViewCell[0]", "BagContentView");
  Await([&] { return t.Shown("BagOpenView"); });
  EXPECT_FALSE(t.Shown("ShopView"));
  Await([&] {
    if (t.Shown("BagOpenView/Background")) t.Get<Button>("BagOpenView/Background").Clicked();
    return t.Shown("ShopView");
  });
  Await([&] { return MoneyNow() == StoredMoney(); });
  EXPECT_LT(MoneyNow().first, 356);
  EXPECT_GT(MoneyNow().second, 12480);
}

TEST_F(ShopTabTest, ARefusedBagCostsNothingAndLeadsBackToTheShop) {
  const json::Value refusal = json::Object({{"code", "DOZ-403"}});
  core::ReplaceFile(core::Folders::Data() / "backend/controls.json",
                    json::Write(json::Object(
                        {{"answers", json::Object({{"metagame.gemStoreHandler.buyPack", refusal}})}})));
  Open(Section::Bags);
  Buy("ShopBagsViewCell[0]", "BagContentView");
  Await([&] { return t.Shown("BagOpenView"); });
  Await([&] { return t.Shown("ShopView") && !hub->Presenting(); });
  EXPECT_EQ(MoneyNow(), ui::Money(356, 12480));
  EXPECT_EQ(StoredMoney(), MoneyNow());
}

TEST_F(ShopTabTest, PlayersWithTooFewGemsPayNothingAndAreOfferedEnough) {
  services->Caches->PlayerCache->RemoveHardCurrency(326);
  Open(Section::Bags);
  Buy("ShopBagsViewCell[1]", "BagContentView");
  t.Until([&] { return t.Shown("GemsPromotionView"); });
  EXPECT_TRUE(t.Shown("BagContentView"));
  EXPECT_EQ(MoneyNow().first, 30);
}

TEST_F(ShopTabTest, GemsCostMoneyOnce) {
  const auto payer = std::make_shared<Payer>();
  services->Store = OpenStore(*services->Configs, payer);
  Open(Section::Gems);
  t.Click("ShopGemsViewCell[0]");
  Await([&] { return MoneyNow().first == 436; });
  EXPECT_EQ(payer->asked, 1);
  EXPECT_EQ(StoredMoney().first, 436);
  t.Step(0.1);
  t.Click("ShopGemsViewCell[1]");
  Await([&] { return MoneyNow().first == 936; });
}

TEST_F(ShopTabTest, GemsCantBeBoughtDuringAnotherPayment) {
  const auto payer = std::make_shared<Payer>();
  services->Store = OpenStore(*services->Configs, payer);
  Open(Section::Gems);
  auto& purchases = configuration::VolatilePreferences::Current();
  purchases.AddOngoingIap("offer");
  t.Step(0.1);
  t.Click("ShopGemsViewCell[0]");
  EXPECT_EQ(payer->asked, 0);
  purchases.RemoveOngoingIap("offer");
  t.Step(0.1);
  t.Click("ShopGemsViewCell[0]");
  Await([&] { return MoneyNow().first == 436; });
}

TEST_F(ShopTabTest, RemovesSoldOffersBeforeItShowsAgain) {
  Open(Section::GemUpsell);
  ASSERT_TRUE(t.Shown("ShopGemUpsellView"));
  hub->PresentViewController(MakeScreen("Prizes"));
  hub->DisplayScreens(false);
  json::Value stock = Stock();
  stock.Set("gemUpsellPack", json::Value());
  metagame::UpdateShopCache(*services->Caches, stock);
  // Screens close when their effects end, which is after the updates.
  const core::Connection closing = core::Frame::Add(core::Phase::LateUpdate, "close", [&] {
    if (!hub->Presenting()) return;
    hub->DismissPresentedViewController(/*forceDestroy=*/true);
    hub->DisplayScreens(true);
  });
  t.Step();
  EXPECT_TRUE(t.Shown("ShopView"));
  EXPECT_FALSE(t.Shown("ShopGemUpsellView"));
}

TEST_F(ShopTabTest, TheGemSpecialGoesOnceItIsSold) {
  services->Store = OpenStore(*services->Configs, std::make_shared<Payer>());
  Open(Section::GemUpsell);
  t.Click("ShopGemUpsellView/Buy");
  Await([&] { return MoneyNow().first == 1056 && !t.Shown("ShopGemUpsellView"); });
  EXPECT_TRUE(Stock()["gemUpsellPack"].IsNull());
}

TEST_F(ShopTabTest, AnOfferThatIsSoldOutTakesItsSectionAlong) {
  services->Store = OpenStore(*services->Configs, std::make_shared<Payer>());
  Open(Section::SpecialOffers);
  t.Click("SpecialOffers/OfferView/Buy");
  Await([&] {
    if (t.Shown("BagOpenView/Background")) t.Get<Button>("BagOpenView/Background").Clicked();
    return !hub->Presenting() && !t.Shown("SpecialOffers");
  });
  EXPECT_GE(MoneyNow().first, 856);
  EXPECT_EQ(Stock()["specialPacks"].Size(), 0u);
}

TEST_F(ShopTabTest, AnOfferStopsLoadingAfterAPurchase) {
  Open(Section::RemoteOffers);
  t.Click("RemoteOffers/OfferView/Buy");
  t.Step(1);
  t.Click("OfferInfoView/Buy");
  Await([&] { return t.Shown("BagOpenView"); });
  SeePrize();
  Await([&] { return !hub->Presenting(); });
  EXPECT_TRUE(t.Shown("RemoteOffers/OfferView"));
  EXPECT_FALSE(t.Shown("RemoteOffers/OfferView/PurchaseLoadingModal"));
}

TEST_F(ShopTabTest, ThePassIsForSaleUntilSomebodyHasIt) {
  services->Store = OpenStore(*services->Configs, std::make_shared<Payer>());
  Open(Section::Season);
  t.Click("ShopSeasonCardView/Start");
  t.Step(1);
  t.Click("BattlePassConversionPopupView/Purchase");
  Await([&] { return !hub->Presenting() && !t.Shown("ShopSeasonCardView"); });
  EXPECT_TRUE(services->Caches->PremiumCache->IsActive());
}

TEST_F(ShopTabTest, ThePassIsForSaleWhateverLookOperatorsNameForItsSeason) {
  const auto season = services->Caches->SeasonCache->CurrentSeason();
  for (const metagame::Asset& look : {metagame::Asset(), {"unpublishedassetbundle", "Look"}}) {
    const_cast<metagame::PlayerSeason&>(*season).Season.CustomizationAsset = look;
    Shop().RefreshSoon();
    Open(Section::Season);
    EXPECT_TRUE(t.Shown("ShopSeasonCardView")) << look.Bundle;
  }
}

TEST_F(ShopTabTest, AnOutfitIsSoldOnce) {
  const auto& inventory = *services->Caches->PlayerInventoryCache;
  const std::string_view champion = inventory.ActiveDeck().CharacterItemId();
  const std::string skin = services->Configs->SkinsConfig->GetAllSkinsForCharacter(champion).at(0)->Id;
  json::Value stock = Stock();
  EXPECT_EQ(stock["shopSkinsPacks"].Size(), 3u);
  EXPECT_EQ(Stock()["shopSkinsPacks"], stock["shopSkinsPacks"]);  // stays the same all day
  stock.Set("shopSkinsPacks", json::Array({"outfit_" + skin}));
  services->Caches->PlayerShopCache->RefreshCache(stock);
  Open(Section::Skins);
  t.Click("ShopSkinCardsViewCell[0]");
  t.Step(1);
  t.Click("SkinSelectionView/Action");
  Await([&] {
    if (t.Shown("UnlockCeremonyView")) t.Get<UnlockCeremonyView>("UnlockCeremonyView").Clicked();
    return !hub->Presenting();
  });
  t.Step(0.1);
  EXPECT_TRUE(inventory.HasSkin(skin));
  EXPECT_FALSE(t.Shown("ShopSkinCardsView"));
  const json::Value stored =
      core::RunUntilEnded(services->ClientQueue->RequestAsync("metagame.itemHandler.getInventory"));
  EXPECT_EQ(std::ranges::count(stored["inventory"]["skins"].Items(), json::Value(skin)), 1);
  EXPECT_EQ(StoredMoney().first, 106);
}

// The offer loses the outfit as soon as the player owns it.
TEST_F(ShopTabTest, AnOutfitOutOfAnOfferIsThePlayers) {
  const auto& inventory = *services->Caches->PlayerInventoryCache;
  const std::string_view champion = inventory.ActiveDeck().CharacterItemId();
  const std::string skin = services->Configs->SkinsConfig->GetAllSkinsForCharacter(champion).at(0)->Id;
  json::Value stock = Stock(), offer = stock["segmentedPacks"][0], pack = offer["packInfo"];
  pack.Set("reward", json::Object({{"softCurrency", 100}, {"skins", json::Array({skin})}}));
  offer.Set("packInfo", pack);
  offer.Set("id", "outfit");
  stock.Set("segmentedPacks", json::Array({offer}));
  services->Caches->PlayerShopCache->RefreshCache(stock);
  const auto offers = services->Caches->PlayerShopCache->RemoteOffers();
  const auto found = std::ranges::find(offers, "outfit", &metagame::Offer::Id);
  ASSERT_NE(found, offers.end());
  const metagame::ClaimedReward claimed = services->RewardClaimer->ClaimReward((*found)->Reward());
  EXPECT_EQ(claimed.PackReward.Skins, std::vector{skin});
  EXPECT_TRUE(inventory.HasSkin(skin));
  EXPECT_TRUE((*found)->Reward().Skins.empty());
}

TEST_F(ShopTabTest, TheGiftIsClaimedOnceADay) {
  Open(Section::Deals);
  EXPECT_EQ(t.Read("ShopDealCardsViewCell[0]/Buy"), "FREE");
  t.Click("ShopDealCardsViewCell[0]");
  EXPECT_EQ(MoneyNow(), ui::Money(356, 12530));
  t.Step(0.1);
  t.Click("ShopDealCardsViewCell[0]");
  EXPECT_EQ(StoredMoney(), ui::Money(356, 12530));
  const json::Value stock = Stock();
  EXPECT_EQ(stock["itemPacks"][0]["purchaseCount"].Int(), 1);
}

TEST_F(ShopTabTest, AGiftSaysWhatItIs) {
  using Words = std::vector<std::string>;
  const metagame::ItemConfigCollection& items = *services->Configs->ItemsConfig;
  const std::string& strings = items.GetAllItemsOfType(metagame::ItemType::STRING)[1]->Id;
  const auto& rackets = items.GetAllItemsOfType(metagame::ItemType::RACKET);
  const std::string& racket = (*std::ranges::find(rackets, metagame::ItemRarity::RARE, [](const auto* card) {
                                return card->MetagameInfo.Rarity;
                              }))->Id;
  const json::Value bag = json::Object({{"gold", 1}});
  const std::pair<json::Value, Words> cases[] = {
      {json::Object({{"chestsTourId", "Tour2"}, {"chests", bag}}), {"Gold bag", "Tour 2", "FREE"}},
      {json::Object({{"items", json::Object({{racket, 1}})}}), {"Rare card", "x1", "FREE"}},
      {json::Object({{"items", json::Object({{racket, 3}})}}), {"Rare cards", "x3", "FREE"}},
      {json::Object({{"items", json::Object({{strings, 5}})}}),
       {services->ItemAssets->GetItemName(strings).Text, "x5", "FREE"}},
      {json::Object({{"softCurrency", 50}, {"chestsTourId", "Tour2"}, {"chests", bag}}),
       {"Free gift", "50", "FREE"}}};
  Open(Section::Deals);
  for (const auto& [reward, expected] : cases) {
    json::Value stock = Stock(), gift = stock["itemPacks"][0], pack = gift["packInfo"];
    pack.Set("reward", reward);
    gift.Set("packInfo", pack);
    stock.Set("itemPacks", json::Array({gift}));
    services->Caches->PlayerShopCache->RefreshCache(stock);
    t.Step(0.1);
    Words words;
    for (const Text* text : t.Find("ShopDealCardsViewCell[0]").GetObject().GetAllInChildren<Text>())
      if (!text->GetText().empty()) words.push_back(text->GetText());
    EXPECT_EQ(words, expected);
  }
}

TEST_F(ShopTabTest, AGiftOfABagAndCoinsIsClaimedOnce) {
  core::RunUntilEnded(services->ClientQueue->RequestAsync("metagame.gemStoreHandler.buyPack",
                                                          json::Object({{"itemID", "bag_gold"}})));
  json::Value stock = Stock(), deals = stock["itemPacks"], gift = deals[0], pack = gift["packInfo"];
  pack.Set("reward", json::Object({{"softCurrency", 50}, {"chests", json::Object({{"gold", 1}})}}));
  gift.Set("packInfo", pack);
  json::Value withBag = json::Array({gift});
  for (size_t i = 1; i < deals.Size(); ++i) withBag.Add(deals[i]);
  stock.Set("itemPacks", withBag);
  services->Caches->PlayerShopCache->RefreshCache(stock);
  Open(Section::Deals);
  t.Click("ShopDealCardsViewCell[0]");
  Await([&] { return t.Shown("BagOpenView"); });
  Await([&] {
    if (t.Shown("BagOpenView/Background")) t.Get<Button>("BagOpenView/Background").Clicked();
    return t.Shown("ShopView");
  });
  Await([&] { return MoneyNow().second == StoredMoney().second; });
  EXPECT_GT(MoneyNow().second, 12480 + 50);
  EXPECT_EQ(Stock()["itemPacks"][0]["purchaseCount"].Int(), 1);
}

struct PackVideos final : liveops::NullRudaraAds {
  explicit PackVideos(std::shared_ptr<net::IMetagameClientQueue> queue) : queue(std::move(queue)) {}
  bool CanClaimDailyAdPack() const override { return true; }
  core::Task<> ClaimDailyPack() override {
    const json::Value video =
        json::Object({{"adsPlacementType", "dailyPackVideoAds"}, {"adsImpressionId", "video"}});
    return queue->RequestAsync("metagame.gameAdsHandler.videoWatched", video).WithoutValue();
  }
  void ReportRewardedButtonAnalytics(const std::string& placement) override { reported.push_back(placement); }
  const std::shared_ptr<net::IMetagameClientQueue> queue;
  std::vector<std::string> reported;
};

TEST_F(ShopTabTest, AVideoBringsAPackOnceTheGiftIsGone) {
  const auto videos = std::make_shared<PackVideos>(services->ClientQueue);
  services->Ads = videos;
  json::Value stock = Stock();
  stock.Set("itemPacksValidUntil", "2099-01-01T00:00:00Z");  // far from the time at which new deals come
  services->Caches->PlayerShopCache->RefreshCache(stock);
  Open(Section::Deals);
  for (const ui::Money& money : {ui::Money(356, 12530), ui::Money(361, 12530), ui::Money(361, 12530)}) {
    t.Click("ShopDealCardsViewCell[0]");
    Await([&] { return MoneyNow() == money; });
  }
  EXPECT_EQ(StoredMoney(), ui::Money(361, 12530));
  EXPECT_EQ(std::ranges::count(videos->reported, "dailyPackVideoAds"), 1);
}

// The card is removed only from the client's cache, so the player's celebration doesn't depend on the back
// end.
TEST_F(ShopTabTest, ANewCardIsCelebrated) {
  auto& inventory = *services->Caches->PlayerInventoryCache;
  const auto cardOf = [&](const char* deal) {
    return services->Caches->PlayerShopCache->GetStoreItem(deal).Goods().ItemReward().Id;
  };
  const auto isUsed = [&](const char* deal) {
    return std::ranges::any_of(inventory.GetDecks(), [card = cardOf(deal)](const auto& deck) {
      return std::ranges::count(deck->ItemIds(), card) > 0;
    });
  };
  constexpr const char* deals[] = {"common", "common2", "rare", "rare2", "epic"};
  const char* const deal = *std::ranges::find_if_not(deals, isUsed);
  json::Value cards = core::RunUntilEnded(
      services->ClientQueue->RequestAsync("metagame.itemHandler.getInventory"))["inventory"];
  json::Value owned = cards["items"];
  owned.Remove(cardOf(deal));
  cards.Set("items", owned);
  inventory.UpdateCache(cards);
  const SlowLine line(*services);
  hub->PresentViewController(core::Make<ShopBuyCardViewController>(
      services, std::make_shared<NullWalletViewController>(), CreateShopClient(services), deal));
  t.Step(1);
  t.Click("ShopBuyCardView/Buy");
  t.Step(0.1);
  EXPECT_TRUE(t.Shown("UnlockCeremonyView"));
  Await([&] {
    if (t.Shown("UnlockCeremonyView")) t.Get<UnlockCeremonyView>("UnlockCeremonyView").Clicked();
    return !t.Shown("UnlockCeremonyView");
  });
  t.Click("ShopBuyCardView/Close");
  t.Step(1);
  EXPECT_TRUE(t.Shown("ShopBuyCardView")) << "another popup would sell the card as new again";
  line.Answer();
  Await([&] { return inventory.HasItem(cardOf(deal)); });
  t.Click("ShopBuyCardView/Close");
  t.Until([&] { return !t.Shown("ShopBuyCardView"); });
}

TEST_F(ShopTabTest, BuyingMoreOfAnOwnedCardShowsItFlying) {
  const auto cardOf = [&](const char* deal) {
    return services->Caches->PlayerShopCache->GetStoreItem(deal).Goods().ItemReward().Id;
  };
  constexpr const char* deals[] = {"common", "common2", "rare", "rare2", "epic"};
  const char* const deal = *std::ranges::find_if(
      deals, [&](const char* id) { return services->Caches->PlayerInventoryCache->HasItem(cardOf(id)); });
  // The first purchase of this deal brings three copies.
  json::Value stock = Stock(), packs = json::Array({});
  for (json::Value entry : stock["itemPacks"].Items()) {
    json::Value pack = entry["packInfo"];
    if (pack["packId"] == json::Value(deal))
      pack.Set("metadata",
               json::Object({{"isBulkPack", true}, {"bulkAmount", 3}, {"bulkUnlockedPrice", 30}}));
    entry.Set("packInfo", pack);
    packs.Add(entry);
  }
  stock.Set("itemPacks", packs);
  services->Caches->PlayerShopCache->RefreshCache(stock);
  hub->PresentViewController(core::Make<ShopBuyCardViewController>(
      services, std::make_shared<NullWalletViewController>(), CreateShopClient(services), deal));
  t.Step(1);
  t.Click("ShopBuyCardView/Buy");
  t.Step(0.1);
  const auto card = services->ItemAssets->GetItemSprite(cardOf(deal))->AssetOrDefault();
  const auto shown = t.Find("FlyingCard").GetObject().GetAllInChildren<Image>();
  EXPECT_TRUE(std::ranges::any_of(
      shown, [&](const Image* image) { return image->IsEnabled() && image->sprite == card; }));
  EXPECT_EQ(t.Read("FlyingCard"), "x3");
}

TEST_F(ShopTabTest, CardsOfTheDayGetDearerAsTheyAreBought) {
  const auto& shop = *services->Caches->PlayerShopCache;
  const auto& inventory = *services->Caches->PlayerInventoryCache;
  const metagame::PlayerStoreDeal before = shop.GetStoreItem("epic");
  const std::string card = before.Goods().ItemReward().Id;
  const bool isOwned = inventory.HasItem(card);
  const int32_t copies = inventory.GetCopiesOwned(card), price = before.ItemCost(isOwned);
  Open(Section::Deals);
  t.Click("ShopDealCardsViewCell[5]");
  t.Step(1);
  t.Click("ShopBuyCardView/Buy");
  Await([&] { return inventory.GetCopiesOwned(card) == copies + 1; });
  EXPECT_EQ(MoneyNow().first, 356 - price);
  EXPECT_EQ(shop.GetStoreItem("epic").ItemCost(true), 50);
  EXPECT_EQ(StoredMoney().first, 356 - price);
}

// The next day's deals have the same ids, but other cards.
TEST_F(ShopTabTest, NobodyBuysACardOfYesterday) {
  metagame::MetagamePlayerShopCache& shop = *services->Caches->PlayerShopCache;
  Open(Section::Deals);
  t.Click("ShopDealCardsViewCell[5]");
  t.Step(1);
  json::Value stock = Stock(), deals = json::Array({});
  stock.Set("itemPacksValidUntil", "2020-01-01T00:00:00Z");
  shop.RefreshCache(stock);
  EXPECT_FALSE(t.Get<Button>("ShopBuyCardView/Buy").IsInteractable());

  const std::string other = shop.GetStoreItem("rare").Goods().ItemReward().Id;
  for (json::Value deal : stock["itemPacks"].Items()) {
    json::Value pack = deal["packInfo"], reward = pack["reward"];
    if (pack["packId"] == json::Value("epic")) reward.Set("items", json::Object({{other, 1}}));
    pack.Set("reward", reward);
    deal.Set("packInfo", pack);
    deals.Add(deal);
  }
  stock.Set("itemPacks", deals);
  shop.RefreshCache(stock);
  t.Until([&] { return !t.Shown("ShopBuyCardView"); });
}

TEST_F(ShopTabTest, StringsShowHowManyThereAreNow) {
  Open(Section::Consumables);
  EXPECT_EQ(t.Read("ShopConsumablesView/ShopConsumableGoodsCell[0]/Owned"), "x14");
  t.Click("ShopConsumablesView/ShopConsumableGoodsCell[0]");
  t.Step(1);
  t.Click("ConsumableInfoView/ShopConsumableInnerViewCell[0]");
  t.Step(0.4);
  t.Click("ConsumableInfoView/ShopConsumableInnerViewCell[0]");  // confirms the purchase
  t.Step(0.1);
  EXPECT_EQ(t.Read("ShopConsumablesView/ShopConsumableGoodsCell[0]/Owned"), "x24");
  EXPECT_EQ(StoredMoney().first, 336);
}

// Opens the bag and takes the first of three cards.
void TakeFirstCard(ShopTabTest& test) {
  Driver& t = test.t;
  t.Click("CardTradeOpenConfirmationPopupView/Trade");
  test.Await([&] { return t.Shown("PrismBagOpenView"); });
  PrismBagOpenView& bag = t.Get<PrismBagOpenView>("PrismBagOpenView");
  for (int tap = 0; tap < 2; ++tap) bag.OnTap();
  t.Step(1);
  bag.SelectCard("0");
  t.Click("PrismBagOpenView/Confirm");
  test.Await([&] {
    if (t.Shown("PrismBagOpenView")) bag.OnTap();
    return !t.Shown("PrismBagOpenView");
  });
  t.Step(1);
}

TEST_F(ShopTabTest, SpareCopiesBecomeOthersForGood) {
  const std::string trainer = "0611bfee-de1b-539f-affc-52af10accb22";
  const auto& inventory = *services->Caches->PlayerInventoryCache;
  Open(Section::MaxedCards);
  const std::string gained = services->Caches->MaxedCardTradeCache->TradeOptions()[0].ItemId;
  const int32_t before = inventory.GetCopiesOwned(gained);
  t.Click("MaxedCards/Trade");
  t.Step(1);
  TakeFirstCard(*this);
  EXPECT_EQ(inventory.GetCopiesOwned(trainer), 64);
  EXPECT_EQ(inventory.GetCopiesOwned(gained), before + 40);
  const json::Value items = Ask("metagame.playerHandler.getPlayer")["player"]["inventory"]["items"];
  EXPECT_EQ(items[trainer]["quantity"].Int(), 64);
  EXPECT_EQ(items[gained]["quantity"].Int(), before + 40);

  // The first trade is free. Afterwards, the pass is offered.
  Await([&] { return t.Shown("BattlePassConversionPopupView/Purchase"); });
  t.Click("BattlePassConversionPopupView/Close");
  t.Step(1);
  EXPECT_EQ(t.Read("MaxedCards/Buy"), "20");
  const ScreenReports reports(*services);
  t.Click("MaxedCards/Buy");
  t.Step(1);
  t.Click("CardTradeInfoPopupView/Buy");
  Await([&] { return t.Shown("CardTradeOpenConfirmationPopupView"); });
  EXPECT_EQ(StoredMoney().first, 336);
  EXPECT_EQ(reports.Of("HardCurrencyVar", {"Delta"}), "-20, ");
  t.Step(1);
  TakeFirstCard(*this);
  EXPECT_TRUE(t.Shown("MaxedCards/Unavailable")) << "14 copies are too few for a third one";
  EXPECT_FALSE(hub->Presenting());
}

TEST_F(ShopTabTest, ThePlayerChoosesWhichStringsToGive) {
  const auto& inventory = *services->Caches->PlayerInventoryCache;
  const std::string deepBreath = "33cdfa58-11a7-472b-a409-c3ce53375b81";
  Open(Section::StringsTrade);
  const std::string gained = services->Caches->StringsTradeCache->TradeOptions()[0].ItemId;
  const int32_t before = inventory.GetCopiesOwned(gained);
  t.Click("StringsTrade/Trade");
  t.Step(1);
  t.Click("EquipConsumableView/" + deepBreath);
  t.Step(1);
  EXPECT_FALSE(t.Shown("EquipConsumableView"));
  TakeFirstCard(*this);
  EXPECT_EQ(inventory.GetCopiesOwned(deepBreath), 8);
  if (gained != deepBreath) {  // if this option was the given string, another one took its place
    EXPECT_EQ(inventory.GetCopiesOwned(gained), before + 3);
  }
  const json::Value items = Ask("metagame.playerHandler.getPlayer")["player"]["inventory"]["items"];
  EXPECT_EQ(items[deepBreath]["quantity"].Int(), inventory.GetCopiesOwned(deepBreath));
}

TEST_F(ShopTabTest, ATradeThatWasBoughtOpensOnlyInTheShop) {
  const json::Value next = Ask("metagame.stringTradeHandler.preparePlayerStringTrade");
  core::ReplaceFile(
      core::Folders::Data() / "backend/controls.json",
      json::Write(json::Object(
          {{"answers", json::Object({{"metagame.stringTradeHandler.buyRefreshPlayerStringTrade",
                                      json::Object({{"code", "DOZ-200"}, {"payload", next}})}})}})));
  for (const bool stays : {true, false}) {
    services->Caches->StringsTradeCache->ClaimTrade();
    Open(Section::StringsTrade);
    const ScreenReports reports(*services);
    t.Click("StringsTrade/Buy");
    t.Step(1);
    t.Click("CardTradeInfoPopupView/Buy");
    if (!stays) hub->Show(MainHubTab::MainMenu);
    Await([&] { return !reports.Of("HardCurrencyVar", {"Delta"}).empty(); });
    for (int frame = 0; frame < 20; ++frame) t.Step(0.1);  // until the popup has left
    EXPECT_EQ(t.Shown("EquipConsumableView"), stays);
    hub->DismissPresentedViewController(true);
  }
}

TEST_F(ShopTabTest, WhileATradeWaitsForItsBagNoOtherStringCanBeChosen) {
  Open(Section::StringsTrade);
  core::ReplaceFile(
      core::Folders::Data() / "backend/controls.json",
      R"({"answers": {"metagame.stringTradeHandler.openPlayerStringTradeBag": {"silent": true}}})");
  t.Click("StringsTrade/Trade");
  t.Step(1);
  t.Click("EquipConsumableView/33cdfa58-11a7-472b-a409-c3ce53375b81");
  t.Step(1);
  t.Click("CardTradeOpenConfirmationPopupView/Trade");
  t.Step(1);
  t.Click("StringsTrade/Trade");
  t.Step(1);
  EXPECT_FALSE(t.Shown("EquipConsumableView"));
}

TEST_F(ShopTabTest, TheNextTradesPopupStaysIfGemsAreMissing) {
  services->Caches->PlayerCache->RemoveHardCurrency(337);
  services->Caches->MaxedCardTradeCache->ClaimTrade();
  Open(Section::MaxedCards);
  t.Click("MaxedCards/Buy");
  t.Step(1);
  t.Click("CardTradeInfoPopupView/Buy");
  t.Until([&] { return t.Shown("GemsPromotionView"); });
  EXPECT_TRUE(t.Shown("CardTradeInfoPopupView"));
  EXPECT_EQ(MoneyNow().first, 19);
}

TEST_F(ShopTabTest, TheNextTradeIsntSoldOnceItIsFree) {
  metagame::CardTradeCache& trade = *services->Caches->MaxedCardTradeCache;
  trade.ClaimTrade();
  Open(Section::MaxedCards);
  t.Click("MaxedCards/Buy");
  t.Step(1);
  trade.NotifyObservers();
  t.Step(1);
  EXPECT_TRUE(t.Shown("CardTradeInfoPopupView"));
  trade.UnlockTrade();
  trade.NotifyObservers();
  t.Until([&] { return !t.Shown("CardTradeInfoPopupView"); });
}

TEST_F(ShopTabTest, NewStockMakesRoomForItself) {
  Open(Section::Gems);
  json::Value stock = Stock(), packs = stock["gemPacks"], added = packs[0], pack = added["packInfo"];
  pack.Set("packId", "gems90");
  added.Set("packInfo", pack);
  packs.Add(added);
  stock.Set("gemPacks", packs);
  services->Caches->PlayerShopCache->RefreshCache(stock);
  t.Step(0.1);
  const core::Rect last = t.Find("ShopGemsViewCell[6]").WorldRect(),
                   next = t.Find("Coins/Header").WorldRect();
  EXPECT_GT(last.y, next.YMax());
}

TEST_F(ShopTabTest, ASeasonHasAListOfItsOwnWhileItSellsSomething) {
  json::Value stock = Stock(), packs = stock["segmentedPacks"], offer = packs[0], pack = offer["packInfo"];
  json::Value metadata = pack["metadata"];
  metadata.Set("storeTab", "seasonal");
  pack.Set("metadata", metadata);
  offer.Set("packInfo", pack);
  offer.Set("id", "season1");
  packs.Add(offer);
  stock.Set("segmentedPacks", packs);
  services->Caches->PlayerShopCache->Stock().SpecialOffers.at(0)->Metadata.StoreTab =
      ShopViewController::Tab::Seasonal;
  services->Caches->PlayerShopCache->RefreshCache(stock);
  Open(Section::Deals);
  t.Get<TabBarItemView>("TabsBar/Seasonal").Clicked();
  t.Step(0.1);
  EXPECT_TRUE(t.Shown("RemoteOffers"));
  EXPECT_FALSE(t.Shown("Deals"));
  offer.Set("id", "new1");
  metadata.Set("storeTab", "default");
  pack.Set("metadata", metadata);
  offer.Set("packInfo", pack);
  packs.Add(offer);
  stock.Set("segmentedPacks", packs);
  metagame::MetagamePlayerShopCache& shop = *services->Caches->PlayerShopCache;
  shop.RefreshCache(stock);
  t.Click("TabBar/MainMenu");
  t.Step(1);
  EXPECT_FALSE(shop.HasSeenAllShopOffers(ShopViewController::Tab::Default)) << "it came in the other list";
  hub->Show(MainHubTab::Shop);  // always begins with the default list
  t.Step(1);
  EXPECT_EQ(Shop().ShownTab(), ShopViewController::Tab::Default);
  EXPECT_TRUE(t.Shown("GemUpsell"));
  Open(Section::SpecialOffers);  // special offers are in the default list, whatever tab they name
  EXPECT_EQ(Shop().ShownTab(), ShopViewController::Tab::Default);
}

TEST_F(ShopTabTest, StaysWhereItWasAskedToOpenWhateverComesOrGoesAbove) {
  const auto placeOfGems = [&] { return t.Find("Gems/Body").WorldRect().Center().y; };
  Open(Section::Gems);
  const float before = placeOfGems();
  services->Caches->RollingOfferCache->UpdateCache(json::Object({{"offers", json::Array({})}}));
  t.Step(1);
  EXPECT_FALSE(Shop().Context()->Sections->Find(Section::RollingOffers));
  EXPECT_FLOAT_EQ(placeOfGems(), before);
}

TEST_F(ShopTabTest, OpensAtASectionThatComesLate) {
  const json::Value stock = Stock();
  json::Value without = stock;
  without.Set("shopSkinsPacks", json::Array({}));
  services->Caches->PlayerShopCache->RefreshCache(without);
  Open(Section::Skins);
  ASSERT_FALSE(Shop().Context()->Sections->Find(Section::Skins));
  services->Caches->PlayerShopCache->RefreshCache(stock);
  t.Step(1);
  EXPECT_TRUE(t.Shown("Skins/Body"));
}

TEST_F(ShopTabTest, SectionsAreMadeOnceHoweverOftenSomebodyLooksAtThem) {
  hub->Show(MainHubTab::Shop);
  for (int visit = 0; visit < 20; ++visit) {  // while the shop is still appearing
    t.Step(0.02);
    hub->Show(MainHubTab::MainMenu);
    t.Step(0.02);
    hub->Show(MainHubTab::Shop);
  }
  std::map<Section, const IShopSectionViewController*> seen;
  for (int way = 0; way < 2; ++way)
    for (const Section section : {Section::SpecialOffers, Section::Season, Section::Deals, Section::Bags,
                                  Section::Consumables, Section::Gems, Section::Coins}) {
      Open(section);
      const IShopSectionViewController* content = Shop().Context()->Sections->Find(section)->Content();
      ASSERT_TRUE(content) << core::Name(section);
      EXPECT_EQ(seen.emplace(section, content).first->second, content) << core::Name(section);
    }
}

TEST_F(ShopTabTest, AChainShowsItsNextStepOnceOneIsTaken) {
  Open(Section::RollingOffers);
  EXPECT_EQ(t.Read("RollingOffers/OfferContentsView"), "100");
  services->Caches->RollingOfferCache->UpdateBoughtPack("streak1-1");
  t.Step(0.1);
  EXPECT_EQ(t.Read("RollingOffers/OfferContentsView"), "10");
}

struct SlowContent final : ShopSectionViewController<RegularView> {
  SlowContent()
      : ShopSectionViewController(RectTransform::Create("Content", nullptr).GetObject().Add<RegularView>()) {}
  void UpdateCells() override {}
};

// The screen must be downloaded first. The first download fails.
TEST_F(ShopTabTest, WhatCouldntBeLoadedIsLoadedAtTheNextVisit) {
  Open(Section::Deals);
  std::vector<core::CompletionSource<ShopSectionPlan::Content>> loading;
  const auto create = [&] { return loading.emplace_back().GetTask(); };
  RecyclingList& list = CreateList(Canvas::Create("Other").GetTransform());
  const auto section = core::Make<ShopSection>(
      "Slow", Shop(),
      ShopSectionPlan{.Heading = {.Title = LocalizedString("Slow")}, .Height = 400, .Create = create});
  section->ShowIn(list, 1);
  section->Dismiss();
  section->ShowIn(list, 1);
  ASSERT_EQ(loading.size(), 1u);  // loading goes on meanwhile
  loading[0].Fail(core::Error("no connection"));
  section->Dismiss();
  section->ShowIn(list, 1);
  ASSERT_EQ(loading.size(), 2u);
  section->Dismiss();  // the player leaves before the screen arrives
  loading[1].Complete(core::Make<SlowContent>());
  EXPECT_FALSE(t.Shown("Slow/Body/Content"));
  section->ShowIn(list, 1);
  EXPECT_TRUE(t.Shown("Slow/Body/Content"));
  EXPECT_EQ(loading.size(), 2u);
}

TEST_F(LateDownloadsTest, AnOutfitThatDidNotComeToTheShopIsFetchedAgain) {
  json::Value stock =
      core::RunUntilEnded(services->ClientQueue->RequestAsync("metagame.gemStoreHandler.getPlayerStore"));
  stock.Set("shopSkinsPacks", json::Array({std::string("outfit_") + Outfit}));
  services->Caches->PlayerShopCache->RefreshCache(stock);
  ShowShop(*hub, ShopViewController::Section::Skins);
  t.Step(1);
  const std::string cell = "ShopSkinCardsViewCell[0]/";
  EXPECT_FALSE(t.Shown(cell + "Retry"));
  EXPECT_FALSE(t.Shown(cell + "CharacterPicture"));
  library->CancelAssetBundleDownload(Bundle);
  ASSERT_TRUE(Until([&] { return t.Shown(cell + "Retry"); }));
  library->AllowQueuedDownloads(true);
  t.Click(cell + "Retry");
  EXPECT_FALSE(t.Shown(cell + "Retry"));
  EXPECT_TRUE(Until([&] { return t.Shown(cell + "CharacterPicture"); }));
}

}  // namespace
}  // namespace ui
