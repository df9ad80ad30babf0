/*
 * Covers loading a tour's arena behind a popup, and the memory of which tour was seen last. The
 * loader test writes its own court list and bundle list and publishes them before the library
 * starts, then loads through one helper that counts the answers. The backend's controls file sets
 * the speed, so the first load can be given up and the next one can finish. The memory test needs
 * only the lifetime events, which its objects share.
 */
#include "ui/screens/common/tour_loader.h"

#include "assets/bundles/library_test.h"
#include "assets/factories/tour_assets.h"
#include "engine/core/scene.h"
#include "engine/ui/driver.h"
#include "engine/ui/text.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/player/lifetime_events.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localization.h"
#include "ui/kit/popup/generic_popup.h"
#include "ui/screens/sample_services.h"

namespace ui {
namespace {

struct TourLoaderTest : assets::LibraryTest {};

TEST_F(TourLoaderTest, AnArenaThatIsntHereIsNamedAndCanBeGivenUp) {
  // The tour list below is empty, so "Tour1" takes the fallback, whose key "grand_tour" is read as
  // "Grand Tour" in English. "Misspelt" names a bundle that differs from the lake's by two swapped
  // letters.
  Write("rudaracourtsassetbundle/a", R"({"fallback": {"type": "TourCourtAssets", "arenaAssets": "Lake",
      "arenaAssetBundle": "lakeassetbundle", "localizationKey": "grand_tour"},
      "Misspelt": {"type": "TourCourtAssets", "arenaAssets": "Lake", "arenaAssetBundle": "laekassetbundle"}})");
  WriteList(R"({"viewsassetbundle": {"builtIn": true}, "rudaracourtsassetbundle": {"builtIn": true},
                "itemsassetbundle": {"essential": true}})");
  Publish();
  Localization::SetPreferredLanguageAsync("en").Forget();
  const auto services = SampleServices();
  // The courts below are built from this library, so it has to be started and set first.
  services->AssetBundleLibrary = Start();
  const auto tours = std::make_shared<metagame::MetagameTourConfigs>();
  tours->UpdateConfig(json::Parse(R"({"tours": []})"));
  assets::TourAssetsCollection courts(services->AssetBundleLibrary, tours);
  const auto screen = core::Make<GenericPopupViewController>();
  services->Wireframe->PresentViewController(screen);
  Driver t;

  int answers = 0;
  const auto load = [&] {
    const core::Task<bool> loading =
        LoadTour(screen.get(), services.get(), courts, "Tour1", TourDownloadReason::Match);
    loading.Then(screen.get(), [&] { ++answers; });
    return loading;
  };
  const auto controls = core::Folders::Data() / "backend/controls.json";
  // Slows the download, so that the popup is still open when its text is read and Close is
  // clicked.
  core::ReplaceFile(controls, R"({"downloadSpeed": 40})");
  const core::Task<bool> loading = load();

  ASSERT_TRUE(screen->Presenting());
  bool isNamed = false;
  for (const Text* text : core::Scene::FindAll<Text>()) isNamed |= text->GetText() == "Grand Tour";
  EXPECT_TRUE(isNamed);
  t.Click("RemoteDownloadPopupView/Close");
  EXPECT_FALSE(Wait(loading));
  t.Step(1);
  // Giving up must answer once: neither silence nor a second answer when the popup goes.
  EXPECT_EQ(answers, 1);
  core::ReplaceFile(controls, "{}");

  EXPECT_TRUE(Wait(load()));
  EXPECT_TRUE(Until([&] { return !screen->Presenting(); }));
  EXPECT_TRUE(Wait(load()));  // already downloaded
  EXPECT_FALSE(screen->Presenting());
  // Another arena and another outfit stand in for what there isn't.
  EXPECT_TRUE(Wait(LoadTour(screen.get(), services.get(), courts, "Misspelt", TourDownloadReason::Match,
                            "goneassetbundle")));
  services->Wireframe->Destroy();
  Localization::Reset();
}

TEST_F(TourLoaderTest, ATourIsNewsOnce) {
  const auto events = std::make_shared<metagame::LifetimeEvents>();
  // Made only for what it leaves behind: with nothing seen yet, Tour1 is stored as seen. The next
  // object finds that entry and doesn't replace it with Tour2; only MarkLastSeen does.
  TourUnlockMemory(events, "Tour1");
  TourUnlockMemory memory(events, "Tour2");
  EXPECT_FALSE(memory.LastSeenOtherThan("Tour1"));
  EXPECT_TRUE(memory.LastSeenOtherThan("Tour2"));
  memory.MarkLastSeen("Tour2");
  EXPECT_FALSE(memory.LastSeenOtherThan("Tour2"));
}

}  // namespace
}  // namespace ui
