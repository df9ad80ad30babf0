#include "app/client/client_root.h"

#include "app/client/client_bundles.h"
#include "app/client/developer_tools.h"
#include "configuration/app_preferences.h"
#include "configuration/runtime_configuration.h"
#include "engine/audio/sound_engine.h"
#include "engine/core/application.h"
#include "engine/core/environment.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/device/device.h"
#include "engine/device/links.h"
#include "engine/device/model_override.h"
#include "engine/http/url.h"
#include "engine/input/input.h"
#include "engine/input/window_events.h"
#include "engine/render/screen.h"
#include "foundation/client/frame_rate_wrapper.h"
#include "foundation/client/gamepad_cursor.h"
#include "foundation/client/lumetta/lumetta.h"
#include "foundation/client/resolution_wrapper.h"
#include "foundation/device/build_info.h"
#include "foundation/device/current_device.h"
#include "foundation/device/english_names.h"
#include "foundation/time/trusted_clock.h"
#include "metagame/requests/external_request_handler.h"
#include "metagame/requests/game_center_activities.h"
#include "metagame/requests/link_listener.h"
#include "net/metrics/net_metrics.h"
#include "net/tarrow/tarrow_client.h"
#include "platform/analytics/analytics_module.h"
#include "platform/notifications/device_notifications.h"
#include "platform/telemetry/game_metrics.h"
#include "server/config/server_defines.h"
#include "server/host/replay_address.h"
#include "session/configuration_manager.h"
#include "session/platform_setup.h"
#include "session/quality_initializer.h"
#include "session/remote_settings.h"
#include "ui/cards/dual_character_effect.h"
#include "ui/sound/button_sound_player.h"
#include "ui/sound/metagame_audio_collection.h"
#include "ui/support/customer_support.h"

