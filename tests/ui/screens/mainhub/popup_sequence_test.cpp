#include "ui/screens/mainhub/popups/popup_sequence.h"

#include "../../../metagame/model/clock_at.h"
#include "engine/core/json.h"
#include "liveops/api/i_automated_navigation.h"
#include "liveops/api/liveops_tools.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/session_clients.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "metagame/social/metagame_battle_requests_cache.h"
#include "metagame/social/metagame_friends_client.h"
#include "ui/framework/present_until_closed.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/popup/generic_popup.h"
#include "ui/screens/mainhub/hub_test.h"
#include "ui/screens/mainhub/main_menu.h"
#include "ui/screens/mainhub/menu_links.h"

namespace ui {
namespace {

// The test says which popups are due. Each is shown once.
std::set<MainHubTrigger> due;
std::vector<MainHubTrigger> shown;
core::Completion open;

template <MainHubTrigger Trigger>
constexpr MainHubPopup Popup() {
  return {Trigger, MainHubPopup::Characters::NotNeeded,
          [](const HubContext&) { return due.contains(Trigger); },
          [](const HubContext& hub, core::Completion finished) {
            due.erase(Trigger);
            shown.push_back(Trigger);
            open = std::move(finished);
            hub.Hub->PresentViewController(HubTest::MakeScreen("Popup"));
          },
          [](const HubContext&) { due.erase(Trigger); }};
}
using enum MainHubTrigger;
constexpr MainHubPopup kPopups[] = {Popup<PendingOrders>(), Popup<LeagueChange>(), Popup<Offers>(),
                                    Popup<Rating>()};

struct PopupSequenceTest : HubTest {
  PopupSequenceTest() {
    due.clear();
    shown.clear();
    configuration::RemoteConfiguration remote = services->Configuration->RemoteConfiguration();
    remote.MainHubPresenterConfiguration.ShowPopupsAmount = 2;
    remote.MainHubPresenterConfiguration.MandatoryTriggers = {"pendingOrders", "Nobody"};
    configuration->UpdateRemoteConfiguration(std::move(remote));
    services->Configuration = configuration;
    Show();
    hub->Context()->Popups->Popups = kPopups;
  }
  ~PopupSequenceTest() override { open = {}; }
  PopupSequence& Sequence() const { return hub->Context()->Home->Popups(); }
  void ComeHome() {
    hub = CreateMainHubViewController(services, hub->Context()->Art);
    hub->Context()->Popups->Popups = kPopups;
    services->Wireframe->PresentViewController(hub);
    t.Step(1);
  }
  void Close() {
    const core::Completion finished = std::exchange(open, {});
    hub->DismissPresentedViewController(true);
    finished.Finish();
    t.Step(0.1);
  }

