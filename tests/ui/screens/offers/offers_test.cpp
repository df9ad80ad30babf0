#include "assets/factories/item_assets_factory.h"
#include "backend/shop/champion_badges.h"
#include "backend/shop/store.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/log.h"
#include "engine/ui/button.h"
#include "metagame/events/bullseye_cache.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/shop/coins_piggy_bank.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "metagame/shop/one_time_offer_cache.h"
#include "metagame/shop/piggy_bank.h"
#include "metagame/shop/premium.h"
#include "metagame/shop/rolling_offer.h"
#include "protos/match_ended.pb.h"
#include "ui/kit/popup/popup.h"
#include "ui/screens/bullseye/setup_screen.h"
#include "ui/screens/common/character_picture.h"
#include "ui/screens/common/gems_promotion.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/mainhub/late_downloads.h"
#include "ui/screens/offers/coins_piggy_bank_popup.h"
#include "ui/screens/offers/double_loss_offer.h"
#include "ui/screens/offers/offer_contents.h"
#include "ui/screens/offers/offer_info.h"
#include "ui/screens/offers/offer_screen.h"
#include "ui/screens/offers/paying_player.h"
#include "ui/screens/offers/pending_orders.h"
#include "ui/screens/offers/rolling_offer_assets.h"
#include "ui/screens/offers/rolling_offer_popup.h"
#include "ui/screens/screen_reports.h"

namespace ui {
namespace {

struct OffersTest : PayingPlayerTest {
  void Open(std::shared_ptr<const metagame::Offer> offer) {
    const auto popup = CreateOfferInfoViewController(services, std::move(offer),
                                                     std::make_shared<NullWalletViewController>(), "Menu");
    leaving = popup->Backed.Add([this](bool isBought) { backed += isBought ? "bought " : "left "; });
    screen->PresentViewController(popup);
  }
  std::shared_ptr<metagame::RollingOffer> FetchRollingOffer() {
    const auto cache = services->Caches->RollingOfferCache;
    cache->UpdateCache(Wait(CreateRollingOfferClient(services)->Fetch()));
    return cache->GetPrioritizedOffersByHook(metagame::HookType::Home).at(0);
  }
  std::shared_ptr<metagame::Offer> OfferOf(metagame::PackReward reward) const {
    const auto offer =
        std::make_shared<metagame::Offer>(*services->Caches->PlayerShopCache->Stock().RemoteOffers.at(0));
    const auto pack = std::make_shared<metagame::PurchasePackData>(*offer->Pack);
    pack->Reward = std::move(reward);
    offer->Pack = pack;
    return offer;
  }
  ViewController& Open(std::shared_ptr<metagame::RollingOffer> offer) {
    const auto popup = CreateRollingOfferViewController(services, std::move(offer),
                                                        std::make_shared<NullWalletViewController>(), "Menu");
    screen->PresentViewController(popup);
    t.Step(1);
    return *popup;
  }

