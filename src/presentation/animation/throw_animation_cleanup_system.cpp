#include "presentation/animation/throw_animation_cleanup_system.h"

#include "match/model/components/clock_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"

namespace presentation {

using match::GameEntity;
using G = match::GameMatcher;

ThrowAnimationCleanupSystem::ThrowAnimationCleanupSystem(match::Contexts& contexts)
    : _struck(contexts.game.GetGroup(G::ThrowAnimation.NoneOf(G::Serving))) {}

void ThrowAnimationCleanupSystem::Execute() {
  for (GameEntity& server : _struck) {
    const bool isUnderway = server.hasStroking() && server.clock().Tick < server.stroking().CollisionTick;
    if (!isUnderway) server.RemoveThrowAnimation();
  }
}

}  // namespace presentation
