#include "app/client/played_match.h"

#include "app/client/auto_player.h"
#include "app/client/match_screens.h"
#include "engine/input/input.h"
#include "match/assembly/client/match_factory.h"
#include "match/assembly/client/match_handler.h"
#include "match/assembly/local/local_match_factory.h"
#include "match/model/components/score_component.h"
#include "match/model/contexts.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/gameplay_content.h"
#include "metagame/model/metagame_boosters_config.h"
#include "metagame/model/physics_aggregator.h"
#include "presentation/assembly/match_presentation.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/presentation_systems.h"

namespace app {

namespace {

constexpr const char* kPlayerId = "local";

const match::LocalMatchContent& Content() {
  static const auto content = match::LocalMatchContent::Load("content");
  return content;
}

const match::MatchFactory& Factory() {
  static const auto factory = [] {
    match::MatchFactory made{match::ClientMatchContent(Content().Server)};
    presentation::RegisterPresentationSystems(made.Systems());
    return made;
  }();
  return factory;
}

constexpr const char* kPlayersCharacter = "53172691-7421-4652-81ea-b91be4bd8fe5";
constexpr const char* kOpponentsCharacter = "a1127ba0-4f79-4043-a161-1a28bedfd336";
constexpr int32_t kEnergyDrinks = 3;

// As strong as everybody in such matches, but with what the character can do besides.
match::AttributesWrapper WithSkills(match::AttributesWrapper attributes, const char* character) {
  const std::array items{match::PlayerItem{.Id = character}};
  attributes.CharacterSkills = std::make_shared<match::CharacterSkillsAttributes>(
      metagame::PhysicsAggregator(*Content().Items).GetCharacterSkillsAttribute(items));
  return attributes;
}

}  // namespace

PlayedMatch::PlayedMatch(const PlayedMatchOptions& options) : _screens(core::Make<MatchScreens>(kPlayerId)) {
  match::LocalMatchOptions local;
  local.Seed = options.Seed;
  local.TourId = options.TourId;
  local.BotLevel = options.BotLevel;
  local.Player.PlayerId = kPlayerId;
  local.Player.Name = options.PlayerName;
  local.Player.AttributesWrapper =
      WithSkills(Content().Server.Gameplay->Presets.Get("average"), kPlayersCharacter);
  local.Player.Boosters = {
      {std::string(metagame::MetagameBoostersConfig::kEnergyDrinkBoosterId), kEnergyDrinks, 0}};
  local.ForfeitAllowed = true;
  local.Opponent = match::CreateLocalOpponent(Content(), options.BotLevel);
  local.Opponent.AttributesWrapper =
      WithSkills(std::move(local.Opponent.AttributesWrapper), kOpponentsCharacter);
  local.Opponent.Name = "Tarek";
  _local = match::CreateLocalMatch(Content(), std::move(local));
  _local->Connect([this, options](const match::MatchData& data) {
    match::ClientMatch::Settings settings = _local->ClientSettings(data);
    settings.Screen = {.Dpi = input::Input::Dpi(), .Size = input::Input::ScreenSize()};
    const auto shown = std::make_shared<presentation::MatchPresentation>(
        std::make_shared<presentation::GameplayAssetsFactory>());
    settings.Presentation = shown;
    auto match = Factory().CreateClientMatch(std::move(settings));
    if (options.PlaysItself) _autoPlayer = std::make_unique<AutoPlayer>(match->Contexts());
    _handler = core::Make<match::MatchHandler>(
        std::move(match),
        match::MatchHandler::Surroundings{.Screen = _screens, .EndMatch = _screens, .Navigation = _screens});
    _screens->Show(*shown, _handler);
  });
}

PlayedMatch::~PlayedMatch() {
  _autoPlayer.reset();
  if (_handler) _handler->Destroy();
  _screens->Close();
}

match::Contexts* PlayedMatch::Contexts() const { return _handler ? &_handler->Match().Contexts() : nullptr; }

bool PlayedMatch::HasEnded() const { return _handler && _handler->MatchEnded(); }

std::string PlayedMatch::Score() const {
  if (!_handler) return {};
  const auto& score =
      _handler->Match().Contexts().gameState.GetGroup(match::GameStateMatcher::Score).Single().score();
  return std::to_string(score.ScoreTeamA) + " : " + std::to_string(score.ScoreTeamB);
}

}  // namespace app
