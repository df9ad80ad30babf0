#include "ui/screens/endmatch/end_match.h"

#include <gtest/gtest.h>

#include "engine/core/engine_test.h"
#include "engine/ui/driver.h"
#include "liveops/api/rudara_ads.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/champion_badge.h"
#include "metagame/model/matches/after_match.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/session_clients.h"
#include "ui/art/icons.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/endmatch/rematch.h"
#include "ui/screens/events/blitz_end_match.h"
#include "ui/screens/sample_services.h"

namespace ui {
namespace {

using match::EndMatchPlayerResult;

// Every match ends with an offer to watch a video.
struct EndMatchVideos final : liveops::NullRudaraAds {
  bool CanEndMatchAds(const metagame::TourConfig&, bool) override { return true; }
  int32_t GetEndMatchAdsPrize(const metagame::TourConfig&, bool wonMatch) const override {
    return wonMatch ? 100 : 40;
  }
  core::Task<Coins> EndMatchFreeCoins(bool wonMatch) override {
    return core::Task<Coins>::Completed({wonMatch ? 100 : 40, 0});
  }
};

struct WithRematch final : EndMatchViewControllerBase {
  using EndMatchViewControllerBase::EndMatchViewControllerBase;
  bool RematchEnabled() const override { return true; }
};

struct EndMatchTest : core::EngineTest {
  EndMatchTest() {
    art::ProvideIcons();
    services->Ads = std::make_shared<EndMatchVideos>();
    ended.TourId = "Tour1";
    ended.Player.PlayerId = player.PublicId = "ann";
    ended.Opponent.PlayerId = opponent.PublicId = "bob";
    ended.Player.Name = player.PlayerName = "Ann";
    ended.Opponent.Name = opponent.PlayerName = "Bob";
  }
  ~EndMatchTest() override { services->Wireframe->Destroy(); }

