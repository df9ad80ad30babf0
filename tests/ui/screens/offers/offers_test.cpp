#include "backend/wallet.h"
#include "engine/core/log.h"
#include "engine/ui/button.h"
#include "engine/ui/driver.h"
#include "foundation/device/native_popups.h"
#include "foundation/device/store.h"
#include "foundation/tasks/engine_main_thread_dispatcher.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/shop/metagame_shop_config.h"
#include "metagame/online_player.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/session_caches.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "metagame/shop/metagame_shop_client.h"
#include "ui/art/icons.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localization.h"
#include "ui/kit/popup/popup.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/offers/offer_info.h"
#include "ui/screens/offers/offer_screen.h"
#include "ui/screens/offers/pending_orders.h"
#include "ui/screens/sample_services.h"

namespace ui {
namespace {

// Whoever is asked for money, pays.
struct Payer final : foundation::INativePopupHandler {
  void Show(const std::string&, const std::string&, std::vector<std::string>,
            std::function<void(int32_t)> onClosed) override {
    ++asked;
    onClosed(0);
  }
  int asked = 0;
};

struct OffersTest : metagame::OnlineTest {
  OffersTest() {
    foundation::EngineMainThreadDispatcher::Initialize();
    art::ProvideIcons();
    Localization::SetPreferredLanguageAsync("en").Forget();
    StartBackend();
    me = std::make_unique<metagame::OnlinePlayer>(*backend);
    services = SampleServices();
    services->MetagameClient = me->client;
    services->ClientQueue = me->queue;
    services->Store = std::make_shared<foundation::TestStore>(payer);
    std::vector<foundation::StoreProduct> products;
    for (const auto& [sku, product] : services->Configs->ShopConfig->Skus())
      products.push_back({sku, product.LocalizedPrice});
    services->Store->SetProducts(products);
    services->Wireframe->PresentViewController(screen);
    Load();
  }
  ~OffersTest() override {
    Until([&] { return me->lanes->GetQueueSize() == 0; });
    services->Wireframe->Destroy();
    Localization::Reset();
  }
  void Load() {
    const json::Value answer = Wait(me->queue->RequestAsync("metagame.playerHandler.getPlayer"));
    metagame::UpdatePlayerCache(*services->Caches, answer["player"]);
    metagame::UpdateInventoryCache(*services->Caches, answer["player"]["inventory"]);
    Wait(CreateShopClient(services)->RefreshShop());
  }
  std::pair<int32_t, int64_t> Money() const {
    const auto& player = *services->Caches->PlayerCache;
    return {player.HardCurrency(), player.SoftCurrency()};
  }
  void Open(std::shared_ptr<const metagame::Offer> offer) {
    const auto popup = CreateOfferInfoViewController(services, std::move(offer),
                                                     std::make_shared<NullWalletViewController>(), "Menu");
    leaving = popup->Backed.Add([this](bool isBought) { backed += isBought ? "bought " : "left "; });
    screen->PresentViewController(popup);
  }
  // Through whatever shows what he got.
  void SeeRewards() {
    ASSERT_TRUE(Until([&] {
      t.Step(0.1);
      if (t.Shown("BagOpenView/Background")) t.Get<Button>("BagOpenView/Background").Clicked();
      return !screen->Presenting();
    }));
  }

  Driver t;
  std::unique_ptr<metagame::OnlinePlayer> me;
  const std::shared_ptr<Payer> payer = std::make_shared<Payer>();
  std::shared_ptr<ClientServices> services;
  const std::shared_ptr<PopupViewController<PopupView>> screen =
      core::Make<PopupViewController<PopupView>>(PopupView::Create("Screen", ""));
  core::Connection leaving;
  std::string backed;
};

TEST_F(OffersTest, WhoLacksGemsGetsSomeAndBuysThen) {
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
  ASSERT_TRUE(Until([&] { return offer->PurchaseCount == 1; }));
  SeeRewards();
  EXPECT_EQ(backed, "bought ");
  EXPECT_EQ(Money(), std::pair(60, int64_t{3000}));
  Load();
  EXPECT_EQ(Money(), std::pair(60, int64_t{3000}));
  Open(offer);
  t.Until([&] { return t.Shown("OfferInfoView"); });
  EXPECT_EQ(offer->RemainingPurchases(), 2);
}

TEST_F(OffersTest, AnOfferForMoneyIsBoughtOnceHoweverOftenItIsPressed) {
  const auto offer = services->Caches->PlayerShopCache->Stock().SpecialOffers.at(0);
  const auto [gems, coins] = Money();
  Open(offer);
  t.Step(1);
  Button& buy = t.Get<Button>("OfferInfoView/Buy");
  for (int press = 0; press < 3; ++press) buy.Clicked();
  ASSERT_TRUE(Until([&] { return offer->SoldOut(); }));
  SeeRewards();
  EXPECT_EQ(payer->asked, 1);
  EXPECT_EQ(backed, "bought ");
  EXPECT_GE(Money().first, gems + 500);  // and what was in the bag
  EXPECT_GE(Money().second, coins + 2000);
  const auto has = Money();
  Load();
  EXPECT_EQ(Money(), has);
}

// The program ended between the payment and the goods.
TEST_F(OffersTest, WhatWasPaidForIsDeliveredAtTheNextStart) {
  const auto [gems, coins] = Money();
  Wait(services->Store->Buy({"game", "transaction", "com.orvaneworks.courtfall.gems500", "gems500", ""}));
  services->Caches->PlayerShopCache->AddPendingOrders(services->Store->Undelivered("game"));
  const auto delivering =
      PresentPendingOrders(screen.get(), services, std::make_shared<NullWalletViewController>());
  ASSERT_TRUE(Until([&] { return Money().first == gems + 500; }));
  SeeRewards();
  ASSERT_TRUE(Until([&] { return delivering.IsEnded(); }));
  EXPECT_TRUE(services->Store->Undelivered("game").empty());
}

TEST_F(OffersTest, AnOfferThatIsOverGoes) {
  const auto past =
      std::make_shared<metagame::Offer>(*services->Caches->PlayerShopCache->Stock().SpecialOffers.at(0));
  past->ExpirationTime = 1;
  Open(past);
  t.Until([&] { return backed == "left "; });
  EXPECT_FALSE(t.Shown("OfferInfoView"));
}

}  // namespace
}  // namespace ui
