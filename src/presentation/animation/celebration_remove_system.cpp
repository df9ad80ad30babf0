/*
 * Strips the Celebration component from players when a rally starts or a serve is retried. That
 * stops the play system and lets the add system pick the same players as winners again.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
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

// Ends all celebrations when a new rally starts.
class CelebrationRemoveSystem : public ecs::IExecuteSystem {
 public:
  // One of StartRally and RetryServe is enough, but it must sit on an entity that also has the
  // rules.
  explicit CelebrationRemoveSystem(match::Contexts& contexts)
      : _winners(contexts.game.GetGroup(G::AllOf(G::Player, G::Celebration))),
        _starts(contexts.gameState.GetGroup(S::AllOf(S::Rules).AndAnyOf(S::StartRally, S::RetryServe))) {}

  void Execute() override {
    if (_starts.IsEmpty()) return;
    for (GameEntity& winner : _winners) winner.RemoveCelebration();
  }

 private:
  const ecs::Group<match::GameEntity> _winners;
  const ecs::Group<match::GameStateEntity> _starts;
};

}  // namespace

void RegisterCelebrationRemoveSystem(match::SystemRegistry& registry) {
  match::AddSystem<CelebrationRemoveSystem>(registry);
}

}  // namespace presentation
