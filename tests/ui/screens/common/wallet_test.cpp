/*
 * Checks how the wallet counts up gains and which screen it belongs to. The fixture attaches one
 * wallet to a first screen, and its callbacks write down which currency was touched. The counting
 * tests set the new balance in the player cache before showing the gains, as the wallet works back
 * from it. The last test lays further screens over the first and removes them again, and the
 * wallet follows whichever is on top.
 */
#include "ui/screens/common/wallet.h"

#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/driver.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/art/icons.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/popup/popup.h"
#include "ui/screens/sample_services.h"

namespace ui {
namespace {

struct WalletTest : core::EngineTest {
  WalletTest() {
    art::ProvideIcons();
    services->Wireframe->PresentViewController(screen);
    screen->AttachViewController(wallet, RelativeViewPlacement::Above);
    wallet->AddOnView(screen->TView());
    wallet->SetupCallbacks([this] { opened += "coins "; }, [this] { opened += "gems "; }, nullptr);
    core::Frame::Step();
  }
  ~WalletTest() override { services->Wireframe->Destroy(); }

  Driver t;
  const std::shared_ptr<ClientServices> services = SampleServices();
  const std::shared_ptr<PopupViewController<PopupView>> screen =
      core::Make<PopupViewController<PopupView>>(PopupView::Create("Screen", ""));
  const std::shared_ptr<WalletViewController> wallet = CreateWalletViewController(services);
  std::string opened;
};

TEST_F(WalletTest, CountsWhatFliesIn) {
  // This is the balance after the gains: 1,500 coins and 120 gems. The count therefore starts at
  // 1,500 - 500 = 1,000 and 120 - 20 = 100.
  services->Caches->PlayerCache->UpdateCurrencyRewards(120, 1500);
  bool hasEnded = false;
  wallet->ShowGains(500, 20, {}, core::Completion([&] { hasEnded = true; }));
  EXPECT_EQ(t.Read("WalletView/coin"), "1,000");
  EXPECT_EQ(t.Read("WalletView/gem"), "100");
  // Texts are compared letter by letter, which agrees with the numbers here because those from
  // 1,000 to 1,500 are equally long.
  t.Until([&] { return t.Read("WalletView/coin") > "1,000"; });
  EXPECT_LT(t.Read("WalletView/coin"), "1,500");
  t.Until([&] { return hasEnded; }, 6);
  EXPECT_EQ(t.Read("WalletView/coin"), "1,500");
  EXPECT_EQ(t.Read("WalletView/gem"), "120");
}

TEST_F(WalletTest, WhatIsTakenBackWhileItFliesDoesntCount) {
  services->Caches->PlayerCache->UpdateCurrencyRewards(120, 1500);
  bool hasEnded = false;
  wallet->ShowGains(500, 20, {}, core::Completion([&] { hasEnded = true; }));
  t.Until([&] { return t.Read("WalletView/coin") > "1,000"; });
  // Takes the 500 coins and 20 gems away in mid-flight. The count must end at what the cache
  // holds, not at the target it set out for.
  services->Caches->PlayerCache->UpdateCurrencyRewards(100, 1000);
  t.Until([&] { return hasEnded; }, 6);
  EXPECT_EQ(t.Read("WalletView/coin"), "1,000");
  EXPECT_EQ(t.Read("WalletView/gem"), "100");
}

TEST_F(WalletTest, FollowsTheLastScreenThatUsesItAndEndsWithTheFirst) {
  t.Click("WalletView/coin");
  EXPECT_EQ(opened, "coins ");
  PopupView &second = PopupView::Create("Second", ""), &third = PopupView::Create("Third", "");
  wallet->AddHiddenOnView(second);
  EXPECT_FALSE(t.Shown("WalletView"));
  // The wallet has to be drawn above the screen it is put on, so it must go deeper than 50.
  third.Canvas().depth = 50;
  wallet->AddStaticOnView(third);
  EXPECT_GT(wallet->TView().GetDepth(), 50);
  EXPECT_FALSE(t.Get<Button>("WalletView/gem").IsInteractable());
  wallet->AddStaticOnView(third);  // again, as when the screen returns
  // Although added twice, the third screen is gone for good after one removal, and the second,
  // which hides the wallet, decides again.
  third.Destroy();
  EXPECT_FALSE(t.Shown("WalletView"));
  // Only the first screen is left now, and its callbacks still work.
  wallet->RemoveFromView(second);
  second.Destroy();
  core::Frame::Step();
  t.Click("WalletView/gem");
  EXPECT_EQ(opened, "coins gems ");

  wallet->RemoveFromView(screen->TView());
  core::Frame::Step();
  EXPECT_FALSE(t.Shown("WalletView"));
  bool hasEnded = false;
  wallet->ShowGains(500, 0, {}, core::Completion([&] { hasEnded = true; }));
  // No frame is stepped in between, so the completion has to run within ShowGains; a caller
  // waiting for it would otherwise hang.
  EXPECT_TRUE(hasEnded) << "nobody is left to count";
}

}  // namespace
}  // namespace ui
