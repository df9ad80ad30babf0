/*
 * Walks the social hub's slam tab through a download that fails once and then succeeds. The
 * fixture publishes a bundle and starts a library, the test cuts the published file, and the hub's
 * services receive that library just before the tab opens. Restoring the file before the retry
 * lets the slam's own view replace the download view.
 */
#include "ui/screens/clubcontest/slam_download_tab.h"

#include "assets/bundles/library_test.h"
#include "configuration/runtime_configuration.h"
#include "engine/ui/driver.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/clubs/metagame_club_client.h"
#include "metagame/session_clients.h"
#include "presentation/assembly/match_art.h"
#include "ui/art/icons.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localization.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/popups/main_hub_present_request_pool.h"
#include "ui/screens/sample_services.h"
#include "ui/screens/social/social_hub.h"

namespace ui {
namespace {

using SlamDownloadTabTest = assets::LibraryTest;

// The player hides the popup, the download fails, and the player tries again from the tab.
TEST_F(SlamDownloadTabTest, GivesItsPlaceToTheSlamOnceItsArtIsThere) {
  art::ProvideIcons();
  Localization::SetPreferredLanguageAsync("en").Forget();
  Write("clubslamassetbundle/slam",
        *core::ReadFile(core::Folders::Content() / "bundles/clubslamassetbundle/slam.json"));
  Publish();
  const auto library = Start();
  const auto file = Published("clubslamassetbundle.unity3d");
  const std::string whole = *core::ReadFile(file);
  // Dropping the first byte leaves a file that no longer matches what was published, so the
  // download fails. The full content stays in memory for the retry.
  core::ReplaceFile(file, whole.substr(1));

  const auto services = SampleServices();
  const metagame::MetagameCacheCollection& caches = *services->Caches;
  core::RunUntilEnded(services->Clients->Club->CreateClub(
      {.Name = "Net Nudgers", .Badge = "badge-crown-blue", .Language = "en"}));
  caches.ClubCache->SetClubCompetitionStatus(
      {.CurrentCompetitionType = metagame::ClubCompetitionType::ClubSlam});
  const auto hub = CreateMainHubViewController(
      services,
      core::Make<presentation::MatchArt>(services->AssetBundleLibrary, services->Configs->TourConfig));
  // Empties the hub's own queue of popups, so that none of them gets in the way of the download's
  // popup.
  hub->Context()->Popups->Popups = {};
  services->Wireframe->PresentViewController(hub);
  Driver t;
  t.Step(2);
  // The hub was built with the sample library. The exchange has to come before the slam tab opens,
  // or its download wouldn't touch the cut file.
  services->AssetBundleLibrary = library;
  hub->Show(MainHubTab::Social);
  hub->GetViewControllerByType<SocialHubViewController>()->GoTo(SocialTab::ClubSlam);
  ASSERT_TRUE(Until([&] { return t.Shown("RemoteDownloadPopupView/Close"); }));
  t.Click("RemoteDownloadPopupView/Close");
  ASSERT_TRUE(Until([&] { return t.Shown("ClubSlamDownloadTabView/Retry"); }));
  core::ReplaceFile(file, whole);
  t.Step(1);
  t.Click("ClubSlamDownloadTabView/Retry");
  EXPECT_TRUE(Until([&] { return t.Shown("ClubSlamTabView"); }));
  services->Wireframe->Destroy();
  Localization::Reset();
}

}  // namespace
}  // namespace ui
