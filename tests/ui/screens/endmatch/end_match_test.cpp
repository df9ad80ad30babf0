#include "ui/screens/endmatch/end_match.h"

#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "engine/ui/driver.h"
#include "liveops/api/rudara_ads.h"
#include "ui/art/icons.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/screens/endmatch/rematch.h"
#include "ui/screens/sample_services.h"

namespace ui {
namespace {

using match::EndMatchPlayerResult;

// Every match ends with an offer.
struct Videos final : liveops::NullRudaraAds {
  bool CanEndMatchAds(const metagame::TourConfig&, bool) override { return true; }
  int32_t GetEndMatchAdsPrize(const metagame::TourConfig&, bool wonMatch) const override {
    return wonMatch ? 100 : 40;
  }
  core::Task<Coins> EndMatchFreeCoins(bool wonMatch) override {
    return core::Task<Coins>::Completed({wonMatch ? 100 : 40, 0});
  }
};

struct WithRematch final : EndMatchViewControllerBase<EndMatchView> {
  using EndMatchViewControllerBase::EndMatchViewControllerBase;
  bool RematchEnabled() const override { return true; }
};

struct EndMatchTest : core::EngineTest {
  EndMatchTest() {
    art::ProvideIcons();
    services->Ads = std::make_shared<Videos>();
    ended.TourId = "Tour1";
    ended.Player.PlayerId = player.PublicId = "ann";
    ended.Opponent.PlayerId = opponent.PublicId = "bob";
    ended.Player.Name = player.PlayerName = "Ann";
    ended.Opponent.Name = opponent.PlayerName = "Bob";
  }
  ~EndMatchTest() override { services->Wireframe->Destroy(); }

  template <class Controller = EndMatchViewController>
  void Show() {
    const auto screen = core::Make<Controller>(services, ended);
    screen->SetupActions(nullptr, [this] { ++exits; });
    static_cast<match::IEndMatchController&>(*screen).SetupResults(
        {{player.PublicId, player}, {opponent.PublicId, opponent}});
    services->Wireframe->PresentViewController(screen);
  }

  static void Pass(double seconds) { core::Frame::Step(1.0 / 60, int(seconds * 60)); }

  Driver t;
  const std::shared_ptr<ClientServices> services = SampleServices();
  EndedMatch ended;
  EndMatchPlayerResult player, opponent;
  int exits = 0;
};

TEST_F(EndMatchTest, TrophiesAndCoinsCountUpAndAVideoDoublesThem) {
  player.Score = 5;
  player.Trophies = player.TrophiesDelta = 12;
  player.SoftCurrencyDelta = 100;
  Show();
  Pass(0.85);
  EXPECT_EQ(t.Read("PlayerTrophies"), "0");
  EXPECT_EQ(t.Read("CoinPool"), "100");
  Pass(0.6);
  EXPECT_EQ(t.Read("PlayerTrophies"), "12");
  t.Until([&] { return t.Read("CoinsCard/amount") == "+100"; }, 4);
  Pass(1);
  t.Click("Ads");
  t.Until([&] { return t.Read("CoinsCard/amount") == "+200"; }, 4);
  EXPECT_FALSE(t.Shown("Ads"));
}

TEST_F(EndMatchTest, WhoHasLostWinsHisFeeBack) {
  opponent.Score = 5;
  opponent.SoftCurrencyDelta = 100;
  Show();
  Pass(5);
  EXPECT_EQ(t.Read("CoinsCard/amount"), "+100");  // the winner's
  EXPECT_EQ(t.Read("OwnCoins"), "0");
  t.Click("Ads");
  t.Until([&] { return t.Read("OwnCoins") == "+40"; }, 4);
}

// Nobody answers for half a minute.
TEST_F(EndMatchTest, TheOfferOfARematchEnds) {
  player.Score = 5;
  Show<WithRematch>();
  t.Until([&] { return t.Shown("Rematch"); }, 3);
  Pass(EndMatchRematch::RematchTimerLimit - 1);
  EXPECT_TRUE(t.Shown("Rematch"));
  Pass(3);
  EXPECT_FALSE(t.Shown("Rematch"));
  t.Click("Continue");
  EXPECT_EQ(exits, 1);
}

TEST_F(EndMatchTest, ThereIsNoRematchAfterTwoOrWhenSomebodyGaveUp) {
  const auto canRematch = [&] {
    Show<WithRematch>();
    t.Until([&] { return t.Shown("Rematch"); }, 3);
    return t.Get<Button>("Rematch").IsInteractable();
  };
  EXPECT_TRUE(canRematch());
  ended.RematchCount = EndMatchRematch::RematchLimit;
  EXPECT_FALSE(canRematch());
  ended.RematchCount = 0;
  opponent.Forfeited = true;
  EXPECT_FALSE(canRematch());
}

}  // namespace
}  // namespace ui
