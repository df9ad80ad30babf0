/*
 * Creates inputs that follow from the state of the match: a throw when a touch begins, and a
 * receive for a ball that another player owns. Both carry the tick of the player's own clock and
 * the player's id. The rally number is stamped on afterwards by a separate system, which reaches
 * only inputs that exist when it runs, so it has to execute after the creators.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/rally_counter_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_kinds.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

using G = GameMatcher;
using I = InputMatcher;

// Tosses the ball when the serving player touches the screen.
class PlayerThrowInputCreatorSystem : public ecs::IExecuteSystem {
 public:
  // A player or ball that is already serving drops out of these groups, so a further touch makes
  // no second throw. A ball in the game can't be tossed either.
  explicit PlayerThrowInputCreatorSystem(Contexts& contexts)
      : _contexts(contexts),
        _players(contexts.game.GetGroup(
            G::AllOf(G::Player, G::Clock, G::LocalPlayer, G::Server).NoneOf(G::Serving, G::Stroker))),
        _balls(contexts.game.GetGroup(G::Ball.NoneOf(G::InGame, G::Serving))),
        _touchBegan(contexts.input.GetGroup(I::TouchBegan)),
        // While one of these states lasts, throws are blocked: the player's own state may be ahead of the
        // game state, and the throw would count for the last rally.
        _beforeServe(contexts.gameState.GetGroup(GameStateMatcher::AnyOf(
            GameStateMatcher::StartRally, GameStateMatcher::RetryServe, GameStateMatcher::Intermission))) {}

  void Execute() override {
    // Touches are only tested for presence: two fingers landing in the same step still give one
    // throw per player.
    if (_touchBegan.IsEmpty() || _balls.IsEmpty() || !_beforeServe.IsEmpty()) return;
    for (const GameEntity& player : _players)
      _contexts.input.CreateEntity().AddThrowInput(player.clock().Tick, player.player().Id);
  }

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _players, _balls;
  const ecs::Group<InputEntity> _touchBegan;
  const ecs::Group<GameStateEntity> _beforeServe;
};

// The local player receives every ball that the opponent has struck.
class ReceiveBallInputCreateSystem : public ecs::IExecuteSystem {
 public:
  // Once the player is a receiver or the ball has an expected receiver, they leave these groups.
  // Without that, the same receive would be requested again in each step of the flight. Note that
  // this group asks for Local, while the throw asks for LocalPlayer, so the two need not match the
  // same players.
  explicit ReceiveBallInputCreateSystem(Contexts& contexts)
      : _contexts(contexts),
        _players(contexts.game.GetGroup(
            G::AllOf(G::Player, G::Local, G::Clock)
                .NoneOf(G::LockedMovement, G::Receiver, G::Serving, G::StrokeContact))),
        _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::FlightState, G::InGame, G::Owner)
                                          .NoneOf(G::ExpectedReceiver, G::Serving, G::StrokeContact))) {}

  void Execute() override {
    // The owner is skipped: a ball owned by player 1 gives an input for a matching player 2, but
    // none for player 1.
    for (const GameEntity& ball : _balls)
      for (const GameEntity& player : _players)
        if (const int32_t id = player.player().Id; id != ball.owner().Id)
          _contexts.input.CreateEntity().AddReceiveBallInput(player.clock().Tick, id, ball.ball().Id);
  }

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _players, _balls;
};

// Marks the step's inputs with their rally: the server ignores inputs of other rallies.
class RallyIdentifierInputSystem : public ecs::IExecuteSystem {
 public:
  // Inputs are chosen by the scope of their kind, so a new kind with rally scope is stamped
  // without a change here.
  explicit RallyIdentifierInputSystem(Contexts& contexts)
      : _inputs(contexts.input.GetGroup(AnyInput([](auto kind) { return kind.Scope == InputScope::Rally; }))),
        _counters(contexts.gameState.GetGroup(GameStateMatcher::RallyCounter)) {}

  void Execute() override {
    // Replacing also works for inputs that already have a rally, such as those that waited through
    // an earlier step; they get the current number. Without a counter, inputs stay as they are.
    for (const GameStateEntity& counter : _counters)
      for (InputEntity& input : _inputs) input.ReplaceRallyIdentifier(counter.rallyCounter().Rally);
  }

 private:
  const ecs::Group<InputEntity> _inputs;
  const ecs::Group<GameStateEntity> _counters;
};

}  // namespace

void RegisterPlayerInputCreatorSystems(SystemRegistry& registry) {
  AddSystems<PlayerThrowInputCreatorSystem, ReceiveBallInputCreateSystem, RallyIdentifierInputSystem>(
      registry);
}

}  // namespace match
