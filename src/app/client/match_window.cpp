#include "app/client/match_window.h"

#include <iostream>

#include "analytics/analytics_adapters.h"
#include "analytics/device_analytics_info.h"
#include "analytics/player_facts.h"
#include "app/client/client_bundles.h"
#include "app/client/client_matches.h"
#include "app/client/client_root.h"
#include "app/client/first_matches.h"
#include "app/client/replay_player.h"
#include "app/client/watched_replay.h"
#include "assets/factories/portraits.h"
#include "engine/audio/sound_engine.h"
#include "engine/core/application.h"
#include "engine/core/frame.h"
#include "engine/core/preferences.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/render/screen.h"
#include "foundation/client/frame_rate_wrapper.h"
#include "foundation/client/web_view.h"
#include "foundation/modules/player_profile.h"
#include "foundation/security/uuid_validator.h"
#include "foundation/time/clock.h"
#include "match/assembly/local/local_match_factory.h"
#include "match/simulation/config/gameplay_content.h"
#include "metagame/requests/external_request_handler.h"
#include "platform/analytics/analytics_module.h"
#include "platform/orvane_platform.h"
#include "platform/telemetry/game_metrics.h"
#include "presentation/hud/skills/booster_preferences.h"
#include "session/client_platform.h"
#include "ui/art/icons.h"
#include "ui/kit/localization/font_asset_fallback_initializer.h"
#include "ui/kit/localization/localization.h"
#include "ui/kit/localization/smart_text.h"
#include "ui/kit/web_page_view.h"
#include "ui/sound/metagame_audio_collection.h"

namespace app {

namespace {

constexpr int kSamples = 4;

bool IsAddress(const std::string& replay) { return replay.find("://") != std::string::npos; }

// Ends the program if a replay can't be shown: Callback() quits, then Throw() says why.
class MissingReplay {
 public:
  std::function<void()> Callback() const {
    return [isMissing = _isMissing] {
      *isMissing = true;
      core::Application::Quit();
    };
  }
  void Throw(const std::string& replay) const {
    if (*_isMissing)
      throw core::Argument("the replay " + replay +
                           " can't be shown: there is none, or another version of the game recorded it");
  }