  core::Connection leaving;
  std::string backed;
};

TEST_F(OffersTest, PlayersWithTooFewGemsCanBuySomeAndThenTheOffer) {
  const auto offer = services->Caches->PlayerShopCache->Stock().RemoteOffers.at(0);
  ASSERT_EQ(offer->Pack->BuyInfo.HardCurrency, 120);
  ASSERT_EQ(Money(), std::pair(100, int64_t{1000}));
  Open(offer);
  t.Step(1);
  EXPECT_EQ(t.Read("OfferInfoView/Buy"), "120");
  t.Click("OfferInfoView/Buy");
  ASSERT_TRUE(Until([&] { return t.Shown("GemsPromotionView"); }));
  t.Step(1);
  EXPECT_EQ(t.Read("GemsPromotionView/ShopGemsViewCell[0]/Buy"), "$0.99");
  t.Click("GemsPromotionView/ShopGemsViewCell[0]/Buy");
  ASSERT_TRUE(Until([&] { return !t.Shown("GemsPromotionView"); }));
  EXPECT_EQ(Money().first, 180);
  EXPECT_EQ(offer->PurchaseCount, 0);

  t.Click("OfferInfoView/Buy");
  t.Get<Button>("OfferInfoView/Close").Clicked();  // has no effect until the price is taken
  ASSERT_TRUE(Until([&] { return offer->PurchaseCount == 1; }));
  SeeRewards(*screen);
  EXPECT_EQ(backed, "bought ");
  EXPECT_EQ(Money(), std::pair(60, int64_t{3000}));
  Load();
  EXPECT_EQ(Money(), std::pair(60, int64_t{3000}));
  Open(offer);
  t.Until([&] { return t.Shown("OfferInfoView"); });
  EXPECT_EQ(offer->RemainingPurchases(), 2);
}

TEST_F(OffersTest, BoughtGemsMayFlyToACounterOfTheScreens) {
  struct Counter final : ICurrencyAnimator {
    void ShowGains(int32_t, int32_t added, core::Vector2, core::Completion) override { gems += added; }
    int32_t gems = 0;
  };
  const auto counter = std::make_shared<Counter>();
  const core::Task<bool> offer =
      OfferGems(screen.get(), services, {.MissingGems = 20, .Location = "Menu", .Counter = counter},
                std::make_shared<NullWalletViewController>());
  ASSERT_TRUE(Until([&] { return t.Shown("GemsPromotionView"); }));
  t.Step(1);
  t.Click("GemsPromotionView/ShopGemsViewCell[0]/Buy");
  ASSERT_TRUE(Until([&] { return offer.IsEnded(); }));
  EXPECT_EQ(counter->gems, 80);
}

TEST_F(OffersTest, ClosingTheOfferOfGemsIsNoFailedPurchase) {
  for (const char* button : {"Close", "ShopGemsViewCell[0]/Buy"}) {
    payer->pays = false;
    int failures = 0;
    const core::Task<bool> offer = OfferGems(
        screen.get(), services, {.MissingGems = 20, .Location = "Menu", .Failed = [&] { ++failures; }},
        std::make_shared<NullWalletViewController>());
    ASSERT_TRUE(Until([&] { return t.Shown("GemsPromotionView"); }));
    t.Step(1);
    t.Click(std::string("GemsPromotionView/") + button);
    ASSERT_TRUE(Until([&] { return offer.IsEnded(); }));
    EXPECT_FALSE(offer.Get());
    EXPECT_EQ(failures, payer->asked) << button;
  }
  EXPECT_EQ(payer->asked, 1);
}

TEST_F(OffersTest, WhereThereIsAWebCheckoutThePlayerChoosesHowToPay) {
  const auto store = std::make_shared<StoreWithCheckout>(services->Store);
  services->Store = store;
  const auto offer = services->Caches->PlayerShopCache->Stock().SpecialOffers.at(0);
  Open(offer);
  t.Step(1);
  const auto choose = [&](const char* answer) {
    t.Until([&] { return !t.Shown("PurchaseLoadingModal"); });
    t.Click("OfferInfoView/Buy");
    t.Until([&] { return t.Shown("GenericPopupView/Title"); });
    t.Step(0.5);
    t.Click(std::string("GenericPopupView/") + answer);
    t.Until([&] { return !t.Shown("GenericPopupView/Title"); });
  };
  choose("Close");
  EXPECT_EQ(payer->asked, 0);
  payer->pays = false;
  choose("Button1");
  EXPECT_EQ(std::pair(payer->asked, store->checkout->sold), std::pair(1, 0));
  payer->pays = true;
  choose("Button2");
  ASSERT_TRUE(Until([&] { return offer->SoldOut(); }));
  EXPECT_EQ(std::pair(payer->asked, store->checkout->sold), std::pair(2, 1));
  EXPECT_TRUE(store->UndeliveredOrders("game").empty());
  SeeRewards(*screen);
}

TEST_F(OffersTest, AnOfferForMoneyIsBoughtOnceHoweverOftenItIsPressed) {
  const auto offer = services->Caches->PlayerShopCache->Stock().SpecialOffers.at(0);
  const auto [gems, coins] = Money();
  const ScreenReports reports(*services);
  Open(offer);
  t.Step(1);
  Button& buy = t.Get<Button>("OfferInfoView/Buy");
  for (int press = 0; press < 3; ++press) buy.Clicked();
  ASSERT_TRUE(Until([&] { return offer->SoldOut(); }));
  SeeRewards(*screen);
  EXPECT_EQ(payer->asked, 1);
  EXPECT_TRUE(services->Caches->PlayerCache->Profile().IsPayer);  // payers see fewer ads
  EXPECT_EQ(backed, "bought ");
  EXPECT_EQ(reports.Of("SoftCurrencyVar", {"Kind"}), "OfferBagRewardOnChest, ");  // reported once
  EXPECT_GE(Money().first, gems + 500);  // plus whatever was in the bag
  EXPECT_GE(Money().second, coins + 2000);
  const auto has = Money();
  Load();
  EXPECT_EQ(Money(), has);
}

// The program ended after each payment, before the goods were delivered.
TEST_F(OffersTest, WhatWasPaidForIsDeliveredAtTheNextStartWithAllThatComesWithIt) {
  const metagame::MetagameCacheCollection& caches = *services->Caches;
  const auto chain = FetchRollingOffer();
  LoadShop();
  const int32_t gems = Money().first, bank = caches.PiggyBankCache->Current().Level;
  const auto pay = [&](std::string product, const char* pack, const char* type = "") {
    Wait(services->Store->Buy({"game", pack, "com.orvaneworks.courtfall." + product, pack, type}));
  };
  pay("gems500", "gems500");
  pay("premium.weekly", "pass_weekly");
  pay("streak1", "streak1-3");
  pay("piggybank1", "piggyBank", "piggyBank");
  caches.PlayerShopCache->AddPendingOrders(services->Store->UndeliveredOrders("game"));
  caches.RollingOfferCache->UpdateCache(json::Value());  // loaded again during the delivery
  const ScreenReports reports(*services);
  const auto delivering =
      PresentPendingOrders(screen.get(), services, std::make_shared<NullWalletViewController>());
  EXPECT_TRUE(t.Shown("BagOpenView"));  // while the player waits
  ASSERT_TRUE(Until([&] {
    t.Step(0.1);
    if (t.Shown("BagOpenView/Background")) t.Get<Button>("BagOpenView/Background").Clicked();
    return delivering.IsEnded();
  }));
  EXPECT_TRUE(services->Store->UndeliveredOrders("game").empty());
  std::string paid;
  for (const char* product : {"gems500", "premium.weekly", "streak1", "piggybank1"})
    paid += std::string("com.orvaneworks.courtfall.") + product + ", ";
  EXPECT_EQ(reports.Of("PurchaseCompleted", {"productSku"}), paid);
  EXPECT_GE(Money().first, gems + 500 + 150);
  EXPECT_TRUE(caches.PremiumCache->IsActive());
  ASSERT_TRUE(Until([&] {
    const auto fetched = caches.RollingOfferCache->Find(chain->Id);
    return fetched && fetched->PurchaseCount() == 3;
  }));
  EXPECT_EQ(caches.PiggyBankCache->Current().Level, bank + 1);
}

TEST_F(OffersTest, APopupSaysThatAnOfferIsLimitedAndHowManyAreLeft) {
  const auto offer =
      std::make_shared<metagame::Offer>(*services->Caches->PlayerShopCache->Stock().RemoteOffers.at(0));
  offer->Metadata.Customization.IsLimitedOffer = true;
  offer->PurchaseLimit = 3;
  Open(offer);
  t.Step(1);
  EXPECT_EQ(t.Read("OfferView/Note"), "Limited edition");
  EXPECT_EQ(t.Read("OfferView/Footnote"), "3 left");
}

TEST_F(OffersTest, ShowsWhatItHoldsAndExplainsWhatIsSpecial) {
  using Boosters = metagame::MetagameBoostersConfig;
  metagame::PackReward reward{.SoftCurrency = 2000, .Tickets = {{"gacha_academy", 1}}};
  reward.Boosters = {{std::string(Boosters::kWildcardRareId), 1},
                     {std::string(Boosters::kEnergyDrinkBoosterId), 1},
                     {std::string(Boosters::kSMShardWildId), 1}};
  const std::vector<OfferCell> cells = OfferContents(services, *OfferOf(std::move(reward)), false);
  ASSERT_EQ(cells.size(), 5);
  EXPECT_EQ(cells[0].Sprite->AssetOrDefault()->name, "coin_pile");  // like 2,640 coins in the shop
  EXPECT_EQ(cells[1].Id, Boosters::kWildcardRareId);
  EXPECT_EQ(cells[2].Id, "");
  EXPECT_EQ(cells[3].Id, Boosters::kSMShardWildId);
  EXPECT_EQ(cells[4].Id, "");
}

// The price is on the right in the older arrangement, on the left in the newer one.
TEST_F(OffersTest, OffersOfChampionsAndBagsKeepTheirLookWhereTheyHaveRoomForIt) {
  using Type = metagame::OfferContentType;
  using enum OfferView::Layout;
  configuration::RemoteConfiguration remote = services->Configuration->RemoteConfiguration();
  remote.EnableOffersRevamp = remote.EnableDetailedOffers = true;
  std::const_pointer_cast<configuration::IRuntimeConfiguration>(services->Configuration)
      ->UpdateRemoteConfiguration(std::move(remote));
  const struct {
    Type type;
    OfferView::Layout layout;
    bool isDetailed, isRevamped;
  } cases[] = {{Type::Default, Whole, true, false},
               {Type::CharacterOffer, Whole, false, false},
               {Type::BagItemOffer, Popup, false, false},
               {Type::CharacterUnlockedOffer, Half, true, false},
               {Type::RollingOffer, Whole, false, true}};
  for (const auto& [type, layout, isDetailed, isRevamped] : cases) {
    const auto offer = OfferOf({.Chests = {{"gold", 2}}, .ChestsTour = "Tour1"});
    offer->Metadata.Customization.ContentType = type;
    const auto shown = core::Make<OfferViewController>(services, offer, layout,
                                                       std::make_shared<NullWalletViewController>());
    shown->SetActiveStateTo(true);
    EXPECT_EQ(shown->View()->GetObject().GetInChildren<OfferDetailView>() != nullptr, isDetailed)
        << core::Name(type);
    const float price = t.Find("OfferView/Buy").WorldRect().Center().x;
    EXPECT_EQ(layout != Half && price < 0, isRevamped) << core::Name(type);
    shown->Destroy();
    t.Step();
  }
}

// Some champions are as bright as white, others nearly black.
TEST_F(OffersTest, TheSmallPrintStandsOutFromTheColoursOfEachChampion) {
  const auto brightness = [](core::Color color) {
    return 0.3f * color.r + 0.59f * color.g + 0.11f * color.b;
  };
  for (const auto* champion :
       services->Configs->ItemsConfig->GetAllItemsOfType(metagame::ItemType::CHARACTER)) {
    const auto offer = OfferOf({.Items = {{champion->Id, 2}}});
    offer->Metadata.Customization.ContentType = metagame::OfferContentType::CharacterUnlockedOffer;
    const auto shown = core::Make<OfferViewController>(services, offer, OfferView::Layout::Whole,
                                                       std::make_shared<NullWalletViewController>());
    shown->PresentImplementation();
    const core::Color ground =
                          services->ItemAssets->GetCharacterItemAsset(champion->Id).Color.Evaluate(0.85f),
                      words = t.Get<Text>("OfferView/Footnote").look.fill.At(0);
    EXPECT_GT(std::abs(brightness(words) - brightness(ground)), 0.4f)
        << services->ItemAssets->GetItemName(champion->Id).Text;
    shown->Destroy();
    t.Step();
  }
}

TEST_F(OffersTest, AnOfferBesideAnotherNamesItsBag) {
  const auto shown =
      core::Make<OfferViewController>(services, OfferOf({.Chests = {{"gold", 1}}, .ChestsTour = "Tour1"}),
                                      OfferView::Layout::Half, std::make_shared<NullWalletViewController>());
  const auto texts = shown->View()->GetObject().GetAllInChildren<Text>(core::Including::Inactive);
  EXPECT_NE(std::ranges::find(texts, "Gold bag - Tour 1", &Text::GetText), texts.end());
}

TEST_F(OffersTest, AnOfferThatIsOverGoes) {
  const auto past =
      std::make_shared<metagame::Offer>(*services->Caches->PlayerShopCache->Stock().SpecialOffers.at(0));
  past->ExpirationTime = 1;
  Open(past);
  t.Until([&] { return backed == "left "; });
  EXPECT_FALSE(t.Shown("OfferInfoView"));
}

TEST_F(OffersTest, ARollingOfferGoesOnStepByStep) {
  const auto offer = FetchRollingOffer();
  const ScreenReports reports(*services);
  ViewController& popup = Open(offer);
  std::string first, states;
  for (int32_t step = 0; step < 6; ++step) {
    const std::string milestone = "RollingOfferMilestoneView[" + std::to_string(std::max(0, step - 3)) + "]";
    first += t.Read("RollingOfferMilestoneView[0]");
    t.Click(milestone + "/Buy");
    ASSERT_TRUE(Until([&] { return offer->PurchaseCount() == step + 1; }));
    SeeRewards(popup);
    for (int i = 0; i < 30; ++i) t.Step(0.1);
  }
  EXPECT_EQ(first, "123444");
  for (const char* event : {"RollingOfferMilestonePurchaseRequest", "RollingOfferMilestonePurchaseSuccess"})
    EXPECT_EQ(reports.Of(event, {"MilestoneNumber"}), "1, 2, 3, 4, 5, 6, ") << event;
  EXPECT_EQ(payer->asked, 2);
  EXPECT_EQ(t.Read("RollingOfferMilestoneView[2]/Claimed"), "Claimed");
  const auto has = Money();
  EXPECT_GE(has.first, 100 + 10 + 150 + 500);
  EXPECT_GE(has.second, 1000 + 100 + 300);
  Load();
  EXPECT_EQ(Money(), has);
}

TEST_F(OffersTest, WhatAClosedPopupHasBoughtIsShownOnTheScreenBelow) {
  const auto offer = FetchRollingOffer();
  ViewController& popup = Open(offer);
  t.Click("RollingOfferMilestoneView[0]/Buy");
  popup.SelfDismiss();
  ASSERT_TRUE(Until([&] { return t.Shown("BagOpenView"); }));
  EXPECT_EQ(offer->PurchaseCount(), 1);
  SeeRewards(*screen);

  const auto wallet = CreateWalletViewController(services);
  screen->AttachViewController(wallet, RelativeViewPlacement::Above);
  wallet->AddOnView(*screen->View());
  OfferGems(screen.get(), services, {.MissingGems = 20, .Location = "Menu"}, wallet).Forget();
  ASSERT_TRUE(Until([&] { return t.Shown("GemsPromotionView"); }));
  t.Step(1);
  t.Click("GemsPromotionView/ShopGemsViewCell[0]/Buy");
  screen->PresentedViewController()->SelfDismiss();
  EXPECT_TRUE(Until([&] { return wallet->TView().IsCounting(); }));
}

// The player has bought this step on another device.
TEST_F(OffersTest, AStepBoughtOnAnotherDeviceRestartsTheGame) {
  const auto offer = FetchRollingOffer();
  Wait(online->queue->RequestAsync("metagame.rollingOfferHandler.purchaseRollingOffer",
                                   json::Object({{"AccessToken", online->accessToken},
                                                 {"RollingOfferID", offer->Id},
                                                 {"milestoneID", offer->Milestones[0].Id}})));
  int restarts = 0;
  services->RestartGame = [&] { ++restarts; };
  Open(offer);
  t.Click("RollingOfferMilestoneView[0]/Buy");
  ASSERT_TRUE(Until([&] { return restarts > 0; }));
  EXPECT_EQ(offer->PurchaseCount(), 0);
}

// What an order brings depends on what has gathered: coins from matches, gems of a badge, a full piggy bank.
TEST_F(OffersTest, WhatHasGatheredIsSoldAsItIs) {
  backend::Services& server = backend->GetServices();
  server.Change([&] {
    backend::Player& player = *online->account;
    player.data.Set("coinsPiggyBank", json::Object({{"softCurrency", 2340}, {"timesBought", 0}}));
    player.data.Set("numberOfWins", 50);
    backend::ChampionBadges badges(server, player);
    badges.Fill(100);
    badges.Claim("");  // the first badge is free
    badges.Fill(100);
    return json::Value();
  });
  services->Caches->CoinsPiggyBankCache->UpdateCache(
      Wait(services->ClientQueue->RequestAsync("metagame.coinsPiggyBankHandler.get")));
  const auto client = CreateShopClient(services);
  const auto buy = [&](const char* product, const char* pack, const char* type) {
    return Wait(client->PurchaseSKUAsync(std::string("com.orvaneworks.courtfall.") + product, pack, type))
        .Reward.PackReward;
  };
  Load();
  const auto [gems, coins] = Money();
  const int32_t ofBadge = buy("badge2", "badge2", "badge").HardCurrency;
  EXPECT_GT(ofBadge, 0);
  EXPECT_EQ(buy("coinsbank", "coinsbank", "").SoftCurrency, 2340);
  EXPECT_EQ(services->Caches->CoinsPiggyBankCache->Value()->TimesBought, 1);
  const metagame::PackReward bank = buy("piggybank1", "piggyBank", "piggyBank");
  EXPECT_EQ(bank.SoftCurrency, 1500);
  int32_t cards = 0;
  for (const auto& [id, count] : bank.Items) cards += count;
  EXPECT_EQ(cards, 24);
  EXPECT_EQ(Money(), std::pair(gems + ofBadge, coins + 2340 + 1500));
  const auto has = Has();
  Load();
  EXPECT_EQ(Has(), has);
}

// Buys the coins' piggy bank, the bargain after two defeats, and a ticket for the moving target.
TEST_F(OffersTest, WhatHasAScreenOfItsOwnIsBoughtOnceAndArrives) {
  const metagame::MetagameCacheCollection& caches = *services->Caches;
  backend::Services& server = backend->GetServices();
  const auto wallet = std::make_shared<NullWalletViewController>();
  const auto buy = [&](const ViewController::Pointer& popup, const std::string& button, int32_t gems,
                       int64_t coins) {
    const auto before = Money();
    screen->PresentViewController(popup);
    t.Step(1);
    t.Click(button);
    EXPECT_TRUE(Until([&] { return Money() == std::pair(before.first + gems, before.second + coins); }))
        << button;
    ASSERT_TRUE(Until([&] { return online->lanes->GetQueueSize() == 0 && !screen->Presenting(); })) << button;
    const auto after = Money();
    Load();
    EXPECT_EQ(Money(), after) << button;
  };

  online->account->data.Set("coinsPiggyBank", json::Object({{"softCurrency", 2340}, {"timesBought", 0}}));
  caches.CoinsPiggyBankCache->UpdateCache(
      Wait(services->ClientQueue->RequestAsync("metagame.coinsPiggyBankHandler.get")));
  buy(CreateCoinsPiggyBankPopupViewController(services, wallet), "CoinsPiggyBankPopUpView/Buy", 0, 2340);
  EXPECT_EQ(payer->asked, 1);
  EXPECT_EQ(online->account->data["coinsPiggyBank"]["softCurrency"],
            services->Configs->CoinsPiggyBankConfig->InitialCoins);

  const protos::PurchasePack bargain = backend::OfferAfterDefeat(server, *online->account, "Tour1");
  match::MatchEndOfferMessage offer;
  offer.Id = bargain.packid();
  offer.SoftCurrencyReward = bargain.reward().softcurrency();
  offer.HardCurrencyCost = bargain.buyinfo().hardcurrency();
  caches.OneTimeOfferCache->AddOneTimeOffer("Tour1", offer);
  buy(CreateDoubleLossOfferViewController(services, wallet), "DoubleLossOfferView/Buy", -10, 250);
  EXPECT_FALSE(caches.OneTimeOfferCache->HasValidOffer());
  caches.OneTimeOfferCache->AddOneTimeOffer("Tour1", offer);
  const auto late = CreateDoubleLossOfferViewController(services, wallet);
  caches.OneTimeOfferCache->ResetOffer();  // its time is over
  buy(late, "DoubleLossOfferView/Buy", 0, 0);
  caches.OneTimeOfferCache->AddOneTimeOffer("Tour1", offer);
  const ScreenReports reports(*services);
  const auto refuse = [&](const std::function<void(ViewController&)>& close) {
    const auto popup = CreateDoubleLossOfferViewController(services, wallet);
    screen->PresentViewController(popup);
    t.Step(1);
    close(*popup);
    t.Until([&] { return !t.Shown("DoubleLossOfferView"); });
  };
  refuse([](ViewController& popup) { popup.OnApplicationBackKeyPressed(); });
  EXPECT_EQ(reports.Of("DoubleDefeatOfferPopUpClick", {"Reason"}), "");
  refuse([&](ViewController&) { t.Click("DoubleLossOfferView/Close"); });
  EXPECT_EQ(reports.Of("DoubleDefeatOfferPopUpClick", {"Reason"}), "CloseClicked, ");

  const metagame::MetagameBullseyeCache& bullseye = *caches.EventsCache->BullseyeCache();
  while (bullseye.CurrentBullseye()->TicketsFree + bullseye.CurrentBullseye()->Tickets > 0)
    caches.EventsCache->BullseyeCache()->SpendTicket();
  const auto setup = CreateBullseyeSetupViewController(services);
  int plays = 0;
  const core::Connection playing = setup->Play.Add([&] {
    ++plays;
    setup->Close();
  });
  buy(setup, "bullseye1/Buy", -25, 0);
  EXPECT_EQ(plays, 1);
  EXPECT_EQ(backend::Wallet(*online->account).Balance("bullseyeTicket"), 1);
}

TEST_F(OffersTest, BuyingAnOwnedOutfitAgainAsksFirst) {
  const auto shipped = services->Caches->PlayerShopCache->Stock().SpecialOffers.at(0);
  const auto pack = std::make_shared<metagame::PurchasePackData>(*shipped->Pack);
  pack->Reward.Skins = {LateDownloadsTest::Outfit};
  const auto offer = std::make_shared<metagame::Offer>(*shipped);
  offer->Pack = pack;
  services->Caches->PlayerInventoryCache->EarnSkin(LateDownloadsTest::Outfit);
  Open(offer);
  t.Step(1);
  for (const char* answer : {"Button1", "Button2"}) {
    EXPECT_EQ(payer->asked, 0);
    t.Click("OfferInfoView/Buy");
    t.Until([&] { return t.Shown("GenericPopupView/Title"); });
    t.Step(0.5);
    t.Click(std::string("GenericPopupView/") + answer);
    t.Until([&] { return !t.Shown("GenericPopupView/Title"); });
  }
  ASSERT_TRUE(Until([&] { return shipped->SoldOut(); }));
  SeeRewards(*screen);
  EXPECT_EQ(payer->asked, 1);
}

TEST_F(OffersTest, ANewCharacterComesWithAnOfferOfCards) {
  const auto client = CreateShopClient(services);
  const auto& offers = services->Caches->PlayerShopCache->Stock().RemoteOffers;
  const auto ask = [&](const std::string& id) {
    Wait(client->GetNewCharacterUnlockedOffer(id).WithoutValue());
    return std::ranges::find(offers, id, [](const auto& offer) { return offer->Id; });
  };
  const std::string first = services->Caches->PlayerInventoryCache->GetAllCharacters().at(0)->Id;
  EXPECT_EQ(ask(first), offers.end());  // the player has had this champion from the start
  std::string id;
  for (const auto* character : services->Configs->ItemsConfig->GetAllItemsOfType(match::ItemType::CHARACTER))
    if (character->Id != first && !services->Configs->ItemsConfig->IsSecondary(character->Id))
      id = character->Id;
  backend->GetServices().Change([&] {
    return backend::Wallet(*online->account)
        .Grant(backend->GetServices(), json::Array({json::Object({{"id", id}, {"quantity", 1}})}));
  });
  const auto offer = ask(id);
  ASSERT_NE(offer, offers.end());
  const std::string name = services->ItemAssets->GetItemName(id).Text;
  std::vector<std::string> named;
  for (const OfferCell& cell : OfferContents(services, **offer, false))
    if (cell.Text.Text.find(name) != std::string::npos) named.push_back(cell.Text.Text);
  EXPECT_EQ(named, std::vector{"x2 " + name});  // named only once, beside the picture
  const auto bought = Wait(client->BuyRemoteOfferWithCurrency(*offer, false));
  EXPECT_EQ(bought.Reward.PackReward.Items.at(id), 2);
  EXPECT_EQ(Money(), std::pair(0, int64_t{3000}));
}

TEST_F(LateDownloadsTest, AnOfferedOutfitIsADarkFigureUntilTheChampionWearsIt) {
  const auto offer =
      std::make_shared<metagame::Offer>(*services->Caches->PlayerShopCache->Stock().RemoteOffers.at(0));
  const auto pack = std::make_shared<metagame::PurchasePackData>(*offer->Pack);
  pack->Reward = {.SoftCurrency = 100, .Skins = {Outfit}};
  offer->Pack = pack;
  hub->PresentViewController(
      CreateOfferInfoViewController(services, offer, std::make_shared<NullWalletViewController>(), "Menu"));
  t.Step(1);
  const auto picture = t.Find("OfferInfoView/CharacterPicture").GetObject().GetAllInChildren<Image>();
  ASSERT_FALSE(picture.empty());
  const core::Color& color = picture.back()->color;
  EXPECT_LT(color.r + color.g + color.b, 0.5f);
  library->CancelAssetBundleDownload(Bundle);  // the download is repeated by itself
  t.Step(1);
  EXPECT_LT(color.r + color.g + color.b, 0.5f);
  library->AllowQueuedDownloads(true);
  EXPECT_TRUE(Until([&] { return color == core::Color::White; }));
  EXPECT_TRUE(services->ItemAssets->IsSkinDownloaded(Outfit));
}

using ChainLooksTest = assets::LibraryTest;

TEST_F(ChainLooksTest, WhatIsWrongInAThemeIsReportedOnceAndLooksAsUsual) {
  WriteList(R"({"viewsassetbundle": {"builtIn": true}, "rollingofferassetbundle": {"builtIn": true}})");
  Write("rollingofferassetbundle/offers", R"({
      "Streak": {"type": "RollingOfferTheme", "Milestones": ["Gold", "Lost"]},
      "Gold": {"type": "OfferAssets"},
      "RollingOfferBlueMilestone": {"type": "OfferAssets"},
      "RollingOfferGreenMilestone": {"type": "OfferAssets"},
      "RollingOfferPurpleMilestone": {"type": "OfferAssets"}})");
  const RollingOfferAssetsFactory looks(Start(/*hasStorage=*/false));
  const std::string blue = "RollingOfferBlueMilestone", green = "RollingOfferGreenMilestone",
                    purple = "RollingOfferPurpleMilestone";
  const std::vector usual{blue, green, purple, blue};
  const std::tuple<const char*, std::vector<std::string>, const char*> cases[] = {
      {"", usual, nullptr},
      {"Unknown", usual, nullptr},
      {"Gold", usual, "not a RollingOfferTheme: Gold"},
      {"Streak", {"Gold", green, "Gold", blue}, "not in the bundle: Lost"}};
  for (const auto& [theme, expected, report] : cases) {
    const logging::Capture log;
    std::vector<std::string> steps;
    for (int32_t step = 0; step < 4; ++step)
      steps.push_back(looks.GetCustomizationFor({looks.AssetBundleName(), theme}, step).Name);
    EXPECT_EQ(steps, expected) << theme;
    EXPECT_EQ(log.Lines().size(), report ? 1u : 0u) << theme;
    EXPECT_TRUE(!report || log.Contains(report)) << theme;
  }
}

}  // namespace
}  // namespace ui
