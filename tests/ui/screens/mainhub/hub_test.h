#pragma once

#include "configuration/runtime_configuration.h"
#include "engine/core/engine_test.h"
#include "engine/render/screen.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/driver.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "net/metagame/metagame_async_client.h"
#include "presentation/assembly/match_art.h"
#include "ui/art/icons.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localization.h"
#include "ui/screens/mainhub/i_hub_matches.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/popups/main_hub_present_request_pool.h"
#include "ui/screens/matchmaking/match_search.h"
#include "ui/screens/sample_services.h"

namespace ui {

struct FakeMatches final : NullHubMatches {
  core::Task<> Play(MatchSearch search) override {
    played.push_back(search.TourId);
    canBeCancelled = search.CanBeCancelled;
    match = core::CompletionSource<>();
    return match.GetTask();
  }
  core::Task<> PlayFirstOpponent() override {
    played.emplace_back("first opponent");
    match = core::CompletionSource<>();
    return match.GetTask();
  }
  bool IsAway() const override { return !played.empty() && !match.GetTask().IsEnded(); }

  std::vector<std::string> played;
  bool canBeCancelled = true;  // whether the last match could be cancelled
  core::CompletionSource<> match;
};

// The hub of a seasoned player, who owns some cards.
struct HubTest : core::EngineTest {
  explicit HubTest(const std::string& player = "seasoned_player") : services(SampleServices(player)) {
    art::ProvideIcons();
    Localization::SetPreferredLanguageAsync("en").Forget();
    render::Screen::SetResolution(1125, 2436);
    services->Caches->PlayerCache->SetSeen(metagame::MetagamePlayerCache::Seen::SignatureMoveTutorial);
    services->Matches = matches;
  }
  ~HubTest() override {
    services->Wireframe->Destroy();
    Localization::Reset();
  }

  void Show(double seconds = 2) {
    hub = CreateMainHubViewController(
        services,
        core::Make<presentation::MatchArt>(services->AssetBundleLibrary, services->Configs->TourConfig));
    hub->Context()->Popups->Popups = {};  // greetings would cover the home screen
    services->Wireframe->PresentViewController(hub);
    t.Step(seconds);
  }
  // Waits for a bag to open, and taps until everything has been shown.
  void SeePrize() {
    t.Until([&] { return t.Shown("BagOpenView"); }, 60);
    t.Until(
        [&] {
          if (t.Shown("BagOpenView/Background")) t.Get<Button>("BagOpenView/Background").Clicked();
          return !t.Shown("BagOpenView");
        },
        120);
  }
  // Waits until the home screen has loaded the inventory again, which would undo changes made only in the
  // client.
  void AwaitFreshInventory() {
    for (int i = 0; i < 2; ++i) {
      t.Step(1.1);
      core::RunUntilEnded(
          services->ClientQueue->RequestAsync("metagame.playerTokensHandler.getPlayerTokens"));
    }
  }
  // Changes the cards as operators do. The client loads them as after a new login.
  void ChangeItems(const std::function<void(json::Value& items)>& change) {
    const std::vector<std::string> names = metagame::DownloadableConfigs::Load().ItemConfigs;
    metagame::MetagameConfigLoader loader({});
    for (const std::string& name : names) loader.LoadOfflineConfig(name);
    json::Value document = metagame::MetagameConfigHelper::MergeConfigs(names, loader);
    json::Value items = document["content"];
    change(items);
    document.Set("content", items);
    formerItems.emplace_back().UpdateConfig(document);
    std::swap(formerItems.back(), *services->Configs->ItemsConfig);
  }
  static ViewController::Pointer MakeScreen(const char* name) {
    return core::Make<ViewControllerImplementation<CanvasView>>(
        Canvas::Create(name).GetObject().Add<CanvasView>());
  }

  std::list<metagame::ItemConfigCollection> formerItems;  // kept, because the caches point to their cards
  const std::shared_ptr<ClientServices> services;
  const std::shared_ptr<FakeMatches> matches = std::make_shared<FakeMatches>();
  std::shared_ptr<MainHubViewController> hub;
  Driver t;
};

}  // namespace ui
