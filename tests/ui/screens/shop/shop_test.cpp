/*
 * Drives the shop's buy button, coin cell, card-flight counter and coin popup through a real
 * canvas, with a driver that clicks objects by path, reads their text and steps time. Each test
 * builds its own view on the fixture's canvas or presents a popup, then checks what a player would
 * see or what callbacks report. Much of the checking concerns timing: prices arriving late,
 * animations overlapping, answers held back until a popup has left.
 */
#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "engine/ui/canvas.h"
#include "engine/ui/driver.h"
#include "ui/art/icons.h"
#include "ui/kit/localization/localization.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/shop/buy_coins_popup.h"
#include "ui/screens/shop/coins_cell.h"
#include "ui/screens/shop/purchase_animations.h"

namespace ui {
namespace {

struct ShopTest : core::EngineTest {
  // Members are initialised before this body runs, so the canvas already exists when icons and
  // language are set; views must be created after it, in the test bodies. English is fixed because
  // the tests compare displayed text.
  ShopTest() {
    art::ProvideIcons();
    Localization::SetPreferredLanguageAsync("en").Forget();
  }
  ~ShopTest() override { Localization::Reset(); }

  Driver t;
  Canvas& canvas = Canvas::Create("Shop");
};

TEST_F(ShopTest, GoodsWaitForTheirPriceInMoney) {
  auto& button = BuyButtonView::Create(canvas);
  core::CompletionSource<std::string> first, second;
  button.SetupIapBuyInfo(first.GetTask());
  EXPECT_FALSE(button.IsInteractable());
  button.SetupIapBuyInfo(second.GetTask());
  first.Complete("1 €");  // too late: the button shows another product by now
  EXPECT_FALSE(button.IsInteractable());
  second.Complete("2 €");
  EXPECT_TRUE(button.IsInteractable());
  EXPECT_EQ(t.Read("Buy"), "2 €");

  // Prices in gems don't wait for the store.
  core::CompletionSource<std::string> third;
  button.SetupIapBuyInfo(third.GetTask());
  button.SetupBuyInfo({.HardCurrency = 1200, .SoftCurrency = 5});
  EXPECT_TRUE(button.IsInteractable());
  // A store price that lands after the switch to gems must not replace the gem price.
  third.Complete("3 €");
  EXPECT_EQ(t.Read("Buy"), "1,200");

  // The source is a temporary that dies with this statement, so no price is ever supplied, and the
  // button is then destroyed while set up with that task.
  button.SetupIapBuyInfo(core::CompletionSource<std::string>().GetTask());
  button.GetObject().DestroyNow();
}

TEST_F(ShopTest, DealsSayHowManyTheirPriceBuysIfOperatorsWantThat) {
  auto& button = BuyButtonView::Create(canvas);
  button.SetupDeal(30, 0);
  EXPECT_EQ(t.Read("Buy"), "30");
  button.SetupDeal(30, 1);
  // Only the start is compared, so whatever follows the price for a count of 1 is left open; a
  // count of 0 above shows the bare price.
  EXPECT_TRUE(t.Read("Buy").starts_with("x1: 30")) << t.Read("Buy");
}

TEST_F(ShopTest, GoodsSayWhatWasChosenAndWhere) {
  auto& cell = ShopCoinsViewCell::Create(canvas);
  theme::RectOf(cell).SetOffset({100, 50});
  std::vector<std::pair<std::string, core::Vector2>> chosen;
  cell.SetupCallback([&](const ShopCoinsInfo& info, core::Vector2 place) {
    chosen.emplace_back(info.cellId, place);
    // The callback replaces itself while still running, which the cell must survive; later clicks
    // then add nothing to the list.
    cell.SetupCallback(nullptr);
  });
  cell.SetupCell({.cellId = "coins1000"}, true);
  t.Click("ShopCoinsViewCell");
  EXPECT_TRUE(chosen.empty());
  cell.SetDisabled(false);
  t.Click("ShopCoinsViewCell");
  t.Click("ShopCoinsViewCell/Buy");
  ASSERT_EQ(chosen.size(), 1u);
  EXPECT_EQ(chosen[0].first, "coins1000");
  EXPECT_EQ(chosen[0].second, core::Vector2(100, 50));
}

TEST_F(ShopTest, TheCounterClimbsToWhatIsOwned) {
  Text& counter = theme::CreateText(canvas, "x7");
  auto& animation = ShopBuyConsumableAnimationManager::Create(counter);
  animation.Setup(7);
  std::vector<int32_t> shown;
  const auto listen = [&](int32_t quantity) { shown.push_back(quantity); };
  // The first argument is the total after the purchase: 7 + 10 = 17 here, then 17 + 3 = 20 below.
  animation.CardsBuyStart(17, 1, {.Quantity = 10}, {}, listen);
  t.Step(0.5);
  animation.CardsBuyStart(20, 0.5f, {.Quantity = 3}, {}, listen);  // while the first cards are still flying
  t.Until([&] { return shown.size() == 9; }, 3);
  // Overlapping batches must not make the shown number drop at any point.
  EXPECT_TRUE(std::ranges::is_sorted(shown));
  EXPECT_EQ(counter.GetText(), "x20");
  EXPECT_FALSE(t.Shown("FlyingCard"));
}

TEST_F(ShopTest, ThePopupForCoinsAnswersOnce) {
  for (const bool buys : {true, false}) {
    const auto popup =
        CreateBuyCoinsPopUpViewController(2640, 140, std::make_shared<NullWalletViewController>());
    std::vector<bool> answers;
    const core::Connection listening =
        popup->Answered.Add([&](bool accepted) { answers.push_back(accepted); });
    popup->PresentImplementation();
    t.Click(buys ? "BuyCoinsPopUpView/Buy" : "BuyCoinsPopUpView/Close");
    EXPECT_TRUE(answers.empty());  // the popup is still leaving
    t.Step(1);
    // Destroying the popup before the comparison means an extra answer sent during teardown would
    // also fail the test.
    popup->Destroy();
    EXPECT_EQ(answers, std::vector{buys});
  }
}

}  // namespace
}  // namespace ui