 private:
  const std::shared_ptr<bool> _isMissing = std::make_shared<bool>(false);
};

std::shared_ptr<ReplayPlayer> Watch(const MatchWindowOptions& options, const MissingReplay& missing,
                                    std::shared_ptr<analytics::RudaraAnalytics> analytics,
                                    std::shared_ptr<const ui::MetagameAudioCollection> sounds,
                                    std::shared_ptr<presentation::MatchArt> art = nullptr) {
  const std::string& replay = options.Replay;
  auto player = core::Make<ReplayPlayer>(
      ReplayPlayer::Dependencies{.Analytics = std::make_shared<analytics::MatchReports>(std::move(analytics)),
                                 .Sounds = std::move(sounds),
                                 .Art = std::move(art),
                                 .FromSecondSide = options.FromSecondSide});
  if (replay.empty()) return player;
  if (IsOnlineReplay(replay))
    player->PlayReplay(IsAddress(replay) ? replay : ReplayAddress(replay), "", missing.Callback(),
                       metagame::PostReplayScreen::MainMenu);
  else
    player->PlayFile(replay);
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

}  // namespace

bool IsOnlineReplay(const std::string& replay) {
  return IsAddress(replay) || foundation::UUIDValidator::IsValidUUID(replay);
}

void PrepareScreens(int width, int height, std::optional<std::string> language) {
  ui::art::ProvideIcons();
  assets::ProvidePortraits();
  foundation::WebView::CreateNative = [](const auto& settings) {
    return core::Make<ui::WebPageView>(settings);
  };
  ui::FontAssetFallbackInitializer::GenerateAndApplyGenericFontFallbacks();
  ui::Localization::SetPreferredLanguageAsync(std::move(language))
      .Forget();  // the task is complete when the call returns
  ui::SmartTextInitializer::Init();
  // The button for energy drinks is opposite the chat until the player moves it.
  using Drinks = presentation::GameplayBoosterPreferences;
  if (!core::Preferences::Has(Drinks::Key))
    Drinks::SetEnergyDrinkButtonPlacement(presentation::GameplayBoosterButtonPlacement::Left);
  // The window counts as a phone of its shape, so that a swipe covers a third of its height.
  constexpr float phoneDpi = 460, phoneHeight = 2436;
  render::Screen::SetResolution(width, height, kSamples);
  input::Input::Start();
  input::Input::ReportScreen({float(width), float(height)}, phoneDpi * float(height) / phoneHeight);
}

void PlayInWindow(const MatchWindowOptions& options) {
  using Reached = platform::PlatformManagedMetrics;
  ClientRoot root(options, false);
  const session::ClientPlatform platform(*root.Platforms());
  const auto analytics =
      CreateAnalytics(platform.Analytics(), platform.Current() ? platform.Current()->DeviceInfo : nullptr);
  analytics->LogDeviceSettings();
  analytics->LogDeviceMemory("GameInit", "None");
  analytics->LogDeviceBattery("Init");
  const auto& requests = root.Requests();
  requests->PromotionalEventRequestHandler->SetAnalytics(
      std::make_shared<analytics::ServiceReports>(analytics));
  if (!options.Replay.empty() || requests->ReplayRequestHandler->HasPendingReplay()) {
    const MissingReplay missing;
    const auto player = Watch(options, missing, analytics, root.Sounds(), root.Bundles()->Art());
    requests->ReplayRequestHandler->SetReplayHandler(player);
    requests->ReplayRequestHandler->PlayPendingReplay(missing.Callback());
    const core::Connection left = player->Left.Add([](auto) { core::Application::Quit(); });
    while (!core::Application::IsQuitting()) {
      core::Frame::Run();
      if (options.QuitsAfterReplay && player->Watched() && player->Watched()->HasEnded())
        core::Application::Quit();
    }
    missing.Throw(options.Replay.empty() ? options.Link : options.Replay);
  }
  Reached::BeforeSceneLoadTime = core::Time::Real();
  PlayedMatchOptions next = options.Match;
  next.Analytics = analytics;
  next.Art = root.Bundles()->Art();
  next.Sounds = root.Sounds();
  while (!core::Application::IsQuitting()) {
    const PlayedMatchOptions played = FirstMatches::AdaptToProgress(next);
    PlayedMatch match(played);
    if (!Reached::AfterSceneLoadTime) Reached::AfterSceneLoadTime = core::Time::Real();
    bool playsAgain = false;
    const core::Connection again = match.PlayAgain.Add([&] { playsAgain = true; });
    const core::Connection left = match.Left.Add([] { core::Application::Quit(); });
    while (!playsAgain && !core::Application::IsQuitting()) core::Frame::Run();
    if (match.HasEnded()) FirstMatches::OnPlayed(played, match.IsWon());
    if (std::exchange(next.Drills, false)) next.Lesson = MatchLesson::Scoring;
    if (match.IsWon() && next.Lesson != MatchLesson::None)
      next.Lesson = next.Lesson == MatchLesson::Coach ? MatchLesson::FirstOpponent : MatchLesson::None;
  }
  core::Application::SetPaused(true);  // closing the window counts as hiding the game
}

void SaveFrames(const MatchWindowOptions& options) {
  render::Device device({.title = "Rudara"});
  PrepareScreens(options.Width, options.Height);
  foundation::FrameRateWrapper::SetFrameRate(foundation::FrameRateWrapper::Chosen());
  std::filesystem::create_directories(options.Frames);
  const auto sounds = std::make_shared<ui::MetagameAudioCollection>();
  const auto module = core::Make<platform::AnalyticsModule>();
  PlayedMatchOptions played = options.Match;
  played.Analytics = CreateAnalytics(module);
  played.Sounds = sounds;
  const MissingReplay missing;
  const std::shared_ptr<ReplayPlayer> replay =
      options.Replay.empty() ? nullptr : Watch(options, missing, played.Analytics, sounds);
  const auto isDownloading = [&] { return replay && !replay->Watched(); };
  while (isDownloading() && !core::Application::IsQuitting()) core::Frame::Run();
  missing.Throw(options.Replay);
  const auto match = replay ? nullptr : core::Make<PlayedMatch>(played);
  const core::Connection left = match ? match->Left.Add(core::Application::Quit)
                                      : replay->Left.Add([](auto) { core::Application::Quit(); });
  const core::Connection again = match ? match->PlayAgain.Add(core::Application::Quit) : core::Connection();
  std::vector<float> heard;
  const double step = 1.0 / options.FrameRate;
  double next = options.FirstFrame;
  std::string score;
  constexpr double afterwards = 8;  // seconds of the celebration and the result
  double end =
      options.Seconds > 0 ? options.FirstFrame + options.Seconds : std::numeric_limits<double>::infinity();
  bool hasEnded = false;
  for (double time = 0; time < end && !core::Application::IsQuitting();) {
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
  if (core::Application::IsQuitting() && !hasEnded) throw core::InvalidOperation("it broke off");
}

}  // namespace app
