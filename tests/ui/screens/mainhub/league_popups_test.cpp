#include "ui/screens/mainhub/popups/league_popups.h"

#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/ui/button.h"
#include "engine/ui/recycling_list.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/blitz.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/social/metagame_player_league_cache.h"
#include "net/metagame/metagame_client_queue.h"
#include "ui/framework/present_until_closed.h"
#include "ui/screens/mainhub/hub_test.h"
#include "ui/screens/ranking/league_divisions.h"
#include "ui/screens/ranking/league_transition.h"
#include "ui/screens/screen_reports.h"

namespace ui {
namespace {

struct LeaguePopupsTest : HubTest {
  LeaguePopupsTest() {
    Show();
    hub->Context()->Popups->Popups = MainHubPopups();
  }
  bool Present(MainHubTrigger trigger) const { return hub->Context()->Popups->Present(trigger); }
  void WaitFor(const char* name) {
    t.Until([&] { return t.Shown(name); }, 60);
    t.Step(1);
  }
  const metagame::MetagameCacheCollection& caches = *services->Caches;
};

TEST_F(LeaguePopupsTest, AWeekEndsWithItsPlacesABagAndTheNextLeague) {
  const metagame::PlayerLeagueInfo old = caches.LeagueCache->GetCurrentLeague();
  EXPECT_FALSE(Present(MainHubTrigger::LeagueChange));
  core::ReplaceFile(core::Folders::Data() / "backend/controls.json", R"({"clock": 604800})");
  caches.LeagueCache->UpdateCache(json::Object({{"leaderboardId", old.LeagueId},
                                                {"type", old.Type},
                                                {"validUntil", "2020-01-01T00:00:00Z"},
                                                {"rank", 1}}));
  const auto blitz = core::Make<net::MetagameClientQueue>(services->MetagameClient);
  blitz->PauseRequests();
  caches.EventsCache->BlitzCache()->UpdateClient(std::make_shared<metagame::MetagameBlitzClient>(blitz));
  const ScreenReports reports(*services);
  ASSERT_TRUE(Present(MainHubTrigger::LeagueChange));
  EXPECT_FALSE(t.Shown("MainHubView/TabBar"));
  WaitFor("LeagueRankingPopupView");
  EXPECT_EQ(blitz->GetIndependentSize(), 1u) << "the blitz has another level limit in another league";
  blitz->Dispose();
  // Players who end the game here have seen the standing, too.
  EXPECT_NE(reports.Of("ShowLeagueStanding", {"BagReward"}), "");
  t.Click("LeagueRankingPopupView/Continue");
  WaitFor("BagOpenView");
  t.Until(
      [&] {
        if (t.Shown("BagOpenView/Background")) t.Get<Button>("BagOpenView/Background").Clicked();
        return t.Shown("LeagueDivisionsPopupView");
      },
      120);
  t.Step(1);
  t.Click("LeagueDivisionsPopupView/Continue");
  t.Until([&] { return !t.Shown("LeagueTransitionView"); });
  EXPECT_TRUE(t.Shown("MainHubView/TabBar"));
  EXPECT_NE(caches.LeagueCache->GetCurrentLeague().LeagueId, old.LeagueId);
  EXPECT_FALSE(Present(MainHubTrigger::LeagueChange));
}

TEST_F(LeaguePopupsTest, TheLeaguesGroundNeverCoversItsPopups) {
  hub->PresentViewController(MakeScreen("Former popup"));  // which is still closing
  const core::Task<> change = ShowOnLeagueGround(
      *hub->Context(), [](HubRef context, std::shared_ptr<LeagueTransitionViewController> ground) {
        const std::string league = context->Services->Caches->LeagueCache->GetCurrentLeague().Type;
        return PresentUntilClosed(
            core::Ref<ViewController>(ground.get()),
            CreateLeagueDivisionsPopupViewController(context->Services, league, league));
      });
  t.Step(1);
  hub->DismissPresentedViewController(true);
  t.Step(1);
  t.Click("LeagueDivisionsPopupView/Continue");
  t.Until([&] { return change.IsEnded(); });
  EXPECT_TRUE(t.Shown("MainHubView/TabBar"));
}

TEST_F(LeaguePopupsTest, WinnersSeeTheirRowClimb) {
  metagame::LeagueRanking before{.Promotion = 10, .Demotion = 10};
  for (int32_t rank = 1; rank <= 50; ++rank)
    before.Entries.push_back({.Name = "player" + std::to_string(rank),
                              .Rank = rank,
                              .Earnings = 50 - rank,
                              .IsPlayer = rank == 30});
  before.Entries[29].PreviousEarnings = 20;
  before.Entries[29].Earnings = 65;
  services->HubRequests->LeagueRankUp = {before, 30, 1};
  auto& remote =
      const_cast<configuration::RemoteConfiguration&>(services->Configuration->RemoteConfiguration());
  remote.LeagueRankUpAnimationRemoteConfig.ScrollerOffset = 0;  // the player's row is at the top
  ASSERT_TRUE(Present(MainHubTrigger::LeagueRankUp));
  EXPECT_FALSE(services->HubRequests->LeagueRankUp);
  t.Step(0.5);
  const auto& list = t.Get<RecyclingList>("LeagueRankingUpView/PinnedList/list");
  const int first = list.FirstVisible();
  EXPECT_EQ(first, 30);
  t.Step(5);
  EXPECT_EQ(list.FirstVisible(), 0);
  t.Click("LeagueRankingUpView/Continue");
  t.Until([&] { return !t.Shown("LeagueRankingUpView"); });
}

}  // namespace
}  // namespace ui
