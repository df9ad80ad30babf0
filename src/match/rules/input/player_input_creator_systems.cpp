#include "match/rules/input/player_input_creator_systems.h"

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

namespace match {

using G = GameMatcher;
using I = InputMatcher;

PlayerThrowInputCreatorSystem::PlayerThrowInputCreatorSystem(Contexts& contexts)
    : _contexts(contexts),
      _players(contexts.game.GetGroup(
          G::AllOf(G::Player, G::Clock, G::LocalPlayer, G::Server).NoneOf(G::Serving, G::Stroker))),
      _balls(contexts.game.GetGroup(G::Ball.NoneOf(G::InGame, G::Serving))),
      _touchBegan(contexts.input.GetGroup(I::TouchBegan)),
      // The player may hear of the serve before the game's state does; his throw would count for the last
      // rally.
      _serveStarts(contexts.gameState.GetGroup(GameStateMatcher::AnyOf(
          GameStateMatcher::StartRally, GameStateMatcher::RetryServe, GameStateMatcher::Intermission))) {}

void PlayerThrowInputCreatorSystem::Execute() {
  if (_touchBegan.IsEmpty() || _balls.IsEmpty() || !_serveStarts.IsEmpty()) return;
  for (const GameEntity& player : _players)
    _contexts.input.CreateEntity().AddThrowInput(player.clock().Tick, player.player().Id);
}

ReceiveBallInputCreateSystem::ReceiveBallInputCreateSystem(Contexts& contexts)
    : _contexts(contexts),
      _players(
          contexts.game.GetGroup(G::AllOf(G::Player, G::Local, G::Clock)
                                     .NoneOf(G::LockedMovement, G::Receiver, G::Serving, G::StrokeContact))),
      _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::FlightState, G::InGame, G::Owner)
                                        .NoneOf(G::ExpectedReceiver, G::Serving, G::StrokeContact))) {}

void ReceiveBallInputCreateSystem::Execute() {
  for (const GameEntity& ball : _balls)
    for (const GameEntity& player : _players)
      if (const int32_t id = player.player().Id; id != ball.owner().Id)
        _contexts.input.CreateEntity().AddReceiveBallInput(player.clock().Tick, id, ball.ball().Id);
}

RallyIdentifierInputSystem::RallyIdentifierInputSystem(Contexts& contexts)
    : _inputs(contexts.input.GetGroup(AnyInput([](auto kind) { return kind.Scope == InputScope::Rally; }))),
      _counters(contexts.gameState.GetGroup(GameStateMatcher::RallyCounter)) {}

void RallyIdentifierInputSystem::Execute() {
  for (const GameStateEntity& counter : _counters)
    for (InputEntity& input : _inputs) input.ReplaceRallyIdentifier(counter.rallyCounter().Rally);
}

}  // namespace match
