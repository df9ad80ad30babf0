/*
 * Passes the state of equipped energy drinks on to the views whenever the system runs. Execute
 * goes from each player to the boosters entities with that player's Id and picks out the drinks.
 * UpdateEnergyDrinkVisual then feeds the character, the buttons and the screens. The system keeps
 * no state of its own between runs: the groups made in the constructor supply the entities and
 * tell the phase of the match.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/boosters_component.h"
#include "match/model/components/character_visual_component.h"
#include "match/model/components/energy_drink_view_controller_component.h"
#include "match/model/components/fixed_timer_component.h"
#include "match/model/components/gameplay_view_controller_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/stamina_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/config/i_metagame_boosters_config.h"
#include "match/simulation/systems/add_system.h"
#include "presentation/characters/character_gameplay_visual.h"
#include "presentation/hud/i_gameplay_view_controller.h"
#include "presentation/hud/skills/energy_drink_button.h"

namespace presentation {

namespace {

using match::GameEntity;
using match::PlayerBooster;
using G = match::GameMatcher;
using S = match::GameStateMatcher;

// Shows the energy drinks: their button, how many are left, and their effect on a character.
class BoosterVisualSystem : public ecs::IExecuteSystem {
 public:
  BoosterVisualSystem(match::Contexts& contexts, std::shared_ptr<const match::GameplayConfig> config)
      : _contexts(contexts),
        _config(std::move(config)),
        _buttons(contexts.game.GetGroup(G::EnergyDrinkViewController)),
        _screens(contexts.game.GetGroup(G::GameplayViewController)),
        _players(contexts.game.GetGroup(G::AllOf(G::Player, G::Stamina, G::CharacterVisual))),
        _rallyStarts(contexts.gameState.GetGroup(S::StartRally)),
        _points(contexts.gameState.GetGroup(S::AllOf(S::GameState, S::Point, S::Intermission))),
        _endGames(contexts.gameState.GetGroup(S::EndGame)) {}

  void Execute() override {
    for (const GameEntity& player : _players)
      for (const GameEntity& boosters : _contexts.game.GetEntitiesWithBoosters(player.player().Id))
        for (const PlayerBooster& booster : boosters.boosters().EquippedBoosters)
          if (IsEnergyDrink(booster)) UpdateEnergyDrinkVisual(boosters, booster, player);
  }

 private:
  // Without a boosters config no booster counts as a drink, so none of the views is updated.
  bool IsEnergyDrink(const PlayerBooster& booster) const {
    return _config->BoostersConfig && _config->BoostersConfig->GetEnergyDrinkConfig(booster.BoosterId);
  }

  void UpdateEnergyDrinkVisual(const GameEntity& boosters, const PlayerBooster& drink,
                               const GameEntity& player) {
    // Once an EndGame entity exists, the character is given 0, whatever stamina the drink still
    // had to show.
    const bool isOver = !_endGames.IsEmpty();
    player.characterVisual().Visual->SetEnergyDrinkVisualStamina(
        isOver ? 0 : player.stamina().EnergyDrinkVisualStamina, drink.ConsumedAmount);

    const int32_t left = drink.InitialAmount - drink.ConsumedAmount;
    // A boosters entity without a timer has no cooldown, so the button gets 0 seconds. With a
    // fixed step of 0.02, 150 ticks would give 3 seconds.
    const int32_t cooldownTicks = boosters.hasFixedTimer() ? boosters.fixedTimer().Ticks : 0;
    for (const GameEntity& entity : _buttons) {
      IGameplayEnergyDrinkButtonViewController& button = *entity.energyDrinkViewController().ViewController;
      if (!_rallyStarts.IsEmpty()) button.DisplayEnergyDrink();
      // Hiding comes second, so it has the last word if a rally start falls into the same run as a
      // point or the end of the game.
      if (!_points.IsEmpty() || isOver) button.HideEnergyDrink();
      // The button shows the home side's numbers: an away player's drink can display or hide it
      // but must not overwrite its count and cooldown. The screens below get the amounts of both
      // sides.
      if (player.isHomeTeam())
        button.UpdateEnergyDrinkState(_contexts.time.FixedStep * float(cooldownTicks), left);
    }
    for (const GameEntity& screen : _screens)
      screen.gameplayViewController().View->UpdateEnergyDrinkAmount(player.isHomeTeam(), left);
  }

  match::Contexts& _contexts;
  const std::shared_ptr<const match::GameplayConfig> _config;
  const ecs::Group<match::GameEntity> _buttons, _screens, _players;
  const ecs::Group<match::GameStateEntity> _rallyStarts, _points, _endGames;
};

}  // namespace

void RegisterBoosterVisualSystem(match::SystemRegistry& registry) {
  match::AddSystem<BoosterVisualSystem>(registry);
}

}  // namespace presentation
