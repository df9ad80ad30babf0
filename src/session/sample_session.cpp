/*
 * Logs a sample player in against a back end that it starts itself, and returns the resulting
 * client services. SampleSession starts the back end, points the environment at its ports, builds
 * the root with CreateSampleRoot and steps a GameInitializer until the loading screen is
 * dismissed. The addresses must be set before the root is built, since the root reads one of them.
 * The returned pointer owns the session, so the login and the back end last as long as somebody
 * holds it.
 */
#include "session/sample_session.h"

#include "analytics/loading_state.h"
#include "assets/bundles/asset_bundle_library.h"
#include "assets/bundles/asset_bundle_library_factory.h"
#include "assets/bundles/asset_bundle_variant_manager.h"
#include "assets/bundles/async_loader.h"
#include "backend/backend.h"
#include "configuration/app_preferences.h"
#include "engine/core/dispatch_queue.h"
#include "engine/core/environment.h"
#include "engine/core/error.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/frame.h"
#include "engine/core/guard.h"
#include "engine/device/device.h"
#include "foundation/client/key_input_handler.h"
#include "foundation/device/native_popups.h"
#include "foundation/device/store.h"
#include "foundation/modules/gdpr_helper.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/player/metagame_view_navigation_cache.h"
#include "metagame/requests/external_request_handler.h"
#include "platform/modules/backup_prefs.h"
#include "platform/orvane_platform.h"
#include "platform/telemetry/platform_telemetry.h"
#include "presentation/assembly/match_art.h"
#include "session/app_delegate.h"
#include "session/configuration_manager.h"
#include "session/game_initializer.h"
#include "session/panic_system_check.h"
#include "session/platform_setup.h"
#include "session/remote_settings.h"
#include "session/startup_loading_time.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/remote_assets_client.h"
#include "ui/screens/common/basic_view_controller_factory.h"
#include "ui/screens/mainhub/i_hub_matches.h"
#include "ui/screens/sample_services.h"
#include "ui/screens/screen_list.h"
#include "ui/sound/metagame_audio_collection.h"

namespace session {

namespace {

// Never calls the callback either, so code that waits for a button gets no answer.
struct NoPopups final : foundation::INativePopupHandler {
  void Show(const std::string&, const std::string&, std::vector<std::string>,
            std::function<void(int32_t)>) override {}
};

std::shared_ptr<assets::IAssetBundleLibrary> LoadBundles() {
  const auto library = assets::AssetBundleLibraryFactory::Create(
      core::Make<assets::AsyncLoader>(), {.Content = core::Folders::Content(), .Configuration = Settings()});
  // Blocks until the essential bundles are there, so that every root gets a library that is ready
  // for use.
  core::RunUntilEnded(library->LoadEssentials());
  return library;
}

// Restores the folder's environment.json at the end, so that a game that runs from this folder finds its own
// services again.
struct OwnServices {
  // Writes back what the file held when this object was created, or removes the file if there was
  // none. The guard matters because an exception that leaves a destructor ends the program.
  ~OwnServices() {
    core::Guarded("Bringing the folder's services back", [this] {  // a test's folder may be gone
      if (former)
        core::ReplaceFile(file, *former);
      else
        std::filesystem::remove(file);
    });
  }
  // Must stay declared before `former`: members are initialized in this order, and `former` is
  // read from this path.
  const std::filesystem::path file = core::Folders::Data() / "environment.json";
  const std::optional<std::string> former = core::ReadFile(file);
};

// A logged-in player and their back end.
class SampleSession {
 public:
  // Returns only when the player has landed. If it throws, the destructor doesn't run, but the
  // members built so far are still destroyed, which puts environment.json back.
  explicit SampleSession(const std::string& player) : _backend(StartBackend(player)) {
    const std::pair<const char*, uint16_t> services[] = {{"metagame", _backend.Port()},
                                                         {"objectStorage", _backend.ObjectStoragePort()},
                                                         {"time", _backend.TimePort()},
                                                         {"country", _backend.CountryPort()},
                                                         {"telemetry", _backend.PlatformPort()}};
    for (const auto& [service, port] : services) core::Environment::Set(service, {"127.0.0.1", port});
    // The platform uses subdomains, which must resolve without DNS.
    core::Environment::Set("platform", {"platform.localhost", _backend.PlatformPort()});
    platform::BackupPrefs::Use(nullptr);
    // Consent is given up front, as nobody is there to answer the question.
    if (foundation::GDPRHelper::ShouldAskForConsent()) foundation::GDPRHelper::GrantConsent();

    const auto root = CreateSampleRoot();
    _initializer = core::Make<GameInitializer>(root, nullptr, std::make_shared<AppDelegateState>());
    _initializer->Initialize();
    bool hasLanded = false;
    // Connected before the first step below, so that a dismissal during it isn't missed. Declared
    // after hasLanded, so that the connection goes before the flag it writes to.
    const core::Connection landing =
        Services()->Wireframe->DismissedLoading.Add([&hasLanded] { hasLanded = true; });
    // Nothing else drives the game here, so this loop does: each turn waits up to 1 ms for posted
    // work and then advances the game by 1/30 s. Thirty turns make one second of game time but may
    // take far less real time. The limit of five minutes is real time, on a clock that doesn't
    // jump when the system's time is changed.
    for (const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(5); !hasLanded;) {
      if (std::chrono::steady_clock::now() > end)
        throw core::InvalidOperation("the sample player can't log in: the log says why");
      core::DispatchQueue::WaitForPost(std::chrono::milliseconds(1));
      core::Frame::Step(1.0 / 30);
    }
    if (const auto& platform = Services()->OrvanePlatform)
      platform->Telemetry->UpdateSamplingRate(0);  // there is no collector
  }
  // Runs before any member is destroyed, so the back end is still there while the game shuts down.
  ~SampleSession() { _initializer->Destroy(); }