namespace app {

namespace {

// The quality tables know two kinds of devices: without a graphics card, and with one.
void NameDevice(const render::Device& device) {
  device::OverrideModel(device.IsSoftware() ? "CF-0" : "CF-1");
}

// Applies the player's settings for this device, now and whenever the window changes.
core::Connection ApplySettings() {
  const auto fitWindow = [] {
    const core::Vector2 window = input::Input::ScreenSize();
    foundation::ResolutionWrapper::ReapplyForWindow(int(window.x), int(window.y));
  };
  fitWindow();
  foundation::ResolutionWrapper::SetResolution(foundation::ResolutionWrapper::Chosen());
  foundation::FrameRateWrapper::SetFrameRate(foundation::FrameRateWrapper::Chosen());
  return input::Input::ScreenChanged.Add(fitWindow);
}

std::shared_ptr<metagame::ExternalRequestHandler> CreateExternalRequests(
    std::shared_ptr<const configuration::IClientConfigProvider> clientConfig) {
  using namespace metagame;
  const auto requests = core::Make<ExternalRequestHandler>(
      std::make_shared<ReplayRequestHandler>(), std::make_shared<FriendInviteRequestHandler>(),
      std::make_shared<PromotionalEventRequestHandler>(), std::make_shared<PartyMatchRequestHandler>(),
      core::Make<ClubInfoRequestHandler>());
  requests->AddDeepLinkHandler(std::make_shared<GameCenterActivities>(std::move(clientConfig)));
  return requests;
}

void StartSupport(std::shared_ptr<platform::IAnalytics> analytics) {
  support::DefaultCustomerSupport::SendEvent = [analytics](const std::string& event, const auto& parameters) {
    analytics->SendEvent(event, parameters);
  };
  try {
    support::DefaultCustomerSupport::Initialize();
  } catch (const std::exception& error) {
    logging::Error(error, "Failed to initialize CustomerSupport; continuing boot without it");
  }
}

// Reports how good the connections of matches are.
core::Connection StartConnectionReports(std::shared_ptr<platform::IAnalytics> analytics) {
  const device::Information& device = foundation::CurrentDevice();
  net::NetMetricsSW::Setup({.Url = core::Environment::At("netMetrics").Url(),
                            .Language = foundation::EnglishLanguageName(device.language),
                            .Country = device.region,
                            .DeviceModel = device.model,
                            .Version = foundation::BuildInfo::AppVersion()});
  return net::NetMetricsSW::AddListener(net::NetMetricsGameRoom::Gameplay,
                                        [analytics](const std::string& event, const auto& parameters) {
                                          analytics->SendEvent(event, parameters);
                                        });
}

// Sends events now, because a back end that this program has started ends with it. Unsent ones wait for the
// next start.
void SendLastEvents(platform::IAnalytics& analytics) try {
  core::RunUntilEnded(analytics.TriggerAllEventsUpload(), std::chrono::seconds(1));
} catch (const core::Error& error) {
  logging::Information("The last events wait for the next start: {reason}", {error.what()});
}

}  // namespace

std::string ReplayAddress(const std::string& matchId) {
  const server::ReplayFolder replays(server::ServerDefines::Get().AWSS3Bucket);
  return replays.Url(http::PercentEncoded(matchId) + ".qvr");
}

ClientRoot::ClientRoot(const MatchWindowOptions& options, bool isOnline)
    : _device({.title = "Rudara",
               .width = options.Width,
               .height = options.Height,
               .onScreen = options.Frames.empty()}) {
  NameDevice(_device);
  platform::PlatformManagedMetrics::BeforeSplashScreenTime = core::Time::Real();
  PrepareScreens(options.Width, options.Height);
  if (options.Frames.empty()) {
    _window.push_back(input::ListenToWindow());
    input::AllowsMultiTouch = false;
    foundation::FPSSettings::EvaluateAvailableRefreshRates(input::RefreshRates());
    _window.push_back(render::Screen::Start());
    audio::SoundEngine::Get().OpenOutput();
  }
  _window.push_back(ApplySettings());
  net::TarrowClient::SetLogLevel(net::TarrowLogLevel::Error);
  session::ApplyRemoteSettings();
  if (!isOnline) {  // online, the session does this
    const configuration::RemoteConfiguration& remote = session::Settings()->RemoteConfiguration();
    session::InitializeQualitySettings(remote.QualitySettings);
    foundation::Lumetta::Get().Configure(remote.LumettaConfiguration);
  }
  ui::DualCharacterSettings::Motion = device::Device::Local().motion;
  foundation::AppDateTime::Initialize();
  const auto notifications =
      std::make_shared<platform::DeviceNotifications>(core::Folders::Data(), options.Notification);
  if (isOnline) notifications->RequestPermission().Forget();
  _platforms = std::make_shared<session::PlatformSetup>(_device, notifications);
  _clientConfig = core::Make<session::ConfigurationManager>();
  _bundles = core::Make<ClientBundles>(isOnline);
  StartSupport(_platforms->Analytics());
  _window.push_back(StartConnectionReports(_platforms->Analytics()));
  foundation::GamepadCursor::CreateInstance();
  _sounds = std::make_shared<ui::MetagameAudioCollection>();
  _preferences = std::make_shared<configuration::RudaraAppPreferences>([](bool music, bool sfx) {
    audio::SoundEngine::Get().EnableSFX(sfx);
    audio::SoundEngine::Get().EnableMusic(music);
  });
  ui::ButtonSoundPlayer::Init(_sounds);
  _window.push_back(core::Application::PauseChanged.Add(
      [](bool isPaused) { audio::SoundEngine::Get().SetPaused(isPaused); }));
  _requests = CreateExternalRequests(_clientConfig);
  _setupDebugMenu = StartDebugMenu();
  metagame::LinkListener(_requests, {.ReplayAddress = ReplayAddress}).Open(options.Link);
}

void ClientRoot::ListenToLinks(std::function<void()> restartGame) {
  _links = core::Make<device::Links>(core::Folders::Data());
  const metagame::LinkListener listener(
      _requests,
      {.ReplayAddress = ReplayAddress, .ReplayFailed = restartGame, .PartyMatchRequested = restartGame});
  _opened = _links->Opened.Add([listener](const std::string& link) {
    try {
      listener.Open(link);
    } catch (const core::Error& error) {
      logging::Warning("The link {link} can't be followed: {reason}", {link, error.what()});
    }
  });
}

ClientRoot::~ClientRoot() {
  SendLastEvents(*_platforms->Analytics());
  net::NetMetricsSW::Disable();
  support::DefaultCustomerSupport::Reset();
}

}  // namespace app
