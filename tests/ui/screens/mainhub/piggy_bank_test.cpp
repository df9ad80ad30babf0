#include "metagame/shop/piggy_bank.h"

#include "backend/shop/piggy_banks.h"
#include "backend/wallet.h"
#include "presentation/assembly/match_art.h"
#include "ui/screens/mainhub/hub_test.h"
#include "ui/screens/mainhub/main_menu.h"
#include "ui/screens/mainhub/popups/piggy_bank_popups.h"
#include "ui/screens/mainhub/popups/popup_sequence.h"
#include "ui/screens/offers/paying_player.h"

namespace ui {
namespace {

struct PiggyBankTest : PayingPlayerTest {
  PiggyBankTest() {
    backend::Services& server = backend->GetServices();
    server.Change([&] {
      backend::Wallet(*online->account).Add("trophies", 150);
      for (int bag = 0; bag < 8; ++bag) backend::FillPiggyBank(server, *online->account, "king");
      return json::Value();
    });
    Load();
    services->Caches->PiggyBankCache->UpdateCache(Wait(CreateShopClient(services)->UpdateShop()));
    services->Matches = std::make_shared<FakeMatches>();
    hub = CreateMainHubViewController(
        services,
        core::Make<presentation::MatchArt>(services->AssetBundleLibrary, services->Configs->TourConfig));
    hub->Context()->Home->Popups().Suppressed = true;
    services->Wireframe->PresentViewController(hub);
    t.Step(2);
  }
  std::shared_ptr<MainHubViewController> hub;
};

TEST_F(PiggyBankTest, AFullBankOpensInTheShopAndLeadsBackThere) {
  const auto bank = services->Caches->PiggyBankCache;
  ASSERT_TRUE(bank->IsFull());
  hub->Show(MainHubTab::Shop);
  t.Step(1);
  const auto [gems, coins] = Money();
  const core::Task<> buying = BuyPiggyBank(hub->Context(), "Shop", {});
  ASSERT_TRUE(Until([&] { return bank->Current().Level == 2; }));
  EXPECT_FALSE(t.Shown("TabBar"));
  SeeRewards(*hub);
  ASSERT_TRUE(Until([&] { return buying.IsEnded(); }));
  EXPECT_EQ(Money(), std::pair(gems - 50, coins + 1500));
  EXPECT_TRUE(t.Shown("TabBar"));
  EXPECT_TRUE(hub->IsShown(MainHubTab::Shop));
  EXPECT_FALSE(t.Shown("MainMenuView"));
  Load();
  EXPECT_EQ(Money(), std::pair(gems - 50, coins + 1500));

  // Operators offer the first bank for money. By the time the player sees the offer, the second one is full.
  const auto shop = services->Caches->PlayerShopCache;
  shop->PiggyBankContextualOffer = {
      std::string(services->Configs->PiggyBankConfig->GetIAPByPiggyBankLevel(1)), 1};
  backend::Services& server = backend->GetServices();
  server.Change([&] {
    for (int bag = 0; bag < 20; ++bag) backend::FillPiggyBank(server, *online->account, "king");
    return json::Value();
  });
  bank->UpdateCache(Wait(CreateShopClient(services)->UpdateShop()));
  ASSERT_TRUE(bank->IsFull());
  ShowPiggyBankContextualOffer(*hub->Context(), {});
  t.Step(1);
  t.Click("PiggyBankPopupView/Buy");
  ASSERT_TRUE(Until([&] { return bank->Current().Level == 3; }));
  t.Until([&] { return t.Shown("BagOpenView"); });
  SeeRewards(*hub);
  EXPECT_EQ(Money(), std::pair(gems - 50, coins + 4500));
}

TEST_F(PiggyBankTest, ARefusedOpeningGivesTheGemsBack) {
  core::ReplaceFile(core::Folders::Data() / "backend/controls.json",
                    R"({"answers": {"metagame.piggyBankHandler.open": {"code": "DOZ-403"}}})");
  const auto before = Money();
  ShowPiggyBankOffer(*hub->Context(), "MainScreen", {});
  t.Step(1);
  t.Click("PiggyBankPopupView/Buy");
  t.Until([&] { return !t.Shown("PiggyBankPopupView"); });
  ASSERT_TRUE(Until([&] { return t.Shown("TabBar") && !hub->Presenting(); }));
  EXPECT_EQ(Money(), before);
}

TEST_F(PiggyBankTest, PlayersWithTooFewGemsAreOfferedSome) {
  services->Caches->PlayerCache->UpdateCurrencyRewards(49, 0);
  ShowPiggyBankOffer(*hub->Context(), "MainScreen", {});
  t.Step(1);
  t.Click("PiggyBankPopupView/Buy");
  ASSERT_TRUE(Until([&] { return t.Shown("GemsPromotionView"); }));
  EXPECT_EQ(services->Caches->PlayerCache->HardCurrency(), 49);
}

}  // namespace
}  // namespace ui
