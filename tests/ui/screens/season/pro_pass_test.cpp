/*
 * Sells the pass through its popup and checks what the player has afterwards: the prizes, the
 * state of the pass and whether the player counts as a payer. The fixture's payer decides whether
 * a purchase is paid and counts how often it was asked, which tells a cancelled purchase from one
 * that never got that far. The tests of ProPassTest call Restart before they open a screen, so the
 * caches hold what the backend has. The last two tests cover the popup's look under remote
 * settings and the popup that begins a season.
 */
#include "backend/events/season_track.h"
#include "metagame/progress/metagame_season_cache.h"
#include "metagame/shop/premium.h"
#include "ui/screens/mainhub/hub_test.h"
#include "ui/screens/mainhub/popups/season_popups.h"
#include "ui/screens/offers/paying_player.h"
#include "ui/screens/season/battle_pass.h"
#include "ui/screens/season/pro_pass_popup.h"
#include "ui/screens/season/pro_pass_purchase.h"

namespace ui {
namespace {

struct ProPassTest : PayingPlayerTest {
  backend::SeasonTrack Track() { return backend::SeasonTrack(*online->account, backend->GetServices()); }
  // Loads the pass and the seasons as the player's next start would.
  void Restart() {
    services->Caches->PremiumCache->UpdateCache(
        Wait(online->queue->RequestAsync("metagame.premiumHandler.getPlayerPremium")));
    services->Caches->SeasonCache->UpdateCache(
        Wait(online->queue->RequestAsync("metagame.seasonHandler.getSeasons")));
  }
  int32_t Claimable() const {
    return services->Caches->SeasonCache->CurrentSeason()->RewardsTrack.CountClaimableRewards();
  }
};

TEST_F(ProPassTest, ThePassBringsAgainAsManyPrizesAsWereClaimed) {
  backend->GetServices().clock.Move(3);  // the game's clock is behind after a slow login
  // Ten levels of 25 points and two of 90 make twelve. The loop then claims all twelve free
  // prizes, so nothing can be claimed without the pass.
  Track().AddPoints(10 * 25);
  Track().AddPoints(2 * 90);
  for (int level = 0; level < 12; ++level) Track().ClaimNext("free");
  Restart();
  const auto pass = CreateBattlePassViewController(services.get(), nullptr);
  screen->PresentViewController(pass);
  t.Step(1);
  EXPECT_EQ(Claimable(), 0);

  t.Click("BattlePassView/BuyProPass");
  t.Step(1);
  t.Click("BattlePassConversionPopupView/Purchase");
  ASSERT_TRUE(Until([&] { return t.Shown("ProPassPurchaseFeedBackView"); }));
  EXPECT_EQ(payer->asked, 1);
  // The feedback and the popup must both be gone before the rows of the pass can be tapped.
  ASSERT_TRUE(Until([&] {
    t.Step(0.1);
    return !pass->Presenting();
  }));
  // The purchase opens the premium prizes of the twelve levels that were reached before it.
  EXPECT_EQ(t.Read("Tab0/Badge"), "12");
  EXPECT_FALSE(t.Shown("BattlePassView/BuyProPass"));

  const int64_t coins = Has()["coins"];
  t.Click("Row[0]/Premium");
  ASSERT_TRUE(Until([&] { return Has()["coins"] == coins + 5 * 200; }));
  // The server must know of both the pass and the claim: twelve prizes less the one just claimed
  // leave 11.
  Restart();
  EXPECT_TRUE(services->Caches->PremiumCache->IsActive());
  EXPECT_EQ(Claimable(), 11);
}

// Players who have paid see fewer videos for rewards.
TEST_F(ProPassTest, AFreeTrialIsNoPayment) {
  Restart();
  OfferProPass(*screen, services.get(), {.Location = "MainScreen"});
  t.Step(1);
  t.Click("BattlePassConversionPopupView/Purchase");
  ASSERT_TRUE(Until([&] { return t.Shown("ProPassPurchaseFeedBackView"); }));
  EXPECT_EQ(online->account->data["premium"]["type"], json::Value("weekly_free_trial"));
  const auto hasPaid = [&] { return services->Caches->PlayerCache->Profile().IsPayer; };
  EXPECT_FALSE(hasPaid());
  Load();
  EXPECT_FALSE(hasPaid());
  // Buys the plain weekly product through the shop client, without the popup. Unlike the trial, it
  // makes the player a payer once the profile is loaded again.
  Wait(CreateShopClient(services)->PurchaseSKUAsync(
      services->Configs->PremiumConfig->Pricing.WeeklyProductSku(), "pass_weekly"));
  Load();
  EXPECT_TRUE(hasPaid());
}

TEST_F(ProPassTest, ACancelledPurchaseCanBeRepeatedButThePassIsntSoldTwice) {
  constexpr const char* purchase = "BattlePassConversionPopupView/Purchase";
  Restart();
  OfferProPass(*screen, services.get(), {.Location = "MainScreen"});
  t.Step(1);
  // The payer is asked but doesn't pay, so the popup has to stay open with a button that still
  // works.
  payer->pays = false;
  t.Click(purchase);
  ASSERT_TRUE(Until([&] { return payer->asked == 1; }));
  t.Step(1);
  ASSERT_TRUE(t.Shown(purchase));

  payer->pays = true;
  // Both passes are bought straight from the store while the popup is open, so it still offers
  // what the player has by now. Each sku also serves as the transaction id, which keeps the two
  // purchases apart.
  for (const std::string& sku :
       {WeeklyPassSku(services.get()), services->Configs->PremiumConfig->Pricing.MonthlyProductSku()})
    Wait(services->Store->Buy({.Owner = "game", .TransactionId = sku, .Sku = sku}));
  t.Click(purchase);
  ASSERT_TRUE(Until([&] { return t.Shown("ShortLivedMessage"); }));
  EXPECT_EQ(t.Read("ShortLivedMessage"), "You already have the pass.");
  EXPECT_TRUE(Until([&] {
    t.Step(0.1);
    return !t.Shown("BattlePassConversionPopupView");
  }));
}

TEST_F(ProPassTest, ThePopupStaysIfNoStoreIsChosen) {
  constexpr const char* purchase = "BattlePassConversionPopupView/Purchase";
  // The wrapper puts a choice in front of the store it is given. Closing that choice must not
  // reach the payer and must leave the popup usable, while Button1 goes on to the payment.
  services->Store = std::make_shared<StoreWithCheckout>(services->Store);
  Restart();
  OfferProPass(*screen, services.get(), {.Location = "MainScreen"});
  t.Step(1);
  t.Click(purchase);
  t.Step(1);
  t.Click("GenericPopupView/Close");
  t.Step(1);
  EXPECT_EQ(payer->asked, 0);
  t.Click(purchase);
  t.Step(1);
  t.Click("GenericPopupView/Button1");
  EXPECT_TRUE(Until([&] { return payer->asked == 1; }));
}

TEST_F(ProPassTest, OperatorsChooseTheLook) {
  // The cast lets each case write its settings in place, so they hold for the popup that is
  // created right after.
  auto& remote =
      const_cast<configuration::RemoteConfiguration&>(services->Configuration->RemoteConfiguration());
  Restart();
  // A free start needs both the configuration and the caller's OffersFreeTier: the first two cases
  // differ in nothing but the latter. With an empty configuration the player chooses the period,
  // and IsWeeklyPurchase takes that choice away.
  const struct {
    configuration::ProPassPopupConfiguration configuration;
    bool mayStartFree;
    bool choosesPeriod;
    const char* button;
  } cases[] = {
      {{.RevampEnabled = true, .IsWeeklyPurchase = true, .StartFreeTierEnabled = true},
       true,
       false,
       "Start free"},
      {{.RevampEnabled = true, .IsWeeklyPurchase = true, .StartFreeTierEnabled = true},
       false,
       false,
       "Start now"},
      {{}, true, true, "Start now"},
      {{.IsWeeklyPurchase = true}, true, false, "Start now"},
  };
  for (const auto& [configuration, mayStartFree, choosesPeriod, button] : cases) {
    remote.ProPassContextualPopupConfiguration = configuration;
    const auto popup = CreateBattlePassConversionPopupViewController(
        services.get(), {.Location = "MainScreen", .OffersFreeTier = mayStartFree});
    screen->PresentViewController(popup);
    t.Until([&] { return t.Shown("BattlePassConversionPopupView/Purchase"); });
    EXPECT_EQ(t.Shown("BattlePassConversionPopupView/Monthly"), choosesPeriod);
    EXPECT_EQ(t.Read("BattlePassConversionPopupView/Purchase"), button);
    // Closes the popup before the next case, whose popup has the same names for the driver to
    // find.
    popup->SelfDismiss();
    t.Step(0.1);
  }
}

// Each popup is shown once, and offers what this player can use.
TEST_F(HubTest, SeasonsBeginWithAnOfferOrAWelcome) {
  Show();
  const HubContext& context = *hub->Context();
  metagame::PlayerSeason& season = *services->Caches->SeasonCache->CurrentSeason();
  for (const bool hasPass : {false, true}) {
    // Takes back the mark of the round before and lets the start show until the season's end, so
    // the popup is due again.
    season.MarkSeen(metagame::PlayerSeason::kSeenSeasonStart, false);
    season.Season.ShowStartUntil = season.Season.EndTime();
    // An end of 0 lies in the past and means no pass.
    services->Caches->PremiumCache->End = hasPass ? season.Season.EndTime() : 0;
    configuration::RemoteConfiguration remote = services->Configuration->RemoteConfiguration();
    // The order matters: seasons are off first, when nothing may be offered, and on last, so they
    // are on for the popup after the loop.
    for (const bool areSeasonsOn : {false, true}) {
      remote.Premium.Enabled = areSeasonsOn;
      std::const_pointer_cast<configuration::IRuntimeConfiguration>(services->Configuration)
          ->UpdateRemoteConfiguration(remote);
      ASSERT_EQ(IsSeasonStartDue(context), areSeasonsOn);
      if (areSeasonsOn) continue;
      EXPECT_FALSE(OfferProPass(*hub, services, {.Location = "Lineup"}));
    }
    // The task ends when the popup is closed, but the start must count as seen as soon as the
    // popup is open, so IsSeasonStartDue is asked before the tap on Close.
    const core::Task<> shown = ShowSeasonStart(context);
    t.Step(1);
    EXPECT_FALSE(IsSeasonStartDue(context));
    const std::string popup = hasPass ? "BattlePassSubscriberPopupView" : "BattlePassConversionPopupView";
    t.Click(popup + "/Close");
    t.Until([&] { return shown.IsEnded(); });
  }
}

}  // namespace
}  // namespace ui
