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

struct FakeMatches final : NoMatches {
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
  bool canBeCancelled = true;  // the last one
  core::CompletionSource<> match;
};

// The hub of a player with some possessions.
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

  void Show() {
    hub = CreateMainHubViewController(
        services,
        core::Make<presentation::MatchArt>(services->AssetBundleLibrary, services->Configs->TourConfig));
    hub->Context()->Popups->Popups = {};  // what greets players would cover it
    services->Wireframe->PresentViewController(hub);
    t.Step(2);
  }
  // A bag opens, and the player taps until he has it all.
  void SeePrize() {
    t.Until([&] { return t.Shown("BagOpenView"); }, 60);
    t.Until(
        [&] {
          if (t.Shown("BagOpenView/Background")) t.Get<Button>("BagOpenView/Background").Clicked();
          return !t.Shown("BagOpenView");
        },
        120);
  }
  // Home asks for a fresh one, which would undo what only this side has changed.
  void AwaitFreshInventory() {
    for (int i = 0; i < 2; ++i) {
      t.Step(1.1);
      core::RunUntilEnded(
          services->ClientQueue->RequestAsync("metagame.playerTokensHandler.getPlayerTokens"));
    }
  }
  // As a new login does after operators have changed the cards.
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

  std::list<metagame::ItemConfigCollection> formerItems;  // the caches point to their cards
  const std::shared_ptr<ClientServices> services;
  const std::shared_ptr<FakeMatches> matches = std::make_shared<FakeMatches>();
  std::shared_ptr<MainHubViewController> hub;
  Driver t;
};

}  // namespace ui
