#pragma once

#include "configuration/download_settings.h"
#include "engine/core/task.h"
#include "ui/framework/client_services.h"

namespace analytics {
class AnalyticsLoadingState;
}  // namespace analytics
namespace assets {
class AssetBundleVariantManager;
}
namespace foundation {
class IKeyInputHandler;
}
namespace metagame {
class MetagameTourConfigs;
class MetagameViewNavigationCache;
}  // namespace metagame
namespace ui {
class RemoteAssetsClient;
class ViewController;
}  // namespace ui

namespace session {

class ConfigurationManager;
class IAppLoadHook;
class PanicSystemCheck;
class PlatformSetup;
class StartupLoadingTime;

// Services that live as long as the process, while sessions come and go.
struct RootServices {
  // Configuration and reports
  std::shared_ptr<configuration::IRuntimeConfiguration> Configuration;
  std::shared_ptr<ConfigurationManager> ClientConfigProvider;
  std::shared_ptr<configuration::IRudaraPreferences> Preferences;
  std::shared_ptr<PlatformSetup> Platforms;  // each session builds its own
  std::shared_ptr<session::PanicSystemCheck> PanicSystemCheck;
  std::shared_ptr<session::StartupLoadingTime> StartupLoadingTime;
  std::shared_ptr<analytics::AnalyticsLoadingState> LoadingState;
  std::shared_ptr<foundation::IStore> Store;  // null: nothing is sold for money

  // Screens
  std::shared_ptr<ui::IBasicViewControllerFactory> BasicVcFactory;
  // The test group for the loading screen, the same for all players. BasicVcFactory must be created with it.
  std::optional<configuration::LoadingScreenTest> LoadingScreenTest =
      configuration::LoadingScreenTest::ExistentLoadingBarWithNewCalibration;
  std::shared_ptr<ui::MetagameAudioCollection> MetagameAudioPlayer;
  std::shared_ptr<ui::RemoteAssetsClient> RemoteAssetsClient;  // downloads newer texts
  std::shared_ptr<metagame::MetagameViewNavigationCache> ViewNavigationCache;
  std::shared_ptr<foundation::IKeyInputHandler> InputHandler;

  // Art, matches, and links from outside
  std::shared_ptr<assets::IAssetBundleLibrary> AssetBundleLibrary;
  std::shared_ptr<assets::AssetBundleVariantManager> BundleVariants;
  // Called after each login, with the player's tours.
  std::function<core::Task<>(std::shared_ptr<const metagame::MetagameTourConfigs>)> LoadRemoteBundles;
  std::shared_ptr<const match::MatchFactory> MatchFactory;  // sessions use it with their own documents
  std::shared_ptr<presentation::MatchArt> MatchArt;
  std::shared_ptr<metagame::ExternalRequestHandler> ExternalRequestHandler;

  std::function<std::shared_ptr<ui::IHubMatches>(const ui::Services&)> CreateMatches;
  // Creates the lessons that new players play before they first come home. Null if there are none.
  std::function<std::function<core::Task<>()>(const ui::Services&)> CreateLessons;
  // Creates the screen where players are between matches.
  std::function<std::shared_ptr<ui::ViewController>(const ui::Services&)> CreateMainHub;
  std::vector<std::shared_ptr<IAppLoadHook>> LoadHooks;
  // Adds developers' tools to each session. Null in shipped programs, which have none.
  std::function<void(const ui::Services&)> SetupDebugMenu;
};

}  // namespace session
