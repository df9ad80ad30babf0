#include "ui/screens/mainhub/main_hub.h"

#include "engine/core/until.h"
#include "liveops/api/i_automated_navigation.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/progress/character_trophy_cache.h"
#include "metagame/progress/metagame_season_cache.h"
#include "metagame/progress/trophy_road_cache.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/screens/mainhub/hub_test.h"
#include "ui/screens/mainhub/match_entry.h"
#include "ui/screens/mainhub/menu_links.h"
#include "ui/screens/mainhub/trophy_road_home.h"
#include "ui/screens/rewards/bag_open_screen.h"

namespace ui {
namespace {

struct MainHubTest : HubTest {
  MainHubTest() { Show(); }
  float WidthOf(MainHubTab tab) const {
    return RectTransform::Of(&hub->TabItem(tab).GetTransform())->Size().x;
  }
};

TEST_F(MainHubTest, TheChosenTabIsWiderAndHasItsPage) {
  EXPECT_NEAR(WidthOf(MainHubTab::MainMenu), 342.4f, 0.1f);
  t.Click("TabBar/Shop");
  t.Step(1);
  EXPECT_TRUE(hub->IsShown(MainHubTab::Shop));
  EXPECT_FALSE(t.Shown("MainMenuView"));
  for (const core::EnumMember& tab : core::Members<MainHubTab>())
    EXPECT_NEAR(WidthOf(MainHubTab(tab.value)), MainHubTab(tab.value) == MainHubTab::Shop ? 342.4f : 195.65f,
                0.1f);
  hub->OnApplicationBackKeyPressed();
  t.Until([&] { return t.Shown("MainMenuView"); });
}

TEST_F(HubTest, ItsFirstFrameShowsTheTabsWhereTheyBelong) {
  services->HubRequests->NextPlace = {MainHubTab::Events};  // after an event's match
  Show(0.01);
  for (const core::EnumMember& tab : core::Members<MainHubTab>())
    EXPECT_NEAR(RectTransform::Of(&hub->TabItem(MainHubTab(tab.value)).GetTransform())->Size().x,
                MainHubTab(tab.value) == MainHubTab::Events ? 342.4f : 195.65f, 0.1f);
}

TEST_F(MainHubTest, ScreensOverItWaitForTheirTurn) {
  const auto first = MakeScreen("First"), second = MakeScreen("Second"), third = MakeScreen("Third");
  for (const auto& screen : {first, second, third}) hub->PresentViewController(screen);
  EXPECT_TRUE(t.Shown("First"));
  EXPECT_FALSE(t.Shown("Second"));
  second->Destroy();  // the popup withdraws its request
  t.Step();
  hub->DismissPresentedViewController(true);
  EXPECT_TRUE(t.Shown("Third"));
  EXPECT_TRUE(hub->DequeueViewController(third));
  EXPECT_FALSE(hub->Presenting());
  for (const auto& screen : {first, third}) screen->Destroy();
}

TEST_F(MainHubTest, TheProgramMayEndWhileABagOpens) {
  const core::CompletionSource<metagame::MetagameBagPrize> answer;
  const core::Task<> opening =
      hub->ShowBagOpening({"common", "common"}, [&] { return answer.GetTask(); }, {});
  t.Step(1);
  EXPECT_FALSE(opening.IsEnded());
  services->Wireframe->Destroy();
  answer.Cancel();
  t.Step();
  EXPECT_TRUE(opening.HasSucceeded());
}

TEST_F(MainHubTest, AsksOnceForTheInventoryHoweverOftenTheTrophyRoadChanges) {
  int loaded = 0;
  const core::Connection loading = services->Caches->CharacterTrophyCache->AddCacheObserverCallback(
      [&loaded](const auto&) { ++loaded; }, /*addOnly=*/true);
  const auto countAfterRest = [&] {
    for (int i = 0; i < 3; ++i) {
      t.Step(1.1);
      core::RunUntilEnded(
          services->ClientQueue->RequestAsync("metagame.playerTokensHandler.getPlayerTokens"));
    }
    return std::exchange(loaded, 0);
  };
  const auto changeRoad = [&] {
    for (int i = 0; i < 3; ++i) services->Caches->TrophyRoadCache->NotifyObservers();
  };
  countAfterRest();  // requests that the hub sends as it appears
  EXPECT_EQ(countAfterRest(), 0);
  changeRoad();
  EXPECT_EQ(countAfterRest(), 1);
  const auto parties = services->ExternalRequestHandler->PartyMatchRequestHandler;
  parties->SetPartyMatchRequest({"code", "config"});
  changeRoad();
  EXPECT_EQ(countAfterRest(), 0) << "the player is about to leave";
  parties->Clear();
}

TEST_F(MainHubTest, MakesRoomForASearchAndIsThereAfterIt) {
  EnterMatchmaking(*hub->Context(), {.TourId = "Tour1"}).Forget();
  EXPECT_FALSE(t.Shown("MainHubView"));
  EXPECT_FALSE(t.Shown("WalletView"));
  hub->OnApplicationBackKeyPressed();
  EXPECT_FALSE(hub->Presenting());       // the back key goes to the match
  const auto late = MakeScreen("Late");  // a screen requested before the match
  hub->PresentViewController(late);
  t.Step(1);
  EXPECT_FALSE(t.Shown("Late"));
  matches->match.Complete();
  t.Until([&] { return t.Shown("MainHubView") && t.Shown("WalletView") && t.Shown("Late"); });
  hub->DismissPresentedViewController(true);
}

TEST_F(MainHubTest, ALinkOpenedDuringASearchOrAMatchLeadsThereAfterwards) {
  for (const bool findsMatch : {false, true}) {
    SCOPED_TRACE(findsMatch);
    EnterMatchmaking(*hub->Context(), {.TourId = "Tour1"}).Forget();
    OpenLink(services, "store/gems");
    t.Step(1);
    EXPECT_FALSE(hub->IsShown(MainHubTab::Shop));
    if (findsMatch) {
      services->Wireframe->PresentViewController(MakeScreen("Match"));
      services->HubRequests->NextPlace = {MainHubTab::Events};
    }
    matches->match.Complete();
    if (findsMatch) Show();
    t.Step(1);
    EXPECT_TRUE(hub->IsShown(MainHubTab::Shop));
    hub->Show(MainHubTab::MainMenu);
    t.Step(1);
  }
}

TEST_F(HubTest, APartyMatchBeginsAtHomeAndOtherLinksFollowIt) {
  services->ExternalRequestHandler->PartyMatchRequestHandler->SetPartyMatchRequest({"ace", "default"});
  services->HubRequests->NextPlace = {MainHubTab::Events};  // the link was opened during an event's match
  OpenLink(services, "store/gems");
  Show();
  t.Until([&] { return matches->IsAway(); });
  t.Step(1);
  EXPECT_TRUE(hub->IsShown(MainHubTab::MainMenu));
  matches->match.Complete();  // nobody came, so the player gives up
  t.Step(1);
  EXPECT_TRUE(hub->IsShown(MainHubTab::Shop));
  EXPECT_EQ(matches->played.size(), 1);
}

TEST_F(MainHubTest, OnlyAMatchWithAFriendBeginsWithoutStrings) {
  AwaitFreshInventory();
  configuration::RemoteConfiguration remote = services->Configuration->RemoteConfiguration();
  remote.UnlimitedNylonStringsConfiguration.Enabled = false;
  std::const_pointer_cast<configuration::IRuntimeConfiguration>(services->Configuration)
      ->UpdateRemoteConfiguration(std::move(remote));
  for (const metagame::ItemConfig* string :
       services->Configs->ItemsConfig->GetAllItemsOfType(metagame::ItemType::STRING))
    if (services->Caches->PlayerInventoryCache->HasItem(string->Id))
      services->Caches->PlayerInventoryCache->UpdateItemAmount(string->Id, 0);
  EnterMatchmaking(*hub->Context(), {.TourId = "Tour1"}).Forget();
  t.Until([&] { return t.Shown("OutOfStringsPopupView"); });
  EXPECT_TRUE(matches->played.empty());
  hub->DismissPresentedViewController(true);
  t.Step(1);
  EnterMatchmaking(*hub->Context(), {.TourId = "Tour1", .Match = metagame::FoundMatch()}).Forget();
  t.Until([&] { return matches->IsAway(); });
  EXPECT_FALSE(hub->Presenting());
}

TEST_F(MainHubTest, TheBackKeyClosesWhatHidesTheHub) {
  t.Click("content/Season");
  t.Until([&] { return t.Shown("BattlePassView") && !t.Shown("MainHubView"); });
  hub->OnApplicationBackKeyPressed();
  t.Until([&] { return !t.Shown("BattlePassView") && t.Shown("MainHubView"); });
}

TEST_F(MainHubTest, ClosingAPopupDoesntOpenTheShopThatItLeadsTo) {
  ShowNegativeGems(*hub->Context());
  t.Step(1);
  hub->OnApplicationBackKeyPressed();
  t.Until([&] { return !hub->Presenting(); });
  t.Step(1);
  EXPECT_TRUE(hub->IsShown(MainHubTab::MainMenu));
}

TEST_F(MainHubTest, APopupThatLeadsToTheShopMayStillCloseWhenTheSessionEnds) {
  ShowNegativeGems(*hub->Context());
  t.Step(1);
  t.Click("GenericPopupView/Button1");
  services->Wireframe->PresentViewController(MakeScreen("Login"));
  EXPECT_TRUE(t.Shown("Login"));
  EXPECT_FALSE(hub->IsShown(MainHubTab::Shop));
}

TEST_F(MainHubTest, NamesLeadToItsPlaces) {
  const auto go = [&](const char* category, const char* target) {
    services->AutomatedNavigation->Execute({category, target});
    t.Step(1);
  };
  for (const MainHubTab from : {MainHubTab::MainMenu, MainHubTab::Events, MainHubTab::Shop}) {
    hub->Show(from);
    t.Step(1);
    hub->PresentViewController(MakeScreen("Popup"));
    OpenLink(services, "store/gems");
    t.Step(1);
    EXPECT_TRUE(hub->IsShown(MainHubTab::Shop)) << core::Name(from);
    t.Until([&] { return t.Shown("ShopGemsViewCell[0]"); });
  }
  EXPECT_FALSE(hub->Presenting());
  go("Features", "home");  // an unknown place
  EXPECT_TRUE(hub->IsShown(MainHubTab::Shop));
  go("features", "home");
  EXPECT_TRUE(hub->IsShown(MainHubTab::MainMenu));
  services->Caches->PlayerCache->SetSeen(metagame::MetagamePlayerCache::Seen::CapLevelPopup);
  for (const char* from : {"home", "champions"}) {
    go("features", from);
    go("features", "lineup");
    EXPECT_TRUE(t.Shown("LineupView")) << from;
  }
  go("features", "dailychallenges");
  EXPECT_TRUE(t.Shown("BattlePassView"));
}

TEST_F(MainHubTest, ALinkFromTheTrophyRoadBringsTheTabsBack) {
  OpenTrophyRoad(*hub->Context()).Forget();
  t.Until([&] { return t.Shown("TrophyRoadMainView") && !t.Shown("MainHubView/TabBar"); });
  OpenLink(services, "features/home");
  t.Until([&] { return !t.Shown("TrophyRoadMainView"); });
  t.Step(1);
  t.Click("TabBar/Shop");
  t.Step(1);
  EXPECT_TRUE(hub->IsShown(MainHubTab::Shop));
}

TEST_F(HubTest, WithoutASeasonTheLinkToItsQuestsOpensNothing) {
  services->Caches->SeasonCache->UpdateCache(json::Object());
  Show();
  services->AutomatedNavigation->Execute({"features", "dailychallenges"});
  t.Step(1);
  EXPECT_FALSE(t.Shown("BattlePassView"));
}

}  // namespace
}  // namespace ui
