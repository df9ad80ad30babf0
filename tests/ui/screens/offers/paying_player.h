/*
 * Lets shop tests spend real-looking money without a device: a TestStore stocked from the shop
 * config asks a Payer, which answers in code, so no native popup has to be tapped.
 * StoreWithCheckout wraps such a store and offers a second way to buy that ends in the same place.
 * PayingPlayerTest ties this to a live back end: it sets the account's wallet to known sums, then
 * reloads the caches, which is where Money reads from.
 */
#pragma once

#include "engine/ui/button.h"
#include "foundation/device/native_popups.h"
#include "foundation/device/store.h"
#include "foundation/tasks/engine_main_thread_dispatcher.h"
#include "metagame/model/shop/metagame_shop_config.h"
#include "metagame/player/player.h"
#include "metagame/shop/metagame_shop_client.h"
#include "ui/kit/localization/localization.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/online_screens.h"

namespace ui {

// Pays whenever asked, unless `pays` is false.
struct Payer final : foundation::INativePopupHandler {
  // Calls onClosed before it returns, so the purchase goes on within the same call. The answer is
  // 0 to pay and 1 to refuse.
  void Show(const std::string&, const std::string&, std::vector<std::string>,
            std::function<void(int32_t)> onClosed) override {
    ++asked;
    onClosed(pays ? 0 : 1);
  }
  int asked = 0;
  bool pays = true;
};

// Stocks the store with every sku of the shop config at its localized price. The caller can keep
// its own pointer to the payer, and so change its answer after the store is made.
inline std::shared_ptr<foundation::IStore> OpenStore(const metagame::MetagameConfigCollection& configs,
                                                     std::shared_ptr<Payer> payer) {
  const auto store = std::make_shared<foundation::TestStore>(std::move(payer));
  std::vector<foundation::StoreProduct> products;
  for (const auto& [sku, product] : configs.ShopConfig->Skus())
    products.push_back({sku, product.LocalizedPrice});
  store->SetProducts(std::move(products));
  return store;
}

// The store of a device on which the game's maker has a payment page of its own.
struct StoreWithCheckout final : foundation::IStore {
  struct Checkout final : foundation::IWebCheckout {
    core::Task<foundation::StoreOutcome> Buy(foundation::StoreOrder order) override {
      // Counts purchases made through the checkout alone. Those made through the outer store's Buy
      // leave it as it is, so a test can tell which way was taken.
      ++sold;
      return store->Buy(std::move(order));
    }
    std::shared_ptr<foundation::IStore> store;
    int sold = 0;
  };
  // The wrapped store must not be null, as the methods below use it unchecked. It lives in the
  // checkout, so both ways of buying share one list of products and orders.
  explicit StoreWithCheckout(std::shared_ptr<foundation::IStore> store) {
    checkout->store = std::move(store);
  }

  void SetProducts(std::vector<foundation::StoreProduct> products) override {
    checkout->store->SetProducts(std::move(products));
  }
  const std::vector<foundation::StoreProduct>& Products() const override {
    return checkout->store->Products();
  }
  core::Task<foundation::StoreOutcome> Buy(foundation::StoreOrder order) override {
    return checkout->store->Buy(std::move(order));
  }
  std::vector<foundation::StoreOrder> UndeliveredOrders(std::string_view owner) const override {
    return checkout->store->UndeliveredOrders(owner);
  }
  void Finish(const std::string& transactionId) override { checkout->store->Finish(transactionId); }
  std::shared_ptr<foundation::IWebCheckout> WebCheckout() override { return checkout; }

  const std::shared_ptr<Checkout> checkout = std::make_shared<Checkout>();
};

// A player with 100 gems and 1,000 coins.
struct PayingPlayerTest : OnlineScreensTest {
  PayingPlayerTest() {
    foundation::EngineMainThreadDispatcher::Initialize();
    Localization::SetPreferredLanguageAsync("en").Forget();
    services->MetagameClient = online->client;
    const_cast<metagame::Player&>(services->Caches->PlayerCache->GetPlayer())
        .Save(online->accessToken, online->id);
    services->Store = OpenStore(*services->Configs, payer);
    // Adds the difference rather than a sum, so the result doesn't depend on what a new player
    // starts with: a balance of 250 gems gets -150 and ends at 100.
    backend->GetServices().Change([&] {
      backend::Wallet wallet(*online->account);
      wallet.Add("hardCurrency", 100 - wallet.Balance("hardCurrency"));
      wallet.Add("softCurrency", 1000 - wallet.Balance("softCurrency"));
      return json::Value();
    });
    // Must follow the wallet change. The base constructor has already filled the caches, but with
    // the old balances.
    Load();
  }
  ~PayingPlayerTest() override {
    // Lets queued requests finish while the screens and the back end still exist. The base
    // destructor and the members' destruction come after this body.
    Until([&] { return online->lanes->GetQueueSize() == 0; });
    services->Wireframe->Destroy();
    Localization::Reset();
  }
  // Hides the base method rather than overriding it, so the base constructor runs its own version,
  // without the shop.
  void Load() {
    OnlineScreensTest::Load();
    Wait(CreateShopClient(services)->RefreshShop());
  }
  // Gems come first, then coins: {100, 1000} for a fresh fixture. The sums are the caches', not
  // the back end's.
  std::pair<int32_t, int64_t> Money() const {
    const auto& player = *services->Caches->PlayerCache;
    return {player.HardCurrency(), player.SoftCurrency()};
  }
  // Taps through everything that shows rewards over a screen.
  void SeeRewards(const ViewController& over) {
    // The condition itself moves time on, by 0.1 a try, and taps the bag whenever it is shown. It
    // ends once `over` presents nothing more.
    ASSERT_TRUE(Until([&] {
      t.Step(0.1);
      if (t.Shown("BagOpenView/Background")) t.Get<Button>("BagOpenView/Background").Clicked();
      return !over.Presenting();
    }));
  }

  const std::shared_ptr<Payer> payer = std::make_shared<Payer>();
};

}  // namespace ui
