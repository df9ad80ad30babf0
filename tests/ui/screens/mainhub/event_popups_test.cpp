#include "ui/screens/mainhub/popups/event_popups.h"

#include "engine/core/log.h"
#include "metagame/model/player/lifetime_events.h"
#include "metagame/progress/character_trophy_cache.h"
#include "metagame/progress/trophy_road_cache.h"
#include "ui/screens/mainhub/hub_test.h"
#include "ui/screens/mainhub/late_downloads.h"
#include "ui/screens/mainhub/popups/tower_popups.h"
#include "ui/screens/mainhub/trophy_road_home.h"

namespace ui {
namespace {

TEST_F(HubTest, AFreeSpinGreetsThePlayerOnceHomeIsThere) {
  services->Wireframe->PresentViewController(MakeScreen("LoadingPicture"));
  hub = CreateMainHubViewController(
      services,
      core::Make<presentation::MatchArt>(services->AssetBundleLibrary, services->Configs->TourConfig));
  hub->Context()->Popups->Popups = {};
  ShowWheels(*hub->Context()).Forget();  // while the home screen appears
  services->Wireframe->PresentViewController(hub);
  t.Until([&] { return t.Shown("WheelFreePopupView"); });
}

TEST_F(HubTest, ReturningPlayersStillHearOfSales) {
  Show();
  configuration::RemoteConfiguration remote = services->Configuration->RemoteConfiguration();
  remote.BlackFridayPopupConfiguration = {.Enabled = true, .MaxDiscountPercent = 40};
  remote.ExternalStoreConfiguration.LoginUrl = "https://shop.example";
  std::const_pointer_cast<configuration::IRuntimeConfiguration>(services->Configuration)
      ->UpdateRemoteConfiguration(std::move(remote));
  MainHubPresentRequestPool& popups = *hub->Context()->Popups;
  popups.Popups = MainHubPopups();
  popups.MarkPopupsAsSeenForReengagement();
  EXPECT_TRUE(popups.ShouldShowPopupTrigger(MainHubTrigger::BlackFridayPopup));
}

TEST_F(HubTest, AMisspeltPopupOfTheOperatorsHoldsUpNoOther) {
  Show();
  configuration::RemoteConfiguration remote = services->Configuration->RemoteConfiguration();
  remote.CustomOneTimePopupConfigurations = {
      {"a", {.PrefabName = "GrandTourInfo", .AssetBundleName = "viewsassetbundle", .LifeTimeEventKey = "a"}},
      {"b",
       {.PrefabName = "GrandTourInfoPopup", .AssetBundleName = "viewsassetbundle", .LifeTimeEventKey = "b"}}};
  std::const_pointer_cast<configuration::IRuntimeConfiguration>(services->Configuration)
      ->UpdateRemoteConfiguration(std::move(remote));
  const logging::Capture log;
  MainHubPresentRequestPool& popups = *hub->Context()->Popups;
  popups.Popups = MainHubPopups();
  t.Until([&] { return popups.Present(MainHubTrigger::CustomPopup); });  // once the bundle is loaded
  t.Until([&] { return t.Shown("GrandTourInfoPopup"); });
  EXPECT_FALSE(popups.ShouldShowPopupTrigger(MainHubTrigger::CustomPopup));
  EXPECT_FALSE(hub->Context()->LifetimeEvents->HasSeen("a")) << "it shows once it is corrected";
}

TEST_F(LateDownloadsTest, ACancelledDownloadOfTheTrophyRoadIsntOfferedAgain) {
  const HubContext& context = *hub->Context();
  const metagame::TrophyRoadCache& road = *services->Caches->TrophyRoadCache;
  services->Caches->CharacterTrophyCache->AddTrophies(1000);
  ASSERT_TRUE(IsTrophyRoadDue(context));
  OpenTrophyRoad(context).Forget();
  t.Step(1);
  t.Click("RemoteDownloadPopupView/Close");
  t.Step(1);
  EXPECT_FALSE(IsTrophyRoadDue(context));
  EXPECT_TRUE(road.RegularToursProgress().PresentationDirty) << "what is new there stays so";
}

TEST_F(LateDownloadsTest, ACancelledDownloadOfTheTowerIsntOfferedAgain) {
  const HubContext& context = *hub->Context();
  ShowTowerUnlocked(context).Forget();
  t.Step(1);
  t.Click("RemoteDownloadPopupView/Close");
  t.Step(1);
  EXPECT_TRUE(context.LifetimeEvents->HasSeen("towerOfFortuneUnlockedPopup"));
}

}  // namespace
}  // namespace ui