  // `reward` applies the match's rewards before the screen is shown.
  template <class Controller = EndMatchViewController>
  void Show(const std::function<void()>& reward = [] {}) {
    const auto screen = core::Make<Controller>(services, ended);
    screen->SetupActions(nullptr, [this] { ++exits; });
    reward();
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

TEST_F(EndMatchTest, LosersCanWinTheirFeeBack) {
  opponent.Score = 5;
  opponent.SoftCurrencyDelta = 100;
  Show();
  Pass(5);
  EXPECT_EQ(t.Read("CoinsCard/amount"), "+100");  // the prize that the winner gets
  EXPECT_EQ(t.Read("OwnCoins"), "0");
  t.Click("Ads");
  t.Until([&] { return t.Read("OwnCoins") == "+40"; }, 4);
}

// The badge already has 28 of its 30 gems. Five points would bring five more.
TEST_F(EndMatchTest, TheMatchFillsTheChampionBadge) {
  metagame::MetagameChampionBadgeCache& badge = *services->Caches->ChampionBadgeCache;
  badge.UpdateCache(json::Parse(R"({"championBadge": {"hardCurrency": 28, "level": 1, "tourID": "Tour1",
      "refuseCount": 0, "usedLastChance": false, "expiresAt": "1970-01-01T00:00:00Z"}})"));
  player.Score = 5;
  Show([&] { badge.UpdateAfterMatch(5); });
  const std::string view = "EndMatchChampionBadgeView";
  t.Until([&] { return t.Shown("CoachOverlayView"); }, 3);
  Pass(5);  // everything waits until the coach has finished
  EXPECT_EQ(t.Read(view + "/Gems"), "28");
  t.Click("CoachOverlayView");
  t.Until([&] { return t.Read(view + "/Gems") == "30"; }, 3);
  EXPECT_FALSE(t.Shown("Continue"));
  t.Until([&] { return t.Shown("Continue"); }, 3);
  EXPECT_FALSE(t.Shown(view));
  EXPECT_TRUE(badge.CanBuyAndIsFull());

  Show<FriendsEndMatchViewController>();  // matches against friends bring nothing
  Pass(3);
  EXPECT_TRUE(t.Shown("Continue"));
}

TEST_F(EndMatchTest, ABlitzMatchNamesItsLeaguePointsAlone) {
  player.Score = 5;
  player.LeaguePoints = 12;
  player.SoftCurrencyDelta = 100;
  player.HasWinStreak = true;
  Show<BlitzEndMatchViewController>();
  Pass(3);
  EXPECT_NE(t.Read("LeaguePoints").find("12"), std::string::npos);
  EXPECT_FALSE(t.Shown("CoinsCard"));
}

TEST_F(EndMatchTest, APlayerWhoIsNamedLikeTheCoachCanBeComparedWith) {
  opponent.PlayerName = Localizer::Localize("coach").Text;
  Show();
  t.Until([&] { return t.Shown("Compare"); }, 3);
}

// The opponent doesn't answer for half a minute.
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

TEST_F(EndMatchTest, WithoutCoinsForARematchThePlayerCanOnlyLeave) {
  metagame::MetagamePlayerCache& purse = *services->Caches->PlayerCache;
  purse.AddSoftCurrency(-purse.SoftCurrency());
  Show<WithRematch>();
  Pass(5);
  t.Click("Rematch");
  Pass(1);
  t.Click("BuyCoinsPopUpView/Close");
  Pass(1);
  EXPECT_FALSE(t.Get<Button>("Rematch").IsInteractable());
  t.Click("Continue");
  EXPECT_EQ(exits, 1);
}

TEST_F(EndMatchTest, TheOfferOfCoinsEndsWithThatOfTheRematch) {
  metagame::MetagamePlayerCache& purse = *services->Caches->PlayerCache;
  purse.AddSoftCurrency(-purse.SoftCurrency());
  Show<WithRematch>();
  Pass(5);
  t.Click("Rematch");
  Pass(1);
  EXPECT_TRUE(t.Shown("BuyCoinsPopUpView"));
  Pass(EndMatchRematch::RematchTimerLimit);
  EXPECT_FALSE(t.Shown("BuyCoinsPopUpView"));
  t.Click("Continue");
  EXPECT_EQ(exits, 1);
}

TEST_F(EndMatchTest, ContinueLeavesOnceTheRematchIsWithdrawn) {
  // Answers no request before the test does.
  struct SlowBackEnd final : net::IMetagameClientQueue {
    int32_t Request(const std::string& route, const Options&, const json::Value&,
                    net::SuccessCallback success, net::FailureCallback) override {
      answers[route] = std::move(success);
      return 0;
    }
    int32_t RequestOffQueue(const std::string& route, const Options& options, const json::Value& parameters,
                            net::SuccessCallback success, net::FailureCallback failure) override {
      return Request(route, options, parameters, std::move(success), std::move(failure));
    }
    void CancelRequest(int32_t) override {}
    std::map<std::string, net::SuccessCallback> answers;
  };
  const auto backEnd = std::make_shared<SlowBackEnd>();
  std::const_pointer_cast<metagame::SessionClients>(services->Clients)->Matchmaking.Queue = backEnd;
  Show<WithRematch>();
  Pass(5);
  t.Click("Rematch");
  Pass(EndMatchRematch::RematchTimerLimit);
  t.Click("Continue");
  EXPECT_EQ(exits, 0);
  backEnd->answers.at("metagame.matchmakingHandler.cancelRematch")(json::Object());
  Pass(1);
  EXPECT_EQ(exits, 1);
  backEnd->answers.clear();  // the rematch's request holds this back end
}

TEST_F(EndMatchTest, ARefusedRematchIsExplained) {
  const auto refuses = [&](const char* reason) {
    Show<WithRematch>();
    Pass(5);
    t.Click("Rematch");
    Pass(1);
    const std::string said = t.Read("ShortLivedMessage");
    Pass(8);  // until the message is gone
    return said.find(Localizer::Localize(reason).Text) != std::string::npos;
  };
  ended.RematchCount = metagame::kMaxRematches;
  EXPECT_TRUE(refuses("end_match_maximum_number_of_rematches"));
  opponent.Forfeited = true;
  EXPECT_TRUE(refuses("cant_rematch_forfeited_match"));
}

}  // namespace
}  // namespace ui