  const std::shared_ptr<ui::ClientServices>& Services() const { return _initializer->Services(); }

 private:
  // Prepares the folders and the controls, and returns the options from which the member _backend
  // is then built. It is static because it runs in the initializer list, before the session is
  // complete.
  static backend::Options StartBackend(const std::string& player) {
    // Tests may run another back end beside this one. Both use the same controls.
    const std::filesystem::path controls = core::Folders::Data() / "backend" / "controls.json";
    backend::Options options{.data = core::Folders::Data() / "sample_backend",
                             .content = core::Folders::Content() / "metagame",
                             .isForThisMachine = true};
    for (const auto& folder : {options.data, controls.parent_path()})
      std::filesystem::create_directories(folder);
    // Written before the back end exists, so that the player is already named when it starts. For
    // the player "ada" the file holds an object with "newPlayer" set to "ada".
    core::ReplaceFile(controls, json::Write(json::Object({{"newPlayer", player}})));
    // Creating a link fails if the name is taken, so one left by an earlier run has to go first.
    // Removing a missing file is no error.
    std::filesystem::remove(options.data / "controls.json");
    // The target is made absolute because a relative one would be looked up from the link's own
    // folder, not from the working directory.
    std::filesystem::create_symlink(std::filesystem::absolute(controls), options.data / "controls.json");
    return options;
  }

  // The order of these members counts. OwnServices saves the old file before the constructor's
  // body changes any address. Destruction goes the other way: the initializer, then the back end,
  // and the file is restored last.
  const OwnServices _services;
  backend::Backend _backend;
  std::shared_ptr<GameInitializer> _initializer;
};

}  // namespace

// Fills the root with test and null services where a sample needs no real ones. The environment
// must already know "objectStorage", whose address is read here. CreateLessons and SetupDebugMenu
// stay null and LoadHooks stays empty, so sample sessions have none of these.
std::shared_ptr<RootServices> CreateSampleRoot() {
  using namespace metagame;
  static const auto bundles = LoadBundles();  // loaded once: this takes as long as everything else together
  const auto root = std::make_shared<RootServices>();
  root->Configuration = Settings();
  root->ClientConfigProvider = core::Make<ConfigurationManager>();
  root->Preferences = std::make_shared<configuration::RudaraAppPreferences>();
  root->Platforms =
      std::make_shared<PlatformSetup>(device::Device::Local().secrets, platform::GraphicsInfo());
  const auto popups = std::make_shared<NoPopups>();
  root->PanicSystemCheck = core::Make<PanicSystemCheck>(popups);
  root->Store = std::make_shared<foundation::TestStore>(popups);
  root->StartupLoadingTime = std::make_shared<StartupLoadingTime>(root->ClientConfigProvider);
  root->LoadingState = std::make_shared<analytics::AnalyticsLoadingState>();
  root->BasicVcFactory = std::make_shared<ui::BasicViewControllerFactory>();
  root->MetagameAudioPlayer = std::make_shared<ui::MetagameAudioCollection>();
  root->RemoteAssetsClient = std::make_shared<ui::RemoteAssetsClient>(
      core::Environment::At("objectStorage").Url() + "/texts", "court-fall", 1);
  root->ViewNavigationCache = std::make_shared<MetagameViewNavigationCache>();
  root->InputHandler = std::make_shared<foundation::NullKeyInputHandler>();
  root->AssetBundleLibrary = bundles;
  root->BundleVariants = std::make_shared<assets::AssetBundleVariantManager>(bundles);
  root->MatchArt =
      core::Make<presentation::MatchArt>(bundles, std::make_shared<const metagame::MetagameTourConfigs>());
  // Captures only the art. Capturing `root` would make the root own a function that owns the root,
  // and neither would ever be freed.
  root->LoadRemoteBundles = [art = root->MatchArt](auto tours) {
    return art->LoadRemote(std::move(tours), {});
  };
  root->ExternalRequestHandler = core::Make<ExternalRequestHandler>(
      std::make_shared<NullReplayRequestHandler>(), std::make_shared<NullFriendInviteRequestHandler>(),
      std::make_shared<PromotionalEventRequestHandler>(), std::make_shared<PartyMatchRequestHandler>(),
      core::Make<ClubInfoRequestHandler>());
  root->CreateMatches = [](const ui::Services&) { return std::make_shared<ui::NullHubMatches>(); };
  root->CreateMainHub = [](const ui::Services&) { return ui::ShownBy([] {}, nullptr); };
  return root;
}

}  // namespace session

namespace ui {

std::shared_ptr<ClientServices> SampleServices(const std::string& player) {
  const auto session = std::make_shared<session::SampleSession>(player);
  // Shares ownership of the session but points to its services. Returning session->Services()
  // alone would let the session end with this function, which would destroy the game and its back
  // end while the caller still uses the services.
  return {session, session->Services().get()};
}

}  // namespace ui
