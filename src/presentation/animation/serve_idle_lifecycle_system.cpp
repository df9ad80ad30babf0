/*
 * Puts ServeIdle with the current tick on a server who neither moves, serves nor strokes, and
 * takes it off when one of these begins or when a rally or a repeated serve starts.
 * ServeBounceAnimationLifecycleSystem counts its wait from that tick.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/clock_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace presentation {

namespace {

using match::GameEntity;
using G = match::GameMatcher;
using S = match::GameStateMatcher;

// Remembers since when the serving player has been standing still.
class ServeIdleLifecycleSystem : public ecs::IExecuteSystem {
 public:
  explicit ServeIdleLifecycleSystem(match::Contexts& contexts)
      : _standing(contexts.game.GetGroup(G::AllOf(G::Position, G::Clock, G::Server)
                                             .NoneOf(G::Movement, G::Serving, G::Stroking, G::ServeIdle))),
        _busy(contexts.game.GetGroup(
            G::AllOf(G::Position, G::ServeIdle).AndAnyOf(G::Movement, G::Serving, G::Stroking))),
        _idle(contexts.game.GetGroup(G::AllOf(G::Position, G::ServeIdle))),
        _serveStarts(contexts.gameState.GetGroup(S::AnyOf(S::StartRally, S::RetryServe))) {}

  void Execute() override {
    // The group leaves out those who already have ServeIdle, so the first tick of standing still
    // is kept. A float holds whole ticks exactly up to 16777216.
    for (GameEntity& server : _standing) server.AddServeIdle(float(server.clock().Tick));
    // At a start the mark goes from everyone in `_idle`, busy or not, so that the wait is counted
    // anew.
    for (GameEntity& server : _serveStarts.IsEmpty() ? _busy : _idle) server.RemoveServeIdle();
  }

 private:
  const ecs::Group<match::GameEntity> _standing, _busy, _idle;
  const ecs::Group<match::GameStateEntity> _serveStarts;
};

}  // namespace

void RegisterServeIdleLifecycleSystem(match::SystemRegistry& registry) {
  match::AddSystem<ServeIdleLifecycleSystem>(registry);
}

}  // namespace presentation
