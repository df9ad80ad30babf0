#include "presentation/animation/serve_idle_lifecycle_system.h"

#include "match/model/components/clock_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"

namespace presentation {

using match::GameEntity;
using G = match::GameMatcher;
using S = match::GameStateMatcher;

ServeIdleLifecycleSystem::ServeIdleLifecycleSystem(match::Contexts& contexts)
    : _standing(contexts.game.GetGroup(G::AllOf(G::Position, G::Clock, G::Server)
                                           .NoneOf(G::Movement, G::Serving, G::Stroking, G::ServeIdle))),
      _busy(contexts.game.GetGroup(
          G::AllOf(G::Position, G::ServeIdle).AndAnyOf(G::Movement, G::Serving, G::Stroking))),
      _idle(contexts.game.GetGroup(G::AllOf(G::Position, G::ServeIdle))),
      _serveStarts(contexts.gameState.GetGroup(S::AnyOf(S::StartRally, S::RetryServe))) {}

void ServeIdleLifecycleSystem::Execute() {
  for (GameEntity& server : _standing) server.AddServeIdle(float(server.clock().Tick));
  for (GameEntity& server : _serveStarts.IsEmpty() ? _busy : _idle) server.RemoveServeIdle();
}

}  // namespace presentation
