#pragma once

#include "assets/bundles/library_test.h"
#include "assets/factories/item_assets_factory.h"
#include "engine/render/screen.h"
#include "engine/ui/driver.h"
#include "presentation/assembly/match_art.h"
#include "ui/art/icons.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localization.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/popups/main_hub_present_request_pool.h"
#include "ui/screens/sample_services.h"

namespace ui {

// The hub of a player whose device has only the built-in outfits. Downloads wait until the test allows them.
struct LateDownloadsTest : assets::LibraryTest {
  static constexpr const char *Outfit = "7c1f6a10-52c8-4e0f-9b7d-0a6f3f1e2a01",
                              *Bundle = "skinmayasunsetassetbundle";

  LateDownloadsTest() {
    art::ProvideIcons();
    Localization::SetPreferredLanguageAsync("en").Forget();
    render::Screen::SetResolution(1125, 2436);
    hub = CreateMainHubViewController(
        services,
        core::Make<presentation::MatchArt>(services->AssetBundleLibrary, services->Configs->TourConfig));
    hub->Context()->Popups->Popups = {};
    services->Wireframe->PresentViewController(hub);
    t.Step(2);

    content = core::Folders::Content();
    Publish();
    library = Start();
    services->AssetBundleLibrary = library;
    services->ItemAssets = core::Make<assets::ItemAssetsFactory>(library);
    Wait(services->ItemAssets->LoadRemoteItems());
    library->AllowQueuedDownloads(false);
  }
  ~LateDownloadsTest() override {
    services->Wireframe->Destroy();
    Localization::Reset();
  }

  const std::shared_ptr<ClientServices> services = SampleServices();
  std::shared_ptr<assets::IAssetBundleLibrary> library;
  std::shared_ptr<MainHubViewController> hub;
  Driver t;
};

}  // namespace ui
