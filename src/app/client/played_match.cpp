#include "app/client/played_match.h"

#include "analytics/analytics_adapters.h"
#include "app/client/auto_player.h"
#include "app/client/client_bundles.h"
#include "app/client/client_matches.h"
#include "app/client/match_screens.h"
#include "app/client/profile_caches.h"
#include "assets/bundles/download_pause.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/log.h"
#include "engine/core/preferences.h"
#include "engine/input/input.h"
#include "match/assembly/client/match_factory.h"
#include "match/assembly/client/match_handler.h"
#include "match/assembly/local/local_match_factory.h"
#include "match/assembly/local/onboard_match_handler.h"
#include "match/model/components/score_component.h"
#include "match/model/contexts.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/gameplay_content.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/items/metagame_boosters_config.h"
#include "metagame/model/items/physics_aggregator.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "presentation/assembly/match_art.h"
#include "presentation/assembly/match_presentation.h"
#include "presentation/effects/arena_video_player_controller.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/input/swipe_calibration_view.h"
#include "ui/kit/localization/localizer.h"

namespace app {

namespace {

constexpr const char* kPlayersCharacter = "53172691-7421-4652-81ea-b91be4bd8fe5";
constexpr const char* kOpponentsCharacter = "a1127ba0-4f79-4043-a161-1a28bedfd336";
constexpr int32_t kEnergyDrinks = 3;

// As strong as everybody in such matches, but with what the character can do besides.
match::AttributesWrapper WithSkills(match::AttributesWrapper attributes, const char* character) {
  const std::array items{match::PlayerItem{.Id = character}};
  attributes.CharacterSkills = std::make_shared<match::CharacterSkillsAttributes>(
      metagame::PhysicsAggregator(*MatchContent().Items).GetCharacterSkillsAttribute(items));
  return attributes;
}

// What the match reports, once the analytics know which one it is.
std::shared_ptr<analytics::MatchReports> CreateReports(
    const match::MatchData& match, std::string_view localPlayer,
    std::shared_ptr<analytics::RudaraAnalytics> analytics) {
  if (!analytics) analytics = std::make_shared<analytics::RudaraAnalytics>();
  const auto reports = std::make_shared<analytics::MatchReports>(
      std::move(analytics), std::make_shared<match::MatchData>(match), std::string(localPlayer));
  reports->StartMatch(MatchContent().Tours->GetTourById(match.TourId).TourNumber);
  return reports;
}

std::vector<match::PlayerItem> StarterString() {
  return {
      {.Id = std::string(metagame::ItemConfigCollection::ROOKIE_STRING_ID), .Type = match::ItemType::STRING}};
}

}  // namespace

PlayedMatch::PlayedMatch(PlayedMatchOptions options)
    : _options(std::move(options)),
      _art(_options.Art ? _options.Art : ClientBundles::BuiltInArt()),
      _screens(core::Make<MatchScreens>(MatchContent().Server.Gameplay->Configuration)) {
  if (!MatchContent().Tours->TourExists(_options.TourId))
    throw core::Argument("there is no " + _options.TourId);
  _screens->PresentLoading(_options.FindMatch ? MatchScreens::Search : MatchScreens::Build);
  if (_options.FindMatch)
    PlayOnline().Forget();
  else if (_options.Lesson != MatchLesson::None)
    PlayGuided();
  else
    PlayLocally();
}

// How many the player has had before. Beginners are helped, so whoever wants the same match again has none.
int32_t PlayedMatch::CountMatch() const {
  constexpr std::string_view played = "PlayedLocalMatches";
  if (_options.Seed || _options.PlaysItself || _options.Lesson != MatchLesson::None) return 0;
  const int32_t count = core::Preferences::GetInt(played);
  core::Preferences::SetInt(played, count + 1);
  core::Preferences::Save();
  return count;
}

match::PlayerGameplayProfile PlayedMatch::Player() const {
  match::PlayerGameplayProfile player;
  player.PlayerId = "local";
  player.Name = _options.PlayerName;
  player.NumberOfMatches = CountMatch();
  player.EquippedItems = StarterString();
  player.AttributesWrapper =
      WithSkills(MatchContent().Server.Gameplay->Presets.Get("average"), kPlayersCharacter);
  return player;
}

void PlayedMatch::PlayGuided() {
  using Configuration = match::OnboardLocalServerMatchConfiguration;
  match::LocalMatchOptions local;
  local.Seed = _options.Seed;
  local.Player = Player();
  const auto config = _options.Lesson == MatchLesson::Coach
                          ? Configuration::GetShortMatchConfig()
                          : Configuration::GetFullMatchConfig(local.Player.PlayerId);
  local.Opponent.Name = ui::Localizer::Localize(config.BotName()).Text;
  _local = match::CreateOnboardLocalMatch(MatchContent(), std::move(local), config);
  _local->Connect([this, config](const match::MatchData& data) {
    Show(match::OnboardClientSettings(*_local, data, config));
    match::SetupOnboardLocalClientMatch(_match->Contexts(), *_local, config);
    _screens->Introduce(*_match, [local = core::Ref<match::LocalMatch>(_local.get())] {
      if (local) match::StartFirstRally(*local);
    });
  });
}

void PlayedMatch::PlayLocally() {
  match::LocalMatchOptions local;
  local.Seed = _options.Seed;
  local.TourId = _options.TourId;
  local.BotLevel = _options.BotLevel.empty() ? "easy" : _options.BotLevel;
  local.Player = Player();
  local.Player.Boosters = {
      {std::string(metagame::MetagameBoostersConfig::kEnergyDrinkBoosterId), kEnergyDrinks, 0}};
  local.ForfeitAllowed = true;
  local.Opponent = match::CreateLocalOpponent(MatchContent(), local.BotLevel);
  local.Opponent.AttributesWrapper =
      WithSkills(std::move(local.Opponent.AttributesWrapper), kOpponentsCharacter);
  local.Opponent.Name = "Tarek";
  local.Opponent.EquippedItems = StarterString();
  _local = match::CreateLocalMatch(MatchContent(), std::move(local));
  _local->Connect([this](const match::MatchData& data) { Show(_local->ClientSettings(data)); });
}

core::Task<> PlayedMatch::PlayOnline() {
  try {
    match::ClientMatch::Settings settings = co_await _options.FindMatch();
    const auto client = settings.Client;
    const core::Connection arena = _art->Arenas.Loaded.Add([this] { PlayArenaVideo(); });
    Show(std::move(settings));
    client->SendReadyForMatch();
    _screens->DismissLoading(MatchScreens::Search);
  } catch (const core::Error& error) {
    logging::Error("There is no match: {reason}", {error.what()});
    _screens->PresentNoMatch();
  }
}

// The arena's screens don't know who tells them.
void PlayedMatch::PlayArenaVideo() const {
  using Screens = presentation::ArenaVideoPlayerController;
  const auto& video = MatchContent().Server.Gameplay->Configuration->RemoteConfiguration().ArenaVideoSettings;
  foundation::ScriptableEventInstance<foundation::BoolScriptableEvent>(Screens::CacheVideoEvent)
      .Instance->Raise(video.CacheVideo);
  foundation::ScriptableEventInstance<foundation::StringScriptableEvent>(Screens::PlayArenaVideoEvent)
      .Instance->Raise(video.RemoteVideosABGroupName);
}

void PlayedMatch::Show(match::ClientMatch::Settings settings) {
  _downloadPause = std::make_unique<assets::DownloadPause>(_art->Bundles);
  settings.Screen = {.Dpi = input::Input::Dpi(),
                     .Size = input::Input::ScreenSize(),
                     .Sensitivity = presentation::SwipeCalibrationViewController::ChosenSensitivity()};
  const match::MatchData& data = settings.Match;
  const auto caches =
      std::make_shared<ProfileCaches>(data.P1.PlayerId == settings.PublicId ? data.P1 : data.P2);
  settings.Services.Provide<metagame::IMetagamePlayerCacheReadonly>(
      _options.PlayerCache ? _options.PlayerCache : caches);
  settings.Services.Provide<metagame::IPlayerTutorialCacheReadonly>(
      _options.TutorialCache ? _options.TutorialCache : caches);
  const auto reports = CreateReports(data, settings.PublicId, _options.Analytics);
  settings.Services.Provide<match::IGameplayAnalytics>(reports);
  if (_options.Analytics) {
    settings.Services.Provide<analytics::RudaraAnalytics>(_options.Analytics);
    settings.Services.Provide<analytics::MatchReports>(reports);
  }
  settings.Services.Provide<match::IConnectionAnalytics>(reports);
  settings.Services.Provide<match::IStrokeAnalytics>(reports);
  const auto shown = std::make_shared<presentation::MatchPresentation>(
      std::make_shared<presentation::GameplayAssetsFactory>(), _art);
  settings.Presentation = shown;
  _match = ClientMatches().CreateClientMatch(std::move(settings));
  if (_options.PlaysItself) _autoPlayer = std::make_unique<AutoPlayer>(_match->Contexts());
  const match::MatchHandler::Surroundings around{.Screen = _screens,
                                                 .EndMatch = _screens,
                                                 .Navigation = _screens,
                                                 .Rewards = reports,
                                                 .Analytics = reports};
  if (_options.Lesson == MatchLesson::None)
    _handler = core::Make<match::MatchHandler>(_match, around);
  else
    _handler = core::Make<match::OnboardMatchHandler>(_match, around);
  _screens->Show(*shown, *_match, _handler);
}

PlayedMatch::~PlayedMatch() {
  _autoPlayer.reset();
  if (_handler) _handler->Destroy();
  _screens->Close();
}

match::Contexts* PlayedMatch::Contexts() const { return _match ? &_match->Contexts() : nullptr; }

bool PlayedMatch::HasEnded() const { return _screens->HasEnded(); }

std::string PlayedMatch::Score() const {
  if (!_match) return {};
  const auto& score = _match->Contexts().gameState.GetGroup(match::GameStateMatcher::Score).Single().score();
  return std::to_string(score.ScoreTeamA) + " : " + std::to_string(score.ScoreTeamB);
}

}  // namespace app
