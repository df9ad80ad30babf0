#include "app/client/match_window.h"

#include <iostream>

#include "analytics/analytics_adapters.h"
#include "analytics/device_analytics_info.h"
#include "analytics/player_facts.h"
#include "app/client/client_bundles.h"
#include "app/client/client_matches.h"
#include "app/client/client_platform.h"
#include "app/client/match_screens.h"
#include "app/client/online_player.h"
#include "app/client/operators_notice.h"
#include "app/client/remote_settings.h"
#include "app/client/replay_player.h"
#include "app/client/text_updates.h"
#include "app/client/watched_replay.h"
#include "assets/factories/portraits.h"
#include "engine/audio/sound_engine.h"
#include "engine/core/application.h"
#include "engine/core/environment.h"
#include "engine/core/frame.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "engine/device/device.h"
#include "engine/http/url.h"
#include "engine/input/input.h"
#include "engine/input/window_events.h"
#include "engine/render/device.h"
#include "engine/render/screen.h"
#include "foundation/client/frame_rate_wrapper.h"
#include "foundation/client/gamepad_cursor.h"
#include "foundation/client/resolution_wrapper.h"
#include "foundation/client/system_popups.h"
#include "foundation/client/web_view.h"
#include "foundation/device/build_info.h"
#include "foundation/device/current_device.h"
#include "foundation/modules/player_profile.h"
#include "foundation/time/clock.h"
#include "foundation/time/trusted_clock.h"
#include "match/assembly/local/local_match_factory.h"
#include "match/simulation/config/gameplay_content.h"
#include "metagame/requests/external_request_handler.h"
#include "metagame/requests/game_center_activities.h"
#include "metagame/requests/link_listener.h"
#include "net/metrics/net_metrics.h"
#include "platform/analytics/analytics_module.h"
#include "platform/orvane_platform.h"
#include "platform/telemetry/game_metrics.h"
#include "presentation/hud/skills/booster_preferences.h"
#include "server/config/server_defines.h"
#include "server/host/replay_uploader.h"
#include "ui/art/icons.h"
#include "ui/cards/dual_character_effect.h"
#include "ui/kit/localization/localization.h"
#include "ui/kit/localization/smart_text.h"
#include "ui/kit/web_page_view.h"
#include "ui/sound/button_sound_player.h"
#include "ui/sound/metagame_audio_collection.h"
#include "ui/support/customer_support.h"

