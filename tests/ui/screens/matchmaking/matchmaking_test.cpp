#include "ui/screens/matchmaking/matchmaking.h"

#include "../mainhub/hub_test.h"
#include "engine/core/delay.h"
#include "engine/core/time.h"
#include "engine/render/screen.h"
#include "metagame/events/boss_mode.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/events/bullseye.h"
#include "metagame/progress/character_trophy_cache.h"
#include "metagame/session_clients.h"
#include "ui/cards/build_deck.h"
#include "ui/screens/bossmode/boss_match.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/screen_reports.h"
#include "ui/screens/season/quests_wheel.h"

namespace ui {

TEST_F(HubTest, OperatorsChooseHowASearchLooksButNotAGiants) {
  const KnownOpponent boss{.HeadingKey = "boss_mode_event_name"}, giant{.IsGiant = true};
  const struct {
    bool isSecond;
    std::optional<KnownOpponent> opponent;
    bool isOpponentLeft;
  } cases[] = {{false, {}, true}, {true, {}, false}, {true, boss, true}, {true, giant, true}};
  for (const auto& [isSecond, known, isOpponentLeft] : cases) {
    configuration::RemoteConfiguration remote = services->Configuration->RemoteConfiguration();
    remote.MatchmakingScreenConfiguration.Enabled = isSecond;
    std::const_pointer_cast<configuration::IRuntimeConfiguration>(services->Configuration)
        ->UpdateRemoteConfiguration(std::move(remote));
    const auto screen = core::Make<MatchmakingViewController>(
        services.get(), MatchSearch{.TourId = "Tour1", .Opponent = known});
    const auto* const opponent =
        screen->TView().GetObject().GetInChildren<MatchmakingPlayerView>(core::Including::Inactive);
    EXPECT_EQ(theme::RectOf(*opponent).WorldRect().Center().x < 0, isOpponentLeft);
    screen->Destroy();
  }
}

TEST_F(HubTest, ABlitzMatchIsNamedInItsReports) {
  const ScreenReports reports(*services);
  metagame::FoundMatch match;
  match.Data.Match.MatchId = "m1";
  MatchSearch::OfBlitz(services, {.TourID = "Tour2"}).Reports->Found(FoundOpponent(match, "1"));
  services->Analytics->MatchCancelled();
  EXPECT_EQ(reports.Of("MatchCancelled", {"MatchId", "MatchType"}), "m1 BetMatch, ");
}

static core::Task<MatchmakingViewController::Match> SearchInFirstTour(const Services& services) {
  const auto screen = core::Make<MatchmakingViewController>(
      services, MatchSearch::OfTour(services, services->Configs->TourConfig->GetTourById("Tour1")));
  services->Wireframe->PresentViewController(screen);
  return screen->Result();
}

TEST_F(HubTest, ASearchWithoutAMatchServerIsReported) {
  const ScreenReports reports(*services);
  const auto result = SearchInFirstTour(services.get());
  t.Until([&] { return result.IsEnded(); }, 60);
  EXPECT_FALSE(result.Get());
  EXPECT_EQ(reports.Of("ErrorOnMatchmaking", {"Error"}), "no match server is running, ");
}

// Says that no match server is running, but only after three seconds.
struct SlowAnswers final : net::IRequestChannel {
  bool IsConnected() const override { return true; }
  void Request(const std::string&, const json::Value&, int32_t, net::SuccessCallback success,
               net::FailureCallback) override {
    core::Delay(3).Then([success] { success(json::Object()); });
  }
  void ForceDisconnect() override {}
};

TEST_F(HubTest, ASlowLineHardlyProlongsASearchWithoutAMatchServerAndCannotKeepThePlayer) {
  services->ClientQueue = net::MetagameAsyncClientQueueFactory::CreateMetagameAsyncClientQueue(
      services->MetagameClient, core::Make<net::RequestLanes>(std::make_shared<SlowAnswers>()));
  for (const bool isCancelled : {false, true}) {
    const auto result = SearchInFirstTour(services.get());
    if (isCancelled) {
      t.Step(3.5);
      t.Click("MatchmakingView/Cancel");
    }
    const double begin = core::Time::Now();
    t.Until([&] { return result.IsEnded(); }, 60);
    EXPECT_LT(core::Time::Now() - begin, isCancelled ? 1 : 15);
    EXPECT_FALSE(result.Get());
  }
}

TEST_F(HubTest, AConnectionThatIsLostBeforeTheSearchLeadsBackWithoutARestart) {
  struct LostConnection final : net::IRequestChannel {
    bool IsConnected() const override { return true; }
    void Request(const std::string&, const json::Value&, int32_t, net::SuccessCallback,
                 net::FailureCallback failure) override {
      core::Delay(1).Then([failure] { failure({"TRW-LIB-504", "", {}}); });
    }
    void ForceDisconnect() override {}
  };
  const auto lanes = core::Make<net::RequestLanes>(std::make_shared<LostConnection>());
  lanes->SetAbortCallback([](const auto&, const auto&) { ADD_FAILURE() << "the game would restart"; });
  services->ClientQueue =
      net::MetagameAsyncClientQueueFactory::CreateMetagameAsyncClientQueue(services->MetagameClient, lanes);
  const auto result = SearchInFirstTour(services.get());
  t.Until([&] { return result.IsEnded(); }, 60);
  EXPECT_FALSE(result.Get());
}

// As the opponent is known, no faces run past that would have to stop before the opponent is shown.
TEST_F(HubTest, KnownOpponentsAreMetWithoutASearch) {
  const metagame::MetagameBossModeCache& bosses = *services->Caches->EventsCache->BossModeCache();
  t.Until([&] { return bosses.IsAvailable(); }, 60);
  const match::MatchData match = DescribeBossMatch(services.get(), bosses.Stages().back());
  EXPECT_EQ(match.P1.Trophies, services->Caches->CharacterTrophyCache->GetTrophies(
                                   services->Caches->PlayerInventoryCache->ActiveDeck().CharacterItemId()));
  const MatchmakingView::Lineup own{
      GetMatchAttributes(match.P1, *services->Configs, services->Configuration)},
      bosss{GetMatchAttributes(match.P2, *services->Configs, services->Configuration)};
  const assets::Look& bruno = assets::Look::Named("Bruno");
  for (const MatchmakingLook look : {MatchmakingLook::Halves, MatchmakingLook::Giant}) {
    MatchmakingView& view = MatchmakingView::Create(look);
    const bool isGiant = look == MatchmakingLook::Giant;
    int32_t thuds = 0;
    const core::Connection leaned = view.GiantLeaned.Add([&] { ++thuds; });
    view.SetOpponent(bruno, "boss_mode_event_name", "boss_mode_giant_message");
    t.Step(1);
    EXPECT_EQ(t.Shown("MatchmakingView/GiantsWords"), isGiant);
    EXPECT_EQ(thuds, isGiant);
    const core::Task<> met = view.ShowOpponent({.Name = "Robin"}, {.Name = "Bruno"}, bruno, own, bosss, 1);
    t.Step(1);
    EXPECT_TRUE(met.HasSucceeded());
    view.GetObject().DestroyNow();
  }
}

TEST_F(HubTest, NobodyWaitsForAnOpponentOnceTheScreenHasEnded) {
  MatchmakingView& view = MatchmakingView::Create();
  view.SetCharacterPool({assets::Look::Named("Maya")});
  const core::Task<> met =
      view.ShowOpponent({.Name = "Robin"}, {.Name = "Bruno"}, assets::Look::Named("Bruno"), {}, {}, 1);
  t.Step(0.1);
  EXPECT_FALSE(met.IsEnded());
  view.GetObject().DestroyNow();
  t.Step();
  EXPECT_TRUE(met.IsCancelled());
}

TEST_F(HubTest, MatchesAgainstGiantsUseTheTimingOfTheLastMatchServer) {
  const metagame::MetagameBossModeCache& bosses = *services->Caches->EventsCache->BossModeCache();
  t.Until([&] { return bosses.IsAvailable(); }, 60);
  match::GameplayRemoteConfig timing;
  timing.MaxTTL = 3;
  timing.Store();
  const auto search = BossSearch(services.get(), bosses.Stages()[0]).Client->RequestMatch("", {}, nullptr);
  t.Until([&] { return search.IsEnded(); });
  EXPECT_EQ(search.Get().RemoteConfig, timing);
}

TEST_F(HubTest, AGiantCanBeLeftBeforeTheMatchBegins) {
  const metagame::MetagameBossModeCache& bosses = *services->Caches->EventsCache->BossModeCache();
  t.Until([&] { return bosses.IsAvailable(); }, 60);
  const auto screen =
      core::Make<MatchmakingViewController>(services.get(), BossSearch(services.get(), bosses.Stages()[0]));
  services->Wireframe->PresentViewController(screen);
  const auto result = screen->Result();
  t.Step(1);
  t.Click("MatchmakingView/Cancel");
  t.Until([&] { return result.IsEnded(); });
  EXPECT_FALSE(result.Get());
}

// The giant's cards rise with the player's champion, but a bot's strength depends on its skill alone.
TEST_F(HubTest, AGiantsRealStrengthIsShown) {
  const metagame::MetagameBossModeCache& bosses = *services->Caches->EventsCache->BossModeCache();
  t.Until([&] { return bosses.IsAvailable(); }, 60);
  match::MatchData match = DescribeBossMatch(services.get(), bosses.Stages().back());
  const auto powerOf = [&](const match::PlayerGameplayProfile& player) {
    float power = 0;
    for (const ItemAttributeData& attribute :
         GetMatchAttributes(player, *services->Configs, services->Configuration))
      power += attribute.StartValue();
    return power;
  };
  for (match::PlayerGameplayProfile* beginner : {&match.P1, &match.P2})
    for (match::PlayerItem& card : beginner->EquippedItems) card.Level = 0;
  EXPECT_GT(powerOf(match.P2), 1.3f * powerOf(match.P1));
}

// Players without a choice of strings wait for the match for some 10 seconds.
TEST_F(HubTest, QuestsStayOnTheScreenIfNoStringIsChosen) {
  for (const auto& [choosesString, countsForQuests] :
       {std::pair(false, true), {true, true}, {false, false}}) {
    const auto screen = core::Make<MatchmakingViewController>(
        services.get(), MatchSearch{.TourId = "Tour1",
                                    .ChoosesString = choosesString,
                                    .Dress =
                                        [&](MatchmakingView& view) {
                                          if (!countsForQuests) view.Quests().GetObject().SetActive(false);
                                        },
                                    .Opponent = KnownOpponent{.HeadingKey = "boss_mode_event_name"}});
    MatchmakingView& view = screen->TView();
    screen->SetActiveStateTo(true);
    t.Step(0.1);
    EXPECT_EQ(t.Shown("MatchmakingView/QuestsWheelView"), countsForQuests);
    view.ShowOpponent({.Name = "Robin"}, {.Name = "Bruno"}, assets::Look::Named("Bruno"), {}, {}, 1).Forget();
    t.Step(1);
    EXPECT_EQ(t.Shown("MatchmakingView/QuestsWheelView"), !choosesString && countsForQuests);
    const float below = t.Find("MatchmakingView/PanelCompareStatsView").WorldRect().YMin();
    EXPECT_TRUE(choosesString || theme::RectOf(view.Quests()).WorldRect().YMax() < below);
    screen->Destroy();
    t.Step();
  }
}

TEST_F(HubTest, TheHeadingOfASearchStaysBelowTheWalletWithACameraHoleToo) {
  WalletView::Create();
  MatchmakingView::Create();
  for (const float hole : {0.f, 0.04f}) {
    Canvas::SetSafeArea(0, 0, 0, hole);
    t.Step();
    EXPECT_LT(t.Find("MatchmakingView/Title").WorldRect().YMax(),
              t.Find("WalletView/gem").WorldRect().YMin() - 10);
  }
  Canvas::SetSafeArea(0, 0, 0, 0);
}

TEST_F(HubTest, NothingCoversAFoundOpponentsName) {
  const struct {
    int height;
    float hole;
    bool hasHeading;
  } cases[] = {{1170, 0.04f, true}, {960, 0, true}, {960, 0.04f, false}};
  for (const auto& [height, hole, hasHeading] : cases) {
    render::Screen::SetResolution(540, height);
    Canvas::SetSafeArea(0, 0, 0, hole);
    MatchmakingView& view = MatchmakingView::Create();
    const assets::Look look = assets::Look::Named("Bruno");
    view.SetOpponent(look, "matchmaking_opponent_found", "");
    t.Step();
    view.ShowOpponent({.Name = "Robin"}, {.Name = "Bruno"}, look, {}, {}, 1).Forget();
    t.Step(1);
    EXPECT_EQ(t.Shown("MatchmakingView/Title"), hasHeading) << height << " " << hole;
    view.GetObject().DestroyNow();
  }
  Canvas::SetSafeArea(0, 0, 0, 0);
}

}  // namespace ui