  const std::shared_ptr<configuration::ReleaseRuntimeConfiguration> configuration =
      std::make_shared<configuration::ReleaseRuntimeConfiguration>();
};

TEST(PriorityTriggerTest, OperatorsNameAPopupInAnyLetterCaseOrByNumber) {
  const std::vector<std::string> names = {"ratinG", "1", "Nobody", "1000"};
  EXPECT_EQ(IPriorityTrigger::ConvertToMainHubTriggerList(names), (MainHubTriggers{Rating, PendingOrders}));
}

TEST_F(PopupSequenceTest, AFriendsChallengeComesAfterAllOthers) {
  due = {PendingOrders, LeagueChange};
  Sequence().Begin(LifecycleState::ColdStart);
  metagame::MetagameBattlesRequestCache& challenges = *services->Caches->BattleRequestsCache;
  challenges.AddRequest(json::Parse(R"({"friendMatchId": "1", "tourId": "Tour2", "levelCap": 3,
      "allowAllStrings": true, "joined": ["ann"], "teamA": [{"publicId": "ann"}], "teamB": [{}]})"));
  challenges.NotifyObservers();
  core::RunUntilEnded(services->Clients->Friends->FriendListLoad());  // before it, no challenge shows
  t.Step(0.5);
  Close();
  EXPECT_EQ(shown.size(), 2u);
  EXPECT_FALSE(t.Shown("FriendlyMatchPopupView"));
  Close();
  t.Until([&] { return t.Shown("FriendlyMatchPopupView"); });
}

TEST_F(PopupSequenceTest, ShowsAsManyAsAreAllowedAndTheRestNextTime) {
  due = {PendingOrders, LeagueChange, Offers};
  Sequence().Begin(LifecycleState::ColdStart);
  EXPECT_EQ(shown, std::vector({PendingOrders}));
  Sequence().Begin(LifecycleState::ColdStart);  // ignored while a sequence is running
  Close();
  EXPECT_EQ(shown, std::vector({PendingOrders, LeagueChange}));
  due.insert(PendingOrders);  // this popup must always be seen
  Close();
  EXPECT_EQ(shown, std::vector({PendingOrders, LeagueChange, PendingOrders}));
  Close();
  EXPECT_FALSE(Sequence().IsRunning());
  Sequence().Begin(LifecycleState::TabTransition);  // offers aren't shown after a change of tabs
  EXPECT_FALSE(Sequence().IsRunning());
  Sequence().Begin(LifecycleState::ColdStart);
  EXPECT_EQ(shown.back(), Offers);
}

TEST_F(PopupSequenceTest, APopupThatForgetsToSayThatItHasClosedHoldsUpNobody) {
  due = {LeagueChange, Rating};
  Sequence().Begin(LifecycleState::ColdStart);
  hub->DismissPresentedViewController(true);
  open = {};  // destroyed without having closed
  t.Step(0.1);
  EXPECT_EQ(shown, std::vector({LeagueChange, Rating}));
}

// That screen may celebrate a purchase, for example.
TEST_F(PopupSequenceTest, TheNextPopupWaitsForAScreenThatTheLastOneHasOpened) {
  due = {LeagueChange, Rating};
  Sequence().Begin(LifecycleState::ColdStart);
  hub->DismissPresentedViewController(true);
  hub->PresentViewController(MakeScreen("Celebration"));
  std::exchange(open, {}).Finish();
  t.Step(4);
  EXPECT_EQ(shown, std::vector({LeagueChange}));
  hub->DismissPresentedViewController(true);
  t.Step(0.6);
  EXPECT_EQ(shown, std::vector({LeagueChange, Rating}));
}

TEST_F(PopupSequenceTest, PopupsWithNothingToShowDontCount) {
  static constexpr MainHubPopup popups[] = {
      {PiggyBank, MainHubPopup::Characters::NotNeeded, [](const HubContext&) { return true; },
       [](const HubContext&, core::Completion) {}},
      Popup<LeagueChange>(),
      Popup<Offers>()};
  hub->Context()->Popups->Popups = popups;
  due = {LeagueChange, Offers};
  Sequence().Begin(LifecycleState::ColdStart);
  Close();
  EXPECT_EQ(shown, std::vector({LeagueChange, Offers}));
}

TEST_F(PopupSequenceTest, APopupThatFailsAfterAWaitIsFollowedByTheNext) {
  static constexpr MainHubPopup popups[] = {
      {PendingOrders, MainHubPopup::Characters::NotNeeded, [](const HubContext&) { return true; },
       [](const HubContext&, core::Completion finished) { open = std::move(finished); }},
      Popup<LeagueChange>(),
      Popup<Offers>()};
  hub->Context()->Popups->Popups = popups;
  due = {LeagueChange, Offers};
  Sequence().Begin(LifecycleState::ColdStart);
  EXPECT_TRUE(shown.empty());
  Close();
  EXPECT_EQ(shown, std::vector({LeagueChange}));
  Close();
  EXPECT_EQ(shown, std::vector({LeagueChange, Offers}));
}

TEST_F(PopupSequenceTest, AnOrderThatComesLaterWaitsUntilNothingElseGoesOn) {
  const auto order = [&] {
    due.insert(PendingOrders);
    services->Caches->PlayerShopCache->AddPendingOrders({{}});
    t.Step(0.1);
  };
  due = {LeagueChange};
  Sequence().Begin(LifecycleState::ColdStart);
  order();
  EXPECT_EQ(shown, std::vector({LeagueChange}));
  Close();
  EXPECT_EQ(shown.back(), PendingOrders);
  Close();

  const auto screen = MakeScreen("Over");
  hub->PresentViewController(screen);
  order();
  EXPECT_EQ(shown.size(), 2u);
  hub->DismissPresentedViewController(true);
  EXPECT_EQ(shown.size(), 3u);
  Close();
  order();
  EXPECT_EQ(shown.size(), 4u);
}

TEST_F(PopupSequenceTest, PopupsInterruptedByAMatchContinueAfterIt) {
  const auto playAndReturn = [&] {
    services->Wireframe->PresentViewController(MakeScreen("Wheel"));
    due = {Offers};  // which greet players at the program's start only
    ComeHome();
  };
  due = {LeagueChange};
  Sequence().Begin(LifecycleState::ColdStart);
  playAndReturn();
  EXPECT_EQ(shown, std::vector({LeagueChange, Offers}));
  Close();
  playAndReturn();
  EXPECT_EQ(shown.size(), 2u);
}

TEST_F(PopupSequenceTest, AGameThatIsNeverClosedGreetsOnceADay) {
  const auto clock = std::make_shared<metagame::ClockAt>(services->Clock->Now());
  services->Clock = clock;
  const auto playAndReturn = [&] {
    services->Wireframe->PresentViewController(MakeScreen("Match"));
    due = {Offers};  // which greet players at the program's start only
    ComeHome();
  };
  playAndReturn();
  EXPECT_TRUE(shown.empty());
  clock->now += 86400;
  hub->Show(MainHubTab::Champions);
  hub->Show(MainHubTab::MainMenu);
  t.Step(1);
  EXPECT_TRUE(shown.empty()) << "the tabs have shorter news";
  playAndReturn();
  EXPECT_EQ(shown.size(), 1u);
  Close();
  playAndReturn();
  EXPECT_EQ(shown.size(), 1u);
}

TEST_F(PopupSequenceTest, OperatorsPopupsWaitForALateOrder) {
  struct Tools final : liveops::ILiveopsTools {
    void Initialize() override {}
    void Dispose() override {}
    void SetToolsActive(bool) override {}
    void OnApplicationPause(bool) override {}
    void BlockPopups() override { areBlocked = true; }
    void UnblockPopups() override { areBlocked = false; }
    bool areBlocked = false;
  };
  const auto tools = std::make_shared<Tools>();
  services->LiveopsTools = tools;
  due = {LeagueChange};
  Sequence().Begin(LifecycleState::TabTransition);
  due = {PendingOrders};
  Close();
  EXPECT_EQ(shown, std::vector({LeagueChange, PendingOrders}));
  EXPECT_TRUE(tools->areBlocked);
  Close();
  EXPECT_FALSE(tools->areBlocked);
}

TEST_F(PopupSequenceTest, ReturningPlayersAreNotToldAllThatTheyMissed) {
  const json::Value session = json::Object({{"isReengagementFirstSession", true}});
  services->Caches->PlayerCache->UpdateCache(
      json::Object({{"reengagement", json::Object({{"firstSession", session}})}}));
  due = {LeagueChange, Offers};
  Sequence().Begin(LifecycleState::ColdStart);
  EXPECT_TRUE(shown.empty());
  EXPECT_TRUE(due.empty());
  due = {Rating};  // something new since then
  ComeHome();
  EXPECT_TRUE(shown.empty());
  EXPECT_EQ(due, std::set({Rating})) << "waits for the next start";
}

TEST_F(PopupSequenceTest, NoneComesWhereThePlayerDoesNotSeeIt) {
  due = {PendingOrders, LeagueChange};
  services->Matches->Play(MatchSearch{.TourId = "Tour1"}).Forget();
  Sequence().Begin(LifecycleState::ColdStart);
  services->Caches->PlayerShopCache->AddPendingOrders({{}});
  EXPECT_TRUE(shown.empty());
  matches->match.Complete();

  services->HubRequests->NextPlace = {MainHubTab::Champions};
  ComeHome();
  EXPECT_TRUE(hub->IsShown(MainHubTab::Champions));
  EXPECT_TRUE(shown.empty());
  hub->Show(MainHubTab::MainMenu);
  t.Step(1);
  EXPECT_EQ(shown, std::vector({PendingOrders}));
}

TEST_F(PopupSequenceTest, NoneIsLostToALink) {
  due = {LeagueChange};
  OpenLink(services, "features/home");
  ComeHome();
  EXPECT_EQ(shown, std::vector({LeagueChange}));
  Close();

  due = {LeagueChange};
  OpenLink(services, "store/gems");
  ComeHome();
  hub->Show(MainHubTab::MainMenu);
  t.Step(1);
  EXPECT_EQ(shown.size(), 2);
  Close();

  hub->PresentViewController(MakeScreen("Over"));
  due = {LeagueChange};
  OpenLink(services, "store/gems");  // closes that screen, which shows the home screen anew
  t.Step(1);
  EXPECT_TRUE(hub->IsShown(MainHubTab::Shop));
  EXPECT_EQ(shown.size(), 2);
}

// Daily quests lead from the season's screen to the shop.
TEST_F(PopupSequenceTest, NoneIsLostOnTheWayFromTheSeasonToTheShop) {
  t.Click("content/Season");
  t.Until([&] { return t.Shown("BattlePassView"); });
  due = {LeagueChange};
  hub->OnApplicationBackKeyPressed();
  services->AutomatedNavigation->Execute({"store", "gems"});
  t.Step(1);
  EXPECT_TRUE(hub->IsShown(MainHubTab::Shop));
  EXPECT_TRUE(shown.empty());
  hub->Show(MainHubTab::MainMenu);
  t.Step(1);
  EXPECT_EQ(shown, std::vector({LeagueChange}));
}

// Daily quests lead to the tower, which opens over the home screen.
TEST_F(PopupSequenceTest, NoneCoversTheScreenThatFollowsTheSeason) {
  t.Click("content/Season");
  t.Until([&] { return t.Shown("BattlePassView"); });
  due = {LeagueChange};
  hub->OnApplicationBackKeyPressed();
  hub->PresentViewController(MakeScreen("Tower"));
  t.Step(1);
  EXPECT_TRUE(shown.empty());
  EXPECT_FALSE(hub->Context()->Home->IsBusyPresenting())
      << "links would wait until the player leaves the tower";
  hub->DismissPresentedViewController(true);
  Sequence().Begin(LifecycleState::RegainFocus);
  t.Step(1);
  EXPECT_EQ(shown, std::vector({LeagueChange}));
}

TEST_F(PopupSequenceTest, EndsWhenThePlayerLeavesTheHomeScreen) {
  due = {LeagueChange, Rating};
  Sequence().Begin(LifecycleState::ColdStart);
  hub->Show(MainHubTab::Events);
  Close();
  EXPECT_EQ(shown, std::vector({LeagueChange}));
  EXPECT_FALSE(Sequence().IsRunning());
}

TEST_F(PopupSequenceTest, NoneIsLostWhenAPopupLeadsToAnotherTab) {
  static constexpr MainHubPopup popups[] = {
      {ClubSlamCycleChange, MainHubPopup::Characters::NotNeeded,
       [](const HubContext&) { return due.contains(ClubSlamCycleChange); },
       [](const HubContext& hub, core::Completion finished) {
         due.erase(ClubSlamCycleChange);
         const auto popup = PopupUtil::CreatePopupViewController(
             {}, {}, [hub = hub.Hub] { hub->Show(MainHubTab::Champions); });
         PresentUntilClosed(hub.Hub, popup).Then([finished = std::move(finished)] { finished.Finish(); });
       }},
      Popup<LeagueChange>()};
  hub->Context()->Popups->Popups = popups;
  for (const bool pressesButton : {true, false}) {
    due = {ClubSlamCycleChange, LeagueChange};
    shown.clear();
    hub->Show(MainHubTab::Champions);
    hub->Show(MainHubTab::MainMenu);
    Sequence().Begin(LifecycleState::ColdStart);
    ASSERT_TRUE(hub->Presenting());
    if (pressesButton)
      hub->OnApplicationBackKeyPressed();
    else
      hub->Show(MainHubTab::Champions);                    // as a link does
    for (int frame = 0; frame < 20; ++frame) t.Step(0.1);  // until the popup has left
    EXPECT_TRUE(hub->IsShown(MainHubTab::Champions));
    EXPECT_FALSE(hub->Presenting() || Sequence().IsRunning());
    EXPECT_TRUE(shown.empty());
    hub->Show(MainHubTab::MainMenu);
    Sequence().Begin(LifecycleState::ColdStart);
    EXPECT_EQ(shown, std::vector({LeagueChange}));
    Close();
  }
}

}  // namespace
}  // namespace ui