namespace app {

namespace {

constexpr int kSamples = 4;

// What the player chose for this device, now and whenever the window changes.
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

std::shared_ptr<ReplayPlayer> Watch(const std::string& replay,
                                    std::shared_ptr<const ui::MetagameAudioCollection> sounds,
                                    std::shared_ptr<presentation::MatchArt> art = nullptr) {
  auto player = core::Make<ReplayPlayer>(
      ReplayPlayer::Surroundings{.Sounds = std::move(sounds), .Art = std::move(art)});
  if (replay.empty()) return player;
  if (replay.find("://") == std::string::npos)
    player->PlayFile(replay);
  else
    player->PlayReplay(
        replay, "", [] { core::Application::Quit(); }, metagame::PostReplayScreen::MainMenu);
  return player;
}

std::shared_ptr<analytics::RudaraAnalytics> CreateAnalytics(
    std::shared_ptr<platform::IAnalytics> module,
    std::shared_ptr<const platform::PlatformDeviceInfo> device = nullptr) {
  return std::make_shared<analytics::RudaraAnalytics>(analytics::AnalyticsServices{
      .Module = std::move(module),
      .Configuration = MatchContent().Server.Gameplay->Configuration,
      .Clock = std::make_shared<foundation::SystemClock>(),
      .Player = [] { return analytics::PlayerFacts{.PublicId = foundation::PlayerProfile::PlayerId()}; },
      .Device = device ? std::make_shared<analytics::DeviceAnalyticsInfo>(device) : nullptr});
}

std::shared_ptr<metagame::ExternalRequestHandler> CreateExternalRequests(
    std::shared_ptr<analytics::RudaraAnalytics> analytics) {
  using namespace metagame;
  // Requests for party matches would stay in the preferences: nothing joins one yet.
  const auto requests = core::Make<ExternalRequestHandler>(
      std::make_shared<ReplayRequestHandler>(), std::make_shared<FriendInviteRequestHandler>(),
      std::make_shared<PromotionalEventRequestHandler>(), std::make_shared<NullPartyMatchRequestHandler>(),
      core::Make<ClubInfoRequestHandler>());
  requests->AddDeepLinkHandler(std::make_shared<GameCenterActivities>(configuration::DefaultClientConfig()));
  requests->PromotionalEventRequestHandler->SetAnalytics(
      std::make_shared<analytics::ServiceReports>(std::move(analytics)));
  return requests;
}

// Where match servers put the replay of a match.
std::string ReplayAddress(const std::string& matchId) {
  const server::ReplayUploader storage(server::ServerDefines::Get().AWSS3Bucket, "", "");
  return storage.BuildReplayUrl(http::PercentEncoded(matchId) + ".qvr");
}

// Players can write to the support team for as long as the window is open.
struct Support {
  explicit Support(std::shared_ptr<platform::IAnalytics> analytics) {
    support::DefaultCustomerSupport::SendEvent = [analytics](const std::string& event,
                                                             const auto& parameters) {
      analytics->SendEvent(event, parameters);
    };
    try {
      support::DefaultCustomerSupport::Initialize();
    } catch (const std::exception& error) {
      logging::Error(error, "Failed to initialize CustomerSupport; continuing boot without it");
    }
  }
  ~Support() { support::DefaultCustomerSupport::Reset(); }
};

// Reports how good the connections of matches are.
struct ConnectionReports {
  explicit ConnectionReports(std::shared_ptr<platform::IAnalytics> analytics) {
    const device::Information& device = foundation::CurrentDevice();
    net::NetMetricsSW::Setup({.Url = core::Environment::At("netMetrics").Url(),
                              .Language = device.language,
                              .Country = device.region,
                              .DeviceModel = device.model,
                              .Version = foundation::BuildInfo::AppVersion()},
                             [analytics](const std::string& event, const auto& parameters) {
                               analytics->SendEvent(event, parameters);
                             });
  }
  ~ConnectionReports() { net::NetMetricsSW::Disable(); }
};

// A back end that this program has started ends with it. What can't be sent waits for the next start.
void SendLastEvents(platform::IAnalytics& analytics) try {
  core::RunUntilEnded(analytics.TriggerAllEventsUpload(), std::chrono::seconds(1));
} catch (const core::Error& error) {
  logging::Information("The last events wait for the next start: {reason}", {error.what()});
}

}  // namespace

void PrepareScreens(int width, int height, std::optional<std::string> language) {
  ui::art::ProvideIcons();
  assets::ProvidePortraits();
  foundation::WebView::CreateNative = [](const auto& settings) {
    return core::Make<ui::WebPageView>(settings);
  };
  ui::Localization::SetPreferredLanguageAsync(std::move(language))
      .Forget();  // complete when the call returns
  ui::SmartTextInitializer::Init();
  // Across from the chat, until the player wants it otherwise.
  using Drinks = presentation::GameplayBoosterPreferences;
  if (!core::Preferences::Has(Drinks::Key))
    Drinks::SetEnergyDrinkButtonPlacement(presentation::GameplayBoosterButtonPlacement::Left);
  // As a phone of that shape: a swipe covers a third of its height.
  constexpr float phoneDpi = 460, phoneHeight = 2436;
  render::Screen::SetResolution(width, height, kSamples);
  input::Input::Start();
  input::Input::ReportScreen({float(width), float(height)}, phoneDpi * float(height) / phoneHeight);
}

void PlayInWindow(const MatchWindowOptions& options) {
  using Reached = platform::PlatformManagedMetrics;
  Reached::BeforeSplashScreenTime = core::Time::Real();
  render::Device device(
      {.title = "Rudara", .width = options.Width, .height = options.Height, .onScreen = true});
  PrepareScreens(options.Width, options.Height);
  const core::Connection events = input::ListenToWindow(), drawing = render::Screen::Start();
  const core::Connection settings = ApplySettings();
  ApplyRemoteSettings();
  ui::DualCharacterSettings::Motion = device::Device::Local().motion;
  foundation::AppDateTime::Initialize();
  ClientPlatform platform(device);
  const auto analytics =
      CreateAnalytics(platform.Analytics(), platform.Current() ? platform.Current()->DeviceInfo : nullptr);
  analytics->LogDeviceSettings();
  analytics->LogDeviceMemory("GameInit", "None");
  analytics->LogDeviceBattery("Init");
  const auto bundles = core::Make<ClientBundles>(options.Match.Online != nullptr);
  std::shared_ptr<foundation::PanicSystem> panicSystem;
  core::Connection loggedIn;
  if (const auto& player = options.Match.Online)
    loggedIn = player->LoggedIn.Add([&] {
      bundles->Download().Forget();
      platform.OnLoggedIn(player->Id());
      if (!platform.Current()) return;
      analytics->SetSingular(platform.Current()->Singular);
      panicSystem =
          CreatePanicSystem(platform.Current()->Configuration, std::make_shared<foundation::SystemPopups>());
      panicSystem->Refresh().Forget();
    });
  const Support support(platform.Analytics());
  const ConnectionReports connectionReports(platform.Analytics());
  foundation::GamepadCursor::CreateInstance();
  if (options.Match.Online) UpdateTexts().Forget();
  const auto sounds = std::make_shared<ui::MetagameAudioCollection>();
  ui::ButtonSoundPlayer::Init(sounds);
  audio::SoundEngine::Get().OpenOutput();
  const core::Connection hidden = core::Application::PauseChanged.Add(
      [](bool isPaused) { audio::SoundEngine::Get().SetPaused(isPaused); });
  const auto requests = CreateExternalRequests(analytics);
  metagame::LinkListener(requests, {.ReplayAddress = ReplayAddress}).Open(options.Link);
  if (!options.Replay.empty() || requests->ReplayRequestHandler->HasPendingReplay()) {
    const auto player = Watch(options.Replay, sounds, bundles->Art());
    requests->ReplayRequestHandler->SetReplayHandler(player);
    requests->ReplayRequestHandler->PlayPendingReplay(core::Application::Quit);
    const core::Connection left = player->Left.Add([](auto) { core::Application::Quit(); });
    while (!core::Application::IsQuitting()) core::Frame::Run();
  }
  Reached::BeforeSceneLoadTime = core::Time::Real();
  PlayedMatchOptions next = options.Match;
  next.Analytics = analytics;
  next.Art = bundles->Art();
  while (!core::Application::IsQuitting()) {
    PlayedMatch match(next);
    if (!Reached::AfterSceneLoadTime) Reached::AfterSceneLoadTime = core::Time::Real();
    match.Screens().Sounds = sounds;
    bool playsAgain = false;
    const core::Connection again = match.Screens().PlayAgain.Add([&] { playsAgain = true; });
    const core::Connection left = match.Screens().Left.Add([] { core::Application::Quit(); });
    while (!playsAgain && !core::Application::IsQuitting()) core::Frame::Run();
    if (match.Screens().IsWon() && next.Lesson != MatchLesson::None)
      next.Lesson = next.Lesson == MatchLesson::Coach ? MatchLesson::FirstOpponent : MatchLesson::None;
  }
  core::Application::SetPaused(true);  // who closes the window leaves the game as by hiding it
  SendLastEvents(*platform.Analytics());
}

void SaveFrames(const MatchWindowOptions& options) {
  render::Device device({.title = "Rudara"});
  PrepareScreens(options.Width, options.Height);
  foundation::FrameRateWrapper::SetFrameRate(foundation::FrameRateWrapper::Chosen());
  std::filesystem::create_directories(options.Frames);
  const auto sounds = std::make_shared<ui::MetagameAudioCollection>();
  const std::shared_ptr<ReplayPlayer> replay =
      options.Replay.empty() ? nullptr : Watch(options.Replay, sounds);
  const auto analytics = core::Make<platform::AnalyticsModule>();
  core::Connection loggedIn;
  if (const auto& player = options.Match.Online)
    loggedIn = player->LoggedIn.Add([&] { foundation::PlayerProfile::SetPlayerId(player->Id()); });
  PlayedMatchOptions played = options.Match;
  played.Analytics = CreateAnalytics(analytics);
  const auto match = replay ? nullptr : core::Make<PlayedMatch>(played);
  if (match) match->Screens().Sounds = sounds;
  const core::Connection left = match ? match->Screens().Left.Add(core::Application::Quit)
                                      : replay->Left.Add([](auto) { core::Application::Quit(); });
  const core::Connection again =
      match ? match->Screens().PlayAgain.Add(core::Application::Quit) : core::Connection();
  std::vector<float> heard;
  constexpr double step = 1.0 / 60;
  double next = options.FirstFrame;
  std::string score;
  constexpr double afterwards = 8;  // seconds of the celebration and the result
  double end =
      options.Seconds > 0 ? options.FirstFrame + options.Seconds : std::numeric_limits<double>::infinity();
  bool hasEnded = false;
  for (double time = 0; time < end && !core::Application::IsQuitting();) {
    if (options.Match.Online)
      core::Frame::Run();  // others play in real time
    else
      core::Frame::Step(step);
    time += core::Time::Delta();
    const bool isOver = match ? match->HasEnded() : replay->Watched() && replay->Watched()->HasEnded();
    if (isOver && !std::exchange(hasEnded, true)) end = std::min(end, time + afterwards);
    if (match && match->Score() != score)
      std::cout << time << " s   " << (score = match->Score()) << std::endl;
    if (time < next) continue;
    audio::SoundEngine::Get().Record(&heard);
    next += options.EverySeconds;
    std::array<char, 32> name;
    std::snprintf(name.data(), name.size(), "%07.3f.png", time);
    render::Screen::SavePng(options.Frames / name.data());
  }
  audio::SoundEngine::Get().Record(nullptr);
  audio::SaveWav(options.Frames / "sound.wav", heard);
  SendLastEvents(*analytics);
  if (core::Application::IsQuitting() && !hasEnded) throw core::InvalidOperation("it broke off");
}

}  // namespace app
