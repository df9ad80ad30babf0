/*
 * Turns a match into a document of entity blueprints and back. Capturing saves the game state, the
 * ball, the timeouts and the players; staging parses those blueprints into the entities of a match
 * and gives the scripted inputs to its replay. Players are paired by their position in the group,
 * not by an id, so both matches must list them in the same order.
 */
#include "match/assembly/factory/scripted_state.h"

#include "engine/core/fields.h"
#include "match/model/components/clock_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_context.h"
#include "match/model/timeout_context.h"
#include "match/netcode/replay/replay.h"

using Pair = ecs::EntityBlueprint::ComponentPair;
FIELDS(Pair, {"componentName", &R::componentName}, {"serializedComponent", &R::serializedComponent})
FIELDS(ecs::EntityBlueprint, {"savedComponents", &R::savedComponents})
FIELDS(match::ScriptedState::Player, {"initialState", &R::initialState}, {"inputs", &R::inputs})
FIELDS(match::ScriptedState, {"initialState", &R::initialState}, {"initialBallState", &R::initialBallState},
       {"initialTimeoutStates", &R::initialTimeoutStates}, {"players", &R::players})

namespace match {
namespace {

// The context also holds the players' statistics entities, so the matcher is needed to pick out
// the one with the game state.
GameStateEntity& StateOf(Contexts& match) {
  return match.gameState.GetGroup(GameStateMatcher::GameState).Single();
}
GameEntity& BallOf(Contexts& match) { return match.game.GetGroup(GameMatcher::Ball).Single(); }

template <class E>
ecs::EntityBlueprint BlueprintOf(const E& entity) {
  ecs::EntityBlueprint blueprint;
  blueprint.Save(entity);
  return blueprint;
}

// An entity that holds two kinds of input yields two entries, each with the tick of its own
// component.
void AddInputs(const InputEntity& entity, std::vector<Replay::Input>& inputs) {
  const size_t before = inputs.size();
  ForEachInputKind([&](auto kind) {
    if (entity.Has(kind.Input.component))
      inputs.push_back({InputIn(entity, kind).SimulationTick, InputIn(entity, kind)});
  });
  // Without this, an input with a misspelt or unsuitable component would silently vanish from the
  // script.
  if (inputs.size() == before) throw core::Argument("a scripted input is none that players give");
}

}  // namespace

ScriptedState ScriptedState::Of(Contexts& match) {
  ScriptedState state{BlueprintOf(StateOf(match)), BlueprintOf(BallOf(match)), {}, {}};
  for (const TimeoutEntity& timeout : match.timeout.GetEntities())
    state.initialTimeoutStates.push_back(BlueprintOf(timeout));
  for (const GameEntity& player : match.game.GetGroup(GameMatcher::Player))
    state.players.push_back({BlueprintOf(player), {}});
  return state;
}

void ScriptedState::Stage(Contexts& match, Replay& script) const {
  const std::vector<GameEntity*> staged = match.game.GetGroup(GameMatcher::Player).GetEntities();
  if (staged.size() != players.size())
    throw core::Argument("a scripted state is for another number of players");
  // Inputs are parsed in a scratch world, so the match's own input context never holds them. This
  // happens before the match is touched: an input that throws leaves it unchanged.
  Contexts reading;
  std::vector<Replay::Input> inputs;
  for (const Player& player : players) {
    for (const ecs::EntityBlueprint& blueprint : player.inputs) {
      InputEntity& input = reading.input.CreateEntity();
      blueprint.Parse(input);
      AddInputs(input, inputs);
    }
  }

  initialState.Parse(StateOf(match));
  initialBallState.Parse(BallOf(match));
  for (size_t i = 0; i < staged.size(); ++i) players[i].initialState.Parse(*staged[i]);
  // Timeouts are recreated rather than overwritten, because the document may hold more or fewer of
  // them than the match.
  for (TimeoutEntity& timeout : match.timeout.GetEntities()) timeout.Destroy();
  for (const ecs::EntityBlueprint& timeout : initialTimeoutStates)
    timeout.Parse(match.timeout.CreateEntity());
  // Must follow the parsing of the game state, whose clock now holds the staged tick.
  match.game.globalClockEntity()->clock().Tick = StateOf(match).clock().Tick;
  script.Inputs = std::move(inputs);
}

}  // namespace match
