#include "app/client/online_game.h"

#include <csignal>

#include "analytics/loading_state.h"
#include "app/client/auto_player.h"
#include "app/client/client_bundles.h"
#include "app/client/client_root.h"
#include "app/client/guided_match.h"
#include "app/client/hub_matches.h"
#include "app/client/online_services.h"
#include "engine/core/application.h"
#include "engine/core/environment.h"
#include "engine/core/frame.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "engine/render/screen.h"
#include "foundation/client/key_input_handler.h"
#include "foundation/client/system_popups.h"
#include "foundation/device/build_info.h"
#include "foundation/device/store.h"
#include "metagame/player/metagame_view_navigation_cache.h"
#include "platform/telemetry/game_metrics.h"
#include "session/app_delegate.h"
#include "session/app_load_hook.h"
#include "session/configuration_manager.h"
#include "session/panic_system_check.h"
#include "session/remote_settings.h"
#include "session/root_services.h"
#include "session/startup_loading_time.h"
#include "ui/kit/localization/remote_assets_client.h"
#include "ui/screens/common/basic_view_controller_factory.h"

namespace app {

static std::shared_ptr<const session::RootServices> CreateRootServices(const ClientRoot& root,
                                                                       const PlayedMatchOptions& match) {
  const auto made = std::make_shared<session::RootServices>();
  made->Configuration = session::Settings();
  made->ClientConfigProvider = root.ClientConfig();
  made->Preferences = root.Preferences();
  made->Platforms = root.Platforms();
  const auto popups = std::make_shared<foundation::SystemPopups>();
  made->PanicSystemCheck = core::Make<session::PanicSystemCheck>(popups);
  made->Store = std::make_shared<foundation::TestStore>(popups);
  made->StartupLoadingTime = std::make_shared<session::StartupLoadingTime>(made->ClientConfigProvider);
  made->LoadingState = std::make_shared<analytics::AnalyticsLoadingState>();

  made->ViewNavigationCache = std::make_shared<metagame::MetagameViewNavigationCache>();
  made->BasicVcFactory = std::make_shared<ui::BasicViewControllerFactory>(
      root.Bundles()->Library(), made->Configuration, made->LoadingScreenTest, made->ViewNavigationCache);
  made->MetagameAudioPlayer = root.Sounds();
  made->RemoteAssetsClient = std::make_shared<ui::RemoteAssetsClient>(
      core::Environment::At("objectStorage").Url() + "/texts", "court-fall",
      core::ParseNumber<int64_t>(foundation::BuildInfo::BuildNumber()).value_or(INT64_MAX));
  made->InputHandler = std::make_shared<foundation::KeyInputHandler>();

  made->AssetBundleLibrary = root.Bundles()->Library();
  made->BundleVariants = root.Bundles()->Variants();
  made->LoadRemoteBundles = [bundles = root.Bundles()](auto tours) {
    return bundles->Download(std::move(tours));
  };
  made->MatchArt = root.Bundles()->Art();
  made->ExternalRequestHandler = root.Requests();

  made->LoadHooks = {std::make_shared<session::InventoryAnalyticsLoadHook>()};
  if (const auto& setup = root.SetupDebugMenu())
    made->SetupDebugMenu = [setup, loading = made->LoadingState](const ui::Services& services) {
      setup(services, loading);
    };
  ProvideMatches(*made, match.PlaysItself);
  ProvideLessons(*made, match.PlaysItself);
  return made;
}

static void SavePictures(const MatchWindowOptions& options) {
  // Signals end the game like closing its window, so that services end in order and the last events arrive.
  for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { core::Application::Quit(); });
  std::filesystem::create_directories(options.Frames);
  double next = options.FirstFrame;
  for (double time = 0; time < options.FirstFrame + options.Seconds && !core::Application::IsQuitting();) {
    core::Frame::Run();  // in real time, for the sake of other players
    time += core::Time::Delta();
    if (time < next) continue;
    next += options.EverySeconds;
    std::array<char, 32> name;
    std::snprintf(name.data(), name.size(), "%07.3f.png", time);
    render::Screen::SavePng(options.Frames / name.data());
  }
}

void PlayOnline(const MatchWindowOptions& options, core::FileLock games) {
  using Reached = platform::PlatformManagedMetrics;
  const OnlineServices services(std::move(games));
  ClientRoot root(options, true);
  session::AppDelegate game(CreateRootServices(root, options.Match));
  Reached::BeforeSceneLoadTime = core::Time::Real();
  game.StartGame();
  Reached::AfterSceneLoadTime = core::Time::Real();
  root.ListenToLinks([game = core::Ref<session::AppDelegate>(&game)] {
    if (game) game->RestartGame();
  });
  if (options.Frames.empty())
    while (!core::Application::IsQuitting()) core::Frame::Run();
  else
    SavePictures(options);
  core::Application::SetPaused(true);  // closing the window counts as hiding the game
  core::Application::End();
}

}  // namespace app
