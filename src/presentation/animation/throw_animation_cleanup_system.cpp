/*
 * Takes ThrowAnimation off once the stroke has reached its collision tick, or when there is no
 * stroke. While the player still has Serving, the group leaves the toss alone; after that,
 * Stroking decides.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace presentation {

namespace {

using match::GameEntity;
using G = match::GameMatcher;

// The toss ends when racket and ball meet.
class ThrowAnimationCleanupSystem : public ecs::IExecuteSystem {
 public:
  explicit ThrowAnimationCleanupSystem(match::Contexts& contexts)
      : _struck(contexts.game.GetGroup(G::ThrowAnimation.NoneOf(G::Serving))) {}

  void Execute() override {
    for (GameEntity& server : _struck) {
      // With a collision at tick 140 the toss stays at 139 and goes at 140. Without Stroking it
      // goes at once, and the clock isn't read.
      const bool isUnderway = server.hasStroking() && server.clock().Tick < server.stroking().CollisionTick;
      if (!isUnderway) server.RemoveThrowAnimation();
    }
  }

 private:
  const ecs::Group<match::GameEntity> _struck;
};

}  // namespace

void RegisterThrowAnimationCleanupSystem(match::SystemRegistry& registry) {
  match::AddSystem<ThrowAnimationCleanupSystem>(registry);
}

}  // namespace presentation
